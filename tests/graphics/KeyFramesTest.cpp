#include "graphics/skeleton/BoneAnimation.h"
#include "graphics/skeleton/CellAnimation.h"

#include <gtest/gtest.h>

using BGUI::Colour;

namespace {

struct Key {
    float time;
    float value;
};

BoneAnimation turning(std::initializer_list<Key> keys)
{
    BoneAnimation animation;
    for (const auto& [time, angle] : keys)
        animation.addFrame(time).angle = angle;
    return animation;
}

std::vector<float> timesOf(const BoneAnimation& animation)
{
    std::vector<float> times;
    for (const BoneAnimationFrame& frame : animation)
        times.push_back(frame.time);
    return times;
}

}

TEST(BoneAnimation, TurnsEvenlyFromKeyToKey)
{
    struct Case {
        std::initializer_list<Key> keys;
        float time;
        float angle;
    };
    const Case cases[] = {
        {{}, 0.5f, 0},
        {{{0.3f, 7}}, 0.9f, 7},
        {{{0.2f, 10}, {0.6f, 30}}, 0.4f, 20},
        {{{0.2f, 10}, {0.6f, 30}}, 0.6f, 30},
        {{{0.2f, 10}, {0.6f, 30}}, 0.8f, 30 - 20 / 3.0f}, // on to the next cycle
        {{{0.2f, 10}, {0.6f, 30}}, 0.1f, 30 - 50 / 3.0f},
        {{{0.1f, 10}, {0.998f, 30}}, 0.05f, 10}, // a key at the end of the cycle: both ends hold
        {{{0.1f, 10}, {0.998f, 30}}, 0.999f, 30},
        {{{0.1f, 10}, {0.99f, 30}}, 0.045f, 20}, // too early for that: half way from 30 to 10
        {{{0, 170}, {1, -170}}, 0.5f, 180},      // the short way round
        {{{0.5f, 1}, {0.5f, 2}}, 0.5f, 2},       // no way between them
        {{{0.5f, 1}, {0.5f, 2}}, 0.7f, 2},
    };
    for (const Case& c : cases)
        EXPECT_NEAR(turning(c.keys).getAngleAtTime(c.time), c.angle, 1e-4)
            << c.keys.size() << " keys at " << c.time;
}

TEST(BoneAnimation, MovesEvenlyFromKeyToKey)
{
    BoneAnimation animation;
    EXPECT_EQ(animation.getTransAtTime(0.3f), BGUI::Vector2df());
    animation.addFrame(0.5f).translation = {8, -4};
    EXPECT_EQ(animation.getTransAtTime(0.1f), BGUI::Vector2df(8, -4));
    animation.addFrame(0);
    EXPECT_EQ(animation.getTransAtTime(0.125f), BGUI::Vector2df(2, -1));
}

TEST(BoneAnimation, AnEditorFindsTheKeyNearestToATime)
{
    BoneAnimation animation = turning({{0.3f, 1}, {0.32f, 2}, {0.7f, 3}});
    EXPECT_EQ(animation.getBoneAnimationFrame(0.305f)->angle, 1);
    EXPECT_EQ(animation.getBoneAnimationFrame(0.318f)->angle, 2);
    EXPECT_EQ(animation.getBoneAnimationFrame(0.34f), nullptr);
}

TEST(BoneAnimation, AnEditorHoldsOnToAKeyWhileOthersComeAndGo)
{
    BoneAnimation animation = turning({{0.3f, 1}, {0.32f, 2}, {0.7f, 3}});
    BoneAnimationFrame& dragged = *animation.getBoneAnimationFrame(0.3f);
    animation.addFrame(0.7f).angle = 4; // behind the other one
    dragged.time = 0.9f;
    animation.sortFrames();
    EXPECT_EQ(timesOf(animation), (std::vector<float>{0.32f, 0.7f, 0.7f, 0.9f}));
    EXPECT_EQ(dragged.angle, 1);
    EXPECT_EQ(animation.getFrames(0.71f).first->angle, 4);

    const BoneAnimation copy = animation;
    animation.removeFrame(dragged);
    EXPECT_EQ(animation.getNumFrames(), 3);
    EXPECT_EQ(copy.getNumFrames(), 4);
}

