#pragma once

#include "core/Singleton.h"
#include "core/math/Colour.h"
#include "graphics/DelayShape.h"

#include <memory>
#include <vector>

class KGraphic;
class SpriteToScreen;

namespace BGUI {

// Draws lines, polygons, rectangles and circles in plain colours (r, g, b, a in 0..1). With a mapping
// the coordinates are world coordinates; without one they are screen pixels. Lines are always one
// pixel wide.
//
// Code that runs during an update can't draw: it queues a shape, and the drawing pass shows the queue
// once for each camera. Whoever draws the queue clears it at the start of its next update.
class Shapes : public Singleton<Shapes> {
public:
    explicit Shapes(std::unique_ptr<KGraphic> picture); // draws through that picture
    ~Shapes();

    void drawLine(const SpriteToScreen* mapping, double x1, double y1, double x2, double y2,
                  double r, double g, double b, double a);
    void drawDashedLine(const SpriteToScreen* mapping, double x1, double y1, double x2, double y2,
                        double r, double g, double b, double a); // dashes and gaps of 5 pixels
    void drawArrow(const SpriteToScreen* mapping, double x1, double y1, double x2, double y2,
                   double r, double g, double b, double a); // with its tip at the second point
    void drawArrowHead(const SpriteToScreen* mapping, double x1, double y1, double x2, double y2,
                       double r, double g, double b, double a); // the same without its line

    void drawTriangle(const SpriteToScreen* mapping, double x1, double y1, double x2, double y2,
                      double x3, double y3, double r, double g, double b, double a);
    void drawFillTriangle(const SpriteToScreen* mapping, double x1, double y1, double x2, double y2,
                          double x3, double y3, double r, double g, double b, double a);

    // Corners in the order of the outline.
    void drawQuad(const SpriteToScreen* mapping, double x1, double y1, double x2, double y2,
                  double x3, double y3, double x4, double y4, double r, double g, double b,
                  double a);
    void drawFillQuad(const SpriteToScreen* mapping, double x1, double y1, double x2, double y2,
                      double x3, double y3, double x4, double y4, double r, double g, double b,
                      double a);
    void drawFillQuad(const SpriteToScreen* mapping, double x1, double y1, double x2, double y2,
                      double x3, double y3, double x4, double y4, const Colour& c1,
                      const Colour& c2, const Colour& c3, const Colour& c4);

    // Draws nothing for fewer than 3 points. Only convex polygons are filled correctly.
    void drawPoly(const SpriteToScreen* mapping, const std::vector<Vector2d>& points, double r,
                  double g, double b, double a);
    void drawFillPoly(const SpriteToScreen* mapping, const std::vector<Vector2d>& points, double r,
                      double g, double b, double a);

    void drawFillRect(const SpriteToScreen* mapping, double x1, double y1, double x2, double y2,
                      double r, double g, double b, double a);
    void drawFillRectAdd(const SpriteToScreen* mapping, double x1, double y1, double x2, double y2,
                         double r, double g, double b, double a); // always in screen pixels
    void drawRectEdge(const SpriteToScreen* mapping, double x1, double y1, double x2, double y2,
                      double r, double g, double b, double a);

    // Fills what lies between an outer and an inner rectangle.
    void drawRectCutOut(const SpriteToScreen* mapping, double outerX1, double outerY1,
                        double outerX2, double outerY2, double innerX1, double innerY1,
                        double innerX2, double innerY2, double r, double g, double b, double a);

    void drawFillCircle(const SpriteToScreen* mapping, double x, double y, double radius, double r,
                        double g, double b, double a);
    void drawCircleEdge(const SpriteToScreen* mapping, double x, double y, double radius, double r,
                        double g, double b, double a);
    void drawCircleEdgeApprox(const SpriteToScreen* mapping, double x, double y, double radius,
                              double r, double g, double b, double a); // 10 to 100 sides

    // Both show nothing, since the platform draws no single pixels.
    void drawCircleEdgePixPerfect(const SpriteToScreen* mapping, double x, double y, double radius,
                                  double r, double g, double b, double a);
    void plotPixel(const SpriteToScreen* mapping, float x, float y, float r, float g, float b,
                   float a);

    // The queue. `world` says whether the shape goes through the mapping it is later drawn with.
    void addDrawLine(bool world, double x1, double y1, double x2, double y2, double r, double g,
                     double b, double a);
    void addDelayDrawPoly(bool world, const std::vector<Vector2d>& points, double r, double g,
                          double b, double a);
    void addDelayDrawFillPoly(bool world, const std::vector<Vector2d>& points, double r, double g,
                              double b, double a);
    void addDelayDrawFillCircle(bool world, double x, double y, double radius, double r, double g,
                                double b, double a);
    void addDelayDrawCircleEdge(bool world, int x, int y, int radius, double r, double g, double b,
                                double a);
    void drawDelayDraws(const SpriteToScreen* mapping); // the queue stays
    void clearDelayDraws() { delayShapes.clear(); }

private:
    friend class Singleton<Shapes>;
    Shapes();

    void draw(const DelayShapeLine& line, const SpriteToScreen* mapping);
    void draw(const DelayShapeCircle& circle, const SpriteToScreen* mapping);
    void draw(const DelayShapePoly& poly, const SpriteToScreen* mapping);

    std::unique_ptr<KGraphic> graphic; // null without a window; nothing is drawn then
    std::vector<DelayShape> delayShapes;
};

}
