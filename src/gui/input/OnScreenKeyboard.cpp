/*
 * Makes the engine's text input follow a request flag that each update reads and clears. Without
 * an engine, isShown is false and show does nothing.
 */
#include "gui/input/OnScreenKeyboard.h"

#include "host/Engine.h"

#include <utility>

namespace BGUI {

void OnScreenKeyboard::call()
{
    // Without this the next update would close it again.
    requested = true;
    show(true);
}

void OnScreenKeyboard::update()
{
    const bool wanted = std::exchange(requested, false);
    if (wanted != isShown())
        show(wanted);
}

bool OnScreenKeyboard::isShown()
{
    host::Engine* engine = host::Engine::current();
    return engine && engine->input().isTextInputOn();
}

void OnScreenKeyboard::show(bool on)
{
    if (host::Engine* engine = host::Engine::current())
        engine->input().showTextInput(on);
}

}
