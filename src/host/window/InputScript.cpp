/*
 * Reads a script of input events and plays them to Input as the frames go by. Parsing turns the
 * lines into events and sorts them by frame; playing walks through that list with an index that
 * only moves forward, so an event is sent once. The whole script should be parsed before playing
 * starts, since sorting in earlier events later would shift the ones already passed. Positions
 * stay in window pixels until they are sent, and are then converted with the window's size at that
 * moment.
 */
#include "host/window/InputScript.h"

#include "host/window/View.h"

#include <SDL_keyboard.h>

#include <algorithm>
#include <cmath>
#include <sstream>

namespace host {

namespace {

// Skips leading blanks and takes the rest as it stands, so that a key name such as Left Shift
// stays whole.
std::string restOf(std::istream& words)
{
    std::string rest;
    std::getline(words >> std::ws, rest);
    return rest;
}

// Refuses positions far outside any window, which would overflow the game's whole numbers.
bool readPixel(std::istream& words, Point& pixel)
{
    constexpr float farthest = 100'000;
    return words >> pixel.x >> pixel.y && std::abs(pixel.x) <= farthest &&
           std::abs(pixel.y) <= farthest && restOf(words).empty();
}

std::optional<TouchPhase> phaseOf(const std::string& word)
{
    if (word == "down")
        return TouchPhase::began;
    if (word == "move")
        return TouchPhase::moved;
    if (word == "up")
        return TouchPhase::ended;
    return std::nullopt;
}

// SDL numbers keys by their USB usage too.
Key keyNamed(const std::string& name)
{
    const SDL_Scancode code = SDL_GetScancodeFromName(name.c_str());
    // An unknown name gives 0, which is Key::none. Codes from 256 on don't fit the eight bits of a
    // Key: 257 would turn into 1.
    return code < 256 ? Key(code) : Key::none;
}

}

std::optional<std::string> InputScript::parse(const std::string& text)
{
    std::istringstream lines(text);
    std::string line;
    for (int number = 1; std::getline(lines, line); ++number) {
        const std::size_t start = line.find_first_not_of(" \t\r");
        // Skipped lines are counted too, so the number in an error message is that of the line in
        // the script.
        if (start == std::string::npos || line[start] == '#')
            continue;
        const std::optional<Event> event = parseLine(line);
        if (!event)
            return "line " + std::to_string(number) + ": not an event: " + line;
        events.push_back(*event);
    }
    // Stable, so that events of the same frame keep their order in the script, such as a key's
    // down before its up.
    std::stable_sort(events.begin(), events.end(),
                     [](const Event& a, const Event& b) { return a.frame < b.frame; });
    return std::nullopt;
}

std::optional<InputScript::Event> InputScript::parseLine(const std::string& line)
{
    std::istringstream words(line);
    std::string kind;
    std::string action;
    Event event;
    if (!(words >> event.frame >> kind) || event.frame < 1)
        return std::nullopt;

    // Text and mouse lines have no action word, so they are dealt with before one is read.
    // Otherwise the first word of the text would be lost.
    if (kind == "text") {
        event.kind = Event::Kind::text;
        event.text = restOf(words);
        return event.text.empty() ? std::nullopt : std::optional(event);
    }

    if (kind == "mouse") {
        event.kind = Event::Kind::mouse;
        return readPixel(words, event.pixel) ? std::optional(event) : std::nullopt;
    }

    words >> action;
    const std::optional<TouchPhase> phase = phaseOf(action);
    if (!phase)
        return std::nullopt;

    if (kind == "touch") {
        event.phase = *phase;
        // If this is no number, the stream stays in its failed state, and readPixel then refuses
        // the line.
        words >> event.id;
        return event.id >= 0 && readPixel(words, event.pixel) ? std::optional(event) : std::nullopt;
    }
    // A key only goes down or up, so a move is refused.
    if (kind == "key" && *phase != TouchPhase::moved) {
        event.kind = Event::Kind::key;
        event.key = keyNamed(restOf(words));
        event.isPressed = *phase == TouchPhase::began;
        return event.key == Key::none ? std::nullopt : std::optional(event);
    }
    return std::nullopt;
}

void InputScript::play(int frame, Input& input, const View& view)
{
    // Also sends what belongs to frames that were passed over: after frame 9, a call with 12 sends
    // the events of 10, 11 and 12 in order.
    for (; next < events.size() && events[next].frame <= frame; ++next) {
        const Event& event = events[next];
        switch (event.kind) {
        case Event::Kind::touch:
            input.touch(event.id, event.phase, view.toDesign(event.pixel));
            break;
        case Event::Kind::mouse:
            input.mouseMove(view.toDesign(event.pixel));
            break;
        case Event::Kind::key:
            input.key(event.key, event.isPressed);
            break;
        case Event::Kind::text:
            input.text(event.text);
            break;
        }
    }
}

}
