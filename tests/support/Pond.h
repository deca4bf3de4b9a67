/*
 * Lets entities live in a level with water and physics without the game's screens. RecordingHost
 * puts itself behind entityHost, answers entities with fixed or adjustable values and tallies what
 * they report. EntityServices installs the water factory and the screen sizes, and has to outlive
 * the ponds that rely on them. A test then builds a Pond, floods it if it wants a side view, adds
 * copies of entity definitions and steps the engine.
 */
#pragma once

#include "effects/particles/ParticleEngine.h"
#include "effects/water/WaveEngine.h"
#include "entities/ElementEntity.h"
#include "entities/EntityHost.h"
#include "graphics/SpriteCamera.h"
#include "profile/Options.h"
#include "support/EndServices.h"
#include "support/GameStep.h"
#include "world/ElementEngine.h"
#include "world/Level.h"
#include "world/LevelServices.h"

namespace support {

// Takes the place of the play window, and writes down what entities tell it.
struct RecordingHost : EntityHost {
    // A second host would take over entityHost, and the end of either would leave it null for
    // both, so keep to one at a time.
    RecordingHost() { entityHost = this; }
    ~RecordingHost() { entityHost = nullptr; }

    // getZodiDed indexes the same vector without a range check, so a player's index has to stay
    // below this count.
    int getNumZodiDeds() const override { return static_cast<int>(players.size()); }
    ElementEntity::Pointer getZodiDed(int player) const override { return players[player]; }
    int getGooIndex(const ElementEntity*) const override { return 0; }
    BGUI::Vector2d getClosestGooPos(const BGUI::Vector2d&) const override { return {}; }
    std::optional<BGUI::Vector2d> getEyeBallTarget(const ElementEntity&) const override
    {
        return eyeTarget;
    }
    MultiLevel* getMultiLevel() const override { return nullptr; }
    bool getEffectDeadly() const override { return deadly; }
    bool getOverridePlayerEating() const override { return playersMayNotEat; }
    bool getDrawAirParticles() const override { return true; }
    bool getAllowAirControl() const override { return false; }
    double getGameTime() const override { return 0; }
    void setCheated(bool) override {}
    void addSpecialEntityEaten() override {}
    double getGrowthRate() const override { return 0.5; }
    // The argument is ignored, so growth in a test doesn't depend on it.
    double getPlayerGrowthRate(double) const override { return 0.5; }
    double getDifficultyDamageMult() const override { return damageMult; }
    void setSinglePlayerGrowthTracker(double area) override { tracker = area; }
    void addSinglePlayerGrowth(double area) override { tracker += area; }
    void removeSinglePlayerGrowth(const ElementEntity& attacker) override
    {
        // The loss is worked out from the tracker before it shrinks. With a tracker of 100 and a
        // damage amount of 20 for it, 80 remains.
        tracker -= attacker.getDamageAmount(tracker);
    }
    void playerTookDamage(double fraction, ElementEntity&) override { hits.push_back(fraction); }
    void gooAteEntity(int, const ElementEntity::Pointer&) override { ++meals; }
    ParticleEngine& getParticleEngine() override { return particles; }
    ParticleEngine& getAdditiveParticleEngine() override { return additiveParticles; }
    void addDeadlyWarning(ElementEntity&) override { ++warnings; }
    // No shot is created or noted, and the caller gets a null pointer.
    ElementEntity::Pointer shoot(ElementEntity&, const std::string&, Level&, int, int,
                                 const BGUI::Vector2d&, double, double, double) override
    {
        return nullptr;
    }

    std::vector<ElementEntity::Pointer> players;
    // Empty by default, which tells entities that there is nothing to look at.
    std::optional<BGUI::Vector2d> eyeTarget;
    bool deadly = false;
    bool playersMayNotEat = false;
    double damageMult = 1;

    // This and the next three fields hold what entities reported. The plain values above are
    // answers that a test may change at any time, as they are read anew on each call.
    double tracker = 0;
    std::vector<double> hits;
    int meals = 0;
    int warnings = 0;
    ParticleEngine particles{300};
    ParticleEngine additiveParticles{300, true};
};

// Gives levels real water, and ends the services that entities create.
struct EntityServices {
    EntityServices()
    {
        // The level code gets its water through this hook, and the destructor clears the whole set
        // of hooks again.
        levelServices.createWater = WaveEngine::create;
        Options::instance().setWidth(1024);
        Options::instance().setHeight(768);
        Options::instance().setGameWidth(1024);
        Options::instance().setGameHeight(768);
    }
    ~EntityServices()
    {
        levelServices = {};
        support::endServices();
    }

    const GameStep gameStep{0.016};
};

// A level with real physics, for entities. It is seen from above until it is flooded.
// It needs EntityServices.
class Pond {
public:
    explicit Pond(double reach = 2000)
    {
        // engine() dereferences what is set here, so this has to come before the layers are added.
        level.setElementEngine(std::make_unique<ElementEngine>(nullptr));
        engine().addLayer(); // the water's background covers this one
        engine().addLayer();
        // Both back waters are drawn after layer 0 and the front water after layer 1. Entities go
        // into layer 1, so they appear between back and front.
        level.setDrawFarBackWaterAfterLayer(0);
        level.setDrawBackWaterAfterLayer(0);
        level.setDrawFrontWaterAfterLayer(1);
        // With the default reach, the level is 4000 wide and 4000 high, with the origin in its
        // middle.
        level.edges = {-reach, -reach, reach, reach};
    }

    ElementEngine& engine() { return *level.getElementEngine(); }
    WaveEngine& waves() { return *waveEngineOf(level); }

    // Makes it a side-scroll level with water below y = 0.
    void flood(WavePoolSettings settings = {})
    {
        level.sideScroll = true;
        // The corners are overwritten whatever the caller set, and the other settings are kept.
        // The pool takes the level's full width, from y = 0 to the bottom edge.
        settings.topLeft = {level.edges.left, 0};
        settings.bottomRight = {level.edges.right, level.edges.bottom};
        waves().addPool(settings, &level);
    }

    // Adds a copy of the definition in the way of the level loader.
    ElementEntity::Pointer add(const ElementEntity& definition, const BGUI::Vector2d& pos,
                               double width)
    {
        // The definition stays untouched, so one definition can serve for many entities.
        const ElementEntity::Pointer entity = definition.cloneEntity();
        entity->initializeAnimatingEntity();
        entity->setLevel(&level);
        entity->setPos(pos);
        entity->setWidth(width);
        // The area is derived from the width, so this has to follow setWidth.
        entity->setAreaFromWidth();
        entity->resetThrobArea();
        entity->initNeverDeadly();
        entity->initPostLoadVars(false);
        engine().addElement(entity, 1);
        return entity;
    }

    void step(int count = 1)
    {
        const SpriteCamera* const cameras[] = {&camera};
        for (int i = 0; i < count; ++i)
            engine().update(cameras);
    }

    Level level;
    SpriteCamera camera;
};

}
