/*
 * Checks that a Lua script in the game's data can build definitions of creatures and things and
 * add them to the shared registry. Most tests pass a script to run(), which writes it to the
 * expected path and loads it, and then look up the results by name. The script's functions work on
 * a current definition, visual rep or controller, so the order of its calls matters: create,
 * change, attach, register. Wrong calls are expected to be ignored, while a Lua error stops the
 * script but keeps what it has registered.
 */
#include "scripting/DefinitionScripts.h"

#include "ai/creatures/ControllerAttack.h"
#include "entities/ElementEntity.h"
#include "entities/definitions/EatenEntityDefs.h"
#include "entities/definitions/ElementEntityDefs.h"
#include "entities/look/VisualRepImages.h"
#include "support/Game.h"
#include "support/LogCapture.h"
#include "support/RunLua.h"

#include <gtest/gtest.h>

#include <fstream>
#include <regex>

namespace {

// Two calls are wrong on purpose and must change nothing: the colour of two parts and the attack
// rule with three arguments. The static body is set after the hunter was registered, which works
// because the registry and the script share one definition. The cub is copied after that, so it
// has to switch the static body off again.
constexpr const char* hunterAndCub = R"(
    entDefNew()
    entDefSetName("hunter")
    entDefSetColour(1, 0, 0)
    entDefSetColour(0.5, 0.5)
    entDefAddEntityReaction("hunter", 2, 3) -- hurts smaller ones
    conAttackNew()
    conAttackAddAffectEntity("pebble")
    conAttackAddAffectEntity("hunter", 2, "one too many")
    entDefAddConAttack()
    conAttackSetShotPos(0.5, 0.25)
    eatenEntityDefsAddAndSetEaten()
    elementEntityDefsAddDef()
    entDefSetStaticBody(true)

    entDefNewCopy("hunter")
    entDefSetName("cub", false) -- rules for hunters apply to it, too
    entDefSetStaticBody(false)
    eatenEntityDefsSetEatenName("hunter")
    elementEntityDefsAddDef()

    eatenEntityDefsInitDefs()
    setAICategoriesFromStrings())";

// Authors can add creatures and things with a script in the game's data.
class DefinitionScriptsTest : public testing::Test {
protected:
    // False means that the file could not be written or that the script failed.
    bool run(const std::string& script)
    {
        return host::files::writeAtomic(DefinitionScripts::getScriptPath(), script) &&
               scripts.loadElementEntityDefs();
    }

    support::LogCapture log;
    support::Game game;
    ElementEntityDefs& registry = ElementEntityDefs::instance();
    DefinitionScripts scripts{registry};
};

}

TEST_F(DefinitionScriptsTest, BuildsADefinitionAndACopyOfIt)
{
    ASSERT_TRUE(run(hunterAndCub));
    const auto hunter = registry.getDef("hunter");
    const auto cub = registry.getDef("cub");
    ASSERT_TRUE(hunter && cub);
    EXPECT_EQ(hunter->getColour(), BGUI::Colour(1, 0, 0, 1)) << "a colour of two parts counts";
    EXPECT_TRUE(hunter->getStaticBody()) << "a change after the definition was added is lost";
    EXPECT_FALSE(cub->getStaticBody());
    EXPECT_EQ(cub->getAICategory(), hunter->getAICategory());
    EXPECT_EQ(cub->getEatenEntityIndex(), EatenEntityDefs::instance().getIndexFromName("hunter"));
}

// The game copies its own creatures in the same way.
TEST_F(DefinitionScriptsTest, ACopyReactsAndAttacksLikeItsOriginal)
{
    ASSERT_TRUE(run(hunterAndCub));
    const auto hunter = registry.getDef("hunter");
    const auto cub = registry.getDef("cub");
    // The reaction depends on size: at 200 against 100 the hunter damages the cub, while the cub,
    // with the same rule copied, merely slides off the larger hunter.
    hunter->setActualArea(200);
    cub->setActualArea(100);
    EXPECT_EQ(hunter->getReactionEffect(*cub, ContactKind::body), EntityReaction::damage);
    EXPECT_EQ(cub->getReactionEffect(*hunter, ContactKind::body), EntityReaction::slide);

    ASSERT_EQ(cub->getNumControllers(), 1);
    const auto& attack = dynamic_cast<ControllerAttack&>(*cub->getController(0));
    EXPECT_EQ(attack.getTargetRules().size(), 1u) << "a call with too many arguments counts";
    EXPECT_EQ(attack.getWeapon().muzzle, BGUI::Vector2d(0.5, 0.25));
}

