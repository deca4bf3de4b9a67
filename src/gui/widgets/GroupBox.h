#pragma once

#include "gui/Window.h"
#include "gui/widgets/WidgetDrawing.h"

namespace BGUI {

// A panel with a thin edge. Its children lie in an inner window, a pixel inside.
class GroupBox : public Window {
public:
    GroupBox();

    void addWindow(Window* child) override { content.addWindow(child); }
    void removeWindow(Window* child) override { content.removeWindow(child); }
    void updateSelf() override;
    void draw() override;

private:
    Window content;
};

}
