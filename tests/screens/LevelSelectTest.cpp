#include "screens/Player.h"

#include "app/GameFlow.h"
#include "audio/NewMusicSystem.h"
#include "core/files/Pathnames.h"
#include "core/text/Text.h"
#include "graphics/images/ImageMaps.h"
#include "play/GameWindow.h"
#include "profile/MidLevelProgress.h"
#include "screens/levels/LevelSelectContinueWindow.h"
#include "screens/levels/MapPaths.h"
#include "scripting/ConsolePrompt.h"
#include "support/Labels.h"
#include "support/RecordDrawing.h"
#include "support/RunLua.h"

#include <vector>

namespace {

const std::vector<LevelDefinition>& mainLevels()
{
    return LevelDefinitions::instance().getMainLevels(1);
}

std::vector<int> openLevels(LevelSelect& map)
{
    std::vector<int> open;
    for (std::size_t i = 0; i < mainLevels().size(); ++i)
        if (map.getLevelButtonAvailable(mainLevels()[i].key.name))
            open.push_back(static_cast<int>(i));
    return open;
}

bool shows(const support::Blit& blit, const char* cellName)
{
    const BGUI::ImageMapCellPair& pair = *BGUI::ImageMaps::instance().getPair(cellName);
    const BGUI::Cell& cell = *pair.imageMap->getCell(pair.cell);
    return blit.values[0] == cell.x1 && blit.values[1] == cell.y1;
}

// Writes down from now on what is drawn of the picture that holds this cell.
std::vector<support::Blit>& recordMapOf(const char* cell)
{
    return support::recordDrawing(*BGUI::ImageMaps::instance().getPair(cell)->imageMap).blits;
}

// Whether the cell was the last one drawn about at the button's top left corner.
bool isDrawnOn(const BGUI::Window& button, const char* cellName,
               const std::vector<support::Blit>& blits)
{
    const auto last = std::ranges::find_if(blits.rbegin(), blits.rend(), [&](const auto& blit) {
        return std::abs(blit.values[4] - button.getLeft()) < 10 &&
               std::abs(blit.values[5] - button.getTop()) < 10;
    });
    return last != blits.rend() && shows(*last, cellName);
}

support::Pixel colourOnPath(Player& player, double position)
{
    const BGUI::Vector2d point = makeMapPath(Options::isIPodIPhone(), false).getPos(position);
    return player.headless.pixel(int(point.x) - player.map().getMap()->getScrollX(), int(point.y));
}

// The colour of the path between a level and the next one.
support::Pixel colourAfter(Player& player, int level)
{
    const std::vector<LevelButton>& levels = player.map().getMap()->getLevels();
    return colourOnPath(player, (levels[level].pathPosition + levels[level + 1].pathPosition) / 2);
}

BGUI::Vector2d centreOf(const BGUI::Window& window)
{
    return BGUI::Vector2d(window.getLeft() + window.getRight(),
                          window.getTop() + window.getBottom()) *
           0.5;
}

std::string timeText(int milliseconds)
{
    return BGUI::timeHundredthsToHundredthsDisplay(BGUI::timeMStoHundredths(milliseconds));
}

void savePosition(const std::string& level, const std::string& subLevel)
{
    MidLevelProgress::instance().updateNextLevelInMulti(
        {{level}, Options::instance().getDifficulty(), subLevel, 12});
}

}

