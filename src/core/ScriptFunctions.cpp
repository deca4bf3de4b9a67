/*
 * Gives Lua scripts access to the core's geometry, random number and text helpers. Once
 * registered, a wrapper reads its arguments by stack position through the tolerant readers of
 * ScriptBinding.h, calls the C++ helper, pushes the results and returns their number. The wrappers
 * keep no state of their own, and an argument that is missing or not a number counts as 0.
 */
#include "core/ScriptFunctions.h"

#include "core/ScriptBinding.h"
#include "core/math/Geometry.h"
#include "core/math/RandomNumbers.h"
#include "core/text/Text.h"

namespace BGUI {

void registerScriptFunctions(lua_State* state)
{
    // These are free functions without an object, so they need no bind(). Unlike setGlobal(),
    // lua_register respects a metatable on the globals, so this has to run before a script forbids
    // new globals.
    lua_register(state, "rotatePoint", luaRotatePoint);
    lua_register(state, "randomInt", luaRandomInt);
    lua_register(state, "randomDouble", luaRandomDouble);
    lua_register(state, "distanceBetweenPoints", luaDistanceBetweenPoints);
    lua_register(state, "intToFrancs", luaIntToFrancs);
    lua_register(state, "intToCommaString", luaIntToCommaString);
}

int luaRotatePoint(lua_State* state)
{
    double x = scriptNumber(state, 1);
    double y = scriptNumber(state, 2);
    // rotatePoint() writes the result back into x and y, which is why they are not const. They are
    // then pushed in the order in which the script receives them.
    rotatePoint(x, y, scriptNumber(state, 3));
    lua_pushnumber(state, x);
    lua_pushnumber(state, y);
    return 2;
}

int luaRandomInt(lua_State* state)
{
    // Both bounds are rounded before the draw: 1.5 and 6 become 2 and 6, and since the upper bound
    // is excluded, no result exceeds 5.
    lua_pushnumber(state, randomInt(scriptInt(state, 1), scriptInt(state, 2)));
    return 1;
}

int luaRandomDouble(lua_State* state)
{
    lua_pushnumber(state, randomDouble(scriptNumber(state, 1), scriptNumber(state, 2)));
    return 1;
}

int luaDistanceBetweenPoints(lua_State* state)
{
    // C++ may evaluate these four reads in any order. That does no harm, because each names its
    // stack index and none pops a value.
    lua_pushnumber(state, distanceBetweenPoints(scriptNumber(state, 1), scriptNumber(state, 2),
                                                scriptNumber(state, 3), scriptNumber(state, 4)));
    return 1;
}

int luaIntToFrancs(lua_State* state)
{
    // scriptInt() clamps before the text is made, so 3000000000 is formatted as 2147483647.
    pushText(state, intToFrancs(scriptInt(state, 1)));
    return 1;
}

int luaIntToCommaString(lua_State* state)
{
    pushText(state, intToCommaString(scriptInt(state, 1)));
    return 1;
}

}
