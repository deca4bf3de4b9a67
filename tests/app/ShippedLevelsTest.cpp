// What holds for all the levels of the map together. scripts/playthrough shows that each can be won.

#include "core/math/Vectors.h"
#include "core/text/StringTable.h"
#include "core/text/Text.h"
#include "entities/EntityEmitter.h"
#include "entities/control/ControllerRecords.h"
#include "entities/definitions/EatenEntityDefs.h"
#include "pilot/Chart.h"
#include "pilot/Playthrough.h"
#include "play/PlayerStarts.h"
#include "profile/MidLevelProgress.h"
#include "support/LogCapture.h"
#include "support/Play.h"
#include "support/RunLua.h"
#include "world/ElementEngine.h"
#include "world/Level.h"
#include "world/MultiLevel.h"
#include "world/PathEngine.h"
#include "world/elements/ElementPath.h"

#include <gtest/gtest.h>

#include <map>
#include <set>
#include <sstream>

namespace {

// Adds the kinds in a sub-level that the player can grow large enough to eat: there, or in the next one
// for a creature that comes along.
void addEdibleKinds(const MultiLevel& levels, int index, ElementEntity& player,
                    std::set<int>& kinds)
{
    constexpr double growthLimit = 1.25; // of the area that ends a sub-level

    ElementEngine::Elements elements;
    levels.getLevel(index)->getElementEngine()->getAllEntities(elements);
    for (const auto& element : elements) {
        const auto creature = elementEntityOf(element);
        const bool comesAlong = creature->getTransferLevels() > 0 && !creature->getEntityEmitter();
        const int last = std::min(index + comesAlong, levels.getNumLevels() - 1);
        const double end = levels.getLevel(last)->triggerArea;
        const bool growsOn =
            last == levels.getNumLevels() - 1 && levels.getNumSpecialEntities() > 0;
        player.setActualArea(
            levels.convertLevelArea(end * (growsOn ? growthLimit : 1), last, index));
        if (player.wouldEat(*creature))
            kinds.insert(creature->getEatenEntityIndex());
    }
}

// Where a player can swim or leap to from the start.
pilot::Chart chartOf(const Level& level, const ElementEntity& player)
{
    constexpr double halfHeight = 20, highestLeap = -400;

    pilot::Chart chart(level, player);
    chart.survey(*getAverageGooStart(level, 1), halfHeight, highestLeap);
    return chart;
}

// Lists a few places of a sub-level where a player may arrive, and that have no way to its start.
std::string findTraps(const MultiLevel& levels, int index, const ElementEntity& player)
{
    constexpr double apart = 100, pushedOut = 40; // physics frees a player from so much wall
    constexpr std::size_t longestList = 80;

    const Level &before = *levels.getLevel(index - 1), &level = *levels.getLevel(index);
    const pilot::Chart from = chartOf(before, player), to = chartOf(level, player);
    std::string traps;
    for (double y = before.edges.top; y < before.edges.bottom; y += apart)
        for (double x = before.edges.left; x < before.edges.right; x += apart) {
            const BGUI::Vector2d arrival = levels.convertLevelPoint({x, y}, index - 1, index);
            if (std::isfinite(from.costTo({x, y}, 0)) && traps.size() < longestList &&
                !(level.edges.holds(arrival) && std::isfinite(to.costTo(arrival, pushedOut))))
                traps +=
                    std::to_string(int(arrival.x)) + " " + std::to_string(int(arrival.y)) + ", ";
        }
    return traps;
}

// Tells whether the creature has a back, and a path carries it to where that is below.
bool ridesUpsideDown(const ElementEntity& creature, const Level& level)
{
    constexpr int samples = 200;
    constexpr double steepest = 110; // degrees; some go straight up

    const auto route = creature.getContVarPathFollow();
    if (!route || route->type != ContVarPathFollow::moveAlong || !creature.getSidescrollAnimation())
        return false;

    const BGUI::Path& path = level.getPathEngine()->getPath(route->pathName)->getPath();
    for (int i = 0; i < samples; ++i)
        if (BGUI::angleBetween(path.getDirectionAtPos(double(i) / samples),
                               creature.getFlipY() ? 180 : 0) > steepest)
            return true;
    return false;
}

// Returns whether the condition held within so many seconds of play. It closes the tips.
bool playUntil(support::Play& game, double seconds, const std::function<bool()>& condition)
{
    const double end = game.window().getGameTime() + seconds;
    const auto isTimeUp = [&] {
        if (game.window().isTipVisible())
            game.key(host::Key::enter);
        return condition() || game.window().getGameTime() > end;
    };
    return game.waitUntil(isTimeUp, 3 * seconds) && condition();
}

}

