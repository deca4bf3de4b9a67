/*
 * Plays levels to their end and checks what follows: the window that comes, its message, the saved
 * time and meals, the medal, the cheer and the song. Most tests write a level to disk with
 * support::TestLevel, start it through the fixture's game and force the outcome by a meal, a
 * changed area or the death of a player. They then wait for the victory or failure window, since
 * the decision and its window are separate moments. Other tests fill the victory window by hand
 * and compare drawn pixels, with no level won. The last two tests need no game at all and call the
 * count and the choice of a promotion directly.
 */
#include "play/PlayFixture.h"

#include "audio/NewMusicSystem.h"
#include "core/text/Text.h"
#include "entities/EntityEmitter.h"
#include "play/dialogs/FailureWindow.h"
#include "play/dialogs/VictoryWindow.h"
#include "profile/LevelProgress.h"
#include "support/GameStep.h"
#include "support/RunLua.h"

#include <set>

using BGUI::ClipRect;

namespace {

class OutcomeTest : public PlayFixture {
protected:
    // The tests reach into the windows that the game itself shows, so whatever they set here, such
    // as a list of meals, stays set until it is taken back.
    VictoryWindow& victory() { return game.screen<VictoryWindow>(ScreenName::victoryWindow); }
    FailureWindow& failure() { return game.screen<FailureWindow>(ScreenName::failureWindow); }

    // Labels are found by their place among the window's labels, the total first and the time
    // second. A label added before them in the window would make these tests read the wrong text.
    const BGUI::Label& totalLabel() { return *labelsIn(victory()).at(0); }
    const BGUI::Label& timeLabel() { return *labelsIn(victory()).at(1); }

    // Whether the marker of a new record blinks beside the time.
    bool marksRecord()
    {
        // Compares a strip of the screen, 36 pixels wide and starting 4 pixels right of the time,
        // with itself over 0.8 seconds. A single change counts as blinking, so anything else that
        // moves in the strip would give a false yes.
        const BGUI::Label& time = timeLabel();
        const auto besideTime = [&] {
            game.draw();
            return game.pixelsIn(
                {time.getRight() + 4, time.getTop(), time.getRight() + 40, time.getBottom()});
        };
        game.wait(1); // until no particles of the victory fly there
        const auto before = besideTime();
        // The look is taken every tenth of a second, up to eight times, because one look can't
        // tell a steady picture from a blinking one. A marker that blinks more slowly than 0.8
        // seconds could be missed.
        for (int tenth = 0; tenth < 8; ++tenth) {
            game.wait(0.1);
            if (besideTime() != before)
                return true;
        }
        return false;
    }

    // Draws only the medal and the meals of the victory window, all of them counted, and returns their area.
    ClipRect drawResult(EatenEntities* meals = nullptr)
    {
        // The count must be finished after the list is set and before drawing, or the area would
        // depend on how far the count has come. With no list, the medal is all that is left to
        // measure.
        victory().setEatenEntities(meals);
        victory().setFinishedCountingEntities();
        const ClipRect area =
            game.drawnArea([this] { victory().drawBetweenWindowAndTransition(); });
        victory().setEatenEntities(nullptr); // the list may end before the window
        return area;
    }

    // Writes the level but doesn't start it, so that a test can choose between one and two
    // players.
    static void writeTrap()
    {
        support::TestLevel level("trap");
        addPond(level, "trap1a");
        level.addEntity(hunter, {-300, 500}, 30000);
        level.save();
    }

    // Wins by a real meal, with a trigger area of 2200 that this one meal must reach. The ASSERT
    // macros leave only this helper when they fail, not the test that called it, so later failures
    // of a test may stem from here.
    void winListedLevel(bool cheated = false)
    {
        support::TestLevel level(listedLevel);
        addPond(level, "pond1a").triggerArea = 2200;
        level.addEntity(food, foodPos, foodArea);
        level.save();
        ASSERT_TRUE(game.startLevel(listedLevel));
        // Must come after the start and before the meal, because the meal decides the level and
        // with it what is recorded.
        game.window().setCheated(cheated);
        ASSERT_TRUE(eatFood());
        ASSERT_TRUE(game.waitFor(ScreenName::victoryWindow));
    }

