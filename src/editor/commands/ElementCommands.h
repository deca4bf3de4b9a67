#pragma once

#include "editor/Selection.h"
#include "editor/commands/Command.h"

#include <functional>
#include <optional>

class LevelEditor;

// The commands that put elements into the current level and take them out. They fail without a
// level, or if a new element is not usable. They skip an old element that is in no layer.

// Takes some elements out, puts others in and selects those. Undoing restores the selection too.
class CommandReplaceElements : public Command {
protected:
    explicit CommandReplaceElements(LevelEditor& editor) : editor(editor) {}

    // Adds an element to `leaving` and returns its layer, or -1 if it is in none.
    int addLeaving(const std::shared_ptr<Element>& element);

    LevelEditor& editor;
    Selection leaving;
    Selection joining;

private:
    bool execute() override;
    void undo() override;
    void exchange(const Selection& out, const Selection& in);

    Selection selectionBefore;
};

class CommandCreateElements : public CommandReplaceElements {
public:
    // Puts the elements in front of everything in their layers, later ones in front of earlier ones.
    // An element whose layer doesn't exist goes to the selected one.
    CommandCreateElements(LevelEditor& editor, Selection elements);
};

class CommandRemoveElements : public CommandReplaceElements {
public:
    CommandRemoveElements(LevelEditor& editor, const Selection& elements);
};

// Replaces elements by edited copies, which keep their places in the draw order.
class CommandChangeElements : public CommandReplaceElements {
public:
    using Edit = std::function<void(Element& copy)>;

    CommandChangeElements(LevelEditor& editor, const Selection& elements, const Edit& edit);
    CommandChangeElements(LevelEditor& editor, const std::shared_ptr<Element>& old,
                          const std::shared_ptr<Element>& copy);

    void addChangeElement(const std::shared_ptr<Element>& old,
                          const std::shared_ptr<Element>& copy);
};

// Creates moved copies. Snapped to the grid, they replace whatever stands at their very positions.
class CommandPaste : public CommandCreateElements {
public:
    CommandPaste(LevelEditor& editor, const Selection& originals, std::optional<int> targetLayer,
                 bool snapToGrid, const BGUI::Vector2d& offset);
};

// Returns moved copies in draw order. If all come from one layer they go to the target layer, when
// there is one; otherwise each keeps its own.
Selection copyForPasting(const Selection& originals, std::optional<int> targetLayer,
                         const BGUI::Vector2d& offset);
