/*
 * Checks how a large picture is cut into splices that fit on textures of 512 by 512, and how
 * triangles are clipped and interpolated. A splice names a rectangle of the picture, x1, y1 to x2,
 * y2, and the place on a texture where it goes. Splices may share picture rows, as edges are
 * copied, but not texture pixels; getNonOverlappingSplices then turns them into pieces that cover
 * the picture just once. The tests check such rules over many sizes and compare exact splices only
 * in simple cases.
 */
#include "platform/drawing/TextureCutter.h"
#include "platform/drawing/KGraphicHelper.h"

#include <gtest/gtest.h>

#include <vector>

// TextureCutter and KGraphicHelper cut up pictures that are larger than a texture.

namespace {

using Splices = std::vector<KGraphicSpliceStruct>;

// Splices must lie on their textures without touching each other's pixels.
void expectApart(const Splices& splices, const char* name)
{
    // Each pair is compared once, as j stays below i. Two splices are apart if they are on
    // different textures or if one ends where the other begins or earlier, so touching edges are
    // allowed.
    for (std::size_t i = 0; i < splices.size(); ++i) {
        const KGraphicSpliceStruct& a = splices[i];
        const float right = a.destX + a.x2 - a.x1, bottom = a.destY + a.y2 - a.y1;
        EXPECT_TRUE(a.destX >= 0 && a.destY >= 0 && right <= 512 && bottom <= 512) << name << i;
        for (std::size_t j = 0; j < i; ++j) {
            const KGraphicSpliceStruct& b = splices[j];
            EXPECT_TRUE(a.textureIndex != b.textureIndex || right <= b.destX || bottom <= b.destY ||
                        b.destX + b.x2 - b.x1 <= a.destX || b.destY + b.y2 - b.y1 <= a.destY)
                << name << i << " and " << j;
        }
    }
}

// The right and bottom edges don't belong to a splice, so a point on a shared edge counts for the
// next one.
bool covers(const Splices& splices, float x, float y)
{
    for (const KGraphicSpliceStruct& s : splices)
        if (x >= s.x1 && x < s.x2 && y >= s.y1 && y < s.y2)
            return true;
    return false;
}

TEST(TextureCutter, PacksEveryPixelOnceAndApart)
{
    const struct {
        const char* name;
        long width, height;
    } cases[] = {{"one texture ", 512, 512}, {"small ", 100, 60},   {"wide ", 1000, 300},
                 {"tall ", 200, 1300},       {"large ", 1100, 900}, {"fixed ", 800, 600}};
    for (const auto& test : cases) {
        const Splices splices = KGraphicHelper::splice(test.width, test.height);
        expectApart(splices, test.name);
        // Starting at 0.5 in steps of 7 hits the middle of pixels, away from the edges where
        // rounding could decide.
        for (float x = 0.5f; x < test.width; x += 7)
            for (float y = 0.5f; y < test.height; y += 7)
                ASSERT_TRUE(covers(splices, x, y)) << test.name << x << ", " << y;
    }
}

// A smooth picture mixes neighbours, and what stands below it on the texture would show.
TEST(TextureCutter, TheLastRowIsCopiedWhereTheTextureGoesOnBelowIt)
{
    TextureCutter cutter;
    ASSERT_TRUE(cutter.createSplices(512, 512));
    EXPECT_EQ(cutter.splices(), (Splices{{0, 0, 512, 512, 0, 0, 0}}));
    ASSERT_TRUE(cutter.createSplices(512, 100));
    // The picture ends at row 100 of the texture, so its last row, 99 to 100, is placed once more
    // at 100. At a height of 512 there is no room below and nothing to copy.
    EXPECT_EQ(cutter.splices(), (Splices{{0, 0, 512, 100, 0, 0, 0}, {0, 99, 512, 100, 0, 0, 100}}));
}

TEST(TextureCutter, APictureThatIsFarTooLargeIsNotCut)
{
    TextureCutter cutter;
    EXPECT_FALSE(cutter.createSplices(100000, 100000));
    // Where cutting fails, splice still answers with one splice for the whole picture, so here its
    // result isn't empty, but the splice is larger than a texture.
    EXPECT_EQ(KGraphicHelper::splice(100000, 100000), (Splices{{0, 0, 100000, 100000, 0, 0, 0}}));
    EXPECT_FALSE(cutter.createSplices(0, 5));
}

TEST(TextureCutter, PlacesTheLargerPiecesFirst)
{
    EXPECT_EQ(TextureCutter::compareNodes(5, 5, 5, 5), 0);
    EXPECT_EQ(TextureCutter::compareNodes(6, 5, 5, 5), -1);
    // A piece of 4 by 6 comes after one of 5 by 5 although it is taller, so height alone doesn't
    // decide. A result of -1 puts the first piece ahead.
    EXPECT_EQ(TextureCutter::compareNodes(4, 6, 5, 5), 1);
}

TEST(KGraphicHelper, PiecesCoverThePictureWithoutOverlap)
{
    const Splices shared = KGraphicHelper::splice(800, 600);
    const Splices pieces = KGraphicHelper::getNonOverlappingSplices(shared, 800, 600);
    float area = 0;
    for (const KGraphicSpliceStruct& piece : pieces)
        area += (piece.x2 - piece.x1) * (piece.y2 - piece.y1);
    // An overlap would raise the sum and a gap would lower it. The sum of 480000 is small enough
    // for a float to hold exactly.
    EXPECT_EQ(area, 800 * 600);

    EXPECT_TRUE(
        KGraphicHelper::getNonOverlappingSplices(Splices(TextureCutter::maxSplices + 1), 800, 600)
            .empty());
    EXPECT_TRUE(KGraphicHelper::getNonOverlappingSplices({}, 800, 600).empty());
}

// Twice its area is 10 * 10 = 100, the number that the next two tests build on.
constexpr KGraphicHelperTriangle triangle{{{0, 0}, {10, 0}, {0, 10}}};

TEST(KGraphicHelper, KeepsThePartOfATriangleInsideARectangle)
{
    const struct {
        const char* name;
        float left, top, right, bottom;
        std::size_t count;
        // Above y = 6 a triangle with sides of 4 is left, so "a corner" keeps 4 * 4 = 16 and "two
        // corners" the other 84. That rest has four corners and needs two triangles.
        float area2; // twice the area that is kept
    } cases[] = {
        {"inside", -1, -1, 11, 11, 1, 100}, {"above", 0, 20, 9, 30, 0, 0},
        {"a corner", 0, 6, 10, 10, 1, 16},  {"two corners", 0, 0, 10, 6, 2, 84},
        {"a square", 2, 2, 4, 4, 2, 8},
    };
    for (const auto& test : cases) {
        const auto kept =
            KGraphicHelper::clipTriangle(triangle, test.left, test.top, test.right, test.bottom);
        float area2 = 0;
        // The product has a sign, so a piece whose corners run the other way round would be
        // subtracted and the sum would miss.
        for (const auto& [c] : kept)
            area2 += (c[1].x - c[0].x) * (c[2].y - c[0].y) - (c[1].y - c[0].y) * (c[2].x - c[0].x);
        EXPECT_NEAR(area2, test.area2, 1e-4) << test.name;
        // The count is a minimum: clipping may cut the same area into more triangles.
        EXPECT_GE(kept.size(), test.count) << test.name;
    }
}

// The corners have (1, 2), (3, 4) and (5, 6).
TEST(KGraphicHelper, APointOfATriangleMixesTheValuesOfItsCorners)
{
    constexpr float area2 = 100;
    float s, t;
    KGraphicHelper::interpolateTriPoint(area2, triangle, 10, 0, 1, 2, 3, 4, 5, 6, s, t);
    EXPECT_FLOAT_EQ(s, 3) << "at the second corner";
    EXPECT_FLOAT_EQ(t, 4) << "at the second corner";
    KGraphicHelper::interpolateTriPoint(area2, triangle, 5, 5, 1, 2, 3, 4, 5, 6, s, t);
    // The point (5, 5) lies halfway between (10, 0) and (0, 10), so s is (3 + 5) / 2 = 4.
    EXPECT_FLOAT_EQ(s, 4) << "between the second and the third";
}

}
