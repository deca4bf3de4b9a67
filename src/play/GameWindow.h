#pragma once

#include "ai/PlayerControls.h"
#include "effects/PlayView.h"
#include "effects/particles/ParticleEngine.h"
#include "entities/EntityHost.h"
#include "gui/GameServices.h"
#include "gui/Listener.h"
#include "gui/Window.h"
#include "play/LevelTraits.h"
#include "play/PlayCameras.h"
#include "play/Players.h"
#include "play/SubLevelMove.h"
#include "play/controls/PauseButton.h"
#include "play/controls/ThreeFingerTap.h"
#include "play/controls/VirtualButton.h"
#include "play/controls/VirtualJoystick.h"
#include "play/dialogs/SwitchToTabletWindow.h"
#include "play/dialogs/TipWindow.h"
#include "play/hud/EatenDisplay.h"
#include "play/hud/EatenEntities.h"
#include "play/hud/GooEatWarnings.h"
#include "play/hud/LevelStatus.h"
#include "play/hud/TimerDisplay.h"
#include "play/hud/TutArrowEngine.h"
#include "play/script/GameWindowScripts.h"
#include "profile/LevelKey.h"
#include "scripting/ActiveScripts.h"
#include "world/PlaySession.h"

#include <map>
#include <memory>
#include <span>
#include <string>

class PlayFlow;

