#pragma once

#include "graphics/ClipRect.h"
#include "gui/buttons/GraphicButton.h"
#include "gui/scrolling/ScrollBar.h"

namespace BGUI {

// Base of lists and text boxes: a window onto larger content, with a bar for each axis on which the
// content doesn't fit. Derived windows say how large the content is and draw it moved by its offset.
class Scrollable : public Window, public Listener {
public:
    Scrollable();

    virtual void setContentX(int x); // the offset of the view in the content, kept within it
    virtual void setContentY(int y);
    virtual void setContentWidth(int pixels) { horBar.contentSize = pixels; }
    virtual void setContentHeight(int pixels) { vertBar.contentSize = pixels; }
    int getContentWidth() const { return horBar.contentSize; }
    int getContentHeight() const { return vertBar.contentSize; }
    void resetScrollbar() { setContentY(0); }

    void setUseScrollWheel(bool on) { useScrollWheel = on; }
    void setHorArrowScroll(bool) {}
    void setVertArrowScroll(bool) {}
    void setBackColour(float r, float g, float b, float a) { backColour = Colour(r, g, b, a); }

    void updateSelf() override;
    void draw() override;
    void messageMousePressed(int x, int y, int button) override;
    void messageMouseDrag(int x, int y, int button, bool moved) override;
    void messageMouseReleased(int x, int y, int button) override;
    void messageMouseReleasedOut(int x, int y, int button) override;
    void messageCallback(DEvent& event) override;

    // From the arrow buttons.
    void buttonPressed(Button* button) override { scrollByArrow(button); }
    void buttonRepeat(Button* button) override { scrollByArrow(button); }

protected:
    void updateScrollable();                                        // lays out the bars
    virtual void drawBar(int left, int top, int right, int bottom); // a thumb

    int getContentX() const { return horBar.offset; }
    int getContentY() const { return vertBar.offset; }
    int getViewWidth() const { return horBar.viewSize; } // the window's size without the bars
    int getViewHeight() const { return vertBar.viewSize; }
    ClipRect getViewArea() const; // on the screen
    bool isInView(int ownX, int ownY) const;
    int getVertBarWidth() const { return vertBar.thickness; }

    // For content that is lines of text in the window's font.
    int getLineHeight() const;     // at least 1
    void setContentYToLine(int y); // the nearest whole line

    int arrowStep = 10; // pixels for each press or repeat

private:
    struct Arrow {
        Arrow(const char* up, const char* down);

        GraphicButton button;
        int width;
        int height;
    };

    void placeArrows();
    void scrollByArrow(const Button* button);
    void releaseBars();

    Arrow upArrow{"gui_up_scroll_up", "gui_up_scroll_down"};
    Arrow downArrow{"gui_down_scroll_up", "gui_down_scroll_down"};
    Arrow leftArrow{"gui_left_scroll_up", "gui_left_scroll_down"};
    Arrow rightArrow{"gui_right_scroll_up", "gui_right_scroll_down"};
    ScrollBar vertBar{upArrow.height, downArrow.height, upArrow.width};
    ScrollBar horBar{leftArrow.width, rightArrow.width, leftArrow.height};

    double pageTimer = 0; // seconds since the track was last paged while held
    bool useScrollWheel = true;
    Colour backColour;
};

}
