#pragma once

#include <memory>

namespace BGUI {

class Label;
class TextBox;
class TextButton;
class Tooltip;
class Window;

// The window manager's own widgets: two frame-rate read-outs, a debug text, the OK, Yes and No buttons
// that dialogs borrow, and the single tooltip box. All but the tooltip are children of the root.
class ManagerWidgets {
public:
    explicit ManagerWidgets(Window& root);
    ~ManagerWidgets();

    void updateTooltip();
    void updateTexts(double updateFramerate, double drawFramerate); // frames per second
    void drawTooltip();

    void toggleShowFramerate();

    Tooltip* getTooltip() const { return tooltip.get(); }
    TextBox* getDebugInfoBox() const { return debugInfoBox.get(); } // shown while it holds text
    TextButton* getOkButton() const { return okButton.get(); }
    TextButton* getYesButton() const { return yesButton.get(); }
    TextButton* getNoButton() const { return noButton.get(); }

private:
    std::unique_ptr<Tooltip> tooltip;
    std::unique_ptr<Label> updateFramerateLabel;
    std::unique_ptr<Label> drawFramerateLabel;
    std::unique_ptr<TextBox> debugInfoBox;
    std::unique_ptr<TextButton> okButton;
    std::unique_ptr<TextButton> yesButton;
    std::unique_ptr<TextButton> noButton;
};

}
