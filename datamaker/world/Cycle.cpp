/*
 * Turns constants, straight rises, sine swings and written keys into one function of time, which
 * `at` calls. Each way of making a cycle also decides whether it counts as constant. `readKeys`
 * replaces both in an existing cycle, but only once the whole list of keys has been accepted.
 */
#include "datamaker/world/Cycle.h"

#include "datamaker/Lines.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace datamaker {

using std::numbers::pi;

namespace {

struct Key {
    double time, value;
};

// Returns the value at this time, which must lie between the first key and the last.
double ease(const std::vector<Key>& keys, double time)
{
    const auto next = std::ranges::upper_bound(keys, time, {}, &Key::time);
    const Key& last = next[-1];
    const double way = (time - last.time) / (next->time - last.time);
    // The cosine lets the value start and stop gently: a quarter of the way in time gives only
    // about 0.15 of the change.
    return std::lerp(last.value, next->value, (1 - std::cos(pi * way)) / 2);
}

}

Cycle::Cycle(std::function<double(double)> value, bool constant)
    : value(std::move(value)),
      constant(constant)
{}

Cycle::Cycle(double constant) : Cycle([constant](double) { return constant; }, true) {}

Cycle Cycle::rising(double to)
{
    return {[to](double time) { return to * time; }, to == 0};
}

Cycle Cycle::swinging(double middle, double swing, double late)
{
    return {[=](double time) { return middle + swing * std::sin(2 * pi * (time - late)); },
            swing == 0};
}

bool Cycle::readKeys(Words& words)
{
    std::vector<Key> keys;
    for (std::size_t colon; (colon = words.peek().find(':')) != std::string_view::npos;) {
        const std::string_view word = words.next();
        const auto time = toNumber(word.substr(0, colon));
        const auto number = toNumber(word.substr(colon + 1));
        if (!time || !number || *time < 0 || *time > 1 ||
            (!keys.empty() && *time <= keys.back().time))
            return false;
        keys.push_back({*time, *number});
    }
    if (keys.empty())
        return false;

    constant = keys.size() == 1;
    const Key first = keys.front(), last = keys.back();
    // Copies of the outer keys, one cycle away, close the loop: 0.25:1 and 0.75:3 get -0.25:3 and
    // 1.25:1, so time 0 gives 2.
    keys.insert(keys.begin(), {last.time - 1, last.value});
    keys.push_back({first.time + 1, first.value});
    value = [keys](double time) { return ease(keys, time); };
    return true;
}

}
