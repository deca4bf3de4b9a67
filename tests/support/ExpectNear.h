#pragma once

#include "core/math/Vector2d.h"

#include <gtest/gtest.h>

namespace support {

inline void expectNear(const BGUI::Vector2d& got, const BGUI::Vector2d& expected,
                       double tolerance = 1e-9)
{
    EXPECT_NEAR(got.x, expected.x, tolerance);
    EXPECT_NEAR(got.y, expected.y, tolerance);
}

}
