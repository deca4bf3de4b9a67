#pragma once

#include "pilot/Chart.h"
#include "pilot/Hand.h"
#include "pilot/Hints.h"
#include "support/Play.h"

#include <functional>
#include <map>
#include <optional>
#include <random>

namespace pilot {

// Plays one player's creature through one sub-level, with the control method in force. It only looks
// at the game and uses its controls. Like a person it takes a moment to choose the next meal, and
// prefers what is in view.
class Pilot {
public:
    Pilot(support::Play& game, int playerIndex);

    void steer(); // before each update of the game

private:
    using Point = BGUI::Vector2d;
    using Finger = std::optional<Point>; // where to steer, in the level; none to rest
    using Creature = ElementEntity::Pointer;

    // Deciding (Pilot.cpp)
    Finger decide();
    void lookAround();
    void markHazard(const ElementEntity& other);
    void choosePrey();
    double appeal(const ElementEntity& other) const;
    Finger followRoute();
    Finger hunt();
    Point flee() const;
    bool isStuck();

    // Moving (PilotMoving.cpp)
    Point goTo(const Point& goal, const Point& goalVel, double reach);
    Point swimTo(const Point& goal, double reach) const;
    using Hits = std::function<bool(const Point& pos, double seconds)>;
    Point leap(const Hits& hits, const Point& runUp);
    std::optional<double> tryLeap(const Point& direction, const Hits& hits) const;
    Point runUpNear(double x) const;

    ElementEntity& player() const { return game.player(playerIndex); }
    double now() const { return game.window().getGameTime(); }
    double halfHeight() const { return player().getHeight() * 0.4; }

    support::Play& game;
    const int playerIndex;
    const Level& level;
    const Hints hints;
    Chart chart;
    std::mt19937 random; // not the game's, which the pilot must not disturb

    std::vector<Creature> others; // at the last look
    bool canBeSwallowed = false;  // by one of them
    double nextLook = 0;          // times are the game's
    double restsUntil = 0;
    Creature prey;
    double givesUpAt = 0;
    std::map<Creature, double> shunnedUntil;
    std::size_t routeIndex = 0;

    Point lastPos; // where it last was seen to move
    double lastMoved = 0;
    Point detour;
    double detourUntil = 0;

    std::optional<Point> leapDirection;
    double runUpShift = 0; // varies from try to try
    Hand hand;
};

}
