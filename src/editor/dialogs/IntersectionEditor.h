#pragma once

#include "core/math/Vector2d.h"
#include "editor/forms/Form.h"

namespace BGUI {
class DEvent;
}
class ShapeDef;
class ShapeDefCircle;
class ShapeDefConPoly;
class ShapeDefs;
class EditorScreen;
class SpriteToScreen;

// The panel that edits a list of circles and convex polygons in place. Its owner shows it, passes on
// the pointer in shape coordinates (widths of the shapes' owner, from its position) and draws the
// shapes through `drawShapes`.
class IntersectionEditor : public Form {
public:
    // The panel stands near the right edge, `top` pixels down. `onChanged` runs after every edit.
    IntersectionEditor(EditorScreen& editor, int top, Widgets::Action onChanged);

    // Takes null for none. For a list that has no pointer of its own, pass {owner, &list}.
    void setShapeDefs(std::shared_ptr<ShapeDefs> list);
    void setLimitNumPoints(bool on) { limitNumPoints = on; } // to the 8 that a body can have
    std::shared_ptr<ShapeDef> getSelectedShape() const;      // or null

    void messageMousePressedIntersect(const BGUI::Vector2d& point);
    void messageMouseDragIntersect(const BGUI::Vector2d& point);
    void messageMouseReleasedIntersect() { grip = Grip::none; } // wherever the release was

    // The keys W, A, S and D nudge the selected polygon's point that is closest to the pointer.
    void directMessageCallback(const BGUI::Vector2d& pointer, const BGUI::DEvent& event);
    void moveClosestPoint(const BGUI::Vector2d& point, const BGUI::Vector2d& step);
    static int getClosestPoint(const ShapeDefConPoly* polygon,
                               const BGUI::Vector2d& point); // or -1

    void drawShapes(const SpriteToScreen& mapping, const BGUI::Vector2d& pos, double scale) const;

private:
    enum PointTool { addPoint, movePoint, removePoint };
    enum class Grip { none, centre, rim, point };

    void addShape(std::shared_ptr<ShapeDef> shape);
    void removeSelectedShape();
    void activateShape();
    void pressPolygon(ShapeDefConPoly& polygon);
    void addCorner(ShapeDefConPoly& polygon);
    ShapeDefCircle* getCircle() const; // the selected shape, if it is of that kind
    ShapeDefConPoly* getPolygon() const;

    EditorScreen& editor;
    Widgets::Action changed;
    BGUI::ListBox& shapeList;
    BGUI::ToggleButtonGroup& pointToolGroup;
    std::shared_ptr<ShapeDefs> shapeDefs;
    bool limitNumPoints = false;

    Grip grip = Grip::none;
    BGUI::Vector2d pressPos;
    BGUI::Vector2d lastPos;    // of the pointer
    BGUI::Vector2d startPoint; // the centre or the polygon's point at the press
    double startRadius = 0;
    int pickedPoint = -1;
};
