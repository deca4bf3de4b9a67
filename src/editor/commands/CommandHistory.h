#pragma once

#include "editor/commands/Command.h"

#include <memory>
#include <vector>

// Runs commands and keeps them for undo and redo, without a limit.
class CommandHistory {
public:
    // A command that fails is dropped, and what could be redone before still can.
    bool addAndExecute(std::unique_ptr<Command> command);

    template <class Kind, class... Arguments>
    bool run(Arguments&&... arguments)
    {
        return addAndExecute(std::make_unique<Kind>(std::forward<Arguments>(arguments)...));
    }

    void undo();
    void redo();
    bool undoAvailable() const { return numInEffect > 0; }
    bool redoAvailable() const { return numInEffect < commands.size(); }
    std::string getUndoName() const; // empty if there is nothing to undo
    std::string getRedoName() const;

    // Undoing and redoing count as changes too. Edits outside the history set the flag themselves.
    bool getChangesMade() const { return changesMade; }
    void setChangesMade() { changesMade = true; }
    void resetChangesMade() { changesMade = false; }

    void clear() { *this = {}; }

private:
    std::vector<std::unique_ptr<Command>> commands; // oldest first
    std::size_t numInEffect = 0;
    bool changesMade = false;
};
