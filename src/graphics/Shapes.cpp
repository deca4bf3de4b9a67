/*
 * Draws lines, polygons, rectangles and circles, at once or from a queue. Coordinates go through
 * the given mapping to the screen; a null mapping means that they are screen pixels already. Only
 * drawLine(), drawFillQuad(), drawFillRect() and plotPixel() touch the platform's graphic, and
 * every other shape is built from them, so their null checks turn all drawing off when there is no
 * graphic. Methods that convert points themselves pass nullptr on, or the mapping would be applied
 * twice. The addDraw and addDelayDraw methods store shapes that drawDelayDraws() later sends
 * through the same drawing methods.
 */
#include "graphics/Shapes.h"

#include "core/Display.h"
#include "core/math/Angles.h"
#include "core/math/Numbers.h"
#include "graphics/SpriteToScreen.h"
#include "platform/KTSL.h"
#include "platform/drawing/KGraphic.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace BGUI {

namespace {

Vector2d toScreen(const SpriteToScreen* mapping, double x, double y)
{
    return mapping ? Vector2d(mapping->spriteToScreenX(x), mapping->spriteToScreenY(y))
                   : Vector2d(x, y);
}

// Uses the horizontal scale, also for a radius, so a circle stays round on the screen.
double lengthToScreen(const SpriteToScreen* mapping, double length)
{
    return mapping ? mapping->spriteToScreenWidth(length) : length;
}

// Tests the square around the circle, so one near a corner of the display may pass without being
// visible. Without a mapping nothing counts as outside.
bool isOutsideDisplay(const SpriteToScreen* mapping, const Vector2d& centre, double radius)
{
    return mapping && (centre.x + radius < mapping->getDisplayLeft() ||
                       centre.y + radius < mapping->getDisplayTop() ||
                       centre.x - radius > mapping->getDisplayRight() ||
                       centre.y - radius > mapping->getDisplayBottom());
}

}

Shapes::Shapes() : Shapes(KTSL::createKGraphic()) {}

Shapes::Shapes(std::unique_ptr<KGraphic> picture) : graphic(std::move(picture)) {}

// Defined here because deleting the graphic needs the complete type KGraphic, which this file
// includes.
Shapes::~Shapes() = default;

void Shapes::drawLine(const SpriteToScreen* mapping, double x1, double y1, double x2, double y2,
                      double r, double g, double b, double a)
{
    if (!graphic)
        return;
    const Vector2d p1 = toScreen(mapping, x1, y1);
    const Vector2d p2 = toScreen(mapping, x2, y2);
    graphic->drawLine(p1.x, p1.y, p2.x, p2.y, r, g, b, a);
}

// Dashes and gaps are 5 screen pixels each at any zoom, since the line is mapped before it is
// divided. A line of 23 pixels has 4 steps, and steps 0 and 2 are drawn: 0 to 5 and 10 to 15. A
// remainder shorter than a step is left out, so a line under 5 pixels draws nothing.
void Shapes::drawDashedLine(const SpriteToScreen* mapping, double x1, double y1, double x2,
                            double y2, double r, double g, double b, double a)
{
    constexpr double dash = 5;
    constexpr double longest = 20000; // pixels; far beyond the screen, and still quick to draw

    const Vector2d start = toScreen(mapping, x1, y1);
    const Vector2d line = toScreen(mapping, x2, y2) - start;
    const double length = line.getR();
    // Keeps a zero length out of the division below; written this way round, it also stops NaN.
    if (!(length > 0))
        return;

    const Vector2d step = line * (dash / length);
    const int steps = static_cast<int>(std::min(length, longest) / dash);
    for (int i = 0; i < steps; i += 2) {
        const Vector2d from = start + step * i;
        const Vector2d to = from + step;
        drawLine(nullptr, from.x, from.y, to.x, to.y, r, g, b, a);
    }
}

void Shapes::drawArrow(const SpriteToScreen* mapping, double x1, double y1, double x2, double y2,
                       double r, double g, double b, double a)
{
    drawLine(mapping, x1, y1, x2, y2, r, g, b, a);
    drawArrowHead(mapping, x1, y1, x2, y2, r, g, b, a);
}

void Shapes::drawArrowHead(const SpriteToScreen* mapping, double x1, double y1, double x2,
                           double y2, double r, double g, double b, double a)
{
    Vector2d head[] = {{-4, -8}, {0, 0}, {4, -8}}; // points down, with its tip at the origin
    for (Vector2d& corner : head) {
        // For a line straight down the angle is -90 + 90 = 0 and the head stays as defined. The
        // tip is the centre of the rotation, so after the shift it lies exactly on the end of the
        // line. The size is in the caller's units and thus scales with the mapping.
        corner.rotatePoint(aTan2Deg(-(y2 - y1), x2 - x1) + 90);
        corner += {x2, y2};
    }
    drawFillTriangle(mapping, head[0].x, head[0].y, head[1].x, head[1].y, head[2].x, head[2].y, r,
                     g, b, a);
}

