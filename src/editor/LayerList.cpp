/*
 * Builds a column of layer buttons with check boxes and reads the user's choices back from it. A
 * rebuild replaces all widgets, and the list index equals the layer index whatever the position on
 * screen.
 */
#include "editor/LayerList.h"

#include "world/ElementEngine.h"

LayerList::LayerList(Window& parent)
{
    setName("layers");
    BGUI::Placement::topRight(10, 25).apply(*this);
    parent.addWindow(this);
    // Makes an empty group, so that the list has its buttons before a level is loaded.
    rebuild(nullptr, 0);
}

void LayerList::rebuild(const ElementEngine* engine, int selected)
{
    constexpr int boxWidth = 24;
    constexpr int buttonWidth = 150;
    const int count = engine ? engine->getNumLayers() : 0;

    widgets.clear();
    visibleBoxes.clear();
    buttons = &widgets.addGroup({}, {boxWidth, 0}, buttonWidth);
    for (int i = 0; i < count; ++i) {
        // Of three layers, layer 0 is two pitches down and layer 2 is at the top.
        const int y = (count - 1 - i) * Widgets::buttonPitch;
        Widgets::addToGroup(*buttons, engine->getLayer(i)->getName(), y, buttonWidth);
        visibleBoxes.push_back(&widgets.addCheckBox("", {0, y + 2}, true));
    }
    buttons->setSelectedIndex(selected < count ? selected : 0);
    setPixSize(boxWidth + buttonWidth, count * Widgets::buttonPitch);
}

std::vector<bool> LayerList::getVisibleLayers() const
{
    std::vector<bool> flags;
    for (const BGUI::CheckBox* box : visibleBoxes)
        flags.push_back(box->getSelected());
    return flags;
}
