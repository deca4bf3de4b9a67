/*
 * Puts simple bodies into a small test world, drives them and checks how they move, turn, float
 * and squeeze past rocks. A template from `ball()` or `shark()` is configured first, and
 * `pond.add` places an entity made from it at a position and width; `control` gives it a drive
 * that acts in the steps that follow. Time passes through `wait`, in seconds, or `pond.step`. Y
 * grows downwards while angles grow counter-clockwise, so 0 faces right and 90 faces up, and after
 * `pond.flood()` the surface is at y = 0.
 */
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
        // A static body isn't moved by whatever pushes against it, so the rock holds its place
        // through the test.
        rock->setStaticBody(true);
        return pond.add(*rock, pos, width);
    }

    // The distance between the centres of two round entities that just touch.
    static constexpr double touching(double width, double otherWidth)
    {
        // They overlap by 0.1, so that contact is certain in spite of rounding: widths 100 and 50
        // give 74.9 instead of 75.
        return (width + otherWidth) / 2 - 0.1;
    }

    static TestController& push(ElementEntity& entity, const Vector2d& acceleration)
    {
        // The acceleration is captured by value because the controller runs long after this call
        // has returned. It is applied again on each run of the controller, which makes it a steady
        // thrust.
        return control(entity, [=](ElementEntity& e) { e.applyAccelDirection(acceleration, 1); });
    }
};

// Without a sign, so that one limit covers both sides of the wanted angle.
double offBy(const Entity& entity, double angle)
{
    return std::abs(BGUI::angleDifference(entity->getAngle(), angle));
}

}

TEST_F(BodyTest, AGrowingEntityKeepsItsMotionAndItsThrust)
{
    // This twin has the same size and thrust but doesn't grow, so it shows what speed to expect.
    const Entity steady = pond.add(*ball(), {0, -500}, 100);
    const Entity growing = pond.add(*ball(), {0, 500}, 100);
    // Sets the size to grow to. The displayed area starts at 100 * 100 = 10000 and follows it bit
    // by bit.
    growing->setActualArea(20000);
    growing->setAngularVel(90);
    push(*steady, {1000, 0});
    push(*growing, {1000, 0});

    wait(0.16); // the body is made anew in each step
    EXPECT_GT(growing->getDisplayArea(), 10000) << "it doesn't grow";
    EXPECT_LT(growing->getDisplayArea(), 20000) << "it grows all at once";
    EXPECT_NEAR(growing->getVel().x, steady->getVel().x, 0.1 * steady->getVel().x)
        << "its thrust is lost";
    // At 90 degrees a second it would turn by 14.4 degrees in this time.
    EXPECT_GT(growing->getAngle(), 10) << "its spin is lost";
    EXPECT_EQ(pond.engine().getB2World()->GetBodyCount(), 2) << "old bodies stay in the world";
}

TEST_F(BodyTest, SizesThatCannotBeOrHardlyDifferChangeNothing)
{
    const Entity fish = pond.add(*ball(), {}, 100);
    // The present area is 10000, so the first value differs too little to count. The others are
    // zero, negative, no number and infinite. The width must stay exactly the same, not just
    // nearly.
    for (const double area : {10000.005, 0.0, -5.0, std::nan(""), HUGE_VAL})
        fish->setDisplayArea(area);
    EXPECT_EQ(fish->getWidth(), 100);
}

TEST_F(BodyTest, OnlyAClockwiseSpinIsLimited)
{
    constexpr double veryFast = 5000; // degrees a second, counter-clockwise
    const Entity wheel = pond.add(*ball(), {}, 100);
    wheel->setAngularVel(veryFast);
    pond.step();
    EXPECT_NEAR(wheel->getAngularVel(), veryFast, 1) << "a counter-clockwise spin is limited";
    wheel->setAngularVel(-veryFast);
    pond.step();
    // One step must take away more than half of the spin, while the same step left the opposite
    // one untouched.
    EXPECT_GT(wheel->getAngularVel(), -veryFast / 2) << "a clockwise spin isn't limited";
}

