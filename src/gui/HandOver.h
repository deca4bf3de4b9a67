#pragma once

#include "gui/Transition.h"

#include <string>

namespace BGUI {
class Window;
}

// How one screen gives way to another.
struct HandOver {
    static constexpr int stays = 0; // the leaving screen remains in sight, as below a question

    int out = BGUI::Transition::colourOut;
    int in = BGUI::Transition::colourIn;
    int secondIn = 0;        // an effect beside `in`
    bool isTogether = false; // the next screen doesn't wait until the leaving one has gone
    double angle = 90;       // degrees, of slides
    double seconds = 0.25;   // of each effect
};

// Screens are found by the names they have in the root window. Without such a screen nothing changes:
// the answer is none, and the log has a line.
BGUI::Window* findScreen(const std::string& name);

// Brings in the screen of that name in place of the leaving one. A screen that has to wait is shown in
// a later update, so the caller may still prepare it.
BGUI::Window* handOver(BGUI::Window& leaving, const std::string& next,
                       const HandOver& effects = {});
