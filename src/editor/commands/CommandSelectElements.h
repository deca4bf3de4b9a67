#pragma once

#include "editor/Selection.h"
#include "editor/commands/Command.h"

#include <functional>
#include <set>

class LevelEditor;

// Changes the selection. A redo restores the first result without looking at the level again.
class CommandSelectElements : public Command {
public:
    // A click or a dragged rectangle, in the level's coordinates.
    struct Pick {
        BGUI::Vector2d from;
        BGUI::Vector2d to;
        std::set<ElementType> kinds;
        std::vector<bool> layerMask;
        bool pickOne = false; // repeated clicks step through the elements that overlap there
        bool addToSelection = false;
        bool removeFromSelection = false;
    };

    // Keeps the selected elements that are still in the level, with their present layers.
    struct Refresh {};

    CommandSelectElements(LevelEditor& editor, Selection exactly);
    CommandSelectElements(LevelEditor& editor, const Pick& pick);
    CommandSelectElements(LevelEditor& editor, Refresh);

    bool changesLevel() const override { return false; }

private:
    bool execute() override;
    void undo() override;

    LevelEditor& editor;
    std::function<void(Selection&)> choose; // empty when `after` is known
    Selection before;
    Selection after;
};
