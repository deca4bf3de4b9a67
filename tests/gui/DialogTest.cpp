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
        addButton("ok", Placement::topLeft(0, 0), 100, [this] { ++presses; });
    }
    int presses = 0;
};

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
    EXPECT_EQ(opener.presses, 0) << "it is still hidden";
    opener.setVisible(true);
    toolkit.step();

    toolkit.manager().setFillBack(1, 1, 1);
    toolkit.draw();
    EXPECT_NEAR(toolkit.headless.pixel(5, 5)[0], 100, 80) << "it dims the screen behind it";
    const support::Pixel middle = toolkit.headless.pixel(512, 384);
    support::drawFrame(toolkit.headless, [&] { opener.FancyWindow::draw(); });
    EXPECT_EQ(toolkit.headless.pixel(512, 384), middle) << "but not itself";

    ASSERT_EQ(opener.openSubWindow("sub"), &sub);
    toolkit.step(8);
    EXPECT_FALSE(opener.isCoveredInfront());
    press(sub);
    EXPECT_EQ(sub.presses, 0) << "it still moves";
    toolkit.step(30);
    EXPECT_TRUE(opener.isCoveredInfront());
    press(opener);
    press(sub);
    EXPECT_EQ(opener.presses, 0);
    EXPECT_EQ(sub.presses, 1);

    sub.closeSubWindow();
    EXPECT_FALSE(opener.isCoveredInfront());
    toolkit.step(20);
    EXPECT_FALSE(sub.isVisible());
    press(opener);
    EXPECT_EQ(opener.presses, 1);
}
