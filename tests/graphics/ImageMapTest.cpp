#include "graphics/images/ImageMap.h"

#include "core/math/Colour.h"
#include "graphics/images/NaturalExtents.h"
#include "support/RecordDrawing.h"

#include <gtest/gtest.h>

using namespace BGUI;
using support::Blit;

namespace {

class ImageMapTest : public testing::Test {
protected:
    ImageMapTest()
    {
        // 20 x 10 pixels at (50, 60), cut from an artwork of 40 x 30.
        map.addCell(50, 60, 70, 70, 3, 4, 40, 30, 2);
        graphic = &support::recordDrawing(map);
        map.setCell(0);
    }

    ImageMap map;
    support::RecordingGraphic* graphic; // the map's
};

// Where a turned and scaled draw puts a pixel of the picture.
Vector2d landing(const Blit& blit, double u, double v)
{
    EXPECT_EQ(blit.operation, "blitAlphaRectFxFScale2");
    const std::vector<float>& a = blit.values;
    const double w = a[2] - a[0];
    const double h = a[3] - a[1];
    const bool flipX = a[10] != 0;
    const bool flipY = a[11] != 0;
    Vector2d fromPivot((flipX ? a[2] - u : u - a[0]) - w / 2 - a[12],
                       (flipY ? a[3] - v : v - a[1]) - h / 2 - a[13]);
    fromPivot = {fromPivot.x * a[7], fromPivot.y * a[8]};
    fromPivot.rotatePoint(a[6]);
    return Vector2d(a[4] + w / 2 + a[12], a[5] + h / 2 + a[13]) + fromPivot;
}

void expectNear(const Vector2d& point, double x, double y)
{
    EXPECT_NEAR(point.x, x, 0.001);
    EXPECT_NEAR(point.y, y, 0.001);
}

}

// The empty edges of an artwork are cut off, and still count for its place. Widgets are drawn like this.
TEST_F(ImageMapTest, APictureStandsWhereItsWholeArtworkIsPlaced)
{
    const struct {
        bool flipX, flipY;
        float left, top;
    } cases[] = {
        {false, false, 100 + 3, 50 + 4},
        {true, false, 100 + 40 - 20 - 3, 50 + 4},
        {false, true, 100 + 3, 50 + 30 - 10 - 4},
    };
    for (const auto& c : cases) {
        map.blitAlphaRect(100, 50, c.flipX, c.flipY);
        EXPECT_EQ(graphic->blits.back(),
                  (Blit{"blitAlphaRect",
                        {50, 60, 70, 70, c.left, c.top, float(c.flipX), float(c.flipY)}}));
    }
}

TEST_F(ImageMapTest, NothingIsDrawnOutsideOfTheClip)
{
    const int x = 97; // the picture then reaches from 100 to 120
    map.setClip(true, 0, 0, 110, 1000);
    map.blitAlphaRect(x, 50, false, false);
    EXPECT_EQ(graphic->blits,
              (std::vector{Blit{"blitAlphaRect", {50, 60, 50 + 10, 70, 100, 54, 0, 0}}}))
        << "it isn't only its left half";
    graphic->blits.clear();
    map.setClip(true, 0, 0, 100, 1000);
    map.blitAlphaRect(x, 50, false, false);
    EXPECT_TRUE(graphic->blits.empty());

    // On the left and at the top the source begins later too, and at the bottom it ends earlier.
    map.setClip(true, 105, 58, 1000, 60);
    const ImageMap::Placement p = map.getCoords(100, 50);
    EXPECT_EQ(p.srcX1, 52);
    EXPECT_EQ(p.srcY1, 64);
    EXPECT_EQ(p.srcY2, 66);
    EXPECT_EQ(p.dstX1, 105);
    EXPECT_EQ(p.dstY1, 58);
}

// Scenery, effects and signs are drawn like this.
TEST_F(ImageMapTest, TurnsAndScalesAboutThePointThatItPlaces)
{
    // The cell's top-left pixel is the artwork's (3, 4), so the artwork's centre is the cell's (17, 11).
    map.blitAlphaFxFCustomCenter(200, 100, 10, 6, 90, 2, 1);
    expectNear(landing(graphic->blits.back(), 50 + 7, 60 + 2), 200, 100);
    expectNear(landing(graphic->blits.back(), 50, 60), 200 + 2 * -2, 100 + 2 * 7);

    map.blitAlphaFxFCenter(200, 100, 33, 1.5, 1);
    expectNear(landing(graphic->blits.back(), 50 + 17, 60 + 11), 200, 100);

    map.blitAlphaFxFTopLeft(200, 100, 0, 3, 1);
    expectNear(landing(graphic->blits.back(), 50, 60), 200 + 3 * 3, 100 + 3 * 4);

    // Flipped, the mirrored artwork has its centre in the same place.
    map.blitAlphaFxFCenter(200, 100, 0, 1, 1, true, true);
    expectNear(landing(graphic->blits.back(), 50, 60), 200 + 17, 100 + 11);
}

