/*
 * Answers every question about a pad with "not pressed" or 0, and keeps one piece of live state,
 * the pause request. Callers reach the single object through instance(), which creates it on first
 * use. pauseButtonPushed() raises the flag, readers poll it, and updateLast() or
 * resetPauseButtonPushed() lowers it.
 */
#pragma once

#include <memory>

// The game pad, as the creature's control, the menus and the options ask for it. None is ever
// connected on this platform, so no button is pressed and every axis rests.
class IOSGameController {
public:
    static IOSGameController& instance()
    {
        // Uses `new` because std::make_unique can't reach the private constructor.
        if (!pinstance)
            pinstance.reset(new IOSGameController);
        return *pinstance;
    }
    // References from an earlier instance() dangle after this; the next call builds a new object
    // with no pause pending.
    static void deleteInstance() { pinstance.reset(); }

    bool isControllerConnected() const { return false; }

    // Several pushes before the flag is lowered count as one.
    void pauseButtonPushed() { pausePushed = true; }
    bool getPauseButtonPushed() const { return pausePushed; }
    void resetPauseButtonPushed() { pausePushed = false; }

    bool isXPressed() const { return false; }
    bool isYPressed() const { return false; }
    bool isAPressed() const { return false; }
    bool isBPressed() const { return false; }
    bool isL1Pressed() const { return false; }
    bool isL2Pressed() const { return false; }
    bool isR1Pressed() const { return false; }
    bool isR2Pressed() const { return false; }
    bool isFaceButtonPressed() const { return false; }
    bool isAnyButtonPressed() const { return false; }

    bool isXJustPressed() const { return false; }
    bool isYJustPressed() const { return false; }
    bool isAJustPressed() const { return false; }
    bool isBJustPressed() const { return false; }
    bool isL1JustPressed() const { return false; }
    bool isL2JustPressed() const { return false; }
    bool isR1JustPressed() const { return false; }
    bool isR2JustPressed() const { return false; }
    bool isFaceButtonJustPressed() const { return false; }
    bool isAnyButtonJustPressed() const { return false; }

    float getLeftJoystickXAxis() const { return 0; }
    float getLeftJoystickYAxis() const { return 0; }
    float getRightJoystickXAxis() const { return 0; }
    float getRightJoystickYAxis() const { return 0; }
    float getDPadXAxis() const { return 0; }
    float getDPadYAxis() const { return 0; }
    bool getDPadDownPressed() const { return false; }
    bool getDPadLeftPressed() const { return false; }
    bool getDPadRightPressed() const { return false; }
    bool getDPadUpPressed() const { return false; }

    // Must follow whatever reads the flag in that update; run earlier, it would swallow a pause
    // request nobody has seen yet.
    void updateLast() { pausePushed = false; } // at the end of every update

private:
    IOSGameController() = default;

    // Null until the first instance() and again after deleteInstance().
    static inline std::unique_ptr<IOSGameController> pinstance;

    bool pausePushed = false;
};
