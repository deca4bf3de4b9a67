/*
 * Builds modal windows out of widgets and runs their buttons' actions. addButton registers an
 * action through setAction, which makes the dialog the button's listener, and buttonReleased later
 * looks the action up by the button's address. A sub-window remembers its opener from
 * openSubWindow on; transitionFinished hides the opener once the sub-window has slid in, and
 * closeSubWindow shows it again.
 */
#include "gui/widgets/Dialog.h"

#include "core/text/StringTable.h"
#include "gui/HandOver.h"
#include "gui/Manager.h"
#include "gui/buttons/TextButton.h"
#include "gui/scrolling/TextBox.h"
#include "gui/widgets/Label.h"
#include "gui/widgets/WidgetDrawing.h"

#include <algorithm>

namespace BGUI {

void Placement::apply(Window& window) const
{
    window.setAlign(horizontal, vertical);
    window.setPixAlPos(x, y);
}

Dialog::Dialog(const std::string& name, int width, int height, double dimming)
    : FancyWindow(big, false, ""),
      dimming(dimming)
{
    setName(name);
    setPixSize(width, height);
    setAlign(alignCentre, alignCentre);
    setFullScreenContains(true);
    setVisible(false);
}

Dialog::~Dialog() = default;

Window* Dialog::openSubWindow(const std::string& name)
{
    Window* subWindow = handOver(*this, name, HandOver::opening(0.25));
    // The cast also gives null for a missing window and for one that is no Dialog; those get no
    // opener.
    if (auto* dialog = dynamic_cast<Dialog*>(subWindow))
        dialog->opener = this;
    return subWindow;
}

void Dialog::closeSubWindow()
{
    startTransition(*this, Transition::slideOut, 0.25, Transition::opacityOut);
    setAlwaysActive(false);
    // Taking the opener out means that a second call wakes nothing, and that a slide-in cut short
    // can't cover the opener afterwards. The cast holds because only openSubWindow sets an opener.
    if (auto* below = static_cast<Dialog*>(std::exchange(opener, nullptr).get())) {
        below->setAlwaysActive(true);
        below->setCoveredInfront(false);
    }
}

void Dialog::transitionFinished(bool isIn)
{
    if (isIn && opener)
        static_cast<Dialog*>(opener.get())->setCoveredInfront(true);
}

void Dialog::draw()
{
    if (covered)
        return;
    // The dimming fades with the dialog: 0.75 at half opacity gives 0.375. It comes first, or it
    // would darken the dialog too.
    if (dimming > 0)
        dimScreen(dimming * getOpacity());
    FancyWindow::draw();
}

void Dialog::buttonReleased(Button* button)
{
    // The first match wins, so a second action for the same button would never run.
    const auto found = std::ranges::find(actions, button, [](const auto& a) { return a.first; });
    if (found != actions.end() && found->second)
        found->second();
}

void Dialog::setAction(Button& button, std::function<void()> action)
{
    button.setListener(this);
    actions.emplace_back(&button, std::move(action));
}

TextButton& Dialog::addButton(const std::string& key, Placement place, int width,
                              std::function<void()> action, const std::string& tooltipKey)
{
    auto& button = add<TextButton>(place, TextButton::normal);
    button.setName(key);
    button.setText(localText(key));
    button.setPixWidth(width);
    if (!tooltipKey.empty())
        button.setTooltip(true, localText(tooltipKey));
    setAction(button, std::move(action));
    return button;
}

Label& Dialog::addLabel(const std::string& text, Placement place)
{
    auto& label = add<Label>(place);
    label.setText(text);
    return label;
}

TextBox& Dialog::addText(const std::string& text, Placement place, int width, int height)
{
    auto& box = add<TextBox>(place, alignCentre, alignCentre);
    box.setText(text);
    box.setPixSize(width, height);
    box.setBackColour(1, 1, 1, 0);
    return box;
}

void dimScreen(double opacity)
{
    fillRect({0, 0, Manager::getWidth(), Manager::getHeight()},
             faded(Colour(Palette::defaultOverlayR, Palette::defaultOverlayG,
                          Palette::defaultOverlayB, 1),
                   opacity));
}

std::string localText(const std::string& key, const std::string& first, const std::string& second)
{
    return StringTable::instance().getString(key, first, second);
}

}