// Whoever isn't found is neither drawn nor hunted.
TEST_F(BodyTest, ACreatureIsFoundWhereItHasSwumTo)
{
    const Entity fish = pond.add(*ball(), {}, 50);
    fish->setVel({1000, 0});
    wait(1);
    std::vector<LevelEntity*> found;
    // The entity has moved 1000 units since it was added, so the search must use its present place
    // and not the one where it started. The comparison below also demands that it is listed only
    // once.
    pond.engine().getEntitiesInRadius({1000, 0}, 100, HUGE_VAL, found);
    EXPECT_EQ(found, std::vector<LevelEntity*>{fish.get()});
}

TEST_F(BodyTest, AnEntityStartsWithItsOwnSpin)
{
    const Entity kind = ball();
    // Set on the template before `add`, so the spin has to be carried over to the new entity and
    // its body.
    kind->setInitialAngularVel(90);
    const Entity wheel = pond.add(*kind, {}, 50);
    wait(0.5);
    EXPECT_NEAR(wheel->getAngle(), 90 * 0.5, 3);
}

// People who walk have a fixed rotation, so that they don't fall over.
TEST_F(BodyTest, APushOffCentreTurnsAnEntityUnlessItsRotationIsFixed)
{
    for (const bool fixed : {false, true}) {
        const Entity kind = ball();
        kind->setFixedRotation(fixed);
        const Entity sign = pond.add(*kind, {}, 50);
        // The push is 20 units to the right of the centre, which gives it a lever. At the centre
        // it would only shift the sign.
        sign->applyAccelAtPoint({0, 1000}, {20, 0});
        pond.step();
        // One comparison checks both cases: the spin must be exactly zero with a fixed rotation
        // and anything else without.
        EXPECT_EQ(sign->getAngularVel() == 0, fixed) << "with fixed rotation: " << fixed;
        // The next sign starts at the same place and would touch this one.
        sign->removeSelf();
    }
}

TEST_F(BodyTest, OnlyAPlayerSetsABeachBallSpinning)
{
    const Entity beachBall = pond.add(*ball(), {}, 50);
    beachBall->setSpinOnCollide(3);
    // Reports a collision directly, without any contact in the world, so the spin can only come
    // from this call.
    beachBall->collided(*ball());
    EXPECT_EQ(beachBall->getAngularVel(), 0) << "another creature sets it spinning";
    beachBall->collided(*shark());
    EXPECT_NE(beachBall->getAngularVel(), 0) << "a player doesn't set it spinning";
}

TEST_F(BodyTest, SteeringReachesItsTopSpeedAndDoesNotBrakeAFasterEntity)
{
    constexpr double width = 50, topSpeed = 2; // in widths a second
    const Entity fish = pond.add(*ball(), {}, width);
    // The target is so far away that the fish is still at full speed when it is measured: 2 widths
    // of 50 give 100 units a second.
    control(*fish, [](ElementEntity& e) { e.goToPos({0, 100000}, topSpeed, 10, true); });
    wait(1);
    expectNear(fish->getVel(), {0, topSpeed * width}, 0.1);

    const Vector2d faster = {0, 4 * topSpeed * width};
    // At 400 units a second it is beyond the top speed. Steering then adds nothing, but it mustn't
    // take anything away either.
    fish->setVel(faster);
    wait(0.5);
    expectNear(fish->getVel(), faster, 0.1);
}

// Controllers are the drives of a creature, such as to hunt and to flee. The one that keeps it on its course takes
// note of that course then.
TEST_F(BodyTest, AControllerIsToldOnceEachTimeThatItTakesOver)
{
    const Entity fish = pond.add(*ball(), {}, 50);
    TestController& usual = control(*fish);
    TestController& urgent = control(*fish);
    usual.setPriority(1);
    // The urgent one leads with 2 against 1, gives way at 0 and takes over again, so it starts
    // twice and the usual one once. Three steps at each urgency would show if activations were
    // counted by steps.
    for (const double urgency : {2, 0, 2}) {
        urgent.setPriority(urgency);
        pond.step(3);
    }
    EXPECT_EQ(usual.activations, 1);
    EXPECT_EQ(urgent.activations, 2);
}

