/*
 * Connects the shape panel to the current wall or area. Pointer positions are converted to shape
 * coordinates, whose unit is the element's width, before the panel gets them. Fitting changes the
 * element's box and its shapes by opposite amounts, so the outline stays in place in the world.
 */
#include "editor/tools/ToolIntersection.h"

#include "editor/LevelEditor.h"
#include "world/elements/ShapedElement.h"
#include "world/physics/ShapeDefs.h"

using BGUI::Vector2d;

namespace {

// The cast holds because canEdit() admits only walls and defined areas.
const std::shared_ptr<ShapeDefs>& shapesOf(const BoxElement& element)
{
    return static_cast<const ShapedElement&>(element).getShapeDefs();
}

}

ToolIntersection::ToolIntersection(LevelEditor& editor)
    : ElementTool(editor, {20, 25}),
      panel(editor, 0, [&editor] { editor.markChanged(); })
{
    panel.setPixAlPos(10, 60); // the right edge belongs to the layer list
    panel.setLimitNumPoints(true);
}

void ToolIntersection::deactivate()
{
    // Dropping the element also hides the panel, through currentChanged(), as the panel is not one
    // of the tool's widgets.
    ElementTool::deactivate();
    setCurrent(nullptr);
}

bool ToolIntersection::canEdit(const Element& element) const
{
    return element.getElementType() == ElementType::wall ||
           element.getElementType() == ElementType::definedArea;
}

void ToolIntersection::currentChanged()
{
    panel.setShapeDefs(current ? shapesOf(*current) : nullptr);
    panel.setVisible(current != nullptr);
}

Vector2d ToolIntersection::getIntersectionPoint() const
{
    const SpriteToScreen view = editor.getSpriteToScreen();
    const Vector2d point = {view.screenToSpriteX(pointerPixel.x),
                            view.screenToSpriteY(pointerPixel.y)};
    // Both axes are divided by the width. With the element at x 300 and 200 wide, a pointer at x
    // 350 gives 0.25. There must be a current element.
    return (point - current->getPos()) / current->getWidth();
}

bool ToolIntersection::fit(BoxElement& copy) const
{
    std::optional<WorldBox> all;
    for (const auto& shape : shapesOf(copy)->getShapes()) {
        if (shape->getCorners().empty())
            continue;
        const WorldBox box = {shape->getExtentX1(), shape->getExtentY1(), shape->getExtentX2(),
                              shape->getExtentY2()};
        // For the first shape, value_or() joins the box with itself, which leaves it as it is.
        all = all.value_or(box).joinedWith(box);
    }
    if (!all)
        return false;

    // The old width is the scale of the shape coordinates, so it is kept before the size changes.
    const double oldWidth = copy.getWidth();
    const Vector2d centre = all->getCentre();
    setFittedSize(copy, all->getSize() * oldWidth);
    copy.setPos(copy.getPos() + centre * oldWidth);
    // If the shapes span 0 to 0.5 in a width of 200, the new width is 100, the position moves by
    // 50 and the factor is 2.
    for (const auto& shape : shapesOf(copy)->getShapes())
        shape->rescale(-centre.x, -centre.y, oldWidth / copy.getWidth());
    return true;
}

void ToolIntersection::draw(const SpriteToScreen&)
{
    if (current)
        panel.drawShapes(editor.getSpriteToScreen(), current->getPos(), current->getWidth());
}
