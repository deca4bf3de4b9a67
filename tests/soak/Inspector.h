#pragma once

#include "support/Play.h"

#include <string>

namespace soak {

// Finds the faults that neither crash nor log: screens in a state that the player cannot leave or
// should never see, and creatures whose numbers have gone wild.
class Inspector {
public:
    explicit Inspector(support::Play& game) : game(game) {}

    std::string findFault(); // after each frame; returns an empty text if all is well
    std::string getVisibleScreens() const;

private:
    std::string findFaultOfScreens() const;
    std::string findFaultOfPlayers() const;

    support::Play& game;
    int framesWithFault = 0; // of the screens, in a row
};

}
