/*
 * Checks what may stop play and what lets it go on: the pause window, the tips, the prompt about
 * tablets and the controls that share the screen with them. The tests press, drag and release with
 * numbered fingers or keys and then compare the level time, the position of the player or the
 * visible windows. Several depend on the order of touches, for instance on a finger that goes down
 * before a fade ends or is lifted while a tip holds play. The boost tests share a level in which a
 * missing boost brings up a tip.
 */
#include "play/PlayFixture.h"

#include "audio/NewMusicSystem.h"
#include "gui/HandOver.h"
#include "gui/widgets/ChunkedImageWindow.h"

namespace {

class PauseTest : public PlayFixture {
protected:
    // Counts from the key for a, 15 places on, and so relies on the letter keys having consecutive
    // values.
    static constexpr auto keyP = host::Key(static_cast<int>(host::Key::a) + 'p' - 'a');

    // In this level, the tip on boosting comes after some time without a boost.
    void startBarrel()
    {
        // Tests that want another control method must set it after this call, as it would be
        // overwritten here.
        Options::instance().setControlMethod(Options::joystick);
        support::TestLevel level("barrel");
        addPond(level, "barrel1a");
        // The food keeps the level from being lost for want of it during the long waits for a tip.
        level.addEntity(food, {1500, 1000}, foodArea);
        level.save();
        ASSERT_TRUE(game.startLevel("barrel"));
    }

    // Play pauses by itself, as when the player has switched to another program, and is resumed.
    void resumeFromAPauseByItself()
    {
        game.manager().pauseIfInGameWindow();
        ASSERT_TRUE(game.waitFor(ScreenName::gamePaused));
        game.tap(ScreenName::gamePaused, "resume");
    }

    void tapWithFingers(std::initializer_list<int> xs)
    {
        // All fingers go down before the first is lifted, so they touch at the same time. Each x
        // also serves as the number of its finger, so the values must differ.
        for (const int x : xs)
            game.press(x, 300, x);
        for (const int x : xs)
            game.release(x, 300, x);
    }
};

}

TEST_F(PauseTest, ThreeFingersPauseAndThreeTapsDoNot)
{
    startPond();
    for (int taps = 0; taps < 3; ++taps)
        game.click(400, 300);
    EXPECT_FALSE(game.window().isPaused());
    // Keeps the three taps apart from the touch of three fingers, so that none of them can count
    // towards it.
    game.wait(1);
    tapWithFingers({400, 500, 600});
    EXPECT_TRUE(game.waitFor(ScreenName::gamePaused));
}

TEST_F(PauseTest, APauseHoldsPlayUntilResume)
{
    startPond();
    pause();
    const double time = game.window().getLevelTime();
    const BGUI::Vector2d pos = game.player().getPos();
    // This press would send the player off to the left if play still heard it, which makes the
    // unchanged position below a real check.
    game.click(20, 300);
    game.wait(1);
    // Equal and not merely near: a single step of play during the pause would already show.
    EXPECT_EQ(game.window().getLevelTime(), time);
    EXPECT_EQ(game.player().getPos(), pos);

    game.tap(ScreenName::gamePaused, "resume");
    game.wait(1);
    EXPECT_NEAR(game.window().getLevelTime(), time + 1, 0.05);
    EXPECT_FALSE(game.screen(ScreenName::gamePaused).isVisible());
    EXPECT_TRUE(eatFood());
}

// A pause that came by itself doesn't prove that the player knows how to pause, so a tip follows
// it. After the player's own pause, the tip must stay away for good.
TEST_F(PauseTest, ThePlayerIsToldHowToPauseUntilHeDoesIt)
{
    startPond();
    resumeFromAPauseByItself();
    game.wait(0.5);
    TipWindow& tip = game.window().getTipWindow();
    ASSERT_TRUE(tip.isVisible());
    EXPECT_EQ(tip.getTipText(), text("tipthreetouch"));
    EXPECT_TRUE(std::ranges::any_of(tip.getChildren(), [](const BGUI::Window* part) {
        // The cast gives null for children of other types, and the test of the pointer guards the
        // call after it.
        const auto* picture = dynamic_cast<const BGUI::ChunkedImageWindow*>(part);
        return picture && picture->hasChunkedImageLoaded();
    })) << "it has no picture";

    game.tap(*tip.getChild("continue"));
    game.wait(0.5);
    EXPECT_FALSE(tip.isVisible());
    EXPECT_TRUE(eatFood());

    pause();
    game.tap(ScreenName::gamePaused, "resume");
    game.wait(0.5);
    EXPECT_FALSE(tip.isVisible()) << "a player who has paused is told how to";
}