    // Kills the first player directly, which spares the tests a hunter and gives the same wait for
    // the failure window.
    void lose()
    {
        game.player().destroySelf();
        ASSERT_TRUE(game.waitFor(ScreenName::failureWindow));
    }

    // Not static, so the number is looked up anew for each test, after the base class with its
    // game has been constructed.
    const int songOfPlay = NewMusicSystem::songStringToInt("muito");
};

}

TEST_F(OutcomeTest, GrowingToTheTriggerWinsAndIsSaved)
{
    winListedLevel();
    EXPECT_FALSE(game.window().isVisible());
    EXPECT_TRUE(marksRecord());

    // Difficulty and time are taken before the restart, so that the saved record is compared with
    // the level as it was won and not with the state of the window afterwards.
    const int difficulty = game.window().getDifficulty();
    // The window keeps seconds and the record whole milliseconds, so 12.3456 seconds must be saved
    // as 12346. Cutting off instead of rounding would differ by one.
    const int milliseconds = static_cast<int>(std::lround(game.window().getLevelTime() * 1000));
    game.restart();
    const auto* result = LevelProgress::instance().getLevelProgressItem(difficulty, {listedLevel});
    ASSERT_TRUE(result);
    EXPECT_EQ(result->bestTime, milliseconds);
    EXPECT_EQ(TotalEntitiesEaten::instance().getTotalEntitiesEaten(), 1);
}

// One second is spent in each of two sub-levels, so the sum must be about 2. If the time began
// again with the second sub-level it would be about 1, and if the wait for the window counted, it
// would exceed the tolerance of 0.1.
TEST_F(OutcomeTest, TheTimeOfAVictoryIsThatOfAllSubLevelsWithoutTheCheer)
{
    startRiver();
    game.wait(1);
    game.window().nextInMultiLevel();
    game.wait(1);
    // The player is given the size that wins the current sub-level, so no time is lost on hunting
    // for food.
    game.player().setActualArea(game.window().getLevel()->triggerArea);
    ASSERT_TRUE(game.waitFor(ScreenName::victoryWindow));
    EXPECT_NEAR(game.window().getLevelTime(), 2, 0.1);
    // The label shows hundredths, so 2.034 seconds become 203 before they are formatted. The
    // expected text is built from the measured time, as the exact number of steps may vary.
    const int hundredths = BGUI::roundToInt(game.window().getLevelTime() * 100);
    EXPECT_EQ(timeLabel().getText(),
              BGUI::localText("timetaken", BGUI::timeHundredthsToHundredthsDisplay(hundredths)));
}

// The total is read directly after the click, with no step of waiting between, so the press itself
// has to bring the count to its end.
TEST_F(OutcomeTest, APressHurriesTheCountOfTheMeals)
{
    winListedLevel();
    game.click((victory().getLeft() + victory().getRight()) / 2, victory().getTop() + 300);
    EXPECT_EQ(victory().getCountUp().getTotal(), 1);
    EXPECT_EQ(totalLabel().getText(), BGUI::localText("totaleaten", "1"));
}

TEST_F(OutcomeTest, TheCountOfTheMealsIsHeard)
{
    winListedLevel();
    // The click of the count is short and comes some time after the window, hence the repeated
    // question instead of a single one.
    EXPECT_TRUE(game.waitUntil([&] { return game.isHeard("click"); }));
}

// Tries the lowest and the highest difficulty. The gold time itself still earns gold, so the limit
// is inclusive, and 10 milliseconds more, the smallest step that the time label can show, already
// means silver. This needs a silver time at least 10 milliseconds above the gold one.
TEST_F(OutcomeTest, EachDifficultyHasItsOwnTimeForAGoldMedal)
{
    for (const int difficulty : {0, numDifficulties - 1}) {
        int gold = 0, silver = 0, bronze = 0; // milliseconds
        LevelDefinitions::instance().getMedalTimes(difficulty, {"lobster1"}, gold, silver, bronze);
        victory().setLevelTime(gold, {"lobster1"}, difficulty);
        EXPECT_EQ(victory().getMedal(), LevelDefinitions::gold) << difficulty;
        victory().setLevelTime(gold + 10, {"lobster1"}, difficulty);
        EXPECT_EQ(victory().getMedal(), LevelDefinitions::silver) << difficulty;
    }
}

