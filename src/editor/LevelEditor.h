#pragma once

#include "editor/EditingMemory.h"
#include "editor/EditorScreen.h"
#include "editor/Grid.h"
#include "editor/LayerList.h"
#include "editor/Selection.h"
#include "editor/commands/CommandHistory.h"
#include "editor/forms/Menus.h"
#include "graphics/SpriteCamera.h"
#include "graphics/SpriteToScreen.h"

#include <array>
#include <map>

class ElementEngine;
class Layer;
class Level;
class LevelEditorScripts;
class MultiLevel;
class Tool;
class ToolRuler;
class ToolSelect;

// The level editor: shows one level, or one sub-level of a multi-level, and changes it with six tools,
// menus and dialogs. docs/editors.md tells how it is used.
//
// Changes go through the command history. Whoever edits the level in place instead must call
// `markChanged`, or the work is lost without a question.
class LevelEditor final : public EditorScreen {
public:
    using Action = Widgets::Action;

    LevelEditor();
    ~LevelEditor() override;

    // ---- What is being edited (LevelEditor.cpp). The pointers are null if there is no such thing.
    Level* getLevel() const { return level; }
    MultiLevel* getMultiLevel() const { return multiLevel.get(); }
    ElementEngine* getElementEngine() const;
    Layer* getLayer(int index) const;
    int getNumLayers() const;
    int getSelectedLayer() const { return layerList.getSelected(); } // -1 for none
    std::vector<bool> getVisibleLayers() const { return layerList.getVisibleLayers(); }
    void repopulateLayerListBox(int selectedLayer);

    CommandHistory& getCommandHistory() { return commandHistory; }
    void markChanged() { commandHistory.setChangesMade(); }
    const Selection& getSelection() const { return selection; }
    void setSelection(Selection elements) { selection = std::move(elements); } // for commands

    bool isSelectToolCurrent() const;
    void setElementInfo(const std::array<std::string, 3>& lines); // shown for one update
    double getHeldTime() const { return heldTime; }               // seconds since the press

    // ---- View and grid (LevelEditorView.cpp)
    SpriteCamera& getSpriteCamera() { return editorCamera; }
    SpriteToScreen getSpriteToScreen() const { return getLayerView(-1); } // without parallax
    SpriteToScreen getLayerView(int layer) const;

    // Without a selected layer these return the point as it is.
    BGUI::Vector2d screenToSpriteCurrentLayer(const BGUI::Vector2d& point) const;
    BGUI::Vector2d spriteToScreenCurrentLayer(const BGUI::Vector2d& point) const;

    const ToolRuler& getToolRuler() const { return *toolRuler; }

    const Grid& getGrid() const { return grid; }
    void setGrid(const Grid& newGrid); // normalises it

    // ---- Files (LevelEditorFiles.cpp). These four don't ask about unsaved changes.
    void newLevel();
    void newMultiLevel();
    void loadLevel(const std::string& name);
    void loadMultiLevel(const std::string& name);

    // An empty name means the present one. These ask for a name if there is none, and before they
    // write over another file or one that didn't load completely. `then` runs after a good save.
    void saveCurrentLevel(const std::string& name = {}, const Action& then = {});
    void saveCurrentMultiLevel(const std::string& name = {}, const Action& then = {});

    bool needClosingSaveWindow() const; // whether anything is unsaved
    void goToMainMenu();

    // The sub-levels of the multi-level. Changing the current one clears the history.
    int getCurrentLevelIndex() const { return currentLevelIndex; } // -1 for none
    void setCurrentLevelIndex(int index);
    void addSubLevel(const std::string& name);
    void removeSubLevel(int index);
    bool wouldLoseEdits(int removedIndex); // whether unsaved edits go with that sub-level
    void setMultiLevelChanged() { multiLevelChanged = true; }

