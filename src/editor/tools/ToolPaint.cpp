/*
 * Builds a new element for the selected mode and places copies of it in the selected layer by a
 * command. The same makeElement() and getPoints() serve both the preview and the release, so what
 * is shown before the release is what gets created. Decorations and entities can fill a drag,
 * while the other kinds are placed singly at the pointer and have no preview.
 */
#include "editor/tools/ToolPaint.h"

#include "editor/LevelEditor.h"
#include "editor/commands/ElementCommands.h"
#include "entities/ElementEntity.h"
#include "entities/definitions/ElementEntityDefs.h"
#include "gui/input/Input.h"
#include "profile/DeveloperSwitches.h"
#include "world/elements/ElementDecoration.h"
#include "world/elements/ElementDefinedArea.h"
#include "world/elements/ElementGooStart.h"
#include "world/elements/ElementPath.h"
#include "world/elements/ElementWall.h"
#include "world/elements/ElementWater.h"

using BGUI::Vector2d;

namespace {

template <class Kind>
std::shared_ptr<Kind> makeBox()
{
    const auto element = std::make_shared<Kind>();
    element->setWidth(100);
    element->calcOtherVars();
    return element;
}

Vector2d rounded(const Vector2d& v)
{
    return Vector2d(BGUI::roundToInt(v.x), BGUI::roundToInt(v.y));
}

}

// The captions must stand in the order of the Mode values, because getMode() casts the selected
// index to a Mode.
ToolPaint::ToolPaint(LevelEditor& editor)
    : Tool(editor),
      modeGroup(widgets.addGroup(
          {"Decoration", "Entity", "Goo Start", "Wall", "DefinedArea", "Path", "Water"}, {10, 25},
          100, [this] { activateCurrentMode(); })),
      entityList(widgets.addList("entities", {10, 205}, 240, 380)),
      cellChooser(editor)
{
    modeGroup.setName("paintmodes");
    entityList.setSelectedScroll(false);
    entityList.setUseScrollWheel(false);
    cellChooser.makePanel(14, 210);
}

void ToolPaint::activate()
{
    // This shows all of the tool's widgets, so the current mode must be applied afterwards to hide
    // the entity list again where it doesn't belong.
    Tool::activate();
    activateCurrentMode();
}

void ToolPaint::deactivate()
{
    Tool::deactivate();
    // The chooser is a window of its own, which hiding the tool's widgets doesn't reach.
    cellChooser.close();
}

void ToolPaint::activateCurrentMode()
{
    const Mode mode = getMode();
    cellChooser.setVisible(mode == decoration);
    entityList.setVisible(mode == entity);

    if (mode == decoration) {
        cellChooser.setVars();
    } else if (mode == entity) {
        // Emptied first, since this runs each time the tool or the mode is activated and would
        // otherwise add the names again.
        entityList.clear();
        for (const auto& [name, definition] : ElementEntityDefs::instance().getDefs())
            entityList.addItem(name);
    }

    // These kinds are drawn only by their debug overlays.
    developerSwitches.showCollisionInfo |= mode == wall || mode == definedArea;
    // The switches are only ever turned on here, so an overlay stays on when another mode is
    // picked.
    developerSwitches.showPaths |= mode == path;
    developerSwitches.showWaterInfo |= mode == water;
}

bool ToolPaint::allowScrollZoom() const
{
    const BGUI::Input& input = BGUI::Input::instance();
    // Over the cell chooser the wheel must not zoom the level. Panning by keys follows the same
    // rule.
    return !cellChooser.contains(input.getMouseX(), input.getMouseY());
}

std::shared_ptr<Element> ToolPaint::makeElement() const
{
    switch (getMode()) {
    case decoration:
        return makeDecoration();
    case entity:
        return makeEntity();
    case gooStart:
        return makeBox<ElementGooStart>();
    case wall:
        return makeBox<ElementWall>();
    case definedArea:
        return makeBox<ElementDefinedArea>();
    case path:
        return makeBox<ElementPath>();
    case water:
        break;
    }
    // Water gets its size from two corners instead of the width alone: 200 by 200 around the
    // origin, until setPos() moves it to the pointer.
    const auto region = makeBox<ElementWater>();
    region->setTopLeft({-100, -100});
    region->setBottomRight({100, 100});
    return region;
}

std::shared_ptr<Element> ToolPaint::makeDecoration() const
{
    const CellOrAnimation shown = cellChooser.getCellOrAnimation();
    if (shown.getType() == CellOrAnimation::nothing || shown.getCellPairName() == "0null")
        return nullptr;

    const auto made = std::make_shared<ElementDecoration>();
    made->setCellOrAnimation(shown);
    // The natural width depends on the picture, so the picture is set first.
    made->setNaturalWidth();
    made->calcOtherVars();
    return made;
}

std::shared_ptr<Element> ToolPaint::makeEntity() const
{
    // Without a definition for the selected name there is neither a preview nor anything to
    // create.
    const auto definition = ElementEntityDefs::instance().getDef(entityList.getSelectedString());
    if (!definition)
        return nullptr;

    // The definition is shared by later entities, so a clone is set up instead.
    const auto made = definition->cloneEntity();
    made->initializeAnimatingEntity();
    made->setToNaturalWidth();
    made->setAreaFromWidth();
    made->calcOtherVars();
    return made;
}

// Returns where a gesture from that point to the pointer puts copies of the element.
std::vector<Vector2d> ToolPaint::getPoints(const Element& element, const Vector2d& from) const
{
    // For these kinds the start of the drag doesn't matter: one copy goes to where the pointer is.
    if (!paintsPictures())
        return {pointer};
    return editor.getGrid().getDragCreationPoints(
        rounded(from), rounded(pointer), rounded({element.getWidth(), element.getHeight()}),
        editor.getHeldTime());
}

void ToolPaint::dragReleased()
{
    const std::shared_ptr<Element> element = makeElement();
    // The layer is negative when none is selected.
    const int layer = editor.getSelectedLayer();
    if (!element || layer < 0)
        return;

    Selection copies;
    for (const Vector2d& point : getPoints(*element, dragStart)) {
        // The element serves as a pattern, and each point gets its own clone because the level
        // needs separate elements.
        copies.push_back({element->clone(), layer});
        copies.back().element->setPos(point);
    }
    editor.getCommandHistory().run<CommandCreateElements>(editor, copies);
}

void ToolPaint::draw(const SpriteToScreen& view)
{
    if (const auto preview = paintsPictures() ? makeElement() : nullptr) {
        // Before a press the pointer is both start and end, which previews a plain click. One
        // preview element is moved from point to point.
        for (const Vector2d& point : getPoints(*preview, dragging ? dragStart : pointer)) {
            preview->setPos(point);
            drawPreview(*preview, view);
        }
    }
    drawDragRectangle(view);
}
