#include "graphics/images/GridImage.h"

#include <gtest/gtest.h>

using namespace BGUI;

// Swaying plants are drawn as one strip of triangles, and are torn when its corners are out of order.
TEST(GridImage, TheStripZigZagsDownTheGrid)
{
    const struct {
        int columns, rows;
        std::vector<std::array<int, 2>> expected;
    } cases[] = {
        {2, 1, {{0, 0}, {0, 1}, {1, 0}, {1, 1}, {2, 0}, {2, 1}}},
        {1, 2, {{0, 0}, {0, 1}, {1, 0}, {1, 1}, {1, 1}, {1, 2}, {0, 1}, {0, 2}}},
    };
    for (const auto& c : cases) {
        GridImage grid;
        grid.createGrid(c.columns, c.rows);
        for (std::size_t i = 0; i < c.expected.size(); ++i) {
            std::array<int, 2> at{};
            grid.getGridPos(static_cast<int>(i), at[0], at[1]);
            EXPECT_EQ(at, c.expected[i]) << "vertex " << i;
        }
    }
}
