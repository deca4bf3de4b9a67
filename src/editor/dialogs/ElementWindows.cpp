/*
 * Binds the fields of each dialog to the accessors of `edited`, the working copy that
 * ElementWindowOf replaces whenever a dialog opens. Most dialogs need nothing more. The decoration
 * dialog also carries its clip edges through a variable of its own and previews two sub-dialogs,
 * and the goo start dialog recalculates its result.
 */
#include "editor/dialogs/ElementWindows.h"

#include "editor/LevelEditor.h"
#include "effects/water/WavePool.h"

using enum Field::Kind;

namespace {

// Asks for types 0, 1 and 2 in that order, so a name's position in the list equals its type
// number. A further type would not be offered until it is added here.
std::vector<std::string> namesOfThreeTypes(std::string (*nameOf)(int type))
{
    return {nameOf(0), nameOf(1), nameOf(2)};
}

// The pointer comes by reference because it is still empty when the constructors run and later
// points to a new copy each time the dialog opens. A binding to the element itself would go stale.
template <class Kind>
Field nameField(std::shared_ptr<Kind>& element)
{
    return {"Name:", text, {20, 45}, bindTo(element, &Kind::getName, &Kind::setName)};
}

}

DecorationWindow::DecorationWindow(LevelEditor& editor)
    : ElementWindowOf(editor, "decorationproperties", "Decoration", 240, 400),
      cellChooser(editor,
                  [this](const CellOrAnimation& pick) { edited->setCellOrAnimation(pick); }),
      colourPicker(editor)
{
    using D = ElementDecoration;
    addFields({
        {"FlipX", checkBox, {20, 45}, bindTo(edited, &D::getFlipX, &D::setFlipX)},
        {"FlipY", checkBox, {20, 70}, bindTo(edited, &D::getFlipY, &D::setFlipY)},
        {"Clip Left:", integer, {20, 100}, bindTo(clip.left)},
        {"Clip Top:", integer, {20, 145}, bindTo(clip.top)},
        {"Clip Right:", integer, {20, 190}, bindTo(clip.right)},
        {"Clip Bottom:", integer, {20, 235}, bindTo(clip.bottom)},
    });
    widgets.addButton("Colour", {20, 290}, 70, [this] {
        // "Ok" in the picker changes only the working copy. The level's element waits for the "Ok"
        // of this dialog.
        colourPicker.pick(edited->getColour(), [this](const auto& c) { edited->setColour(c); });
    });
    widgets.addButton("Image", {100, 290}, 70, [this] {
        // The chooser fills its lists in setVars, so this comes before opening it.
        cellChooser.setVars(edited->getCellOrAnimation());
        cellChooser.open();
    });
    addSubDialog(cellChooser);
    addSubDialog(colourPicker);
}

void DecorationWindow::getElementVars()
{
    // The setter takes all four edges at once, so the fields edit this copy and setElementVars
    // hands it back whole.
    clip = {edited->getClipLeft(), edited->getClipTop(), edited->getClipRight(),
            edited->getClipBottom()};
}

// An open sub-dialog covers "Ok", so what it shows only reaches the preview.
void DecorationWindow::setElementVars(ElementDecoration& result)
{
    // `result` is a fresh clone, so a colour or image that is only being tried never enters
    // `edited`; when the sub-dialog is cancelled, the next preview shows the old one again.
    if (colourPicker.isVisible())
        result.setColour(colourPicker.getColour());
    if (cellChooser.isVisible())
        result.setCellOrAnimation(cellChooser.getCellOrAnimation());
    result.setClip(clip.left, clip.top, clip.right, clip.bottom);
    result.calcOtherVars();
}

GooStartWindow::GooStartWindow(LevelEditor& editor)
    : ElementWindowOf(editor, "goostartproperties", "GooStart", 240, 340)
{
    using S = ElementGooStart;
    // A generic lambda, since the accessors below differ in type: flags, an index and a decimal.
    const auto of = [this](auto get, auto set) { return bindTo(edited, get, set); };
    addFields({
        {"Single Player", checkBox, {20, 45}, of(&S::getSinglePlayer, &S::setSinglePlayer)},
        {"Multi Player 1", checkBox, {20, 70}, of(&S::getMultiPlayer1, &S::setMultiPlayer1)},
        {"Multi Player 2", checkBox, {20, 95}, of(&S::getMultiPlayer2, &S::setMultiPlayer2)},
        {"Default Entity Type:",
         choice,
         {20, 130, 200, 70},
         of(&S::getEntityTypeIndex, &S::setEntityTypeIndex),
         namesOfThreeTypes(S::convertEntityType)},
        {"Area:", decimal, {20, 230}, of(&S::getArea, &S::setArea)},
    });
}

