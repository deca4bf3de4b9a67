/*
 * Runs the level map screen, whose contents live in a `Page` that `calculateScreenState` builds
 * and a finished fade-out drops. Released buttons open the start panel, lead to the main menu or
 * begin the change of page. That change waits for `transitionFinished`, which swaps the page once
 * the screen has faded out and then fades it in again. `chooseNextLevel` picks what pulses,
 * `updateSelf` moves the pulse, and `drawPositionA` hands it to the map.
 */
#include "screens/levels/LevelSelect.h"

#include "core/time/Timer.h"
#include "graphics/images/ImageMaps.h"
#include "gui/HandOver.h"
#include "gui/Manager.h"
#include "gui/ScreenNames.h"
#include "gui/buttons/TextButton.h"
#include "gui/input/GamePad.h"
#include "gui/widgets/WidgetDrawing.h"
#include "profile/LevelProgress.h"
#include "profile/Options.h"
#include "screens/levels/FlashingLevelReminder.h"
#include "screens/levels/PlayLevelWindow.h"
#include "screens/menu/OutsideFrame.h"
#include "scripting/ConsolePrompt.h"

#include <algorithm>

using namespace BGUI;

// Draws the path and the buttons at their place among the children: above the map's picture, and
// below the back button and the dialogs.
class LevelSelect::DrawAtPositionA : public Window {
public:
    explicit DrawAtPositionA(LevelSelect& owner) : owner(owner) { setNeverContains(true); }
    void draw() override { owner.drawPositionA(); }

private:
    LevelSelect& owner;
};

// What is rebuilt together. Members are destroyed in reverse order, so the map, declared first,
// outlives the window that draws it.
struct LevelSelect::Page {
    explicit Page(LevelSelect& owner)
        : map(owner, owner, owner.numPlayers, owner.levelType == bonusPage),
          mapDrawer(owner),
          panel(owner)
    {
        const int bottom = Manager::getInGameSafeBottom();
        const Placement place = Options::isIPodIPhone()
                                    ? Placement::bottomLeft(Manager::getInGameSafeLeft(), bottom)
                                    : Placement::bottomRight(Manager::getInGameSafeRight(), bottom);
        place.apply(backButton);
        backButton.setName("levelselectbackbutton");
        backButton.setText(localText("levelselectbackbutton"));
        backButton.setTooltip(true, localText("levelselectbackbuttontip"));
        backButton.setPixWidth(240);
        backButton.setAlwaysOnTop(true);
        backButton.setListener(&owner);

        // The map has already added its picture to the owner in its own constructor, so the drawer
        // comes after it. The order of these calls sets the place of each window among the
        // children.
        owner.addWindow(&mapDrawer);
        owner.addWindow(&backButton);
        owner.addWindow(&panel);
        owner.addWindow(&reminder);
    }

    LevelMap map;
    DrawAtPositionA mapDrawer;
    TextButton backButton{TextButton::normal};
    PlayLevelWindow panel;
    FlashingLevelReminder reminder;
};

LevelSelect::LevelSelect()
{
    setName(ScreenName::levelSelect);
    setAlign(alignCentre, alignCentre);

    const Options& options = Options::instance();
    if (Options::isIPodIPhone())
        setPixSize(options.getWidth(), options.getHeight());
    else
        setPixSize(Options::getTitleScreenWidth(), Options::getTitleScreenHeight());
    // Only a title screen that differs in size from the display gets a frame, which is why
    // `drawPositionA` tests for one.
    if (getPixWidth() != options.getWidth() || getPixHeight() != options.getHeight())
        frame = addOutsideFrame(*this);

    loadedLevelSinceGameStart = false;
    bindings.add("loadLevel", *this, &LevelSelect::luaLoadLevel);
}

LevelSelect::~LevelSelect() = default;

