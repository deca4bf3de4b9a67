#pragma once

#include "scripting/ScriptBindings.h"

#include <deque>
#include <map>
#include <memory>
#include <string>
#include <variant>
#include <vector>

using ScriptVariable = std::variant<std::string, double, bool>;

// A request to start a global function with arguments.
struct ActivateScriptMessage {
    std::string functionName;
    std::vector<ScriptVariable> arguments;
};

// Runs level scripts as coroutines. A coroutine runs up to its first yield when it is started, and
// once more in every update. An error is logged and ends only that coroutine.
//
// The play window owns the one instance and destroys it before the ScriptManager. A script may
// cause any of these functions to be called while it runs, reset() included.
class ActiveScripts {
public:
    ActiveScripts(); // binds its four script functions

    // Does nothing if the global is not a function, since levels need no script of their own.
    void activateScript(const std::string& functionName);
    void activateScript(const ActivateScriptMessage& message); // logs a name that is no function

    // Once per play update, in this order.
    void update();
    void processActivateScriptMessage();

    // Drops every coroutine and queued message. The script variables stay.
    void reset();

    int getNewID(); // the first empty slot, appended if there is none

private:
    using Thread = std::shared_ptr<lua_State>; // the last owner releases it to Lua's collector

    static Thread newThread();
    void start(const Thread& thread, int argumentCount, lua_State* parent);
    void resume(lua_State* thread, int argumentCount, lua_State* parent);
    bool activateFrom(lua_State* parent, const std::string& functionName);

    int luaActivateScript(lua_State* caller);
    int luaActivateScriptMessage(lua_State* caller);
    int luaSetScriptVariable(lua_State* caller);
    int luaGetScriptVariable(lua_State* caller);

    std::vector<Thread> slots; // null where free
    std::deque<ActivateScriptMessage> messages;
    std::map<std::string, ScriptVariable> variables;
    lua_State* running = nullptr; // the innermost coroutine being resumed
    unsigned resetCount = 0;
    ScriptBindings bindings;
};
