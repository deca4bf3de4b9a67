/*
 * Resizes a water element by dragging one of its corners. A press within reach of a corner stores
 * the diagonally opposite one, which stays put for the whole drag. Until the release only an
 * outline from that corner to the pointer follows the drag; the release then writes the new box to
 * the element and marks the level as changed.
 */
#include "editor/tools/ToolWater.h"

#include "editor/LevelEditor.h"
#include "graphics/Shapes.h"
#include "profile/DeveloperSwitches.h"
#include "world/elements/ElementWater.h"

using BGUI::Vector2d;

namespace {

WorldBox worldBoxOf(const BoxElement& element)
{
    const auto& water = static_cast<const ElementWater&>(element);
    const Vector2d topLeft = water.getWorldTopLeft();
    const Vector2d bottomRight = water.getWorldBottomRight();
    return {topLeft.x, topLeft.y, bottomRight.x, bottomRight.y};
}

void setWorldBox(BoxElement& element, const WorldBox& box)
{
    // A corner that crosses the other one is swapped with it, so the first may have to be set again.
    auto& water = static_cast<ElementWater&>(element);
    water.setWorldTopLeft({box.left, box.top});
    water.setWorldBottomRight({box.right, box.bottom});
    water.setWorldTopLeft({box.left, box.top});
}

}

void ToolWater::activate()
{
    ElementTool::activate();
    developerSwitches.showCollisionInfo = true;
    developerSwitches.showWaterInfo = true;
}

bool ToolWater::canEdit(const Element& element) const
{
    return element.getElementType() == ElementType::water;
}

void ToolWater::pressed()
{
    // Distances are measured on the screen, so a corner is equally easy to hit at every zoom.
    constexpr double reach = 20; // pixels
    const WorldBox box = worldBoxOf(*current);
    const Vector2d corners[] = {
        {box.left, box.top}, {box.right, box.top}, {box.right, box.bottom}, {box.left, box.bottom}};

    std::array<double, 4> distances;
    for (int i = 0; i < 4; ++i)
        distances[i] = (editor.spriteToScreenCurrentLayer(corners[i]) - pointerPixel).getR();

    // A tie picks no corner: in a box without width, two corners coincide and the opposite one
    // would be ambiguous.
    const auto nearest = std::ranges::min_element(distances);
    fixedCorner.reset();
    // The corners run round the box, so two steps on is the diagonal: bottom right, index 2, gives
    // (2 + 2) % 4 = 0, top left.
    if (*nearest < reach && std::ranges::count(distances, *nearest) == 1)
        fixedCorner = corners[(nearest - distances.begin() + 2) % 4];
}

void ToolWater::dragReleased()
{
    if (!fixedCorner)
        return;
    // Joining two points gives an ordered box even when the pointer has crossed the fixed corner.
    const WorldBox box = WorldBox::around(*fixedCorner, 0).joinedWith(WorldBox::around(dragEnd, 0));
    if (!isUsableSize(box.getSize().x) || !isUsableSize(box.getSize().y))
        return;
    setWorldBox(*current, box);
    editor.markChanged();
}

bool ToolWater::fit(BoxElement& copy) const
{
    // The box is read before the size and position change and is written back last, so the corners
    // end where they began.
    const WorldBox box = worldBoxOf(copy);
    copy.setWidth(box.getSize().x);
    copy.setHeight(box.getSize().y);
    copy.setPos(box.getCentre());
    setWorldBox(copy, box);
    return true;
}

void ToolWater::draw(const SpriteToScreen& view)
{
    if (current)
        current->draw(editor.getSpriteToScreen());
    if (dragging && fixedCorner)
        BGUI::Shapes::instance().drawRectEdge(&view, fixedCorner->x, fixedCorner->y, dragEnd.x,
                                              dragEnd.y, 1, 1, 1, 1);
}
