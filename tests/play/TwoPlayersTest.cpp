/*
 * Runs a game for two players on a split screen and checks what each of them sees, hears and
 * steers. The fixture writes the level "lake" and starts it for two, so a test finds a running
 * game in `game`, though some start another level first. Many tests take a reading, change
 * something for one player, let the game step or draw, and compare, so the order of these calls
 * matters. The tests of SplitScreen at the end need no game and convert points between screen and
 * views.
 */
#include "play/PlayFixture.h"

#include "effects/particles/BloodParticleEngine.h"
#include "effects/water/WaveEngine.h"
#include "scripting/ScriptableEntities.h"

using BGUI::Vector2d;

namespace {

class TwoPlayersTest : public PlayFixture {
protected:
    // GoogleTest makes a new fixture for each test, so each begins with a fresh game. The players
    // start 1000 apart with equal areas. ASSERT_TRUE can't be used in a constructor, hence
    // EXPECT_TRUE.
    TwoPlayersTest()
    {
        support::TestLevel level("lake");
        level.addSubLevel("lake1a").growthRate = 0.1;
        level.addStart({-500, 500}, startArea).setMultiPlayer1(true);
        level.addStart({500, 500}, startArea, support::TestLevel::dolphin).setMultiPlayer2(true);
        level.save();
        EXPECT_TRUE(game.startLevel("lake", 2));
    }

    // Replaces the lake by a level saved under the name in `listedLevel`. A failing ASSERT_TRUE
    // leaves only this function, and the calling test goes on.
    void startListedPond()
    {
        support::TestLevel level(listedLevel);
        addPond(level, "pond1a");
        level.save();
        ASSERT_TRUE(game.startLevel(listedLevel, 2));
        game.step();
    }
};

}

TEST_F(TwoPlayersTest, ATouchSteersOnlyThePlayerOfItsHalf)
{
    for (const int index : {0, 1}) {
        // Both places are read in each pass, since the first pass moves a player. With a tolerance
        // of 80, the steered player has to cover at least 120 of the 200 to the right.
        const Vector2d target = game.player(index).getPos() + Vector2d(200, 100);
        const Vector2d other = game.player(1 - index).getPos();
        EXPECT_EQ(game.toScreen(target, index).x < 512, index == 0);

        game.touchWorld(target, index);
        game.wait(3);
        EXPECT_TRUE(game.player(index).getPos().roughlyEqual(target, 80)) << index;
        EXPECT_TRUE(game.player(1 - index).getPos().roughlyEqual(other, 20)) << index;
    }
}

// The players sit at the short edges of the device, so up is towards its middle for both.
TEST_F(TwoPlayersTest, AFingerBeyondTheMiddleStillSteersItsOwnPlayerOnly)
{
    for (const int index : {0, 1}) {
        // A fresh start puts both players back, so that the first pass can't influence the second.
        ASSERT_TRUE(game.startLevel("lake", 2));
        const Vector2d start = game.player(index).getPos();
        const Vector2d other = game.player(1 - index).getPos();
        // For the first player the finger goes from 312 to 712, for the second from 712 to 312, so
        // both cross the middle at 512.
        const int inward = index == 0 ? 200 : -200;
        game.press(512 - inward, 384);
        game.drag(512 + inward, 384);
        game.wait(0.5);
        EXPECT_LT(game.player(index).getPos().y, start.y - 100) << index;
        EXPECT_TRUE(game.player(1 - index).getPos().roughlyEqual(other, 20)) << index;
        game.release(512 + inward, 384);
    }
}

TEST_F(TwoPlayersTest, BothForgetTheirTouchInAPause)
{
    // The touches lead from -500 to -100 and from 500 to 900. Players that still followed them
    // after the pause would be on their way past the limits below, -200 and 800.
    for (const int index : {0, 1})
        game.touchWorld(game.player(index).getPos() + Vector2d(400, 0), index);
    pause();
    game.tap(ScreenName::gamePaused, "resume");
    game.wait(1.2);
    EXPECT_LT(game.player(0).getPos().x, -500 + 300);
    EXPECT_LT(game.player(1).getPos().x, 500 + 300);
}

TEST_F(TwoPlayersTest, ARestartIsForBoth)
{
    writePond();
    writeRiver();
    for (const char* level : {"pond", "river"}) { // the second has a loading window
        ASSERT_TRUE(game.startLevel(level, 2));
        pause();
        game.tap(ScreenName::gamePaused, "restart");
        game.wait(0.5);
        game.draw();
        ASSERT_TRUE(game.waitUntil([&] { return !game.window().isPaused(); }));
        EXPECT_EQ(game.window().getNumPlayers(), 2) << level;
    }
}

