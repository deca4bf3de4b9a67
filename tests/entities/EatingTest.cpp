#include "EntityTest.h"

#include "core/math/Angles.h"
#include "effects/particles/AirParticle.h"
#include "effects/particles/BloodParticleEngine.h"
#include "entities/look/EntityColourModifier.h"
#include "profile/Options.h"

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
};

TEST_F(EatingTest, PreyAtTheMouthIsSwallowedAndTheEaterGrows)
{
    const Entity player = pond.add(*shark(), {}, 100);
    const TestController& controller = control(*player);
    const Entity kind = ball();
    addBox(kind->getHelperArrowShapes(), {-0.5, -0.5, 0.5, 0.5});
    kind->createRoundedHelperArrowShapes();
    const Entity fish = pond.add(*kind, {85, 10}, 40);

    pond.step();
    EXPECT_TRUE(fish->getBeingEaten() && fish->isDead() && fish->getRemoveFromEngine());
    EXPECT_EQ(fish->getB2Body(), nullptr);
    EXPECT_DOUBLE_EQ(player->getActualArea(), 10800);
    EXPECT_DOUBLE_EQ(host.tracker, 10800);
    EXPECT_DOUBLE_EQ(controller.boost, 0.25 * 1600 / 10800);
    EXPECT_EQ(host.meals, 1);
    EXPECT_DOUBLE_EQ(player->getBiggestEatingArea(), 1600);
    const Entity smallerSelf = pond.add(*shark(), {0, 500}, 50); // as after the move to a sub-level
    smallerSelf->copyTransferEatingArea(*player, 0.5);
    EXPECT_DOUBLE_EQ(smallerSelf->getBiggestEatingArea(), 400);

    pond.step(9); // 0.16 of the 0.3 seconds: it has lined up with the throat
    const double left = 1 - 0.16 / 0.3;
    EXPECT_NEAR(fish->getDisplayArea(), 1600 * left, 1e-6);
    expectNear(fish->getPos(), {85 * left, 0}, 1e-3);
    EXPECT_EQ(player->getBiggestEatingArea(), 0);
    EXPECT_EQ(smallerSelf->getBiggestEatingArea(), 0);
    const int bits = host.particles.getNumActive() + host.additiveParticles.getNumActive();
    EXPECT_NEAR(bits, 50, 10);

    pond.step(9);
    EXPECT_FALSE(player->eatenExists(fish));
    EXPECT_EQ(host.particles.getNumActive() + host.additiveParticles.getNumActive(), bits);
    EXPECT_NEAR(player->getWidth(), std::sqrt(10800), 1e-3);
}

TEST_F(EatingTest, PreyCrumblesInItsOwnColourAndTheCrumbsSoonVanish)
{
    const Entity kind = ball();
    addBox(kind->getHelperArrowShapes(), {-0.5, -0.5, 0.5, 0.5});
    kind->createRoundedHelperArrowShapes();
    kind->setEffectColour({1, 0.5f, 0, 1});
    pond.add(*shark(), {}, 100)->eatEntity(pond.add(*kind, {85, 10}, 40));
    pond.step(10);

    double outwards = 0;
    host.particles.forEachActive([&](const Particle& crumb) {
        EXPECT_LT(crumb.vel.getR(), 5 * 40) << "slow enough to be seen";
        EXPECT_LT(crumb.size, 40 / 2) << "smaller than the fish";
        EXPECT_EQ(crumb.colour.b, 0) << "in the fish's colour";
        outwards += crumb.pos.x * crumb.vel.x + crumb.pos.y * crumb.vel.y;
    });
    EXPECT_GT(outwards, 0) << "they fly apart";
    updateParticles(0.2);
    EXPECT_GT(host.particles.getNumActive(), 0) << "long enough to be seen";
    updateParticles(1.5);
    EXPECT_EQ(host.particles.getNumActive() + host.additiveParticles.getNumActive(), 0);
}

TEST_F(EatingTest, LongPreyGoesInWithTheNearerEnd)
{
    const Entity player = pond.add(*shark(), {}, 100);
    const struct {
        double x;
        double aspectRatio;
        double angle;
        double angleInThroat;
    } cases[] = {{85, 0.5, 20, 0},
                 {85, 0.5, 160, 180},
                 {85, 2, 70, 90},
                 {85, 2, 290, 270},
                 {-85, 0.5, 20, 0}};
    for (const auto& c : cases) {
        const Entity eel = pond.add(*ball(), {c.x, 0}, 40);
        eel->setReticleAspectRatio(c.aspectRatio);
        eel->setAngle(c.angle);
        player->eatEntity(eel);
        pond.step(12);
        EXPECT_NEAR(BGUI::angleDifference(eel->getAngle(), c.angleInThroat), 0, 1) << c.angle;
    }
}

