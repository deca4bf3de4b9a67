#pragma once

#include "world/elements/Element.h"

// An element with the index of its layer, as the level editor pastes it.
struct ElementLayerPair {
    std::shared_ptr<Element> element;
    int layer = 0;
};

// The order of drawing, whatever the layers.
inline bool ElementLayerPairVisualCmp(const ElementLayerPair& a, const ElementLayerPair& b)
{
    return ElementVisualCmp(a.element, b.element);
}
