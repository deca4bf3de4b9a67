/*
 * Turns blits and plain shapes into commands of the frame's queue. Coordinates arrive in screen
 * pixels with y down and are converted to design points with y up, either one by one through up or
 * as a whole map through onStage. Rectangles go through renderRect, which writes transformed
 * corners into the queue; free quads and shapes go through submit, and triangle lists go to the
 * queue directly. Each command takes the next number of globalZOrder, so the order of the calls is
 * the drawing order. Without a queue or a texture nothing is added and no number is used.
 */
#include "platform/drawing/KGraphicStage.h"

#include "host/Engine.h"
#include "platform/KTSL.h"
#include "platform/drawing/KVertexListStage.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

constexpr float degree = 0.0174533f; // in radians

bool isUnit(float value)
{
    return value >= 0 && value <= 1;
}

// Returns whether a plain shape is visible. Logs colour components outside 0..1, which are clamped.
bool shows(float r, float g, float b, float a, const char* operation = __builtin_FUNCTION())
{
    // Written as a negation so that a NaN alpha is rejected too.
    if (!(a > 0))
        return false;
    // The default argument is evaluated at the call, so the log names the shape's method and not
    // this helper.
    if (!isUnit(r) || !isUnit(g) || !isUnit(b) || !isUnit(a))
        KTSL::assertionFailed(__FILE__, operation);
    return true;
}

// Screen pixels count down from the top, design points up from the bottom.
float up(float y)
{
    // In a window 600 high, y = 100 becomes 500.
    return static_cast<float>(KGraphicStage::windowHeight) - y;
}

// One point, and at least one pixel of the real window: a thinner line could fall between two.
float lineThickness()
{
    host::Engine* engine = host::Engine::current();
    // If a pixel of the window covers 2 design points, the line becomes 2 points thick. Without an
    // engine the thickness is 1.
    return engine ? std::max(1.0f, engine->view().pixelSize()) : 1;
}

// Converts an affine map in screen pixels to design points. The result expects local points with y
// negated.
host::Transform onStage(float m11, float m12, float m13, float m21, float m22, float m23)
{
    // On the screen y' = m21 * x + m22 * y + m23. Turning y' over negates m21 and m22, and the
    // negated local y turns the sign of m22 back and that of m12 over. With height 600, m22 = 1,
    // m23 = 100 and local y 20, passed as -20, the result is 500 - 20 = 480, which is up(120).
    return {m11, -m21, -m12, m22, m13, up(m23)};
}

}

KStageColour KGraphicStage::faded(float blend) const
{
    // Only the alpha is scaled: an alpha of 0.5 with a blend of 0.5 passes on 0.25.
    return {blitColor[0], blitColor[1], blitColor[2], blitColor[3] * blend};
}

// Corners go top left, top right, bottom left, bottom right.
void KGraphicStage::submit(const host::Texture* texture, host::Blend blending,
                           const host::Vertex (&corners)[4], const host::Transform& transform)
{
    if (texture && stageRenderer)
        stageRenderer->addQuad(globalZOrder++, *texture, blending, corners, transform);
}

// Stretches the source rectangle between two design points; swapping them mirrors the picture. This
// is a hot path: the arguments are passed by value, and the corners are written straight into the
// queue.
void KGraphicStage::renderRect(float sx1, float sy1, float sx2, float sy2, float left, float top,
                               float right, float bottom, KStageColour topLeft,
                               KStageColour topRight, KStageColour bottomLeft,
                               KStageColour bottomRight, const host::Transform& transform) const
{
    if (!texture || !stageRenderer)
        return;
    host::Vertex* corners = stageRenderer->addQuad(globalZOrder++, *texture, blending);
    // The queue may return no place for the corners; then there is nothing to write.
    if (!corners)
        return;

    // Source pixels become shares of the texture: 64 of 256 gives 0.25. The check for a texture
    // above also rules out the size of 0 that adopt sets when there is none.
    const float u1 = sx1 / surfaceWidth, u2 = sx2 / surfaceWidth;
    const float v1 = sy1 / surfaceHeight, v2 = sy2 / surfaceHeight;
    const auto corner = [&](KStageColour colour, float x, float y, float u, float v) {
        // This form of addQuad takes no transform, so the corners must be transformed before they
        // are stored.
        const host::Point point = transform(x, y);
        return colour.at(point.x, point.y, u, v);
    };
    corners[0] = corner(topLeft, left, top, u1, v1);
    corners[1] = corner(topRight, right, top, u2, v1);
    corners[2] = corner(bottomLeft, left, bottom, u1, v2);
    corners[3] = corner(bottomRight, right, bottom, u2, v2);
}