TEST_F(EatingTest, TheMouthIsAtTheSameHeightWhicheverWayACreatureFaces)
{
    const Entity kind = shark();
    kind->resetShapes();
    addCircle(kind->getMouthShapes(), {0.5, 0.3}, 0.1);
    for (const bool facesLeft : {false, true}) {
        kind->setAngle(facesLeft ? 180 : 0);
        kind->setFlipY(facesLeft);
        const Entity eater = pond.add(*kind, {}, 100);
        const Entity fish = pond.add(*ball(), {facesLeft ? -50.0 : 50.0, 30}, 10);
        pond.step(2);
        EXPECT_TRUE(fish->getBeingEaten()) << facesLeft;
        eater->removeSelf();
    }
}

TEST_F(EatingTest, AnEaterThatTurnsRoundSwallowsFaster)
{
    const Entity player = pond.add(*shark(), {}, 100);
    for (const bool turns : {false, true}) {
        const Entity before = pond.add(*ball(), {500, 0}, 40);
        const Entity during = pond.add(*ball(), {500, 0}, 40);
        player->eatEntity(before);
        if (turns)
            player->turnToAngleSidescroll(170, 1000, 360);
        player->eatEntity(during);
        wait(0.2);
        EXPECT_EQ(player->eatenExists(before), !turns);
        EXPECT_EQ(player->eatenExists(during), !turns);
        wait(0.5);
    }
}

TEST_F(EatingTest, TheDrawnSizeOvershootsAndSettles)
{
    const Entity player = pond.add(*shark(), {}, 100);
    player->eatEntity(pond.add(*ball(), {500, 0}, 80));

    double largest = 0;
    for (int i = 0; i < 60; ++i) {
        pond.step();
        largest = std::max(largest, player->getDisplayArea());
    }
    EXPECT_DOUBLE_EQ(largest, 13200 + 3200);
    EXPECT_DOUBLE_EQ(player->getDisplayArea(), 13200);
}

TEST_F(EatingTest, GrowthFollowsTheMealAndStopsShortlyAboveTheTargetArea)
{
    struct Case {
        double targetArea;
        double multiplier;
        bool grows;
        double expected;
    };
    for (const Case& c : {Case{100000, 1, true, 14050},
                          {100000, 2, true, 18100},
                          {10000, 1, true, 12500},
                          {0, 1, true, 14050},
                          {100000, 1, false, 10000}}) {
        pond.level.triggerArea = c.targetArea;
        const Entity player = pond.add(*shark(), {}, 100);
        player->setGrowEat(c.grows);
        const Entity meal = pond.add(*ball(), {}, 90);
        meal->setEaterGrowthMultiplier(c.multiplier);
        player->eatEntity(meal);
        EXPECT_DOUBLE_EQ(player->getActualArea(), c.expected);
    }
}

TEST_F(EatingTest, NothingIsEatenTwiceOrAgainstTheWillOfAScript)
{
    const Entity player = pond.add(*shark(), {}, 100);
    const Entity fish = pond.add(*ball(), {}, 10);

    host.playersMayNotEat = true;
    player->eatEntity(fish);
    EXPECT_FALSE(fish->isDead());

    host.playersMayNotEat = false;
    player->eatEntity(player);
    player->eatEntity(fish);
    player->eatEntity(fish);
    fish->eatEntity(player);
    EXPECT_EQ(host.meals, 1);
    EXPECT_FALSE(player->isDead());

    pond.add(*ball(), {}, 300)->eatEntity(player);
    EXPECT_EQ(host.hits, std::vector{1.0}) << "being eaten is the hardest hit";
}

TEST_F(EatingTest, APlayerWhoGrowsWhileTouchingAFishCanEatIt)
{
    const Entity player = pond.add(*shark(), {}, 100);
    const Entity fish = pond.add(*ball(), {125, 0}, 110);
    pond.step(5);
    ASSERT_FALSE(fish->isDead());

    player->setActualArea(12500);
    pond.step(2);
    EXPECT_TRUE(fish->getBeingEaten());
}