// The one play window, reused for every level. It loads a multi-level, runs and draws it, decides
// victory and failure and hands over to the end windows. Lower modules reach it through the
// interfaces that it implements, for which it registers itself while it lives.
//
// A level stays loaded until the next loadLevel. Before the first one, and after one that failed,
// there is no level, no camera and no player.
class GameWindow final : public BGUI::Window,
                         public BGUI::Listener,
                         public BGUI::RunningPlay,
                         public PlaySession,
                         public PlayView,
                         public EntityHost,
                         public PlayerControls {
public:
    explicit GameWindow(PlayFlow& flow);
    ~GameWindow() override;

    static GameWindow* find(); // the screen of this class, or null
    PlayFlow& getFlow() const { return flow; }

    // ---- Loading (GameWindowLoading.cpp)

    // Starts a multi-level, at its saved position if there is one. Returns false if it cannot be
    // played; the player's progress is then untouched. The caller shows the window and unpauses it.
    [[nodiscard]] bool loadLevel(std::string name, int playerCount, bool deadlyMode);
    void finish(); // ends the level: its players, cameras and sub-levels
    static int readNumberOfSubLevels(const std::string& name); // 0 if the file does not load

    // Each calls the script function that the multi-level names for it, if any.
    void runMultiLevelComicStart();
    void runMultiLevelComicEnd();
    void rerunMultiLevelTipScript();

    // ---- Sub-levels. Neither does anything without such a later sub-level.

    void nextInMultiLevel(const SubLevelMove::Settings& settings = {});
    bool startOnSubLevel(const std::string& name);

    // ---- The level being played

    Level* getLevel() const;
    MultiLevel* getMultiLevel() const override { return multiLevel.get(); }
    std::string getLevelFilename() const;
    const std::string& getMultiLevelFilename() const { return levelKey.name; }
    const LevelKey& getLevelKey() const { return levelKey; }
    int getNumPlayers() const { return levelKey.numPlayers; }
    void setNumPlayers(int count) { levelKey.numPlayers = count; } // creates no creature
    bool getDeadly() const { return levelKey.deadly; }
    void setDeadly(bool on) { levelKey.deadly = on; }
    bool getEffectDeadly() const override;
    int getDifficulty() const { return difficulty; }
    void setDifficulty(int newDifficulty) { difficulty = newDifficulty; }
    bool getCheated() const { return run.cheated; }
    void setCheated(bool on) override { run.cheated = on; }
    bool hasCreditsAtEndOfLevel() const;
    bool isSameLevelAgain() const { return run.isSameLevelAgain; } // as the last one played
    WorldBox getLevelExtents() const; // the edges of the sub-level; all 0 without one

    // Seconds. The level and sub-level times stop at a victory.
    double getGameTime() const override { return run.gameTime; }
    double getLevelTime() const { return run.levelTime; }
    void setLevelTime(double seconds) { run.levelTime = seconds; }
    double getSubLevelTime() const override { return run.subLevelTime; }
    double getTimeLeft() const; // until the level's time limit, which ends nothing

    // ---- What scripts switch. Each is reset when a level is loaded.

    bool getAllowAirControl() const override { return run.allowAirControl; }
    void setAllowAirControl(bool on) { run.allowAirControl = on; }
    void resetAllowAirControl() { setAllowAirControl(false); }
    bool getOverridePlayerEating() const override { return run.overridePlayerEating; }
    void setOverridePlayerEating(bool on) { run.overridePlayerEating = on; }
    bool getDrawAirParticles() const override { return run.drawAirParticles; }
    void setDrawAirParticles(bool on) { run.drawAirParticles = on; }

    // The areas of entities that scripts will still create. They count as food that is left.
    void addScriptedEntityEmitting(const std::string& key, double area);
    void removeScriptedEntityEmitting(const std::string& key);
    double getSmallestScriptedEntityEmitting() const; // the largest double when there is none

    // ---- Players, growth and damage (GameWindow.cpp)

    int getNumZodiDeds() const override { return players.size(); }
    std::shared_ptr<ElementEntity> getZodiDed(int player) const override;
    int getGooIndex(const ElementEntity* creature) const override;
    BGUI::Vector2d getClosestGooPos(const BGUI::Vector2d& point) const override;
    BGUI::Vector2d getAverageGooPos() const { return getAverageElementPos(players.all()); }
    const HelperArrow* getEntityHelperArrow(const ElementEntity& creature) const; // may be null
    std::optional<BGUI::Vector2d> getEyeBallTarget(const ElementEntity& creature) const override;
    void updateZodiDedMouthAnimations();

    double getGrowthRate() const override;
    double getPlayerGrowthRate(double eaterArea) const override;
    double getDifficultyDamageMult() const override;
    void setSinglePlayerGrowthTracker(double area) override { players.singlePlayerArea = area; }
    void addSinglePlayerGrowth(double area) override { players.singlePlayerArea += area; }
    void removeSinglePlayerGrowth(const ElementEntity& attacker) override;
    void playerTookDamage(double fraction, ElementEntity& player) override;
    void gooAteEntity(int player, const std::shared_ptr<ElementEntity>& eaten) override;
    void addSpecialEntityEaten() override;
    void addDeadlyWarning(ElementEntity& entity) override;
    std::shared_ptr<ElementEntity> shoot(ElementEntity& shooter, const std::string& definitionName,
                                         Level& level, int layer, int drawPriority,
                                         const BGUI::Vector2d& pos, double angle, double width,
                                         double speed) override;

    // ---- Pause, tips and input (GameWindowInput.cpp). Play stands still while paused or in a tip.

    void setPauseTransition(); // opens the pause window, if play may pause now
    void setPaused(bool on);   // without any window
    bool isPaused() const { return paused; }
    void notifyComingFromPauseWindow();
    bool mouseDownInPauseButton() const
    {
        return pauseButton.isVisible() && pauseButton.isMouseDownIn();
    }

    TipWindow& getTipWindow() { return tipWindow; }
    void activateTipWindow(); // slides it in with the texts that it has
    bool isTipVisible() const { return tipVisible; }
    void setTipVisible(bool on) { tipVisible = on; }
    SwitchToTabletWindow& getSwitchToTabletWindow() { return switchToTabletWindow; }

    VirtualJoystick& getVirtualJoystick() { return virtualJoystick; }
    VirtualButton& getVirtualBoost() { return virtualBoost; }
    BGUI::Vector2d getJoystickPos() const override;
    bool isBoostButtonDown() const override { return virtualBoost.isDown(); }
    bool usingAutoBoostControl() const;

    // For how many seconds each device has steered, in this level and in the one before.
    void addUsingMouseTime() override;
    void addUsingKeyboardTime() override;
    void addUsingGamepadTime() override;
    double getUsingMouseTime() const { return run.usage.mouse; }
    double getUsingKeyboardTime() const { return run.usage.keyboard; }
    double getUsingGamepadTime() const { return run.usage.gamepad; }
    double getLastLevelUsingMouseTime() const { return lastLevelUsage.mouse; }
    double getLastLevelUsingKeyboardTime() const { return lastLevelUsage.keyboard; }
    double getLastLevelUsingGamepadTime() const { return lastLevelUsage.gamepad; }
    double getTimeSinceUsingKeyboard() const { return timeSinceUsingKeyboard; }
    double getTimeSinceUsingGamepad() const { return timeSinceUsingGamepad; }

    // ---- Victory and failure (GameWindowOutcome.cpp)

    bool isWon() const { return run.victoryAchieved; }
    bool isLost() const { return run.failed; }
    bool isOver() const { return isWon() || isLost(); }      // nothing may keep the end screen away
    bool checkVictoryAchieved() const;                       // by special entities
    void resetMidLevelProgress(bool save, int ofDifficulty); // forgets the saved position
    void resetLastSmallerEntityCheck() { run.smallerEntityCheckTimer = 0; }
    void timeLeftTickSound(double timeLeft, double previousTimeLeft) const;

    // ---- Views and displays

    const PlayCameras& getCameras() const { return cameras; }
    int getNumCameras() const override { return cameras.size(); }
    const SpriteCamera* getSpriteCamera(int index) const override; // camera 0 for any other index
    double getMinZoomOut() const { return cameras.getMinZoomOut(); }
    double getMaxZoomOut() const override { return cameras.getMaxZoomOut(); }
    const SpriteCamera* getPlayerCamera(const ElementEntity& player) const override;
    std::optional<BGUI::Vector2d> toPlayerView(const ElementEntity& player,
                                               const BGUI::Vector2d& start,
                                               const BGUI::Vector2d& point) const override;

    ParticleEngine& getParticleEngine() override { return particleEngine; }
    ParticleEngine& getAdditiveParticleEngine() override { return additiveParticleEngine; }
    TutArrowEngine& getTutArrowEngine() { return tutArrowEngine; }
    const GooEatWarnings& getGooEatWarnings() const { return gooEatWarnings; }
    EatenEntities& getEatenEntities() { return eatenEntities; }

    // ---- The window

    void updateSelf() override;
    void draw() override;
    void drawBetweenWindowAndTransition() override;
    void messageCallback(BGUI::DEvent& event) override;
    void transitionFinished(bool isIn) override;
    void buttonReleased(BGUI::Button* button) override;

private:
    struct DeviceUsage { // seconds
        double mouse = 0;
        double keyboard = 0;
        double gamepad = 0;
    };

    enum class Ending { none, comic, credits };

    // All that begins anew with each level. Times are seconds.
    struct Run {
        double gameTime = 0;
        double levelTime = 0;
        double subLevelTime = 0;
        std::optional<double> timeLimit; // only the built-in levels have one
        bool cheated = false;
        bool isSameLevelAgain = false;
        DeviceUsage usage;

        int specialsEaten = 0;
        int specialsEatenThisSubLevel = 0;
        double deadTime = 0;                // for how long a player has been dead
        double smallerEntityCheckTimer = 0; // since the last meal or search for food
        bool victoryAchieved = false;
        double victoryTime = 0;
        int resultMilliseconds = 0;
        bool isRecord = false;
        bool failed = false;
        double failureTime = 0;
        Ending pendingEnding = Ending::none; // what follows the running out transition

        BoostNeed boostNeed = BoostNeed::none; // of the sub-level
        bool boostTipShown = false;
        double boostTipTimer = longAgo;

        bool allowAirControl = false;
        bool overridePlayerEating = false;
        bool drawAirParticles = true;
        std::map<std::string, double> scriptedEntitiesEmitting;
    };

    static constexpr double longAgo = 1000; // seconds
    static constexpr int particleCapacity = 300;

    // Loading
    bool loadMultiLevel(const LevelKey& key);
    void resetForLevel();
    void setControlOpacity();
    void setUpDisplays();
    void resumeSavedPosition();
    void beginSubLevel();
    void runComic(const std::string& function);
    void setSlowDeviceVars();

    // The frame (GameWindowFrame.cpp)
    void updateTabletPrompt();
    bool isInterrupted() const;
    bool mustPauseByItself() const;
    void updatePlay();
    void advanceClocks();
    void updateDisplays();
    void updatePauseButtonVisibility();
    void checkBoostRequiredTip();

    // Input
    void routeTouch(const BGUI::DEvent& event);
    void touchOnScreenControls(const BGUI::DEvent& event);
    void pauseForPlayer();
    void checkPauseTriggers();

    // Outcome
    void checkTriggers();
    void reachTrigger(bool mayWin);
    void updateOutcome();
    void win();
    void saveResult();
    bool checkFailedLevel();
    bool checkSmallerEntityFailed();
    void openEndScreen();
    void leaveForVictory();
    void setVictoryVars();
    void addMealsToTotals(std::span<const EatenCount> meals);
    void openEnding();

    // Drawing (GameWindowDrawing.cpp)
    void drawOneView();
    void drawSplitScreen();
    void drawWorld(int view, const SpriteToScreen& mapping);

    // For the toolkit and for levels.
    void pausePlay() override { setPauseTransition(); }
    bool isPlayPaused() const override { return paused; }
    void deviceSpeedChanged() override { setSlowDeviceVars(); }
    void drawTutArrows(const SpriteToScreen& mapping) override;
    void drawParticles(const SpriteToScreen& mapping) override;
    BGUI::Colour getLevelAverageBackgroundColour(const std::string& name) const override;
    bool isReallySlowUpdateLevel(const std::string& name) const override;
    bool isReallyReallySlowUpdateLevel(const std::string& name) const override;

    PlayFlow& flow;

    LevelKey levelKey;
    int difficulty = 1;
    std::unique_ptr<MultiLevel> multiLevel;
    Players players;
    PlayCameras cameras;
    SubLevelMove move;
    Run run;

    bool paused = false;
    bool tipVisible = false;
    DeviceUsage lastLevelUsage;
    double timeSinceUsingKeyboard = longAgo;
    double timeSinceUsingGamepad = longAgo;

    EatenEntities eatenEntities;
    EatenDisplay eatenDisplay{*this};
    LevelStatus levelStatus;
    TimerDisplay timerDisplay;
    GooEatWarnings gooEatWarnings;
    TutArrowEngine tutArrowEngine;
    int drawnView = 0; // whose picture is being drawn
    ParticleEngine particleEngine{particleCapacity};
    ParticleEngine additiveParticleEngine{particleCapacity, true};

    TipWindow tipWindow{*this};
    SwitchToTabletWindow switchToTabletWindow;
    PauseButton pauseButton;
    ThreeFingerTap threeFingerTap;
    VirtualJoystick virtualJoystick;
    VirtualButton virtualBoost;

    ActiveScripts activeScripts;
    GameWindowScripts scriptFunctions{*this};
};
