/*
 * Checks the Lua state that the game's scripts share: start-up scripts, calls from C++, threads
 * and the binding of C++ functions. Start-up scripts have to be written before the manager is
 * first used, since creating it runs them. Several tests end by checking that the Lua stack is
 * empty, because a value left by each call would pile up.
 */
#include "scripting/ScriptManager.h"

#include "support/EndServices.h"
#include "support/GameFolders.h"
#include "support/LogCapture.h"
#include "support/RunLua.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

using support::evalLua;
using support::runLua;

namespace {

class ScriptManagerTest : public testing::Test {
protected:
    ~ScriptManagerTest() override { support::endServices(); }

    void writeScript(const std::string& name, const std::string& text)
    {
        const std::string folder = folders.data.path() + BGUI::Pathnames::instance().getScripts();
        std::filesystem::create_directories(folder);
        // The temporary stream is closed at the end of this statement, so the text is in the file
        // before a script is loaded.
        std::ofstream(folder + name) << text;
    }

    static int stackSize() { return lua_gettop(ScriptManager::instance().getScript()); }

    support::GameFolders folders;
    support::LogCapture log;
};

}

// `loadLevel` fails in such a script, since the map of levels adds it later.
TEST_F(ScriptManagerTest, RunsEveryStartUpScriptWhateverBecameOfTheOthers)
{
    writeScript("tips.lua", "order = 't' .. getSpeed()\nloadLevel('x')\norder = 'too far'");
    writeScript("levelmusic.lua", "order = 'not run'\n\nend");
    writeScript("scriptlevels.lua", "order = order .. 's' return 1, 2");

    EXPECT_EQ(evalLua("order"), "t1.0s");
    EXPECT_EQ(log.count("scripts/tips.lua:2:"), 1);
    EXPECT_EQ(log.count("scripts/levelmusic.lua:3:"), 1);
    EXPECT_EQ(stackSize(), 0);
}

TEST_F(ScriptManagerTest, AFailedCallIsLoggedAndLeavesNothingBehind)
{
    writeScript("tips.lua", "function good() called = true end\n"
                            "function bad() error('oops') end\n"
                            "function odd() error({}) end");
    ScriptManager& scripts = ScriptManager::instance();

    EXPECT_TRUE(scripts.callGlobal("good"));
    EXPECT_EQ(evalLua("called"), "true");
    EXPECT_TRUE(scripts.callGlobal(""));
    // These are three ways to fail: an error with a text, an error whose value is a table and so
    // has no text, and a name without a function. The empty name above counts as success.
    for (const char* name : {"bad", "odd", "missing"})
        EXPECT_FALSE(scripts.callGlobal(name)) << name;
    EXPECT_EQ(log.count("tips.lua:2: oops"), 1);
    EXPECT_EQ(log.count("no function missing"), 1);
    EXPECT_EQ(stackSize(), 0);
}

// Lua would collect a script that is still running as garbage if nothing held it.
TEST_F(ScriptManagerTest, AThreadSurvivesCollectionUntilItIsRemoved)
{
    runLua("weak = setmetatable({}, {__mode = 'v'})");
    lua_State* const thread = ScriptManager::instance().getScriptThread();
    ASSERT_FALSE(luaL_dostring(thread, "weak[1] = coroutine.running()"));
    EXPECT_EQ(runLua("collectgarbage() return #weak"), "1");

    ScriptManager::instance().removeScriptThread(thread);
    EXPECT_EQ(runLua("collectgarbage() return #weak"), "0");
    EXPECT_EQ(stackSize(), 0);
}

TEST_F(ScriptManagerTest, BindingsConvertWhateverIsPassed)
{
    ScriptBindings bindings;
    bindings.add("whole", [](int value) { return value; });
    bindings.add("flag", [](bool value) { return value; });
    bindings.add("text", [](const std::string& value) { return "<" + value + ">"; });
    bindings.add("maybe", [](std::optional<int> value) { return value.value_or(-1); });
    bindings.add("scale", [](BGUI::Vector2d point, double factor) { return point * factor; });

    // Whole numbers are rounded, so 2.5 gives 3, and are held within the range of int; what isn't
    // a number gives 0. As in Lua, 0 is true. A vector takes two arguments, so scale(1, 2, 3)
    // multiplies (1, 2) by 3 and returns two numbers.
    const std::pair<const char*, const char*> cases[] = {
        {"whole(2.5), whole('3'), whole(), whole({})", "3.0 3.0 0.0 0.0"},
        {"whole(1e300), whole(-math.huge), whole(0/0)", "2147483647.0 -2147483648.0 0.0"},
        {"flag(0), flag(nil), flag()", "true false false"},
        {"text('a'), text(7), text(true), text()", "<a> <7> <> <>"},
        {"maybe(0), maybe('x'), maybe()", "0.0 -1.0 -1.0"},
        {"scale(1, 2, 3)", "3.0 6.0"},
    };
    for (const auto& [expression, results] : cases)
        EXPECT_EQ(evalLua(expression), results) << expression;
}

// When the game ends, its screens go first. A script's finalizer may still call their functions.
TEST_F(ScriptManagerTest, AFunctionDoesNothingOnceItsOwnerIsGone)
{
    {
        // `value` is declared before `bindings` and so outlives it, which keeps the captured
        // reference valid for as long as the function is bound. `copy` is a second reference in
        // Lua that removing the global `get` doesn't reach.
        const auto value = std::make_unique<int>(7);
        ScriptBindings bindings;
        bindings.add("get", [&] { return *value; });
        EXPECT_EQ(runLua("copy = get return copy()"), "7.0");
    }
    EXPECT_EQ(evalLua("select('#', get()), select('#', copy())"), "0 0");
}

// When the game ends, Lua may have removed the function before the finalizer calls it.
TEST_F(ScriptManagerTest, AFinalizerMayCallARemovedFunction)
{
    // Lua calls finalizers in the reverse order of their marking, so this object, marked first,
    // has its turn after those marked later. `bindings` is destroyed after the manager here, which
    // must work too.
    runLua("last = setmetatable({}, {__gc = function() late() end})");
    ScriptBindings bindings;
    bindings.add("late", [text = std::string(100, 'x')] { return text; });
    ScriptManager::deleteInstance();
}
