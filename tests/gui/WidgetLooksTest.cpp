/*
 * Measures how widgets look by comparing pixels before and after a change. A test shows a widget,
 * changes one thing about it and asks whether the change is seen, where it is seen, or how far the
 * widget stands out from a colour. Measuring the change and not the whole picture singles out a
 * caption, a tick or a knob from the frame around it. The changes stay in effect, so each
 * measurement starts from the look that the last one left, and the order within a test matters.
 * Places are compared with the edges of the widget and allow for a few pixels.
 */
#include "core/text/Languages.h"
#include "graphics/images/ImageMaps.h"
#include "gui/buttons/CheckBox.h"
#include "gui/buttons/MenuButton.h"
#include "gui/buttons/TextButton.h"
#include "gui/scrolling/GraphicListBox.h"
#include "gui/scrolling/ListBox.h"
#include "gui/scrolling/TextBox.h"
#include "gui/widgets/ChunkedImageWindow.h"
#include "gui/widgets/FancyWindow.h"
#include "gui/widgets/Graphic.h"
#include "gui/widgets/GraphicGroupBox.h"
#include "gui/widgets/GraphicProgressBar.h"
#include "gui/widgets/Label.h"
#include "gui/widgets/Slider.h"
#include "gui/widgets/TextInput.h"
#include "gui/widgets/WidgetDrawing.h"
#include "support/Toolkit.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <functional>
#include <initializer_list>
#include <utility>
#include <vector>

using namespace BGUI;

namespace {

constexpr int nearly = 8; // pixels: letters, knobs and frames have some space or shadow around them

// Between black and white it is 765.
int difference(const support::Pixel& a, const support::Pixel& b)
{
    // The fourth value of a pixel isn't counted.
    return std::abs(a[0] - b[0]) + std::abs(a[1] - b[1]) + std::abs(a[2] - b[2]);
}

// How the widgets look, with the game's own pictures and fonts. Menus, small buttons and small windows are
// for the editors. Players see lists only on the scoreboards.
class WidgetLooksTest : public testing::Test {
protected:
    WidgetLooksTest()
    {
        // The background is set after each step again. The tests rely on this one even colour,
        // which is neither black nor white, to tell a widget from what is behind it.
        toolkit.afterStep = [this] { toolkit.manager().setFillBack(0.35, 0.55, 0.65); };
    }

    // Shows a widget in the middle of the screen. A width or a height of 0 leaves it its own.
    void show(Window& widget, int width = 0, int height = 0)
    {
        if (width > 0)
            widget.setPixWidth(width);
        if (height > 0)
            widget.setPixHeight(height);
        widget.setPixAlPos(400, 300);
        toolkit.root().addWindow(&widget);
        toolkit.step(2); // some sizes follow in the second
    }

    // Returns whether a change shows clearly.
    bool isSeen(const std::function<void()>& change)
    {
        const std::vector<support::Pixel> before = toolkit.lookOf(toolkit.root());
        change();
        toolkit.step(2);
        const std::vector<support::Pixel> after = toolkit.lookOf(toolkit.root());
        // One pixel is enough, but it has to differ by more than 40 of the possible 765, so that a
        // faint change doesn't count as seen.
        for (std::size_t i = 0; i < after.size(); ++i)
            if (difference(before[i], after[i]) > 40)
                return true;
        return false;
    }

    // Returns where a change shows.
    ClipRect areaOf(const std::function<void()>& change)
    {
        // The area covers what disappears as well as what appears. A knob that moves gives its old
        // and its new place together.
        return toolkit.changedArea([&] {
            change();
            toolkit.step(2);
        });
    }

    // Returns how much a widget differs from a colour, over its whole area.
    long contrast(const Window& widget, const support::Pixel& colour)
    {
        // Compared with black, the sum is the brightness of the widget. Compared with the
        // background, it tells how strongly the widget stands out, and 0 means that nothing of it
        // is seen. Sums can be compared only for the same widget at the same size.
        toolkit.step(2);
        long sum = 0;
        for (const support::Pixel& pixel : toolkit.lookOf(widget))
            sum += difference(pixel, colour);
        return sum;
    }

    support::Toolkit toolkit;
};

}

TEST_F(WidgetLooksTest, ASmallButtonLooksDifferentUnderThePointer)
{
    TextButton button(TextButton::small);
    show(button, 200);
    EXPECT_TRUE(isSeen([&] { button.setState(Button::stateOver); }));
}

