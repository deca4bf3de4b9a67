#pragma once

#include "support/Play.h"

#include <optional>

namespace pilot {

// One player's hand on the controls. It is told where the creature should go, and does what a person
// would do for that with the control method in force: with a finger on the screen, a thumb on the
// on-screen joystick, a finger that strokes the trackpad, or by tilting the device. Like a finger far
// away on the screen, the others boost towards a place that is far away or high in the air.
class Hand {
public:
    using Point = BGUI::Vector2d;

    Hand(support::Play& game, int playerIndex) : game(game), playerIndex(playerIndex) {}
    ~Hand() { rest(); }

    void steerTo(const Point& goal); // in the level; call it before each update
    void rest();                     // stops steering

    // The speed towards a place, as a multiple of the creature's usual speed.
    static double getHaste(double distance, double height);

private:
    void touch(const Point& goal);
    void pushStick(const Point& direction);
    void stroke(const Point& drive);
    void tilt(const Point& direction);

    // The place is in the coordinates of the host, and empty while the finger is lifted.
    struct Finger {
        int id;
        std::optional<host::Point> place;
    };
    void put(Finger& finger, const Point& pixel); // from the top left
    void lift(Finger& finger);

    support::Play& game;
    const int playerIndex;
    Finger steering = {playerIndex + 1};
    Finger boosting = {2}; // two players only touch, and so the second one's finger is free
    Point pixel;           // of the finger that steers
    Point lean;            // of the device, in degrees to the right and towards the player
    int updatesUntilDown = 0;
};

}