void KGraphicStage::stretchAlphaRect(float sx1, float sy1, float sx2, float sy2, float dx1,
                                     float dy1, float dx2, float dy2, float blend, float,
                                     bool flipX, bool flipY, float, float)
{
    if (!(blend > 0))
        return;
    // Flipping exchanges the target edges and leaves the source alone. With edges 10 and 50 the
    // left side of the source lands on 50 and the right side on 10, so the same area is covered by
    // a mirrored picture.
    if (flipX)
        std::swap(dx1, dx2);
    if (flipY)
        std::swap(dy1, dy2);
    const KStageColour colour = tint(blend);
    renderRect(sx1, sy1, sx2, sy2, dx1, up(dy1), dx2, up(dy2), colour, colour, colour, colour,
               getCurrentMatrix());
}

void KGraphicStage::blitAlphaRect(float sx1, float sy1, float sx2, float sy2, int destX, int destY,
                                  bool flipX, bool flipY)
{
    const auto x = static_cast<float>(destX), y = static_cast<float>(destY);
    // The target gets the size of the source, so nothing is scaled: source columns 10 to 42 drawn
    // at 100 cover 100 to 132.
    stretchAlphaRect(sx1, sy1, sx2, sy2, x, y, x + (sx2 - sx1), y + (sy2 - sy1), 1, 0, flipX, flipY,
                     0, 0);
}

// Turns and zooms about the middle of the rectangle plus (cx, cy), which is the local origin.
void KGraphicStage::renderTurned(float sx1, float sy1, float sx2, float sy2, float destX,
                                 float destY, float angle, float zoomX, float zoomY, float blend,
                                 bool flipX, bool flipY, float cx, float cy, bool inWorld) const
{
    // A zoom of 0 would leave no area; the negated tests also drop NaN.
    if (!(zoomX > 0) || !(blend > 0))
        return;

    const float width = sx2 - sx1, height = sy2 - sy1;
    // The way from the top left corner to the pivot, in source pixels: 32 and 16 for a picture of
    // 64 by 32 with cx and cy 0.
    const float x = width / 2 + cx, y = height / 2 + cy;
    // The pivot is placed where it lies in the unzoomed picture, so zooming spreads both ways.
    // With destX = 100 and the width of 64 it is at 132: zoom 1 covers 100 to 164, zoom 2 covers
    // 68 to 196.
    host::Transform transform{zoomX, 0, 0, zoomY, destX + x, up(destY + y)};
    // The transform above is already complete for angle 0, which saves the sine and cosine.
    // Otherwise only the four factors change and the pivot stays put.
    if (angle != 0) {
        const float cosine = std::cos(angle * degree), sine = std::sin(angle * degree);
        transform.a = cosine * zoomX;
        transform.b = sine * zoomX;
        transform.c = -sine * zoomY;
        transform.d = cosine * zoomY;
    }
    // The current matrix stands on the left, so it acts after the picture's own turn and zoom.
    // blitAlphaRectFxFScale2 asks for it; blitAlphaRectFxF does not and is placed directly in the
    // window.
    if (inWorld)
        transform = getCurrentMatrix() * transform;

    // Edges relative to the pivot, with y up: the picture of 64 by 32 runs from -32 to 32 across
    // and from 16 down to -16.
    float left = -x, top = y, right = width - x, bottom = y - height;
    // Exchanging the edges mirrors the picture within its own area, even when cx or cy moves the
    // pivot off the middle.
    if (flipX)
        std::swap(left, right);
    if (flipY)
        std::swap(top, bottom);
    const KStageColour colour = tint(blend);
    renderRect(sx1, sy1, sx2, sy2, left, top, right, bottom, colour, colour, colour, colour,
               transform);
}

