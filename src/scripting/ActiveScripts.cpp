/*
 * Starts global Lua functions as coroutines, keeps them in slots and resumes the yielded ones in
 * each update. A script can start another at once, or queue it with arguments until
 * processActivateScriptMessage runs. All resumes go through one function that notes the running
 * coroutine, so that a start made from inside a script knows its parent. Because a script may call
 * back into this class during a resume, the slots and resetCount are looked at again afterwards.
 */
#include "scripting/ActiveScripts.h"

#include "platform/KTSL.h"
#include "scripting/ScriptManager.h"

#include <algorithm>
#include <utility>

namespace {

// A function that queues itself would otherwise never let the frame end.
constexpr int maxMessagesPerUpdate = 1000;

// Text that reads as a number becomes a number. Returns nothing for nil, tables and functions.
std::optional<ScriptVariable> readVariable(lua_State* state, int index)
{
    // The order matters: lua_isnumber accepts text such as "12", and lua_isstring accepts numbers.
    // With the last two tests swapped, every number would be stored as text.
    if (lua_isboolean(state, index))
        return bool(lua_toboolean(state, index));
    if (lua_isnumber(state, index))
        return lua_tonumber(state, index);
    if (lua_isstring(state, index))
        return BGUI::scriptText(state, index);
    return std::nullopt;
}

void pushVariable(lua_State* state, const ScriptVariable& variable)
{
    if (const auto* text = std::get_if<std::string>(&variable))
        BGUI::pushText(state, *text);
    else if (const auto* number = std::get_if<double>(&variable))
        lua_pushnumber(state, *number);
    else
        lua_pushboolean(state, std::get<bool>(variable));
}

}

ActiveScripts::ActiveScripts()
{
    bindings.add("activateScript", *this, &ActiveScripts::luaActivateScript);
    bindings.add("activateScriptMessage", *this, &ActiveScripts::luaActivateScriptMessage);
    bindings.add("setScriptVariable", *this, &ActiveScripts::luaSetScriptVariable);
    bindings.add("getScriptVariable", *this, &ActiveScripts::luaGetScriptVariable);
}

void ActiveScripts::activateScript(const std::string& functionName)
{
    activateFrom(running, functionName);
}

bool ActiveScripts::activateFrom(lua_State* parent, const std::string& functionName)
{
    const Thread thread = newThread();
    // The function is left on the new thread's stack, where the resume in start() expects it. On
    // the early return the last owner goes, which releases the thread.
    if (ScriptManager::pushGlobal(thread.get(), functionName) != LUA_TFUNCTION)
        return false;

    KTSL::logMessage("lua functionName: %s", functionName.c_str());
    start(thread, 0, parent);
    return true;
}

void ActiveScripts::activateScript(const ActivateScriptMessage& message)
{
    const Thread thread = newThread();
    const int count = int(message.arguments.size());
    // Room for the function and its arguments. Lua does not grow the stack on a push, so a long
    // list has to ask first; if it is refused, the message is dropped.
    if (!lua_checkstack(thread.get(), count + 1))
        return;

    if (ScriptManager::pushGlobal(thread.get(), message.functionName) != LUA_TFUNCTION) {
        logUnknownName("function", message.functionName);
        return;
    }
    // The arguments go above the function in their own order, as a resume needs them.
    for (const ScriptVariable& argument : message.arguments)
        pushVariable(thread.get(), argument);
    start(thread, count, running);
}

void ActiveScripts::update()
{
    // By index, and with a copy of the pointer: a coroutine may add slots or clear them all.
    for (std::size_t i = 0; i < slots.size(); ++i) {
        // A coroutine started during this loop is reached in the same update if its slot lies
        // further on, and in the next update if it filled an earlier one.
        const Thread thread = slots[i];
        if (!thread)
            continue;

        if (lua_status(thread.get()) == LUA_YIELD)
            resume(thread.get(), 0, running);
        // The slot is freed only if it still holds this coroutine, since a reset() during the
        // resume may have emptied the list and a later start may have reused the index.
        if (lua_status(thread.get()) != LUA_YIELD && i < slots.size() && slots[i] == thread)
            slots[i].reset();
    }
}

