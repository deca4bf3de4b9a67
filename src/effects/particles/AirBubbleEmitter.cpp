/*
 * Turns an entity's stored air into bubbles in the water around it. Each update adds air, then two
 * timers decide whether to spend some: one starts a burst that lasts until the store is overdrawn,
 * the other releases a single bubble. Both go through emitBubbleFromStored, which charges the
 * store, and then createAirBubble, which checks the surroundings and fills in a particle from the
 * water's engine. Stored air is a fraction of the entity's area, so large and small entities share
 * the same rates.
 */
#include "effects/particles/AirBubbleEmitter.h"

#include "core/math/RandomNumbers.h"
#include "effects/PlayView.h"
#include "effects/Swimmer.h"
#include "effects/water/WaveEngine.h"
#include "graphics/SpriteToScreen.h"
#include "graphics/skeleton/SkeletonBoneState.h"
#include "graphics/skeleton/SkeletonState.h"
#include "world/ElementEngine.h"
#include "world/Level.h"

#include <numbers>

using BGUI::randomDouble;
using BGUI::randomFloat;
using BGUI::Vector2d;

namespace {

bool isNearAView(const Vector2d& point)
{
    constexpr double margin = 300;

    // Without a play window the loop never runs, and no point counts as near.
    for (int i = 0; playView && i < playView->getNumCameras(); ++i) {
        const SpriteCamera* const camera = playView->getSpriteCamera(i);
        if (!camera)
            continue;
        const SpriteToScreen view = ElementEngine::plainView(*camera, {});
        const WorldBox seen = {view.getSpriteLeft(), view.getSpriteTop(), view.getSpriteRight(),
                               view.getSpriteBottom()};
        if (seen.overlaps(WorldBox::around(point, margin)))
            return true;
    }
    return false;
}

}

AirBubbleEmitter::AirBubbleEmitter() = default;

// The timers aren't in the list, so their default initialisers run. Those read the settings, which
// must therefore stay declared before them.
AirBubbleEmitter::AirBubbleEmitter(const AirBubbleEmitter& other)
    : settings(other.settings),
      bursting(other.bursting)
{
    timeToNextBurst *= BGUI::randomDouble0to1();
    timeToNextOccasional *= BGUI::randomDouble0to1();
    // The store matches the time already waited: at a rate of 0.02 and an interval of 1, a timer
    // at 0.4 gives 0.012. A timer longer than the interval gives zero, not a debt.
    storedAir = settings.airRate * std::max(settings.burstInterval - timeToNextBurst, 0.0);
}

void AirBubbleEmitter::setEmitPos(double x, double y)
{
    settings.usePosition = true;
    settings.emitPos = {x, y};
}

void AirBubbleEmitter::setEmitBoneName(const std::string& name)
{
    settings.usePosition = false;
    settings.boneName = name;
}

void AirBubbleEmitter::setVariables(double airPerArea, double airRate, double burstInterval,
                                    double occasionalInterval)
{
    settings.airPerArea = airPerArea;
    settings.airRate = airRate;
    // The first wait is exactly the interval; later ones are drawn at random around it.
    timeToNextBurst = settings.burstInterval = burstInterval;
    timeToNextOccasional = settings.occasionalInterval = occasionalInterval;
}

void AirBubbleEmitter::setLifeLength(float minimum, float maximum)
{
    settings.shortestLife = minimum;
    settings.longestLife = maximum;
}

double AirBubbleEmitter::calcNextBubbleEmit() const
{
    return randomDouble(0.3, 2) * settings.burstInterval;
}

double AirBubbleEmitter::calcTimeToNextOccasional() const
{
    return randomDouble(0.7, 1.3) * settings.occasionalInterval;
}

void AirBubbleEmitter::update(const Swimmer& entity)
{
    const double dt = BGUI::Timer::dt;
    storedAir += settings.airRate * dt;

    timeToNextBurst -= dt;
    bursting = bursting || timeToNextBurst < 0;
    if (bursting) {
        emitBubbleFromStored(entity);
        // The last bubble usually costs more than is left. The debt stays in the store and has to
        // be made up before another bubble can leave.
        if (storedAir < 0) {
            bursting = false;
            timeToNextBurst = calcNextBubbleEmit();
        }
    }

    timeToNextOccasional -= dt;
    if (timeToNextOccasional < 0) {
        emitBubbleFromStored(entity);
        timeToNextOccasional = calcTimeToNextOccasional();
    }
}

void AirBubbleEmitter::emitBubbleFromStored(const Swimmer& entity)
{
    const double entityArea = entity.getActualArea();
    // Written as a negation so that an area that is not a number is refused too, before it is used
    // as a divisor.
    if (storedAir <= 0 || !(entityArea > 0))
        return;

    const double bubbleArea = std::clamp(entityArea * settings.airPerArea, 10.0, 60.0);
    // With the default settings an area of 5000 gives a bubble of 20, which costs 0.004 of the
    // store. The air is spent even if createAirBubble then makes nothing, so none piles up out of
    // water or out of sight.
    storedAir -= bubbleArea / entityArea;
    // The random factor changes only the size of the bubble, not its cost.
    createAirBubble(entity, randomDouble(0.5, 2) * bubbleArea);
}

void AirBubbleEmitter::createAirBubble(const Swimmer& entity, double area) const
{
    const Level* const level = entity.getLevel();
    if (!(area > 0) || !level || !level->sideScroll || !entity.isUnderwater() ||
        !isNearAView(entity.getPos()))
        return;

    // A particle is taken only after the other checks have passed, because from here on it must be
    // handed back with pushActive.
    const Vector2d point = getEmissionPoint(entity);
    const WaveEngine* const water = waveEngineOf(*level);
    AirParticleEngine* const engine = water ? water->getAirParticleEngine(point) : nullptr;
    AirParticle* const bubble = engine ? engine->popInactive() : nullptr;
    if (!bubble)
        return;

    // The diameter of a circle of this area: 20 gives about 5.
    const double diameter = 2 * std::sqrt(area / std::numbers::pi);
    bubble->size = static_cast<float>(diameter);
    bubble->pos = point + Vector2d{randomDouble(-0.6, 0.6), randomDouble(-0.6, 0.6)} * diameter;
    bubble->vel = entity.getVel();
    bubble->colour = {randomFloat(0.95f, 1), randomFloat(0.95f, 1), randomFloat(0.95f, 1),
                      randomFloat(0.7f, 1)};
    bubble->angle = randomFloat(-10, 10);
    bubble->lifetime = randomFloat(settings.shortestLife, settings.longestLife);
    engine->pushActive(bubble);
}

Vector2d AirBubbleEmitter::getEmissionPoint(const Swimmer& entity) const
{
    // Both coordinates are multiplied by the width: (0.5, -0.1) on an entity 100 wide is (50, -10)
    // in its own frame.
    if (settings.usePosition)
        return entity.getEntityTransform() * (settings.emitPos * entity.getNaturalWidth());

    const SkeletonState* const skeleton = entity.getSkeletonState();
    const SkeletonBoneState* const bone =
        skeleton ? skeleton->getBoneState(settings.boneName) : nullptr;
    if (!bone)
        return entity.getPos();
    // The zero vector stands for the bone's own origin, carried first into the entity's frame and
    // then into the level.
    return entity.getEntityTransform() * (bone->getTotalTransform() * Vector2d());
}