void Shapes::drawTriangle(const SpriteToScreen* mapping, double x1, double y1, double x2, double y2,
                          double x3, double y3, double r, double g, double b, double a)
{
    drawLine(mapping, x1, y1, x2, y2, r, g, b, a);
    drawLine(mapping, x2, y2, x3, y3, r, g, b, a);
    drawLine(mapping, x3, y3, x1, y1, r, g, b, a);
}

void Shapes::drawFillTriangle(const SpriteToScreen* mapping, double x1, double y1, double x2,
                              double y2, double x3, double y3, double r, double g, double b,
                              double a)
{
    // A quad whose last two corners coincide is a triangle.
    drawFillQuad(mapping, x1, y1, x2, y2, x3, y3, x3, y3, r, g, b, a);
}

void Shapes::drawQuad(const SpriteToScreen* mapping, double x1, double y1, double x2, double y2,
                      double x3, double y3, double x4, double y4, double r, double g, double b,
                      double a)
{
    drawLine(mapping, x1, y1, x2, y2, r, g, b, a);
    drawLine(mapping, x2, y2, x3, y3, r, g, b, a);
    drawLine(mapping, x3, y3, x4, y4, r, g, b, a);
    drawLine(mapping, x4, y4, x1, y1, r, g, b, a);
}

void Shapes::drawFillQuad(const SpriteToScreen* mapping, double x1, double y1, double x2, double y2,
                          double x3, double y3, double x4, double y4, double r, double g, double b,
                          double a)
{
    if (!graphic)
        return;
    const Vector2d p1 = toScreen(mapping, x1, y1);
    const Vector2d p2 = toScreen(mapping, x2, y2);
    const Vector2d p3 = toScreen(mapping, x3, y3);
    const Vector2d p4 = toScreen(mapping, x4, y4);
    graphic->drawArbitraryQuad(p1.x, p1.y, p2.x, p2.y, p3.x, p3.y, p4.x, p4.y, r, g, b, a);
}

void Shapes::drawFillQuad(const SpriteToScreen* mapping, double x1, double y1, double x2, double y2,
                          double x3, double y3, double x4, double y4, const Colour& c1,
                          const Colour& c2, const Colour& c3, const Colour& c4)
{
    if (!graphic)
        return;
    const Vector2d p1 = toScreen(mapping, x1, y1);
    const Vector2d p2 = toScreen(mapping, x2, y2);
    const Vector2d p3 = toScreen(mapping, x3, y3);
    const Vector2d p4 = toScreen(mapping, x4, y4);
    // Each corner has its own colour, so c1 belongs to the first point, c2 to the second and so
    // on.
    graphic->drawArbitraryQuad(p1.x, p1.y, p2.x, p2.y, p3.x, p3.y, p4.x, p4.y, c1.r, c1.g, c1.b,
                               c1.a, c2.r, c2.g, c2.b, c2.a, c3.r, c3.g, c3.b, c3.a, c4.r, c4.g,
                               c4.b, c4.a);
}

void Shapes::drawPoly(const SpriteToScreen* mapping, const std::vector<Vector2d>& points, double r,
                      double g, double b, double a)
{
    if (points.size() < 3)
        return;
    for (std::size_t i = 0; i < points.size(); ++i) {
        const Vector2d& from = points[i];
        // The remainder closes the outline: with 4 points, the last one (i = 3) connects to point
        // 4 % 4 = 0.
        const Vector2d& to = points[(i + 1) % points.size()];
        drawLine(mapping, from.x, from.y, to.x, to.y, r, g, b, a);
    }
}

// Spreads a fan of triangles from the first point: five points give 0-1-2, 0-2-3 and 0-3-4. This
// matches the outline when the polygon is convex, so callers should split other shapes. With fewer
// than three points the loop doesn't run.
void Shapes::drawFillPoly(const SpriteToScreen* mapping, const std::vector<Vector2d>& points,
                          double r, double g, double b, double a)
{
    for (std::size_t i = 2; i < points.size(); ++i)
        drawFillTriangle(mapping, points[0].x, points[0].y, points[i - 1].x, points[i - 1].y,
                         points[i].x, points[i].y, r, g, b, a);
}

void Shapes::drawFillRect(const SpriteToScreen* mapping, double x1, double y1, double x2, double y2,
                          double r, double g, double b, double a)
{
    if (!graphic)
        return;
    const Vector2d p1 = toScreen(mapping, x1, y1);
    const Vector2d p2 = toScreen(mapping, x2, y2);
    graphic->drawRect(p1.x, p1.y, p2.x, p2.y, r, g, b, a);
}

