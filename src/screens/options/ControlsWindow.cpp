/*
 * Builds one tab and one page for each control method and keeps the two lists in step, so that the
 * index of the selected tab finds its page. Selecting a tab shows its page and loads the widgets
 * there from Options; OK writes the selected page back. All pages lie at the same place, so just
 * one may be visible. Drawing also depends on the selected tab, for the bridge to the page and for
 * the separator lines.
 */
#include "screens/options/ControlsWindow.h"

#include "core/math/Angles.h"
#include "graphics/images/ImageMaps.h"
#include "gui/ScreenNames.h"
#include "gui/buttons/CheckBox.h"
#include "gui/buttons/TextButton.h"
#include "gui/buttons/ToggleButtonGroup.h"
#include "gui/input/Input.h"
#include "gui/scrolling/TextBox.h"
#include "gui/widgets/GraphicGroupBox.h"
#include "gui/widgets/Label.h"
#include "gui/widgets/Slider.h"
#include "gui/widgets/WidgetDrawing.h"
#include "profile/Options.h"

#include <algorithm>

using namespace BGUI;

namespace {

constexpr Placement pagePlace = Placement::topLeft(282, 70);
constexpr int pageWidth = 488;
constexpr int pageHeight = 406;

// The way the player holds the device now becomes the way to stand still.
void calibrateTilt()
{
    const Input& input = Input::instance();
    // Goes into Options as soon as the button is used, not on OK, so leaving the window another
    // way keeps the new angle.
    Options::instance().setTiltCalibrationAngle(aTan2Deg(-input.accelZ, input.accelX) - 90);
}

}

// The tab group must exist before the setup calls, because addPage adds to it. Their order gives
// the indices: tilt 0, tap 1, joystick 2, trackpad 3. On an iPad tilt is left out and the others
// move down by one, so don't use fixed indices.
ControlsWindow::ControlsWindow()
    : OptionsSubWindow(ScreenName::controlsWindow, "controlswindowtitle", 800, 600)
{
    addOkButton(Placement::bottomRight(30, 30), 200);
    tabs = &add<ToggleButtonGroup>(Placement::topLeft(30, 70));
    tabs->setListener(this);
    contentBox = &add<GraphicGroupBox>(pagePlace, 0);
    contentBox->setPixSize(pageWidth, pageHeight);

    if (!Options::isIPad())
        setupTilt();
    setupTap();
    setupJoystick();
    setupTrackpad();
}

// Adds the tab and the page together, which keeps their indices equal. The result refers to an
// element of a vector, and the next call may move the elements, so a caller must finish with it
// before another page is added.
ControlsWindow::Page& ControlsWindow::addPage(int controlMethod, const std::string& tabKey,
                                              const std::string& textKey,
                                              std::vector<int> separators)
{
    // The count is read before the new button is added, so the tabs stand at 0, 90, 180 and 270.
    addChoice(*tabs, tabKey, 0, 90 * tabs->getNumButtons(), 240);
    Window& window = add<Window>(pagePlace);
    window.setPixSize(pageWidth, pageHeight);

    Page& page = pages.emplace_back(Page{controlMethod, &window, std::move(separators)});
    const bool isTouch = controlMethod == Options::touch; // it has space for large letters
    TextBox& text = addPageText(page, textKey, Placement::top(isTouch ? 8 : 0), pageWidth - 40, 90);
    if (isTouch)
        text.setFont(FontSlot::normal);
    return page;
}

TextBox& ControlsWindow::addPageText(Page& page, const std::string& key, Placement place, int width,
                                     int height)
{
    TextBox& text = addText(localText(key), place, width, height);
    // addText takes no parent, so the box is added here to the page's window, whose visibility
    // setSelectedControl switches.
    page.window->addWindow(&text);
    text.setFont(FontSlot::smaller);
    text.setVerticalSpacing(2);
    text.setNeverContains(true);
    return text;
}

