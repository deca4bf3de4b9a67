/*
 * Plays small levels with Lua scripts and checks what the scripts see, change and log. The fixture
 * saves the level "pond"; a test then defines Lua functions or writes a level of its own, starts
 * it, lets time pass with wait() or step(), and asks through evalLua() or the game's own objects.
 * Scripts that run at a level's start are found by name, as pond1a_levelscript is, so they must be
 * defined before it. Lua functions outlive a start, so a test can define one once and play several
 * times.
 */
#include "audio/NewMusicSystem.h"
#include "audio/SoundEffectSystem.h"
#include "entities/ElementEntity.h"
#include "entities/EntityEmitter.h"
#include "graphics/skeleton/AnimationSlots.h"
#include "play/GameWindow.h"
#include "profile/Difficulty.h"
#include "profile/Options.h"
#include "scripting/ScriptBindings.h"
#include "scripting/ScriptableEntities.h"
#include "support/LogCapture.h"
#include "support/Play.h"
#include "support/RunLua.h"
#include "support/TestLevel.h"
#include "world/elements/ElementDefinedArea.h"
#include "world/elements/ElementPath.h"
#include "world/elements/ElementWall.h"
#include "world/physics/ShapeDefConPoly.h"

#include <gtest/gtest.h>

#include <set>
#include <string>

using support::evalLua;
using support::runLua;

namespace {

// Two sub-levels, the second at half the scale. The first has two named fish.
class ScriptsTest : public testing::Test {
protected:
    // The members, and with them the game, exist before this body runs, but no level is started
    // yet. A test can therefore still write another level or define scripts before it calls
    // play().
    ScriptsTest()
    {
        support::TestLevel level("pond");
        // The limit is far above the start's 2000, so that a meal or two does not lead on to the
        // next sub-level while a test is still looking at this one.
        level.addSubLevel("pond1a", 0.01).triggerArea = 50'000;
        level.addStart({0, 500}, 2000);
        // Bob and the stayer are equally far from the start: 1200 across and 400 down make about
        // 1265. That lies between the 1000 and the 1500 with which countFood is asked below.
        level.addEntity("clownfish_base", {1200, 900}, 500).setScriptableName("bob");
        ElementEntity& stayer = level.addEntity("clownfish_base", {-1200, 900}, 500);
        stayer.setScriptableName("stayer");
        // With 0 the fish stays behind at a move to the next sub-level, whereas bob, who keeps the
        // default, comes along.
        stayer.setTransferLevels(0);

        // Only this path lets createTutArrow succeed in "pond"; the tests also ask for names that
        // no path has.
        const auto path = std::make_shared<ElementPath>();
        path->setName("route");
        path->getPath().addPoint({{0, 0}});
        path->getPath().addPoint({{300, 0}});
        level.add(path, {0, 600});

        // The area has no shape, so a point asked of it can be compared with its position, 70 and
        // 80.
        const auto area = std::make_shared<ElementDefinedArea>();
        area->setName("nest");
        level.add(area, {70, 80});

        // Twice the metres of the first sub-level means that lengths halve and areas shrink to a
        // quarter: 100 becomes 50 as a distance and 25 as an area.
        level.addSubLevel("pond1b", 0.02);
        level.addStart({0, 500}, 2000);
        level.save();
    }

    // Adds an emitter that may stand anywhere in the water, and makes nothing by itself for a long time.
    static ElementEntity& addShoal(support::TestLevel& level, const BGUI::Vector2d& pos,
                                   const std::string& name = "shoal", double left = -1900)
    {
        // The emitter hangs on a creature that is itself a clownfish, so
        // countNumEntity('clownfish_base') counts it along with what it makes.
        ElementEntity& shoal = level.addEntity("clownfish_base", pos, 500);
        shoal.setScriptableName(name);
        const auto emitter = std::make_shared<EntityEmitter>();
        // Equal limits leave nothing to chance. Tests that want creatures call emitNow, rely on
        // the game's own scripts, or set a shorter period before they save.
        emitter->settings.emitMinPeriod = emitter->settings.emitMaxPeriod = 10'000;
        shoal.setEntityEmitter(emitter);
        const auto area = std::make_shared<ElementDefinedArea>();
        area->setName(name);
        // The width scales the shape, as in addSquare, so 1 keeps the corners as they are written.
        // Around the centre at 500, heights from -400 to 800 become 100 to 1300.
        area->setWidth(1);
        const auto all = std::make_shared<ShapeDefConPoly>();
        for (const BGUI::Vector2d& corner :
             {BGUI::Vector2d(left, -400), {1900, -400}, {1900, 800}, {left, 800}})
            all->addPoint(corner, true);
        area->getShapeDefs()->getShapes().push_back(all);
        level.add(area, {0, 500});
        // The creature already belongs to the level, so a caller can still change its name or its
        // emitter's settings through the reference, as long as that happens before save().
        return shoal;
    }

    // Places the element as a square: the corners span one unit around the middle, and the width
    // stretches them to the side. A side of 200 around x = -900 reaches from -1000 to -800.
    static void addSquare(support::TestLevel& level, const std::shared_ptr<ShapedElement>& element,
                          const BGUI::Vector2d& centre, double side)
    {
        const auto square = std::make_shared<ShapeDefConPoly>();
        for (const BGUI::Vector2d& corner :
             {BGUI::Vector2d(-0.5, -0.5), {0.5, -0.5}, {0.5, 0.5}, {-0.5, 0.5}})
            square->addPoint(corner, true);
        element->getShapeDefs()->getShapes().push_back(square);
        element->setWidth(side);
        level.add(element, centre);
    }

    // Five hunters out of sight, and a mine that is nearer to the player.
    static void writeSeaOfHunters()
    {
        // From the start, the mine is about 1300 away and hunter0, the nearest hunter, about 1930.
        // If mines were taken for hunters, the mine would be the first to go by distance.
        support::TestLevel level("sea");
        level.addSubLevel("sea1a");
        level.addStart({-1500, 500}, 2000, support::TestLevel::goldfish);
        // The hunters stand at x = 300, 600, 900, 1200 and 1500. Their names run from hunter0 to
        // hunter4, and the Lua code of the tests spells these out.
        for (int i = 0; i < hunters; ++i)
            level.addEntity("greatwhiteshark_fisherman1", {300.0 + 300 * i, 1200}, 8000)
                .setScriptableName("hunter" + std::to_string(i));
        level.addEntity("mine_pac1", {-600, 1450}, 9000);
        addShoal(level, {1800, 500}); // hunters leave only where others may come
        level.save();
    }
    // writeSeaOfHunters() can use this although it stands further up, because bodies of member
    // functions see the whole class. Another number also needs changes where tests name hunter4 or
    // count up to 4.
    static constexpr int hunters = 5;

