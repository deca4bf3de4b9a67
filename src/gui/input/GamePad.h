#pragma once

#include "gui/Window.h"
#include "gui/input/Input.h"
#include "platform/IOSGameController.h"

// Whether a game pad's main button was just pressed while the screen is shown and in no transition.
inline bool isPadPressedOn(const BGUI::Window& screen)
{
    return screen.isVisible() && !screen.getTransition() &&
           (IOSGameController::instance().isFaceButtonJustPressed() ||
            BGUI::Input::instance().joyActivateJustPressed());
}
