#include "screens/Player.h"

#include "core/text/StringTable.h"
#include "core/text/Text.h"
#include "entities/definitions/TotalEntitiesEaten.h"
#include "gui/HandOver.h"
#include "gui/buttons/ToggleButtonGroup.h"
#include "gui/scrolling/TextBox.h"
#include "gui/widgets/WidgetDrawing.h"
#include "play/GameWindow.h"
#include "profile/Profiles.h"
#include "screens/levels/LevelSelectContinueWindow.h"
#include "screens/options/NotTabletConfirmWindow.h"
#include "screens/options/NotifyOkWindow.h"
#include "support/Labels.h"
#include "support/Texts.h"

#include <map>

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
        ASSERT_EQ(player.shown().getName(), screen) << "after " << widget;
    }

    // Checks the settings on a page of controls, and that no line runs through one.
    void checkPage(const BGUI::Window& page)
    {
        support::checkParts(page);
        const int x = page.getLeft() + 16; // beside all settings
        const auto column = player.pixelsIn({x, page.getTop(), x + 1, page.getBottom()});
        for (int y = 20; y < page.getPixHeight() - 20; ++y) {
            if (column[y] == column[y - 1])
                continue;
            for (const BGUI::Window* part : page.getChildren()) {
                const int middle = part->getPixPosY() + part->getPixHeight() / 2;
                EXPECT_GE(std::abs(y - middle), part->getPixHeight() / 4)
                    << "a line runs through " << part->getName();
            }
        }
    }

    void look(const std::string& pictureName)
    {
        player.look(pictureName);
        checkLegible(**std::ranges::find_if(player.root().getChildren(), &BGUI::Window::isVisible));
    }

    // Checks that the texts of a window stand out from what is behind them, in the frame last drawn.
    void checkLegible(const BGUI::Window& window)
    {
        for (const BGUI::Window* child : window.getChildren()) {
            if (!child->isVisible())
                continue;
            const std::string text = textOf(*child);
            if (!text.empty() && support::isInside(*child, player.root())) {
                std::vector<int> sums;
                for (const support::Pixel& pixel : player.pixelsIn(BGUI::screenRect(*child)))
                    sums.push_back(pixel[0] + pixel[1] + pixel[2]);
                EXPECT_GT(std::ranges::max(sums) - std::ranges::min(sums), 60) << text;
            }
            checkLegible(*child);
        }
    }

    // Checks that no two windows of the game tell the same. The labels of one screen may do so.
    void checkTextsDiffer(const BGUI::Window& window, const std::string& screen,
                          std::map<std::string, std::string>& tellers)
    {
        for (const BGUI::Window* child : window.getChildren()) {
            const std::string text = textOf(*child);
            std::string teller =
                dynamic_cast<const BGUI::Label*>(child) ? screen : window.getName();
            if (!child->getName().empty())
                teller = child->getName();
            if (!text.empty()) {
                const auto [first, isNew] = tellers.emplace(text, teller);
                EXPECT_TRUE(isNew || (first->second == teller && !teller.empty())) << text;
            }
            checkTextsDiffer(*child, screen.empty() ? child->getName() : screen, tellers);
        }
    }

    // Checks that the levels of a page stand at even distances along the path, each in reach.
    void checkLevelButtons()
    {
        const std::vector<LevelButton>& levels = player.map().getMap()->getLevels();
        double shortest = 1e9;
        double longest = 0;
        for (std::size_t i = 0; i < levels.size(); ++i) {
            const BGUI::Window& button = *levels[i].button;
            player.map().setNextLevelIndex(static_cast<int>(i)); // a phone scrolls there
            player.step();
            EXPECT_TRUE(support::isInside(button, player.map())) << button.getName();
            if (const BGUI::Window& bonus = player.map().getMap()->getBonusButton();
                bonus.isVisible()) {
                EXPECT_LE(support::overlap(button, bonus), 0) << button.getName();
            }
            for (std::size_t other = 0; other < i; ++other) {
                const BGUI::Window& earlier = *levels[other].button;
                const double distance = std::hypot(button.getLeft() - earlier.getLeft(),
                                                   button.getTop() - earlier.getTop());
                shortest = std::min(shortest, distance);
                if (other + 1 == i)
                    longest = std::max(longest, distance);
            }
        }
        EXPECT_LT(longest, 1.5 * shortest);
    }

    Player player{GetParam()};
};

}