void ActiveScripts::processActivateScriptMessage()
{
    for (int started = 0; started < maxMessagesPerUpdate && !messages.empty(); ++started) {
        // Taken off the queue before it runs, as the script may add messages or clear them all.
        // Those beyond the limit wait for the next call.
        const ActivateScriptMessage message = std::move(messages.front());
        messages.pop_front();
        activateScript(message);
    }
}

void ActiveScripts::reset()
{
    slots.clear();
    messages.clear();
    // Lets start() notice that the slots were dropped while its coroutine was running.
    ++resetCount;
}

int ActiveScripts::getNewID()
{
    // With slots A, null, B this is 1; with A, B it is 2, and an empty slot is appended. The slot
    // is not reserved: until it is filled, another call returns the same number.
    const auto id = std::size_t(std::ranges::find(slots, nullptr) - slots.begin());
    if (id == slots.size())
        slots.emplace_back();
    return int(id);
}

ActiveScripts::Thread ActiveScripts::newThread()
{
    // Lua owns the memory of a coroutine, so the deleter hands it back to the ScriptManager
    // instead of deleting it.
    return {ScriptManager::instance().getScriptThread(),
            [](lua_State* thread) { ScriptManager::instance().removeScriptThread(thread); }};
}

void ActiveScripts::start(const Thread& thread, int argumentCount, lua_State* parent)
{
    const unsigned resetsBefore = resetCount;
    // The coroutine has no slot yet, so the caller's pointer keeps it alive here. One that
    // finishes at once still gets a slot, which the next update frees.
    resume(thread.get(), argumentCount, parent);

    // A coroutine that has loaded another level belongs to the old one.
    if (resetCount == resetsBefore)
        slots[getNewID()] = thread;
}

// With a parent Lua counts nested resumes, and stops endless recursion with an error.
void ActiveScripts::resume(lua_State* thread, int argumentCount, lua_State* parent)
{
    // Starts can nest: when A starts B, running goes from A to B and has to return to A, or A's
    // next start would get the wrong parent.
    lua_State* const outer = std::exchange(running, thread);
    const int status = ScriptManager::resume(thread, parent, argumentCount);
    running = outer;

    // Drops whatever was yielded or returned, so that values don't pile up on the stack over many
    // updates.
    if (status == LUA_OK || status == LUA_YIELD)
        lua_settop(thread, 0);
    else
        ScriptManager::takeError(thread);
}

int ActiveScripts::luaActivateScript(lua_State* caller)
{
    const std::string name = BGUI::scriptText(caller, 1);
    // Unlike the public activateScript, this logs a name that is no function, as here a script has
    // asked for it.
    if (!activateFrom(caller, name))
        logUnknownName("function", name);
    return 0;
}

int ActiveScripts::luaActivateScriptMessage(lua_State* caller)
{
    ActivateScriptMessage message{BGUI::scriptText(caller, 1)};
    // Stops at the first value that can't be stored: a call with "f", 1, nil, 2 queues f with the
    // single argument 1.
    for (int index = 2; index <= lua_gettop(caller); ++index) {
        auto argument = readVariable(caller, index);
        if (!argument)
            break;
        message.arguments.push_back(std::move(*argument));
    }
    messages.push_back(std::move(message));
    return 0;
}

// A value that can't be stored, such as nil, removes the variable.
int ActiveScripts::luaSetScriptVariable(lua_State* caller)
{
    const std::string name = BGUI::scriptText(caller, 1);
    if (auto value = readVariable(caller, 2))
        variables[name] = std::move(*value);
    else
        variables.erase(name);
    return 0;
}

int ActiveScripts::luaGetScriptVariable(lua_State* caller)
{
    const auto found = variables.find(BGUI::scriptText(caller, 1));
    // Returning no values makes an unknown variable read as nil in the script.
    if (found == variables.end())
        return 0;
    pushVariable(caller, found->second);
    return 1;
}
