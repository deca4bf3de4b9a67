/*
 * Runs the sign-in as a chain of server requests in which the reply to one step starts the next:
 * the name check, the limits if they are due, the profile's scores, the upload, and then the
 * scoreboard. A reply that fits no step ends the chain with an error on the connection. `initVars`
 * only notes where to begin; `updateSelf` starts that step and also delivers the replies, so the
 * chain stands still while the window is not updated.
 */
#include "online/scores/HighScoreStartWindow.h"

#include "gui/HandOver.h"
#include "gui/ScreenNames.h"
#include "online/scores/BestTimes.h"
#include "online/scores/HighScoreProfileWindow.h"
#include "online/scores/HighScoreWindow.h"
#include "online/scores/OnlineProfile.h"
#include "profile/Profiles.h"

#include <utility>

using BGUI::Transition;
using enum ConnectionError;

HighScoreStartWindow::HighScoreStartWindow()
{
    setName(ScreenName::highScoreStartWindow);
    setUseVirtCoordPos(true, true);
    setUseVirtCoordDim(true, true);
    setVirtSize(1, 1);
    connection.attachTo(*this);
}

void HighScoreStartWindow::enterFrom(Window& screen)
{
    Profiles::instance().makeSureAProfileIsActive();
    HighScoreLimits::instance().runLimiter();
    initVars(Step::checkProfile);
    handOver(screen, *this,
             {.in = Transition::instantIn,
              .seconds = 0.3,
              .inSeconds = 0.05,
              .onTop = HandOver::leaving});
}

void HighScoreStartWindow::initVars(Step first)
{
    connection.reset();
    firstStep = first;
}

void HighScoreStartWindow::updateSelf()
{
    connection.update();

    // The first step may hide the window, and the end of its transition would show it again.
    if (firstStep && !getTransition()) {
        // The step is emptied before it runs, so it runs once, and later updates only poll the
        // connection.
        if (std::exchange(firstStep, std::nullopt) == Step::checkProfile)
            checkProfile();
        else
            fetchProfileScores();
    }
    Window::updateSelf();
}

void HighScoreStartWindow::checkProfile()
{
    // Without an online name there is nothing to check, so no request is sent. The local profile
    // name is suggested unless it is still the default one.
    if (OnlineProfile::getName().empty()) {
        const Profiles& profiles = Profiles::instance();
        const std::string& localName = profiles.getActiveName();
        goToHighScoreProfile(localName == profiles.getDefaultName() ? "" : localName);
        return;
    }

    const auto onReply = [this](const std::string& reply) {
        if (reply == "invalid")
            goToHighScoreProfile("");
        else if (reply != "valid")
            connection.setConnectionError(nameCheckUnexpected);
        else if (HighScoreLimits::instance().shouldFetchNewLimits())
            fetchLimits();
        else
            fetchProfileScores();
    };
    connection.send(
        ScoreRequests::checkProfileName(OnlineProfile::getName(), OnlineProfile::getID()),
        nameCheckFailed, onReply);
}

void HighScoreStartWindow::fetchLimits()
{
    const auto onReply = [this](const std::string& reply) {
        const auto limits = ScoreReplies::readLimits(reply);
        if (!limits.value) {
            // A reply with the marker that cannot be read shows code 100, and one without the
            // marker shows 101.
            connection.setConnectionError(limits.hasMarker ? limitsMalformed : limitsUnexpected);
            return;
        }
        // The limits are applied first, so that `collectBetterTimes` in the next step works on the
        // state they leave.
        applyLimits(*limits.value);
        fetchProfileScores();
    };
    connection.send(ScoreRequests::getLimits(OnlineProfile::getName(), OnlineProfile::getID()),
                    limitsFailed, onReply);
}

void HighScoreStartWindow::fetchProfileScores()
{
    const auto onReply = [this](const std::string& reply) {
        const auto scores = ScoreReplies::readProfileScores(reply);
        if (scores.value)
            sendScores(collectBetterTimes(*scores.value));
        else
            connection.setConnectionError(scores.hasMarker ? scoresMalformed : scoresUnexpected);
    };
    connection.send(ScoreRequests::getProfileScores(OnlineProfile::getID()), scoresFailed, onReply);
}

void HighScoreStartWindow::sendScores(const ScoreUpload& upload)
{
    const auto onReply = [this](const std::string& reply) {
        // The upload is sent even when it has no rows, so the scoreboard opens only after this
        // reply.
        if (reply == "success")
            goToHighScoreWindow();
        else
            connection.setConnectionError(uploadUnexpected);
    };
    connection.send(ScoreRequests::setProfileScores(OnlineProfile::getID(), upload), uploadFailed,
                    onReply);
}

void HighScoreStartWindow::goToHighScoreProfile(const std::string& suggestedName)
{
    auto* dialog = findScreen<HighScoreProfileWindow>(ScreenName::highScoreProfileWindow);
    // A missing dialog is passed on as null, which `switchTo` turns into an unnumbered error.
    if (dialog)
        dialog->initVars(suggestedName);
    connection.switchTo(dialog);
}

void HighScoreStartWindow::goToHighScoreWindow()
{
    connection.switchTo(HighScoreWindow::findAndInit());
}