TEST_F(WidgetLooksTest, APictureButtonShowsItsState)
{
    GraphicButton button;
    // The last picture is a different one, so the disabled button can be told from the one at rest
    // by its picture alone.
    button.setGraphic("gui_up_scroll_up", "gui_up_scroll_down", "gui_up_scroll_up",
                      "gui_checkbox_up_big");
    show(button);
    EXPECT_TRUE(isSeen([&] { button.setState(Button::stateDown); }))
        << "it looks the same when pressed";
    // The button is still pressed from the check before, so this compares released with pressed.
    EXPECT_TRUE(isSeen([&] { button.setState(Button::stateUp); }))
        << "it looks the same when released";
    EXPECT_TRUE(isSeen([&] { button.disable(); })) << "it looks the same when disabled";
}

TEST_F(WidgetLooksTest, APressedButtonIsDarker)
{
    TextButton normal(TextButton::normal);
    TextButton small(TextButton::small);
    MenuButton entry;
    entry.setText("Show grid");
    const std::pair<const char*, Button&> buttons[] = {
        {"a large button", normal}, {"a small button", small}, {"an editor's menu", entry}};
    constexpr support::Pixel black = {};
    for (const auto& [name, button] : buttons) {
        show(button, 200);
        // The sum grows with brightness, so a pressed button must have the smaller one.
        const long atRest = contrast(button, black);
        button.setState(Button::stateDown);
        EXPECT_LT(contrast(button, black), atRest) << name;
        // The next button is shown in the same place, so this one has to go first.
        toolkit.root().removeWindow(&button);
    }
}

TEST_F(WidgetLooksTest, AWidgetIsFainterWhenDisabledAndFadesWithItsWindow)
{
    // The parameter is left open because the widgets are of different types and each has its own
    // disable.
    const auto checkFading = [this](auto& widget, const char* name) {
        show(widget, 200);
        // The corner is far from the widget at (400, 300), so it gives the pure background.
        const support::Pixel background = toolkit.draw().pixel(0, 0);
        const long enabled = contrast(widget, background);
        toolkit.root().setOpacitySelf(0);
        // This is exact: each pixel in the widget's area has to equal the background. The
        // background itself doesn't fade with the root window.
        EXPECT_EQ(contrast(widget, background), 0) << name << " doesn't fade with its window";
        // The root gets its strength back before the widget is disabled. Otherwise the next sum
        // would be 0 and pass for any widget.
        toolkit.root().setOpacitySelf(1);
        widget.disable();
        EXPECT_LT(contrast(widget, background), enabled) << name;
        toolkit.root().removeWindow(&widget);
    };
    GraphicButton picture;
    // All four pictures are the same, so only the disabled colour can make the button fainter.
    picture.setGraphic("gui_up_scroll_up", "gui_up_scroll_up", "gui_up_scroll_up",
                       "gui_up_scroll_up");
    picture.setDisabledColor(1, 1, 1, 0.5);
    checkFading(picture, "a picture");
    TextButton normal(TextButton::normal);
    normal.setText("OK");
    checkFading(normal, "a large button");
    TextButton small(TextButton::small);
    small.setText("Save");
    checkFading(small, "a small button");
    MenuButton entry;
    entry.setText("Show grid");
    checkFading(entry, "an editor's menu");
    CheckBox box(CheckBox::big);
    box.setText("Music");
    checkFading(box, "a check box");
    TextInput input;
    input.setText("Finn");
    checkFading(input, "a typed text");
    Slider slider(Slider::big);
    checkFading(slider, "a slider");
}