TEST_F(TwoPlayersTest, TheSecondIsWarnedFarFromTheFirst)
{
    // The hunter is 700 from the second player but 2300 from the first, so a warning can only be
    // meant for the second.
    support::TestLevel level("wide");
    level.addSubLevel("wide1a");
    level.addStart({-1500, 500}, startArea).setMultiPlayer1(true);
    level.addStart({1500, 500}, startArea).setMultiPlayer2(true);
    level.addEntity(hunter, {800, 500}, 30000).setScriptableName("danger");
    level.save();
    ASSERT_TRUE(game.startLevel("wide", 2));
    EXPECT_EQ(game.window().getGooEatWarnings().size(), 1);
    // The first colour must clearly exceed the third: 200 and 100 count, 200 and 130 don't.
    const auto countRed = [&] {
        return std::ranges::count_if(game.lookOf(game.root()),
                                     [](const auto& p) { return p[0] > 150 && p[0] > p[2] + 80; });
    };
    const auto withSign = countRed();
    ScriptableEntities::instance().getEntity("danger")->removeSelf();
    game.step(2);
    EXPECT_LT(countRed(), withSign - 50) << "no sign is drawn";
}

TEST_F(TwoPlayersTest, ASoundIsAsLoudAsTheNearerPlayerHearsIt)
{
    const auto volumeAt = [](const Vector2d& pos) {
        const auto fish = support::TestLevel::makeEntity(food, foodArea);
        fish->setPos(pos);
        float volume = 0, pan = 0;
        fish->getVolumePan(volume, pan);
        return volume;
    };
    // This point is 500 from both. If only the first player listened, a sound at the second, 1000
    // away, would be quieter than here and the test would fail.
    const float between = volumeAt((game.player(0).getPos() + game.player(1).getPos()) / 2);
    for (const int index : {0, 1})
        EXPECT_GT(volumeAt(game.player(index).getPos()), between) << index;
}

TEST_F(TwoPlayersTest, AThinLineDividesTheHalves)
{
    game.draw();
    const auto lightAt = [&](int x, int y) {
        const support::Pixel pixel = game.headless.pixel(x, y);
        return pixel[0] + pixel[1] + pixel[2];
    };
    // The line may be lighter or darker than its surroundings. Comparing it with pixels only seven
    // away also limits its width.
    for (const int y : {250, 400, 700}) {
        EXPECT_GT(std::abs(lightAt(512, y) - lightAt(505, y)), 30) << y;
        EXPECT_GT(std::abs(lightAt(512, y) - lightAt(519, y)), 30) << y;
    }
}

TEST_F(TwoPlayersTest, BothSeeTheDisplaysInTheMiddleOfTheUpperEdge)
{
    startListedPond();
    for (const char* name : {"levelstatus", "timerdisplay"}) {
        const BGUI::Window& shown = display(name);
        EXPECT_TRUE(shown.isVisible()) << name;
        // The edges of a centred window add up to the width of the screen: 400 and 624 give 1024.
        // A sum off by 4 means a middle off by 2.
        EXPECT_NEAR(shown.getLeft() + shown.getRight(), game.device.size.width, 4) << name;
        EXPECT_LT(shown.getBottom(), game.device.size.height / 4) << name;
    }
}

TEST_F(TwoPlayersTest, TheLineLiesBehindTheDisplays)
{
    startListedPond();
    const int middle = game.device.size.width / 2;
    const support::Pixel line = game.draw().pixel(middle, 400);
    for (const char* name : {"levelstatus", "timerdisplay"}) {
        const int y = (display(name).getTop() + display(name).getBottom()) / 2;
        EXPECT_NE(game.headless.pixel(middle, y), line) << name;
    }
}

TEST_F(TwoPlayersTest, OnlyTheViewOfTheBittenPlayerReddens)
{
    const auto [width, height] = game.device.size;
    const BGUI::ClipRect halves[] = {{0, 0, width / 2, height}, {width / 2, 0, width, height}};
    game.draw();
    const double before[] = {redIn(halves[0]), redIn(halves[1])};
    game.window().playerTookDamage(0.1, game.player(1));
    game.wait(0.1);
    game.draw();
    EXPECT_NEAR(redIn(halves[0]), before[0], 3);
    EXPECT_GT(redIn(halves[1]), before[1] + 4);
}

TEST_F(TwoPlayersTest, WhatReachesBeyondAHalfIsCutOff)
{
    // Draws anew for each pixel. No step of the game comes between the readings, so an untouched
    // pixel must be exactly the same as before.
    const auto look = [&](int x) { return game.draw().pixel(x, 384); };
    const support::Pixel first = look(450);
    const support::Pixel second = look(570);

    Particle& cloud = addParticle(game.window().getParticleEngine(), game.player(1).getPos());
    cloud.setParticleType(ParticleType::puff);
    cloud.size = 1000;
    EXPECT_EQ(look(450), first);
    EXPECT_NE(look(570), second);
}

