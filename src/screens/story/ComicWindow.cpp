/*
 * Leads the reader through the queued comics. The button and the game pad both end in
 * continueComic, which tries the next panel, then the next comic, and then leaves for the screen
 * held in nextWindow. The constructor builds one of two layouts, and the other methods tell them
 * apart by whether scrollArea is null. The page is no child window: draw paints it at the origin
 * of the content window's children, so it moves with the scrolling, and the child windows are
 * drawn over it.
 */
#include "screens/story/ComicWindow.h"

#include "audio/NewMusicSystem.h"
#include "core/time/Timer.h"
#include "gui/HandOver.h"
#include "gui/Manager.h"
#include "gui/ScreenNames.h"
#include "gui/input/GamePad.h"
#include "gui/scrolling/TouchScrollArea.h"
#include "gui/widgets/Dialog.h"
#include "gui/widgets/WidgetDrawing.h"
#include "play/GameWindow.h"
#include "profile/Options.h"

#include <algorithm>
#include <cmath>

using namespace BGUI;

ComicWindow::ComicWindow()
{
    constexpr int leastMargin = 15;

    setName(ScreenName::comicWindow);
    setAlign(alignCentre, alignCentre);
    setFullScreenContains(true);

    const int width = Options::instance().getWidth();
    const int height = Options::instance().getHeight();
    if (Options::isIPad()) {
        setPixSize(Options::getComicWidth(), Options::getComicHeight());
        content = std::make_unique<Window>();
        content->setPixSize(width, height);
        content->setNeverContains(true); // or no part of the page could show its tag
        Placement::bottomRight(10, 10).apply(nextButton);
        nextButton.setPixWidth(200);
    } else {
        // The wider of margin and inset wins on each side: insets of 0 and 44 give margins of 15
        // and 44.
        const int left = std::max(leastMargin, Manager::getSafeAreaInsetLeftRender());
        const int right = std::max(leastMargin, Manager::getSafeAreaInsetRightRender());
        setPixSize(width, height);
        // content owns the scroll area and scrollArea only borrows it, so the two have to be
        // replaced together.
        content.reset(scrollArea = new TouchScrollArea);
        scrollArea->setPixSize(width - left - right, height);
        scrollArea->setPixAlPos(left, 0);
        scrollArea->setContentSize(2730, 640);
        scrollArea->setHasScrollingIndicators(true, 0.6f, 120);
        Placement::bottomRight(right, 20).apply(nextButton);
        nextButton.setPixWidth(250);
    }
    addWindow(content.get());

    nextButton.setName("nextcomic");
    nextButton.setText(localText("nextcomic"));
    nextButton.setAlwaysOnTop(true);
    nextButton.setListener(this);
    addWindow(&nextButton);
}

ComicWindow::~ComicWindow() = default;

void ComicWindow::messageBecomeVisible()
{
    if (!scrollArea)
        return;
    scrollArea->setContentPosXImmediate(0);
    // updateSelf turns this into "Continue" once the far right has been reached. It stays so for
    // the comics that follow, until the window is shown again.
    nextButton.setText("Skip");
}

// Without snap points the next page keeps the scroll position of the last.
void ComicWindow::initActiveComic()
{
    const Comic* comic = comics.getActiveComic();
    if (!scrollArea || !comic)
        return;
    if (scrollArea->getNumSnapPoints() > 0)
        scrollArea->clearSnapPoints();
    for (const SnapPoint& point : comic->snapPoints)
        scrollArea->addSnapPoint(point.x, point.y);
    scrollArea->setSnapPointImmediate(0);
}

void ComicWindow::continueComic()
{
    // On a phone a press first uses up the snap points of the page. On a tablet this is false at
    // once, so each press turns a page.
    if (snapToNextPanel())
        return;
    comics.nextComic();
    if (comics.showingComic())
        initActiveComic();
    else
        exitComicWindow();
}