TEST_F(WidgetLooksTest, ACaptionStandsInTheMiddleOfItsButton)
{
    TextButton normal(TextButton::normal);
    TextButton wrapped(TextButton::normal);
    wrapped.setDrawUsingMultiline(true);
    TextButton withIcon(TextButton::small);
    MenuButton entry;
    // As a flat button the entry keeps the width it is given and has its caption in the middle.
    // With its text at the left, as in a menu, there would be no middle to check.
    entry.setAutoSize(false);
    entry.setLeftAlign(false);
    GraphicButton picture;
    picture.setTranslation("Jouer");
    // The captions are added only after the button is shown, so the area that changes is the
    // caption and nothing of the button.
    const struct {
        const char* name;
        Button& button;
        std::function<void()> addCaption;
    } cases[] = {
        {"a large button", normal, [&] { normal.setText("OK"); }},
        {"a button with two lines", wrapped, [&] { wrapped.setText("Two lines of text"); }},
        {"a button with an icon", withIcon,
         [&] {
             withIcon.setText("Paint");
             // Text and icon arrive in one change, so the two are measured together and must be in
             // the middle as a pair.
             withIcon.setIconCellPair(ImageMaps::instance().getPair("gui_checkbox_selected"));
         }},
        {"an editor's flat button", entry, [&] { entry.setText("Finn"); }},
        {"a picture in another language", picture,
         [] { Languages::instance().setOverrideCurrentLanguage(Languages::french); }},
    };
    for (const auto& [name, button, addCaption] : cases) {
        show(button, 200, 60);
        const ClipRect place = screenRect(button);
        const ClipRect caption = areaOf(addCaption);
        // The space on the left is compared with the space on the right. On a button from 400 to
        // 600, a caption from 470 to 530 leaves 70 on both sides. Up and down the limit is twice
        // as wide, as letters don't fill the height of their line evenly.
        EXPECT_NEAR(caption.left - place.left, place.right - caption.right, nearly) << name;
        EXPECT_NEAR(caption.top - place.top, place.bottom - caption.bottom, 2 * nearly) << name;
        toolkit.root().removeWindow(&button);
    }
}

TEST_F(WidgetLooksTest, ACheckBoxShowsItsTickBesideItsCaption)
{
    CheckBox box(CheckBox::big);
    box.setText("Music");
    show(box);
    const ClipRect tick = areaOf([&] { box.setSelected(true); });
    // Taking the caption away shows the same area as adding it would. The tick is already there by
    // now and doesn't change, so it isn't part of this.
    const ClipRect caption = areaOf([&] { box.setText(""); });
    // If nothing changes, the area has no width and this fails.
    EXPECT_LT(tick.left, tick.right) << "it has no tick";
    EXPECT_LT(caption.left, caption.right) << "it has no caption";
    EXPECT_GT(caption.left, tick.right - nearly) << "the caption covers the tick";
}

TEST_F(WidgetLooksTest, AMenuShowsWhatIsChecked)
{
    MenuButton entry;
    entry.setText("Show grid");
    show(entry);
    EXPECT_TRUE(isSeen([&] { entry.setChecked(true); }));
}

TEST_F(WidgetLooksTest, LabelsAndPicturesHaveTheirColourAndFade)
{
    Label label;
    label.setText("Time");
    show(label);
    EXPECT_TRUE(isSeen([&] { label.setColour(1, 0, 0, 1); })) << "a label isn't red";
    // The label is red by now, so this compares strong red with faint red.
    EXPECT_TRUE(isSeen([&] { label.setOpacitySelf(0.3); })) << "a label doesn't fade";
    Graphic graphic;
    graphic.setCellPair(ImageMaps::instance().getPair("gui_checkbox_up_big"));
    show(graphic);
    EXPECT_TRUE(isSeen([&] { graphic.setColour(1, 0, 0, 1); })) << "a picture isn't red";
    EXPECT_TRUE(isSeen([&] { graphic.setOpacitySelf(0.3); })) << "a picture doesn't fade";
}

TEST_F(WidgetLooksTest, AShadowLiesBehindItsLetters)
{
    constexpr support::Pixel white = {255, 255, 255, 255};
    Label label;
    label.setText("Welcome");
    label.setColour(1, 1, 1, 1);
    show(label);
    // Only pixels of pure white are counted, which leaves out the smoothed edges of the letters.
    // They serve as a measure of the letters without the shadow.
    const auto letters = std::ranges::count(toolkit.lookOf(label), white);
    EXPECT_GT(letters, 0) << "its letters aren't seen";
    EXPECT_TRUE(isSeen([&] {
        label.setShadow(true, 1, 1);
        label.setShadowColour(1, 0, 0, 1);
    })) << "the shadow isn't seen";
    // A red shadow drawn over the letters would turn some of their white pixels red, so the count
    // has to stay exactly the same.
    EXPECT_EQ(std::ranges::count(toolkit.lookOf(label), white), letters)
        << "the shadow covers the letters";
}

