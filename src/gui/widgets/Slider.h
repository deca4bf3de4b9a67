#pragma once

#include "gui/buttons/GraphicButton.h"

#include <string>

namespace BGUI {

// A knob on a track that sets a value between 0 and 1. The listener gets sliderValueChanged in the
// update after any change, including changes by code.
class Slider : public Window, public Listener {
public:
    enum SLIDER_TYPE : int { small = 0, big = 1 };

    explicit Slider(int sliderType); // any other type has no pictures

    void setSliderValue(double newValue);
    double getSliderValue() const { return value; }
    virtual void setLowHighTextLabels(const std::string& low, const std::string& high);
    virtual void enable() { enabled = true; }
    virtual void disable() { enabled = false; }
    void setListener(Listener* newListener) { listener = newListener; }

    int getSliderButtonLeftMost() const;  // the knob's middle at 0, in screen pixels
    int getSliderButtonRightMost() const; // and at 1
    int getLeftWithPad() const;           // the knob's left edge at 0, in own pixels
    int getRightWithPad() const;
    double buttonPosToValue(int x) const; // of the knob's left edge; it may lie outside of 0 to 1

    void updateSelf() override;
    void draw() override;
    void messageMouseDrag(int x, int y, int button, bool moved) override; // on the track

    // From the knob.
    void buttonPressed(Button* button) override;
    void buttonDragged(int x, int y, Button* button) override;

private:
    int getTravel() const { return getRightWithPad() - getLeftWithPad(); }

    GraphicButton knob;
    BarImage track;
    std::string lowText;
    std::string highText;
    bool enabled = true;
    double value = 0.5;
    double lastReportedValue = 0.5;
    int pressOffsetX = 0; // of the pointer on the knob
    double valueAtPress = 0;
    Watch<Listener> listener;
};

}
