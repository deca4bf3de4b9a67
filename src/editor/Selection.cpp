/*
 * Measures, copies and searches lists of elements, and decides whether an element is fit for a
 * level. drawPreview applies that same test before it draws.
 */
#include "editor/Selection.h"

#include "entities/ElementEntity.h"

#include <algorithm>

namespace {

// 10,000,000 units are 1,000,000,000 hundredths, which is below the 2,147,483,647 that even a
// signed 32-bit number can hold.
constexpr double largestLength = 1e7; // the files store hundredths in 32 bits

}

bool holds(const Selection& selection, const std::shared_ptr<Element>& element)
{
    // Compares pointers, so a clone of a listed element does not count.
    return std::ranges::find(selection, element, &ElementLayerPair::element) != selection.end();
}

bool getAllOnSameLayer(const Selection& selection)
{
    // An empty selection has no first element, but then the test never runs.
    return std::ranges::all_of(selection,
                               [&](const auto& pair) { return pair.layer == selection[0].layer; });
}

BGUI::Vector2d getCenterOfElements(const Selection& selection)
{
    BGUI::Vector2d sum;
    for (const ElementLayerPair& pair : selection)
        sum += pair.element->getPos();
    return selection.empty() ? sum : sum / double(selection.size());
}

WorldBox getElementExtents(const Selection& selection)
{
    // Starts from the first element's box, as a default box would be joined into the result.
    WorldBox all = selection.empty() ? WorldBox() : selection[0].element->getExtent();
    for (const ElementLayerPair& pair : selection)
        all = all.joinedWith(pair.element->getExtent());
    return all;
}

Selection deepCopyElements(Selection selection)
{
    // The parameter is already a copy of the list, so the caller's pairs keep their own elements.
    for (ElementLayerPair& pair : selection)
        pair.element = pair.element->clone();
    return selection;
}

bool isUsableSize(double size)
{
    return size > 0 && size < largestLength;
}

bool isUsable(const Element& element)
{
    return isUsableSize(element.getWidth()) && isUsableSize(element.getHeight()) &&
           element.getPos().getR() < largestLength;
}

void drawPreview(Element& element, const SpriteToScreen& view)
{
    if (!isUsable(element))
        return;
    if (ElementEntity* entity = elementEntityOf(&element))
        entity->updateSkeleton();
    element.initActiveVisualRep();
    element.drawForceBatchShadowBase(view);
}
