#pragma once

#include <string>

// What the main menu needs of the editors, which are made only when a developer asks for one.
class EditorMaker {
public:
    virtual bool hasEditor(const std::string& screenName) const = 0;

    // Adds the editor to the screens, unless it is there already.
    virtual void makeEditor(const std::string& screenName) = 0;

protected:
    ~EditorMaker() = default;
};

inline EditorMaker* editorMaker = nullptr; // not owned; null in a game without editors
