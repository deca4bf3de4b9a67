/*
 * Checks what KGraphic and KGraphicStage hand to the engine and what finally appears. Most tests
 * draw into a small headless stage and then look at one of three results: the queued vertices and
 * indices, the queued commands, or the painted pixels. Pictures holds that stage and a picture;
 * TriangleStrips adds a vertex list and PictureFiles a temporary folder to load from.
 * PreparedPixels needs no stage, because it compares plain arrays of pixels.
 */
#include "platform/drawing/KGraphicStage.h"

#include "platform/drawing/KMatrix.h"
#include "platform/drawing/KVertexList.h"
#include "support/AssetRoot.h"
#include "support/LogCapture.h"
#include "support/Stage.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <functional>
#include <string>
#include <vector>

using support::Pixel;

namespace {

using Points = std::vector<host::Point>;

class Pictures : public testing::Test {
protected:
    support::Stage stage{{200, 100}};
    std::unique_ptr<KGraphic> picture = support::Stage::picture(64, 32);

    // Returns the corners that one drawing queued, in the order of the queue; empty if it queued
    // nothing.
    Points drawnPoints(const std::function<void()>& drawing)
    {
        stage.draw(drawing);
        Points points;
        for (const host::Vertex& vertex : stage.vertices())
            points.push_back({vertex.x, vertex.y});
        return points;
    }
};

// The shift is added to each expected corner. A wrong number of corners ends this function at
// once, so the loop can't read past the shorter list.
void expectPoints(const Points& actual, const Points& expected, const std::string& name,
                  host::Point shift = {})
{
    ASSERT_EQ(actual.size(), expected.size()) << name;
    for (std::size_t i = 0; i < expected.size(); ++i) {
        EXPECT_NEAR(actual[i].x, expected[i].x + shift.x, 1e-3) << name << ", corner " << i;
        EXPECT_NEAR(actual[i].y, expected[i].y + shift.y, 1e-3) << name << ", corner " << i;
    }
}

// Each source rectangle is 10 x 20, and its plain place is (100, 30).
TEST_F(Pictures, PlacesTheCornersOfEveryBlit)
{
    // Corners come as upper left, upper right, lower left, lower right of the source. A flip
    // therefore keeps the outline and only swaps which corner lies where.
    const Points plain = {{100, 30}, {110, 30}, {100, 50}, {110, 50}};
    const Points mirrored = {{110, 30}, {100, 30}, {110, 50}, {100, 50}};
    const Points upsideDown = {{100, 50}, {110, 50}, {100, 30}, {110, 30}};
    // The turn is about the centre, (105, 40), and takes an offset (x, y) to (y, -x). The upper
    // left corner at (-5, -10) goes to (-10, 5), which is (95, 45).
    const Points quarterTurn = {{95, 45}, {95, 35}, {115, 45}, {115, 35}};

    const std::unique_ptr<KVertexList> strip = KTSL::createKVertexList();
    strip->setNumVertices(3);
    strip->setVertexPos(1, 5, 0);
    strip->setVertexPos(2, 0, 7);
    // The list has vertices 0 to 2, so this write must have no effect on the strip case below.
    strip->setVertexPos(3, 99, 99); // outside

    KGraphic& p = *picture;
    // The cases with followsWorld false must stay in place when the world matrix moves; all others
    // must move with it.
    const struct {
        const char* name;
        bool followsWorld;
        Points corners;
        std::function<void()> draw;
    } cases[] = {
        {"rect", true, plain, [&] { p.blitAlphaRect(0, 0, 10, 20, 100, 30, false, false); }},
        {"rect, flipped x", true, mirrored,
         [&] { p.blitRect(0, 0, 10, 20, 100, 30, true, false); }},
        {"rect, flipped y", true, upsideDown,
         [&] { p.blitAlphaRect(0, 0, 10, 20, 100, 30, false, true); }},
        {"fx as it is", false, plain,
         [&] { p.blitAlphaRectFx(0, 0, 10, 20, 100, 30, 0, 1, 1, false, false, 0, 0); }},
        {"fx, turned", false, quarterTurn,
         [&] { p.blitRectFx(0, 0, 10, 20, 100, 30, 90, 1, false, false, 0, 0); }},
        {"fx, zoomed about the top left",
         false,
         {{100, 30}, {120, 30}, {100, 70}, {120, 70}},
         [&] { p.blitAlphaRectFxF(0, 0, 10, 20, 100, 30, 0, 2, 1, false, false, -5, -10); }},
        {"fx, turned about the bottom right",
         false,
         {{120, 60}, {120, 50}, {140, 60}, {140, 50}},
         [&] { p.blitAlphaRectFxF(0, 0, 10, 20, 130, 30, 90, 1, 1, false, false, 5, 10); }},
        {"fx, flipped and turned",
         false,
         {{95, 35}, {95, 45}, {115, 35}, {115, 45}},
         [&] { p.blitAlphaRectFxF(0, 0, 10, 20, 100, 30, 90, 1, 1, true, false, 0, 0); }},
        {"whole pixels", false, plain,
         [&] { p.blitAlphaRectF(0, 0, 10, 20, 100.9f, 30.9f, false, false); }},
        {"two scales",
         true,
         {{95, 35}, {115, 35}, {95, 45}, {115, 45}},
         [&] {
             // Scales 2 and 0.5 about the centre (105, 40) make 10 x 20 into 20 x 10, so x runs
             // from 95 to 115 and y from 35 to 45.
             p.blitAlphaRectFxFScale2(0, 0, 10, 20, 100, 30, 0, 2, 0.5f, 1, false, false, 0, 0);
         }},
        {"stretched",
         true,
         {{5, 7}, {50, 7}, {5, 9}, {50, 9}},
         [&] { p.stretchAlphaRect(0, 0, 10, 20, 5, 7, 50, 9, 1, 45, false, false, 9, 9); }},
        {"stretched and flipped",
         true,
         {{50, 9}, {5, 9}, {50, 7}, {5, 7}},
         [&] { p.stretchAlphaRect(0, 0, 10, 20, 5, 7, 50, 9, 1, 0, true, true, 0, 0); }},
        {"quad",
         true,
         {{1, 2}, {3, 4}, {7, 8}, {5, 6}},
         [&] { p.blitArbitraryQuad(0, 0, 10, 0, 10, 20, 0, 20, 1, 2, 3, 4, 5, 6, 7, 8); }},
        {"matrix",
         true,
         {{50, 60}, {50, 70}, {30, 60}, {30, 70}},
         [&] { p.blitAlphaRectFxFMat(0, 0, 10, 20, 0, -1, 50, 1, 0, 60, 1); }},
        {"quad through a matrix",
         true,
         {{50, 60}, {52, 60}, {50, 66}, {52, 66}},
         [&] {
             // The matrix is 2, 0, 50 and 0, 3, 60, followed by the four corners of the quad.
             // Corner (1, 2) goes to (2 * 1 + 50, 3 * 2 + 60) = (52, 66). The corners are given
             // clockwise, yet the lower left one is queued before the lower right one.
             p.blitAlphaQuadFxFMat(0, 0, 10, 20, 2, 0, 50, 0, 3, 60, 0, 0, 1, 0, 1, 2, 0, 2, 1, 1,
                                   1, 1);
         }},
        {"strip",
         true,
         {{50, 60}, {60, 60}, {50, 74}},
         [&] { p.blitTriStripMat(strip.get(), 2, 0, 50, 0, 2, 60); }},
        {"line",
         true,
         {{0, 10.5f}, {0, 9.5f}, {10, 10.5f}, {10, 9.5f}},
         [&] { p.drawLine(0, 10, 10, 10, 1, 1, 1, 1); }},
        {"filled rect",
         true,
         {{1, 2}, {8, 2}, {1, 9}, {8, 9}},
         [&] { p.drawRect(1, 2, 8, 9, 1, 1, 1, 1); }},
        {"filled quad",
         true,
         {{1, 2}, {3, 4}, {7, 8}, {5, 6}},
         [&] { p.drawArbitraryQuad(1, 2, 3, 4, 5, 6, 7, 8, 1, 1, 1, 1); }},
    };

    KMatrix moved;
    // Up in the matrix is down in the vertices, so -3 here is expected as +3 below.
    moved.translation(7, -3, 0); // the matrix points up
    for (const auto& test : cases) {
        // The case before has left the moved matrix in force, so each one starts by taking it
        // back.
        stage.window->setDefaultWorldView();
        expectPoints(drawnPoints(test.draw), test.corners, test.name);

        stage.window->setWorldMatrix(&moved);
        expectPoints(drawnPoints(test.draw), test.corners, std::string(test.name) + " in the world",
                     test.followsWorld ? host::Point{7, 3} : host::Point{});
    }
}

// A pixel is 1.45 units wide here, so a line of one unit covers only about 0.7 of it and could
// slip between two pixel centres.
TEST_F(Pictures, EveryLineIsSeenInASmallWindow)
{
    stage.window.reset();
    stage.window = KTSL::createKWindow(rendererStage, true);
    stage.window->createGameWindow(290, 145, 32, true, "", 0); // on 200 x 100 pixels

    // 7 units are almost 5 pixels, so neighbouring lines stay apart. The last one lies at 7 * 19 +
    // 3 = 136 units, about pixel 94, and so within the 100 pixels counted below.
    constexpr int apart = 7, count = 20;
    stage.draw([&] {
        for (int i = 0; i < count; ++i) {
            const auto at = static_cast<float>(apart * i + 3);
            picture->drawLine(at, 0, at, 10, 1, 1, 1, 1);
            picture->drawLine(280, at, 290, at, 1, 1, 1, 1);
        }
    });
    int upright = 0, level = 0;
    for (int i = 0; i < 100; ++i) {
        // Row 3 crosses the upright lines and column 196 the level ones. A lost line would lower a
        // count, and one that lights two pixels would raise it.
        upright += stage.headless.pixel(i, 3)[0] > 0;
        level += stage.headless.pixel(196, i)[0] > 0;
    }
    EXPECT_EQ(upright, count);
    EXPECT_EQ(level, count);
}

// Covers an empty picture, scales of zero and below, alphas of zero and below, and a line without
// length. plotPixel is expected to queue nothing even at full alpha.
TEST_F(Pictures, DrawsNothingThatCantBeSeen)
{
    const std::unique_ptr<KGraphic> empty = KTSL::createKGraphic();
    EXPECT_EQ(empty->getWidth(), 0);

    KGraphic& p = *picture;
    const Points none = drawnPoints([&] {
        empty->blitAlphaRect(0, 0, 10, 20, 0, 0, false, false);
        p.blitAlphaRectFx(0, 0, 10, 20, 0, 0, 0, 0, 1, false, false, 0, 0);
        p.blitAlphaRectFxF(0, 0, 10, 20, 0, 0, 0, 1, 0, false, false, 0, 0);
        p.blitAlphaRectFxFScale2(0, 0, 10, 20, 0, 0, 0, -1, 1, 1, false, false, 0, 0);
        p.stretchAlphaRect(0, 0, 10, 20, 0, 0, 9, 9, -1, 0, false, false, 0, 0);
        p.blitAlphaRectFxFMat(0, 0, 10, 20, 1, 0, 0, 0, 1, 0, 0);
        p.drawLine(5, 5, 5, 5, 1, 1, 1, 1);
        p.drawRect(0, 0, 9, 9, 1, 1, 1, 0);
        p.plotPixel(1, 1, 1, 1, 1, 1);
    });
    EXPECT_TRUE(none.empty());
}

// The engine blends colours that are multiplied by their alpha.
TEST_F(Pictures, ColoursAreClampedAndPremultiplied)
{
    using Colours = std::vector<Pixel>;
    const auto drawnColours = [&](const std::function<void()>& drawing) {
        stage.draw(drawing);
        Colours colours;
        for (const host::Vertex& v : stage.vertices())
            colours.push_back({v.r, v.g, v.b, v.a});
        return colours;
    };
    // These are colours for single corners. The second comes out as (0, 127, 0, 127), since its
    // green is multiplied by 0.5, and the third is clamped to plain blue.
    const float red[] = {1, 0, 0, 1}, halfGreen[] = {0, 1, 0, 0.5f}, tooBlue[] = {0, -1, 9, 1},
                clear[] = {1, 1, 1, 0};
    const Colours halfPink(4, {127, 0, 63, 127});
    KGraphic& p = *picture;
    // Clamped, this is (1, 0, 0.5). At alpha 0.5 red becomes 127.5 and blue 63.75 of 255, which
    // are cut to the 127 and 63 of halfPink.
    p.setBlitColor(1.5f, -2, 0.5f, 1);

    EXPECT_EQ(
        drawnColours([&] { p.blitAlphaRectFxF(0, 0, 9, 9, 0, 0, 0, 1, 0.5f, false, false, 0, 0); }),
        halfPink);
    EXPECT_EQ(drawnColours([&] {
                  p.blitAlphaQuadFxFMat(0, 0, 9, 9, 1, 0, 0, 0, 1, 0, 0, 0, 9, 0, 9, 9, 0, 9, 1, 1,
                                        1, 0.5f);
              }),
              halfPink);
    // Colours given for the corners take the place of the blit colour: its green is 0, yet the
    // green corner stays green.
    EXPECT_EQ(drawnColours([&] {
                  p.blitAlphaRectFxFMat(0, 0, 9, 9, 1, 0, 0, 0, 1, 0, 1, red, halfGreen, tooBlue,
                                        clear);
              }),
              (Colours{{255, 0, 0, 255}, {0, 127, 0, 127}, {0, 0, 255, 255}, {0, 0, 0, 0}}));
    // Red, green, blue and white clockwise; a vertex list has the lower left corner before the right one.
    EXPECT_EQ(
        drawnColours([&] {
            p.drawArbitraryQuad(0, 0, 9, 0, 9, 9, 0, 9, 1, 0, 0, 1, 0, 1, 0, 1, 0, 0, 1, 1, 1, 1, 1,
                                1);
        }),
        (Colours{{255, 0, 0, 255}, {0, 255, 0, 255}, {255, 255, 255, 255}, {0, 0, 255, 255}}));
}

TEST_F(Pictures, OnlyTheSourceRectangleIsShown)
{
    // The third and fourth numbers are the right and lower edge, not a size: the last corner is
    // expected at 32 and 24, not at 48 and 32.
    stage.draw(
        [&] { picture->blitAlphaRectFxF(16, 8, 32, 24, 0, 0, 0, 1, 1, false, false, 0, 0); });
    const auto corners = stage.vertices();
    ASSERT_EQ(corners.size(), 4u);
    EXPECT_EQ(corners[0].u, 16 / picture->getWidth());
    EXPECT_EQ(corners[0].v, 8 / picture->getHeight());
    EXPECT_EQ(corners[3].u, 32 / picture->getWidth());
    EXPECT_EQ(corners[3].v, 24 / picture->getHeight());
}

// The water is drawn as strips of triangles. Each triangle shares a side with the next one.
class TriangleStrips : public Pictures {
protected:
    using Indices = std::vector<int>; // three for each triangle

