#pragma once

#include "screens/menu/EditorMaker.h"

#include <memory>
#include <vector>

class EditorScreen;

// Makes and owns the editors, and lets the visible one hold back the closing of the game's window.
// It is the main menu's EditorMaker for as long as it lives.
class Editors final : EditorMaker {
public:
    Editors();
    ~Editors();
    Editors(const Editors&) = delete;
    Editors& operator=(const Editors&) = delete;

private:
    bool hasEditor(const std::string& screenName) const override;
    void makeEditor(const std::string& screenName) override;
    bool holdBackClose();

    std::vector<std::unique_ptr<EditorScreen>> made;
};
