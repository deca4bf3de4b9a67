/*
 * Runs the parts in order and undoes them from the last back to the first, so that each undo finds
 * the level as its own part left it.
 */
#include "editor/commands/CommandComposite.h"

#include <algorithm>

bool CommandComposite::changesLevel() const
{
    return std::ranges::any_of(commands, &Command::changesLevel);
}

bool CommandComposite::execute()
{
    for (std::size_t i = 0; i < commands.size(); ++i) {
        if (!commands[i]->executeCommand()) {
            // Part i has failed and changed nothing, so just the i parts before it are undone.
            undoFirst(i);
            return false;
        }
    }
    return true;
}

void CommandComposite::undoFirst(std::size_t count)
{
    while (count > 0)
        commands[--count]->undoCommand();
}
