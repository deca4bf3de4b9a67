#pragma once

#include "core/math/Colour.h"

#include <string_view>

// How much the player needs to boost in a sub-level. It decides how often the boost tip comes.
enum class BoostNeed { none, recommended, required };

// What play knows about particular levels of the game, by their file names.
namespace LevelTraits {

// Multi-levels.
inline constexpr std::string_view finalLevel = "plankton1"; // the credits follow it
inline constexpr std::string_view torpedoLevel = "torpedo1";

// Sub-levels.
BoostNeed getBoostNeed(std::string_view name);
BGUI::Colour getAverageBackgroundColour(std::string_view name); // grey when unknown
bool isReallySlowUpdate(std::string_view name);
bool isReallyReallySlowUpdate(std::string_view name);
bool fadesThroughBlack(std::string_view from, std::string_view to);

}
