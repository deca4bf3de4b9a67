#pragma once

namespace BGUI {

class TextBox;
class TextButton;
class Tooltip;
class Window;

// The place of the window manager's own widgets: two frame-rate read-outs, a debug text, the OK, Yes
// and No buttons that dialogs borrow, and the single tooltip box. It is empty until those widgets
// exist.
class ManagerWidgets {
public:
    explicit ManagerWidgets(Window& root) {}

    void updateTooltip() {}
    void updateTexts(double updateFramerate, double drawFramerate) {} // frames per second
    void drawTooltip() {}
    void toggleShowFramerate() {}

    Tooltip* getTooltip() const { return nullptr; }
    TextBox* getDebugInfoBox() const { return nullptr; }
    TextButton* getOkButton() const { return nullptr; }
    TextButton* getYesButton() const { return nullptr; }
    TextButton* getNoButton() const { return nullptr; }
};

}
