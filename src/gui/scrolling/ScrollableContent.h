/*
 * Shifts child windows by an offset, by moving the origin they are placed from and applying the
 * same shift when positions are converted between the parent and the pane.
 */
#pragma once

#include "gui/Window.h"

namespace BGUI {

// A pane whose children are moved by an offset.
class ScrollableContent : public Window {
public:
    void setContentX(int x) { contentX = x; }
    void setContentY(int y) { contentY = y; }
    void setContent(int x, int y)
    {
        setContentX(x);
        setContentY(y);
    }

    int getChildsParentAbsX() const override { return getAbsPixPosX() - contentX; }
    int getChildsParentAbsY() const override { return getAbsPixPosY() - contentY; }
    // pixCurToParX is the inverse: in a pane at 10 with offset 50, the parent's 30 is 70 here, and
    // 10 + 70 - 50 is 30 again.
    int pixParToCurX(int x) const override { return x + contentX - getPixPosX(); }
    int pixParToCurY(int y) const override { return y + contentY - getPixPosY(); }
    int pixCurToParX(int x) const override { return getPixPosX() + x - contentX; }
    int pixCurToParY(int y) const override { return getPixPosY() + y - contentY; }

private:
    int contentX = 0;
    int contentY = 0;
};

}
