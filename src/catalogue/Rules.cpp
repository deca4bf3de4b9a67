/*
 * Turns the rows of the tables into reaction rules and controllers of an entity. Rules are passed
 * on in row order, while each controller row yields a new controller that gets its targets, speeds
 * and extras before it is attached. In both, a null target name means everyone and is singled out
 * before the name is used as text.
 */
#include "catalogue/Rules.h"

#include "ai/creatures/ControllerAttack.h"
#include "ai/creatures/ControllerAvoid.h"
#include "ai/creatures/ControllerAvoidWater.h"
#include "ai/creatures/ControllerContinueDirection.h"
#include "ai/creatures/ControllerEvade.h"
#include "entities/ElementEntity.h"

namespace catalogue {
namespace {

std::shared_ptr<EntityController> makeAttack(const std::optional<Gun>& gun)
{
    auto controller = std::make_shared<ControllerAttack>();
    // An attack row may leave the gun out, and then no shot setter is called.
    if (!gun)
        return controller;

    controller->setShot(gun->shot);
    controller->setShotSpeed(gun->speed);
    controller->setShotWidth(gun->width);
    controller->setShotPeriod(gun->period);
    controller->setShotPos(gun->muzzle.x, gun->muzzle.y);
    controller->setShootAngle(gun->angle);
    if (gun->minWidth)
        controller->setMinSpriteShotWidth(*gun->minWidth);
    if (gun->maxShots)
        controller->setMaxShotEntities(*gun->maxShots);
    return controller;
}

std::shared_ptr<EntityController> makeController(const Controller& row)
{
    switch (row.kind) {
    case attack:
        return makeAttack(row.extras.gun);
    case evade:
        return std::make_shared<ControllerEvade>();
    case avoid:
        return std::make_shared<ControllerAvoid>();
    case avoidWater:
        return std::make_shared<ControllerAvoidWater>();
    // These two share the controller built below and differ in its horizontal flag alone.
    case keepDirection:
    case keepHorizontalDirection:
        break;
    }
    auto controller = std::make_shared<ControllerContinueDirection>();
    controller->setOnlyHorizontalMovement(row.kind == keepHorizontalDirection);
    return controller;
}

}

void addRules(ElementEntity& entity, Rules rules)
{
    for (const Rule& rule : rules) {
        // The mark of deadly() is passed on for named targets only.
        if (rule.target == everyone)
            entity.addEntityReactionAllEntities(rule.size, rule.effect, rule.side);
        else
            entity.addEntityReaction(rule.target, rule.size, rule.effect, rule.turnsDeadly,
                                     rule.side);
    }
}

void addControllers(ElementEntity& entity, Controllers controllers)
{
    for (const Controller& row : controllers) {
        const std::shared_ptr<EntityController> controller = makeController(row);
        for (const Target& target : row.targets) {
            // The null of `everyone` becomes the flag, so no null pointer reaches categoryName.
            // allSmaller, for example, gives all = true with the condition smaller.
            const bool all = target.name == everyone;
            controller->addAffectEntity(AffectEntity{
                {.all = all, .categoryName = all ? "" : target.name, .condition = target.size},
                target.affect});
        }
        controller->setMaxSpeed(row.maxSpeed);
        controller->setAccel(row.accel);
        // Speed and acceleration are set for every row, but an extra that is left out keeps the
        // controller's default.
        if (row.extras.reach)
            controller->setAffectDist(*row.extras.reach);
        if (row.extras.priority)
            controller->setPriority(*row.extras.priority);
        entity.addController(controller);
    }
}

}