TEST_F(BodyTest, ADirectedTravellerTurnsBeforeItThrustsAndSettlesOnItsHeading)
{
    for (const bool sidescroll : {false, true}) {
        // The two fish are 1000 units apart, since the first is still there when the second one
        // swims.
        const Entity fish = pond.add(*ball(), {sidescroll ? 500.0 : -500.0, 1000}, 50);
        fish->setDirectedTravel(true);
        fish->setSidescrollAnimation(sidescroll);
        // The target moves along with the fish, 1000 units above it, so the wanted heading remains
        // 90 degrees.
        control(*fish,
                [](ElementEntity& e) { e.goToPos(e.getPos() + Vector2d(0, -1000), 2, 10, true); });

        // It starts at 0 degrees, which is 90 off. Until it is within 45 degrees it may not move
        // at all, and the time limit ends the loop if it doesn't turn.
        while (offBy(fish, 90) > 45) {
            ASSERT_EQ(fish->getVel().getR(), 0) << "it swims off before it has turned";
            ASSERT_LT(fish->getLivedFor(), 1) << "it never turns";
            pond.step();
        }
        wait(2);
        EXPECT_LT(offBy(fish, 90), 10);
        expectNear(fish->getVel(), {0, -100}, 15);
    }
}

TEST_F(BodyTest, ADirectedTravellerSoonStopsDriftingSideways)
{
    const Entity fish = pond.add(*ball(), {0, 1000}, 50);
    fish->setDirectedTravel(true); // it faces right
    fish->setVel({300, 100});
    // The fish faces along x, so the 100 along y are the drift. They have to fade within limits,
    // while the 300 forwards remain to the end.
    wait(0.16);
    EXPECT_LT(fish->getVel().y, 90) << "nothing brakes the drift";
    EXPECT_GT(fish->getVel().y, 40) << "the drift stops too suddenly";
    wait(1);
    expectNear(fish->getVel(), {300, 0}, 0.1);
}

// The way that it needs to stop a turn is calculated by a division by the acceleration. A turn that
// is no number would freeze the creature or make it vanish.
TEST_F(BodyTest, ACreatureThatCannotSpeedUpItsTurnsKeepsTurningAsBefore)
{
    constexpr double target = 90, noAcceleration = 0, topSpeed = 360;
    const Entity fish = pond.add(*ball(), {}, 50);
    fish->setAngularVel(30);
    fish->turnToAngleTopDown(target, noAcceleration, topSpeed);
    fish->turnToAngleSidescroll(target, noAcceleration, topSpeed);
    // A result that is no number would fail here too, as it isn't near anything.
    EXPECT_NEAR(fish->getAngularVel(), 30, 1e-4);
}

TEST_F(BodyTest, ASideViewCreatureFlipsForABigTurnAndSwimsThroughASmallerOne)
{
    // The two angles lie on either side of the limit for a flip: 170 is nearly a full about-turn,
    // while 150 is still swum as a curve.
    const Entity flipper = pond.add(*ball(), {}, 50);
    control(*flipper, [](ElementEntity& e) { e.turnToAngleSidescroll(170, 1000, 360); });
    const Entity turner = pond.add(*ball(), {500, 0}, 50);
    control(*turner, [](ElementEntity& e) { e.turnToAngleSidescroll(150, 1000, 360); });

    wait(0.1);
    // The nose is half a width, 25 units, from the centre. A flip is shown by squeezing the
    // creature along its length, so in the middle of it the distance is shorter.
    const Vector2d nose = flipper->getEntityTransform() * Vector2d(25, 0);
    EXPECT_LT((nose - flipper->getPos()).getR(), 22) << "it doesn't look shorter as it turns round";
    wait(0.2);
    EXPECT_LT(offBy(flipper, 170), 1) << "it doesn't flip";
    // With at most 360 degrees a second, and starting from rest, the turner can't have come near
    // 150 yet.
    EXPECT_GT(offBy(turner, 150), 45) << "it flips too";
    wait(2);
    EXPECT_LT(offBy(turner, 150), 2);
    // Both face left in the end. Rotation alone would put their backs below, so they must be
    // mirrored, which a negative determinant shows.
    for (const Entity& fish : {flipper, turner})
        EXPECT_LT(fish->getEntityTransform().getDeterminant(), 0) << "it swims on its back";
}

