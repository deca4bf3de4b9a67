/*
 * Selects elements and moves, turns, scales, copies, deletes and reorders them, by commands in the
 * editor's history. A press sets the kind of gesture, the drag may refine it, and the release
 * either picks elements or applies an Edit to the selection. The same Edit is applied to copies
 * while drawing, so the preview matches the result. The clipboard holds copies of its own, and
 * each kind of element has a window for its properties.
 */
#include "editor/tools/ToolSelect.h"

#include "core/math/Vectors.h"
#include "core/text/Text.h"
#include "editor/Keys.h"
#include "editor/LevelEditor.h"
#include "editor/commands/CommandSelectElements.h"
#include "editor/commands/PriorityCommands.h"
#include "editor/dialogs/ElementWindows.h"
#include "editor/dialogs/EntityPropertiesWindow.h"
#include "graphics/Shapes.h"
#include "gui/input/DEvent.h"
#include "gui/input/Input.h"
#include "world/ElementEngine.h"

using BGUI::DEvent;
using BGUI::Vector2d;

namespace {

// Held during a pick, digit 1 adds to the selection and digit 2 removes from it.
constexpr int addKey = keyDigit0 + 1;
constexpr int removeKey = keyDigit0 + 2;

bool isHeld(int key)
{
    return BGUI::Input::instance().isDown(key);
}

}

ToolSelect::ToolSelect(LevelEditor& editor)
    : Tool(editor),
      filterWindow(editor, "selectfilter", "Select", 190, 260),
      selectableKinds{ElementType::decoration, ElementType::entity, ElementType::gooStart}
{
    using enum ElementType;
    // Makes a check box that stands for the presence of one kind in selectableKinds, so there is
    // no separate flag to keep in step with the set.
    const auto filter = [this](const char* caption, int y, ElementType kind) {
        const auto get = [this, kind] { return selectableKinds.contains(kind); };
        const auto set = [this, kind](bool on) {
            selectableKinds.erase(kind);
            if (on)
                selectableKinds.insert(kind);
        };
        return Field{caption, Field::checkBox, {15, y}, bindTo(get, set)};
    };
    filterWindow.makePanel(10, 60);
    filterWindow.addFields({
        filter("Decorations", 50, decoration),
        filter("Entities", 73, entity),
        filter("Goo Start", 96, gooStart),
        filter("Wall", 119, wall),
        filter("DefinedArea", 142, definedArea),
        filter("Path", 165, path),
        filter("Water", 188, water),
        {"Active Layer Only", Field::checkBox, {15, 218}, bindTo(activeLayerOnly)},
    });
    // Comes after the fields were added, so that the boxes start with the values they are bound
    // to.
    filterWindow.load();

    // properties() looks a window up by the element's kind, and a kind without an entry here has
    // none to open.
    propertyWindows[entity] = std::make_unique<EntityPropertiesWindow>(editor);
    propertyWindows[decoration] = std::make_unique<DecorationWindow>(editor);
    propertyWindows[gooStart] = std::make_unique<GooStartWindow>(editor);
    propertyWindows[wall] = std::make_unique<WallPropertiesWindow>(editor);
    propertyWindows[definedArea] = std::make_unique<DefinedAreaPropertiesWindow>(editor);
    propertyWindows[path] = std::make_unique<PathPropertiesWindow>(editor);
    propertyWindows[water] = std::make_unique<WaterPropertiesWindow>(editor);
}

// Defined here because destroying the windows through their unique_ptr needs their complete types,
// which the headers above provide.
ToolSelect::~ToolSelect() = default;

void ToolSelect::activate()
{
    Tool::activate();
    // The filter window is not among the tool's widgets, so it is shown and closed separately.
    filterWindow.setVisible(true);
}

void ToolSelect::deactivate()
{
    Tool::deactivate();
    filterWindow.close();
}

// ---- Gestures

