/*
 * Walks from screen to screen by the same taps as a player, once on each kind of device, and
 * checks at each stop that the right screen is on top, well laid out and legible. Tests prepare
 * progress, profiles and options in the game's shared objects before the screens that depend on
 * them are opened. Windows that no button leads to are handed over to or added directly. Each step
 * relies on the screen that the step before it reached.
 */
#include "screens/Player.h"

#include "entities/definitions/TotalEntitiesEaten.h"
#include "gui/HandOver.h"
#include "gui/scrolling/TextBox.h"
#include "gui/widgets/WidgetDrawing.h"
#include "play/GameWindow.h"
#include "profile/Profiles.h"
#include "screens/levels/LevelSelectContinueWindow.h"
#include "screens/options/NotTabletConfirmWindow.h"
#include "screens/options/NotifyOkWindow.h"

namespace {

// Returns what a label or text box tells, and of other widgets nothing.
std::string textOf(const BGUI::Window& widget)
{
    if (const auto* box = dynamic_cast<const BGUI::TextBox*>(&widget))
        return box->getText();
    const auto* label = dynamic_cast<const BGUI::Label*>(&widget);
    return label ? label->getText() : "";
}

class WalkTest : public testing::TestWithParam<support::Device> {
protected:
    // Chooses a widget, and expects that this screen is then the topmost one in sight.
    void go(const std::string& widget, const std::string& screen)
    {
        player.choose(widget);
        // Without a name, shown() returns the first visible child of the root. A failed ASSERT
        // leaves only this function, so the test itself goes on with its next step.
        ASSERT_EQ(player.shown().getName(), screen) << widget << " leads to another screen";
    }

    void look(const std::string& pictureName)
    {
        player.look(pictureName);
        // Comes after the player's look, which updates the screens and keeps the picture, as the
        // check reads the pixels of the last frame. At least one child of the root must be
        // visible, since the result of the search is used unchecked.
        checkLegible(**std::ranges::find_if(player.root().getChildren(), &BGUI::Window::isVisible));
    }

    // Checks that the texts of a window stand out from what is behind them, in the frame last drawn.
    void checkLegible(const BGUI::Window& window)
    {
        for (const BGUI::Window* child : window.getChildren()) {
            if (!child->isVisible())
                continue;
            const std::string text = textOf(*child);
            // Texts that reach beyond the screen, such as lines scrolled away, are not judged.
            if (!text.empty() && support::isInside(*child, player.root())) {
                std::vector<int> sums;
                for (const support::Pixel& pixel : player.pixelsIn(BGUI::screenRect(*child)))
                    sums.push_back(pixel[0] + pixel[1] + pixel[2]);
                // Compares the lightest and darkest pixel by the sum of red, green and blue. White
                // letters (765) on a grey of 200 (600) differ by 165 and pass; on a grey of 240
                // (720) they differ by 45 and fail. Colours with equal sums, like pure red and
                // pure blue, count as no contrast. The list must not be empty, or there is no
                // largest value to take.
                EXPECT_GT(std::ranges::max(sums) - std::ranges::min(sums), 60)
                    << "one can hardly see: " << text;
            }
            // Goes deeper even if this widget has no text, but the children of hidden ones were
            // skipped above.
            checkLegible(*child);
        }
    }

    Player player{GetParam()};
};

}

TEST_P(WalkTest, EveryOptionLeadsSomewhereAndBack)
{
    const EatenCount meals[] = {{0, 1234}, {1, 1}, {2, 7}, {5, 3}, {8, 20}, {20, 2}};
    TotalEntitiesEaten::instance().addEatenEntities(meals);

    player.keepPicture("menu");
    go("optionsbutton", ScreenName::optionsWindow);
    look("options");
    const struct {
        const char *button, *screen, *title;
    } windows[] = {{"difficultywindowbutton", "difficultywindow", "difficultywindowtitle"},
                   {"soundbutton", "soundwindow", "soundwindowtitle"},
                   {"bloodbutton", "bloodwindow", "bloodwindow"},
                   {"gallery", "entitygallery", "galleryemptytitle"},
                   {"controlsbutton", "controlswindow", "controlswindowtitle"}};
    for (const auto& [button, screen, title] : windows) {
        go(button, screen);
        look(screen);
        const std::string text = BGUI::localText(title);
        // For a title like "Sound settings" this is "Sound". Without a space find() returns npos,
        // and substr() then takes the whole title.
        const std::string firstWord = text.substr(0, text.find(' ')); // a long title has two lines
        EXPECT_TRUE(player.isWritten(firstWord, BGUI::FontSlot::title))
            << screen << " has another title";
        go("ok", ScreenName::optionsWindow);
    }

    go("controlsbutton", ScreenName::controlsWindow);
    for (const char* tab :
         {"tilttaboptions", "taptaboptions", "joysticktaboptions", "trackpadtaboptions"}) {
        // Not every device has to offer all four ways of control, so a missing tab is no failure.
        if (!player.findShown(tab))
            continue;
        player.choose(tab);
        look(tab);
        support::checkParts(*player.shown<BGUI::TextBox>().getParent());
    }
    go("ok", ScreenName::optionsWindow);
    go("ok", ScreenName::mainMenu);
}

