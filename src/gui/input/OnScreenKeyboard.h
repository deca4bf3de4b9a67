#pragma once

namespace BGUI {

// Keeps the device's on-screen keyboard open while a text input is active. The input has to request
// it in every update.
class OnScreenKeyboard {
public:
    static void request() { requested = true; }
    static void call();   // opens it now, even if the player has closed it
    static void update(); // once an update
    static bool isShown() { return shown; }

private:
    static void show(bool on);

    static inline bool requested = false;
    static inline bool shown = false;
};

}
