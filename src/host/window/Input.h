#pragma once

#include "host/Geometry.h"

#include <cstdint>
#include <string>
#include <vector>

namespace host {

// A key's number is its USB usage code. Letters, comma, period and minus follow the player's keyboard
// layout; other keys are identified by their position.
enum class Key : std::uint8_t {
    none = 0,
    a = 4, // to z = 29
    z = 29,
    digit1 = 30, // to digit9 = 38
    digit9 = 38,
    digit0 = 39,
    enter = 40,
    escape = 41, // the device's Back key too
    backspace = 42,
    tab = 43,
    space = 44,
    minus = 45,
    equals = 46,
    grave = 53,
    comma = 54,
    period = 55,
    slash = 56,
    f1 = 58, // to f12 = 69
    f11 = 68,
    f12 = 69,
    scrollLock = 71,
    insert = 73,
    home = 74,
    pageUp = 75,
    del = 76,
    end = 77,
    pageDown = 78,
    right = 79,
    left = 80,
    down = 81,
    up = 82,
    numLock = 83,
    keypadDivide = 84,
    keypadMultiply = 85,
    keypadMinus = 86,
    keypadPlus = 87,
    keypadEnter = 88,
    keypad1 = 89, // to keypad9 = 97
    keypad9 = 97,
    keypad0 = 98,
    keypadPeriod = 99,
    menu = 101,
    leftControl = 224,
    leftShift = 225,
    rightControl = 228,
    rightShift = 229,
};

enum class TouchPhase { began, moved, ended, cancelled };

struct Touch {
    int id = 0; // stable while the finger is down
    TouchPhase phase = TouchPhase::began;
    Point position; // design points, origin bottom-left
    Point previous; // the position without the latest movement
};

// Receives the player's input, between frames. Override what you need.
class InputListener {
public:
    virtual ~InputListener() = default;

    virtual void onTouch(const Touch& touch) {}
    virtual void onKey(Key key, bool pressed) {} // only Backspace and arrows repeat, in text input
    virtual void onText(const std::string& utf8) {}
    virtual void onMouseMove(Point position) {} // hovering only; a left-button drag is a touch
    virtual void onMouseButton(int button, bool pressed, Point position) {} // 2 middle, 4 and up
    virtual void onMouseWheel(int steps, Point position) {}                 // positive is up
    virtual void onAcceleration(float x, float y, float z) {}
};

class View;

// Hands the events of the window, of a script or of a test to the listeners. A listener may add or
// remove any listener, itself included, from inside its own call.
//
// Nobody can touch a phone beside its picture, so the game ignores such touches. But a mouse leaves the
// picture easily while it is held. A finger that has been in the picture is therefore kept at its edge,
// and only its movement goes on; lifted outside, it ends just beyond the edge. One that begins outside stays
// there until it enters.
class Input {
public:
    explicit Input(const View& view) : view(view) {}

    void add(InputListener& listener);
    void remove(InputListener& listener); // no effect when not added

    // Text comes through the input method and the on-screen keyboard, where there are any. An input
    // method keeps keys to itself, so this must be off while nothing takes text. Turning it on again forgets
    // a dead key that waits for its letter.
    void setTextInputOn(bool on);
    bool isTextInputOn() const;

    void setAccelerometerOn(bool on) { accelerometerOn = on; }
    bool isAccelerometerOn() const { return accelerometerOn; }
    void setCornerFingerOn(bool on) { cornerFingerOn = on; } // for the mouse: see MouseFingers
    bool isCornerFingerOn() const { return cornerFingerOn; }

    void touch(const Touch& touch);
    void touch(int id, TouchPhase phase, Point position); // knows what came before
    void tremble();       // once a frame: fingers that are held still report now and then
    void cancelTouches(); // of all fingers that are down
    void key(Key key, bool pressed);
    void text(const std::string& utf8);
    void mouseMove(Point position);
    void mouseButton(int button, bool pressed, Point position);
    void mouseWheel(int steps, Point position);
    void acceleration(float x, float y, float z);

private:
    struct Finger {
        int id;
        Point position; // also outside the picture
        bool wasInPicture = false;
        int framesStill = 0;
    };

    template <class Call>
    void tell(Call call);
    Point wayOutOfPicture(Point position) const;

    const View& view;
    std::vector<InputListener*> listeners; // not owned; one removed during a dispatch leaves a null
    int telling = 0;
    bool accelerometerOn = false;
    bool cornerFingerOn = false;
    std::vector<Finger> held; // fingers that are down
};

}
