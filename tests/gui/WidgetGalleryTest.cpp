/*
 * Puts widgets of many kinds on one screen per test, draws them with the real pictures and fonts,
 * and checks that they leave a mark. A test adds its widgets, sets their texts, sizes and states,
 * and then calls show, which steps, draws and keeps the picture under the test's name. Afterwards
 * the area of a widget is searched for pixels that differ from the background. This tells that
 * something is drawn there, not that it looks right, so the kept pictures are there for the eye.
 * The fixture owns the widgets added through it, while the windows refer to them by plain
 * pointers.
 */
#include "graphics/images/ImageMaps.h"
#include "gui/buttons/CheckBox.h"
#include "gui/buttons/TextButton.h"
#include "gui/buttons/TextLink.h"
#include "gui/buttons/ToggleButtonGroup.h"
#include "gui/scrolling/GraphicListBox.h"
#include "gui/scrolling/ListBox.h"
#include "gui/scrolling/ScrollableWindow.h"
#include "gui/scrolling/TextBox.h"
#include "gui/scrolling/TouchScrollArea.h"
#include "gui/widgets/ChunkedImageWindow.h"
#include "gui/widgets/FancyWindow.h"
#include "gui/widgets/Graphic.h"
#include "gui/widgets/GraphicGroupBox.h"
#include "gui/widgets/GraphicProgressBar.h"
#include "gui/widgets/Label.h"
#include "gui/widgets/MenuBar.h"
#include "gui/widgets/PopupMenu.h"
#include "gui/widgets/Slider.h"
#include "gui/widgets/TextInput.h"
#include "gui/widgets/Tooltip.h"
#include "gui/widgets/WidgetDrawing.h"
#include "support/LogCapture.h"
#include "support/Toolkit.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <memory>
#include <string>
#include <vector>

using namespace BGUI;

namespace {

// Each state gets a column of its own in the test of the buttons.
constexpr int states[] = {Button::stateUp, Button::stateDown, Button::stateOver,
                          Button::stateDisabled};

// Every widget in every state, drawn with the game's own pictures and fonts.
class WidgetGalleryTest : public testing::Test {
protected:
    // The arguments go to the constructor as named values, so they are copied or referred to but
    // not moved from. Something that can only be moved has to go through addTo.
    template <class Widget, class... Arguments>
    Widget& add(int x, int y, Arguments&&... arguments)
    {
        return addTo(toolkit.root(), x, y, std::make_unique<Widget>(arguments...));
    }

    template <class Widget>
    Widget& addTo(Window& parent, int x, int y, std::unique_ptr<Widget> widget)
    {
        // The reference is taken before the pointer is moved away. It stays good when the vector
        // grows, since that moves the pointers and not the widgets.
        Widget& added = *widget;
        added.setPixAlPos(x, y);
        parent.addWindow(&added);
        widgets.push_back(std::move(widget));
        return added;
    }

    void show()
    {
        toolkit.step(2); // some sizes follow in the second
        toolkit.manager().setFillBack(0.35, 0.55, 0.65);
        // The tooltip shares every picture, so the tests keep the place around (1000, 700) free
        // for it.
        toolkit.manager().getTooltip()->setShow(1000, 700, "What this is for");
        toolkit.draw();
        toolkit.headless.keepPicture(testing::UnitTest::GetInstance()->current_test_info()->name());
    }

    // Whether anything but the background is in its place.
    bool isDrawn(const Window& widget)
    {
        // The lower left corner serves as the sample of the background, so no test may put a
        // widget there. One pixel of another colour is enough to pass. An area without any pixels
        // fails, because 0 is not less than 0.
        const support::Pixel background = toolkit.headless.pixel(0, display.height - 1);
        const auto pixels = toolkit.pixelsIn(screenRect(widget));
        return std::ranges::count(pixels, background) < std::ssize(pixels);
    }

    void expectAllDrawn()
    {
        for (const auto& widget : widgets)
            EXPECT_TRUE(isDrawn(*widget))
                << "nothing is seen at " << widget->getLeft() << ", " << widget->getTop();
        // A picture whose cell is missing shows up in the log even if the rest of its widget is
        // drawn. The last line is read only when the check fails, and then there is at least one.
        EXPECT_EQ(log.count("no cell"), 0) << log.lines.back().text;
    }

    // The order of these three matters, as members are destroyed in reverse. The widgets go first,
    // while the toolkit they were added to still exists, and the log is there before the toolkit
    // starts and until it has gone.
    const support::LogCapture log;
    support::Toolkit toolkit{{1280, 800}};
    std::vector<std::unique_ptr<Window>> widgets;
};

}

