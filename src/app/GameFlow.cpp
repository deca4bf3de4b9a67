#include "app/GameFlow.h"

#include "gui/HandOver.h"
#include "gui/ScreenNames.h"
#include "online/promotion/GenericNagScreen.h"
#include "online/promotion/SiblingGames.h"
#include "online/scores/HighScoreWindow.h"
#include "screens/levels/LevelLoadingWindow.h"
#include "screens/levels/LevelSelect.h"
#include "screens/options/OptionsWindow.h"
#include "screens/story/ComicWindow.h"

namespace {

// Start-up has made every screen before anything is played.
ComicWindow& comicWindow()
{
    return *findScreen<ComicWindow>(ScreenName::comicWindow);
}

}

// After a victory in the highlighted level, the map moves on to the next one. Otherwise it returns to
// the level just played, or from the pause to where it was.
void GameFlow::prepareLevelSelect(From origin)
{
    LevelSelect& map = *findScreen<LevelSelect>(ScreenName::levelSelect);
    map.calculateScreenState();
    if (origin == From::victoryWindow && map.getLastPlayedLevel() == map.getNextLevelIndex())
        map.setLastPlayedLevel(-1);
    if (origin == From::pauseWindow)
        map.chooseNextLevel(); // the player may have changed the difficulty
    else
        map.setNextLevelToLastAvailable();
}

void GameFlow::prepareLoading(const LevelKey& level, From origin)
{
    using Opener = LevelLoadingWindow::From;
    findScreen<LevelLoadingWindow>(ScreenName::levelLoadingWindow)
        ->setLevel(level,
                   origin == From::pauseWindow ? Opener::pauseWindow : Opener::failureWindow);
}

void GameFlow::prepareOptions()
{
    findScreen<OptionsWindow>(ScreenName::optionsWindow)->setFromWindow(FromWindow::pauseWindow);
}

void GameFlow::initActiveComic()
{
    comicWindow().initActiveComic();
}

bool GameFlow::showingComic() const
{
    return comicWindow().getComicManager().showingComic();
}

void GameFlow::prepareEndComic(bool creditsFollow)
{
    using Next = ComicWindow::Next;
    comicWindow().setNextWindow(creditsFollow ? Next::creditsWindow : Next::victoryWindow);
}

void GameFlow::selectOnScoreboard(const LevelKey& level)
{
    findScreen<HighScoreWindow>(ScreenName::highScoreWindow)->setSelectedLevel(level);
}

InstalledProducts GameFlow::getInstalledProducts() const
{
    return getProductsNotToPromote();
}

void GameFlow::preparePromotion(int product, BGUI::Window& afterwards)
{
    GenericNagScreen& promotion = *findScreen<GenericNagScreen>(ScreenName::genericNagScreen);
    promotion.setNagScreenType(product);
    promotion.setMaybeLaterWindow(&afterwards);
}