TEST_F(WidgetLooksTest, TheCursorStandsBehindWhatWasTyped)
{
    TextInput input;
    show(input, 200);
    const ClipRect text = areaOf([&] { input.setText("Finn"); });
    input.moveCursorToEnd();
    // Activating the input is the one change here, so the area is that of the cursor. Both of its
    // edges must be near the end of the text, which also keeps it narrow. A cursor at the start
    // would fail on the left edge.
    const ClipRect cursor = areaOf([&] { input.setActive(true); });
    EXPECT_NEAR(cursor.left, text.right, nearly) << "it isn't at the end of the text";
    EXPECT_NEAR(cursor.right, text.right, nearly) << "it isn't at the end of the text";
}

TEST_F(WidgetLooksTest, ASelectedRowIsMarkedAndCanStillBeRead)
{
    ListBox list;
    list.addColumn(0, 100, Window::alignLeft);
    list.addColumn(100, 240, Window::alignLeft);
    list.addItem("level", "37");
    show(list, 240, 130);
    EXPECT_TRUE(isSeen([&] { list.setSelected(0); })) << "it isn't marked";
    // The list is filled again and the same row is selected, so the mark is the same before and
    // after. Just the 7 turns into an 8, and the difference is seen only if the number shows
    // through the mark.
    EXPECT_TRUE(isSeen([&] {
        list.clear();
        list.addItem("level", "38");
        list.setSelected(0);
    })) << "the number in it can't be read";
}

TEST_F(WidgetLooksTest, ASelectedPictureIsMarkedAndStillSeen)
{
    GraphicListBox grid;
    const auto fill = [&](const char* picture) {
        const ImageMapCellPair& pair = *ImageMaps::instance().getPair(picture);
        grid.clear();
        grid.addItem({pair.imageMap, pair.cell});
    };
    fill("gui_checkbox_up_big");
    // Nothing is selected when the grid is first shown, so that the mark is what changes below.
    grid.setSelected(-1);
    show(grid, 200, 230);
    EXPECT_TRUE(isSeen([&] { grid.setSelected(0); })) << "it isn't marked";
    // The mark is set again after the new picture, so the pictures are compared with both of them
    // marked.
    EXPECT_TRUE(isSeen([&] {
        fill("gui_up_scroll_up");
        grid.setSelected(0);
    })) << "the mark hides it";
}

TEST_F(WidgetLooksTest, ListsAndTextBoxesAlignTheirTexts)
{
    for (const int align : {Window::alignLeft, Window::alignCentre, Window::alignRight}) {
        ListBox list;
        list.addColumn(0, 240, align);
        TextBox box(align, Window::alignTop);
        // The widgets are empty when shown and get their text afterwards, so the area that changes
        // is that of the letters. The two share the checks below although they add their texts in
        // different ways.
        const std::pair<Window&, std::function<void()>> widgets[] = {
            {list, [&] { list.addItem("37"); }}, {box, [&] { box.setText("37"); }}};
        for (const auto& [widget, addText] : widgets) {
            show(widget, 240, 130);
            const ClipRect text = areaOf(addText);
            // Both are distances from the text to the edge of its widget. In a widget from 400 to
            // 640, a text from 510 to 530 leaves 110 on either side and is in the middle.
            const int left = text.left - widget.getLeft();
            const int right = widget.getRight() - text.right;
            SCOPED_TRACE(&widget == &box ? "a text box" : "a list");
            if (align == Window::alignLeft) {
                EXPECT_NEAR(left, 0, nearly) << "the text isn't at the left edge";
            } else if (align == Window::alignRight) {
                EXPECT_NEAR(right, 0, nearly) << "the text isn't at the right edge";
            } else {
                EXPECT_NEAR(left, right, nearly) << "the text isn't in the middle";
            }
        }
    }
}

TEST_F(WidgetLooksTest, ATextCanStandInTheMiddleOfItsBox)
{
    TextBox box(Window::alignCentre, Window::alignCentre);
    show(box, 240, 130);
    const ClipRect text = areaOf([&] { box.setText("one"); });
    EXPECT_NEAR(text.left - box.getLeft(), box.getRight() - text.right, nearly);
    // The same comparison upwards and downwards, within the height of 130.
    EXPECT_NEAR(text.top - box.getTop(), box.getBottom() - text.bottom, nearly);
}