    // Draws the strip with a matrix that changes nothing and copies the indices out of the queue.
    Indices drawnIndices()
    {
        stage.draw([&] { picture->blitTriStripMat(strip.get(), 1, 0, 0, 0, 1, 0); });
        const auto queued = stage.headless.engine.queue().indices();
        return {queued.begin(), queued.end()};
    }

    const std::unique_ptr<KVertexList> strip = KTSL::createKVertexList();
};

// Both sides of a triangle are painted, so players don't see a wrong order of its corners.
TEST_F(TriangleStrips, AllTrianglesAreWoundTheSameWay)
{
    // Triangle i uses vertices i, i + 1 and i + 2. Every second one swaps its last two, as 1, 3, 2
    // does, or it would be wound the other way. Two vertices make no triangle.
    const std::pair<int, Indices> cases[] = {
        {2, {}},
        {3, {0, 1, 2}},
        {4, {0, 1, 2, 1, 3, 2}},
        {5, {0, 1, 2, 1, 3, 2, 2, 3, 4}},
    };
    for (const auto& [vertices, triangles] : cases) {
        strip->setNumVertices(vertices);
        EXPECT_EQ(drawnIndices(), triangles) << vertices << " vertices";
    }
}

TEST_F(TriangleStrips, KeepTheirVerticesWhenTheyShrinkAndLoseThemWhenTheyGrow)
{
    strip->setNumVertices(4);
    strip->setVertexPos(0, 8, 9);
    // Multiplied by its alpha of 0.5, this is expected as (127, 63, 0, 127).
    strip->setColour(0, 1, 0.5f, 0, 0.5f);
    strip->setSource(0, picture.get(), 32, 8);

    // One vertex fewer must leave position, colour and source of the first one as they were.
    strip->setNumVertices(3);
    drawnIndices();
    const host::Vertex first = stage.vertices()[0];
    EXPECT_EQ(first.x, 8) << "a shorter strip has lost its vertices";
    EXPECT_EQ((Pixel{first.r, first.g, first.b, first.a}), (Pixel{127, 63, 0, 127}));
    EXPECT_EQ(first.u, 32 / picture->getWidth());
    EXPECT_EQ(first.v, 8 / picture->getHeight());

    // Growing starts afresh, so even the first vertex is back at 0.
    strip->setNumVertices(5);
    drawnIndices();
    EXPECT_EQ(stage.vertices()[0].x, 0) << "a longer strip has vertices of the old one";
}

// Each vertex after the second adds a triangle: 19,998 triangles need 59,994 indices, all of which
// must arrive.
TEST_F(TriangleStrips, MayBeFarLongerThanAFrameReserves)
{
    constexpr int vertices = 20'000;
    strip->setNumVertices(vertices);
    EXPECT_EQ(drawnIndices().size(), 3u * (vertices - 2));
}

// 0 adds the picture's light to what is behind, and 1 is the normal mode.
TEST_F(Pictures, ModesThatDontExistKeepTheLastOne)
{
    // Sets the mode, draws once and returns the blend of the first command, which is the one the
    // engine would use.
    const auto blendAfter = [&](long mode) {
        picture->setAlphaMode(mode);
        stage.draw([&] { picture->blitAlphaRect(0, 0, 9, 9, 0, 0, false, false); });
        return stage.headless.engine.queue().commands()[0].blend;
    };
    const support::LogCapture log;
    EXPECT_EQ(blendAfter(0), host::Blend::additive);
    // The unknown mode 5 is logged once and leaves the additive mode of the call before in force.
    EXPECT_EQ(blendAfter(5), host::Blend::additive);
    EXPECT_EQ(log.count("function:setAlphaMode"), 1);
    EXPECT_EQ(blendAfter(1), host::Blend::premultiplied);

    picture->allowTextureWrap(3);
    EXPECT_EQ(log.count("function:allowTextureWrap"), 1);
}

TEST_F(Pictures, ClipsTakeTheirPlaceAmongTheBlits)
{
    const auto fill = [&](float r, float g, float b) {
        picture->drawRect(0, 0, 200, 100, r, g, b, 1);
    };
    stage.draw([&] {
        fill(1, 0, 0);
        // Only the last clip counts for the green fill: x up to 190 and y up to 50.
        for (int i = 0; i < 20; ++i) // more than a frame reserves
            stage.window->setClipRect(true, 0, 0, static_cast<float>(10 * i), 50);
        fill(0, 1, 0);
        // The right edge lies left of the left one, so this clip lets nothing through and the
        // white fill must not show.
        stage.window->setClipRect(true, 50, 50, 40, 90); // crossed
        fill(1, 1, 1);
        // Without a clip the blue square shows again in the corner.
        stage.window->setClipRect(false, 0, 0, 0, 0);
        picture->drawRect(0, 0, 10, 10, 0, 0, 1, 1);
    });
    // The last pixel inside the green clip, then its neighbours to the right and below, which
    // still show the red fill.
    EXPECT_EQ(stage.headless.pixel(189, 49), (Pixel{0, 255, 0, 255}));
    EXPECT_EQ(stage.headless.pixel(190, 49), (Pixel{255, 0, 0, 255}));
    EXPECT_EQ(stage.headless.pixel(189, 50), (Pixel{255, 0, 0, 255}));
    EXPECT_EQ(stage.headless.pixel(5, 5), (Pixel{0, 0, 255, 255}));
}

// A picture that is drawn into nests a matrix. One step too many must not write beyond the stack.
TEST_F(Pictures, NestedMatricesStayWithinTheStack)
{
    const support::LogCapture log;
    KGraphicStage::pushStageMatrix();
    // The change belongs to the pushed matrix: drawing starts at x = 5 until the pop brings 0
    // back.
    KGraphicStage::getCurrentMatrix().tx = 5;
    EXPECT_EQ(drawnPoints([&] { picture->drawRect(0, 0, 1, 1, 1, 1, 1, 1); })[0].x, 5);
    KGraphicStage::popStageMatrix();
    EXPECT_EQ(drawnPoints([&] { picture->drawRect(0, 0, 1, 1, 1, 1, 1, 1); })[0].x, 0);
    EXPECT_TRUE(log.lines.empty());

    // Nothing is left to pop, so this must be refused with a log line.
    KGraphicStage::popStageMatrix();
    EXPECT_EQ(log.count("function:popStageMatrix"), 1);
    // More pushes than the stack takes; the test expects exactly one complaint.
    for (int i = 0; i < 50; ++i)
        KGraphicStage::pushStageMatrix();
    EXPECT_EQ(log.count("function:pushStageMatrix"), 1);
}

// The definition editor measures creatures by it.
TEST_F(Pictures, WhatIsDrawnIntoOneCanBeReadBackAndLeavesTheWindowAsItWas)
{
    const auto draw = [&] { picture->drawRect(0, 0, 5, 2, 1, 1, 1, 1); };
    ASSERT_TRUE(picture->makeRenderTarget(5, 4, true, false, false));
    // The world view shifts the window by 50, while the target must still get the rectangle at its
    // own origin.
    stage.window->setWorldView(50, 0, 0, 1, false); // moves only what the window shows
    stage.draw([&] {
        picture->beginRenderToTarget();
        draw();
        picture->endRenderToTarget();
        draw();
    });
    stage.window->setDefaultWorldView();

    unsigned* pixels = nullptr;
    // getPixels hands over an array that the caller has to delete, so the owner below takes it at
    // once.
    picture->getPixels(pixels);
    const std::unique_ptr<unsigned[]> owner(pixels);
    // The rectangle is 5 x 2 and the target 5 wide, so it fills the first two rows, 10 pixels in a
    // row.
    EXPECT_EQ(std::count(pixels, pixels + 5 * 2, 0xffffffff), 5 * 2);
    // The second rectangle lies at x from 50 to 55, which shows that the shift of the window
    // survived the drawing into the picture.
    EXPECT_EQ(stage.headless.pixel(51, 1), (Pixel{255, 255, 255, 255}));
}

class PictureFiles : public Pictures {
protected:
    // One pixel wide, of these bytes.
    void write(const std::string& name, int channels, std::vector<std::uint8_t> bytes)
    {
        // The height follows from the bytes: 9 bytes in 3 channels are 3 rows.
        const int height = static_cast<int>(bytes.size()) / channels;
        ASSERT_TRUE(host::savePng({1, height, channels, std::move(bytes)}, folder.path() + name));
    }

