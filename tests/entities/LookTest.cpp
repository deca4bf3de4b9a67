#include "EntityTest.h"

#include "audio/SoundSample.h"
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
        definition.setLooping(type == VisualRep::movement);
        definition.addFrame(BGUI::AnimationFrame());
        definition.normalizeTimes();
        const std::string name = "look" + std::to_string(entity.getNumVisualReps());
        BGUI::AnimationDefs::instance().addCopiedAnimation(name, definition);

        auto rep = std::make_unique<VisualRepAnimations>();
        VisualRepAnimations& added = *rep;
        rep->setType(type);
        rep->addAnimation(name);
        entity.addVisualRep(std::move(rep));
        return added;
    }
};

}

TEST_F(LookTest, PointsAlongAnOutlineGoOnceAround)
{
    const Entity entity = ball();
    entity->setNaturalWidth(1);
    ElementEntity::Points points, normals;
    entity->getPosAlongHelper(4, points, normals);
    EXPECT_TRUE(points.empty());

    addBox(entity->getHelperArrowShapes(), {0, 0, 1, 1});
    entity->getPosAlongHelper(0, points, normals);
    entity->getPosAlongHelper(4, points, normals);
    EXPECT_EQ(points, (ElementEntity::Points{{0, 0}, {1, 0}, {1, 1}, {0, 1}}));
    expectNear(normals.at(2), Vector2d(1, 1) / std::sqrt(2));
}

TEST_F(LookTest, TheReticleMirrorsAndItsCornersCanBeDraggedPastEachOther)
{
    const Entity entity = pond.add(*ball(), {}, 200);
    entity->setOverrideReticle(true);
    entity->setReticlePos({-0.5, -0.3, 0.5, 0.2});
    entity->setFlipY(true);
    expectNear({entity->getReticleLocalPos().top, entity->getReticleLocalPos().bottom}, {-40, 60});

    entity->setFlipY(false);
    const SpriteToScreen mapping;
    entity->setReticleCornerScreen(ElementEntity::topLeft, mapping, {-20, 100});
    expectNear(entity->getReticleCornerScreen(ElementEntity::topLeft, mapping), {-20, 40});
    expectNear(entity->getReticleCornerScreen(ElementEntity::bottomRight, mapping), {100, 100});
}

TEST_F(LookTest, TheDiameterHoldsTheShadow)
{
    const Entity entity = ball();
    entity->setNaturalWidth(400);
    entity->setNaturalHeight(300);
    entity->calcDiameter();
    EXPECT_DOUBLE_EQ(entity->getNaturalDiameter(), 500);

    entity->setShadowType(ElementEntity::selfShadow);
    entity->setShadowOffsetEnt({0, 0.1});
    entity->calcDiameter();
    EXPECT_NEAR(entity->getNaturalDiameter(), 580, 0.1);
}

TEST_F(LookTest, ThePupilStaysInsideTheOutlineOfTheEye)
{
    const Entity entity = ball();
    const EntityEyeball& eye = entity->createEntityEyeball(ElementEntity::sharkEye);
    expectNear(eye.getPupilPos(), {7, 0});
    expectNear(eye.getLocalPupilPosFromLocalAngle(90), {0, -2.7});
    EXPECT_GT(eye.getLocalPupilPosFromLocalAngle(350).y, 0);

    EntityEyeball slit;
    slit.addEyeCorner(5, 0);
    slit.addEyeCorner(9, 0);
    expectNear(slit.getLocalPupilPosFromLocalAngle(90), {9, 0});
}

TEST_F(LookTest, AnEyeClosesOnlyForAMomentAtATime)
{
    const Entity entity = ball();
    EntityEyeball& eye = entity->createEntityEyeball(ElementEntity::sharkEye);
    int closed = 0;
    for (int i = 0; i < 1000; ++i) { // 16 seconds, with a blink at least every four
        eye.update(*entity);
        closed += eye.isBlinking();
    }
    EXPECT_GT(closed, 0);
    EXPECT_LT(closed, 100);
}

TEST_F(LookTest, TheMouthOpensBySizeOfPreyAndByTalking)
{
    struct Case {
        bool canTalk, isTalking;
        double preyArea;
        int slot;
    };
    for (const Case& c : {Case{true, true, 51, AnimationSlot::mouthOpenSuperWide},
                          {true, false, 51, AnimationSlot::mouthOpenWide},
                          {true, true, 50, AnimationSlot::mouthOpenMedWide},
                          {true, false, 50, AnimationSlot::mouthOpenNormal},
                          {true, true, 0, AnimationSlot::mouthOpenSmall},
                          {false, false, 51, AnimationSlot::mouthOpenWide},
                          {false, false, 50, AnimationSlot::mouthOpenNormal}}) {
        const Entity kind = ball();
        kind->setSkeleton(std::make_shared<Skeleton>());
        kind->createSwimBiteAnim();
        if (c.canTalk)
            kind->createTalkingAnim().addMouthOpening(c.isTalking ? 0 : 1, 1);
        const Entity entity = pond.add(*kind, {}, 10);
        for (int update = 0; update < 2; ++update)
            entity->updateBite(c.preyArea);
        const BoneAnimationsPlaying& mouth = *entity->getBoneAnimationsPlaying();
        EXPECT_EQ(mouth.getOverrideToAnimationType(), c.slot);
        wait(0.5);
        EXPECT_EQ(mouth.getOverrideBlendingState() == BoneAnimationsPlaying::overrideOff,
                  !c.isTalking)
            << "only talking keeps it open";
    }
}

