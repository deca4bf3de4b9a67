/*
 * Loads a level behind a full-screen message, in steps that `draw` and `updateSelf` pass to each
 * other through two flags. `setLevel` clears both, `draw` sets `shown` at full opacity, and the
 * next update that finds the screen below hidden sets `started` and loads. A restart from the
 * pause window reloads the existing game window; the other origins go through `PlayLevelWindow`. A
 * failed load ends on a freshly built map.
 */
#include "screens/levels/LevelLoadingWindow.h"

#include "audio/NewMusicSystem.h"
#include "graphics/text/Font.h"
#include "graphics/text/Fonts.h"
#include "gui/HandOver.h"
#include "gui/Manager.h"
#include "gui/ScreenNames.h"
#include "gui/widgets/WidgetDrawing.h"
#include "play/GameWindow.h"
#include "profile/Options.h"
#include "screens/levels/LevelSelect.h"
#include "screens/levels/PlayLevelWindow.h"

#include <algorithm>

using namespace BGUI;

LevelLoadingWindow::LevelLoadingWindow()
{
    setName(ScreenName::levelLoadingWindow);
    setPixSize(Options::instance().getWidth(), Options::instance().getHeight());
    setAlign(alignCentre, alignCentre);
    setFullScreenContains(true);
    setAlwaysOnTop(true);
}

void LevelLoadingWindow::setLevel(const LevelKey& newLevel, From newOrigin)
{
    level = newLevel;
    origin = newOrigin;
    shown = started = false;
}

void LevelLoadingWindow::updateSelf()
{
    Window::updateSelf();
    if (!shown || started)
        return;

    const bool isFromPause = origin == From::pauseWindow;
    const Window* below = Manager::instance().getChild(isFromPause ? ScreenName::gameWindow
                                                                   : ScreenName::levelSelect);
    // Tries again at the next update while that screen is visible. One that does not exist counts
    // as gone.
    if (below && below->isVisible())
        return;

    // Set before the load, so that updates during the fade-out cannot load a second time.
    started = true;
    if (!(isFromPause ? restartFromPause() : PlayLevelWindow::transitionToLevel(*this, level)))
        returnToMap();
}

// This restart shows no comic and keeps the song.
bool LevelLoadingWindow::restartFromPause()
{
    if (Window* pauseWindow = findScreen(ScreenName::gamePaused)) {
        pauseWindow->setVisible(false);
        pauseWindow->setAlwaysActive(false);
    }
    auto* play = GameWindow::find();
    if (!play || !play->loadLevel(level.name, level.numPlayers, level.deadly))
        return false;

    play->setPaused(false);
    handOver(*this, *play, {.onTop = HandOver::leaving});
    return true;
}

void LevelLoadingWindow::returnToMap()
{
    // The order matters: `calculateScreenState` builds the page that `setNextLevelToLastAvailable`
    // then scrolls.
    auto* map = dynamic_cast<LevelSelect*>(handOver(*this, ScreenName::levelSelect));
    if (!map)
        return;
    map->calculateScreenState();
    map->setNextLevelToLastAvailable();
    NewMusicSystem::instance().playSong(NewMusicSystem::menuSong);
}

// The screen below goes before the message comes, which would otherwise cover other words.
void LevelLoadingWindow::draw()
{
    static const Colour textColour("ffeb00");
    // At opacity 0.25 the cover is at 0.5 and the words at 0; at 0.75 they are at 1 and 0.5.
    const double cover = std::min(2 * getOpacity(), 1.0);
    const double message = std::max(2 * getOpacity() - 1, 0.0);

    fillRect({0, 0, Manager::getWidth(), Manager::getHeight()}, grey(0, cover));
    Font& font = *Fonts::instance().getFont(FontSlot::title);
    setColour(font, faded(textColour, message));
    font.drawStringCentered(localText("ingameloading"), 0, Manager::getWidth(),
                            Manager::getHeight() / 2 - font.getHeightPix() / 2);
    // The threshold allows for an opacity that ends slightly short of 1. The flag then holds until
    // the next `setLevel`.
    shown |= getOpacity() > 0.999;
    Window::draw();
}