// While the tip is up, the P key must do nothing. Escape then closes only the tip: if the same
// press also reached play, it would open the pause window.
TEST_F(PauseTest, ATipHoldsPlayUntilEscapeClosesIt)
{
    startPond();
    resumeFromAPauseByItself();
    const double time = game.window().getLevelTime();
    game.wait(0.5);
    ASSERT_TRUE(game.window().getTipWindow().isVisible());
    game.key(keyP);
    game.step();
    EXPECT_FALSE(game.window().isPaused());
    EXPECT_EQ(game.window().getLevelTime(), time);

    game.key(host::Key::escape); // a phone's Back key, too
    EXPECT_FALSE(game.window().isTipVisible()) << "Escape doesn't close the tip";
    EXPECT_FALSE(game.window().isPaused());
}

TEST_F(PauseTest, WhoeverResumesByKeyIsNotToldHowToPause)
{
    startPond();
    game.manager().pauseIfInGameWindow();
    ASSERT_TRUE(game.waitFor(ScreenName::gamePaused));
    // Here the key closes the pause window, which shows that the player knows it, so the tip that
    // follows a resume by button isn't due.
    game.key(host::Key::escape);
    game.step();
    EXPECT_FALSE(game.window().isPaused());
    EXPECT_FALSE(game.window().getTipWindow().isVisible());
}

TEST_F(PauseTest, TheKeyPPauses)
{
    startPond();
    game.key(keyP);
    EXPECT_TRUE(game.window().isPaused());
}

// Tries three touches with the second finger while the first stays down: one held for 0.8 seconds,
// one that begins at x 500 and ends on the button, and one of 0.1 seconds in place. Only the last
// may pause, so the button needs both a short touch and a start on itself.
TEST_F(PauseTest, ASecondFingerPausesWithAShortTapOnTheButton)
{
    Options::instance().setControlMethod(Options::joystick);
    startPond();
    const auto [x, y] = game.middleOf(display("pausebutton"));
    game.press(150, 600); // the first finger steers

    game.press(x, y, 2);
    game.wait(0.8);
    game.release(x, y, 2);
    EXPECT_FALSE(game.window().isPaused()) << "a long press pauses";
    game.press(500, y, 2);
    game.release(x, y, 2);
    EXPECT_FALSE(game.window().isPaused()) << "a finger that slides over the button pauses";

    game.press(x, y, 2);
    game.wait(0.1);
    game.release(x, y, 2);
    EXPECT_TRUE(game.window().isPaused());
}

TEST_F(PauseTest, ThePauseButtonIsThereUnlessThreeFingersPause)
{
    startPond();
    for (const int method : {Options::touch, Options::accelerometer, Options::joystick}) {
        Options::instance().setControlMethod(method);
        game.step();
        // The button is expected for each method but touch, where a tap steers and three fingers
        // pause instead.
        EXPECT_EQ(display("pausebutton").isVisible(), method != Options::touch) << method;
    }
}

TEST_F(PauseTest, TheJoystickSteersAndTheButtonBoostsUntilItsFingerIsLifted)
{
    Options::instance().setControlMethod(Options::joystick);
    startPond();
    game.press(150, 600);
    game.drag(50, 600);
    game.wait(1);
    // Steering to the left gives a negative velocity, so the sign is turned to compare speeds.
    const double speed = -game.player().getVel().x;
    EXPECT_GT(speed, 50);

    game.press(950, 600, 2);
    game.wait(0.7);
    EXPECT_GT(-game.player().getVel().x, 1.3 * speed);
    const auto [x, y] = game.middleOf(display("pausebutton"));
    // The boosting finger is lifted over the pause button, far from where it went down. The
    // release must still reach the boost button, or the boost would go on with no finger on the
    // screen.
    game.release(x, y, 2);
    EXPECT_FALSE(game.window().isBoostButtonDown()) << "the pause button has taken the release";
}

// Play hears no fingers while a tip is shown.
TEST_F(PauseTest, ThumbsLiftedDuringATipLetGoOfTheControls)
{
    Options::instance().setControlMethod(Options::joystick);
    startPond();
    game.press(150, 600);
    game.drag(50, 600);
    game.press(950, 600, 2);
    game.window().activateTipWindow();
    game.wait(0.5);
    // Both thumbs leave while the tip is up, and play gets no further release afterwards. It has
    // to let go of the joystick and the boost on its own.
    game.release(50, 600);
    game.release(950, 600, 2);
    game.tap(*game.window().getTipWindow().getChild("continue"));
    game.wait(1);
    EXPECT_NEAR(game.window().getJoystickPos().x, 0, 0.01) << "the creature swims on by itself";
    EXPECT_FALSE(game.window().isBoostButtonDown());
}

