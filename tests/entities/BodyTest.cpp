#include "EntityTest.h"

#include "core/math/Angles.h"
#include "entities/body/EntityForceHardTurn.h"
#include "entities/body/EntityOnGround.h"
#include "entities/body/EntityPinnedDown.h"
#include "entities/body/EntityTracker.h"

namespace {

class BodyTest : public EntityTest {
protected:
    Entity addRock(const Vector2d& pos, double width)
    {
        const Entity rock = ball();
        rock->setStaticBody(true);
        return pond.add(*rock, pos, width);
    }

    static TestController& push(ElementEntity& entity, const Vector2d& acceleration)
    {
        return control(entity, [=](ElementEntity& e) { e.applyAccelDirection(acceleration, 1); });
    }
};

double offBy(const Entity& entity, double angle)
{
    return std::abs(BGUI::angleDifference(entity->getAngle(), angle));
}

}

TEST_F(BodyTest, AGrowingEntityKeepsItsMotionAndItsThrust)
{
    const Entity steady = pond.add(*ball(), {0, -500}, 100);
    const Entity growing = pond.add(*ball(), {0, 500}, 100);
    growing->setActualArea(20000);
    growing->setAngularVel(90);
    push(*steady, {1000, 0});
    push(*growing, {1000, 0});

    wait(0.16); // the body is made anew in each step
    EXPECT_GT(growing->getDisplayArea(), 10000) << "it doesn't grow";
    EXPECT_LT(growing->getDisplayArea(), 20000) << "it grows all at once";
    EXPECT_NEAR(growing->getVel().x, steady->getVel().x, 0.1 * steady->getVel().x)
        << "its thrust is lost";
    EXPECT_GT(growing->getAngle(), 10) << "its spin is lost";
    EXPECT_EQ(pond.engine().getB2World()->GetBodyCount(), 2) << "old bodies stay in the world";
}

TEST_F(BodyTest, SizesThatCannotBeOrHardlyDifferChangeNothing)
{
    const Entity fish = pond.add(*ball(), {}, 100);
    for (const double area : {10000.005, 0.0, -5.0, std::nan(""), HUGE_VAL})
        fish->setDisplayArea(area);
    EXPECT_EQ(fish->getWidth(), 100);
}

TEST_F(BodyTest, OnlyAClockwiseSpinIsLimited)
{
    const Entity wheel = pond.add(*ball(), {}, 100);
    wheel->setAngularVel(5000);
    pond.step();
    EXPECT_NEAR(wheel->getAngularVel(), 5000, 1);
    wheel->setAngularVel(-5000);
    pond.step();
    EXPECT_GT(wheel->getAngularVel(), -2500);
}

TEST_F(BodyTest, AnEntityStartsWithItsOwnSpin)
{
    const Entity kind = ball();
    kind->setInitialAngularVel(90);
    const Entity wheel = pond.add(*kind, {}, 50);
    wait(0.5);
    EXPECT_NEAR(wheel->getAngle(), 45, 3) << "degrees after half a second of 90 degrees a second";
}

TEST_F(BodyTest, APushOffCentreTurnsAnEntityUnlessItsRotationIsFixed)
{
    for (const bool fixed : {false, true}) {
        const Entity kind = ball();
        kind->setFixedRotation(fixed);
        const Entity sign = pond.add(*kind, {}, 50);
        sign->applyAccelAtPoint({0, 1000}, {20, 0});
        pond.step();
        EXPECT_EQ(sign->getAngularVel() == 0, fixed) << "with fixed rotation: " << fixed;
        sign->removeSelf();
    }
}

TEST_F(BodyTest, OnlyAPlayerSetsABarrelSpinning)
{
    const Entity barrel = pond.add(*ball(), {}, 50);
    barrel->setSpinOnCollide(3);
    barrel->collided(*ball());
    EXPECT_EQ(barrel->getAngularVel(), 0) << "another creature sets it spinning";
    barrel->collided(*shark());
    EXPECT_NE(barrel->getAngularVel(), 0) << "a player doesn't set it spinning";
}

TEST_F(BodyTest, SteeringReachesItsTopSpeedAndDoesNotBrakeAFasterEntity)
{
    const Entity fish = pond.add(*ball(), {}, 50);
    control(*fish, [](ElementEntity& e) { e.goToPos({0, 100000}, 2, 10, true); });
    wait(1);
    expectNear(fish->getVel(), {0, 100}, 0.1);

    fish->setVel({0, 400});
    wait(0.5);
    expectNear(fish->getVel(), {0, 400}, 0.1);
}

