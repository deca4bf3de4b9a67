/*
 * Keeps a row of owned buttons and the index of the selected one, which is -1 when there is none.
 * A released button reports to buttonReleased, which moves the selection and tells the group's own
 * listener. Each updateSelf then presses the selected button again, since the button's state may
 * have changed in between.
 */
#include "gui/buttons/ToggleButtonGroup.h"

#include <algorithm>

namespace BGUI {

void ToggleButtonGroup::addButton(std::unique_ptr<Button> button)
{
    // The raw pointer has to be handed out before the move, which leaves `button` empty.
    button->setListener(this);
    addWindow(button.get());
    buttons.push_back(std::move(button));
    if (buttons.size() == 1)
        selectedIndex = 0;
}

void ToggleButtonGroup::deleteButton(Button* button)
{
    std::erase_if(buttons, [=](const auto& own) { return own.get() == button; });
    selectedIndex = std::min(selectedIndex, getNumButtons() - 1);
}

void ToggleButtonGroup::clear()
{
    buttons.clear();
    selectedIndex = -1;
}

Button* ToggleButtonGroup::getButton(int index) const
{
    return index >= 0 && index < getNumButtons() ? buttons[index].get() : nullptr;
}

int ToggleButtonGroup::getButtonIndex(const Button* button) const
{
    const auto found = std::ranges::find(buttons, button, &std::unique_ptr<Button>::get);
    return found == buttons.end() ? -1 : static_cast<int>(found - buttons.begin());
}

// Only moves the index and raises all buttons; the new selection looks pressed from the next
// updateSelf on. The listener isn't told, unlike after a release. The empty group is handled apart
// because std::clamp needs a lower bound that is not above the upper one.
void ToggleButtonGroup::setSelectedIndex(int index)
{
    showAllUp();
    selectedIndex = buttons.empty() ? -1 : std::clamp(index, 0, getNumButtons() - 1);
}

void ToggleButtonGroup::setSelectedButton(const Button* button)
{
    const int index = getButtonIndex(button);
    if (index >= 0)
        setSelectedIndex(index);
}

void ToggleButtonGroup::showAllUp()
{
    for (const auto& button : buttons)
        button->setState(Button::stateUp);
}

void ToggleButtonGroup::setFitSize()
{
    int width = 0;
    int height = 0;
    for (const auto& button : buttons) {
        // Positions have to be worked out before they are read. Buttons at 0 and 50 with widths 40
        // and 30 give a width of 80.
        button->calcAlignCoord();
        width = std::max(width, button->getPixPosX() + button->getPixWidth());
        height = std::max(height, button->getPixPosY() + button->getPixHeight());
    }
    setPixSize(width, height);
}

void ToggleButtonGroup::buttonReleased(Button* button)
{
    const int before = selectedIndex;
    selectedIndex = getButtonIndex(button);
    showAllUp();
    if (Button* selected = getSelectedButton())
        selected->setState(Button::stateDown);
    if (selectedIndex != before && listener)
        listener->itemSelected(this, selectedIndex);
}

// Keeps the selected button looking pressed, whatever the pointer does.
void ToggleButtonGroup::updateSelf()
{
    if (Button* selected = getSelectedButton())
        selected->setState(Button::stateDown);
    Window::updateSelf();
}

}
