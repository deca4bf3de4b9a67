#pragma once

#include "core/ScriptBinding.h"
#include "core/math/Vector2d.h"

#include <array>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <tuple>
#include <type_traits>

// As a parameter of a script function: how many arguments the script has passed. It takes none.
struct ArgumentCount {
    int value = 0;

    bool isAnyOf(int one, int other) const { return value == one || value == other; }
};

// The functions that one object offers to scripts. The object holds this as its last field:
//
//     bindings.add("loadLevel", *this, &LevelSelect::luaLoadLevel);
//     bindings.add("getNumSelected", [this] { return selection.size(); });
//
// Arguments and results are converted by their C++ types, and no argument is ever refused:
//
//     double, int, enum   a number, 0 for anything else; ints are rounded and clamped
//     bool                false for nil and false, true for anything else
//     std::string         a text or a number's text, empty for anything else
//     BGUI::Vector2d      two numbers
//     std::optional       empty if the script passed no such value
//
// Numbers reach scripts as floats, and a std::array is several results. A function of the type
// int(lua_State*) reads and pushes values itself and returns how many it pushed. No function may
// raise a Lua error, which would jump over C++ destructors.
//
// Once the bindings are destroyed their functions do nothing, even if a script has kept a copy.
class ScriptBindings {
public:
    ScriptBindings(); // for the game's state; creates the ScriptManager if it doesn't exist yet
    explicit ScriptBindings(lua_State* state) : state(state) {}
    ScriptBindings(const ScriptBindings&) = delete;
    ScriptBindings& operator=(const ScriptBindings&) = delete;

    // Each sets the global `name`, replacing any earlier value.
    template <class Function>
    void add(const char* name, Function function)
    {
        addHandler(name, toHandler(std::function(std::move(function))));
    }

    template <class Object, class Class, class Result, class... Arguments>
    void add(const char* name, Object& object, Result (Class::*member)(Arguments...))
    {
        add(name, [&object, member](Arguments... values) { return (object.*member)(values...); });
    }

    template <class Object, class Class, class Result, class... Arguments>
    void add(const char* name, Object& object, Result (Class::*member)(Arguments...) const)
    {
        add(name, [&object, member](Arguments... values) { return (object.*member)(values...); });
    }

private:
    using Handler = std::function<int(lua_State*)>;

    void addHandler(const char* name, Handler handler);

    static Handler toHandler(Handler handler) { return handler; }

    template <class Result, class... Arguments>
    static Handler toHandler(std::function<Result(Arguments...)> function)
    {
        return [function = std::move(function)](lua_State* caller) {
            [[maybe_unused]] int index = 1;
            // Braces make the arguments be read from left to right.
            std::tuple<std::decay_t<Arguments>...> values{
                read<std::decay_t<Arguments>>(caller, index)...};
            if constexpr (std::is_void_v<Result>) {
                std::apply(function, std::move(values));
                return 0;
            } else {
                return push(caller, std::apply(function, std::move(values)));
            }
        };
    }

    // Reads the argument at `index` and advances the index past it.
    template <class T>
    static T read(lua_State* caller, int& index)
    {
        if constexpr (std::is_same_v<T, lua_State*>) {
            return caller;
        } else if constexpr (std::is_same_v<T, ArgumentCount>) {
            return {lua_gettop(caller)};
        } else if constexpr (std::is_same_v<T, bool>) {
            return lua_toboolean(caller, index++);
        } else if constexpr (std::is_floating_point_v<T>) {
            return T(BGUI::scriptNumber(caller, index++));
        } else if constexpr (std::is_same_v<T, int> || std::is_enum_v<T>) {
            return T(BGUI::scriptInt(caller, index++));
        } else if constexpr (std::is_same_v<T, std::string>) {
            return BGUI::scriptText(caller, index++);
        } else if constexpr (std::is_same_v<T, BGUI::Vector2d>) {
            return T{read<double>(caller, index), read<double>(caller, index)};
        } else {
            using Value = typename T::value_type;
            const bool isGiven = isA<Value>(caller, index);
            Value value = read<Value>(caller, index);
            return isGiven ? T(std::move(value)) : std::nullopt;
        }
    }

    template <class T>
    static bool isA(lua_State* caller, int index)
    {
        if constexpr (std::is_same_v<T, bool>)
            return !lua_isnone(caller, index);
        else if constexpr (std::is_same_v<T, std::string>)
            return lua_isstring(caller, index);
        else
            return lua_isnumber(caller, index);
    }

    // Returns the number of values pushed.
    template <class T>
    static int push(lua_State* caller, const T& value)
    {
        if constexpr (std::is_same_v<T, bool>) {
            lua_pushboolean(caller, value);
            return 1;
        } else if constexpr (std::is_arithmetic_v<T>) {
            lua_pushnumber(caller, double(value));
            return 1;
        } else if constexpr (std::is_convertible_v<T, std::string>) {
            BGUI::pushText(caller, value);
            return 1;
        } else if constexpr (std::is_same_v<T, BGUI::Vector2d>) {
            return push(caller, std::array{value.x, value.y});
        } else {
            // Lua reserves room for 20 values, and a list can be longer.
            constexpr int mostForOneItem = 20;
            int count = 0;
            for (const auto& item : value) {
                if (!lua_checkstack(caller, mostForOneItem))
                    break;
                count += push(caller, item);
            }
            return count;
        }
    }

    lua_State* const state; // not owned; only used while functions are added
    const std::shared_ptr<void> lifetime = std::make_shared<char>(); // watched by the functions
};

// Logs a name that a script has given to a function and that nothing has. `kind` is what it should
// name, such as "path".
void logUnknownName(const char* kind, const std::string& name);
