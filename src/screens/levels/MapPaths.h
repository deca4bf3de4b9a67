#pragma once

#include "core/math/Path.h"

// The path along which a page of the level map places its levels, in pixels of that page. The map's
// pictures are drawn around these paths.
BGUI::Path makeMapPath(bool isPhone, bool isBonusPage);
