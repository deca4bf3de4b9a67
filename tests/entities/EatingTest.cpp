/*
 * Checks what eating, being hit, dying and leaving the level do to creatures. Most tests put
 * creatures into a pond, start a meal by contact or by calling eatEntity directly, let time pass,
 * and compare areas, positions and particles. The host stands for the play around them: it records
 * meals, hits and the shared size, and holds settings such as the damage multiplier. The last
 * argument of pond.add is a width, and the creatures used here have its square as their area, so a
 * width of 100 means an area of 10000.
 */
#include "EntityTest.h"

#include "core/math/Angles.h"
#include "effects/particles/AirParticle.h"
#include "effects/particles/BloodParticleEngine.h"
#include "entities/look/EntityColourModifier.h"
#include "profile/Options.h"

namespace {

class EatingTest : public EntityTest {
protected:
    // The play window does this.
    void updateParticles(double seconds)
    {
        for (double time = 0; time < seconds; time += dt) {
            host.particles.update();
            host.additiveParticles.update();
        }
    }

    // Blood and air bubbles are not in this sum, because the waves own their engines. Tests that
    // need those ask the waves.
    int countParticles() const
    {
        return host.particles.getNumActive() + host.additiveParticles.getNumActive();
    }

    // Floods the pond and returns what bleeds in it.
    BloodParticleEngine& floodForBlood()
    {
        // The engine is looked up by a position in the water and dereferenced unchecked, so the
        // pond has to be flooded and its visuals activated first.
        pond.flood();
        pond.waves().activateVisuals();
        Options::instance().setBloodOn(true);
        return *pond.waves().getBloodParticleEngine(deep);
    }

    // The y axis points down, so this is below the middle of the pond.
    const Vector2d deep = {0, 500};
};

}

TEST_F(EatingTest, PreyAtTheMouthIsEatenAndItsEaterGrows)
{
    const Entity player = pond.add(*shark(), {}, 100);
    const Entity fish = pond.add(*ball(), {85, 10}, 40);
    pond.step();
    EXPECT_TRUE(fish->getBeingEaten() && fish->isDead() && fish->getRemoveFromEngine());
    // The body goes at once, while the creature itself lives on to shrink in the throat.
    EXPECT_EQ(fish->getB2Body(), nullptr) << "others still collide with it";
    EXPECT_EQ(host.meals, 1);
    EXPECT_GT(player->getActualArea(), 100 * 100);
    EXPECT_EQ(host.tracker, player->getActualArea())
        << "the meal doesn't count for the size that two players reach together";
}

TEST_F(EatingTest, AMealGivesBoostPower)
{
    const Entity player = pond.add(*shark(), {}, 100);
    const TestController& controller = control(*player);
    player->eatEntity(pond.add(*ball(), {}, 40));
    EXPECT_GT(controller.boost, 0);
}

TEST_F(EatingTest, PreyShrinksOnItsWayToTheStomachAndIsGone)
{
    const Entity player = pond.add(*shark(), {}, 100);
    const Entity fish = pond.add(*ball(), {85, 10}, 40);
    player->eatEntity(fish);
    wait(0.1);
    EXPECT_LT(fish->getDisplayArea(), 40 * 40) << "it doesn't shrink";
    EXPECT_LT(fish->getPos().x, 85) << "it stays at the mouth";
    wait(1);
    // The eater keeps a list of what it is swallowing, and prey leaves the list when it has
    // arrived.
    EXPECT_FALSE(player->eatenExists(fish)) << "it stays in the throat";
}

TEST_F(EatingTest, TheMouthOpensForAMealAndClosesAfterIt)
{
    const Entity player = pond.add(*shark(), {}, 100);
    player->eatEntity(pond.add(*ball(), {85, 10}, 40));
    EXPECT_EQ(player->getBiggestEatingArea(), 40 * 40);
    wait(1);
    EXPECT_EQ(player->getBiggestEatingArea(), 0);
}

