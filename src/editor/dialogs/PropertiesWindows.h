#pragma once

#include "editor/commands/PropertyCommands.h"
#include "editor/forms/RecordWindow.h"

// The dialogs for the values of a layer, a level, the grid and a multi-level.

struct LayerPropertiesWindow : RecordWindow<LayerProperties> {
    explicit LayerPropertiesWindow(Window& parent);
};

struct LevelPropertiesWindow : RecordWindow<LevelProperties> {
    explicit LevelPropertiesWindow(Window& parent);
};

struct GridPropertiesWindow : RecordWindow<GridProperties> {
    explicit GridPropertiesWindow(Window& parent);
};

struct MultiLevelPropertiesWindow : RecordWindow<MultiLevelProperties> {
    explicit MultiLevelPropertiesWindow(Window& parent);
};
