#pragma once

#include "gui/buttons/Button.h"

#include <memory>
#include <vector>

namespace BGUI {

// A group of buttons of which at most one is selected and looks pressed: tabs, tools, lists of
// choices. It owns the buttons and is their listener. Its own listener gets itemSelected when the
// player changes the selection.
class ToggleButtonGroup : public Window, public Listener {
public:
    void addButton(std::unique_ptr<Button> button); // the first one becomes the selection
    void deleteButton(Button* button);
    void clear();

    int getNumButtons() const { return static_cast<int>(buttons.size()); }
    Button* getButton(int index) const;             // none outside the group
    int getButtonIndex(const Button* button) const; // -1 if it is not in this group

    void setSelectedIndex(int index); // clamps the index
    void setSelectedButton(const Button* button);
    int getSelectedIndex() const { return selectedIndex; } // -1 without buttons
    Button* getSelectedButton() const { return getButton(selectedIndex); }

    void setFitSize(); // as large as its buttons need
    void setListener(Listener* newListener) { listener = newListener; }

    void updateSelf() override;
    void buttonReleased(Button* button) override;

private:
    void showAllUp();

    std::vector<std::unique_ptr<Button>> buttons;
    int selectedIndex = -1;
    Watch<Listener> listener;
};

}
