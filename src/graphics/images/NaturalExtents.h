#pragma once

#include "core/math/Matrix2d.h"

#include <functional>
#include <optional>

class KGraphic;

namespace BGUI {

// Measures what a drawing covers: draws it into `target`, an empty picture, and widens the box by the
// opaque pixels, relative to the drawing's origin. `draw` gets the matrix that puts that origin into
// the middle of the picture. Slow: for tools, not for play.
//
// False, and the box stays as it is, when the platform can't draw into a picture or read it back.
[[nodiscard]] bool widenByNaturalExtents(KGraphic& target,
                                         const std::function<void(const Matrix2d&)>& draw, int& x1,
                                         int& y1, int& x2, int& y2);

// Draws into an empty picture of that size and returns how many of its pixels have an alpha, 0 to
// 255, above `faintestAlpha`. Empty when the platform can't draw into a picture.
std::optional<int> countCoveredPixels(int width, int height, int faintestAlpha,
                                      const std::function<void()>& draw);

}