void Shapes::drawFillRectAdd(const SpriteToScreen*, double x1, double y1, double x2, double y2,
                             double r, double g, double b, double a)
{
    drawFillRect(nullptr, x1, y1, x2, y2, r, g, b, a);
}

void Shapes::drawRectEdge(const SpriteToScreen* mapping, double x1, double y1, double x2, double y2,
                          double r, double g, double b, double a)
{
    drawLine(mapping, x1, y1, x2, y1, r, g, b, a);
    drawLine(mapping, x1, y2, x2, y2, r, g, b, a);
    drawLine(mapping, x1, y1, x1, y2, r, g, b, a);
    drawLine(mapping, x2, y1, x2, y2, r, g, b, a);
}

// The left and right strips take the full height, and the top and bottom ones fill only the width
// between them. No two overlap, which would show as darker corners with a translucent colour. The
// inner rectangle has to lie within the outer one.
void Shapes::drawRectCutOut(const SpriteToScreen* mapping, double outerX1, double outerY1,
                            double outerX2, double outerY2, double innerX1, double innerY1,
                            double innerX2, double innerY2, double r, double g, double b, double a)
{
    drawFillRect(mapping, outerX1, outerY1, innerX1, outerY2, r, g, b, a);
    drawFillRect(mapping, innerX2, outerY1, outerX2, outerY2, r, g, b, a);
    drawFillRect(mapping, innerX1, outerY1, innerX2, innerY1, r, g, b, a);
    drawFillRect(mapping, innerX1, innerY2, innerX2, outerY2, r, g, b, a);
}

// With centre (10, 10) and radius 5 the rows run from 5 to 14. Row 10 reaches 5 pixels to each
// side, row 7 reaches sqrt(25 - 9) = 4, and row 5 has a half width of 0.
void Shapes::drawFillCircle(const SpriteToScreen* mapping, double x, double y, double radius,
                            double r, double g, double b, double a)
{
    const Vector2d centre = toScreen(mapping, x, y);
    const int cx = roundToInt(centre.x);
    const int cy = roundToInt(centre.y);
    const int rounded = roundToInt(lengthToScreen(mapping, radius));

    // Draws one line for each row of pixels that is on the screen.
    const double squared = static_cast<double>(rounded) * rounded;
    const int displayTop = mapping ? mapping->getDisplayTop() : 0;
    const int displayBottom = mapping ? mapping->getDisplayBottom() : display.height;
    // Clipping the rows to the display keeps a hugely enlarged circle from costing more lines than
    // the screen has rows.
    const long firstRow = std::max<long>(static_cast<long>(cy) - rounded, displayTop);
    const long endRow = std::min<long>(static_cast<long>(cy) + rounded, displayBottom);
    for (long row = firstRow; row < endRow; ++row) {
        const double above = row - centre.y;
        const double underRoot = squared - above * above;
        // The rows start from the rounded centre but are measured from the exact one. With
        // centre.y = 10.4 and radius 5, row 5 is 5.4 away, beyond the circle, and would put a
        // negative number under the root.
        if (underRoot < 0)
            continue;
        const double halfWidth = std::floor(std::sqrt(underRoot) + 0.5);
        drawLine(nullptr, cx - halfWidth, row, cx + halfWidth, row, r, g, b, a);
    }
}

void Shapes::drawCircleEdge(const SpriteToScreen* mapping, double x, double y, double radius,
                            double r, double g, double b, double a)
{
    drawCircleEdgeApprox(mapping, x, y, radius, r, g, b, a);
}

void Shapes::drawCircleEdgeApprox(const SpriteToScreen* mapping, double x, double y, double radius,
                                  double r, double g, double b, double a)
{
    const Vector2d centre = toScreen(mapping, x, y);
    radius = lengthToScreen(mapping, radius);
    if (isOutsideDisplay(mapping, centre, radius))
        return;

    // A circumference of 2 * pi * radius over pi * radius / 4 sides makes each about 8 pixels
    // long: a radius of 40 gets 31 sides. The limits take over below a radius of about 13 and
    // above about 127.
    const int sides = static_cast<int>(std::clamp(radius * 3.14159265359 * 0.25, 10.0, 100.0));
    Vector2d from(radius, 0);
    for (int i = 1; i <= sides; ++i) {
        Vector2d to(radius, 0);
        // Each corner is turned from the start point and not from the previous corner, so rounding
        // errors don't add up and the last one, at 360 degrees, meets the first.
        to.rotatePoint(360.0 / sides * i);
        drawLine(nullptr, centre.x + from.x, centre.y + from.y, centre.x + to.x, centre.y + to.y, r,
                 g, b, a);
        from = to;
    }
}

