/*
 * Switches the engine's text input to match a flag that lasts for one update only. Without an
 * engine it counts as off and turn does nothing.
 */
#include "gui/input/TextInputSwitch.h"

#include "host/Engine.h"

#include <utility>

namespace BGUI {

void TextInputSwitch::turnOn()
{
    // Keeps the next update from turning it off again.
    requested = true;
    turn(true);
}

void TextInputSwitch::update()
{
    const bool wanted = std::exchange(requested, false);
    if (wanted != isOn())
        turn(wanted);
}

bool TextInputSwitch::isOn()
{
    host::Engine* engine = host::Engine::current();
    return engine && engine->input().isTextInputOn();
}

void TextInputSwitch::turn(bool on)
{
    if (host::Engine* engine = host::Engine::current())
        engine->input().setTextInputOn(on);
}

}
