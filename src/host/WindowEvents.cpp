/*
 * Sorts SDL events by type and passes them to the input as keys, text, touches and mouse actions,
 * with positions turned into design points by the view. Fingers get small numbers from idOf, which
 * remembers in a list who holds which.
 */
#include "host/WindowEvents.h"

#include "host/View.h"

#include <algorithm>

namespace host {

namespace {

constexpr int mouseTouch = 0;
constexpr SDL_FingerID noFinger = -1;

// Letters and a few signs go by what the keyboard layout prints, so A on a French keyboard is
// Key::a. The rest go by the key's position, whose scancode is used as the Key's number.
Key keyOf(const SDL_Keysym& symbol)
{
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
        return symbol.scancode < 256 ? Key(symbol.scancode) : Key::none;
    }
}

Point pointOf(int x, int y)
{
    return {float(x), float(y)};
}

}

void WindowEvents::handle(const SDL_Event& event)
{
    switch (event.type) {
    case SDL_KEYDOWN:
    case SDL_KEYUP:
        // Repeats of a held key are dropped, so one press arrives once.
        if (const Key key = keyOf(event.key.keysym); key != Key::none && !event.key.repeat)
            input.key(key, event.type == SDL_KEYDOWN);
        break;
    case SDL_TEXTINPUT:
        input.text(event.text.text);
        break;
    case SDL_MOUSEMOTION:
        handleMotion(event.motion);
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

void WindowEvents::handleMotion(const SDL_MouseMotionEvent& event)
{
    const Point place = view.toDesign(pointOf(event.x, event.y));
    // While the left button is held, motion belongs to the touch that its press began.
    if (event.state & SDL_BUTTON_LMASK)
        input.touch(mouseTouch, TouchPhase::moved, place);
    else
        input.mouseMove(place);
}

void WindowEvents::handleButton(const SDL_MouseButtonEvent& event)
{
    const Point place = view.toDesign(pointOf(event.x, event.y));
    const bool isPressed = event.state == SDL_PRESSED;
    if (event.button == SDL_BUTTON_LEFT)
        input.touch(mouseTouch, isPressed ? TouchPhase::began : TouchPhase::ended, place);
    else
        input.mouseButton(event.button, isPressed, place);
}

void WindowEvents::handleFinger(const SDL_TouchFingerEvent& event)
{
    const Size frame = view.screenSizePx();
    // SDL gives finger positions as fractions of the window: 0.25 in a frame 1,000 wide is pixel
    // 250.
    const Point place =
        view.toDesign({event.x * float(frame.width), event.y * float(frame.height)});
    const int id = idOf(event.fingerId);

    if (event.type == SDL_FINGERUP) {
        // Frees the place for the next finger. Touch 1 is at place 0, because 0 is the mouse's
        // touch.
        fingers[std::size_t(id) - 1] = noFinger;
        input.touch(id, TouchPhase::ended, place);
    } else {
        input.touch(id, event.type == SDL_FINGERDOWN ? TouchPhase::began : TouchPhase::moved,
                    place);
    }
}

// The lowest free number, kept while the finger is down.
int WindowEvents::idOf(SDL_FingerID finger)
{
    // Looks for the finger itself first, then for a free place, and adds one if there is none. If
    // touches 1 and 2 are down and 1 lifts, the next finger becomes 1 while the other stays 2.
    auto place = std::find(fingers.begin(), fingers.end(), finger);
    if (place == fingers.end())
        place = std::find(fingers.begin(), fingers.end(), noFinger);
    if (place == fingers.end())
        place = fingers.insert(place, finger);
    *place = finger;
    return int(place - fingers.begin()) + 1;
}

}
