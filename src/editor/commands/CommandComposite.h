#pragma once

#include "editor/commands/Command.h"

#include <memory>
#include <vector>

// Several commands as one entry of the history. If one fails, those before it are undone.
class CommandComposite : public Command {
public:
    template <class... Commands>
    explicit CommandComposite(std::string name, Commands... parts)
    {
        setName(std::move(name));
        (addCommand(std::move(parts)), ...);
    }

    void addCommand(std::unique_ptr<Command> command) { commands.push_back(std::move(command)); }
    bool changesLevel() const override;

private:
    bool execute() override;
    void undo() override { undoFirst(commands.size()); }
    void undoFirst(std::size_t count);

    std::vector<std::unique_ptr<Command>> commands;
};