TEST_F(OutcomeTest, OnlyTheBuiltInLevelsHaveMedals)
{
    // One millisecond would beat the time of any medal, so only the missing medal times of "pond"
    // can explain the result.
    victory().setLevelTime(1, {"pond"}, 0);
    EXPECT_EQ(victory().getMedal(), LevelDefinitions::noMedal);
}

TEST_F(OutcomeTest, TheVictoryWindowShowsTheMedalBelowTheTime)
{
    victory().setVisible(true);
    victory().setIsNewRecord(false);
    game.step();
    // Returns the pixels of just the area that was drawn, so two results differ when either the
    // size or the picture of the medal does.
    const auto lookAfter = [&](int milliseconds) {
        victory().setLevelTime(milliseconds, {"lobster1"}, 0);
        return game.pixelsIn(drawResult());
    };
    // One millisecond and 3,600,000, which is an hour, lie at the two ends of what a player may
    // need, so they can't earn the same medal.
    const std::vector<support::Pixel> fast = lookAfter(1);
    EXPECT_FALSE(fast.empty()) << "there are no stars";
    EXPECT_FALSE(lookAfter(3'600'000) == fast) << "a slow player has the same stars";
    // The limit is the middle of the label's height, not its lower edge, so the stars may reach a
    // little into the label's empty margin.
    EXPECT_GT(drawResult().top, (timeLabel().getTop() + timeLabel().getBottom()) / 2)
        << "the stars cover the time";
}

TEST_F(OutcomeTest, ContinueLeadsToTheMapWithTheMenusSong)
{
    winListedLevel();
    // Another song is started first, so the menu's song at the end can't be one that was already
    // playing.
    NewMusicSystem::instance().playSong(songOfPlay);
    game.tap(ScreenName::victoryWindow, "continue");
    EXPECT_TRUE(game.waitFor(ScreenName::levelSelect));
    EXPECT_TRUE(game.playsSong(NewMusicSystem::menuSong));
}

// Wins in the same way as a fair player, with only the flag set. Neither the marker nor the saved
// progress may show the victory.
TEST_F(OutcomeTest, ACheatedVictoryIsNotRecorded)
{
    winListedLevel(true);
    EXPECT_FALSE(marksRecord());
    EXPECT_FALSE(
        LevelProgress::instance().getLevelComplete(game.window().getDifficulty(), {listedLevel}));
}

TEST_F(OutcomeTest, SpecialsWinButNotAtOnceAndSizeDoesNot)
{
    support::TestLevel level("pearls");
    level.multiLevel.setVictoryType(MultiLevel::specials);
    // The player is far larger than 1 from the start. If size still counted in a level of this
    // victory type, the level would be won before the meal.
    addPond(level, "pearls1a").triggerArea = 1;
    level.addEntity(food, {120, 500}, foodArea).setSpecial(1);
    level.save();
    ASSERT_TRUE(game.startLevel("pearls"));

    ASSERT_TRUE(eatFood({120, 500}));
    // Eating the special starts the victory but doesn't complete it in the same moment. The window
    // comes later, and the level time above 1 shows that the delay is part of play.
    EXPECT_FALSE(game.window().isWon());
    game.wait(0.3);
    game.keepPicture("specials");
    ASSERT_TRUE(game.waitFor(ScreenName::victoryWindow));
    EXPECT_GT(game.window().getLevelTime(), 1) << "the level is won before anybody has seen it";
}

// Each of three sub-levels asks for one special. One eaten special must lead from the first to the
// second, while the status shows 1 out of 3, the number of the whole level, and not 0 out of 1 for
// the new sub-level.
TEST_F(OutcomeTest, EachSubLevelHasItsOwnSpecials)
{
    support::TestLevel level("pearls");
    level.multiLevel.setVictoryType(MultiLevel::specials);
    level.multiLevel.setNumSpecialEntities(3);
    for (const char* name : {"pearls1a", "pearls1b", "pearls1c"})
        addPond(level, name).triggerSpecial = 1;
    level.save();
    ASSERT_TRUE(game.startLevel("pearls"));
    // The special is reported directly instead of being eaten, so the test doesn't depend on food
    // in any sub-level.
    game.window().addSpecialEntityEaten();
    game.wait(1);
    EXPECT_EQ(game.window().getLevelFilename(), "pearls1b");
    EXPECT_EQ(labelsIn(display("levelstatus")).at(0)->getText(),
              BGUI::localText("numberoutofnumbereaten", "1", "3"))
        << "the status doesn't count those of the whole level";
}

