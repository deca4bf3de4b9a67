/*
 * Checks the map of levels: which levels open, what the map and its panel draw, how a phone
 * scrolls, and how a level starts from here or fails to. The tests set up progress, level files or
 * a saved position and then press through the screens as a player would. Where the map is already
 * open when the progress changes, calculateScreenState must be called before its buttons tell the
 * new state. Drawings are checked by pixels or by recorded blits, and a recording has to begin
 * before the frame that it is to count.
 */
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

#include <map>
#include <sstream>
#include <vector>

namespace {

// The tests name a level by its index in this list. The buttons of the main map and its next level
// use the same index.
const std::vector<LevelDefinition>& mainLevels()
{
    return LevelDefinitions::instance().getMainLevels(1);
}

// Gives the indices in rising order, so that a test can compare them with a plain list.
std::vector<int> openLevels(LevelSelect& map)
{
    std::vector<int> open;
    for (std::size_t i = 0; i < mainLevels().size(); ++i)
        if (map.getLevelButtonAvailable(mainLevels()[i].key.name))
            open.push_back(static_cast<int>(i));
    return open;
}

// Writes down from now on what is drawn of the picture that has this part.
std::vector<support::Blit>& recordMapOf(const char* part)
{
    // The recording covers the whole image map, which may hold other parts as well, so the callers
    // pick out theirs with shows or countOf. The list goes on growing until a test clears it.
    return support::recordDrawing(*BGUI::ImageMaps::instance().getPair(part)->imageMap).blits;
}

// The first two values of a blit are where it begins in the image map. Comparing them with the
// corner of the part's cell is enough to know the part.
bool shows(const support::Blit& blit, const char* part)
{
    const BGUI::ImageMapCellPair& pair = *BGUI::ImageMaps::instance().getPair(part);
    const BGUI::Cell& cell = *pair.imageMap->getCell(pair.cell);
    return blit.values[0] == cell.x1 && blit.values[1] == cell.y1;
}

auto countOf(const char* part, const std::vector<support::Blit>& blits)
{
    return std::ranges::count_if(blits, [&](const auto& blit) { return shows(blit, part); });
}

// Counts the small stars of the panel's table, each for the label that is nearest to its height.
std::map<std::string, int> starsBesideTimes(const BGUI::Window& panel,
                                            const std::vector<support::Blit>& blits)
{
    std::map<std::string, int> stars;
    const std::vector<BGUI::Label*> labels = support::labelsIn(panel);
    for (const support::Blit& blit : blits) {
        // Only the height counts, not how far the label is to the side. With labels at 210 and
        // 240, a star at 212 belongs to the first, being 2 away and not 28.
        const auto distance = [&](const BGUI::Label* label) {
            return std::abs(label->getTop() - blit.values[5]);
        };
        if (shows(blit, "startiny"))
            ++stars[(*std::ranges::min_element(labels, {}, distance))->getText()];
    }
    return stars;
}

// Where the path runs on the screen. The position counts from 0 at its start to 1 at its end.
BGUI::Vector2d pointOnPath(Player& player, double position)
{
    // The path is given in the map's coordinates. When the map is scrolled by 600, a point at 900
    // appears at 300. Only the horizontal position scrolls.
    const BGUI::Vector2d point = makeMapPath(Options::isIPodIPhone(), false).getPos(position);
    return point - BGUI::Vector2d(player.map().getMap()->getScrollX(), 0);
}

// The colour of the path halfway between a level and the next one.
support::Pixel colourAfter(Player& player, int level)
{
    // The level must have a next one in the list. For path positions 0.50 and 0.52, the colour is
    // taken at 0.51.
    const std::vector<LevelButton>& levels = player.map().getMap()->getLevels();
    const BGUI::Vector2d point =
        pointOnPath(player, (levels[level].pathPosition + levels[level + 1].pathPosition) / 2);
    return player.draw().pixel(int(point.x), int(point.y));
}

int centreX(const BGUI::Window& window)
{
    return (window.getLeft() + window.getRight()) / 2;
}

std::string timeText(int milliseconds)
{
    // Goes through hundredths as the game does, so times that differ only within a hundredth give
    // the same text.
    return BGUI::timeHundredthsToHundredthsDisplay(BGUI::timeMStoHundredths(milliseconds));
}

// Times of a victory in a level, and the medals that they earn. Only whole hundredths of a second count.
std::vector<std::pair<int, int>> timesAndMedals(const LevelDefinition& level)
{
    const int difficulty = Options::instance().getDifficulty();
    // The limits are in seconds, the times of a victory in milliseconds.
    const int bronze = level.getBronzeTime(difficulty) * 1000;
    const int gold = level.getGoldTime(difficulty) * 1000;
    // With a limit of 60 seconds for bronze, 60010 is a hundredth too slow and 60000 is just in
    // time. A gold time missed by a hundredth earns silver, while 4 milliseconds over it are still
    // gold. The times get shorter from row to row, so that each victory beats the one before.
    return {{bronze + 10, LevelDefinitions::noMedal},
            {bronze, LevelDefinitions::bronze},
            {gold + 10, LevelDefinitions::silver},
            {gold + 4, LevelDefinitions::gold}};
}

// Checks that every level of a page can be reached, and that no other button covers it. Round buttons
// may be a little closer than their corners.
void checkLevelButtons(Player& player)
{
    // Holds pointers and not positions, because on a phone the buttons move whenever the map
    // scrolls to the next level.
    std::vector<const BGUI::Window*> others = {&player.shown("levelselectbackbutton")};
    if (const auto& bonus = player.map().getMap()->getBonusButton(); bonus.isVisible())
        others.push_back(&bonus);
    const std::vector<LevelButton>& levels = player.map().getMap()->getLevels();
    for (std::size_t i = 0; i < levels.size(); ++i) {
        const BGUI::Window& button = *levels[i].button;
        player.map().setNextLevelIndex(static_cast<int>(i)); // a phone scrolls there
        player.step();
        EXPECT_TRUE(support::isInside(button, player.map()))
            << button.getName() << " is out of reach";
        // The overlap may be up to a quarter of the button's height. For a button 40 pixels high
        // that is 10.
        for (const BGUI::Window* other : others)
            EXPECT_LE(4 * support::overlap(button, *other), button.getPixHeight())
                << button.getName() << " covers " << other->getName();
        // Added only after its own check, so a button isn't compared with itself and each pair is
        // looked at once.
        others.push_back(&button);
    }
}

void closePanel(Player& player)
{
    // The panel must be open when this is called, as its place tells where to press.
    const BGUI::Window& panel = player.shown("playlevelwindow");
    player.click(panel.getLeft() - 20, panel.getTop()); // beside it
    player.settle();
}

// Acts as if the player had left the level in this part, on the difficulty that is set now. The
// panel of the level then offers "continue" and "restart".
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
    // A victory on the same or a harder difficulty opens its level, no matter how many players won
    // it. In addition the first level without such a victory opens. After victories in 0 and 3
    // these are 0, 1 and 3, while 2 and 4 stay closed. The highlight is stricter, since it passes
    // only over victories of one player on just this difficulty.
    const struct {
        const char* name;
        std::vector<Win> wins;
        std::vector<int> open;
        int highlight; // the first that one player hasn't won on this difficulty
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
        // All cases share one player, so the victories of the last case must go first.
        LevelProgress::instance().getLevelProgressProfile()->items.clear();
        for (const Win& win : c.wins)
            LevelProgress::instance().setProgressVars(
                win.difficulty, {mainLevels()[win.level].key.name, win.players}, true, 1000);
        // The state has to be worked out from the new progress before the next level is chosen.
        player.map().calculateScreenState();
        player.map().setNextLevelToLastAvailable();

        SCOPED_TRACE(c.name);
        EXPECT_EQ(openLevels(player.map()), c.open);
        EXPECT_EQ(player.map().getNextLevelIndex(), c.highlight) << "another level is highlighted";
        EXPECT_FALSE(player.map().getMap()->getBonusButton().isVisible())
            << "the bonus levels are open too soon";
    }
}

