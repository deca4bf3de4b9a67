#include "play/PlayFixture.h"

#include "audio/NewMusicSystem.h"
#include "core/text/Text.h"
#include "entities/EntityEmitter.h"
#include "play/dialogs/FailureWindow.h"
#include "play/dialogs/VictoryWindow.h"
#include "profile/LevelProgress.h"
#include "support/GameStep.h"
#include "support/Layout.h"

namespace {

class OutcomeTest : public PlayFixture {
protected:
    VictoryWindow& victory() { return game.screen<VictoryWindow>(ScreenName::victoryWindow); }
    FailureWindow& failure() { return game.screen<FailureWindow>(ScreenName::failureWindow); }

    const BGUI::Label& timeLabel() { return *labelsIn(victory()).at(1); } // below the total

    // Whether the marker of a new record blinks beside the time.
    bool marksRecord()
    {
        const BGUI::Label& time = timeLabel();
        const auto besideTime = [&] {
            game.draw();
            return game.pixelsIn(
                {time.getRight() + 4, time.getTop(), time.getRight() + 40, time.getBottom()});
        };
        const auto before = besideTime();
        game.wait(0.31);
        return besideTime() != before;
    }

    // Draws the pictures and numbers of the meals, all of them counted, and returns their corners.
    std::span<const host::Vertex> drawMeals(EatenEntities& meals)
    {
        victory().setEatenEntities(&meals);
        victory().setFinishedCountingEntities();
        support::drawFrame(game.headless, [&] { victory().drawBetweenWindowAndTransition(); });
        return game.headless.engine.queue().vertices();
    }

    static void writeTrap()
    {
        support::TestLevel level("trap");
        addPond(level, "trap1a");
        level.addEntity(hunter, {-300, 500}, 30000);
        level.save();
    }

    // Wins a level of the built-in list, whose files are replaced for the test.
    void winListedLevel(bool cheated)
    {
        support::TestLevel level("ducky1");
        addPond(level, "pond1a").triggerArea = 2200;
        level.addEntity(food, foodPos, foodArea);
        level.save();
        ASSERT_TRUE(game.startLevel("ducky1"));
        game.window().setCheated(cheated);
        ASSERT_TRUE(eatFood());
        ASSERT_TRUE(game.waitFor(ScreenName::victoryWindow));
    }

    const int songOfPlay = NewMusicSystem::songStringToInt("muito");
};

}

