/*
 * Records what the shape drawing hands to its picture and checks the numbers, without any window.
 * The fixture gives the shapes a recording picture and keeps a pointer to it, sets a small global
 * display and a view that doubles coordinates. Each test draws or queues shapes, then counts the
 * recorded operations or compares their values, clearing the record where it goes on to another
 * case.
 */
#include "graphics/Shapes.h"

#include "core/Display.h"
#include "graphics/SpriteToScreen.h"
#include "support/RecordingGraphic.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <utility>

using namespace BGUI;

namespace {

// Only the editors and developer switches draw polygons, circles, arrows, dashed lines and queued shapes.
class ShapesTest : public testing::Test {
protected:
    // The shapes are made by makePicture, which also sets the pointer to the recorder. That works
    // because the pointer is declared before the shapes: the other way round, its own initializer
    // would set it back to null afterwards.
    ShapesTest() : shapes(makePicture())
    {
        display.width = 320;
        display.height = 200;
        // Maps 100 units each way onto 200 pixels, starting at 0, 0 in both.
        view.set(0, 0, 100, 100, 0, 0, 200, 200); // 2 pixels a unit
    }
    // The display is global, so its size mustn't be left to other tests.
    ~ShapesTest() override { display = {}; }

    int count(const std::string& operation) const
    {
        return static_cast<int>(
            std::ranges::count(graphic->blits, operation, &support::Blit::operation));
    }
    const std::vector<float>& values(std::size_t blit) const
    {
        // Using at() makes a test fail with an exception when fewer things were drawn than it
        // expects. The reference ends with the next clear().
        return graphic->blits.at(blit).values;
    }
    void clear() { graphic->blits.clear(); }

    support::RecordingGraphic* graphic = nullptr; // of the shapes
    Shapes shapes;
    SpriteToScreen view;

private:
    std::unique_ptr<KGraphic> makePicture()
    {
        auto picture = std::make_unique<support::RecordingGraphic>();
        // The shapes take over the picture, so this pointer only borrows it and is good for as
        // long as they live.
        graphic = picture.get();
        return picture;
    }
};

}

// Things in the level are drawn through its view, and those on the screen without one.
TEST_F(ShapesTest, CoordinatesGoThroughTheViewOrStay)
{
    shapes.drawLine(&view, 1, 2, 3, 4, 0.1, 0.2, 0.3, 0.4);
    EXPECT_EQ(values(0), (std::vector<float>{2, 4, 6, 8, 0.1f, 0.2f, 0.3f, 0.4f}));
    shapes.drawFillRect(nullptr, 1, 2, 3, 4, 1, 1, 1, 1);
    EXPECT_EQ(values(1), (std::vector<float>{1, 2, 3, 4, 1, 1, 1, 1}));
    shapes.drawFillRectAdd(&view, 1, 2, 3, 4, 1, 1, 1, 1); // always on the screen
    EXPECT_EQ(values(2), values(1));
}

TEST_F(ShapesTest, TwoSidesOfAFrameMeetInEachCorner)
{
    shapes.drawRectEdge(nullptr, 1, 2, 5, 9, 1, 1, 1, 1);
    std::map<std::pair<float, float>, int> ends;
    // A side holds its two ends as x, y, x, y. Four sides have eight ends, so each of the four
    // corners must come up twice.
    for (const support::Blit& side : graphic->blits) {
        ++ends[{side.values[0], side.values[1]}];
        ++ends[{side.values[2], side.values[3]}];
    }
    EXPECT_EQ(ends, (std::map<std::pair<float, float>, int>{
                        {{1, 2}, 2}, {{5, 2}, 2}, {{5, 9}, 2}, {{1, 9}, 2}}));
}

TEST_F(ShapesTest, AGradientHasAColourForEachCorner)
{
    shapes.drawFillQuad(&view, 0, 0, 4, 0, 4, 3, 0, 3, Colour(1, 0, 0, 1), Colour(0, 1, 0, 1),
                        Colour(0, 0, 1, 1), Colour(1, 1, 1, 0));
    // The eight coordinates are doubled by the view, such as 4, 3 to 8, 6, and the four colours
    // follow in the order of the corners.
    EXPECT_EQ(values(0), (std::vector<float>{0, 0, 8, 0, 8, 6, 0, 6, //
                                             1, 0, 0, 1, 0, 1, 0, 1, 0, 0, 1, 1, 1, 1, 1, 0}));
}

