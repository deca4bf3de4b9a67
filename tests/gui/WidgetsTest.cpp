/*
 * Puts widgets into a toolkit that simulates the screen and its input, then checks what they
 * report, how large they are, where they lie and what they draw. A test typically builds its
 * widgets as locals, hands them to show(), which adds them to the root window and lets two updates
 * pass, and then sends pointer events in screen pixels. Widgets whose listener is the fixture add
 * their events to one string, so a single comparison covers number and order. Some effects are
 * checked right after the input, others only after a further step().
 */
#include "core/math/Random.h"
#include "core/text/Text.h"
#include "graphics/images/ImageMaps.h"
#include "graphics/text/Font.h"
#include "gui/buttons/CheckBox.h"
#include "gui/buttons/TextButton.h"
#include "gui/buttons/ToggleButtonGroup.h"
#include "gui/scrolling/TextBox.h"
#include "gui/widgets/ChunkedImageWindow.h"
#include "gui/widgets/FancyWindow.h"
#include "gui/widgets/Graphic.h"
#include "gui/widgets/GraphicGroupBox.h"
#include "gui/widgets/GraphicProgressBar.h"
#include "gui/widgets/Label.h"
#include "gui/widgets/MenuBar.h"
#include "gui/widgets/PopupMenu.h"
#include "gui/widgets/Slider.h"
#include "gui/widgets/Tooltip.h"
#include "support/Toolkit.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <memory>
#include <string>
#include <utility>
#include <vector>

using namespace BGUI;

namespace {

// GoogleTest builds a new fixture for each test, so the log starts empty. Since the fixture is
// itself a Listener, a test passes this to setListener().
struct WidgetsTest : testing::Test, Listener {
    void buttonPressed(Button*) override { heard += "pressed "; }
    // The word depends on getSelected() at the moment of the call, so it also reveals whether a
    // check box changed before or after it told its listener.
    void buttonReleased(Button* button) override
    {
        heard += button->getSelected() ? "ticked " : "released ";
    }
    void itemSelected(Window*, int index) override
    {
        heard += "item" + std::to_string(index) + " ";
    }
    void sliderValueChanged(Slider* slider) override
    {
        heard += doubleToString(slider->getSliderValue(), 2) + " ";
    }

    // The position is relative to the root, so a widget shown at (100, 100) is pressed at
    // coordinates from there on. The root gets the address of the caller's widget, not a new one.
    template <class Widget>
    Widget& show(Widget& widget, int x = 0, int y = 0)
    {
        widget.setPixAlPos(x, y);
        toolkit.root().addWindow(&widget);
        toolkit.step(2);
        return widget;
    }

    support::Toolkit toolkit;
    std::string heard;
};

// Only the editors have such menus.
struct ThreeEntries : PopupMenu {
    ThreeEntries()
    {
        // The second caption is the longest; the test of equal widths relies on that.
        for (const char* caption : {"Open", "Save everything", "Quit"}) {
            entries.push_back(std::make_unique<MenuButton>());
            // The vector owns the buttons, while the menu gets plain pointers to them.
            entries.back()->setText(caption);
            addWindow(entries.back().get());
        }
    }
    std::vector<std::unique_ptr<MenuButton>> entries;
};

// Three buttons of 100 pixels stand side by side, so the group is 300 wide, and x = 150 hits index
// 1 and x = 250 index 2.
struct ThreeTabs : ToggleButtonGroup {
    ThreeTabs()
    {
        for (int i = 0; i < 3; ++i) {
            auto button = std::make_unique<TextButton>(TextButton::small);
            button->setPixWidth(100);
            button->setPixAlPos(i * 100, 0);
            // Size and position have to be set before this, because the move leaves the local
            // pointer empty.
            addButton(std::move(button));
        }
    }
};

}

