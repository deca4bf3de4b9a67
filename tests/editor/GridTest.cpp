#include "editor/Grid.h"

#include <gtest/gtest.h>

#include <climits>

namespace {

using BGUI::Vector2d;

// An author may type any size and offset, and gets the same lines with the smallest numbers.
TEST(GridTest, KeepsTheOffsetWithinHalfACell)
{
    const std::pair<Grid::Axis, Grid::Axis> cases[] = {
        // as typed, and as kept
        {{10, 17}, {10, -3}},         {{-8, 0}, {8, 0}},  {{10, -5}, {10, -5}},
        {{10, 15}, {10, 5}},          {{0, 17}, {0, 17}}, {{1, INT_MAX}, {1, 0}},
        {{INT_MIN, 0}, {INT_MAX, 0}},
    };
    for (auto [axis, expected] : cases) {
        axis.normalise();
        EXPECT_EQ(axis, expected) << axis.size << " " << axis.offset;
    }
}

// Of an element's two edges, the one that is nearer to a line moves onto it.
TEST(GridTest, SnapsTheNearerEdge)
{
    const Grid::Axis everyTen = {10, 0};
    EXPECT_EQ(everyTen.getSnapAdjust(12, 23), 10 - 12);
    EXPECT_EQ(everyTen.getSnapAdjust(14, 29), 30 - 29);
    EXPECT_EQ(everyTen.getSnapAdjust(-10, 4), 0) << "it moves off its line";

    const Grid::Axis shifted = {10, 3}; // lines at -17, -7, 3 and so on
    EXPECT_EQ(shifted.getSnapAdjust(-16, -12), -17 - -16);

    const Grid::Axis withoutLines = {0, 3};
    EXPECT_EQ(withoutLines.getSnapAdjust(12, 23), 0);
}

// How many elements a drag with the paint tool makes.
class PaintDragTest : public testing::Test {
protected:
    static std::vector<Vector2d> paintTo(const Vector2d& end, double seconds,
                                         const Vector2d& size = {10, 10})
    {
        return Grid().getDragCreationPoints({}, end, size, seconds);
    }
};

TEST_F(PaintDragTest, ALongAndSlowOneMakesARow)
{
    EXPECT_EQ(paintTo({-30, 0}, 1), (std::vector<Vector2d>{{0, 0}, {-10, 0}, {-20, 0}, {-30, 0}}));
}

TEST_F(PaintDragTest, AnyOtherMakesOneElement)
{
    EXPECT_EQ(paintTo({-30, 0}, 0.3).size(), 1) << "although it was quick";
    EXPECT_EQ(paintTo({5, 5}, 9).size(), 1) << "although it was short";
    EXPECT_EQ(paintTo({50, 50}, 9, {0, 0}).size(), 1) << "although the element has no size";
}

TEST_F(PaintDragTest, NoneMakesMoreElementsThanTheEditorCanBear)
{
    EXPECT_EQ(paintTo({1e12, 1e12}, 9).size(), Grid::mostDragCopies);
}

}
