/*
 * Edits a shared list of circles and convex polygons through a panel and through pointer messages.
 * The selected row is also the index of the shape, which is why the rows are rebuilt whenever a
 * shape is added or removed. A press stores the starting state and picks a grip, drags compute the
 * new geometry from that state, and a release drops the grip. Edits to the shapes are followed by
 * `changed`, but `setShapeDefs` alone doesn't call it.
 */
#include "editor/dialogs/IntersectionEditor.h"

#include "core/Display.h"
#include "core/math/Geometry.h"
#include "editor/EditorScreen.h"
#include "editor/Keys.h"
#include "graphics/Shapes.h"
#include "graphics/SpriteToScreen.h"
#include "gui/input/DEvent.h"
#include "world/physics/ShapeDefCircle.h"
#include "world/physics/ShapeDefConPoly.h"
#include "world/physics/ShapeDefs.h"

#include <limits>

using BGUI::Vector2d;

namespace {

// A detour through a point off the segment is longer than the direct way. Between (0, 0) and (2,
// 0), the point (1, 0) gives 1 + 1 = 2 and passes, while (1, 1) gives about 2.83 and fails. The
// end points pass too, and the tolerance absorbs the rounding of the square roots.
bool isBetween(const Vector2d& point, const Vector2d& a, const Vector2d& b)
{
    constexpr double rounding = 1e-9;
    return BGUI::distanceBetweenPoints(a, point) + BGUI::distanceBetweenPoints(point, b) <
           BGUI::distanceBetweenPoints(a, b) + rounding;
}

}

IntersectionEditor::IntersectionEditor(EditorScreen& editor, int top, Widgets::Action onChanged)
    : Form(editor, "intersectioneditor", "", 250, 360),
      editor(editor),
      changed(std::move(onChanged)),
      shapeList(widgets.addList("shapes", {20, 130}, 150, 100, [this] { activateShape(); })),
      pointToolGroup(widgets.addGroup({"Add", "Move", "Remove"}, {20, 260}, 150))
{
    makePanel(BGUI::display.width - getPixWidth() - 20, top);
    shapeList.setSelectedScroll(false);
    widgets.addButton("Add Circle", {20, 30}, 200, [this] {
        const auto circle = std::make_shared<ShapeDefCircle>();
        circle->setRadius(0.5);
        addShape(circle);
    });
    widgets.addButton("Add Convex Poly", {20, 60}, 200,
                      [this] { addShape(std::make_shared<ShapeDefConPoly>()); });
    widgets.addButton("Remove Convex Poly", {20, 90}, 200, [this] { removeSelectedShape(); });
}

void IntersectionEditor::setShapeDefs(std::shared_ptr<ShapeDefs> list)
{
    shapeDefs = std::move(list);
    // A grip refers to a point or a circle of the former selection, so it must not survive a
    // change of list.
    grip = Grip::none;
    shapeList.clear();
    if (!shapeDefs)
        return;
    for (const auto& shape : shapeDefs->getShapes())
        shapeList.addItem(shape->getTypeName());
}

std::shared_ptr<ShapeDef> IntersectionEditor::getSelectedShape() const
{
    const int row = shapeList.getSelected();
    // Any row outside the list gives null, negative ones included, so callers need just one test.
    // `std::ssize` is signed, which keeps the comparison with a negative row correct.
    if (!shapeDefs || row < 0 || row >= std::ssize(shapeDefs->getShapes()))
        return nullptr;
    return shapeDefs->getShapes()[row];
}

ShapeDefCircle* IntersectionEditor::getCircle() const
{
    // The raw pointer outlives the temporary `shared_ptr` because the list still owns the shape.
    // Use it at once and don't keep it across a removal.
    return dynamic_cast<ShapeDefCircle*>(getSelectedShape().get());
}

ShapeDefConPoly* IntersectionEditor::getPolygon() const
{
    return dynamic_cast<ShapeDefConPoly*>(getSelectedShape().get());
}

