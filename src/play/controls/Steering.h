#pragma once

#include "gui/input/Input.h"
#include "profile/Options.h"

// What the control method in force means for the play window and its dialogs.
namespace Steering {

inline bool byOnScreenJoystick()
{
    return Options::instance().getEffectiveControlMethod() == Options::joystick;
}

// While the mouse steers, its pointer is hidden and only its movement counts.
inline void captureMouse()
{
    if (Options::instance().getEffectiveControlMethod() == Options::mouseKeyboard)
        BGUI::Input::instance().setUseRelativeMouse(true);
}

inline void releaseMouse()
{
    BGUI::Input::instance().setUseRelativeMouse(false);
}

}
