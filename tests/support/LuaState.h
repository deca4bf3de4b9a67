#pragma once

#include <lua.hpp>

namespace support {

// A script engine that knows none of the game's functions yet.
class LuaState {
public:
    LuaState() = default;
    ~LuaState() { lua_close(state); }

    LuaState(const LuaState&) = delete;
    LuaState& operator=(const LuaState&) = delete;

    lua_State* get() const { return state; }

private:
    lua_State* const state = luaL_newstate();
};

}
