/*
 * Checks what a creature shows: its outline and reticle, eyes, mouth, bone animations and visual
 * reps. Some tests drive one part by hand, calling its update once for each 0.016 seconds. Others
 * add a creature to the pond and let wait() move everything on. Positions grow downwards, so a
 * negative y is up in the air. Visual reps are found again by the order in which they were added.
 */
#include "EntityTest.h"

#include "audio/SoundSample.h"
#include "core/math/Angles.h"
#include "entities/look/BloodyMouth.h"
#include "entities/look/EntityEyeball.h"
#include "entities/look/TalkingAnim.h"
#include "entities/look/VisualRepAnimations.h"
#include "entities/look/VisualRepGoo.h"
#include "graphics/SpriteToScreen.h"
#include "graphics/skeleton/BoneAnimationsPlaying.h"
#include "graphics/skeleton/Skeleton.h"
#include "graphics/sprites/AnimationDefs.h"

namespace {

class LookTest : public EntityTest {
protected:
    // Adds a rep that plays an animation of one frame.
    VisualRepAnimations& addRep(ElementEntity& entity, VisualRep::Type type, double seconds)
    {
        BGUI::AnimationDef definition;
        definition.setTime(seconds);
        // Only a movement repeats. An attack plays once, so it can come to an end and give way to
        // the look for moving.
        definition.setLooping(type == VisualRep::movement);
        definition.addFrame(BGUI::AnimationFrame());
        definition.normalizeTimes();
        const std::string name = "look" + std::to_string(entity.getNumVisualReps());
        BGUI::AnimationDefs::instance().addCopiedAnimation(name, definition);

        auto rep = std::make_unique<VisualRepAnimations>();
        // The reference is taken before the move, as rep can't be relied on afterwards. It stays
        // good while the entity keeps the object.
        VisualRepAnimations& added = *rep;
        rep->setType(type);
        rep->addAnimation(name);
        entity.addVisualRep(std::move(rep));
        return added;
    }

    // Adds a crab that has a look for walking, one for running and one for an attack.
    Entity addCrab()
    {
        // The order matters to the tests, which ask for walking as rep 0 and running as rep 1.
        const Entity kind = ball();
        addRep(*kind, VisualRep::movement, 1).setMoveSpeedBounds(0, 1); // in widths a second
        VisualRepAnimations& running = addRep(*kind, VisualRep::movement, 1);
        running.setMoveSpeedBounds(1, 10);
        // At 3 widths a second the steps should go 3 / 2 = 1.5 times as fast, which lies between
        // the last two numbers.
        running.setScaleToMoveSpeed(true, 2, 0.5, 2);
        addRep(*kind, VisualRep::attack, 0.5).setMoveSpeedBounds(-1, -1);
        return pond.add(*kind, {}, 50);
    }

    // Adds a creature with an area of 100 that can bite, and perhaps talks for a while.
    Entity addMouth(bool isTalking)
    {
        const Entity kind = ball();
        kind->setSkeleton(std::make_shared<Skeleton>());
        kind->createSwimBiteAnim();
        // The word starts at once and lasts two seconds.
        if (isTalking)
            kind->createTalkingAnim().addMouthOpening(0, 2);
        return pond.add(*kind, {}, 10);
    }
};

}

// At a victory, sparkles fly off the player's creature from such points.
TEST_F(LookTest, PointsCanBeSpreadAroundTheOutlineOfACreature)
{
    const Entity entity = ball();
    entity->setNaturalWidth(1);
    // The outline is 4 long, so four points lie 1 apart and land on the corners. The third is the
    // bottom right one, where outwards is a diagonal of length 1.
    addBox(entity->getHelperArrowShapes(), {0, 0, 1, 1});
    ElementEntity::Points points, outwards;
    entity->getPosAlongHelper(4, points, outwards);
    EXPECT_EQ(points, (ElementEntity::Points{{0, 0}, {1, 0}, {1, 1}, {0, 1}}));
    expectNear(outwards.at(2), Vector2d(1, 1) / std::sqrt(2));
}

TEST_F(LookTest, ACreatureWithoutAnOutlineHasNoPointsAroundIt)
{
    ElementEntity::Points points, outwards;
    ball()->getPosAlongHelper(4, points, outwards);
    EXPECT_TRUE(points.empty());
}

