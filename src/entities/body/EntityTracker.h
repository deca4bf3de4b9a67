#pragma once

#include "core/math/Vector2d.h"

#include <array>
#include <optional>

class ElementEntity;

// Helps a player's creature that is wedged in a narrow gap. It keeps a trail of the creature's
// positions; when the trail shows that the creature came through the gap before, it shrinks the
// creature's body until the creature is through again.
class EntityTracker {
public:
    static constexpr int trailLength = 6000;

    void update(ElementEntity& entity);
    void updatePos(const BGUI::Vector2d& pos, double width); // adds to the trail, unless too near
    int getTrailCount() const { return count; }

    // Where the player wants to go. Only steering that play does not use reports it.
    void setAttemptedTravelDirection(const BGUI::Vector2d& wish) { attemptedDirection = wish; }
    const BGUI::Vector2d& getAttemptedTravelDirection() const { return attemptedDirection; }

    // Returns which way the creature is going along a gap of that angle: by the player's wish or,
    // without one, by the trail.
    BGUI::Vector2d getCurrentTravelDirection(const BGUI::Vector2d& pos, double angle);
    // Returns whether the trail came through `pos` against the direction `angle`.
    bool beenHereInversed(const BGUI::Vector2d& pos, double angle, double radius) const;

    // During a squeeze the entity builds its body for this area.
    bool getTempAreaActive() const { return squeeze.active; }
    double getTempArea() const { return squeeze.area; }

    static double getNonSensorCircleRadius(const ElementEntity& entity); // sprite units; 0: none
    static bool hasNonSensorCircle(const ElementEntity& entity);

private:
    struct TrailEntry {
        BGUI::Vector2d pos;
        double width = 0;
    };
    struct Squeeze {
        bool active = false;
        double area = 0;
        BGUI::Vector2d start;
        double angle = 0; // degrees
    };

    const BGUI::Vector2d& trailPos(int age) const
    {
        return trail[(newest + age) % trailLength].pos;
    }
    std::optional<double> findSqueezeDirection(const ElementEntity& entity);
    void continueSqueeze(ElementEntity& entity);
    void drawTrail(int oldestAge, int newestAge) const;

    std::array<TrailEntry, trailLength> trail; // a ring
    int newest = 0;
    int count = 0;
    BGUI::Vector2d currentDirection = {1, 0};
    BGUI::Vector2d attemptedDirection;
    Squeeze squeeze;
};
