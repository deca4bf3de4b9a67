#pragma once

#include "ai/PlayerControls.h"
#include "ai/placed/PlacedControllerFactory.h"
#include "audio/SoundEffectSystem.h"
#include "effects/particles/ParticleEngine.h"
#include "effects/water/TileImages.h"
#include "effects/water/WaveEngine.h"
#include "effects/water/WavePoolEngines.h"
#include "entities/ElementEntity.h"
#include "entities/EntityHost.h"
#include "entities/control/EntityController.h"
#include "entities/definitions/ElementEntityDefs.h"
#include "entities/definitions/EntityAICategories.h"
#include "support/Toolkit.h"
#include "world/ElementEngine.h"
#include "world/Level.h"
#include "world/LevelServices.h"
#include "world/elements/ElementWall.h"
#include "world/physics/ShapeDefCircle.h"
#include "world/physics/ShapeDefConPoly.h"
#include "world/physics/ShapeDefs.h"

#include <gtest/gtest.h>

// A level of open water with real physics, seen from the side, with its surface at y = 0. It also
// stands in for the play window.
class Sea : public testing::Test, EntityHost, PlayerControls {
protected:
    using Entity = ElementEntity::Pointer;
    using Vector2d = BGUI::Vector2d;
    using Controllers = std::vector<std::shared_ptr<EntityController>>;

    static constexpr double dt = 0.016;

    Sea()
    {
        std::srand(1);
        entityHost = this;
        playerControls = this;
        controllerFactory = &placedControllerFactory;
        levelServices.createWater = WaveEngine::create;
        Options::instance().setGameWidth(1024);
        Options::instance().setGameHeight(768);

        level = std::make_unique<Level>();
        level->setElementEngine(std::make_unique<ElementEngine>(nullptr));
        level->sideScroll = true;
        level->edges = {-9000, -9000, 9000, 9000};
        engine().addLayer();
        waveEngineOf(*level)->addPool({.topLeft = {-9000, 0}, .bottomRight = {9000, 9000}});
    }

    ~Sea() override
    {
        players.clear();
        shots.clear();
        level.reset();
        entityHost = nullptr;
        playerControls = nullptr;
        controllerFactory = nullptr;
        levelServices = {};
        ElementEntityDefs::deleteInstance();
        EntityAICategories::deleteInstance();
        WavePoolEngines::deleteInstance();
        TileImages::deleteInstance();
        SoundEffectSystem::deleteInstance();
    }

    ElementEngine& engine() { return *level->getElementEngine(); }

    // Makes a round creature that swims where it faces. It is in no level yet.
    static Entity make(const std::string& kind, double width, const Controllers& controllers = {})
    {
        const auto entity = std::make_shared<ElementEntity>();
        entity->setNameCustomAICategory(kind, kind);
        entity->setNaturalDiameter(entity->getNaturalWidth());
        entity->setAreaCoverage(1);
        entity->setSidescrollAnimation(true);
        entity->setDirectedTravel(true);
        entity->addCenterGravBuoy(3500, 0);

        const auto circle = std::make_shared<ShapeDefCircle>();
        circle->setRadius(0.5);
        entity->getCollisionShapes().getShapes().push_back(circle);
        entity->setActualArea(width * width);
        entity->setDisplayArea(width * width);
        entity->resetThrobArea();

        for (const auto& controller : controllers)
            entity->addController(controller);
        return entity;
    }

    // Target rules find the kinds that have been made before this call.
    Entity add(const Entity& entity, const Vector2d& pos, double angle = 0)
    {
        entity->setAICategoriesFromStrings();
        entity->setLevel(level.get());
        entity->setPos(pos);
        entity->setAngle(angle);
        entity->calcOtherVars();
        entity->initPostLoadVars(false);
        engine().addElement(entity, 0);
        return entity;
    }