// The edges of scenery are cut off like this.
TEST_F(ImageMapTest, WhatATrimLeavesOfAPictureDoesNotMove)
{
    for (const bool flip : {false, true}) {
        map.blitAlphaFxFCenter(200, 100, 0, 2, 1, flip, flip);
        const Vector2d whole = landing(graphic->blits.back(), 60, 65);
        map.blitAlphaFxFCenterClipSource(200, 100, 0, 2, 1, flip, flip, {2, 4, 6, 2});
        expectNear(landing(graphic->blits.back(), 60, 65), whole.x, whole.y);
        EXPECT_EQ(graphic->blits.back().values[0], 52);
        EXPECT_EQ(graphic->blits.back().values[3], 68);
    }
}

// Creatures are made of such pictures. Their units are the "raw" ones of the skeleton.
TEST_F(ImageMapTest, AMatrixPlacesTheArtworksCentreInTheUnitsOfCreatures)
{
    Matrix2d m;
    m.setTranslate(500, 300);
    m.scale(4);
    map.blitAlphaRectCellSourceFxFMat(m);
    // Two pixels make a raw unit, so a pixel is 2 units of the screen; the corner is at (-17, -11).
    EXPECT_EQ(
        graphic->blits.back(),
        (Blit{"blitAlphaRectFxFMat", {50, 60, 70, 70, 2, 0, 500 - 17 * 2, 0, 2, 300 - 11 * 2, 1}}));
}

TEST_F(ImageMapTest, EachCornerHasItsColourAndFadesWithThePicture)
{
    constexpr float half = 0.5f;
    const Colour red(1, 0, 0, half);
    const Colour white;
    map.blitAlphaRectCellSourceFxFMat(Matrix2d(), red, white, white, white, half);
    const std::vector<float>& values = graphic->blits.back().values;
    constexpr std::size_t colours = 11; // the first of four times red, green, blue and opacity
    ASSERT_EQ(values.size(), colours + 4 * 4);
    EXPECT_EQ(values[colours - 1], 1) << "it fades twice";
    EXPECT_EQ(values[colours + 3], half * half) << "the first corner";
    EXPECT_EQ(values[colours + 7], half) << "the second corner";
}

TEST_F(ImageMapTest, AMatrixOfSixNumbersPlacesTheTopLeftCorner)
{
    map.blitAlphaRectCellSourceFxFMat(1, 0, 10, 0, 1, 20);
    EXPECT_EQ(graphic->blits.back(), (Blit{"blitArbitraryQuad",
                                           {50, 60, 70, 60, 70, 70, 50, 70, 10.5f, 20.5f, 30.5f,
                                            20.5f, 30.5f, 30.5f, 10.5f, 30.5f}}));
}

// First come the corners in the picture, then those on the screen.
TEST_F(ImageMapTest, QuadsTakeTheCellOrAnyPartOfThePicture)
{
    map.blitAlphaQuad(1, 2, 3, 4, 5, 6, 7, 8);
    map.blitArbitraryQuadCustomUVOffsetCell(0, 0, 5, 0, 5, 4, 0, 4, 1, 2, 3, 4, 5, 6, 7, 8);
    map.blitArbitraryQuadCustomUV(0, 0, 5, 0, 5, 4, 0, 4, 1, 2, 3, 4, 5, 6, 7, 8);
    map.stretchAlphaRect(1, 2, 3, 4, 0, 0.5f);
    map.blitAlphaRectFxFMat(0, 0, 10, 20, 2, 0, 100, 0, 3, 200, 1);
    EXPECT_EQ(graphic->blits,
              (std::vector<Blit>{
                  {"blitArbitraryQuad", {50, 60, 70, 60, 70, 70, 50, 70, 1, 2, 3, 4, 5, 6, 7, 8}},
                  {"blitArbitraryQuad", {50, 60, 55, 60, 55, 64, 50, 64, 1, 2, 3, 4, 5, 6, 7, 8}},
                  {"blitArbitraryQuad", {0, 0, 5, 0, 5, 4, 0, 4, 1, 2, 3, 4, 5, 6, 7, 8}},
                  {"stretchAlphaRect", {50, 60, 70, 70, 1, 2, 3, 4, 0.5f, 0, 0, 0, 0, 0}},
                  {"blitArbitraryQuad",
                   {0, 0, 10, 0, 10, 20, 0, 20, 100.5f, 200.5f, 120.5f, 200.5f, 120.5f, 260.5f,
                    100.5f, 260.5f}},
              }));
}

