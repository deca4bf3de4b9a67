/*
 * Turns what happens to an entity, such as being swallowed, hurt or blown up, into particles.
 * General particles pass through emit to one of the entity host's engines, while bubbles and blood
 * go to engines that the wave engine finds for a position. On each path a particle is taken with
 * popInactive, filled in and handed back with pushActive. If there is no engine or no free
 * particle, that part of the effect is left out and the caller is not told. Speeds, sizes and
 * counts mostly follow the entity's diameter, width or area.
 */
#include "entities/ElementEntity.h"

#include "core/math/Geometry.h"
#include "core/math/Numbers.h"
#include "core/math/RandomNumbers.h"
#include "core/math/Vectors.h"
#include "effects/particles/AirParticle.h"
#include "effects/particles/BloodParticleEngine.h"
#include "effects/particles/ParticleEngine.h"
#include "effects/water/WaveEngine.h"
#include "entities/EntityHost.h"
#include "graphics/skeleton/SkeletonBoneState.h"
#include "profile/Options.h"
#include "world/physics/ShapeDefCircle.h"
#include "world/physics/ShapeDefs.h"

#include <algorithm>

using BGUI::Colour;
using BGUI::randomDouble;
using BGUI::randomFloat;
using BGUI::Vector2d;

namespace {

// Of the bits that fly off a creature when it is bitten or hurt.
constexpr double slowestBit = 62.5;
constexpr double fastestBit = 125;
constexpr double bitSize = 5;

// The direction is any of the full circle. Equal bounds fix the speed, so randomVelocity(1, 1)
// gives a unit vector, as emitBubbles needs.
Vector2d randomVelocity(double leastSpeed, double mostSpeed)
{
    const double speed = randomDouble(leastSpeed, mostSpeed);
    return BGUI::polar(speed, randomDouble(0, 360));
}

bool oneTimeInFour()
{
    return BGUI::randomDouble0to1() < 0.25;
}

// Darkens red, green and blue only. The colour keeps its own alpha, and the alpha of `shade` is
// not read.
Colour shaded(Colour colour, const Colour& shade)
{
    colour.r *= shade.r;
    colour.g *= shade.g;
    colour.b *= shade.b;
    return colour;
}

// The corners may come in any order.
Vector2d getRandomPointInQuad(std::array<Vector2d, 4> corners)
{
    const Vector2d centre = (corners[0] + corners[1] + corners[2] + corners[3]) / 4;
    // Sorted by their angle about the centre, the corners follow one another round the quad, so
    // the two triangles below lie on either side of the line from a to c.
    std::ranges::sort(corners, {}, [&](const Vector2d& p) { return (p - centre).getTheta(); });

    const auto& [a, b, c, d] = corners;
    // The areas serve as weights, which spreads the points evenly: with areas of 30 and 10 the
    // first triangle is chosen three times in four. An equal choice would crowd the smaller one.
    const double areas[] = {BGUI::getTriangleArea(a, b, c), BGUI::getTriangleArea(a, c, d)};
    return BGUI::randomIndex(areas) == 0 ? BGUI::getRandomPointInTriangle(a, b, c)
                                         : BGUI::getRandomPointInTriangle(a, c, d);
}

}

// One general particle, before it gets a random rotation and goes to the play window's engine.
struct ElementEntity::Speck {
    ParticleType type;
    Vector2d pos;
    Vector2d vel;
    Colour colour;
    double size;
    double lifetime;
    // Chooses the engine in emit as well as the particle's own flag, so the two agree.
    bool additive = false;
};

