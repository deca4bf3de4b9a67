/*
 * Ties the level editor together: the constructor builds the tools, menus and info labels, and
 * later each frame and input event is routed to the current tool. Showing the editor swaps in its
 * debug overlays, picks the paint tool and loads a start multi-level if nothing is open; hiding it
 * swaps the overlays back. An open dialog stops tool updates, shortcuts and zooming, while the
 * base screen still gets the events. There may be no level, and the accessors allow for that.
 */
#include "editor/LevelEditor.h"

#include "core/text/Text.h"
#include "core/time/Timer.h"
#include "editor/Keys.h"
#include "editor/LevelEditorDialogs.h"
#include "editor/LevelEditorScripts.h"
#include "editor/tools/ToolIntersection.h"
#include "editor/tools/ToolPaint.h"
#include "editor/tools/ToolPath.h"
#include "editor/tools/ToolRuler.h"
#include "editor/tools/ToolSelect.h"
#include "editor/tools/ToolWater.h"
#include "graphics/Shapes.h"
#include "gui/Manager.h"
#include "gui/ScreenNames.h"
#include "gui/input/TextInputSwitch.h"
#include "profile/DeveloperSwitches.h"
#include "world/ElementEngine.h"
#include "world/Level.h"
#include "world/MultiLevel.h"

using BGUI::DEvent;
using BGUI::Vector2d;

namespace {

constexpr char startMultiLevel[] = "sink1part1";
// Must match the place of the paint tool both in the button group and in the order in which
// addTools() adds the tools.
constexpr int paintToolIndex = 1;

}

LevelEditor::LevelEditor() : EditorScreen(ScreenName::levelEditor)
{
    editorCamera.setIsLevelEditor(true);
    developerSwitches.showEditorWater = true;

    pointerPosLabel = &addInfoLabel(10, {1, 1, 0.5f, 1});
    pointerPosLabel->setText("None");
    // The first line of text is the highest: the labels stand 70, 50 and 30 from the bottom.
    for (int i = 0; i < 3; ++i)
        elementInfoLabels[i] = &addInfoLabel(70 - 20 * i, {0.9f, 0.9f, 1, 1});

    addTools();
    dialogs = std::make_unique<Dialogs>(*this);
    addFileMenu();
    addEditMenu();
    addViewMenu();
    addBackgroundMenu();
    addLayerMenus();
    scripts = std::make_unique<LevelEditorScripts>(*this);
}

LevelEditor::~LevelEditor()
{
    // Has to happen here, while the memory still exists, because its own destructor writes the
    // file. Without a file name nothing is stored.
    memory.remember(getCurrentFilename(), editorCamera.getPos());
    // A visible editor still has its own overlay switches in place, so the ones for play are put
    // back.
    if (isVisible())
        swapOverlays();
}

BGUI::Label& LevelEditor::addInfoLabel(int fromBottom, const BGUI::Colour& colour)
{
    BGUI::Label& label = widgets.addLabel("", BGUI::Placement::bottom(fromBottom));
    label.setColour(colour.r, colour.g, colour.b, colour.a);
    label.setShadow(true, 1, 1);
    label.setShadowColour(0, 0, 0, 1);
    return label;
}

void LevelEditor::addTools()
{
    toolButtons = &widgets.addGroup({"Select", "Paint", "Intersection", "Path", "Water", "Ruler"},
                                    BGUI::Placement::bottomLeft(10, 25), 100,
                                    [this] { setCurrentTool(toolButtons->getSelectedIndex()); });
    toolButtons->setName("tools");

    // Each tool starts out inactive and is owned by the list; the returned pointer keeps the
    // tool's own type for the members that need it.
    const auto add = [this]<class Kind>(std::unique_ptr<Kind> tool) {
        tool->deactivate();
        return static_cast<Kind*>(tools.emplace_back(std::move(tool)).get());
    };
    toolSelect = add(std::make_unique<ToolSelect>(*this));
    // Gives setCurrentTool() a tool to deactivate on its first call.
    currentTool = add(std::make_unique<ToolPaint>(*this));
    add(std::make_unique<ToolIntersection>(*this));
    add(std::make_unique<ToolPath>(*this));
    add(std::make_unique<ToolWater>(*this));
    toolRuler = add(std::make_unique<ToolRuler>(*this));
}

void LevelEditor::setCurrentTool(int index)
{
    // The old tool is shut down before the new one starts, so what they both switch can't be
    // undone by the one that leaves. Choosing the current tool again restarts it.
    currentTool->deactivate();
    currentTool = tools[index].get();
    currentTool->activate();
    toolButtons->setSelectedIndex(index);
}

bool LevelEditor::isSelectToolCurrent() const
{
    return currentTool == toolSelect;
}

ElementEngine* LevelEditor::getElementEngine() const
{
    return level ? level->getElementEngine() : nullptr;
}

Layer* LevelEditor::getLayer(int index) const
{
    return level ? getElementEngine()->getLayer(index) : nullptr;
}

int LevelEditor::getNumLayers() const
{
    return level ? getElementEngine()->getNumLayers() : 0;
}

void LevelEditor::repopulateLayerListBox(int selectedLayer)
{
    // Without a level the engine is null, and the list becomes empty.
    layerList.rebuild(getElementEngine(), selectedLayer);
}

