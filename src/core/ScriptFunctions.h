#pragma once

struct lua_State;

namespace BGUI {

// Makes the helpers below globals of the state, under their names without "lua".
void registerScriptFunctions(lua_State* state);

int luaRotatePoint(lua_State* state);  // takes x, y and degrees; returns x, y
int luaRandomInt(lua_State* state);    // takes low and high; returns a whole number below high
int luaRandomDouble(lua_State* state); // low, high
int luaDistanceBetweenPoints(lua_State* state); // x1, y1, x2, y2
int luaIntToFrancs(lua_State* state);           // n: text
int luaIntToCommaString(lua_State* state);      // n: text

}
