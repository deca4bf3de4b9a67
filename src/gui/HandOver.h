#pragma once

#include "gui/Transition.h"

#include <string>

namespace BGUI {
class Window;
}

// How one screen gives way to another.
struct HandOver {
    // For `out`: the leaving screen remains in sight, as below a question.
    // For `in`: the next screen is in sight already.
    using Effect = BGUI::Transition::Type;
    static constexpr Effect stays = Effect::none;

    // For `onTop`: the screen that is drawn above all others from then on.
    enum Top { unchanged, leaving, next };

    Effect out = Effect::colourOut;
    Effect secondOut = Effect::none; // an effect beside `out`
    Effect in = Effect::colourIn;
    Effect secondIn = Effect::none; // an effect beside `in`
    bool isTogether = false;        // the next screen doesn't wait until the leaving one has gone
    double angle = 90;              // degrees, of slides
    bool isInFromOpposite = false;  // the next screen slides in from the other side
    double seconds = 0.25;          // of each effect
    double inSeconds = 0;           // of `in`, where it differs
    Top onTop = unchanged;

    // A dialog slides in over a screen, and slides away from it again.
    static constexpr HandOver opening(double seconds)
    {
        return {.out = stays,
                .in = BGUI::Transition::slideIn,
                .secondIn = BGUI::Transition::opacityIn,
                .seconds = seconds,
                .onTop = next};
    }
    static constexpr HandOver closing(double seconds)
    {
        return {.out = BGUI::Transition::opacityOut,
                .secondOut = BGUI::Transition::slideOut,
                .in = stays,
                .seconds = seconds};
    }
};

// Screens are found by the names they have in the root window. Returns null and logs a line if there
// is no such screen.
BGUI::Window* findScreen(const std::string& name);

template <class Screen>
Screen* findScreen(const std::string& name)
{
    return dynamic_cast<Screen*>(findScreen(name));
}

// Brings in the next screen in place of the leaving one, and makes it the always active one. A screen
// that has to wait is shown in a later update, so the caller may still prepare it.
void handOver(BGUI::Window& leaving, BGUI::Window& next, const HandOver& effects = {});

// Returns the next screen; without a screen of that name nothing changes.
BGUI::Window* handOver(BGUI::Window& leaving, const std::string& next,
                       const HandOver& effects = {});

std::unique_ptr<BGUI::Transition>
makeTransition(HandOver::Effect type, double seconds,
               HandOver::Effect secondType = HandOver::Effect::none, double angle = 90);

// Gives one window a transition that nothing follows.
void startTransition(BGUI::Window& window, HandOver::Effect type, double seconds,
                     HandOver::Effect secondType = HandOver::Effect::none, double angle = 90);