    // Starts the level afresh, also when one is already running. A failed ASSERT leaves only this
    // function, so the test itself goes on after it.
    void play(int players = 1) { ASSERT_TRUE(game.startLevel("pond", players)); }

    // std::stod reads the first number and ignores what follows, so of several results, as in
    // "2000.0 0.0", only the first counts. Text such as "false" makes it throw, which fails the
    // test.
    static double number(const std::string& expression) { return std::stod(evalLua(expression)); }

    // The order matters: the log is built before the game and destroyed after it, so it is there
    // for the game's whole life. The reference to the window needs the game to exist already.
    support::LogCapture log;
    support::Play game;
    GameWindow& window = game.window();
};

}

TEST_F(ScriptsTest, EachSubLevelStartsItsScriptWhileThatOfTheLevelGoesOn)
{
    // Each function adds to one string, so a single comparison shows both which scripts ran and in
    // what order.
    runLua(R"(
        trace = ""
        function pond_multilevelscript()
            trace = trace .. "multi "
            wait(0.5)
            nextInMultiLevel()
            nextInMultiLevel() -- there is no third
            trace = trace .. "moved"
        end
        function pond1a_levelscript() trace = trace .. getCurrentLevelName() .. " " end
        function pond1b_levelscript() trace = trace .. "second " .. getCurrentLevelName() .. " " end)");
    play();
    // After 0.4 seconds the level's script is still in its wait of 0.5. The next 0.4 carry it past
    // the move.
    game.wait(0.4);
    EXPECT_EQ(evalLua("trace"), "multi pond1a ");

    game.wait(0.4);
    // "second" appears once although the script asks twice to move on, and "moved" comes last: the
    // new sub-level's script has its say before the level's script reaches its end.
    EXPECT_EQ(evalLua("trace"), "multi pond1a second pond1b moved");
    // The level's clock runs on while that of the sub-level begins again at the move, so they
    // differ by the 0.5 seconds that the script waited.
    EXPECT_NEAR(number("getLevelTime() - getSubLevelTime()"), 0.5, 0.05)
        << "the clock of the sub-level has not begun at the move";
}

TEST_F(ScriptsTest, AfterAMoveTheyFindOnlyThoseWhoHaveMovedOn)
{
    play();
    // The last number says into how many further sub-levels the creature comes along.
    runLua(R"(loner = createEntity("clownfish_base", 0, 900, 0, 0, 0, 500, 0, 0, 0)
              friend = createEntity("clownfish_base", 0, 900, 0, 0, 0, 500, 0, 0, 1)
              nextInMultiLevel())");
    game.wait(0.1);
    EXPECT_EQ(evalLua("entityIsAlive('bob'), entityIsAlive(friend)"), "true true");
    EXPECT_EQ(evalLua("entityIsAlive('stayer'), entityIsAlive(loner)"), "false false");
    // The name must lead to the player of the present sub-level, not to one remembered from before
    // the move.
    EXPECT_EQ(ScriptableEntities::instance().getEntity("player_0"), window.getZodiDed(0));
}

TEST_F(ScriptsTest, RemoveCreaturesFromADifficultyOn)
{
    // One definition serves all rounds below. Here hard is a Lua variable, not a string.
    runLua("function pond1a_levelscript() removeFrom(hard, 'bob', 'stayer') end");
    for (int difficulty = 0; difficulty < numDifficulties; ++difficulty) {
        // This must come before play(), since the script compares the difficulty as the level
        // starts.
        Options::instance().setDifficulty(difficulty);
        play();
        game.wait(0.1);
        const bool isHard = difficulty >= difficultyToInt("hard");
        EXPECT_EQ(evalLua("entityIsAlive('bob'), entityIsAlive('stayer')"),
                  isHard ? "false false" : "true true")
            << difficulty;
    }
}

// The emitter begins in the middle of the picture.
TEST_F(ScriptsTest, WhoeverFindsNothingToEatIsSentFoodFromOutsideThePicture)
{
    support::TestLevel level("sea");
    level.addSubLevel("sea1a");
    for (const int player : {0, 1}) {
        // The first start is at x = -1200 and serves a single player as well as the first of two.
        // The second, at 1200, is used only with two players.
        ElementGooStart& start = level.addStart({player * 2400 - 1200.0, 500}, 2000);
        start.setSinglePlayer(player == 0);
        start.setMultiPlayer1(player == 0);
        start.setMultiPlayer2(player == 1);
    }
    addShoal(level, {-1200, 500});
    level.save();

    for (const int players : {1, 2}) {
        ASSERT_TRUE(game.startLevel("sea", players));
        // Holds the creatures already checked. Each is looked at once, when it first appears,
        // because it may well swim into the picture later.
        std::set<ElementEntity::Pointer> known;
        for (int step = 0; step < 500; ++step) {
            // One step at a time, so that a new creature is checked close to where it was made,
            // before it can swim far.
            game.step();
            ElementEngine::Elements elements;
            window.getLevel()->getElementEngine()->getAllEntities(elements);
            for (const auto& element : elements) {
                const auto fish = elementEntityOf(element);
                // Creatures that no emitter made are skipped before the insertion, and insert()
                // tells whether the fish is new.
                if (!fish->getWasEmitted() || !known.insert(fish).second)
                    continue;
                // With two players, a fish must be out of sight of both, not just of the one for
                // whom it was sent.
                for (int player = 0; player < players; ++player) {
                    const SpriteToScreen view = window.getCameras().getView(player);
                    EXPECT_FALSE((WorldBox{view.getSpriteLeft(), view.getSpriteTop(),
                                           view.getSpriteRight(), view.getSpriteBottom()}
                                      .holds(fish->getPos())))
                        << "a fish appears before the eyes of player " << player;
                }
            }
        }
        // Staying out of sight would be easy if nothing ever came, so each player must also end up
        // with at least two things to eat nearby.
        for (int player = 0; player < players; ++player)
            EXPECT_GE(number("countFood(" + std::to_string(player) + ", 1200)"), 2);
    }
}

