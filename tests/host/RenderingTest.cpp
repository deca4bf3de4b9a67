/*
 * Draws one red quad in a 64 by 32 engine and checks the pixels on both sides of its edges. A
 * fresh engine must then be black there.
 */
#include "support/HeadlessEngine.h"

#include <gtest/gtest.h>

TEST(Rendering, x)
{
    support::HeadlessEngine headless({64, 32});
    const std::uint8_t white[] = {255,255,255,255};
    auto t = host::Texture::create(1,1,white);
    ASSERT_TRUE(t);
    headless.draw([&](host::RenderQueue& q) {
        host::Vertex v[4] = {{10,20,0,255,0,0,255,0,0},{20,20,0,255,0,0,255,0,0},{10,10,0,255,0,0,255,0,0},{20,10,0,255,0,0,255,0,0}};
        q.addQuad(0, *t, host::Blend::premultiplied, v, {});
    });
    // Vertex y counts upwards and pixel rows count downwards: y 10 to 20 becomes rows 32-20=12 up
    // to, but without, 32-10=22.
    EXPECT_EQ(headless.pixel(10, 12), (support::Pixel{255, 0, 0, 255}));
    EXPECT_EQ(headless.pixel(9, 12), (support::Pixel{0, 0, 0, 255}));
    EXPECT_EQ(headless.pixel(19, 21), (support::Pixel{255, 0, 0, 255}));
    EXPECT_EQ(headless.pixel(19, 22), (support::Pixel{0, 0, 0, 255}));
}
TEST(Rendering, again)
{
    support::HeadlessEngine headless({64, 32});
    EXPECT_EQ(headless.pixel(10, 12), (support::Pixel{0, 0, 0, 255}));
}
