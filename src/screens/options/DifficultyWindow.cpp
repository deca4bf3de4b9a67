/*
 * Offers the difficulties as a column of buttons, selects the stored one whenever the window
 * appears, and stores the choice on OK.
 */
#include "screens/options/DifficultyWindow.h"

#include "gui/ScreenNames.h"
#include "gui/buttons/TextButton.h"
#include "gui/buttons/ToggleButtonGroup.h"
#include "gui/widgets/GraphicGroupBox.h"
#include "play/GameWindow.h"
#include "profile/Difficulty.h"
#include "profile/Options.h"

using namespace BGUI;

DifficultyWindow::DifficultyWindow()
    : OptionsSubWindow(ScreenName::difficultyWindow, "difficultywindowtitle", 360, 640)
{
    addOkButton(Placement::bottom(30), 300);
    auto& box = add<GraphicGroupBox>(Placement::top(70), 0);
    box.setPixSize(264, 450);
    difficulties = &addTo<ToggleButtonGroup>(box, Placement::top(0));
    // Adding the buttons in numeric order makes index and difficulty equal, which loading and
    // storing both rely on. They stand 86 pixels apart: 10, 96, 182 and so on.
    for (int difficulty = 0; difficulty < numDifficulties; ++difficulty) {
        const std::string key = difficultyToString(difficulty);
        addChoice(*difficulties, key, 0, 10 + 86 * difficulty, 240)
            .setTooltip(true, localText(key + "buttontip"));
    }
}

void DifficultyWindow::messageBecomeVisible()
{
    difficulties->setSelectedButton(difficulties->getButton(Options::instance().getDifficulty()));
}

void DifficultyWindow::okAction()
{
    const int difficulty = difficulties->getSelectedIndex();
    Options::instance().setDifficulty(difficulty);

    // The game is looked up only when the window was opened from the pause window. Without a game,
    // or with its difficulty unchanged, no notice is needed.
    const auto* play = fromWindow == FromWindow::pauseWindow ? GameWindow::find() : nullptr;
    if (play && play->getDifficulty() != difficulty)
        closeAfterNotice("difficultychange");
    else
        closeSubWindow();
}