    // Stretches one row of the picture over 11 x 11 pixels on white and reads the middle one. That
    // samples the centre of the row, where smoothing mixes in no neighbour. A row beyond the
    // height shows what the wrap mode puts there.
    Pixel drawn(KGraphic& loaded, int row)
    {
        stage.draw([&] {
            const auto y = static_cast<float>(row);
            loaded.drawRect(0, 0, 11, 11, 1, 1, 1, 1);
            loaded.stretchAlphaRect(0, y, 1, y + 1, 0, 0, 11, 11, 1, 0, false, false, 0, 0);
        });
        return stage.headless.pixel(5, 5);
    }

    // Must stay before root, which is built from its path.
    const support::TemporaryFolder folder;
    const support::AssetRoot root{folder.path()};
};

// Authors can replace a picture with a JPG, which has no alpha, and a mask.
TEST_F(PictureFiles, AMaskGivesTheAlphaWhateverTheLayout)
{
    write("rgb.png", 3, {200, 100, 0, 200, 100, 0, 200, 100, 0});
    // The alpha of 7 must give way to that of the mask.
    write("rgba.png", 4, {200, 100, 0, 7, 200, 100, 0, 7, 200, 100, 0, 7});
    write("grey mask.png", 1, {255, 128, 0});
    write("colour mask.png", 3, {255, 255, 255, 128, 128, 128, 0, 0, 0});
    write("short mask.png", 1, {255, 128});

    for (const char* colour : {"rgb.png", "rgba.png"}) {
        for (const char* mask : {"grey mask.png", "colour mask.png"}) {
            ASSERT_TRUE(picture->loadPictureWithMask(colour, mask)) << colour << mask;
            EXPECT_EQ(picture->getHeight(), 3);
            EXPECT_EQ(drawn(*picture, 0), (Pixel{200, 100, 0, 255})) << colour << mask;
            EXPECT_EQ(drawn(*picture, 2), (Pixel{255, 255, 255, 255})) << colour << mask;
            // With alpha 128, red is 200 * 128 / 255 + 127, about 227, and blue is 0 + 127.
            const Pixel half = drawn(*picture, 1); // over white
            EXPECT_NEAR(half[0], 227, 2) << colour << mask;
            EXPECT_NEAR(half[2], 127, 2) << colour << mask;
        }
    }

    // A mask of two rows doesn't fit three, and the failure also drops the picture that was loaded
    // before.
    EXPECT_FALSE(picture->loadPictureWithMask("rgb.png", "short mask.png"));
    EXPECT_EQ(picture->getWidth(), 0) << "a failed load left a picture";
    EXPECT_FALSE(picture->loadPictureWithMask("rgb.png", "missing.png"));
    EXPECT_STREQ(KTSL::lastMessage.data(), "Couldnt find missing.png");
}

TEST_F(PictureFiles, PicturesOfOneFileShareItsTexture)
{
    write("stripes.png", 3, {255, 0, 0, 0, 255, 0});
    const std::unique_ptr<KGraphic> other = KTSL::createKGraphic();
    ASSERT_TRUE(picture->loadPicture("stripes.png"));
    ASSERT_TRUE(other->loadPicture("stripes.png"));

    // What stands below the two rows. 0 goes on with the last row, 1 repeats the picture, 2 mirrors it, and
    // 3 is no mode.
    const Pixel red = {255, 0, 0, 255}, green = {0, 255, 0, 255};
    // The order matters: mode 3 follows mode 2 and must look the same, and the final 0 shows that
    // the first mode can be set again.
    const struct {
        long mode;
        Pixel third, fourth;
    } wraps[] = {
        {0, green, green}, {1, red, green}, {2, green, red}, {3, green, red}, {0, green, green}};
    for (const auto& wrap : wraps) {
        // Set on one picture and read through the other, which works only if both use one texture.
        picture->allowTextureWrap(wrap.mode);
        EXPECT_EQ(drawn(*other, 2), wrap.third) << wrap.mode;
        EXPECT_EQ(drawn(*other, 3), wrap.fourth) << wrap.mode;
    }
}

// A failed load must not leave the earlier picture behind. Missing pixels and a negative height
// are refused as well.
TEST_F(PictureFiles, APictureThatCantBeLoadedIsEmpty)
{
    write("stripes.png", 3, {255, 0, 0, 0, 255, 0});
    ASSERT_TRUE(picture->loadPicture("stripes.png"));
    EXPECT_FALSE(picture->loadPicture("missing.png"));
    EXPECT_EQ(picture->getHeight(), 0);
    EXPECT_FALSE(picture->makePictureFromArray(nullptr, 4, 4));
    const unsigned pixel = 0xffffffff;
    EXPECT_FALSE(picture->makePictureFromArray(&pixel, 1, -1));
}

// Mip maps are smaller copies of a picture. Without them it flickers where it is drawn far smaller.
TEST_F(PictureFiles, MipMapsMayComeBeforeOrAfterLoading)
{
    // Two rows each, so that a sample without mip maps falls between two equal rows.
    std::vector<std::uint8_t> stripes;
    // Rows 1 and 2 are red, 3 and 4 black, and so on. Shrunk from 64 rows to 4, pixel 1 samples
    // between rows 23 and 24, both black, so it would be 0 without mip maps and about 127 with
    // them.
    for (int row = 0; row < 64; ++row)
        stripes.insert(stripes.end(), {std::uint8_t((row + 1) / 2 % 2 ? 255 : 0), 0, 0});
    // Two files with the same content, because pictures of one file share a texture and one call
    // would then serve both.
    write("before.png", 3, stripes);
    write("after.png", 3, stripes);

    const auto shrunk = [&](KGraphic& loaded) {
        stage.draw(
            [&] { loaded.stretchAlphaRect(0, 0, 1, 64, 0, 0, 4, 4, 1, 0, false, false, 0, 0); });
        return stage.headless.pixel(1, 1)[0];
    };
    const std::unique_ptr<KGraphic> other = KTSL::createKGraphic();
    other->generateMipMaps(true);
    ASSERT_TRUE(other->loadPicture("before.png"));
    ASSERT_TRUE(picture->loadPicture("after.png"));
    picture->generateMipMaps(true);
    EXPECT_NEAR(shrunk(*other), 127, 12) << "a shrunk picture shows single stripes";
    EXPECT_NEAR(shrunk(*picture), 127, 12);
    // Lower quality must not take the mip maps away.
    picture->setTextureQuality(false);
    EXPECT_NEAR(shrunk(*picture), 127, 12);
}

// The platform can prepare pixels for a texture.
class PreparedPixels : public testing::Test {
protected:
    // Alpha is the highest byte and red the lowest. The clear pixel has a colour of its own, so
    // that a test can tell whether it was replaced.
    static constexpr unsigned red = 0xff0000ff, green = 0xff00ff00, clear = 0x00123456;
    static constexpr unsigned clearRed = red & 0xffffff, clearGreen = green & 0xffffff;