    // Gives a wall or an area the shape of a square.
    static void setSquare(ShapedElement& element, const Vector2d& centre, double side)
    {
        const auto square = std::make_shared<ShapeDefConPoly>();
        for (const Vector2d corner : {Vector2d(-1, -1), {1, -1}, {1, 1}, {-1, 1}})
            square->addPoint(corner / 2, true);
        element.getShapeDefs()->getShapes().push_back(square);
        element.setPos(centre);
        element.setWidth(side);
        element.setHeight(side);
    }

    std::shared_ptr<ElementWall> addWall(const Vector2d& centre, double side)
    {
        const auto wall = std::make_shared<ElementWall>();
        setSquare(*wall, centre, side);
        engine().addElement(wall, 0);
        return wall;
    }

    void step()
    {
        const SpriteCamera* const cameras[] = {&camera};
        gameTime += dt;
        engine().update(cameras);
    }

    // Calls `watch` after every step.
    void run(
        double seconds, const std::function<void()>& watch = [] {})
    {
        for (const double end = gameTime + seconds; gameTime < end - dt / 2;) {
            step();
            watch();
        }
    }

    // Returns false if the time runs out before the condition holds.
    bool runUntil(const std::function<bool()>& condition, double seconds)
    {
        for (const double end = gameTime + seconds; gameTime < end && !condition();)
            step();
        return condition();
    }

    static double distance(const Entity& entity, const Vector2d& point)
    {
        return (entity->getPos() - point).getR();
    }

    struct Shot {
        Entity entity;
        double time;
        Vector2d pos;
        double angle;
        double width;
    };

    support::Toolkit toolkit;
    std::unique_ptr<Level> level;
    SpriteCamera camera;
    double gameTime = 0;
    std::vector<Entity> players;
    std::vector<Shot> shots; // they are not added to the level
    Vector2d joystick;
    bool boostButton = false;
    bool airControl = false;
    bool touchesAreTheOtherPlayers = false;

private:
    int getNumZodiDeds() const override { return static_cast<int>(players.size()); }
    Entity getZodiDed(int player) const override { return players[player]; }
    bool getAllowAirControl() const override { return airControl; }
    double getGameTime() const override { return gameTime; }
    Entity shoot(ElementEntity& shooter, const std::string& name, Level&, int layer, int priority,
                 const Vector2d& pos, double angle, double width, double speed) override
    {
        shots.push_back({make(name, width), gameTime, pos, angle, width});
        return shots.back().entity;
    }

    ParticleEngine& getParticleEngine() override { return particles; }
    ParticleEngine& getAdditiveParticleEngine() override { return particles; }
    int getGooIndex(const ElementEntity*) const override { return 0; }
    Vector2d getClosestGooPos(const Vector2d& point) const override { return point; }
    std::optional<Vector2d> getEyeBallTarget(const ElementEntity&) const override { return {}; }
    MultiLevel* getMultiLevel() const override { return nullptr; }
    bool getEffectDeadly() const override { return false; }
    bool getOverridePlayerEating() const override { return false; }
    bool getDrawAirParticles() const override { return false; }
    double getGrowthRate() const override { return 0; }
    double getPlayerGrowthRate(double) const override { return 0; }
    double getDifficultyDamageMult() const override { return 1; }
    void setSinglePlayerGrowthTracker(double) override {}
    void addSinglePlayerGrowth(double) override {}
    void removeSinglePlayerGrowth(const ElementEntity&) override {}
    void playerTookDamage(double, ElementEntity&) override {}
    void gooAteEntity(int, const Entity&) override {}
    void addDeadlyWarning(ElementEntity&) override {}

    Vector2d getJoystickPos() const override { return joystick; }
    bool isBoostButtonDown() const override { return boostButton; }
    const SpriteCamera* getPlayerCamera(const ElementEntity&) const override { return &camera; }
    std::optional<Vector2d> toPlayerView(const ElementEntity&, const Vector2d& point) const override
    {
        return touchesAreTheOtherPlayers ? std::nullopt : std::optional(point);
    }
    void addUsingMouseTime() override {}
    void addUsingKeyboardTime() override {}
    void addUsingGamepadTime() override {}

    ParticleEngine particles{10};
};
