/*
 * Shows the logos one after another and then opens the main menu. Becoming visible starts the
 * first logo, and each update advances the current one and calls `moveOn` when it is done or
 * skipped. Input only sets a flag, which the next update takes up, so several releases between two
 * updates skip one logo.
 */
#include "screens/menu/LogoScreens.h"

#include "audio/NewMusicSystem.h"
#include "core/files/Pathnames.h"
#include "gui/HandOver.h"
#include "gui/ScreenNames.h"
#include "gui/input/DEvent.h"
#include "gui/input/Input.h"

#include <utility>

using namespace BGUI;

LogoScreens::LogoScreens()
{
    setName(ScreenName::logoScreens);
    setPixSize(800, 600);
    setAlign(alignCentre, alignCentre);
    setFullScreenContains(true);

    logos[0].setChunkedImage(Pathnames::instance().getGraphics(), "brenmologo");
    logos[0].setPlayIntroMusic(true);
    logos[1].setChunkedImage(Pathnames::instance().getGameFolder(), "distributor_logo");
    for (LogoScreen& logo : logos) {
        logo.setFadeInTime(0.5);
        logo.setShowTime(3);
        logo.setFadeOutTime(0.5);
    }
}

void LogoScreens::messageBecomeVisible()
{
    current = 0;
    isSkipRequested = false;
    logos[current].start();
}

void LogoScreens::messageMouseReleased(int x, int y, int button)
{
    isSkipRequested = true;
    Window::messageMouseReleased(x, y, button);
}

void LogoScreens::messageCallback(DEvent& event)
{
    if (event.type == DEvent::keyReleased)
        isSkipRequested = true;
}

void LogoScreens::updateSelf()
{
    // `exchange` clears the request as it reads it, or the next update would skip again.
    if (std::exchange(isSkipRequested, false) || Input::instance().joyActivateJustPressed())
        moveOn();
    logos[current].update();
    // This tests the logo that is current now. After a skip that is the one just started, which is
    // passed over in the same update if its picture is missing.
    if (logos[current].isDone())
        moveOn();
    Window::updateSelf();
}

void LogoScreens::moveOn()
{
    if (current + 1 < logos.size()) {
        // The old picture is freed before the next is loaded, so just one is held at a time.
        logos[current].stop();
        // The last logo stays done in later updates, so the test of the transition below keeps the
        // hand-over from starting again. Its picture stays until the window becomes invisible.
        logos[++current].start();
    } else if (!getTransition()) {
        transitionToMainMenu();
    }
}

void LogoScreens::transitionToMainMenu()
{
    NewMusicSystem::instance().playSong(NewMusicSystem::menuSong);
    transitionTo(ScreenName::mainMenu);
}

void LogoScreens::transitionToGameWindow()
{
    transitionTo(ScreenName::gameWindow);
}

void LogoScreens::transitionTo(const std::string& screenName)
{
    handOver(*this, screenName, {.out = Transition::instantOut, .seconds = 0, .inSeconds = 0.5});
}

void LogoScreens::draw()
{
    logos[current].draw();
    Window::draw();
}
