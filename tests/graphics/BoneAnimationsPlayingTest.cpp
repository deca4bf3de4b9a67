#include "graphics/skeleton/BoneAnimationsPlaying.h"

#include "graphics/skeleton/TriggerCallback.h"
#include "support/GameStep.h"

#include <gtest/gtest.h>

namespace {

// A body that "swim" turns from 0 to 90 degrees and "fly" holds at 60, and a jaw on it that the
// mouth's animations open. An animation is set with its speed in cycles a second, the time in its cycle from 0 to 1,
// and whether it loops.
class BoneAnimationsPlayingTest : public testing::Test {
protected:
    BoneAnimationsPlayingTest()
    {
        body.setName("body");
        body.setBaseLength(10);
        body.setBaseAngle(20);
        body.getBoneAnimations()[AnimationSlot::swim].addFrame(0).angle = -20;
        body.getBoneAnimations()[AnimationSlot::swim].addFrame(1).angle = 70;
        body.getBoneAnimations()[AnimationSlot::fly].addFrame(0).angle = 40;
        jaw.setName("jaw_bottom");
        jaw.getBoneAnimations()[AnimationSlot::mouthOpenWide].addFrame(0).angle = 30;
        jaw.getBoneAnimations()[AnimationSlot::mouthOpenSmall].addFrame(0).angle = 10;
        animations.setSkeletonState(&state);
    }

    void update()
    {
        animations.update();
        animations.updateSkeleton();
    }
    double bodyAngle() { return state.getBoneState("body")->getSkinTransform().getAngle(); }
    double jawAngle()
    {
        return state.getBoneState("jaw_bottom")->getSkinTransform().getAngle() - bodyAngle();
    }

    const support::GameStep step{0.1};
    std::shared_ptr<Skeleton> skeleton = std::make_shared<Skeleton>();
    SkeletonBone& body = skeleton->getRootBone()->addBone(std::make_unique<SkeletonBone>());
    SkeletonBone& jaw = body.addBone(std::make_unique<SkeletonBone>());
    SkeletonState state{skeleton};
    BoneAnimationsPlaying animations;
};

constexpr double nearly = 1e-3;

}

TEST_F(BoneAnimationsPlayingTest, LoopsOrStopsAtTheEnd)
{
    EXPECT_TRUE(animations.isAnimDone());
    animations.setNormalAnim(AnimationSlot::swim, 2, 0.9f, true);
    update();
    EXPECT_NEAR(animations.getNormalAnimation().getAnimTime(), 0.1, nearly);
    EXPECT_NEAR(bodyAngle(), 9, nearly);
    EXPECT_FALSE(animations.isAnimDone());

    animations.playNormalAnim(AnimationSlot::swim, 100, true); // goes on, many cycles a step
    update();
    EXPECT_NEAR(animations.getNormalAnimation().getAnimTime(), 0.1, nearly);

    animations.playNormalAnim(AnimationSlot::swim, 9.5f, false);
    update();
    EXPECT_EQ(animations.getNormalAnimation().getAnimTime(), 1);
    EXPECT_TRUE(animations.isAnimDone());
    EXPECT_NEAR(bodyAngle(), 90, nearly);

    animations.playNormalAnim(AnimationSlot::fly, 1, false);
    EXPECT_EQ(animations.getNormalAnimation().getAnimTime(), 0);
    animations.stopNormalAnim();
    update();
    EXPECT_NEAR(bodyAngle(), 20, nearly);
}

