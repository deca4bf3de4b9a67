// Lets the game's own creatures, people, vessels and things move, each by itself.

#include "catalogue/CatalogueSea.h"
#include "catalogue/Players.h"
#include "catalogue/bases/Base.h"
#include "graphics/skeleton/BoneAnimationsPlaying.h"

namespace {

// Puts definitions from the catalogue into a simulated sea, steers or pushes them for a moment,
// and then checks position, speed, angle or animation. The filters choose definitions by what they
// can do, so a new one joins the matching tests by itself. The tests get names from the filters,
// place an entity for each, let time run and remove it again, so that it can't disturb the next. y
// grows downwards from the surface at 0, so whatever has a negative y is in the air.
class Movement : public CatalogueSea {
protected:
    // Having a swim bite animation is taken as the sign of a swimmer; whatever has none stays out
    // of the swimming tests.
    static bool swims(const ElementEntity& entity) { return entity.getSwimBiteAnim(); }

    // Whether it turns to where it goes. Shots do so too, but have tests of their own.
    static bool isSteered(const ElementEntity& entity)
    {
        // Directed travel alone would let shots in, so isMeal has to hold as well.
        return entity.getDirectedTravel() && isMeal(entity);
    }

    // The skeleton matters because strokesPerSecond reads the progress of a bone animation.
    static bool hasLimbs(const ElementEntity& entity)
    {
        return isSteered(entity) && entity.getSkeleton();
    }

    // Leaves out the variants for single levels, which have the bodies of their bases.
    std::vector<std::string> basesThat(const Condition& condition) const
    {
        // Filters definitions before anything is placed, and passes on names because place() takes
        // a name.
        return definitionsThat([&](const ElementEntity& definition) {
            return !definition.getUseOthersInterVars() && condition(definition);
        });
    }

    // Whoever faces left has turned by half a circle, and needs its picture mirrored.
    static void expectFacesLeftUpright(const ElementEntity& entity)
    {
        // The remainder lies between -180 and 180, so whole turns don't count: 350 becomes -10,
        // which faces right, and 190 becomes -170, which faces left.
        const bool facesLeft = std::abs(std::remainder(entity.getAngle(), 360)) > 90;
        EXPECT_TRUE(facesLeft) << entity.getName() << " doesn't turn to the left";
        // Compared with facesLeft instead of true, so that an entity which never turned and isn't
        // mirrored fails only the check above.
        EXPECT_EQ(entity.getFlipY(), facesLeft) << entity.getName() << " lies on its back";
    }

    // Places it at the surface, or in the sky if it flies.
    Entity placeAtHome(const std::string& name)
    {
        return place(name, {0, flies(*defs.getDefs().at(name)) ? -1000.0 : 0.0}, 100);
    }

    // Sends it away from the surface. Returns by how many degrees it leaves the horizontal for that.
    double steepestTilt(const std::string& name)
    {
        const Entity entity = placeAtHome(name);
        const double way = flies(*entity) ? -1000 : 1000;
        double tilt = 0;
        run(1, [&] {
            // The goal is set anew from the present position in each step, so the entity never
            // reaches it. 30 across and 1000 up or down ask for a course about 88 degrees from the
            // horizontal.
            entity->goToPos(entity->getPos() + Vector2d(30, way), 2, 6, false);
            // Measures from the nearest horizontal, whichever way the entity faces: 170 gives -10,
            // hence a tilt of 10, and nothing exceeds 90. The maximum also catches a dive that has
            // levelled out before the end.
            tilt = std::max(tilt, std::abs(std::remainder(entity->getAngle(), 180)));
        });
        remove({entity});
        return tilt;
    }

    // Adds the player creatures whatever hasLimbs says about them. A name in both lists would
    // merely be tested twice.
    std::vector<std::string> allWithLimbs() const
    {
        std::vector<std::string> names = basesThat(hasLimbs);
        names.insert(names.end(), std::begin(playerCreatures), std::end(playerCreatures));
        return names;
    }