TEST_F(WidgetsTest, APictureButtonIsAsLargeAsItsPictureUnlessItWasGivenASize)
{
    GraphicButton natural;
    // Only the second picture differs from the others, so a width equal to its own shows that the
    // press has switched pictures.
    natural.setGraphic("gui_slider_button_up", "gui_checkbox_up", "gui_slider_button_up",
                       "gui_slider_button_up");
    const int width = natural.getPixWidth();
    EXPECT_EQ(width, CellImage("gui_slider_button_up").getWidth());
    show(natural);
    toolkit.press(5, 5);
    toolkit.step();
    EXPECT_EQ(natural.getPixWidth(), CellImage("gui_checkbox_up").getWidth());
    // The size is set while the button is held, so the release, which changes the picture again,
    // must not bring the natural width back.
    natural.setPixSize(2 * width, 80);
    toolkit.release(5, 5);
    EXPECT_EQ(natural.getPixWidth(), 2 * width);
    // The button stands at x = 0, so the right edge of what it draws can be compared with the
    // natural width directly.
    EXPECT_GT(toolkit.drawnArea([&] { natural.draw(); }).right, width)
        << "its picture doesn't fill that size";
}

TEST_F(WidgetsTest, ATextButtonKeepsTheHeightOfItsType)
{
    for (const int type : {TextButton::normal, TextButton::small}) {
        TextButton button(type);
        const int height = button.getPixHeight();
        // The 50 pixels must be ignored, whichever height the constructor chose for the type.
        button.setPixSize(200, 50);
        EXPECT_EQ(button.getPixHeight(), height);
    }
}

TEST_F(WidgetsTest, WithoutTheirPicturesWidgetsHaveNoSizeAndStillWork)
{
    GraphicButton button;
    button.setGraphic("missing", "missing", "missing", "missing");
    show(button);
    EXPECT_EQ(button.getPixWidth(), 0);
    Graphic graphic;
    graphic.setCellPair(nullptr);
    EXPECT_EQ(graphic.getCell(), -1);
    show(graphic);

    TextButton text(TextButton::normal);
    text.setUpGraphics("missing", "missing", "missing");
    text.setText("Start");
    show(text);
    GraphicProgressBar bar("missing", "missing", "missing", "missing", "missing", "missing", 0, 0,
                           0);
    show(bar);
    Slider slider(7);
    slider.setPixWidth(0);
    show(slider);
    // Nothing is compared here: drawing all five widgets without their pictures just has to get
    // through.
    toolkit.draw();
}

// A safeguard: the sliders of the game and its editors are wider.
TEST_F(WidgetsTest, ASliderAsNarrowAsItsKnobStaysAtItsStart)
{
    Slider narrow(Slider::big);
    narrow.setPixWidth(20);
    // The slider is given 1 first, so the 0 at the end can't be just the value that was set. Even
    // dragging 45 pixels to the right must not raise it.
    narrow.setSliderValue(1);
    show(narrow, 100, 100);
    toolkit.press(105, 144);
    toolkit.drag(150, 144);
    EXPECT_EQ(narrow.getSliderValue(), 0);
}

TEST_F(WidgetsTest, ACheckBoxFlipsBeforeItTells)
{
    CheckBox box(CheckBox::small);
    box.setText("Music");
    box.setListener(this);
    show(box);
    // This x lies 10 pixels to the right of the box's picture, on the caption.
    const int caption = CellImage("gui_checkbox_up").getWidth() + 10;
    toolkit.click(5, 5);
    toolkit.click(caption, 5); // which belongs to the box
    // The first click selects the box and so logs "ticked", the second deselects it and logs
    // "released". Were the listener told before the flip, the two words would be swapped.
    EXPECT_EQ(heard, "pressed ticked pressed released ");
    box.setSelected(true);
    EXPECT_TRUE(box.getSelected());
    // Setting the state by code is silent: the log is the same as before.
    EXPECT_EQ(heard, "pressed ticked pressed released ");
}

TEST_F(WidgetsTest, AToggleGroupKeepsOneButtonDown)
{
    ThreeTabs group;
    group.setListener(this);
    group.setFitSize();
    EXPECT_EQ(group.getPixWidth(), 300);
    show(group);
    // The first button is selected without any call for it.
    EXPECT_EQ(group.getSelectedIndex(), 0);

    toolkit.click(250, 10);
    // A second click on the selected button neither deselects it nor reports it again, hence the
    // single "item2" below.
    toolkit.click(250, 10);
    EXPECT_EQ(heard, "item2 ");
    // Passing over another button and coming back must not replace the down state of the selected
    // one.
    toolkit.hover(150, 10);
    toolkit.hover(250, 10);
    EXPECT_EQ(group.getButton(2)->getState(), Button::stateDown);
    EXPECT_EQ(group.getButton(0)->getState(), Button::stateUp);
}

