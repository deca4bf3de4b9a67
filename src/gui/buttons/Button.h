#pragma once

#include "gui/Listener.h"
#include "gui/Window.h"

namespace BGUI {

// Base of every clickable widget: turns the pointer's messages into four states and tells its
// listener. It draws nothing; derived buttons draw by its state. Disabled, it reports nothing.
class Button : public Window {
public:
    enum State : int { stateUp = 0, stateDown = 1, stateOver = 2, stateDisabled = 3 };

    virtual void setListener(Listener* newListener) { listener = newListener; }

    int getState() const { return state; }
    void setState(int newState);
    virtual void buttonStateChanged() {}
    void disable() { setState(stateDisabled); }
    void enable() { setState(stateUp); }
    bool isEnabled() const { return state != stateDisabled; }
    void setDisabled(bool on);

    // A toggle button flips with every release over it, and looks down while it is selected.
    void setToggleButton(bool on) { toggleButton = on; }
    virtual bool getSelected() const { return selected; }
    virtual void setSelected(bool on); // also enables it; does not call buttonStateChanged

    void setDragButton(bool on) { dragButton = on; } // looks down while it is dragged off
    void setReleaseExtraSpace(int pixels) { releaseExtraSpace = pixels; } // negative: none

    void updateSelf() override;
    void messageMouseMove(int x, int y, int button, bool moved) override;
    void messageMouseDrag(int x, int y, int button, bool moved) override;
    void messageMouseEnter(int x, int y, int button) override;
    void messageMouseExit(int x, int y, int button) override;
    void messageMousePressed(int x, int y, int button) override;
    void messageMouseReleased(int x, int y, int button) override;
    void messageMouseReleasedOut(int x, int y, int button) override;
    void messageMouseDrop(int x, int y, int button) override;

private:
    void show(State look);
    void showRest(State otherwise);
    bool isInReleaseSpace(int x, int y) const;

    Watch<Listener> listener;
    int state = stateUp;
    bool toggleButton = false;
    bool selected = false;
    bool dragButton = false;
    int releaseExtraSpace = -1; // pixels around the button where a release still counts
    double repeatTimer = 0;     // seconds held since the last repeat
};

}
