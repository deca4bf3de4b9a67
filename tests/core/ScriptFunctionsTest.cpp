/*
 * Checks the functions that scripts call for numbers, money and geometry, mostly through Lua
 * itself. The fixture registers them in a new Lua state and supplies the texts for digit groups
 * and francs; run then evaluates an expression and returns it as text. Comparing text also shows
 * whether Lua got an integer or a float.
 */
#include "core/ScriptFunctions.h"

#include "core/text/Text.h"
#include "support/GameFolders.h"
#include "support/LuaState.h"
#include "support/Texts.h"

#include <gtest/gtest.h>

using namespace BGUI;

namespace {

class ScriptFunctionsTest : public testing::Test {
protected:
    ScriptFunctionsTest()
    {
        luaL_openlibs(state.get());
        registerScriptFunctions(state.get());
    }

    // tostring uses only the first value of the expression, so a second result has to be picked
    // with select.
    std::string run(const std::string& expression)
    {
        const std::string script = "return tostring(" + expression + ")";
        EXPECT_EQ(luaL_dostring(state.get(), script.c_str()), LUA_OK)
            << lua_tostring(state.get(), -1);
        // The text is copied before the stack is cleared, because Lua may free its own string once
        // it is off the stack.
        const std::string result = lua_tostring(state.get(), -1);
        lua_settop(state.get(), 0);
        return result;
    }

    const support::GameFolders folders;
    const support::Texts texts{{"digitgroupseparator", ","},
                               {"numfrancssingular", "%1% franc"},
                               {"numfrancsplural", "%1% francs"}};
    const support::LuaState state;
};

}

TEST_F(ScriptFunctionsTest, CountsAreGroupedByTheLanguage)
{
    const std::pair<int, const char*> counts[] = {
        {999, "999"},     {1000, "1,000"}, {1234567, "1,234,567"}, {1234567890, "1,234,567,890"},
        {-5000, "-5000"}, // the game counts nothing below zero
        {0, "0"},
    };
    for (const auto& [count, text] : counts)
        EXPECT_EQ(intToCommaString(count), text);
    // A fraction is rounded, not cut off: 1234.5 counts as 1235.
    EXPECT_EQ(run("intToCommaString(1234.5)"), "1,235");
}

TEST_F(ScriptFunctionsTest, OneFrancHasATextOfItsOwn)
{
    EXPECT_EQ(run("intToFrancs(1)"), "1 franc");
    EXPECT_EQ(run("intToFrancs(2000)"), "2,000 francs");
}

TEST_F(ScriptFunctionsTest, TakeWhateverAScriptPasses)
{
    EXPECT_EQ(run("randomInt(3, 3)"), "3.0") << "it isn't a float like the game's other numbers";
    // The limits are rounded first, 6.6 to 7 and 8.4 to 8, which leaves 7 as the only choice.
    EXPECT_EQ(run("randomInt(6.6, 8.4)"), "7.0"); // from 7 to below 8
    // Numbers beyond an int are held at its largest value, and what is no number counts as 0
    // below.
    EXPECT_EQ(run("randomInt(1e300, 1e300)"), "2147483647.0");
    EXPECT_EQ(run("randomInt(nil, {})"), "0.0");
    EXPECT_EQ(run("randomDouble(3, 3)"), "3.0");
    EXPECT_EQ(run("distanceBetweenPoints(1, 2, 4, 6)"), "5.0");
    // y grows downwards, so a quarter turn counter-clockwise takes {2, 0} to {0, -2}.
    EXPECT_EQ(run("select(2, rotatePoint(2, 0, 90))"), "-2.0") << "it doesn't turn up the screen";
    EXPECT_EQ(run("rotatePoint()"), "0.0");
}