TEST_F(ImageMapTest, DrawsNothingWithoutPictureOrCell)
{
    const auto drawn = [&](ImageMap& from) {
        graphic->blits.clear();
        from.blitAlphaRect(0, 0);
        from.blitAlphaFxFCenter(0, 0, 0, 1, 1);
        from.blitAlphaRectCellSourceFxFMat(Matrix2d());
        from.blitAlphaQuad(0, 0, 1, 0, 1, 1, 0, 1);
        return graphic->blits.size();
    };
    EXPECT_EQ(drawn(map), 4u);

    map.setCell(1);
    EXPECT_EQ(drawn(map), 0u);
    EXPECT_EQ(map.getCellWidth(), 0);

    map.setCell(0);
    map.setNullPiece(true);
    EXPECT_EQ(drawn(map), 0u);

    ImageMap unloaded;
    unloaded.addCell(0, 0, 4, 4, 0, 0, 4, 4, 1);
    unloaded.setCell(0);
    unloaded.setAdditiveBlending();
    EXPECT_EQ(drawn(unloaded), 0u);

    // A new picture comes without a current cell.
    map.setNullPiece(false);
    map.setGraphic(std::make_unique<support::RecordingGraphic>());
    EXPECT_EQ(map.getCellWidth(), 0);
}

// The list of pictures can ask for such a grid.
TEST(ImageMapCells, GridsGoRowByRow)
{
    const struct {
        int width, height;
        bool padded;
        int cellSize, number;
        std::vector<std::array<int, 4>> expected;
    } cases[] = {
        {100,
         70,
         false,
         32,
         4,
         {{0, 0, 32, 32}, {32, 0, 64, 32}, {64, 0, 96, 32}, {0, 32, 32, 64}}},
        {64, 32, true, 30, -1, {{1, 1, 31, 31}, {33, 1, 63, 31}}},
        {64, 32, false, 0, -1, {}},
        {-1, -1, false, 8, -1, {}},
    };
    for (const auto& c : cases) {
        ImageMap map;
        map.setDim(c.width, c.height);
        if (c.padded)
            map.cellGridPadded(c.cellSize, c.cellSize, c.number);
        else
            map.cellGrid(c.cellSize, c.cellSize, c.number);
        ASSERT_EQ(map.getNumCells(), static_cast<int>(c.expected.size()));
        for (int i = 0; i < map.getNumCells(); ++i) {
            const Cell& cell = *map.getCell(i);
            EXPECT_EQ((std::array{cell.x1, cell.y1, cell.x2, cell.y2}), c.expected[i]);
            EXPECT_EQ(cell.origWidth, c.cellSize);
        }
    }
}

namespace {

// A picture that can be drawn into and gives back two opaque pixels: at (5, -7) and (-3, 2) from its middle.
class ReadablePicture : public support::RecordingGraphic {
public:
    bool makeRenderTarget(long width, long height, bool, bool, bool) override
    {
        side = width;
        return true;
    }
    void getPixels(unsigned int*& pixels) override
    {
        pixels = new unsigned int[side * side]{};
        pixels[(side / 2 - 7) * side + side / 2 + 5] = 0x01000000;
        pixels[(side / 2 + 2) * side + side / 2 - 3] = 0xffffffff;
        pixels[0] = 0x00ffffff;
    }

private:
    long side = 0;
};

}

// With them, the definition editor measures how much room a creature takes that moves its parts.
TEST(NaturalExtents, WidenTheBoxByOpaquePixelsOrSayThatTheyCannot)
{
    int x1 = 0, y1 = 0, x2 = 1, y2 = 9;
    support::RecordingGraphic unreadable;
    EXPECT_FALSE(widenByNaturalExtents(unreadable, [](const Matrix2d&) {}, x1, y1, x2, y2));
    EXPECT_EQ((std::array{x1, y1, x2, y2}), (std::array{0, 0, 1, 9}));

    ReadablePicture picture;
    EXPECT_TRUE(widenByNaturalExtents(picture, [](const Matrix2d&) {}, x1, y1, x2, y2));
    EXPECT_EQ((std::array{x1, y1, x2, y2}), (std::array{-3, -7, 5, 9}));
}
