/*
 * Edits the spline of the current path element directly, with the press choosing the action and
 * the drag moving whatever the press grabbed. Points are stored in world coordinates, and the two
 * handles of a point are offsets from it. Changes made by the pointer end in pathChanged(), which
 * renews the segments and marks the level as changed.
 */
#include "editor/tools/ToolPath.h"

#include "core/math/Vectors.h"
#include "editor/LevelEditor.h"
#include "profile/DeveloperSwitches.h"
#include "world/elements/ElementPath.h"

using BGUI::SplinePoint;
using BGUI::Vector2d;

// The captions follow the order of the Mode values, since pressed() compares the selected index
// with them.
ToolPath::ToolPath(LevelEditor& editor)
    : ElementTool(editor, {10, 170}),
      pointModeGroup(widgets.addGroup({"Add Point", "Remove Point", "Move Point"}, {10, 25}, 120)),
      lockRotationBox(widgets.addCheckBox("Lock Coef Rotation", {10, 110}, true)),
      lockDistanceBox(widgets.addCheckBox("Lock Coef Distance", {10, 135}))
{
    Widgets::showOverLevel(lockRotationBox);
    Widgets::showOverLevel(lockDistanceBox);
}

bool ToolPath::canEdit(const Element& element) const
{
    return element.getElementType() == ElementType::path;
}

void ToolPath::activate()
{
    ElementTool::activate();
    developerSwitches.showPaths |= current != nullptr;
}

BGUI::Path& ToolPath::getPath() const
{
    // Needs a current element; canEdit() ensures that it is a path.
    return static_cast<ElementPath&>(*current).getPath();
}

void ToolPath::pressed()
{
    // Without this, a drag after adding a point or missing one would move the part grabbed by an
    // earlier press.
    grab.reset();
    const int mode = pointModeGroup.getSelectedIndex();
    if (mode == add) {
        addPoint();
    } else if (mode == move) {
        grab = findNearest(true);
    } else if (const std::optional<Grab> nearest = findNearest(false)) {
        getPath().removePoint(nearest->index);
        pathChanged();
    }
}

void ToolPath::addPoint()
{
    constexpr double handleLength = 20;
    if (!current->validPos(pointer))
        return;

    BGUI::Path& path = getPath();
    SplinePoint point = {pointer, {-handleLength, 0}, {handleLength, 0}};
    if (const int lastIndex = path.getNumSplinePoints() - 1; lastIndex >= 0) {
        SplinePoint last = path.getSplinePoint(lastIndex);
        // The new point and the previous last one get opposite handles along the line between
        // them. From (0, 0) to (30, 40) the direction is (0.6, 0.8), so coefOut is (12, 16) and
        // coefIn is (-12, -16). The very first point keeps its horizontal handles.
        last.coefOut = BGUI::normalized(pointer - last.pos) * handleLength;
        point.coefIn = -last.coefOut;
        path.setSplinePoint(lastIndex, last);
    }
    path.addPoint(point);
    pathChanged();
}

// Handles are looked at first, so that one wins a tie with a point.
std::optional<ToolPath::Grab> ToolPath::findNearest(bool withHandles) const
{
    std::optional<Grab> nearest;
    // Nothing farther than this is found. The reach shrinks to the best distance so far, so a
    // later candidate must be strictly nearer.
    double reach = 50;
    const auto search = [&](std::initializer_list<Part> parts) {
        for (int i = 0; i < getPath().getNumSplinePoints(); ++i) {
            const SplinePoint point = getPath().getSplinePoint(i);
            for (const Part part : parts) {
                const Vector2d at = part == &SplinePoint::pos ? point.pos : point.pos + point.*part;
                if (const double distance = (at - pointer).getR(); distance < reach) {
                    reach = distance;
                    // The offset keeps the part from jumping to the pointer. A handle of (20, 0)
                    // grabbed at (120, 5) stores (-100, -5); with the pointer at (120, 25) it
                    // becomes (20, 20).
                    nearest = {i, part, point.*part - pointer};
                }
            }
        }
    };
    if (withHandles)
        search({&SplinePoint::coefIn, &SplinePoint::coefOut});
    search({&SplinePoint::pos});
    return nearest;
}

void ToolPath::dragMoved()
{
    if (!grab || !current->validPos(pointer))
        return;

    SplinePoint point = getPath().getSplinePoint(grab->index);
    const Vector2d target = pointer + grab->offset;
    // A move that changes nothing must not mark the level as changed.
    if (target.roughlyEqual(point.*grab->part, 1e-9))
        return;

    point.*grab->part = target;
    if (grab->part != &SplinePoint::pos) {
        Vector2d& other = grab->part == &SplinePoint::coefIn ? point.coefOut : point.coefIn;
        // The locks work separately: one turns the other handle to the opposite side, from 30 to
        // 210 degrees for example, and one gives it the same length.
        if (lockRotationBox.getSelected())
            other.setTheta(target.getTheta() + 180);
        if (lockDistanceBox.getSelected())
            other.setR(target.getR());
    }
    // The point was edited as a copy, so it has to be written back.
    getPath().setSplinePoint(grab->index, point);
    pathChanged();
}

void ToolPath::pathChanged()
{
    getPath().segmentPath();
    editor.markChanged();
}

bool ToolPath::fit(BoxElement& copy) const
{
    const BGUI::Path& path = getPath();
    if (path.getNumSplinePoints() == 0)
        return false;

    // Only the points count, not the handles or the curve between them. A single point gives a box
    // of size 0, which setFittedSize() raises to 3 by 3.
    WorldBox box = WorldBox::around(path.getSplinePoint(0).pos, 0);
    for (int i = 1; i < path.getNumSplinePoints(); ++i)
        box = box.joinedWith(WorldBox::around(path.getSplinePoint(i).pos, 0));
    setFittedSize(copy, box.getSize());
    static_cast<ElementPath&>(copy).setPosLeavePathUnchanged(box.getCentre());
    return true;
}

void ToolPath::draw(const SpriteToScreen&)
{
    if (current)
        current->draw(editor.getSpriteToScreen());
}