TEST_F(EatingTest, PreyOutlivesAnEaterThatIsGone)
{
    Entity eater = ball();
    const Entity fish = pond.add(*ball(), {}, 40);
    eater->eatEntity(fish);
    eater.reset();
    fish->update();
    EXPECT_LT(fish->getDisplayArea(), 1600);
}

TEST_F(EatingTest, AMealTintsTheEaterForAWhile)
{
    const Entity player = pond.add(*shark(), {}, 100);
    player->createEntityColourModifier();
    const Entity fish = pond.add(*ball(), {}, 60);
    fish->setEffectColour({1, 0, 0.5f, 1});
    player->eatEntity(fish);

    wait(1);
    EXPECT_EQ(player->getColour(), BGUI::Colour(1, 0, 0.5f, 1));
    wait(1);
    EXPECT_NEAR(player->getColour().g, 1 - 1.08 * 0.5, 0.03);
    wait(0.6);
    EXPECT_EQ(player->getColour(), BGUI::Colour());
}

TEST_F(EatingTest, DamageComesAtMostEveryOneAndAHalfSecondsAndStopsAtTheInitialArea)
{
    const Entity player = pond.add(*shark(), {}, 100);
    player->setActualArea(20000);
    const Entity mine = ball();
    mine->setFracDamage(0.1);
    mine->setAbsDamage(1000);
    host.damageMult = 2;

    mine->damageEntity(*player);
    EXPECT_DOUBLE_EQ(player->getActualArea(), 14000);
    EXPECT_DOUBLE_EQ(host.tracker, 10000 - 4000);
    wait(1.4);
    mine->damageEntity(*player);
    EXPECT_DOUBLE_EQ(player->getActualArea(), 14000);
    wait(0.2);
    mine->damageEntity(*player);
    EXPECT_DOUBLE_EQ(player->getActualArea(), 10000);
    ASSERT_EQ(host.hits.size(), 2u);
    EXPECT_DOUBLE_EQ(host.hits[0], 0.3);
}

TEST_F(EatingTest, AHitNeverEnlargesACopyThatIsSmallerThanItsOriginal)
{
    const Entity original = pond.add(*ball(), {}, 100);
    const Entity copy = pond.add(*original, {500, 0}, 50);
    const Entity mine = ball();
    mine->setAbsDamage(350);

    mine->damageEntity(*copy);
    EXPECT_LE(copy->getActualArea(), 2500);
}

TEST_F(EatingTest, TheFractionOfDamageFollowsTheRatioOfAreas)
{
    const Entity ray = ball();
    ray->setActualArea(1000);
    ray->setFracDamageMin(0.1, 1);
    ray->setFracDamageMax(0.5, 4);
    for (const auto& [victimArea, fraction] :
         {std::pair{5000.0, 0.1}, {400, 0.3}, {10, 0.5}, {0, 0.5}})
        EXPECT_NEAR(ray->getFracDamage(victimArea), fraction, 1e-12) << victimArea;
}

TEST_F(EatingTest, BloodFollowsThePlayersSetting)
{
    pond.flood();
    pond.waves().activateVisuals();
    const Vector2d deep = {0, 500};
    BloodParticleEngine& blood = *pond.waves().getBloodParticleEngine(deep);
    const auto drops = [&] {
        blood.forEachActive([&](const BloodParticle& drop) {
            EXPECT_LE((drop.pos - deep).getR(), 50);
            EXPECT_LT(drop.vel.getR(), 6 * drop.endSize) << "a cloud, and no spray";
            EXPECT_LE(drop.endSize, 100) << "no larger than who bleeds";
            EXPECT_GT(drop.colour.r, drop.colour.g + drop.colour.b);
        });
        return blood.getNumActive();
    };
    const Entity kind = ball();
    kind->setDestroySelfBlood();

    Options::instance().setBloodOn(false);
    pond.add(*kind, deep, 100)->destroySelf();
    EXPECT_EQ(drops(), 0);
    const int bits = host.particles.getNumActive();
    EXPECT_GT(bits, 0);

    Options::instance().setBloodOn(true);
    pond.add(*kind, deep, 100)->destroySelf();
    const int dropsOfDeath = drops();
    EXPECT_GT(dropsOfDeath, 0);

    Options::instance().setBloodAmount(0.65); // twice the usual
    const Entity shapeless = pond.add(*kind, deep, 100);
    shapeless->resetShapes();
    shapeless->takeDamage(*kind);
    const int allDrops = drops();
    EXPECT_GT(allDrops, 4 * dropsOfDeath);
    int above = 0;
    blood.forEachActive([&](const BloodParticle& drop) { above += drop.pos.y < deep.y - 20; });
    EXPECT_EQ(above, allDrops - dropsOfDeath) << "it bleeds on the side that was hit";
    EXPECT_GT(host.particles.getNumActive() + host.additiveParticles.getNumActive(), bits + 5)
        << "a hit strikes sparks too";
    host.particles.forEachActive([&](const Particle& spark) {
        EXPECT_LE(spark.pos.y, deep.y) << "on the side of the attacker, who is above";
        EXPECT_LT(spark.size, 100 / 3) << "a bit of who was hit";
        EXPECT_LT(spark.vel.getR(), 5 * 100) << "slow enough to be seen";
    });

    for (double time = 0; time < 2; time += dt)
        blood.update();
    EXPECT_EQ(blood.getNumActive(), allDrops) << "the cloud stays for a while";
    blood.forEachActive(
        [](const BloodParticle& drop) { EXPECT_GT(drop.size, 2 * drop.endSize) << "it spreads"; });
}

