/*
 * Checks how transitions move, fade, show and hide windows as time passes. A window is given a
 * transition, the toolkit steps the clock, and the tests read place, opacity and visibility
 * between steps. With the default time, ten steps bring an effect to its full extent and the
 * eleventh closes it: a window that goes out is hidden, the end is reported and a following
 * transition passes to the next window. Later tests replace transitions early, start new ones from
 * inside a window's own messages, and delete the next window or begin the shutdown before the
 * handover.
 */
#include "gui/Transition.h"

#include "core/Singleton.h"
#include "gui/Window.h"
#include "support/Toolkit.h"

#include <gtest/gtest.h>

#include <functional>
#include <memory>

using BGUI::Transition;
using BGUI::Window;

namespace {

// Keeps the ends it is told of in order, so "out in " stands for one of each, and runs a test's
// own code from inside the message.
struct Screen : Window {
    void transitionFinished(bool isIn) override
    {
        finished += isIn ? "in " : "out ";
        if (onFinished)
            onFinished();
    }
    void messageBecomeVisible() override
    {
        if (onVisible)
            onVisible();
    }

    std::string finished;
    std::function<void()> onFinished;
    std::function<void()> onVisible;
};

// The angle of 90 sends a slide upwards. A test that needs another direction sets it afterwards.
std::unique_ptr<Transition> make(Transition::Type type, Transition::Type type2 = Transition::none,
                                 double seconds = 0.16)
{
    auto transition = std::make_unique<Transition>();
    transition->setType(type);
    transition->setType2(type2);
    transition->setTotalTime(seconds);
    transition->setAngle(90);
    return transition;
}

struct TransitionTest : testing::Test {
    TransitionTest()
    {
        for (Window* screen : {&first, &second}) {
            screen->setPixSize(1024, 768);
            screen->setVisible(false);
            toolkit.root().addWindow(screen);
        }
        first.setVisible(true);
        toolkit.step();
    }
    // The flag is static and outlives the fixture, so it must go back or the tests that follow in
    // the same process would run as if during shutdown.
    ~TransitionTest() override { BGUI::Shutdown::hasBegun = false; }

    support::Toolkit toolkit;
    Screen first;
    Screen second;
};

}

TEST_F(TransitionTest, OneScreenLeavesUpwardsAndBringsInTheNext)
{
    auto out = make(Transition::opacityOut, Transition::slideOut);
    out->setNextTransition(make(Transition::opacityIn, Transition::slideIn));
    out->setNextWindow(&second);
    first.setTransition(std::move(out));
    EXPECT_TRUE(first.dontCheckContains());

    toolkit.step(5); // half of the time, a quarter of the way
    EXPECT_NEAR(first.getOpacity(), 0.5, 0.01);
    // The way grows with the square of the time: 0.5 * 0.5 * 768 = 192 pixels, negative because it
    // goes up.
    EXPECT_EQ(first.getTop(), -192);
    toolkit.step(5);
    EXPECT_EQ(first.getTop(), -768);
    EXPECT_TRUE(first.isVisible());
    EXPECT_FALSE(second.isVisible()) << "the next screen shows too soon";

    toolkit.step();
    EXPECT_FALSE(first.isVisible());
    EXPECT_EQ(first.finished, "out ");
    EXPECT_EQ(first.getTransition(), nullptr);
    EXPECT_TRUE(second.isVisible());
    // Where the second screen stands in the step of the handover isn't fixed, only that it is
    // still above its place. The next check compares with this value.
    const int above = second.getTop();
    EXPECT_LT(above, 0);
    toolkit.step(5);
    EXPECT_GT(second.getTop(), above) << "the next screen slides away";
    EXPECT_NEAR(second.getOpacity(), 0.5, 0.2);
    toolkit.step(5);
    EXPECT_EQ(second.getTop(), 0);
    EXPECT_DOUBLE_EQ(second.getOpacity(), 1);
    EXPECT_EQ(second.finished, "in ");
}

TEST_F(TransitionTest, ASlideLeavesTheScreenWhereItsAngleLeads)
{
    first.setPixSize(200, 100);
    first.setPixAlPos(300, 400);
    const struct {
        double angle;
        int x, y;
    } ends[] = {{0, 1024, 400}, {90, 300, -100}, {180, -200, 400}, {270, 300, 768}};
    // A slide ends just outside the parent: at 1024 or 768 on the far sides, at minus its own
    // width or height on the near ones. Ten steps don't close the transition, so each round
    // replaces one that still runs, and the window has to start from (300, 400) again.
    for (const auto& end : ends) {
        auto out = make(Transition::slideOut);
        out->setAngle(end.angle);
        first.setTransition(std::move(out));
        toolkit.step(10);
        EXPECT_EQ(first.getLeft(), end.x) << end.angle;
        EXPECT_EQ(first.getTop(), end.y) << end.angle;
    }
}

