#pragma once

#include "editor/commands/ElementCommands.h"
#include "editor/forms/Form.h"
#include "editor/tools/Tool.h"

#include <map>
#include <set>

class ElementWindow;

// Selects elements by click or rectangle, and moves, turns, scales, copies, deletes and reorders them.
// It opens their property dialogs. Every change is a command.
class ToolSelect final : public Tool {
public:
    explicit ToolSelect(LevelEditor& editor);
    ~ToolSelect() override;

    void cut();
    void copy();
    void paste(); // with the clipboard's centre at the pointer
    void selectNone();
    void properties(); // of a single selected element

    void activate() override;
    void deactivate() override;
    void messageCallback(const BGUI::DEvent& event) override;
    void update() override;
    SpriteCamera::ElementList getDontDrawElements() const override;
    void draw(const SpriteToScreen& view) override;

private:
    using Edit = CommandChangeElements::Edit;

    // A click becomes a rectangle or a move when the pointer leaves the place of the press.
    enum class Gesture { click, rectangle, move, rotate, scale };

    void dragStarted() override;
    void dragMoved() override;
    void dragReleased() override;
    bool isOnSelection(const BGUI::Vector2d& point) const;
    bool isTransforming() const { return gesture >= Gesture::move; }
    void select();

    void runControlKey(const BGUI::DEvent& event);
    void removeSelection(const std::string& commandName);
    void moveSelection(const BGUI::Vector2d& offset);
    void moveSelectionForward(int steps);

    Edit getGestureEdit() const;
    Edit getMoveEdit(const BGUI::Vector2d& offset) const;
    BGUI::Vector2d snapped(const Selection& elements, const BGUI::Vector2d& offset) const;
    Selection getPasteCopies() const;

    Gesture gesture = Gesture::click;
    bool pressedOnSelection = false;
    bool deleteKeyDown = false;
    Selection clipboard; // copies; they outlast the level

    Form filterWindow;
    std::set<ElementType> selectableKinds;
    bool activeLayerOnly = true;
    std::map<ElementType, std::unique_ptr<ElementWindow>> propertyWindows;
};