TEST_F(OutcomeTest, EachKindOfWinnerCheersInItsOwnVoice)
{
    using support::TestLevel;
    std::set<std::string> cheers;
    for (const auto creature : {TestLevel::dolphin, TestLevel::shark, TestLevel::goldfish}) {
        TestLevel level("pond");
        // A trigger area of 1 is exceeded at the start, so the level is won at once and the cheer
        // can be asked for right after the start.
        level.addSubLevel("pond1a").triggerArea = 1;
        level.addStart(start, startArea, creature);
        level.save();
        ASSERT_TRUE(game.startLevel("pond"));
        // The cheers are gathered in a set, where repeated ones fall together. It holds three
        // names only if each of the three was heard at least once, so a creature that borrowed
        // another's voice would leave it short.
        for (const char* cheer : {"dolphinvictory", "goovictory1", "goovictory2"}) {
            if (game.isHeard(cheer))
                cheers.insert(cheer);
        }
    }
    EXPECT_EQ(cheers.size(), 3);
}

// A trigger of half the start area wins at once. The number of sparkles is checked first, because
// the loop over them would pass without checking anything if there were none.
TEST_F(OutcomeTest, SparklesFlyFromTheWinner)
{
    writePond(startArea / 2);
    ASSERT_TRUE(game.startLevel("pond"));
    game.wait(0.2);
    const ParticleEngine& sparkles = *game.manager().getAdditiveParticleEngine();
    EXPECT_GT(sparkles.getNumActive(), 0);
    // These sparkles belong to the manager's engine and lie in screen coordinates, so the winner's
    // place in the world has to be converted before the distance is measured.
    const BGUI::Vector2d winner = game.toScreen(game.player().getPos());
    sparkles.forEachActive([&](const Particle& sparkle) {
        EXPECT_LT((sparkle.pos - winner).getR(), 400);
        EXPECT_LT(sparkle.size, 100) << "a sparkle hides the winner";
    });
}

// Each loss must be larger than the one before but less than ten times as large. As last starts at
// 1, the first loss must lie between 1 and 10; if it were 4, the next would have to lie between 4
// and 40.
TEST_F(OutcomeTest, ABiteCostsMoreAtEachDifficulty)
{
    writePond();
    const auto biter = support::TestLevel::makeEntity(hunter, 30000);
    biter->setFracDamage(0.01);
    biter->setAbsDamage(50);
    double last = 1;
    for (int difficulty = 0; difficulty < numDifficulties; ++difficulty) {
        Options::instance().setDifficulty(difficulty);
        ASSERT_TRUE(game.startLevel("pond"));
        // The same area before each bite makes the losses comparable, since part of the damage is
        // a fraction of the victim.
        game.player().setActualArea(5000);
        biter->damageEntity(game.player());
        const double loss = 5000 - game.player().getActualArea();
        EXPECT_GT(loss, last) << difficulty;
        EXPECT_LT(loss, 10 * last) << "a bite costs far too much at difficulty " << difficulty;
        last = loss;
    }
}

TEST_F(OutcomeTest, OnlyAtVeryHardDoHuntersSwallowThePlayerWhole)
{
    writePond();
    for (int difficulty = 0; difficulty < numDifficulties; ++difficulty) {
        Options::instance().setDifficulty(difficulty);
        ASSERT_TRUE(game.startLevel("pond"));
        const auto shark = support::TestLevel::makeEntity("greatwhiteshark_fisherman1", 30000);
        // Comparing the two truth values checks both directions: the hunter must swallow the
        // player at the one difficulty and must refuse at each other one.
        EXPECT_EQ(shark->wouldEat(game.player()), difficulty == difficultyToInt("veryhard"))
            << difficulty;
    }
}