TEST_F(BoneAnimationsPlayingTest, FadesFromWhatShowsToTheStartOfTheNextAnimation)
{
    animations.setNormalAnim(AnimationSlot::swim, 1, 0.9f, false);
    update();
    const auto fly = [&] {
        animations.playNormalAnimBlend(AnimationSlot::fly, 3, true, 0.25f, state);
    };
    fly();
    EXPECT_EQ(animations.getNormalToAnimationType(), AnimationSlot::fly);
    EXPECT_EQ(animations.getCurrentNormalAnimationType(), AnimationSlot::none);
    for (const double angle : {90 - 30 * 0.4, 90 - 30 * 0.8, 60.0}) {
        fly(); // asking again restarts nothing
        update();
        EXPECT_NEAR(bodyAngle(), angle, nearly);
    }
    EXPECT_EQ(animations.getCurrentNormalAnimationType(), AnimationSlot::fly);
    EXPECT_EQ(animations.getNormalAnimation().getAnimTime(), 0);
    update();
    EXPECT_NEAR(animations.getNormalAnimation().getAnimTime(), 0.3, nearly);

    // Back again in the middle of a fade: from the pose between the two.
    animations.playNormalAnimBlend(AnimationSlot::swim, 1, true, 0.2f, state);
    update();
    EXPECT_NEAR(bodyAngle(), 30, nearly);
    animations.playNormalAnimBlend(AnimationSlot::fly, 1, true, 0.2f, state);
    update();
    EXPECT_NEAR(bodyAngle(), 45, nearly);
}

TEST_F(BoneAnimationsPlayingTest, WithoutTimeToFadeTheNextAnimationShowsAtOnce)
{
    animations.setNormalAnim(AnimationSlot::fly, 1, 0, true);
    update();
    animations.playNormalAnimBlend(AnimationSlot::swim, 1, true, 0, state);
    animations.updateSkeleton();
    EXPECT_NEAR(bodyAngle(), 0, nearly);
    update();
    EXPECT_EQ(animations.getNormalAnimType(), AnimationSlot::swim);
}

// Creatures in the gallery get another skeleton when an author changes theirs in the skeleton editor.
TEST_F(BoneAnimationsPlayingTest, AnotherSkeletonEndsAFadeBetweenPosesThatDontMatch)
{
    animations.playNormalAnimBlend(AnimationSlot::fly, 1, true, 1, state);
    skeleton.reset(); // the pose still holds it
    SkeletonState other(std::make_shared<Skeleton>());
    animations.setSkeletonState(&other);
    update();
    EXPECT_EQ(other.getRootBoneState()->getEndPos(), BGUI::Vector2df());
}

TEST_F(BoneAnimationsPlayingTest, TheMouthOpensAndClosesWhileTheBodySwimsOn)
{
    animations.setNormalAnim(AnimationSlot::swim, 1, 0, true);
    animations.blendInOverride(0.3f); // nothing to show yet
    update();
    EXPECT_EQ(animations.getOverrideBlendingState(), BoneAnimationsPlaying::overrideOff);

    animations.playOverrideAnim(AnimationSlot::mouthOpenWide, 1, true);
    update();
    EXPECT_NEAR(jawAngle(), 0, nearly);
    EXPECT_NEAR(bodyAngle(), 18, nearly);

    const auto expectJaw = [&](std::initializer_list<double> angles) {
        for (const double angle : angles) {
            update();
            EXPECT_NEAR(jawAngle(), angle, nearly);
        }
    };
    animations.blendInOverride(0.3f);
    expectJaw({10, 20});
    animations.blendOutOverride(0.6f); // from what shows
    expectJaw({15, 10});
    animations.blendInOverride(0.3f);
    expectJaw({20, 30, 30});
    EXPECT_EQ(animations.getOverrideBlendingState(), BoneAnimationsPlaying::overrideOn);
    EXPECT_NEAR(bodyAngle(), 90 * animations.getNormalAnimation().getAnimTime(), nearly);

    animations.playOverrideAnimBlend(AnimationSlot::mouthOpenSmall, 1, true, 0.2f, state);
    expectJaw({20, 10});
    animations.blendOutOverride(0);
    expectJaw({0, 0});
    EXPECT_EQ(animations.getOverrideBlendingState(), BoneAnimationsPlaying::overrideOff);
}

