/*
 * Checks that a widget can be deleted while it is still reporting to its listener. Each test makes
 * a widget inside the screen, which is also the listener, and then sends input through the
 * toolkit. The first report deletes the widget, so the code of the widget and of the input
 * handling returns through an object that no longer exists. Another step and a drawing follow, to
 * find pointers that were kept.
 */
#include "gui/buttons/CheckBox.h"
#include "gui/buttons/MenuButton.h"
#include "gui/buttons/TextButton.h"
#include "gui/buttons/ToggleButtonGroup.h"
#include "gui/scrolling/ListBox.h"
#include "gui/widgets/PopupMenu.h"
#include "gui/widgets/Slider.h"
#include "gui/widgets/TextInput.h"
#include "support/Toolkit.h"

#include <gtest/gtest.h>

#include <memory>

using namespace BGUI;

namespace {

// An owner that deletes the reporting widget from inside its report; the sanitizers watch.
struct Screen : Window, Listener {
    void buttonReleased(Button*) override { drop(); }
    void textChanged(TextInput*) override { drop(); }
    void textEntered(TextInput*) override { drop(); }
    void sliderValueChanged(Slider*) override { drop(); }
    void itemSelected(Window*, int) override { drop(); }

    // The screen itself stays, so its count can still be read afterwards. A second report would
    // raise it to 2 and fail the test.
    void drop()
    {
        ++reports;
        widget.reset();
    }

    // The reference is good until the first report. The screen owns one widget at a time, and
    // making another deletes the one before.
    template <class Widget, class... Arguments>
    Widget& make(Arguments... arguments)
    {
        auto made = std::make_unique<Widget>(arguments...);
        Widget& result = *made;
        widget = std::move(made);
        addWindow(widget.get());
        return result;
    }

    std::unique_ptr<Window> widget;
    int reports = 0;
};

struct WidgetLifetimes : testing::Test {
    WidgetLifetimes()
    {
        screen.setPixSize(400, 400);
        toolkit.root().addWindow(&screen);
    }

    void expectGone()
    {
        toolkit.step();
        toolkit.draw();
        EXPECT_EQ(screen.reports, 1);
        EXPECT_EQ(screen.widget, nullptr);
    }

    support::Toolkit toolkit;
    Screen screen;
};

}

TEST_F(WidgetLifetimes, ACheckBoxMayBeDeletedFromItsReport)
{
    screen.make<CheckBox>(CheckBox::big).setListener(&screen);
    toolkit.step(2);
    toolkit.click(10, 10);
    expectGone();
}

TEST_F(WidgetLifetimes, ASliderMayBeDeletedFromItsReport)
{
    Slider& slider = screen.make<Slider>(Slider::big);
    slider.setListener(&screen);
    toolkit.step();
    // The slider goes with the first of these that changes its value. What follows then arrives
    // where no slider is left and must not be reported.
    toolkit.press(50, 44);
    toolkit.drag(90, 44);
    toolkit.drag(20, 44);
    expectGone();
}

TEST_F(WidgetLifetimes, AListBoxMayBeDeletedFromItsReport)
{
    ListBox& list = screen.make<ListBox>();
    list.addColumn(0, 100, Window::alignLeft);
    list.addItem("shark");
    list.setListener(&screen);
    toolkit.step();
    toolkit.click(10, 5);
    expectGone();
}

TEST_F(WidgetLifetimes, ATextInputMayBeDeletedFromItsReport)
{
    // The keys lead to different reports, one for a text that is entered and one for a text that
    // changes. The count starts again each round, since exactly one report is expected. The click
    // comes first so that the input gets the key.
    for (const host::Key key : {host::Key::enter, host::Key::backspace}) {
        screen.reports = 0;
        TextInput& input = screen.make<TextInput>();
        input.setText("a");
        input.setListener(&screen);
        toolkit.step();
        toolkit.click(90, 5);
        toolkit.key(key);
        expectGone();
    }
}

TEST_F(WidgetLifetimes, AToggleGroupMayBeDeletedFromItsReport)
{
    ToggleButtonGroup& group = screen.make<ToggleButtonGroup>();
    for (int i = 0; i < 2; ++i) {
        group.addButton(std::make_unique<TextButton>(TextButton::small));
        group.getButton(i)->setPixAlPos(100 * i, 0);
    }
    group.setFitSize();
    group.setListener(&screen);
    toolkit.step();
    // The second button begins at 100, so this falls on it and not on the first.
    toolkit.click(150, 10);
    expectGone();
}

// Only the editors have such menus.
TEST_F(WidgetLifetimes, AMenuMayBeDeletedFromOneOfItsEntries)
{
    // The entry isn't owned by the menu. It outlives the menu that its own report deletes, and its
    // code goes on after the menu has gone.
    MenuButton entry;
    entry.setText("Close");
    entry.setListener(&screen);
    PopupMenu& menu = screen.make<PopupMenu>();
    menu.addWindow(&entry);
    menu.setVisible(true);
    menu.setActive(true);
    toolkit.step();
    toolkit.click(10, 5);
    expectGone();
}