TEST(ShippedLevelsTest, OfferEveryKindOfTheGalleryAsFood)
{
    support::Play game;
    std::set<int> edible;
    for (const LevelKey& key : pilot::allLevels(1)) {
        ASSERT_TRUE(game.startLevel(key.name)) << key.name;
        const MultiLevel& levels = *game.window().getMultiLevel();
        for (int i = 0; i < levels.getNumLevels(); ++i)
            addEdibleKinds(levels, i, game.player(), edible);
    }

    const EatenEntityDefs& kinds = EatenEntityDefs::instance();
    for (int kind = 0; kind < kinds.getNumDefs(); ++kind)
        EXPECT_TRUE(edible.contains(kind)) << kinds.getDef(kind)->getName();
}

// All sub-levels are loaded at once, so a script would find only the last creature of a name.
TEST(ShippedLevelsTest, GiveNoScriptNameTwice)
{
    support::Play game;
    for (const LevelKey& key : pilot::allLevels(1)) {
        ASSERT_TRUE(game.startLevel(key.name)) << key.name;
        const MultiLevel& levels = *game.window().getMultiLevel();
        std::set<std::string> taken;
        for (int i = 0; i < levels.getNumLevels(); ++i) {
            ElementEngine::Elements elements;
            levels.getLevel(i)->getElementEngine()->getAllEntities(elements);
            for (const auto& element : elements) {
                const ElementEntity& entity = *elementEntityOf(element);
                const std::string& scriptName = entity.getScriptableName();
                if (scriptName.empty() || entity.getWasEmitted()) // that one has its emitter's name
                    continue;
                EXPECT_TRUE(taken.insert(scriptName).second)
                    << scriptName << " in " << levels.getLevel(i)->getFilename();
            }
        }
    }
}

// A counter shows only numbers, so a tip says at once what they count. Whoever continues the level after a new start
// of the game hears it again.
TEST(ShippedLevelsTest, SayAtTheirStartHowManyOfWhatWin)
{
    const std::map<int, std::string> words = {{3, "three"},   {4, "four"},   {5, "five"},
                                              {6, "six"},     {8, "eight"},  {10, "ten"},
                                              {12, "twelve"}, {30, "thirty"}};

    support::Play game;
    const auto expectNumber = [&] {
        const int count = game.window().getMultiLevel()->getNumSpecialEntities();
        EXPECT_TRUE(game.waitUntil([&] { return game.window().isTipVisible(); }, 3));
        const auto word = words.find(count);
        const std::string number = word == words.end() ? std::to_string(count) : word->second;
        const std::string tip = BGUI::stringToLower(game.window().getTipWindow().getTipText());
        EXPECT_TRUE(count == 1 || tip.find(number) != std::string::npos) << tip;
    };
    for (const LevelKey& key : pilot::allLevels(1)) {
        SCOPED_TRACE(key.name);
        ASSERT_TRUE(game.startLevel(key.name));
        const MultiLevel* levels = game.window().getMultiLevel();
        if (levels->getVictoryType() != MultiLevel::specials)
            continue;

        std::vector<std::string> later;
        for (int i = 1; i < levels->getNumLevels(); ++i)
            later.push_back(levels->getLevel(i)->getFilename());
        expectNumber();
        for (const std::string& subLevel : later) {
            SCOPED_TRACE(subLevel);
            game.restart();
            MidLevelProgress::instance().updateNextLevelInMulti(
                {key, Options::instance().getDifficulty(), subLevel, 100});
            ASSERT_TRUE(game.startLevel(key.name));
            expectNumber();
        }
    }
}

