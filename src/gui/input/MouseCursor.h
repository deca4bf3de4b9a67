#pragma once

#include <string>

namespace BGUI {

// One shape of the toolkit's own pointer. The platform draws its own, so only the hot spot is kept.
struct CursorDef {
    CursorDef(const std::string& cell, int hotX, int hotY) : hotX(hotX), hotY(hotY) {}
    void draw(int x, int y, float opacity) const {}

    int hotX;
    int hotY;
};

// The toolkit's own pointer. The manager resets the shape before every update of the tree; a widget
// sets it again for as long as the pointer is over it. This platform draws none.
class MouseCursor {
public:
    enum Type : int { arrow = 0, hand = 1, caret = 2 };

    void show() { shown = true; }
    void hide() { shown = false; }
    bool isShown() const { return shown; }
    void setPos(int newX, int newY)
    {
        x = newX;
        y = newY;
    }
    void setCursorType(int type) { cursorType = type; }
    int getCursorType() const { return cursorType; }
    void setOpacity(float newOpacity) { opacity = newOpacity; }
    float getOpacity() const { return opacity; }
    void update() {}
    void draw() {}

private:
    CursorDef shapes[3] = {
        {"gui_arrow_cursor", 2, 2},
        {"gui_hand_cursor", 15, 3},
        {"gui_carret_cursor", 7, 6},
    };
    int cursorType = arrow;
    bool shown = true;
    float opacity = 1;
    int x = 0;
    int y = 0;
};

}
