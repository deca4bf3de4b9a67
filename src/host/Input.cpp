/*
 * Hands input events to the registered listeners, in the order in which they were added. The event
 * methods all go through tell(), which lets listeners come and go while an event is being
 * delivered. For touches, `held` remembers the fingers that are down, so that an event can also
 * carry the finger's previous position.
 */
#include "host/Input.h"

#include <SDL.h>

#include <algorithm>

namespace host {

void Input::add(InputListener& listener)
{
    if (std::find(listeners.begin(), listeners.end(), &listener) == listeners.end())
        listeners.push_back(&listener);
}

void Input::remove(InputListener& listener)
{
    // Only blanks the entry, because a loop in tell() may be using the indices. The removed
    // listener gets no further call, not even for the current event.
    std::replace(listeners.begin(), listeners.end(), &listener,
                 static_cast<InputListener*>(nullptr));
    if (telling == 0)
        std::erase(listeners, nullptr);
}

// A listener that is added during the loop does not get the current event.
template <class Call>
void Input::tell(Call call)
{
    // Counts nested calls, since a listener may cause another event. Only the outermost call
    // erases the blanked entries.
    ++telling;
    for (std::size_t i = 0, count = listeners.size(); i < count; ++i) {
        if (listeners[i])
            call(*listeners[i]);
    }
    if (--telling == 0)
        std::erase(listeners, nullptr);
}

void Input::showTextInput(bool shown)
{
    if (shown)
        SDL_StartTextInput();
    else
        SDL_StopTextInput();
}

bool Input::isTextInputOn() const
{
    return SDL_IsTextInputActive();
}

void Input::touch(const Touch& touch)
{
    tell([&](InputListener& listener) { listener.onTouch(touch); });
}

void Input::touch(int id, TouchPhase phase, Point position)
{
    const auto known = std::find_if(held.begin(), held.end(),
                                    [&](const Touch& finger) { return finger.id == id; });
    // A finger that goes from (10, 5) to (12, 5) carries (10, 5) as its last field; a new finger
    // carries its own position twice. This must be built before the erase below, which invalidates
    // `known`.
    const Touch touch = {id, phase, position, known == held.end() ? position : known->position};

    const bool isDown = phase == TouchPhase::began || phase == TouchPhase::moved;
    if (known != held.end())
        held.erase(known);
    if (isDown)
        held.push_back(touch);
    this->touch(touch);
}

void Input::key(Key key, bool pressed)
{
    tell([&](InputListener& listener) { listener.onKey(key, pressed); });
}

void Input::text(const std::string& utf8)
{
    tell([&](InputListener& listener) { listener.onText(utf8); });
}

void Input::mouseMove(Point position)
{
    tell([&](InputListener& listener) { listener.onMouseMove(position); });
}

void Input::mouseButton(int button, bool pressed, Point position)
{
    tell([&](InputListener& listener) { listener.onMouseButton(button, pressed, position); });
}

void Input::mouseWheel(int steps, Point position)
{
    tell([&](InputListener& listener) { listener.onMouseWheel(steps, position); });
}

void Input::acceleration(float x, float y, float z)
{
    tell([&](InputListener& listener) { listener.onAcceleration(x, y, z); });
}

}
