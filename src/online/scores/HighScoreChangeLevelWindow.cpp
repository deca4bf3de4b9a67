/*
 * Lists the scoreboards of the current difficulty and translates the chosen row back to an index
 * of `HighScoreLevels`. `initVars` fills the list and `levelOfRow` side by side, so the two must
 * change together. It has to run before each showing, since it also clears the flags that the
 * owner polls and picks up a changed difficulty.
 */
#include "online/scores/HighScoreChangeLevelWindow.h"

#include "gui/Manager.h"
#include "gui/buttons/TextButton.h"
#include "gui/scrolling/ListBox.h"
#include "gui/widgets/GroupBox.h"
#include "online/scores/HighScoreLevels.h"
#include "profile/Options.h"

using namespace BGUI;

HighScoreChangeLevelWindow::HighScoreChangeLevelWindow()
    : Dialog("highscorechangelevelwindow", 410, 500)
{
    setTitle(localText("changeleveltitle"));
    addButton("ok", Placement::bottom(24), 370, [this] { okAction(); });
    // The button is hidden from the start; the cancel flag can still be set through
    // `cancelAction`.
    addButton("cancel", Placement::bottomLeft(20, 24), 184, [this] {
        cancelAction();
    }).setVisible(false);

    auto& frame = add<GroupBox>(Placement::topLeft(20, 66));
    frame.setPixSize(370, 320);
    list = &addTo<ListBox>(frame, Placement::topLeft(0, 0));
    list->setPixSize(369, 319);
    list->addColumn(0, 500, alignLeft);
    list->setMustBeSelected(true);
}

void HighScoreChangeLevelWindow::initVars(int selectedLevel)
{
    list->clear();
    levelOfRow.clear();
    okClicked = false;
    cancelClicked = false;

    const HighScoreLevels& levels = HighScoreLevels::instance();
    // The first row is selected if the given level belongs to another difficulty or doesn't exist.
    int selectedRow = 0;
    for (int i = 0; i < levels.getNumLevels(); ++i) {
        if (levels.getLevel(i).difficulty != Options::instance().getDifficulty())
            continue;
        // The count before the item is added is the row that it is about to get.
        if (i == selectedLevel)
            selectedRow = list->getNumItems();
        list->addItem(levels.getLevel(i).displayName);
        levelOfRow.push_back(i);
    }
    list->setSelected(selectedRow);
    list->makeItemVisible(selectedRow);
}

int HighScoreChangeLevelWindow::getSelectedLevelIndex() const
{
    const int row = list->getSelected();
    // If this difficulty's boards begin at index 40, row 2 gives 42. Without a valid row the
    // result is 0, the first board of all, which may be of another difficulty.
    return row >= 0 && row < std::ssize(levelOfRow) ? levelOfRow[static_cast<std::size_t>(row)] : 0;
}

void HighScoreChangeLevelWindow::updateSelf()
{
    Manager::instance().setFillBack(0, 0, 0);
    Dialog::updateSelf();
}
