/*
 * Lays out four forms whose fields are bound to the members of a settings record, so the
 * constructors hold no logic beyond labels, field kinds, positions and bindings. The three
 * movement forms first add a shared block of controller fields and then place their own below it.
 * The emitter form has an unrelated record and fills two columns instead.
 */
#include "editor/dialogs/BehaviourWindows.h"

using enum Field::Kind;

namespace {

// Takes the record by non-const reference because the fields are bound to its own members. The
// lowest field sits at y 230, so callers start their own fields at 280 or below.
std::vector<Field> controllerFields(ContVar& record)
{
    return {
        {"Priority:", shortDecimal, {20, 45}, bindTo(record.priority)},
        {"First Priority:", shortDecimal, {20, 90}, bindTo(record.firstPriority)},
        {"First Controller", checkBox, {20, 140}, bindTo(record.first)},
        {"MaxSpeed:", shortDecimal, {20, 180}, bindTo(record.maxSpeed)},
        {"Accel:", shortDecimal, {20, 230}, bindTo(record.accel)},
    };
}

}

MoveDirectionWindow::MoveDirectionWindow(Window& parent)
    : RecordWindow(parent, "movedirection", "Move Direction", 280, 560)
{
    addFields(controllerFields(record));
    addFields({
        {"Direction:", shortDecimal, {20, 290}, bindTo(record.direction)},
        {"Direction Variation:", shortDecimal, {20, 340}, bindTo(record.directionVariation)},
        {"change direction min period:",
         shortDecimal,
         {20, 390},
         bindTo(record.changeDirectionMinPeriod)},
        {"change direction max period:",
         shortDecimal,
         {20, 440},
         bindTo(record.changeDirectionMaxPeriod)},
    });
}

PathFollowWindow::PathFollowWindow(Window& parent)
    : RecordWindow(parent, "pathfollow", "Path Follow", 280, 560)
{
    const std::vector<std::string> types = {"FOLLOW_EXACT", "FOLLOW_CLOSE", "FOLLOW_WIDE"};
    addFields(controllerFields(record));
    // The choice takes a four-number place, with a size after the position: 70 high from y 360, it
    // ends at 430 and leaves "Aim Ahead" at 445 clear.
    addFields({
        {"Path:", text, {20, 280}, bindTo(record.pathName)},
        {"Loop", checkBox, {20, 330}, bindTo(record.loop)},
        {"", choice, {20, 360, 200, 70}, bindTo(record.type), types},
        {"Aim Ahead:", shortDecimal, {20, 445}, bindTo(record.aimAhead)},
    });
}

RandomAreaWindow::RandomAreaWindow(Window& parent)
    : RecordWindow(parent, "randomarea", "Random Area", 280, 390)
{
    addFields(controllerFields(record));
    addFields({{"DefinedArea:", text, {20, 280}, bindTo(record.definedAreaName)}});
}

EntityEmitterWindow::EntityEmitterWindow(Window& parent)
    : RecordWindow(parent, "entityemitter", "Entity Emitter", 470, 490)
{
    // Two columns with a step of 45 pixels: eight fields at x 20 from y 45 to 360, then five at x
    // 250 from y 45 to 225. The last two are whole numbers, unlike the rest.
    addFields({
        {"MinSizeMult:", shortDecimal, {20, 45}, bindTo(record.minSizeMult)},
        {"MaxSizeMult:", shortDecimal, {20, 90}, bindTo(record.maxSizeMult)},
        {"EmitWidth:", shortDecimal, {20, 135}, bindTo(record.emitWidth)},
        {"EmitHeight:", shortDecimal, {20, 180}, bindTo(record.emitHeight)},
        {"RedRange:", shortDecimal, {20, 225}, bindTo(record.redRange)},
        {"GreenRange:", shortDecimal, {20, 270}, bindTo(record.greenRange)},
        {"BlueRange:", shortDecimal, {20, 315}, bindTo(record.blueRange)},
        {"OpacityRange:", shortDecimal, {20, 360}, bindTo(record.opacityRange)},
        {"InitialAngularVelRange:", shortDecimal, {250, 45}, bindTo(record.initialAngularVelRange)},
        {"EmitMinPeriod:", shortDecimal, {250, 90}, bindTo(record.emitMinPeriod)},
        {"EmitMaxPeriod:", shortDecimal, {250, 135}, bindTo(record.emitMaxPeriod)},
        {"PriorityRange:", integer, {250, 180}, bindTo(record.priorityRange)},
        {"MaxEntities:", integer, {250, 225}, bindTo(record.maxEntities)},
    });
}