TEST_F(ScriptsTest, WhoeverHasEatenEverythingIsSentFoodEvenFarAway)
{
    support::TestLevel level("sea");
    level.addSubLevel("sea1a");
    level.addStart({-1500, 500}, 2000);
    // A left edge of 1500 keeps both emitters between x = 1500 and 1900. That is at least 3000
    // from the player at -1500, so food can only come from far away.
    EntityEmitter::Settings& giants =
        addShoal(level, {1800, 500}, "giants", 1500).getEntityEmitter()->settings;
    giants.minSizeMult = giants.maxSizeMult = 3; // too large to eat
    addShoal(level, {1800, 500}, "shoal", 1500);
    level.save();

    ASSERT_TRUE(game.startLevel("sea"));
    game.wait(4);
    // The radius of 4000 reaches past the far edge of the area, 3400 away. The giants are in it as
    // well but do not count as food.
    EXPECT_EQ(number("countFood(0, 4000)"), 1);
}

TEST_F(ScriptsTest, AnArrowShowsTheWayToFoodUntilThePlayerSeesIt)
{
    support::TestLevel level("sea");
    level.addSubLevel("sea1a");
    level.addStart({-1300, 500}, 2000);
    level.addEntity("clownfish_base", {-1300, 1450}, 500);
    level.save();

    // Asks the engine anew at each call, so it can serve both as a check and as a condition to
    // wait for.
    const auto isShown = [&] { return window.getTutArrowEngine().hasTutArrow("food1"); };
    ASSERT_TRUE(game.startLevel("sea"));
    game.wait(1);
    EXPECT_FALSE(isShown()) << "the arrow comes before the player has looked for food";
    EXPECT_TRUE(game.waitUntil(isShown));
    game.keepPicture("arrow_to_food");
    // This puts the player about 335 from the fish at (-1300, 1450), where before it was 950 away.
    runLua("setEntityPos('player_0', -1000, 1300)");
    EXPECT_TRUE(game.waitUntil([&] { return !isShown(); }));
}

TEST_F(ScriptsTest, TheWayToFoodLeadsToTheNearestThatIsInReach)
{
    support::TestLevel level("sea");
    level.addSubLevel("sea1a");
    level.addStart({-1300, 500}, 2000);
    // The wall covers x from -1000 to -800 and heights from 400 to 600, right between the player
    // and the first fish.
    addSquare(level, std::make_shared<ElementWall>(), {-900, 500}, 200);
    level.addEntity("clownfish_base", {-500, 500}, 500); // behind the wall
    level.addEntity("clownfish_base", {-1300, 1450}, 500);
    level.addEntity("clownfish_base", {-1300, 800}, 5000); // too large to eat
    level.save();
    ASSERT_TRUE(game.startLevel("sea"));
    // Distance alone would choose the fish behind the wall from all three heights: it is 800 away
    // at 500, where the one below is 950 away. From 210, the straight line to it passes only about
    // 9 above the wall's far corner; from 100 it passes 50 above, which is enough. The fish of
    // 5000 is the nearest at first but must never be chosen.
    const std::pair<int, int> cases[] = {
        // height of the player, x of the food that it finds
        {500, -1300}, // beside the wall
        {210, -1300}, // the way over the wall is too narrow
        {100, -500},  // above the wall
    };
    for (const auto& [y, x] : cases) {
        // Only the height changes. The level goes on, so each case begins where the one before
        // left the player.
        runLua("setEntityPos('player_0', -1300, " + std::to_string(y) + ")");
        // findFood's first result is the x of the food, and number() reads no further.
        EXPECT_NEAR(number("findFood(0)"), x, 100) << "from the height " << y;
    }
}

TEST_F(ScriptsTest, TheArrowToFoodTurnsSteadily)
{
    support::TestLevel level("sea");
    level.addSubLevel("sea1a");
    level.addStart({-500, 500}, 2000);
    level.addEntity("clownfish_base", {-500, 1450}, 500);
    level.save();
    // Wraps the game's own function: lay keeps the original, which is still called, while angle
    // and fastest record what it is asked to draw. On the first call there is no earlier angle, so
    // "before or angle" makes the change 0.
    runLua(R"(
        angle, fastest = nil, 0
        local lay = pointTutArrow
        function pointTutArrow(arrow, player, x1, y1, x2, y2)
            local before = angle
            angle = math.deg(math.atan(y2 - y1, x2 - x1))
            fastest = math.max(fastest, math.abs(angle - (before or angle)))
            lay(arrow, player, x1, y1, x2, y2)
        end)");

    ASSERT_TRUE(game.startLevel("sea"));
    game.wait(4);
    // Heights grow downwards, so 90 degrees point straight down, to the fish 950 below the player.
    EXPECT_NEAR(number("angle"), 90, 10);
    // The new fish is 700 to the right and thus nearer than the one below. The arrow has to swing
    // from 90 degrees to 0, which takes at least 23 updates at less than 4 degrees each.
    runLua("createEntity('clownfish_base', 200, 500, 0, 0, 0, 500, 0, 0)");
    game.wait(3);
    EXPECT_NEAR(number("angle"), 0, 10);
    EXPECT_LT(number("fastest"), 4) << "the arrow jumps by so many degrees in one update";
}

TEST_F(ScriptsTest, ASubLevelMayHaveManyEmitters)
{
    constexpr int emitters = 200;
    support::TestLevel level("sea");
    level.addSubLevel("sea1a");
    level.addStart({-1500, 500}, 2000);
    for (int i = 0; i < emitters; ++i)
        addShoal(level, {1800, 500}, "shoal" + std::to_string(i));
    level.save();
    ASSERT_TRUE(game.startLevel("sea"));
    // getEmitters returns one value for each emitter, so a single call has to hand over 200
    // results; select('#', ...) counts them.
    EXPECT_EQ(number("select('#', getEmitters())"), emitters);
}

