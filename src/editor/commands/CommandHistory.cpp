/*
 * Keeps the commands in one list, split by numInEffect: those before that index can be undone, and
 * those from it on can be redone.
 */
#include "editor/commands/CommandHistory.h"

bool CommandHistory::addAndExecute(std::unique_ptr<Command> command)
{
    changesMade |= command->changesLevel();
    if (!command->executeCommand())
        return false;

    // With 5 commands and 3 in effect, this drops the last 2, and the new one becomes the fourth.
    // It comes after the execution, so a failure leaves those 2 in place.
    commands.resize(numInEffect++);
    commands.push_back(std::move(command));
    return true;
}

void CommandHistory::undo()
{
    if (!undoAvailable())
        return;
    Command& command = *commands[--numInEffect];
    changesMade |= command.changesLevel();
    command.undoCommand();
}

void CommandHistory::redo()
{
    if (!redoAvailable())
        return;
    Command& command = *commands[numInEffect];
    changesMade |= command.changesLevel();
    // If the redo fails, the command stays the next one to redo.
    if (command.executeCommand())
        ++numInEffect;
}

std::string CommandHistory::getUndoName() const
{
    return undoAvailable() ? commands[numInEffect - 1]->getName() : "";
}

std::string CommandHistory::getRedoName() const
{
    return redoAvailable() ? commands[numInEffect]->getName() : "";
}