TEST_F(EatingTest, AMealGoesOnInTheNextSubLevelAtItsScale)
{
    const Entity before = pond.add(*shark(), {}, 100);
    const Entity after = pond.add(*shark(), {0, 500}, 50);
    before->eatEntity(pond.add(*ball(), {85, 10}, 40));
    // The scale is one of lengths, so the area shrinks by its square: 1600 * 0.5 * 0.5 = 400. The
    // new eater has only this area and no prey of its own, yet its mouth has to close again.
    after->copyTransferEatingArea(*before, 0.5);
    EXPECT_EQ(after->getBiggestEatingArea(), 20 * 20) << "the mouth opens for another size";
    wait(1);
    EXPECT_EQ(after->getBiggestEatingArea(), 0) << "the mouth stays open";
}

TEST_F(EatingTest, PreyCrumblesInItsOwnColourAndTheCrumbsSoonVanish)
{
    const Entity kind = ball();
    addBox(kind->getHelperArrowShapes(), {-0.5, -0.5, 0.5, 0.5});
    // Crumbs start from the rounded outline. Reading a geometry file would make it, but this kind
    // is built by hand and needs the call after its box is added.
    kind->createRoundedHelperArrowShapes();
    // There is no blue in this colour, so blue in any crumb gives away a wrong tint.
    kind->setEffectColour({1, 0.5f, 0, 1});
    pond.add(*shark(), {}, 100)->eatEntity(pond.add(*kind, {85, 10}, 40));
    wait(0.5);
    EXPECT_GT(host.particles.getNumActive(), 0) << "there are no crumbs";
    host.particles.forEachActive(
        [](const Particle& crumb) { EXPECT_EQ(crumb.colour.b, 0) << "in another colour"; });
    updateParticles(2);
    EXPECT_EQ(countParticles(), 0) << "the crumbs stay";
}

TEST_F(EatingTest, LongPreyGoesInWithTheNearerEnd)
{
    constexpr double lying = 0.5, standing = 2; // height by width
    const Entity player = pond.add(*shark(), {}, 100);
    // In each case the eel has to turn by 20 degrees to the nearest angle that lays its long side
    // along the throat. That is 0 or 180 for one that is wider than high, and 90 or 270 for one
    // that is higher than wide. The last case starts behind the eater and must end at the same
    // angle as the first.
    const struct {
        double x;
        double aspectRatio;
        double angle;
        double angleInThroat;
    } cases[] = {{85, lying, 20, 0},
                 {85, lying, 160, 180},
                 {85, standing, 70, 90},
                 {85, standing, 290, 270},
                 {-85, lying, 20, 0}};
    for (const auto& c : cases) {
        const Entity eel = pond.add(*ball(), {c.x, 0}, 40);
        eel->setReticleAspectRatio(c.aspectRatio);
        eel->setAngle(c.angle);
        player->eatEntity(eel);
        wait(0.25);
        // The difference is taken on the circle, so 359.5 degrees counts as half a degree away
        // from 0.
        EXPECT_NEAR(BGUI::angleDifference(eel->getAngle(), c.angleInThroat), 0, 1)
            << "it is bent from " << c.angle << " degrees";
    }
}

TEST_F(EatingTest, TheMouthIsAtTheSameHeightWhicheverWayACreatureFaces)
{
    const Entity kind = shark();
    kind->resetShapes();
    // Shape positions are fractions of the width, so at a width of 100 this mouth is at (50, 30).
    // Facing left it must be at (-50, 30). A creature that was merely rotated by 180 degrees would
    // have it at (-50, -30).
    addCircle(kind->getMouthShapes(), {0.5, 0.3}, 0.1);
    for (const bool facesLeft : {false, true}) {
        const Entity eater = pond.add(*kind, {}, 100);
        if (facesLeft)
            eater->turnToAngleSidescroll(180, 1000, 360);
        // The turn takes time, and the fish may only appear when it is over.
        wait(0.3);
        const Entity fish = pond.add(*ball(), {facesLeft ? -50.0 : 50.0, 30}, 10);
        pond.step(2);
        EXPECT_TRUE(fish->getBeingEaten()) << "facing " << (facesLeft ? "left" : "right");
        // Both eaters are put in the same place, so the first must be gone before the second is
        // tested.
        eater->removeSelf();
    }
}