void LevelSelect::calculateScreenState()
{
    // Has to come before the new page, whose construction reads the progress for medals and locks.
    LevelProgress::instance().calcLevelCompletionStats();
    // Without this, the new page would be built and added while the old one was still attached to
    // the screen.
    deleteButtonsAndBackground();
    page = std::make_unique<Page>(*this);
    // The exchange empties the saved positions, so each is restored once; a page without one
    // starts at 0.
    page->map.setScrollX(std::exchange(savedScrollX, {})[levelType]);
}

void LevelSelect::deleteButtonsAndBackground()
{
    page.reset();
    // Runs after the reset, when the page no longer holds its images.
    ImageMaps::instance().loadUnloadNeeded();
}

void LevelSelect::saveLastContentPos()
{
    // Clears the other page's position as well, so only the page being left has one.
    savedScrollX = {};
    if (page)
        savedScrollX[levelType] = page->map.getScrollX();
}

void LevelSelect::chooseNextLevel()
{
    if (!page)
        return;

    LevelProgress& progress = LevelProgress::instance();
    const int difficulty = Options::instance().getDifficulty();
    const bool isMainPage = levelType == mainPage;
    // This is -1 on the bonus page and when all main levels are completed. Only in the second case
    // can the highlight go to the bonus button, and then only until a first bonus game is
    // completed at this difficulty and number of players.
    highlight.level = isMainPage ? page->map.getFirstUnfinished() : -1;
    highlight.isOnBonusButton = isMainPage && highlight.level < 0 &&
                                progress.getCompletedMainGame(difficulty, numPlayers) &&
                                !progress.getAnyCompletedBonusGame(difficulty, numPlayers);
}

void LevelSelect::setNextLevelToLastAvailable()
{
    chooseNextLevel();
    // The level played last goes before the next one to play. If both are -1, the restored scroll
    // position stays.
    if (page)
        page->map.centreOn(lastPlayedLevel >= 0 ? lastPlayedLevel : highlight.level);
}

void LevelSelect::setNextLevelIndex(int index)
{
    highlight.level = index;
    if (page)
        page->map.centreOn(index);
}

const LevelMap* LevelSelect::getMap() const
{
    return page ? &page->map : nullptr;
}

bool LevelSelect::getLevelButtonAvailable(const std::string& name) const
{
    // A missing page, an unknown name and a closed level all give false.
    const LevelButton* level = page ? page->map.findLevel(name) : nullptr;
    return level && level->button->isEnabled();
}

void LevelSelect::buttonReleased(Button* button)
{
    // `page` needs no test here, as the buttons that report to this screen are part of it.
    if (button == &page->backButton) {
        handOver(*this, ScreenName::mainMenu, {.onTop = HandOver::next});
    } else if (button == &page->map.getBonusButton()) {
        pushBonusButton();
    } else {
        const auto& levels = page->map.getLevels();
        // A button that is not found gives the size of the list as its index, which
        // `levelButtonPressed` ignores.
        const auto level = std::ranges::find(
            levels, button, [](const LevelButton& entry) { return entry.button.get(); });
        levelButtonPressed(static_cast<int>(level - levels.begin()));
    }
}

void LevelSelect::pushBonusButton()
{
    startTransition(*this, Transition::colourOut, 0.25);
    // Only notes the change: the page is still drawn during the fade, and the button being handled
    // belongs to it.
    isPageSwitchPending = true;
    // The index counts the levels of the page being left and would mean another level on the next
    // one.
    lastPlayedLevel = -1;
}

void LevelSelect::levelButtonPressed(int index)
{
    const auto& levels = page->map.getLevels();
    // The game pad passes the highlight on unchecked, so -1 can arrive here.
    if (index < 0 || index >= static_cast<int>(levels.size()))
        return;

    lastPlayedLevel = index;
    page->panel.setLevel(levels[index].level);
    page->panel.setAlwaysActive(true);
    startTransition(page->panel, Transition::opacityIn, 0.2);
}

void LevelSelect::messageMousePressed(int x, int y, int button)
{
    // A press outside the open panel closes it, but not while it is still fading in or out. The
    // press is passed on in either case.
    if (page && page->panel.isVisible() && !page->panel.getTransition() &&
        !page->panel.contains(pixParToCurX(x), pixParToCurY(y)))
        page->panel.fadeOut();
    Window::messageMousePressed(x, y, button);
}

