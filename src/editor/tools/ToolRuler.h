#pragma once

#include "editor/tools/Tool.h"

// Measures the distance of a drag in real units. The ruler stays until the next press.
class ToolRuler final : public Tool {
public:
    explicit ToolRuler(LevelEditor& editor);

    void draw(const SpriteToScreen& view) override;
    void drawFromEditor(const SpriteToScreen& view) const; // whichever tool is current

    std::string getLengthText() const; // empty without a level

private:
    void dragStarted() override { rulerStart = dragStart; }
    void dragMoved() override { rulerEnd = dragEnd; }
    void drawRuler(const SpriteToScreen& view) const;

    BGUI::CheckBox& alwaysShowBox;
    BGUI::Vector2d rulerStart;
    BGUI::Vector2d rulerEnd;
};