TEST_F(EatingTest, AnEaterThatTurnsRoundSwallowsFaster)
{
    const Entity player = pond.add(*shark(), {}, 100);
    // One prey is already in the throat when the turn begins and the other enters during it, and
    // the steps run until both are gone. The cap of 1000 ends the loop if one is never swallowed.
    const auto countStepsOfAMeal = [&](bool turns) {
        const Entity before = pond.add(*ball(), {500, 0}, 40);
        const Entity during = pond.add(*ball(), {500, 0}, 40);
        player->eatEntity(before);
        if (turns)
            player->turnToAngleSidescroll(170, 1000, 360);
        player->eatEntity(during);
        int steps = 0;
        for (; steps < 1000 && (player->eatenExists(before) || player->eatenExists(during));
             ++steps)
            pond.step();
        return steps;
    };
    // This has to be measured first, because the other call leaves the player turned.
    const int usual = countStepsOfAMeal(false);
    EXPECT_LT(countStepsOfAMeal(true), usual);
}

TEST_F(EatingTest, TheDrawnSizeOvershootsAndSettles)
{
    const Entity player = pond.add(*shark(), {}, 100);
    player->eatEntity(pond.add(*ball(), {500, 0}, 80));

    double largest = 0;
    for (int i = 0; i < 100; ++i) {
        pond.step();
        largest = std::max(largest, player->getDisplayArea());
    }
    EXPECT_GT(largest, 1.05 * player->getActualArea()) << "no throb shows that it has grown";
    // The drawn area must have come to rest within the 100 steps above, as the comparison allows
    // only rounding errors.
    EXPECT_DOUBLE_EQ(player->getDisplayArea(), player->getActualArea());
}

// Only the players' creatures can grow.
TEST_F(EatingTest, MealsMakePlayersGrowUntilShortlyAboveTheTargetArea)
{
    constexpr double startArea = 100 * 100;
    // Each call uses a fresh eater of area 10000 and a meal of area 8100. The area is read without
    // a step in between, so growth has to happen in eatEntity itself, while the drawn size follows
    // later.
    const auto areaAfterAMeal = [&](double nourishment, bool canGrow = true) {
        const Entity eater = pond.add(*shark(), {}, 100);
        eater->setGrowEat(canGrow);
        const Entity meal = pond.add(*ball(), {}, 90);
        meal->setEaterGrowthMultiplier(nourishment);
        eater->eatEntity(meal);
        return eater->getActualArea();
    };
    EXPECT_GT(areaAfterAMeal(2), areaAfterAMeal(1)) << "nourishing prey gives no more";
    EXPECT_EQ(areaAfterAMeal(1, false), startArea) << "one that can't grow does";

    pond.level.triggerArea = startArea;
    // The same rich meal is tried twice: the result has to be above 10000 but below 20000, so
    // growth is cut off near the target and not exactly at it.
    EXPECT_GT(areaAfterAMeal(20), startArea) << "it doesn't get above the target area";
    EXPECT_LT(areaAfterAMeal(20), 2 * startArea) << "it grows far above the target area";
    pond.level.triggerArea = startArea / 2; // a level with another goal doesn't end at this size
    EXPECT_GE(areaAfterAMeal(1), startArea) << "a meal makes it smaller";
}

TEST_F(EatingTest, AScriptCanKeepPlayersFromEating)
{
    const Entity player = pond.add(*shark(), {}, 100);
    const Entity fish = pond.add(*ball(), {}, 10);
    host.playersMayNotEat = true;
    player->eatEntity(fish);
    EXPECT_FALSE(fish->isDead());
}

