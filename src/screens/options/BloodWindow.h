#pragma once

#include "screens/options/OptionsSubWindow.h"

// Turns blood on or off and sets its amount.
class BloodWindow : public OptionsSubWindow {
public:
    BloodWindow();

    void updateSelf() override;
    void messageBecomeVisible() override;

private:
    void okAction() override;

    BGUI::CheckBox* bloodCheckBox;
    BGUI::Slider* amountSlider;
    BGUI::Label* amountHeading;
};