// The reticle is the frame that helper arrows put around a creature. Authors can draw it off the middle.
TEST_F(LookTest, TheReticleIsMirroredWithItsCreature)
{
    // The two differ, as a frame with equal halves would look the same when mirrored. Unmirrored
    // it goes from -60 to 40, and mirrored from -40 to 60.
    constexpr double width = 200, above = 0.3, below = 0.2; // in widths
    const Entity entity = pond.add(*ball(), {}, width);
    entity->setOverrideReticle(true);
    entity->setReticlePos({-0.5, -above, 0.5, below});
    entity->setFlipY(true);
    EXPECT_NEAR(entity->getReticleLocalPos().top, -below * width, 1e-6);
    EXPECT_NEAR(entity->getReticleLocalPos().bottom, above * width, 1e-6);
}

TEST_F(LookTest, InTheEditorACornerOfTheReticleCanBeDraggedPastTheOpposite)
{
    const Entity entity = pond.add(*ball(), {}, 200);
    entity->setOverrideReticle(true);
    entity->setReticlePos({-0.5, -0.3, 0.5, 0.2}); // from -100, -60 to 100, 40
    const SpriteToScreen mapping;
    // The corner moves from y -60 to 100, past the bottom edge at 40. The edges then trade places,
    // so the top becomes 40 and the bottom 100.
    entity->setReticleCornerScreen(ElementEntity::topLeft, mapping, {-20, 100});
    expectNear(entity->getReticleCornerScreen(ElementEntity::topLeft, mapping), {-20, 40});
    expectNear(entity->getReticleCornerScreen(ElementEntity::bottomRight, mapping), {100, 100});
}

// A creature is drawn while the circle with this diameter is in view. The definition editor measures it.
TEST_F(LookTest, TheDiameterOfACreatureIncludesItsShadow)
{
    constexpr double diagonal = 500, shadowOffset = 0.1; // in widths
    const Entity entity = ball();
    entity->setNaturalWidth(400);
    entity->setNaturalHeight(300);
    entity->calcDiameter();
    EXPECT_DOUBLE_EQ(entity->getNaturalDiameter(), diagonal);

    entity->setShadowType(ElementEntity::selfShadow);
    entity->setShadowOffsetEnt({0, shadowOffset});
    entity->calcDiameter();
    // The shadow lies 0.1 * 400 = 40 units off. The circle stays centred on the creature, so that
    // distance counts on both sides: 500 + 2 * 40 = 580.
    EXPECT_NEAR(entity->getNaturalDiameter(), diagonal + 2 * shadowOffset * 400, 0.1);
}

TEST_F(LookTest, ThePupilStaysInsideTheOutlineOfTheEye)
{
    EntityEyeball eye;
    // The outline is a box of 40 by 20. It starts in the middle of the right edge and goes round
    // once.
    for (const Vector2d& corner : {Vector2d(20, 0), {20, 10}, {-20, 10}, {-20, -10}, {20, -10}})
        eye.addEyeCorner(corner.x, corner.y);
    eye.allEyeCornersAdded();
    eye.setPupilDistFromEdge(5);
    for (int angle = 0; angle < 360; angle += 10) {
        const Vector2d pupil = eye.getLocalPupilPosFromLocalAngle(angle);
        EXPECT_LT(std::abs(pupil.x), 20) << angle;
        EXPECT_LT(std::abs(pupil.y), 10) << angle;
        EXPECT_NEAR(BGUI::angleDifference(pupil.getTheta(), angle), 0, 25) << "it looks elsewhere";
    }
}

TEST_F(LookTest, AnEyeClosesOnlyForAMomentAtATime)
{
    const Entity entity = ball();
    EntityEyeball& eye = entity->createEntityEyeball(ElementEntity::sharkEye);
    // Counts updates and not blinks. At 0.016 seconds each, the limit of 100 means 1.6 of the 16
    // seconds.
    int closed = 0;
    for (int i = 0; i < 1000; ++i) { // 16 seconds, with a blink at least every four
        eye.update(*entity);
        closed += eye.isBlinking();
    }
    EXPECT_GT(closed, 0) << "it never blinks";
    EXPECT_LT(closed, 100) << "it is closed for too long";
}