TEST(LevelSelectTest, TheLastLevelOpensTheBonusLevelsForThisDifficultyAndEasierOnes)
{
    Player player;
    Options::instance().setDifficulty(2);
    // Difficulty 2 is set, so victories on 2 and 3 count and one on 1 does not. The last level
    // alone is enough, although no other level is won here.
    for (const auto& [difficulty, players, opensBonus] :
         {std::tuple{2, 1, true}, {2, 2, true}, {3, 1, true}, {1, 1, false}}) {
        LevelProgress::instance().getLevelProgressProfile()->items.clear();
        LevelProgress::instance().setProgressVars(
            difficulty, {mainLevels().back().key.name, players}, true, 1000);
        player.map().calculateScreenState();
        EXPECT_EQ(player.map().getMap()->getBonusButton().isVisible(), opensBonus)
            << "won by " << players << " on difficulty " << difficulty;
    }
}

TEST(LevelSelectTest, ADifficultyChosenInThePauseHasItsOwnNextLevel)
{
    Player player;
    for (const int won : {0, 1})
        Player::win(mainLevels()[won].key.name);
    const std::string& next = mainLevels()[2].key.name;
    // The level gets a single part of its own, so the test doesn't depend on what the game's level
    // holds.
    Player::writeLevel(next, 1);
    player.choose("playbutton");
    ASSERT_EQ(player.map().getNextLevelIndex(), 2);
    player.choose(next);
    player.choose("playlevelwindowplaybutton");

    GameWindow::find()->setPauseTransition();
    player.settle();
    // Nothing was won on the hardest difficulty, and the two victories on an easier one don't
    // count for it. Only the first level may be open once the map is back.
    Options::instance().setDifficulty(numDifficulties - 1);
    player.choose("pauselevelselect");
    EXPECT_EQ(openLevels(player.map()), std::vector{0});
    EXPECT_EQ(player.map().getNextLevelIndex(), 0);
}