// A safeguard: the game never closes a mouth that it hasn't begun to open.
TEST_F(BoneAnimationsPlayingTest, AMouthThatWasNeverBlendedInShowsOpenAndClosesWithinASecond)
{
    animations.playOverrideAnim(AnimationSlot::mouthOpenWide, 1, true);
    animations.blendOutOverride(0.3f); // takes a second all the same
    animations.updateSkeleton();
    EXPECT_NEAR(jawAngle(), 30, nearly);
    for (const double angle : {27, 24, 21, 18, 15, 12, 9, 6, 3, 0}) {
        update();
        EXPECT_NEAR(jawAngle(), angle, nearly);
    }
    update();
    EXPECT_EQ(animations.getOverrideBlendingState(), BoneAnimationsPlaying::overrideOff);

    animations.blendOutOverride(0.3f); // the second has passed
    EXPECT_EQ(animations.getOverrideBlendingState(), BoneAnimationsPlaying::blendingOut);
    animations.updateSkeleton();
    EXPECT_NEAR(jawAngle(), 0, nearly);
}

// On the way to the next part of a level, a creature is replaced by a copy, which has to swim on in the same pose.
TEST_F(BoneAnimationsPlayingTest, AnotherCreatureTakesOverWhatIsPlayed)
{
    animations.setNormalAnim(AnimationSlot::swim, 1, 0.3f, true);
    animations.playOverrideAnim(AnimationSlot::mouthOpenWide, 1, true);
    animations.blendInOverride(0.2f);
    update();

    SkeletonState otherState(std::make_shared<Skeleton>(*skeleton));
    BoneAnimationsPlaying other;
    other.setSkeletonState(&otherState);
    other.copyPositioning(animations);
    for (int i = 0; i < 3; ++i) {
        update();
        other.update();
        other.updateSkeleton();
        EXPECT_TRUE(otherState.getBoneState("jaw_bottom")->getSkinTransform() ==
                    state.getBoneState("jaw_bottom")->getSkinTransform());
    }
}

// A trigger bone plays a sound at each of its keys, such as a step. Only the skeleton editor uses triggers.
TEST_F(BoneAnimationsPlayingTest, TriggersGoOnWhenTheMouthHasOpened)
{
    struct Counting : TriggerCallback {
        void triggerCall() override { ++calls; }
        int calls = 0;
    };
    const auto callback = std::make_shared<Counting>();
    body.setIsTrigger(true);
    state.setTriggerCallback(callback);
    animations.setNormalAnim(AnimationSlot::fly, 5, 0, true); // one key, every second step
    for (int i = 0; i < 4; ++i)
        update();
    EXPECT_EQ(callback->calls, 2);
    animations.playOverrideAnim(AnimationSlot::mouthOpenWide, 1, true);
    for (int i = 0; i < 4; ++i)
        update();
    EXPECT_EQ(callback->calls, 4);
}

// A skeleton can say which bones an override moves.
TEST_F(BoneAnimationsPlayingTest, ABoneBelongsToTheOverrideThatNamesIt)
{
    AnimationOverride& wide = skeleton->getAnimationOverride(AnimationSlot::mouthOpenWide);
    wide.addOverrideBone("jaw_bottom", *skeleton);
    wide.addOverrideBone("no such bone", *skeleton);
    wide.addNormalBone("body", *skeleton);
    animations.setNormalAnim(AnimationSlot::fly, 1, 0, true);
    EXPECT_EQ(&animations.getBelongPlaying(jaw), &animations.getNormalAnimation());
    animations.playOverrideAnim(AnimationSlot::mouthOpenWide, 1, true);
    EXPECT_NE(&animations.getBelongPlaying(jaw), &animations.getNormalAnimation());
    EXPECT_EQ(&animations.getBelongPlaying(body), &animations.getNormalAnimation());

    const auto pose = [&] { state.getRootBoneState()->updateTreeAnimBlend({}, animations); };
    pose();
    EXPECT_NEAR(bodyAngle(), 60, nearly);
    EXPECT_NEAR(jawAngle(), 30, nearly);

    animations.stopOverrideAnimBlend(0.4f);
    animations.update();
    pose();
    EXPECT_NEAR(jawAngle(), 30 * 0.75, nearly);
    for (int i = 0; i < 4; ++i)
        animations.update();
    EXPECT_EQ(animations.getOverrideAnimType(), AnimationSlot::none);
    pose();
    EXPECT_NEAR(jawAngle(), 0, nearly);
}
