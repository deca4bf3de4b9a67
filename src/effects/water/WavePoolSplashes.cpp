/*
 * Answers an entity that crosses or skims the surface with waves, sound and particles. A crossing
 * pushes the columns and plays a sound in any case; drops, spray and foam follow if the pool has
 * borrowed engines and the entity is fast enough. Each particle is taken with popInactive, filled
 * in and handed back with pushActive, and a loop ends early when the engine has none left.
 */
#include "audio/SoundEffectSystem.h"
#include "core/math/Numbers.h"
#include "core/math/RandomNumbers.h"
#include "effects/Swimmer.h"
#include "effects/water/WavePool.h"

using BGUI::randomDouble;
using BGUI::randomFloat;
using BGUI::Vector2d;

namespace {

void playSplashSound(const Swimmer& entity, bool goingIn)
{
    struct Sound {
        const char* name;
        float volume;
    };
    const double area = entity.getActualArea();
    Sound sound = goingIn ? Sound{"splash", 1} : Sound{"splashout", 0.7f};
    // Small entities replace both name and volume: an area of 200 coming out plays "tinysplash" at
    // 0.5, not "splashout" at 0.7.
    if (area < 1500)
        sound = {area < 250 ? "tinysplash" : "smallsplash", goingIn ? 1 : 0.5f};

    SoundEffect* const effect = SoundEffectSystem::instance().getSoundEffect(sound.name);
    if (!effect)
        return;

    float volume = 1;
    float pan = 0;
    entity.getVolumePanSplash(volume, pan);
    const Vector2d vel = entity.getVel();
    // Sideways speed counts half, and 900 is full loudness: 600 down and 300 across give 750 /
    // 900, about 0.83.
    const double loudness = std::min((std::abs(vel.y) + 0.5 * std::abs(vel.x)) / 900, 1.0);
    effect->play(volume * sound.volume * static_cast<float>(loudness), pan);
}

// A row of foam that lies on the surface and spreads to both sides.
struct FoamRow {
    int count;
    Vector2d centre;
    double halfWidth;
    float alpha;
    double smallest, largest; // size
    double shortest, longest; // lifetime
};

void spreadFoam(WaterParticleEngine& engine, const FoamRow& row)
{
    constexpr double outermostSpeed = 50;

    for (int i = 0; i < row.count; ++i) {
        WaterParticle* const foam = engine.popInactive();
        if (!foam)
            return;
        // Runs from -1 up to just below 1 and sets both place and speed, so outer foam drifts
        // faster. Four pieces get -1, -0.5, 0 and 0.5. With a count of 0 the loop doesn't run, so
        // nothing is divided by zero.
        const double side = 2.0 * i / row.count - 1;
        foam->type = WaterParticle::randomFoam();
        foam->floating = true;
        foam->pos = row.centre + Vector2d(side * row.halfWidth, 0);
        foam->vel = {side * outermostSpeed, 0};
        foam->angle = randomFloat(0, 360);
        foam->spin = randomFloat(150, 200);
        if (BGUI::randomBool())
            foam->spin = -foam->spin;
        foam->colour.a = row.alpha;
        foam->size = static_cast<float>(randomDouble(row.smallest, row.largest));
        foam->lifetime = static_cast<float>(randomDouble(row.shortest, row.longest));
        engine.pushActive(foam);
    }
}

// The flying particles of one splash. Coming out, they follow the entity; going in, the drops fly
// up and the spray flies to both sides.
struct Splash {
    void throwDrops(int count, const BGUI::Colour& colour) const
    {
        for (int i = 0; i < count; ++i) {
            // Going in, the entity's velocity points down into the water, so the drops take its
            // length but fly straight up, with a wider spread.
            WaterParticle* const drop =
                comingOut() ? launch(velocity, 5) : launch({0, -velocity.getR()}, 22.5);
            if (!drop)
                return;
            drop->type = WaterParticle::drop;
            drop->colour = colour;
            drop->size = randomFloat(9, 11);
            drop->fadeIn = false;
            drop->lifetime = randomFloat(2, 2.2f);
            engine.pushActive(drop);
        }
    }

