/*
 * Looks at the game from outside after a frame and names the first fault it sees, or returns an
 * empty text. Faults of the screens have to last for several frames in a row, since a change of
 * screens may pass through odd states; faults of the players are reported at once. The count of
 * frames lives in the object, so one Inspector has to follow the game frame by frame.
 */
#include "soak/Inspector.h"

#include <algorithm>
#include <cmath>

namespace soak {

namespace {

// Each of these takes the place of the others; the rest are dialogs above one of them.
constexpr const char* fullScreens[] = {ScreenName::mainMenu,      ScreenName::levelSelect,
                                       ScreenName::gameWindow,    ScreenName::comicWindow,
                                       ScreenName::creditsWindow, ScreenName::victoryWindow,
                                       ScreenName::failureWindow, ScreenName::optionsWindow};

}

// While one screen gives way to another, any mix of them may be in sight.
std::string Inspector::findFault()
{
    constexpr int settlingFrames = 10;

    const bool isChanging = std::ranges::any_of(game.root().getChildren(), [](const auto* screen) {
        return screen->isVisible() && screen->getTransition();
    });
    const std::string fault = isChanging ? "" : findFaultOfScreens();
    // A transition or one good frame starts the count afresh. With a limit of 10, a fault is
    // reported in its eleventh frame in a row.
    framesWithFault = fault.empty() ? 0 : framesWithFault + 1;
    return framesWithFault > settlingFrames ? fault : findFaultOfPlayers();
}

std::string Inspector::getVisibleScreens() const
{
    std::string names;
    for (const BGUI::Window* screen : game.root().getChildren()) {
        if (screen->isVisible() && !screen->getName().empty())
            names += " " + screen->getName();
    }
    return names;
}

std::string Inspector::findFaultOfScreens() const
{
    const auto isVisible = [&](const char* name) { return game.screen(name).isVisible(); };
    const GameWindow& play = game.window();

    if (getVisibleScreens().empty())
        return game.manager().isExiting() ? "" : "no screen is in sight";
    if (isVisible(ScreenName::levelLoadingWindow))
        return "the loading window stays";
    if (std::ranges::count_if(fullScreens, isVisible) > 1)
        return "two screens lie over each other";
    // The pause window must be visible exactly when play is both visible and paused, so a mismatch
    // either way is a fault.
    if (isVisible(ScreenName::gamePaused) != (play.isVisible() && play.isPaused()))
        return "the pause window and play disagree";
    return {};
}

std::string Inspector::findFaultOfPlayers() const
{
    for (int i = 0; i < game.window().getNumZodiDeds(); ++i) {
        const ElementEntity& player = game.player(i);
        // One sum is enough to test the three values, as an infinite or undefined part makes the
        // whole sum infinite or undefined.
        if (!std::isfinite(player.getPos().getR() + player.getVel().getR() +
                           player.getActualArea()))
            return "a player's place, speed or size is not a number";
    }
    return {};
}

}
