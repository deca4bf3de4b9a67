/*
 * Checks what polygons, paths and simple shapes draw, without a screen. They are handed a canvas
 * that turns each drawing call into a short text and keeps its colour, and the tests compare these
 * lists. Since the view doubles and shifts the world, the numbers also reveal whether a shape
 * converted its points, and whether it rounded them before or after that.
 */
#include "core/Canvas.h"

#include "core/math/AARect.h"
#include "core/math/Circle.h"
#include "core/math/ConvexPolygon.h"
#include "core/math/Path.h"
#include "core/math/RotRect.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <string>
#include <vector>

using namespace BGUI;

namespace {

// Writes down what is drawn, under a view that shows the world at twice its size and 100 px to the
// right.
class NotedCanvas : public Canvas {
public:
    // The offset and the scale differ from doing nothing, so a point that skips this conversion
    // shows up: (10, 20) has to arrive as (120, 40).
    Vector2d toScreen(const Vector2d& world) const override { return world * 2 + Vector2d(100, 0); }

    void drawLine(const Vector2d& from, const Vector2d& to, const Colour& colour) override
    {
        note("line", {from, to}, colour);
    }
    void drawFillRect(const Vector2d& a, const Vector2d& b, const Colour& colour) override
    {
        note("rect", {a, b}, colour);
    }
    void drawRectEdge(const Vector2d& a, const Vector2d& b, const Colour& colour) override
    {
        note("edge", {a, b}, colour);
    }
    void drawFillTriangle(const Vector2d& p, const Vector2d& q, const Vector2d& r,
                          const Colour& colour) override
    {
        note("triangle", {p, q, r}, colour);
    }
    void drawFillCircle(const Vector2d& centre, double radius, const Colour& colour) override
    {
        note("disc", {centre, {radius, radius}}, colour);
    }
    void drawCircleEdge(const Vector2d& centre, double radius, const Colour& colour) override
    {
        note("circle", {centre, {radius, radius}}, colour);
    }
    void plotPixel(const Vector2d& point, const Colour& colour) override
    {
        note("pixel", {point}, colour);
    }

    // Both lists grow together in note(), so the colour of a note has the same index.
    std::vector<std::string> notes;
    std::vector<Colour> colours;

private:
    // Rounds to whole pixels to keep the expected texts short; 120.8 is noted as 121.
    void note(const std::string& what, const std::vector<Vector2d>& points, const Colour& colour)
    {
        std::string text = what;
        for (const Vector2d& p : points)
            text += " " + std::to_string(std::lround(p.x)) + "," + std::to_string(std::lround(p.y));
        notes.push_back(text);
        colours.push_back(colour);
    }
};

using Notes = std::vector<std::string>;
// Its red, green and blue all differ, which makes an inverted colour easy to tell from it.
const Colour orange(1, 0.5f, 0, 1);

}

TEST(Canvas, APolygonShowsItsAreaInTrianglesItsOutlineAndItsCorners)
{
    ConvexPolygon polygon;
    // The area keeps its fractions until the view is applied: 10.4 * 2 + 100 = 120.8, noted as
    // 121. The outline rounds in the world first, so 10.4 becomes 10 and then 120, and 20.6
    // becomes 21 and then 42.
    polygon.createRect(0, 0, 10.4, 20.6); // the outline stands on whole units
    NotedCanvas canvas;
    polygon.draw(canvas, true, orange);
    EXPECT_EQ(canvas.notes, (Notes{"triangle 100,0 121,0 121,41", "triangle 100,0 121,41 100,41",
                                   "line 100,0 120,0", "line 120,0 120,42", "line 120,42 100,42",
                                   "line 100,42 100,0", "pixel 100,0", "pixel 121,0",
                                   "pixel 121,41", "pixel 100,41"}));
    EXPECT_EQ(canvas.colours.front(), Colour(1, 0.5f, 0, 0.33f)) << "its area hides what is behind";
    EXPECT_EQ(canvas.colours.back(), Colour(0, 0.5f, 1, 1))
        << "its corners don't have the opposite colour";

    NotedCanvas empty;
    ConvexPolygon().draw(empty, true, orange);
    EXPECT_EQ(empty.notes, Notes());
}

// Authors of levels see their paths like this in the editor.
TEST(Canvas, APathShowsItsHandlesAndItsCurve)
{
    Path path;
    // The handles are relative to their point: (0, 10) ends at 100,20 on the screen. The squares
    // around them reach 5 px to each side whatever the scale of the view.
    path.addPoint({{0, 0}, {0, 10}, {100, 0}});
    path.addPoint({{300, 0}, {-100, 0}, {}});
    NotedCanvas canvas;
    path.draw(canvas, orange); // it has no samples yet

    const Notes first(canvas.notes.begin(), canvas.notes.begin() + 5);
    EXPECT_EQ(first, (Notes{"rect 95,-5 105,5", "line 100,0 100,20", "line 100,0 300,0",
                            "rect 95,15 105,25", "rect 295,-5 305,5"}));
    const auto curve = std::count(canvas.colours.begin(), canvas.colours.end(), orange);
    // The points are 300 units apart in the world, and 300 / 5 = 60, although the curve covers 600
    // px under this view.
    EXPECT_NEAR(curve, 60, 1) << "not a line for every 5 px";
    EXPECT_TRUE(canvas.notes.back().ends_with(" 700,0")) << canvas.notes.back();
}

TEST(Canvas, ShapesAreDrawnWhereTheyStand)
{
    // Takes a reference, so that the draw() of the actual shape runs. The position is set before
    // computeAbs(), which works out the place that is drawn.
    const auto drawn = [](Shape&& shape, bool filled) {
        shape.setWorldPos({10, 20});
        shape.computeAbs();
        NotedCanvas canvas;
        shape.draw(canvas, filled, orange);
        return canvas.notes;
    };
    EXPECT_EQ(drawn(AARect({}, -1, -2, 3, 4), true), Notes{"rect 118,36 126,48"});
    EXPECT_EQ(drawn(AARect({}, -1, -2, 3, 4), false), Notes{"edge 118,36 126,48"});
    // The centre is (1, 0) + (10, 20) = (11, 20), which the view turns into 122,40. The radius is
    // neither doubled nor rounded: 7.9 arrives as 7, where note() would have made it 8.
    EXPECT_EQ(drawn(Circle({1, 0}, 7.9), true), Notes{"disc 122,40 7,7"});
    EXPECT_EQ(drawn(Circle({1, 0}, 7.9), false), Notes{"circle 122,40 7,7"});
    // A RotRect draws its four sides as lines even when it is asked to be filled.
    EXPECT_EQ(drawn(RotRect({}, 8, 2, 90), true), // upright now
              (Notes{"line 118,48 118,32", "line 118,32 122,32", "line 122,32 122,48",
                     "line 122,48 118,48"}));
}
