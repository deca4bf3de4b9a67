/*
 * Tests what carries over, and what does not, when play moves from one sub-level to the next at a
 * larger scale. A test writes a small level, starts it, moves on either by a direct call to
 * nextInMultiLevel or by eating the food that leads on, and then compares creatures, sounds,
 * displays or screen pixels with values taken before the move. The window switches to the new
 * sub-level while the old one is still fading, so many checks depend on whether they run during
 * that transition or after it. Baselines must therefore be read before the move, in the
 * coordinates of the old sub-level.
 */
#include "play/PlayFixture.h"

#include "audio/SoundEffectLoop.h"
#include "audio/SoundEffectSystem.h"
#include "effects/water/WaveEngine.h"
#include "entities/control/ControllerRecords.h"
#include "entities/look/BloodyMouth.h"
#include "scripting/ScriptableEntities.h"
#include "support/ExpectNear.h"
#include "world/elements/ElementDefinedArea.h"

using BGUI::Vector2d;

namespace {

class SubLevelMoveTest : public PlayFixture {
protected:
    // A name that is not found gives a point far outside the level, so that a check for nearness
    // fails with a readable value and no null pointer is followed.
    static Vector2d posOf(const char* name)
    {
        const auto entity = ScriptableEntities::instance().getEntity(name);
        return entity ? entity->getPos() : Vector2d(1e9, 1e9);
    }

    // Returns the average value of a colour channel on the screen, from 0 to 255.
    double brightness()
    {
        game.draw();
        const host::Image& frame = game.headless.frame();
        double sum = 0;
        // Starts at index 1 and advances by a whole pixel, so that just the second channel of each
        // pixel is summed. With 4 channels it reads 1, 5, 9 and so on, one sample per pixel, which
        // is why the sum is divided by width times height.
        for (std::size_t i = 1; i < frame.pixels.size(); i += std::size_t(frame.channels))
            sum += frame.pixels[i];
        return sum / (frame.width * frame.height);
    }

    // Adds to the sub-level that was added last, so call it after the pond where the traveller is
    // to start and before the next pond.
    static ElementEntity& addTraveller(support::TestLevel& level, const Vector2d& pos)
    {
        ElementEntity& traveller = level.addEntity(food, pos, 30000);
        traveller.setScriptableName("traveller");
        // Two transfers cover the two moves that the tests make; with 0, as for the creatures that
        // must stay behind, it would not come along.
        traveller.setTransferLevels(2);
        return traveller;
    }

    // Starts the level with two more sub-levels, each at half the scale of the one before.
    void startThreeScales(support::TestLevel& level)
    {
        // The caller has already added the first sub-level at the default scale of 0.01, so the
        // scales run 0.01, 0.02, 0.04. As both steps are a doubling with the same offset, a test
        // can apply moved() twice to find where a point lies after two moves.
        addPond(level, "river1b", 0.02).setPosOnNextMulti(moved({0, 0}));
        addPond(level, "river1c", 0.04);
        level.addEntity(food, {900, 900}, 100);
        level.save();
        // A fatal assertion returns from the function that holds it, so helpers like this one must
        // return void.
        ASSERT_TRUE(game.startLevel("river"));
    }

    // The second sub-level sends the player to its start, and the only creature of the first stays behind.
    void startAwayFromTheStart()
    {
        support::TestLevel level("river");
        addPond(level, "river1a").setPosOnNextMulti(ownOffset);
        level.addEntity(food, stayerPos, 8000).setTransferLevels(0);
        addPond(level, "river1b", 0.02).goToStart = true;
        level.save();
        ASSERT_TRUE(game.startLevel("river"));
        // Puts the player away from its start, so that going to the start in the next sub-level is
        // a real change of place. It is close to stayerPos, 300 units across and 100 down.
        game.player().setBodyTransform({-200, 700}, 0);
        game.wait(0.5);
    }
    void moveOnSwimming()
    {
        // The speed is set right before the move, so that the player is under way while the
        // sub-levels fade.
        game.player().setVel({200, 0});
        game.window().nextInMultiLevel();
    }
    const Vector2d stayerPos = {100, 800};
    const Vector2d ownOffset = {0, -5000};