TEST_F(BodyTest, ASideViewCreatureRightsItselfWhenItSwimsOnItsBack)
{
    for (const double heading : {60.0, 135.0}) {
        const Entity fish = pond.add(*ball(), {}, 50);
        // Called only once, so the turn has to carry on by itself while the time passes.
        fish->checkForSpin(heading);
        wait(1);
        const bool swimsToTheLeft = heading > 90; // and was upright while it faced right
        EXPECT_EQ(fish->getFlipY(), swimsToTheLeft)
            << (swimsToTheLeft ? "it stays on its back" : "it turns on its back");
    }
}

TEST_F(BodyTest, AHorizontalTravellerOnlyTiltsALittle)
{
    constexpr double mostTilt = 30;
    const Entity boat = pond.add(*ball(), {}, 50);
    boat->setLimitToHorizontalMovement(true, mostTilt);
    // It asks for 80 degrees all the time, but the limit of 30 has to win.
    control(*boat, [](ElementEntity& e) { e.turnToAngleSidescroll(80, 1000, 360); });
    wait(1);
    EXPECT_LT(offBy(boat, mostTilt), 1);
}

TEST_F(BodyTest, AHorizontalTravellerWaitsBeforeItTurnsRoundAgain)
{
    // The controller holds this by reference, so a later change here steers the boat.
    double wanted = 180;
    const Entity boat = pond.add(*ball(), {}, 50);
    boat->setLimitToHorizontalMovement(true, 30);
    boat->setMinTurnTime(1);
    control(*boat, [&](ElementEntity& e) { e.turnToAngleSidescroll(wanted, 1000, 360); });

    wait(0.3);
    EXPECT_LT(offBy(boat, 180), 1);
    wanted = 0;
    // The boat turned round at the start, so about 0.8 seconds have passed now and the minimum of
    // 1 isn't over. After the next wait it is 1.8 and the boat may turn.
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
    // The target is twice as far down as it is to the right. The boat still has to reach the full
    // 100 units a second sideways, not just the share of about 45 that points to the right.
    control(*boat, [](ElementEntity& e) { e.goToPos({500, 1000}, 2, 10, true); });
    wait(1);
    expectNear(boat->getVel(), {100, 0}, 1);
}

TEST_F(BodyTest, ACreatureSeenFromAboveMayTurnAboutAtOnce)
{
    const Entity crab = pond.add(*ball(), {}, 50);
    crab->setAllowTurn(true);
    crab->turnToAngle(60, 1000, 360);
    EXPECT_FALSE(crab->getFlipY()) << "it turns about to look aside";
    crab->turnToAngle(175, 1000, 360);
    EXPECT_TRUE(crab->getFlipY()) << "it doesn't turn about to look back";
    // No step has passed since the call, so the body was set and not turned. It is set straight to
    // 180 and not to the wanted 175.
    EXPECT_NEAR(crab->getBodyAngle(), 180, 1e-3) << "it turns only slowly";
}

