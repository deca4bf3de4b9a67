/*
 * Lays out the options menu and connects its buttons to sub-windows, to the high scores and to the
 * way back. `fromWindow` decides where that way leads, the main menu or the paused game, so the
 * opener has to set it before the player leaves. The OK button starts the transition and then
 * saves. Joystick use passes from the options into a hidden checkbox when the window appears, and
 * back again on saving.
 */
#include "screens/options/OptionsWindow.h"

#include "graphics/text/Font.h"
#include "graphics/text/Fonts.h"
#include "gui/HandOver.h"
#include "gui/Manager.h"
#include "gui/ScreenNames.h"
#include "gui/buttons/CheckBox.h"
#include "gui/buttons/TextButton.h"
#include "gui/input/Input.h"
#include "gui/widgets/Label.h"
#include "host/Device.h"
#include "host/Log.h"
#include "profile/Difficulty.h"
#include "profile/Options.h"
#include "screens/ScoreEntry.h"
#include "screens/options/DifficultyWindow.h"

using namespace BGUI;

OptionsWindow::OptionsWindow() : Dialog(ScreenName::optionsWindow, 600, 560, undimmed)
{
    constexpr int width = 260;
    const auto left = [](int y) { return Placement::topLeft(30, y); };
    const auto right = [](int y) { return Placement::topRight(30, y); };
    // The inner lambda keeps only the pointer, so the characters of `name` must live as long as
    // the button.
    const auto opens = [this](const char* name) { return [this, name] { openSubWindow(name); }; };
    const auto leave = [this] {
        transitionOptionsToPrevious();
        saveOptions();
    };

    setTitle(localText("options"));
    addButton("ok", Placement::bottom(30), 200, leave, "previousscreen");
    // Difficulty has a handler of its own because its window must also be told where the options
    // were opened from.
    difficultyButton = &addButton(
        "difficultywindowbutton", left(70), width, [this] { openDifficulty(); }, "difficultytip");
    addButton("soundbutton", left(156), width, opens(ScreenName::soundWindow), "soundbuttontip");
    // The button stays in place but is disabled when the device gives no "moregames" setting.
    addButton("moregamesbutton", left(242), width, Manager::moreGamesButtonPressed)
        .setDisabled(host::device::setting("moregames").empty());
    addButton("controlsbutton", right(70), width, opens(ScreenName::controlsWindow),
              "controlsbuttontip");
    addButton("bloodbutton", right(156), width, opens(ScreenName::bloodWindow), "bloodbuttontip");
    addButton("gallery", right(242), width, opens(ScreenName::entityGallery), "gallerytip");
    gameCenterButton =
        &addButton("gcgamecenterbutton", right(328), width, opens(ScreenName::gameCenterWindow));

    addButton(
        "highscores", left(328), width, [this] { openHighScores(); }, "highscorestip")
        .setVisible(Options::isHighScoreAvailable());

    // These two have no use on this platform.
    addButton("displaybutton", left(70), width, opens(ScreenName::displayWindow),
              "displaybuttontip")
        .setVisible(false);
    // Though hidden, the box is still read by `saveOptions`. `messageBecomeVisible` fills it
    // first, so that saving keeps the stored joystick setting instead of overwriting it with the
    // box's initial state.
    gamePadCheckBox = &add<CheckBox>(Placement::topLeft(150, 90), CheckBox::small);
    gamePadCheckBox->setText("Gamepad");
    gamePadCheckBox->setVisible(false);

    Label& version =
        addLabel(localText("versionlabel", getVersionText()), Placement::bottomRight(30, 30));
    version.setFont(FontSlot::tiny);
    version.setColour(Palette::textColourR, Palette::textColourG, Palette::textColourB,
                      Palette::textColourA * 0.5);
}

std::string OptionsWindow::getVersionText()
{
    // If the key's short version were "x", the result would be "1.4.4.0.x.and64_r".
    return "1.4.4.0." + Options::instance().getCurrentKeyShortVersion() + ".and64_r";
}

void OptionsWindow::openDifficulty()
{
    // The cast gives null if no window came back or it has another type; then there is nothing to
    // pass `fromWindow` to.
    if (auto* window = dynamic_cast<DifficultyWindow*>(openSubWindow(ScreenName::difficultyWindow)))
        window->setFromWindow(fromWindow);
}

void OptionsWindow::openHighScores()
{
    if (auto* scores = findScreen<ScoreEntry>(ScreenName::highScoreStartWindow))
        scores->enterFrom(*this);
}

void OptionsWindow::transitionOptionsToPrevious()
{
    // The early return keeps the game and pause windows out of a return to the main menu.
    if (fromWindow == FromWindow::mainMenu) {
        handOver(*this, ScreenName::mainMenu,
                 {.secondOut = Transition::slideOut, .onTop = HandOver::next});
        return;
    }

    handOver(*this, ScreenName::gameWindow, {.onTop = HandOver::leaving});
    // The hand-over names only the game window, so the pause window is activated and faded in
    // separately. If it is not found, the game window is still handed over.
    if (Window* pauseWindow = findScreen(ScreenName::gamePaused)) {
        pauseWindow->setAlwaysActive(true);
        startTransition(*pauseWindow, Transition::colourIn, 0.5);
    }
}

void OptionsWindow::saveOptions()
{
    // The option is set before `saveSettings` so that the file receives the new value. The input
    // system then follows the option, even if writing failed.
    Options::instance().setJoystickOn(gamePadCheckBox->getSelected());
    saveSettings();
    if (Options::instance().isJoystickOn())
        Input::instance().enableJoysticks();
    else
        Input::instance().disableJoysticks();
}

void OptionsWindow::messageBecomeVisible()
{
    gamePadCheckBox->setSelected(Options::instance().isJoystickOn());
}

void OptionsWindow::updateSelf()
{
    // Checked at each update, so the button appears or goes when the sign-in state changes while
    // the menu is open.
    gameCenterButton->setVisible(Manager::instance().getGameCenterAuthenticated());
    Manager::instance().setFillBack();
    Dialog::updateSelf();
}

// The current difficulty is written on its button, below the caption.
void OptionsWindow::drawBetweenWindowAndTransition()
{
    Font& font = *Fonts::instance().getFont(FontSlot::smaller);
    // White at the window's own opacity, so the text fades together with the menu.
    font.setColour(1, 1, 1, getOpacity());
    // The text is centred between the button's sides, 54 below its top: a top at 100 gives 154.
    font.drawStringCentered(localText(difficultyToString(Options::instance().getDifficulty())),
                            difficultyButton->getLeft(), difficultyButton->getRight(),
                            difficultyButton->getTop() + 54);
}

void saveSettings()
{
    if (!Options::instance().writeXML())
        host::log(host::LogPriority::error, "screens", "the settings were not saved");
}