void ElementEntity::emit(const Speck& speck) const
{
    if (!entityHost)
        return;

    ParticleEngine& engine =
        speck.additive ? entityHost->getAdditiveParticleEngine() : entityHost->getParticleEngine();
    Particle* const particle = engine.popInactive();
    if (!particle)
        return;

    particle->setParticleType(speck.type);
    particle->pos = speck.pos;
    particle->vel = speck.vel;
    particle->angle = randomFloat(0, 360);
    particle->colour = speck.colour;
    particle->size = static_cast<float>(speck.size);
    particle->lifetime = static_cast<float>(speck.lifetime);
    particle->additive = speck.additive;
    // The conversion has to follow the assignments above, which would otherwise overwrite what it
    // changes, and it has to come before the particle becomes active.
    if (convertOldToNewParticles && entityHost->getMultiLevel())
        particle->convertOldToCurrentLevel(*entityHost->getMultiLevel());
    engine.pushActive(particle);
}

// Bubbles start `spread` from the centre, in the direction in which they move.
void ElementEntity::emitBubbles(int count, double leastSpeed, double mostSpeed, double leastSpread,
                                double mostSpread) const
{
    const WaveEngine* const waves = getWaveEngine();
    AirParticleEngine* const engine = waves ? waves->getAirParticleEngine(placement.pos) : nullptr;
    // Without an engine the condition fails at once and no bubble is made.
    for (int i = 0; engine && i < count; ++i) {
        AirParticle* const bubble = engine->popInactive();
        if (!bubble)
            return;

        const double spread = randomDouble(leastSpread, mostSpread);
        const Vector2d direction = randomVelocity(1, 1);
        bubble->pos = placement.pos + direction * spread;
        bubble->vel = direction * randomDouble(leastSpeed, mostSpeed);
        // Bubbles that start farther out are larger, within limits: a spread of 5 gives size 5,
        // and one of 12 gives 7.
        bubble->size = static_cast<float>(std::clamp(spread, 3.0, 7.0));
        bubble->colour = {randomFloat(0.95f, 1), randomFloat(0.95f, 1), randomFloat(0.95f, 1),
                          randomFloat(0.7f, 1)};
        bubble->angle = randomFloat(-10, 10);
        bubble->lifetime = randomFloat(0.5f, 3);
        engine->pushActive(bubble);
    }
}

// Bits in the prey's colours fly off its outline while it goes down.
void ElementEntity::emitSwallowBurst(bool eatenByPlayer) const
{
    // All entities share these lists, so two bursts must not run at the same time. They are
    // cleared first because the walk along the outline only appends.
    static Points points, normals; // these keep their memory between bursts
    points.clear();
    normals.clear();

    // One bit for every two units of outline. A length of 3 widths gives 75 bits at a width of 50,
    // but at a width of 10 the 15 bits are raised to 20.
    const int count =
        std::clamp(BGUI::roundToInt(getRoundedHelperOutlineLength() * size.width / 2), 20, 200);
    getPosAlongRoundedHelper(count, points, normals);
    // The loop goes by the points found and not by `count`, because an entity without a rounded
    // outline yields none.
    for (std::size_t i = 0; i < points.size(); ++i) {
        const bool additive = eatenByPlayer && oneTimeInFour();
        const Colour colour = hasSecondEffectColour() && oneTimeInFour()
                                  ? getFinalSecondEffectColour()
                                  : getFinalEffectColour();
        // The normals lead away from the centre, so the bits fly outwards. Those of a player's
        // meal last half as long again.
        emit({.type = additive ? ParticleType::sparkle : ParticleType::drop,
              .pos = points[i],
              .vel = normals[i] * randomDouble(slowestBit, fastestBit),
              .colour = shaded(
                  colour, {randomFloat(0.9f, 1), randomFloat(0.9f, 1), randomFloat(0.9f, 1), 1}),
              .size = bitSize,
              .lifetime = eatenByPlayer ? 0.6 : 0.4,
              .additive = additive});
    }

    if (eatenByPlayer && isInSideScrollLevel() && getDistanceUnderwater() > 0) {
        // A diameter of 100 gives a spread of 10, so the bubbles start 8 to 12 from the centre,
        // with speeds from 40 to 400.
        const double spread = std::clamp(0.1 * size.diameter, 5.0, 15.0);
        emitBubbles(count / 4, 0.4 * size.diameter, 4 * size.diameter, 0.8 * spread, 1.2 * spread);
    }
}