TEST_F(DefinitionScriptsTest, DefinesAThingInOneCall)
{
    // The call needs all five arguments, even if the last is empty; with four it defines nothing.
    // The colour is written as hexadecimal red, green and blue, so "00ff00" becomes (0, 1, 0) with
    // full opacity.
    ASSERT_TRUE(run(R"(
        entDefCreateStaticEntity("pebble", "ok", "particle1", "00ff00", "")
        entDefCreateStaticEntity("too_few", "ok", "particle1", "00ff00")
        eatenEntityDefsInitDefs())"));
    const auto pebble = registry.getDef("pebble");
    ASSERT_TRUE(pebble);
    EXPECT_TRUE(pebble->getStaticBody() && pebble->getSprite());
    EXPECT_EQ(pebble->getEffectColour(), BGUI::Colour(0, 1, 0, 1));
    EXPECT_GE(pebble->getEatenEntityIndex(), 0);
    EXPECT_FALSE(registry.getDef("too_few")) << "a call with too few arguments counts";
}

// A visual rep is what a creature or thing looks like. Pictures may be added to it after a definition has it.
TEST_F(DefinitionScriptsTest, ADefinitionTakesAVisualRepOnceWithItsLaterPictures)
{
    // The first picture is added to a rep whose definition has already been replaced, which must
    // do no harm. The sign is given the same rep twice but counts it once, and sees both pictures
    // that are added afterwards.
    ASSERT_TRUE(run(R"(
        entDefNew() visRepImagesNew() entDefAddVisualRepIm()
        entDefNew() -- the first definition is never registered, and its rep is still current
        visRepImagesAddImage("particle1")

        entDefSetName("sign") visRepImagesNew()
        entDefAddVisualRepIm() entDefAddVisualRepIm()
        visRepImagesAddImage("particle1") visRepImagesAddImageLockColour("particle2")
        elementEntityDefsAddDef())"));

    const auto sign = registry.getDef("sign");
    ASSERT_EQ(sign->getNumVisualReps(), 1);
    EXPECT_EQ(dynamic_cast<VisualRepImages&>(*sign->getVisualRep(0)).getNumSprites(), 2);
}

// A safeguard: the game looks for the script before it loads one.
TEST_F(DefinitionScriptsTest, WithoutAScriptThereIsNothingToLoad)
{
    EXPECT_FALSE(scripts.loadElementEntityDefs());
}

// It fails at "print", since such a script has no standard library.
TEST_F(DefinitionScriptsTest, AScriptThatFailsKeepsWhatItHasAddedBefore)
{
    EXPECT_FALSE(run("entDefNew() entDefSetName('early') elementEntityDefsAddDef()\nprint('hi')"));
    EXPECT_TRUE(registry.getDef("early"));
    EXPECT_EQ(log.count("elemententitydefs.lua:2:"), 1);
}

// The scripts of levels can add definitions, but give them no behaviours.
TEST_F(DefinitionScriptsTest, TheGamesStateGetsOnlyTheBasicFunctions)
{
    EXPECT_EQ(support::runLua("entDefNew() entDefSetName('live') elementEntityDefsAddDef() "
                              "return conEvadeNew"),
              "nil");
    EXPECT_TRUE(registry.getDef("live"));
}

// The script has no `pairs` to find the functions with, so the test takes their names from the source.
TEST_F(DefinitionScriptsTest, NoFunctionFailsAtWrongArgumentsOrMissingObjects)
{
    // The path is relative, so the test has to run from the root of the source tree. If the file
    // can't be opened, no names are found and the check of the count fails.
    std::ifstream file("src/scripting/DefinitionScripts.cpp");
    const std::string source(std::istreambuf_iterator<char>(file), {});
    // This finds quoted words with small letters followed by a capital, such as "entDefNew", but
    // not "hunter".
    const std::regex quotedName("\"([a-z]+[A-Z]\\w+)\"");

    std::string calls;
    int count = 0;
    for (std::sregex_iterator match(source.begin(), source.end(), quotedName), end; match != end;
         ++match, ++count)
        calls += "try(" + match->str(1) + ")\n";
    ASSERT_GT(count, 50) << "the functions are registered in another way now";

    // Each function is called with none, one, two, three, four and six arguments, for four odd
    // values: 24 calls per round. The first round selects an unknown definition, so there is no
    // object to work on; the second creates fresh ones. `fill` is declared before `try`, so that
    // `try` sees whichever function is assigned to it later. A single Lua error ends the script
    // and makes run() return false.
    EXPECT_TRUE(run(R"(
        local fill
        local function try(f)
            for i = 1, 4 do
                local v = ({ {}, "x", -1e300, 1e300 })[i]
                fill() f() fill() f(v) f(v, v) f(v, v, v) f(v, v, v, v) f(v, v, v, v, v, v)
            end
        end
        local function all() )" +
                    calls + R"( end
        fill = function() entDefSetEntityDef("nobody") end
        all()
        fill = function()
            entDefNew() visRepAnNew() visRepImagesNew()
            conZodiDedNew() conEvadeNew() conAvoidNew() conAttackNew()
        end
        all())"));
}

TEST(DefinitionScriptsAtStartUpTest, AScriptInTheDataAddsToTheCatalogue)
{
    // The script is written by the function passed to the game's constructor. The test doesn't
    // load it itself, so finding "scripted" shows that the game does so while starting.
    support::Game game(support::tablet, [] {
        ASSERT_TRUE(host::files::writeAtomic(DefinitionScripts::getScriptPath(), R"(
            entDefNewCopy("shark") entDefSetName("scripted") elementEntityDefsAddDef())"));
    });
    for (const char* name : {"shark", "scripted"})
        EXPECT_TRUE(ElementEntityDefs::instance().getDef(name)) << name;
}
