#pragma once

#include "core/math/Vector2d.h"
#include "core/time/Timer.h"

#include <box2d/b2_math.h>

#include <algorithm>

// Levels are measured in sprite units. Box2D works best with things about a metre large, and aborts
// on a number that is not finite, so every value that enters a physics world is converted here.
namespace units {

inline constexpr double spriteToBox2dMult = 0.03; // physics units for each sprite unit
inline constexpr double box2dToSpriteMult = 1 / spriteToBox2dMult;

inline double finite(double value)
{
    return std::isfinite(static_cast<float>(value)) ? value : 0;
}

inline b2Vec2 toPhysics(const BGUI::Vector2d& p)
{
    return {static_cast<float>(finite(p.x) * spriteToBox2dMult),
            static_cast<float>(finite(p.y) * spriteToBox2dMult)};
}

inline BGUI::Vector2d toWorld(const b2Vec2& p)
{
    return BGUI::Vector2d(p) * box2dToSpriteMult;
}

// Box2D's angles turn the other way.
inline float toPhysicsAngle(double degrees)
{
    return static_cast<float>(finite(degrees) * -BGUI::radiansPerDegree<double>);
}

// Converts a damping to the value at which Box2D removes the same share of the speed per step.
inline float toPhysicsDamping(double damping)
{
    const double share = std::clamp(finite(damping) * BGUI::Timer::dt, 0.0, 0.999);
    return static_cast<float>(share / (1 - share) * BGUI::Timer::inversedt);
}

}
