#pragma once

namespace BGUI {

// Keeps the device's keyboard on the screen for as long as a text input there takes text. The input
// asks for it anew in every update.
class OnScreenKeyboard {
public:
    static void request() { requested = true; }
    static void call();   // at once, also when the player has put it away
    static void update(); // once an update
    static bool isShown() { return shown; }

private:
    static void show(bool on);

    static inline bool requested = false;
    static inline bool shown = false;
};

}