    void throwSpray(int count) const
    {
        for (int i = 0; i < count; ++i) {
            Vector2d fastest = velocity;
            if (!comingOut())
                fastest.setPolar(0.7 * velocity.getR(), BGUI::randomBool() ? 40 : 140);
            WaterParticle* const spray = launch(fastest, 5);
            if (!spray)
                return;
            spray->type = WaterParticle::randomFoam();
            spray->spin = randomFloat(-300, 300);
            spray->colour.a = 0.7f;
            spray->size = static_cast<float>(randomDouble(28, 50) * scale);
            spray->mayFloat = true;
            spray->lifetime = randomFloat(0.8f, 1.2f);
            engine.pushActive(spray);
        }
    }

    // Takes a particle and gives it a part of that velocity, turned by up to so many degrees.
    WaterParticle* launch(const Vector2d& fastest, double spread) const
    {
        WaterParticle* const particle = engine.popInactive();
        if (!particle)
            return nullptr;
        particle->pos = point + Vector2d(randomDouble(-15, 15) * scale, 0);
        // A fastest velocity of 1000 gives drops between 200 and 700, so they separate in flight.
        particle->vel = randomDouble(0.2, 0.7) * fastest;
        particle->vel.rotatePoint(randomDouble(-spread, spread));
        particle->angle = randomFloat(0, 360);
        return particle;
    }

    bool comingOut() const { return velocity.y < 0; }

    WaterParticleEngine& engine;
    Vector2d point;
    Vector2d velocity;
    double scale; // 1 for the largest entities
};

}

void WavePool::splashPositionWithParticles(double x, float strength, const Vector2d& velocity,
                                           const Swimmer& entity)
{
    constexpr double slowest = 300; // below this vertical speed nothing flies
    constexpr double fastest = 1500;
    constexpr double smallestArea = 2000;
    constexpr double largestArea = 10'000;

    splashPosition(x, strength);
    playSplashSound(entity, velocity.y > 0);

    // The direction of the splash comes from the velocity argument, but its force from the
    // entity's own vertical speed. The negated test below also stops on a speed that is not a
    // number.
    const double speed = std::min(std::abs(entity.getVel().y), fastest);
    if (!lent || !(speed > slowest))
        return;

    const double bulk = std::clamp(entity.getActualArea(), smallestArea, largestArea) / largestArea;
    // Bulk lies between 0.2 and 1, so force does too once the speed is above 300. A speed of 750
    // and an area of 5000 give sqrt(0.5 * 0.5) = 0.5: coming out, that is 50 drops, 25 pieces of
    // spray and 5 of foam.
    const double force = std::sqrt(speed / fastest * bulk);
    const auto share = [force](int most) { return BGUI::roundDownToInt(force * most); };

    const double scale = std::sqrt(bulk);
    const Splash splash = {lent->water, {x, getWaveHeight(x)}, velocity, scale};
    splash.throwDrops(share(splash.comingOut() ? 100 : 50), getLook().splash);
    splash.throwSpray(share(splash.comingOut() ? 50 : 20));
    spreadFoam(lent->water, {.count = share(10),
                             .centre = splash.point,
                             .halfWidth = 35 * scale,
                             .alpha = 0.7f,
                             .smallest = 35 * scale,
                             .largest = 62.5 * scale,
                             .shortest = 1,
                             .longest = 1.2});
}

void WavePool::createSurfaceFoam(const Swimmer& entity)
{
    constexpr double deepest = 50;

    const Vector2d pos = entity.getPos();
    const double depth = pos.y - getWaterLevel();
    // Falls from 1 at the still water line to 0 at 50 units below it; the limit of 0.2 ends the
    // foam at 40. Waves don't count here.
    const double nearness = 1 - depth / deepest;
    if (!lent || !(depth > 0 && nearness > 0.2))
        return;

    // Reaches 0 at a sideways speed of 30 and 1 at 600. At 315 and a depth of 10 the foam gets an
    // alpha of 0.5 * 0.8 = 0.4.
    const double drive = std::clamp((std::abs(entity.getVel().x) - 30) / 570, 0.0, 1.0);
    const double strength = drive * nearness;
    if (strength > 0.15)
        spreadFoam(lent->water, {.count = 6,
                                 .centre = pos,
                                 .halfWidth = 15,
                                 .alpha = static_cast<float>(strength),
                                 .smallest = 17.5,
                                 .largest = 31.25,
                                 .shortest = 0.4,
                                 .longest = 0.5});
}
