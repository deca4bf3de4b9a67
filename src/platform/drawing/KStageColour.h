#pragma once

#include "host/drawing/RenderQueue.h"

#include <cstdint>

// A colour as the vertices carry it: bytes, multiplied by the alpha.
struct KStageColour {
    std::uint8_t r, g, b, a;

    KStageColour(float red, float green, float blue, float alpha)
    {
        const float scale = unit(alpha) * 255;
        r = static_cast<std::uint8_t>(unit(red) * scale);
        g = static_cast<std::uint8_t>(unit(green) * scale);
        b = static_cast<std::uint8_t>(unit(blue) * scale);
        a = static_cast<std::uint8_t>(scale);
    }

    explicit KStageColour(const float* rgba) : KStageColour(rgba[0], rgba[1], rgba[2], rgba[3]) {}

    host::Vertex at(float x, float y, float u, float v) const
    {
        return {x, y, 0, r, g, b, a, u, v};
    }

    // Clamps to 0..1; NaN becomes 0.
    static float unit(float value) { return value > 0 ? (value < 1 ? value : 1) : 0; }
};
