/*
 * Checks the packing in two ways: random extents for the rules that any packing must keep, and a
 * table of extents for the exact size of the sheet. The spot at an index belongs to the extent at
 * the same index. A packing that doesn't fit comes back without a value.
 */
#include "datamaker/Packer.h"

#include <gtest/gtest.h>

#include <random>

namespace datamaker {
namespace {

// Rectangles that only touch don't overlap: one from x 0 with width 10 and one at x 10 are apart.
bool overlap(Spot a, Extent sizeA, Spot b, Extent sizeB)
{
    return a.x < b.x + sizeB.width && b.x < a.x + sizeA.width && a.y < b.y + sizeB.height &&
           b.y < a.y + sizeA.height;
}

// Many small pictures share one large one, the sheet.
TEST(Packer, keepsRectanglesApartAndOnTheSheet)
{
    // The fixed seed gives the same extents in every run, so a failure can be repeated.
    std::mt19937 random(7);
    for (int round = 0; round < 30; ++round) {
        std::vector<Extent> extents(1 + random() % 60);
        for (Extent& extent : extents)
            extent = {int(1 + random() % 150), int(1 + random() % 150)};

        const auto packing = pack(extents, 2048);
        ASSERT_TRUE(packing);
        for (std::size_t i = 0; i < extents.size(); ++i) {
            const Spot spot = packing->spots[i];
            EXPECT_GE(spot.x, 0);
            EXPECT_GE(spot.y, 0);
            EXPECT_LE(spot.x + extents[i].width, packing->sheet.width);
            EXPECT_LE(spot.y + extents[i].height, packing->sheet.height);
            for (std::size_t j = 0; j < i; ++j)
                EXPECT_FALSE(overlap(spot, extents[i], packing->spots[j], extents[j]));
        }
    }
}

// A larger sheet wastes memory. Its sides are multiples of 32 pixels, and here at most 256.
TEST(Packer, takesTheSmallestSheetThatHolds)
{
    // Two of 130 x 70 can't stand side by side, as 260 is more than 256. Stacked they need 130 x
    // 140, rounded up to 160 x 160.
    const struct {
        std::vector<Extent> extents;
        Extent sheet; // without width: they don't fit
    } cases[] = {
        {{}, {32, 32}},
        {{{64, 64}}, {64, 64}},
        {{{65, 10}}, {96, 32}},
        {{{10, 65}}, {32, 96}},
        {{{130, 70}, {130, 70}}, {160, 160}},
        {{{64, 128}, {256, 64}, {192, 60}, {192, 60}}, {256, 192}}, // two fill a hole
        {{{256, 256}}, {256, 256}},
        {{{256, 256}, {1, 1}}, {}},
        {{{257, 1}}, {}},
    };

    for (const auto& [extents, sheet] : cases) {
        // A missing packing becomes an empty one, whose sheet has to equal the {} of the rows that
        // don't fit.
        const Extent chosen = pack(extents, 256).value_or(Packing{}).sheet;
        EXPECT_EQ(chosen.width, sheet.width);
        EXPECT_EQ(chosen.height, sheet.height);
    }
}

}
}
