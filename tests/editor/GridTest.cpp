#include "editor/Grid.h"

#include <gtest/gtest.h>

#include <climits>

namespace {

using BGUI::Vector2d;

TEST(GridTest, KeepsTheOffsetWithinHalfACell)
{
    const std::pair<Grid::Axis, Grid::Axis> cases[] = {
        {{10, 17}, {10, -3}},         {{-8, 0}, {8, 0}},  {{10, -5}, {10, -5}},
        {{10, 15}, {10, 5}},          {{0, 17}, {0, 17}}, {{1, INT_MAX}, {1, 0}},
        {{INT_MIN, 0}, {INT_MAX, 0}},
    };
    for (auto [axis, expected] : cases) {
        axis.normalise();
        EXPECT_EQ(axis, expected) << axis.size << " " << axis.offset;
    }
}

// What reaches from 12 to 23 moves by -2, so that its left edge stands on the grid line at 10.
TEST(GridTest, SnapsTheNearerEdge)
{
    EXPECT_EQ((Grid::Axis{10, 0}.getSnapAdjust(12, 23)), -2);
    EXPECT_EQ((Grid::Axis{10, 0}.getSnapAdjust(14, 29)), 1);
    EXPECT_EQ((Grid::Axis{10, 0}.getSnapAdjust(-10, 4)), 0);
    EXPECT_EQ((Grid::Axis{10, 3}.getSnapAdjust(-16, -12)), -1);
    EXPECT_EQ((Grid::Axis{0, 3}.getSnapAdjust(12, 23)), 0);
}

TEST(GridTest, OnlyALongAndSlowDragMakesRowsAndTheirNumberIsBounded)
{
    const Grid grid;
    const Vector2d size = {10, 10};
    EXPECT_EQ(grid.getDragCreationPoints({}, {-30, 0}, size, 1),
              (std::vector<Vector2d>{{0, 0}, {-10, 0}, {-20, 0}, {-30, 0}}));
    EXPECT_EQ(grid.getDragCreationPoints({}, {-30, 0}, size, 0.3).size(), 1);
    EXPECT_EQ(grid.getDragCreationPoints({}, {5, 5}, size, 9).size(), 1);
    EXPECT_EQ(grid.getDragCreationPoints({}, {50, 50}, {0, 0}, 9).size(), 1);
    EXPECT_EQ(grid.getDragCreationPoints({}, {1e12, 1e12}, size, 9).size(), Grid::mostDragCopies);
}

}
