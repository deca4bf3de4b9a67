/*
 * Each function fills in only the fields that its kind of event needs, and returns the event by
 * value without queueing it, so a test can adjust it first.
 */
#pragma once

#include <SDL.h>

// Makes the events that the window system sends. A test queues them with SDL_PushEvent, and
// Engine::dispatchEvents delivers them.
namespace support::sdl {

inline SDL_Event key(Uint32 type, SDL_Scancode code, SDL_Keycode symbol, bool repeat = false)
{
    SDL_Event event = {};
    event.type = type;
    event.key.keysym.scancode = code;
    event.key.keysym.sym = symbol;
    event.key.repeat = repeat;
    return event;
}

// Any type other than SDL_MOUSEBUTTONDOWN counts as a release.
inline SDL_Event button(Uint32 type, Uint8 number, int x, int y)
{
    SDL_Event event = {};
    event.type = type;
    event.button.button = number;
    event.button.state = type == SDL_MOUSEBUTTONDOWN ? SDL_PRESSED : SDL_RELEASED;
    event.button.x = x;
    event.button.y = y;
    return event;
}

// The buttons are a mask, as in SDL_BUTTON_LMASK, not a button number.
inline SDL_Event motion(Uint32 buttons, int x, int y)
{
    SDL_Event event = {};
    event.type = SDL_MOUSEMOTION;
    event.motion.state = buttons;
    event.motion.x = x;
    event.motion.y = y;
    return event;
}

// SDL gives touch positions as fractions of the window, from 0 to 1, not in pixels.
inline SDL_Event finger(Uint32 type, SDL_FingerID id, float x, float y)
{
    SDL_Event event = {};
    event.type = type;
    event.tfinger.fingerId = id;
    event.tfinger.x = x;
    event.tfinger.y = y;
    return event;
}

inline SDL_Event window(Uint8 kind)
{
    SDL_Event event = {};
    event.type = SDL_WINDOWEVENT;
    event.window.event = kind;
    return event;
}

}