TEST_F(EatingTest, NothingIsEatenTwiceOrEatsItselfOrItsEater)
{
    const Entity player = pond.add(*shark(), {}, 100);
    const Entity fish = pond.add(*ball(), {}, 10);
    // Only the second of these four calls is a meal. The last one is made by a fish that has
    // already been eaten.
    player->eatEntity(player);
    player->eatEntity(fish);
    player->eatEntity(fish);
    fish->eatEntity(player);
    EXPECT_EQ(host.meals, 1);
    EXPECT_FALSE(player->isDead());
}

TEST_F(EatingTest, BeingEatenCountsAsAHitThatTakesAllOfAPlayer)
{
    pond.add(*ball(), {}, 300)->eatEntity(pond.add(*shark(), {}, 100));
    // A hit is reported as a share of the victim's size, so 1 is all of it, and it must be
    // reported just once.
    EXPECT_EQ(host.hits, std::vector{1.0});
}

TEST_F(EatingTest, APlayerWhoGrowsWhileTouchingAFishCanEatIt)
{
    const Entity player = pond.add(*shark(), {}, 100);
    const Entity fish = pond.add(*ball(), {125, 0}, 110);
    pond.step(5);
    ASSERT_FALSE(fish->isDead());

    // The fish has an area of 110 * 110 = 12100 against the player's 10000, so the first touch is
    // no meal. At 1.03 * 12100 = 12463 the player is only just larger, and the fish must be eaten
    // although the two never parted.
    player->setActualArea(1.03 * fish->getActualArea());
    pond.step(2);
    EXPECT_TRUE(fish->getBeingEaten());
}

TEST_F(EatingTest, PreyOutlivesAnEaterThatIsGone)
{
    Entity eater = ball();
    const Entity fish = pond.add(*ball(), {}, 40);
    eater->eatEntity(fish);
    // This gives up the test's hold on the eater, which was never in the pond. The fish is then
    // updated directly and must not depend on its eater to go on shrinking.
    eater.reset();
    fish->update();
    EXPECT_LT(fish->getDisplayArea(), 40 * 40) << "it doesn't go on shrinking";
}

// Scripts can give a creature this ability.
TEST_F(EatingTest, AMealTintsTheEaterForAWhile)
{
    const Entity player = pond.add(*shark(), {}, 100);
    player->createEntityColourModifier();
    const Entity fish = pond.add(*ball(), {}, 60);
    fish->setEffectColour({1, 0, 0.5f, 1});
    player->eatEntity(fish);

    wait(1);
    // The fish's colour has no green, so a low green value shows the tint.
    EXPECT_LT(player->getColour().g, 0.5) << "it doesn't take the fish's colour";
    wait(5);
    EXPECT_EQ(player->getColour(), BGUI::Colour()) << "it keeps the fish's colour";
}

namespace {

class DamageTest : public EatingTest {
protected:
    // A player can't be hit below its starting size, so it is first made four times as large to
    // have something to lose. The members are initialised before this body, with the width of 100
    // that startArea is the square of.
    DamageTest()
    {
        player->setActualArea(4 * startArea);
        mine->setFracDamage(0.1);
    }

    static constexpr double startArea = 100 * 100;
    const Entity player = pond.add(*shark(), {}, 100);
    const Entity mine = ball();
};

}

TEST_F(DamageTest, AfterAHitAPlayerIsSafeForAMoment)
{
    mine->damageEntity(*player);
    const double area = player->getActualArea();
    EXPECT_LT(area, 4 * startArea) << "the hit does no harm";
    // The second hit comes 0.8 seconds after the first and the third 2.8 seconds after it, so the
    // safe time has to end between the two.
    wait(0.8);
    mine->damageEntity(*player);
    EXPECT_EQ(player->getActualArea(), area) << "the next hit comes at once";
    wait(2);
    mine->damageEntity(*player);
    EXPECT_LT(player->getActualArea(), area) << "the player stays safe";
}

TEST_F(DamageTest, NoHitMakesAPlayerSmallerThanAtTheStart)
{
    // This is 25 times the player's area of 40000, so the result is the lower limit and not a
    // difference.
    mine->setAbsDamage(100 * startArea);
    mine->damageEntity(*player);
    EXPECT_EQ(player->getActualArea(), startArea);
}

