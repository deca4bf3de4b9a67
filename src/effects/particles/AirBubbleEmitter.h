#pragma once

#include "core/math/Vector2d.h"

#include <string>

class Swimmer;

// Lets an entity breathe out under water. The emitter gathers air at a steady rate and lets it out
// in bursts of one bubble a step, with an occasional single bubble in between.
class AirBubbleEmitter {
public:
    AirBubbleEmitter();

    // A copy has the same settings and a random phase, so that a shoal doesn't breathe in unison.
    AirBubbleEmitter(const AirBubbleEmitter& other);
    AirBubbleEmitter& operator=(const AirBubbleEmitter& other) = delete;

    // Where the bubbles leave: a point in natural widths of the entity, or a bone. Without such a
    // bone they leave from the entity's centre.
    void setEmitPos(double x, double y);
    void setEmitBoneName(const std::string& name);
    const std::string& getEmitBoneName() const { return settings.boneName; }

    void setVariables(double airPerArea, double airRate, double burstInterval,
                      double occasionalInterval);
    void setLifeLength(float minimum, float maximum); // seconds

    void update(const Swimmer& entity); // once a step
    void emitBubbleFromStored(const Swimmer& entity);

    // Makes no bubble out of water, far from every camera, or in a level seen from above.
    void createAirBubble(const Swimmer& entity, double area) const;

private:
    double calcNextBubbleEmit() const;
    double calcTimeToNextOccasional() const;
    BGUI::Vector2d getEmissionPoint(const Swimmer& entity) const;

    struct Settings {
        bool usePosition = false;
        std::string boneName;
        BGUI::Vector2d emitPos;
        double airPerArea = 0.004;       // a bubble's area for each unit of the entity's
        double airRate = 0.02;           // stored air gained a second
        double burstInterval = 1;        // the usual wait, in seconds
        double occasionalInterval = 0.7; // likewise
        float shortestLife = 4;
        float longestLife = 6;
    };

    Settings settings;
    double storedAir = 0; // as a fraction of the entity's area
    bool bursting = false;
    double timeToNextBurst = calcNextBubbleEmit();
    double timeToNextOccasional = calcTimeToNextOccasional();
};