TEST_F(OutcomeTest, BeingEatenLoses)
{
    writeTrap();
    ASSERT_TRUE(game.startLevel("trap"));
    ASSERT_TRUE(game.waitFor(ScreenName::failureWindow, 9));
    EXPECT_EQ(failure().getMessage(), text("failureeaten"));
}

// Play must be ready directly after the tap, while the failure window may still take time to
// vanish. That is why only its visibility is waited for.
TEST_F(OutcomeTest, RetryStartsAfresh)
{
    startPond();
    lose();
    game.tap(ScreenName::failureWindow, "retry");
    EXPECT_FALSE(game.window().isLost());
    EXPECT_FALSE(game.window().isPaused());
    EXPECT_FALSE(game.player().isDead());
    EXPECT_TRUE(game.waitUntil([&] { return !failure().isVisible(); }));
    EXPECT_TRUE(game.window().isVisible());
}

TEST_F(OutcomeTest, AFailureHasTheMenusSongAndARetryOneOfPlay)
{
    startPond();
    NewMusicSystem::instance().playSong(songOfPlay);
    lose();
    EXPECT_TRUE(game.playsSong(NewMusicSystem::menuSong));

    // With a single allowed song, the choice that a retry makes is certain and can be compared.
    // Without this, another song of play would be just as right.
    NewMusicSystem::instance().jukeClearAllowedSongs();
    NewMusicSystem::instance().jukeAddAllowedSong(songOfPlay);
    game.tap(ScreenName::failureWindow, "retry");
    EXPECT_TRUE(game.playsSong(songOfPlay));
}

TEST_F(OutcomeTest, ARetryThroughTheLoadingWindowHasASongOfTheLevel)
{
    // The script function that picks the level's music is replaced by one that allows only this
    // song, so the outcome doesn't depend on chance or on the scripts of the game.
    support::runLua("function levelmusic_default() addAllowedSong('muito') end");
    startRiver();
    lose();
    game.tap(ScreenName::failureWindow, "retry");
    ASSERT_TRUE(game.waitFor(ScreenName::levelLoadingWindow));
    game.draw(); // the level loads once the message has been seen
    ASSERT_TRUE(game.waitUntil([&] { return !game.window().isPaused(); }));
    EXPECT_TRUE(game.playsSong(songOfPlay)) << "the menu's song goes on";
}

TEST_F(OutcomeTest, ATorpedoedPlayerIsNotToldThatItWasEaten)
{
    writePond();
    ASSERT_TRUE(game.startLevel("pond", 2));
    // Players are counted from 0, so this is the second one. Nothing has eaten it, so the message
    // must not be the one about being eaten.
    game.player(1).destroySelf(); // as a torpedo does
    ASSERT_TRUE(game.waitFor(ScreenName::failureWindow));
    EXPECT_EQ(failure().getMessage(), text("torpedofail"));
}

TEST_F(OutcomeTest, AWarningSignDarkensWithTheScreen)
{
    support::TestLevel level("pond");
    addPond(level, "pond1a");
    level.addEntity(hunter, {-650, 500}, 30000);
    level.save();
    ASSERT_TRUE(game.startLevel("pond"));
    const auto reddest = [&] { // beside the left edge, where the sign is
        game.draw();
        // Takes the greatest pixel of a narrow strip, x from 8 to 30 and y from 300 to 500, and
        // returns its first channel, which is red.
        return std::ranges::max(game.pixelsIn({8, 300, 30, 500}))[0];
    };
    game.step();
    // Proves that the sign is there and bright. Without this, the later wait for a value below 100
    // could succeed with no sign at all.
    ASSERT_GT(reddest(), 150);

    game.player().destroySelf();
    ASSERT_TRUE(game.waitUntil([&] { return game.window().getTransition(); }));
    EXPECT_TRUE(game.waitUntil([&] { return reddest() < 100; }));
    // The wait above would also succeed once the screen is wholly dark. That the transition still
    // runs shows that the sign darkened on the way.
    EXPECT_TRUE(game.window().getTransition()) << "the sign is bright until the screen is dark";
}