    // ---- The window
    void updateSelf() override;
    void draw() override;
    void messageBecomeVisible() override;
    void messageBecomeInvisible() override;
    void messageCallback(BGUI::DEvent& event) override;
    void messageMousePressed(int x, int y, int button) override;
    void messageMouseReleased(int x, int y, int button) override;
    void messageMouseReleasedOut(int x, int y, int button) override;
    void messageMouseMove(int x, int y, int button, bool moved) override;
    void messageMouseDrag(int x, int y, int button, bool moved) override;

private:
    struct Dialogs;

    // LevelEditor.cpp
    BGUI::Label& addInfoLabel(int fromBottom, const BGUI::Colour& colour);
    void addTools();
    void setCurrentTool(int index);
    void swapOverlays();
    void pointerMoved(int x, int y);
    void runShortcut(int key);

    // LevelEditorMenus.cpp
    void addFileMenu();
    void addEditMenu();
    void addViewMenu();
    void addBackgroundMenu();
    void addLayerMenus();
    void changeLayers(const std::string& name, std::unique_ptr<Command> command);
    void toggleGridFlag(bool Grid::* flag);

    // LevelEditorView.cpp
    void setZoom(double zoom);
    void panWithKeys();
    void updateBackground();
    void updateWaveEngine();
    void rebuildWater();
    SpriteCamera getSubLevelCamera(int index, double opacity) const;
    void drawLevels();
    void drawOtherSubLevel(int index);
    void drawOverlays();

    // LevelEditorFiles.cpp
    bool askBeforeClosing() override;
    std::string describeOpenLevel() const;
    void setCurrentLevel(Level* newLevel);
    void clearOldLevelOrMultiLevel();
    void openSingleLevel(std::unique_ptr<Level> opened);
    void returnToSaved(); // drops all changes
    void noteChanges();
    void bringEditedCopyTo(int index);
    bool isAcceptedName(const std::string& name); // these two tell the user if it is not
    bool isExistingFile(const std::string& folder, const std::string& name);
    void afterSaving(const Action& action);
    void save(const Action& then);
    void saveLevelAs(const Action& then);
    void saveMultiLevelAs(const Action& then);
    void confirmWrite(const std::string& objection, const Action& write);
    std::vector<Level*> getSubLevelsToWrite() const;
    void writeLevel(const std::string& name, const Action& then);
    void writeMultiLevel(const std::string& name, const Action& then);
    void finishSaving(bool isSaved, const std::string& name, const Action& then);
    std::string getCurrentFilename() const;
    std::string getCurrentMultiLevelFilename() const;

    // At most one of these two exists. The commands refer to them, so they are destroyed later.
    std::unique_ptr<Level> singleLevel;
    std::unique_ptr<MultiLevel> multiLevel;
    Level* level = nullptr;
    int currentLevelIndex = -1;
    bool multiLevelChanged = false;
    bool multiLevelFileDamaged = false;
    // Those that were edited since the multi-level was loaded, and whether that is still unsaved.
    std::map<const Level*, bool> editedSubLevels;
    CommandHistory commandHistory;
    Selection selection;
    EditingMemory memory;

    SpriteCamera editorCamera;
    Grid grid;
    BGUI::Colour backgroundColour{0, 1, 0, 1};
    bool rainbow = false;
    double rainbowTimer = 0; // seconds until the next colour
    bool updateWave = false;
    double waveRebuildTimer = 0;         // seconds since the last rebuild
    std::array<bool, 3> otherOverlays{}; // the debug overlays of the game while the editor shows

    Widgets widgets{*this};
    BGUI::Label* pointerPosLabel;
    std::array<BGUI::Label*, 3> elementInfoLabels;
    LayerList layerList{*this};
    BGUI::ToggleButtonGroup* toolButtons;
    std::vector<std::unique_ptr<Tool>> tools; // in the order of their buttons
    ToolSelect* toolSelect;
    ToolRuler* toolRuler;
    Tool* currentTool;
    std::unique_ptr<Dialogs> dialogs;
    Menus menus{*this};
    std::unique_ptr<LevelEditorScripts> scripts;
};
