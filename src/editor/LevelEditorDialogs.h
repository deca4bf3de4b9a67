/*
 * Gathers the dialogs through which the level editor asks for file names, for properties and for
 * what to do with unsaved changes. They all get the same editor reference and live as long as this
 * struct.
 */
#pragma once

#include "editor/LevelEditor.h"
#include "editor/LevelFiles.h"
#include "editor/dialogs/ClosingLevelSaveWindow.h"
#include "editor/dialogs/ConfirmWindow.h"
#include "editor/dialogs/FileNameWindow.h"
#include "editor/dialogs/MultiLevelLevelsWindow.h"
#include "editor/dialogs/PropertiesWindows.h"

// The dialogs that the level editor's menus open. Only the editor's own sources include this.
struct LevelEditor::Dialogs {
    explicit Dialogs(LevelEditor& editor) : editor(editor) {}

    // Stays the first member: members are initialised in the order of declaration, and the dialogs
    // below read this reference in their own initialisers.
    LevelEditor& editor;
    LayerPropertiesWindow layerProperties{editor};
    LevelPropertiesWindow levelProperties{editor};
    GridPropertiesWindow gridProperties{editor};
    MultiLevelPropertiesWindow multiLevelProperties{editor};
    MultiLevelLevelsWindow multiLevelLevels{editor};
    FileNameWindow saveLevel{editor, "savelevel", "Save Level As", "Save"};
    FileNameWindow saveMultiLevel{editor, "savemultilevel", "Save Multi Level As", "Save"};
    FileNameWindow loadLevel{editor, "loadlevel", "Load Level", "Load", levelFiles::levelFolder()};
    FileNameWindow loadMultiLevel{editor, "loadmultilevel", "Load Multi Level", "Load",
                                  levelFiles::multiLevelFolder()};
    ClosingLevelSaveWindow closingLevelSave{editor};
};
