#pragma once

#include "editor/dialogs/IntersectionEditor.h"
#include "editor/tools/ElementTool.h"

// Edits the shapes of a wall or a defined area with the shape panel.
class ToolIntersection final : public ElementTool {
public:
    explicit ToolIntersection(LevelEditor& editor);

    void deactivate() override;
    void draw(const SpriteToScreen& view) override;

private:
    bool canEdit(const Element& element) const override;
    bool fit(BoxElement& copy) const override;
    void currentChanged() override;
    void pressed() override { panel.messageMousePressedIntersect(getIntersectionPoint()); }
    void dragMoved() override { panel.messageMouseDragIntersect(getIntersectionPoint()); }
    void dragReleased() override { panel.messageMouseReleasedIntersect(); }

    BGUI::Vector2d getIntersectionPoint() const; // the pointer in shape coordinates

    IntersectionEditor panel;
};
