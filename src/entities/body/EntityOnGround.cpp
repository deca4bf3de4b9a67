/*
 * Finds out whether an entity stands on something, by looking for the touch that lies most nearly
 * straight below it, and keeps the ground's normal and the time since it was last touched. In
 * levels that don't scroll sideways there is no ground.
 */
#include "entities/body/EntityOnGround.h"

#include "core/math/Angles.h"
#include "core/time/Timer.h"
#include "entities/ElementEntity.h"
#include "entities/body/Touches.h"
#include "graphics/Shapes.h"
#include "profile/DeveloperSwitches.h"
#include "world/Level.h"

void EntityOnGround::update(const ElementEntity& entity)
{
    constexpr double straightDown = 270;
    constexpr double steepestSlope = 50;

    timeSinceGround += BGUI::Timer::dt;
    contacting = false;
    if (entity.getLevel() && !entity.getLevel()->sideScroll)
        return;

    BGUI::Vector2d ground;
    double flattest = steepestSlope;
    forEachTouch(entity.getB2Body(), [&](const Touch& touch) {
        const BGUI::Vector2d point = touch.getPoint();
        const double direction = (point - entity.getPos()).getTheta();
        // A touch at 300 degrees is 30 off and counts; one at 330 is 60 off and doesn't. Each hit
        // lowers flattest, so the flattest touch wins.
        const double slope = std::abs(BGUI::angleDifference(direction, straightDown));
        if (slope < flattest) {
            flattest = slope;
            ground = point;
            contacting = true;
        }
    });
    if (!contacting)
        return;

    timeSinceGround = 0;
    groundNormal = entity.getPos() - ground;
    groundNormal.normalize();

    if (developerSwitches.showCollisionInfo) {
        const BGUI::Vector2d tip = ground + groundNormal * 50;
        BGUI::Shapes& shapes = BGUI::Shapes::instance();
        shapes.addDelayDrawFillCircle(true, ground.x, ground.y, 5, 0, 1, 0, 0.3);
        shapes.addDrawLine(true, ground.x, ground.y, tip.x, tip.y, 0, 1, 0, 0.3);
    }
}

void EntityOnGround::jumped()
{
    contacting = false;
    // Otherwise the ground touched just before the jump would still look recent.
    timeSinceGround = longAgo;
}
