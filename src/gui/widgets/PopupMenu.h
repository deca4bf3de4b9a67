#pragma once

#include "gui/Window.h"

namespace BGUI {

// A menu that opens over the screen: entries from top to bottom, all as wide as the widest. It closes
// with a release inside it and as soon as another window becomes active.
class PopupMenu : public Window {
public:
    PopupMenu();

    void addWindow(Window* entry) override;
    void updateSelf() override;
    void draw() override;
    void messageDeactivate() override { setVisible(false); }
    void messageMouseReleased(int x, int y, int button) override;

private:
    void fitEntries();
};

}