TEST_F(ScriptsTest, AnEmitterDoesNotFillTheSeaButStillFeedsAPlayerNearby)
{
    support::TestLevel level("sea");
    level.addSubLevel("sea1a");
    level.addStart({-1500, 500}, 2000);
    addShoal(level, {1800, 500});
    level.save();
    ASSERT_TRUE(game.startLevel("sea"));
    // 1800 is 3300 from the player and -1400 only 100. The far round comes first, so that the sea
    // already holds many creatures when the near one begins.
    for (const double x : {1800, -1400}) { // far from the player, and near him
        runLua("for _ = 1, 50 do setEntityPos('shoal', " + std::to_string(x) +
               ", 500) emitNow('shoal') end");
        // 50 calls of emitNow leave fewer than 40 creatures, the emitter included, so some of the
        // calls must make nothing.
        EXPECT_LT(number("countNumEntity('clownfish_base')"), 40) << x;
    }
    // The limit must not be one for the whole sea, or the first round would have used it up and
    // nothing could appear near the player.
    EXPECT_GT(number("countFood(0, 400)"), 3)
        << "creatures far away keep others from coming near the player";
}

TEST_F(ScriptsTest, ADelayedEmitterMakesNothingForThatLong)
{
    support::TestLevel level("sea");
    level.addSubLevel("sea1a");
    level.addStart({-1500, 500}, 2000);
    ElementEntity& spring = addShoal(level, {600, 500});
    spring.setScriptableName("spring"); // without an area of this name, no other script delays it
    EntityEmitter::Settings& settings = spring.getEntityEmitter()->settings;
    // Without the delay, this period would bring about nine creatures in the 0.9 seconds before
    // the first check.
    settings.emitMinPeriod = settings.emitMaxPeriod = 0.1;
    level.save();
    runLua("function sea1a_levelscript() delayEmitter('spring', 1) end");

    ASSERT_TRUE(game.startLevel("sea"));
    game.wait(0.9);
    // The one that is counted is the emitter itself, a clownfish too.
    EXPECT_EQ(number("countNumEntity('clownfish_base')"), 1)
        << "the emitter makes something too early";
    // 1.2 seconds have now passed, which is the delay of 1 and two periods more.
    game.wait(0.3);
    EXPECT_GT(number("countNumEntity('clownfish_base')"), 1);
}

// Two that begin in each other stay stuck.
TEST_F(ScriptsTest, AnEmitterHasNoRoomInWhatItsCreaturesCollideWith)
{
    support::TestLevel level("sea");
    level.addSubLevel("sea1a");
    level.addStart({-1500, 500}, 2000);
    level.addEntity("clownfish_base", {600, 500}, 500);
    // The emitter's creatures do not collide with seaweed, so there is room at 900 although
    // something stands right there. The fish at 600 does take up room.
    level.addEntity("seaweed_base", {900, 500}, 500);
    addShoal(level, {600, 500});
    level.save();

    ASSERT_TRUE(game.startLevel("sea"));
    // setEntityPos returns nothing, which counts as false, so "or" goes on to the question. That
    // way one expression both moves the emitter and asks.
    for (const auto& [x, hasRoom] :
         {std::pair{600, "false"}, {640, "false"}, {750, "true"}, {900, "true"}})
        EXPECT_EQ(evalLua("setEntityPos('shoal', " + std::to_string(x) +
                          ", 500) or hasRoomToEmit('shoal')"),
                  hasRoom)
            << x;
}

// Whoever is bitten again and again gets on in the end: one hunter leaves for the first bite, and two more for
// the second.
TEST_F(ScriptsTest, FromHardOnHuntersLeaveForEveryBite)
{
    writeSeaOfHunters();
    for (const bool isHard : {false, true}) {
        // The level's file is written once, but every start brings all five hunters back, so both
        // difficulties begin alike.
        Options::instance().setDifficulty(difficultyToInt(isHard ? "hard" : "normal"));
        ASSERT_TRUE(game.startLevel("sea"));
        // The count is taken before each bite: at hard 5, 4 and then 2 hunters, at normal 5 every
        // time. What the third bite does is not checked.
        for (const int gone : {0, 1, 1 + 2}) {
            EXPECT_EQ(number("countNumEntity('greatwhiteshark_fisherman1')"),
                      isHard ? hunters - gone : hunters);
            // One of the two is still there, and both together count as one bite.
            runLua("damageEntity('hunter0', 'player_0') damageEntity('hunter4', 'player_0')");
            // The pause sets the next two bites apart from these, so that they count as a new one.
            game.wait(2.1);
        }
        EXPECT_EQ(number("countNumEntity('mine_pac1')"), 1) << "the mine leaves, too";
    }
}

TEST_F(ScriptsTest, NoHunterVanishesInSightOfThePlayer)
{
    writeSeaOfHunters();
    ASSERT_TRUE(game.startLevel("sea"));
    // Puts all five 200 to the right of the player. A single hunter left out of sight could still
    // leave, and the answer would no longer be "false".
    runLua("for i = 0, 4 do setEntityPos('hunter' .. i, -1300, 500) end");
    EXPECT_EQ(evalLua("removeHunter(0)"), "false");
}

TEST_F(ScriptsTest, TheGamesOwnScriptsChooseSongs)
{
    play();
    // "pond" has no script of its own here, so the choice comes from what the game runs for every
    // level.
    const std::vector<int>& songs = window.getMultiLevel()->allowedSongs;
    EXPECT_GT(songs.size(), 1u);
    // A song whose name is not found must not end up in the list as noSong.
    EXPECT_EQ(std::ranges::count(songs, NewMusicSystem::noSong), 0);
}

TEST_F(ScriptsTest, TheBoostTipHasATextForEachWayToSteer)
{
    play();
    std::set<std::string> texts;
    for (const char* method : {"joystick", "accelerometer", "physicaljoystick"}) {
        runLua(std::string("setControlMethod('") + method + "')");
        EXPECT_TRUE(ScriptManager::instance().callGlobal("boostTip"));
        const std::string tip = window.getTipWindow().getTipText();
        // Neither sign belongs in a finished text, so one that is left over would be seen by the
        // player.
        EXPECT_EQ(tip.find_first_of("#%"), std::string::npos) << tip;
        // The set drops duplicates, so three entries at the end mean that no two ways to steer
        // share a text.
        texts.insert(tip);
    }
    EXPECT_EQ(texts.size(), 3u);
}