TEST_F(WidgetsTest, AToggleGroupSelectsNothingThatIsNotThere)
{
    ThreeTabs group;
    show(group);
    group.setSelectedIndex(2);
    // The selected button is the last one, so the selection falls back from index 2 to the new
    // last index, 1.
    group.deleteButton(group.getButton(2));
    EXPECT_EQ(group.getSelectedIndex(), 1);
    toolkit.step();
    // An index below the range ends at the first button.
    group.setSelectedIndex(-5);
    EXPECT_EQ(group.getSelectedIndex(), 0);
    EXPECT_EQ(group.getButton(1)->getState(), Button::stateUp);
    group.setSelectedIndex(1);
    group.setSelectedButton(group.getButton(0));
    // With buttons present, a null button leaves the index at 0; the emptied group below answers
    // -1 and null instead.
    group.setSelectedButton(nullptr);
    EXPECT_EQ(group.getSelectedIndex(), 0);
    group.clear();
    group.setSelectedIndex(7);
    EXPECT_EQ(group.getSelectedIndex(), -1);
    EXPECT_EQ(group.getSelectedButton(), nullptr);
}

TEST_F(WidgetsTest, ALabelIsAsLargeAsItsText)
{
    Label label;
    label.setText("Hi");
    label.setUseVirtCoordDim(true, true);
    label.setAlign(Window::alignRight, Window::alignTop);
    show(label);
    EXPECT_EQ(label.getPixWidth(), label.getFont()->getStringWidth("Hi"));
    // Aligned to the right, the label must end at the screen's edge although its width comes from
    // the text.
    EXPECT_EQ(label.getRight(), toolkit.manager().getWidth());
}

TEST_F(WidgetsTest, ALabelWithWiderLettersLeavesThoseOfOthersAlone)
{
    Label label;
    label.setText("Hi");
    show(label);
    const double kerning = label.getFont()->getKerning();
    label.setCustomKerning(true, 5);
    toolkit.step();
    // The font measures with its own kerning, so a label wider than that proves that the custom
    // kerning is used. The font itself must keep its value, since other labels may draw with it.
    EXPECT_GT(label.getPixWidth(), label.getFont()->getStringWidth("Hi"));
    EXPECT_EQ(label.getFont()->getKerning(), kerning);
}

TEST_F(WidgetsTest, ASliderReportsEachChangeOnce)
{
    Slider slider(Slider::small);
    slider.setListener(this);
    show(slider);
    // A value above the range ends at 1. It is reported once, as "1.00 ", although two more
    // updates follow.
    slider.setSliderValue(2);
    toolkit.step(2);
    EXPECT_EQ(heard, "1.00 ");
}

TEST_F(WidgetsTest, AKnobKeepsItsDistanceToThePointerUnlessThatIsFarAway)
{
    Slider slider(Slider::small);
    slider.setSliderValue(1);
    show(slider, 100, 100);
    const int travel = slider.getSliderButtonRightMost() - slider.getSliderButtonLeftMost();
    // The knob is at its right end, and the pointer takes it 3 pixels beside its middle. Moving
    // the pointer by half the travel must therefore move the value from 1 to about 0.5.
    const int besideItsMiddle = slider.getSliderButtonRightMost() + 3;
    toolkit.press(besideItsMiddle, 112);
    toolkit.drag(besideItsMiddle - travel / 2, 112);
    EXPECT_NEAR(slider.getSliderValue(), 0.5, 0.02);
    // The button is still held here, so this counts as a drag far below the slider, and the value
    // returns to the 1 it had at the press.
    toolkit.hover(besideItsMiddle - travel / 2, 1200); // no finger gets so far on this screen
    EXPECT_EQ(slider.getSliderValue(), 1) << "the knob didn't go back";
    // Back at the slider's height, the same hold goes on. A pointer beyond the left end gives 0.
    toolkit.drag(-100, 112);
    EXPECT_EQ(slider.getSliderValue(), 0);
}

