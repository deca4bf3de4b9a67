/*
 * Reads one sub-level's entry of the global Lua table `hints` into plain C++ values, and asks its
 * function for a goal during play. loadAll() has to run before a Hints is made, since the
 * constructor reads the lists, the route and loop only once; steer() goes back to Lua on each
 * call. Field restores the shared Lua stack on every way out.
 */
#include "pilot/Hints.h"

#include "scripting/ScriptManager.h"

#include <filesystem>

namespace pilot {

namespace {

// Holds one field of a sub-level's hints, or nil, on top of the Lua stack while it lives.
class Field {
public:
    Field(const std::string& subLevel, const char* name)
    {
        // For a sub-level without an entry the nil stays on top, so that list() is empty, loop is
        // false and steer() returns nothing.
        if (lua_getglobal(state, "hints") == LUA_TTABLE &&
            lua_getfield(state, -1, subLevel.c_str()) == LUA_TTABLE)
            lua_getfield(state, -1, name);
    }
    ~Field() { lua_settop(state, top); }

    std::vector<std::string> list() const
    {
        std::vector<std::string> entries;
        const int table = lua_gettop(state);
        for (int i = 1; lua_istable(state, table) && lua_geti(state, table, i) != LUA_TNIL; ++i) {
            entries.push_back(luaL_tolstring(state, -1, nullptr));
            lua_settop(state, table);
        }
        return entries;
    }

    lua_State* const state = ScriptManager::instance().getScript();

private:
    const int top = lua_gettop(state);
};

std::set<std::string> readNames(const std::string& subLevel, const char* field)
{
    const std::vector<std::string> names = Field(subLevel, field).list();
    return {names.begin(), names.end()};
}

}

void Hints::loadAll()
{
    lua_State* const state = ScriptManager::instance().getScript();
    // The new table drops all earlier hints. The files run in no fixed order, so none may rely on
    // another.
    lua_newtable(state);
    lua_setglobal(state, "hints");
    for (const auto& file : std::filesystem::directory_iterator(PILOT_HINTS))
        if (luaL_dofile(state, file.path().c_str()))
            ScriptManager::takeError(state);
}

Hints::Hints(const std::string& subLevel)
    : subLevel(subLevel),
      ignore(readNames(subLevel, "ignore")),
      prefer(readNames(subLevel, "prefer")),
      fear(readNames(subLevel, "fear")),
      dare(readNames(subLevel, "dare"))
{
    const std::vector<std::string> numbers = Field(subLevel, "route").list();
    // 100, 200, 300 gives the point (100, 200); an odd last number is dropped.
    for (std::size_t i = 0; i + 1 < numbers.size(); i += 2)
        route.emplace_back(std::atof(numbers[i].c_str()), std::atof(numbers[i + 1].c_str()));

    const Field field(subLevel, "loop");
    loop = lua_toboolean(field.state, -1);
}

std::optional<Hints::Goal> Hints::steer(int player) const
{
    const Field field(subLevel, "steer");
    lua_State* const state = field.state;
    if (!lua_isfunction(state, -1))
        return {};

    lua_pushinteger(state, player);
    if (ScriptManager::runFunction(state, 1, 3) != LUA_OK) {
        ScriptManager::takeError(state);
        return {};
    }
    if (!lua_isnumber(state, -3))
        return {};
    // The three results are x, y and the flag. Field removes them once the goal is built.
    return Goal{{lua_tonumber(state, -3), lua_tonumber(state, -2)}, bool(lua_toboolean(state, -1))};
}

}