void KGraphicStage::blitAlphaRectFxF(float sx1, float sy1, float sx2, float sy2, float destX,
                                     float destY, float angle, float zoom, float blend, bool flipX,
                                     bool flipY, float cx, float cy)
{
    renderTurned(sx1, sy1, sx2, sy2, destX, destY, angle, zoom, zoom, blend, flipX, flipY, cx, cy,
                 false);
}

void KGraphicStage::blitAlphaRectFxFScale2(float sx1, float sy1, float sx2, float sy2, float destX,
                                           float destY, float angle, float zoomX, float zoomY,
                                           float blend, bool flipX, bool flipY, float cx, float cy)
{
    renderTurned(sx1, sy1, sx2, sy2, destX, destY, angle, zoomX, zoomY, blend, flipX, flipY, cx, cy,
                 true);
}

void KGraphicStage::blitArbitraryQuad(float sx1, float sy1, float sx2, float sy2, float sx3,
                                      float sy3, float sx4, float sy4, float dx1, float dy1,
                                      float dx2, float dy2, float dx3, float dy3, float dx4,
                                      float dy4)
{
    const KStageColour colour = tint(1);
    const auto corner = [&](float sx, float sy, float dx, float dy) {
        return colour.at(dx, up(dy), sx / surfaceWidth, sy / surfaceHeight);
    };
    // The arguments go around the quad, but submit expects two rows. The fourth corner therefore
    // comes before the third; otherwise the quad would cross itself.
    submit(texture.get(), blending,
           {corner(sx1, sy1, dx1, dy1), corner(sx2, sy2, dx2, dy2), corner(sx4, sy4, dx4, dy4),
            corner(sx3, sy3, dx3, dy3)},
           getCurrentMatrix());
}

void KGraphicStage::blitAlphaRectFxFMat(float sx1, float sy1, float sx2, float sy2, float m11,
                                        float m12, float m13, float m21, float m22, float m23,
                                        float blend)
{
    if (!(blend > 0))
        return;
    const KStageColour colour = tint(1);
    // The local origin is the top left corner of the source rectangle. Its lower edge is sy1 -
    // sy2, which is -32 for 32 rows, because onStage expects y negated.
    renderRect(sx1, sy1, sx2, sy2, 0, 0, sx2 - sx1, sy1 - sy2, colour, colour, colour, colour,
               getCurrentMatrix() * onStage(m11, m12, m13, m21, m22, m23));
}

void KGraphicStage::blitAlphaRectFxFMat(float sx1, float sy1, float sx2, float sy2, float m11,
                                        float m12, float m13, float m21, float m22, float m23,
                                        float blend, const float* topLeft, const float* topRight,
                                        const float* bottomLeft, const float* bottomRight)
{
    if (!(blend > 0))
        return;
    if (blend != 1)
        KTSL::assertionFailed();
    // The corner colours replace the blit colour here, so tint is not involved. A blend other than
    // 1 is logged above and not applied.
    renderRect(sx1, sy1, sx2, sy2, 0, 0, sx2 - sx1, sy1 - sy2, KStageColour(topLeft),
               KStageColour(topRight), KStageColour(bottomLeft), KStageColour(bottomRight),
               getCurrentMatrix() * onStage(m11, m12, m13, m21, m22, m23));
}

void KGraphicStage::blitAlphaQuadFxFMat(float sx1, float sy1, float sx2, float sy2, float m11,
                                        float m12, float m13, float m21, float m22, float m23,
                                        float x1, float y1, float x2, float y2, float x3, float y3,
                                        float x4, float y4, float r, float g, float b, float a)
{
    if (!(a > 0))
        return;
    // Only the alpha reaches the vertices, through tint; another colour than white is logged and
    // has no effect.
    if (r != 1 || g != 1 || b != 1)
        KTSL::assertionFailed();

    const KStageColour colour = tint(a);
    const float left = sx1 / surfaceWidth, right = sx2 / surfaceWidth;
    const float top = sy1 / surfaceHeight, bottom = sy2 / surfaceHeight;
    // The source is an upright rectangle, but the four target points are free. Their y is negated
    // for onStage, and the fourth comes before the third to form rows.
    submit(texture.get(), blending,
           {colour.at(x1, -y1, left, top), colour.at(x2, -y2, right, top),
            colour.at(x4, -y4, left, bottom), colour.at(x3, -y3, right, bottom)},
           getCurrentMatrix() * onStage(m11, m12, m13, m21, m22, m23));
}

