/*
 * Reads one line that places creatures and fills an Order with its values. The fixed part comes
 * first, in a set sequence: count, definition, size and place. Options may follow in any order,
 * and each is found by name in a table that pairs it with the function that reads its values. The
 * functions share one Words, which moves on as they take from it. If a part doesn't fit, the whole
 * line fails, so a half-filled Order never gets out.
 */
#include "datamaker/world/levels/Order.h"

#include "datamaker/world/levels/Plan.h"

namespace datamaker {

namespace {

using Motion = Order::Motion;
using Place = Order::Place;

// "1.5x" gives 1.5, while a plain "1.5" gives nothing. That tells a share from a count.
std::optional<double> toShare(std::string_view word)
{
    return word.ends_with('x') ? toNumber(word.substr(0, word.size() - 1)) : std::nullopt;
}

// "r1" is the first entry of the rungs, "r2" the second. The check against their number keeps the
// index inside the table.
std::optional<double> toSize(std::string_view word)
{
    const bool isRung = word.size() == 2 && word[0] == 'r' && word[1] >= '1' &&
                        word[1] < char('1' + std::size(rungs));
    return isRung ? rungs[word[1] - '1'] : toNumber(word);
}

// Reads nothing and returns false if the next word is not a range.
bool readRange(Words& words, Range& range, decltype(toNumber) toValue = toNumber)
{
    // "3..5" gives 3 and 5, and "4" gives 4 for both ends. The word is taken only after both ends
    // are read, so a caller can try for a range and go on with the same word.
    const std::string_view word = words.peek();
    const std::size_t dots = word.find("..");
    const std::optional<double> from = toValue(word.substr(0, dots));
    const std::optional<double> to = dots == word.npos ? from : toValue(word.substr(dots + 2));
    if (!from || !to || word.find("...") != word.npos) // ".5" would be a number
        return false;
    range = {*from, *to};
    words.next();
    return true;
}

bool readName(Words& words, std::string& name)
{
    name = words.next();
    return !name.empty();
}

// X [X] [below Y]
bool readColumns(Words& words, Order& order, Place place)
{
    order.place = place;
    if (!words.readNumber(order.x.from))
        return false;
    // The second X may be missing, and then the first one serves for both ends.
    order.x.to = order.x.from;
    words.readNumber(order.x.to);
    return !words.take("below") || words.readNumber(order.below.emplace());
}

// The forms "at" and "from" leave the place at its default, a row. With "at", both ends of the row
// are the same point.
bool readPlace(Words& words, Order& order)
{
    const auto readFirst = [&] {
        return words.readNumber(order.x.from) && words.readNumber(order.y.from);
    };
    const auto readLast = [&] {
        return words.readNumber(order.x.to) && words.readNumber(order.y.to);
    };

    const std::string_view word = words.next();
    if (word == "at" && readFirst()) {
        order.x.to = order.x.from;
        order.y.to = order.y.from;
        return true;
    }
    if (word == "from")
        return readFirst() && words.take("to") && readLast();
    if (word == "in") {
        order.place = Place::region;
        // A number begins a box and anything else is a name, so an area can't be reached by a name
        // that reads as a number.
        if (!toNumber(words.peek()))
            return readName(words, order.placeName);
        WorldBox box;
        const bool isRead = readBox(words, box);
        order.x = {box.left, box.right};
        order.y = {box.top, box.bottom};
        return isRead;
    }
    if (word == "along") {
        order.place = Place::path;
        const bool isNamed = readName(words, order.placeName);
        // The range may be missing, so the result is ignored and the stretch stays at 0 to 1, the
        // whole path.
        readRange(words, order.stretch);
        return isNamed;
    }
    return (word == "afloat" && readColumns(words, order, Place::afloat)) ||
           (word == "ground" && readColumns(words, order, Place::ground)) ||
           (word == "stacked" && readColumns(words, order, Place::stacked));
}

struct Option {
    std::string_view name;
    bool (*read)(Words& words, Order& order);
};

// Declared early, because readMotion needs the table of options and the table needs readMotion.
bool isOption(std::string_view word);

// The name after a motion may be missing, which is so if the line ends or an option follows.
template <Motion motion>
bool readMotion(Words& words, Order& order)
{
    order.motion = motion;
    if (words.atEnd() || isOption(words.peek()))
        return true;

    // The copy looks past the name without taking anything from the line. "roam reef speed 80" is
    // accepted, as "speed" is no range, but in "roam sped 80" a value follows the supposed name,
    // so the line fails.
    Words following = words;
    Range value;
    if (!readName(following, order.motionName) || readRange(following, value))
        return false; // only an option has a value, so this is a misspelt one
    words = following;
    return true;
}

bool readHeading(Words& words, Order& order)
{
    order.motion = Motion::head;
    return words.readNumber(order.heading) &&
           (!words.take("wander") ||
            (words.readNumber(order.wander) && words.readNumber(order.wanderPeriod)));
}

// The value is read into a plain double first, because some of the fields are optional.
template <auto field>
bool number(Words& words, Order& order)
{
    double value = 0;
    const bool isRead = words.readNumber(value);
    order.*field = value;
    return isRead;
}

template <Range Order::* field>
bool range(Words& words, Order& order)
{
    return readRange(words, order.*field) && (order.*field).from > 0;
}

// Takes no further word. "left" and "right" set the same optional field to true and false, so a
// line with neither leaves it empty.
template <auto field, bool value = true>
bool flag(Words&, Order& order)
{
    order.*field = value;
    return true;
}

// A name in this table can't name an area or a path right after a motion, because readMotion takes
// it for the next option.
constexpr Option options[] = {
    {"roam", readMotion<Motion::roam>},
    {"follow", readMotion<Motion::follow>},
    {"beside", readMotion<Motion::beside>},
    {"ride", readMotion<Motion::ride>},
    {"head", readHeading},
    {"speed", range<&Order::speed>},
    {"accel", number<&Order::accel>},
    {"priority", number<&Order::priority>},
    {"throw", [](Words& words, Order& order) { return readPoint(words, order.thrown); }},
    {"spin", number<&Order::spin>},
    {"left", flag<&Order::facesLeft>},
    {"right", flag<&Order::facesLeft, false>},
    {"turn", number<&Order::turn>},
    {"sink", number<&Order::sink>},
    {"dry", flag<&Order::dry>},
    {"special", flag<&Order::special>},
    {"name", [](Words& words, Order& order) { return readName(words, order.name); }},
    {"carry", number<&Order::carry>},
    {"tint", [](Words& words, Order& order) { return readColour(words, order.tint); }},
    {"every", range<&Order::period>},
    {"most", number<&Order::most>},
    {"tumble", number<&Order::tumble>},
};

bool isOption(std::string_view word)
{
    return findNamed(options, word) != nullptr;
}

}

bool Order::isBegunBy(std::string_view word)
{
    return word == "emit" || toNumber(word) || toShare(word);
}

// The caller has already taken the first word, so the words begin with the definition.
std::optional<Order> Order::read(std::string_view firstWord, Words& words)
{
    Order order;
    order.emits = firstWord == "emit";
    order.countIsShare = toShare(firstWord).has_value();
    // "2x" gives a share of 2, "3" a count of 3, and "emit", which is neither, a count of 1.
    order.count = toShare(firstWord).value_or(toNumber(firstWord).value_or(1));
    order.definition = words.next();
    // This must look before readRange takes the word, as the size keeps only the numbers.
    order.isRung = words.peek().starts_with('r');
    if (order.count <= 0 || !readRange(words, order.size, toSize) || order.size.from <= 0 ||
        order.size.to <= 0 || !readPlace(words, order))
        return {};

    while (!words.atEnd()) {
        const Option* const option = findNamed(options, words.next());
        if (!option || !option->read(words, order))
            return {};
    }
    return order;
}

}