void ElementEntity::emitExplosion() const
{
    const double diameter = size.diameter;

    // The grey clouds are as large as the entity and outlast the dust, which is gone after at most
    // 0.7.
    for (int i = 0; i < 5; ++i)
        emit({.type = ParticleType::cloud,
              .pos = placement.pos,
              .vel = randomVelocity(0.1 * diameter, 0.5 * diameter),
              .colour = {0.25f, 0.25f, 0.25f, 1},
              .size = diameter,
              .lifetime = randomDouble(1, 2)});

    // Red stays at 0.75 or above and blue at 0.25 or below, so the dust glows from red to orange.
    // Its top speed is four times that of the clouds.
    for (int i = 0; i < 40; ++i)
        emit({.type = ParticleType::dust,
              .pos = placement.pos,
              .vel = randomVelocity(0.2 * diameter, 2 * diameter),
              .colour = {randomFloat(0.75f, 1), randomFloat(0, 0.5f), randomFloat(0, 0.25f), 1},
              .size = randomDouble(0.08 * diameter, 0.2 * diameter),
              .lifetime = randomDouble(0.3, 0.7),
              .additive = true});

    if (water.underwater) {
        // Grows from 5 bubbles at a width of 20 or less to 60 at 300 or more. A width of 160 gives
        // 0.5 * 55, cut to 27, and so 32 bubbles.
        const int count = 5 + static_cast<int>(std::clamp((size.width - 20) / 280, 0.0, 1.0) * 55);
        emitBubbles(count, 0.8 * diameter, 8 * diameter, 0.1 * diameter, 0.1 * diameter);
    }
}

// The slowest bit still has a fifth of `mostSpeed`, so the bits do not linger at the centre.
void ElementEntity::emitBits(int count, double mostSpeed, double width) const
{
    for (int i = 0; i < count; ++i)
        emit({.type = ParticleType::drop,
              .pos = placement.pos,
              .vel = randomVelocity(0.2 * mostSpeed, mostSpeed),
              .colour = getFinalEffectColour(),
              .size = width,
              .lifetime = 0.5});
}

void ElementEntity::emitDestroySelfPartTypeSmall()
{
    emitBits(5, size.diameter, 0.2 * size.diameter);
}

void ElementEntity::emitNonGooEatenParticles()
{
    // The side of a square with the entity's area. An area of 400 gives 20, so the bits reach a
    // speed of 40 and are about 3.3 wide.
    const double side = std::sqrt(size.actualArea);
    emitBits(10, 2 * side, 0.1667 * side);
}

void ElementEntity::emitDestroySelfPartTypeBlood()
{
    constexpr int count = 4;

    if (!Options::instance().isBloodOn()) {
        emitDestroySelfPartTypeSmall();
        return;
    }
    // The bled area is shared equally, and the root turns each share into a size: an area of 1600
    // with a bleedAmount of 0.25 makes four drops of 100, each of size 10.
    for (int i = 0; i < count; ++i)
        createBloodParticle(placement.pos, std::sqrt(size.actualArea * harm.bleedAmount / count));
}

// Returns the point of the entity's edge that faces the damager.
Vector2d ElementEntity::getHitPoint(const ElementEntity& damager) const
{
    const auto& shapes = getCollisionShapes().getShapes();
    const auto* const circle =
        shapes.empty() ? nullptr : dynamic_cast<const ShapeDefCircle*>(shapes.front().get());

    Vector2d way = damager.getPos() - placement.pos;
    // Only the first collision shape is looked at. Its radius is a fraction of the width, and 0.4
    // stands in when that shape is not a circle or there is none. At a width of 100 the point then
    // lies 40 from the centre.
    way.setR((circle ? circle->getRadius() : 0.4) * size.width);
    return placement.pos + way;
}

