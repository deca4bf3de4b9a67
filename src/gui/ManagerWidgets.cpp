/*
 * Makes and owns the widgets that the toolkit itself provides: the tooltip, two frame rate labels,
 * a debug text box and three shared buttons. All but the tooltip are built hidden and added to the
 * root, which gets plain pointers while ownership stays here. The tooltip is updated and drawn by
 * separate calls from the manager's frame. updateTexts() belongs in every update, as it also
 * decides whether the debug box is seen.
 */
#include "gui/ManagerWidgets.h"

#include "core/text/StringTable.h"
#include "core/text/Text.h"
#include "gui/buttons/TextButton.h"
#include "gui/scrolling/TextBox.h"
#include "gui/widgets/Label.h"
#include "gui/widgets/Tooltip.h"

namespace BGUI {

namespace {

// A line of red text above the bottom right corner.
std::unique_ptr<Label> makeFramerateLabel(Window& root, int aboveBottom)
{
    auto label = std::make_unique<Label>();
    label->setPixAlPos(10, aboveBottom);
    label->setAlign(Window::alignRight, Window::alignBottom);
    label->setColour(1, 0, 0, 1);
    label->setFont(FontSlot::menu);
    label->setAlwaysOnTop(true);
    label->setNeverContains(true);
    label->setVisible(false);
    root.addWindow(label.get());
    return label;
}

std::unique_ptr<TextBox> makeDebugInfoBox(Window& root)
{
    auto box = std::make_unique<TextBox>(Window::alignLeft, Window::alignTop);
    box->setUseVirtCoordPos(true, true);
    // The root's virtual size is 1 by 1, so the numbers below are shares of the screen: on 1000 by
    // 500 pixels the box is 500 wide and 100 high.
    box->setUseVirtCoordDim(true, true);
    box->setAlign(Window::alignCentre, Window::alignBottom);
    box->setVirtAlPosY(0.1);
    box->setVirtSize(0.5, 0.2);
    box->setFont(FontSlot::menu);
    box->setAlwaysOnTop(true);
    box->setVisible(false);
    root.addWindow(box.get());
    return box;
}

std::unique_ptr<TextButton> makeButton(Window& root, const char* caption, int width)
{
    auto button = std::make_unique<TextButton>(TextButton::small);
    button->setPixWidth(width);
    // `caption` is a key of the string table, looked up only once. Placing and showing the button
    // is left to its user.
    button->setText(StringTable::instance().getString(caption));
    button->setAlwaysOnTop(true);
    button->setVisible(false);
    root.addWindow(button.get());
    return button;
}

}

ManagerWidgets::ManagerWidgets(Window& root)
    : tooltip(std::make_unique<Tooltip>()),
      updateFramerateLabel(makeFramerateLabel(root, 30)),
      drawFramerateLabel(makeFramerateLabel(root, 10)),
      debugInfoBox(makeDebugInfoBox(root)),
      okButton(makeButton(root, "ok", 110)),
      yesButton(makeButton(root, "yes", 160)),
      noButton(makeButton(root, "no", 160))
{}

// Defined where the widget types are complete, as the unique pointers need them to delete the
// widgets.
ManagerWidgets::~ManagerWidgets() = default;

void ManagerWidgets::updateTooltip()
{
    tooltip->update();
}

void ManagerWidgets::updateTexts(double updateFramerate, double drawFramerate)
{
    if (updateFramerateLabel->isVisible())
        updateFramerateLabel->setText("Update: " + doubleToString(updateFramerate));
    if (drawFramerateLabel->isVisible())
        drawFramerateLabel->setText("Draw: " + doubleToString(drawFramerate));
    // The box follows its text: setting a text shows it and clearing the text hides it, whatever
    // setVisible() was told in between.
    debugInfoBox->setVisible(!debugInfoBox->getText().empty());
}

void ManagerWidgets::drawTooltip()
{
    tooltip->draw();
}

void ManagerWidgets::toggleShowFramerate()
{
    // The first label decides for both, so they stay in step. Their texts are filled in by the
    // next updateTexts().
    const bool show = !updateFramerateLabel->isVisible();
    updateFramerateLabel->setVisible(show);
    drawFramerateLabel->setVisible(show);
}

}
