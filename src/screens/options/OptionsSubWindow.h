#pragma once

#include "gui/widgets/Dialog.h"

#include <string>

namespace BGUI {
class CheckBox;
class Slider;
class ToggleButtonGroup;
}

class NotifyOkWindow;

// Base of the windows that the options menu opens. Each shows the current settings when it becomes
// visible, and stores them in `okAction`; there is no way to cancel.
class OptionsSubWindow : public BGUI::Dialog {
public:
    void updateSelf() override;

protected:
    OptionsSubWindow(const std::string& name, const std::string& titleKey, int width, int height);

    virtual void okAction() = 0;
    void addOkButton(BGUI::Placement place, int width);

    // These take the keys of their texts. The key of a button or box is also its window name.
    BGUI::CheckBox& addCheckBox(Window& holder, const std::string& key, BGUI::Placement place,
                                const std::string& tooltipKey = {});
    BGUI::Slider& addBoxedSlider(int top, const std::string& lowKey, const std::string& highKey);
    static BGUI::TextButton& addChoice(BGUI::ToggleButtonGroup& group, const std::string& key,
                                       int x, int y, int width);

    // Shows a notice, whose OK button then closes this window.
    void closeAfterNotice(const std::string& key);

private:
    NotifyOkWindow* notice = nullptr; // made when it is first needed
};