TEST_F(WidgetsTest, APressBesideTheKnobBringsItThereUnlessTheSliderIsDisabled)
{
    Slider slider(Slider::small);
    slider.setSliderValue(0);
    show(slider, 100, 100);
    const int middle = (slider.getSliderButtonLeftMost() + slider.getSliderButtonRightMost()) / 2;
    toolkit.press(middle, 112);
    toolkit.step();
    EXPECT_NEAR(slider.getSliderValue(), 0.5, 0.02);

    // The knob is still held from the press above, so disabling has to stop a drag under way as
    // well as a new press.
    slider.disable();
    toolkit.drag(200, 112);
    toolkit.release(200, 112);
    toolkit.press(middle, 112); // on the knob
    toolkit.drag(200, 112);
    EXPECT_NEAR(slider.getSliderValue(), 0.5, 0.02) << "the knob moves though it is disabled";
}

TEST_F(WidgetsTest, AProgressBarGlidesToItsRatioAndNoFurther)
{
    ProgressBar bar;
    bar.setPixSize(200, 10);
    show(bar);
    // The two targets make the bar glide up and then down. One update must move it without
    // reaching the target, and a hundred more must end exactly on it, not beyond.
    for (const double target : {1.0, 0.25}) {
        bar.setActualRatioFull(target);
        double before = bar.getDisplayRatioFull();
        toolkit.step();
        EXPECT_NE(bar.getDisplayRatioFull(), before);
        EXPECT_NE(bar.getDisplayRatioFull(), target);
        toolkit.step(100);
        EXPECT_EQ(bar.getDisplayRatioFull(), target);
    }
    // A quarter of 200 pixels.
    EXPECT_EQ(bar.getBarWidth(), 50);
    // Without smoothing, one update is enough to reach the target; a negative ratio shows as 0.
    bar.setSmooth(false);
    bar.setActualRatioFull(-3);
    toolkit.step();
    EXPECT_EQ(bar.getDisplayRatioFull(), 0);
}

TEST_F(WidgetsTest, AProgressBarFillsTheInsideOfItsFrame)
{
    constexpr int frameLeft = 6, frameTop = 10, frameRight = 4;
    // The right inset is passed as a negative offset. The inside is 200 - 6 - 4 = 190 pixels wide,
    // so half full makes 95.
    GraphicProgressBar bar("", "", "", "", "", "", frameLeft, frameTop, -frameRight);
    bar.setPixWidth(200);
    // This sets the displayed ratio too, so no updates are needed before the width is read.
    bar.setActualDisplayRatioFull(0.5);
    EXPECT_EQ(bar.getBarWidth(), (200 - frameLeft - frameRight) / 2);
}

TEST_F(WidgetsTest, AMenusEntriesStandBelowEachOtherAndAreEquallyWide)
{
    ThreeEntries menu;
    const MenuButton& first = *menu.entries[0];
    const MenuButton& longest = *menu.entries[1];
    EXPECT_EQ(menu.getPixHeight(), 3 * first.getPixHeight());
    EXPECT_EQ(first.getPixWidth(), longest.getNaturalButtonWidth());
}

TEST_F(WidgetsTest, MenusOpenUnderTheirTitles)
{
    ThreeEntries file;
    ThreeEntries edit;
    MenuBar bar;
    bar.addItem("File", &file);
    show(bar);
    bar.addItem("Edit", &edit); // the bar is shown already
    toolkit.step();
    // The pairs hold references, so the loop looks at the very menus that the bar opens.
    const std::pair<const char*, PopupMenu&> menus[] = {{"File", file}, {"Edit", edit}};
    for (const auto& [name, menu] : menus) {
        EXPECT_FALSE(menu.isVisible()) << name;
        const Window& title = *bar.getChild(name);
        // In the second round the first menu is still open when the other title is clicked.
        toolkit.click(title.getLeft() + 5, 5);
        toolkit.step();
        EXPECT_TRUE(menu.isVisible()) << name;
        EXPECT_EQ(menu.getLeft(), title.getLeft()) << name;
        EXPECT_EQ(menu.getTop(), title.getBottom()) << name;
    }
}

