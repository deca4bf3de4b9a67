/*
 * Gives each top-level window one shared spelling of its name, so that registering and finding
 * code can't drift apart. Each value is its constant's own name in lower case. The constants are
 * inline, so every source file that includes them refers to the same array. A lookup such as
 * Window::getChild compares the whole string, including case, and returns the first match, so two
 * siblings must not share a name.
 */
#pragma once

// The names of the top-level windows. A screen registers under its name, and others find it by that.
namespace ScreenName {

inline constexpr char logoScreens[] = "logoscreens";
inline constexpr char mainMenu[] = "mainmenu";
inline constexpr char gameWindow[] = "gamewindow";
inline constexpr char levelSelect[] = "levelselect";
inline constexpr char levelLoadingWindow[] = "levelloadingwindow";
inline constexpr char gamePaused[] = "gamepaused";
inline constexpr char splashAd[] = "splashad";
inline constexpr char comicWindow[] = "comicwindow";
inline constexpr char creditsWindow[] = "creditswindow";
inline constexpr char victoryWindow[] = "victorywindow";
inline constexpr char failureWindow[] = "failurewindow";
inline constexpr char entityGallery[] = "entitygallery";
inline constexpr char optionsWindow[] = "optionswindow";
inline constexpr char difficultyWindow[] = "difficultywindow";
// Differs from the name of the confirming window below only by its middle part, so a lookup must
// not shorten either.
inline constexpr char displayWindow[] = "displaywindow";
inline constexpr char soundWindow[] = "soundwindow";
inline constexpr char controlsWindow[] = "controlswindow";
inline constexpr char gameCenterWindow[] = "gamecenterwindow";
inline constexpr char bloodWindow[] = "bloodwindow";
inline constexpr char genericNagScreen[] = "genericnagscreen";
inline constexpr char displayConfirmWindow[] = "displayconfirmwindow";
inline constexpr char enterNameWindow[] = "enternamewindow";
inline constexpr char changePlayerWindow[] = "changeplayerwindow";
inline constexpr char deletePlayerWindow[] = "deleteplayerwindow";
inline constexpr char confirmExitWindow[] = "confirmexitwindow";
inline constexpr char unlockedBonusWindow[] = "unlockedbonuswindow";
// This name and the next three begin alike, but none is a prefix of another, and a comparison of
// whole strings keeps them apart.
inline constexpr char highScoreWindow[] = "highscorewindow";
inline constexpr char highScoreProfileWindow[] = "highscoreprofilewindow";
inline constexpr char highScoreStartWindow[] = "highscorestartwindow";
inline constexpr char highScoreChangeProfileWindow[] = "highscorechangeprofilewindow";
inline constexpr char levelEditor[] = "leveleditor";
inline constexpr char animationEditor[] = "animationeditor";
inline constexpr char skeletonEditor[] = "skeletoneditor";
inline constexpr char elementEntityDefEditor[] = "elemententitydefeditor";
inline constexpr char entityDefEditor[] = "entitydefeditor";

}