TEST(LevelSelectTest, OpensWhatWasWonAndOneLevelMore)
{
    struct Win {
        int level;
        int difficulty;
        int players;
    };
    const struct {
        const char* name;
        std::vector<Win> wins;
        std::vector<int> open;
        int highlight;
    } cases[] = {
        {"a new player", {}, {0}, 0},
        {"two in a row", {{0, 2, 1}, {1, 2, 1}}, {0, 1, 2}, 2},
        {"a gap", {{0, 2, 1}, {3, 2, 1}}, {0, 1, 3}, 1},
        {"won on a harder difficulty", {{0, 3, 1}}, {0, 1}, 0},
        {"won on an easier difficulty", {{0, 1, 1}}, {0}, 0},
        {"won by two players", {{0, 2, 2}}, {0, 1}, 0},
    };

    Player player;
    Options::instance().setDifficulty(2);
    for (const auto& c : cases) {
        LevelProgress::instance().getLevelProgressProfile()->items.clear();
        for (const Win& win : c.wins)
            LevelProgress::instance().setProgressVars(
                win.difficulty, {mainLevels()[win.level].key.name, win.players}, true, 1000);
        player.map().calculateScreenState();
        player.map().setNextLevelToLastAvailable();

        EXPECT_EQ(openLevels(player.map()), c.open) << c.name;
        EXPECT_EQ(player.map().getNextLevelIndex(), c.highlight) << c.name;
        EXPECT_FALSE(player.map().getMap()->getBonusButton().isVisible()) << c.name;
    }

    for (const auto& [difficulty, players, opensBonus] :
         {std::tuple{2, 1, true}, {2, 2, true}, {3, 1, true}, {1, 1, false}}) {
        LevelProgress::instance().getLevelProgressProfile()->items.clear();
        LevelProgress::instance().setProgressVars(
            difficulty, {mainLevels().back().key.name, players}, true, 1000);
        player.map().calculateScreenState();
        EXPECT_EQ(player.map().getMap()->getBonusButton().isVisible(), opensBonus)
            << difficulty << players;
    }
}

TEST(LevelSelectTest, ADifficultyChosenInThePauseHasItsOwnNextLevel)
{
    Player player;
    for (const int won : {0, 1})
        Player::win(mainLevels()[won].key.name);
    const std::string& next = mainLevels()[2].key.name;
    Player::writeLevel(next, 1);
    player.choose("playbutton");
    ASSERT_EQ(player.map().getNextLevelIndex(), 2);
    player.choose(next);
    player.choose("playlevelwindowplaybutton");

    GameWindow::find()->setPauseTransition();
    player.settle();
    Options::instance().setDifficulty(numDifficulties - 1);
    player.choose("pauselevelselect");
    EXPECT_EQ(openLevels(player.map()), std::vector{0});
    EXPECT_EQ(player.map().getNextLevelIndex(), 0);
}

TEST(LevelSelectTest, LeadsToTheNextLevelWhichGlows)
{
    Player player;
    for (const int won : {0, 1})
        Player::win(mainLevels()[won].key.name);
    player.choose("playbutton");
    player.draw();
    const std::vector<LevelButton>& levels = player.map().getMap()->getLevels();
    EXPECT_NE(colourAfter(player, 0), colourAfter(player, 20));
    EXPECT_EQ(colourAfter(player, 20), colourAfter(player, 40));
    EXPECT_NE(colourAfter(player, 20), colourOnPath(player, levels[20].pathPosition))
        << "the path runs below the buttons";
    const BGUI::Vector2d between = makeMapPath(false, false).getPos(levels[1].pathPosition / 2);
    const auto isOnPath = [&](int down) {
        return player.headless.pixel(int(between.x), int(between.y) + down) ==
               colourAfter(player, 0);
    };
    EXPECT_FALSE(isOnPath(-12) && isOnPath(12)) << "the path is narrower than the buttons";
    for (const LevelButton& level : levels)
        EXPECT_LE(support::overlap(*level.button, player.shown("levelselectbackbutton")), 0);

    const std::vector<support::Blit>& blits = recordMapOf("qvguiibuttonglow");
    const auto strengthAfter = [&](int updates) {
        player.step(updates);
        player.draw();
        float strength = 0;
        for (const support::Blit& blit : blits)
            if (shows(blit, "qvguiibuttonglow") &&
                blit.values[6] - blit.values[4] > float(levels[2].button->getPixWidth()) &&
                levels[2].button->contains(int(blit.values[4] + blit.values[6]) / 2,
                                           int(blit.values[5] + blit.values[7]) / 2))
                strength = blit.colour[3];
        return strength;
    };
    const auto changeOver = [&](int updates) {
        const std::array strengths = {strengthAfter(updates), strengthAfter(updates),
                                      strengthAfter(updates), strengthAfter(updates)};
        return std::ranges::max(strengths) - std::ranges::min(strengths);
    };
    EXPECT_GT(changeOver(7), 0.2) << "it does not pulse";
    EXPECT_LT(changeOver(1), 0.3) << "it flickers";
    EXPECT_TRUE(isDrawnOn(*levels[3].button, "levelbutton_disabled", blits)) << "a closed level";
}

