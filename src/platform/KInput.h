#pragma once

#include "host/window/Input.h"

#include <cstdint>

class KWindow;

// Portable key codes, 0 to 99. The numbers in between belong to no key of this platform.
enum EKeyboardLayout : int {
    keyLeft = 0,
    keyUp = 1,
    keyDown = 2,
    keyRight = 3,
    keySpace = 4,
    keyLeftShift = 5,
    keyRightShift = 6,
    keyEnter = 7,
    keyRightControl = 8,
    keyLeftControl = 9,
    keyF1 = 10, // to F12 = 21
    keyBackspace = 22,
    keyTab = 23,
    keyEscape = 24,  // the device's Back key too
    keyA = 25,       // to Z = 50
    keyDigit0 = 51,  // to 9 = 60, the row above the letters
    keyKeypad0 = 61, // to 9 = 70
    keyKeypadMultiply = 71,
    keyPlus = 72,
    keyMinus = 73,
    keyPeriod = 74,
    keyKeypadDivide = 75,
    keyMenu = 77,
    keyNumLock = 80,
    keyScrollLock = 81,
    keyGrave = 88,
    keyEnd = 93,
    keyHome = 94,
    keyDelete = 95,
    keyInsert = 96,
    keyNone = 100, // a key without a portable code
};

// Which keys are held, and where the pointer is. The platform window writes it from the host's
// events; everybody else asks. A touch screen has one pointer, the primary touch, and it presses the
// left button.
class KInput {
public:
    KInput() = delete;

    static void initialize(KWindow* window = nullptr); // no key is held
    static void cleanup() {}

    static void messageKeyPressed(host::Key key);
    static void messageKeyReleased(host::Key key);
    static void onMouseMove(int x, int y);
    static void onMouseDown(int x, int y);
    static void onMouseUp(int x, int y);

    static EKeyboardLayout getTSLKey(long nativeKey);
    static char getCharacterFromTSLKey(int key, bool shift, bool& hasCharacter); // '?' without one
    static bool isPressed(int key);

    // Screen pixels, y down.
    static int getMouseX() { return mouseX; }
    static int getMouseY() { return mouseY; }
    static bool getLeftButtonState() { return leftMouseDown; }
    static bool getRightButtonState() { return false; }
    static bool getMiddleButtonState() { return false; }
    static int getRealMouseX() { return 0; }
    static int getRealMouseY() { return 0; }

    static int getWheelValue(); // and clears it
    static void setMouseWheelValue(std::int16_t value) { wheelValue = value; }
    static void simulateTouchscreen(bool on) { touchSimulated = on; } // a finger turns no wheel
    static bool setMouseScaling(long x, long y, float scale);         // whether anything changed
    static void processSimTouchDown(long x, long y, long phase) {}

    static void showPointer() {}
    static void hidePointer() {}
    static bool isMousePointerHidden() { return false; }
    static void mousePointerTo(long x, long y) {}
    static void drawSoftMousePointer() {}
    static void waitForKeyRelease(int key) {}

    // Game pads are IOSGameController's.
    static bool joyEnable(char pad) { return false; }
    static void joyDisable(char pad) {}
    static int joyX(char pad, char axis) { return 0; }
    static int joyY(char pad, char axis) { return 0; }
    static int joyButtonN(char pad, char button) { return 0; }
    static bool joyUp(char pad) { return false; }
    static bool joyDown(char pad) { return false; }
    static bool joyLeft(char pad) { return false; }
    static bool joyRight(char pad) { return false; }
    static int joyPOV(char pad) { return 0; }
    static void joyWaitForJoyButtonUp(char pad, char button) {}
    static const char* getJoyDeviceName(char pad) { return "unknown"; }
    static const char* getJoyDeviceManufacturer(char pad) { return "unknown"; }
    static void RescanJoysticks() {}

private:
    static inline int mouseX = 0;
    static inline int mouseY = 0;
    static inline bool leftMouseDown = false;
    static inline std::int16_t wheelValue = 0;
    static inline bool touchSimulated = false;
};
