#pragma once

#include "core/math/Path.h"
#include "editor/tools/ElementTool.h"

#include <optional>

// Adds, removes and drags the control points of a path, and their handles.
class ToolPath final : public ElementTool {
public:
    explicit ToolPath(LevelEditor& editor);

    void activate() override;
    void draw(const SpriteToScreen& view) override;

private:
    enum Mode { add, remove, move };
    using Part = BGUI::Vector2d BGUI::SplinePoint::*; // the position or one of the two handles

    struct Grab {
        int index;
        Part part;
        BGUI::Vector2d offset; // the part's value minus the pointer
    };

    bool canEdit(const Element& element) const override;
    bool fit(BoxElement& copy) const override;
    void pressed() override;
    void dragMoved() override;

    BGUI::Path& getPath() const;
    std::optional<Grab> findNearest(bool withHandles) const;
    void addPoint();
    void pathChanged();

    BGUI::ToggleButtonGroup& pointModeGroup;
    BGUI::CheckBox& lockRotationBox;
    BGUI::CheckBox& lockDistanceBox;
    std::optional<Grab> grab; // of the last press
};
