#pragma once

#include "world/WorldBox.h"
#include "world/elements/ElementLayerPair.h"

#include <vector>

// Elements with the indices of their layers: the editor's selection, its clipboard, and what
// commands work on.
using Selection = std::vector<ElementLayerPair>;

bool holds(const Selection& selection, const std::shared_ptr<Element>& element);
bool getAllOnSameLayer(const Selection& selection); // true for an empty one

// The mean of the positions, and the box around the extents. Both are 0 for an empty selection.
BGUI::Vector2d getCenterOfElements(const Selection& selection);
WorldBox getElementExtents(const Selection& selection);

Selection deepCopyElements(Selection selection);

// Whether a level's files can hold a size, and an element's size and position.
bool isUsableSize(double size);
bool isUsable(const Element& element);

// Draws an element that is in no level, if it is usable.
void drawPreview(Element& element, const SpriteToScreen& view);
