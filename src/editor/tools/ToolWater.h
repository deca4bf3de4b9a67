#pragma once

#include "editor/tools/ElementTool.h"

#include <optional>

// Resizes water by its corners: a press near one takes it, and the release puts it down.
class ToolWater final : public ElementTool {
public:
    explicit ToolWater(LevelEditor& editor) : ElementTool(editor, {20, 25}) {}

    void activate() override;
    void draw(const SpriteToScreen& view) override;

private:
    bool canEdit(const Element& element) const override;
    bool fit(BoxElement& copy) const override;
    void pressed() override;
    void dragReleased() override;

    std::optional<BGUI::Vector2d> fixedCorner; // opposite the one that the last press took
};
