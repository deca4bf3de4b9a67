#pragma once

#include "online/HttpRequest.h"
#include "online/scores/ConnectHighScoreWindow.h"
#include "online/scores/ScoreRequests.h"

#include <functional>
#include <optional>
#include <string>

// The number that the player sees with a connection error.
enum class ConnectionError {
    unnumbered = 0,
    rankMalformed = 10,
    rankUnexpected = 11,
    rankFailed = 12,
    pageMalformed = 13,
    pageUnexpected = 14,
    pageFailed = 15,
    nameCheckUnexpected = 22,
    nameCheckFailed = 23,
    scoresMalformed = 24,
    scoresUnexpected = 25,
    scoresFailed = 26,
    uploadUnexpected = 27,
    uploadFailed = 28,
    limitsMalformed = 100,
    limitsUnexpected = 101,
    limitsFailed = 102,
};

// A window's line to the score server: one request at a time, and the progress dialog that covers
// the window while it runs or after it went wrong. The dialog's button leads to the options.
class ScoreConnection {
public:
    using Handler = std::function<void(const std::string& reply)>;

    // Adds the dialog to the owner, on top of the children that it has so far.
    void attachTo(BGUI::Window& newOwner);

    // Replaces any request under way. The handler runs in `update`, with the dialog hidden again; it
    // may send the next request.
    void send(const ScoreRequest& what, ConnectionError onFailure, Handler onReply);
    void setConnectionError(ConnectionError error);
    void reset(); // drops the request and hides the dialog

    bool isIdle() const { return !dialog.isVisible(); } // no request is running, no error is shown
    void update();                                      // from the owner's update

    // Hides the owner and shows the next screen at once. Without one, shows a connection error.
    void switchTo(BGUI::Window* next);

private:
    void showDialog();

    BGUI::Window* owner = nullptr;
    ConnectHighScoreWindow dialog;
    std::optional<BGUI::HttpRequest> request;
    ConnectionError failure = ConnectionError::unnumbered;
    Handler handler;
};
