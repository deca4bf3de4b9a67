/*
 * Fills the editor's menus. An entry joins a caption to lambdas for its action and, where needed,
 * its enabled state, check mark and detail text; they read the editor when they are called, so the
 * entries stay valid when another level is opened. Entries that drop the open level pass through
 * `afterSaving`. Changes to the grid, the layers and the properties run as commands in the
 * history, while zoom, camera and background are set directly and carry `isOfView`.
 */
#include "editor/LevelEditor.h"

#include "editor/LevelEditorDialogs.h"
#include "editor/commands/CommandComposite.h"
#include "editor/commands/CommandSelectElements.h"
#include "editor/commands/LayerCommands.h"
#include "editor/tools/ToolSelect.h"
#include "profile/DeveloperSwitches.h"

namespace {

// An entry that only keeps its own check mark.
Menus::Item mark(const char* caption)
{
    // Shared, because the action and the check mark are separate lambdas: with a copy of the bool
    // in each, the mark would never follow the action.
    const auto on = std::make_shared<bool>(false);
    return {.caption = caption,
            .action = [on] { *on = !*on; },
            .isChecked = [on] { return *on; },
            .isOfView = true};
}

// Opens a dialog on the present values; its "Ok" sets the edited ones by a command.
template <class Properties>
void editProperties(LevelEditor& editor, RecordWindow<Properties>& dialog, Properties values = {})
{
    // Runs before the dialog opens. The caller may preset fields that choose what is edited, as
    // `addLayerMenus` does with the layer index.
    values.read(editor);
    dialog.setVars(values, [&editor](const Properties& edited) {
        return editor.getCommandHistory().run<CommandSetProperties<Properties>>(editor, edited);
    });
}

}

void LevelEditor::addFileMenu()
{
    using FileAction = void (LevelEditor::*)(const std::string&);
    // Builds the callback of a load dialog. The file is looked up before the question about
    // unsaved changes, so a mistyped name doesn't make the user decide about them.
    const auto loading = [this](FileAction load, const std::string& folder) {
        return [this, load, folder](const std::string& name) {
            if (isExistingFile(folder, name))
                afterSaving([this, load, name] { std::invoke(load, this, name); });
        };
    };
    // Wraps a method without parameters in the question about unsaved changes. "Exit" uses it too,
    // which is why `goToMainMenu` may treat changes that are still there as given up.
    const auto guarded = [this](void (LevelEditor::*action)()) {
        return [this, action] { afterSaving([this, action] { std::invoke(action, this); }); };
    };

    menus.add(
        "File",
        {
            {"New MultiLevel", guarded(&LevelEditor::newMultiLevel)},
            {"New Level", guarded(&LevelEditor::newLevel)},
            {"Load MultiLevel...",
             [this, load = loading(&LevelEditor::loadMultiLevel, levelFiles::multiLevelFolder())] {
                 dialogs->loadMultiLevel.ask(getCurrentMultiLevelFilename(), load);
             }},
            {"Load Level...",
             [this, load = loading(&LevelEditor::loadLevel, levelFiles::levelFolder())] {
                 dialogs->loadLevel.ask(getCurrentFilename(), load);
             }},
            {"Save MultiLevel", [this] { saveCurrentMultiLevel(); },
             [this] { return multiLevel && multiLevelChanged; }},
            {"Save MultiLevel As...", [this] { saveMultiLevelAs({}); },
             [this] { return multiLevel != nullptr; }},
            {"Save Level", [this] { saveCurrentLevel(); },
             [this] { return commandHistory.getChangesMade(); }},
            {"Save Level As...", [this] { saveLevelAs({}); }, [this] { return !multiLevel; }},
            {"Level Properties", [this] { editProperties(*this, dialogs->levelProperties); },
             [this] { return level != nullptr; }},
            {"Exit", guarded(&LevelEditor::goToMainMenu)},
        });
}

void LevelEditor::addEditMenu()
{
    // These entries act on the select tool itself, so they are enabled only while it is the
    // current one. The lambda captures `this` and reads `toolSelect` when it is called, not when
    // the menu is built.
    const auto ofSelectTool = [this](const char* caption, void (ToolSelect::*action)()) {
        return Menus::Item{caption, [this, action] { std::invoke(action, toolSelect); },
                           [this] { return isSelectToolCurrent(); }};
    };

    menus.add("Edit", {
                          {.caption = "Undo",
                           .action = [this] { commandHistory.undo(); },
                           .isEnabled = [this] { return commandHistory.undoAvailable(); },
                           .detail = [this] { return commandHistory.getUndoName(); }},
                          {.caption = "Redo",
                           .action = [this] { commandHistory.redo(); },
                           .isEnabled = [this] { return commandHistory.redoAvailable(); },
                           .detail = [this] { return commandHistory.getRedoName(); }},
                          ofSelectTool("Cut", &ToolSelect::cut),
                          ofSelectTool("Copy", &ToolSelect::copy),
                          ofSelectTool("Paste", &ToolSelect::paste),
                          ofSelectTool("Select None", &ToolSelect::selectNone),
                          ofSelectTool("Properties", &ToolSelect::properties),
                      });
}