void IntersectionEditor::addShape(std::shared_ptr<ShapeDef> shape)
{
    if (!shapeDefs)
        return;
    shapeDefs->getShapes().push_back(std::move(shape));
    // The rows are rebuilt first, so that the last one stands for the new shape and can be
    // selected.
    setShapeDefs(shapeDefs);
    shapeList.setSelected(shapeList.getNumItems() - 1);
    changed();
}

void IntersectionEditor::removeSelectedShape()
{
    const std::shared_ptr<ShapeDef> shape = getSelectedShape();
    if (!shape)
        return;
    // This compares pointers, so another shape with the same geometry stays.
    std::erase(shapeDefs->getShapes(), shape);
    setShapeDefs(shapeDefs);
    changed();
}

void IntersectionEditor::activateShape()
{
    grip = Grip::none;
    if (getSelectedShape())
        pointToolGroup.setVisible(getPolygon() != nullptr);
}

void IntersectionEditor::messageMousePressedIntersect(const Vector2d& point)
{
    pressPos = lastPos = point;
    if (!std::isfinite(point.getR()))
        return;

    if (ShapeDefConPoly* polygon = getPolygon()) {
        pressPolygon(*polygon);
    } else if (const ShapeDefCircle* circle = getCircle()) {
        startPoint = circle->getCenter();
        startRadius = circle->getRadius();
        // The inner half of the radius moves the circle and everything beyond it resizes, even
        // outside the circle. With radius 0.5, a press 0.2 from the centre moves it and one at 0.3
        // takes the rim.
        grip = (point - startPoint).getR() < startRadius / 2 ? Grip::centre : Grip::rim;
    }
}

void IntersectionEditor::pressPolygon(ShapeDefConPoly& polygon)
{
    const int tool = pointToolGroup.getSelectedIndex();
    // The closest point counts however far away it is. It is -1 for a polygon without points,
    // hence the checks below.
    pickedPoint = getClosestPoint(&polygon, pressPos);

    if (tool == addPoint) {
        addCorner(polygon);
    } else if (tool == removePoint && pickedPoint >= 0) {
        polygon.removePoint(pickedPoint);
        changed();
    } else if (tool == movePoint && pickedPoint >= 0) {
        grip = Grip::point;
        startPoint = polygon.getPoint(pickedPoint);
    }
}

// A polygon has no straight corners. The new corner therefore replaces those that would lie on the way
// to their neighbours, and the outline still passes through them.
void IntersectionEditor::addCorner(ShapeDefConPoly& polygon)
{
    if (pickedPoint >= 0 && polygon.getPoint(pickedPoint) == pressPos)
        return; // a double click

    const int count = polygon.getNumPoints();
    // The work is done on a copy, so a refused corner leaves the polygon as it was. The loop runs
    // backwards because a removal shifts the later indices, and it skips a single point, which
    // would be its own neighbour and always count as between. In the triangle (0, 0), (1, 0), (0,
    // 1), a press at (2, 0) drops (1, 0), which lies on the way to (0, 0).
    ShapeDefConPoly extended = polygon;
    for (int i = count - 1; i >= 0 && count > 1; --i)
        if (isBetween(polygon.getPoint(i), pressPos, polygon.getPoint((i + 1) % count)) ||
            isBetween(polygon.getPoint(i), pressPos, polygon.getPoint((i + count - 1) % count)))
            extended.removePoint(i);

    // Success is judged against the count after the removals, not the original one: the triangle
    // above goes from 3 corners to 2 and back to 3, which is still a success.
    const int countBefore = extended.getNumPoints();
    extended.addPoint(pressPos, limitNumPoints);
    if (extended.getNumPoints() > countBefore) {
        polygon = extended;
        changed();
    } else if (limitNumPoints && countBefore == ShapeDefConPoly::mostFixtureCorners) {
        editor.tell("A polygon has at most " + std::to_string(countBefore) + " corners.");
    } else {
        editor.tell(
            "The polygon can't take this corner, which would make a dent or lie on a straight "
            "side. Build a shape with dents from several polygons.");
    }
}