void KGraphicStage::blitTriStripMat(const KVertexList* list, float m11, float m12, float m13,
                                    float m21, float m22, float m23)
{
    if (!texture || !stageRenderer)
        return;
    // The cast is not checked at run time: the list must be a KVertexListStage and must not be
    // null.
    const auto& strip = static_cast<const KVertexListStage&>(*list);
    // The strip's vertices are passed as they are, so the blit colour is not applied. They go
    // through the same onStage map as the quads and so need y negated.
    stageRenderer->addTriangles(globalZOrder++, *texture, blending, strip.vertices(),
                                strip.indices(),
                                getCurrentMatrix() * onStage(m11, m12, m13, m21, m22, m23));
}

// Plain shapes blend normally, whatever the picture's mode.
void KGraphicStage::drawShape(const host::Vertex (&corners)[4])
{
    // Shapes follow the current matrix just as stretched pictures do. Before setup there is no
    // white texture, and submit drops them.
    submit(stageWhiteTexture2d.get(), host::Blend::premultiplied, corners, getCurrentMatrix());
}

void KGraphicStage::drawLine(float x1, float y1, float x2, float y2, float r, float g, float b,
                             float a)
{
    const float length = std::hypot(x2 - x1, y2 - y1);
    // A line without length has no direction, and the division below would fail. Testing this
    // first also avoids logging its colour.
    if (!(length > 0) || !shows(r, g, b, a))
        return;

    // Turns the line's vector by a right angle and scales it to half the thickness, to be added on
    // either side. From (0, 0) to (10, 0) with thickness 1 the share is 0.05, so the offset is (0,
    // 0.5) and the line covers y from -0.5 to 0.5.
    const float share = lineThickness() / (2 * length);
    const float acrossX = (y1 - y2) * share, acrossY = (x2 - x1) * share;
    const KStageColour colour(r, g, b, a);
    // The two corners at the start come first and then the two at the end, each pair in the same
    // order, so that the sides don't cross.
    drawShape({colour.at(x1 + acrossX, up(y1 + acrossY), 0, 0),
               colour.at(x1 - acrossX, up(y1 - acrossY), 1, 0),
               colour.at(x2 + acrossX, up(y2 + acrossY), 0, 1),
               colour.at(x2 - acrossX, up(y2 - acrossY), 1, 1)});
}

void KGraphicStage::drawRect(float x1, float y1, float x2, float y2, float r, float g, float b,
                             float a)
{
    if (!shows(r, g, b, a))
        return;
    const KStageColour colour(r, g, b, a);
    // The texture is a single white pixel, so the texture coordinates don't affect the look.
    drawShape({colour.at(x1, up(y1), 0, 0), colour.at(x2, up(y1), 1, 0),
               colour.at(x1, up(y2), 0, 1), colour.at(x2, up(y2), 1, 1)});
}

void KGraphicStage::drawArbitraryQuad(float x1, float y1, float x2, float y2, float x3, float y3,
                                      float x4, float y4, float r, float g, float b, float a)
{
    // The components are checked here, as the overload with four colours doesn't check their
    // range.
    if (shows(r, g, b, a))
        drawArbitraryQuad(x1, y1, x2, y2, x3, y3, x4, y4, r, g, b, a, r, g, b, a, r, g, b, a, r, g,
                          b, a);
}

void KGraphicStage::drawArbitraryQuad(float x1, float y1, float x2, float y2, float x3, float y3,
                                      float x4, float y4, float r1, float g1, float b1, float a1,
                                      float r2, float g2, float b2, float a2, float r3, float g3,
                                      float b3, float a3, float r4, float g4, float b4, float a4)
{
    if (!(a1 > 0))
        return;
    // Each colour stays with its own point when the third and fourth corners change places to form
    // rows.
    drawShape({KStageColour(r1, g1, b1, a1).at(x1, up(y1), 0, 0),
               KStageColour(r2, g2, b2, a2).at(x2, up(y2), 1, 0),
               KStageColour(r4, g4, b4, a4).at(x4, up(y4), 0, 1),
               KStageColour(r3, g3, b3, a3).at(x3, up(y3), 1, 1)});
}