TEST_F(WidgetLooksTest, ASlidersKnobStandsOnItsTrack)
{
    for (const int type : {Slider::small, Slider::big}) {
        Slider slider(type);
        slider.setSliderValue(0);
        show(slider, 260);
        // The knob leaves the low end and appears at the high one, so one area holds both places.
        // Its left edge belongs to the knob at 0 and its right edge to the knob at 1.
        const ClipRect bothEnds = areaOf([&] { slider.setSliderValue(1); });
        SCOPED_TRACE(type == Slider::small ? "an editor's slider" : "a slider of the options");
        EXPECT_NEAR(bothEnds.left, slider.getLeft(), nearly);
        EXPECT_NEAR(bothEnds.right, slider.getRight(), nearly);
        // A knob that sits evenly on its track leaves the same space above and below.
        EXPECT_NEAR(bothEnds.top - slider.getTop(), slider.getBottom() - bothEnds.bottom,
                    2 * nearly)
            << "it is above or below the track";

        const int y = (slider.getTop() + slider.getBottom()) / 2;
        const auto lookOfTrack = [&](double value) { // between its ends
            slider.setSliderValue(value);
            toolkit.step(2);
            toolkit.draw();
            // A row one pixel high through the middle of the slider, without 50 pixels at each
            // end. For a slider from 400 to 660 that is 450 to 610. The knob at 0 stands at the
            // left end and the knob at 0.5 in the middle of the row, so the two rows differ unless
            // the track is drawn over the knob.
            return toolkit.pixelsIn({slider.getLeft() + 50, y, slider.getRight() - 50, y + 1});
        };
        EXPECT_FALSE(lookOfTrack(0) == lookOfTrack(0.5)) << "the track hides the knob";
    }
}

TEST_F(WidgetLooksTest, ASliderHasItsWordsAtItsEnds)
{
    Slider slider(Slider::big);
    show(slider, 260);
    const ClipRect low = areaOf([&] { slider.setLowHighTextLabels("low", ""); });
    // The low word is given again unchanged, so only the high one is new and its area is measured
    // alone.
    const ClipRect high = areaOf([&] { slider.setLowHighTextLabels("low", "high"); });
    EXPECT_NEAR(low.left, slider.getLeft(), nearly) << "the word for the low end";
    EXPECT_NEAR(high.right, slider.getRight(), nearly) << "the word for the high end";
}

// The bar of pictures shows how far a player has grown.
TEST_F(WidgetLooksTest, AProgressBarFillsFromTheLeft)
{
    ProgressBar plain;
    GraphicProgressBar pictures("gui_small_slider_left", "gui_small_slider_middle",
                                "gui_small_slider_right", "gui_small_button_up_left",
                                "gui_small_button_up_fill", "gui_small_button_up_right", 6, 10, -6);
    // The plain bar and the one made of pictures are handled through the same base, so both must
    // keep the same proportions.
    for (ProgressBar* bar : std::initializer_list<ProgressBar*>{&plain, &pictures}) {
        SCOPED_TRACE(bar == &plain ? "the plain bar" : "the bar of pictures");
        show(*bar, 200, 36);
        bar->setActualDisplayRatioFull(0);
        // The bar is empty before, so the area is the filled part. For a bar from 400 to 600 it
        // should reach from 400 to 500.
        const ClipRect half = areaOf([&] { bar->setActualDisplayRatioFull(0.5); });
        EXPECT_NEAR(half.left, bar->getLeft(), nearly) << "it doesn't begin at the left";
        EXPECT_NEAR(half.right, (bar->getLeft() + bar->getRight()) / 2, nearly)
            << "a half isn't in the middle";
        toolkit.root().removeWindow(bar);
    }
}

TEST_F(WidgetLooksTest, ATitleIsSeenInCapitals)
{
    for (const int type : {FancyWindow::small, FancyWindow::big}) {
        FancyWindow window(type, false, "");
        window.setTitle("SOUND");
        show(window, 300, 200);
        // This leaves "OPTIONS" in place. The check after it writes the same word in small letters
        // and expects no difference at all above the limit, which holds only if the title is
        // turned into capitals.
        EXPECT_TRUE(isSeen([&] { window.setTitle("OPTIONS"); })) << "it isn't seen";
        EXPECT_FALSE(isSeen([&] { window.setTitle("Options"); })) << "it has small letters";
    }
}