TEST(LevelSelectTest, TheNextLevelPulses)
{
    Player player;
    player.choose("playbutton");
    // For a new player the first level is the next one.
    const BGUI::Window& next = *player.map().getMap()->getLevels()[0].button;
    const auto before = player.lookOf(next);
    EXPECT_TRUE(player.waitUntil([&] { return player.lookOf(next) != before; }, 1));
}

TEST(LevelSelectTest, AClosedLevelCanBeToldFromAnOpenOne)
{
    Player player;
    player.choose("playbutton");
    // For a new player this level is far beyond the open ones. The test opens the same button by
    // hand, so place and background stay equal and only the state can change its look.
    BGUI::Button& level = *player.map().getMap()->getLevels()[30].button;
    const auto closed = player.lookOf(level);
    level.setDisabled(false);
    EXPECT_FALSE(player.lookOf(level) == closed);
}

TEST(LevelSelectTest, TheBonusLevelsHaveAButtonToBeSeen)
{
    Player player;
    Player::winMainGame();
    player.choose("playbutton");
    // The recording must start before the draw, and the main game must be won, or the button would
    // be hidden.
    const std::vector<support::Blit>& blits = recordMapOf("bonuslevelsbutton");
    player.draw();
    EXPECT_EQ(countOf("bonuslevelsbutton", blits), 1);
}

TEST(LevelSelectTest, TheLevelsStandOnThePath)
{
    Player player;
    player.choose("playbutton");
    for (const LevelButton& level : player.map().getMap()->getLevels()) {
        // Each button should be centred on the point that its own path position gives, within 5
        // pixels.
        const BGUI::Vector2d point = pointOnPath(player, level.pathPosition);
        EXPECT_NEAR(centreX(*level.button), point.x, 5) << level.level.name;
        EXPECT_NEAR((level.button->getTop() + level.button->getBottom()) / 2, point.y, 5)
            << level.level.name;
    }
}

TEST(LevelSelectTest, ThePathShowsHowFarThePlayerHasCome)
{
    Player player;
    // Victories in levels 0 to 19 open the map up to level 20. The path after level 10 thus runs
    // between open levels and the path after level 30 between closed ones.
    for (int level = 0; level < 20; ++level)
        Player::win(mainLevels()[level].key.name);
    player.choose("playbutton");
    EXPECT_NE(colourAfter(player, 10), colourAfter(player, 30))
        << "the path to open levels looks like that to closed ones";
}

