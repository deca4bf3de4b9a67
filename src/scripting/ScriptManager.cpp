/*
 * Creates and fills the game's Lua state, runs code in it under protected calls, and keeps
 * coroutine threads alive through a table in the Lua registry. The constructor stops the
 * collector, opens the libraries, binds functions and then runs the start-up scripts. A call by
 * name goes from pushGlobal to runFunction, and on failure to takeError, which leaves the stack as
 * it was before. A thread from getScriptThread stays reachable until removeScriptThread clears its
 * entry in the table.
 */
#include "scripting/ScriptManager.h"

#include "audio/SoundEffectSystem.h"
#include "core/ScriptFunctions.h"
#include "core/files/Pathnames.h"
#include "core/text/StringTable.h"
#include "core/time/Timer.h"
#include "entities/ElementEntity.h"
#include "entities/EntityHost.h"
#include "gui/Manager.h"
#include "host/Files.h"
#include "host/Log.h"
#include "profile/Options.h"
#include "scripting/ConsolePrompt.h"
#include "scripting/ScriptableEntities.h"

#include <algorithm>

namespace {

constexpr const char* startUpScripts[] = {"tips.lua", "comics.lua", "levelmusic.lua",
                                          "scriptlevels.lua"};

// The address of this constant is the registry key of the table that keeps threads alive.
constexpr char anchorsKey = 0;

// Lets Lua collect garbage while it lives. The collector rests at all other times, because a script's
// finalizer may raise an error, which would end the game outside a protected call.
class Collecting {
public:
    // The earlier state is remembered because these objects nest: when a running script calls C++
    // that calls runFunction again, the inner object finds the collector on and leaves it on for
    // the outer call.
    explicit Collecting(lua_State* state) : state(state), wasOn(lua_gc(state, LUA_GCISRUNNING, 0))
    {
        if (!wasOn)
            lua_gc(state, LUA_GCRESTART, 0);
    }
    ~Collecting()
    {
        if (!wasOn)
            lua_gc(state, LUA_GCSTOP, 0);
    }
    Collecting(const Collecting&) = delete;
    Collecting& operator=(const Collecting&) = delete;

private:
    lua_State* const state;
    const bool wasOn;
};

// Pops a value and stores it in the anchor table under the thread's address.
void setAnchor(lua_State* state, lua_State* thread)
{
    // The value lies on top at entry. Pushing the table gives value, table; the insert turns that
    // into table, value; the store takes the value and the last pop the table, so the stack ends
    // one lower.
    lua_rawgetp(state, LUA_REGISTRYINDEX, &anchorsKey);
    lua_insert(state, -2);
    lua_rawsetp(state, -2, thread);
    lua_pop(state, 1);
}

// Without an index it applies to all players.
void luaMultiplyGooSize(double factor, std::optional<int> player)
{
    if (!entityHost)
        return;

    entityHost->setCheated(true);
    // With no player given, value_or(i) equals i and every creature matches; with player 1 only
    // the turn i = 1 does. An area of 50 and a factor of 3 give 150, and the cap applies after
    // multiplying.
    for (int i = 0; i < entityHost->getNumZodiDeds(); ++i) {
        const auto creature = entityHost->getZodiDed(i);
        if (creature && factor > 0 && player.value_or(i) == i)
            creature->setActualArea(
                std::min(creature->getActualArea() * factor, largestScriptedArea));
    }
}

double luaGetGooArea(int player)
{
    if (!entityHost || player < 0 || player >= entityHost->getNumZodiDeds())
        return 0;
    const auto creature = entityHost->getZodiDed(player);
    return creature ? creature->getActualArea() : 0;
}

void luaAddSpecialEaten(int count)
{
    // The limit bounds the time that one call can take: 25,000 counts as 10,000. A negative count
    // adds nothing.
    constexpr int mostAtOnce = 10'000;
    for (int i = 0; entityHost && i < std::min(count, mostAtOnce); ++i)
        entityHost->addSpecialEntityEaten();
}

}

ScriptManager::ScriptManager()
{
    lua_State* const script = getScript();
    // The collector stays off from here on, except inside a Collecting scope. The binding calls
    // below run outside any protected call, where a Lua error could not be caught.
    lua_gc(script, LUA_GCSTOP, 0);
    luaL_openlibs(script);

    BGUI::registerScriptFunctions(script);
    bindings.add("DASSERT", [] {});
    bindings.add("DEBUG_OUTPUT", [] {});
    BGUI::Timer::instance().registerScriptFunctions(script);
    BGUI::StringTable::instance().registerScriptFunctions(script);
    Options::instance().registerScriptFunctions(script);
    bindDeveloperFunctions();
    if (auto* console = dynamic_cast<BGUI::ConsolePrompt*>(BGUI::gameServices.console))
        console->registerScriptFunctions(script);
    ScriptableEntities::instance().registerScriptFunctions(script);
    SoundEffectSystem::instance().registerScriptFunctions(script);

    // The result is ignored, so a missing or failing script does not keep the later ones from
    // running.
    for (const char* name : startUpScripts)
        RunScript(script, BGUI::Pathnames::instance().getScripts() + name);

    // setAnchor expects this table in the registry, so getScriptThread may be called only after
    // this point.
    lua_newtable(script);
    lua_rawsetp(script, LUA_REGISTRYINDEX, &anchorsKey);
}

