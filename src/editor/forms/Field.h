#pragma once

#include "core/math/Numbers.h"

#include <functional>
#include <string>
#include <type_traits>
#include <variant>
#include <vector>

// The getter and the setter of one value that a form edits. Flags and row numbers travel as numbers.
struct Binding {
    using Value = std::variant<double, std::string>;

    std::function<Value()> get;
    std::function<void(const Value&)> set;
};

// Binds a getter without arguments and a setter that takes what the getter returns.
template <class Get, class Set>
Binding bindTo(Get get, Set set)
{
    using T = std::decay_t<decltype(get())>;
    using Stored = std::conditional_t<std::is_arithmetic_v<T>, double, std::string>;
    return {[get] { return Binding::Value(Stored(get())); },
            [set](const Binding::Value& value) {
                if constexpr (std::is_same_v<T, int>)
                    set(BGUI::roundToInt(std::get<double>(value)));
                else
                    set(T(std::get<Stored>(value)));
            }};
}

// Binds a variable, which must outlive the form's fields.
template <class T>
Binding bindTo(T& variable)
{
    return bindTo([&variable] { return variable; }, [&variable](const T& v) { variable = v; });
}

// Binds two member functions of whatever the pointer variable points to at the time of the call.
template <class Pointer, class Get, class Set>
Binding bindTo(Pointer& object, Get get, Set set)
{
    return bindTo([&object, get] { return std::invoke(get, *object); },
                  [&object, set](const auto& v) { std::invoke(set, *object, v); });
}

// One row of a form's table.
struct Field {
    enum Kind {
        text,
        integer,
        decimal,      // shown as 2.500000
        shortDecimal, // shown as 2.5
        scientific,   // shown as 2.5e+00
        checkBox,
        choice, // a list; the value is the number of the selected row
        slider, // from 0 to 1
    };

    // The top left corner in the form, in pixels. The label stands there, and the widget below it.
    struct Place {
        int x = 0;
        int y = 0;
        int width = 200;
        int height = 100; // of a list
    };

    std::string label; // may be empty; also the widget's window name
    Kind kind = text;
    Place place;
    Binding value;
    std::vector<std::string> choices;
};
