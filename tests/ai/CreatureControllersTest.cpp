/*
 * Tests the controllers that steer creatures, by putting a few entities into a small level,
 * letting time run and checking where they go, what they aim at and what they fire. Three groups
 * share the level of Sea: hunters that attack, prey that flees, and cruisers that keep their
 * course but avoid rocks, walls and water. The tests keep pointers to the controllers that their
 * creatures use, so they can change a setting or ask for a priority while the level runs. On the
 * screen y grows downwards and the water begins at y = 0, while angles count the other way, so -90
 * points down.
 */
#include "ai/Sea.h"
#include "ai/creatures/ControllerAttack.h"
#include "ai/creatures/ControllerAvoid.h"
#include "ai/creatures/ControllerAvoidWater.h"
#include "ai/creatures/ControllerContinueDirection.h"
#include "ai/creatures/ControllerEvade.h"
#include "audio/SoundEffectSystem.h"
#include "entities/EntityEmitter.h"
#include "support/ExpectNear.h"
#include "support/SoundFolder.h"

namespace {

// Makes a controller of the given kind that reacts to entities with the name `target`.
template <class Kind>
std::shared_ptr<Kind> aimedAt(const std::string& target)
{
    const auto controller = std::make_shared<Kind>();
    controller->addAffectEntity(target);
    return controller;
}

// Sets up a hunter at (0, 1000) with a reach of 300. Its controller is a member that the creature
// shares, so a test may change `attack` before or after addHunter.
class Hunter : public Sea {
protected:
    Hunter() { attack->setAffectDist(300); }

    Entity addPrey(const Vector2d& pos, double width = 20) { return add(make("prey", width), pos); }
    Entity addHunter() { return add(make("hunter", width, {attack}), {0, 1000}); }

    // The hunter stays where it is and shoots.
    void arm()
    {
        // The definition has to exist under this name, because the weapon refers to its shot by
        // name only.
        ElementEntityDefs::instance().addDef(make("dart", 10));
        attack->setWeapon({.shot = "dart",
                           .width = dartWidth,
                           .speed = dartSpeed,
                           .muzzle = muzzle,
                           .period = reloadSeconds});
        // Without acceleration the hunter keeps its place, so distances and muzzle positions can
        // be worked out beforehand.
        attack->setAccel(0);
    }

    static constexpr double width = 60;      // of the hunter
    static constexpr double dartWidth = 0.5; // this and the next in widths of the hunter
    static constexpr Vector2d muzzle = {0.5, 0.1};
    static constexpr double dartSpeed = 20;
    static constexpr double reloadSeconds = 0.5;

