/*
 * Decides whether an entity is in water and applies what follows from it: damping, gravity,
 * buoyancy, splashes and foam. calcUnderwater sets water.underwater from the buoyancy points or
 * the position, and updateWater acts on it, calling crossSurface when it differs from
 * wasUnderwater. Outside side-scrolling levels calcUnderwater takes the entity to be under water,
 * and updateWater does nothing. Buoyancy points are gathered by the add methods and applied one by
 * one in applyBuoyancy.
 */
#include "entities/ElementEntity.h"

#include "effects/water/WaveEngine.h"
#include "entities/control/EntityController.h"
#include "world/Level.h"
#include "world/physics/Units.h"

#include <algorithm>

using BGUI::Vector2d;

void ElementEntity::addCenterGravBuoy(double gravity, double buoyancy)
{
    addGravBuoyPoint({}, gravity, buoyancy);
}

void ElementEntity::addGravBuoyPoint(const Vector2d& localPoint, double gravity, double buoyancy)
{
    water.buoyancyPoints.push_back({localPoint, gravity, buoyancy});
}

// The keel pulls down under water and both ends push up, which keeps the boat upright.
void ElementEntity::addBoatBuoyPoints(double halfWidth, double sideHeight, double keelHeight)
{
    addGravBuoyPoint({0, keelHeight}, 0, -2000);
    addGravBuoyPoint({-halfWidth, sideHeight}, 0, 4000);
    addGravBuoyPoint({halfWidth, sideHeight}, 0, 4000);
    // The centre carries the gravity, 3500, against buoyancies that add up to 6000.
    addCenterGravBuoy(3500, 0);
}

void ElementEntity::setDefaultBoatAttributes()
{
    setSidescrollAnimation(true);
    setDirectedTravel(true);
    setMoveToTurn(false);
    setBoat(true);
    // A limit of 0 holds the turning target at exactly 0 or 180, so steering aims the boat level.
    setLimitToHorizontalMovement(true, 0);
    setPhysicsDensity(0.6f);
    setGenerateSplash(false);
    setCheckBuoyancyAgainstWaves(true);
    setMaxAngularVel(300);
    setAngularAccel(1200);
    setAnimFeetDistFromCenter(0.35);
    setAngularDampingWater(10);
}

bool ElementEntity::isInSideScrollLevel() const
{
    return level && level->sideScroll;
}

WaveEngine* ElementEntity::getWaveEngine() const
{
    return level ? waveEngineOf(*level) : nullptr;
}

double ElementEntity::getDistanceUnderwater() const
{
    const WaveEngine* const waves = getWaveEngine();
    // Without waves the entity counts as at the surface, which still lets goToPos thrust.
    return waves ? waves->getDistUnderwater(placement.pos) : 0;
}

double ElementEntity::getBuoyancyDepth(const Vector2d& point) const
{
    const WaveEngine* const waves = getWaveEngine();
    if (!waves)
        return 0;
    return water.checkBuoyancyAgainstWaves ? waves->getDistUnderwaterExact(point)
                                           : waves->getDistUnderwater(point);
}

void ElementEntity::calcUnderwater()
{
    // A dead entity in a side-scrolling level counts as out of the water.
    const bool underwater = !isInSideScrollLevel() || (!life.dead && touchesWater());
    if (underwater != water.underwater)
        water.timeSinceSubstanceChange = 0;
    water.underwater = underwater;
}

void ElementEntity::copyUnderwater(const ElementEntity& source)
{
    water.underwater = source.water.underwater;
    water.wasUnderwater = source.water.wasUnderwater;
    water.timeSinceSubstanceChange = source.water.timeSinceSubstanceChange;
}

bool ElementEntity::touchesWater() const
{
    if (water.buoyancyPoints.empty()) {
        const WaveEngine* const waves = getWaveEngine();
        return waves && waves->isUnderwater(placement.pos);
    }
    // One point under water is enough.
    return std::ranges::any_of(water.buoyancyPoints, [this](const GravBuoyPoint& point) {
        return point.isPointUnderwater(*this);
    });
}

double ElementEntity::getSplashSize() const
{
    constexpr double largestSplash = 50;

    const double speedShare = std::min(std::abs(getVel().y), 1000.0) / 1000;
    // A vertical speed of 500 and an area of 15000 give 50 * 0.5 * 0.5 = 12.5. Areas below 10000
    // count as 10000, so small entities splash too.
    const double areaShare = std::clamp(size.actualArea, 10000.0, 30000.0) / 30000;
    return largestSplash * speedShare * areaShare;
}

void ElementEntity::updateWater()
{
    WaveEngine* const waves = isInSideScrollLevel() ? getWaveEngine() : nullptr;
    if (!waves)
        return;

    // Box2D never calls a static body awake.
    if (!life.dead && body &&
        (body->IsAwake() || physics.staticBody || water.checkBuoyancyAgainstWaves || isPlayer())) {
        if (water.underwater != water.wasUnderwater)
            crossSurface(*waves);
        // Set anew here because createB2Body gives the body the damping for water.
        body->SetLinearDamping(units::toPhysicsDamping(
            water.underwater ? physics.linearDampingWater : physics.linearDampingAir));
        body->SetAngularDamping(units::toPhysicsDamping(
            water.underwater ? physics.angularDampingWater : physics.angularDampingAir));
        if (!water.noGravity)
            applyBuoyancy();
    }
    // Stands outside the condition, so dead and sleeping entities get here too.
    waves->createSurfaceFoam(*this);
}

// An entity that starts under water comes here in its first update too.
void ElementEntity::crossSurface(WaveEngine& waves)
{
    // Halved before the splash is sized: a fall at 800 splashes as one at 400. Leaving the water
    // passes a negative size.
    if (water.underwater)
        setVel(getVel() / 2);
    if (water.generateSplash)
        waves.splashPosition(
            placement.pos,
            static_cast<float>(water.underwater ? getSplashSize() : -getSplashSize()), getVel(),
            *this);
}

void ElementEntity::applyBuoyancy()
{
    double airFactor = 1;
    if (!water.underwater && activeController) {
        const double delay = activeController->getJumpGravityDelayTime();
        // The factor grows from 0 to 1 over the delay after leaving the water: with a delay of
        // 0.5, a time of 0.1 gives 0.2. A delay of 0 keeps it at 1 and avoids dividing by zero.
        if (delay > 0)
            airFactor = std::min(water.timeSinceSubstanceChange / delay, 1.0);
    }
    for (const GravBuoyPoint& point : water.buoyancyPoints)
        point.update(*this, airFactor);
}
