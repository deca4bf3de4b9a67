/*
 * Applies a row of settings to an entity by calling a setter for each value that is given and
 * leaving the others alone. The groups follow a fixed order, from the boat defaults through
 * sounds, steering, body, water, look and harm to the row's own finish function. Since a missing
 * value calls nothing, several rows can be applied to one entity in turn, such as a family's and
 * then a base's, and the later one changes just what it names.
 */
#include "catalogue/Settings.h"

#include "effects/particles/AirBubbleEmitter.h"
#include "entities/ElementEntity.h"

namespace catalogue {
namespace {

using Entity = ElementEntity;

// Calls the setter if the value is given. The value is an optional or a text that may be null.
template <class Value>
void set(Entity& entity, void (Entity::*setter)(Value), const std::optional<Value>& value)
{
    // Tests whether a value is given, not what it is. An explicit false or 0 still reaches the
    // setter, so a row can switch off what its family switched on.
    if (value)
        (entity.*setter)(*value);
}

void set(Entity& entity, void (Entity::*setter)(const std::string&), const char* name)
{
    if (name)
        (entity.*setter)(name);
}

void applySounds(const Settings& s, Entity& entity)
{
    set(entity, &Entity::setEaten2Sound, s.secondEatenSound);
    set(entity, &Entity::setNormalDeathSound, s.deathSound);
    set(entity, &Entity::setLoopSound, s.loopSound);
    set(entity, &Entity::setAttackSound, s.attackSound);
    set(entity, &Entity::setEatenSoundVolumeMod, s.eatenVolume);
    set(entity, &Entity::setEaten2SoundVolumeMod, s.secondEatenVolume);
}

void applySteering(const Settings& s, Entity& entity)
{
    set(entity, &Entity::setSidescrollAnimation, s.sideView);
    set(entity, &Entity::setDirectedTravel, s.directedTravel);
    set(entity, &Entity::setMaxAngularVel, s.maxAngularVel);
    set(entity, &Entity::setAngularAccel, s.angularAccel);
    set(entity, &Entity::setSmoothTurn, s.smoothTurn);
    set(entity, &Entity::setMinTurnTime, s.minTurnTime);
    // A tilt of 0 counts as given and sets the strictest limit. A row can change the limit of its
    // family but has no value that lifts it.
    if (s.maxTilt)
        entity.setLimitToHorizontalMovement(true, *s.maxTilt);
    // For a plain flag like this one false is the same as left out, so a base cannot take back
    // what its family asked for.
    if (s.repulsor)
        entity.createEntityRepulsor();
}

void applyBody(const Settings& s, Entity& entity)
{
    set(entity, &Entity::setStaticBody, s.staticBody);
    set(entity, &Entity::setFixedRotation, s.fixedRotation);
    set(entity, &Entity::setWobble, s.wobble);
    set(entity, &Entity::setPhysicsDensity, s.density);
    set(entity, &Entity::setCoefficientFriction, s.friction);
    set(entity, &Entity::setPhysicsBounce, s.bounce);
    set(entity, &Entity::setSpinOnCollide, s.spinOnCollide);
    set(entity, &Entity::setLinearDampingWater, s.linearDampingWater);
    set(entity, &Entity::setLinearDampingAir, s.linearDampingAir);
    set(entity, &Entity::setAngularDampingWater, s.angularDampingWater);
    set(entity, &Entity::setAngularDampingAir, s.angularDampingAir);
    set(entity, &Entity::setGoThroughEdge, s.goThroughEdge);
    if (s.ignoresWalls)
        entity.setNoWallReaction();
    if (s.destroyedByWalls)
        entity.setDestroyOnWallHit();
}

void addBubbles(const Bubbles& bubbles, Entity& entity)
{
    AirBubbleEmitter& emitter = entity.createAirBubbleEmitter();
    if (bubbles.pos)
        emitter.setEmitPos(bubbles.pos->x, bubbles.pos->y);
    else
        emitter.setEmitBoneName("airbubble");
    if (const auto& breath = bubbles.breath)
        emitter.setVariables(breath->airPerArea, breath->airPerSecond, breath->burstInterval,
                             breath->occasionalInterval);
    if (const auto& life = bubbles.lifeLength)
        emitter.setLifeLength(life->front(), life->back());
}

void applyWater(const Settings& s, Entity& entity)
{
    if (s.hull)
        entity.addBoatBuoyPoints(s.hull->halfWidth, s.hull->sideHeight, s.hull->keelHeight);
    for (const WeightPoint& point : s.points)
        entity.addGravBuoyPoint(point.pos, point.gravity, point.buoyancy);
    if (s.centre)
        entity.addCenterGravBuoy(s.centre->gravity, s.centre->buoyancy);
    set(entity, &Entity::setNoGravity, s.noGravity);
    set(entity, &Entity::setGenerateSplash, s.splash);
    set(entity, &Entity::setCheckBuoyancyAgainstWaves, s.ridesWaves);
    // An empty Bubbles{} is enough to create an emitter, which then keeps its own variables and
    // life length.
    if (s.bubbles)
        addBubbles(*s.bubbles, entity);
}

void applyLook(const Settings& s, Entity& entity)
{
    set(entity, &Entity::setDisplayNameFromTable, s.displayKey);
    set(entity, &Entity::setIncludeTranslucentInCoverage, s.translucent);
    set(entity, &Entity::setHighlightSmall, s.highlightSmall);
    set(entity, &Entity::setBoat, s.boatAnimation);
    set(entity, &Entity::setFlying, s.flying);
    set(entity, &Entity::setIdleSpeed, s.idleSpeed);
    set(entity, &Entity::setAnimFeetDistFromCenter, s.feetDistance);
    set(entity, &Entity::setAlwaysFrequentAnimationUpdate, s.frequentAnimation);
    if (const auto& tint = s.tint)
        entity.setColour({(*tint)[0], (*tint)[1], (*tint)[2], 1});
    if (s.swimBiteAnimation)
        entity.createSwimBiteAnim();
    // Walk::no is a given value too and passes false, false, which can end the walking set by a
    // family. always passes true, false and orSwim passes true, true.
    if (s.walk)
        entity.setWalking(s.walk != Walk::no, s.walk == Walk::orSwim);
    if (const auto& rate = s.animationRate)
        entity.setMoveSpeedAnim(rate->factor, rate->least, rate->most);
}

void applyHarm(const Settings& s, Entity& entity)
{
    set(entity, &Entity::setEaterGrowthMultiplier, s.growth);
    set(entity, &Entity::setAbsDamage, s.absDamage);
    set(entity, &Entity::setFracDamage, s.fracDamage);
    set(entity, &Entity::setBleedAmount, s.bleed);
    set(entity, &Entity::setLifeLength, s.lifeLength);
    // Fraction and size ratio are set as a pair, so a row that changes one has to repeat the
    // other.
    if (s.fracDamageMin)
        entity.setFracDamageMin(s.fracDamageMin->fraction, s.fracDamageMin->sizeRatio);
    if (s.fracDamageMax)
        entity.setFracDamageMax(s.fracDamageMax->fraction, s.fracDamageMax->sizeRatio);
    // Without a burst neither setter is called, and the choice of an earlier row stands.
    if (s.burst == Burst::explosion)
        entity.setDestroySelfExplosion();
    if (s.burst == Burst::blood)
        entity.setDestroySelfBlood();
    // Drops the rules the entity has at this moment. Families and bases add their own rules after
    // their settings, so a base with this flag loses the rules of its family and keeps those of
    // its own row.
    if (s.dropInheritedRules)
        entity.resetEntityReactions();
}

}

void Settings::applyTo(ElementEntity& entity) const
{
    // Has to come first, or the defaults would overwrite values that the same row gives. They can
    // still replace what an earlier row has set.
    if (boat)
        entity.setDefaultBoatAttributes();
    applySounds(*this, entity);
    applySteering(*this, entity);
    applyBody(*this, entity);
    applyWater(*this, entity);
    applyLook(*this, entity);
    applyHarm(*this, entity);
    // Comes last, so it finds the row's values in place and can override them. For a base the look
    // is set by then, but the base's own rules are not yet added.
    if (finish)
        finish(entity);
}

}