// Glides on by about one screen: at least one snap point, and at most two.
bool ComicWindow::snapToNextPanel()
{
    if (!scrollArea)
        return false;
    // With four snap points last is 3, so at index 3 there is nowhere left to glide and the caller
    // turns the page. Without snap points last is -1, which ends here too.
    const int current = scrollArea->getCurrentSnapPointIndex();
    const int last = scrollArea->getNumSnapPoints() - 1;
    if (current < 0 || current >= last)
        return false;

    const auto xOf = [this](int index) {
        int x = 0, y = 0;
        scrollArea->getSnapPoint(index, x, y);
        return x;
    };
    // How many pixels the glide to a snap point would differ from one window width, whether too
    // short or too long.
    const auto miss = [&](int index) {
        return std::abs(xOf(index) - xOf(current) - getPixWidth());
    };
    // With a width of 1000 and points at 0, 400 and 900, the misses are 600 and 100, so two are
    // taken. With points at 0, 700 and 1500 they are 300 and 500, so one is. A tie takes one. The
    // range test comes first, so that no point past the last is asked for.
    const bool takesTwo = current + 2 <= last && miss(current + 2) < miss(current + 1);
    scrollArea->setForceSnapPoint(current + (takesTwo ? 2 : 1));
    return true;
}

void ComicWindow::exitComicWindow()
{
    Input::instance().endCheckingForTabletComputer();
    switch (nextWindow) {
    case Next::gameWindow:
        goToGameWindow();
        break;
    case Next::victoryWindow:
        handOver(*this, ScreenName::victoryWindow,
                 {.secondIn = Transition::slideIn, .seconds = 0.5});
        break;
    case Next::creditsWindow:
        handOver(*this, ScreenName::creditsWindow, {.seconds = 0.5, .inSeconds = 1});
        NewMusicSystem::instance().playSong(NewMusicSystem::endingSong);
        break;
    }
}

// The comic fades out over the running level.
void ComicWindow::goToGameWindow()
{
    // Without a play window nothing is handed over, and the comic stays up.
    auto* play = GameWindow::find();
    if (!play)
        return;
    play->setPaused(false);
    handOver(*this, *play,
             {.out = Transition::opacityOut,
              .in = HandOver::stays,
              .seconds = 0.5,
              .onTop = HandOver::leaving});
    play->setVisible(true);
}

void ComicWindow::goToMainMenu()
{
    handOver(*this, ScreenName::mainMenu, {.seconds = 0.3});
}

void ComicWindow::tellPointer(int x, int y)
{
    // The page gets the position relative to this window, and is told whether a child such as the
    // button lies under the pointer.
    if (Comic* comic = comics.getActiveComic())
        comic->messageMousePos(x - getLeft(), y - getTop(), someChildContains(x, y));
}

void ComicWindow::messageMouseMove(int x, int y, int button, bool moved)
{
    tellPointer(x, y);
    Window::messageMouseMove(x, y, button, moved);
}

void ComicWindow::messageMouseDrag(int x, int y, int button, bool moved)
{
    tellPointer(x, y);
    Window::messageMouseDrag(x, y, button, moved);
}

void ComicWindow::messageMousePressed(int x, int y, int button)
{
    // Only presses that miss the button count towards the arrow. The count starts again whenever
    // the window is activated.
    if (!nextButton.contains(x - getLeft(), y - getTop()))
        ++pressesOutside;
    Window::messageMousePressed(x, y, button);
}

void ComicWindow::messageActivate()
{
    pressesOutside = 0;
    hintTime = 0;
}

void ComicWindow::updateSelf()
{
    Window::updateSelf();
    if (scrollArea && scrollArea->isAtFarRight())
        nextButton.setText("Continue");
    if (isPadPressedOn(*this))
        continueComic();
    // Until the second stray press hintTime stays at 0, which keeps the arrow invisible. On a
    // phone it never starts, since pressing beside the button is how the page is dragged.
    if (!scrollArea && pressesOutside >= 2)
        hintTime += Timer::dt;
}

void ComicWindow::draw()
{
    constexpr double pulseSeconds = 0.5;

    fillRect({0, 0, Manager::getWidth(), Manager::getHeight()}, grey(1, getOpacity()));
    comics.draw(content->getChildsParentAbsX(), content->getChildsParentAbsY(), getOpacity());

    // Rises from 0 to 1 and falls back every half second: a hintTime of 0.125 gives 0.5, 0.25
    // gives 1, and 0.4 leaves a remainder of -0.1 and so gives 0.4.
    const double pulse = std::abs(std::remainder(hintTime, pulseSeconds)) * 2 / pulseSeconds;
    // The arrow ends where the button begins, with its middle level with the button's.
    arrow.draw(nextButton.getLeft() - arrow.getWidth(),
               (nextButton.getTop() + nextButton.getBottom() - arrow.getHeight()) / 2,
               faded(Colour(1, 0, 0, 1), pulse * getOpacity()));
    Window::draw();
}