TEST_F(BodyTest, AWobblerNeverStopsSwingingALittle)
{
    const Entity jellyfish = pond.add(*ball(), {}, 50);
    jellyfish->setWobble(true);
    jellyfish->setAngularDampingWater(4);
    jellyfish->calcOtherVars();
    jellyfish->setVel({10, 0});
    // The swinging from the start has to die down first, so that only what the wobble keeps up is
    // measured.
    wait(5);

    // Both start beyond any possible tilt, so the first sample replaces them.
    double least = 360, most = -360; // degrees from upright
    for (int i = 0; i < 300; ++i, pond.step()) {
        const double tilt = BGUI::angleDifference(jellyfish->getAngle(), 0);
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
    // Tries a new cork at each depth, and y * 30 puts them side by side so that they don't touch.
    // The speed after both steps equals the gain of a single one, so dividing it by dt gives the
    // acceleration.
    const auto accelerationAt = [&](double y) {
        const Entity cork = pond.add(*kind, {y * 30, y}, 10);
        pond.step(2);
        return cork->getVel().y / dt;
    };
    EXPECT_NEAR(accelerationAt(-50), 2000, 1);
    EXPECT_NEAR(accelerationAt(50), -3000, 1);
    // A cork 10 units wide is partly in the water at both depths, so its acceleration must lie
    // between that in air and that in water.
    for (const double y : {-2, 2}) {
        EXPECT_LT(accelerationAt(y), 2000) << "the surface doesn't carry it";
        EXPECT_GT(accelerationAt(y), -3000) << "the surface throws it out";
    }
}

// So a player who leaps out of the water flies higher than a stone.
TEST_F(BodyTest, GravityFadesInAfterAJump)
{
    constexpr double gravity = 2000, fadeSeconds = 0.4;
    pond.flood();
    const Entity kind = ball();
    kind->addCenterGravBuoy(gravity, 0);
    kind->setGenerateSplash(false);
    // Both start just below the surface and spend one step there, so that the leap counts as
    // leaving the water.
    const Entity stone = pond.add(*kind, {-200, 1}, 10);
    const Entity jumper = pond.add(*kind, {200, 1}, 10);
    control(*jumper).gravityDelay = fadeSeconds;
    pond.step();
    for (const Entity& entity : {stone, jumper})
        entity->setVel({0, -1500});

    wait(fadeSeconds);
    const double advantage = stone->getVel().y - jumper->getVel().y;
    // Gravity grows from nothing to its full strength over the delay. The stone gains 2000 * 0.4 =
    // 800 downwards and the jumper about 400, so they differ by 400.
    EXPECT_NEAR(advantage, gravity / 2 * fadeSeconds, 40); // half of it is missing on the average
}

TEST_F(BodyTest, WaterBrakesWhoeverDivesIn)
{
    pond.flood();
    const Entity diver = pond.add(*ball(), {0, -100}, 10);
    pond.step();
    diver->setVel({0, 500});
    // The loop has to end: as long as the check inside holds, the diver keeps its speed of 500 and
    // gets to the water.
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
        // The first step settles whether the fish is in air or in water, before its speed is set
        // and measured over exactly one step.
        pond.step();
        fish->setVel({100, 0});
        pond.step();
        return fish->getVel().x / 100;
    };
    EXPECT_NEAR(speedKept(-500), 1, 1e-3);
    // A damping of 2 takes away the share 2 * dt of the speed in one step.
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
        // Buoyancy is taken from the resting surface, so the waves can't disturb the comparison of
        // the two heights.
        kind.setCheckBuoyancyAgainstWaves(false);
        kind.addBoatBuoyPoints(0.4, 0.1, 0.2);
        // Each boat starts 40 degrees off its heading. The one that faces left is flipped as well,
        // since it would be upside down otherwise.
        kind.setAngle(heading + 40);
        kind.setFlipY(heading == 180);
        // The second boat is 900 units to the side, so boats 200 wide don't touch.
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
    // Without this the pool has no particle engine to count in.
    pond.waves().activateVisuals();
    pond.add(*ball(), {0, -10}, 10)->setVel({0, 1500});
    pond.step(2);
    EXPECT_GT(pond.waves().getPoolAt({})->getWaterParticleEngine()->getNumActive(), 0);

    // Only the water moves on here and the diver stays where it is, which gives the dent time to
    // form.
    for (int i = 0; i < 10; ++i)
        pond.waves().update({}, {});
    // The point at the resting surface is in the air once the water has given way, so its depth is
    // negative and the dent is its opposite.
    const double dent = -pond.waves().getDistUnderwaterExact({});
    EXPECT_GT(dent, 5) << "the surface doesn't give way";
    EXPECT_LT(dent, 300) << "it tears a hole into the water";
}

TEST_F(BodyTest, AFastSwimmerBelowTheSurfaceLeavesFoam)
{
    pond.flood();
    pond.waves().activateVisuals();
    // It starts below the surface and swims level, so the foam comes from its speed and not from a
    // dive.
    pond.add(*ball(), {0, 10}, 10)->setVel({600, 0});
    pond.step();
    EXPECT_GT(pond.waves().getPoolAt({})->getWaterParticleEngine()->getNumActive(), 0);
}