TEST_F(TwoPlayersTest, AParticleIsDrawnOnceInEachView)
{
    constexpr int cornersOfAParticle = 4, views = 2;
    for (ParticleEngine* engine :
         {&game.window().getParticleEngine(), &game.window().getAdditiveParticleEngine()}) {
        // Counted again for each engine, as the particle of the first pass may still be there. A
        // new one has to add 2 * 4 = 8 corners; 16 would mean that each view draws it twice.
        const auto before = countCorners();
        addParticle(*engine, game.player().getPos());
        EXPECT_EQ(countCorners() - before, views * cornersOfAParticle);
    }
}

// The water is updated once in each step, and not once for each player.
TEST_F(TwoPlayersTest, BloodInTheWaterVanishesNoSoonerThanForOne)
{
    const WaveEngine& water = *waveEngineOf(*game.window().getLevel());
    BloodParticleEngine& blood = *water.getBloodParticleEngine({0, 500});
    BloodParticle* const drop = blood.popInactive();
    drop->pos = {0, 500};
    drop->lifetime = 1; // second
    blood.pushActive(drop);
    // With an update for each player, the drop would have aged by 1.8 seconds here and be gone
    // already.
    game.wait(0.9);
    EXPECT_EQ(blood.getNumActive(), 1);
    game.wait(0.2);
    EXPECT_EQ(blood.getNumActive(), 0);
}

TEST_F(TwoPlayersTest, TheSmallerPlayerGrowsFaster)
{
    const auto rateOf = [&](int index) {
        return game.window().getPlayerGrowthRate(game.player(index).getActualArea());
    };
    const double usual = rateOf(0);
    game.player(1).setActualArea(4 * startArea);
    EXPECT_GT(rateOf(0), usual);
    EXPECT_LT(rateOf(1), usual);
}

TEST_F(TwoPlayersTest, OneLargePlayerWinsForBoth)
{
    game.player(1).setActualArea(4.1 * startArea);
    game.window().getLevel()->triggerArea = 4 * startArea;
    game.step();
    EXPECT_TRUE(game.window().isWon());
}

TEST_F(TwoPlayersTest, BothWinnersCheerAndSparkle)
{
    game.window().getLevel()->triggerArea = startArea / 2;
    game.step();
    EXPECT_EQ(std::ranges::count_if(std::array{"dolphinvictory", "goovictory1", "goovictory2"},
                                    support::Play::isHeard),
              2);
    for (const int index : {0, 1}) {
        int sparkles = 0;
        // The positions of these sparkles are compared in pixels of the screen, so the winner's
        // place is first converted through its own view.
        const Vector2d winner = game.toScreen(game.player(index).getPos(), index);
        game.manager().getAdditiveParticleEngine()->forEachActive(
            [&](const Particle& sparkle) { sparkles += (sparkle.pos - winner).getR() < 250; });
        EXPECT_GT(sparkles, 0) << index;
    }
}

// Two players share the food, but have to grow as large as one.
TEST_F(TwoPlayersTest, TheLargerPlayerIsNeverSmallerThanOneAloneWouldBe)
{
    constexpr double growthOfOneAlone = 2000; // from the meals of both
    game.player(1).setActualArea(startArea + 500);
    // One player alone would now have startArea + 2000. The second has 500 of that growth, so the
    // step has to add the missing 1500 to it.
    game.window().addSinglePlayerGrowth(growthOfOneAlone);
    game.step();
    EXPECT_NEAR(game.player(0).getActualArea(), startArea, 1);
    EXPECT_NEAR(game.player(1).getActualArea(), startArea + growthOfOneAlone, 1);
}

TEST_F(TwoPlayersTest, TheLargerPlayerDoesNotRegainWhatABiteHasCost)
{
    game.player(1).setActualArea(startArea + 500);
    game.window().addSinglePlayerGrowth(2000); // which makes it as large as one alone would be
    game.step();
    const double before = game.player(1).getActualArea();
    const auto biter = support::TestLevel::makeEntity(hunter, 30000);
    biter->setAbsDamage(1000);
    biter->damageEntity(game.player(1));
    const double bitten = game.player(1).getActualArea();
    ASSERT_LT(bitten, before - 1);
    // The growth of one alone still stands at 2000, so this step could fill the gap again, which
    // must not happen.
    game.step();
    EXPECT_NEAR(game.player(1).getActualArea(), bitten, 1);
}

TEST_F(TwoPlayersTest, TheStatusTellsTheLengthOfTheLargerPlayer)
{
    const BGUI::Label& length = *labelsIn(display("levelstatus")).at(0);
    const std::string before = length.getText();
    game.player(1).setActualArea(4 * startArea);
    game.step();
    EXPECT_NE(length.getText(), before);
}

