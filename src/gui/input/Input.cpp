/*
 * Answers questions about keyboard, pointer and game pads, mostly by asking KInput at the moment
 * of the call. Pad buttons are the exception: update takes a snapshot of them and keeps the one
 * before, and the "just pressed" and "just released" queries compare the two. The left button's
 * event state is also moved on by update, from a queue that the message methods fill. Hence those
 * answers change only when update runs.
 */
#include "gui/input/Input.h"

#include "gui/Manager.h"
#include "platform/KInput.h"
#include "profile/Options.h"

namespace BGUI {

namespace {

constexpr int noKey = -1;

bool isPad(int pad)
{
    return pad >= 0 && pad < Input::padCount;
}

// The platform's axes run from 0 to 65535.
double axisValue(int platformValue)
{
    // 0 gives -1, 32768 gives 0 and 65535 gives just under 1.
    return (platformValue - 32768) / 32768.0;
}

}

Input::Input()
{
    // With the option off no pad is marked present, so joyX and joyY return 0 until one is
    // enabled.
    if (Options::instance().isJoystickOn())
        enableJoysticks();
}

Input::~Input()
{
    disableJoysticks();
}

void Input::update()
{
    // The old snapshot has to be saved before the loop overwrites it. A button held over two
    // updates is then "just pressed" in the first and merely down in the second.
    previousJoyButtons = joyButtons;
    for (int pad = 0; pad < padCount; ++pad)
        for (int button = 0; button < padButtonCount; ++button)
            joyButtons[pad][button] =
                KInput::joyButtonN(static_cast<char>(pad), static_cast<char>(button)) != 0;

    // Each update takes one change. A queue that lags this far behind is dropped, and `leftButton` keeps
    // its state.
    constexpr std::size_t tooMany = 7;
    if (leftButtonQueue.size() >= tooMany)
        leftButtonQueue.clear();
    // A press and a release that arrive between two updates are thus seen as down for one update
    // and up in the next, so a quick click isn't lost.
    if (!leftButtonQueue.empty()) {
        leftButton = leftButtonQueue.front();
        leftButtonQueue.pop_front();
    }
}

bool Input::isDown(int key) const
{
    return Manager::appHasFocus() && KInput::isPressed(keyToSDK(key));
}

// The toolkit's number 101 stands for the grave accent, and the platform's own number for that key
// is refused, so that no platform key can be reached by two numbers. Negative keys and those above
// 101 give -1.
int Input::keyToSDK(int key)
{
    if (key == graveKey)
        return keyGrave;
    return key >= 0 && key < graveKey && key != keyGrave ? key : noKey;
}

// Reverses keyToSDK. Platform codes from 101 up are dropped, unless they are the grave accent,
// because 101 would otherwise be ambiguous.
int Input::keyFromSDK(int code)
{
    if (code == keyGrave)
        return graveKey;
    return code >= 0 && code < graveKey ? code : noKey;
}

bool Input::isPrintableChar(char character)
{
    return character >= ' ' && character <= '~' && character != '\\';
}

int Input::getMouseX() const
{
    return KInput::getMouseX();
}

int Input::getMouseY() const
{
    return KInput::getMouseY();
}

bool Input::isLeftMouseButtonDown() const
{
    return KInput::getLeftButtonState();
}

bool Input::isRightMouseButtonDown() const
{
    return KInput::getRightButtonState();
}

bool Input::isMiddleMouseButtonDown() const
{
    return KInput::getMiddleButtonState();
}

void Input::hideSystemPointer()
{
    KInput::hidePointer();
}

void Input::showSystemPointer()
{
    KInput::showPointer();
}

void Input::mousePointerTo(int x, int y)
{
    KInput::mousePointerTo(x, y);
}

void Input::setUseRelativeMouse(bool on)
{
    // Without a change nothing is touched, so a repeated call can't undo a show or hide made
    // elsewhere.
    if (on == useRelativeMouse)
        return;

    useRelativeMouse = on;
    MouseCursor* cursor = Manager::instance().getMouseCursor();
    if (on)
        cursor->hide();
    else
        cursor->show();

    // The toolkit's cursor has been switched by now in either case; with the custom cursor option
    // on, the system pointer keeps its state.
    if (Options::instance().getCustomCursor())
        return;
    if (on)
        hideSystemPointer();
    else
        showSystemPointer();
}

// The result tells only whether the number is valid. Whether the platform enabled the pad is kept
// in `padPresent`.
bool Input::enableJoystick(int pad)
{
    if (!isPad(pad))
        return false;
    padPresent[pad] = KInput::joyEnable(static_cast<char>(pad));
    return true;
}

void Input::disableJoystick(int pad)
{
    if (!isPad(pad))
        return;
    padPresent[pad] = false;
    KInput::joyDisable(static_cast<char>(pad));
}

void Input::enableJoysticks()
{
    for (int pad = 0; pad < padCount; ++pad)
        enableJoystick(pad);
}

void Input::disableJoysticks()
{
    for (int pad = 0; pad < padCount; ++pad)
        disableJoystick(pad);
}

double Input::joyX(int pad) const
{
    return isPad(pad) && padPresent[pad] ? axisValue(KInput::joyX(static_cast<char>(pad), 0)) : 0;
}

double Input::joyY(int pad) const
{
    return isPad(pad) && padPresent[pad] ? axisValue(KInput::joyY(static_cast<char>(pad), 0)) : 0;
}

// Guards the array accesses of the button queries. joyButtonJustPressed relies on it through
// joyButtonDown, which has to stay first in its condition.
bool Input::isButton(int pad, int button)
{
    return isPad(pad) && button >= 0 && button < padButtonCount;
}

bool Input::joyButtonDown(int pad, int button) const
{
    return isButton(pad, button) && joyButtons[pad][button];
}

bool Input::joyButtonJustPressed(int pad, int button) const
{
    return joyButtonDown(pad, button) && !previousJoyButtons[pad][button];
}

bool Input::joyButtonJustReleased(int pad, int button) const
{
    return isButton(pad, button) && !joyButtons[pad][button] && previousJoyButtons[pad][button];
}

bool Input::joyActivateJustPressed() const
{
    return joyButtonJustPressed(0, getActivateKeyID(0)) ||
           joyButtonJustPressed(1, getActivateKeyID(1));
}

bool Input::joyActivateJustReleased() const
{
    return joyButtonJustReleased(0, getActivateKeyID(0)) ||
           joyButtonJustReleased(1, getActivateKeyID(1));
}

}