TEST_F(ScriptsTest, ATipShowsNoPictureFromAnotherFolder)
{
    // The valid name comes first, so the check shows that the two refused ones leave it in place
    // and do not clear it.
    runLua("setTipImage('fine') setTipImage('../../secret') setTipImage('/etc/secret')");
    EXPECT_EQ(window.getTipWindow().getTipImage(), "fine");
    runLua("clearTipVars()");
    EXPECT_EQ(window.getTipWindow().getTipImage(), "");
}

TEST_F(ScriptsTest, TheFirstLevelBeginsWithATip)
{
    ASSERT_TRUE(game.startLevel("sink1part1"));
    game.wait(0.2);
    EXPECT_TRUE(window.isTipVisible());
}

TEST_F(ScriptsTest, ATipComesOnceInAVisitButTheBoostTipAgain)
{
    const std::string tip = "showTip('eattitle', 'eattip')";
    // The second call repeats the first and shows nothing. The third has the same title but
    // another text, and so counts as a new tip. The tip for boosting may come any number of times.
    const std::pair<std::string, bool> calls[] = {{tip, true},
                                                  {tip, false},
                                                  {"showTip('eattitle', 'bitetip')", true},
                                                  {"boostTip()", true},
                                                  {"boostTip()", true}};
    for (const auto& [call, isShown] : calls) {
        // A new start also puts away the tip of the round before; otherwise the second round would
        // find that one still visible. What has already been told is remembered across the start.
        play(); // as at a retry
        runLua(call);
        EXPECT_EQ(window.isTipVisible(), isShown) << call;
    }
}

TEST_F(ScriptsTest, ATipAtTheStartOfTheFirstLevelStandsWhereLaterOnesDo)
{
    runLua(R"(
        function pond1a_levelscript()
            clearTipVars()
            setTipText("Eat!")
            activateTipWindow()
        end)");
    // The first round is the first level that this game starts, the second is not; the reference
    // in the loop stores the place from each.
    std::array<int, 2> tops{};
    for (int& top : tops) {
        play();
        game.wait(1); // until it has slid in
        top = window.getTipWindow().getTop();
    }
    EXPECT_EQ(tops[0], tops[1]);
}

TEST_F(ScriptsTest, ATipWaitsUntilALeapIsOverButNotForThoseWhoStayUp)
{
    // A height of -300 is above the water. hover sets the player back there at every turn and
    // yields in between, so it has to run through activateScript: Lua cannot yield outside a
    // coroutine.
    runLua(R"(
        function leap() setEntityPos('player_0', 0, -300) end
        function hover() while true do leap() coroutine.yield() end end
        function tellToEat() showTip('eattitle', 'eattip') end
        function tellOfBites() showTip('bitetitle', 'bitetip') end)");
    for (const bool staysUp : {false, true}) {
        play();
        game.wait(0.1);
        runLua(staysUp ? "activateScript('hover')" : "leap()");
        game.wait(0.05);
        // The rounds use different tips, because one that has been shown does not come again.
        runLua(staysUp ? "activateScript('tellOfBites')" : "activateScript('tellToEat')");
        EXPECT_FALSE(window.isTipVisible());
        EXPECT_TRUE(game.waitUntil([&] { return window.isTipVisible(); }));
        // After a leap, the tip appears once the player is under water again. For one who stays up
        // it comes all the same, while he is still in the air.
        EXPECT_NE(game.player().isUnderwater(), staysUp);
    }
}

TEST_F(ScriptsTest, TwoTipsThatWaitForTheSameLandingComeOneAfterTheOther)
{
    runLua(R"(
        function tellToEat() showTip('eattitle', 'eattip') end
        function tellOfBites() showTip('bitetitle', 'bitetip') end
        function tellOfSwallowing() showTip('bitetitle', 'swallowtip') end)");
    play();
    game.wait(0.1);
    runLua("setEntityPos('player_0', 0, -300)");
    game.wait(0.05);
    runLua("activateScript('tellToEat') activateScript('tellOfBites')");

    std::set<std::string> texts;
    for (int i = 0; i < 2; ++i) {
        ASSERT_TRUE(game.waitUntil([&] { return window.isTipVisible(); }));
        // Time for the tip to slide in. No transition may be left by then, and the second tip must
        // not have pushed out the first.
        game.wait(0.5);
        texts.insert(window.getTipWindow().getTipText());
        EXPECT_EQ(window.getTipWindow().getTransition(), nullptr);
        EXPECT_TRUE(window.getTipWindow().isVisible());
        // Closes the tip, so that the one still waiting can have its turn.
        game.key(host::Key::enter);
    }
    EXPECT_EQ(texts.size(), 2u);

    play();
    game.wait(0.1);
    // A third tip, as the other two have had their turn. The player is under water, so there is
    // nothing to wait for and it must show at once.
    runLua("activateScript('tellOfSwallowing')");
    EXPECT_TRUE(window.isTipVisible()) << "the tip waits for one of the level before";
}

TEST_F(ScriptsTest, GetAnswersInALevelAndBeforeIt)
{
    // For a player that does not exist, getPlayerArea tells the area of the nearest one, and getGooArea 0.
    const struct {
        // Lists each expression with its answers before any level and in "pond". Results of one
        // expression are joined by spaces, so "0.0 2.0" stands for two calls of countFood.
        const char *expression, *before, *inLevel;
    } cases[] = {
        {"getNumPlayers()", "1.0", "1.0"},
        {"getPlayerArea(), getPlayerArea(7), getPlayerArea(-3)", "0.0 0.0 0.0",
         "2000.0 2000.0 2000.0"},
        {"getGooArea('x'), getGooArea(1)", "0.0 0.0", "2000.0 0.0"},
        {"getCurrentLevelName()", "", "pond1a"},
        {"countNumEntity('clownfish_base')", "0.0", "2.0"},
        {"countFood(0, 1000), countFood(0, 1500)", "0.0 0.0", "0.0 2.0"},
        {"getEntityPos('bob')", "0.0 0.0", "1200.0 900.0"},
        {"isEntityUnderwater('nobody'), entityIsAlive('bob')", "true false", "true true"},
        {"convertLevelDist(100, 'pond1a', 'pond1b')", "100.0", "50.0"},
        {"convertLevelArea(100, 'pond1a', 'pond1b')", "100.0", "25.0"},
        {"convertLevelPos(4, 6, 'pond1b', 'unknown')", "4.0 6.0", "4.0 6.0"},
        {"getDefinedAreaPoint('nest')", "0.0 0.0", "70.0 80.0"},
        {"getDefinedAreaPoint('unknown')", "0.0 0.0", "0.0 0.0"},
        {"getViewExtents() < 0, getViewBottomExtentAllCameras() > 500", "false false", "true true"},
        {"get2PlayerControl(-1), #get2PlayerControl(2)", "all 0", "all 0"},
        {"createEntity('unknown')", "cse0", "cse0"}, // a name all the same
    };
    // This must run before play(): without a level the functions have to give harmless answers,
    // such as 0 or the value they were given, and raise no error.
    for (const auto& [expression, before, inLevel] : cases)
        EXPECT_EQ(evalLua(expression), before) << expression;
    play();
    for (const auto& [expression, before, inLevel] : cases)
        EXPECT_EQ(evalLua(expression), inLevel) << expression;
}

