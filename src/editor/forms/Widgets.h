#pragma once

#include "gui/Listener.h"
#include "gui/buttons/CheckBox.h"
#include "gui/buttons/MenuButton.h"
#include "gui/buttons/ToggleButtonGroup.h"
#include "gui/scrolling/ListBox.h"
#include "gui/scrolling/TextBox.h"
#include "gui/widgets/Dialog.h"
#include "gui/widgets/Label.h"
#include "gui/widgets/TextInput.h"

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

// Makes and owns the small widgets of an editor, a tool or a form, and runs their actions. A widget
// with a caption also has that caption as its window name.
class Widgets : public BGUI::Listener {
public:
    using Action = std::function<void()>;
    using Place = BGUI::Placement;

    static constexpr int buttonHeight = 24;
    static constexpr int buttonPitch = 25; // pixels from one button to the one below it

    explicit Widgets(BGUI::Window& parent) : parent(parent) {}

    template <class Widget, class... Arguments>
    Widget& add(Place place, Arguments&&... arguments)
    {
        auto widget = std::make_unique<Widget>(std::forward<Arguments>(arguments)...);
        Widget& result = *widget;
        place.apply(result);
        parent.addWindow(&result);
        owned.push_back(std::move(widget));
        return result;
    }

    BGUI::Label& addLabel(const std::string& text, Place place);
    BGUI::TextBox& addText(Place place, int width, int height); // wrapped and centred
    BGUI::MenuButton& addButton(const std::string& caption, Place place, int width, Action action);
    BGUI::CheckBox& addCheckBox(const std::string& caption, Place place, bool ticked = false);
    BGUI::TextInput& addInput(const std::string& name, Place place, int width, Action onTyped = {});

    // The action runs whenever the selection changes, also when code changes it.
    BGUI::ListBox& addList(const std::string& name, Place place, int width, int height,
                           Action onSelected = {});

    // A column of buttons, one of which is selected. The action runs when the user picks another.
    BGUI::ToggleButtonGroup& addGroup(const std::vector<std::string>& captions, Place place,
                                      int width, Action onSelected = {});
    static void addToGroup(BGUI::ToggleButtonGroup& group, const std::string& caption, int y,
                           int width);

    // The widget must have this object as its listener.
    void setAction(const BGUI::Window& widget, Action action);

    // Gives a caption white letters with a shadow, to be read over a level.
    static void showOverLevel(BGUI::CheckBox& box);

    void setVisible(bool on); // of every widget
    void clear();             // may be called from an action

private:
    void run(const BGUI::Window* widget);
    void buttonReleased(BGUI::Button* button) override { run(button); }
    void textChanged(BGUI::TextInput* input) override { run(input); }
    void itemSelected(BGUI::Window* widget, int) override { run(widget); }

    BGUI::Window& parent;
    std::vector<std::unique_ptr<BGUI::Window>> owned;
    std::map<const BGUI::Window*, Action> actions;
};