TEST_F(WidgetsTest, AMenuClosesAfterAChoiceAndAfterAPressBesideIt)
{
    ThreeEntries menu;
    const int row = menu.entries[0]->getPixHeight();
    menu.entries[1]->setListener(this);
    MenuBar bar;
    bar.addItem("File", &menu);
    show(bar);

    toolkit.click(5, 5);
    toolkit.step();
    // Two pixels into the second row below the bar, which is the only entry with a listener.
    toolkit.click(5, bar.getPixHeight() + row + 2);
    EXPECT_EQ(heard, "pressed released ");
    EXPECT_FALSE(menu.isVisible()) << "after a choice";

    // Opening the menu again also shows that a choice doesn't keep it shut.
    toolkit.click(5, 5);
    toolkit.step();
    EXPECT_TRUE(menu.isVisible());
    toolkit.click(500, 500);
    EXPECT_FALSE(menu.isVisible()) << "after a press beside it";
}

TEST_F(WidgetsTest, AGroupBoxHoldsItsChildrenInside)
{
    GraphicGroupBox box(0);
    box.setPixSize(100, 60);
    Window child;
    box.addWindow(&child);
    show(box, 10, 20);
    EXPECT_GT(child.getLeft(), box.getLeft());
    EXPECT_GT(child.getTop(), box.getTop());
    // The width that the box offers its children, counted from the child's left edge, must end
    // before the box's own right edge.
    EXPECT_LT(child.getLeft() + child.getParentPixWidth(), box.getRight());
    box.removeWindow(&child);
    EXPECT_EQ(child.getParent(), nullptr);
}

// Only the editors' windows can be dragged.
TEST_F(WidgetsTest, AFancyWindowIsDraggedByItsTopBand)
{
    FancyWindow window(FancyWindow::small, false, "");
    window.setPixSize(200, 200);
    window.setDraggable(true);
    show(window, 100, 100);
    // The window reaches from 100 to 300, so this press is 100 pixels below its top, while the
    // next one at y = 110 is only 10 below.
    toolkit.press(150, 200);
    toolkit.drag(250, 300);
    toolkit.release(250, 300);
    EXPECT_EQ(window.getLeft(), 100) << "its middle drags it";
    toolkit.press(150, 110);
    toolkit.drag(250, 210);
    toolkit.release(250, 210);
    // The drag went 100 pixels right and down, and the window follows by the same amount, from 100
    // to 200.
    EXPECT_EQ(window.getLeft(), 200);
    EXPECT_EQ(window.getTop(), 200);

    window.setDraggable(false);
    toolkit.press(250, 210);
    toolkit.drag(150, 110);
    EXPECT_EQ(window.getLeft(), 200) << "it can be dragged all the same";
}

TEST(FancyWindow, ItsRandomColoursAreLight)
{
    TRandom random;
    for (int i = 0; i < 20; ++i) {
        const Colour colour = FancyWindow::getRandomColour(random);
        // If the smallest channel is above the limit, the other two are as well.
        EXPECT_GT(std::min({colour.r, colour.g, colour.b}), 0.2f);
    }
}

