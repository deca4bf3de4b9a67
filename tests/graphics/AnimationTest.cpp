#include "graphics/sprites/Animation.h"

#include "core/Display.h"
#include "graphics/images/ImageMap.h"
#include "support/GameStep.h"
#include "support/RecordDrawing.h"

#include <gtest/gtest.h>

#include <limits>

using namespace BGUI;

namespace {

// Frames show cells 0, 1, 2 and so on. Their lengths are shares of the time, which is that of all in seconds.
std::shared_ptr<AnimationDef> makeDef(std::initializer_list<double> lengths, double time,
                                      bool looping)
{
    auto def = std::make_shared<AnimationDef>();
    for (const double length : lengths) {
        AnimationFrame frame;
        frame.cell = def->getNumFrames();
        frame.length = length;
        def->addFrame(frame);
    }
    def->normalizeTimes();
    def->setTime(time);
    def->setLooping(looping);
    return def;
}

class CountingListener : public AnimationListener {
public:
    void animationDone(Animation*) override { ++count; }
    int count = 0;
};

class AnimationTest : public testing::Test {
    const support::GameStep step{0.25};
};

}

TEST_F(AnimationTest, ShowsEachFrameForItsShareAndTellsItsEndOnce)
{
    CountingListener listener;
    Animation animation(&listener, makeDef({1, 1, 2}, 1, false), 1);
    const int expectedCells[] = {1, 2, 2, 2, 2, 2};
    for (const int cell : expectedCells) {
        animation.update();
        EXPECT_EQ(animation.getCellNum(), cell);
    }
    EXPECT_TRUE(animation.isDone());
    EXPECT_EQ(animation.getTimePosition(), 1);
    EXPECT_EQ(listener.count, 1);
}

TEST_F(AnimationTest, ALoopingAnimationBeginsAgainAndNeverEnds)
{
    CountingListener listener;
    Animation animation(&listener, makeDef({1, 1}, 1, true), 3); // 0.75 s in each step
    const double expectedTimes[] = {0.75, 0.5, 0.25, 0};
    for (const double time : expectedTimes) {
        animation.update();
        EXPECT_EQ(animation.getTimePosition(), time);
        EXPECT_EQ(animation.getCellNum(), time >= 0.5 ? 1 : 0);
    }
    EXPECT_FALSE(animation.isDone());
    EXPECT_EQ(listener.count, 0);
}

// It goes back by one pass in each step, however many have gone by.
TEST_F(AnimationTest, ALoopThatIsTooFastToBeSeenShowsItsLastFrame)
{
    Animation animation(nullptr, makeDef({1, 1}, 1, true), 12); // 3 s in each step
    animation.update();
    EXPECT_EQ(animation.getTimePosition(), 3 - 1);
    EXPECT_EQ(animation.getCellNum(), 1);
    EXPECT_FALSE(animation.isDone());
}

// Where one frame gives way to the next, an editor that goes to that time sees the old one, and a playing animation
// the new one.
TEST_F(AnimationTest, TheEndOfAFrameBelongsToItOnlyWhenTheTimeIsSet)
{
    constexpr double endOfTheFirst = 0.25; // one step
    Animation animation(nullptr, makeDef({1, 1, 1, 1}, 1, false), 1);
    animation.setTimePosition(endOfTheFirst);
    EXPECT_EQ(animation.getCellNum(), 0);
    animation.setTimePosition(0);
    animation.update();
    EXPECT_EQ(animation.getTimePosition(), endOfTheFirst);
    EXPECT_EQ(animation.getCellNum(), 1);
}

TEST_F(AnimationTest, WithoutFramesItIsDoneAtOnceAndShowsNothing)
{
    for (const bool looping : {false, true}) {
        CountingListener listener;
        Animation animation(&listener, makeDef({}, 1, looping), 1);
        EXPECT_TRUE(animation.isDone());
        animation.play();
        animation.update();
        animation.update();
        EXPECT_EQ(listener.count, 1);
        EXPECT_EQ(animation.getImageMap(), nullptr);
        EXPECT_EQ(animation.getCurrentVars().opacity, 1);
    }
}

// This lets two animations play in step.
TEST_F(AnimationTest, TakesTheTimeOfAnotherThatIsAsLong)
{
    Animation one(nullptr, makeDef({1, 1}, 2, true), 1);
    Animation other(nullptr, makeDef({1, 3}, 2, true), 2);
    other.setTimePosition(1.5);
    EXPECT_TRUE(one.matchTimingWith(other));
    EXPECT_EQ(one.getTimePosition(), 1.5);
    EXPECT_EQ(one.getSpeedMult(), 2);
    EXPECT_FALSE(one.matchTimingWith(Animation(nullptr, makeDef({1, 1}, 3, true), 1)));
}