TEST_F(PauseTest, AThumbPutDownWhileTheLevelFadesInSteers)
{
    Options::instance().setControlMethod(Options::joystick);
    startPond();
    startTransition(game.window(), BGUI::Transition::opacityIn, 0.2);
    // The press falls into the fade of 0.2 seconds and the drag comes after it. If play ignored
    // the press, the drag would belong to no finger and the joystick would stay in the middle.
    game.press(150, 600);
    game.wait(0.3);
    game.drag(50, 600);
    EXPECT_LT(game.window().getJoystickPos().x, -0.9);
}

TEST_F(PauseTest, RestartBringsBackWhatWasEaten)
{
    startPond();
    ASSERT_TRUE(eatFood());
    pause();
    game.tap(ScreenName::gamePaused, "restart");
    game.wait(0.5);
    EXPECT_EQ(countMeals(), 0);
    // The meal made the player larger, so the start area shows that its growth is undone as well
    // as the count. The last meal shows that the food is back.
    EXPECT_NEAR(game.player().getActualArea(), startArea, 1);
    EXPECT_TRUE(eatFood());
}

TEST_F(PauseTest, RestartForgetsTheSubLevelThatWasReached)
{
    startRiver();
    ASSERT_TRUE(eatFood());
    pause();
    game.tap(ScreenName::gamePaused, "restart");
    ASSERT_TRUE(game.waitFor(ScreenName::levelLoadingWindow));
    game.draw(); // the level loads once the message has been seen
    ASSERT_TRUE(game.waitUntil([&] { return !game.window().isPaused(); }));
    EXPECT_FALSE(game.isShown(ScreenName::gamePaused)) << "the pause window covers play";
    // The meal had led beyond the first sub-level, and a restart begins the whole level again, not
    // the part in which the player paused.
    EXPECT_EQ(game.window().getLevelFilename(), "river1a");
}

TEST_F(PauseTest, TheBoostTipComesNowAndThenWhereBoostIsNeeded)
{
    startBarrel();
    ASSERT_TRUE(game.waitUntil([&] { return game.window().isTipVisible(); }, 60));
    // Times are those of the sub-level, which stands still during a tip. If the first tip comes at
    // 20, the second may not come before 35.
    const double first = game.window().getSubLevelTime();
    EXPECT_GT(first, 15) << "the tip comes before anybody has had the time to boost";
    game.wait(0.5);
    game.key(host::Key::enter);
    ASSERT_FALSE(game.window().isTipVisible());
    ASSERT_TRUE(game.waitUntil([&] { return game.window().isTipVisible(); }, 120));
    EXPECT_GT(game.window().getSubLevelTime(), first + 15) << "the tip comes too often";
}

TEST_F(PauseTest, NoBoostTipComesForWhoeverBoosts)
{
    startBarrel();
    game.press(150, 600);
    game.drag(50, 600);
    game.press(950, 600, 2); // the boost button
    // Both fingers stay down throughout, so the minute passes with the boost button held.
    game.wait(60);
    EXPECT_FALSE(game.window().isTipVisible());
}

TEST_F(PauseTest, NoBoostTipComesForWhoeverBoostsByTouch)
{
    startBarrel();
    // Set after startBarrel, which chooses the joystick. Nothing is pressed in the following
    // minute, so the control method alone has to keep the tip away.
    Options::instance().setControlMethod(Options::touch);
    game.wait(60);
    EXPECT_FALSE(game.window().isTipVisible());
}

TEST_F(PauseTest, TheBoostTipDoesNotHoldUpTheEndOfALevel)
{
    startBarrel();
    ASSERT_TRUE(game.waitUntil([&] { return game.window().isTipVisible(); }, 60));
    // The first run only measures when the tip comes. The second stops 0.2 seconds before that and
    // wins, so the tip would fall due in the half second between the decision and the victory
    // window.
    const double timeOfTip = game.window().getSubLevelTime();

    startBarrel();
    game.wait(timeOfTip - 0.2);
    ASSERT_FALSE(game.window().isTipVisible());
    // The trigger is lowered below the player's size, which wins at once without a hunt for food.
    game.window().getLevel()->triggerArea = startArea / 2;
    EXPECT_TRUE(game.waitFor(ScreenName::victoryWindow));
}

TEST_F(PauseTest, ATipDoesNotOutliveItsLevel)
{
    startPond();
    game.window().activateTipWindow();
    // Starts the same level anew with the tip still up. If the tip stayed, play would be held and
    // the meal could not be eaten.
    ASSERT_TRUE(game.startLevel("pond"));
    EXPECT_TRUE(eatFood());
    EXPECT_FALSE(game.window().getTipWindow().isVisible());
}