void ScriptManager::bindDeveloperFunctions()
{
    bindings.add("bigger", [](std::optional<int> player) { luaMultiplyGooSize(3, player); });
    bindings.add("mult", luaMultiplyGooSize);
    bindings.add("getGooArea", luaGetGooArea);
    bindings.add("addSpecialEaten", luaAddSpecialEaten);
    bindings.add("fps", [] { BGUI::Manager::instance().toggleShowFramerate(); });
    bindings.add("BrenmoAlert", [] {});
}

bool ScriptManager::callGlobal(const std::string& name)
{
    if (name.empty())
        return true;

    lua_State* const script = getScript();
    // A nil still occupies a stack slot and has to be popped. Any other value is called, and one
    // that is not callable fails inside runFunction like a script error.
    if (pushGlobal(script, name) == LUA_TNIL) {
        lua_pop(script, 1);
        logUnknownName("function", name);
        return false;
    }
    if (runFunction(script, 0, 0) != LUA_OK) {
        takeError(script);
        return false;
    }
    return true;
}

int ScriptManager::runFunction(lua_State* thread, int argumentCount, int resultCount)
{
    const Collecting collecting(thread);
    return lua_pcall(thread, argumentCount, resultCount, 0);
}

int ScriptManager::resume(lua_State* thread, lua_State* parent, int argumentCount)
{
    const Collecting collecting(thread);
    return lua_resume(thread, parent, argumentCount);
}

int ScriptManager::pushGlobal(lua_State* thread, std::string name)
{
    // A metatable on the globals can make the look-up run script code that raises an error, hence
    // the C function under a protected call. The name travels as a bare pointer, since making a
    // Lua string could itself raise an error out here. The parameter `name` outlives the call, so
    // the pointer stays valid.
    const auto lookUp = [](lua_State* caller) {
        lua_getglobal(caller, static_cast<const char*>(lua_touserdata(caller, 1)));
        return 1;
    };
    lua_pushcfunction(thread, lookUp);
    lua_pushlightuserdata(thread, name.data());
    // The error message is swapped for nil, so exactly one value is pushed in either case.
    if (runFunction(thread, 1, 1) != LUA_OK) {
        lua_pop(thread, 1);
        lua_pushnil(thread);
    }
    return lua_type(thread, -1);
}

std::string ScriptManager::takeError(lua_State* thread)
{
    // Scripts can raise any value, such as a table or nil, which gets the fixed text. The text is
    // copied before the pop, after which Lua may free its string.
    const std::string message =
        lua_isstring(thread, -1) ? BGUI::scriptText(thread, -1) : "an error without a message";
    lua_pop(thread, 1);
    host::log(host::LogPriority::error, "script", message);
    return message;
}

lua_State* ScriptManager::getScriptThread()
{
    // lua_newthread leaves the thread on the main stack, where setAnchor takes it as the value to
    // store.
    lua_State* const thread = lua_newthread(getScript());
    setAnchor(getScript(), thread);
    return thread;
}

void ScriptManager::removeScriptThread(lua_State* thread)
{
    lua_State* const script = getScript();
    // Storing nil deletes the entry. The thread may be collected from then on, even by the step
    // below, so the caller must not use the pointer again.
    lua_pushnil(script);
    setAnchor(script, thread);

    // A script that allocates nothing never starts the collector, and the threads would pile up.
    lua_pushcfunction(script, [](lua_State* caller) {
        lua_gc(caller, LUA_GCSTEP, 0);
        return 0;
    });
    if (runFunction(script, 0, 0) != LUA_OK)
        takeError(script);
}

bool RunScript(lua_State* state, const std::string& path)
{
    const std::optional<std::string> source = host::files::tryRead(path);
    if (!source)
        return false;

    // With the "@" Lua's messages show the chunk name as a file name.
    if (luaL_loadbufferx(state, source->data(), source->size(), ("@" + path).c_str(), "t") !=
            LUA_OK ||
        ScriptManager::runFunction(state, 0, 0) != LUA_OK) {
        // Whether loading or running failed, exactly one message is on the stack. Mode "t" makes
        // loading fail for precompiled chunks.
        ScriptManager::takeError(state);
        return false;
    }
    return true;
}
