#pragma once

// A direction that varies at random around a base direction. Angles are degrees.
class VaryingDirection {
public:
    void setDirection(double degrees) { direction = degrees; }
    double getDirection() const { return direction; }
    void setBaseDirection(double degrees) { baseDirection = degrees; }
    void setDirectionVariation(double degrees) { directionVariation = degrees; } // to either side

    // With a negative minimum the first direction is kept for ever.
    void setChangeDirectionMinPeriod(double seconds) { changeDirectionMinPeriod = seconds; }
    void setChangeDirectionMaxPeriod(double seconds) { changeDirectionMaxPeriod = seconds; }

protected:
    void chooseDirection();
    void updateDirection(); // chooses a new direction when the period is over

private:
    bool changesDirection() const { return changeDirectionMinPeriod >= 0; }

    double direction = 0;
    double baseDirection = 0;
    double directionVariation = 0;
    double changeDirectionMinPeriod = -1;
    double changeDirectionMaxPeriod = -1;
    double timeToDirectionChange = 0;
};