// Adds the heading, slider and attract box that three of the pages share, and fills in the page's
// two pointers. The slider and its end labels follow from top: with 200 they stand at 222 and 239.
// The check box has a place of its own.
void ControlsWindow::addTuning(Page& page, int top, int checkBoxTop, const std::string& headingKey,
                               const std::string& lowKey, const std::string& highKey)
{
    const auto addEndLabel = [&](const std::string& key, Placement place) {
        auto& label = addTo<Label>(*page.window, place);
        label.setText(localText(key));
        label.setFont(FontSlot::smaller);
    };

    addTo<Label>(*page.window, Placement::top(top)).setText(localText(headingKey));
    addEndLabel(lowKey, Placement::topLeft(24, top + 39));
    addEndLabel(highKey, Placement::topRight(24, top + 39));
    page.slider = &addTo<Slider>(*page.window, Placement::top(top + 22), Slider::big);
    page.slider->setPixWidth(pageWidth - 40);
    page.attract = &addCheckBox(*page.window, "autoattractcheckbox",
                                Placement::topLeft(20, checkBoxTop), "autoattractcheckboxtip");
}

void ControlsWindow::setupTilt()
{
    // Separators count from the top of the whole window, but widgets from the top of the page, 70
    // pixels lower. The line at 146 is thus at 76 in the page, above the button at 90; 260 and 388
    // become 190 and 318, just above the heading at 200 and the check box at 328. Move both
    // together.
    Page& page = addPage(Options::accelerometer, "tilttaboptions", "tiltoptions", {146, 260, 388});
    page.window->addWindow(
        &addButton("calibratebutton", Placement::topLeft(20, 90), 200, calibrateTilt));
    addPageText(page, "calibratetext", Placement::topLeft(220, 70), pageWidth - 240, 120);
    addTuning(page, 200, 328, "sensitivityoptions", "lowsensitivity", "highsensitivity");
}

void ControlsWindow::setupTap()
{
    // Without addTuning the slider and attract pointers stay null, which the code that loads and
    // stores settings has to respect.
    addPage(Options::touch, "taptaboptions", "touchoptions", {});
}

void ControlsWindow::setupJoystick()
{
    Page& page =
        addPage(Options::joystick, "joysticktaboptions", "joystickoptions", {152, 256, 380});
    floatFixed = &addTo<ToggleButtonGroup>(*page.window, Placement::topLeft(20, 90));
    floatFixed->setListener(this);
    floatingButton = &addChoice(*floatFixed, "floatingoptions", 0, 0, 200);
    fixedButton = &addChoice(*floatFixed, "fixedoptions", 204, 0, 200);
    addTuning(page, 194, 322, "joysticksizeoptions", "joysticksizesmall", "joysticksizelarge");
}

void ControlsWindow::setupTrackpad()
{
    Page& page = addPage(Options::trackpad, "trackpadtaboptions", "trackpadoptions", {150, 276});
    addTuning(page, 90, 218, "sensitivityoptions", "lowsensitivity", "highsensitivity");
}

const ControlsWindow::Page& ControlsWindow::selectedPage() const
{
    // The index is not checked, so a tab must be selected before this is called.
    return pages[tabs->getSelectedIndex()];
}

// A control method that has no tab leaves the selection as it was.
void ControlsWindow::messageBecomeVisible()
{
    // The stored method may have no tab, as with tilt on an iPad; the search then ends at
    // pages.end().
    const auto page =
        std::ranges::find(pages, Options::instance().getControlMethod(), &Page::controlMethod);
    if (page != pages.end())
        tabs->setSelectedIndex(static_cast<int>(page - pages.begin()));
    // Called directly so that the stored settings are loaded even if the selected tab stays the
    // same.
    setSelectedControl();
}

