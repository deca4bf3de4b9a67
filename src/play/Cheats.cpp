/*
 * Watches the characters typed for the developer code, which switches developer mode on or off.
 * While the mode is on, Tab with a digit changes a developer switch and the grave key opens or
 * closes the console prompt.
 */
#include "play/Cheats.h"

#include "gui/Manager.h"
#include "gui/input/DEvent.h"
#include "gui/input/Input.h"
#include "platform/KInput.h"
#include "profile/Options.h"

namespace {

constexpr int screenSizeDigit = 6;
constexpr int numScreenSizes = 9; // "off" is one of them

struct DigitSwitch {
    int digit;
    bool DeveloperSwitches::* flag;
};
constexpr DigitSwitch digitSwitches[] = {
    {2, &DeveloperSwitches::showCollisionInfo}, {3, &DeveloperSwitches::showPaths},
    {4, &DeveloperSwitches::showLayerGrids},    {7, &DeveloperSwitches::showWorldMapPos},
    {8, &DeveloperSwitches::showLoadPosition},  {9, &DeveloperSwitches::showWaterInfo},
    {0, &DeveloperSwitches::showAmbientSound},
};

void switchByDigit(int digit)
{
    // This digit steps through values 0 to 8 and back to 0, so it can't be in the table of on-off
    // flags.
    if (digit == screenSizeDigit)
        developerSwitches.simulatedScreenSize =
            (developerSwitches.simulatedScreenSize + 1) % numScreenSizes;
    for (const DigitSwitch& entry : digitSwitches) {
        if (entry.digit == digit)
            developerSwitches.*entry.flag = !(developerSwitches.*entry.flag);
    }
}

}

void Cheats::messageCallback(BGUI::DEvent& event)
{
    if (event.type == BGUI::DEvent::characterTyped)
        characterTyped(event.character);
    else if (event.type == BGUI::DEvent::keyPressed && developerMode)
        developerKeyPressed(event.key);
}

void Cheats::characterTyped(char character)
{
    const std::string& code = Options::instance().getDeveloperCode();
    // An empty code disables the feature. Characters outside the range are skipped and don't
    // interrupt a code being typed.
    if (code.empty() || character < '0' || character > 'z')
        return;

    typedCharacters += character;
    // Keeps only as many of the latest characters as the code has, so wrong ones before it do no
    // harm.
    if (typedCharacters.size() > code.size())
        typedCharacters.erase(0, typedCharacters.size() - code.size());
    if (typedCharacters == code) {
        developerMode = !developerMode;
        // Otherwise a code of equal characters would match again at the next one.
        typedCharacters.clear();
    }
}

void Cheats::developerKeyPressed(int key)
{
    if (BGUI::Input::instance().isDown(keyTab))
        switchByDigit(key - keyDigit0);

    if (key == BGUI::Input::graveKey) {
        BGUI::Manager& manager = BGUI::Manager::instance();
        manager.setConsolePromptOpen(!manager.getConsolePromptOpen());
        typedCharacters.clear();
    }
}