TEST_F(BodyTest, TheHighestPriorityAboveZeroSteersAndIsToldOnce)
{
    const Entity fish = pond.add(*ball(), {}, 50);
    TestController& a = control(*fish);
    a.setPriority(0);
    pond.step();
    EXPECT_EQ(fish->getActiveController(), &a) << "a sole controller needs no priority";

    TestController& b = control(*fish);
    struct Case {
        double a, b;
        EntityController* active;
    };
    for (const Case& c : {Case{3, 3, &a}, {3, 4, &b}, {1, 2, &b}, {0, 0, nullptr}, {0, 1, &b}}) {
        a.setPriority(c.a);
        b.setPriority(c.b);
        pond.step();
        EXPECT_EQ(fish->getActiveController(), c.active) << c.a << " against " << c.b;
    }
    EXPECT_EQ(a.activations, 1);
    EXPECT_EQ(b.activations, 2);
}

TEST_F(BodyTest, ADirectedTravellerTurnsBeforeItThrustsAndSettlesOnItsHeading)
{
    for (const bool sidescroll : {false, true}) {
        const Entity fish = pond.add(*ball(), {sidescroll ? 500.0 : -500.0, 1000}, 50);
        fish->setDirectedTravel(true);
        fish->setSidescrollAnimation(sidescroll);
        control(*fish,
                [](ElementEntity& e) { e.goToPos(e.getPos() + Vector2d(0, -1000), 2, 10, true); });

        while (offBy(fish, 90) > 45) {
            ASSERT_EQ(fish->getVel().getR(), 0) << "it swims off before it has turned";
            ASSERT_LT(fish->getLivedFor(), 1) << "it never turns";
            pond.step();
        }
        wait(2);
        EXPECT_LT(offBy(fish, 90), 3);
        expectNear(fish->getVel(), {0, -100}, 5);
    }
}

TEST_F(BodyTest, ADirectedTravellerSoonStopsDriftingSideways)
{
    const Entity fish = pond.add(*ball(), {0, 1000}, 50);
    fish->setDirectedTravel(true); // it faces right
    fish->setVel({300, 100});
    wait(0.16);
    EXPECT_LT(fish->getVel().y, 90) << "nothing brakes the drift";
    EXPECT_GT(fish->getVel().y, 40) << "the drift stops too suddenly";
    wait(1);
    expectNear(fish->getVel(), {300, 0}, 0.1);
}

TEST_F(BodyTest, ATurnWithoutAccelerationLeavesTheBodyUsable)
{
    const Entity fish = pond.add(*ball(), {}, 50);
    fish->setAngularVel(30);
    fish->turnToAngleTopDown(90, 0, 360);
    fish->turnToAngleSidescroll(90, 0, 360);
    EXPECT_NEAR(fish->getAngularVel(), 30, 1e-4);
}

TEST_F(BodyTest, ASideViewCreatureFlipsForABigTurnAndSwimsThroughASmallerOne)
{
    const Entity flipper = pond.add(*ball(), {}, 50);
    control(*flipper, [](ElementEntity& e) { e.turnToAngleSidescroll(170, 1000, 360); });
    const Entity turner = pond.add(*ball(), {500, 0}, 50);
    control(*turner, [](ElementEntity& e) { e.turnToAngleSidescroll(150, 1000, 360); });

    wait(0.3);
    EXPECT_LT(offBy(flipper, 170), 1) << "it doesn't flip";
    EXPECT_GT(offBy(turner, 150), 45) << "it flips too";
    wait(2);
    EXPECT_LT(offBy(turner, 150), 2);
    for (const Entity& fish : {flipper, turner})
        EXPECT_LT(fish->getEntityTransform().getDeterminant(), 0) << "it swims on its back";
}

TEST_F(BodyTest, ASideViewCreatureRightsItselfWhenItSwimsOnItsBack)
{
    for (const double heading : {60.0, 135.0}) {
        const Entity fish = pond.add(*ball(), {}, 50);
        fish->checkForSpin(heading);
        wait(1);
        EXPECT_EQ(fish->getFlipY(), heading > 90) << "heading for " << heading << " degrees";
    }
}

