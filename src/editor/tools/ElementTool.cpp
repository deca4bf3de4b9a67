/*
 * Holds the one element that an in-place tool edits and keeps it in step with the editor's
 * selection. Activation, presses and the fit button all go through update(), which passes its
 * choice to setCurrent(); the derived tool hears of it through currentChanged() only when the
 * element differs.
 */
#include "editor/tools/ElementTool.h"

#include "editor/LevelEditor.h"
#include "editor/commands/ElementCommands.h"
#include "world/ElementEngine.h"
#include "world/elements/BoxElement.h"

ElementTool::ElementTool(LevelEditor& editor, BGUI::Placement fitButtonPlace) : Tool(editor)
{
    widgets.addButton("Set Entity Size", fitButtonPlace, 160, [this] { fitCurrent(); });
}

void ElementTool::activate()
{
    Tool::activate();
    update();
}

void ElementTool::newLevelLoaded()
{
    Tool::newLevelLoaded();
    setCurrent(nullptr);
}

void ElementTool::update()
{
    const Selection& selection = editor.getSelection();
    // The cast relies on canEdit() accepting only box elements. With nothing or several elements
    // selected, the current one stays as long as it is still in a layer.
    if (selection.size() == 1 && canEdit(*selection[0].element))
        setCurrent(std::static_pointer_cast<BoxElement>(selection[0].element));
    else if (current && editor.getElementEngine()->findElementLayer(current.get()) < 0)
        setCurrent(nullptr);
    widgets.setVisible(current != nullptr);
}

void ElementTool::setCurrent(std::shared_ptr<BoxElement> element)
{
    if (element == current)
        return;
    current = std::move(element);
    // A drag begun on the old element must not carry on with the new one.
    dragging = false;
    currentChanged();
}

void ElementTool::dragStarted()
{
    update(); // an undo may have come since the last one
    dragging = current != nullptr;
    if (current)
        pressed();
}

void ElementTool::fitCurrent()
{
    update();
    if (!current)
        return;
    // Fitting a clone leaves the level untouched until the command runs, and a fit without content
    // runs none.
    const auto copy = std::static_pointer_cast<BoxElement>(current->clone());
    if (fit(*copy))
        editor.getCommandHistory().run<CommandChangeElements>(editor, current, copy);
    update();
}

// An element that was larger than the limit, such as a long level's border, may stay so.
void ElementTool::setFittedSize(BoxElement& element, const BGUI::Vector2d& size)
{
    constexpr double least = 3;
    constexpr double most = 10000;
    // A width of 20000 may stay but not grow, a width of 500 can grow to 10000 at most, and a
    // fitted size of 0 becomes 3.
    element.setWidth(std::clamp(size.x, least, std::max(most, element.getWidth())));
    element.setHeight(std::clamp(size.y, least, std::max(most, element.getHeight())));
}