// The more a hit takes, the stronger the screen flashes red.
TEST_F(DamageTest, PlayIsToldWhatShareAHitTook)
{
    mine->damageEntity(*player);
    ASSERT_EQ(host.hits.size(), 1u);
    // The share refers to the area before the hit. If 36000 of the 40000 were left, it would be
    // 0.1.
    EXPECT_DOUBLE_EQ(host.hits[0], 1 - player->getActualArea() / (4 * startArea));
}

// The larger of two players is never smaller than a single one with the meals and hits of both would be.
TEST_F(DamageTest, AHitCountsForTheSizeThatTwoPlayersReachTogether)
{
    const double before = host.tracker;
    mine->damageEntity(*player);
    EXPECT_LT(host.tracker, before);
}

TEST_F(DamageTest, AHarderGameHurtsMore)
{
    const double usual = mine->getDamageAmount(startArea);
    host.damageMult = 2;
    EXPECT_GT(mine->getDamageAmount(startArea), usual);
}

TEST_F(DamageTest, AHitNeverEnlargesACopyThatIsSmallerThanItsOriginal)
{
    // The original started with an area of 10000 and this copy has 2500. If the original's start
    // were the lower limit for the copy as well, a hit would raise it to 10000.
    const Entity copy = pond.add(*player, {500, 0}, 50);
    mine->damageEntity(*copy);
    EXPECT_LE(copy->getActualArea(), 50 * 50);
}

TEST_F(DamageTest, ALargerAttackerTakesALargerShareWithinLimits)
{
    constexpr double area = 1000;
    const Entity ray = ball();
    ray->setActualArea(area);
    ray->setFracDamageMin(0.1, 1); // of one that is as large as itself
    ray->setFracDamageMax(0.5, 4); // of one that is a quarter as large
    // The argument says how many times smaller the victim's area is. Between the limits the share
    // rises evenly with it: at 2.5, halfway from 1 to 4, it is 0.1 + 0.4 / 2 = 0.3. Below 1 and
    // above 4 it stays at the nearer limit, and a victim of area 0 counts as the upper one.
    const auto shareOf = [&](double timesSmaller) {
        return ray->getFracDamage(area / timesSmaller);
    };
    EXPECT_NEAR(shareOf(0.2), 0.1, 1e-12);
    EXPECT_NEAR(shareOf(2.5), 0.3, 1e-12) << "it isn't halfway between the limits";
    EXPECT_NEAR(shareOf(100), 0.5, 1e-12);
    EXPECT_NEAR(ray->getFracDamage(0), 0.5, 1e-12) << "of one without a size";
}

TEST_F(EatingTest, WithoutBloodADeathIsShownByBits)
{
    const BloodParticleEngine& blood = floodForBlood();
    const Entity kind = ball();
    kind->setDestroySelfBlood();

    // Flooding for blood has switched it on, so it must be off before the first death. That death
    // comes before the bloody one because drops left over would spoil the count of 0.
    Options::instance().setBloodOn(false);
    pond.add(*kind, deep, 100)->destroySelf();
    EXPECT_EQ(blood.getNumActive(), 0);
    EXPECT_GT(host.particles.getNumActive(), 0) << "nothing shows the death";

    Options::instance().setBloodOn(true);
    pond.add(*kind, deep, 100)->destroySelf();
    EXPECT_GT(blood.getNumActive(), 0);
}

TEST_F(EatingTest, AHitShedsMoreBloodIfThePlayerWantsMore)
{
    BloodParticleEngine& blood = floodForBlood();
    const auto countDropsOfAHit = [&](double amount) {
        Options::instance().setBloodAmount(amount);
        // Without this, the drops of the first hit would be counted again in the second.
        blood.clearActive();
        pond.add(*ball(), deep, 100)->takeDamage(*ball());
        return blood.getNumActive();
    };
    EXPECT_GT(countDropsOfAHit(0.9), countDropsOfAHit(0.3));
}