TEST_F(TransitionTest, KnowsWhichTypesBringAWindowInAndWhichTakeItAway)
{
    for (const auto out : {Transition::instantOut, Transition::waitOut, Transition::colourOut,
                           Transition::slideOut, Transition::opacityOut})
        EXPECT_FALSE(Transition::typeIsIn(out)) << out;
    for (const auto in : {Transition::none, Transition::instantIn, Transition::colourIn,
                          Transition::slideIn, Transition::opacityIn})
        EXPECT_TRUE(Transition::typeIsIn(in)) << in;
    // Numbers outside the two lists get the same answer as none.
    for (const int unknown : {-1, 3, 11})
        EXPECT_TRUE(Transition::typeIsIn(Transition::Type(unknown))) << unknown;
}

// A safeguard: no screen of the game has these two effects together.
TEST_F(TransitionTest, AWindowThatIsThereAtOnceDoesNotSlide)
{
    first.setTransition(make(Transition::slideOut, Transition::instantIn));
    toolkit.step(9);
    EXPECT_EQ(first.getTop(), 0) << "it slides";
    toolkit.step(2);
    EXPECT_FALSE(first.isVisible());
}

TEST_F(TransitionTest, AColourFadesInOrOutOverTheWholeParent)
{
    first.setPixSize(10, 10);
    // After 2 of 10 steps a colour on its way out covers 0.2 and one on its way in still 0.8, so
    // red is 51 or 204 and green half of that. The pixel read lies far outside the window of 10 by
    // 10.
    for (const auto& [type, share] :
         {std::pair{Transition::colourOut, 0.2}, {Transition::colourIn, 0.8}}) {
        auto fade = make(type);
        fade->setColour(1, 0.5, 0);
        first.setTransition(std::move(fade));
        toolkit.step(2); // a fifth of the time
        toolkit.draw();
        const support::Pixel pixel = toolkit.headless.pixel(1000, 700);
        EXPECT_NEAR(pixel[0], 255 * share, 2);
        EXPECT_NEAR(pixel[1], 255 * share / 2, 2);
    }
}

// Effects divide by their time.
TEST_F(TransitionTest, ATransitionLastsAtLeastAMoment)
{
    constexpr double noTime = 0;
    first.setTransition(make(Transition::waitOut, Transition::none, noTime));
    toolkit.step(3);
    EXPECT_FALSE(first.getTransition()->isDone());
    toolkit.step();
    EXPECT_TRUE(first.getTransition()->isDone());
}

TEST_F(TransitionTest, TheNextWindowComesInEvenIfTheTransitionBeforeItIsReplaced)
{
    auto out = make(Transition::waitOut);
    out->setNextTransition(make(Transition::instantIn));
    out->setNextWindow(&second);
    first.setTransition(std::move(out));
    // Nothing has stepped yet, so the handover can come only from the replacement itself.
    first.setTransition(make(Transition::instantIn));
    toolkit.step();
    EXPECT_TRUE(second.isVisible());
}

TEST_F(TransitionTest, AWindowMayStartAnotherTransitionWhenOneHasEnded)
{
    first.onFinished = [&] {
        first.onFinished = nullptr;
        first.setTransition(make(Transition::opacityIn));
    };
    first.setTransition(make(Transition::opacityOut));
    toolkit.step(11);
    // The window lets go of the ended transition in this same step and must not drop the new one
    // with it.
    ASSERT_NE(first.getTransition(), nullptr);
    EXPECT_TRUE(first.getTransition()->isIn());
    toolkit.step(11);
    EXPECT_EQ(first.finished, "out in ");
    EXPECT_EQ(first.getTransition(), nullptr);
}

TEST_F(TransitionTest, AWindowMayStartAnotherTransitionWhenOneHasMadeItVisible)
{
    first.setVisible(false);
    first.onVisible = [&] {
        first.onVisible = nullptr;
        first.setTransition(make(Transition::instantIn));
    };
    // Making the window visible calls back before this call returns, so the inner transition is
    // set while the outer one is still being started. The inner one has to win.
    first.setTransition(make(Transition::slideIn));
    EXPECT_EQ(first.getTop(), 0) << "the first transition still slides it in";
}

TEST_F(TransitionTest, NothingIsHandedToADeletedWindowOrDuringShutdown)
{
    auto gone = std::make_unique<Screen>();
    auto out = make(Transition::waitOut);
    out->setNextTransition(make(Transition::instantIn));
    out->setNextWindow(gone.get());
    // The deleted window is known in two places, to the manager and as the next window of a
    // transition. Eleven steps let both fall due.
    toolkit.manager().addTransition(make(Transition::instantIn), gone.get());
    gone.reset();
    first.setTransition(std::move(out));
    toolkit.step(11);

    out = make(Transition::waitOut);
    out->setNextTransition(make(Transition::instantIn));
    out->setNextWindow(&second);
    first.setTransition(std::move(out));
    BGUI::Shutdown::hasBegun = true;
    // Dropping a transition would bring in its next window, as in the replacement test above, but
    // not once the shutdown has begun.
    first.setTransition(nullptr);
    toolkit.step();
    EXPECT_FALSE(second.isVisible());
}
