/*
 * Draws random scenes twice, once as quads and once as the same quads cut into triangles, and
 * compares the two frames byte by byte. Both runs start from one seed and take their random
 * numbers in the same order, so a difference can only come from the way of drawing. The ring
 * texture offers opaque, soft and empty areas, whose colours depend on the place, so a shifted or
 * mirrored picture would show.
 */
#include "support/HeadlessEngine.h"

#include <gtest/gtest.h>

#include <cmath>
#include <random>

namespace {

constexpr int side = 256;

// A ring with a soft rim around an opaque block, on a transparent ground.
std::shared_ptr<host::Texture> ring()
{
    std::vector<std::uint8_t> rgba;
    for (int y = 0; y < side; ++y)
        for (int x = 0; x < side; ++x) {
            // The distance from a circle of radius 85. Alpha is 1 up to 36 from it and falls to 0
            // at 40, so at 38 it is 0.5. The ring thus reaches from radius 45 to 125 and stays
            // clear of the block and the edges.
            const double fromRing = std::abs(std::hypot(x - 128, y - 128) - 85);
            const bool isBlock = std::max(std::abs(x - 128), std::abs(y - 128)) < 20;
            const double alpha = isBlock ? 1 : std::clamp((40 - fromRing) / 4, 0.0, 1.0);
            // Multiplying the colours by alpha makes them premultiplied, as the blend expects; the
            // 255 becomes alpha itself.
            for (const int channel : {x, y, 255 - x, 255})
                rgba.push_back(std::uint8_t(channel * alpha));
        }
    const auto texture = host::Texture::create(side, side, rgba);
    texture->generateMipMaps();
    texture->setParameters({host::Filter::linearMipLinear});
    return texture;
}

}

// The same scene is drawn as quads, which the painter takes short cuts with, and as plain triangles.
TEST(Painter, ShortCutsDoNotChangeThePicture)
{
    support::HeadlessEngine& headless = support::HeadlessEngine::kept({400, 300});
    const std::shared_ptr<host::Texture> textures[] = {
        ring(), ring(), ring(), host::Texture::create(1, 1, std::vector<std::uint8_t>(4, 255))};

    const auto paint = [&](unsigned seed, bool asQuads) {
        std::mt19937 random(seed);
        const auto between = [&](float low, float high) {
            return std::uniform_real_distribution(low, high)(random);
        };
        headless.draw([&](host::RenderQueue& queue) {
            for (int i = 0; i < 12; ++i) {
                const auto alpha = std::uint8_t(i % 5 == 4 ? 128 : 255);
                // Premultiplied red must not exceed alpha, hence the upper limit.
                const auto red = std::uint8_t(between(0, alpha));
                const float left = i % 2 ? 1 : 0; // every other one is mirrored
                const host::Vertex corners[4] = {{-1, 1, 0, red, alpha, alpha, alpha, left, 0},
                                                 {1, 1, 0, red, alpha, alpha, alpha, 1 - left, 0},
                                                 {-1, -1, 0, red, alpha, alpha, alpha, left, 1},
                                                 {1, -1, 0, red, alpha, alpha, alpha, 1 - left, 1}};
                const float size = between(35, i % 4 == 3 ? 60 : 200), angle = between(0, 6);
                const float cosine = size * std::cos(angle), sine = size * std::sin(angle);
                const host::Transform place = {cosine,          sine,           -sine, cosine,
                                               between(0, 400), between(0, 300)};
                const auto blend = i == 9 ? host::Blend::additive : host::Blend::premultiplied;
                constexpr std::uint16_t indices[] = {0, 1, 2, 1, 3, 2};

                // Shares order 6 with the shape added next and runs before it, as equal orders
                // keep the order of the calls. Shapes 6 to 11 are cut off at x = 200.
                if (i == 6)
                    queue.addCustom(i,
                                    [&] { headless.engine.view().setScissor({0, 0, 200, 300}); });
                if (asQuads)
                    queue.addQuad(i, *textures[i % 4], blend, corners, place);
                else
                    queue.addTriangles(i, *textures[i % 4], blend, corners, indices, place);
            }
        });
        return headless.frame().pixels;
    };

    for (unsigned seed = 0; seed < 8; ++seed) {
        const auto plain = paint(seed, false);
        const auto quick = paint(seed, true);
        int largestDifference = 0;
        for (std::size_t i = 0; i < plain.size(); ++i)
            largestDifference = std::max(largestDifference, std::abs(plain[i] - quick[i]));
        // The two ways may round differently, so a step of 2 in 255 is allowed.
        EXPECT_LE(largestDifference, 2) << "seed " << seed;
    }
}
