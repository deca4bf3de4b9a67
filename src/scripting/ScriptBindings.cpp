#include "scripting/ScriptBindings.h"

#include "host/Log.h"
#include "scripting/ScriptManager.h"

#include <new>

namespace {

// The upvalue of a bound function. Lua owns its memory.
struct Binding {
    std::function<int(lua_State*)> handler;
    std::weak_ptr<void> owner;
};

int dispatch(lua_State* caller)
{
    const auto* binding = static_cast<Binding*>(lua_touserdata(caller, lua_upvalueindex(1)));
    return binding->owner.expired() ? 0 : binding->handler(caller);
}

// Empties the binding instead of destroying it, since a script's own finalizer may still call it.
int collect(lua_State* state)
{
    *static_cast<Binding*>(lua_touserdata(state, 1)) = {};
    return 0;
}

}

ScriptBindings::ScriptBindings() : ScriptBindings(ScriptManager::instance().getScript()) {}

void ScriptBindings::addHandler(const char* name, Handler handler)
{
    new (lua_newuserdata(state, sizeof(Binding))) Binding{std::move(handler), lifetime};
    if (luaL_newmetatable(state, "ScriptBinding")) {
        lua_pushcfunction(state, collect);
        lua_setfield(state, -2, "__gc");
    }
    lua_setmetatable(state, -2);
    lua_pushcclosure(state, dispatch, 1);
    BGUI::setGlobal(state, name);
}

void logUnknownName(const char* kind, const std::string& name)
{
    host::log(host::LogPriority::warning, "script", std::string("no ") + kind + " " + name);
}
