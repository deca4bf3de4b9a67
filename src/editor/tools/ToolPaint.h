#pragma once

#include "editor/dialogs/CellOrAnimationWindow.h"
#include "editor/tools/Tool.h"

// Creates elements in the selected layer. A click places one; a long drag fills its rectangle with
// decorations or entities.
class ToolPaint final : public Tool {
public:
    explicit ToolPaint(LevelEditor& editor);

    void activate() override;
    void deactivate() override;
    bool allowScrollZoom() const override;
    bool allowKeyPan() const override { return allowScrollZoom(); }
    void draw(const SpriteToScreen& view) override;

private:
    enum Mode { decoration, entity, gooStart, wall, definedArea, path, water };

    Mode getMode() const { return Mode(modeGroup.getSelectedIndex()); }
    bool paintsPictures() const { return getMode() <= entity; }
    void activateCurrentMode();
    void dragReleased() override;

    std::shared_ptr<Element> makeElement() const; // null if nothing is chosen
    std::shared_ptr<Element> makeDecoration() const;
    std::shared_ptr<Element> makeEntity() const;
    std::vector<BGUI::Vector2d> getPoints(const Element& element, const BGUI::Vector2d& from) const;

    BGUI::ToggleButtonGroup& modeGroup;
    BGUI::ListBox& entityList;
    CellOrAnimationWindow cellChooser;
};
