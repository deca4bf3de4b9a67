#pragma once

#include "editor/forms/Form.h"
#include "graphics/sprites/CellOrAnimation.h"

// Lets the user pick one named cell or one animation, from lists that a wildcard pattern filters.
class CellOrAnimationWindow : public Form {
public:
    // With an action it is a dialog with "Ok" and "Cancel"; without one its owner reads the pick.
    explicit CellOrAnimationWindow(BGUI::Window& parent,
                                   std::function<void(const CellOrAnimation&)> onOk = {});

    // Reloads the lists and selects the pick, or the first cell if the pick names nothing. The pick stays
    // until the user selects another, even while the pattern hides it.
    void setVars(const CellOrAnimation& pick = {});
    CellOrAnimation getCellOrAnimation() const;

private:
    void applyPattern();
    BGUI::ListBox& addList(const std::string& caption, int y, int height);

    BGUI::ListBox& cellList;
    BGUI::ListBox& animationList;
    BGUI::TextInput& filterInput;
    CellOrAnimation shown; // by the last setVars
};