TEST_P(WalkTest, EveryOptionLeadsSomewhereAndBack)
{
    const EatenCount meals[] = {{0, 1234}, {1, 1}, {2, 7}, {5, 3}, {8, 20}, {20, 2}};
    TotalEntitiesEaten::instance().addEatenEntities(meals);

    std::map<std::string, std::string> tellers;
    checkTextsDiffer(player.root(), "", tellers);
    player.keepPicture("menu");
    EXPECT_TRUE(Player::playsSong(NewMusicSystem::menuSong));
    BGUI::Window& menu = player.shown(ScreenName::mainMenu);
    for (const BGUI::Label* label : support::labelsIn(menu))
        EXPECT_LT(label->getBottom(), menu.getTop() + 30) << "covers the picture";
    if (menu.getLeft() > 0) {
        EXPECT_FALSE(player.pixelsIn({menu.getLeft() - 16, 300, menu.getLeft(), 301}) ==
                     player.pixelsIn({0, 300, 16, 301}))
            << "it has a frame";
    }

    player.checkPictureButtons(menu);

    go("optionsbutton", ScreenName::optionsWindow);
    look("options");
    for (const auto& [button, screen] : {std::pair{"difficultywindowbutton", "difficultywindow"},
                                         {"soundbutton", "soundwindow"},
                                         {"bloodbutton", "bloodwindow"},
                                         {"gallery", "entitygallery"},
                                         {"controlsbutton", "controlswindow"}}) {
        go(button, screen);
        look(screen);
        EXPECT_TRUE(
            player.isWritten(BGUI::stringToUpper(BGUI::localText(button)), BGUI::FontSlot::title))
            << "a window is called as the button that opens it";
        player.checkPictureButtons(player.shown(screen));
        go("ok", ScreenName::optionsWindow);
    }

    go("controlsbutton", ScreenName::controlsWindow);
    EXPECT_EQ(player.findShown("tilttaboptions") != nullptr, !Options::isIPad());
    std::map<std::string, std::string> endsOf; // of the sliders, by their headings
    for (const char* tab :
         {"tilttaboptions", "taptaboptions", "joysticktaboptions", "trackpadtaboptions"}) {
        if (!player.findShown(tab))
            continue;
        player.choose(tab);
        look(tab);
        const BGUI::Window& page = *player.shown<BGUI::TextBox>().getParent();
        checkPage(page);
        if (const auto labels = support::labelsIn(page); !labels.empty()) {
            const std::string& high = labels.front()->getText();
            EXPECT_EQ(endsOf.emplace(labels.back()->getText(), high).first->second, high)
                << "the heading of another slider";
        }
        const BGUI::ClipRect chosen = BGUI::screenRect(player.shown(tab));
        const auto besideIt =
            player.pixelsIn({chosen.right + 6, chosen.top, chosen.right + 7, chosen.bottom});
        EXPECT_LT(std::ranges::count(besideIt, besideIt[0]), std::ssize(besideIt))
            << tab << " is joined to its page";
    }
    go("ok", ScreenName::optionsWindow);
    go("ok", ScreenName::mainMenu);
}