    // Begins a move to a sub-level of a hundred times the scale.
    void startLeap()
    {
        support::TestLevel level("river");
        // Area grows with the square of length: a hundred times the length is 10,000 times the
        // area, so 2e7 corresponds to about 2000 at the start.
        addPond(level, "river1a").triggerArea = 2e7; // a hundred times as long as at the start
        addPond(level, "river1b", 1);
        level.save();
        ASSERT_TRUE(game.startLevel("river"));
        game.wait(0.5);
        // Must be measured before the move begins, as the burst of light changes the brightness
        // during it.
        brightnessBeforeLeap = brightness();
        game.window().nextInMultiLevel();
    }
    // Call it after startLeap and with rising positions, since it can only wait for the transition
    // to go forward.
    void leapUntil(double position) // from 0 to 1
    {
        const MultiLevel& levels = *game.window().getMultiLevel();
        // The end of the transition also ends the wait. Without this, leapUntil(1) could miss the
        // last position and wait until it fails.
        ASSERT_TRUE(game.waitUntil([&] {
            return levels.getTransitionPosition() >= position || !levels.getTransitioningLevel();
        }));
        game.step();
    }

    double brightnessBeforeLeap = 0;
};

}

// The path is level, so a change in y means that the creature has left it, while x shows whether
// it still advances. It is already swimming when the first move comes.
TEST_F(SubLevelMoveTest, ACreatureKeepsToItsPathAtEachNewScale)
{
    support::TestLevel level("river");
    addPond(level, "river1a").setPosOnNextMulti(moved({0, 0}));
    const auto path = pathBetween({-900, 900}, {1500, 900});
    path->setName("route");
    level.add(path, {});
    const auto following = std::make_shared<ContVarPathFollow>();
    following->pathName = "route";
    following->priority = 1;
    addTraveller(level, {-900, 900}).setContVarPathFollow(following);
    startThreeScales(level);
    game.wait(1);
    const Vector2d before = posOf("traveller");

    game.window().nextInMultiLevel();
    game.wait(4);
    // A missing creature would pass this check, as posOf gives 1e9 for it, but it fails the next
    // one on y.
    EXPECT_GT(posOf("traveller").x, moved(before).x + 100) << "it stops";
    EXPECT_NEAR(posOf("traveller").y, moved(before).y, 5) << "it leaves its path";
    game.window().nextInMultiLevel();
    game.wait(4);
    EXPECT_NEAR(posOf("traveller").y, moved(moved(before)).y, 5)
        << "it leaves its path after a second move";
}

// The traveller starts 300 units from the middle of the nest, which is 150 after the first move.
// That is still outside the tolerance of 100, so it has to swim to the area at its new place to
// pass.
TEST_F(SubLevelMoveTest, ACreatureKeepsToItsAreaAtEachNewScale)
{
    const Vector2d nest = {-500, 250};
    support::TestLevel level("river");
    addPond(level, "river1a").setPosOnNextMulti(moved({0, 0}));
    const auto area = std::make_shared<ElementDefinedArea>();
    area->setName("nest");
    level.add(area, nest);
    const auto roaming = std::make_shared<ContVarRandomArea>();
    roaming->definedAreaName = "nest";
    roaming->priority = 1;
    addTraveller(level, {-800, 250}).setContVarRandomArea(roaming);
    startThreeScales(level);

    game.window().nextInMultiLevel();
    game.wait(4);
    support::expectNear(posOf("traveller"), moved(nest), 100);
    game.window().nextInMultiLevel();
    game.wait(4);
    EXPECT_TRUE(posOf("traveller").roughlyEqual(moved(moved(nest)), 100)) << "after a second move";
}

TEST_F(SubLevelMoveTest, WhatIsDrawnInFrontOfAnotherStaysInFront)
{
    support::TestLevel level("river");
    addPond(level, "river1a");
    // Both have the same place and size, so only the draw priority decides which one is seen. The
    // one added later is in front.
    for (const char* name : {"behind", "front"})
        level.addEntity(food, {300, 900}, 30000).setScriptableName(name);
    addPond(level, "river1b", 0.02);
    level.save();
    ASSERT_TRUE(game.startLevel("river"));
    game.window().nextInMultiLevel();
    EXPECT_LT(ScriptableEntities::instance().getEntity("behind")->getDrawPriority(),
              ScriptableEntities::instance().getEntity("front")->getDrawPriority());
}