    // Returns how often a second it beats its fins or wings, or takes a step, at this speed.
    double strokesPerSecond(const Entity& entity, double speed)
    {
        // A speed of 300 is full deflection and 100 a third of it. The stick keeps this value
        // after the call.
        joystick = {speed / 300, 0}; // players drift without it
        // Imposes only the horizontal speed and keeps the vertical one, so that gravity and the
        // ground still act on somebody who walks.
        run(1, [&] { entity->setVel({speed, entity->getVel().y}); });
        // Fetched after the run, because the entity may have changed its animation by then, for
        // example from standing to walking.
        const BoneAnimationPlaying& strokes =
            entity->getBoneAnimationsPlaying()->getNormalAnimation();
        const double before = strokes.getAnimTime(); // from 0 to 1 in each stroke
        step();
        // Adding 1 before fmod mends the jump from the end of a stroke to the start of the next:
        // from 0.95 to 0.05 gives 0.1, not -0.9. Dividing by dt turns the part of a stroke done in
        // one step into strokes per second. This holds only while a step covers less than a whole
        // stroke.
        return std::fmod(strokes.getAnimTime() - before + 1, 1) / dt;
    }

    // Its top is at y = -500.
    void addIsland() { addWall({0, -300}, 400); }
};

TEST_F(Movement, EachPlayerCreatureSwimsDownWhenItIsSteeredDown)
{
    joystick = {0, 1};
    for (const char* const name : playerCreatures) {
        // Replaces the whole list, so the creature under test is the only player.
        players = {place(name, {0, 500}, 100)};
        run(1);
        EXPECT_GT(players[0]->getPos().y, 600) << name << " hardly dives";
        remove({players[0]});
    }
}

TEST_F(Movement, NoPlayerCreatureSwimsToTheLeftOnItsBack)
{
    joystick = {-1, 0};
    for (const char* const name : playerCreatures) {
        players = {place(name, {0, 500}, 100)};
        run(1);
        expectFacesLeftUpright(*players[0]);
        remove({players[0]});
    }
}

TEST_F(Movement, NobodyElseTravelsToTheLeftOnItsBack)
{
    for (const std::string& name : basesThat(isSteered)) {
        if (name.starts_with("plankton")) // it has no back
            continue;
        const Entity entity = placeAtHome(name);
        // The goal stays 1000 to the left of wherever the entity is, so it has a reason to go on
        // to the left until the end of the run.
        run(1.5, [&] { entity->goToPos(entity->getPos() - Vector2d(1000, 0), 2, 6, false); });
        expectFacesLeftUpright(*entity);
        remove({entity});
    }
}

TEST_F(Movement, EveryoneSetsOffWhereItWantsTo)
{
    for (const std::string& name : basesThat(isSteered)) {
        const Entity entity = placeAtHome(name);
        run(1, [&] { entity->goToPos(entity->getPos() + Vector2d(1000, 0), 2, 6, false); });
        // Looks at the speed at the end of the second, not at the distance, so whoever has to turn
        // round first can still pass.
        EXPECT_GT(entity->getVel().x, 50) << name << " hardly moves";
        remove({entity});
    }
}

TEST_F(Movement, FishWhalesAndTurtlesDiveHeadFirst)
{
    // The course asked for is about 88 degrees steep, so 60 leaves room for a dive that is not
    // quite vertical.
    for (const char* const name : {"fish_base", "greatwhiteshark_base", "killerwhale_base",
                                   "turtle_base", "squid_base", "lobster_base"})
        EXPECT_GT(steepestTilt(name), 60) << name << " sinks without turning down";
}

TEST_F(Movement, BoatsBathersBirdsAndAircraftStayLevel)
{
    // The same limit from the other side. steepestTilt sends the flyers among these up and the
    // others down.
    for (const char* const name :
         {"rowboat_base", "swimmermale_base", "scuba_base", "seagull_base", "helicopter_base"})
        EXPECT_LT(steepestTilt(name), 60) << name << " stands on its nose or its tail";
}

TEST_F(Movement, WhoeverSwimsHoldsItsDepth)
{
    for (const std::string& name : basesThat(swims)) {
        const Entity swimmer = place(name, {0, 500}, 100);
        // Nobody gives it a goal or a speed here, so a change of depth is its own doing. From 460
        // to 540 is accepted.
        run(0.5);
        EXPECT_NEAR(swimmer->getPos().y, 500, 40) << name << " sinks or rises";
        remove({swimmer});
    }
}

TEST_F(Movement, WhoeverLeapsFallsBackIntoTheWaterWithASplash)
{
    // Visuals are activated before the engine for the drops is fetched. That one engine serves the
    // whole loop, so it is emptied for each swimmer; otherwise the splash of one would count for
    // the next.
    pond->waves().activateVisuals();
    WaterParticleEngine& drops = *pond->waves().getPoolAt({0, 100})->getWaterParticleEngine();
    for (const std::string& name : basesThat(swims)) {
        drops.clearActive();
        const Entity swimmer = place(name, {0, -200}, 60);
        EXPECT_TRUE(runUntil([&] { return swimmer->getPos().y > 0; }, 2))
            << name << " hangs in the air";
        // The loop above stops as soon as the swimmer's position is below the surface; the drops
        // get a little longer to appear.
        run(0.1);
        EXPECT_GT(drops.getNumActive(), 0) << name << " makes no splash";
        remove({swimmer});
    }
}

TEST_F(Movement, FishLeaveALevelThroughItsEdgeButPlayersAndCrocodilesDont)
{
    addWall({700, 0}, 800)->setWallType(ElementWall::edge); // from x = 300 on
    // The first pair is written out to settle the type of the list, which can't be deduced from
    // the bare braces after it.
    for (const auto& [name, mayLeave] :
         {std::pair{"fish_base", true}, {"shark", false}, {"crocodile_crocodile1", false}}) {
        const Entity swimmer = place(name, {0, 100}, 60);
        // Renewed in each step, 600 would carry it to about x = 600 within the second, far beyond
        // the edge at 300 unless that stops it.
        run(1, [&] { swimmer->setVel({600, 0}); });
        EXPECT_EQ(swimmer->getPos().x > 300, mayLeave)
            << name << (mayLeave ? " is stopped" : " leaves the level");
        remove({swimmer});
    }
}

TEST_F(Movement, NobodyMovesWithoutFinsWingsLegsOrOars)
{
    for (const std::string& name : allWithLimbs()) {
        const Entity entity = place(name, {0, 200}, 100);
        // With idle as its slot for moving, an entity would show its resting pose at any speed.
        // The next check makes sure that the animation also advances.
        EXPECT_NE(entity->getMoveAnimSlot(), AnimationSlot::idle) << name << " only has a pose";
        EXPECT_GT(strokesPerSecond(entity, 300), 0.5) << name << " glides along stiffly";
        remove({entity});
    }
}

TEST_F(Movement, WhoeverSwimsFasterBeatsItsFinsFaster)
{
    for (const std::string& name :
         basesThat([](const ElementEntity& entity) { return hasLimbs(entity) && swims(entity); })) {
        const Entity swimmer = place(name, {0, 200}, 100);
        // Each call sets its own speed for a second before it measures, so it doesn't matter which
        // of the two the language lets run first.
        EXPECT_GT(strokesPerSecond(swimmer, 300), strokesPerSecond(swimmer, 100)) << name;
        remove({swimmer});
    }
}

TEST_F(Movement, NobodyFidgetsAtRestOrFluttersAtSpeed)
{
    for (const std::string& name : allWithLimbs()) {
        const Entity entity = place(name, {0, 200}, 100);
        // Whoever isn't a swimmer is spared the limit at rest, but not the one at speed.
        if (swims(*entity)) {
            EXPECT_LT(strokesPerSecond(entity, 0), 3) << name << " fidgets";
        }
        EXPECT_LT(strokesPerSecond(entity, 300), 15) << name << " flutters";
        remove({entity});
    }
}

TEST_F(Movement, PeopleWalkOnLandAndSwimInTheWater)
{
    addIsland();
    const Entity walker = place("biologist_base", {150, -560}, 80);
    const Entity swimmer = place("biologist_base", {1000, 100}, 80);
    // At 160 for 0.7 seconds the walker gets from x = 150 to about 38. The island reaches from
    // -200 to 200, so it still has ground under its feet, while the swimmer is far out in the
    // water.
    run(0.7, [&] {
        for (const Entity& person : {walker, swimmer})
            person->setVel({-160, person->getVel().y});
    });
    EXPECT_EQ(walker->getAnimationType(), AnimationSlot::walk);
    EXPECT_EQ(swimmer->getAnimationType(), AnimationSlot::swim);
}

TEST_F(Movement, PeopleTakeStepsThatSuitTheirSpeed)
{
    addIsland();
    for (const char* const name : {"biologist_base", "kid_base", "fisherman_base"}) {
        const Entity person = place(name, {150, -560}, 80);
        // Walking left from 150 for a second ends near x = -10, so the steps are measured on the
        // island.
        const double steps = strokesPerSecond(person, -160);
        EXPECT_GT(steps, 0.7) << name << " glides along";
        EXPECT_LT(steps, 8) << name << " trips along";
        remove({person});
    }
}

TEST_F(Movement, PeopleStayUprightOnLandAndInTheWater)
{
    addIsland();
    const Entity walker = place("biologist_base", {150, -560}, 80);
    const Entity swimmer = place("biologist_base", {1000, 100}, 80);
    double tilt = 0;
    // Three seconds at 100 take the walker from x = 150 to about -150, just short of the island's
    // end at -200. A longer run or a higher speed would drop it into the sea.
    run(3, [&] {
        for (const Entity& person : {walker, swimmer}) {
            person->setVel({-100, person->getVel().y});
            tilt = std::max(tilt, std::abs(std::remainder(person->getAngle(), 180)));
        }
    });
    EXPECT_LT(tilt, 5) << "somebody falls over";
}

TEST_F(Movement, BathersStayAtTheSurface)
{
    for (const char* const name : {"swimmermale_base", "swimmerfemale_base", "snorkle_base"}) {
        const Entity bather = place(name, {0, 100}, 80);
        run(3, [&] { bather->goToPos(bather->getPos() + Vector2d(30, 1000), 0.5, 2, false); });
        // It was asked in each step to go 1000 deeper, and still has to end within its own height
        // of the surface.
        EXPECT_NEAR(bather->getPos().y, 0, bather->getHeight()) << name << " dives";
        remove({bather});
    }
}

TEST_F(Movement, ACrabWalksThroughWalls)
{
    addWall({300, 1000}, 200);
    const Entity crab = place("crab_normal", {0, 1000}, 60);
    // The wall spans x = 200 to 400. At 600 a crab that nothing stops comes out on its far side.
    run(1, [&] { crab->setVel({600, 0}); });
    EXPECT_GT(crab->getPos().x, 400) << "a wall stops it";
}

TEST_F(Movement, AJetWithoutATargetFliesLevel)
{
    const Entity jet = place("fighterjet_dolphin2b", {0, -800}, 60);
    jet->setBodyTransform({0, -800}, 25);
    // 140 up for 300 across is a slope of about 25 degrees, as large as the angle just set, so the
    // jet starts on a slanting course.
    jet->setVel({300, -140});
    run(3);
    EXPECT_NEAR(jet->getAngle(), 0, 5) << "it doesn't level out";
}

TEST_F(Movement, WhatIsThrownFliesOnAndFalls)
{
    for (const char* const name : {"beachball_base", "coconut_1", "popcan_garbage1",
                                   "lifering_normal", "goldbar_physic", "fishfood_sink1a"}) {
        const Entity thing = place(name, {0, -800}, 40);
        // Set once, not in each step, so that gravity can win: to fall after half a second, the
        // thing has to lose its whole upward speed of 300.
        thing->setVel({400, -300});
        run(0.5);
        EXPECT_GT(thing->getPos().x, 50) << name << " stops in the air";
        EXPECT_GT(thing->getVel().y, 0) << name << " doesn't fall";
        remove({thing});
    }
}

TEST_F(Movement, NothingBouncesHigherThanItFell)
{
    addIsland();
    for (const catalogue::Base& base : catalogue::objectBases) {
        const Entity thing = place(base.name, {0, -700}, 40);
        double highest = 0;
        // Up is negative, so the smallest y is the highest point. Starting from 0 works because
        // the things begin at -700, and the limit leaves them 5 for inaccuracy.
        run(2, [&] { highest = std::min(highest, thing->getPos().y); });
        EXPECT_GT(highest, -705) << base.name << " leaps";
        remove({thing});
    }
}

TEST_F(Movement, SomeThingsFloatAndOthersSink)
{
    for (const auto& [name, sinks] : {std::pair{"goldbar_physic", true},
                                      {"beerbottle_garbage1", true},
                                      {"humanskull_physic", true},
                                      {"fishfood_sink1a", true},
                                      {"beachball_base", false},
                                      {"coconut_1", false},
                                      {"log_base", false},
                                      {"woodenbarrel_barrel1large", false}}) {
        const Entity thing = place(name, {0, 30}, 40);
        run(2);
        // Starting at 30, a thing that sinks must get more than 10 deeper, and one that floats
        // must not. The message tells what happened instead, hence the opposite of the
        // expectation.
        EXPECT_EQ(thing->getPos().y > 40, sinks) << name << (sinks ? " floats" : " sinks");
        remove({thing});
    }
}

}
