#pragma once

#include "core/math/Vector2d.h"
#include "soak/Dice.h"
#include "support/Game.h"

#include <array>
#include <set>

namespace soak {

// Sends the game input without sense, but only such as the host can send: a finger never comes down
// and goes up within one frame.
class Monkey {
public:
    Monkey(support::Game& game, Dice& dice) : game(game), dice(dice) {}

    // The presses need all fingers lifted, and a frame before the next call.
    void fidget();      // fingers come, move and go; now and then a key, the mouse or a tilt
    void pressButton(); // puts a finger on one of the buttons in sight, if there is any
    void press(const BGUI::Vector2d& pixel); // from the top left
    void letGo();                            // lifts all fingers and keys

private:
    void moveFinger(int index);
    void useKeyboard();
    void useMouse();
    void tilt();
    void touch(int index, host::TouchPhase phase, host::Point point);
    host::Point anywhere();

    support::Game& game;
    Dice& dice;
    std::array<std::optional<host::Point>, 5> fingers; // where each is down
    std::set<host::Key> heldKeys;
};

}
