/*
 * Draws an arrow as a strip of triangles along a path, cut into 100 segments. The update changes
 * its scale and opacity; draw then asks getPlace where each segment lies and getWidth how broad it
 * is. The corners also form an outline, round which drawSoftEdge lays a fading band with the same
 * strip, so the body has to be drawn before that begins.
 */
#include "play/hud/TutArrow.h"

#include "core/time/Timer.h"
#include "effects/water/TileImages.h"
#include "graphics/SpriteToScreen.h"
#include "world/elements/ElementPath.h"

#include <algorithm>
#include <array>

using BGUI::Timer;
using BGUI::Vector2d;

namespace {

constexpr int segments = 100;
constexpr double segmentLength = 1.0 / segments;

}

void TutArrow::setSizeVars(double start, double shaftEnd, double head, double fraction)
{
    startWidth = start;
    shaftEndWidth = shaftEnd;
    headWidth = head;
    headFraction = fraction;
}

void TutArrow::update()
{
    pulse();
    fade();
}

void TutArrow::pulse()
{
    constexpr double rate = 0.25; // a second

    scale += (shrinking ? -rate : rate) * Timer::dt;
    // The scale starts at 1 and then swings between about 0.9 and 0.98. As the two thresholds lie
    // apart, a direction holds for roughly a third of a second (0.08 / 0.25).
    shrinking = shrinking ? scale >= 0.9 : scale > 0.98;
}

void TutArrow::fade()
{
    constexpr double rate = 4; // a second

    alpha += (state == State::shown ? rate : -rate) * Timer::dt;
    // This test must come before the clamp, which would hide a value below 0.
    if (alpha < 0)
        state = State::done;
    alpha = std::clamp(alpha, 0.0, 1.0);
}

double TutArrow::getWidth(int segment) const
{
    const double along = segment * segmentLength;
    const double shaft = 1 - headFraction;
    if (along > shaft) {
        const double headSegments = std::max(std::trunc(headFraction * segments), 1.0);
        // With a head of 0.25 and a width of 100, segment 80 gets 100 * 19 / 25 = 76, and the last
        // segment 0, which makes the tip.
        return headWidth * std::min((segments - 1 - segment) / headSegments, 1.0);
    }
    return std::lerp(startWidth, shaftEndWidth, shaft > 0 ? along / shaft : 1);
}

// On a long path the head's segments lie closer together, since a longer head would bend with the path.
double TutArrow::getPlace(int segment) const
{
    constexpr double longestHead = 150;

    // On a path 1000 long a head of 0.25 shrinks to 0.15, so segment 80 begins at 1 - 0.2 / 0.25 *
    // 0.15 = 0.88.
    const double head = std::min(headFraction, longestHead / path->getPath().getLength());
    const double along = segment * segmentLength;
    const double shaft = 1 - headFraction;
    if (along > shaft)
        return 1 - (1 - along) / headFraction * head;
    return shaft > 0 ? along / shaft * (1 - head) : 0;
}

void TutArrow::draw(const SpriteToScreen& mapping)
{
    BGUI::ImageMap& white = TileImages::instance().getWhiteTile();
    if (!path || !strip.begin(&white, mapping.getMatrix(), 2 * segments))
        return;

    const BGUI::Colour red(1, 0, 0, alpha * 0.5);
    std::array<Vector2d, 2 * segments> outline; // out along one side and back along the other
    const BGUI::Path& route = path->getPath();
    for (int i = 0; i < segments; ++i) {
        // The scale draws the tip back along the path, while the start stays where it is.
        const Vector2d end = route.getPos(getPlace(i + 1) * scale);
        Vector2d across = end - route.getPos(getPlace(i) * scale);
        across.normalize();
        across.rotatePoint(90);
        across *= getWidth(i) * scale / 2;
        strip.add(end + across, {0, 2 * i * segmentLength}, red);
        strip.add(end - across, {1, 2 * i * segmentLength}, red);
        outline[i] = end + across;
        outline[outline.size() - 1 - i] = end - across;
    }
    strip.draw();
    drawSoftEdge(mapping, outline, red);
}

// Triangles end in steps of whole pixels. A narrow band that fades out hides them.
void TutArrow::drawSoftEdge(const SpriteToScreen& mapping, std::span<const Vector2d> outline,
                            const BGUI::Colour& colour)
{
    constexpr double pixels = 1.5;

    const std::size_t corners = outline.size();
    if (!strip.begin(&TileImages::instance().getWhiteTile(), mapping.getMatrix(),
                     static_cast<int>(2 * corners + 2)))
        return;

    // One step more than there are corners closes the ring at the first corner, hence the 2 extra
    // points in begin.
    for (std::size_t i = 0; i <= corners; ++i) {
        const Vector2d& corner = outline[i % corners];
        // The neighbours give the direction of the outline. Turned by 90 degrees it points
        // outwards only because draw lists the corners forward on the side of end + across and
        // backward on the other.
        Vector2d outwards = outline[(i + 1) % corners] - outline[(i + corners - 1) % corners];
        outwards.rotatePoint(90);
        outwards.setR(mapping.screenToSpriteWidth(pixels));
        strip.add(corner, {0, 0}, colour);
        strip.add(corner + outwards, {0, 0}, {colour.r, colour.g, colour.b, 0});
    }
    strip.draw();
}
