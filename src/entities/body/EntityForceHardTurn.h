#pragma once

class ElementEntity;

// Decides when an entity turns at once instead of smoothly: for one frame when a controller asks
// for it, and for a second after the entity has long been stuck against another creature.
class EntityForceHardTurn {
public:
    void updateTurning(double targetAngle, double currentAngle); // at every turn towards an angle
    void setOverrideForceHardTurn(bool on) { overrideHardTurn = on; } // until the next update
    bool forceNonSmoothTurn() const { return overrideHardTurn || forceTime >= 0; }

    void update(const ElementEntity& entity);

private:
    double stuckTime = 0; // seconds
    bool hardTurnWanted = false;
    double forceTime = -1; // seconds left
    bool overrideHardTurn = false;
};