TEST_F(OutcomeTest, GrowingToTheTriggerWinsAndIsSaved)
{
    winListedLevel(false);
    EXPECT_FALSE(game.window().isVisible());
    EXPECT_EQ(victory().getMedal(), LevelDefinitions::gold);
    EXPECT_TRUE(isTitled("victorywindowtitle"));
    game.click((victory().getLeft() + victory().getRight()) / 2, victory().getTop() + 300);
    EXPECT_EQ(victory().getCountUp().getTotal(), 1) << "a press hurries the count";
    EXPECT_EQ(labelsIn(victory()).at(0)->getText(), BGUI::localText("totaleaten", "1"));
    EXPECT_TRUE(game.isHeard("click"));

    game.draw();
    const auto colourInFirstCell = [&](int aboveMiddle) {
        return game.headless.pixel((victory().getLeft() + victory().getRight()) / 2 - 107,
                                   victory().getTop() + 211 - aboveMiddle);
    };
    EXPECT_NE(colourInFirstCell(0), colourInFirstCell(38)) << "no picture of what was eaten";

    const int difficulty = game.window().getDifficulty();
    const int milliseconds = static_cast<int>(std::lround(game.window().getLevelTime() * 1000));
    EXPECT_EQ(timeLabel().getText(),
              BGUI::localText("timetaken",
                              BGUI::timeHundredthsToHundredthsDisplay((milliseconds + 5) / 10)));
    EXPECT_TRUE(marksRecord());
    EXPECT_NEAR(game.window().getGameTime() - game.window().getLevelTime(), 0.5, 0.05);

    const auto thirdStar = [&] {
        return game.draw().pixel((victory().getLeft() + victory().getRight()) / 2 + 45,
                                 victory().getTop() + 111);
    };
    const support::Pixel golden = thirdStar();
    EXPECT_LT(timeLabel().getBottom(), victory().getTop() + 111) << "the time is above the stars";
    victory().setLevelTime(milliseconds + 60'000, {"ducky1"}, difficulty);
    EXPECT_NE(thirdStar(), golden);
    for (const int each : {0, numDifficulties - 1}) {
        int limit = 0, silver = 0, bronze = 0;
        LevelDefinitions::instance().getMedalTimes(each, {"lobster1"}, limit, silver, bronze);
        victory().setLevelTime(limit, {"lobster1"}, each);
        EXPECT_EQ(victory().getMedal(), LevelDefinitions::gold) << each;
        victory().setLevelTime(limit + 10, {"lobster1"}, each);
        EXPECT_EQ(victory().getMedal(), LevelDefinitions::silver) << each;
    }

    game.tap(ScreenName::victoryWindow, "continue");
    EXPECT_TRUE(game.waitFor(ScreenName::levelSelect));
    EXPECT_TRUE(game.playsSong(NewMusicSystem::menuSong));

    game.restart();
    const auto* result = LevelProgress::instance().getLevelProgressItem(difficulty, {"ducky1"});
    ASSERT_TRUE(result);
    EXPECT_EQ(result->bestTime, milliseconds);
    EXPECT_EQ(TotalEntitiesEaten::instance().getTotalEntitiesEaten(), 1);
}

TEST_F(OutcomeTest, ACheatedVictoryIsNotRecorded)
{
    winListedLevel(true);
    EXPECT_FALSE(marksRecord());
    EXPECT_FALSE(
        LevelProgress::instance().getLevelComplete(game.window().getDifficulty(), {"ducky1"}));
}

TEST_F(OutcomeTest, SpecialsWinButNotInTheFirstTwoSecondsAndSizeDoesNot)
{
    support::TestLevel level("pearls");
    level.multiLevel.setVictoryType(MultiLevel::specials);
    addPond(level, "pearls1a").triggerArea = 1;
    level.addEntity(food, {120, 500}, foodArea).setSpecial(1);
    level.save();
    ASSERT_TRUE(game.startLevel("pearls"));

    ASSERT_TRUE(eatFood({120, 500}));
    EXPECT_FALSE(game.window().isWon());
    game.wait(0.3);
    game.keepPicture("specials");
    ASSERT_TRUE(game.waitFor(ScreenName::victoryWindow));
    EXPECT_NEAR(game.window().getLevelTime(), 2, 0.02);
    EXPECT_EQ(victory().getMedal(), LevelDefinitions::noMedal); // the level is not in the list
}

TEST_F(OutcomeTest, EachSubLevelHasItsOwnSpecials)
{
    support::TestLevel level("pearls");
    level.multiLevel.setVictoryType(MultiLevel::specials);
    level.multiLevel.setNumSpecialEntities(3);
    for (const char* name : {"pearls1a", "pearls1b", "pearls1c"})
        addPond(level, name).triggerSpecial = 1;
    level.save();
    ASSERT_TRUE(game.startLevel("pearls"));
    game.window().addSpecialEntityEaten();
    game.wait(1);
    EXPECT_EQ(game.window().getLevelFilename(), "pearls1b");
    EXPECT_EQ(labelsIn(*game.window().getChild("levelstatus")).at(0)->getText(), "1 / 3")
        << "the player sees those of the whole level";
}

TEST_F(OutcomeTest, TheWinnerCheersInItsOwnVoice)
{
    using support::TestLevel;
    for (const auto& [creature, cheer] : {std::pair{TestLevel::dolphin, "dolphinvictory"},
                                          {TestLevel::shark, "goovictory2"},
                                          {TestLevel::goldfish, "goovictory1"}}) {
        TestLevel level("pond");
        level.addSubLevel("pond1a").triggerArea = 1;
        level.addStart(start, startArea, creature);
        level.save();
        ASSERT_TRUE(game.startLevel("pond"));
        EXPECT_TRUE(game.isHeard(cheer)) << cheer;
    }
}

TEST_F(OutcomeTest, ABiteCostsMoreAtEachDifficultyAndIsTheLastAtVeryHard)
{
    writePond();
    const auto biter = support::TestLevel::makeEntity(hunter, 30000);
    biter->setFracDamage(0.01);
    biter->setAbsDamage(50);
    const double losses[numDifficulties] = {6.25, 25, 100, 400, 600};
    for (int difficulty = 0; difficulty < numDifficulties; ++difficulty) {
        Options::instance().setDifficulty(difficulty);
        ASSERT_TRUE(game.startLevel("pond"));
        game.player().setActualArea(5000);
        biter->damageEntity(game.player());
        EXPECT_NEAR(5000 - game.player().getActualArea(), losses[difficulty], 1e-6) << difficulty;
        const auto shark = support::TestLevel::makeEntity("greatwhiteshark_fisherman1", 30000);
        EXPECT_EQ(shark->wouldEat(game.player()), difficulty == numDifficulties - 1) << difficulty;
    }
}

TEST_F(OutcomeTest, BeingEatenLosesAndRetryStartsAfresh)
{
    writeTrap();
    NewMusicSystem::instance().playSong(songOfPlay);
    ASSERT_TRUE(game.startLevel("trap"));
    ASSERT_TRUE(game.waitFor(ScreenName::failureWindow, 9));
    EXPECT_EQ(failure().getMessage(), text("failureeaten"));
    support::checkLayout(failure());
    EXPECT_GT(failure().getChild("retry")->getLeft(),
              failure().getChild("retrylevelselect")->getLeft())
        << "the way on is on the right";
    EXPECT_TRUE(isTitled("failurewindowtitle"));
    EXPECT_TRUE(game.playsSong(NewMusicSystem::menuSong));

    NewMusicSystem::instance().jukeClearAllowedSongs();
    NewMusicSystem::instance().jukeAddAllowedSong(songOfPlay);
    game.tap(ScreenName::failureWindow, "retry");
    EXPECT_TRUE(game.playsSong(songOfPlay));
    EXPECT_FALSE(game.window().isLost());
    EXPECT_FALSE(game.window().isPaused());
    EXPECT_FALSE(game.player().isDead());
    EXPECT_TRUE(game.waitUntil([&] { return !failure().isVisible(); }));
    EXPECT_TRUE(game.window().isVisible());
}

TEST_F(OutcomeTest, WhomATorpedoDestroysWasNotEaten)
{
    writePond();
    ASSERT_TRUE(game.startLevel("pond", 2));
    game.player(1).destroySelf();
    ASSERT_TRUE(game.waitFor(ScreenName::failureWindow, 2));
    EXPECT_EQ(failure().getMessage(), text("torpedofail"));
}

TEST_F(OutcomeTest, AWarningSignDarkensWithTheScreen)
{
    support::TestLevel level("pond");
    addPond(level, "pond1a");
    level.addEntity(hunter, {-650, 500}, 30000);
    level.addEntity(hunter, {-574, 70}, 30000);
    level.save();
    ASSERT_TRUE(game.startLevel("pond"));
    const auto reddest = [&] { // beside the left edge, where the sign is
        game.draw();
        return std::ranges::max(game.pixelsIn({8, 300, 30, 500}))[0];
    };
    game.step();
    ASSERT_GT(reddest(), 180);
    const support::Pixel inCorner = game.headless.pixel(48, 44);
    EXPECT_GT(inCorner[0], inCorner[1] + 50) << "a display hides the other sign";

    game.player().destroySelf();
    ASSERT_TRUE(game.waitUntil([&] { return game.window().getTransition(); }));
    game.wait(0.4);
    ASSERT_TRUE(game.window().getTransition());
    EXPECT_LT(reddest(), 100);
}

TEST_F(OutcomeTest, OneOfTwoBeingEatenLosesForBoth)
{
    writeTrap();
    ASSERT_TRUE(game.startLevel("trap", 2));
    ASSERT_TRUE(game.waitFor(ScreenName::failureWindow, 9));
    EXPECT_EQ(failure().getMessage(), text("failureeaten2"));
    game.tap(ScreenName::failureWindow, "retrylevelselect");
    EXPECT_TRUE(game.waitFor(ScreenName::levelSelect));
}

TEST_F(OutcomeTest, EveryVictoryEndsWithTheMenusSong)
{
    for (const int victory : {1, 2}) {
        NewMusicSystem::instance().playSong(songOfPlay);
        winListedLevel(false);
        EXPECT_TRUE(game.waitUntil([&] { return !game.isHeard("goovictory2"); })) << victory;
        game.step();
        EXPECT_TRUE(game.playsSong(NewMusicSystem::menuSong)) << victory;
    }
    NewMusicSystem::instance().playSong(songOfPlay);
    SoundEffectSystem::instance().getSoundEffect("goovictory2")->play(1, 0);
    victory().setEatenEntities(nullptr);
    game.step();
    EXPECT_TRUE(game.playsSong(songOfPlay)) << "the cheer is not over yet";
}

TEST_F(OutcomeTest, EveryKindThatWasEatenHasItsPlaceAboveTheTotal)
{
    victory().setVisible(true);
    game.step();
    const int total = labelsIn(victory()).at(0)->getTop();
    game.headless.paints = false;
    const auto countCorners = [&](int meals) {
        EatenEntities eaten;
        for (int meal = 0; meal < meals; ++meal)
            eaten.addEntity(*ElementEntityDefs::instance().getDef(food));
        return drawMeals(eaten).size();
    };
    EXPECT_EQ(countCorners(9), countCorners(1)) << "one digit";
    EXPECT_GT(countCorners(10), countCorners(9)) << "two digits";
    countCorners(20);
    EXPECT_EQ(labelsIn(victory()).at(0)->getText(), BGUI::localText("totaleaten", "20"));

    EatenEntities eaten;
    for (const auto& [name, definition] : ElementEntityDefs::instance().getDefs()) {
        if (eaten.size() == 20)
            break;
        eaten.addEntity(*definition);
        const auto drawn = drawMeals(eaten);
        ASSERT_FALSE(drawn.empty());
        EXPECT_LT(game.device.size.height - std::ranges::min(drawn, {}, &host::Vertex::y).y, total)
            << eaten.size();
    }
    const auto [lowest, highest] = std::ranges::minmax(drawMeals(eaten), {}, &host::Vertex::y);
    const auto [leftmost, rightmost] = std::ranges::minmax(drawMeals(eaten), {}, &host::Vertex::x);
    EXPECT_GT(highest.y - lowest.y, 250) << "several rows";
    EXPECT_GT(rightmost.x - leftmost.x, 250) << "several columns";
    game.headless.paints = true;
    victory().setEatenEntities(nullptr);
}

TEST_F(OutcomeTest, ThePictureOfWhatWasEatenIsLargeAndHasItsNumberBeforeItsLowerEdge)
{
    writePond();
    ASSERT_TRUE(game.startLevel("pond")); // which loads the pictures
    victory().setVisible(true);
    game.step();
    const auto draw = [&](EatenEntities& eaten, const char* meal) {
        eaten.addEntity(*ElementEntityDefs::instance().getDef(meal));
        drawMeals(eaten);
        return game.areaWhere([&](int x, int y) {
            const support::Pixel pixel = game.headless.pixel(x, y);
            return y > victory().getTop() + 160 && pixel[0] + pixel[1] + pixel[2] > 200;
        });
    };
    EatenEntities crates;
    const BGUI::ClipRect crate = draw(crates, "woodencratesquare_base");
    const auto one = game.pixelsIn(crate);
    EXPECT_GT(crate.right - crate.left, victory().getPixWidth() / 5);
    draw(crates, "woodencratesquare_base");
    const auto two = game.pixelsIn(crate);
    const auto firstChange = std::ranges::mismatch(one, two).in1 - one.begin();
    EXPECT_LT(firstChange, std::ssize(one)) << "the picture hides the number";
    EXPECT_GT(firstChange, std::ssize(one) / 2) << "the number hides the picture";

    EatenEntities fish;
    EXPECT_GT(draw(fish, "barracuda_base").top, crate.top + 20) << "it lies as it swims";
    victory().setEatenEntities(nullptr);
}

// Half a second passes before the victory or failure window comes.
TEST_F(OutcomeTest, NobodyLeavesADecidedLevelWithoutItsEndScreenOrItsMeals)
{
    for (const bool wins : {true, false}) {
        writePond(wins ? 2200 : 100000);
        ASSERT_TRUE(game.startLevel("pond"));
        const int before = TotalEntitiesEaten::instance().getTotalEntitiesEaten();
        ASSERT_TRUE(eatFood());
        ASSERT_TRUE(game.waitUntil([&] { return game.window().isOver(); }, 11));
        EXPECT_EQ(TotalEntitiesEaten::instance().getTotalEntitiesEaten(), before + 1)
            << "the game may be closed now";

        game.window().gooAteEntity(0, ElementEntityDefs::instance().getDef(food));
        game.key(host::Key::escape);
        game.manager().pauseIfInGameWindow();
        EXPECT_TRUE(game.waitFor(wins ? ScreenName::victoryWindow : ScreenName::failureWindow));
        EXPECT_FALSE(game.screen(ScreenName::gamePaused).isVisible());
        EXPECT_EQ(TotalEntitiesEaten::instance().getTotalEntitiesEaten(), before + 2);
        game.screen(ScreenName::victoryWindow).setVisible(false);
    }
}

TEST_F(OutcomeTest, RunningOutOfFoodLosesTenSecondsAfterTheLastMeal)
{
    writePond();
    ASSERT_TRUE(game.startLevel("pond"));
    game.wait(11);
    ASSERT_FALSE(game.window().isLost());

    ASSERT_TRUE(eatFood());
    game.wait(9.9);
    EXPECT_FALSE(game.window().isLost());
    ASSERT_TRUE(game.waitFor(ScreenName::failureWindow));
    EXPECT_EQ(failure().getMessage(), text("failurenothingsmaller"));
}

TEST_F(OutcomeTest, FoodThatIsStillToComeKeepsTheLevelGoing)
{
    support::TestLevel level("desert");
    level.multiLevel.setSmallerFailureStringID("manatee1starved");
    addPond(level, "desert1a");
    auto& spawner = level.addEntity(food, {1500, 1000}, 4 * startArea);
    spawner.setEntityEmitter(std::make_shared<EntityEmitter>());
    spawner.getEntityEmitter()->settings = {.minSizeMult = 0.4, .maxEntities = 0};
    level.addEntity("jump_hoop_damager", {-1500, 1000}, 50); // is never food
    level.save();
    ASSERT_TRUE(game.startLevel("desert"));
    game.wait(10.5);
    EXPECT_FALSE(game.window().isLost());

    game.player().setActualArea(100);
    game.window().addScriptedEntityEmitting("crumbs", 100);
    game.wait(10);
    EXPECT_FALSE(game.window().isLost());

    game.window().removeScriptedEntityEmitting("crumbs");
    game.wait(10);
    EXPECT_TRUE(game.window().isLost());
    EXPECT_EQ(failure().getMessage(), text("manatee1starved"));
}

TEST(EatenCountUpTest, CountsAKindInTwoSecondsUnlessFewOrVeryManyAndFasterWhenHurried)
{
    const support::GameStep step(0.016);
    const struct {
        int count;
        bool hurried;
        double seconds;
    } cases[] = {{10, false, 0.53}, {1000, false, 2.2}, {100000, false, 10.2}, {1000, true, 0.03}};

    for (const auto& [count, hurried, seconds] : cases) {
        EatenCountUp countUp;
        countUp.restart({count, count});
        if (hurried)
            countUp.hurry();
        int steps = 0;
        for (; !countUp.isFinished() && steps < 5000; ++steps)
            countUp.update();
        EXPECT_NEAR(steps * 0.016, 2 * seconds, 0.08) << count;
        EXPECT_EQ(countUp.getTotal(), 2 * count);
    }
}

TEST(PromotionChoiceTest, OffersOnlyGamesThatAreNotInstalled)
{
    std::set<int> offered;
    for (int i = 0; i < 200; ++i)
        offered.insert(VictoryWindow::getGenericUseIndex({.qv2full = true}));
    EXPECT_EQ(offered, (std::set{1, 3}));
    EXPECT_EQ(VictoryWindow::getGenericUseIndex({true, false, true, true}), -1);
}