// The game always splits the screen, but play can also show both players in one view.
TEST_F(TwoPlayersTest, ASharedCameraHoldsBothInItsView)
{
    Level& level = *game.window().getLevel();
    Players players;
    ASSERT_TRUE(players.create(level, 2));
    PlayCameras cameras;
    cameras.create({SplitScreen::oneView, game.device.size, game.device.size}, 2);
    cameras.setLevel(level);
    cameras.placeAt(players, level);
    ASSERT_EQ(cameras.size(), 1);

    // The velocities are set again in each round to keep the players swimming apart, and the view
    // has to widen with them.
    for (int i = 0; i < 120; ++i) {
        players[0]->setVel({-900, 0});
        players[1]->setVel({900, 0});
        cameras.updateCameras(players, *game.window().getMultiLevel());
        game.step();
    }
    const SpriteToScreen view = cameras.getView(0);
    // Both are distances inwards from an edge of the view. A negative one means that the player is
    // out of sight, more than 60 that the view is too wide.
    const double left = players[0]->getPos().x - view.getSpriteLeft();
    const double right = view.getSpriteRight() - players[1]->getPos().x;
    EXPECT_TRUE(0 <= left && left <= 60) << "the first is not at the left edge, but at " << left;
    EXPECT_TRUE(0 <= right && right <= 60)
        << "the second is not at the right edge, but at " << right;
}

// A touch becomes a point of a player's view this way.
TEST(SplitScreenTest, EveryPixelOfTheScreenAndNoOtherIsInAView)
{
    // The halves of a screen with an odd size leave out its last pixels.
    for (const host::Size screen : {host::Size{1280, 720}, host::Size{1281, 721}}) {
        const int halfWidth = screen.width / 2, halfHeight = screen.height / 2;
        // In the first layout the views are turned by a quarter, so their width is the screen's
        // height.
        const SplitScreen splits[] = {
            {SplitScreen::upsideDown, screen, {screen.height, halfWidth}},
            {SplitScreen::vertical, screen, {halfWidth, screen.height}},
            {SplitScreen::horizontal, screen, {screen.width, halfHeight}},
        };
        for (const SplitScreen& split : splits) {
            const host::Size view = split.getViewSize();
            // Whole numbers are the middles of pixels.
            const WorldBox pixels = {-0.5, -0.5, view.width - 0.5, view.height - 0.5};
            // For a width of 1281 these are -1, 0, 639, 640, 1280 and 1281: both ends, both sides
            // of the middle, and a column beyond each end. The rows are on the screen, so x alone
            // decides.
            for (const int x : {-1, 0, halfWidth - 1, halfWidth, screen.width - 1, screen.width}) {
                for (const int y : {0, halfHeight - 1, halfHeight, screen.height - 1}) {
                    SCOPED_TRACE(testing::Message() << split.getLayout() << ": " << x << ", " << y);
                    // Points off the screen are given an index as well. Converted with it, they
                    // have to miss that view, too.
                    const int index = split.getViewAt(Vector2d(x, y));
                    EXPECT_EQ(pixels.holds(split.getPixelInView(index, Vector2d(x, y))),
                              x >= 0 && x < screen.width);
                }
            }
        }
    }
}

// Pictures are drawn where points of a view convert to, and touches steer where they convert back to.
TEST(SplitScreenTest, EachViewFillsItsOwnHalfAndPointsConvertBothWays)
{
    const struct {
        SplitScreen split;
        Vector2d topLeftOfFirst;
    } cases[] = {
        {{SplitScreen::upsideDown, {1280, 720}, {720, 640}}, {640, 0}}, // a quarter turn
        {{SplitScreen::vertical, {1280, 720}, {640, 720}}, {640, 0}},
        {{SplitScreen::horizontal, {1280, 720}, {1280, 360}}, {0, 0}},
    };
    for (const auto& [split, topLeftOfFirst] : cases) {
        SCOPED_TRACE(testing::Message() << "layout " << split.getLayout());
        // Fixes where the first view lies. The round trip below would also succeed if both
        // conversions erred in the same way.
        EXPECT_EQ(split.convertSplitScreenToScreenPoint(0, {}), topLeftOfFirst);
        const host::Size view = split.getViewSize();
        for (const int index : {0, 1}) {
            for (const Vector2d point :
                 {Vector2d(1, 2), Vector2d(view.width - 1, view.height - 2)}) {
                const Vector2d pixel = split.convertSplitScreenToScreenPoint(index, point);
                // The macro would split its argument at the commas in the braces, so the inner
                // pair of brackets is needed.
                EXPECT_TRUE((WorldBox{0, 0, 1280, 720}.holds(pixel)));
                EXPECT_EQ(split.getViewAt(pixel), index);
                EXPECT_EQ(split.convertScreenToSplitScreenPoint(index, pixel), point);
            }
        }
    }
}
