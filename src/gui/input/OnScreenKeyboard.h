#pragma once

namespace BGUI {

// Keeps text input on, and with it the device's on-screen keyboard open, while a text field is active or
// the console is open. They have to request it in every update.
class OnScreenKeyboard {
public:
    static void request() { requested = true; }
    static void call();   // opens it now, even if the player has closed it; forgets a dead key
    static void update(); // once an update
    static bool isShown();

private:
    static void show(bool on);

    static inline bool requested = false;
};

}
