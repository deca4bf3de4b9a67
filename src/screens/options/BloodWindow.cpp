/*
 * Edits two stored settings through a check box and a slider. Each time the window appears, both
 * are loaded from Options, so choices left without OK are forgotten. OK writes them back and
 * closes.
 */
#include "screens/options/BloodWindow.h"

#include "gui/Palette.h"
#include "gui/ScreenNames.h"
#include "gui/buttons/CheckBox.h"
#include "gui/widgets/Label.h"
#include "gui/widgets/Slider.h"
#include "profile/Options.h"

using namespace BGUI;

BloodWindow::BloodWindow() : OptionsSubWindow(ScreenName::bloodWindow, "bloodwindow", 400, 430)
{
    addOkButton(Placement::bottom(30), 200);
    bloodCheckBox =
        &addCheckBox(*this, "bloodcheckbox", Placement::topLeft(30, 70), "bloodcheckboxtip");
    amountSlider = &addBoxedSlider(170, "bloodlow", "bloodhigh");
    amountHeading = &addLabel(localText("bloodslider"), Placement::top(146));
}

void BloodWindow::messageBecomeVisible()
{
    bloodCheckBox->setSelected(Options::instance().isBloodOn());
    amountSlider->setSliderValue(Options::instance().getBloodAmount());
}

// Derives the slider's state from the check box on every update, so it is right after a click and
// after loading alike.
void BloodWindow::updateSelf()
{
    OptionsSubWindow::updateSelf();
    if (bloodCheckBox->getSelected()) {
        amountSlider->enable();
        amountHeading->setColour(Palette::textColourR, Palette::textColourG, Palette::textColourB,
                                 Palette::textColourA);
    } else {
        amountSlider->disable();
        amountHeading->setColour(0, 0, 0, 0.35);
    }
}

void BloodWindow::okAction()
{
    // The amount is stored even with blood off, so it returns when blood is turned on again.
    Options::instance().setBloodOn(bloodCheckBox->getSelected());
    Options::instance().setBloodAmount(amountSlider->getSliderValue());
    closeSubWindow();
}