TEST_F(ScriptsTest, TipsCanNameThePlayersAnimal)
{
    play();
    // The start in "pond" names no animal, so this is the default one. Comparing with the
    // localized text keeps the test independent of the language.
    EXPECT_EQ(evalLua("getPlayerAnimalName()"), BGUI::localText("shark_lower"));
}

TEST_F(ScriptsTest, AMisspeltNameIsLogged)
{
    play();
    // Each misspelling occurs in one case only, so that its line can be counted by itself in a log
    // that grows throughout the test. removeEntity makes the same mistake twice and must still
    // leave one line.
    const std::pair<const char*, const char*> cases[] = {
        {"createEntity('clownfihs', 0, 300, 0, 0, 0, 500)", "no definition clownfihs"},
        {"getDefinedAreaPoint('nets')", "no area nets"},
        {"createTutArrow('arrow', 'rout')", "no path rout"},
        {"addAllowedSong('muitto')", "no song muitto"},
        {"startOnSubLevel('pond1c')", "no later sub-level pond1c"},
        {"convertLevelDist(1, 'pond1a', 'pond1d')", "no sub-level pond1d"},
        {"activateScript('waitForPond')", "no sub-level pond1e"},
        {"countNumEntity('clownfsh')", "no definition clownfsh"},
        {"removeEntity('bbo') removeEntity('bbo')", "no entity bbo"},
        {"playAnim('bob', 'swmi', 1, true)", "no animation swmi"},
        {"setControlMethod('tuoch')", "no control method tuoch"},
    };
    // waitForSubLevel may wait, so it is called from a function that activateScript can run.
    runLua("function waitForPond() waitForSubLevel('pond1e') end");
    for (const auto& [call, line] : cases) {
        runLua(call);
        EXPECT_EQ(log.count(line), 1) << call;
    }
}

TEST_F(ScriptsTest, AQuestionAboutSomebodyWhoIsGoneIsNotLogged)
{
    play();
    // Leaves the stayer behind, so it is a name that was once valid. player_1 has no place in a
    // game for one, and nobody was ever called bobby. Asking about them is no mistake, unlike
    // removing an unknown entity.
    runLua("nextInMultiLevel()");
    game.step(2);
    EXPECT_EQ(evalLua("getEntityArea('stayer'), getEntityArea('player_1')"), "0.0 0.0");
    EXPECT_EQ(evalLua("entityIsAlive('bobby')"), "false");
    EXPECT_EQ(log.count("no entity"), 0);
}

TEST_F(ScriptsTest, ACreatedEntityIsAsItWasAskedFor)
{
    play();
    // The tenth argument, the number of further sub-levels, is left out, and the fish gets 1.
    runLua(R"(
        local x, y, angle, area = 900, 300, 30, 400
        local vx, vy = 2, 0 -- widths a second
        local spin = 90 -- degrees a second
        local priority = 2.6 -- is rounded
        fish = createEntity("clownfish_base", x, y, angle, vx, vy, area, spin, priority))");
    const auto fish = ScriptableEntities::instance().getEntity(evalLua("fish"));
    ASSERT_TRUE(fish);
    EXPECT_EQ(fish->getActualArea(), 400);
    // The fish has its full size at once and does not grow into it before the player's eyes.
    EXPECT_EQ(fish->getDisplayArea(), 400);
    EXPECT_EQ(fish->getDrawPriority(), 3);
    EXPECT_EQ(fish->getTransferLevels(), 1);
    EXPECT_EQ(fish->getAngle(), 30);
    // The speed was given as 2 widths a second, so it depends on the fish's own width.
    EXPECT_NEAR(fish->getVel().x, 2 * fish->getWidth(), 0.01);
    EXPECT_NEAR(fish->getAngularVel(), 90, 0.01);
}

TEST_F(ScriptsTest, AnEntityWithoutASizeIsNotCreated)
{
    play();
    // The seventh argument, the area, is 0.
    EXPECT_EQ(runLua("return entityIsAlive(createEntity('clownfish_base', 0, 0, 0, 0, 0, 0))"),
              "false");
}

TEST_F(ScriptsTest, MoveAndTurnAnEntity)
{
    play();
    runLua("setEntityAngle('bob', 90) setEntityPos('bob', -700, 400) setEntityVel('bob', 0, -50)");
    const auto bob = ScriptableEntities::instance().getEntity("bob");
    // Angle and position are read from the body with no step in between, so the calls must have
    // reached it at once.
    EXPECT_NEAR(bob->getBodyAngle(), 90, 0.01);
    EXPECT_NEAR(bob->getBodyPos().x, -700, 0.01);
    EXPECT_NEAR(number("select(2, getEntityVel('bob'))"), -50, 0.01);
}

TEST_F(ScriptsTest, RemoveAnEntityOrFeedItToThePlayer)
{
    play();
    runLua("removeEntity('bob') eatEntity('player_0', 'stayer')");
    // Being eaten takes a while, so the stayer is not gone at once.
    game.wait(2);
    EXPECT_EQ(evalLua("entityIsAlive('bob'), entityIsAlive('stayer')"), "false false");
    EXPECT_EQ(evalLua("countNumEntity('clownfish_base')"), "0.0");
    EXPECT_GT(number("getPlayerArea()"), 2000);
}

TEST_F(ScriptsTest, NobodyEatsItself)
{
    play();
    runLua("eatEntity('player_0', 'player_0')");
    game.wait(2);
    EXPECT_EQ(evalLua("entityIsAlive('player_0')"), "true");
}

