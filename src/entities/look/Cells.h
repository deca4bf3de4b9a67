#pragma once

#include "core/math/Colour.h"
#include "core/math/Matrix2d.h"

#include <memory>
#include <string>

namespace BGUI {
class AnimationDef;
class ImageMap;
class Sprite;
struct ImageMapCellPair;
}

// Returns null for an empty name, and logs and returns null for an unknown one.
const BGUI::ImageMapCellPair* findCell(const std::string& name);

// Makes the cell current in that colour, with normal blending, and returns its map to draw with.
BGUI::ImageMap& selectCell(const BGUI::ImageMapCellPair& cell, const BGUI::Colour& colour = {});

// These two do nothing for null. The matrix places the cell's centre.
void drawCell(const BGUI::ImageMapCellPair* cell, const BGUI::Matrix2d& toScreen,
              BGUI::Colour colour, float opacity);
void setCellNeeded(const BGUI::ImageMapCellPair* cell);

// For null these return a sprite that shows nothing.
BGUI::Sprite spriteOfCell(const BGUI::ImageMapCellPair* cell);
BGUI::Sprite spriteOfAnimation(const std::shared_ptr<BGUI::AnimationDef>& animation);
