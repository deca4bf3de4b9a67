/*
 * Turns the controller records of a level into configured controllers. A record that names a path
 * or an area is looked up in the level first; if that fails, a warning is logged and the caller
 * gets null, which it must expect. Settings common to the records go through one helper, and each
 * overload adds its own.
 */
#include "ai/placed/PlacedControllerFactory.h"

#include "ai/placed/ControllerMoveDirection.h"
#include "ai/placed/ControllerPathFollow.h"
#include "ai/placed/ControllerRandomArea.h"
#include "host/Log.h"
#include "world/DefinedAreaEngine.h"
#include "world/Level.h"
#include "world/PathEngine.h"

namespace {

// Replaces the priorities that the constructors set, including the first priority of 0.55 that a
// path follower gives itself.
void applyCommonSettings(EntityController& controller, const ContVar& record)
{
    controller.setPriority(record.priority);
    controller.setFirstPriority(record.firstPriority);
    controller.setFirst(record.first);
    controller.setMaxSpeed(record.maxSpeed);
    controller.setAccel(record.accel);
}

void logUnusable(const Level& level, const std::string& problem, const std::string& name)
{
    host::log(host::LogPriority::warning, "ai",
              "level \"" + level.getFilename() + "\" has " + problem + " \"" + name + "\"");
}

}

ControllerFactory::Controller PlacedControllerFactory::create(const ContVarPathFollow& record,
                                                              const Level& level) const
{
    const auto path = level.getPathEngine()->getPath(record.pathName);
    // An empty path is refused as well as a missing one, because the follower divides by the
    // length.
    if (!path || path->getPath().getLength() <= 0) {
        logUnusable(level, path ? "an empty path" : "no path", record.pathName);
        return nullptr;
    }

    auto controller = std::make_shared<ControllerPathFollow>(path);
    applyCommonSettings(*controller, record);
    controller->setLoop(record.loop);
    controller->setType(record.type);
    controller->setAimAheadOfEntity(record.aimAhead);
    return controller;
}

ControllerFactory::Controller PlacedControllerFactory::create(const ContVarRandomArea& record,
                                                              const Level& level) const
{
    const auto area = level.getDefinedAreaEngine()->getDefinedArea(record.definedAreaName);
    // The controller reads its area without a null check, so it must not be made without one.
    if (!area) {
        logUnusable(level, "no area", record.definedAreaName);
        return nullptr;
    }

    auto controller = std::make_shared<ControllerRandomArea>(area);
    applyCommonSettings(*controller, record);
    return controller;
}

ControllerFactory::Controller
PlacedControllerFactory::create(const ContVarMoveDirection& record) const
{
    auto controller = std::make_shared<ControllerMoveDirection>();
    applyCommonSettings(*controller, record);
    // These values only reach the actual direction when postAddElement calls chooseDirection, so
    // they have to be set before the entity is added.
    controller->setBaseDirection(record.direction);
    controller->setDirectionVariation(record.directionVariation);
    controller->setChangeDirectionMinPeriod(record.changeDirectionMinPeriod);
    controller->setChangeDirectionMaxPeriod(record.changeDirectionMaxPeriod);
    return controller;
}