void IntersectionEditor::messageMouseDragIntersect(const Vector2d& point)
{
    // `lastPos` is updated in the same step. A pointer that hasn't moved causes no edit and no
    // call of `changed`.
    if (std::exchange(lastPos, point) == point)
        return;

    // Adding the travel since the press keeps the pointer's offset, so nothing jumps. A corner at
    // (1, 1) pressed at (1.1, 1) and dragged to (1.3, 1.2) goes to (1.2, 1.2).
    const Vector2d target = startPoint + (point - pressPos);
    ShapeDefCircle* circle = getCircle();
    // The rim scales by the ratio of distances from the centre: radius 0.5, pressed at 0.4 and
    // dragged to 0.8, becomes 1. A circle of radius 0 pressed at its centre also grips the rim,
    // and the test on `pressPos` then prevents a division by zero.
    if (grip == Grip::point && getPolygon())
        getPolygon()->setPoint(pickedPoint, target);
    else if (grip == Grip::centre && circle)
        circle->setCenter(target);
    else if (grip == Grip::rim && circle && pressPos != startPoint)
        circle->setRadius(startRadius * (point - startPoint).getR() /
                          (pressPos - startPoint).getR());
    else
        return;
    changed();
}

void IntersectionEditor::directMessageCallback(const Vector2d& pointer, const BGUI::DEvent& event)
{
    constexpr double nudge = 0.004;
    if (event.type != BGUI::DEvent::keyPressed)
        return;
    if (const auto direction = nudgeDirection(event.key))
        moveClosestPoint(pointer, *direction * nudge);
}

void IntersectionEditor::moveClosestPoint(const Vector2d& point, const Vector2d& step)
{
    ShapeDefConPoly* polygon = getPolygon();
    const int closest = getClosestPoint(polygon, point);
    // This covers both a selection that isn't a polygon and a polygon without points.
    if (closest < 0)
        return;
    polygon->setPoint(closest, polygon->getPoint(closest) + step);
    changed();
}

int IntersectionEditor::getClosestPoint(const ShapeDefConPoly* polygon, const Vector2d& point)
{
    int closest = -1;
    double least = std::numeric_limits<double>::infinity();
    for (int i = 0; polygon && i < polygon->getNumPoints(); ++i) {
        const double distance = (polygon->getPoint(i) - point).getR();
        // The strict comparison keeps the lowest index on a tie.
        if (distance < least) {
            least = distance;
            closest = i;
        }
    }
    return closest;
}

void IntersectionEditor::drawShapes(const SpriteToScreen& mapping, const Vector2d& pos,
                                    double scale) const
{
    if (!shapeDefs)
        return;
    const BGUI::Colour white;
    const BGUI::Colour green(0, 1, 0, 1);
    const std::shared_ptr<ShapeDef> selected = getSelectedShape();
    for (const auto& shape : shapeDefs->getShapes())
        shape->draw(mapping, pos, 0, scale, false, shape == selected ? green : white, false);

    // Without these marks a polygon's first point would be invisible.
    constexpr double markRadius = 3; // pixels
    const ShapeDefConPoly* polygon = getPolygon();
    // The mark's radius is added after the mapping to the screen, so the marks stay 6 pixels wide
    // at any scale.
    for (int i = 0; polygon && i < polygon->getNumPoints(); ++i) {
        const Vector2d point = pos + polygon->getPoint(i) * scale;
        const double x = mapping.spriteToScreenX(point.x);
        const double y = mapping.spriteToScreenY(point.y);
        BGUI::Shapes::instance().drawFillRect(nullptr, x - markRadius, y - markRadius,
                                              x + markRadius, y + markRadius, 1, 0.5, 0, 1);
    }
}