TEST(LevelSelectTest, TheSeaDoesNotShowThroughThePath)
{
    Player player;
    player.choose("playbutton");
    // Both places lie between closed levels, so the path itself should have one colour there. A
    // difference could come only from what lies beneath it.
    EXPECT_EQ(colourAfter(player, 20), colourAfter(player, 40))
        << "the path looks different above other parts of the sea";
}

TEST(LevelSelectTest, AFastVictoryPutsItsMedalOnTheMap)
{
    // The order follows the values of the medals, with gold at 0. Without a medal the value is 3,
    // which matches none of the pictures.
    const char* const pictures[] = {"medalgold", "medalsilver", "medalbronze"};

    Player player;
    player.choose("playbutton");
    // One recording serves for all three medals, as they are parts of the same image map.
    std::vector<support::Blit>& blits = recordMapOf(pictures[0]);
    for (const auto& [time, medal] : timesAndMedals(mainLevels()[0])) {
        Player::win(mainLevels()[0].key.name, time);
        // The map is already open, so it doesn't take in the new time by itself.
        player.map().calculateScreenState();
        EXPECT_EQ(player.map().getMap()->getLevels()[0].medal, medal) << timeText(time);

        player.step();
        // Forgets what earlier frames drew, so that the counts below belong to a single frame.
        blits.clear();
        player.draw();
        for (int i = 0; i < 3; ++i)
            EXPECT_EQ(countOf(pictures[i], blits), i == medal ? 1 : 0)
                << pictures[i] << " after " << timeText(time);
    }
}

TEST(LevelSelectTest, ThePanelShowsTheBestTimeAndItsStars)
{
    Player player;
    player.choose("playbutton");
    std::vector<support::Blit>& blits = recordMapOf("starfull");
    for (const auto& [time, medal] : timesAndMedals(mainLevels()[0])) {
        Player::win(mainLevels()[0].key.name, time);
        player.choose(mainLevels()[0].key.name);
        EXPECT_TRUE(player.isWritten(BGUI::localText("levelselecttimeleft", timeText(time))))
            << "the best time is missing";
        // The recording may hold frames of the map, the panel and the check above. Only the next
        // one is to be counted.
        blits.clear();
        player.draw();
        // No medal is 3 and gold is 0, so gold gives 3 stars, silver 2, bronze 1 and no medal 0.
        const int stars = LevelDefinitions::noMedal - medal; // three for gold
        EXPECT_EQ(countOf("starfull", blits), stars) << timeText(time);
        // The level's button must be free to be pressed again in the next round.
        closePanel(player);
    }
}

TEST(LevelSelectTest, ThePanelAsksForAFasterTimeForMoreStars)
{
    Player player;
    player.choose("playbutton");
    player.choose(mainLevels()[0].key.name);
    // Started when the panel is already open and followed by one draw, so each star is recorded
    // once.
    const std::vector<support::Blit>& blits = recordMapOf("startiny");
    player.draw();

    // Not const, because the lookups below use the operator that adds a missing entry. A time that
    // isn't on the panel then counts 0 stars and fails its check.
    std::map<std::string, int> stars = starsBesideTimes(player.shown("playlevelwindow"), blits);
    const int difficulty = Options::instance().getDifficulty();
    const LevelDefinition& level = mainLevels()[0];
    EXPECT_EQ(stars[timeText(level.getBronzeTime(difficulty) * 1000)], 1)
        << "beside the time for bronze";
    EXPECT_EQ(stars[timeText(level.getSilverTime(difficulty) * 1000)], 2)
        << "beside the time for silver";
    EXPECT_EQ(stars[timeText(level.getGoldTime(difficulty) * 1000)], 3)
        << "beside the time for gold";
}

TEST(LevelSelectTest, ThePanelNamesItsLevel)
{
    Player player;
    player.choose("playbutton");
    player.choose(mainLevels()[0].key.name);
    // Reads the name word by word, since the place where the panel breaks the line isn't known
    // here.
    std::istringstream name(LevelDefinitions::getLevelDisplayName(mainLevels()[0].key));
    for (std::string word; name >> word;) // a long name takes two lines
        EXPECT_TRUE(player.isWritten(word)) << word;
}

