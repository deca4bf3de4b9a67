#pragma once

#include "core/math/Vector2d.h"
#include "effects/water/TriangleStrip.h"

#include <memory>
#include <optional>
#include <span>
#include <vector>

class ElementPath;
class SpriteToScreen;

// A large translucent red arrow along a path of the level, which pulses along its length.
class TutArrow {
public:
    void setPath(std::shared_ptr<ElementPath> newPath) { path = std::move(newPath); }
    void setPlayer(std::optional<int> newPlayer) { player = newPlayer; }
    bool isSeenBy(int someone) const { return player.value_or(someone) == someone; }
    void addPoint(const BGUI::Vector2d& point) { points.push_back(point); }
    // The widths are in sprite units. The head is that fraction of the length, but less on a long path.
    void setSizeVars(double start, double shaftEnd, double head, double fraction);

    void fadeIn() { state = State::shown; } // from the opacity that it has
    void fadeOut() { state = State::fadingOut; }
    bool isDone() const { return state == State::done; }

    void update();
    void draw(const SpriteToScreen& mapping);

private:
    enum class State { shown, fadingOut, done };

    void pulse();
    void fade();
    double getWidth(int segment) const;
    double getPlace(int segment) const; // where it begins, from 0 to 1 along the path
    void drawSoftEdge(const SpriteToScreen& mapping, std::span<const BGUI::Vector2d> outline,
                      const BGUI::Colour& colour);

    std::shared_ptr<ElementPath> path;
    std::optional<int> player;          // whose picture it is in, or everybody's
    std::vector<BGUI::Vector2d> points; // kept for scripts; only the path gives the shape
    double startWidth = 60;
    double shaftEndWidth = 40;
    double headWidth = 100;
    double headFraction = 0.25;

    State state = State::done;
    double alpha = 0;
    double scale = 1; // of its length and width
    bool shrinking = true;
    TriangleStrip strip;
};
