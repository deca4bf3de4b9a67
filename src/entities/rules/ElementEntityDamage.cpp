/*
 * Handles harm to an entity and the ways it leaves a level. takeDamage asks the damager for an
 * amount, which depends on the two areas and the difficulty, and shrinks the victim by it. Death,
 * plain removal, old age and a long stay outside the level all go through leavePlay, which flags
 * the entity for removal, deletes its body and marks it dead. The two update methods advance their
 * timers by the frame time.
 */
#include "entities/ElementEntity.h"

#include "core/time/Timer.h"
#include "entities/EntityHost.h"
#include "gui/input/Input.h"
#include "profile/Options.h"
#include "world/Level.h"

#include <algorithm>
#include <utility>

void ElementEntity::takeDamage(const ElementEntity& damager)
{
    constexpr double safeSeconds = 1.5;

    // Hits within 1.5 seconds of the last counted one are dropped whole, without sound or
    // particles, and don't restart the wait.
    if (harm.timeSinceDamage <= safeSeconds)
        return;
    playDamageSound();
    harm.timeSinceDamage = 0;

    const double area = size.actualArea;
    // With area 100, initial area 80 and damage 30 the result is 80, not 70. A copy with area 50
    // and initial area 80 stays at 50.
    const double damage = damager.getDamageAmount(area);
    // A copy keeps its original's initial area. That may be larger than the copy, which a hit must not enlarge.
    setActualArea(std::max(area - damage, std::min(area, size.initialArea)));

    // The host gets the full damage as a share of the area before the hit: 30 of 100 reports 0.3
    // even if the lower limit stopped the shrinking at 80.
    if (isPlayer() && entityHost) {
        entityHost->removeSinglePlayerGrowth(damager);
        entityHost->playerTookDamage(std::clamp(damage / area, 0.0, 1.0), *this);
    }
    emitDamageParticles(damager);
}

double ElementEntity::getDamageAmount(double victimArea) const
{
    // A fraction of 0.2 against a victim of area 50, plus an absolute 3, makes 13.
    return getFracDamage(victimArea) * victimArea + getAbsDamage();
}

double ElementEntity::getFracDamage(double victimArea) const
{
    const Harm::Fraction& low = harm.fracMin;
    const Harm::Fraction& high = harm.fracMax;

    double share = 0; // of the way from the lower end to the upper one
    // Equal ratios would divide by zero, so they leave the share at 0 and the lower value applies.
    // A victim without area counts as the upper end. With ends at ratio 0.5, value 0.1 and ratio
    // 2, value 0.4, a ratio of 1.25 lies halfway and gives 0.25 before the difficulty.
    if (std::abs(high.ratio - low.ratio) >= 0.00000001) {
        const double ratio =
            victimArea > 0 ? size.actualArea * harm.damagerAreaMult / victimArea : high.ratio;
        share = std::clamp((ratio - low.ratio) / (high.ratio - low.ratio), 0.0, 1.0);
    }
    return std::lerp(low.value, high.value, share) * getDifficultyDamageMult();
}

double ElementEntity::getDifficultyDamageMult()
{
    return entityHost ? entityHost->getDifficultyDamageMult() : 1;
}

float ElementEntity::getBleedAmount() const
{
    struct Step {
        double below; // the player's setting
        float factor;
    };
    // The first step above the setting wins, so the limits must rise. A setting of exactly 0.6 is
    // past that step and gets factor 2; from 0.85 on, mostFactor applies.
    constexpr Step steps[] = {{0.25, 0}, {0.33, 0.5f}, {0.6, 1}, {0.7, 2}, {0.85, 4}};
    constexpr float mostFactor = 8;

    const Options& options = Options::instance();
    if (!options.isBloodOn())
        return 0;
    for (const Step& step : steps)
        if (options.getBloodAmount() < step.below)
            return harm.bleedAmount * step.factor;
    return harm.bleedAmount * mostFactor;
}

void ElementEntity::destroySelf()
{
    // Prey being swallowed is left to its eater, and a second call does nothing. The sound and
    // burst come before leavePlay, while the body still exists.
    if (swallow.beingEaten || life.dead)
        return;

    playSound(sounds.normalDeath);
    switch (life.burst) {
    case Life::Burst::none:
        break;
    case Life::Burst::small:
        emitDestroySelfPartTypeSmall();
        break;
    case Life::Burst::explosion:
        emitExplosion();
        break;
    case Life::Burst::blood:
        emitDestroySelfPartTypeBlood();
        break;
    }
    leavePlay();
}

void ElementEntity::removeSelf()
{
    if (!swallow.beingEaten && !life.dead)
        leavePlay();
}

// Every way out of a level ends here.
void ElementEntity::leavePlay()
{
    stopLoopSounds();
    life.removeFromEngine = true;
    deleteB2Body();
    setDead();
}

void ElementEntity::setDead()
{
    // Eaten prey gets here twice, from setBeingEaten and then from leavePlay. The exchange lets
    // only the first call rumble.
    if (!std::exchange(life.dead, true) && isPlayer())
        if (BGUI::Input* const input = BGUI::Input::existing())
            input->joyRumble(0, 1, 0.33);
}

void ElementEntity::updateLifeLength()
{
    life.livedFor += BGUI::Timer::dt;
    // An entity without a set length doesn't age out.
    if (life.length && life.livedFor > *life.length)
        leavePlay();
}

bool ElementEntity::inLevelBounds() const
{
    if (!level)
        return true;

    const WorldBox& edges = level->edges;
    // Any overlap counts as inside, even a shared edge: an entity from -10 to 0 is still in a
    // level that starts at 0. Y grows downwards here, so top is the smaller value.
    return getExtentX2() >= edges.left && getExtentX1() <= edges.right &&
           getExtentY2() >= edges.top && getExtentY1() <= edges.bottom;
}

void ElementEntity::updateOutOfBounds()
{
    constexpr double longestAbsence = 5;

    // Only an unbroken absence counts, since one frame inside resets the timer. The player's timer
    // runs too but has no effect.
    life.outOfBoundsFor = inLevelBounds() ? 0 : life.outOfBoundsFor + BGUI::Timer::dt;
    if (life.outOfBoundsFor > longestAbsence && !isPlayer())
        leavePlay();
}
