#pragma once

#include "screens/options/OptionsSubWindow.h"

// Sets the two volumes. The music follows its slider at once, the sound effects after OK.
class SoundWindow : public OptionsSubWindow {
public:
    SoundWindow();

    void messageBecomeVisible() override;
    void sliderValueChanged(BGUI::Slider* slider) override;

private:
    void okAction() override;
    void setMusicVolume();

    BGUI::Slider* effectSlider;
    BGUI::Slider* musicSlider;
};