TEST_F(ShapesTest, PolygonsNeedThreePoints)
{
    const std::vector<Vector2d> points = {{0, 0}, {4, 0}, {5, 3}, {2, 5}, {0, 3}};
    for (std::size_t n = 0; n <= points.size(); ++n) {
        const std::vector<Vector2d> some(points.begin(), points.begin() + n);
        clear();
        shapes.drawPoly(nullptr, some, 1, 1, 1, 1);
        // An outline has as many sides as points, and a filled polygon is cut into n - 2
        // triangles: 5 points give 5 lines and 3 triangles.
        EXPECT_EQ(count("drawLine"), n < 3 ? 0 : n);
        shapes.drawFillPoly(nullptr, some, 1, 1, 1, 1);
        EXPECT_EQ(count("drawArbitraryQuad"), n < 3 ? 0 : n - 2);
    }
}

TEST_F(ShapesTest, GapsAreAsLongAsTheDashesBetweenThem)
{
    shapes.drawDashedLine(nullptr, 0, 7, 23, 7, 1, 1, 1, 1);
    ASSERT_GE(count("drawLine"), 2);
    // The first dash begins at x = 0, so the x of its end is its length. The second must then
    // reach from two to three times that.
    const float dash = values(0)[2];
    EXPECT_GT(dash, 0);
    EXPECT_EQ(values(1)[0], 2 * dash);
    EXPECT_EQ(values(1)[2], 3 * dash);

    clear();
    shapes.drawDashedLine(nullptr, 3, 3, 3, 3, 1, 1, 1, 1);
    EXPECT_TRUE(graphic->blits.empty()) << "a line without a length is drawn";
}

TEST_F(ShapesTest, AnArrowHasItsHeadAtItsEnd)
{
    shapes.drawArrow(nullptr, 0, 0, 10, 0, 1, 1, 1, 1);
    // The shaft is blit 0 and the head blit 1. Its tip is the arrow's end at 10, 0, its base lies
    // 8 behind and reaches 4 to either side.
    const float expected[] = {2, 4, 10, 0, 2, -4, 2, -4}; // a triangle: the last corner comes twice
    for (int i = 0; i < 8; ++i)
        EXPECT_NEAR(values(1)[i], expected[i], 0.001);
}

// A frame is darkened around a hole. Where two of its parts overlapped, it would be too dark.
TEST_F(ShapesTest, TheCutOutCoversTheFrameOnce)
{
    shapes.drawRectCutOut(nullptr, 0, 0, 10, 10, 3, 4, 6, 8, 1, 1, 1, 1);
    // Adds up the rectangles. A part covered twice would count twice and bring the sum above 100 -
    // 12 = 88.
    double area = 0;
    for (const support::Blit& blit : graphic->blits)
        area += (blit.values[2] - blit.values[0]) * (blit.values[3] - blit.values[1]);
    EXPECT_EQ(area, 10 * 10 - 3 * 4);
}

TEST_F(ShapesTest, FilledCirclesDrawTheRowsThatCanBeSeen)
{
    // The rows go from 50 - 3 = 47 to 52, six in all. The fourth is the one through the centre and
    // has the full width from 97 to 103.
    shapes.drawFillCircle(nullptr, 100, 50, 3, 1, 1, 1, 1);
    ASSERT_EQ(count("drawLine"), 6);
    EXPECT_EQ(values(0)[1], 47);
    EXPECT_EQ(values(3)[0], 97);
    EXPECT_EQ(values(3)[2], 103);

    // Rows outside of the screen are left out: around y = 198 with radius 10 they would go from
    // 188 to 207, and 12 of them lie above 200. The radius of 1e12 would take endless time if the
    // rows were cut off only one by one.
    const struct {
        double y, radius;
        int rows; // of the screen's 200
    } cases[] = {{50, 0.4, 0},  {50, -5, 0},      {0, 10, 10},
                 {198, 10, 12}, {100, 1e12, 200}, {900, 5, 0}};
    for (const auto& c : cases) {
        clear();
        shapes.drawFillCircle(nullptr, 100, c.y, c.radius, 1, 1, 1, 1);
        EXPECT_EQ(count("drawLine"), c.rows) << c.y << ", " << c.radius;
    }
}

