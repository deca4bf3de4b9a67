/*
 * Builds the plain creatures and the small world that entity tests share. A test makes a kind with
 * ball() or shark(), gives it further traits and hands it to the fixture's pond, which returns the
 * entity to watch. Shapes are measured in widths of their entity, so one kind serves at different
 * sizes. control() lets a test steer an entity through a callback, and wait() turns seconds into
 * steps of the pond.
 */
#pragma once

#include "entities/control/EntityController.h"
#include "support/ExpectNear.h"
#include "support/GameFolders.h"
#include "support/Pond.h"
#include "world/physics/ShapeDefCircle.h"
#include "world/physics/ShapeDefConPoly.h"
#include "world/physics/ShapeDefs.h"

#include <gtest/gtest.h>

using BGUI::Vector2d;
using support::expectNear;
using Entity = ElementEntity::Pointer;

inline void addCircle(ShapeDefs& shapes, const Vector2d& centre, double radius)
{
    const auto circle = std::make_shared<ShapeDefCircle>();
    circle->setCenter(centre);
    circle->setRadius(radius);
    shapes.getShapes().push_back(circle);
}

inline void addBox(ShapeDefs& shapes, const WorldBox& box)
{
    const auto polygon = std::make_shared<ShapeDefConPoly>();
    // The corners go round in order, so that neighbours in the list share an edge.
    for (const Vector2d corner : {Vector2d(box.left, box.top),
                                  {box.right, box.top},
                                  {box.right, box.bottom},
                                  {box.left, box.bottom}})
        polygon->addPoint(corner, true);
    shapes.getShapes().push_back(polygon);
}

// A round entity without a look or any damping. Its area is its width squared.
inline Entity ball(const std::string& name = "ball")
{
    const auto entity = std::make_shared<ElementEntity>();
    entity->setName(name, true);
    entity->setNaturalDiameter(entity->getNaturalWidth());
    entity->setAreaCoverage(1);
    entity->setLinearDamping(0);
    entity->setAngularDamping(0);
    addCircle(entity->getCollisionShapes(), {}, 0.5);
    return entity;
}

// A player that grows, and eats what is smaller with a mouth on its right.
inline Entity shark()
{
    const Entity entity = ball("shark");
    entity->setPlayer(true);
    entity->setGrowEat(true);
    // The body ends at 0.5, so this mouth reaches from 0.2 inside it to 0.8, which is 0.3 in front
    // of it.
    addCircle(entity->getMouthShapes(), {0.5, 0}, 0.3);
    entity->setMouthEntryPos({0.5, 0});
    entity->addEntityReactionAllEntities(Condition::smaller, EntityReaction::eat,
                                         ContactKind::mouth);
    return entity;
}

// Does what the test tells it, and counts its calls.
struct TestController : EntityController {
    TestController() : EntityController(1) {}

    Type getType() const override { return Type::attack; }
    std::shared_ptr<EntityController> clone() const override
    {
        // The copy takes along the counters, the callback and the victim as they are now.
        return std::make_shared<TestController>(*this);
    }
    void becomeActive() override { ++activations; }
    void doControl() override
    {
        if (steer)
            steer(*entity);
    }
    ElementEntity* getAttackingEntity() const override { return victim; }
    void addBoostPower(double amount) override { boost += amount; }
    double getJumpGravityDelayTime() const override { return gravityDelay; }

    std::function<void(ElementEntity&)> steer;
    // Not owned, so the test has to keep the victim alive.
    ElementEntity* victim = nullptr;
    double gravityDelay = 0;
    int activations = 0;
    double boost = 0;
};

inline TestController& control(ElementEntity& entity,
                               std::function<void(ElementEntity&)> steer = {})
{
    const auto controller = std::make_shared<TestController>();
    controller->steer = std::move(steer);
    entity.addController(controller);
    // The local pointer ends here, so the reference lasts only as long as something else, such as
    // the entity, holds the controller.
    return *controller;
}

// A pond without any game data.
class EntityTest : public testing::Test {
protected:
    static constexpr double dt = 0.016;

    // Rounds to whole steps: half a second is 31.25 steps and becomes 31.
    void wait(double seconds) { pond.step(static_cast<int>(std::lround(seconds / dt))); }

    // Members are built from here down and destroyed in reverse, so the pond comes last and goes
    // first, while the host and the services still exist.
    const support::GameFolders folders;
    const support::EntityServices services;
    support::RecordingHost host;
    support::Pond pond;
};