TEST(LevelSelectTest, TheBonusButtonFollowsTheLastLevelOnThePath)
{
    Player player;
    player.choose("playbutton");
    Player::winMainGame(); // after the map has opened, or the way to the button would flash
    player.map().calculateScreenState();
    player.step();
    player.draw();
    const BGUI::Window& button = player.map().getMap()->getBonusButton();
    const BGUI::Vector2d last = centreOf(*player.map().getMap()->getLevels().back().button);
    const BGUI::Vector2d next = centreOf(button);
    EXPECT_LT(std::hypot(next.x - last.x, next.y - last.y), 2 * button.getPixWidth());
    const BGUI::Vector2d link = (last + next) * 0.5;
    EXPECT_EQ(player.headless.pixel(int(link.x), int(link.y)), colourAfter(player, 20))
        << "the path ends at the last level";

    const std::vector<support::Blit>& blits = recordMapOf("bonuslevelsbutton");
    player.draw();
    EXPECT_TRUE(isDrawnOn(button, "bonuslevelsbutton", blits));
}

TEST(LevelSelectTest, ShowsTheMedalOfTheBestTime)
{
    const char* const cells[] = {"medalgold", "medalsilver", "medalbronze"};

    Player player;
    player.choose("playbutton");
    std::vector<support::Blit>& blits = recordMapOf(cells[0]);
    std::vector<support::Blit>& panelBlits = recordMapOf("starfull");
    const LevelDefinition& level = mainLevels()[0];
    const int difficulty = Options::instance().getDifficulty();
    const std::pair<int, int> timesAndMedals[] = {
        {level.getBronzeTime(difficulty) * 1000 + 10, LevelDefinitions::noMedal},
        {level.getBronzeTime(difficulty) * 1000, LevelDefinitions::bronze},
        {level.getGoldTime(difficulty) * 1000 + 10, LevelDefinitions::silver},
        {level.getGoldTime(difficulty) * 1000 + 4, LevelDefinitions::gold},
    };
    for (const auto& [time, medal] : timesAndMedals) {
        Player::win(level.key.name, time);
        player.map().calculateScreenState();
        const std::vector<LevelButton>& levels = player.map().getMap()->getLevels();
        EXPECT_EQ(levels[0].medal, medal) << time;
        EXPECT_EQ(levels[1].medal, LevelDefinitions::noMedal);

        player.step();
        blits.clear();
        player.draw();
        for (int i = 0; i < 3; ++i)
            EXPECT_EQ(isDrawnOn(*levels[0].button, cells[i], blits), i == medal) << cells[i];

        player.choose(level.key.name);
        const auto& panel = player.shown<BGUI::FancyWindow>("playlevelwindow");
        EXPECT_GT(panel.getTitleRight(), (panel.getLeft() + panel.getRight()) / 2) << "no name";
        const std::vector<BGUI::Label*> labels = support::labelsIn(panel);
        std::vector<std::string> times;
        for (const BGUI::Label* label : labels)
            times.push_back(label->getText());
        EXPECT_EQ(times, (std::vector{timeText(level.getBronzeTime(difficulty) * 1000),
                                      timeText(level.getSilverTime(difficulty) * 1000),
                                      timeText(level.getGoldTime(difficulty) * 1000),
                                      BGUI::localText("levelselecttimeleft", timeText(time))}));
        panelBlits.clear();
        player.draw();
        const auto countStars = [&](const char* cell, const BGUI::ClipRect& area) {
            return std::ranges::count_if(panelBlits, [&](const support::Blit& blit) {
                const float x = blit.values[4], y = blit.values[5]; // the star's top left corner
                return shows(blit, cell) && x > float(area.left) && x < float(area.right) &&
                       y > float(area.top) && y < float(area.bottom);
            });
        };
        const int middle = (panel.getLeft() + panel.getRight()) / 2;
        EXPECT_EQ(countStars("starfull", {middle - 100, labels[3]->getTop() + 10, middle + 60,
                                          labels[2]->getTop() - 20}),
                  3 - medal)
            << "between the best time and the table";
        for (int row = 0; row < 3; ++row)
            EXPECT_EQ(countStars("startiny", {panel.getLeft(), labels[row]->getTop() - 8,
                                              labels[row]->getLeft(), labels[row]->getTop() + 8}),
                      row + 1)
                << labels[row]->getText();
        const BGUI::Window& play = player.shown("playlevelwindowplaybutton");
        EXPECT_LT(play.getTop() - labels[0]->getBottom(), play.getPixHeight())
            << "the panel is too tall";
        player.click(200, 520); // beside the panel
        player.settle();
    }
}

