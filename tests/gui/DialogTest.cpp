/*
 * Opens dialogs on a headless toolkit and judges them by pixels, by the presses their buttons
 * count and by whether they are covered. The tests put each dialog under the root window and then
 * advance the toolkit by hand, as opening and closing a sub-window take a number of updates.
 */
#include "gui/widgets/Dialog.h"

#include "gui/buttons/TextButton.h"
#include "support/Toolkit.h"

#include <gtest/gtest.h>

using BGUI::Dialog;
using BGUI::Placement;

namespace {

struct OneButton : Dialog {
    OneButton(const std::string& name, int size) : Dialog(name, size, size)
    {
        // The second test clicks 50 to the right and 40 below the corner of a dialog, which falls
        // on this button.
        addButton("ok", Placement::topLeft(0, 0), 100, [this] { ++presses; });
    }
    int presses = 0;
};

}

TEST(DialogTest, DimsTheScreenBehindItButNotItself)
{
    support::Toolkit toolkit;
    const auto show = [&](Dialog& dialog) {
        toolkit.root().addWindow(&dialog);
        dialog.setVisible(true);
        toolkit.step();
        // An update discards this colour, so it is set after the step and right before the
        // drawing.
        toolkit.manager().setFillBack(1, 1, 1);
        toolkit.draw();
    };
    const auto behind = [&] { return toolkit.headless.pixel(5, 5); };
    const auto inside = [&] { return toolkit.headless.pixel(512, 384); };

    // With a last argument of 0 this one leaves the screen bright and gives the values to compare
    // with.
    Dialog undimmed("undimmed", 200, 200, 0);
    show(undimmed);
    const support::Pixel bright = behind();
    const support::Pixel window = inside();
    undimmed.setVisible(false);
    Dialog dialog("dialog", 200, 200);
    show(dialog);
    EXPECT_LT(behind()[0], bright[0]) << "the screen behind it is as bright as before";
    EXPECT_EQ(inside(), window) << "it dims itself";
}

TEST(DialogTest, ASubWindowTakesEveryPressAndCoversItsOpenerUntilItCloses)
{
    support::Toolkit toolkit;
    OneButton opener("opener", 600);
    OneButton sub("sub", 200);
    toolkit.root().addWindow(&sub);
    toolkit.root().addWindow(&opener);
    const auto press = [&](Dialog& dialog) {
        toolkit.click(dialog.getLeft() + 50, dialog.getTop() + 40);
    };
    opener.setAlwaysActive(true);
    press(opener);
    EXPECT_EQ(opener.presses, 0) << "a hidden one takes a press";
    opener.setVisible(true);
    toolkit.step();

    ASSERT_EQ(opener.openSubWindow("sub"), &sub);
    // After 8 updates the sub-window is still on its way, so the opener has to stay in the
    // picture. The 60 further down are enough for it to arrive.
    toolkit.step(8);
    EXPECT_FALSE(opener.isCoveredInfront()) << "the opener vanishes too soon";
    press(sub);
    EXPECT_EQ(sub.presses, 0) << "one that still moves takes a press";
    toolkit.step(60);
    EXPECT_TRUE(opener.isCoveredInfront()) << "the opener is still drawn";
    press(opener);
    press(sub);
    EXPECT_EQ(opener.presses, 0);
    EXPECT_EQ(sub.presses, 1);

    sub.closeSubWindow();
    EXPECT_FALSE(opener.isCoveredInfront()) << "the opener isn't drawn again";
    toolkit.step(60);
    EXPECT_FALSE(sub.isVisible());
    press(opener);
    EXPECT_EQ(opener.presses, 1);
}