TEST_F(ScriptsTest, CreatedEntitiesJoinTheLayerOfTheCharacters)
{
    play();
    ElementEngine& engine = *window.getLevel()->getElementEngine();
    // Makes a second layer that of the characters, so that the expected 1 cannot come from falling
    // back on layer 0.
    engine.addLayer();
    window.getLevel()->setCharacterLayerNum(1);
    runLua("fish = createEntity('clownfish_base', 0, 900, 0, 0, 0, 500)");
    const auto fish = ScriptableEntities::instance().getEntity(evalLua("fish"));
    EXPECT_EQ(engine.findElementLayer(fish.get()), 1);
}

TEST_F(ScriptsTest, ChangingAPlayersSizeIsCheating)
{
    play();
    // This must come before mult, since the mark of having cheated would hide whether counting
    // specials sets it, too.
    runLua("addSpecialEaten(0)");
    EXPECT_FALSE(window.getCheated()) << "levels whose scripts count specials record no victory";
    runLua("mult(2)");
    EXPECT_TRUE(window.getCheated());
}

// Developers type this into the console.
TEST_F(ScriptsTest, MakeOnePlayerOrBothBigger)
{
    play(2);
    const double first = number("getGooArea(0)");
    const double second = number("getGooArea(1)");
    // All three calls must do nothing: neither change a size nor shrink anybody by a negative
    // factor.
    runLua("bigger(5) mult() mult(-2)"); // there is no such player, and no such factor
    EXPECT_EQ(number("getGooArea(0)"), first);
    EXPECT_EQ(number("getGooArea(1)"), second);

    runLua("bigger(0.6)"); // rounded, this is the second player
    const double bigger = number("getGooArea(1)");
    EXPECT_GT(bigger, 1.5 * second);
    // No player is named, so both double in size.
    runLua("mult(2)");
    EXPECT_NEAR(number("getGooArea(0)"), 2 * first, 0.01);
    EXPECT_NEAR(number("getGooArea(1)"), 2 * bigger, 0.01);
    EXPECT_EQ(number("getPlayerArea(1)"), number("getGooArea(1)"));
}

// In a deadly level, hunters swallow the player whole.
TEST_F(ScriptsTest, AnyLevelIsInEffectDeadlyAtVeryHard)
{
    Options::instance().setDifficulty(difficultyToInt("veryhard"));
    play();
    // The level itself is not marked as deadly; only the difficulty makes it so in effect.
    EXPECT_EQ(evalLua("isLevelDeadly(), isLevelEffectDeadly()"), "false true");
}

TEST_F(ScriptsTest, ChangeTheRulesOfPlayForOneLevel)
{
    play();
    const auto rules = [&] {
        return std::array{window.getAllowAirControl(), window.getOverridePlayerEating(),
                          window.getDrawAirParticles()};
    };
    // Each value is the opposite of what a new level begins with, so both the change and the
    // return to the default can be seen.
    runLua("setAllowAirControl(true) setOverridePlayerEating(true) setDrawAirParticles(false)");
    // The extra parentheses keep the macro from taking the commas inside the braces for separators
    // between its arguments.
    EXPECT_EQ(rules(), (std::array{true, true, false}));
    play();
    EXPECT_EQ(rules(), (std::array{false, false, true}));
}

TEST_F(ScriptsTest, TheViewOfAllCamerasCoversBothPlayers)
{
    play(2);
    ASSERT_EQ(window.getNumCameras(), 2);
    // The second player goes right and down, so that the left and top edges come from the first
    // camera and the right and bottom ones from the second. The wait lets the camera follow.
    runLua("setEntityPos('player_1', 1200, 1000)");
    game.wait(2);
    EXPECT_EQ(runLua(R"(local left, top = getViewExtents(0)
                        local _, _, right, bottom = getViewExtents(1)
                        local l, t, r, b = getViewExtentsAllCameras()
                        return l == left, t == top, r == right, b == bottom, right > 1200)"),
              "true true true true true");
}

TEST_F(ScriptsTest, CanLeadToTheNextSubLevel)
{
    play();
    // The player's 2000 are already above the new limit, so the move follows without a meal.
    runLua("setNextLevelTriggerArea(1000)");
    game.step(2);
    EXPECT_EQ(window.getLevelFilename(), "pond1b");
}

TEST_F(ScriptsTest, CanCountSpecialsUntilTheLevelIsWon)
{
    play();
    window.nextInMultiLevel(); // to the last sub-level
    window.setLevelTime(10);   // no level is won in its first seconds
    window.getMultiLevel()->setVictoryType(MultiLevel::specials);
    window.getMultiLevel()->setNumSpecialEntities(4);
    // 3 of the 4 specials are not enough; the one added below makes up the number.
    runLua("addSpecialEaten(2.6)"); // counts as 3
    EXPECT_FALSE(window.checkVictoryAchieved());
    runLua("addSpecialEaten(1)");
    EXPECT_TRUE(window.checkVictoryAchieved());
}

TEST_F(ScriptsTest, AFireBurnsWhereItIsAskedForAndAsLarge)
{
    play();
    // Returns the size of a flame.
    const auto burnAt = [&](const std::string& call, const BGUI::Vector2d& place) {
        // Clears away the flames of earlier calls, so that only this one is measured. It also
        // makes the order of the two calls in the last comparison unimportant.
        window.getAdditiveParticleEngine().clearActive();
        runLua(call);
        float size = 0;
        window.getAdditiveParticleEngine().forEachActive([&](const Particle& flame) {
            EXPECT_LT((flame.pos - place).getR(), 100) << call;
            size = std::max(size, flame.size);
        });
        // The size stays 0 if there is no flame at all, so this also shows that something burns.
        EXPECT_GT(size, 0) << call;
        return size;
    };
    burnAt("createEarthExplosion(-250, 450)", {-250, 450});
    EXPECT_GT(burnAt("createFlameBurst(250, 500, 2)", {250, 500}),
              1.3 * burnAt("createFlameBurst(250, 500, 1)", {250, 500}));
}

TEST_F(ScriptsTest, AnArrowNeedsAPathOfTheLevel)
{
    play();
    // One name is unknown and the other is the path from the constructor. The failure of the first
    // call must not stop the second.
    runLua("createTutArrow('lost', 'unknown') createTutArrow('arrow', 'route')");
    EXPECT_FALSE(window.getTutArrowEngine().hasTutArrow("lost"));
    EXPECT_TRUE(window.getTutArrowEngine().hasTutArrow("arrow"));
}