void LevelSelect::messageBecomeVisible()
{
    if (!page)
        return;
    // The panel and the reminder start hidden at each visit; the reminder waits until the screen
    // has faded in.
    page->panel.setVisible(false);
    page->reminder.setVisible(false);
}

void LevelSelect::transitionFinished(bool isIn)
{
    if (isIn) {
        if (page && isReminderDue())
            page->reminder.setVisible(true);
        return;
    }

    // Has to come while the old page still exists and `levelType` still names it.
    saveLastContentPos();
    // The exchange also clears the mark, so a later fade-out that leaves the screen drops the page
    // for good.
    if (!std::exchange(isPageSwitchPending, false)) {
        deleteButtonsAndBackground();
        return;
    }
    // The type changes first because the `Page` constructor reads it, and the highlight is chosen
    // after the page is there to be searched.
    levelType = levelType == mainPage ? bonusPage : mainPage;
    calculateScreenState();
    setNextLevelToLastAvailable();
    startTransition(*this, Transition::colourIn, 0.25);
}

// The player has just played the level that ends the first chapter, but has passed over one before it.
bool LevelSelect::isReminderDue() const
{
    // The caller has tested `page`. A level that is not on it gives null, and so no reminder.
    const LevelButton* earlier = page->map.findLevel("fisherman1");
    const LevelButton* passedOver = page->map.findLevel("moby1");
    return LevelProgress::instance().getLastPlayedLevel() == "sink1" && earlier &&
           earlier->completed && passedOver && !passedOver->completed;
}

void LevelSelect::updateSelf()
{
    Window::updateSelf();
    updateHighlightFlash();

    if (isPadPressedOn(*this) && page && !page->panel.isVisible())
        levelButtonPressed(highlight.level);
}

void LevelSelect::updateHighlightFlash()
{
    // A fade-in keeps setting the pulse back to the bottom; a fade-out makes it sink from wherever
    // it is.
    if (const Transition* transition = getTransition()) {
        isFlashRising = transition->isIn();
        if (transition->isIn())
            highlight.flash = 0;
    }

    // With a `dt` of 0.01 the step is 0.04, so the pulse takes about 25 updates to rise and as
    // many to fall.
    const double step = 4 * Timer::dt;
    highlight.flash = std::clamp(highlight.flash + (isFlashRising ? step : -step), 0.0, 1.0);
    // The clamp yields exactly 0 or 1 at the ends, so this comparison cannot miss the turning
    // point.
    if (highlight.flash == (isFlashRising ? 1 : 0))
        isFlashRising = !isFlashRising;
}

void LevelSelect::draw()
{
    fillRect(screenRect(*this), grey(0, getOpacity()));
    if (page)
        page->map.drawBackdrop();
    Window::draw();
}

void LevelSelect::drawPositionA()
{
    // Refreshed in each frame, just before its use. The page exists, since the window that calls
    // this belongs to it.
    highlight.isUnderPanel = page->panel.isVisible();
    page->map.draw(highlight);
    if (frame)
        frame->draw();
}

// loadLevel(name, deadly) starts a level from the map, without the panel. It is typed into the console, which
// says why nothing happens.
int LevelSelect::luaLoadLevel(lua_State* state)
{
    const std::string name = scriptText(state, 1);
    // Lua itself would take any number as true, even 0; here only a real boolean counts, and a
    // missing one means false.
    const bool deadly = lua_isboolean(state, 2) && lua_toboolean(state, 2);
    // The visibility test comes first, so a call from another screen starts no transition.
    const bool isStarted =
        isVisible() && PlayLevelWindow::transitionToLevel(*this, {name, numPlayers, deadly});
    if (auto* console = dynamic_cast<ConsolePrompt*>(gameServices.console); console && !isStarted)
        console->addOldLine(isVisible() ? "loadLevel: no level \"" + name + "\" can be played"
                                        : "loadLevel: go to the level map first");
    return 0;
}
