#include "graphics/sprites/Animation.h"

#include "core/Display.h"
#include "graphics/images/ImageMap.h"
#include "support/GameStep.h"
#include "support/RecordDrawing.h"

#include <gtest/gtest.h>

#include <limits>

using namespace BGUI;

namespace {

// Frames show cells 0, 1, 2 and so on.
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

TEST_F(AnimationTest, LoopsAndTakesOffOnePassAStep)
{
    CountingListener listener;
    Animation animation(&listener, makeDef({1, 1}, 1, true), 3);
    const double expectedTimes[] = {0.75, 0.5, 0.25, 0};
    for (const double time : expectedTimes) {
        animation.update();
        EXPECT_EQ(animation.getTimePosition(), time);
        EXPECT_EQ(animation.getCellNum(), time >= 0.5 ? 1 : 0);
    }

    animation.setSpeedMult(12);
    animation.update();
    EXPECT_EQ(animation.getTimePosition(), 2);
    EXPECT_EQ(animation.getCellNum(), 1);
    EXPECT_FALSE(animation.isDone());
    EXPECT_EQ(listener.count, 0);
}

TEST_F(AnimationTest, TheEndOfAFrameBelongsToItOnlyWhenTheTimeIsSet)
{
    Animation animation(nullptr, makeDef({1, 1, 1, 1}, 1, false), 1);
    animation.setTimePosition(0.25);
    EXPECT_EQ(animation.getCellNum(), 0);
    animation.setTimePosition(0);
    animation.update();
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

TEST_F(AnimationTest, TakesTheTimeOfAnotherWithTheSameTiming)
{
    Animation one(nullptr, makeDef({1, 1}, 2, true), 1);
    Animation other(nullptr, makeDef({1, 3}, 2, true), 2);
    other.setTimePosition(1.5);
    EXPECT_TRUE(one.matchTimingWith(other));
    EXPECT_EQ(one.getTimePosition(), 1.5);
    EXPECT_EQ(one.getSpeedMult(), 2);
    EXPECT_FALSE(one.matchTimingWith(Animation(nullptr, makeDef({1, 1}, 3, true), 1)));
}

TEST(AnimationDef, BlendsTowardsTheNextFrame)
{
    const struct {
        bool smoothIn, smoothOut;
        float x, weight;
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

TEST(AnimationDef, FindsFramesByTime)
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

    // Lengths that add up to nothing share the time equally.
    EXPECT_EQ(makeDef({0, 0}, 4, false)->getRealFrameTime(1), 2);
}

TEST(AnimationDef, ThePreviewStandsInTheMiddleOfTheScreen)
{
    ImageMap map;
    map.addCell(0, 0, 40, 20, 0, 0, 40, 20, 1);
    const support::RecordingGraphic& graphic = support::recordDrawing(map);

    AnimationDef def;
    def.addFrame({.imageMap = &map, .length = 1, .flipX = true, .offsetX = 6, .angle = 10});
    def.setCustomCenterX(0.25);
    display.width = 301;
    display.height = 200;
    def.draw(0, 0, false, false);
    def.draw(1, 0, false, false); // no such frame
    display = {};

    ASSERT_EQ(graphic.blits.size(), 1u);
    const std::vector<float>& values = graphic.blits[0].values;
    EXPECT_EQ(values[4], 150 + 6 - 30); // it turns about three quarters of its width
    EXPECT_EQ(values[5], 100 - 10);
    EXPECT_EQ(values[6], -10);
}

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