void ToolSelect::dragStarted()
{
    // The keys count only at the moment of the press, so R or T may be let go during the drag. R
    // wins if both are held.
    gesture = isHeld(letterKey('R'))   ? Gesture::rotate
              : isHeld(letterKey('T')) ? Gesture::scale
                                       : Gesture::click;
    // Remembered for dragMoved(), which decides between moving and a rectangle only once the
    // pointer has gone far enough.
    pressedOnSelection = isOnSelection(dragStart);
}

bool ToolSelect::isOnSelection(const Vector2d& point) const
{
    if (!editor.getLevel())
        return false;

    const int x = BGUI::roundToInt(point.x);
    const int y = BGUI::roundToInt(point.y);
    ElementEngine::Elements found;
    std::vector<int> layers;
    // Searches a single point in all layers, as the mask is true for each of them. The parentheses
    // matter: braces would make a list of two values instead of one value per layer.
    editor.getElementEngine()->getVisualIntersecting(x, y, x, y, found, layers,
                                                     std::vector(editor.getNumLayers(), true));
    return std::ranges::any_of(found,
                               [&](const auto& e) { return holds(editor.getSelection(), e); });
}

void ToolSelect::dragMoved()
{
    constexpr double clickReach = 3;
    const Vector2d drag = dragEnd - dragStart;
    // A drag of (3, -2) is still a click, while (4, 0) is not. A gesture that already transforms
    // the selection stays as it is, and going back near the start doesn't restore a click.
    if (isTransforming() || std::max(std::abs(drag.x), std::abs(drag.y)) <= clickReach)
        return;
    // With the add or remove key held, a drag from a selected element draws a rectangle instead of
    // moving the selection.
    const bool moves = pressedOnSelection && !isHeld(addKey) && !isHeld(removeKey);
    gesture = moves ? Gesture::move : Gesture::rectangle;
}

void ToolSelect::dragReleased()
{
    if (!editor.getLevel())
        return;
    if (!isTransforming())
        select();
    else
        editor.getCommandHistory().run<CommandChangeElements>(editor, editor.getSelection(),
                                                              getGestureEdit());
}

void ToolSelect::select()
{
    // Brings the bound filter values up to date before they are used below.
    filterWindow.store();
    std::vector<bool> layerMask = editor.getVisibleLayers();
    // With four layers and layer 2 selected, the mask becomes false, false, true, false, whether
    // or not that layer is visible. Without a selected layer it is all false, so no layer is
    // searched.
    for (int i = 0; activeLayerOnly && i < std::ssize(layerMask); ++i)
        layerMask[i] = i == editor.getSelectedLayer();

    const CommandSelectElements::Pick pick = {.from = dragStart,
                                              .to = dragEnd,
                                              .kinds = selectableKinds,
                                              .layerMask = layerMask,
                                              .pickOne = gesture == Gesture::click,
                                              .addToSelection = isHeld(addKey),
                                              .removeFromSelection = isHeld(removeKey)};
    editor.getCommandHistory().run<CommandSelectElements>(editor, pick);
}

// Returns what the gesture does to each selected element: first to previews, at the end for good.
ToolSelect::Edit ToolSelect::getGestureEdit() const
{
    if (gesture == Gesture::move)
        return getMoveEdit(dragEnd - dragStart);

    // Taken once and captured by value, so the centre stays put while the elements are changed one
    // after another.
    const Vector2d centre = getCenterOfElements(editor.getSelection());
    const Vector2d from = dragStart - centre;
    const Vector2d to = dragEnd - centre;
    // The angle is the turn of the pointer around the centre: from 20 to 65 degrees gives 45. Each
    // element turns by it in place, and its position turns around the common centre.
    if (gesture == Gesture::rotate)
        return [centre, angle = to.getTheta() - from.getTheta()](Element& element) {
            element.rotateFromCurrent(angle);
            element.calcOtherVars();
            element.setPos(centre + BGUI::rotated(element.getPos() - centre, angle));
        };

    // A drag from 50 to 100 pixels from the centre gives a factor of 2, which also takes an
    // element 30 pixels from the centre to 60. A press exactly on the centre gives 1, as there is
    // no distance to divide by.
    return [centre, factor = from.getR() > 0 ? to.getR() / from.getR() : 1](Element& element) {
        element.scaleFromCurrent(factor);
        element.calcOtherVars();
        // An entity's area has to follow the width that has just been scaled.
        if (ElementEntity* entity = elementEntityOf(&element); entity && isUsable(element))
            entity->setAreaFromWidth();
        element.setPos(centre + (element.getPos() - centre) * factor);
    };
}

