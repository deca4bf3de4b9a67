/*
 * Turns pointer messages into a button's look and into calls on its listener. The press and
 * release handlers call the listener first, then pick the new look, and lastly hand the message to
 * Window, which happens for a disabled button too. Holding is split in two: updateSelf gathers the
 * time, and messageMouseDrag spends it on repeats.
 */
#include "gui/buttons/Button.h"

#include "core/time/Timer.h"
#include "gui/Manager.h"

namespace BGUI {

namespace {

constexpr double repeatDelay = 0.5;     // seconds held before the first repeat
constexpr double repeatInterval = 0.07; // least seconds between two repeats

}

void Button::setState(int newState)
{
    // Keeps buttonStateChanged to real changes of state.
    if (newState == state)
        return;
    state = newState;
    buttonStateChanged();
}

void Button::setDisabled(bool on)
{
    // Enabling an enabled button does nothing, since enable would reset a down or over look to up.
    if (on)
        disable();
    else if (!isEnabled())
        enable();
}

void Button::setSelected(bool on)
{
    selected = on;
    state = on ? stateDown : stateUp;
}

// A disabled button keeps its state, even if its listener has only just disabled it.
void Button::show(State look)
{
    if (isEnabled())
        setState(look);
}

// A toggle button at rest shows whether it is selected.
void Button::showRest(State otherwise)
{
    if (toggleButton)
        show(selected ? stateDown : stateUp);
    else
        show(otherwise);
}

void Button::updateSelf()
{
    Window::updateSelf();
    if (isEnabled() && isMouseDownIn())
        repeatTimer += Timer::instance().getWindowingDeltaT();
}

void Button::messageMouseMove(int x, int y, int button, bool moved)
{
    if (isEnabled())
        Manager::instance().getMouseCursor()->setCursorType(MouseCursor::hand);
    Window::messageMouseMove(x, y, button, moved);
}

void Button::messageMouseDrag(int x, int y, int button, bool moved)
{
    if (isEnabled()) {
        if (dragButton || contains(x, y))
            Manager::instance().getMouseCursor()->setCursorType(MouseCursor::hand);
        if (listener)
            listener->buttonDragged(x, y, this);
        // The timer restarts at 0, so a late message gives one repeat and no catching up: after
        // 0.25 seconds there is one call, though three intervals have passed.
        if (heldTime > repeatDelay && repeatTimer > repeatInterval && contains(x, y)) {
            repeatTimer = 0;
            if (listener)
                listener->buttonRepeat(this);
        }
    }
    Window::messageMouseDrag(x, y, button, moved);
}

void Button::messageMouseEnter(int x, int y, int button)
{
    // A pointer that comes in with a button held from elsewhere changes nothing.
    if (isMouseDownIn())
        show(stateDown);
    else if (button == 0)
        showRest(stateOver);
    Window::messageMouseEnter(x, y, button);
}

void Button::messageMouseExit(int x, int y, int button)
{
    if (!isMouseDownIn())
        showRest(stateUp);
    else if (!dragButton)
        showRest(stateOver);
    Window::messageMouseExit(x, y, button);
}

void Button::messageMousePressed(int x, int y, int button)
{
    if (isEnabled() && listener)
        listener->buttonPressed(this);
    show(stateDown);
    Window::messageMousePressed(x, y, button);
}

void Button::messageMouseReleased(int x, int y, int button)
{
    if (isEnabled() && listener)
        listener->buttonReleased(this);
    // The flip follows the listener call, so during buttonReleased the listener still finds the
    // old value of selected. That call may also have disabled the button, which then must not
    // flip.
    if (isEnabled() && toggleButton)
        selected = !selected;
    showRest(stateOver);
    Window::messageMouseReleased(x, y, button);
}

void Button::messageMouseReleasedOut(int x, int y, int button)
{
    if (isEnabled() && listener && isInReleaseSpace(x, y))
        listener->buttonReleased(this);
    showRest(stateUp);
    Window::messageMouseReleasedOut(x, y, button);
}

void Button::messageMouseDrop(int x, int y, int button)
{
    showRest(stateOver);
    Window::messageMouseDrop(x, y, button);
}

bool Button::isInReleaseSpace(int x, int y) const
{
    const int space = releaseExtraSpace;
    // With a left edge at 100, a width of 50 and a space of 10, x counts from 90 to 159.
    return space >= 0 && x >= getPixPosX() - space && x < getPixPosX() + getPixWidth() + space &&
           y >= getPixPosY() - space && y < getPixPosY() + getPixHeight() + space;
}

}
