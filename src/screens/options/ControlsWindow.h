#pragma once

#include "screens/options/OptionsSubWindow.h"

#include <string>
#include <vector>

// Chooses how the creature is steered: a tab and a page for each control method. OK stores the method
// of the selected tab and the settings of its page only.
class ControlsWindow : public OptionsSubWindow {
public:
    ControlsWindow();

    void drawBetweenWindowAndTransition() override;
    void messageBecomeVisible() override;
    void itemSelected(Window* widget, int index) override;

private:
    struct Page {
        int controlMethod;
        Window* window;
        std::vector<int> separators;       // pixels below the top of this window
        BGUI::Slider* slider = nullptr;    // these two are null on the tap page
        BGUI::CheckBox* attract = nullptr; // toward edible things
    };

    Page& addPage(int controlMethod, const std::string& tabKey, const std::string& textKey,
                  std::vector<int> separators);
    BGUI::TextBox& addPageText(Page& page, const std::string& key, BGUI::Placement place, int width,
                               int height);
    void addTuning(Page& page, int top, int checkBoxTop, const std::string& headingKey,
                   const std::string& lowKey, const std::string& highKey);
    void setupTilt();
    void setupTap();
    void setupJoystick();
    void setupTrackpad();

    const Page& selectedPage() const;
    void setSelectedControl();
    void setSelectedFloatFixed();
    void okAction() override;

    BGUI::ToggleButtonGroup* tabs;
    Window* contentBox;
    std::vector<Page> pages; // in the order of the tabs
    BGUI::ToggleButtonGroup* floatFixed;
    BGUI::TextButton* floatingButton;
    BGUI::TextButton* fixedButton;
};