TEST_F(BodyTest, AHorizontalTravellerOnlyTiltsALittle)
{
    const Entity boat = pond.add(*ball(), {}, 50);
    boat->setLimitToHorizontalMovement(true, 30);
    control(*boat, [](ElementEntity& e) { e.turnToAngleSidescroll(80, 1000, 360); });
    wait(1);
    EXPECT_LT(offBy(boat, 30), 1);
}

TEST_F(BodyTest, AHorizontalTravellerWaitsBeforeItTurnsRoundAgain)
{
    double wanted = 180;
    const Entity boat = pond.add(*ball(), {}, 50);
    boat->setLimitToHorizontalMovement(true, 30);
    boat->setMinTurnTime(1);
    control(*boat, [&](ElementEntity& e) { e.turnToAngleSidescroll(wanted, 1000, 360); });

    wait(0.3);
    EXPECT_LT(offBy(boat, 180), 1);
    wanted = 0;
    wait(0.5);
    EXPECT_LT(offBy(boat, 180), 45) << "it turns back at once";
    wait(1);
    EXPECT_LT(offBy(boat, 0), 1) << "it never turns back";
}

TEST_F(BodyTest, AHorizontalTravellerFollowsATargetFarBelowIt)
{
    const Entity boat = pond.add(*ball(), {}, 50);
    boat->setDirectedTravel(true);
    boat->setSidescrollAnimation(true);
    boat->setLimitToHorizontalMovement(true, 0);
    control(*boat, [](ElementEntity& e) { e.goToPos({500, 1000}, 2, 10, true); });
    wait(1);
    expectNear(boat->getVel(), {100, 0}, 1);
}

TEST_F(BodyTest, ATopDownCreatureMayTurnAboutAtOnce)
{
    const Entity crab = pond.add(*ball(), {}, 50);
    crab->setAllowTurn(true);
    crab->turnToAngle(60, 1000, 360);
    EXPECT_FALSE(crab->getFlipY());
    crab->turnToAngle(175, 1000, 360);
    EXPECT_TRUE(crab->getFlipY());
    EXPECT_NEAR(crab->getBodyAngle(), 180, 1e-3);
}

TEST_F(BodyTest, AWobblerNeverStopsSwingingALittle)
{
    const Entity buoy = pond.add(*ball(), {}, 50);
    buoy->setWobble(true);
    buoy->setAngularDampingWater(4);
    buoy->calcOtherVars();
    buoy->setVel({10, 0});
    wait(5);

    double least = 360, most = -360; // degrees from upright
    for (int i = 0; i < 300; ++i, pond.step()) {
        const double tilt = BGUI::angleDifference(buoy->getAngle(), 0);
        least = std::min(least, tilt);
        most = std::max(most, tilt);
    }
    EXPECT_GT(most - least, 2) << "it stands still";
    EXPECT_GT(least, -45) << "it falls over";
    EXPECT_LT(most, 45) << "it falls over";
}

TEST_F(BodyTest, ACorkFallsThroughTheAirAndRisesInTheWater)
{
    pond.flood();
    const Entity kind = ball();
    kind->addCenterGravBuoy(2000, 3000);
    const auto accelerationAt = [&](double y) {
        const Entity cork = pond.add(*kind, {y * 30, y}, 10);
        pond.step(2);
        return cork->getVel().y / dt;
    };
    EXPECT_NEAR(accelerationAt(-50), 2000, 1);
    EXPECT_NEAR(accelerationAt(50), -3000, 1);
    for (const double y : {-2, 2}) {
        EXPECT_LT(accelerationAt(y), 2000) << "the surface doesn't carry it";
        EXPECT_GT(accelerationAt(y), -3000) << "the surface throws it out";
    }
}

TEST_F(BodyTest, GravityFadesInAfterAJump)
{
    pond.flood();
    const Entity kind = ball();
    kind->addCenterGravBuoy(2000, 0);
    kind->setGenerateSplash(false);
    const Entity stone = pond.add(*kind, {-200, 1}, 10);
    const Entity jumper = pond.add(*kind, {200, 1}, 10);
    control(*jumper).gravityDelay = 0.4;
    pond.step();
    for (const Entity& entity : {stone, jumper})
        entity->setVel({0, -1500});

    wait(0.4);
    EXPECT_NEAR(stone->getVel().y - jumper->getVel().y, 2000 * 0.4 / 2, 40);
}

