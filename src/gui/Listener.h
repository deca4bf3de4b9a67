#pragma once

#include "graphics/sprites/Animation.h"
#include "gui/Watch.h"

namespace BGUI {

class Button;
class Slider;
class TextInput;
class Window;

// What widgets report to their owner. A screen derives from Window first and Listener second,
// overrides what it needs and tells its widgets apart by pointer. It may delete any widget from here,
// the reporting one included.
class Listener : public Watchable, public AnimationListener {
public:
    virtual ~Listener() = default;

    virtual void buttonPressed(Button* button) {}
    virtual void buttonReleased(Button* button) {} // over the button, or close to it
    virtual void buttonRepeat(Button* button) {}   // while it is held
    virtual void buttonDragged(int x, int y, Button* button) {}
    virtual void textChanged(TextInput* input) {}
    virtual void textEntered(TextInput* input) {}
    virtual void sliderValueChanged(Slider* slider) {}
    virtual void itemSelected(Window* widget, int index) {}
};

}
