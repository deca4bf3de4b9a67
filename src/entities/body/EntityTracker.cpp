/*
 * Keeps a trail of a creature's positions and uses it to let the creature through a gap it has
 * passed before. Each update records the position, derives a direction from the static contacts
 * and searches the trail for a passage the opposite way. A hit starts or renews the squeeze, which
 * continueSqueeze then watches and ends. The squeeze is visible to the entity through
 * getTempAreaActive and getTempArea, so calcOtherVars has to follow each change of it.
 */
#include "entities/body/EntityTracker.h"

#include "core/math/Angles.h"
#include "core/math/Vectors.h"
#include "entities/ElementEntity.h"
#include "entities/body/Touches.h"
#include "entities/body/Trapezoid.h"
#include "graphics/Shapes.h"
#include "profile/DeveloperSwitches.h"

#include <box2d/b2_fixture.h>

#include <algorithm>

using BGUI::angleBetween;
using BGUI::Vector2d;

namespace {

// The players' bodies are polygons, and with a radius of 0 no trail would ever count.
double halfThickness(const ElementEntity& entity)
{
    const double radius = EntityTracker::getNonSensorCircleRadius(entity);
    return radius > 0 ? radius : entity.getHeight() / 2;
}

}

void EntityTracker::update(ElementEntity& entity)
{
    constexpr double squeezedWidth = 0.8;

    if (!entity.getB2Body())
        return;

    const Vector2d pos = entity.getPos();
    updatePos(pos, entity.getWidth());

    const std::optional<double> direction = findSqueezeDirection(entity);
    if (direction && beenHereInversed(pos, *direction, halfThickness(entity))) {
        squeeze = {true, entity.widthToArea(squeezedWidth * entity.getWidth()), pos, *direction};
        entity.calcOtherVars();
    }
    if (squeeze.active)
        continueSqueeze(entity);
}

void EntityTracker::updatePos(const Vector2d& pos, double width)
{
    constexpr double spacing = 4;

    // A creature at rest adds nothing, so waiting in a gap doesn't push the way in out of the
    // trail.
    if (count > 0 && (pos - trailPos(0)).getR() < spacing)
        return;

    // The index runs backwards, so that a larger age means an older entry: from 0 it goes to 5999,
    // and age 1 is then at 6000 % 6000 = 0. A full ring overwrites its oldest entry.
    newest = (newest + trailLength - 1) % trailLength;
    trail[newest] = {pos, width};
    count = std::min(count + 1, trailLength);
}

// Returns the direction in which the creature pushes between fixed things, if it does.
std::optional<double> EntityTracker::findSqueezeDirection(const ElementEntity& entity)
{
    std::array<double, 2> directions = {};
    std::size_t contacts = 0;
    forEachTouch(entity.getB2Body(), [&](const Touch& touch) {
        if (!touch.isStatic())
            return;
        if (contacts < directions.size())
            directions[contacts] = (touch.getPoint() - entity.getPos()).getTheta();
        // Counts on past the two stored, since with three or more contacts only the player's wish
        // gives a direction.
        ++contacts;
    });

    if (contacts > 2 && attemptedDirection.getR() > 0.1)
        return attemptedDirection.getTheta();
    if (contacts != 2)
        return std::nullopt;

    // Contacts at 20 and 140 degrees are 120 apart, and the way leads between them at 80. Less
    // than 90 apart, both lie to one side and don't wedge the creature.
    const double spread = angleBetween(directions[0], directions[1]);
    const double between = BGUI::getAverageAngle(directions[0], directions[1]);
    if (spread < 90)
        return std::nullopt;
    // Between opposite contacts the way may lead in either direction.
    return spread > 155 ? getCurrentTravelDirection(entity.getPos(), between).getTheta() : between;
}

void EntityTracker::continueSqueeze(ElementEntity& entity)
{
    const Vector2d velocity = entity.getVel();
    const bool turnsAway =
        velocity.getR() > 0.1 && angleBetween(velocity.getTheta(), squeeze.angle) > 60;

    const Vector2d progress = entity.getPos() - squeeze.start;
    // A creature that slips back is returned to the start. The length is tested first because a
    // zero vector has no angle to compare.
    if (progress.getR() > 0.0001 && angleBetween(progress.getTheta(), squeeze.angle) > 90)
        entity.setBodyTransform(squeeze.start, entity.getBodyAngle());

    // At radius 40 the creature counts as through when it is more than 26 units from the start.
    if (turnsAway || progress.getR() > 0.65 * entity.getRadius()) {
        squeeze.active = false;
        entity.calcOtherVars();
    }
}