    const std::shared_ptr<ControllerAttack> attack = aimedAt<ControllerAttack>("prey");
};

// The centres are about 412 apart, which is beyond the first reach of 300. The second reach of 400
// is enough only because the sizes of both creatures count towards it.
TEST_F(Hunter, TurnsRoundAndClosesInOnPreyWithinItsReach)
{
    const Entity prey = addPrey({-400, 1100});
    const Entity hunter = addHunter();
    run(1);
    EXPECT_LT(distance(hunter, {0, 1000}), 0.01) << "it hunts beyond its reach";

    attack->setAffectDist(400);
    EXPECT_TRUE(runUntil([&] { return hunter->isContactingElement(prey.get()); }, 8))
        << "it doesn't get at its prey";
}

// The second prey is at 230 and the first at 250, which is too small a gain for a change. The
// third is at 120, about half as far, and wins.
TEST_F(Hunter, ChangesItsTargetOnlyForAClearlyNearerOne)
{
    // The hunter must not move, or the distances that are compared here would change.
    attack->setAccel(0);
    const Entity first = addPrey({250, 1000});
    addHunter();
    run(0.3);
    addPrey({-230, 1000});
    run(0.3);
    EXPECT_TRUE(attack->isAttackingEntity(first.get())) << "it wavers between two";

    const Entity muchNearer = addPrey({0, 1120});
    run(0.3);
    EXPECT_TRUE(attack->isAttackingEntity(muchNearer.get())) << "it ignores much nearer prey";
}

TEST_F(Hunter, TurnsToOtherPreyWhenItsOwnIsDeadOrOutOfReach)
{
    attack->setAccel(0);
    const Entity first = addPrey({100, 1000});
    const Entity second = addPrey({-200, 1000});
    addHunter();
    run(0.3);
    ASSERT_TRUE(attack->isAttackingEntity(first.get()));

    first->removeSelf();
    run(0.3);
    EXPECT_TRUE(attack->isAttackingEntity(second.get())) << "it hunts a dead one";
    // The move puts the last prey 1000 away, far beyond the reach of 300, so no target is left and
    // the priority has to fall to 0.
    second->setBodyTransform({-1000, 1000}, 0);
    run(0.3);
    EXPECT_EQ(attack->getPriority(), 0) << "it hunts one that is out of reach";
}

// The hunter is 60 wide, so the prey of 70 is too large for it. Of the other two it has to take
// the one of 50, although that is at 250 and the one of 20 is at 100.
TEST_F(Hunter, CanPreferTheLargestPreyThatItCouldEat)
{
    attack->setAffectBiggestEdible(true);
    addPrey({100, 1000}, 20);
    addPrey({0, 1100}, 70);
    const Entity large = addPrey({-250, 1000}, 50);
    addHunter();
    run(0.3);
    EXPECT_TRUE(attack->isAttackingEntity(large.get()));
}

// Otherwise it could wait at the emitter and eat whatever comes out.
TEST_F(Hunter, SparesPreyThatHasJustComeOutOfAnEmitter)
{
    const Entity source = make("prey", 20);
    source->setEntityEmitter(std::make_shared<EntityEmitter>());
    // Lets out a single prey almost at once, so after 1 second the prey is still new and after 10
    // seconds it no longer is. The emitter is called prey as well and must not be hunted either.
    source->getEntityEmitter()->settings = {
        .emitMinPeriod = 0.1, .emitMaxPeriod = 0.1, .maxEntities = 1};
    add(source, {100, 1000});
    attack->setAccel(0);
    addHunter();
    run(1);
    EXPECT_EQ(attack->getPriority(), 0) << "it hunts new prey at once";
    run(9);
    EXPECT_GT(attack->getPriority(), 0) << "it spares its prey for ever";
}

// Otherwise it would push against a plant for ever.
TEST_F(Hunter, RestsEachTimeItTouchesAFixedTarget)
{
    const Entity plant = make("prey", 50);
    plant->setStaticBody(true);
    add(plant, {150, 1000});
    const Entity hunter = addHunter();
    // Goes through it twice, because the rest has to start anew with each touch and not only with
    // the first.
    for (int touch = 0; touch < 2; ++touch) {
        ASSERT_TRUE(runUntil([&] { return !attack->allowAvoid(); }, 5)) << "it doesn't rest";
        // Takes the hunter off the plant but leaves it within reach, so only the rest can keep it
        // from setting out again.
        hunter->setBodyTransform({-100, 1000}, 0);
        run(1);
        EXPECT_LT(hunter->getVel().getR(), 20) << "it rests too short";
        ASSERT_TRUE(runUntil([&] { return hunter->getVel().x > 50; }, 5)) << "it rests for ever";
    }
}

// The muzzle is at (0.5, 0.1) widths of a hunter that is 60 wide, so the shot has to start 30 to
// the right of its centre and 6 below. The shot is 0.5 * 60 = 30 wide, although its definition
// says 10.
TEST_F(Hunter, FiresFromItsMuzzleEachTimeThatItHasReloaded)
{
    arm();
    addPrey({200, 1000});
    const Entity hunter = addHunter();
    // Puts the hunter into a layer other than the one that add() chose, so that a shot in a fixed
    // layer would be noticed.
    engine().removeElement(hunter);
    engine().addElement(hunter, 1); // another layer
    run(2);
    ASSERT_GE(shots.size(), 2u);
    EXPECT_NEAR(shots[1].time - shots[0].time, reloadSeconds, dt);
    support::expectNear(shots[0].pos, hunter->getPos() + muzzle * width, 0.01);
    EXPECT_DOUBLE_EQ(shots[0].width, dartWidth * width) << "its shots don't grow with it";
    EXPECT_EQ(shots[0].speed, dartSpeed);
    EXPECT_EQ(shots[0].layer, 1) << "its shots are in another layer";
}

// With a period of 0.5, three seconds would be enough for more than two shots, so it is the limit
// that stops the hunter. Each shot that goes must make room for exactly one more.
TEST_F(Hunter, FiresAgainOnlyWhenEnoughOfItsShotsAreGone)
{
    arm();
    attack->setMaxShotEntities(2);
    addPrey({200, 1000});
    addHunter();
    run(3);
    EXPECT_EQ(shots.size(), 2u) << "it doesn't fire two, or more than that";
    shots[0].entity->setDead();
    run(3);
    EXPECT_EQ(shots.size(), 3u) << "a dead shot counts";
    // The record holds a pointer to the shot and would keep it alive, so the test lets go of it.
    shots[1].entity.reset();
    run(3);
    EXPECT_EQ(shots.size(), 4u) << "a shot that has left the level counts";
}

TEST_F(Hunter, IsHeardWhenItFires)
{
    support::SoundFolder sounds;
    sounds.addEffect("bang");
    arm();
    addPrey({200, 1000});
    const Entity hunter = addHunter();
    hunter->setAttackSound("bang");
    ASSERT_TRUE(runUntil([&] { return !shots.empty(); }, 1));
    EXPECT_TRUE(hunter->getAttackSound()->isPlaying());
}

// The sound belongs to the definition of the shot and the hunter never names it, so it has to be
// loaded by way of the shot.
TEST_F(Hunter, LoadsTheSoundsOfItsShots)
{
    support::SoundFolder sounds;
    sounds.addEffect("thud", false);
    arm();
    ElementEntityDefs::instance().getDef("dart")->setNormalDeathSound("thud");
    addPrey({200, 1000});
    addHunter();
    ASSERT_TRUE(runUntil([&] { return !shots.empty(); }, 1));
    EXPECT_TRUE(SoundEffectSystem::instance().getSoundEffect("thud")->isLoaded());
}

// The prey is on the left, while the hunter starts out facing right. Once it has turned, its
// muzzle is at (-0.5, 0.1) widths: only x changes sign, so the shot still starts 6 below the
// centre.
TEST_F(Hunter, FiresOnlyAfterItHasTurnedRoundAndFromTheMirroredMuzzle)
{
    arm();
    addPrey({-200, 1000});
    const Entity hunter = addHunter();
    ASSERT_TRUE(runUntil([&] { return !shots.empty(); }, 5));
    EXPECT_NEAR(shots[0].angle, 180, 15) << "it fires before it has turned";
    const Vector2d mirrored(-muzzle.x, muzzle.y);
    EXPECT_LT((shots[0].pos - (hunter->getPos() + mirrored * width)).getR(), 1)
        << "the muzzle isn't mirrored";
}

TEST_F(Hunter, FiresOnlyAtWhatItFaces)
{
    arm();
    addPrey({0, 1200});
    addHunter();
    ASSERT_TRUE(runUntil([&] { return !shots.empty(); }, 5));
    // Compares by the difference of the angles, because the same direction may also be given as
    // 270.
    EXPECT_NEAR(BGUI::angleDifference(shots[0].angle, -90), 0, 15) << "it doesn't turn down first";
}

// With directed travel, a creature turns to where it goes and has to face what it fires at.
TEST_F(Hunter, WithoutDirectedTravelFiresInAnyDirection)
{
    arm();
    addPrey({0, 1200});
    const Entity hunter = addHunter();
    hunter->setDirectedTravel(false);
    // Waits only 1 second, where the tests with turning allow 5, since the hunter doesn't have to
    // turn first.
    ASSERT_TRUE(runUntil([&] { return !shots.empty(); }, 1));
    EXPECT_NEAR(shots[0].angle, -90, 0.01) << "it doesn't fire at its prey, which is below it";
    // The muzzle keeps its distance from the centre but swings round to the prey. That distance is
    // about 0.51 widths, so the shot starts about 30.6 below the centre.
    EXPECT_NEAR(shots[0].pos.y, hunter->getPos().y + muzzle.getR() * width, 0.01)
        << "the shot doesn't start on the side of the prey";
}

// The prey is at exactly 200, so 199 must not be enough and 201 must be. This range therefore runs
// from centre to centre, unlike the reach, which allows for the sizes.
TEST_F(Hunter, HoldsFireUntilItsPreyIsInRange)
{
    arm();
    addPrey({200, 1000});
    addHunter();
    attack->setMaxShootDist(199);
    run(1);
    EXPECT_TRUE(shots.empty()) << "it fires at prey that is out of range";
    attack->setMaxShootDist(201);
    run(1);
    EXPECT_FALSE(shots.empty()) << "it doesn't fire at prey that is in range";
}

// A script may misspell the name of a shot.
TEST_F(Hunter, WithAnUnknownShotDoesNotFire)
{
    arm();
    attack->setShot("unheard of");
    addPrey({200, 1000});
    // The search for pictures looks up the shot by name as well, so it too has to cope with a name
    // that has no definition.
    addHunter()->setNeededImages(); // asks for the pictures of the shot
    run(1);
    EXPECT_TRUE(shots.empty());
}

// Each kind needs the pictures of the other, so the search for them must end by itself.
TEST_F(Hunter, CanFireAKindThatFiresHunters)
{
    const auto spit = aimedAt<ControllerAttack>("prey");
    spit->setShot("hunter");
    attack->setShot("spitter");
    ElementEntityDefs::instance().addDef(make("spitter", 60, {spit}));
    ElementEntityDefs::instance().addDef(make("hunter", 60, {attack}));
    // There is nothing to compare afterwards: the test passes if this call returns.
    ElementEntityDefs::instance().getDef("hunter")->setNeededImages();
}

// If they kept each other alive, they would use up memory for ever.
TEST_F(Hunter, TwoThatChaseEachOtherAreFreedWithTheirLevel)
{
    // Both are called prey and hunt prey, so each becomes the target of the other. The test holds
    // them weakly, or it would keep them alive itself.
    const std::weak_ptr one = add(make("prey", 50, {attack}), {0, 1000});
    const std::weak_ptr other = add(one.lock()->cloneEntity(), {200, 1000});
    run(0.3);
    ASSERT_TRUE(one.lock()->isAttackingEntity(other.lock().get()));
    ASSERT_TRUE(other.lock()->isAttackingEntity(one.lock().get()));

    // The test still owns `attack` after the level is gone, so a controller that owned its target
    // would show up here too.
    pond.reset();
    EXPECT_TRUE(one.expired());
    EXPECT_TRUE(other.expired());
}

using Prey = Sea;

// The threat has no controllers and stays where it is. With radii of 50 and 20 and centres 100
// apart, the gap starts at 30 and has to grow beyond the reach of the controller.
TEST_F(Prey, FleesUntilTheThreatIsOutOfReach)
{
    const Entity threat = add(make("hunter", 100), {100, 1000});
    const auto evade = aimedAt<ControllerEvade>("hunter");
    const Entity prey = add(make("prey", 40, {evade}), {0, 1000});
    run(10);
    const double gap = distance(prey, threat->getPos()) - threat->getRadius() - prey->getRadius();
    EXPECT_GT(gap, evade->getAffectDist()) << "it stays within reach";
    EXPECT_LT(prey->getPos().x, 0) << "it flees past the threat";
    EXPECT_NEAR(prey->getPos().y, 1000, 30) << "it doesn't flee straight away from the threat";
    EXPECT_EQ(evade->getPriority(), 0) << "it still wants to flee";
    EXPECT_LT(prey->getVel().getR(), 5) << "it doesn't come to rest";
}

TEST_F(Prey, StopsSteeringAtOnceWhenTheThreatIsGone)
{
    Entity threat = add(make("hunter", 100), {-100, 1000});
    const auto evade = aimedAt<ControllerEvade>("hunter");
    const Entity prey = add(make("prey", 40, {evade}), {0, 1000});
    run(0.3);
    ASSERT_GT(evade->getPriority(), 0);

    // Gives up the test's own pointer in the same call, so that the threat isn't kept alive by the
    // test. The priority is then asked for without a step in between, as it has to drop at once.
    engine().removeElement(std::exchange(threat, nullptr));
    EXPECT_EQ(evade->getPriority(), 0) << "it wants to flee from one that is gone";
    step(); // takes up the last push
    const double speed = prey->getVel().getR();
    step();
    EXPECT_LT(prey->getVel().getR(), speed) << "it goes on speeding up";
}

class Cruiser : public Sea {
protected:
    const std::shared_ptr<ControllerContinueDirection> cruise =
        std::make_shared<ControllerContinueDirection>();
    const std::shared_ptr<ControllerAvoid> avoid = aimedAt<ControllerAvoid>("rock");
};

// With horizontal movement only, the nearer side wins: 89 goes to 0, 100 goes to 180, and 300 goes
// to 0, because it is 60 away from 0 but 120 from 180.
TEST_F(Cruiser, KeepsItsDirectionOrTheNearerHorizontalOne)
{
    const struct {
        double angle;
        bool horizontal;
        double heading;
    } cases[] = {{40, false, 40}, {89, true, 0}, {100, true, 180}, {300, true, 0}};
    double y = 0;
    for (const auto& c : cases) {
        cruise->setOnlyHorizontalMovement(c.horizontal);
        // Each fish gets a copy of the controller, made after the setting was changed, and a place
        // 1500 below the last one, so that the cases don't affect each other.
        const Entity fish = add(make("cod", 40, {cruise->clone()}), {0, y += 1500}, c.angle);
        run(4);
        EXPECT_NEAR(BGUI::angleDifference(fish->getVel().getTheta(), c.heading), 0, 5) << c.angle;
        // The top speed is given in widths of the creature, and this one is 40 wide.
        EXPECT_NEAR(fish->getVel().getR(), cruise->getMaxSpeed() * 40, 5) << c.angle;
    }
}

// The centre of the rock is 10 below the path, so the shorter way round is above it, where y is
// smaller. The contact is checked during the whole run, since a brief touch would not show at the
// end.
TEST_F(Cruiser, SwervesAroundASmallObstacleWithoutTouchingIt)
{
    const Entity rock = add(make("rock", 50), {300, 1010});
    const Entity fish = add(make("cod", 50, {cruise, avoid}), {0, 1000});
    run(8, [&] { ASSERT_FALSE(fish->isContactingElement(rock.get())); });
    EXPECT_GT(distance(fish, {0, 1000}), 400) << "it doesn't get past the rock";
    EXPECT_LT(fish->getPos().y, 1000) << "it takes the longer way, below the rock";
}

TEST_F(Cruiser, NeverSticksInTheCornersOfATank)
{
    // The walls are 1000 wide and their centres 750 from the middle, so they leave a tank of 500
    // by 500.
    for (const Vector2d side : {Vector2d(1, 0), {-1, 0}, {0, 1}, {0, -1}})
        addWall(Vector2d(0, 2000) + side * 750, 1000);
    const Entity fish = add(make("cod", 50, {cruise, avoid}), {0, 2000}, 45);

    for (int i = 0; i < 10; ++i) {
        const Vector2d start = fish->getPos();
        EXPECT_TRUE(runUntil([&] { return distance(fish, start) > 150; }, 8)) << "it sticks";
        // Lets the fish swim on between the checks, so that they start from different places in
        // the tank.
        run(3);
    }
}

TEST_F(Cruiser, BacksAwayForAWhileWhenItMakesNoHeadway)
{
    struct Open : ControllerAvoid { // lets the test see when it backs away
        using ControllerAvoid::isRetreating;
    };
    const auto careful = aimedAt<Open>("rock");
    // The face of the wall is at x = 60 and the nose of the fish at 25. It therefore starts close
    // to the wall, and without acceleration it can't get away.
    addWall({560, 1000}, 1000);
    cruise->setAccel(0);
    careful->setAccel(0);
    const Entity fish = add(make("cod", 50, {cruise, careful}), {0, 1000}); // just before the wall
    fish->setMaxAngularVel(0); // so it can neither turn nor flip
    fish->setFlipOnBigAngle(360);
    EXPECT_TRUE(runUntil([&] { return careful->isRetreating(); }, 8)) << "it never gives up";

    // Takes the wall out of sight, so only the memory of having been stuck can keep the fish from
    // resuming its course.
    fish->setBodyTransform({-1000, 1000}, 0); // from here, it doesn't see the wall
    run(1);
    EXPECT_EQ(fish->getActiveController(), careful.get()) << "it goes back to the wall at once";
    EXPECT_TRUE(runUntil([&] { return fish->getActiveController() == cruise.get(); }, 8))
        << "it backs away for ever";
}

// Otherwise a shoal would never get at the plant that it feeds on.
TEST_F(Cruiser, DoesNotAvoidItsOwnKindOnTheWayToAFixedTarget)
{
    for (const bool fixed : {true, false}) {
        // Keeps the two cases 2000 apart, so that the fish of one can't disturb the other.
        const double y = fixed ? 1000 : 3000;
        const Entity plant = make("plant", 50);
        plant->setStaticBody(fixed);
        add(plant, {250, y});
        // The other cod is right in the way to the plant, with a gap of about 20, so it would
        // normally be avoided.
        add(make("cod", 50), {70, y + 5});

        const auto attack = aimedAt<ControllerAttack>("plant");
        const auto avoidCod = aimedAt<ControllerAvoid>("cod");
        attack->setAccel(0);
        add(make("cod", 50, {attack, avoidCod}), {0, y});
        // With the drifting plant the priority has to rise within 2 seconds; with the fixed one
        // the wait has to run out without that.
        EXPECT_EQ(runUntil([&] { return avoidCod->getPriority() > 0; }, 2), !fixed)
            << (fixed ? "it avoids its own kind before a plant that stands still"
                      : "it doesn't avoid its own kind before a plant that drifts");
    }
}

TEST_F(Cruiser, AFlyerPullsUpBeforeTheWater)
{
    const Entity bird = make("bird", 50, {cruise, std::make_shared<ControllerAvoidWater>()});
    bird->setNoGravity(true);
    // An angle of 320 is 40 degrees below the horizontal, so the bird heads for the water from a
    // height of 300.
    add(bird, {0, -300}, 320);
    // Runs during both stretches of time, because a short dip would not show at the end.
    const auto expectDry = [&] { ASSERT_LT(bird->getPos().y, 0); };
    run(5, expectDry);
    EXPECT_GT(distance(bird, {0, -300}), 400) << "it doesn't fly on"; // later it may turn back
    run(5, expectDry);
}

// Starts 60 below the surface. The bird is 50 wide, so at y = -50 it is clear of the water and not
// just touching it.
TEST_F(Cruiser, AFlyerThatIsInTheWaterClimbsOut)
{
    const Entity bird = make("bird", 50, {cruise, std::make_shared<ControllerAvoidWater>()});
    bird->setNoGravity(true);
    add(bird, {0, 60});
    EXPECT_TRUE(runUntil([&] { return bird->getPos().y < -50; }, 8));
}

}
