#pragma once

#include "core/math/Colour.h"
#include "core/math/Vector2d.h"
#include "graphics/ClipRect.h"
#include "gui/widgets/CellImage.h"

#include <string>

// A line of text in a small frame. It stands above a point, and is moved so that it stays on the
// screen.
class MouseOverTag {
public:
    MouseOverTag();

    void setText(const std::string& newText) { text = newText; }
    void setDesiredScreenPos(const BGUI::Vector2d& pos);
    void setDesiredWorldPos(const BGUI::Vector2d& pos); // in the play window's sprite coordinates
    void setBackOpacityMult(float factor) { backOpacityMult = factor; }
    void setColour(float r, float g, float b, float a) { tint = BGUI::Colour(r, g, b, a); }
    void setVisible(bool on) { visible = on; }
    bool isVisible() const { return visible; }

    int getWidth() const; // of the text with its margins; an empty tag is 57 by 22
    int getHeight() const;
    BGUI::ClipRect getFrameArea() const { return computePairs().outer; } // on the screen

    void draw(double opacity);

private:
    // The two edges of the frame, on the screen.
    struct EdgePairs {
        BGUI::ClipRect outer;
        BGUI::ClipRect inner;
    };

    BGUI::Vector2d getAnchor() const;
    EdgePairs computePairs() const;

    std::string text;
    BGUI::Vector2d desiredPos;
    bool isOnScreenPos = false; // otherwise the position is in the world
    bool visible = false;
    float backOpacityMult = 0.8f;
    BGUI::Colour tint;
    BGUI::FrameImage frame;
};
