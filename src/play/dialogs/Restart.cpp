/*
 * Starts the current level again, either by way of the loading window or on the spot. Callers try
 * the first way and fall back on the second when it returns false.
 */
#include "play/dialogs/Restart.h"

#include "gui/HandOver.h"
#include "gui/ScreenNames.h"
#include "play/GameWindow.h"
#include "profile/Options.h"

using BGUI::Transition;

bool restartThroughLoadingWindow(GameWindow& play, BGUI::Window& leaving, PlayFlow::From origin)
{
    if (GameWindow::readNumberOfSubLevels(play.getMultiLevelFilename()) <= 1)
        return false;

    // Looked up before any progress is reset, so that a false result leaves the play window as it
    // was.
    BGUI::Window* loading = findScreen(ScreenName::levelLoadingWindow);
    if (!loading)
        return false;

    // The difficulty may have been changed since the level began, and the new one may have a saved position.
    play.resetMidLevelProgress(true, Options::instance().getDifficulty());
    // The loading window needs the level and the origin before it is brought up.
    play.getFlow().prepareLoading(play.getLevelKey(), origin);
    handOver(leaving, *loading,
             {.out = Transition::waitOut,
              .in = Transition::opacityIn,
              .isTogether = true,
              .onTop = HandOver::next});
    return true;
}

bool restartInPlace(GameWindow& play)
{
    if (!play.loadLevel(play.getMultiLevelFilename(), play.getNumPlayers(), play.getDeadly()))
        return false;
    play.setPaused(false);
    return true;
}