TEST_F(WidgetGalleryTest, ButtonsShowInEveryState)
{
    const ImageMapCellPair* icon = ImageMaps::instance().getPair("gui_checkbox_selected");
    // Columns begin at 20, 330, 640 and 950. The widest button takes 280, so the last column ends
    // at 1230, within the 1280 of the screen.
    int x = 20;
    for (const int state : states) {
        TextButton& normal = add<TextButton>(x, 20, TextButton::normal);
        normal.setPixWidth(280);
        normal.setText("Continue");
        normal.setState(state);

        TextButton& small = add<TextButton>(x, 120, TextButton::small);
        small.setPixWidth(130);
        small.setText("Select");
        small.setState(state);
        TextButton& withIcon = add<TextButton>(x + 140, 120, TextButton::small);
        withIcon.setPixWidth(130);
        withIcon.setText("Paint");
        withIcon.setIconCellPair(icon);
        withIcon.setState(state);

        TextButton& wrapped = add<TextButton>(x, 170, TextButton::normal);
        wrapped.setPixWidth(200);
        wrapped.setText("Two lines of text");
        wrapped.setDrawUsingMultiline(true);
        wrapped.setState(state);

        GraphicButton& arrow = add<GraphicButton>(x + 210, 170);
        arrow.setGraphic("gui_up_scroll_up", "gui_up_scroll_down", "gui_up_scroll_up",
                         "gui_up_scroll_up");
        // The disabled state uses the same picture as the one at rest, so its half strength is
        // what tells them apart.
        arrow.setDisabledColor(1, 1, 1, 0.5);
        arrow.setState(state);
        // The same arrow again, pulled to a size of its own instead of that of its picture.
        GraphicButton& stretched = add<GraphicButton>(x + 240, 170);
        stretched.setGraphic("gui_up_scroll_up", "gui_up_scroll_down", "gui_up_scroll_up",
                             "gui_up_scroll_up");
        stretched.setPixSize(40, 60);
        stretched.setState(state);

        // Unticked on the left and ticked 130 pixels further right. The shadow of the big box goes
        // with the tick, so both looks appear without more rows.
        for (const bool isTicked : {false, true}) {
            const int shift = isTicked ? 130 : 0;
            CheckBox& smallBox = add<CheckBox>(x + shift, 280, CheckBox::small);
            smallBox.setText("Blood");
            smallBox.setSelected(isTicked);
            smallBox.setState(state);
            CheckBox& bigBox = add<CheckBox>(x + shift, 320, CheckBox::big);
            bigBox.setText("Music");
            bigBox.setHasShadow(isTicked);
            bigBox.setSelected(isTicked);
            bigBox.setState(state);

            MenuButton& entry = add<MenuButton>(x + shift, 400);
            entry.setText("Show grid");
            entry.setChecked(isTicked);
            entry.setState(state);
        }

        TextLink& link = add<TextLink>(x, 440);
        link.setPixSize(100, 20);
        link.setBulletPoint("gui_checkbox_selected", 0, 0, 0);
        link.setOverBackgroundColour(1, 1, 0, 1);
        link.setDownBackgroundColour(1, 0.5, 0, 1);
        link.setState(state);
        x += 310;
    }

    ToggleButtonGroup& tabs = add<ToggleButtonGroup>(20, 490);
    for (const char* caption : {"Tilt", "Tap", "Joystick"}) {
        auto tab = std::make_unique<TextButton>(TextButton::small);
        tab->setText(caption);
        tab->setPixWidth(130);
        // The count is read before the tab is added, which gives 0, 140 and 280.
        tab->setPixAlPos(tabs.getNumButtons() * 140, 0);
        // The group takes over the tab, so it isn't among the fixture's widgets and is checked
        // only as part of the group's area.
        tabs.addButton(std::move(tab));
    }
    tabs.setSelectedIndex(1);
    // The size follows from the buttons, so this comes after the last of them. The check for
    // pixels looks inside that size.
    tabs.setFitSize();

    show();
    expectAllDrawn();
}

