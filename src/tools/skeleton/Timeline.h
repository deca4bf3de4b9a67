#pragma once

#include "gui/buttons/CheckBox.h"
#include "gui/widgets/Slider.h"
#include "gui/widgets/TextInput.h"

#include <vector>

// The skeleton editor's clock: it plays or snaps the time slider, and draws the markers of key frames
// above it. Times run from 0 to 1.
class Timeline {
public:
    using Times = std::vector<double>;

    struct Controls {
        BGUI::Slider& slider;
        BGUI::TextInput& length; // seconds of one pass
        BGUI::TextInput& increment;
        BGUI::CheckBox& snap;
        BGUI::CheckBox& looping;
    };

    explicit Timeline(const Controls& controls) : controls(controls) {}

    float getTime() const { return static_cast<float>(controls.slider.getSliderValue()); }
    void togglePlaying();
    void update(const Times& keyTimes);

    // Returns the nearest multiple of the increment or of the key times, if "Snap" is ticked.
    double getSnapPos(double time, const Times& keyTimes) const;

    double getFramePosOnSlider(double x) const; // the time at a screen position
    BGUI::Vector2d getFrameMarkerPos(double time, bool active) const;

    // Active markers belong to the edited animation. Those that lie on each other get a cross.
    void drawMarkers(Times active, const Times& others) const;

private:
    Controls controls;
    bool playing = false;
};