TEST(LevelSelectTest, TheMapIsDarkerBehindItsPanel)
{
    Player player;
    player.choose("playbutton");
    player.choose(mainLevels()[0].key.name);
    EXPECT_TRUE(player.isDimmedBy(player.shown("playlevelwindow")));
}

TEST(LevelSelectTest, ACaptionStandsAboveItsButtonWhileThatIsPressedOrUnderThePointer)
{
    Player player;
    player.choose("playbutton");
    GraphicButtonHoverText& button = *player.map().getMap()->getLevels()[0].button;
    // The text has to be wider than the button, since otherwise the caption couldn't be told from
    // the button by its left and right edges.
    button.setHoverText("Wider than its button");
    for (const auto& [state, isShown] : {std::pair{BGUI::Button::stateUp, false},
                                         {BGUI::Button::stateDown, true},
                                         {BGUI::Button::stateOver, true},
                                         {BGUI::Button::stateDisabled, false}}) {
        button.setState(state);
        // The button is drawn alone, so an area that reaches beyond it can only come from the
        // caption.
        const BGUI::ClipRect area = player.drawnArea([&] { button.draw(); });
        EXPECT_EQ(area.top < button.getTop() - 5, isShown) << state;
        EXPECT_EQ(area.right > button.getRight() + 5, isShown) << state;
        // The sum of both edges is twice the centre. A difference of 4 therefore means 2 pixels
        // off the middle.
        EXPECT_NEAR(area.left + area.right, button.getLeft() + button.getRight(), 4) << state;
    }
}

TEST(LevelSelectTest, EveryLevelCanBePressed)
{
    for (const support::Device& device : {support::tablet, support::phone}) {
        Player player(device);
        // Opens the main levels and the button to the bonus levels, both of which are pressed or
        // checked below.
        Player::winMainGame();
        player.choose("playbutton");
        checkLevelButtons(player);
        // The map now holds the bonus levels, and the same check goes over their buttons.
        player.choose("bonuslevelsbutton");
        checkLevelButtons(player);
    }
}

TEST(LevelSelectTest, APhoneShowsTheNextLevelInItsMiddle)
{
    Player player(support::phone);
    for (int level = 0; level < 30; ++level)
        Player::win(mainLevels()[level].key.name);
    player.choose("playbutton");
    // Victories in 0 to 29 make level 30 the next one, to which the phone should have scrolled.
    EXPECT_NEAR(centreX(player.shown(mainLevels()[30].key.name)), BGUI::display.width / 2, 10);
    // Both places lie between won levels and near the middle of the scrolled map. The point is
    // moved along with the map, so a path that stayed behind would give other colours.
    EXPECT_EQ(colourAfter(player, 26), colourAfter(player, 28)) << "the path doesn't scroll along";
}

TEST(LevelSelectTest, APhoneMovesOnAfterAVictoryButNotAfterAnOldLevel)
{
    Player player(support::phone);
    for (int level = 0; level < 30; ++level)
        Player::win(mainLevels()[level].key.name);
    player.choose("playbutton");
    // A first victory in level 30 moves the map on to 31. Level 12 was won before, so after
    // playing it again the map stays there and doesn't jump to the next open level.
    for (const auto& [won, shown] : {std::pair{30, 31}, {12, 12}}) {
        Player::win(mainLevels()[won].key.name);
        // These two calls stand for the way from the victory window back to the map, so no level
        // has to be played.
        player.map().setLastPlayedLevel(won);
        GameFlow().prepareLevelSelect(PlayFlow::From::victoryWindow);
        player.step();
        EXPECT_NEAR(centreX(player.shown(mainLevels()[shown].key.name)), BGUI::display.width / 2,
                    10)
            << "after a victory in level " << won;
    }
}

TEST(LevelSelectTest, APhoneShowsTheSamePartOfTheMapAfterAPause)
{
    Player player(support::phone);
    Player::winMainGame();
    const std::string& played = mainLevels()[30].key.name;
    const std::string& besideIt = mainLevels()[31].key.name;
    Player::writeLevel(played, 1);
    player.choose("playbutton");
    // Level 31 is put in the middle, but the level beside it is played. Only so can the test tell
    // a kept position from a map that scrolls to the level just played.
    player.map().setNextLevelIndex(31); // scrolls there
    player.step();
    player.choose(played);
    player.choose("playlevelwindowplaybutton");
    GameWindow::find()->setPauseTransition();
    player.settle();
    player.choose("pauselevelselect");
    EXPECT_NEAR(centreX(player.shown(besideIt)), BGUI::display.width / 2, 10);
}

