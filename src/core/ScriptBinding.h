#pragma once

#include "core/math/Numbers.h"

#include <lua.hpp>

#include <algorithm>
#include <cmath>
#include <functional>
#include <limits>
#include <new>
#include <string>

// How scripts reach the game. A class registers its own functions:
//
//     BGUI::bind(state, *this, &Timer::luaGetSpeed, "getSpeed");
//
// A script function takes the calling state, reads its arguments by position, pushes its results
// and returns how many. It never raises a script error: that would jump over the destructors of C++
// objects. The readers below make something harmless of whatever a script passes.
namespace BGUI {

// Pops a value and makes it a global, also where a script has forbidden new globals.
inline void setGlobal(lua_State* state, const char* name)
{
    lua_pushglobaltable(state);
    lua_pushstring(state, name);
    lua_rotate(state, -3, -1);
    lua_rawset(state, -3);
    lua_pop(state, 1);
}

// Makes the member function a global of the state. The object must outlive the state, or be bound
// anew by its successor.
template <class Object, class Function>
void bind(lua_State* state, Object& object, Function function, const char* name)
{
    struct Binding {
        Object* object;
        Function function;
    };

    new (lua_newuserdata(state, sizeof(Binding))) Binding{&object, function};
    lua_pushcclosure(
        state,
        [](lua_State* caller) -> int {
            auto* binding = static_cast<Binding*>(lua_touserdata(caller, lua_upvalueindex(1)));
            return std::invoke(binding->function, binding->object, caller);
        },
        1);
    setGlobal(state, name);
}

// Returns the argument as a finite number: the largest there is for `math.huge`, and 0 for what is no number.
inline double scriptNumber(lua_State* state, int index)
{
    constexpr double largest = std::numeric_limits<double>::max();
    const double number = lua_tonumber(state, index);
    return std::isnan(number) ? 0 : std::clamp(number, -largest, largest);
}

// Returns the argument rounded to an int (halves go up) and clamped to an int's range.
inline int scriptInt(lua_State* state, int index)
{
    return roundToInt(scriptNumber(state, index));
}

// Returns a string or number argument as text; empty for any other type.
inline std::string scriptText(lua_State* state, int index)
{
    std::size_t size = 0;
    const char* text = lua_tolstring(state, index, &size);
    return text ? std::string(text, size) : std::string();
}

inline void pushText(lua_State* state, const std::string& text)
{
    lua_pushlstring(state, text.data(), text.size());
}

}