TEST(LevelSelectTest, ACaptionStandsAboveItsButtonWhileThatIsPressedOrUnderThePointer)
{
    Player player;
    player.choose("playbutton");
    GraphicButtonHoverText& button = *player.map().getMap()->getLevels()[0].button;
    button.setHoverText("Wider than its button");
    for (const auto& [state, isShown] : {std::pair{BGUI::Button::stateUp, false},
                                         {BGUI::Button::stateDown, true},
                                         {BGUI::Button::stateOver, true},
                                         {BGUI::Button::stateDisabled, false}}) {
        button.setState(state);
        const BGUI::ClipRect area = player.drawnArea([&] { button.draw(); });
        EXPECT_EQ(area.top < button.getTop() - 5, isShown) << state;
        EXPECT_EQ(area.right > button.getRight() + 5, isShown) << state;
        EXPECT_NEAR(area.left + area.right, button.getLeft() + button.getRight(), 4) << state;
    }
}

TEST(LevelSelectTest, APhoneCentresTheNextLevel)
{
    Player player(support::phone);
    for (int i = 0; i < 30; ++i)
        Player::win(mainLevels()[i].key.name);
    player.choose("playbutton");
    EXPECT_NEAR(player.shown(mainLevels()[30].key.name).getLeft() + 25, 1136 / 2, 1);
    player.draw();
    EXPECT_EQ(colourAfter(player, 27), colourAfter(player, 28));
    EXPECT_EQ(colourAfter(player, 30), colourAfter(player, 31)) << "it ends at the next level";
    EXPECT_NE(colourAfter(player, 28), colourAfter(player, 31));

    // A victory in the highlighted level leads on, and another one stays where it was.
    for (const auto& [won, shown] : {std::pair{30, 31}, {12, 12}}) {
        Player::win(mainLevels()[won].key.name);
        player.map().setLastPlayedLevel(won);
        GameFlow().prepareLevelSelect(PlayFlow::From::victoryWindow);
        player.step();
        EXPECT_NEAR(player.shown(mainLevels()[shown].key.name).getLeft() + 25, 1136 / 2, 1);
    }
}

TEST(LevelSelectTest, ThePanelOpensForAnOpenLevelAndClosesAtAPressBesideIt)
{
    Player player;
    player.choose("playbutton");
    player.choose(mainLevels()[2].key.name);
    EXPECT_FALSE(player.findShown("playlevelwindow"));

    player.choose(mainLevels()[0].key.name);
    player.choose("playlevelwindow");
    EXPECT_TRUE(player.findShown("playlevelwindow"));
    player.click(200, 520);
    player.settle();
    EXPECT_FALSE(player.findShown("playlevelwindow"));
}

TEST(LevelSelectTest, OnlyALaterLevelOfOnePartStartsWithoutTheLoadingWindow)
{
    const struct {
        int subLevels;
        bool showsLoading;
    } startsOfOneRun[] = {{1, true}, {1, false}, {2, true}};

    Player player;
    player.choose("playbutton");
    for (const auto& start : startsOfOneRun) {
        Player::writeLevel("sink1part1", start.subLevels);
        player.choose("sink1part1");
        player.tap(player.shown("playlevelwindowplaybutton"));
        player.wait(1);
        EXPECT_EQ(player.isShown(ScreenName::levelLoadingWindow), start.showsLoading);
        EXPECT_EQ(player.isShown(ScreenName::gameWindow), !start.showsLoading) << "before a draw";
        player.draw();

        ASSERT_TRUE(player.waitFor(ScreenName::gameWindow));
        EXPECT_TRUE(NewMusicSystem::instance().isPlaying()); // though the level names no song
        GameWindow::find()->setPauseTransition();
        player.settle();
        player.choose("pauselevelselect");
    }
}