// A bone turns on from the last key of one cycle to the first key of the next. An author who puts a key at the very
// end of the cycle wants the next one to begin in the pose of its first key instead.
TEST(BoneAnimation, WithAKeyAtTheEndOfTheCycleABoneWaitsAtItsFirstKey)
{
    constexpr float beforeTheFirst = 0.1f;
    constexpr float firstAngle = 2;
    BoneAnimation animation = turning({{0.3f, firstAngle}, {0.7f, 3}});
    EXPECT_NE(animation.getAngleAtTime(beforeTheFirst), firstAngle)
        << "it waits without such a key";
    BoneAnimationFrame& end = animation.addFrame(1);
    EXPECT_EQ(animation.getAngleAtTime(beforeTheFirst), firstAngle) << "it doesn't wait";
    animation.removeFrame(end);
    EXPECT_NE(animation.getAngleAtTime(beforeTheFirst), firstAngle)
        << "it waits after the key has gone";
}

TEST(CellAnimation, APictureHasItsNaturalLookWithoutKeys)
{
    const CellAnimation animation;
    EXPECT_EQ(animation.getScaleAtTime(0.4f), BGUI::Vector2df(1, 1));
    EXPECT_EQ(animation.getCornerColoursAtTime(0.4f), CornerColours());
}

TEST(CellAnimation, APictureGrowsAndChangesColourFromKeyToKeyAndOnToTheNextCycle)
{
    CellAnimation animation;
    animation.addFrame(0.75f).scale = {2, 1};
    CellAnimationFrame& tinted = *animation.getCellAnimationFrame(0.75f);
    tinted.colour = Colour(1, 0.5f, 0.5f, 1);
    tinted.corners[0] = Colour(0.5f, 1, 1, 1);
    EXPECT_EQ(animation.getCornerColoursAtTime(0.1f)[0], Colour(0.5f, 0.5f, 0.5f, 1));
    EXPECT_EQ(animation.getCornerColoursAtTime(0.1f)[3], Colour(1, 0.5f, 0.5f, 1));

    animation.addFrame(0.25f);
    EXPECT_NEAR(animation.getScaleAtTime(0.5f).x, 1.5, 1e-6);
    EXPECT_NEAR(animation.getScaleAtTime(0).x, 1.5, 1e-6);
    EXPECT_NEAR(animation.getScaleAtTime(0.9f).x, 1.7, 1e-6);
    EXPECT_EQ(animation.getCornerColoursAtTime(0.5f)[0], Colour(0.75f, 0.75f, 0.75f, 1));

    // Unlike a bone, a picture doesn't wait at its first key when there is one at the end of the cycle.
    animation.addFrame(1).scale = {3, 1};
    EXPECT_NEAR(animation.getScaleAtTime(0.125f).x, 2, 1e-6);
    EXPECT_NEAR(animation.getScaleAtTime(0).x, 3, 1e-6);
    animation.addFrame(0).scale = {4, 1};
    EXPECT_EQ(animation.getScaleAtTime(0).x, 4) << "the key at the end hides the one at the start";
}

// A skeleton has one animation for each purpose, such as "idle" or "swim": its slots.
TEST(AnimationSlots, AreFoundByTheirExactNames)
{
    EXPECT_STREQ(BoneAnimations::getAnimName(AnimationSlot::mouthOpenMedWide),
                 "mouth_open_med_wide");
    for (int slot = 0; slot < AnimationSlot::count; ++slot)
        EXPECT_EQ(BoneAnimations::getAnimNameIndex(BoneAnimations::getAnimName(slot)), slot);
    EXPECT_STREQ(BoneAnimations::getAnimName(AnimationSlot::count), "error");
    EXPECT_STREQ(BoneAnimations::getAnimName(-1), "error");
    EXPECT_EQ(BoneAnimations::getAnimNameIndex("Idle"), -1);
}