ToolSelect::Edit ToolSelect::getMoveEdit(const Vector2d& offset) const
{
    // The offset is snapped once for the whole selection, so all elements take the same step and
    // keep their distances.
    return [step = snapped(editor.getSelection(), offset)](Element& element) {
        element.setPos(element.getPos() + step);
    };
}

Vector2d ToolSelect::snapped(const Selection& elements, const Vector2d& offset) const
{
    return editor.getGrid().snap ? editor.getGrid().snapMove(elements, offset) : offset;
}

// ---- Keys and menu entries

void ToolSelect::messageCallback(const DEvent& event)
{
    // A key that went down in a dialog or in the console must not delete when it comes up here.
    const bool isDeleteKey = event.key == keyDelete || event.key == keyBackspace;
    // The exchange clears the flag, so one press leads to at most one removal.
    if (event.type == DEvent::keyReleased && isDeleteKey && std::exchange(deleteKeyDown, false))
        removeSelection("Delete Elements");
    if (event.type != DEvent::keyPressed)
        return;
    deleteKeyDown |= isDeleteKey;

    const int steps = event.control ? 10000 : 1;
    // These two keys come before the general test for control, because control only makes their
    // step larger.
    if (event.key == letterKey('O'))
        moveSelectionForward(steps);
    else if (event.key == letterKey('L'))
        moveSelectionForward(-steps);
    else if (event.control)
        runControlKey(event);
    else if (const auto direction = nudgeDirection(event.key))
        moveSelection(*direction);
}

void ToolSelect::runControlKey(const DEvent& event)
{
    if (event.key == letterKey('X'))
        cut();
    else if (event.key == letterKey('C'))
        copy();
    else if (event.key == letterKey('V'))
        paste();
    else if (event.key == letterKey('I'))
        properties();
    else if (event.key == letterKey('A') && event.shift)
        selectNone();
}

void ToolSelect::moveSelection(const Vector2d& offset)
{
    // Nudging needs a selected layer, even though the elements may lie in others.
    if (editor.getSelectedLayer() >= 0)
        editor.getCommandHistory().run<CommandChangeElements>(editor, editor.getSelection(),
                                                              getMoveEdit(offset));
}

void ToolSelect::moveSelectionForward(int steps)
{
    if (!editor.getSelection().empty())
        editor.getCommandHistory().run<CommandChangePriority>(editor, editor.getSelection(), steps);
}

void ToolSelect::removeSelection(const std::string& commandName)
{
    if (!editor.getLevel())
        return;
    // Built by hand rather than by run(), so that the name is set before the command enters the
    // history.
    auto command = std::make_unique<CommandRemoveElements>(editor, editor.getSelection());
    command->setName(commandName);
    editor.getCommandHistory().addAndExecute(std::move(command));
}

void ToolSelect::cut()
{
    // The copy must come first, while the selection still holds the elements.
    copy();
    removeSelection("Cut Elements");
}

void ToolSelect::copy()
{
    // Deep copies keep the clipboard as it was when the elements in the level are changed later.
    clipboard = deepCopyElements(editor.getSelection());
}

void ToolSelect::paste()
{
    if (editor.getSelectedLayer() >= 0)
        editor.getCommandHistory().run<CommandCreateElements>(editor, getPasteCopies());
}

