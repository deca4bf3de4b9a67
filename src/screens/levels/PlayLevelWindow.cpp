/*
 * Fills the level start panel and takes the player from it into play. `setLevel` comes first: it
 * lays out the panel for one level, picks the buttons from the saved progress and has the times
 * read. A press then goes through `playAction`, which either loads the level directly with
 * `transitionToLevel` or hands over to the loading window. `transitionToLevel` is static and works
 * on the screen and level it is given, so it needs no panel.
 */
#include "screens/levels/PlayLevelWindow.h"

#include "audio/NewMusicSystem.h"
#include "core/math/Numbers.h"
#include "core/text/Text.h"
#include "gui/HandOver.h"
#include "gui/Manager.h"
#include "gui/ScreenNames.h"
#include "gui/buttons/TextButton.h"
#include "gui/input/GamePad.h"
#include "gui/widgets/Label.h"
#include "gui/widgets/WidgetDrawing.h"
#include "host/Log.h"
#include "play/GameWindow.h"
#include "play/hud/StarDisplay.h"
#include "profile/MidLevelProgress.h"
#include "profile/Options.h"
#include "screens/levels/LevelLoadingWindow.h"
#include "screens/levels/LevelResult.h"
#include "screens/levels/LevelSelect.h"
#include "screens/story/ComicWindow.h"
#include "world/MultiLevel.h"

using namespace BGUI;

namespace {

constexpr int tableWidth = 114;
// Of the 114 pixels of the table this leaves 70 for the times.
constexpr int starsColumnWidth = 44;
constexpr int rowHeight = 20;
constexpr int numRows = 3;

std::string timeText(int milliseconds)
{
    return timeHundredthsToHundredthsDisplay(timeMStoHundredths(milliseconds));
}

// Returns 0 and logs the reason if the level cannot start.
int countSubLevels(const LevelKey& level)
{
    const int count = GameWindow::readNumberOfSubLevels(level.name);
    if (count == 0)
        host::log(host::LogPriority::error, "screens",
                  "the level \"" + level.name + "\" is missing or has no sub-level");
    return count;
}

// A level that names no songs leaves the one that plays.
void playSongOf(const MultiLevel& multiLevel)
{
    NewMusicSystem& music = NewMusicSystem::instance();
    // The list is cleared first, or the songs of the level before would stay allowed.
    music.jukeClearAllowedSongs();
    for (const int song : multiLevel.allowedSongs)
        music.jukeAddAllowedSong(song);
    if (!multiLevel.allowedSongs.empty())
        music.playRandomSong();
}

}

PlayLevelWindow::PlayLevelWindow(Window& underWindow)
    : Dialog("playlevelwindow", 440, 310),
      underWindow(underWindow)
{
    setFullScreenContains(false);
    setAlwaysOnTop(true);
    // Play and continue run the same action. Only restart clears the saved progress before it.
    playButton = &addButton("playlevelwindowplaybutton", Placement::bottomLeft(44, 20), 360,
                            [this] { playAction(); });
    restartButton =
        &addButton("restart", Placement::bottomLeft(20, 20), 198, [this] { restartAction(); });
    continueButton =
        &addButton("continue", Placement::bottomRight(20, 20), 198, [this] { playAction(); });
    bestTimeLabel = &addLabel("", Placement::top(0));
    // The reference makes the loop fill the member array itself. The labels get their places and
    // texts in `setLevel`.
    for (Label*& label : medalTimeLabels) {
        label = &addLabel("", {});
        label->setFont(FontSlot::smaller);
    }
}

int PlayLevelWindow::getTableLeft() const
{
    // For a panel 440 pixels wide this is (440 - 114) / 2 = 163.
    return (getPixWidth() - tableWidth) / 2;
}

int PlayLevelWindow::getRowTop(int row) const
{
    // A row equal to `numRows` is valid too and gives the bottom edge of the table.
    return getTitleLinePosY() + StarDisplay::getStarsHeight() + 34 + row * rowHeight;
}

// A long name takes two lines and moves everything below it.
void PlayLevelWindow::setLevel(const LevelKey& newLevel)
{
    level = newLevel;
    // The title must be set before anything is measured, since `getTitleLinePosY` depends on how
    // many lines it takes.
    setTitle(LevelDefinitions::getLevelDisplayName(level));
    // The table ends 34 + 3 * 20 = 94 pixels below the stars, so 112 of these 206 are left under
    // it for the buttons.
    setPixHeight(getTitleLinePosY() + StarDisplay::getStarsHeight() + 206);
    bestTimeLabel->setPixAlPosY(getTitleLinePosY() + 4);
    for (int row = 0; row < numRows; ++row)
        medalTimeLabels[row]->setPixAlPos(getTableLeft() + starsColumnWidth + 3,
                                          getRowTop(row) + 3);

    // Progress is saved for each difficulty, so the same level may offer play on one and continue
    // on another. Either the play button shows alone or the other two show together.
    const bool canContinue = MidLevelProgress::instance().multiLevelHasSavedProgress(
        Options::instance().getDifficulty(), level);
    playButton->setVisible(!canContinue);
    restartButton->setVisible(canContinue);
    continueButton->setVisible(canContinue);
    updateMedalTimeDisplay();
}

