#pragma once

#include "core/Singleton.h"

#include <array>
#include <deque>

namespace BGUI {

// The keyboard, the pointer, the game pads and the accelerometer as the game asks for them. Keys have
// the toolkit's numbers: the platform's, but for the grave accent.
class Input : public Singleton<Input> {
public:
    static constexpr int padCount = 2;
    static constexpr int padButtonCount = 14;
    static constexpr int graveKey = 101;

    void update(); // once an update
    void resetUpdatedThisFrame() {}

    bool isDown(int key) const;   // false while the application has no focus
    static int keyToSDK(int key); // -1 for no key
    static int keyFromSDK(int code);
    static bool isPrintableChar(char character); // ASCII without the backslash

    // Screen pixels.
    int getMouseX() const;
    int getMouseY() const;
    bool isLeftMouseButtonDown() const; // or the first touch
    bool isRightMouseButtonDown() const;
    bool isMiddleMouseButtonDown() const;
    static void hideSystemPointer();
    static void showSystemPointer();
    void mousePointerTo(int x, int y);

    // Hides the pointer while it is on. The platform reports no relative movement.
    void setUseRelativeMouse(bool on);
    bool getUseRelativeMouse() const { return useRelativeMouse; }
    int getRelMouseX() const { return 0; }
    int getRelMouseY() const { return 0; }

    // Pads 0 and 1, buttons 0 to 13. Others are never down.
    bool enableJoystick(int pad);
    void disableJoystick(int pad);
    void enableJoysticks();
    void disableJoysticks();
    double joyX(int pad) const; // -1 to 1; 0 without a pad
    double joyY(int pad) const;
    bool joyButtonDown(int pad, int button) const;
    bool joyButtonJustPressed(int pad, int button) const; // since the last update
    bool joyButtonJustReleased(int pad, int button) const;
    int getStartKeyID(int pad) const { return 7; }
    int getActivateKeyID(int pad) const { return 0; }
    bool joyStartDown(int pad) const { return joyButtonDown(pad, getStartKeyID(pad)); }
    bool joyStartJustPressed(int pad) const
    {
        return joyButtonJustPressed(pad, getStartKeyID(pad));
    }
    bool joyActivateJustPressed() const; // on either pad
    bool joyActivateJustReleased() const;
    void joyRumble(int pad, double strength, double seconds) {}

    // These do nothing: the device's size class is known from the start.
    void updateCheckForTabletComputer() {}
    void endCheckingForTabletComputer() {}

    // Called by the window manager for each button event.
    void messageLeftMouseDown() { leftButtonQueue.push_back(true); }
    void messageLeftMouseUp() { leftButtonQueue.push_back(false); }
    void messageRightMouseDown() { rightButton = true; }
    void messageRightMouseUp() { rightButton = false; }
    void messageMiddleMouseDown() { middleButton = true; }
    void messageMiddleMouseUp() { middleButton = false; }

    float accelX = 0; // of the last acceleration event
    float accelY = 0;
    float accelZ = 0;

    // The buttons' states from the events. Each update takes one queued change of the left button.
    bool leftButton = false;
    bool rightButton = false;
    bool middleButton = false;

private:
    friend class Singleton<Input>;
    Input();
    ~Input();

    static bool isButton(int pad, int button);

    using PadButtons = std::array<std::array<bool, padButtonCount>, padCount>;

    std::deque<bool> leftButtonQueue; // oldest first
    bool useRelativeMouse = false;
    std::array<bool, padCount> padPresent{};
    PadButtons joyButtons{};
    PadButtons previousJoyButtons{};
};

}
