#pragma once

#include "editor/forms/Widgets.h"

class ElementEngine;

// The column of layer buttons in the level editor's top right corner, front layer first, with a check
// box beside each that says whether the layer is drawn.
class LayerList : public BGUI::Window {
public:
    explicit LayerList(BGUI::Window& parent);

    // Makes all layers visible, and selects the first if there is no layer `selected`.
    void rebuild(const ElementEngine* engine, int selected);

    int getSelected() const { return buttons ? buttons->getSelectedIndex() : -1; }
    std::vector<bool> getVisibleLayers() const;

private:
    Widgets widgets{*this};
    BGUI::ToggleButtonGroup* buttons = nullptr; // in the order of the layers, as the boxes
    std::vector<BGUI::CheckBox*> visibleBoxes;
};