TEST_P(WalkTest, TheMapLeadsIntoALevelAndBack)
{
    // Must be written before the level is loaded. In open water the fish can't come to harm while
    // the test waits for the screens.
    Player::writeLevel("sink1part1", 2);
    go("playbutton", ScreenName::levelSelect);
    look("map");
    player.choose("sink1part1");
    look("panel");
    EXPECT_TRUE(player.isInFront(player.shown("playlevelwindow"))) << "the map covers the panel";
    // Only taps, because choose() would settle and could run past the loading screen, which is to
    // be looked at first.
    player.tap(player.shown("playlevelwindowplaybutton"));
    ASSERT_TRUE(player.waitFor(ScreenName::levelLoadingWindow));
    look("loading");
    player.settle();
    ASSERT_EQ(player.shown().getName(), ScreenName::gameWindow);

    GameWindow::find()->setPauseTransition();
    player.settle();
    // The options return to where they were opened from: here to the pause, and at the end of this
    // test to the main menu, once the level has been left.
    go("options", ScreenName::optionsWindow);
    go("ok", ScreenName::gamePaused);
    go("restart", ScreenName::gameWindow);
    EXPECT_FALSE(GameWindow::find()->isPaused());

    GameWindow::find()->setPauseTransition();
    player.settle();
    go("pauselevelselect", ScreenName::levelSelect);
    go("levelselectbackbutton", ScreenName::mainMenu);
    // The screen itself is still there and can be asked, but it must have let go of its map.
    EXPECT_FALSE(player.map().getMap()) << "the map stays in memory";
    go("optionsbutton", ScreenName::optionsWindow);
    go("ok", ScreenName::mainMenu); // no longer to the pause
}

TEST_P(WalkTest, TheWholeMapLeadsToTheBonusPageAndBack)
{
    const auto& levels = LevelDefinitions::instance().getMainLevels(1);
    // The factor (2 + i % 4) / 2 gives 1, 1.5, 2 and 2.5 times the gold time in turn. For a gold
    // time of 30 these are 30000, 45000, 60000 and 75000 milliseconds. Dividing last keeps the
    // halves.
    for (std::size_t i = 0; i < 24; ++i) // fast and slow, for all medals
        Player::win(levels[i].key.name, 1000 * levels[i].getGoldTime(1) * (2 + i % 4) / 2);
    go("playbutton", ScreenName::levelSelect);
    player.step(15);
    look("map_half");
    // Index 22 is among the 24 levels just won, so the panel has a result to show.
    player.choose(levels[22].key.name);
    look("panel_won");
    player.choose("levelselectbackbutton");

    Player::winMainGame();
    go("playbutton", ScreenName::levelSelect);
    player.map().setNextLevelIndex(static_cast<int>(levels.size()) - 1);
    look("map_won");
    // Both pages belong to the same screen, so its name can't tell them apart; the title checked
    // below does.
    go("bonuslevelsbutton", ScreenName::levelSelect);
    look("map_bonus");
    EXPECT_TRUE(player.isWritten(BGUI::localText("bonuslevelstitle"))) << "the page has no title";
    for (const LevelDefinition& level : LevelDefinitions::instance().getBonusLevels(1)) {
        EXPECT_TRUE(player.map().getLevelButtonAvailable(level.key.name)) << level.key.name;
        EXPECT_EQ(player.map().getMap()->findLevel(level.key.name)->level, level.key)
            << level.key.name << " is deadly or harmless by mistake";
    }
    EXPECT_EQ(player.map().getNextLevelIndex(), -1) << "a bonus level is highlighted";
    go("levelselectbackbutton", ScreenName::mainMenu);
    go("playbutton", ScreenName::levelSelect);
    // "sink1part1" is a level of the main page, so its button tells which page the map opened
    // with.
    EXPECT_TRUE(player.map().getLevelButtonAvailable("sink1part1")) << "the bonus page comes first";
}