TEST_F(WidgetGalleryTest, ListsAndPanesShow)
{
    ListBox& list = add<ListBox>(20, 20);
    list.setPixSize(240, 130);
    list.addColumn(4, 120, Window::alignLeft);
    list.addColumn(0, 200, Window::alignRight);
    // Twenty rows here against three in the next list, at the same height of 130, for a list that
    // has to scroll and one that needn't.
    for (int i = 1; i <= 20; ++i)
        list.addItem("level " + std::to_string(i), std::to_string(i * 37));
    list.setSelected(11);

    ListBox& fitting = add<ListBox>(280, 20);
    fitting.setPixSize(160, 130);
    fitting.addColumn(0, 160, Window::alignCentre);
    for (const char* name : {"shark", "dolphin", "goldfish"})
        fitting.addItem(name);
    fitting.setSelected(0);

    GraphicListBox& grid = add<GraphicListBox>(460, 20);
    grid.setPixSize(200, 130);
    // Five columns of 60 and four rows of 50 make 300 by 200, more than the 200 by 130 of the grid
    // in both directions.
    grid.setColumns(5);
    grid.setItemSize(60, 50);
    for (int i = 0; i < 20; ++i) {
        // Two pictures take turns, so neighbours can be told apart. Item 1, which is selected
        // below, has the check box.
        const ImageMapCellPair& pair =
            *ImageMaps::instance().getPair(i % 2 ? "gui_checkbox_up_big" : "blue_border_corner");
        grid.addItem({pair.imageMap, pair.cell});
    }
    grid.setSelected(1);

    ScrollableWindow& pane = add<ScrollableWindow>(680, 20);
    pane.setPixSize(240, 130);
    // The content is larger than the pane both ways, and the button of 400 inside it is wider than
    // the pane's 240, so it has to be cut off at the edge.
    pane.setContentWidth(500);
    pane.setContentHeight(300);
    TextButton& inside = addTo(pane, 10, 60, std::make_unique<TextButton>(TextButton::normal));
    inside.setPixWidth(400);
    inside.setText("Inside");
    pane.setContentY(20);

    const std::string text = "A shark swims along the coast and eats what is smaller than itself. "
                             "What is larger had better be left alone.";
    // The three alignments stand at 20, 300 and 580. That leaves x at 860 for the tall box after
    // the loop. Only the box aligned to the right gets a shadow.
    int x = 20;
    for (const int align : {Window::alignLeft, Window::alignRight, Window::alignCentre}) {
        TextBox& box = add<TextBox>(x, 180, align, align == Window::alignCentre ? 4 : 2);
        box.setPixSize(260, 150);
        box.setText(text);
        box.setTextShadow(align == Window::alignRight, 1, 1, 0, 0, 0, 0.4f);
        x += 280;
    }
    TextBox& tall = add<TextBox>(x, 180, Window::alignLeft, Window::alignTop);
    tall.setPixSize(260, 150);
    // Three copies of the text don't fit into the height that one copy gets in the other boxes,
    // which leaves something to scroll.
    tall.setText(text + "\n\n" + text + "\n\n" + text);
    toolkit.step();
    tall.setContentY(60);

    TouchScrollArea& strip = add<TouchScrollArea>(20, 360);
    strip.setPixSize(600, 100);
    // Ten buttons, 150 apart, fill the 1500. Moved by 300, the strip of 600 begins with button 2
    // and ends with button 5.
    strip.setContentSize(1500, 100);
    strip.setClipOutside(true);
    strip.setHasScrollingIndicators(true, 1, 60);
    for (int i = 0; i < 10; ++i) {
        TextButton& button =
            addTo(strip, i * 150, 8, std::make_unique<TextButton>(TextButton::normal));
        button.setPixWidth(140);
        button.setText(std::to_string(i));
    }
    strip.setContentPosXImmediate(300);

    show();
    // These are named one by one because the fixture also holds the buttons of the strip. Button 0
    // ends at 140 and is scrolled out by 300, so a check of all widgets would miss it.
    for (const Window* widget :
         std::initializer_list<Window*>{&list, &fitting, &grid, &pane, &tall, &strip, &inside})
        EXPECT_TRUE(isDrawn(*widget))
            << "nothing is seen at " << widget->getLeft() << ", " << widget->getTop();
}