// Eating the food triggers the move, so the meal begins in one sub-level and its growth must be
// credited in the other, and only once.
TEST_F(SubLevelMoveTest, TheMealThatLeadsOnIsFinishedInTheNewSubLevel)
{
    startRiver();
    game.touchWorld(foodPos);
    ASSERT_TRUE(game.waitUntil([&] { return game.window().getLevelFilename() == "river1b"; }));
    game.wait(3);
    EXPECT_EQ(countMeals(), 1);
    const double meal = 0.5 * foodArea; // at the growth rate of the pond
    // Half the length is a quarter of the area: a player of 400 that gains 100 ends at 500 / 4 =
    // 125. The whole meal counts, even the part beyond what the trigger needed.
    EXPECT_NEAR(game.player().getActualArea(), (startArea + meal) / 4, 5) // half as long
        << "growth beyond the trigger is lost";
}

TEST_F(SubLevelMoveTest, BloodOfTheLastMealFloatsWhereItWas)
{
    writeRiver();
    // Set between writing and starting the level, which is why startRiver is not used here.
    Options::instance().setBloodOn(true);
    ASSERT_TRUE(game.startLevel("river"));
    game.touchWorld(foodPos);
    ASSERT_TRUE(game.waitUntil([&] { return game.window().getLevelFilename() == "river1b"; }));
    EXPECT_TRUE(
        game.waitUntil([&] { return game.player().getBloodyMouth()->getBloodiness() > 0; }));
    // Fetched after the move, so this is the water of the new sub-level, and the clouds are
    // expected at the moved position of the food.
    const WaveEngine& water = *waveEngineOf(*game.window().getLevel());
    const BloodParticleEngine& blood = *water.getBloodParticleEngine(game.player().getPos());
    // Without an active cloud the loop below would check nothing and pass.
    ASSERT_TRUE(game.waitUntil([&] { return blood.getNumActive() > 0; }, 1));
    blood.forEachActive(
        [&](const BloodParticle& cloud) { support::expectNear(cloud.pos, moved(foodPos), 100); });
}

TEST_F(SubLevelMoveTest, TheTeethAreNotBloodierAfterAMove)
{
    startRiver();
    const auto bloodiness = [&] {
        game.wait(0.3); // in which the teeth turn red
        return game.player().getBloodyMouth()->getBloodiness();
    };
    // Stains the teeth without a meal, so that no growth or move is triggered by it. A tenth of
    // the starting area would be 0.4 of the body after a move, when its area is a quarter, if the
    // blood were not scaled along.
    game.player().getBloodyMouth()->eatenBloodArea(0.1 * startArea);
    const double before = bloodiness();
    game.window().nextInMultiLevel();
    // Blood may fade between the two readings, so less is accepted but more is not.
    EXPECT_LE(bloodiness(), before);
}

// The player has half as many units of length after the move, but each unit stands for twice as
// much: 100 units at 0.01 and 50 at 0.02 both come to 1.
TEST_F(SubLevelMoveTest, TheStatusTellsTheSameLengthAfterAMove)
{
    startRiver();
    // The label is looked up once and read again after the move, so the display has to outlive the
    // change of sub-level.
    const BGUI::Label& length = *labelsIn(display("levelstatus")).at(0);
    const double before = std::stod(length.getText());
    game.window().nextInMultiLevel();
    game.step();
    EXPECT_NEAR(std::stod(length.getText()), before, 0.1 * before);
}

TEST_F(SubLevelMoveTest, TheTimerRunsOnAfterAMove)
{
    startRiver();
    // Long enough for the time to differ from its beginning, and well between two whole seconds,
    // so that the single step after the move does not bring the next one.
    game.wait(1.2);
    const BGUI::Label& time = *labelsIn(display("timerdisplay")).at(0);
    const std::string before = time.getText();
    game.window().nextInMultiLevel();
    game.step();
    EXPECT_EQ(time.getText(), before) << "the timer begins anew";
}

