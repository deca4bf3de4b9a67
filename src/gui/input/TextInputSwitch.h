#pragma once

namespace BGUI {

// Keeps text input on, and with it the device's on-screen keyboard open, while a text field is active or
// the console is open. They have to request it in every update.
class TextInputSwitch {
public:
    static void request() { requested = true; }
    static void turnOn(); // now, even if the player has closed the keyboard; forgets a dead key
    static void update(); // once an update
    static bool isOn();

private:
    static void turn(bool on);

    static inline bool requested = false;
};

}