// A frame may begin slowly (smooth in) and end slowly (smooth out) on its way to the next one.
TEST(AnimationDef, BlendsTowardsTheNextFrame)
{
    const struct {
        bool smoothIn, smoothOut;
        float x, weight; // the share of its time that has gone by, and of the way
    } cases[] = {
        {false, false, 0.5f, 0.5f},    {true, true, 0.5f, 0.5f},      {true, true, 0.25f, 0.125f},
        {true, true, 0.75f, 0.875f},   {true, false, 0.5f, 0.41421f}, {true, false, 0.1f, 0.02f},
        {false, true, 0.5f, 0.58579f}, {false, true, 0.9f, 0.98f},
    };
    for (const auto& c : cases) {
        const auto def = makeDef({1, 1}, 4, true);
        AnimationFrame& frame = *def->getFrame(0);
        frame.interpolate = true;
        frame.smoothIn = c.smoothIn;
        frame.smoothOut = c.smoothOut;
        def->getFrame(1)->offsetX = 100;
        def->getFrame(1)->angle = 10;
        def->getFrame(1)->opacity = 0;
        def->getFrame(1)->scale = 3;
        const AnimationVars vars = def->getCurrentVars(0, 2 * c.x);
        EXPECT_NEAR(vars.offset.x, 100 * c.weight, 0.001);
        EXPECT_NEAR(vars.angle, 10 * c.weight, 0.001);
        EXPECT_NEAR(vars.opacity, 1 - c.weight, 0.001);
        EXPECT_NEAR(vars.scale, 1 + 2 * c.weight, 0.001);
    }
}

TEST(AnimationDef, TheLastFrameBlendsWithTheFirstOnlyWhenLooping)
{
    for (const bool looping : {false, true}) {
        const auto def = makeDef({1, 1}, 2, looping);
        def->getFrame(1)->interpolate = true;
        def->getFrame(1)->offsetY = 8;
        EXPECT_EQ(def->getCurrentVars(1, 0.5f).offset.y, looping ? 4 : 8);
    }
}

// The animation editor selects the frame that its preview shows.
TEST(AnimationDef, FindsTheFrameOfATimeAndHowLongItHasBeenShown)
{
    const auto def = makeDef({1, 3}, 4, false);
    const struct {
        double time;
        int frame;
        double into;
    } cases[] = {{0, 0, 0}, {0.5, 0, 0.5}, {1, 1, 0}, {3, 1, 2}, {4, 1, 3}, {9, 1, 3}};
    for (const auto& c : cases) {
        EXPECT_EQ(def->getAnimationFrameIndexAtTime(c.time), c.frame);
        EXPECT_EQ(def->getTimeIntoFrame(c.time), c.into);
    }
    EXPECT_EQ(AnimationDef().getAnimationFrameIndexAtTime(1), -1);
}

TEST(AnimationDef, FramesWithoutALengthShareTheTimeEqually)
{
    EXPECT_EQ(makeDef({0, 0}, 4, false)->getRealFrameTime(1), 2);
}

TEST(AnimationDef, AFrameThatIsDrawnByItselfStandsInTheMiddleOfTheScreen)
{
    ImageMap map;
    map.addCell(0, 0, 40, 20, 0, 0, 40, 20, 1);
    const support::RecordingGraphic& graphic = support::recordDrawing(map);

    AnimationDef def;
    def.addFrame({.imageMap = &map, .length = 1, .flipX = true, .offsetX = 6, .angle = 10});
    def.setCustomCenterX(0.25); // the point about which it turns
    display.width = 300;
    display.height = 200;
    def.draw(0, 0, false, false);
    def.draw(1, 0, false, false); // no such frame
    display = {};

    ASSERT_EQ(graphic.blits.size(), 1u);
    const float left = graphic.blits[0].values[4];
    const float top = graphic.blits[0].values[5];
    const float angle = graphic.blits[0].values[6];
    const int turningPoint = 40 * 3 / 4; // from its left, since it is mirrored
    EXPECT_EQ(left + turningPoint, 300 / 2 + 6) << "it stands too far left or right";
    EXPECT_EQ(top + 20 / 2, 200 / 2) << "it stands too high or low";
    EXPECT_EQ(angle, -10) << "it is mirrored and doesn't turn the other way round";
}

// Only the animation editor uses the extents: it shows them as a box, and centres frames by them.
TEST(AnimationDef, ImplausibleExtentsBecomeAGenerousBox)
{
    const struct {
        int x1, x2, y1, y2;
        bool stays;
    } cases[] = {{-499, 10, -1, 1, true},
                 {499, 0, 0, -499, true},
                 {0, 0, 0, 0, false},
                 {-10, 10, -500, 10, false},
                 {std::numeric_limits<int>::min(), 10, -10, 10, false}};
    for (const auto& c : cases) {
        AnimationDef def;
        def.setExtent(c.x1, c.x2, c.y1, c.y2);
        def.calcExtents();
        EXPECT_EQ(def.getExtentX1(), c.stays ? c.x1 : -400);
        EXPECT_EQ(def.getExtentY2(), c.stays ? c.y2 : 400);
    }
}
