#pragma once

#include "core/math/Vector2d.h"
#include "entities/control/EntityController.h"

#include <optional>

// The base of the controllers that swerve around something ahead. When the creature makes no
// headway for some time, it stops looking and backs away for a while.
//
// It only looks while the entity has an active controller that allows avoiding, so it never sets a
// resting creature in motion.
class AvoidingController : public EntityController {
protected:
    struct StuckLimits {
        double distance; // a creature that moves further than this is not stuck
        double seconds;  // how long it may stay within that distance
        double retreatSeconds;
    };

    explicit AvoidingController(double defaultPriority) : EntityController(defaultPriority, 1) {}

    // A copy has the same settings but has not seen anything yet.
    AvoidingController(const AvoidingController& other) : EntityController(other) {}

    virtual bool lookAhead(double factor) = 0; // returns whether something is in the way
    virtual void forgetObstacle() = 0;
    virtual StuckLimits getStuckLimits() const = 0;

    void updateSelf(const EntityController* active) override;
    void clear();

    bool isRetreating() const { return retreatStart.has_value(); }
    double getAngleAtRetreat() const { return angleAtRetreat; }
    void retreatTowards(double degrees);

    // Degrees from the direction of the point to the entity's heading.
    double getBearingOffset(const BGUI::Vector2d& point) const;
    void swerve(double bearingOffset, double degrees);
    void swerveOffSurface(const BGUI::Vector2d& point, const BGUI::Vector2d& normal,
                          double degrees);

private:
    struct Sighting {
        BGUI::Vector2d pos; // of the creature
        double time;        // seconds of game time
    };

    void moveAlong(const BGUI::Vector2d& offset);

    std::optional<Sighting> stuckSince;
    std::optional<double> retreatStart; // seconds of game time
    double angleAtRetreat = 0;
};