void ElementEntity::emitDamageParticles(const ElementEntity& damager)
{
    constexpr double largestDrop = 1000; // in area, unless that makes too many

    const Vector2d hit = getHitPoint(damager);
    const int sparks =
        std::clamp(BGUI::roundToInt(getHelperOutlineLength() * size.width / 3), 15, 150);
    for (int i = 0; i < sparks; ++i) {
        // One shade for all three channels darkens the bit without shifting its hue.
        const float shade = randomFloat(0.3f, 1);
        emit({.type = ParticleType::drop,
              .pos = hit,
              .vel = randomVelocity(slowestBit, fastestBit),
              .colour = shaded(getDamageParticleColour(), {shade, shade, shade, 1}),
              .size = bitSize,
              .lifetime = 0.4,
              .additive = oneTimeInFour()});
    }

    const double blood = getBloodActualArea();
    // The limits override largestDrop: an area of 2500 makes 4 drops of size 25, and one of 80000
    // makes 50 drops of size 40. An area of 0 still gives 4 rounds, which createBloodParticle
    // turns away for their size.
    const int drops = std::clamp(BGUI::roundDownToInt(blood / largestDrop), 4, 50);
    for (int i = 0; i < drops; ++i)
        createBloodParticle(hit, std::sqrt(blood / drops));
}

void ElementEntity::createBloodParticle(const Vector2d& pos, double particleSize)
{
    // Each pointer is null if the one before it is, so a single test at the end covers them all.
    // The size is checked before popInactive so that no particle is taken and then not handed
    // back.
    const WaveEngine* const waves = isInSideScrollLevel() ? getWaveEngine() : nullptr;
    BloodParticleEngine* const engine = waves ? waves->getBloodParticleEngine(getPos()) : nullptr;
    BloodParticle* const blood = engine && particleSize > 0 ? engine->popInactive() : nullptr;
    if (!blood)
        return;

    // A drop of size 10 moves at up to 20, or up to 40 when the blood option is above 0.7.
    const double fastest = particleSize * (Options::instance().getBloodAmount() > 0.7 ? 4 : 2);
    blood->pos = pos;
    blood->vel = randomVelocity(0.2 * fastest, fastest);
    blood->angle = randomFloat(0, 360);
    blood->colour = {0.5f, 0, 0, 1};
    blood->endSize = static_cast<float>(particleSize);
    blood->size = blood->startSize = 0.33f * blood->endSize;
    blood->sizeRate = 2 * blood->endSize;
    blood->lifetime = randomFloat(3, 4);
    // Needs the position set above, and has to come before the type is read below.
    blood->setTypeAccordingToPosition();
    // In air the drop is four times as fast and carries along half of the entity's own velocity.
    if (blood->type == BloodParticle::Type::inAir)
        blood->vel = blood->vel * 4 + getVel() / 2;
    engine->pushActive(blood);
}

// Blood gathers until it is enough for a particle, which appears between the jaws.
void ElementEntity::createJawBlood(int count, double area)
{
    constexpr double smallestDrop = 100;

    // The quad needs all four bones. If one is missing, no blood is gathered either.
    if (std::ranges::count(jawBloodBones, nullptr) > 0)
        return;

    const BGUI::Matrix2d toWorld = getEntityTransform();
    std::array<Vector2d, 4> jaws;
    std::ranges::transform(jawBloodBones, jaws.begin(), [&](const SkeletonBoneState* bone) {
        return toWorld * Vector2d(bone->getEndPos());
    });

    for (int i = 0; i < count; ++i) {
        // The sum lasts from one call to the next. With an area of 40 it goes 40, 80, 120, and the
        // third round releases a drop of 120 and starts again from 0.
        eating.jawBlood += area;
        if (eating.jawBlood <= smallestDrop)
            continue;

        const double drop = std::exchange(eating.jawBlood, 0);
        // Drops below 300 vary in size so that they do not all look alike. The factor applies to
        // the size, so the area varies from about 0.49 to 1.82 times the drop.
        const double variation = drop < 3 * smallestDrop ? randomDouble(0.7, 1.35) : 1;
        createBloodParticle(getRandomPointInQuad(jaws), std::sqrt(drop) * variation);
    }
}