// Those who ride a path are turned its way, but never mirrored.
TEST(ShippedLevelsTest, CarryNobodyUpsideDown)
{
    const std::set<std::string> jokes = {"slidehard2a"}; // its whales slide on their backs, too

    support::Play game;
    for (const LevelKey& key : pilot::allLevels(1)) {
        ASSERT_TRUE(game.startLevel(key.name)) << key.name;
        const MultiLevel& levels = *game.window().getMultiLevel();
        for (int i = 0; i < levels.getNumLevels(); ++i) {
            const Level& level = *levels.getLevel(i);
            ElementEngine::Elements elements;
            level.getElementEngine()->getAllEntities(elements);
            for (const auto& element : elements)
                EXPECT_TRUE(jokes.contains(level.getFilename()) ||
                            !ridesUpsideDown(*elementEntityOf(element), level))
                    << elementEntityOf(element)->getName() << " in " << level.getFilename();
        }
    }
}

// Whoever starts or resumes a level has time to look around, even where a bite is the end.
TEST(ShippedLevelsTest, SwallowNobodyWhoHasJustArrived)
{
    constexpr double grace = 3;

    support::Play game;
    Options::instance().setDifficulty(4);
    std::set<std::pair<std::string, bool>> seen; // the long levels repeat the short ones
    for (const LevelKey& key : pilot::allLevels(2)) {
        ASSERT_TRUE(game.startLevel(key.name, 2, key.deadly)) << key.name;
        const int count = game.window().getMultiLevel()->getNumLevels();
        for (int i = 0; i < count; ++i) {
            const std::string subLevel = game.window().getMultiLevel()->getLevel(i)->getFilename();
            if (!seen.emplace(subLevel, i > 0).second)
                continue;
            if (i > 0) {
                MidLevelProgress::instance().updateNextLevelInMulti({key, 4, subLevel});
                ASSERT_TRUE(game.startLevel(key.name, 2, key.deadly));
            }
            const auto isOver = [&] {
                const auto isGone = [](const auto& player) {
                    return player->isDead() || player->getBeingEaten();
                };
                return isGone(game.window().getZodiDed(0)) || isGone(game.window().getZodiDed(1));
            };
            EXPECT_FALSE(playUntil(game, grace, isOver)) << subLevel;
        }
    }
}

// The ice slopes down to the seam between two floes, where a player would rest for ever.
TEST(ShippedLevelsTest, BringStrandedPlayersBackIntoTheWater)
{
    constexpr double patience = 20;

    support::Play game;
    ASSERT_TRUE(game.startLevel("iceburg1"));
    game.player().setBodyTransform({-2220, 200}, 0); // in a hole of the ice
    game.step();
    game.player().setBodyTransform({-3330, -100}, 0);
    game.step();
    ASSERT_FALSE(game.player().isUnderwater());
    EXPECT_TRUE(playUntil(game, patience, [&] { return game.player().isUnderwater(); }));
}

