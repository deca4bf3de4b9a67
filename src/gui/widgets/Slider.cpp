/*
 * Turns the position of a draggable knob into a value from 0 to 1 and back. Dragging the knob or
 * the slider itself only changes the value; the next update reports it to the listener and moves
 * the knob to match. Knob positions are left edges, counted from the slider's left edge.
 */
#include "gui/widgets/Slider.h"

#include "core/math/Numbers.h"
#include "graphics/text/Font.h"
#include "graphics/text/Fonts.h"
#include "gui/Manager.h"
#include "gui/widgets/WidgetDrawing.h"

#include <algorithm>
#include <cstdlib>

namespace BGUI {

namespace {

// How far the knob may stand out of the slider.
constexpr int leftOverhang = 2;
constexpr int rightOverhang = 3;

constexpr int knobStrayDistance = 1000; // a knob dragged this many pixels above or below jumps back
constexpr int labelMargin = 3;

}

Slider::Slider(int sliderType)
{
    if (sliderType == small) {
        setPixSize(100, 24);
        knob.setGraphic("gui_small_slider_button_up", "gui_small_slider_button_down",
                        "gui_small_slider_button_over", "gui_small_slider_button_up");
        track = {CellImage("gui_small_slider_left"), CellImage("gui_small_slider_middle"),
                 CellImage("gui_small_slider_right")};
    } else if (sliderType == big) {
        setPixSize(100, 88);
        const char* image = "gui_slider_button_up";
        knob.setGraphic(image, image, image, image);
        knob.setDisabledColor(1, 1, 1, 0.75);
        track = {CellImage("gui_slider_left"), CellImage("gui_slider_middle"),
                 CellImage("gui_slider_right")};
    }
    knob.setDragButton(true);
    knob.setListener(this);
    addWindow(&knob);
}

void Slider::setSliderValue(double newValue)
{
    value = std::clamp(newValue, 0.0, 1.0);
}

void Slider::setLowHighTextLabels(const std::string& low, const std::string& high)
{
    lowText = low;
    highText = high;
}

int Slider::getLeftWithPad() const
{
    return -leftOverhang;
}

int Slider::getRightWithPad() const
{
    // The knob's left edge at value 1. With a slider of 100 and a knob of 20 pixels this is 83, so
    // the knob ends at 103, 3 pixels outside.
    return getPixWidth() + rightOverhang - knob.getPixWidth();
}

int Slider::getSliderButtonLeftMost() const
{
    return getLeft() + knob.getPixWidth() / 2 + getLeftWithPad();
}

int Slider::getSliderButtonRightMost() const
{
    return getLeft() + knob.getPixWidth() / 2 + getRightWithPad();
}

// Returns 0 if the knob has no space to move.
double Slider::buttonPosToValue(int x) const
{
    const int travel = getTravel();
    // May fall outside 0 to 1 when the pointer leaves the slider; setSliderValue clamps it.
    return travel > 0 ? static_cast<double>(x - getLeftWithPad()) / travel : 0;
}

void Slider::buttonPressed(Button*)
{
    // Remembers where on the knob the pointer took hold, so that the knob doesn't jump when the
    // drag begins.
    pressOffsetX = Manager::instance().getMouseX() - knob.getLeft();
    valueAtPress = buttonPosToValue(knob.getPixPosX());
}

void Slider::buttonDragged(int x, int y, Button*)
{
    // Coming back within the distance during the same drag makes the knob follow the pointer
    // again.
    setSliderValue(std::abs(y) <= knobStrayDistance ? buttonPosToValue(x - pressOffsetX)
                                                    : valueAtPress);
}

// Moves the knob's middle to the pointer. If the knob itself is held, its own drag overrides this.
void Slider::messageMouseDrag(int x, int y, int button, bool moved)
{
    // Half the knob's width is taken off because buttonPosToValue expects the left edge, not the
    // middle.
    if (enabled)
        setSliderValue(buttonPosToValue(pixParToCurX(x) - knob.getPixWidth() / 2));
    Window::messageMouseDrag(x, y, button, moved);
}

void Slider::updateSelf()
{
    // Several changes between two updates give one report, and a value that has returned to the
    // last reported one gives none.
    if (value != lastReportedValue) {
        // Stored before the call, so a value set by the listener counts as a new change in the
        // next update.
        lastReportedValue = value;
        if (listener)
            listener->sliderValueChanged(this);
    }

    // A slider too narrow for its knob would have negative travel; with 0 the knob stays at its
    // left end.
    const int travel = std::max(getTravel(), 0);
    knob.setPixAlPos(getLeftWithPad() + roundToInt(value * travel),
                     getPixHeight() / 2 - knob.getPixHeight() / 2);
    knob.setDisabled(!enabled);
    Window::updateSelf();
}

void Slider::draw()
{
    const double opacity = enabled ? getOpacity() : getOpacity() * 0.5;
    // Centres the track by the height of its right end. The labels then stand directly on top of
    // the track.
    const int y = getTop() + getPixHeight() / 2 - track.right.getHeight() / 2;
    track.draw(getLeft(), getRight(), y, grey(1, opacity));

    Font& font = *Fonts::instance().getFont(FontSlot::smaller);
    const int labelTop = y - font.getHeightPix();
    setColour(font, faded(textColour(), opacity));
    font.drawStringFromLeft(lowText, getLeft() + labelMargin, labelTop);
    font.drawStringFromRight(highText, getRight() - labelMargin, labelTop);
    Window::draw();
}

}