TEST_F(EatingTest, AHitStrikesSparksAndBloodOnTheSideOfTheAttacker)
{
    const BloodParticleEngine& blood = floodForBlood();
    const Entity victim = pond.add(*ball(), deep, 100);
    victim->takeDamage(*pond.add(*ball(), deep - Vector2d(300, 0), 100));

    // The counts are checked first, since forEachActive finds nothing to object to in an empty
    // engine.
    EXPECT_GT(countParticles(), 0) << "there are no sparks";
    EXPECT_GT(blood.getNumActive(), 0) << "there is no blood";
    const auto expectOnTheLeft = [&](const auto& particle) { EXPECT_LT(particle.pos.x, deep.x); };
    host.particles.forEachActive(expectOnTheLeft);
    host.additiveParticles.forEachActive(expectOnTheLeft);
    blood.forEachActive(expectOnTheLeft);
}

namespace {

class ExplosionTest : public EatingTest {
protected:
    // The mine is made here and not in an initialiser because the pond has to be flooded before.
    // No step has run yet, so calcUnderwater must be called by hand before destroySelf, which then
    // makes the bubbles.
    ExplosionTest()
    {
        pond.flood();
        pond.waves().activateVisuals();
        mine = pond.add(*ball(), deep, 300);
        mine->setDestroySelfExplosion();
        mine->calcUnderwater();
        mine->destroySelf();
    }

    Entity mine;
};

}

TEST_F(ExplosionTest, MakesSmokeFireAndBubblesUnderWater)
{
    EXPECT_GT(host.particles.getNumActive(), 0) << "there is no smoke";
    EXPECT_GT(host.additiveParticles.getNumActive(), 0) << "there is no fire";
    EXPECT_GT(pond.waves().getAirParticleEngine(deep)->getNumActive(), 0) << "there are no bubbles";
}

TEST_F(ExplosionTest, HappensOnce)
{
    // The constructor has already set off the explosion, so a second destroySelf must add nothing
    // to it.
    const int before = countParticles();
    mine->destroySelf();
    EXPECT_EQ(countParticles(), before);
}

TEST_F(ExplosionTest, SoonClearsTheView)
{
    updateParticles(4);
    EXPECT_EQ(countParticles(), 0);
}

TEST_F(EatingTest, AShotEndsWithItsLife)
{
    const Entity shot = pond.add(*ball(), {}, 10);
    shot->setLifeLength(1);
    wait(0.9);
    EXPECT_FALSE(shot->isDead());
    wait(0.2);
    EXPECT_TRUE(shot->isDead() && !shot->getB2Body());
}

TEST_F(EatingTest, WhoeverStaysOutsideTheLevelIsRemovedExceptPlayers)
{
    // Half of a width of 100 is 50, so a centre 100 beyond the edge puts the stray wholly outside,
    // while a centre on the edge leaves the other half inside.
    const double edge = pond.level.edges.right;
    const Entity stray = pond.add(*ball(), {edge + 100, 0}, 100);
    const Entity onTheEdge = pond.add(*ball(), {-edge, 0}, 100);
    const Entity player = pond.add(*shark(), {0, edge + 100}, 100);
    wait(20);
    EXPECT_TRUE(stray->isDead() && stray->getRemoveFromEngine());
    EXPECT_FALSE(onTheEdge->isDead());
    EXPECT_FALSE(player->isDead());
}

// Only whoever is outside for long without a break is removed.
TEST_F(EatingTest, WhoeverLeapsOutOfTheLevelMayComeBack)
{
    const Vector2d aboveTheLevel = {0, pond.level.edges.top - 100};
    const Entity fish = pond.add(*ball(), {}, 100);
    // The ten leaps add up to 20 seconds outside, as long as the wait that removes the stray in
    // the test above, but each lasts only 2. A single step inside has to start the count again.
    for (int leap = 0; leap < 10; ++leap) {
        fish->setBodyTransform(aboveTheLevel, 0);
        wait(2);
        fish->setBodyTransform({}, 0);
        pond.step();
    }
    EXPECT_FALSE(fish->isDead()) << "it is removed for many short leaps";
}