// On a slope, ice and geyser would carry a player who doesn't steer past food, lap after lap, until he wins.
TEST(ShippedLevelsTest, HoldWhoeverRestsAtTheStartOfASlide)
{
    constexpr double arrival = 2, rest = 12, drift = 200; // seconds and pixels

    support::Play game;
    const auto playFor = [&](double seconds) { playUntil(game, seconds, [] { return false; }); };
    for (const std::string name : {"slideeasy1", "slideeasy2", "slidehard1", "slidehard2"}) {
        ASSERT_TRUE(game.startLevel(name, 2));
        const int count = game.window().getMultiLevel()->getNumLevels();
        for (int i = 0; i < count; ++i) {
            const std::string subLevel = game.window().getMultiLevel()->getLevel(i)->getFilename();
            SCOPED_TRACE(subLevel);
            if (i > 0)
                support::runLua("startOnSubLevel('" + subLevel + "')");
            playFor(arrival);
            ASSERT_EQ(game.window().getLevelFilename(), subLevel);
            const double first = game.player(0).getPos().x, second = game.player(1).getPos().x;
            playFor(rest);
            EXPECT_NEAR(game.player(0).getPos().x, first, drift);
            EXPECT_NEAR(game.player(1).getPos().x, second, drift);
        }
    }
}

// One mouse moves only one of the creatures, which would look like a fault of the game.
TEST(ShippedLevelsTest, TellTwoPlayersFirstHowTheySteer)
{
    struct Start {
        std::string level;
        int players;
        std::size_t tips;
    };
    const Start starts[] = {
        {"barrel1", 1, 0}, {"barrel1", 2, 1}, {"pac1", 2, 2}}; // "pac1" has a tip of its own
    for (const auto& [level, players, count] : starts) {
        SCOPED_TRACE(level + " with " + std::to_string(players));
        support::Play game; // forgets which tips it has shown
        ASSERT_TRUE(game.startLevel(level, players));
        std::vector<std::string> tips;
        while (game.waitUntil([&] { return game.window().isTipVisible(); }, 2)) {
            tips.push_back(game.window().getTipWindow().getTipText());
            game.wait(0.5);
            game.key(host::Key::enter);
            game.wait(0.5);
        }
        ASSERT_EQ(tips.size(), count);
        if (players == 2) {
            EXPECT_EQ(tips[0], BGUI::StringTable::instance().getString("twosteeringtip"));
        }
    }
}

// An arrow leads players to food, which often lies on the next ledge below. It must point to the open end of their own
// ledge, since an arrow through the ice would hold them where they are.
TEST(ShippedLevelsTest, LeadTheWayToFoodDownTheLedgesOfASlide)
{
    struct Place {
        std::string subLevel;
        double x, y;
        int side; // where the ledge is open: 1 to the right, -1 to the left, 0 on both sides
    };
    const Place places[] = {
        {"slideeasy1a", -1200, -7610, 1}, {"slideeasy1a", 1000, -7150, 1},
        {"slideeasy1a", 1400, -6890, -1}, {"slideeasy2c", 400, -5220, 1},
        {"slideeasy2c", -360, -5220, -1}, {"slideeasy2c", -1400, -4850, 1},
        {"slideeasy2c", 300, -3620, -1},  {"slideeasy2c", 150, -3550, 0},
        {"slidehard2a", -1400, -6140, 1}, {"slidehard2a", -1000, -4900, -1},
    };
    support::Play game;
    for (const auto& [subLevel, x, y, side] : places) {
        const std::string place = std::to_string(x) + ", " + std::to_string(y);
        SCOPED_TRACE(subLevel + " " + place);
        ASSERT_TRUE(game.startLevel(subLevel.substr(0, subLevel.size() - 1)));
        if (game.window().getLevelFilename() != subLevel)
            support::runLua("startOnSubLevel('" + subLevel + "')");
        game.wait(1);
        support::runLua("setEntityPos('player_0', " + place + ")");
        // Returns where the goal lies from the player, while the only food lies there from him.
        const auto goalWithFoodAt = [x = x, y = y](double right, double below) {
            std::istringstream answer(
                support::runLua("function findFood() return " + std::to_string(x + right) + ", " +
                                std::to_string(y + below) + " end return findGoal(0)"));
            BGUI::Vector2d found;
            answer >> found.x >> found.y;
            return found - BGUI::Vector2d(x, y);
        };
        if (side == 0) {
            EXPECT_NEAR(goalWithFoodAt(-300, 200).x, -300, 1);
            EXPECT_NEAR(goalWithFoodAt(300, 200).x, 300, 1);
            continue;
        }
        const BGUI::Vector2d goal = goalWithFoodAt(0, 400); // behind the ice
        EXPECT_GT(goal.x * side, 0) << "it points to the closed end of the ledge";
        EXPECT_LT(goal.y, std::abs(goal.x) / 3) << "it points down through the ice";
        EXPECT_NEAR(goalWithFoodAt(300 * side, 130).y, 130, 1)
            << "it doesn't go straight to food on its own ledge";
    }
}

