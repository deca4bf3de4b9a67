/*
 * Spreads out entities of one AI category by accelerating each away from the neighbours that a
 * scan has found. An update counts down to the next scan, which replaces the list of neighbours,
 * and then pushes whether or not it scanned. Between scans neighbours move or vanish, so
 * runRepulse locks each one and measures its distance anew.
 */
#include "entities/body/EntityRepulsor.h"

#include "core/math/RandomNumbers.h"
#include "core/time/Timer.h"
#include "entities/ElementEntity.h"
#include "world/ElementEngine.h"
#include "world/Level.h"

#include <algorithm>

namespace {

double calcTimeToNextScan()
{
    return BGUI::randomDouble(0.8, 1.2);
}

}

EntityRepulsor::EntityRepulsor() : timeToNextScan(calcTimeToNextScan()) {}

// The copy takes over the countdown but isn't pushed by anyone until it has scanned for itself.
EntityRepulsor::EntityRepulsor(const EntityRepulsor& other) : timeToNextScan(other.timeToNextScan)
{
    constexpr std::size_t usualCrowd = 16; // so that scans don't allocate
    closeEntities.reserve(usualCrowd);
}

double EntityRepulsor::getMaxRepulseDist(const ElementEntity& entity)
{
    return entity.getRadius() * 1.25;
}

double EntityRepulsor::getMinRepulseDist(const ElementEntity& entity)
{
    return getMaxRepulseDist(entity) * 0.75;
}

void EntityRepulsor::update(ElementEntity& entity)
{
    timeToNextScan -= BGUI::Timer::dt;
    if (timeToNextScan < 0) {
        calcCloseEntities(entity);
        timeToNextScan = calcTimeToNextScan();
    }
    runRepulse(entity);
}

void EntityRepulsor::calcCloseEntities(const ElementEntity& entity)
{
    constexpr double anyArea = 10000000;
    static std::vector<std::shared_ptr<LevelEntity>> found; // empty between scans; keeps its memory

    // Cleared before the test, so that an entity outside a level forgets its neighbours.
    closeEntities.clear();
    if (!entity.getLevel())
        return;

    const double reach = getMaxRepulseDist(entity);
    entity.getLevel()->getElementEngine()->getEntitiesInRadiusShared(entity.getPos(), reach,
                                                                     anyArea, found);
    for (const std::shared_ptr<LevelEntity>& candidate : found) {
        const ElementEntity& other = elementEntityOf(*candidate);
        if (&other != &entity && other.getAICategory() == entity.getAICategory() &&
            (other.getPos() - entity.getPos()).getR() < reach)
            closeEntities.push_back(candidate);
    }
    // The shared pointers would otherwise keep removed entities alive until the next scan.
    found.clear();
}

void EntityRepulsor::runRepulse(ElementEntity& entity) const
{
    constexpr double fullPush = 300; // sprite units a second squared

    const double near = getMinRepulseDist(entity);
    const double far = getMaxRepulseDist(entity);
    for (const std::weak_ptr<LevelEntity>& neighbour : closeEntities) {
        const std::shared_ptr<LevelEntity> other = neighbour.lock();
        if (!other)
            continue;

        const BGUI::Vector2d away = entity.getPos() - other->getPos();
        const double distance = away.getR();
        // Centres that coincide give no direction and would divide by zero.
        if (distance > 0 && distance < far) {
            // At radius 40, far is 50 and near is 37.5: distance 45 gives 5 / 12.5 = 0.4 of the
            // push, and distance 30 is capped at the full push.
            const double strength = std::min((far - distance) / (far - near), 1.0);
            entity.applyAccelDirection(away / distance, strength * fullPush);
        }
    }
}