TEST_F(ScriptsTest, ReadyMadeEffectsAppearWhereTheyAreAskedFor)
{
    play();
    ParticleEngine& engine = window.getParticleEngine();
    // Gives the engine's functions short Lua names for this test, so that the loop can call each
    // by its name.
    ScriptBindings bindings;
    bindings.add("cannon", engine, &ParticleEngine::luaCreateCannonParticles);
    bindings.add("inventor", engine, &ParticleEngine::luaCreateInventorExplosionParticles);
    bindings.add("building", engine, &ParticleEngine::luaCreateBuilding1ExplosionParticles);

    for (const std::string function : {"cannon", "inventor", "building"}) {
        engine.clearActive();
        // An empty answer means that the call has raised no error.
        EXPECT_EQ(runLua(function + "(400, -700)"), "");
        EXPECT_GT(engine.getNumActive(), 20) << function << " makes hardly any smoke";
        EXPECT_LT(engine.getNumActive(), 1000) << function << " makes too many particles";
        engine.forEachActive([](const Particle& puff) {
            EXPECT_LT((puff.pos - BGUI::Vector2d(400, -700)).getR(), 130);
        });
    }
}

TEST_F(ScriptsTest, DamageAnEntityAsABiteWould)
{
    play();
    constexpr double bite = 0.25; // of the player's area
    ScriptableEntities::instance().getEntity("bob")->setFracDamage(bite);
    // Raises the area from 2000 to 6000. With a damage factor of 1, a bite of a quarter would
    // leave 4500, well above the 2000 at which the loss would stop.
    runLua("mult(3)"); // no bite makes a player smaller than it began
    const double before = number("getPlayerArea()");
    runLua("damageEntity('bob', 'player_0')");
    EXPECT_NEAR(number("getPlayerArea()"), before * (1 - bite * window.getDifficultyDamageMult()),
                0.01);
}

TEST_F(ScriptsTest, AnimateAnEntity)
{
    play();
    runLua("setAnim('player_0', 'attack', 1, 0, false)");
    EXPECT_EQ(game.player().getAnimType(), AnimationSlot::attack);
    runLua("playAnimBlend('player_0', 'swim', 1, true, 0.2)");
    // During a blend, the new animation is the one being moved to, so it is asked for separately
    // from the current one.
    EXPECT_EQ(game.player().getToAnimationType(), AnimationSlot::swim);

    // Starts afresh, because the attack set above could otherwise make the next check pass by
    // itself.
    play();
    runLua("playAnim('player_0', 'attack', 1, false)");
    EXPECT_EQ(game.player().getAnimType(), AnimationSlot::attack);
}

TEST_F(ScriptsTest, WhatTheyCreateIsHeard)
{
    play();
    runLua("createEntity('jump_hoop_base', 0, 300, 0, 0, 0, 15000, 0, 0)");
    // The level does not contain a hoop when it starts, so its sound has to be loaded when the
    // script creates one.
    EXPECT_TRUE(SoundEffectSystem::instance().getSoundEffect("ring")->isLoaded());
}

TEST_F(ScriptsTest, WhatTheyDestroyExplodes)
{
    play();
    // createEntity returns the name of the new entity, which is passed straight on.
    runLua("destroyEntity(createEntity('torpedo_base', 0, 700, 0, 0, 0, 900, 0, 0))");
    EXPECT_TRUE(game.isHeard("explosion"));
}

TEST_F(ScriptsTest, GiveThePlayerItsFourVoices)
{
    const std::pair<std::string, const char*> voices[] = {{"playerYumYumSound", "gooyumyum2"},
                                                          {"playerDamageSound", "goohurt2"},
                                                          {"playerVictorySound", "goovictory2"},
                                                          {"playerEatenSound", "goodie2"}};
    play();
    for (const auto& [function, voice] : voices) {
        // Silence first, so that a voice from the round before is not taken for this one.
        SoundEffectSystem::instance().stopAllSounds();
        runLua(function + "()");
        // Looks for all four voices each time: the right one must be heard and the other three
        // must not.
        for (const auto& [_, other] : voices)
            EXPECT_EQ(game.isHeard(other), other == voice) << function;
    }
}

TEST_F(ScriptsTest, EveryFunctionStandsWrongArgumentsInsideAndOutsideALevel)
{
    // All that is written in C++, except for Lua's own library.
    runLua(R"(
        local own = " assert collectgarbage dofile error getmetatable ipairs loadfile next pairs pcall "
            .. "print rawequal rawget rawlen rawset require select setmetatable tonumber tostring "
            .. "type xpcall "
        names = {}
        for name, value in pairs(_G) do
            if type(value) == "function" and debug.getinfo(value).what == "C"
                and not own:find(" " .. name .. " ", 1, true) then
                names[#names + 1] = name
            end
        end
        table.sort(names)

        function try(f)
            f()
            for _, v in ipairs { {}, true, "x", 0, -1, 1e-300, 0/0, 1e300, -math.huge, math.huge } do
                f(v, v, v, v, v, v, v, v, v, v)
                f("player_0", v, v, v, v)
                f("player_0", "swim", v, v, v)
                f("clownfish_base", v, v, v, v, v, v, v, v, v)
            end
        end)");
    const int count = int(number("#names"));
    // If the search found hardly anything, the loop would pass without testing much.
    ASSERT_GT(count, 110);

    for (const bool inLevel : {false, true}) {
        // Lua counts from 1, hence the range.
        for (int i = 1; i <= count; ++i) {
            const std::string name = evalLua("names[" + std::to_string(i) + "]");
            SCOPED_TRACE(name);
            // A new level for each function, as the one before may have left nothing of the level
            // to test with.
            if (inLevel)
                play();
            EXPECT_EQ(runLua("try(" + name + ")"), "");
            // Some effects show only when the game goes on or draws a frame, so a bad value that
            // was merely stored gets a chance to do harm here.
            game.step(3);
            if (inLevel)
                game.draw();
            // One of the functions tried may have changed the speed of the game, which would carry
            // over to the next.
            runLua("setSpeed(1)");
        }
    }
}
