/*
 * Creates the editors' widgets in one common look and connects them with actions. An interactive
 * widget gets this object as its listener, and its action is filed under the widget's address,
 * where run looks it up. Clearing drops the widgets and their actions together.
 */
#include "editor/forms/Widgets.h"

using namespace BGUI;

namespace {

// The game's text buttons are made for fingers, and too high for the editors' dense layouts.
void makeCompactButton(MenuButton& button, const std::string& caption, int width)
{
    // The caption doubles as the window name. Automatic sizing is off, so the given width holds
    // however long the caption is.
    button.setName(caption);
    button.setAutoSize(false);
    button.setLeftAlign(false);
    button.setText(caption);
    button.setPixSize(width, Widgets::buttonHeight);

    button.setUpBackColour(0.13f, 0.47f, 0.75f, 1);
    button.setUpEdgeColour(0.07f, 0.27f, 0.47f, 1);
    button.setUpTextColour(1, 1, 1, 1);
    button.setOverBackColour(0.17f, 0.61f, 0.9f, 1);
    button.setOverEdgeColour(0.07f, 0.27f, 0.47f, 1);
    button.setDownEdgeColour(1, 0.95f, 0.8f, 1);
    button.setDisabledBackColour(0.7f, 0.74f, 0.78f, 1);
    button.setDisabledEdgeColour(0.55f, 0.6f, 0.65f, 1);
}

}

Label& Widgets::addLabel(const std::string& text, Place place)
{
    auto& label = add<Label>(place);
    label.setFont(FontSlot::menu);
    label.setText(text);
    label.setNeverContains(true);
    return label;
}

TextBox& Widgets::addText(Place place, int width, int height)
{
    auto& box = add<TextBox>(place, Window::alignCentre, Window::alignCentre);
    box.setFont(FontSlot::menu);
    box.setPixSize(width, height);
    // The alpha of 0 makes the box transparent.
    box.setBackColour(1, 1, 1, 0);
    return box;
}

// The action may be empty; a press then runs nothing.
MenuButton& Widgets::addButton(const std::string& caption, Place place, int width, Action action)
{
    auto& button = add<MenuButton>(place);
    makeCompactButton(button, caption, width);
    button.setListener(this);
    setAction(button, std::move(action));
    return button;
}

// Takes no action itself; one can be attached to the returned box with setAction.
CheckBox& Widgets::addCheckBox(const std::string& caption, Place place, bool ticked)
{
    auto& box = add<CheckBox>(place, CheckBox::small);
    box.setName(caption);
    box.setText(caption);
    box.setSelected(ticked);
    box.setListener(this);
    return box;
}

TextInput& Widgets::addInput(const std::string& name, Place place, int width, Action onTyped)
{
    auto& input = add<TextInput>(place);
    input.setName(name);
    input.setFont(FontSlot::menu);
    input.setPixWidth(width);
    input.setScrolling(true);
    input.setListener(this);
    setAction(input, std::move(onTyped));
    return input;
}

ListBox& Widgets::addList(const std::string& name, Place place, int width, int height,
                          Action onSelected)
{
    auto& list = add<ListBox>(place);
    list.setName(name);
    list.setFont(FontSlot::menu);
    list.setPixSize(width, height);
    list.addColumn(0, 1000, Window::alignLeft);
    list.setListener(this);
    setAction(list, std::move(onSelected));
    return list;
}

ToggleButtonGroup& Widgets::addGroup(const std::vector<std::string>& captions, Place place,
                                     int width, Action onSelected)
{
    auto& group = add<ToggleButtonGroup>(place);
    // The count grows with every button added, so the buttons stand at 0, one pitch, two pitches
    // and so on.
    for (const std::string& caption : captions)
        addToGroup(group, caption, buttonPitch * group.getNumButtons(), width);
    // The action belongs to the group as a whole; its buttons get none of their own.
    group.setListener(this);
    setAction(group, std::move(onSelected));
    return group;
}

// The position is relative to the group, which takes over the button and is then fitted again to
// include it.
void Widgets::addToGroup(ToggleButtonGroup& group, const std::string& caption, int y, int width)
{
    auto button = std::make_unique<MenuButton>();
    makeCompactButton(*button, caption, width);
    button->setPixAlPos(0, y);
    group.addButton(std::move(button));
    group.setFitSize();
}

// An empty action is not stored, so it doesn't remove one that was set before.
void Widgets::setAction(const Window& widget, Action action)
{
    if (action)
        actions[&widget] = std::move(action);
}

void Widgets::showOverLevel(CheckBox& box)
{
    // White on a black shadow can be read on both light and dark parts of a level.
    box.setColour(1, 1, 1, 1);
    box.setHasShadow(true);
    box.setShadowColour(0, 0, 0, 1);
}

void Widgets::setVisible(bool on)
{
    for (const auto& widget : owned)
        widget->setVisible(on);
}

void Widgets::clear()
{
    // The keys are addresses of widgets. An entry left behind could later be taken for that of a
    // new widget at the same address.
    actions.clear();
    owned.clear();
}

void Widgets::run(const Window* widget)
{
    if (const auto found = actions.find(widget); found != actions.end())
        Action(found->second)(); // a copy, because the action may clear the widgets
}
