/*
 * Builds what the options sub-windows share: a titled dialog, an OK button that runs the
 * subclass's `okAction`, and controls whose texts are looked up by key. `okAction` can close the
 * window directly or through `closeAfterNotice`, which leaves it open until `updateSelf` sees that
 * the notice was confirmed.
 */
#include "screens/options/OptionsSubWindow.h"

#include "gui/buttons/CheckBox.h"
#include "gui/buttons/TextButton.h"
#include "gui/buttons/ToggleButtonGroup.h"
#include "gui/widgets/GraphicGroupBox.h"
#include "gui/widgets/Slider.h"
#include "screens/options/NotifyOkWindow.h"

using namespace BGUI;

OptionsSubWindow::OptionsSubWindow(const std::string& name, const std::string& titleKey, int width,
                                   int height)
    : Dialog(name, width, height, blackedOut)
{
    setTitle(localText(titleKey));
    setForceAllSides(true);
}

void OptionsSubWindow::addOkButton(Placement place, int width)
{
    addButton("ok", place, width, [this] { okAction(); }, "returntooptions");
}

CheckBox& OptionsSubWindow::addCheckBox(Window& holder, const std::string& key, Placement place,
                                        const std::string& tooltipKey)
{
    auto& box = addTo<CheckBox>(holder, place, CheckBox::big);
    box.setName(key);
    box.setText(localText(key));
    if (!tooltipKey.empty())
        box.setTooltip(true, localText(tooltipKey));
    return box;
}

Slider& OptionsSubWindow::addBoxedSlider(int top, const std::string& lowKey,
                                         const std::string& highKey)
{
    // The slider goes 4 pixels below the box's top edge: a `top` of 100 puts it at 104.
    add<GraphicGroupBox>(Placement::top(top), 0).setPixSize(340, 100);
    auto& slider = add<Slider>(Placement::topLeft(36, top + 4), Slider::big);
    slider.setPixWidth(328);
    slider.setLowHighTextLabels(localText(lowKey), localText(highKey));
    return slider;
}

TextButton& OptionsSubWindow::addChoice(ToggleButtonGroup& group, const std::string& key, int x,
                                        int y, int width)
{
    auto button = std::make_unique<TextButton>(TextButton::normal);
    // Taken before the move, because `button` is null once the group has received it.
    TextButton& choice = *button;
    choice.setName(key);
    choice.setText(localText(key));
    choice.setPixAlPos(x, y);
    choice.setPixWidth(width);
    group.addButton(std::move(button));
    group.setFitSize();
    return choice;
}

void OptionsSubWindow::closeAfterNotice(const std::string& key)
{
    // One notice serves all later calls. It clears its pressed state whenever it becomes visible,
    // so an earlier press cannot confirm a new text.
    if (!notice)
        notice = &add<NotifyOkWindow>({0, 0, alignCentre, alignCentre});
    notice->setLabelText(localText(key));
    notice->setVisible(true);
}

void OptionsSubWindow::updateSelf()
{
    Dialog::updateSelf();
    // The press stays recorded after the notice is hidden. Without the visibility test, later
    // updates would close this window again.
    if (notice && notice->isVisible() && notice->isOkPressed()) {
        notice->setVisible(false);
        closeSubWindow();
    }
}