void Shapes::drawCircleEdgePixPerfect(const SpriteToScreen* mapping, double x, double y,
                                      double radius, double r, double g, double b, double a)
{
    const Vector2d centre = toScreen(mapping, x, y);
    radius = lengthToScreen(mapping, radius);
    if (isOutsideDisplay(mapping, centre, radius))
        return;

    // One eighth of the circle, mirrored seven times.
    const int cx = roundToInt(centre.x);
    const int cy = roundToInt(centre.y);
    int k = roundToInt(radius);
    // i runs along the axis and k is the matching distance from it, until they meet at the
    // diagonal. A radius of 5 gives the pairs (0, 5), (1, 5), (2, 5) and (3, 4); next would be (4,
    // 3), the mirror image of the last, so i >= k ends the loop.
    for (int i = 0;; ++i) {
        for (const int side : {-k, k})
            for (const int along : {-i, i}) {
                plotPixel(nullptr, cx + along, cy + side, r, g, b, a);
                plotPixel(nullptr, cx + side, cy + along, r, g, b, a);
            }
        const double next = i + 1.0;
        const double underRoot = radius * radius - next * next;
        // Reached with a very small radius, where the next column is already outside the circle.
        if (underRoot < 0)
            return;
        k = static_cast<int>(std::sqrt(underRoot) + 0.5);
        if (i >= k)
            return;
    }
}

void Shapes::plotPixel(const SpriteToScreen* mapping, float x, float y, float r, float g, float b,
                       float a)
{
    if (!graphic)
        return;
    const Vector2d point = toScreen(mapping, x, y);
    graphic->plotPixel(point.x, point.y, r, g, b, a);
}

void Shapes::addDrawLine(bool world, double x1, double y1, double x2, double y2, double r, double g,
                         double b, double a)
{
    delayShapes.push_back(DelayShapeLine{{world, r, g, b, a}, x1, y1, x2, y2});
}

void Shapes::addDelayDrawPoly(bool world, const std::vector<Vector2d>& points, double r, double g,
                              double b, double a)
{
    // The queued shape keeps its own copy of the points, so the caller may change or drop the
    // vector before the drawing pass.
    delayShapes.push_back(DelayShapePoly{{world, r, g, b, a}, points, false});
}

void Shapes::addDelayDrawFillPoly(bool world, const std::vector<Vector2d>& points, double r,
                                  double g, double b, double a)
{
    delayShapes.push_back(DelayShapePoly{{world, r, g, b, a}, points, true});
}

void Shapes::addDelayDrawFillCircle(bool world, double x, double y, double radius, double r,
                                    double g, double b, double a)
{
    delayShapes.push_back(DelayShapeCircle{{world, r, g, b, a}, {x, y}, radius, true});
}

void Shapes::addDelayDrawCircleEdge(bool world, int x, int y, int radius, double r, double g,
                                    double b, double a)
{
    // Round brackets and the cast below are needed because an int variable in a braced list
    // doesn't convert to double implicitly.
    const Vector2d centre(x, y);
    delayShapes.push_back(
        DelayShapeCircle{{world, r, g, b, a}, centre, static_cast<double>(radius), false});
}

// Draws in the order of adding, so later shapes cover earlier ones. The queue isn't emptied here,
// and another call draws the same shapes again.
void Shapes::drawDelayDraws(const SpriteToScreen* mapping)
{
    // The style decides per shape whether the mapping applies; others get nullptr and stay in
    // screen pixels. std::visit picks the draw() overload by type, so a new kind of DelayShape
    // needs an overload to compile.
    for (const DelayShape& shape : delayShapes)
        std::visit([&](const auto& s) { draw(s, s.style.world ? mapping : nullptr); }, shape);
}

void Shapes::draw(const DelayShapeLine& line, const SpriteToScreen* mapping)
{
    // The flag world is unpacked only because a structured binding must name every member;
    // drawDelayDraws() has already acted on it.
    const auto& [world, r, g, b, a] = line.style;
    drawLine(mapping, line.x1, line.y1, line.x2, line.y2, r, g, b, a);
}

void Shapes::draw(const DelayShapeCircle& circle, const SpriteToScreen* mapping)
{
    const auto& [world, r, g, b, a] = circle.style;
    if (circle.filled)
        drawFillCircle(mapping, circle.centre.x, circle.centre.y, circle.radius, r, g, b, a);
    else
        drawCircleEdge(mapping, circle.centre.x, circle.centre.y, circle.radius, r, g, b, a);
}

void Shapes::draw(const DelayShapePoly& poly, const SpriteToScreen* mapping)
{
    const auto& [world, r, g, b, a] = poly.style;
    if (poly.filled)
        drawFillPoly(mapping, poly.points, r, g, b, a);
    else
        drawPoly(mapping, poly.points, r, g, b, a);
}

}
