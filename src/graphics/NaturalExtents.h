#pragma once

#include "core/Matrix2d.h"

#include <functional>

namespace BGUI {

// Measures what a drawing covers: draws it into an off-screen picture and widens the box by its
// opaque pixels, relative to the origin of what was drawn. `draw` gets the matrix that puts that
// origin into the middle of the picture. Slow; for tools, not for play.
//
// False, and the box stays as it is, when the platform can't draw off-screen or read pixels back.
[[nodiscard]] bool widenByNaturalExtents(const std::function<void(const Matrix2d&)>& draw, int& x1,
                                         int& y1, int& x2, int& y2);

}
