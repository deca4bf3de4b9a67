#pragma once

#include "core/Device.h"
#include "core/Singleton.h"

#include <array>
#include <string>
#include <vector>

struct lua_State;

// The player's settings, a few counters that last from run to run, and what the rest of the game
// asks about the device. Setters change memory only: a screen that is done with its changes calls
// writeXML(). The first use reads the file and counts the run, so the size class is set before.
class Options : public BGUI::Singleton<Options> {
public:
    enum ControlMethod : int {
        mouseKeyboard,
        accelerometer,
        touch,
        joystick, // on the screen
        physicalJoystick,
        thrust,
        slide,
        trackpad,
        noControlMethod,
    };

    // False if the file is missing or damaged. A value that the file lacks is kept, except the
    // difficulty, which becomes the easiest.
    bool readXML();
    bool writeXML(); // whether the settings are on disk

    // The game's resolution, in screen pixels. Each start computes it anew and ignores the saved values.
    int getWidth() const { return width; }
    int getHeight() const { return height; }
    int getDepth() const { return depth; }
    bool getWindowed() const { return windowed; }
    void setWidth(int pixels) { width = pixels; }
    void setHeight(int pixels) { height = pixels; }
    void setDepth(int bits) { depth = bits; }
    void setWindowed(bool on) { windowed = on; }
    int getSaveWidth() const { return saveWidth; }
    int getSaveHeight() const { return saveHeight; }
    int getSaveDepth() const { return saveDepth; }
    bool getSaveWindowed() const { return saveWindowed; }
    void setSaveWidth(int pixels) { saveWidth = pixels; }
    void setSaveHeight(int pixels) { saveHeight = pixels; }
    void setSaveDepth(int bits) { saveDepth = bits; }
    void setSaveWindowed(bool on) { saveWindowed = on; }
    int getUseDepth() const { return windowed ? -1 : depth; }
    int getDesktopWidth() const { return desktopWidth; }
    int getDesktopHeight() const { return desktopHeight; }
    void setDefaultResolution();
    static bool validDisplayResolution(int width, int height, bool windowed);
    std::string getWindowTitle() const;

    bool useSmallScreen() const { return width <= 1023 || height < 768; }
    bool useNormalScreen() const { return width >= 1024 && width <= 1365 && height >= 768; }
    bool useWideScreen() const { return width >= 1366 && height >= 768; }

    // One camera's view: the window, or its share of a split one.
    int getGameWidth() const { return gameWidth; }
    int getGameHeight() const { return gameHeight; }
    void setGameWidth(int pixels) { gameWidth = pixels; }
    void setGameHeight(int pixels) { gameHeight = pixels; }

    // Two players always share the screen side by side, the second half upside down. The player's
    // choice is kept all the same.
    bool isSplitScreen() const { return true; }
    bool isSplitScreenVertical() const { return true; }
    bool isSplitScreenUpsideDown() const { return true; }
    bool isSplitScreenHorizontal() const { return false; }
    bool getSaveSplitScreen() const { return saveSplitScreen; }
    bool getSaveSplitScreenHorizontal() const { return saveSplitScreenHorizontal; }
    void setSaveSplitScreen(bool on) { saveSplitScreen = on; }
    void setSaveSplitScreenHorizontal(bool on) { saveSplitScreenHorizontal = on; }
    void setInGameSplitScreenOptionsFromSave() {}

    // The device.
    static bool isIPad() { return BGUI::device.sizeClass == BGUI::SizeClass::tablet; }
    static bool isIPodIPhone() { return !isIPad(); }
    static bool isIPodIPhone40orAbove() { return BGUI::device.sizeClass == BGUI::SizeClass::phone; }
    static bool isIPodIPhone35() { return BGUI::device.sizeClass == BGUI::SizeClass::smallPhone; }
    static bool getDesktopOrAndroidTablet() { return isIPad(); }
    static int getTitleScreenWidth(); // of the main menu's picture; comics have the same size
    static int getTitleScreenHeight() { return isIPad() ? 768 : 640; }
    static int getComicWidth() { return getTitleScreenWidth(); }
    static int getComicHeight() { return getTitleScreenHeight(); }
    bool getProbablyTablet() const { return probablyTablet; } // a drawing tablet was seen
    void setProbablyTablet(bool yes) { probablyTablet = yes; }