TEST_F(SubLevelMoveTest, BubblesOfTheLastMealRiseWhereItWas)
{
    startRiver();
    // The old sub-level can still be seen during the move, and its water keeps the bubbles.
    const WaveEngine& water = *waveEngineOf(*game.window().getLevel());
    game.touchWorld(foodPos);
    ASSERT_TRUE(game.waitUntil([&] { return game.window().getLevelFilename() == "river1b"; }));

    const AirParticleEngine& air = *water.getAirParticleEngine(foodPos);
    // Makes sure that there are bubbles to check. They are expected at foodPos itself, not at its
    // moved position, because this is the old water.
    ASSERT_TRUE(game.waitUntil([&] { return air.getNumActive() > 5; }, 0.5));
    air.forEachActive(
        [](const AirParticle& bubble) { support::expectNear(bubble.pos, foodPos, 100); });
}

TEST_F(SubLevelMoveTest, APausedOrLeftSubLevelIsSilent)
{
    support::TestLevel level("river");
    addPond(level, "river1a");
    for (const double x : {-300, 300}) // these two take all voices of their sound
        level.addEntity("nuclearsubmarine_base", {x, 900}, 20000).setTransferLevels(0);
    addPond(level, "river1b", 0.02);
    level.save();
    ASSERT_TRUE(game.startLevel("river"));
    game.step(5);

    SoundEffectLoop& motor = *SoundEffectSystem::instance().getSoundEffectLoop("submarine");
    // While the submarines are heard, no voice is left for another.
    const auto isSilent = [&] {
        // Tries to take a voice and gives it back at once, so that the probe itself does not use
        // one up for the next call.
        const int voice = motor.play(0.2f, 0, SoundEffectLoop::noVoice, game.player());
        motor.stop(voice, game.player());
        return voice != SoundEffectLoop::noVoice;
    };
    EXPECT_FALSE(isSilent()) << "the submarines are silent in play";
    game.window().setPaused(true);
    // A pause must silence the loop at once, without a step, whereas the sound needs a step of
    // play to come back.
    EXPECT_TRUE(isSilent()) << "they are heard in a pause";
    game.window().setPaused(false);
    game.step();
    EXPECT_FALSE(isSilent()) << "they stay silent after a pause";
    game.window().nextInMultiLevel();
    // Neither submarine transfers, so their voices must be free as soon as the move has begun,
    // even though the old sub-level is still fading out.
    EXPECT_TRUE(isSilent()) << "they are heard after a move";
}

TEST_F(SubLevelMoveTest, TheCreaturesOfTheNewSubLevelAreHeard)
{
    support::TestLevel level("river");
    addPond(level, "river1a");
    addPond(level, "river1b", 0.02);
    // The crocodile is added to the second sub-level only, so the sounds needed by the first do
    // not include its own.
    level.addEntity("crocodile_base", {900, 900}, 100);
    level.save();
    ASSERT_TRUE(game.startLevel("river"));
    game.window().nextInMultiLevel();
    EXPECT_TRUE(SoundEffectSystem::instance().getSoundEffect("crocodile")->play(1, 0))
        << "the crocodile's sound is not loaded";
}

TEST_F(SubLevelMoveTest, AnArrowOfTheOldSubLevelIsRemoved)
{
    startRiver();
    TutArrowEngine& arrows = game.window().getTutArrowEngine();
    arrows.createTutArrow("old", pathBetween({-100, 300}, {200, 300}));
    game.window().nextInMultiLevel();
    EXPECT_FALSE(arrows.hasTutArrow("old"));
}

// During a move, both sub-levels are drawn.
TEST_F(SubLevelMoveTest, AnArrowIsNotDrawnTwiceDuringAMove)
{
    startRiver();
    // Counts the corners drawn with the arrow and again without it, with no step in between, so
    // that everything else cancels out. An arrow drawn in both sub-levels would give twice the
    // difference.
    const auto cornersOfAnArrow = [&] {
        TutArrowEngine& arrows = game.window().getTutArrowEngine();
        arrows.createTutArrow("way", pathBetween({-100, 300}, {200, 300}));
        game.step();
        const auto withArrow = countCorners();
        arrows.clear();
        return withArrow - countCorners();
    };
    game.window().nextInMultiLevel();
    game.step();
    const MultiLevel& levels = *game.window().getMultiLevel();
    // Proves that the first count is really taken while two sub-levels are drawn.
    ASSERT_TRUE(levels.getTransitioningLevel());
    const auto duringTheMove = cornersOfAnArrow();
    ASSERT_TRUE(game.waitUntil([&] { return !levels.getTransitioningLevel(); }));
    const auto afterTheMove = cornersOfAnArrow();
    // Without this, two counts of zero would be equal and the test would pass with no arrow at
    // all.
    EXPECT_GT(afterTheMove, 0) << "no arrow is drawn";
    EXPECT_EQ(duringTheMove, afterTheMove);
}

