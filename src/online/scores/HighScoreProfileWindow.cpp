/*
 * Supplies what is special to creating a profile: the request, the reading of the new ID, and the
 * screens that follow. Success leads on to the sign-in screen, leaving goes to the options.
 */
#include "online/scores/HighScoreProfileWindow.h"

#include "gui/HandOver.h"
#include "gui/ScreenNames.h"
#include "online/scores/HighScoreStartWindow.h"
#include "online/scores/OnlineProfile.h"
#include "online/scores/ScoreReplies.h"

using BGUI::Transition;

HighScoreProfileWindow::HighScoreProfileWindow()
    : OnlineNameDialog(ScreenName::highScoreProfileWindow, BGUI::localText("enterprofilelabel"))
{}

ScoreRequest HighScoreProfileWindow::makeRequest(const std::string& name) const
{
    return ScoreRequests::createProfile(name);
}

bool HighScoreProfileWindow::accept(const std::string& name, const std::string& reply)
{
    const std::optional<int> id = ScoreReplies::readProfileID(reply);
    // A reply without an ID refuses the name, and nothing is stored.
    if (!id)
        return false;
    OnlineProfile::store(*id, name);

    auto* signIn = findScreen<HighScoreStartWindow>(ScreenName::highScoreStartWindow);
    // The step is set before the switch, so that the sign-in screen goes straight on to fetching
    // the scores of the profile that was just stored.
    if (signIn)
        signIn->initVars(HighScoreStartWindow::Step::fetchProfileScores);
    connection.switchTo(signIn);
    return true;
}

void HighScoreProfileWindow::leave()
{
    handOver(*this, ScreenName::optionsWindow,
             {.out = Transition::slideOut, .secondOut = Transition::colourOut, .seconds = 0.3});
}
