/*
 * Lays out four dialogs as tables of fields, each bound to a member of the `record` that the
 * dialog inherits from `RecordWindow`. The constructors only describe the fields, and the values
 * travel through the bindings. A new value therefore needs a member in the record and a row here,
 * with room for it in the form's size.
 */
#include "editor/dialogs/PropertiesWindows.h"

#include "world/MultiLevel.h"

using enum Field::Kind;

LayerPropertiesWindow::LayerPropertiesWindow(Window& parent)
    : RecordWindow(parent, "layerproperties", "Layer Properties", 280, 380)
{
    // Positions are set by hand: a check box takes 40 pixels of height and a captioned number 50,
    // so a row put in between means shifting those below it.
    addFields({
        {"Layer Name", text, {20, 45}, bindTo(record.name)},
        {"Sorted Draw", checkBox, {20, 100}, bindTo(record.sortedDraw)},
        {"Draw Above particles/helper", checkBox, {20, 140}, bindTo(record.drawAbove)},
        {"Parallax X", decimal, {20, 180}, bindTo(record.parallaxX)},
        {"Parallax Y", decimal, {20, 230}, bindTo(record.parallaxY)},
        {"Horizon Lock", checkBox, {20, 280}, bindTo(record.horizonLocked)},
    });
}

LevelPropertiesWindow::LevelPropertiesWindow(Window& parent)
    : RecordWindow(parent, "levelproperties", "Level Properties", 300, 560)
{
    // One caption serves the four edge fields. The other three have empty captions, so only their
    // order tells them apart, and it has to match the caption. Without a caption they can stand
    // closer, 24 pixels apart from 172 to 220.
    addFields({
        {"Sidescrolling", checkBox, {20, 50}, bindTo(record.sideScroll)},
        {"Water Level", integer, {20, 80}, bindTo(record.waterLevel)},
        {"Level Edge (Left Top Right Bottom)", integer, {20, 130}, bindTo(record.edges.left)},
        {"", integer, {20, 172}, bindTo(record.edges.top)},
        {"", integer, {20, 196}, bindTo(record.edges.right)},
        {"", integer, {20, 220}, bindTo(record.edges.bottom)},
        {"Growth Rate", shortDecimal, {20, 255}, bindTo(record.growthRate)},
        {"CharacterLayerNum:", integer, {20, 305}, bindTo(record.characterLayer)},
        {"DrawFarBackWaterAfterLayer:", integer, {20, 350}, bindTo(record.farBackWaterAfterLayer)},
        {"DrawBackWaterAfterLayer:", integer, {20, 395}, bindTo(record.backWaterAfterLayer)},
        {"DrawFrontWaterAfterLayer:", integer, {20, 440}, bindTo(record.frontWaterAfterLayer)},
    });
}

GridPropertiesWindow::GridPropertiesWindow(Window& parent)
    : RecordWindow(parent, "gridproperties", "Grid Properties", 300, 200)
{
    // The third number is the width. The left fields end at 20 + 100 = 120, which leaves 30 pixels
    // before the right ones at 150.
    addFields({
        {"Size X", integer, {20, 45, 100}, bindTo(record.grid.x.size)},
        {"Size Y", integer, {150, 45, 100}, bindTo(record.grid.y.size)},
        {"Offset X", integer, {20, 100, 100}, bindTo(record.grid.x.offset)},
        {"Offset Y", integer, {150, 100, 100}, bindTo(record.grid.y.offset)},
    });
}

MultiLevelPropertiesWindow::MultiLevelPropertiesWindow(Window& parent)
    : RecordWindow(parent, "multilevelproperties", "MultiLevel Properties", 470, 410)
{
    // The captions come from `MultiLevel` itself, so they agree with its own names for the types.
    // A victory type that isn't listed here can't be picked in the dialog.
    const std::vector victoryTypes = {MultiLevel::victoryTypeIntToString(MultiLevel::size),
                                      MultiLevel::victoryTypeIntToString(MultiLevel::specials)};
    // The fields stand in two columns, at 20 and 250, mostly 45 pixels apart. The choice is
    // taller, so the field after it comes 75 pixels lower, at 305 instead of 275.
    addFields({
        {"Time Limit", integer, {20, 50}, bindTo(record.timeLimit)},
        {"Bronze Time", integer, {20, 95}, bindTo(record.bronzeTime)},
        {"Silver Time", integer, {20, 140}, bindTo(record.silverTime)},
        {"Gold Time", integer, {20, 185}, bindTo(record.goldTime)},
        {"Victory Type", choice, {20, 230, 200, 50}, bindTo(record.victoryType), victoryTypes},
        {"Num Special", integer, {20, 305}, bindTo(record.numSpecialEntities)},
        {"Smaller Failure Text", text, {250, 50}, bindTo(record.smallerFailureStringID)},
        {"Start Tip Function", text, {250, 95}, bindTo(record.tipScriptFunction)},
        {"Comic Start", text, {250, 140}, bindTo(record.comicStartFunction)},
        {"Comic End", text, {250, 185}, bindTo(record.comicEndFunction)},
        {"Music Level Function", text, {250, 230}, bindTo(record.musicLevelFunction)},
    });
}
