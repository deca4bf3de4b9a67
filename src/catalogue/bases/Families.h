#pragma once

#include "catalogue/bases/Base.h"

// The families that several tables use.
namespace catalogue {

inline constexpr Weight weightlessInWater = {.gravity = 3500, .buoyancy = 0};
inline constexpr Breath calmBreath = {0.001, 0.003, 5, 2};
inline constexpr AnimationRate slowStrokes = {0.5, 0.2, 4};

// clang-format off

// Faces left or right and moves where it faces.
inline constexpr Family steered = {
    .settings = {.sideView = true, .directedTravel = true, .maxAngularVel = 300,
                 .angularAccel = 1200, .feetDistance = 0.35}};

inline constexpr Family swimmer = {
    &steered, {.centre = weightlessInWater, .swimBiteAnimation = true}};

inline constexpr Family submersible = {&swimmer, {.deathSound = "explosion"}};

// clang-format on

}