TEST_F(LookTest, TheMouthOpensWiderForLargePreyAndForTalking)
{
    struct Case {
        double preyArea;
        bool isTalking;
        int slot;
    };
    // What counts is the prey's share of the creature's own area: 80 and 20 out of 100. For the
    // same prey, talking opens the mouth further than silence does.
    constexpr double ownArea = 100, large = 0.8 * ownArea, small = 0.2 * ownArea;
    for (const Case& c : {Case{large, true, AnimationSlot::mouthOpenSuperWide},
                          {large, false, AnimationSlot::mouthOpenWide},
                          {small, true, AnimationSlot::mouthOpenMedWide},
                          {small, false, AnimationSlot::mouthOpenNormal},
                          {0, true, AnimationSlot::mouthOpenSmall}}) {
        const Entity entity = addMouth(c.isTalking);
        entity->updateBite(c.preyArea);
        EXPECT_EQ(entity->getBoneAnimationsPlaying()->getOverrideToAnimationType(), c.slot)
            << "prey of " << c.preyArea << (c.isTalking ? " while it talks" : " in silence");
    }
}

TEST_F(LookTest, TheMouthClosesAfterAMealUnlessItTalks)
{
    for (const bool isTalking : {false, true}) {
        const Entity entity = addMouth(isTalking);
        entity->updateBite(50);
        entity->updateBite(50);
        // After a second without another bite the mouth would be closed, but the word of two
        // seconds still has half its time to go.
        wait(1);
        const bool isClosed = entity->getBoneAnimationsPlaying()->getOverrideBlendingState() ==
                              BoneAnimationsPlaying::overrideOff;
        EXPECT_EQ(isClosed, !isTalking) << (isTalking ? "while it talks" : "in silence");
    }
}

TEST_F(LookTest, TheAnimationFollowsTheWayOfMoving)
{
    const auto fly = [](ElementEntity& entity) { entity.setFlying(true); };
    const auto walk = [](ElementEntity& entity) { entity.setWalking(true, false); };
    const auto walkOrSwim = [](ElementEntity& entity) { entity.setWalking(true, true); };
    const auto swim = [](ElementEntity& entity) { entity.createSwimBiteAnim(); };
    constexpr double inTheAir = -500, inTheWater = 500;
    // The fish needs both water and motion to swim: it idles at rest, and in the air it idles even
    // at 100 units a second. The walker that swims does so at rest too.
    const struct {
        const char* who;
        void (*learn)(ElementEntity&);
        double y;
        int atRest, moving;
    } cases[] = {
        {"a bird", fly, inTheAir, AnimationSlot::idle, AnimationSlot::fly},
        {"a crab", walk, inTheWater, AnimationSlot::idle, AnimationSlot::walk},
        {"a walker that swims", walkOrSwim, inTheWater, AnimationSlot::swim, AnimationSlot::swim},
        {"a fish", swim, inTheWater, AnimationSlot::idle, AnimationSlot::swim},
        {"a leaping fish", swim, inTheAir, AnimationSlot::idle, AnimationSlot::idle},
    };
    pond.flood();
    for (const auto& [who, learn, y, atRest, moving] : cases) {
        const Entity kind = ball();
        kind->setSkeleton(std::make_shared<Skeleton>());
        learn(*kind);
        const Entity entity = pond.add(*kind, {0, y}, 50);
        wait(0.5);
        EXPECT_EQ(entity->getAnimationType(), atRest) << who << " at rest";
        entity->setVel({100, 0});
        wait(0.5);
        EXPECT_EQ(entity->getAnimationType(), moving) << who << " on the move";
        // The next creature can start at the same spot, so this one has to make room.
        entity->removeSelf();
    }
}

TEST_F(LookTest, WhoeverMovesFasterMakesQuickerStrokes)
{
    const Entity kind = ball();
    kind->setSkeleton(std::make_shared<Skeleton>());
    kind->setFlying(true);
    kind->setNoGravity(true);
    const Entity bird = pond.add(*kind, {}, 50);
    const BoneAnimationPlaying& strokes = bird->getBoneAnimationsPlaying()->getNormalAnimation();
    const auto strokePerStep = [&](double speed) {
        bird->setVel({speed, 0});
        wait(0.5);
        const double before = strokes.getAnimTime();
        pond.step();
        // The time runs from 0 to 1 and starts over. From 0.98 to 0.03 gives 0.05 after adding 1,
        // and from 0.40 to 0.45 gives 1.05, which fmod brings back to 0.05. A step must take less
        // than a whole stroke for this.
        return std::fmod(strokes.getAnimTime() - before + 1, 1);
    };
    // The two calls may run in either order, which does no harm because each sets its own speed
    // and waits before it measures.
    EXPECT_GT(strokePerStep(60), 1.5 * strokePerStep(30));
}

