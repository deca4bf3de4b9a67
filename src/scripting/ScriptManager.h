#pragma once

#include "core/Singleton.h"
#include "scripting/ScriptBindings.h"

#include <memory>
#include <optional>
#include <string>

// Owns the game's one Lua state. Construction binds the functions of the lower modules and runs the
// four start-up scripts. Higher modules add their functions later, each through a ScriptBindings,
// so the top-level code of a start-up script cannot call those.
class ScriptManager : public BGUI::Singleton<ScriptManager> {
public:
    lua_State* getScript() const { return state.get(); }

    // Calls a global function without arguments, such as a level's tip or music function. An empty
    // name does nothing. Logs a missing function or a script error and returns false.
    bool callGlobal(const std::string& name);

    // A protected call; returns Lua's status. After a failure the caller must remove the message
    // from the stack, usually with takeError.
    static int runFunction(lua_State* thread, int argumentCount, int resultCount);

    // Starts or continues a coroutine; returns Lua's status, like runFunction.
    static int resume(lua_State* thread, lua_State* parent, int argumentCount);

    // Pushes a global and returns its type. It is nil if the look-up fails, as it may where a script
    // has forbidden unknown globals.
    static int pushGlobal(lua_State* thread, std::string name);

    // Pops the message of a failed call, logs it and returns it.
    static std::string takeError(lua_State* thread);

    // A new coroutine thread, kept from the garbage collector until it is removed.
    lua_State* getScriptThread();
    void removeScriptThread(lua_State* thread);

private:
    friend class BGUI::Singleton<ScriptManager>;
    ScriptManager();
    ~ScriptManager() = default;

    void bindDeveloperFunctions();

    std::unique_ptr<lua_State, decltype(&lua_close)> state{luaL_newstate(), lua_close};
    ScriptBindings bindings{state.get()};
};

// Loads and runs a script file. Returns false if the file can't be read, or after logging an error.
bool RunScript(lua_State* state, const std::string& path);
