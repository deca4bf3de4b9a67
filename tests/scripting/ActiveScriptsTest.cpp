/*
 * Checks how Lua scripts are started, resumed, queued by message and freed. The tests define Lua
 * functions that add letters to a global `trace`, start them from C++ or from Lua, step them with
 * update() and compare the trace. Coroutines also enter themselves in the table `threads`, which
 * shows after a collection whether something still holds them. A test's runLua and evalLua calls
 * share their globals, so one call can prepare what the next one reads.
 */
#include "scripting/ActiveScripts.h"

#include "support/EndServices.h"
#include "support/GameFolders.h"
#include "support/LogCapture.h"
#include "support/RunLua.h"

#include <gtest/gtest.h>

#include <string>

using support::evalLua;
using support::runLua;

namespace {

class ActiveScriptsTest : public testing::Test {
protected:
    ActiveScriptsTest()
    {
        // The keys of `threads` are weak, so the table itself keeps no coroutine alive. `forever`
        // yields two values, which the code that resumes it has to cope with.
        runLua(R"(
            trace = ""
            function note(text) trace = trace .. text end
            threads = setmetatable({}, {__mode = "k"})
            function track() threads[coroutine.running()] = true end
            function forever() track() while true do note("f") coroutine.yield(1, 2) end end)");
    }

    ~ActiveScriptsTest() override
    {
        // Members are destroyed after this body, so the running scripts are dropped by hand before
        // the services end.
        scripts.reset();
        support::endServices();
    }

    void update(int count = 1)
    {
        for (int i = 0; i < count; ++i) {
            scripts.update();
            scripts.processActivateScriptMessage();
        }
    }

    static bool areThreadsReleased()
    {
        return runLua("collectgarbage() return next(threads)") == "nil";
    }

    support::GameFolders folders;
    support::LogCapture log;
    ActiveScripts scripts;
};

}

// Each script notes its letter whenever it runs.
TEST_F(ActiveScriptsTest, RunsEachScriptOncePerUpdateUntilItEndsOrFails)
{
    // A start runs the script up to its first yield, which gives "oxf". In the first update
    // `failing` raises its error and `forever` adds an f; the second update adds another, hence
    // "oxfff".
    runLua(R"(function once() track() note("o") end
              function failing() track() note("x") coroutine.yield() error("oops") end)");
    for (const char* name : {"once", "failing", "forever"})
        scripts.activateScript(name);
    EXPECT_EQ(evalLua("trace"), "oxf");
    update(2);
    EXPECT_EQ(evalLua("trace"), "oxfff");
    EXPECT_EQ(log.count(":2: oops"), 1);
    scripts.reset();
    EXPECT_TRUE(areThreadsReleased()) << "an ended or failed script is never freed";
}

// Each update goes through all places, so their number must not grow with every script that starts.
TEST_F(ActiveScriptsTest, UsesThePlacesOfEndedScriptsAgain)
{
    runLua("function brief() coroutine.yield() end");
    scripts.activateScript("brief");
    scripts.activateScript("forever");
    EXPECT_EQ(scripts.getNewID(), 2); // the first free place
    // `brief` held place 0 and `forever` place 1. Now `brief` runs to its end, so place 0 is
    // handed out again.
    update();
    EXPECT_EQ(scripts.getNewID(), 0);
}

TEST_F(ActiveScriptsTest, SaysNothingOfALevelWithoutAScript)
{
    scripts.activateScript("missing");
    update();
    EXPECT_EQ(log.count("no function"), 0);
}

// The game does this before it loads a level.
TEST_F(ActiveScriptsTest, AResetEndsAndFreesWhatRuns)
{
    scripts.activateScript("forever");
    EXPECT_EQ(evalLua("trace"), "f");
    scripts.reset();
    update();
    EXPECT_EQ(evalLua("trace"), "f") << "it still runs";
    EXPECT_TRUE(areThreadsReleased());
}

// A message starts a function at the end of the update.
TEST_F(ActiveScriptsTest, MessagesCarryArgumentsUpToTheFirstThatCannotBeStored)
{
    // `first` queues `second`, whose "!" must still appear within the same update. The nil ends
    // the list of arguments, so the 5 behind it is lost too, and the text "12" arrives as the
    // number 12.0.
    runLua(R"(function second() note("!") end
              function first(...) got = {...} activateScriptMessage("second") end
              activateScriptMessage("first", 1, "a", true, "12", nil, 5))");
    EXPECT_EQ(evalLua("got"), "nil");

    update();
    EXPECT_EQ(evalLua("trace, table.unpack(got)"), "! 1.0 a true 12.0");

    runLua("activateScriptMessage('first', string.byte(string.rep('x', 500), 1, -1))");
    update();
    EXPECT_EQ(evalLua("#got"), "500");
}