TEST(ShippedLevelsTest, TheLongOnesResumeInEverySubLevel)
{
    support::Play game;
    const support::LogCapture log;
    for (const std::string name : {"sink1", "dolphin2", "plankton1"}) {
        ASSERT_TRUE(game.startLevel(name));
        const int count = game.window().getMultiLevel()->getNumLevels();
        for (int i = 1; i < count; ++i) {
            const std::string subLevel = game.window().getMultiLevel()->getLevel(i)->getFilename();
            SCOPED_TRACE(subLevel);
            MidLevelProgress::instance().updateNextLevelInMulti(
                {{name}, Options::instance().getDifficulty(), subLevel, 100});
            ASSERT_TRUE(game.startLevel(name));
            const double area = game.player().getActualArea();
            game.wait(1);

            EXPECT_EQ(game.window().getLevelFilename(), subLevel);
            EXPECT_NEAR(game.window().getLevelTime(), 100.5, 0.6) << "the time so far is lost";
            EXPECT_TRUE(game.window().getLevel()->edges.holds(game.player().getPos()));
            EXPECT_GE(game.player().getActualArea(), area) << "bitten on arrival";
        }
    }
    for (const support::LogCapture::Line& line : log.lines)
        EXPECT_LT(line.priority, host::LogPriority::warning) << line.text;
}

// Wherever a player is when he has grown enough, he must not arrive in a rock or behind a wall.
TEST(ShippedLevelsTest, EachSubLevelOpensIntoTheNext)
{
    support::Play game;
    std::set<std::string> seen; // the long levels repeat the short ones
    for (const LevelKey& key : pilot::allLevels(1)) {
        ASSERT_TRUE(game.startLevel(key.name)) << key.name;
        const MultiLevel& levels = *game.window().getMultiLevel();
        for (int i = 1; i < levels.getNumLevels(); ++i) {
            const Level& level = *levels.getLevel(i);
            if (!level.goToStart && seen.insert(level.getFilename()).second) {
                EXPECT_EQ(findTraps(levels, i, game.player()), "")
                    << level.getFilename() << ": who arrives there can't get out";
            }
        }
    }
}

// The log and the players eat coconuts. The script itself has to find out who has eaten each, and a player may
// be anywhere by then.
TEST(ShippedLevelsTest, CountTheCoconutsThatThePlayerHasEaten)
{
    support::Play game;
    ASSERT_TRUE(game.startLevel("coconut2"));
    support::runLua("counted = 0; function addSpecialEaten(n) counted = counted + n end");
    game.wait(1);
    game.key(host::Key::enter); // closes the tip

    const auto isNextInMouth = [] {
        return support::evalLua("entityIsAlive(coconut2_newest[1]) and distanceBetweenPoints("
                                "0, 0, getEntityPos(coconut2_newest[1])) < 60") == "true";
    };
    ASSERT_TRUE(game.waitUntil(isNextInMouth, 10));
    support::runLua("eatEntity('player_0', coconut2_newest[1])");
    game.wait(0.5);
    EXPECT_EQ(support::evalLua("counted"), "1") << "eaten by a player far from the log";

    support::runLua("setOverridePlayerEating(true)");
    ASSERT_TRUE(game.waitUntil(isNextInMouth, 10));
    support::runLua("setEntityPos('player_0', getEntityPos(coconut2_newest[1]))");
    game.wait(1);
    EXPECT_EQ(support::evalLua("counted, entityIsAlive(coconut2_newest[1])"), "1 false")
        << "eaten by the log beside a player";

    ASSERT_TRUE(game.waitUntil(isNextInMouth, 10));
    ASSERT_TRUE(game.waitUntil(
        [] { return support::evalLua("entityIsAlive(coconut2_newest[1])") == "false"; }));
    support::runLua("setEntityPos('player_0', 3600, 200)");
    game.wait(2);
    EXPECT_EQ(support::evalLua("counted"), "1") << "half eaten by the log when the player left";
}