// Uses the same trap as for one player, but the message must be the one for two, though the hunter
// needs to catch just one of them.
TEST_F(OutcomeTest, OneOfTwoBeingEatenLosesForBoth)
{
    writeTrap();
    ASSERT_TRUE(game.startLevel("trap", 2));
    ASSERT_TRUE(game.waitFor(ScreenName::failureWindow, 9));
    EXPECT_EQ(failure().getMessage(), text("failureeaten2"));
}

TEST_F(OutcomeTest, EveryVictoryEndsWithTheMenusSong)
{
    // The second round checks that the song also changes when a victory window has been shown
    // before, as a flag left over from the first would prevent it.
    for (const int victory : {1, 2}) {
        NewMusicSystem::instance().playSong(songOfPlay);
        winListedLevel();
        EXPECT_TRUE(game.waitUntil([&] { return !game.isHeard("goovictory2"); })) << victory;
        // The window gets one more step in which to notice that the cheer has ended, since the
        // song changes only then.
        game.step();
        EXPECT_TRUE(game.playsSong(NewMusicSystem::menuSong)) << victory;
    }
}

// The cheer is started by hand and the window shown without a victory, so the very first step
// finds the sound still playing and must leave the song alone.
TEST_F(OutcomeTest, TheMenusSongWaitsForTheEndOfTheCheer)
{
    NewMusicSystem::instance().playSong(songOfPlay);
    SoundEffectSystem::instance().getSoundEffect("goovictory2")->play(1, 0);
    victory().setVisible(true);
    game.step();
    EXPECT_TRUE(game.playsSong(songOfPlay));
}

TEST_F(OutcomeTest, EveryKindThatWasEatenHasItsPlaceAboveTheTotal)
{
    victory().setVisible(true);
    game.step();
    EatenEntities eaten;
    std::vector<ClipRect> areas;
    // The same list grows with each pass and is drawn each time, so sizes from few to many kinds
    // are checked for staying inside the window and above the total. The loop ends by the size of
    // the list, not by the number of passes.
    for (const auto& [name, definition] : ElementEntityDefs::instance().getDefs()) {
        eaten.addEntity(*definition);
        const ClipRect drawn = drawResult(&eaten);
        EXPECT_GT(drawn.left, victory().getLeft()) << eaten.size();
        EXPECT_LT(drawn.right, victory().getRight()) << eaten.size();
        EXPECT_LT(drawn.bottom, totalLabel().getTop()) << eaten.size();
        areas.push_back(drawn);
        if (eaten.size() == 20)
            break;
    }
    // The area covers the whole drawing, so it can grow to the right only if pictures stand side
    // by side, and downwards only if a further row was begun.
    EXPECT_GT(areas.back().right, areas.front().right) << "the pictures of a row cover each other";
    EXPECT_GT(areas.back().bottom, areas.front().bottom) << "the rows cover each other";

    std::set<int> kinds;
    // Inserting into a set reports false for an index that is already there, which reveals a kind
    // listed twice.
    for (const EntityNum& entry : eaten)
        EXPECT_TRUE(kinds.insert(entry.eatenEntityIndex).second) << "a kind has two places";
}

TEST_F(OutcomeTest, ThePictureOfAMealAndItsNumberDoNotHideEachOther)
{
    startPond(); // which loads the pictures
    victory().setVisible(true);
    game.step();
    EatenEntities crates;
    // Adds one more of the same kind to the same list, so the picture stays and only its number
    // changes from one call to the next.
    const auto addCrate = [&] {
        crates.addEntity(*ElementEntityDefs::instance().getDef("woodencratesquare_base"));
        return game.pixelsIn(drawResult(&crates));
    };
    const std::vector<support::Pixel> one = addCrate();
    const std::vector<support::Pixel> two = addCrate();
    // Pixels are compared index by index, which makes sense only when both drawings have equally
    // many. An area of 60 by 40 has 2400 pixels, of which between 1 and 599 may differ.
    ASSERT_EQ(one.size(), two.size());
    int changes = 0;
    for (std::size_t i = 0; i < one.size(); ++i)
        changes += one[i] != two[i];
    EXPECT_GT(changes, 0) << "the picture hides the number";
    EXPECT_LT(changes, std::ssize(one) / 4) << "the number hides the picture";
}