TEST_F(ActiveScriptsTest, AMisspeltFunctionIsLogged)
{
    runLua("activateScript('misspelt') activateScriptMessage('nobody')");
    update();
    EXPECT_EQ(log.count("no function misspelt"), 1);
    EXPECT_EQ(log.count("no function nobody"), 1);
}

TEST_F(ActiveScriptsTest, VariablesOutliveALevel)
{
    // Setting nil removes a variable: its getter then returns no value, which select counts as 0,
    // whereas false is kept. The text "5" comes back as a number.
    runLua(R"(setScriptVariable("n", "5") setScriptVariable("t", "five")
              setScriptVariable("b", false)
              setScriptVariable("gone", 1) setScriptVariable("gone", nil))");
    scripts.reset();
    EXPECT_EQ(runLua("local get = getScriptVariable "
                     "return get('n'), get('t'), get('b'), select('#', get('gone'))"),
              "5.0 five false 0");
}

TEST_F(ActiveScriptsTest, AFunctionThatStartsItselfAtOnceFails)
{
    runLua(R"(function nested() track() activateScript("nested") end)");
    scripts.activateScript("nested");
    EXPECT_EQ(log.count("stack overflow"), 1);
    update();
    EXPECT_TRUE(areThreadsReleased());
}

// It runs many times in each update, but not for ever.
TEST_F(ActiveScriptsTest, AFunctionThatStartsItselfByAMessageDoesNotHangTheGame)
{
    runLua(R"(count = 0
              function queued() count = count + 1 activateScriptMessage("queued") end
              activateScriptMessage("queued"))");
    update();
    const double first = std::stod(evalLua("count"));
    EXPECT_GT(first, 100);
    update();
    // The message left over when the first update stops stays queued, so the second update carries
    // on and runs just as many: if the first reaches 150, the count is then 300.
    EXPECT_EQ(std::stod(evalLua("count")), 2 * first) << "it doesn't go on in the next update";
}

// Authors do this to find misspelt names. The game still looks for functions that a level needn't have.
TEST_F(ActiveScriptsTest, AScriptMayForbidUnknownGlobals)
{
    // An ordinary read or write of an absent global now raises an error. The lookups and the
    // binding of `late` below have to get past both metamethods.
    runLua(R"(local function refuse(_, name) error("unknown global " .. name, 2) end
              setmetatable(_G, {__index = refuse, __newindex = refuse}))");
    scripts.activateScript("missing");
    scripts.activateScript(ActivateScriptMessage{"missing"});
    EXPECT_FALSE(ScriptManager::instance().callGlobal("missing"));

    ScriptBindings bindings;
    bindings.add("late", [] { return 7; });
    EXPECT_EQ(evalLua("late()"), "7.0");
}

// Lua calls the finalizers of scripts whenever it collects garbage, even while another script starts.
TEST_F(ActiveScriptsTest, AFailingFinalizerIsLoggedAndStopsNothing)
{
    runLua(R"(function once() note("o") end
              for i = 1, 1000 do setmetatable({}, {__gc = function() error("oops") end}) end)");
    for (int i = 0; i < 2000; ++i)
        scripts.activateScript(i % 10 == 0 ? "once" : "missing");
    EXPECT_GT(log.count("oops"), 0);
}

TEST_F(ActiveScriptsTest, EndedScriptsFreeTheirMemory)
{
    runLua("count = 0 function add() count = count + 1 end"); // allocates nothing itself
    for (int i = 0; i < 5000; ++i) {
        scripts.activateScript("add");
        scripts.update();
    }
    // The limit leaves about 0.2 kilobytes for each of the 5000 scripts, so even a small remainder
    // per script would exceed it.
    EXPECT_LT(lua_gc(ScriptManager::instance().getScript(), LUA_GCCOUNT, 0), 1000) << "kilobytes";
}

// This is what happens when a script loads a level.
TEST_F(ActiveScriptsTest, AScriptMayEndAllScriptsAndStartAnother)
{
    ScriptBindings bindings;
    bindings.add("restart", [this] {
        scripts.reset();
        scripts.activateScript("forever");
    });
    // In the first update `outer` starts `inner`, which ends them both while they are still on the
    // call stack and then forces a collection that must not free them yet. `forever` adds an f as
    // it starts and one in each of the two later updates.
    runLua(R"(function inner() restart() collectgarbage() coroutine.yield() note("old") end
              function outer()
                  coroutine.yield() activateScript("inner") coroutine.yield() note("old")
              end)");
    scripts.activateScript("outer");
    update(3);
    EXPECT_EQ(evalLua("trace"), "fff") << "an old script still runs, or the new one doesn't";
}
