#pragma once

#include "play/Players.h"
#include "world/DisplayRect.h"

#include <span>

class MultiLevel;
class SpriteCamera;

// Draws the sub-level of play for one camera. During a move it draws the old and the new sub-level
// and fades from one to the other.

enum class Layers { lower, above }; // the helper arrows are drawn between the two

void drawLevelOrMultiLevel(const MultiLevel& levels, std::span<const Players::Creature> players,
                           SpriteCamera& camera, const DisplayRect& display, Layers layers);

// One move goes through black instead; this covers the screen during that move.
void drawFadeToBlackLevelTransition(const MultiLevel& levels);