TEST_F(SubLevelMoveTest, PlayersKeepTheirSpeed)
{
    startRiver();
    game.player().setVel({200, 0});
    game.window().nextInMultiLevel();
    game.step();
    // 200 units at the old scale are 100 at the new one. The tolerance allows for what one step of
    // play does to the speed.
    EXPECT_NEAR(game.player().getVel().x, 100, 20)
        << "at half the scale, the player has not half the speed";
}

TEST_F(SubLevelMoveTest, ThoseLeftBehindDoNotJumpWhenThePlayerGoesToAStart)
{
    startAwayFromTheStart();
    // Converted before the move, while stayerPos still belongs to the current sub-level. The same
    // pixel is then read again, so a jump of the old picture shows as a change of colour.
    const Vector2d pixel = game.toScreen(stayerPos);
    const int usual = game.draw().pixel(int(pixel.x), int(pixel.y))[0];
    moveOnSwimming();
    EXPECT_NEAR(game.draw().pixel(int(pixel.x), int(pixel.y))[0], usual, 40)
        << "the creature that stays behind is seen elsewhere";
}

// The player belongs to both sub-levels while one fades into the other.
TEST_F(SubLevelMoveTest, APlayerWhoGoesToAStartIsNotSeenInTwoPlaces)
{
    startAwayFromTheStart();
    // Kept from before the move, because game.player() gives the player of the new sub-level
    // afterwards.
    const auto oldPlayer = game.window().getZodiDed(0);
    moveOnSwimming();
    game.wait(0.3);
    const MultiLevel& levels = *game.window().getMultiLevel();
    // Converts the new position back to the old sub-level, where both players must coincide within
    // 10 units although the new one was sent to its start.
    support::expectNear(levels.currentToOldLevelPoint(game.player().getPos()), oldPlayer->getPos(),
                        10);
}

// Scripts convert positions from one sub-level to another by the offset that the author has chosen.
TEST_F(SubLevelMoveTest, AMoveToAStartChangesTheOffsetOfTheOldSubLevelOnlyForAWhile)
{
    startAwayFromTheStart();
    moveOnSwimming();
    const MultiLevel& levels = *game.window().getMultiLevel();
    ASSERT_TRUE(game.waitUntil([&] { return !levels.getTransitioningLevel(); }));
    game.step();
    // Compared exactly: the offset must be put back as it was, once the transition is over.
    EXPECT_EQ(levels.getLevel(0)->getPosOnNextMulti(), ownOffset);
}

TEST_F(SubLevelMoveTest, SteeringFadesInWithTheNewSubLevel)
{
    startRiver();
    // Stops the player first, so that the speed after one step comes from the touch alone and the
    // three readings can be compared.
    const auto speedAfterATouch = [&] {
        game.player().setVel({});
        game.press(100, 384);
        game.release(100, 384);
        game.step();
        return game.player().getVel().getR();
    };
    const double usual = speedAfterATouch();

    game.window().nextInMultiLevel();
    EXPECT_LT(speedAfterATouch(), usual / 5);
    // The last argument limits the wait, so the test also fails if the transition takes longer
    // than 1.5.
    ASSERT_TRUE(game.waitUntil(
        [&] { return !game.window().getMultiLevel()->getTransitioningLevel(); }, 1.5));
    EXPECT_GT(speedAfterATouch(), usual / 2);
}

TEST_F(SubLevelMoveTest, AMoveAfterTheLevelIsLostSavesNoPosition)
{
    startRiver();
    game.player().destroySelf();
    ASSERT_TRUE(game.waitUntil([&] { return game.window().isLost(); }));

    game.window().nextInMultiLevel();
    // Gives play some steps in which a position could be saved. A saved one would make the next
    // start resume in river1b.
    game.step(10);
    ASSERT_TRUE(game.startLevel("river"));
    EXPECT_EQ(game.window().getLevelFilename(), "river1a");
}

