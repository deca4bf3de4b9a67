/*
 * Declares a dialog for each kind of element by giving ElementWindowOf the element's type, which
 * makes `edited` a pointer to that type. A dialog whose fields bind directly to `edited` needs
 * only a constructor; the hooks are overridden where values are held elsewhere or the result needs
 * recalculating.
 */
#pragma once

#include "editor/dialogs/CellOrAnimationWindow.h"
#include "editor/dialogs/ColourPickerWindow.h"
#include "editor/dialogs/ElementWindow.h"
#include "world/elements/ElementDecoration.h"
#include "world/elements/ElementDefinedArea.h"
#include "world/elements/ElementGooStart.h"
#include "world/elements/ElementPath.h"
#include "world/elements/ElementWall.h"
#include "world/elements/ElementWater.h"

// The property dialogs of all elements but entities.

class DecorationWindow : public ElementWindowOf<ElementDecoration> {
public:
    explicit DecorationWindow(LevelEditor& editor);

private:
    void getElementVars() override;
    void setElementVars(ElementDecoration& result) override;

    // Filled by getElementVars on opening and written to each result by setElementVars.
    BGUI::ImageMap::Trim clip;
    // Both sub-dialogs are owned here by value; the base keeps plain pointers to them for closing.
    CellOrAnimationWindow cellChooser;
    ColourPickerWindow colourPicker;
};

class GooStartWindow : public ElementWindowOf<ElementGooStart> {
public:
    explicit GooStartWindow(LevelEditor& editor);

private:
    void setElementVars(ElementGooStart& result) override;
};

struct WallPropertiesWindow : ElementWindowOf<ElementWall> {
    explicit WallPropertiesWindow(LevelEditor& editor);
};

struct DefinedAreaPropertiesWindow : ElementWindowOf<ElementDefinedArea> {
    explicit DefinedAreaPropertiesWindow(LevelEditor& editor);
};

struct PathPropertiesWindow : ElementWindowOf<ElementPath> {
    explicit PathPropertiesWindow(LevelEditor& editor);
};

struct WaterPropertiesWindow : ElementWindowOf<ElementWater> {
    explicit WaterPropertiesWindow(LevelEditor& editor);
};