TEST_F(ShapesTest, LargerCirclesHaveMoreSidesUpToALimit)
{
    const auto sidesOf = [this](double radius) {
        clear();
        shapes.drawCircleEdge(nullptr, 0, 0, radius, 1, 1, 1, 1);
        return count("drawLine");
    };
    EXPECT_GE(sidesOf(8), 8) << "a small circle has corners";
    EXPECT_GT(sidesOf(60), sidesOf(8));
    EXPECT_GT(sidesOf(200), sidesOf(60));
    EXPECT_LT(sidesOf(1e30), 1000) << "a huge circle takes for ever";
}

TEST_F(ShapesTest, ACircleOutsideTheViewIsNotDrawn)
{
    // The view begins at x = 0. From -10, a radius of 9 ends at -1 outside of it, and one of 11
    // reaches 1 inside.
    shapes.drawCircleEdge(&view, -10, 50, 9, 1, 1, 1, 1);
    EXPECT_TRUE(graphic->blits.empty());
    shapes.drawCircleEdge(&view, -10, 50, 11, 1, 1, 1, 1);
    EXPECT_FALSE(graphic->blits.empty());
}

TEST_F(ShapesTest, QueuedShapesAreDrawnForEachCameraUntilTheyAreCleared)
{
    // The first argument tells whether the view applies: the same line begins at 2 with it and at
    // 1 without it.
    shapes.addDrawLine(true, 1, 1, 2, 2, 1, 1, 1, 1);
    shapes.addDrawLine(false, 1, 1, 2, 2, 1, 1, 1, 1);
    shapes.addDelayDrawFillPoly(true, {{0, 0}, {1, 0}, {1, 1}}, 1, 1, 1, 1);
    EXPECT_TRUE(graphic->blits.empty());

    shapes.drawDelayDraws(&view);
    shapes.drawDelayDraws(&view);
    // Three shapes drawn twice make six blits, as drawing doesn't empty the queue. Blit 5 is the
    // triangle of the second round, whose second corner moves from x = 1 to 2.
    ASSERT_EQ(graphic->blits.size(), 6u);
    EXPECT_EQ(values(0)[0], 2);
    EXPECT_EQ(values(1)[0], 1);
    EXPECT_EQ(values(5)[2], 2);

    clear();
    shapes.clearDelayDraws();
    shapes.drawDelayDraws(&view);
    EXPECT_TRUE(graphic->blits.empty());
}

TEST_F(ShapesTest, QueuedCirclesStayFilledOrHollow)
{
    shapes.addDelayDrawFillCircle(true, 50, 50, 4, 1, 1, 1, 1);
    shapes.drawDelayDraws(&view);
    // A radius of 4 units is 8 pixels in this view, so the circle has 16 rows.
    EXPECT_EQ(count("drawLine"), 2 * 8); // a row for each pixel

    clear();
    shapes.clearDelayDraws();
    shapes.addDelayDrawCircleEdge(false, 50, 50, 60, 1, 1, 1, 1);
    shapes.drawDelayDraws(&view);
    // Takes the record out and leaves an empty one for the direct drawing, which must give the
    // same blits as the queued one.
    const std::vector<support::Blit> queued = std::exchange(graphic->blits, {});
    shapes.drawCircleEdge(nullptr, 50, 50, 60, 1, 1, 1, 1);
    EXPECT_EQ(queued, graphic->blits) << "it isn't an outline";
}

TEST(ShapesWithoutWindow, DrawNothing)
{
    // Without a picture there is nothing to count: the calls just have to return.
    Shapes shapes(nullptr);
    shapes.drawRectEdge(nullptr, 0, 0, 1, 1, 1, 1, 1, 1);
    shapes.drawFillTriangle(nullptr, 0, 0, 1, 1, 1, 0, 1, 1, 1, 1);
}