Vector2d EntityTracker::getCurrentTravelDirection(const Vector2d& pos, double angle)
{
    constexpr double leastTravel = 15;

    if (attemptedDirection.getR() > 0.04) {
        // The wish only picks an end of the gap: with the gap at 90, a wish of 250 is 160 away and
        // gives 270.
        const bool isForward = angleBetween(attemptedDirection.getTheta(), angle) <= 90;
        currentDirection.setPolar(1, isForward ? angle : angle + 180);
        return currentDirection;
    }

    for (int age = 0; age < count; ++age)
        if (const Vector2d travel = pos - trailPos(age); travel.getR() > leastTravel)
            return currentDirection = travel;
    return currentDirection;
}

// Looks for a stretch of the trail that, read back in time, runs from just behind `pos` through a
// funnel close ahead into one further ahead.
bool EntityTracker::beenHereInversed(const Vector2d& pos, double angle, double radius) const
{
    // In a frame whose negative y axis points along the angle.
    const auto funnel = [&](double frontY, double frontHalf, double backY, double backHalf) {
        std::array<Vector2d, 4> corners = {
            {{-frontHalf, frontY}, {frontHalf, frontY}, {backHalf, backY}, {-backHalf, backY}}};
        for (Vector2d& corner : corners)
            corner = pos + rotated(corner, angle - 90);
        return Trapezoid(corners);
    };
    // The sides open by one unit for each unit of distance from the gap, so the trail may stray
    // more the farther off it is. The corners run clockwise on the screen, as Trapezoid needs.
    const Trapezoid behind = funnel(-1, radius, 29, radius + 30);
    const Trapezoid nearAhead = funnel(-31, radius + 30, -1, radius);
    const Trapezoid farAhead = funnel(-71, radius + 70, -31, radius + 30);

    if (developerSwitches.showCollisionInfo) {
        behind.draw({1, 1, 0, 1});
        nearAhead.draw({1, 0, 0, 1});
        farAhead.draw({0, 0, 1, 0.5f});
    }

    enum class Scan { searching, isBehind, isNear };
    Scan scan = behind.contains(pos) ? Scan::isBehind : Scan::searching;
    int ageBehind = 0;
    // Rising age goes back in time. Points 10 behind, 15 ahead and 40 ahead, in that order, make a
    // match; a point that fits no step starts the search again.
    for (int age = 0; age < count; ++age) {
        const Vector2d& point = trailPos(age);
        if (scan != Scan::isNear && behind.contains(point)) {
            scan = Scan::isBehind;
            ageBehind = age;
        } else if (scan != Scan::searching && nearAhead.contains(point)) {
            scan = Scan::isNear;
        } else if (scan == Scan::isNear && farAhead.contains(point)) {
            drawTrail(age, ageBehind);
            return true;
        } else {
            scan = Scan::searching;
        }
    }
    return false;
}

void EntityTracker::drawTrail(int oldestAge, int newestAge) const
{
    if (!developerSwitches.showCollisionInfo)
        return;

    // Each line joins an entry to the next newer one, so the loop ends before newestAge and age -
    // 1 can't fall below 0.
    for (int age = oldestAge; age > newestAge; --age) {
        const Vector2d& from = trailPos(age);
        const Vector2d& to = trailPos(age - 1);
        BGUI::Shapes::instance().addDrawLine(true, from.x, from.y, to.x, to.y, 0, 1, 0, 1);
    }
}

double EntityTracker::getNonSensorCircleRadius(const ElementEntity& entity)
{
    const b2Body* const body = entity.getB2Body();
    for (const b2Fixture* fixture = body ? body->GetFixtureList() : nullptr; fixture;
         fixture = fixture->GetNext())
        if (!fixture->IsSensor() && fixture->GetType() == b2Shape::e_circle)
            return fixture->GetShape()->m_radius * units::box2dToSpriteMult;
    return 0;
}

bool EntityTracker::hasNonSensorCircle(const ElementEntity& entity)
{
    return getNonSensorCircleRadius(entity) > 0;
}