TEST_P(WalkTest, TheMapLeadsIntoALevelAndBack)
{
    Player::writeLevel("sink1part1", 2);
    go("playbutton", ScreenName::levelSelect);
    look("map");
    player.choose("sink1part1");
    EXPECT_TRUE(player.isDimmedBy(player.shown("playlevelwindow")));
    look("panel");
    EXPECT_TRUE(player.isInFront(player.shown("playlevelwindow")));
    player.tap(player.shown("playlevelwindowplaybutton"));
    ASSERT_TRUE(player.waitFor(ScreenName::levelLoadingWindow));
    look("loading");
    BGUI::Window& loading = player.screen(ScreenName::levelLoadingWindow);
    const BGUI::ClipRect message = player.drawnArea([&] { loading.draw(); });
    EXPECT_NEAR(message.left + message.right, BGUI::display.width, 20);
    EXPECT_GT(message.right - message.left, BGUI::display.width / 10) << "it is large";
    EXPECT_NEAR(message.top + message.bottom, BGUI::display.height, 40);
    const BGUI::ClipRect halfway = player.drawnArea([&] {
        BGUI::fillRect(BGUI::screenRect(loading), BGUI::grey(1, 1));
        loading.setOpacity(0.5);
        loading.draw();
    });
    EXPECT_EQ(halfway.right, 0) << "the last screen is gone before the message comes";
    player.settle();
    ASSERT_EQ(player.shown().getName(), ScreenName::gameWindow);

    GameWindow::find()->setPauseTransition();
    player.settle();
    go("options", ScreenName::optionsWindow);
    go("ok", ScreenName::gamePaused);
    go("restart", ScreenName::gameWindow);
    EXPECT_FALSE(GameWindow::find()->isPaused());

    GameWindow::find()->setPauseTransition();
    player.settle();
    go("pauselevelselect", ScreenName::levelSelect);
    go("levelselectbackbutton", ScreenName::mainMenu);
    EXPECT_FALSE(player.map().getMap());
}

