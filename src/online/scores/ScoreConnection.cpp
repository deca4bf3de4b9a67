/*
 * Carries one request from `send` to its handler by polling it in `update`, with the progress
 * dialog shown meanwhile. The dialog's visibility is also the busy flag that `isIdle` reads, so
 * requests, errors and resets all go through it.
 */
#include "online/scores/ScoreConnection.h"

#include "gui/HandOver.h"
#include "gui/Manager.h"
#include "gui/ScreenNames.h"

#include <utility>

using BGUI::HttpRequest;
using BGUI::localText;

void ScoreConnection::attachTo(BGUI::Window& newOwner)
{
    owner = &newOwner;
    owner->addWindow(&dialog);
}

void ScoreConnection::send(const ScoreRequest& what, ConnectionError onFailure, Handler onReply)
{
    failure = onFailure;
    handler = std::move(onReply);
    request.emplace().submitPost(what.getAddress(), what.body, HttpRequest::text);
    showDialog();
}

void ScoreConnection::setConnectionError(ConnectionError error)
{
    std::string text = localText("connectionerror");
    if (error != ConnectionError::unnumbered)
        text += " (Code:" + std::to_string(static_cast<int>(error)) + ")";

    // Without this, the next update would find the failed request and set the error again.
    request.reset();
    showDialog();
    dialog.setProgressLabel(text);
    dialog.setButtonText(localText("ok"));
}

void ScoreConnection::showDialog()
{
    dialog.setVisible(true);
    dialog.initVars();
}

void ScoreConnection::reset()
{
    request.reset();
    dialog.setVisible(false);
}

void ScoreConnection::update()
{
    BGUI::Manager::instance().setFillBack(0, 0, 0);

    const HttpRequest::Status status = request ? request->getStatus() : HttpRequest::none;
    // The button comes first: a reply that arrives in the same update is dropped by `switchTo`.
    if (dialog.isVisible() && dialog.getButtonPressed()) {
        switchTo(findScreen(ScreenName::optionsWindow));
    } else if (status == HttpRequest::failed) {
        setConnectionError(failure);
    } else if (status == HttpRequest::done) {
        // The reply is copied and the request dropped before the handler runs. The handler is
        // moved out as well, since it may call `send`, which fills both members anew.
        const std::string reply = request->getContentsString();
        reset();
        std::exchange(handler, nullptr)(reply);
    }
}

void ScoreConnection::switchTo(BGUI::Window* next)
{
    if (!next) {
        setConnectionError(ConnectionError::unnumbered);
        return;
    }

    reset();
    owner->setAlwaysActive(false);
    owner->setVisible(false);
    next->setAlwaysActive(true);
    next->setVisible(true);
}
