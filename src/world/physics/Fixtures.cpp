#include "world/physics/Fixtures.h"

#include <box2d/b2_body.h>
#include <box2d/b2_circle_shape.h>
#include <box2d/b2_polygon_shape.h>

#include <algorithm>
#include <cmath>
#include <numeric>

namespace {

// Box2D's limits, in its own units.
constexpr float leastDistance = b2_linearSlop; // between two corners; it merges closer ones
constexpr float leastArea = 1e-5f;
constexpr float leastRelativeArea = 1e-4f; // to the squared radius; less drowns in rounding
constexpr float leastRadius = b2_linearSlop;
constexpr float mostReach = 4000; // from the body; twice the size of the world

float areaOf(std::span<const b2Vec2> points) // either winding
{
    float twice = 0;
    for (std::size_t i = 1; i + 1 < points.size(); ++i)
        twice += b2Cross(points[i] - points[0], points[i + 1] - points[0]);
    return std::abs(twice) / 2;
}

// Returns the corners without those that are too close to another.
PhysicsOutline distinct(std::span<const b2Vec2> points)
{
    PhysicsOutline kept;
    for (const b2Vec2& point : points)
        if (std::ranges::none_of(kept.getCorners(), [&](const b2Vec2& other) {
                return b2Distance(point, other) < leastDistance;
            }))
            kept.add(point);
    return kept;
}

// The circle around the mean of the points.
b2CircleShape circleAround(const PhysicsOutline& outline)
{
    const std::span<const b2Vec2> points = outline.getCorners();
    b2CircleShape circle;
    circle.m_p = std::accumulate(points.begin(), points.end(), b2Vec2(0, 0));
    circle.m_p *= 1.0f / static_cast<float>(points.size());
    circle.m_radius = std::max(outline.getRadius(), leastRadius);
    for (const b2Vec2& point : points)
        circle.m_radius = std::max(circle.m_radius, b2Distance(point, circle.m_p));
    return circle;
}

// The thinnest box that the library takes, between the two corners that lie farthest apart.
b2PolygonShape barAlong(std::span<const b2Vec2> corners)
{
    const auto farthestFrom = [&](const b2Vec2& point) {
        return std::ranges::max(corners, {},
                                [&](const b2Vec2& corner) { return b2Distance(point, corner); });
    };
    const b2Vec2 start = farthestFrom(corners.front());
    const b2Vec2 span = farthestFrom(start) - start;

    b2PolygonShape bar;
    bar.SetAsBox(span.Length() / 2, leastDistance, start + 0.5f * span, std::atan2(span.y, span.x));
    return bar;
}

}

void makeFixtures(b2Body& body, std::span<const std::shared_ptr<ShapeDef>> shapes, bool mirror,
                  double scale, const b2FixtureDef& settings)
{
    b2FixtureDef def = settings;
    def.density = 0; // or Box2D would recompute the mass for each fixture
    for (const std::shared_ptr<ShapeDef>& shape : shapes) {
        const PhysicsOutline outline = shape->getPhysicsOutline(mirror, scale);
        if (outline.getCorners().empty())
            continue;

        b2CircleShape circle = circleAround(outline);
        if (!(b2Distance(circle.m_p, {0, 0}) + circle.m_radius <= mostReach))
            continue;

        const PhysicsOutline apart = distinct(outline.getCorners());
        const std::span<const b2Vec2> corners = apart.getCorners();
        b2PolygonShape polygon;
        def.shape = &polygon;
        const float squaredRadius = circle.m_radius * circle.m_radius;
        if (areaOf(corners) >= std::max(leastArea, leastRelativeArea * squaredRadius))
            polygon.Set(corners.data(), static_cast<int32>(corners.size()));
        else if (corners.size() >= 2)
            polygon = barAlong(corners);
        else
            def.shape = &circle;
        body.CreateFixture(&def)->SetDensity(settings.density);
    }
}
