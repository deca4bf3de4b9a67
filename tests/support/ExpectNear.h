/*
 * Compares two positions and, if they differ by too much, adds a failure that lets the test go on.
 */
#pragma once

#include "core/math/Vector2d.h"

#include <gtest/gtest.h>

#include <source_location>

namespace support {

// A failure shows both positions, at the caller's line.
inline void expectNear(const BGUI::Vector2d& got, const BGUI::Vector2d& expected,
                       double tolerance = 1e-9,
                       std::source_location caller = std::source_location::current())
{
    // `caller` defaults to the place of the call, so a wrapper must pass on its own.
    if (!got.roughlyEqual(expected, tolerance))
        ADD_FAILURE_AT(caller.file_name(), static_cast<int>(caller.line()))
            << got.x << ", " << got.y << " instead of " << expected.x << ", " << expected.y;
}

}