void LevelEditor::setElementInfo(const std::array<std::string, 3>& lines)
{
    for (std::size_t i = 0; i < lines.size(); ++i)
        elementInfoLabels[i]->setText(lines[i]);
}

void LevelEditor::messageBecomeVisible()
{
    // Comes before the tool is activated, so that overlays which the tool switches on belong to
    // the editor's set and not to the one kept for play.
    swapOverlays();
    setCurrentTool(paintToolIndex);
    if (!level && !multiLevel)
        loadMultiLevel(startMultiLevel);
}

void LevelEditor::messageBecomeInvisible()
{
    swapOverlays();
}

// The tools switch on debug overlays, which must not follow the developer into play.
void LevelEditor::swapOverlays()
{
    // Each call exchanges the two sets, so calls must alternate between showing and hiding; a
    // second call in a row would undo the first.
    std::swap(otherOverlays[0], developerSwitches.showCollisionInfo);
    std::swap(otherOverlays[1], developerSwitches.showPaths);
    std::swap(otherOverlays[2], developerSwitches.showWaterInfo);
}

void LevelEditor::updateSelf()
{
    EditorScreen::updateSelf();
    if (!isVisible()) // its transition has just hidden it
        return;

    BGUI::Manager& manager = BGUI::Manager::instance();
    BGUI::Shapes::instance().clearDelayDraws();
    // Cleared in each update, so that a text lasts only as long as something sets it again.
    setElementInfo({});
    manager.getMouseCursor()->setOpacity(0.75f);
    updateBackground();
    updateWaveEngine();
    noteChanges();
    menus.refresh();

    if (!anySubwindowsOpen()) {
        currentTool->update();
        // Otherwise letters typed into the console or a text field would also move the camera.
        const bool isTyping = manager.getConsolePromptOpen() || BGUI::TextInputSwitch::isOn();
        if (!isTyping && currentTool->allowKeyPan())
            panWithKeys();
    }

    // Runs even while a dialog is open, so entities added from there get their visuals too.
    if (singleLevel)
        singleLevel->initEntityVisualReps();
    for (int i = 0; multiLevel && i < multiLevel->getNumLevels(); ++i)
        multiLevel->getLevel(i)->initEntityVisualReps();
}

void LevelEditor::messageCallback(DEvent& event)
{
    if (!anySubwindowsOpen()) {
        // With a step of 0.016, wheel up multiplies the zoom by 0.8128 and wheel down by 1.2192.
        const bool isWheel = event.type == DEvent::wheelUp || event.type == DEvent::wheelDown;
        if (event.type == DEvent::keyPressed && event.control)
            runShortcut(event.key);
        else if (isWheel && currentTool->allowScrollZoom())
            setZoom(editorCamera.getZoom() * (event.type == DEvent::wheelUp ? 0.8 : 1.2) *
                    (1 + BGUI::Timer::dt));
        // The tool also gets the events that were just used as a shortcut or for zooming.
        currentTool->messageCallback(event);
    }
    EditorScreen::messageCallback(event);
}

void LevelEditor::runShortcut(int key)
{
    // A multi-level is saved even without changes in the command history, a single level only with
    // them.
    if (key == letterKey('S') && (multiLevel || commandHistory.getChangesMade()))
        save({});
    else if (key == letterKey('Y'))
        commandHistory.redo();
    else if (key == letterKey('Z'))
        commandHistory.undo();
}

void LevelEditor::messageMousePressed(int x, int y, int button)
{
    // A press on a child widget belongs to that widget and must not also edit the level beneath
    // it.
    if (!someChildContains(x, y) && !menus.isOpen()) // that press only closes the menu
        currentTool->messageMousePressed(Vector2d(x, y));
    EditorScreen::messageMousePressed(x, y, button);
}

void LevelEditor::messageMouseReleased(int x, int y, int button)
{
    // Unlike a press, a release is passed on wherever it happens, so that a drag begun in the
    // level can end over a widget.
    currentTool->messageMouseReleased(Vector2d(x, y));
    EditorScreen::messageMouseReleased(x, y, button);
}

void LevelEditor::messageMouseReleasedOut(int x, int y, int button)
{
    // The tool is told in the same way as for a normal release, or it would go on dragging.
    currentTool->messageMouseReleased(Vector2d(x, y));
    EditorScreen::messageMouseReleasedOut(x, y, button);
}

void LevelEditor::messageMouseMove(int x, int y, int button, bool moved)
{
    pointerMoved(x, y);
    EditorScreen::messageMouseMove(x, y, button, moved);
}

void LevelEditor::messageMouseDrag(int x, int y, int button, bool moved)
{
    pointerMoved(x, y);
    EditorScreen::messageMouseDrag(x, y, button, moved);
}

void LevelEditor::pointerMoved(int x, int y)
{
    currentTool->messageMouseMove(Vector2d(x, y));
    // The label shows the position in the current layer, so it depends on which layer is selected.
    const Vector2d point = screenToSpriteCurrentLayer(Vector2d(x, y));
    pointerPosLabel->setText(BGUI::doubleToString(point.x) + ", " + BGUI::doubleToString(point.y));
}