TEST_F(LookTest, TheAnimationFollowsTheWayOfMoving)
{
    const auto fly = [](ElementEntity& entity) { entity.setFlying(true); };
    const auto walk = [](ElementEntity& entity) { entity.setWalking(true, false); };
    const auto walkOrSwim = [](ElementEntity& entity) { entity.setWalking(true, true); };
    const auto swim = [](ElementEntity& entity) { entity.createSwimBiteAnim(); };
    const struct {
        void (*learn)(ElementEntity&);
        double y;
        int atRest, moving;
    } cases[] = {{fly, -500, AnimationSlot::idle, AnimationSlot::fly},
                 {walk, 500, AnimationSlot::idle, AnimationSlot::walk},
                 {walkOrSwim, 500, AnimationSlot::swim, AnimationSlot::swim},
                 {swim, 500, AnimationSlot::idle, AnimationSlot::swim},
                 {swim, -500, AnimationSlot::idle, AnimationSlot::idle}};
    pond.flood();
    for (const auto& [learn, y, atRest, moving] : cases) {
        const Entity kind = ball();
        kind->setSkeleton(std::make_shared<Skeleton>());
        learn(*kind);
        const Entity entity = pond.add(*kind, {0, y}, 50);
        wait(0.5);
        EXPECT_EQ(entity->getAnimationType(), atRest);
        entity->setVel({100, 0});
        wait(0.5);
        EXPECT_EQ(entity->getAnimationType(), moving);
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
        return std::fmod(strokes.getAnimTime() - before + 1, 1);
    };
    EXPECT_GT(strokePerStep(100), 1.5 * strokePerStep(50));
}

TEST_F(LookTest, TheMouthMovesWithAVoiceSample)
{
    const auto rhythmOf = [](const char* name) {
        const SoundSample sample(name, 1);
        const Entity entity = ball();
        TalkingAnim& talking = entity->createTalkingAnim();
        entity->animateSoundSample(sample);
        std::string rhythm;
        for (int i = 0; i < 40; ++i, talking.update())
            if (i % 2 == 0)
                rhythm += talking.isMouthOpen() ? 'O' : '-';
        return rhythm;
    };
    EXPECT_EQ(rhythmOf("gooyummy1"), "OOOOOOOO---OOOOO----");
    EXPECT_EQ(rhythmOf("unknown"), "OOOOOOO-------------");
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
    EXPECT_EQ(bloodinessAfter(0.2), 1);
    EXPECT_EQ(bloodinessAfter(20), 1);
    entity->calcUnderwater();
    EXPECT_NEAR(bloodinessAfter(10), 0.5, 0.01);
    EXPECT_EQ(bloodinessAfter(2.6), 0);
}

TEST_F(LookTest, RepsAreChosenBySpeedAndActionsPlayOnce)
{
    const Entity kind = ball();
    addRep(*kind, VisualRep::movement, 1).setMoveSpeedBounds(0, 1);
    VisualRepAnimations& fast = addRep(*kind, VisualRep::movement, 1);
    fast.setMoveSpeedBounds(1, 10);
    fast.setScaleToMoveSpeed(true, 2, 0.5, 2);
    addRep(*kind, VisualRep::attack, 0.5).setMoveSpeedBounds(-1, -1);
    const Entity crab = pond.add(*kind, {}, 50);
    auto& runner = static_cast<VisualRepAnimations&>(*crab->getVisualRep(1));

    pond.step();
    EXPECT_EQ(crab->getActiveVisualRep(), crab->getVisualRep(0));
    crab->setVel({150, 0});
    pond.step();
    EXPECT_EQ(crab->getActiveVisualRep(), &runner);
    EXPECT_NEAR(runner.getSprite(0)->getAnimSpeedMult(), 1.5, 1e-6);

    for (int attack = 0; attack < 2; ++attack) {
        crab->playAttackAnimation();
        wait(0.4);
        EXPECT_TRUE(crab->getCurrentVisualRepIsAction());
        wait(0.2);
        EXPECT_EQ(crab->getActiveVisualRep(), &runner);
    }
}

TEST_F(LookTest, ABlobFacesItsTravelAndLooksBackPastOneSide)
{
    const Entity kind = ball();
    kind->addVisualRep(std::make_unique<VisualRepGoo>());
    const Entity blob = pond.add(*kind, {}, 50);
    blob->setVel({0, -50});
    host.eyeTarget = {0, 500};

    wait(2);
    const VisualRepGoo& goo = *blob->getVisualRepGoo();
    EXPECT_NEAR(goo.getHeadAngle(), 90, 1);
    EXPECT_EQ(std::abs(goo.getPupilAngle(0)), 90);
    EXPECT_EQ(goo.getPupilAngle(1), goo.getPupilAngle(0));
}