void PlayLevelWindow::updateMedalTimeDisplay()
{
    const LevelResult result(level);
    medal = result.medal;
    // A level that was not completed has no best time to show and gets a dash.
    bestTimeLabel->setText(
        localText("levelselecttimeleft", result.completed ? timeText(result.bestTime) : "-"));
    medalTimeLabels[LevelDefinitions::gold]->setText(timeText(result.goldTime));
    medalTimeLabels[LevelDefinitions::silver]->setText(timeText(result.silverTime));
    medalTimeLabels[LevelDefinitions::bronze]->setText(timeText(result.bronzeTime));
}

void PlayLevelWindow::fadeOut()
{
    startTransition(*this, Transition::opacityOut, 0.2);
    setAlwaysActive(false);
}

// The saved position is kept if the level cannot start.
void PlayLevelWindow::restartAction()
{
    if (countSubLevels(level) == 0)
        return;
    MidLevelProgress::instance().resetLevelProgress(Options::instance().getDifficulty(), level);
    playAction();
}

// A single sub-level loads fast enough to need no message, once the first load of the run is over.
void PlayLevelWindow::playAction()
{
    Manager& manager = Manager::instance();
    manager.recentTouchEvents.clear(); // or play would take this touch for the joystick

    const int subLevels = countSubLevels(level);
    if (subLevels == 0)
        return;

    // `exchange` returns the old value, so this is true just once in a run. It stands after the
    // check above, so a level that cannot start does not use up the first load.
    const bool isFirstLevel = !std::exchange(LevelSelect::loadedLevelSinceGameStart, true);
    // After the first load, a level with one sub-level goes straight to play, while one with three
    // still passes through the loading window.
    if (subLevels == 1 && !isFirstLevel) {
        transitionToLevel(underWindow, level);
    } else if (auto* loading = findScreen<LevelLoadingWindow>(ScreenName::levelLoadingWindow)) {
        loading->setLevel(level, LevelLoadingWindow::From::levelStartPanel);
        handOver(underWindow, *loading,
                 {.out = Transition::waitOut,
                  .in = Transition::opacityIn,
                  .isTogether = true,
                  .onTop = HandOver::next});
        setAlwaysActive(false);
    }
}

bool PlayLevelWindow::transitionToLevel(Window& oldScreen, const LevelKey& level)
{
    auto* play = GameWindow::find();
    auto* comics = findScreen<ComicWindow>(ScreenName::comicWindow);
    // The tests run from left to right and loading comes last, so a missing play window or an
    // empty level ends here before anything is loaded or handed over.
    if (!play || countSubLevels(level) == 0 ||
        !play->loadLevel(level.name, level.numPlayers, level.deadly))
        return false;

    // This has to run before the comic manager is asked, since the answer decides which screen
    // comes next.
    play->runMultiLevelComicStart();
    if (comics && comics->getComicManager().showingComic()) {
        comics->setNextWindow(ComicWindow::Next::gameWindow);
        handOver(oldScreen, *comics, {.onTop = HandOver::leaving});
    } else {
        // Play is resumed here only when no comic opens. Otherwise the comic window is told to go
        // on to the play window.
        play->setPaused(false);
        handOver(oldScreen, *play, {.onTop = HandOver::leaving});
    }
    // The pointer is followed without a test, which relies on the load above having succeeded.
    playSongOf(*play->getMultiLevel());
    return true;
}

void PlayLevelWindow::updateSelf()
{
    Dialog::updateSelf();
    // The pad starts or continues but never restarts. While the screen below is in a transition a
    // press is ignored, so a hand-over that is under way is not started again.
    if (isPadPressedOn(*this) && !underWindow.getTransition())
        playAction();
}

void PlayLevelWindow::drawBetweenWindowAndTransition()
{
    StarDisplay::instance().drawMedal(medal, (getLeft() + getRight()) / 2,
                                      getTop() + getTitleLinePosY() + 24, getOpacity());
    drawMedalTable();
}

void PlayLevelWindow::drawMedalTable()
{
    static const Colour lineColour("bca800");

    const auto drawThickLine = [this](int x1, int y1, int x2, int y2) {
        // The rectangle grows by one pixel on each side. A vertical line at x = 163 then spans 162
        // to 164 instead of having no width.
        fillRect(moved({x1 - 1, y1 - 1, x2 + 1, y2 + 1}, getLeft(), getTop()),
                 faded(lineColour, getOpacity()));
    };
    const int left = getTableLeft();
    const int divider = left + starsColumnWidth;
    // Three rows need four lines, hence the `<=`.
    for (int row = 0; row <= numRows; ++row)
        drawThickLine(left, getRowTop(row), left + tableWidth, getRowTop(row));
    for (const int x : {left, divider, left + tableWidth})
        drawThickLine(x, getRowTop(0), x, getRowTop(numRows));

    // Stars are set from the divider to the left: three in the top row, then two, then one. Each
    // step is the width of a star and one pixel.
    for (int row = 0; row < numRows; ++row)
        for (int i = 1; i <= numRows - row; ++i)
            star.draw(getLeft() + divider - 3 - i * (star.getWidth() + 1),
                      getTop() + getRowTop(row) + 4, grey(1, getOpacity()));
}
