#pragma once

#include "scripting/ScriptManager.h"

#include <string>

namespace support {

// Runs Lua statements on the game's state. Returns their results as text, separated by spaces, or
// "error: " and the message.
inline std::string runLua(const std::string& statements)
{
    lua_State* const state = ScriptManager::instance().getScript();
    const int top = lua_gettop(state);
    std::string text;
    if (luaL_dostring(state, statements.c_str()))
        text = "error:";
    for (int i = top + 1, last = lua_gettop(state); i <= last; ++i)
        text += (text.empty() ? "" : " ") + std::string(luaL_tolstring(state, i, nullptr));
    lua_settop(state, top);
    return text;
}

inline std::string evalLua(const std::string& expressions)
{
    return runLua("return " + expressions);
}

}