    // Counters.
    int getNumRuns() const { return numRuns; } // this one included
    int getNumLevelsPlayed() const { return numLevelsPlayed; }
    void increaseNumLevelsPlayed() { ++numLevelsPlayed; }
    int getNumThreeFingerTapPauses() const { return numThreeFingerTapPauses; } // or by key
    void addNumThreeFingerTapPauses() { ++numThreeFingerTapPauses; }
    double getTotalInGameTime() const { return totalInGameTime; } // seconds
    void incrementTotalInGameTime();                              // by the game step
    void incrementTotalPlayTime() {}                              // the play window counts
    bool getShownUnlockedBonus() const { return shownUnlockedBonus; }
    void setShownUnlockedBonus() { shownUnlockedBonus = true; }
    bool getPlayedCredits() const { return playedCredits; }
    void setPlayedCredits(bool yes) { playedCredits = yes; }
    static bool isHighScoreAvailable(); // whether the game was given a score server

    // Sound, from 0 to 1.
    double getMusicVolume() const { return musicVolume; }
    double getSoundEffectVolume() const { return soundEffectVolume; }
    void setMusicVolume(double volume) { musicVolume = volume; }
    void setSoundEffectVolume(double volume) { soundEffectVolume = volume; }

    // Controls. The method in force depends on the players and on a game pad too.
    int getEffectiveControlMethod() const;
    int getControlMethod() const { return controlMethod; }
    void setControlMethod(int method) { controlMethod = method; }
    int getDefaultControlMethod() const { return defaultControlMethod; }
    static int controlMethodStringToInt(const std::string& name); // accelerometer when unknown
    static std::string controlMethodIntToString(int method);
    bool isThreeFingerTapPauseOnlyMode() const;
    void setNumPlayers(int players) { numPlayers = players; }
    int getTwoPlayerGoo1Control() const { return twoPlayerGoo1Control; }
    int getTwoPlayerGoo2Control() const { return twoPlayerGoo2Control; }
    void setTwoPlayerGoo1Control(int inputDevice) { twoPlayerGoo1Control = inputDevice; }
    void setTwoPlayerGoo2Control(int inputDevice) { twoPlayerGoo2Control = inputDevice; }
    double getMouseSensitivity() const { return mouseSensitivity; }
    void setMouseSensitivity(double sensitivity) { mouseSensitivity = sensitivity; }
    bool isJoystickOn() const { return joystickOn; } // game pads
    void setJoystickOn(bool on) { joystickOn = on; }
    static float getDefaultTiltCalibrationAngle() { return isIPad() ? 30 : 35; }
    double getTiltCalibrationAngle() const { return tiltCalibrationAngle; } // degrees
    void setTiltCalibrationAngle(double degrees) { tiltCalibrationAngle = degrees; }
    double getTiltSensitivity() const { return tiltSensitivity; }
    void setTiltSensitivity(double sensitivity); // clamps to 0..1
    double getJoystickSize() const { return joystickSize; }
    void setJoystickSize(double size); // clamps to 0..1
    bool getJoystickFloating() const { return joystickFloating; }
    void setJoystickFloating(bool on) { joystickFloating = on; }
    double getTrackpadSensitivity() const { return trackpadSensitivity; }
    void setTrackpadSensitivity(double sensitivity) { trackpadSensitivity = sensitivity; }
    bool getAllowAttractToEdible() const { return allowAttractToEdible; }
    void setAllowAttractToEdible(bool on) { allowAttractToEdible = on; }
    void setDefaultOptions(); // of the controls

    // Play and pictures.
    int getDifficulty() const { return difficulty; } // 0 very easy to 4 very hard
    void setDifficulty(int level) { difficulty = level; }
    bool isBloodOn() const { return bloodOn; }
    void setBloodOn(bool on) { bloodOn = on; }
    double getBloodAmount() const { return bloodAmount; }
    void setBloodAmount(double amount) { bloodAmount = amount; }
    bool getHighDetail() const { return highDetail; }
    void setHighDetail(bool on); // a change sets every effect too
    bool getCustomCursor() const { return customCursor; }
    void setCustomCursor(bool on);
    bool getCustomCursorAvailable() const { return true; }

    // Typing this code switches developer mode on and off. An empty code rules the mode out.
    const std::string& getDeveloperCode() const { return developerCode; }
    void setDeveloperCode(const std::string& code) { developerCode = code; }

    // Effects that are switched off on a slow device. A level activates the set for its number of
    // players.
    bool getEffectFrequentAnimationUpdate() const { return effects.frequentAnimationUpdate; }
    bool getEffectLotsOfDebris() const { return effects.lotsOfDebris; }
    bool getEffectLotsOfLightRays() const { return effects.lotsOfLightRays; }
    void activateEffectsSinglePlayer() { effects = singlePlayerEffects; }
    void activateEffectsMultiPlayer() { effects = multiPlayerEffects; }
    void setEffectsBasedOnHighDetail();
    void setSinglePlayerEffectFrequentAnimationUpdate(bool on)
    {
        singlePlayerEffects.frequentAnimationUpdate = on;
    }
    void setSinglePlayerEffectLotsOfDebris(bool on) { singlePlayerEffects.lotsOfDebris = on; }
    void setSinglePlayerEffectLotsOfLightRays(bool on) { singlePlayerEffects.lotsOfLightRays = on; }
    void setMultiPlayerEffectFrequentAnimationUpdate(bool on)
    {
        multiPlayerEffects.frequentAnimationUpdate = on;
    }
    void setMultiPlayerEffectLotsOfDebris(bool on) { multiPlayerEffects.lotsOfDebris = on; }
    void setMultiPlayerEffectLotsOfLightRays(bool on) { multiPlayerEffects.lotsOfLightRays = on; }

