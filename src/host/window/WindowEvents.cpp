/*
 * Translates SDL events into touches, keys, mouse input and tilt, with positions converted to
 * design points. In each frame, beginFrame clears the record of what has changed, mustWait checks
 * an event against that record before handle acts on it and extends it, and endFrame reports the
 * tilt. The finger slots outlast the frame, so that a touch keeps its id until its release or
 * letGo.
 */
#include "host/window/WindowEvents.h"

#include "host/window/View.h"

#include <algorithm>

namespace host {

namespace {

constexpr SDL_FingerID noFinger = -1;

Key keyOf(const SDL_Keysym& symbol)
{
    // Letters follow the keyboard's layout, not the key's place: SDLK_c lies 2 above SDLK_a and
    // gives Key::a + 2.
    if (symbol.sym >= SDLK_a && symbol.sym <= SDLK_z)
        return Key(int(Key::a) + symbol.sym - SDLK_a);

    switch (symbol.sym) {
    case SDLK_COMMA:
        return Key::comma;
    case SDLK_PERIOD:
        return Key::period;
    case SDLK_MINUS:
        return Key::minus;
    case SDLK_AC_BACK:
        return Key::escape;
    case SDLK_MENU:
        return Key::menu;
    default:
        // The remaining keys go by their place on the keyboard. A scancode from 256 on becomes
        // none, which handleKey drops.
        return symbol.scancode < 256 ? Key(symbol.scancode) : Key::none;
    }
}

// These keys edit a text, so a held one goes on as letters do.
bool isTextKey(Key key)
{
    return key == Key::backspace || (key >= Key::right && key <= Key::up);
}

Uint32 maskOf(const SDL_MouseButtonEvent& event)
{
    // The left button, 1, gives 2 and the right one, 3, gives 8. The remainder keeps the shift
    // within 32 bits, so buttons 32 apart share a bit.
    return 1u << event.button % 32;
}

Point pointOf(int x, int y)
{
    return {float(x), float(y)};
}

}

void WindowEvents::beginFrame()
{
    changedButtons = 0;
    hasMouseMoved = false;
    busyFingers.clear();
    hasLiftedFinger = false;
    mouse.beginFrame();
    input.tremble();
}

void WindowEvents::endFrame()
{
    tilt.report();
}

bool WindowEvents::mustWait(const SDL_Event& event) const
{
    if (event.type == SDL_MOUSEBUTTONDOWN)
        return changedButtons & maskOf(event.button);
    if (event.type == SDL_MOUSEBUTTONUP) {
        // Fast clicks would pile up if each waited for its movement too.
        const bool isNextPressHere = SDL_HasEvent(SDL_MOUSEBUTTONDOWN);
        return (hasMouseMoved && !isNextPressHere) || changedButtons & maskOf(event.button);
    }
    if (event.type == SDL_MOUSEMOTION)
        return changedButtons != 0;
    // A lifted finger's slot is free at once, so a new finger could take over its id within the
    // same frame.
    if (event.type == SDL_FINGERDOWN)
        return hasLiftedFinger;
    return event.type == SDL_FINGERUP &&
           std::ranges::count(busyFingers, event.tfinger.fingerId) > 0;
}

void WindowEvents::handle(const SDL_Event& event)
{
    switch (event.type) {
    case SDL_KEYDOWN:
    case SDL_KEYUP:
        handleKey(event.key);
        break;
    case SDL_TEXTINPUT:
        input.text(event.text.text);
        break;
    case SDL_MOUSEMOTION:
        hasMouseMoved = true;
        mouse.move(view.toDesign(pointOf(event.motion.x, event.motion.y)));
        break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
        handleButton(event.button);
        break;
    case SDL_MOUSEWHEEL:
        input.mouseWheel(event.wheel.y,
                         view.toDesign(pointOf(event.wheel.mouseX, event.wheel.mouseY)));
        break;
    case SDL_FINGERDOWN:
    case SDL_FINGERMOTION:
    case SDL_FINGERUP:
        handleFinger(event.tfinger);
        break;
    }
}

void WindowEvents::handleKey(const SDL_KeyboardEvent& event)
{
    const Key key = keyOf(event.keysym);
    const bool isPressed = event.type == SDL_KEYDOWN;
    // Repeats end here: a held F11 must not toggle again, and tilt hears of a held key just once.
    if (event.repeat) {
        if (isTextKey(key) && input.isTextInputOn())
            input.key(key, true);
        return;
    }
    if (key == Key::none)
        return;

    if (key == Key::f11 && isPressed)
        view.toggleFullscreen();
    tilt.key(key, isPressed);
    input.key(key, isPressed);
}

void WindowEvents::handleButton(const SDL_MouseButtonEvent& event)
{
    const Point place = view.toDesign(pointOf(event.x, event.y));
    const bool isPressed = event.state == SDL_PRESSED;
    changedButtons |= maskOf(event);
    if (event.button == SDL_BUTTON_LEFT)
        mouse.leftButton(isPressed, place);
    else if (event.button == SDL_BUTTON_RIGHT)
        mouse.rightButton(isPressed, place);
    else
        input.mouseButton(event.button, isPressed, place);
}

void WindowEvents::handleFinger(const SDL_TouchFingerEvent& event)
{
    auto finger = std::ranges::find(fingers, event.fingerId);
    busyFingers.push_back(event.fingerId);
    if (event.type == SDL_FINGERDOWN) {
        // A finger that is already known keeps its slot. With ids 1 and 3 in use, a new one gets 2
        // before the list grows.
        if (finger == fingers.end())
            finger = std::ranges::find(fingers, noFinger); // the lowest free number
        if (finger == fingers.end())
            finger = fingers.insert(finger, noFinger);
        *finger = event.fingerId;
    }
    if (finger == fingers.end())
        return; // its touch was cancelled

    // SDL's 1 is the last pixel or the one after it, depending on the window system.
    const Size frame = view.screenSizePx();
    // Scaling by the size less 1 keeps the place inside: at a width of 800, 0.5 gives 399.5 and 1
    // gives 799.
    const Point place =
        view.toDesign({event.x * float(frame.width - 1), event.y * float(frame.height - 1)});
    const int id = int(finger - fingers.begin()) + 1;
    if (event.type == SDL_FINGERUP) {
        // The slot is emptied, not erased, or the ids of the fingers after it would shift.
        hasLiftedFinger = true;
        *finger = noFinger;
        input.touch(id, TouchPhase::ended, place);
    } else {
        input.touch(id, event.type == SDL_FINGERDOWN ? TouchPhase::began : TouchPhase::moved,
                    place);
    }
}

// With the slots gone, a late movement or release finds no finger and is ignored, and the next
// touch starts at id 1 again.
void WindowEvents::letGo()
{
    mouse.letGo();
    fingers.clear();
    input.cancelTouches();
}

}