// The width follows from the area and the creature, whichever of them has changed.
void GooStartWindow::setElementVars(ElementGooStart& result)
{
    // Setting the area to its own value is no leftover: it runs the setter again, so that a change
    // of the entity type alone also updates the width.
    result.setArea(result.getArea());
    result.calcOtherVars();
}

WallPropertiesWindow::WallPropertiesWindow(LevelEditor& editor)
    : ElementWindowOf(editor, "wallproperties", "Wall Properties", 300, 200)
{
    addFields({{"",
                choice,
                {20, 50, 260, 80},
                bindTo(edited, &ElementWall::getWallType, &ElementWall::setWallType),
                namesOfThreeTypes(ElementWall::wallTypeIntToString)}});
}

DefinedAreaPropertiesWindow::DefinedAreaPropertiesWindow(LevelEditor& editor)
    : ElementWindowOf(editor, "definedareaproperties", "DefinedArea", 240, 160)
{
    // The name is all that can be edited here, as in the path dialog below.
    addFields({nameField(edited)});
}

PathPropertiesWindow::PathPropertiesWindow(LevelEditor& editor)
    : ElementWindowOf(editor, "pathproperties", "Path", 240, 160)
{
    addFields({nameField(edited)});
}

WaterPropertiesWindow::WaterPropertiesWindow(LevelEditor& editor)
    : ElementWindowOf(editor, "waterproperties", "Water", 490, 480)
{
    using W = ElementWater;
    const auto flag = [this](const char* label, Field::Place place, auto get, auto set) {
        return Field{label, checkBox, place, bindTo(edited, get, set)};
    };
    // The field delivers a double but the setters take a float, so the value passes through a
    // check first. `set` is captured by value because the binding outlives this constructor.
    const auto number = [this](const char* label, Field::Place place, auto get, auto set) {
        const auto setAsFloat = [set](W& water, double value) {
            // Converting a double beyond the range of float is undefined behaviour. An entry such
            // as 1e39 is ignored and the water keeps its former value; a NaN fails the comparison
            // too.
            if (std::abs(value) < std::numeric_limits<float>::max())
                (water.*set)(float(value));
        };
        return Field{label, decimal, place, bindTo(edited, get, setAsFloat)};
    };
    // One pair of accessors serves all kinds of debris, so small lambdas supply the index in place
    // of member pointers. They copy `kind`, which is gone once this call returns.
    const auto debris = [&](const char* label, Field::Place place, int kind) {
        return flag(
            label, place, [kind](const W& water) { return water.getDebrisVisible(kind); },
            [kind](W& water, bool on) { water.setDebrisVisible(kind, on); });
    };

    // The left column is at x 20 and the right one at x 260. The water type is written out in full
    // because neither helper takes a list of names.
    addFields({
        nameField(edited),
        flag("Draw Sky Background", {20, 95}, &W::getDrawSkyBackground, &W::setDrawSkyBackground),
        flag("Delay Draw Background", {20, 125}, &W::getDelayDrawBackground,
             &W::setDelayDrawBackground),
        number("Sky Bottom Offset Y Input:", {20, 155}, &W::getSkyBottomOffsetY,
               &W::setSkyBottomOffsetY),
        number("Sky Height World:", {20, 200}, &W::getSkyHeightWorld, &W::setSkyHeightWorld),
        flag("Draw Water Background", {20, 255}, &W::getDrawWaterBackground,
             &W::setDrawWaterBackground),
        number("Water Depth:", {20, 285}, &W::getWaterDepthWorld, &W::setWaterDepthWorld),
        flag("Draw Front Water", {20, 335}, &W::getDrawFrontWater, &W::setDrawFrontWater),
        flag("Draw Back Water", {20, 365}, &W::getDrawBackWater, &W::setDrawBackWater),
        number("Wave Size (1.0 is normal):", {260, 45}, &W::getWaveSize, &W::setWaveSize),
        number("Debris Scale (1.0 is normal):", {260, 90}, &W::getDebrisScale, &W::setDebrisScale),
        debris("Debris 0", {260, 140}, 0),
        debris("Debris 1", {260, 165}, 1),
        debris("Debris 2", {260, 190}, 2),
        flag("Fade Edges", {260, 225}, &W::getFadeEdges, &W::setFadeEdges),
        flag("Light Ray 1", {260, 260}, &W::getLightRay1, &W::setLightRay1),
        flag("Light Ray 2", {260, 285}, &W::getLightRay2, &W::setLightRay2),
        {"waterType:",
         choice,
         {260, 320, 150, 70},
         bindTo(edited, &W::getWaterType, &W::setWaterType),
         namesOfThreeTypes(WavePool::waterTypeToString)},
    });
}