TEST_F(LookTest, AShoalDoesNotMoveInStep)
{
    const Entity kind = ball();
    kind->setSkeleton(std::make_shared<Skeleton>());
    // The test takes no step in between, so a difference has to come from where the animation
    // starts in each copy.
    const auto momentOfANewFish = [&] {
        const Entity fish = pond.add(*kind, {}, 50);
        return fish->getBoneAnimationsPlaying()->getNormalAnimation().getAnimTime();
    };
    EXPECT_NE(momentOfANewFish(), momentOfANewFish());
}

TEST_F(LookTest, TheMouthMovesWithAVoice)
{
    const SoundSample sample("any", 1);
    const Entity entity = ball();
    TalkingAnim& talking = entity->createTalkingAnim();
    entity->animateSoundSample(sample);
    talking.addMouthOpening(1, 0.1); // the next word, in a second
    int open = 0;
    // The loop ends 0.2 seconds before the added word, so an open mouth in this time comes from
    // the sound sample.
    for (int i = 0; i < 50; ++i, talking.update()) // 0.8 seconds
        open += talking.isMouthOpen();
    EXPECT_GT(open, 0) << "it talks with its mouth closed";
    EXPECT_LT(open, 50) << "it doesn't close its mouth between two words";
}

TEST_F(LookTest, BloodShowsQuicklyAndWashesOffOnlyUnderWater)
{
    const Entity entity = pond.add(*ball(), {}, 100);
    BloodyMouth mouth;
    const auto bloodinessAfter = [&](double seconds) {
        for (double time = 0; time < seconds; time += dt)
            mouth.update(*entity);
        return mouth.getBloodiness();
    };

    mouth.eatenBloodArea(1e6);
    EXPECT_EQ(bloodinessAfter(0.5), 1) << "a meal leaves no blood";
    EXPECT_EQ(bloodinessAfter(20), 1) << "it dries off in the air";
    // The pond stands still in this test, so the creature counts as being in the air until this
    // call. From here on, five seconds must leave some blood and 25 none.
    entity->calcUnderwater();
    EXPECT_GT(bloodinessAfter(5), 0) << "it is gone at once";
    EXPECT_EQ(bloodinessAfter(20), 0) << "it never washes off";
}

// Scripts can give a creature several looks, called visual reps.
TEST_F(LookTest, ACreatureWithSeveralLooksShowsTheOneForItsSpeed)
{
    const Entity crab = addCrab();
    pond.step();
    EXPECT_EQ(crab->getActiveVisualRep(), crab->getVisualRep(0)) << "it doesn't walk";
    crab->setVel({3.0 * 50, 0}); // three widths a second
    pond.step();
    EXPECT_EQ(crab->getActiveVisualRep(), crab->getVisualRep(1)) << "it doesn't run";
    auto& running = static_cast<VisualRepAnimations&>(*crab->getVisualRep(1));
    EXPECT_NEAR(running.getSprite(0)->getAnimSpeedMult(), 3.0 / 2, 1e-6)
        << "its steps don't suit its speed";
}

// Scripts can give a creature such a look.
TEST_F(LookTest, ACreatureWithALookForAttacksShowsItOnceForEach)
{
    const Entity crab = addCrab();
    pond.step();
    for (int attack = 0; attack < 2; ++attack) {
        crab->playAttackAnimation(); // takes half a second
        // The look is read at about 0.4 and 0.6 seconds, on either side of the half second.
        wait(0.4);
        EXPECT_TRUE(crab->getCurrentVisualRepIsAction()) << "the attack isn't seen to its end";
        wait(0.2);
        EXPECT_EQ(crab->getActiveVisualRep(), crab->getVisualRep(0)) << "the attack goes on";
    }
}

// Scripts can give a creature this look.
TEST_F(LookTest, ABlobFacesItsTravelAndLooksBackPastOneSide)
{
    const Entity kind = ball();
    kind->addVisualRep(std::make_unique<VisualRepGoo>());
    const Entity blob = pond.add(*kind, {}, 50);
    // Moves up, while the eyes are drawn to a point straight below and so right behind it. Both
    // sides are then equally near, yet the two pupils have to agree on one.
    blob->setVel({0, -50});
    host.eyeTarget = {0, 500};

    wait(2);
    const VisualRepGoo& goo = *blob->getVisualRepGoo();
    EXPECT_NEAR(goo.getHeadAngle(), 90, 1) << "it doesn't face up, where it travels";
    EXPECT_GT(std::abs(goo.getPupilAngle(0)), 45) << "it doesn't look back";
    EXPECT_EQ(goo.getPupilAngle(1), goo.getPupilAngle(0)) << "it squints";
}