TEST_F(OutcomeTest, AMealIsShownLyingAsItSwimsAndAsLargeAsItsPlace)
{
    startPond(); // which loads the pictures
    constexpr int size = 100;
    const auto fish = copyForDisplay(*ElementEntityDefs::instance().getDef("barracuda_base"));
    const ClipRect drawn =
        game.drawnArea([&] { fish->drawToScreen({400, 300}, 0, size, 1, false); });
    const int width = drawn.right - drawn.left;
    // More than twice as wide as high means that the fish lies flat. The width may miss the wanted
    // 100 by up to 33, as the division is one of whole numbers.
    EXPECT_GT(width, 2 * (drawn.bottom - drawn.top));
    EXPECT_NEAR(width, size, size / 3);
}

// Half a second passes before the victory or failure window comes.
TEST_F(OutcomeTest, MealsCountFromTheMomentInWhichTheLevelIsDecided)
{
    for (const bool wins : {true, false}) {
        // With 2200 the meal wins. With 100000 it can't, and the level is lost later for want of
        // food, which explains the longer limit of the wait below.
        writePond(wins ? 2200 : 100000);
        ASSERT_TRUE(game.startLevel("pond"));
        // The total goes on from one round to the next, so it is read anew and only differences
        // are compared.
        const int before = TotalEntitiesEaten::instance().getTotalEntitiesEaten();
        ASSERT_TRUE(eatFood());
        ASSERT_TRUE(game.waitUntil([&] { return game.window().isOver(); }, 20));
        // The total must already be stored when the level is decided, before any window is there.
        // The next meal is then reported in the gap and has to be added on top, without the first
        // being counted twice.
        EXPECT_EQ(TotalEntitiesEaten::instance().getTotalEntitiesEaten(), before + 1)
            << "whoever closes the game now loses the meals";

        reportMeal(food);
        EXPECT_TRUE(game.waitFor(wins ? ScreenName::victoryWindow : ScreenName::failureWindow));
        EXPECT_EQ(TotalEntitiesEaten::instance().getTotalEntitiesEaten(), before + 2)
            << "a meal after the decision is lost";
        game.screen(ScreenName::victoryWindow).setVisible(false);
    }
}

// Tries both outcomes and both ways into a pause, the key and the one that play takes by itself.
// Either would hold the level still, and the end screen would never come.
TEST_F(OutcomeTest, NoPauseKeepsTheEndScreenOfADecidedLevelAway)
{
    for (const bool wins : {true, false}) {
        writePond(wins ? startArea / 2 : 100000);
        ASSERT_TRUE(game.startLevel("pond"));
        if (!wins)
            game.player().destroySelf();
        ASSERT_TRUE(game.waitUntil([&] { return game.window().isOver(); }));

        game.key(host::Key::escape);
        game.manager().pauseIfInGameWindow();
        EXPECT_TRUE(game.waitFor(wins ? ScreenName::victoryWindow : ScreenName::failureWindow));
        EXPECT_FALSE(game.screen(ScreenName::gamePaused).isVisible());
        game.screen(ScreenName::victoryWindow).setVisible(false);
    }
}

TEST_F(OutcomeTest, RunningOutOfFoodLosesSomeTimeAfterTheLastMeal)
{
    startPond();
    // After the meal, 17 and 5 seconds make 22, past the moment at which the search would have
    // found nothing. The level must still go on then and be lost only later.
    game.wait(17); // until a search for food is due soon, which the meal puts off
    ASSERT_FALSE(game.window().isLost()) << "the level is lost though there is food";

    ASSERT_TRUE(eatFood());
    game.wait(5);
    EXPECT_FALSE(game.window().isLost());
    ASSERT_TRUE(game.waitFor(ScreenName::failureWindow, 20));
    EXPECT_EQ(failure().getMessage(), text("failurenothingsmaller"));
}