TEST_F(PauseTest, TheOptionsTakeNoPressBeforeTheyAreInSight)
{
    startPond();
    pause();
    game.tap(ScreenName::gamePaused, "options"); // the first visit puts the buttons in their places
    ASSERT_TRUE(game.waitFor(ScreenName::optionsWindow));
    game.tap(ScreenName::optionsWindow, "ok");
    game.wait(2);

    game.tap(ScreenName::gamePaused, "options");
    // Makes sure that the next tap really comes too early. It lands where the button will be, and
    // if it counted, the options would close again before anybody saw them.
    ASSERT_FALSE(game.screen(ScreenName::optionsWindow).isVisible());
    game.tap(ScreenName::optionsWindow, "ok");
    game.wait(2);
    EXPECT_TRUE(game.isShown(ScreenName::optionsWindow));
    EXPECT_FALSE(game.window().isVisible());
    EXPECT_FALSE(game.screen(ScreenName::gamePaused).isVisible());
}

TEST_F(PauseTest, TheMainMenuButtonLeavesPlay)
{
    startPond();
    NewMusicSystem::instance().playSong(NewMusicSystem::songStringToInt("muito"));
    pause();
    game.tap(ScreenName::gamePaused, "mainmenu");
    ASSERT_TRUE(game.waitFor(ScreenName::mainMenu));
    EXPECT_TRUE(game.playsSong(NewMusicSystem::menuSong));
    EXPECT_FALSE(game.window().isVisible());
    EXPECT_FALSE(game.screen(ScreenName::gamePaused).isVisible());
}

TEST_F(PauseTest, ThePauseWindowTakesNoPressAfterPlayWasLeft)
{
    startPond();
    pause();
    game.tap(ScreenName::gamePaused, "mainmenu");
    ASSERT_TRUE(game.waitFor(ScreenName::mainMenu));
    ASSERT_TRUE(game.startLevel("pond"));
    // The tip is opened by hand so that its button can be tapped in a level that was started after
    // leaving through the pause window.
    game.window().activateTipWindow();
    game.wait(0.5);
    game.tap(*game.window().getTipWindow().getChild("continue"));
    EXPECT_FALSE(game.window().isTipVisible())
        << "the pause window, which nobody sees, has taken the press on the tip's button";
}

// The tablet prompt asks whether to steer by touch from now on.
TEST_F(PauseTest, TheTabletPromptHoldsPlayAndIgnoresAnEarlyTap)
{
    Options::instance().setControlMethod(Options::joystick);
    startPond();
    SwitchToTabletWindow& prompt = game.window().getSwitchToTabletWindow();
    prompt.setVisible(true);
    const double time = game.window().getLevelTime();
    game.step(2);
    // This tap comes almost at once, as from somebody who was still busy steering, and must not
    // count as an answer.
    game.tap(*prompt.getChild("nottablettablet"));
    game.wait(1.5);
    ASSERT_TRUE(prompt.isVisible());
    EXPECT_EQ(game.window().getLevelTime(), time);
}

TEST_F(PauseTest, TheTabletPromptSwitchesToTouchOnlyForWhoeverWantsIt)
{
    startPond();
    SwitchToTabletWindow& prompt = game.window().getSwitchToTabletWindow();
    for (const auto& [answer, method] :
         {std::pair{"nottablettablet", Options::touch}, {"nottabletmouse", Options::joystick}}) {
        // Set back in each round, because the first answer leaves touch behind. The second answer
        // must then keep the joystick, which a leftover touch would hide.
        Options::instance().setControlMethod(Options::joystick);
        prompt.setVisible(true);
        // Long enough for the prompt to accept an answer, unlike in the test of the early tap.
        game.wait(1.5);
        game.tap(*prompt.getChild(answer));
        game.step();
        EXPECT_FALSE(prompt.isVisible()) << answer;
        EXPECT_EQ(Options::instance().getControlMethod(), method) << answer;
    }
}

TEST_F(PauseTest, ThreeFingersOfTwoPlayersMustShareAHalf)
{
    writePond();
    ASSERT_TRUE(game.startLevel("pond", 2));
    // The fingers are split between the halves, two left and one right, as when both players
    // steer. The second group lies wholly in the right half and so belongs to one player.
    tapWithFingers({300, 400, 700});
    game.wait(1);
    EXPECT_FALSE(game.window().isPaused());
    tapWithFingers({600, 700, 800});
    EXPECT_TRUE(game.window().isPaused());
}