TEST(LevelSelectTest, ThePanelOpensForAnOpenLevelAndClosesAtAPressBesideIt)
{
    Player player;
    player.choose("playbutton");
    // Only level 0 is open for a new player, so pressing level 2 must do nothing.
    player.choose(mainLevels()[2].key.name);
    EXPECT_FALSE(player.findShown("playlevelwindow"));

    player.choose(mainLevels()[0].key.name);
    // A press on the panel itself isn't one beside it and must leave it open.
    player.choose("playlevelwindow");
    EXPECT_TRUE(player.findShown("playlevelwindow"));
    closePanel(player);
    EXPECT_FALSE(player.findShown("playlevelwindow"));
}

// A level of one part loads fast, but the first level of a run has more to load.
TEST(LevelSelectTest, OnlyALaterLevelOfOnePartStartsWithoutTheLoadingWindow)
{
    // The rounds must run in this order within one run, since the first two differ only in whether
    // a level was loaded before.
    const struct {
        int subLevels;
        bool showsLoading;
    } startsOfOneRun[] = {{1, true}, {1, false}, {2, true}};

    Player player;
    player.choose("playbutton");
    for (const auto& start : startsOfOneRun) {
        Player::writeLevel("sink1part1", start.subLevels);
        player.choose("sink1part1");
        // Only a tap and a short wait, so that the loading window is still there to be seen if it
        // comes at all.
        player.tap(player.shown("playlevelwindowplaybutton"));
        player.wait(1);
        EXPECT_EQ(player.isShown(ScreenName::levelLoadingWindow), start.showsLoading);
        EXPECT_EQ(player.isShown(ScreenName::gameWindow), !start.showsLoading);
        player.draw();

        ASSERT_TRUE(player.waitFor(ScreenName::gameWindow));
        EXPECT_TRUE(NewMusicSystem::instance().isPlaying())
            << "a level that names no song is silent";
        // Returns to the map, from which the next round starts its level.
        GameWindow::find()->setPauseTransition();
        player.settle();
        player.choose("pauselevelselect");
    }
}

TEST(LevelSelectTest, ContinueKeepsTheSavedPositionAndRestartForgetsIt)
{
    // The parts of a level are numbered from 0, so the saved position is the second of two.
    // "continue" must lead there and "restart" to the first.
    for (const auto& [button, subLevel] :
         {std::pair{"continue", "sink1part1_1"}, {"restart", "sink1part1_0"}}) {
        Player player;
        Player::writeLevel("sink1part1", 2);
        // Gives the level a song of its own, by which the test can tell it from any other music.
        support::runLua("function levelmusic_default() addAllowedSong('muito') end");
        // Saved before the panel is opened, which therefore has "continue" and "restart" but no
        // play button.
        savePosition("sink1part1", "sink1part1_1");
        player.choose("playbutton");
        player.choose("sink1part1");
        player.look("panel_saved");
        EXPECT_FALSE(player.findShown("playlevelwindowplaybutton"));

        player.choose(button);
        ASSERT_TRUE(player.isShown(ScreenName::gameWindow));
        EXPECT_EQ(GameWindow::find()->getLevelFilename(), subLevel);
        EXPECT_TRUE(Player::playsSong(NewMusicSystem::songStringToInt("muito")))
            << "the level's own song doesn't play";
    }
}