TEST_F(OutcomeTest, AnEmitterOfFoodKeepsTheLevelGoing)
{
    support::TestLevel level("desert");
    addPond(level, "desert1a");
    // The emitter itself has four times the start area and is too large to eat. Its creatures have
    // 0.4 times its width, thus 0.16 times its area, which makes 0.64 of the start area.
    auto& emitter = level.addEntity(food, {1500, 1000}, 4 * startArea);
    emitter.setEntityEmitter(std::make_shared<EntityEmitter>());
    // It makes creatures of 0.4 times its own width, so they are smaller than the player.
    emitter.getEntityEmitter()->settings = {.minSizeMult = 0.4, .maxEntities = 0};
    level.save();
    ASSERT_TRUE(game.startLevel("desert"));
    game.wait(20);
    EXPECT_FALSE(game.window().isLost());

    // Shrinking the player turns the same emitter from a source of food into none, so the level
    // must look at sizes and not merely at whether an emitter exists.
    game.player().setActualArea(100);
    game.wait(20);
    EXPECT_TRUE(game.window().isLost())
        << "the level goes on though all that it makes is too large";
}

TEST_F(OutcomeTest, FoodThatAScriptIsToMakeKeepsTheLevelGoing)
{
    support::TestLevel level("desert");
    addPond(level, "desert1a");
    level.addEntity("jump_hoop_damager", {-1500, 1000}, 50); // is never food
    level.save();
    ASSERT_TRUE(game.startLevel("desert"));
    // The promise is kept under a name, and taking it back needs the same one. While it stands,
    // the level may not be lost, though nothing edible is in it.
    game.window().addScriptedEntityEmitting("crumbs", 100);
    game.wait(20);
    EXPECT_FALSE(game.window().isLost());

    game.window().removeScriptedEntityEmitting("crumbs");
    game.wait(20);
    EXPECT_TRUE(game.window().isLost());
}

TEST_F(OutcomeTest, ALevelMayTellInItsOwnWordsThatThePlayerStarves)
{
    support::TestLevel level("desert");
    level.multiLevel.setSmallerFailureStringID("manatee1starved");
    addPond(level, "desert1a");
    level.save();
    ASSERT_TRUE(game.startLevel("desert"));
    ASSERT_TRUE(game.waitFor(ScreenName::failureWindow, 20));
    EXPECT_EQ(failure().getMessage(), text("manatee1starved"));
}

// The victory window counts the player's meals like this.
TEST(EatenCountUpTest, TakesLongerForMoreMealsButNobodyWaitsForLong)
{
    // Sets the length of a step for as long as the object lives, so it must stay until the end of
    // the test and agree with the 0.016 used below to turn steps into seconds.
    const support::GameStep step(0.016);
    const auto secondsFor = [](int meals, bool isHurried = false) {
        EatenCountUp countUp;
        countUp.restart({meals});
        if (isHurried)
            countUp.hurry();
        // The cap of 5000 steps, or 80 seconds, ends the loop even if the count never finishes;
        // the check of the total then fails. The limit of 20 seconds equals 1250 steps, and a
        // hurried count may take at most 12.
        int steps = 0;
        for (; !countUp.isFinished() && steps < 5000; ++steps)
            countUp.update();
        EXPECT_EQ(countUp.getTotal(), meals);
        return steps * 0.016;
    };
    EXPECT_LT(secondsFor(10), secondsFor(1000));
    EXPECT_LT(secondsFor(1000), secondsFor(100'000));
    EXPECT_LT(secondsFor(100'000), 20);
    EXPECT_LT(secondsFor(1000, true), 0.2) << "a press doesn't hurry it";
}

// After some victories, the player is shown another game of the same makers.
TEST(PromotionChoiceTest, OffersOnlyGamesThatAreNotInstalled)
{
    constexpr int qv1 = 1, pindlewick = 3, none = -1;
    std::set<int> offered;
    // The answer varies from call to call, so many calls are gathered in a set. It must hold both
    // games that aren't marked as installed and neither the third nor -1.
    for (int i = 0; i < 200; ++i)
        offered.insert(VictoryWindow::getGenericUseIndex({.qv2full = true}));
    EXPECT_EQ(offered, (std::set{qv1, pindlewick}));
    EXPECT_EQ(
        VictoryWindow::getGenericUseIndex({.qv1full = true, .qv2full = true, .pindlewick = true}),
        none);
}