// Players see only the exit button, and only on a tablet. The other two are always hidden, and nothing leads
// to the last dialog.
TEST_P(WalkTest, TheHiddenButtonsLeadSomewhereAndBack)
{
    for (const char* button : {"exitbutton", "changeplayericon"})
        Player::setShown(player.screen(ScreenName::mainMenu), button, true);
    player.screen(ScreenName::optionsWindow).setChildVisible("difficultywindowbutton", false);
    player.screen(ScreenName::optionsWindow).setChildVisible("displaybutton", true); // in its place
    for (const char* name : {"Ann", "Bob", "Cleo", "Dan", "Eve"})
        Profiles::instance().addProfile(name);
    player.step();

    go("exitbutton", ScreenName::confirmExitWindow);
    look("exit");
    go("no", ScreenName::mainMenu);
    EXPECT_FALSE(player.manager().isExiting());

    go("changeplayericon", ScreenName::changePlayerWindow);
    look("players");
    go("editname", ScreenName::enterNameWindow);
    look("name");
    go("cancel", ScreenName::changePlayerWindow);
    player.choose("Cleo");
    go("deleteplayer", ScreenName::deletePlayerWindow);
    // The question must name the player just chosen in the list, who isn't the active one.
    EXPECT_NE(player.shown<BGUI::TextBox>().getText().find("Cleo"), std::string::npos);
    look("delete");
    go("no", ScreenName::changePlayerWindow);
    EXPECT_TRUE(Profiles::instance().isNameTaken("Cleo")) << "\"no\" deletes the player";
    go("ok", ScreenName::mainMenu);

    go("optionsbutton", ScreenName::optionsWindow);
    go("displaybutton", ScreenName::displayWindow);
    look("display");
    go("ok", ScreenName::optionsWindow);
    // As no button opens this dialog, the test hands over to it directly and then waits for the
    // transition.
    handOver(player.screen(ScreenName::optionsWindow), ScreenName::displayConfirmWindow,
             HandOver::opening(0.1));
    player.settle();
    look("displayconfirm");
    go("ok", ScreenName::mainMenu);
}

TEST_P(WalkTest, TheFirstCreditsLeadToTheBonusNoticeAndLaterOnesToTheVictory)
{
    handOver(player.screen(ScreenName::mainMenu), ScreenName::creditsWindow);
    player.wait(13);
    look("credits");
    // Started by hand, so that the change to the menu's song can be seen when the credits are
    // skipped.
    NewMusicSystem::instance().playSong(NewMusicSystem::endingSong);
    go("skipcredits", ScreenName::unlockedBonusWindow);
    EXPECT_TRUE(Player::playsSong(NewMusicSystem::menuSong));
    look("unlocked");
    go("ok", ScreenName::victoryWindow);
    EXPECT_FALSE(Options::instance().getPlayedCredits()) << "skipped credits count as seen";

    ASSERT_TRUE(Options::instance().readXML()); // the notice must be remembered after a restart
    handOver(player.screen(ScreenName::victoryWindow), ScreenName::creditsWindow);
    player.settle();
    BGUI::Window& credits = player.shown(ScreenName::creditsWindow);
    // All that is drawn must still lie in the lower half, for instance below 540 on a screen 1080
    // high. Credits that went on from where they were skipped would reach higher.
    EXPECT_GT(player.drawnArea([&] { credits.draw(); }).top, BGUI::display.height / 2)
        << "the credits don't begin anew";
    // The two waits set a lower and an upper limit: the credits must outlast the first and end
    // within the second, which goes on where the first one stopped. Only credits that ran to their
    // end count as played.
    EXPECT_FALSE(player.waitFor(ScreenName::victoryWindow, 20))
        << "the credits run too fast to be read";
    EXPECT_TRUE(player.waitFor(ScreenName::victoryWindow, 120));
    EXPECT_TRUE(Options::instance().getPlayedCredits());
}

TEST_P(WalkTest, TheRareWindowsHoldTheirTexts)
{
    Player::win("fisherman1");
    // Set before the map opens, because the reminder depends on the progress found at that moment.
    LevelProgress::instance().setLastPlayedLevel("sink1");
    go("playbutton", ScreenName::levelSelect);
    look("reminder");
    player.choose("ok");

    // The root gets only pointers to these three windows and isn't told to drop them, so they have
    // to live until the end of the test.
    LevelSelectContinueWindow continueQuestion;
    continueQuestion.setLevel({"mermaid1"}); // the longest name
    NotTabletConfirmWindow penQuestion;
    NotifyOkWindow notice;
    notice.setLabelText(BGUI::localText("difficultychange"));
    for (BGUI::Window* window :
         std::initializer_list<BGUI::Window*>{&continueQuestion, &penQuestion, &notice}) {
        player.root().addWindow(window);
        window->setVisible(true);
        look(window->getName());
        // Hidden again, or it would still be in sight when the next window or the logo is looked
        // at.
        window->setVisible(false);
    }

    handOver(player.map(), ScreenName::logoScreens);
    player.wait(1.5);
    look("logo");
}

// The printed form of each device becomes part of the test's name, so it must be unique and made
// of letters, digits and underscores.
INSTANTIATE_TEST_SUITE_P(Devices, WalkTest,
                         testing::Values(support::tablet, desktop, support::phone),
                         testing::PrintToStringParamName());
