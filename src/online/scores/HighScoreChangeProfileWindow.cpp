/*
 * Supplies what is special to renaming: the proposed name, the request, and where to go
 * afterwards. The profile keeps its ID throughout.
 */
#include "online/scores/HighScoreChangeProfileWindow.h"

#include "gui/HandOver.h"
#include "gui/ScreenNames.h"
#include "online/scores/HighScoreWindow.h"
#include "online/scores/OnlineProfile.h"

HighScoreChangeProfileWindow::HighScoreChangeProfileWindow()
    : OnlineNameDialog(ScreenName::highScoreChangeProfileWindow,
                       BGUI::localText("changeprofilelabel"))
{}

void HighScoreChangeProfileWindow::initVars()
{
    propose(OnlineProfile::getName());
}

ScoreRequest HighScoreChangeProfileWindow::makeRequest(const std::string& name) const
{
    return ScoreRequests::renameProfile(std::to_string(OnlineProfile::getID()), name);
}

bool HighScoreChangeProfileWindow::accept(const std::string& name, const std::string& reply)
{
    // Any other reply refuses the name and leaves the stored profile as it was.
    if (reply != "success")
        return false;
    // The name is stored before the scoreboard is initialised, so that the scoreboard can't start
    // from the old one.
    OnlineProfile::store(OnlineProfile::getID(), name);
    connection.switchTo(HighScoreWindow::findAndInit());
    return true;
}

void HighScoreChangeProfileWindow::leave()
{
    // Nothing has changed, so the scoreboard is shown again without being initialised.
    connection.switchTo(findScreen(ScreenName::highScoreWindow));
}