TEST_F(WidgetGalleryTest, FramesAndMenusShow)
{
    FancyWindow& small = add<FancyWindow>(30, 60, FancyWindow::small, true, "");
    small.setPixSize(300, 200);
    toolkit.step();
    small.setTitle("Small frame");
    FancyWindow& middle = add<FancyWindow>(370, 60, FancyWindow::small, false, "");
    middle.setPixSize(200, 200);
    middle.setUseBigOnTop(false);
    middle.setUseBigOnBottom(false);

    FancyWindow& big = add<FancyWindow>(620, 60, FancyWindow::big, true, "");
    big.setPixSize(420, 300);
    toolkit.step();
    big.setTitle("Options");
    big.addGraphic("gui_checkbox_up_big", Colour(1, 0.5f, 0.5f, 1), 30, 30, Window::alignRight,
                   Window::alignBottom);

    add<GroupBox>(30, 300).setPixSize(140, 100);
    add<GraphicGroupBox>(190, 300, 0).setPixSize(160, 100);
    add<GraphicGroupBox>(370, 300, 1).setPixSize(160, 100);

    Label& label = add<Label>(30, 430);
    label.setText("A label with a shadow");
    label.setShadow(true, 2, 2);
    Label& white = add<Label>(250, 430);
    white.setText("Wide letters");
    white.setColour(1, 1, 1, 0.8);
    white.setCustomKerning(true, 4);

    Graphic& graphic = add<Graphic>(430, 430);
    graphic.setCellPair(ImageMaps::instance().getPair("gui_checkbox_up_big"));
    Graphic& stretched = add<Graphic>(500, 430);
    stretched.setCellPair(ImageMaps::instance().getPair("gui_checkbox_up_big"));
    stretched.setPixSize(120, 40);

    ChunkedImageWindow& picture = add<ChunkedImageWindow>(30, 480);
    picture.setNonChunkedName("game/built/graphics/", "main_page_iphone40");
    picture.loadChunkedImage();
    picture.setStretchSize(400, 220);

    // The menus are locals and their entries belong to the fixture, so at the end of the test the
    // menus go before the entries and before the bar that points to them.
    PopupMenu file;
    for (const char* caption : {"Open", "Save level as", "Quit"}) {
        auto entry = std::make_unique<MenuButton>();
        entry->setText(caption);
        // The string makes this a comparison of the letters. Two plain pointers would be compared
        // by address.
        entry->setChecked(caption == std::string("Open"));
        MenuButton& added = *entry;
        widgets.push_back(std::move(entry));
        file.addWindow(&added);
    }
    PopupMenu edit;
    MenuBar& bar = add<MenuBar>(0, 0);
    bar.addItem("File", &file);
    bar.addItem("Edit", &edit);
    toolkit.step();
    // The bar begins in the corner of the screen, so this click falls on "File" and opens its
    // menu. The step before it gives the bar time to lay out its items.
    toolkit.click(10, 5);

    show();
    expectAllDrawn();
    // The menu is a local and not covered by the check above. Its look when open is compared with
    // what is behind it once it is hidden.
    const auto open = toolkit.lookOf(file);
    file.setVisible(false);
    EXPECT_FALSE(toolkit.lookOf(file) == open) << "the open menu isn't seen";
}

TEST_F(WidgetGalleryTest, ValuesAndTypedTextsShow)
{
    int y = 30;
    for (const int type : {Slider::small, Slider::big})
        for (const double value : {0.0, 0.4, 1.0}) {
            Slider& slider = add<Slider>(30, y, type);
            slider.setPixWidth(260);
            slider.setLowHighTextLabels("low", "high");
            slider.setSliderValue(value);
            Slider& disabled = add<Slider>(330, y, type);
            disabled.setPixWidth(260);
            disabled.setLowHighTextLabels("low", "high");
            disabled.setSliderValue(value);
            disabled.disable();
            // The next row follows from the height of the slider itself, so the big ones get more
            // room than the small ones.
            y += slider.getPixHeight() + 16;
        }

    y = 30;
    // Besides empty, half and full there is a sliver: 0.05 is 10 pixels of the plain bar and 13 of
    // the one made of pictures, narrow for a fill with two end pieces.
    for (const double ratio : {0.0, 0.05, 0.5, 1.0}) {
        ProgressBar& bar = add<ProgressBar>(640, y);
        bar.setPixSize(200, 20);
        bar.setActualDisplayRatioFull(ratio);
        GraphicProgressBar& pictures = add<GraphicProgressBar>(
            880, y, "gui_small_slider_left", "gui_small_slider_middle", "gui_small_slider_right",
            "gui_small_button_up_left", "gui_small_button_up_fill", "gui_small_button_up_right", 6,
            10, -6);
        pictures.setPixSize(260, 36);
        pictures.setBarColour(1, 0.3f, 0.3f, 1);
        pictures.setActualDisplayRatioFull(ratio);
        y += 50;
    }

    struct Entry {
        const char* text;
        bool isActive;
        bool isEnabled;
        bool isPassword;
    };
    // The inputs go on below the bars, from y = 30 + 4 * 50 = 230. They cover a text being typed,
    // one at rest, one disabled, a password, and a text too long for its 200 pixels with the
    // cursor at its far end.
    for (const Entry& entry :
         {Entry{"Finn", true, true, false}, Entry{"Finn", false, true, false},
          Entry{"Finn", false, false, false}, Entry{"secret", true, true, true},
          Entry{"a name that is much longer than its box", true, true, false}}) {
        TextInput& input = add<TextInput>(640, y);
        input.setPixWidth(200);
        input.setPasswordBox(entry.isPassword);
        input.setText(entry.text);
        input.moveCursorToEnd();
        input.setActive(entry.isActive);
        if (!entry.isEnabled)
            input.disable();
        y += 40;
    }

    show();
    expectAllDrawn();
}
