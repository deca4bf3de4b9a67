#pragma once

#include "core/math/Vector2d.h"

#include <array>
#include <initializer_list>
#include <optional>

class ElementEntity;

namespace catalogue {

// Gravity pulls in the air and buoyancy lifts under water, in world units per second squared.
// A negative buoyancy pulls down.
struct Weight {
    double gravity;
    double buoyancy;
};

struct WeightPoint {
    BGUI::Vector2d pos; // widths from the centre, y downward
    double gravity;
    double buoyancy;
};

// The buoyancy points of a boat, in widths: one at each side and a keel.
struct Hull {
    double halfWidth;
    double sideHeight;
    double keelHeight;
};

// See AirBubbleEmitter::setVariables.
struct Breath {
    double airPerArea;
    double airPerSecond;
    double burstInterval;      // seconds
    double occasionalInterval; // seconds
};

struct Bubbles {
    std::optional<BGUI::Vector2d> pos; // widths; without it they leave from the bone "airbubble"
    std::optional<Breath> breath;
    std::optional<std::array<float, 2>> lifeLength; // least and most seconds
};

// The animation runs at the speed in widths per second times the factor, within the limits.
struct AnimationRate {
    double factor;
    double least;
    double most;
};

// The part of its victim's area that a hit takes when the attacker is `sizeRatio` times as large.
struct DamageAt {
    double fraction;
    double sizeRatio;
};

enum class Walk { no, always, orSwim }; // orSwim: swims while it is under water
enum class Burst { explosion, blood };  // when it destroys itself; the default is small debris

// Changes to a definition. A field that is left out changes nothing, so a row only names what
// differs from its family or its base. The setters of ElementEntity explain the values.
struct Settings {
    const char* displayKey = nullptr;

    // Sounds
    const char* secondEatenSound = nullptr;
    const char* deathSound = nullptr;
    const char* loopSound = nullptr;
    const char* attackSound = nullptr;
    std::optional<float> eatenVolume;
    std::optional<float> secondEatenVolume;

    // Steering
    bool boat = false; // applies the default boat attributes, before everything else
    std::optional<bool> sideView;
    std::optional<bool> directedTravel;
    std::optional<double> maxTilt; // degrees from horizontal
    std::optional<double> maxAngularVel;
    std::optional<double> angularAccel;
    std::optional<bool> smoothTurn;
    std::optional<double> minTurnTime;
    bool repulsor = false; // keeps apart from its own category

    // Body
    std::optional<bool> staticBody;
    std::optional<bool> fixedRotation;
    std::optional<bool> wobble;
    std::optional<float> density;
    std::optional<float> friction;
    std::optional<float> bounce;
    std::optional<float> spinOnCollide;
    std::optional<float> linearDampingWater;
    std::optional<float> linearDampingAir;
    std::optional<float> angularDampingWater;
    std::optional<float> angularDampingAir;
    std::optional<bool> goThroughEdge;
    bool ignoresWalls = false;
    bool destroyedByWalls = false;

    // Water. Buoyancy points are added to those that are there.
    std::optional<Hull> hull;
    std::initializer_list<WeightPoint> points;
    std::optional<Weight> centre;
    std::optional<bool> noGravity;
    std::optional<bool> splash;
    std::optional<bool> ridesWaves;
    std::optional<Bubbles> bubbles;

    // Look
    std::optional<std::array<float, 3>> tint; // red, green, blue
    std::optional<bool> translucent;
    std::optional<bool> highlightSmall;
    bool swimBiteAnimation = false;
    std::optional<bool> boatAnimation;
    std::optional<bool> flying;
    std::optional<Walk> walk;
    std::optional<AnimationRate> animationRate;
    std::optional<double> idleSpeed;
    std::optional<double> feetDistance;
    std::optional<bool> frequentAnimation;

    // Eating, damage and death
    std::optional<double> growth; // a factor on what its eater gains
    std::optional<double> absDamage;
    std::optional<double> fracDamage;
    std::optional<DamageAt> fracDamageMin;
    std::optional<DamageAt> fracDamageMax;
    std::optional<float> bleed;
    std::optional<Burst> burst;
    std::optional<double> lifeLength;
    bool dropInheritedRules = false;

    void (*finish)(ElementEntity&) = nullptr; // for the little that is not worth a field

    void applyTo(ElementEntity& entity) const;
};

}