// Scripts can give a creature this sense.
TEST_F(BodyTest, AWalkerStandsOnARockAndNotBesideIt)
{
    pond.flood();
    const Entity rock = addRock({0, -300}, 200);
    constexpr double onTop = 90, beside = 10; // degrees from the rock to the walker
    for (const double direction : {onTop, beside}) {
        Vector2d normal;
        normal.setPolar(1, direction);
        // For 90 degrees the walker is 124.9 units straight above the centre of the rock. For 10
        // degrees it touches the side.
        const Entity walker = pond.add(*ball(), rock->getPos() + normal * touching(200, 50), 50);
        const EntityOnGround& ground = walker->createEntityOnGround();
        pond.step();
        // There is contact in both cases, so only its direction can decide whether this is ground.
        ASSERT_TRUE(walker->isContactingElement(rock.get()));
        EXPECT_EQ(walker->getNumStaticContacts(), 1);
        EXPECT_EQ(ground.contactingGround(), direction == onTop);
        if (direction == onTop)
            expectNear(ground.getGroundNormal(), normal, 1e-3);
    }
}

// A heavier player can push its way out from under an attacker.
TEST_F(BodyTest, APinnedEntityGetsHeavierEvenWithItsMassOffCentre)
{
    const Entity kind = ball();
    kind->resetShapes();
    // The only shape lies a full width away from the entity's own centre, so the mass isn't at the
    // entity's position.
    addCircle(kind->getCollisionShapes(), {0, 1}, 0.5);
    kind->createEntityPinnedDown();
    // With a width of 50 the circle is 50 units below this position, at y = 0, exactly between the
    // two rocks.
    const Entity prey = pond.add(*kind, {0, -50}, 50);
    addRock({touching(100, 50), 0}, 100);
    const Entity attacker = addRock({-touching(100, 50), 0}, 100);
    TestController& attack = control(*attacker);
    attack.victim = prey.get();
    const float naturalMass = prey->getB2Body()->GetMass();

    wait(1);
    EXPECT_GT(prey->getB2Body()->GetMass(), 1.5 * naturalMass) << "it stays as light as ever";
    // The rocks still touch it on both sides. Only the attack ends, and with it the extra mass has
    // to go.
    attack.victim = nullptr;
    wait(1);
    EXPECT_FALSE(prey->getEntityPinnedDown()->isPinnedDown());
    EXPECT_FLOAT_EQ(prey->getB2Body()->GetMass(), naturalMass) << "it stays heavy";
}

// Shoals keep some room between their fish with it.
TEST_F(BodyTest, ARepulsorPushesAwayFromItsOwnKindOnly)
{
    const Entity kind = ball("fish");
    // All three are 100 wide and only 10 apart, so they overlap from the start. Contact must not
    // push them, or the speed would tell nothing about the repulsor.
    kind->addEntityReactionAllEntities(Condition::all, EntityReaction::none, ContactKind::body);
    const Entity other = ball("other");
    pond.add(*kind, {10, 0}, 100);
    pond.add(*other, {0, 10}, 100);
    // Added after the other two were placed, so only the last fish repels.
    kind->createEntityRepulsor();
    const Entity fish = pond.add(*kind, {}, 100);

    wait(3);
    EXPECT_LT(fish->getVel().x, -30) << "it stays close to its own kind, on its right";
    EXPECT_EQ(fish->getVel().y, 0) << "it leaves another kind, below it";
}

// Scripts can give a creature this ability.
TEST_F(BodyTest, ACreatureThatIsHeldBackSoonTurnsAtFullSpeed)
{
    addRock({touching(100, 50), 0}, 100);
    const Entity fish = pond.add(*ball(), {}, 50);
    EntityForceHardTurn& hardTurn = fish->createEntityForceHardTurn();
    // It reports the wish to face 90 degrees in each step but doesn't turn the fish, so the wish
    // stays unfulfilled beside the rock and the time of waiting adds up.
    control(*fish, [&](ElementEntity&) { hardTurn.updateTurning(90, 0); }); // it wants to look up

    wait(1);
    EXPECT_FALSE(hardTurn.forceNonSmoothTurn()) << "it has no patience";
    wait(3);
    constexpr double acceleration = 1, topSpeed = 360;
    fish->turnToAngle(90, acceleration, topSpeed);
    // With an acceleration of 1 it would hardly turn after a single call, so the top speed shows
    // that the acceleration was skipped.
    EXPECT_NEAR(fish->getAngularVel(), topSpeed, 1e-3) << "it turns as slowly as ever";
}

