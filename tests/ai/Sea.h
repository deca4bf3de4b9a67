/*
 * Gives tests of creature controllers a pond in which time moves only when the test says so. A
 * test makes entities, puts them into the pond with add, and then calls step, run or runUntil,
 * which move the clock and the physics on together. Meanwhile the controllers read the joystick,
 * the boost button, the camera and the time from this object, which answers from plain fields that
 * the test can set at any moment. What creatures shoot is listed for the test to inspect.
 */
#pragma once

#include "ai/PlayerControls.h"
#include "ai/placed/PlacedControllerFactory.h"
#include "entities/control/EntityController.h"
#include "entities/definitions/ElementEntityDefs.h"
#include "support/Pond.h"
#include "support/Toolkit.h"
#include "world/elements/ElementWall.h"
#include "world/physics/ShapeDefCircle.h"
#include "world/physics/ShapeDefConPoly.h"
#include "world/physics/ShapeDefs.h"

#include <gtest/gtest.h>

// A level of open water with real physics, seen from the side, with its surface at y = 0. It also
// stands in for the play window.
class Sea : public testing::Test, protected support::RecordingHost, PlayerControls {
protected:
    using Entity = ElementEntity::Pointer;
    using Vector2d = BGUI::Vector2d;
    using Controllers = std::vector<std::shared_ptr<EntityController>>;

    static constexpr double dt = 0.016;

    Sea()
    {
        // A fixed seed makes std::rand give the same numbers in each run, so a failure can be
        // repeated.
        std::srand(1);
        // These pointers lead to this object and its pond's surroundings, so two of these objects
        // must not live at once: the first to go would clear them for both.
        playerControls = this;
        controllerFactory = &placedControllerFactory;
        pond->flood();
    }

    ~Sea() override
    {
        // The members are destroyed only after this body has run, so nothing can reach a half
        // destroyed object through these pointers.
        players.clear();
        playerControls = nullptr;
        controllerFactory = nullptr;
    }

    ElementEngine& engine() { return pond->engine(); }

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
        // The shape has a diameter of 1, in units of the creature's width.
        circle->setRadius(0.5);
        entity->getCollisionShapes().getShapes().push_back(circle);
        // The area is that of the square around the creature, not of the circle: a width of 50
        // gives 2500.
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
        entity->setLevel(level);
        entity->setPos(pos);
        entity->setAngle(angle);
        entity->calcOtherVars();
        entity->initPostLoadVars(false);
        engine().addElement(entity, 0);
        // The same entity comes back, so that a test can write add(make(...), pos) and keep the
        // result.
        return entity;
    }

    // Gives a wall or an area the shape of a square.
    static void setSquare(ShapedElement& element, const Vector2d& centre, double side)
    {
        const auto square = std::make_shared<ShapeDefConPoly>();
        // Halving the corners gives a square of side 1, from -0.5 to 0.5 around its centre. The
        // width and height below then give it its real size.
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
        // The clock moves first, so whoever asks for the time during the step gets the time at its
        // end.
        gameTime += dt;
        pond->step();
    }

    // Calls `watch` after every step.
    void run(double seconds, const std::function<void()>& watch = [] {})
    {
        // The margin of half a step rounds to the nearest number of steps, whatever small errors
        // the sum has gathered. For 0.1 seconds the limit is 0.092: after five steps the time is
        // 0.08, so a sixth follows, and at 0.096 it ends.
        for (const double end = gameTime + seconds; gameTime < end - dt / 2;) {
            step();
            watch();
        }
    }

    // Returns false if the time runs out before the condition holds.
    bool runUntil(const std::function<bool()>& condition, double seconds)
    {
        // The condition is asked before the first step, so one that already holds costs no time.
        // It is asked once more after the loop, so that the last step counts, too; it should
        // therefore change nothing itself.
        for (const double end = gameTime + seconds; gameTime < end && !condition();)
            step();
        return condition();
    }

    static double distance(const Entity& entity, const Vector2d& point)
    {
        return (entity->getPos() - point).getR();
    }

    // What one call of shoot asked for, with the game time of that call.
    struct Shot {
        Entity entity;
        double time;
        Vector2d pos;
        double angle;
        double width;
        double speed;
        int layer;
    };

    // Members are built in this order and destroyed in the reverse one, so the toolkit and the
    // services are there before the pond and outlive it.
    support::Toolkit toolkit;
    support::EntityServices services;
    std::optional<support::Pond> pond{9000};
    // This and the camera point into the pond, so they must be declared after it, and are of no
    // use once a test has reset it.
    Level* const level = &pond->level;
    SpriteCamera& camera = pond->camera;
    double gameTime = 0;
    std::vector<Shot> shots; // they are not added to the level
    Vector2d joystick;
    bool boostButton = false;
    bool airControl = false;
    bool touchesAreTheOtherPlayers = false;

private:
    bool getAllowAirControl() const override { return airControl; }
    double getGameTime() const override { return gameTime; }
    Entity shoot(ElementEntity& shooter, const std::string& name, Level&, int layer, int priority,
                 const Vector2d& pos, double angle, double width, double speed) override
    {
        // Position, angle, width and speed are only noted, not applied to the clone. The shooter
        // gets the same entity that the list holds, so a test sees what the shooter does to it
        // later.
        shots.push_back({ElementEntityDefs::instance().getDef(name)->cloneEntity(), gameTime, pos,
                         angle, width, speed, layer});
        return shots.back().entity;
    }

    Vector2d getJoystickPos() const override { return joystick; }
    bool isBoostButtonDown() const override { return boostButton; }
    const SpriteCamera* getPlayerCamera(const ElementEntity&) const override { return &camera; }
    std::optional<Vector2d> toPlayerView(const ElementEntity&, const Vector2d&,
                                         const Vector2d& point) const override
    {
        // A point comes back unchanged, so the view and the level share their coordinates here. No
        // value means that the touch isn't for this player.
        return touchesAreTheOtherPlayers ? std::nullopt : std::optional(point);
    }
    void addUsingMouseTime() override {}
    void addUsingKeyboardTime() override {}
    void addUsingGamepadTime() override {}
};
