#pragma once

#include "gui/Listener.h"
#include "gui/Window.h"
#include "screens/levels/LevelMap.h"
#include "scripting/ScriptBindings.h"

#include <array>
#include <memory>
#include <string>

namespace BGUI {
class FancyWindow;
}

// The level map screen. Pressing an open level opens the level start panel over the map.
//
// The page exists only while the screen is in use: whoever brings the screen in calls
// `calculateScreenState` first, and the end of an out transition frees the page again.
class LevelSelect : public BGUI::Window, public BGUI::Listener {
public:
    enum LevelType : int { mainPage = 0, bonusPage = 1 };

    // The first level of a run always shows the loading window.
    static inline bool loadedLevelSinceGameStart = false;

    LevelSelect();
    ~LevelSelect() override;

    // These two take effect when the page is next built.
    void setNumPlayers(int players) { numPlayers = players; }
    void setLevelType(LevelType type) { levelType = type; }

    void calculateScreenState();        // builds the page from the active profile's progress
    void chooseNextLevel();             // the one that is highlighted
    void setNextLevelToLastAvailable(); // the same, and scrolls the map
    void setNextLevelAfter(const std::string&) { setNextLevelToLastAvailable(); }

    // Indexes of level buttons; -1 for none.
    void setLastPlayedLevel(int index) { lastPlayedLevel = index; }
    int getLastPlayedLevel() const { return lastPlayedLevel; }
    void setNextLevelIndex(int index); // and scrolls there
    int getNextLevelIndex() const { return highlight.level; }

    const LevelMap* getMap() const; // null while there is no page
    bool getLevelButtonAvailable(const std::string& name) const;
    void pushBonusButton();

    void updateSelf() override;
    void draw() override;
    void transitionFinished(bool isIn) override;
    void messageMousePressed(int x, int y, int button) override;
    void messageBecomeVisible() override;
    void buttonReleased(BGUI::Button* button) override;

private:
    struct Page;
    class DrawAtPositionA;

    void deleteButtonsAndBackground();
    void saveLastContentPos();
    void levelButtonPressed(int index);
    void updateHighlightFlash();
    void drawPositionA();
    bool isReminderDue() const;
    int luaLoadLevel(lua_State* state);

    std::unique_ptr<Page> page;
    std::unique_ptr<BGUI::FancyWindow> frame; // around a map that is smaller than the display

    int numPlayers = 1;
    LevelType levelType = mainPage;
    int lastPlayedLevel = -1;
    LevelMap::Highlight highlight;
    bool isFlashRising = true;
    bool isPageSwitchPending = false;
    std::array<int, 2> savedScrollX = {}; // by level type; only the page last left has one

    ScriptBindings bindings;
};
