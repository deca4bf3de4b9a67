#pragma once

#include "host/Geometry.h"
#include "host/window/Input.h"

#include <cstddef>
#include <optional>
#include <string>
#include <vector>

namespace host {

class View;

// Scripted input: one event per line, sent to the game before the frame with that number. The first
// frame is 1.
//
//     # press the button, drag the slider, then type a name
//     10 touch down 0 512 300
//     12 touch up 0 512 300
//     20 touch down 0 300 400
//     22 touch move 0 500 400
//     24 touch up 0 500 400
//     30 key down Left Shift
//     31 text Crumb
//     40 mouse 200 80
//
// The mouse moves without a button; a press is a touch. Positions are window pixels from the top
// left. Keys have SDL's names: A, 5, Return, Escape, Left, F1, Keypad 5.
class InputScript {
public:
    // Adds the lines. Returns an error message for the first bad one, or nothing.
    std::optional<std::string> parse(const std::string& text);

    // Sends all events up to this frame that have not been sent yet.
    void play(int frame, Input& input, const View& view);

private:
    struct Event {
        enum class Kind { touch, mouse, key, text };

        int frame = 0;
        Kind kind = Kind::touch;
        int id = 0;
        TouchPhase phase = TouchPhase::began;
        Point pixel;
        Key key = Key::none;
        bool isPressed = false;
        std::string text;
    };

    static std::optional<Event> parseLine(const std::string& line);

    std::vector<Event> events; // by frame
    std::size_t next = 0;
};

}
