#pragma once

#include "core/math/Vector2d.h"

#include <optional>

class ElementGooStart;
class Level;

// Where the players begin in a sub-level.

// Returns the first start that is marked for the player. Without one, the single player's start
// serves, then any start. Returns null only if the sub-level has none.
ElementGooStart* getPlayerStart(const Level& level, int player, int numPlayers);

// Returns the mean position of the starts that are marked for that many players, or else the
// position of the start that serves in their place.
std::optional<BGUI::Vector2d> getAverageGooStart(const Level& level, int numPlayers);