    // The installation. Its hash begins the names of the profile files, and is the same everywhere.
    static const std::string& getInstallHash();
    static int getInstallHashDigits() { return 5; }
    void scanForInstallFiles();
    void resetIterateInstallFiles();
    bool hasMoreInstallFiles() const { return nextInstallFileIndex < installFiles.size(); }
    std::string nextInstallFile();
    void checkForInstallTxt() {}
    int getSplitVar1() const { return splitVars[0]; }
    int getSplitVar2() const { return splitVars[1]; }
    int getSplitVar3() const { return splitVars[2]; }
    int getSplitVar4() const { return splitVars[3]; }
    int getSplitVar5() const { return splitVars[4]; }
    std::string getVarString() const; // the split values as the query of a web address
    std::string getCurrentKeyShortVersion() const { return "BG"; }

    void registerScriptFunctions(lua_State* state);
    int luaGetWidth(lua_State* state);
    int luaGetHeight(lua_State* state);
    int luaSetMusicVolume(lua_State* state);
    int luaGetMusicVolume(lua_State* state);
    int luaGetEffectiveControlMethod(lua_State* state);
    int luaGetControlMethod(lua_State* state);
    int luaSetControlMethod(lua_State* state);
    int luaGetCasualControls(lua_State* state);
    int luaIsDownloadable(lua_State* state);
    int luaIsIOS(lua_State* state);
    int luaIsIPad(lua_State* state);
    int luaIsIPhone(lua_State* state);
    int luaIs0_5DeviceByWindowSize(lua_State* state);
    int luaIsThreeFingerTapPauseOnlyMode(lua_State* state);
    int luaIsJapanese(lua_State* state);
    int luaIsInternational(lua_State* state);
    int luaIsFrench(lua_State* state);
    int luaGetGraphicsQuality(lua_State* state);
    int luaSetBloodOn(lua_State* state);
    int luaIsSplitScreen(lua_State* state);
    int luaGetNumLevelsPlayed(lua_State* state);

private:
    friend class BGUI::Singleton<Options>;
    Options();
    ~Options() = default;

    template <class File>
    void describe(File& file);
    struct Effects {
        bool frequentAnimationUpdate = true;
        bool lotsOfDebris = true;
        bool lotsOfLightRays = true;
    };

    void setDisplaySize();

    int desktopWidth;
    int desktopHeight;
    int width = 0;
    int height = 0;
    int depth = 16;
    bool windowed = false;
    int saveWidth = 0;
    int saveHeight = 0;
    int saveDepth = 16;
    bool saveWindowed = false;
    int gameWidth = 0;
    int gameHeight = 0;
    bool saveSplitScreen = false;
    bool saveSplitScreenHorizontal = false;

    int numRuns = 0;
    int numLevelsPlayed = 0;
    int numThreeFingerTapPauses = 0;
    double totalInGameTime = 0;
    bool shownUnlockedBonus = false;
    bool playedCredits = false;
    bool probablyTablet = false;

    double musicVolume = 1;
    double soundEffectVolume = 1;

    int controlMethod = touch;
    int defaultControlMethod = noControlMethod;
    int numPlayers = 1;
    int twoPlayerGoo1Control = 1; // the mouse
    int twoPlayerGoo2Control = 4; // the keyboard
    double mouseSensitivity = 0.5;
    bool joystickOn = false;
    double tiltCalibrationAngle = 0;
    double tiltSensitivity = 0;
    double joystickSize = 0;
    bool joystickFloating = true;
    double trackpadSensitivity = 0.25;
    bool allowAttractToEdible = true;

    int difficulty = 1;
    bool bloodOn = false;
    double bloodAmount = 0.5;
    bool highDetail = true;
    bool customCursor = true;
    std::string developerCode = "wunplax";
    Effects effects;
    Effects singlePlayerEffects;
    Effects multiPlayerEffects;

    std::array<int, 5> randomValues; // drawn at the first run, then kept
    static constexpr std::array<int, 5> splitVars = {13, 11, 11, 11, 11};
    std::vector<std::string> installFiles;
    std::size_t nextInstallFileIndex = 0;
};
