#pragma once

#include "editor/commands/Command.h"

#include <memory>

class Layer;
class LevelEditor;

// The commands that add, remove and move the layers of the current level. Each rebuilds the editor's
// layer list, and fails for a layer that doesn't exist.

class CommandAddLayer : public Command {
public:
    explicit CommandAddLayer(LevelEditor& editor) : editor(editor) { setName("Add Layer"); }

private:
    bool execute() override;
    void undo() override;

    LevelEditor& editor;
};

class CommandRemoveLayer : public Command {
public:
    CommandRemoveLayer(LevelEditor& editor, int layerIndex);
    ~CommandRemoveLayer() override;

private:
    bool execute() override;
    void undo() override;

    LevelEditor& editor;
    int layerIndex;
    std::unique_ptr<Layer> removedLayer; // with its elements
};

class CommandMoveLayer : public Command {
public:
    CommandMoveLayer(LevelEditor& editor, int fromIndex, int toIndex);

private:
    bool execute() override { return move(fromIndex, toIndex); }
    void undo() override { move(toIndex, fromIndex); }
    bool move(int from, int to);

    LevelEditor& editor;
    int fromIndex;
    int toIndex;
};
