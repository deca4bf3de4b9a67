/*
 * Passes input events on to the listeners, and keeps a record of the fingers that are down in
 * order to fit their touches to the picture. The events all go through tell, which calls the
 * listeners in the order in which they were added. A touch that comes with a bare position is
 * first completed from the record; trembling and cancelling take that way too, so the record stays
 * right.
 */
#include "host/window/Input.h"

#include "host/window/View.h"

#include <SDL.h>

#include <algorithm>
#include <cmath>
#include <utility>

namespace host {

void Input::add(InputListener& listener)
{
    if (std::find(listeners.begin(), listeners.end(), &listener) == listeners.end())
        listeners.push_back(&listener);
}

void Input::remove(InputListener& listener)
{
    // During a dispatch the entry only becomes null, because erasing it would shift the later ones
    // under the loop in tell. The outermost tell clears the nulls away.
    std::replace(listeners.begin(), listeners.end(), &listener,
                 static_cast<InputListener*>(nullptr));
    if (telling == 0)
        std::erase(listeners, nullptr);
}

// A listener that is added during the loop does not get the current event.
template <class Call>
void Input::tell(Call call)
{
    // A depth rather than a flag, since a listener may cause another event from inside its call.
    ++telling;
    // An index stays valid when a listener adds another and the vector moves in memory.
    for (std::size_t i = 0, count = listeners.size(); i < count; ++i) {
        if (listeners[i])
            call(*listeners[i]);
    }
    if (--telling == 0)
        std::erase(listeners, nullptr);
}

void Input::setTextInputOn(bool on)
{
    if (on)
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
    auto finger = std::ranges::find(held, id, &Finger::id);
    // An unknown finger is entered in any phase, with this position as its previous one too, so
    // its first event shows no movement.
    if (finger == held.end())
        finger = held.insert(finger, {id, position});

    const Point previous = std::exchange(finger->position, position);
    Point way = wayOutOfPicture(position);
    finger->framesStill = 0;
    finger->wasInPicture = finger->wasInPicture || (way.x == 0 && way.y == 0);
    const bool isLifted = phase == TouchPhase::ended || phase == TouchPhase::cancelled;
    // Takes up to one point off the way on each axis. A finger lifted at x = -50 has a way of -50,
    // which becomes -49, so it ends at -1.
    if (isLifted) // at the edge itself it would press a button there
        way = {way.x - std::clamp(way.x, -1.0f, 1.0f), way.y - std::clamp(way.y, -1.0f, 1.0f)};

    Touch touch = {id, phase, position, previous};
    if (finger->wasInPicture) {
        touch.position = {position.x - way.x, position.y - way.y};
        // Shifted by the same way as the position, so that their difference is still the finger's
        // real movement.
        touch.previous = {previous.x - way.x, previous.y - way.y};
    }
    // Erased before the listeners are told, so that one which cancels all touches in its call
    // doesn't end this finger twice.
    if (isLifted)
        held.erase(finger);
    this->touch(touch);
}

// In whole points, so that the position keeps its fraction and slow movements add up exactly. The game's
// pixels include their left and upper edges.
Point Input::wayOutOfPicture(Point position) const
{
    // With a width of 1280, x = 1290.5 is 11 points out and lands on 1279.5. As y runs upwards,
    // its range leaves out 0 and includes the height, while that of x includes 0 and leaves out
    // the width.
    const Size picture = view.designResolution();
    return {std::floor(position.x - std::clamp(position.x, 0.0f, float(picture.width - 1))),
            std::ceil(position.y - std::clamp(position.y, 1.0f, float(picture.height)))};
}

// A real finger always trembles a little, and the game forgets one that stays silent for long.
void Input::tremble()
{
    constexpr int framesPerTremble = 30;
    for (std::size_t i = 0; i < held.size(); ++i) {
        // touch sets the count back to 0, so a still finger reports in every 30th frame.
        if (++held[i].framesStill >= framesPerTremble)
            touch(held[i].id, TouchPhase::moved, held[i].position);
    }
}

void Input::cancelTouches()
{
    // This ends because touch erases a cancelled finger from the list.
    while (!held.empty())
        touch(held.back().id, TouchPhase::cancelled, held.back().position);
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
