#pragma once

#include <string>

// One undoable change. The history runs commands and reverses them in strict order, so `undo` always
// finds the level as `execute` left it.
class Command {
public:
    enum class State { fresh, executed, undone };

    virtual ~Command() = default;

    bool executeCommand() // false if it can't be done; nothing has changed then
    {
        const bool isDone = execute();
        state = State::executed;
        return isDone;
    }

    void undoCommand()
    {
        undo();
        state = State::undone;
    }

    State getState() const { return state; }
    void setName(std::string newName) { name = std::move(newName); }
    const std::string& getName() const { return name; } // follows "Undo " in the menu
    virtual bool changesLevel() const { return true; }  // whether there is something to save

private:
    virtual bool execute() = 0;
    virtual void undo() = 0;

    State state = State::fresh;
    std::string name = "No Name";
};