// Play knows this pair by its names.
TEST_F(SubLevelMoveTest, OnePairOfSubLevelsIsJoinedByAFadeThroughBlack)
{
    support::TestLevel level("future");
    addPond(level, "future1zk");
    addPond(level, "future1zl", 0.02);
    level.save();
    for (const int players : {1, 2}) {
        ASSERT_TRUE(game.startLevel("future", players));
        // Measured anew for each number of players, as the picture may differ between one view and
        // two.
        const double usual = brightness();
        const MultiLevel& levels = *game.window().getMultiLevel();

        game.window().nextInMultiLevel();
        // The middle of the transition is where the screen has to be dark.
        ASSERT_TRUE(game.waitUntil([&] { return levels.getTransitionPosition() >= 0.5; }));
        EXPECT_LT(brightness(), usual / 5) << "the screen does not get black; players: " << players;
        ASSERT_TRUE(game.waitUntil([&] { return !levels.getTransitioningLevel(); }));
        EXPECT_GT(brightness(), usual / 2) << "the screen stays black; players: " << players;
    }
}

TEST_F(SubLevelMoveTest, InALeapInScaleThePlayerSwells)
{
    startLeap();
    // Returns how large the player is shown, as a part of its new size.
    const auto share = [&] {
        return game.player().getDisplayArea() / game.player().getActualArea();
    };
    const double before = share();
    // The actual area already has its new value here, right after the move began, while the
    // display area still lags far behind.
    EXPECT_LT(before, 0.01);
    leapUntil(0.25);
    // Growth must be under way but not done: from a share of 0.005, it has to lie between 0.01 and
    // 0.5 at a quarter of the way.
    EXPECT_TRUE(2 * before < share() && share() < 0.5) << "the player grows by a jump: " << share();
    leapUntil(1);
    EXPECT_NEAR(share(), 1, 0.01);
}

TEST_F(SubLevelMoveTest, InALeapInScaleABurstOfLightFlashesBehindThePlayer)
{
    startLeap();
    leapUntil(0.2);
    EXPECT_GT(brightness(), 1.2 * brightnessBeforeLeap);
    const Vector2d player = game.toScreen(game.player().getPos());
    const int x = int(player.x);
    const int y = int(player.y);
    // Looks for the darkest pixel in a square of about 60 pixels around the player. If the light
    // were drawn over the player, no dark pixel would be left there.
    EXPECT_LT(std::ranges::min(game.pixelsIn({x - 30, y - 30, x + 30, y + 30}))[0], 130)
        << "the light covers the player";
    leapUntil(0.5);
    EXPECT_LT(brightness(), 1.2 * brightnessBeforeLeap) << "the light stays";
}

TEST_F(SubLevelMoveTest, TwoPlayersStayInTheirViewsInALeapInScale)
{
    support::TestLevel level("river");
    // Both sub-levels get the same two starts, and the scale grows a hundredfold, as in startLeap.
    for (const auto& [name, metres] : {std::pair("river1a", 0.01), std::pair("river1b", 1.0)}) {
        Level& part = level.addSubLevel(name, metres);
        part.triggerArea = 2e7;
        part.goToStart = true;
        level.addStart({-100, 500}, startArea).setMultiPlayer1(true);
        level.addStart({100, 500}, startArea, support::TestLevel::dolphin).setMultiPlayer2(true);
    }
    level.save();
    ASSERT_TRUE(game.startLevel("river", 2));
    game.wait(0.5);
    // Each player is converted with its own view, since the views show different parts of the
    // water.
    const Vector2d before[] = {game.toScreen(game.player(0).getPos(), 0),
                               game.toScreen(game.player(1).getPos(), 1)};

    game.window().nextInMultiLevel();
    const MultiLevel& levels = *game.window().getMultiLevel();
    while (levels.getTransitioningLevel()) {
        game.step();
        // Checked after each step, so that a short jump in the middle of the transition is noticed
        // too.
        for (int i = 0; i < 2; ++i)
            EXPECT_TRUE(game.toScreen(game.player(i).getPos(), i).roughlyEqual(before[i], 50)) << i;
    }
    // The starts lie at x = -100 and x = 100, hence 200 apart in the new sub-level, whatever its
    // scale.
    EXPECT_NEAR((game.player(1).getPos() - game.player(0).getPos()).x, 200, 20)
        << "the players are not as far apart as their starts";
}