TEST_F(EatingTest, AnExplosionUnderWaterMakesSmokeFireAndBubblesOnce)
{
    pond.flood();
    pond.waves().activateVisuals();
    const Entity mine = pond.add(*ball(), {0, 500}, 300);
    mine->setDestroySelfExplosion();
    mine->calcUnderwater();

    mine->destroySelf();
    const int clouds = host.particles.getNumActive();
    const int flames = host.additiveParticles.getNumActive();
    EXPECT_TRUE(clouds > 0 && flames > 0);
    mine->destroySelf();
    EXPECT_EQ(host.particles.getNumActive(), clouds) << "it explodes once";
    EXPECT_EQ(host.additiveParticles.getNumActive(), flames);
    double fastestCloud = 0, fastestFlame = 0;
    host.particles.forEachActive([&](const Particle& smoke) {
        fastestCloud = std::max(fastestCloud, smoke.vel.getR());
        EXPECT_NE(smoke.type, ParticleType::drop);
        EXPECT_GT(smoke.size, mine->getWidth() / 2) << "it hides what explodes";
        EXPECT_LT(smoke.colour.g, 0.6) << "it is dark";
        EXPECT_LT(smoke.vel.getR(), smoke.size) << "the clouds stay together";
    });
    host.additiveParticles.forEachActive([&](const Particle& flame) {
        EXPECT_LT(flame.size, mine->getWidth() / 2);
        EXPECT_GT(flame.size, mine->getWidth() / 20);
        EXPECT_GT(flame.colour.r, flame.colour.b);
        fastestFlame = std::max(fastestFlame, flame.vel.getR());
    });
    EXPECT_GT(fastestFlame, 1.5 * fastestCloud);
    const AirParticleEngine& bubbles = *pond.waves().getAirParticleEngine({0, 500});
    EXPECT_GT(bubbles.getNumActive(), 20);
    bubbles.forEachActive(
        [&](const AirParticle& bubble) { EXPECT_LT(bubble.size, mine->getWidth() / 10); });

    updateParticles(0.9);
    EXPECT_EQ(host.additiveParticles.getNumActive(), 0) << "the fire ends before the smoke";
    EXPECT_GT(host.particles.getNumActive(), 0);
    updateParticles(2);
    EXPECT_EQ(host.particles.getNumActive(), 0) << "the view is clear again";
}

TEST_F(EatingTest, EntitiesEndWithTheirLifeOrOutsideTheLevelButPlayersStay)
{
    const Entity shot = pond.add(*ball(), {}, 10);
    shot->setLifeLength(1);
    const Entity stray = pond.add(*ball(), {2051, 0}, 100);
    const Entity atTheEdge = pond.add(*ball(), {-2049, 0}, 100);
    const Entity jumper = pond.add(*ball(), {0, -2051}, 100);
    const Entity player = pond.add(*shark(), {0, 3000}, 100);

    wait(0.95);
    EXPECT_FALSE(shot->isDead());
    jumper->setBodyTransform({}, 0);
    pond.step();
    jumper->setBodyTransform({0, -2051}, 0);
    wait(4);
    EXPECT_TRUE(shot->isDead() && !shot->getB2Body());
    EXPECT_FALSE(stray->isDead());
    wait(0.1);
    EXPECT_TRUE(stray->isDead() && stray->getRemoveFromEngine());
    EXPECT_FALSE(atTheEdge->isDead() || jumper->isDead() || player->isDead());
}
