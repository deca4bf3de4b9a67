#include "core/math/Random.h"
#include "core/text/Text.h"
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
#include "gui/widgets/WidgetDrawing.h"
#include "support/Toolkit.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <memory>
#include <string>
#include <vector>

using namespace BGUI;

namespace {

struct WidgetsTest : testing::Test, Listener {
    void buttonPressed(Button*) override { heard += "pressed "; }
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

}

TEST_F(WidgetsTest, ButtonsTakeTheSizeOfTheirPictureOrType)
{
    GraphicButton natural;
    natural.setGraphic("gui_slider_button_up", "gui_checkbox_up", "gui_slider_button_up",
                       "gui_slider_button_up");
    const int width = natural.getPixWidth();
    EXPECT_EQ(width, CellImage("gui_slider_button_up").getWidth());
    show(natural);
    toolkit.press(5, 5);
    toolkit.step();
    EXPECT_EQ(natural.getPixWidth(), CellImage("gui_checkbox_up").getWidth());
    natural.setPixSize(70, 80);
    toolkit.release(5, 5);
    EXPECT_EQ(natural.getPixWidth(), 70);

    for (const auto& [type, height] :
         {std::pair(TextButton::normal, 84), {TextButton::small, 36}}) {
        TextButton button(type);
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
    toolkit.draw();

    // A knob as wide as its way stands at its start.
    Slider narrow(Slider::big);
    narrow.setPixWidth(20);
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
    EXPECT_EQ(box.getPixWidth(),
              box.getFont()->getStringWidth("Music") + CellImage("gui_checkbox_up").getWidth() + 4);
    toolkit.click(5, 5);
    toolkit.click(5, 5);
    EXPECT_EQ(heard, "pressed ticked pressed released ");
    box.setSelected(true);
    EXPECT_TRUE(box.getSelected());
    EXPECT_EQ(heard, "pressed ticked pressed released ");
}

TEST_F(WidgetsTest, AToggleGroupKeepsOneButtonDown)
{
    ToggleButtonGroup group;
    group.setListener(this);
    group.setSelectedIndex(7);
    EXPECT_EQ(group.getSelectedButton(), nullptr);
    for (int i = 0; i < 3; ++i) {
        auto button = std::make_unique<TextButton>(TextButton::small);
        button->setPixWidth(100);
        button->setPixAlPos(i * 100, 0);
        group.addButton(std::move(button));
    }
    EXPECT_EQ(group.getSelectedIndex(), 0);
    group.setFitSize();
    EXPECT_EQ(group.getPixWidth(), 300);
    show(group);

    toolkit.click(250, 10);
    toolkit.click(250, 10);
    EXPECT_EQ(heard, "item2 ");
    toolkit.hover(150, 10);
    toolkit.hover(250, 10);
    EXPECT_EQ(group.getButton(2)->getState(), Button::stateDown);
    EXPECT_EQ(group.getButton(0)->getState(), Button::stateUp);

    group.deleteButton(group.getButton(2));
    EXPECT_EQ(group.getSelectedIndex(), 1);
    toolkit.step();
    group.setSelectedIndex(-5);
    EXPECT_EQ(group.getSelectedIndex(), 0);
    EXPECT_EQ(group.getButton(1)->getState(), Button::stateUp);
    group.setSelectedIndex(1);
    group.setSelectedButton(group.getButton(0));
    group.setSelectedButton(nullptr);
    EXPECT_EQ(group.getSelectedIndex(), 0);
    group.clear();
    EXPECT_EQ(group.getSelectedIndex(), -1);
}

TEST_F(WidgetsTest, ALabelIsAsLargeAsItsText)
{
    Label label;
    label.setText("Hi");
    label.setUseVirtCoordDim(true, true);
    label.setAlign(Window::alignRight, Window::alignTop);
    show(label);
    EXPECT_EQ(label.getPixWidth(), label.getFont()->getStringWidth("Hi"));
    EXPECT_EQ(label.getRight(), toolkit.manager().getWidth());

    const double kerning = label.getFont()->getKerning();
    label.setCustomKerning(true, 5);
    toolkit.step();
    EXPECT_GT(label.getPixWidth(), label.getFont()->getStringWidth("Hi"));
    EXPECT_EQ(label.getFont()->getKerning(), kerning);
}

TEST_F(WidgetsTest, ASliderReportsEachChangeOnce)
{
    Slider slider(Slider::small);
    slider.setListener(this);
    show(slider, 100, 100);
    slider.setSliderValue(2);
    toolkit.step(2);
    EXPECT_EQ(heard, "1.00 ");
    const int knobWidth = CellImage("gui_small_slider_button_up").getWidth();
    EXPECT_EQ(slider.getSliderButtonRightMost(), 100 + 103 - knobWidth + knobWidth / 2);

    // The knob keeps its distance to the pointer, and goes back when the pointer is far away.
    heard.clear();
    const int travel = slider.getSliderButtonRightMost() - slider.getSliderButtonLeftMost();
    const int knob = slider.getSliderButtonRightMost() + 3;
    toolkit.press(knob, 112);
    toolkit.drag(knob - travel / 2, 112);
    EXPECT_NEAR(slider.getSliderValue(), 0.5, 0.02);
    toolkit.hover(knob - travel / 2, 1200); // no finger gets so far on this screen
    EXPECT_EQ(slider.getSliderValue(), 1);
    toolkit.drag(-100, 112);
    EXPECT_EQ(slider.getSliderValue(), 0);
    toolkit.release(0, 112);

    // On the track the knob's middle comes to the pointer.
    const int middle = slider.getSliderButtonLeftMost() + travel / 2;
    toolkit.press(middle, 112);
    toolkit.step();
    EXPECT_NEAR(slider.getSliderValue(), 0.5, 0.01);
    slider.disable();
    toolkit.drag(200, 112);
    toolkit.release(200, 112);
    toolkit.press(middle, 112); // on the knob
    toolkit.drag(200, 112);
    EXPECT_NEAR(slider.getSliderValue(), 0.5, 0.01);
}

TEST_F(WidgetsTest, AProgressBarGlidesToItsRatioAndNoFurther)
{
    ProgressBar bar;
    bar.setPixSize(200, 10);
    show(bar);
    for (const double target : {1.0, 0.25}) {
        bar.setActualRatioFull(target);
        double before = bar.getDisplayRatioFull();
        toolkit.step();
        EXPECT_NE(bar.getDisplayRatioFull(), before);
        EXPECT_NE(bar.getDisplayRatioFull(), target);
        toolkit.step(100);
        EXPECT_EQ(bar.getDisplayRatioFull(), target);
    }
    EXPECT_EQ(bar.getBarWidth(), 50);
    toolkit.draw();
    EXPECT_FALSE(toolkit.headless.pixel(5, 5) == toolkit.headless.pixel(195, 5))
        << "it fills from the left";
    EXPECT_EQ(toolkit.headless.pixel(100, 5), toolkit.headless.pixel(195, 5));
    bar.setSmooth(false);
    bar.setActualRatioFull(-3);
    toolkit.step();
    EXPECT_EQ(bar.getDisplayRatioFull(), 0);

    GraphicProgressBar pictures("", "", "", "", "", "", 6, 10, -4);
    pictures.setPixWidth(200);
    pictures.setActualDisplayRatioFull(0.5);
    EXPECT_EQ(pictures.getBarWidth(), 95);
}

TEST_F(WidgetsTest, MenusOpenUnderTheirTitlesAndCloseByThemselves)
{
    PopupMenu menu;
    std::vector<std::unique_ptr<MenuButton>> entries;
    for (const char* caption : {"Open", "Save everything", "Quit"}) {
        entries.push_back(std::make_unique<MenuButton>());
        entries.back()->setText(caption);
        entries.back()->setListener(this);
        menu.addWindow(entries.back().get());
    }
    const int row = entries[0]->getPixHeight();
    EXPECT_EQ(menu.getPixHeight(), 3 * row);
    EXPECT_EQ(entries[0]->getPixWidth(), entries[1]->getNaturalButtonWidth());

    PopupMenu late;
    MenuBar bar;
    bar.addItem("File", &menu);
    show(bar);
    bar.addItem("Edit", &late);
    toolkit.step();
    EXPECT_EQ(menu.getParent(), &toolkit.root());
    EXPECT_EQ(late.getParent(), &toolkit.root());
    EXPECT_FALSE(menu.isVisible());

    toolkit.click(5, 5);
    toolkit.step();
    EXPECT_TRUE(menu.isVisible());
    EXPECT_EQ(menu.getTop(), bar.getPixHeight());
    toolkit.click(5, bar.getPixHeight() + row + 2);
    EXPECT_FALSE(menu.isVisible());
    EXPECT_EQ(heard, "pressed released ");

    toolkit.click(5, 5);
    toolkit.step();
    toolkit.click(500, 500);
    EXPECT_FALSE(menu.isVisible());
}

TEST_F(WidgetsTest, AGroupBoxHoldsItsChildrenInside)
{
    GraphicGroupBox box(0);
    box.setPixSize(100, 60);
    Window child;
    box.addWindow(&child);
    show(box, 10, 20);
    EXPECT_EQ(child.getLeft(), 11);
    EXPECT_EQ(child.getTop(), 21);
    EXPECT_EQ(child.getParentPixWidth(), 98);
    toolkit.draw();
    EXPECT_GT(toolkit.headless.pixel(60, 50)[0], 0) << "it is filled";
    box.removeWindow(&child);
    EXPECT_EQ(child.getParent(), nullptr);
}

TEST_F(WidgetsTest, AFancyWindowIsDraggedByItsTopBand)
{
    FancyWindow window(FancyWindow::small, false, "");
    window.setPixSize(200, 200);
    window.setDraggable(true);
    show(window, 100, 100);
    toolkit.press(150, 130);
    toolkit.drag(250, 230);
    toolkit.release(250, 230);
    EXPECT_EQ(window.getLeft(), 100);
    toolkit.press(150, 129);
    toolkit.drag(250, 230);
    toolkit.release(250, 230);
    EXPECT_EQ(window.getLeft(), 200);
    EXPECT_EQ(window.getTop(), 201);
}

TEST(FancyWindow, ItsRandomColoursAreLight)
{
    TRandom random;
    for (int i = 0; i < 20; ++i) {
        const Colour colour = FancyWindow::getRandomColour(random);
        EXPECT_GE(std::min({colour.r, colour.g, colour.b}), 0.4f);
    }
}

// What would lie outside of the screen is left out.
TEST_F(WidgetsTest, ABigFrameAsWideAsTheScreenHasNoSides)
{
    constexpr support::Pixel nothing = {0, 0, 0, 255};

    FancyWindow window(FancyWindow::big, false, "");
    window.setPixSize(1024, 300);
    show(window);
    const auto pixel = [&](int x, int y) {
        toolkit.manager().setFillBack(0, 0, 0);
        return toolkit.draw().pixel(x, y);
    };
    const support::Pixel border = pixel(1, 1);
    EXPECT_NE(border, nothing);
    const auto edge = toolkit.pixelsIn({100, 2, 900, 14});
    EXPECT_LT(std::ranges::count(edge, border), edge.size()) << "it has rivets";
    EXPECT_EQ(pixel(1, 150), nothing);
    window.setForceAllSides(true);
    EXPECT_EQ(pixel(1, 150), border);
    window.setForceAllSides(false);
    window.setMainMenuOutside(true);
    EXPECT_EQ(pixel(1, 150), border) << "32 pixels of it don't count";

    window.setPixSize(300, 768);
    window.setMainMenuOutside(false);
    toolkit.step();
    EXPECT_EQ(pixel(1, 1), border);
    EXPECT_EQ(pixel(150, 1), nothing);
}

TEST_F(WidgetsTest, WhatMattersMoreStandsInFront)
{
    const auto count = [&](const Window& widget, const support::Pixel& colour) {
        toolkit.draw();
        return std::ranges::count(toolkit.pixelsIn(screenRect(widget)), colour);
    };
    Label label;
    label.setText("Welcome");
    label.setColour(1, 1, 1, 1);
    show(label);
    const auto letters = count(label, {255, 255, 255, 255});
    EXPECT_GT(letters, 0);
    label.setShadow(true, 1, 1);
    label.setShadowColour(1, 0, 0, 1);
    EXPECT_EQ(count(label, {255, 255, 255, 255}), letters) << "the shadow is behind them";

    Slider slider(Slider::big);
    slider.setPixWidth(300);
    slider.setSliderValue(0.5);
    show(slider, 0, 200);
    toolkit.draw();
    EXPECT_FALSE(toolkit.pixelsIn({130, 244, 170, 245}) == toolkit.pixelsIn({60, 244, 100, 245}))
        << "the knob is before the track";

    TextBox box(Window::alignLeft, Window::alignTop);
    box.setPixSize(300, 300);
    show(box, 400, 0);
    toolkit.draw();
    const auto before = toolkit.pixelsIn(screenRect(box));
    toolkit.manager().getTooltip()->setShow(420, 20, "What this is for");
    toolkit.draw();
    EXPECT_FALSE(toolkit.pixelsIn(screenRect(box)) == before) << "the tip is before the window";
}

TEST_F(WidgetsTest, AFrameIsTheSameOnBothSides)
{
    for (const int type : {FancyWindow::small, FancyWindow::big}) {
        FancyWindow window(type, false, "");
        window.setPixSize(400, 300);
        show(window, 100, 100);
        toolkit.draw();
        for (const int y : {104, 395}) {
            auto right = toolkit.pixelsIn({480, y, 510, y + 1});
            std::ranges::reverse(right);
            EXPECT_TRUE(toolkit.pixelsIn({90, y, 120, y + 1}) == right) << type << " at " << y;
        }
        const auto brightest = [&](int top) {
            const auto pixels = toolkit.pixelsIn({140, top, 460, top + 16});
            return (*std::ranges::max_element(pixels))[0];
        };
        EXPECT_EQ(brightest(100), brightest(384)) << type << ": rivets above and below";
    }
}

TEST_F(WidgetsTest, ALongTitleTakesTwoLinesAndMovesItsRuleDown)
{
    FancyWindow window(FancyWindow::big, false, "");
    window.setPixSize(440, 300);
    show(window);
    window.setTitle("Sharks");
    const int oneLine = window.getTitleLinePosY();
    window.setTitle("Let sleeping sharks lie");
    const int line = window.getTitleLinePosY();
    EXPECT_GT(line, oneLine + 30);
    toolkit.draw();
    EXPECT_NE(toolkit.headless.pixel(30, line), toolkit.headless.pixel(30, line + 10));
}

TEST_F(WidgetsTest, AChunkedImageWindowTakesThePicturesSize)
{
    ChunkedImageWindow window;
    window.setName("picture"); // the window's own
    window.setNonChunkedName("game/built/graphics/", "nothing");
    window.loadChunkedImage();
    EXPECT_FALSE(window.hasChunkedImageLoaded());

    window.setNonChunkedName("game/built/graphics/", "gui");
    EXPECT_EQ(window.getNonChunkedName(), "gui");
    window.loadChunkedImage();
    EXPECT_TRUE(window.hasChunkedImageLoaded());
    EXPECT_GT(window.getPixWidth(), 0);
    window.setChunkedImageName("game/built/graphics/", "gui");
    EXPECT_FALSE(window.hasChunkedImageLoaded());
    EXPECT_EQ(window.getNonChunkedName(), "");
}

TEST_F(WidgetsTest, TheManagerShowsItsOwnWhenTheyHaveSomethingToSay)
{
    TextBox& debug = *toolkit.manager().getDebugInfoBox();
    EXPECT_FALSE(debug.isVisible());
    debug.setText("12 sharks");
    toolkit.step();
    EXPECT_TRUE(debug.isVisible());
    debug.setText("");
    toolkit.step();
    EXPECT_FALSE(debug.isVisible());

    EXPECT_EQ(toolkit.manager().getOkButton()->getPixWidth(), 110);
}

TEST_F(WidgetsTest, TheTooltipStaysOnTheScreenForAsLongAsItIsAskedFor)
{
    const auto isAt = [&](int x, int y) { return toolkit.draw().pixel(x, y)[2] > 200; };
    Tooltip& tooltip = *toolkit.manager().getTooltip();
    tooltip.setShow(2, 100, "help");
    EXPECT_TRUE(isAt(6, 136));
    EXPECT_FALSE(isAt(2, 136));
    EXPECT_FALSE(isAt(6, 130));
    const auto inside = toolkit.pixelsIn({7, 138, 30, 148});
    EXPECT_TRUE(std::ranges::any_of(inside, [](const auto& pixel) { return pixel[2] < 100; }))
        << "its letters are dark";
    tooltip.setShow(1020, 760, "help");
    EXPECT_TRUE(isAt(1017, 752)) << "above the pointer";
    EXPECT_FALSE(isAt(1022, 752));
    toolkit.step();
    EXPECT_FALSE(isAt(1017, 752));
}