// From farther away it would blow up the submarines on its way, which then shelter nobody.
TEST(ShippedLevelsTest, TheScrapyardsTorpedoStartsNeitherTooNearNorTooFarFromThePlayers)
{
    constexpr double tooNear = 1700, tooFar = 3500;

    support::Play game;
    std::vector<double> distances;
    support::runLua("function wait() coroutine.yield() end"); // it wakes only after a minute
    for (const int players : {1, 2}) {
        ASSERT_TRUE(game.startLevel("junk1", players));
        EXPECT_TRUE(game.waitUntil([&] {
            if (game.window().isTipVisible())
                game.key(host::Key::enter);
            return support::evalLua("entityIsAlive('cse0')") == "true";
        }));
        distances.push_back(std::stod(support::evalLua("distanceToPlayers(getEntityPos('cse0'))")));
    }
    EXPECT_GT(distances[0], tooNear);
    EXPECT_LT(distances[0], tooFar);
    EXPECT_NEAR(distances[1], distances[0], 100)
        << "it isn't the nearer of two players that counts";
}

// An animal that is eaten leaves a gap between the others, and the next one must fill just that.
TEST(ShippedLevelsTest, TheSpoutsJuggleNoTwoAnimalsInOnePlace)
{
    constexpr double apart = 40;

    support::Play game;
    ASSERT_TRUE(game.startLevel("flying3"));
    const auto meet = [&game] {
        ElementEngine::Elements animals;
        game.window().getLevel()->getElementEngine()->getAllEntities(animals);
        std::erase_if(animals, [](const auto& animal) {
            return elementEntityOf(animal)->isPlayer() || elementEntityOf(animal)->isDead();
        });
        for (const auto& one : animals)
            for (const auto& other : animals)
                if (one != other && (one->getPos() - other->getPos()).getR() < apart)
                    return true;
        return false;
    };

    game.wait(1);
    game.key(host::Key::enter); // closes the tip
    game.wait(1);
    support::runLua("for n = 0, 40 do if entityIsAlive('cse' .. n) then"
                    " eatEntity('player_0', 'cse' .. n) break end end");
    EXPECT_FALSE(playUntil(game, 12, meet));
}

TEST(ShippedLevelsTest, AnOysterPinchesWhoIsInItsMouthAndNobodyAboveOrBehindIt)
{
    constexpr double period = 3.3; // seconds from one bite to the next

    support::Play game;
    ASSERT_TRUE(game.startLevel("clampdown1"));
    game.wait(1);
    game.key(host::Key::enter); // closes the tip
    // From the middle of the oyster, in its widths. Its pearl is too big to eat, since one that has lost its
    // pearl pinches nobody.
    struct Place {
        double right, up;
        const char* isPinched;
    };
    for (const auto& [right, up, isPinched] :
         {Place{0, 0.42, "false"}, Place{-0.38, 0, "false"}, Place{0, 0, "true"}}) {
        support::runLua("pinched = false; function damageEntity() pinched = true end");
        game.afterStep = [right, up] {
            support::runLua("local x, y = getEntityPos('oyster13')"
                            "local width = getEntityWidth('oyster13')"
                            "setEntityPos('player_0', x + width * " +
                            std::to_string(right) + ", y - width * " + std::to_string(up) + ")");
        };
        game.wait(period + 1);
        EXPECT_EQ(support::evalLua("pinched"), isPinched)
            << "at " << right << " to the right and " << up << " above";
    }
}