// What would lie outside of the screen is left out.
TEST_F(WidgetsTest, ABigFrameAsWideAsTheScreenHasNoSides)
{
    // The same black as the background that pixel() sets, so a pixel equal to it was not drawn on.
    constexpr support::Pixel nothing = {0, 0, 0, 255};

    FancyWindow window(FancyWindow::big, false, "");
    window.setPixSize(1024, 300);
    show(window);
    // Each call draws anew, so a changed setting shows up in the next comparison.
    const auto pixel = [&](int x, int y) {
        toolkit.manager().setFillBack(0, 0, 0);
        return toolkit.draw().pixel(x, y);
    };
    const support::Pixel border = pixel(1, 1);
    EXPECT_NE(border, nothing);
    // Halfway down the left side of the 300 pixel high frame, where a side would be seen.
    EXPECT_EQ(pixel(1, 150), nothing);
    window.setForceAllSides(true);
    EXPECT_EQ(pixel(1, 150), border);
    // Switched off again, so that the sides seen next can only come from the main menu's setting.
    window.setForceAllSides(false);
    window.setMainMenuOutside(true);
    EXPECT_EQ(pixel(1, 150), border) << "the main menu's frame has no sides";

    // Now the frame is narrow and as high as the screen: its left side is drawn and its top edge
    // is left out.
    window.setPixSize(300, 768);
    window.setMainMenuOutside(false);
    toolkit.step();
    EXPECT_EQ(pixel(1, 1), border);
    EXPECT_EQ(pixel(150, 1), nothing);
}

// Tips and the map of levels show their pictures like this.
TEST_F(WidgetsTest, APictureWindowIsAsLargeAsThePictureThatItLoads)
{
    ChunkedImageWindow window;
    window.setName("picture"); // the window's own
    window.setNonChunkedName("game/built/graphics/", "nothing");
    window.loadChunkedImage();
    EXPECT_FALSE(window.hasChunkedImageLoaded());

    window.setNonChunkedName("game/built/graphics/", "gui");
    // The picture's name is kept apart from the window's own name, "picture".
    EXPECT_EQ(window.getNonChunkedName(), "gui");
    window.loadChunkedImage();
    EXPECT_TRUE(window.hasChunkedImageLoaded());
    EXPECT_EQ(window.getPixWidth(), ImageMaps::get("gui")->getWidth());
    // Naming a chunked picture drops the loaded one and clears the other name, even though both
    // are called "gui".
    window.setChunkedImageName("game/built/graphics/", "gui");
    EXPECT_FALSE(window.hasChunkedImageLoaded());
    EXPECT_EQ(window.getNonChunkedName(), "");
}

// For developers.
TEST_F(WidgetsTest, TheDebugTextIsVisibleWhileThereIsOne)
{
    TextBox& debug = *toolkit.manager().getDebugInfoBox();
    EXPECT_FALSE(debug.isVisible());
    debug.setText("12 sharks");
    // The box follows its text in an update, so each change of the text needs a step before the
    // check.
    toolkit.step();
    EXPECT_TRUE(debug.isVisible());
    debug.setText("");
    toolkit.step();
    EXPECT_FALSE(debug.isVisible());
}

TEST_F(WidgetsTest, ATooltipLiesAboveTheWindowsForAsLongAsItIsAskedFor)
{
    TextBox box(Window::alignLeft, Window::alignTop);
    box.setPixSize(300, 300);
    show(box);
    const auto without = toolkit.lookOf(box);
    // The request holds only until the next update, so a tip that is to stay has to be asked for
    // again in each one.
    toolkit.manager().getTooltip()->setShow(20, 20, "What this is for");
    EXPECT_FALSE(toolkit.lookOf(box) == without) << "a window hides the tip";
    toolkit.step();
    EXPECT_TRUE(toolkit.lookOf(box) == without) << "the tip stays";
}

TEST_F(WidgetsTest, ATooltipFitsOnTheScreenBesideThePointer)
{
    // Near the left edge, in the lower right corner and in the open middle.
    for (const auto& [x, y] : {std::pair{2, 100}, {1020, 760}, {500, 400}}) {
        // The tip's place is read from the pixels that change when it is asked for.
        const ClipRect tip = toolkit.changedArea(
            [&] { toolkit.manager().getTooltip()->setShow(x, y, "What this is for"); });
        // This removes the tip, so the next round again compares with a screen without one.
        toolkit.step();
        SCOPED_TRACE(testing::Message() << "at " << x << ", " << y);
        EXPECT_LT(tip.left, tip.right) << "no tip shows";
        EXPECT_TRUE(tip.left > 0 && tip.right < display.width && tip.bottom < display.height)
            << "the screen's edge cuts the tip";
        EXPECT_TRUE(tip.top > y || tip.bottom < y) << "the pointer hides the tip";
    }
}