Selection ToolSelect::getPasteCopies() const
{
    // The offset takes the centre of the clipboard to the pointer: from (100, 100) to (250, 180)
    // it is (150, 80) before snapping. The clipboard itself stays unchanged, so it can be pasted
    // again.
    return copyForPasting(clipboard, editor.getSelectedLayer(),
                          snapped(clipboard, pointer - getCenterOfElements(clipboard)));
}

void ToolSelect::selectNone()
{
    // Even clearing the selection is a command, so it takes its place in the history like other
    // selections.
    editor.getCommandHistory().run<CommandSelectElements>(editor, Selection());
}

void ToolSelect::properties()
{
    const Selection& selection = editor.getSelection();
    if (selection.size() != 1)
        return;
    const auto window = propertyWindows.find(selection[0].element->getElementType());
    if (window == propertyWindows.end())
        return;
    // Ends a gesture in progress, so that a later release doesn't change the element now open in
    // the window.
    dragging = false;
    window->second->setVars(selection[0]);
}

// ---- What it shows

void ToolSelect::update()
{
    // The info lines describe a single element; with none or several selected, nothing is set
    // here.
    if (editor.getSelection().size() != 1)
        return;
    const Element& element = *editor.getSelection()[0].element;
    const Vector2d pos = element.getPos();
    std::string place = "(";
    place += BGUI::doubleToString(pos.x) + ", " + BGUI::doubleToString(pos.y) + ")";
    editor.setElementInfo({place, "Priority: " + BGUI::intToString(element.getDrawPriority()),
                           element.getDebugName()});
}

SpriteCamera::ElementList ToolSelect::getDontDrawElements() const
{
    // Lists what draw() shows in another form: elements open in a property window, which appear as
    // edited copies, and the selection during a transformation, which appears as previews. The
    // conditions here and there belong together, or an element would show twice or not at all.
    SpriteCamera::ElementList hidden;
    for (const auto& [kind, window] : propertyWindows)
        if (window->isVisible())
            hidden.push_back(window->getElement());
    if (dragging && isTransforming())
        for (const ElementLayerPair& pair : editor.getSelection())
            hidden.push_back(pair.element);
    return hidden;
}

void ToolSelect::draw(const SpriteToScreen& view)
{
    BGUI::Shapes& shapes = BGUI::Shapes::instance();
    const Selection& selection = editor.getSelection();
    for (const ElementLayerPair& pair : selection) {
        const WorldBox box = pair.element->getExtent();
        shapes.drawRectEdge(&view, box.left, box.top, box.right, box.bottom, 1, 1, 1, 0.5);
        pair.element->drawSelected(view);
    }

    for (const auto& [kind, window] : propertyWindows)
        if (window->isVisible())
            window->drawEditedCopy();
    // The outlines and edited copies above remain visible beside an open window, but paste and
    // gesture previews don't.
    if (editor.anySubwindowsOpen())
        return;

    // Between gestures the clipboard's content follows the pointer, at the place where paste()
    // would put it.
    if (!dragging) {
        for (const ElementLayerPair& pair : getPasteCopies())
            drawPreview(*pair.element, view);
        return;
    }
    if (!isTransforming())
        return drawDragRectangle(view);

    const Edit edit = getGestureEdit();
    // The edit works on fresh copies at each drawing, so it starts from the unchanged elements and
    // doesn't add up from frame to frame.
    for (const ElementLayerPair& pair : deepCopyElements(selection)) {
        edit(*pair.element);
        drawPreview(*pair.element, view);
    }
    // Turning and scaling are measured from the centre, so a line shows the pointer's direction
    // and distance from it.
    if (gesture != Gesture::move && !selection.empty()) {
        const Vector2d centre = getCenterOfElements(selection);
        shapes.drawLine(&view, centre.x, centre.y, dragEnd.x, dragEnd.y, 1, 1, 1, 1);
    }
}