void ControlsWindow::itemSelected(Window* widget, int)
{
    // Both button groups report to this window, and the pointer tells which one changed.
    if (widget == tabs)
        setSelectedControl();
    else if (widget == floatFixed)
        setSelectedFloatFixed();
}

// Shows the page of the selected tab with the stored settings.
void ControlsWindow::setSelectedControl()
{
    // Loads from Options on each change of tab, so edits made on a page without OK are lost when
    // the player visits another tab and returns.
    const Page& page = selectedPage();
    for (const Page& other : pages)
        other.window->setVisible(&other == &page);

    const Options& options = Options::instance();
    // Three pages have their own check box for this one setting, so each must be refreshed when it
    // is shown.
    if (page.attract)
        page.attract->setSelected(options.getAllowAttractToEdible());
    // Touch needs no case, since its page has no slider.
    switch (page.controlMethod) {
    case Options::accelerometer: // a stored 0 is the most sensitive
        page.slider->setSliderValue(1 - options.getTiltSensitivity());
        break;
    case Options::joystick:
        page.slider->setSliderValue(options.getJoystickSize());
        floatFixed->setSelectedButton(options.getJoystickFloating() ? floatingButton : fixedButton);
        setSelectedFloatFixed();
        break;
    case Options::trackpad:
        page.slider->setSliderValue(options.getTrackpadSensitivity());
        break;
    }
}

void ControlsWindow::setSelectedFloatFixed()
{
    const ImageMapCellPair* tick = ImageMaps::instance().getPair("buttoncheckbox");
    // Marks the choice with a tick as icon; a null pair takes the icon from the other button.
    for (TextButton* button : {floatingButton, fixedButton})
        button->setIconCellPair(button == floatFixed->getSelectedButton() ? tick : nullptr);
}

void ControlsWindow::okAction()
{
    const Page& page = selectedPage();
    Options& options = Options::instance();
    options.setControlMethod(page.controlMethod);
    if (page.attract)
        options.setAllowAttractToEdible(page.attract->getSelected());
    switch (page.controlMethod) {
    case Options::accelerometer:
        // Reverses the slider as loading does: a stored 0.25 is shown as 0.75 and comes back as
        // 0.25. Change both places or neither.
        options.setTiltSensitivity(1 - page.slider->getSliderValue());
        break;
    case Options::joystick:
        options.setJoystickSize(page.slider->getSliderValue());
        options.setJoystickFloating(floatFixed->getSelectedButton() == floatingButton);
        break;
    case Options::trackpad:
        options.setTrackpadSensitivity(page.slider->getSliderValue());
        break;
    }
    closeSubWindow();
}

// Joins the selected tab to its page, and draws the lines between the settings.
void ControlsWindow::drawBetweenWindowAndTransition()
{
    static const Colour dark("af9a00");
    static const Colour middle("bca800");
    static const Colour light("dfcc2c");

    // Dereferenced without a test, so drawing too relies on a selected tab.
    const Button& tab = *tabs->getSelectedButton();
    const int left = tab.getRight();
    const int right = contentBox->getLeft();
    const int y = (tab.getTop() + tab.getBottom()) / 2;
    // The bridge is a band of 20 pixels around the tab's middle, with edges of 2 pixels above and
    // below. For a tab from 100 to 180, y is 140 and the band runs from 130 to 150. The window's
    // opacity is applied so that the bridge fades along with it.
    fillRect({left, y - 10, right + 4, y + 10}, faded(middle, getOpacity()));
    fillRect({left, y - 12, right + 1, y - 10}, faded(dark, getOpacity()));
    fillRect({left, y + 10, right + 1, y + 12}, faded(light, getOpacity()));

    // The page spans 282 to 770 across the window, so a line from 284 to 767 stays just inside it.
    // The numbers are relative to the window and are moved to its position for drawing.
    for (const int line : selectedPage().separators)
        fillRect(moved({284, line, 767, line + 2}, getLeft(), getTop()), faded(dark, getOpacity()));
}