TEST_F(WidgetLooksTest, ATitleStandsInTheMiddleOfTheTop)
{
    for (const int type : {FancyWindow::small, FancyWindow::big}) {
        FancyWindow window(type, false, "");
        // The window has a title from the start, so that the change below is one of letters. The
        // single narrow letter lies within the longer word and doesn't widen the area.
        window.setTitle("I");
        show(window, 440, 300);
        const ClipRect title = areaOf([&] { window.setTitle("Sharks"); });
        SCOPED_TRACE(type == FancyWindow::small ? "an editor's frame" : "the game's frame");
        EXPECT_NEAR(title.left - window.getLeft(), window.getRight() - title.right, nearly)
            << "it is too far left or right";
        EXPECT_GT(title.top, window.getTop()) << "it sticks out above";
        // The title has to stay within the top 100 of the window's 300 pixels.
        EXPECT_LT(title.bottom, window.getTop() + 100) << "it is too low";
    }
}

TEST_F(WidgetLooksTest, ATitleStandsAboveTheLineBelowIt)
{
    for (const char* title : {"Sharks", "Let sleeping sharks lie"}) { // in one line and in two
        FancyWindow window(FancyWindow::big, false, "");
        show(window, 440, 300);
        // The window has no title before, so the line that belongs to a title appears together
        // with it and is the lowest part of the area.
        const ClipRect titleAndLine = areaOf([&] { window.setTitle(title); });
        // The position counts from the top of the window. It is read after the title is set, since
        // a title in two lines may need the line further down.
        const int line = window.getTop() + window.getTitleLinePosY();
        EXPECT_NEAR(titleAndLine.bottom, line, nearly) << title << " goes on below the line";
        EXPECT_GT(titleAndLine.top, window.getTop()) << title << " sticks out above";
    }
}

TEST_F(WidgetLooksTest, AFrameStandsAtTheEdgesOfItsWindow)
{
    FancyWindow small(FancyWindow::small, false, "");
    FancyWindow big(FancyWindow::big, false, "");
    GroupBox plainPanel;
    GraphicGroupBox yellowPanel(0);
    GraphicGroupBox bluePanel(1);
    const std::pair<const char*, Window&> frames[] = {{"a small window", small},
                                                      {"a big window", big},
                                                      {"a plain panel", plainPanel},
                                                      {"a yellow panel", yellowPanel},
                                                      {"a blue panel", bluePanel}};
    for (const auto& [name, window] : frames) {
        show(window, 200, 150);
        const ClipRect place = screenRect(window);
        // Hiding the window changes all that it drew, so the area ends at the outermost pixels of
        // the frame. A frame that is too small, or a shadow that reaches more than a few pixels
        // out, moves an edge away from the window's.
        const ClipRect frame = areaOf([&] { window.setVisible(false); });
        SCOPED_TRACE(name);
        EXPECT_NEAR(frame.left, place.left, nearly);
        EXPECT_NEAR(frame.top, place.top, nearly);
        EXPECT_NEAR(frame.right, place.right, nearly);
        EXPECT_NEAR(frame.bottom, place.bottom, nearly);
    }
}

TEST_F(WidgetLooksTest, OnlyAWindowWithABackgroundHidesWhatIsBehindIt)
{
    FancyWindow window(FancyWindow::big, false, "");
    show(window, 300, 200);
    const auto background = toolkit.draw().pixel(0, 0);
    // The window covers 400 to 700 and 300 to 500, so this is its centre, away from the frame. The
    // corner used for the background lies outside it.
    const auto inside = [&] { return toolkit.draw().pixel(550, 400); };
    EXPECT_NE(inside(), background);
    window.setFillBackground(false);
    toolkit.step();
    // This is exact, since without its own background the window must leave the pixel behind it
    // untouched.
    EXPECT_EQ(inside(), background);
}

// Tips and the map of levels show their pictures like this.
TEST_F(WidgetLooksTest, AChunkedPictureStretchesAndFades)
{
    ChunkedImageWindow picture;
    picture.setNonChunkedName("game/built/graphics/", "main_page_iphone40");
    picture.loadChunkedImage();
    show(picture);
    // The picture is first shown in its own size, so a stretch that has no effect leaves the
    // screen as it was.
    EXPECT_TRUE(isSeen([&] { picture.setStretchSize(200, 120); })) << "it keeps its size";
    EXPECT_TRUE(isSeen([&] { picture.setOpacitySelf(0.3); })) << "it keeps its strength";
}
