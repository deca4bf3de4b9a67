#pragma once

#include "editor/Selection.h"
#include "editor/commands/Command.h"

class Layer;
class LevelEditor;

// The commands that change the draw order. In the editor every element of a layer has a priority of
// its own, and stands under that number in the layer's priority table.

// Moves elements so many priorities to the front, or to the back if negative, but not beyond the
// layer's other elements. Fails if no layer leaves room for that.
class CommandChangePriority : public Command {
public:
    CommandChangePriority(LevelEditor& editor, Selection elements, int priorityChange);

private:
    bool execute() override;
    void undo() override { executeChange(true); }
    int getAllowedChange(Layer& layer) const;
    void executeChange(bool undoing);

    LevelEditor& editor;
    Selection elements;
    int priorityChange;
    std::vector<int> layerChanges; // what each layer allows
};

// Hands out the priorities that some elements of one layer have between them anew, in the order of
// the list: the first element goes to the back.
class CommandOrderElements : public Command {
public:
    CommandOrderElements(LevelEditor& editor, Selection backToFront);

private:
    bool execute() override;
    void undo() override;
    void arrange(const Selection& order);

    LevelEditor& editor;
    Selection wanted;
    Selection former;
};

// Gives equal priorities distinct numbers, keeping the order, and rebuilds the priority table.
void separatePriorities(Layer& layer);
