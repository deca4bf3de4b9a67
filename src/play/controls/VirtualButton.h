#pragma once

#include "gui/widgets/CellImage.h"
#include "play/controls/HeldTouch.h"

// The on-screen boost button in the bottom right corner. It answers to a much larger area than it
// shows, since the player does not look at it.
class VirtualButton {
public:
    VirtualButton();

    bool contains(int x, int y) const; // screen pixels
    void touchEvent(const BGUI::DEvent& event);
    bool isDown() const { return touch.isHeld(); }
    const std::optional<std::int64_t>& getCurrentTouchRef() const { return touch.getKey(); }

    void reset() { touch.letGo(); }
    void update() {}
    void updatePaused() { reset(); }

    void setDrawOpacity(double opacity) { drawOpacity = opacity; }
    void draw() const;

private:
    BGUI::CellImage image{"virtual_boost"};
    double drawOpacity = 0.5;
    double size;
    BGUI::Vector2d centre;
    HeldTouch touch;
};