TEST(LevelSelectTest, ContinueKeepsTheSavedPositionAndRestartForgetsIt)
{
    for (const auto& [button, subLevel] :
         {std::pair{"continue", "sink1part1_1"}, {"restart", "sink1part1_0"}}) {
        Player player;
        Player::writeLevel("sink1part1", 2);
        support::runLua("function levelmusic_default() addAllowedSong('muito') end");
        savePosition("sink1part1", "sink1part1_1");
        player.choose("playbutton");
        player.choose("sink1part1");
        player.look("panel_saved");
        EXPECT_FALSE(player.findShown("playlevelwindowplaybutton"));

        player.choose(button);
        ASSERT_TRUE(player.isShown(ScreenName::gameWindow));
        EXPECT_EQ(GameWindow::find()->getLevelFilename(), subLevel);
        EXPECT_TRUE(Player::playsSong(NewMusicSystem::songStringToInt("muito")));
    }
}

TEST(LevelSelectTest, ALevelThatCannotStartLeavesTheMapAndTheSavedPosition)
{
    Player player;
    Player::writeLevel("sink1part1", 2);
    savePosition("sink1part1", "sink1part1_1");
    player.choose("playbutton");
    player.choose("sink1part1");
    Player::writeLevel("sink1part1", 0);

    player.choose("restart");
    support::runLua("loadLevel('nowhere')");
    EXPECT_EQ(dynamic_cast<BGUI::ConsolePrompt&>(*BGUI::gameServices.console).getOldLines().back(),
              "loadLevel: no level \"nowhere\" can be played");
    player.settle();
    EXPECT_EQ(player.shown().getName(), ScreenName::levelSelect);
    EXPECT_EQ(player.log.count("is missing or has no sub-level"), 2);

    Player::writeLevel("sink1part1", 2);
    EXPECT_TRUE(MidLevelProgress::instance().multiLevelHasSavedProgress(
        Options::instance().getDifficulty(), {"sink1part1"}));
}

TEST(LevelSelectTest, ABrokenSubLevelLeadsFromTheLoadingWindowBackToTheMap)
{
    Player player;
    Player::writeLevel("sink1part1", 2);
    ASSERT_TRUE(host::files::writeAtomic(
        BGUI::Pathnames::instance().getLevels() + "sink1part1_0.xml", "broken"));
    player.choose("playbutton");
    player.choose("sink1part1");
    player.choose("playlevelwindowplaybutton");

    EXPECT_EQ(player.shown().getName(), ScreenName::levelSelect);
    EXPECT_TRUE(player.findShown("sink1part1"));
}

TEST(LevelSelectTest, AScriptStartsALevelOnlyFromTheMap)
{
    Player player;
    Player::writeLevel("pond", 1);
    support::runLua("loadLevel('pond')");
    EXPECT_FALSE(GameWindow::find()->getLevel());

    player.choose("playbutton");
    support::runLua("loadLevel('pond', 1)");
    ASSERT_TRUE(player.waitFor(ScreenName::gameWindow));
    EXPECT_EQ(GameWindow::find()->getLevelKey(), (LevelKey{"pond", 1, false}));
}

TEST(LevelSelectTest, RemindsOfALevelThatWasPassedOver)
{
    Player player;
    Player::win("fisherman1");
    player.choose("playbutton");
    EXPECT_FALSE(player.findShown("flashinglevelreminderwindow")) << "it comes too soon";
    player.choose("levelselectbackbutton");

    LevelProgress::instance().setLastPlayedLevel("sink1");
    player.choose("playbutton");
    player.choose("levelselectbackbutton");
    ASSERT_TRUE(player.findShown("flashinglevelreminderwindow"));
    player.choose("ok");
    player.choose("levelselectbackbutton");

    Player::win("moby1");
    player.choose("playbutton");
    EXPECT_FALSE(player.findShown("flashinglevelreminderwindow"));
}

TEST(LevelSelectTest, TheContinueWindowKeepsTheFirstAnswer)
{
    Player player;
    LevelSelectContinueWindow window;
    player.root().addWindow(&window);
    window.setLevel({"plankton1"});
    window.setVisible(true);
    player.look("continue");

    player.choose("restart");
    player.choose("continue");
    EXPECT_TRUE(window.isRestartPressed());
    EXPECT_FALSE(window.isContinuePressed());
    window.setVisible(false);
    window.setVisible(true);
    EXPECT_FALSE(window.isRestartPressed());
}