TEST_F(BodyTest, WaterBrakesWhoeverDivesIn)
{
    pond.flood();
    const Entity diver = pond.add(*ball(), {0, -100}, 10);
    pond.step();
    diver->setVel({0, 500});
    while (!diver->isUnderwater()) {
        ASSERT_NEAR(diver->getVel().y, 500, 1e-3) << "it is braked in the air";
        pond.step();
    }
    EXPECT_LT(diver->getVel().y, 400);
    EXPECT_GT(diver->getVel().y, 100) << "it bounces off the surface";
}

TEST_F(BodyTest, DampingDiffersInAirAndWater)
{
    pond.flood();
    const Entity kind = ball();
    kind->setLinearDampingWater(2);
    const auto speedKept = [&](double y) {
        const Entity fish = pond.add(*kind, {0, y}, 10);
        pond.step();
        fish->setVel({100, 0});
        pond.step();
        return fish->getVel().x / 100;
    };
    EXPECT_NEAR(speedKept(-500), 1, 1e-3);
    EXPECT_NEAR(speedKept(500), 1 - 2 * dt, 1e-3);
}

TEST_F(BodyTest, ADroppedBoatRightsItselfAndFloatsWhicheverWayItFaces)
{
    pond.flood();
    std::vector<double> heights;
    for (const int heading : {0, 180}) {
        ElementEntity kind;
        addBox(kind.getCollisionShapes(), {-0.5, -0.1, 0.5, 0.1});
        kind.setDefaultBoatAttributes();
        kind.setCheckBuoyancyAgainstWaves(false);
        kind.addBoatBuoyPoints(0.4, 0.1, 0.2);
        kind.setAngle(heading + 40);
        kind.setFlipY(heading == 180);
        const Entity boat = pond.add(kind, {heading * 5.0, -100}, 200);

        wait(12);
        EXPECT_LT(offBy(boat, heading), 5) << "it lies on its side";
        EXPECT_LT(boat->getVel().getR(), 10) << "it doesn't come to rest";
        EXPECT_NEAR(boat->getPos().y, 0, 50) << "it doesn't float on the surface";
        heights.push_back(boat->getPos().y);
    }
    EXPECT_NEAR(heights[0], heights[1], 2) << "it floats deeper when it faces the other way";
}

TEST_F(BodyTest, ADiverSplashesAndPressesTheSurfaceDown)
{
    pond.flood();
    pond.waves().activateVisuals();
    pond.add(*ball(), {0, -10}, 10)->setVel({0, 1500});
    pond.step(2);
    EXPECT_GT(pond.waves().getPoolAt({})->getWaterParticleEngine()->getNumActive(), 0);

    for (int i = 0; i < 10; ++i)
        pond.waves().update({}, {});
    const double dent = -pond.waves().getDistUnderwaterExact({});
    EXPECT_GT(dent, 5) << "the surface doesn't give way";
    EXPECT_LT(dent, 300) << "it tears a hole into the water";
}

TEST_F(BodyTest, AFastSwimmerBelowTheSurfaceLeavesFoam)
{
    pond.flood();
    pond.waves().activateVisuals();
    pond.add(*ball(), {0, 10}, 10)->setVel({600, 0});
    pond.step();
    EXPECT_GT(pond.waves().getPoolAt({})->getWaterParticleEngine()->getNumActive(), 0);
}

TEST_F(BodyTest, OnlyWhatLiesBelowIsGround)
{
    pond.flood();
    const Entity rock = addRock({0, -300}, 200);
    for (const auto& [direction, isGround] : {std::pair{90, true}, {10, false}}) {
        Vector2d normal;
        normal.setPolar(1, direction);
        const Entity walker = pond.add(*ball(), rock->getPos() + normal * 124.9, 50);
        const EntityOnGround& ground = walker->createEntityOnGround();
        pond.step();
        EXPECT_EQ(ground.contactingGround(), isGround);
        EXPECT_EQ(walker->getNumStaticContacts(), 1);
        EXPECT_TRUE(walker->isContactingElement(rock.get()));
        if (isGround)
            expectNear(ground.getGroundNormal(), normal, 1e-3);
    }
}

TEST_F(BodyTest, APinnedEntityGetsHeavierEvenWithItsMassOffCentre)
{
    const Entity kind = ball();
    kind->resetShapes();
    addCircle(kind->getCollisionShapes(), {0, 1}, 0.5);
    kind->createEntityPinnedDown();
    const Entity prey = pond.add(*kind, {0, -50}, 50);
    addRock({74.9, 0}, 100);
    const Entity attacker = addRock({-74.9, 0}, 100);
    TestController& attack = control(*attacker);
    attack.victim = prey.get();
    const float naturalMass = prey->getB2Body()->GetMass();

    wait(1);
    EXPECT_GT(prey->getB2Body()->GetMass(), 1.5 * naturalMass);
    attack.victim = nullptr;
    wait(0.5);
    EXPECT_FALSE(prey->getEntityPinnedDown()->isPinnedDown());
    EXPECT_FLOAT_EQ(prey->getB2Body()->GetMass(), naturalMass);
}