TEST_F(BodyTest, ACreatureSqueezesBackThroughAGapOnlyIfItCameThatWay)
{
    for (const bool cameThrough : {false, true}) {
        const double y = cameThrough ? 500 : -500;
        // The centres are 192 units apart and each rock takes up 50 of that. The player is 100
        // wide, so it has to become smaller to get through.
        addRock({0, y - 96}, 100); // between the rocks, the player has 92 units
        addRock({0, y + 96}, 100);
        const Entity player = pond.add(*shark(), {-60, y}, 100);
        player->setLinearDampingWater(1);
        EntityTracker& tracker = player->createEntityTracker();
        // Writes a trail from right to left through the gap, as if the player had come that way.
        // If it didn't come through, the loop ends at once and the trail stays empty.
        for (int x = 100; cameThrough && x > -60; x -= 5)
            tracker.updatePos({double(x), y}, 80);
        tracker.setAttemptedTravelDirection({1, 0});
        push(*player, {200, 0});

        wait(3);
        // Past x = 100 it has left both rocks behind.
        EXPECT_EQ(player->getPos().x > 100, cameThrough)
            << (cameThrough ? "it is trapped" : "it squeezes through a gap that is too narrow");
        // The body shrinks only for the passage, so its radius must be back at 50 in both cases.
        EXPECT_NEAR(EntityTracker::getNonSensorCircleRadius(*player), 50, 1e-3)
            << "its body doesn't get its size back";
    }
}

// The players' creatures have such bodies.
TEST_F(BodyTest, ACreatureWithAPolygonForABodySqueezesBackThroughAGap)
{
    const Entity kind = ball();
    const auto diamond = std::make_shared<ShapeDefConPoly>();
    for (const Vector2d corner : {Vector2d(-0.5, 0), {0, -0.25}, {0.5, 0}, {0, 0.25}})
        diamond->addPoint(corner, true);
    // Replaces the whole list, so the round shape of the template is gone and only the diamond can
    // collide.
    kind->getCollisionShapes().getShapes() = {diamond};
    kind->setAspectRatio(0.5);
    // Keeps the diamond level, so that its full height of 50 meets the gap of 44 and turning is no
    // way out.
    kind->setFixedRotation(true);
    kind->setLinearDampingWater(1);
    kind->createEntityTracker();
    addRock({0, -42}, 40); // between the rocks, the player has 44 units; it is 50 high
    addRock({0, 42}, 40);
    const Entity player = pond.add(*kind, {-60, 0}, 100);
    // The template's tracker came along with the new entity, and the trail is written into that
    // one.
    for (int x = 100; x > -60; x -= 5)
        player->getEntityTracker()->updatePos({double(x), 0}, 80);
    push(*player, {200, 0});

    wait(3);
    EXPECT_GT(player->getPos().x, 100) << "it is trapped";
}

// The trail of a player's creature tells which way it came through a gap.
TEST(EntityTracker, RemembersItsWayUntilTheTrailIsTooLong)
{
    constexpr double toTheRight = 0, toTheLeft = 180, radius = 20;
    const auto tracker = std::make_unique<EntityTracker>();
    // Twelve points that lead to the left through the origin.
    for (int x = 100; x > -20; x -= 10)
        tracker->updatePos({double(x), 0}, 10);
    // The question is whether it came from where it now wants to go: it moved left here, so only
    // the way to the right leads back.
    EXPECT_TRUE(tracker->beenHereInversed({}, toTheRight, radius)) << "it forgets its way at once";
    EXPECT_FALSE(tracker->beenHereInversed({}, toTheLeft, radius)) << "it mistakes the direction";

    // As many new points as the trail can hold push out all of the old ones, and the count stays
    // at the limit.
    for (int i = 0; i < EntityTracker::trailLength; ++i)
        tracker->updatePos({-500, i * 10.0}, 10);
    EXPECT_EQ(tracker->getTrailCount(), EntityTracker::trailLength);
    EXPECT_FALSE(tracker->beenHereInversed({}, toTheRight, radius)) << "it never forgets its way";
}