    static constexpr unsigned source[] = {red,   clear, clear, //
                                          clear, clear, green};
    // The last two numbers place the area in the target: it starts in column 1, so column 0 of out
    // stays 0.
    static constexpr KGraphicStage::PixelArea toTheRightOfAColumn = {0, 0, 3, 2, 1, 0};

    // Only switches the option on; without pixels or a size there is no picture to make, and the
    // result is ignored.
    void bleedEdges() { picture.makePictureFromArray(nullptr, 0, 0, true, true, false, nullptr); }

    KGraphicStage picture;
    unsigned out[8] = {}; // two rows of four
};

// Or its own colour would show as a rim where a smooth picture mixes neighbours.
TEST_F(PreparedPixels, AClearOneTakesTheColourOfAnOpaqueNeighbour)
{
    picture.preparePixels(source, 3, 2, out, 4, toTheRightOfAColumn);
    EXPECT_EQ(out[2], clear) << "it does so without being asked to";

    bleedEdges();
    picture.preparePixels(source, 3, 2, out, 4, toTheRightOfAColumn);
    // Only the colour is taken over, and the alpha stays 0. Both pixels in the middle column touch
    // red as well as green and are expected to take the diagonal one: the upper is green though
    // red is beside it, the lower red though green is beside it.
    EXPECT_EQ(std::vector<unsigned>(out, out + 8),
              (std::vector<unsigned>{0, red, clearGreen, clearGreen, //
                                     0, clearRed, clearRed, green}));
}

TEST_F(PreparedPixels, ThoseInTheKeyColourAreClear)
{
    bleedEdges();
    picture.setColorKey(true, 255, 0, 0);
    // Converts just the red pixel. The key makes it clear, and as none of its neighbours is opaque
    // it keeps its own red.
    picture.preparePixels(source, 3, 2, out, 4, {0, 0, 1, 1, 0, 0});
    EXPECT_EQ(out[0], clearRed);
}

TEST_F(PreparedPixels, AMaskGivesThemItsGreenAsAlpha)
{
    // Green is the second lowest byte, so 0x8000 gives an alpha of 0x80 and 0xff00 one of 0xff.
    // The colours still come from the source.
    const unsigned mask[] = {0x8000, 0, 0, 0, 0, 0xff00};
    picture.preparePixelsWithMask(source, mask, 3, 2, out, 4, toTheRightOfAColumn);
    EXPECT_EQ(out[1], 0x80000000 | clearRed);
    EXPECT_EQ(out[7], green);
}

}
