#include "support/HeadlessEngine.h"

#include <gtest/gtest.h>

using host::Blend;
using support::Pixel;

namespace {

// A square of one colour with its lower left corner at x, y.
std::array<host::Vertex, 4> square(float x, float y, float side, std::array<std::uint8_t, 4> rgba)
{
    const auto corner = [&](float dx, float dy, float u, float v) {
        return host::Vertex{x + dx, y + dy, 0, rgba[0], rgba[1], rgba[2], rgba[3], u, v};
    };
    return {corner(0, side, 0, 0), corner(side, side, 1, 0), corner(0, 0, 0, 1),
            corner(side, 0, 1, 1)};
}

}

TEST(RenderQueue, DrawsASquareWhereItWasAsked)
{
    support::HeadlessEngine headless({64, 32});
    const std::uint8_t white[] = {255, 255, 255, 255};
    const auto texture = host::Texture::create(1, 1, white);
    ASSERT_TRUE(texture);

    headless.draw([&](host::RenderQueue& queue) {
        const auto corners = square(10, 10, 10, {255, 0, 0, 255});
        const std::uint16_t indices[] = {0, 1, 2, 1, 3, 2};
        queue.addTriangles(0, *texture, Blend::premultiplied, corners, indices, {});
    });
    EXPECT_EQ(headless.pixel(10, 12), (Pixel{255, 0, 0, 255}));
    EXPECT_EQ(headless.pixel(9, 12), (Pixel{0, 0, 0, 255}));
    EXPECT_EQ(headless.pixel(19, 21), (Pixel{255, 0, 0, 255}));
    EXPECT_EQ(headless.pixel(19, 22), (Pixel{0, 0, 0, 255}));
}