TEST(LevelSelectTest, ALevelThatCannotStartLeavesTheMapAndTheSavedPosition)
{
    Player player;
    Player::writeLevel("sink1part1", 2);
    savePosition("sink1part1", "sink1part1_1");
    player.choose("playbutton");
    player.choose("sink1part1");
    // The level loses its parts only after the panel has opened, so "restart" can still be pressed
    // but finds nothing to start.
    Player::writeLevel("sink1part1", 0);

    player.choose("restart");
    support::runLua("loadLevel('nowhere')");
    EXPECT_EQ(dynamic_cast<BGUI::ConsolePrompt&>(*BGUI::gameServices.console).getOldLines().back(),
              "loadLevel: no level \"nowhere\" can be played");
    player.settle();
    EXPECT_EQ(player.shown().getName(), ScreenName::levelSelect);
    // One entry comes from "restart" and one from the script that asks for an unknown level.
    EXPECT_EQ(player.log.count("is missing or has no sub-level"), 2);

    // The level is whole again before the question, so the answer depends on the saved position
    // and not on the empty level.
    Player::writeLevel("sink1part1", 2);
    EXPECT_TRUE(MidLevelProgress::instance().multiLevelHasSavedProgress(
        Options::instance().getDifficulty(), {"sink1part1"}));
}

TEST(LevelSelectTest, ABrokenSubLevelLeadsFromTheLoadingWindowBackToTheMap)
{
    Player player;
    Player::writeLevel("sink1part1", 2);
    // Only the file of the first part is broken. The level itself still has two parts, so the
    // start gets as far as the loading window before it fails.
    ASSERT_TRUE(host::files::writeAtomic(
        BGUI::Pathnames::instance().getLevels() + "sink1part1_0.xml", "broken"));
    player.choose("playbutton");
    player.choose("sink1part1");
    player.choose("playlevelwindowplaybutton");

    EXPECT_EQ(player.shown().getName(), ScreenName::levelSelect);
    // The level's button must be there too, so that the player can go on from the map.
    EXPECT_TRUE(player.findShown("sink1part1"));
}

// Authors type this into the console to try their levels.
TEST(LevelSelectTest, AScriptStartsALevelOnlyFromTheMap)
{
    Player player;
    Player::writeLevel("pond", 1);
    // The player is still at the main menu, so the script must not load anything.
    support::runLua("loadLevel('pond')");
    EXPECT_FALSE(GameWindow::find()->getLevel());

    player.choose("playbutton");
    support::runLua("loadLevel('pond', 1)");
    ASSERT_TRUE(player.waitFor(ScreenName::gameWindow));
    // The second argument of loadLevel ends up as the second value of the key, which holds the
    // number of players.
    EXPECT_EQ(GameWindow::find()->getLevelKey(), (LevelKey{"pond", 1, false}));
}

// The level sink1 ends the first chapter. One can get there past moby1 without winning that.
TEST(LevelSelectTest, RemindsOfALevelThatWasPassedOver)
{
    Player player;
    Player::win("fisherman1");
    player.choose("playbutton");
    EXPECT_FALSE(player.findShown("flashinglevelreminderwindow")) << "it comes too soon";
    player.choose("levelselectbackbutton");

    // The reminder depends on the level played last, so this sets it without a victory in moby1.
    LevelProgress::instance().setLastPlayedLevel("sink1");
    player.choose("playbutton");
    player.choose("levelselectbackbutton"); // ignored while the reminder is open
    ASSERT_TRUE(player.findShown("flashinglevelreminderwindow")) << "no reminder comes";
    player.choose("ok");
    player.choose("levelselectbackbutton");

    // The level played last is still sink1, so only this victory can keep the reminder away.
    Player::win("moby1");
    player.choose("playbutton");
    EXPECT_FALSE(player.findShown("flashinglevelreminderwindow")) << "it comes after the victory";
}

// No screen opens this window; the panel of a level offers the same.
TEST(LevelSelectTest, TheContinueWindowKeepsTheFirstAnswer)
{
    Player player;
    // Declared after the player, so it is destroyed before the root window that it is added to.
    LevelSelectContinueWindow window;
    player.root().addWindow(&window);
    window.setLevel({"plankton1"});
    window.setVisible(true);
    player.look("continue");

    // Both buttons are pressed one after the other. Only the first may count, so that the window
    // doesn't report two answers.
    player.choose("restart");
    player.choose("continue");
    EXPECT_TRUE(window.isRestartPressed());
    EXPECT_FALSE(window.isContinuePressed());
    // Showing the window anew must forget the old answer, or it would be taken for the answer
    // about the next level.
    window.setVisible(false);
    window.setVisible(true);
    EXPECT_FALSE(window.isRestartPressed());
}