void LevelEditor::addViewMenu()
{
    // The pointer to member lets one lambda serve both switches: the same `flag` chooses what is
    // toggled and what the check mark shows.
    const auto gridToggle = [this](const char* caption, bool Grid::* flag) {
        return Menus::Item{.caption = caption,
                           .action = [this, flag] { toggleGridFlag(flag); },
                           .isChecked = [this, flag] { return grid.*flag; }};
    };
    const auto zoomTo = [this](int percent) {
        // The camera's zoom is the reciprocal of the percentage: 50% gives 100.0 / 50 = 2 and 5%
        // gives 20. The check mark needs exact equality, so a zoom between the listed steps marks
        // none of them.
        const double zoom = 100.0 / percent;
        return Menus::Item{.caption = std::to_string(percent) + "% Zoom",
                           .action = [this, zoom] { setZoom(zoom); },
                           .isChecked = [this, zoom] { return editorCamera.getZoom() == zoom; },
                           .isOfView = true};
    };

    menus.add(
        "View",
        {
            gridToggle("Show Grid", &Grid::show),
            gridToggle("Snap to Grid", &Grid::snap),
            {"Grid Properties...", [this] { editProperties(*this, dialogs->gridProperties); }},
            {.caption = "Go to Origin",
             .action = [this] { editorCamera.setPos({}); },
             .isOfView = true},
            {.caption = "1:1 Zoom", .action = [this] { setZoom(1); }, .isOfView = true},
            zoomTo(100),
            zoomTo(50),
            zoomTo(25),
            zoomTo(10),
            zoomTo(5),
            mark("Quality Zoom Out"),
            mark("Zoom Out Grid"),
            toggle("Show Water", developerSwitches.showEditorWater),
            toggle("Update Wave", updateWave),
        });
}

void LevelEditor::toggleGridFlag(bool Grid::* flag)
{
    // Only the copy is changed here; the command gets the whole grid. With the grid shown and
    // snapping off, toggling `Grid::snap` passes on a grid with both on.
    GridProperties values = {grid};
    values.grid.*flag = !(grid.*flag);
    commandHistory.run<CommandGridProperties>(*this, values);
}

void LevelEditor::addBackgroundMenu()
{
    const auto plain = [this](const char* caption, float r, float g, float b) {
        const BGUI::Colour colour(r, g, b, 1);
        const auto choose = [this, colour] {
            // Has to be cleared along with setting the colour, or the entry would stay unmarked.
            rainbow = false;
            backgroundColour = colour;
        };
        // The flag is tested as well, so that no plain colour is marked while the rainbow is on,
        // even if the present colour happens to equal it.
        return Menus::Item{
            .caption = caption,
            .action = choose,
            .isChecked = [this, colour] { return !rainbow && backgroundColour == colour; },
            .isOfView = true};
    };
    const auto chooseRainbow = [this] {
        rainbow = true;
        // No time is left to wait, so the first colour is due at once and not after the rest of an
        // earlier interval.
        rainbowTimer = 0;
    };

    menus.add("Background", {
                                plain("White", 1, 1, 1),
                                plain("Grey", 0.5f, 0.5f, 0.5f),
                                plain("Black", 0, 0, 0),
                                plain("Red", 1, 0, 0),
                                plain("Green", 0, 1, 0),
                                plain("Blue", 0, 0, 1),
                                {.caption = "Rainbow",
                                 .action = chooseRainbow,
                                 .isChecked = [this] { return rainbow; },
                                 .isOfView = true},
                            });
}

void LevelEditor::addLayerMenus()
{
    // These conditions are lambdas, not values, because the level and the selection change long
    // after the menu is built.
    const auto hasLevel = [this] { return level != nullptr; };
    const auto hasLayer = [this] { return getSelectedLayer() >= 0; };
    // "Up" means a higher index: with layer 2 selected, a step of 1 moves it to 3 and a step of -1
    // to 1. The caption also serves as the name of the command in the history.
    const auto moving = [this, hasLayer](const char* caption, int step) {
        const auto move = [this, caption, step] {
            const int from = getSelectedLayer();
            changeLayers(caption, std::make_unique<CommandMoveLayer>(*this, from, from + step));
        };
        return Menus::Item{caption, move, hasLayer};
    };
    // Removing a layer can shift the indices of others, so it goes through `changeLayers` just
    // like moving one.
    const auto remove = [this] {
        changeLayers("Remove Layer",
                     std::make_unique<CommandRemoveLayer>(*this, getSelectedLayer()));
    };
    const auto openProperties = [this] {
        // The index is taken when the entry is chosen and travels in the values, so the dialog
        // stays with that layer.
        editProperties(*this, dialogs->layerProperties, {.layerIndex = getSelectedLayer()});
    };

    menus.add("Layers",
              {
                  {"Add Layer", [this] { commandHistory.run<CommandAddLayer>(*this); }, hasLevel},
                  {"Remove Layer", remove, hasLayer},
                  moving("Move Layer Up", 1),
                  moving("Move Layer Down", -1),
                  {"Layer Properties...", openProperties, hasLayer},
              });

    const auto hasMultiLevel = [this] { return multiLevel != nullptr; };
    // The levels dialog is opened without values or a callback; it has the editor reference it was
    // built with. The properties go through a command like those of a level.
    menus.add("MultiLevels",
              {
                  {"levels", [this] { dialogs->multiLevelLevels.setVars(); }, hasMultiLevel},
                  {"properties", [this] { editProperties(*this, dialogs->multiLevelProperties); },
                   hasMultiLevel},
              });
}

// The selection names layers by index, so it has to follow every change of their order.
void LevelEditor::changeLayers(const std::string& name, std::unique_ptr<Command> command)
{
    // One composite makes both steps a single entry in the history, so one undo covers them
    // together. The refresh stands second because it has to see the layers in their new order.
    commandHistory.run<CommandComposite>(
        name, std::move(command),
        std::make_unique<CommandSelectElements>(*this, CommandSelectElements::Refresh()));
}