TEST_F(BodyTest, ARepulsorPushesAwayFromItsOwnKindOnly)
{
    const Entity kind = ball("fish");
    kind->addEntityReactionAllEntities(Condition::all, EntityReaction::none, ContactKind::body);
    const Entity other = ball("other");
    pond.add(*kind, {10, 0}, 100);
    pond.add(*other, {0, 10}, 100);
    kind->createEntityRepulsor();
    const Entity fish = pond.add(*kind, {}, 100);

    wait(3);
    EXPECT_LT(fish->getVel().x, -30) << "its own kind is at its right";
    EXPECT_EQ(fish->getVel().y, 0) << "another kind is below it";
}

TEST_F(BodyTest, ACreatureThatIsHeldBackIsSoonForcedRound)
{
    addRock({74.9, 0}, 100);
    const Entity fish = pond.add(*ball(), {}, 50);
    EntityForceHardTurn& hardTurn = fish->createEntityForceHardTurn();
    EXPECT_FALSE(hardTurn.forceNonSmoothTurn());
    control(*fish, [&](ElementEntity&) { hardTurn.updateTurning(90, 0); });

    wait(1);
    EXPECT_FALSE(hardTurn.forceNonSmoothTurn());
    wait(3);
    fish->turnToAngle(90, 1, 360);
    EXPECT_NEAR(fish->getAngularVel(), 360, 1e-3) << "it turns as slowly as ever";
}

TEST_F(BodyTest, ACreatureSqueezesBackThroughAGapOnlyIfItCameThatWay)
{
    for (const bool cameThrough : {false, true}) {
        const double y = cameThrough ? 500 : -500;
        addRock({0, y - 96}, 100);
        addRock({0, y + 96}, 100);
        const Entity player = pond.add(*shark(), {-60, y}, 100);
        player->setLinearDampingWater(1);
        EntityTracker& tracker = player->createEntityTracker();
        for (int x = 100; cameThrough && x > -60; x -= 5)
            tracker.updatePos({double(x), y}, 80);
        tracker.setAttemptedTravelDirection({1, 0});
        push(*player, {200, 0});

        wait(3);
        EXPECT_EQ(player->getPos().x > 100, cameThrough);
        EXPECT_NEAR(EntityTracker::getNonSensorCircleRadius(*player), 50, 1e-3);
    }
}

TEST_F(BodyTest, ACreatureWithAPolygonForABodySqueezesBackThroughAGap)
{
    const Entity kind = ball();
    const auto diamond = std::make_shared<ShapeDefConPoly>();
    for (const Vector2d corner : {Vector2d(-0.5, 0), {0, -0.25}, {0.5, 0}, {0, 0.25}})
        diamond->addPoint(corner, true);
    kind->getCollisionShapes().getShapes() = {diamond};
    kind->setAspectRatio(0.5);
    kind->setFixedRotation(true);
    kind->setLinearDampingWater(1);
    kind->createEntityTracker();
    addRock({0, -42}, 40);
    addRock({0, 42}, 40);
    const Entity player = pond.add(*kind, {-60, 0}, 100);
    for (int x = 100; x > -60; x -= 5)
        player->getEntityTracker()->updatePos({double(x), 0}, 80);
    push(*player, {200, 0});

    wait(3);
    EXPECT_GT(player->getPos().x, 100);
}

TEST(EntityTracker, TheTrailDropsItsOldestPoints)
{
    const auto tracker = std::make_unique<EntityTracker>();
    for (int x = 100; x > -20; x -= 10)
        tracker->updatePos({double(x), 0}, 10);
    EXPECT_TRUE(tracker->beenHereInversed({}, 0, 20));
    EXPECT_FALSE(tracker->beenHereInversed({}, 180, 20));

    for (int i = 0; i < EntityTracker::trailLength; ++i)
        tracker->updatePos({-500, i * 10.0}, 10);
    EXPECT_EQ(tracker->getTrailCount(), EntityTracker::trailLength);
    EXPECT_FALSE(tracker->beenHereInversed({}, 0, 20));
}