TEST_P(WalkTest, TheWholeMapLeadsToTheBonusPageAndBack)
{
    const auto& levels = LevelDefinitions::instance().getMainLevels(1);
    for (std::size_t i = 0; i < 24; ++i)
        Player::win(levels[i].key.name, 1000 * levels[i].getGoldTime(1) * (2 + i % 4) / 2);
    go("playbutton", ScreenName::levelSelect);
    player.step(15);
    look("map_half");
    player.choose(levels[22].key.name);
    look("panel_won");
    EXPECT_TRUE(
        player.isWritten(BGUI::stringToUpper(LevelDefinitions::getLevelDisplayName(levels[22].key)),
                         BGUI::FontSlot::title));
    player.choose("levelselectbackbutton");

    Player::winMainGame();
    go("playbutton", ScreenName::levelSelect);
    player.map().setNextLevelIndex(static_cast<int>(levels.size()) - 1);
    look("map_won");
    checkLevelButtons();
    player.map().setNextLevelIndex(static_cast<int>(levels.size()) - 1);
    player.step();
    const auto corner = [&] {
        const int right = player.map().getRight();
        return player.pixelsIn({right - 60, 50, right - 20, 51});
    };
    const std::vector<support::Pixel> black(40, {0, 0, 0, 255});
    const std::vector<support::Pixel> ofMainPage = corner();
    EXPECT_NE(ofMainPage, black) << "no picture";
    if (const int left = player.map().getLeft(); left > 0) {
        EXPECT_NE(player.pixelsIn({left - 10, 50, left - 9, 90}), black) << "no frame";
    }
    go("bonuslevelsbutton", ScreenName::levelSelect);
    look("map_bonus");
    const auto page = player.pixelsIn(BGUI::screenRect(player.map()));
    EXPECT_LT(std::ranges::count(page, black[0]), std::ssize(page) / 20) << "a hole in the sea";
    const BGUI::ClipRect title = player.changedArea([] { const support::Texts none({}); });
    EXPECT_LT(title.left, BGUI::display.width / 4) << "the title stands at the top left";
    EXPECT_LT(title.bottom, BGUI::display.height / 4);
    EXPECT_EQ(player.log.count("_page_"), 0) << "a page has no picture";
    for (const LevelDefinition& level : LevelDefinitions::instance().getBonusLevels(1))
        EXPECT_TRUE(player.map().getLevelButtonAvailable(level.key.name)) << level.key.name;
    EXPECT_EQ(player.map().getNextLevelIndex(), -1);
    checkLevelButtons();
    player.map().setNextLevelIndex(99); // a phone scrolls to the end
    player.step();
    player.draw();
    EXPECT_NE(corner(), black) << "no sea";
    EXPECT_NE(corner(), ofMainPage) << "not its own picture";
    go("levelselectbackbutton", ScreenName::mainMenu);
    go("playbutton", ScreenName::levelSelect);
    EXPECT_TRUE(player.map().getLevelButtonAvailable("sink1part1")) << "the main page comes first";
}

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
    for (const std::string& name : Profiles::instance().getNames())
        EXPECT_TRUE(player.isWritten(name, BGUI::FontSlot::menu)) << name;
    go("editname", ScreenName::enterNameWindow);
    look("name");
    go("cancel", ScreenName::changePlayerWindow);
    player.choose("Cleo");
    go("deleteplayer", ScreenName::deletePlayerWindow);
    EXPECT_NE(player.shown<BGUI::TextBox>().getText().find("Cleo"), std::string::npos);
    look("delete");
    EXPECT_TRUE(player.isWritten(BGUI::stringToUpper(BGUI::localText("deleteplayer")),
                                 BGUI::FontSlot::title));
    go("no", ScreenName::changePlayerWindow);
    EXPECT_TRUE(Profiles::instance().isNameTaken("Cleo")) << "she stays";
    go("ok", ScreenName::mainMenu);

    go("optionsbutton", ScreenName::optionsWindow);
    go("displaybutton", ScreenName::displayWindow);
    look("display");
    go("ok", ScreenName::optionsWindow);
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
    for (int line = 1; BGUI::StringTable::instance().stringExists("credits" + std::to_string(line));
         ++line)
        EXPECT_FALSE(BGUI::StringTable::instance().countUseString("credits" + std::to_string(line)))
            << "line " << line << " is missing";
    BGUI::Window& credits = player.screen(ScreenName::creditsWindow);
    support::drawFrame(player.headless, [&] { credits.draw(); });
    ASSERT_FALSE(player.headless.engine.queue().vertices().empty());
    EXPECT_GT(player.headless.engine.queue().vertices().back().x,
              float(player.shown("skipcredits").getLeft()))
        << "the button is drawn last, in front of long lines";
    const auto linesAboveTheMiddle = [&] {
        return player.drawnArea([&] {
            credits.draw();
            BGUI::fillRect({0, BGUI::display.height / 2, BGUI::display.width, BGUI::display.height},
                           BGUI::grey(0, 1));
        });
    };
    const BGUI::ClipRect lines = linesAboveTheMiddle();
    EXPECT_LT(lines.left, lines.right);
    EXPECT_NEAR(lines.left + lines.right, BGUI::display.width, 20);
    NewMusicSystem::instance().playSong(NewMusicSystem::endingSong);
    go("skipcredits", ScreenName::unlockedBonusWindow);
    EXPECT_TRUE(Player::playsSong(NewMusicSystem::menuSong));
    look("unlocked");
    const std::string notice = BGUI::localText("bonuslevelsunlocked");
    EXPECT_TRUE(player.isWritten(notice.substr(0, notice.find('\n')), BGUI::FontSlot::normal));
    go("ok", ScreenName::victoryWindow);
    EXPECT_FALSE(Options::instance().getPlayedCredits());

    ASSERT_TRUE(Options::instance().readXML()); // as after a restart
    handOver(player.screen(ScreenName::victoryWindow), ScreenName::creditsWindow);
    EXPECT_EQ(linesAboveTheMiddle().right, 0) << "they begin anew";
    EXPECT_FALSE(player.waitFor(ScreenName::victoryWindow, 30));
    EXPECT_TRUE(player.waitFor(ScreenName::victoryWindow, 60));
    EXPECT_EQ(linesAboveTheMiddle().right, 0) << "they end too early";
    EXPECT_TRUE(Options::instance().getPlayedCredits());
}

TEST_P(WalkTest, TheRareWindowsHoldTheirTexts)
{
    Player::win("fisherman1");
    LevelProgress::instance().setLastPlayedLevel("sink1");
    go("playbutton", ScreenName::levelSelect);
    look("reminder");
    EXPECT_TRUE(player.isDimmedBy(player.shown("flashinglevelreminderwindow")));
    player.choose("ok");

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
        window->setVisible(false);
    }

    handOver(player.map(), ScreenName::logoScreens);
    player.wait(1.5);
    look("logo");
    const BGUI::ClipRect logo =
        player.drawnArea([&] { player.screen(ScreenName::logoScreens).draw(); });
    EXPECT_NEAR(logo.left + logo.right, BGUI::display.width, 60);
    EXPECT_GT(logo.right - logo.left, BGUI::display.width / 4);
}

INSTANTIATE_TEST_SUITE_P(Devices, WalkTest,
                         testing::Values(support::tablet, desktop, support::phone),
                         testing::PrintToStringParamName());
