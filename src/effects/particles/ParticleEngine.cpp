/*
 * Runs the general particles and builds cannon shots and explosions out of the constant tables
 * below. A script's call reads a point from the Lua stack, and the tables then take particles from
 * this engine, fill them in and place them around that point. Later particles are drawn over
 * earlier ones and outlast them when the engine is full, so the order in which an effect emits its
 * groups matters.
 */
#include "effects/particles/ParticleEngine.h"

#include "core/ScriptBinding.h"
#include "core/math/RandomNumbers.h"
#include "core/math/Vectors.h"
#include "effects/particles/Puffs.h"
#include "graphics/SpriteToScreen.h"

using BGUI::Vector2d;

void ParticleEngine::update()
{
    // A particle gets the engine itself because a burst adds children in the middle of this pass.
    changeEach([this](Particle& particle) { particle.update(*this); });
}

void ParticleEngine::draw(const SpriteToScreen* mapping) const
{
    // The pool puts positions through this matrix and multiplies sizes by its scale. The mapping's
    // width and height of 1 give the scale, and its image of 0, 0 gives the shift.
    BGUI::Matrix2d toScreen;
    if (mapping)
        toScreen = {mapping->spriteToScreenWidth(1),  0,
                    mapping->spriteToScreenX(0),      0,
                    mapping->spriteToScreenHeight(1), mapping->spriteToScreenY(0)};
    ParticlePool::draw(toScreen, 1);
}

void ParticleEngine::convertOldToCurrentLevel(const MultiLevel& levels)
{
    // This pass also frees any particle that is already marked as finished.
    changeEach([&](Particle& particle) { particle.convertOldToCurrentLevel(levels); });
}

namespace {

// clang-format off
//                               count  look               size      alpha         lifetime      speed       direction
constexpr Puffs muzzle           = {  8, Puffs::whiteSmoke, {15, 30}, {0.5f, 1},    {0.8f, 1.2f}, {20, 30},   {45, 135}};
constexpr Puffs cannonSmokeRight = { 45, Puffs::whiteSmoke, {30, 40}, {0.3f, 0.7f}, {2.5f, 3.5f}, {15, 40},   {20, 70}};
// The directions mirror those of the right side: 180 - 70 = 110 and 180 - 20 = 160.
constexpr Puffs cannonSmokeLeft  = { 45, Puffs::whiteSmoke, {30, 40}, {0.3f, 0.7f}, {2.5f, 3.5f}, {15, 40},   {110, 160}};
constexpr Puffs inventorFire     = { 45, Puffs::fire,       {15, 20}, {0.7f, 1},    {0.3f, 0.6f}, {150, 300}, {0, 360}};
constexpr Puffs inventorSmoke    = { 45, Puffs::whiteSmoke, {30, 40}, {0.3f, 0.7f}, {2.5f, 5.5f}, {15, 40},   {0, 360}};
constexpr Puffs buildingFire     = {100, Puffs::fire,       {15, 20}, {0.7f, 1},    {0.5f, 0.9f}, {150, 300}, {0, 360}};
// With its fire, a building takes 300 particles. In an empty engine of 200, the last 100 puffs of
// smoke would replace all the fire.
constexpr Puffs buildingSmoke    = {200, Puffs::darkSmoke,  {30, 60}, {0.3f, 0.7f}, {4, 10},      {10, 20},   {0, 180}};
// clang-format on

Vector2d scriptPoint(lua_State* state)
{
    return {BGUI::scriptNumber(state, 1), BGUI::scriptNumber(state, 2)};
}

// The fire starts at one point, while the smoke starts anywhere in a rectangle. The spread is half
// its extent, so {60, 70} covers 120 by 140. Smoke comes second and so lies over the fire.
void explode(ParticleEngine& engine, const Vector2d& centre, const Puffs& fire, const Puffs& smoke,
             const Vector2d& smokeSpread)
{
    fire.emitAt(engine, centre);
    smoke.emit(engine, [&](const Vector2d&) {
        return centre + Vector2d{BGUI::randomDouble(-smokeSpread.x, smokeSpread.x),
                                 BGUI::randomDouble(-smokeSpread.y, smokeSpread.y)};
    });
}

}

int ParticleEngine::luaCreateCannonParticles(lua_State* state)
{
    const Vector2d cannon = scriptPoint(state);
    // Lua counts nil and a missing argument as false, but the number 0 as true.
    const bool facesLeft = lua_toboolean(state, 3);
    const double forward = facesLeft ? -1 : 1;

    // Offsets along x change sign with the facing. For a cannon at 100, 50 that faces right, the
    // flash is at 96, 37 and the smoke spreads from 164, 41.
    muzzle.emitAt(*this, cannon + Vector2d(-4 * forward, -13));
    (facesLeft ? cannonSmokeLeft : cannonSmokeRight).emit(*this, [&](const Vector2d&) {
        // Choosing between two lower bounds thins the smoke near its origin: at even odds, a
        // quarter of the puffs start within 30 and the rest between 30 and 60.
        const double distance = BGUI::randomDouble(BGUI::randomBool() ? 0 : 30, 60);
        const double angle = (facesLeft ? 180 : 0) + BGUI::randomDouble(-20, 20);
        return cannon + Vector2d(64 * forward, -9) + BGUI::polar(distance, angle);
    });
    // Tells Lua that the call leaves no results on the stack.
    return 0;
}

int ParticleEngine::luaCreateInventorExplosionParticles(lua_State* state)
{
    explode(*this, scriptPoint(state), inventorFire, inventorSmoke, {15, 30});
    return 0;
}

int ParticleEngine::luaCreateBuilding1ExplosionParticles(lua_State* state)
{
    explode(*this, scriptPoint(state), buildingFire, buildingSmoke, {60, 70});
    return 0;
}
