#pragma once

#include "editor/commands/ElementCommands.h"
#include "scripting/ScriptBindings.h"

namespace BGUI {
class Colour;
}
class ElementEntity;

// The level editor's console commands; docs/editors.md lists them. Those that work on the selection
// do nothing unless the select tool is current and a layer is selected. Those that change elements do
// nothing while a dialog is open.
class LevelEditorScripts {
public:
    explicit LevelEditorScripts(LevelEditor& editor);

private:
    using EntityEdit = std::function<void(ElementEntity&)>;

    void bindValues();
    void bindSizes();
    void bindOthers();

    bool canUseSelection() const;
    bool canChangeSelection() const;
    void changeElements(const CommandChangeElements::Edit& edit);
    void changeEntities(const EntityEdit& edit);
    void changeColours(const std::function<BGUI::Colour(const BGUI::Colour&)>& change);
    void changeEntitiesOfType(const std::string& name, const EntityEdit& edit);
    double askLastEntity(double (ElementEntity::*get)() const) const;
    void setToAverageWidth();
    void orderSelectedPriority(bool smallToLarge);
    void outputPath() const;

    LevelEditor& editor;
    ScriptBindings bindings;
};
