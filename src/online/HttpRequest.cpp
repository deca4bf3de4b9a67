/*
 * Starts a GET or POST through the current engine and keeps the outcome for an owner who polls the
 * status. Both kinds meet in submit, which passes on a callback that stores the reply and then
 * sets done or failed.
 */
#include "online/HttpRequest.h"

#include "host/Device.h"
#include "host/Engine.h"
#include "host/Log.h"
#include "profile/Options.h"

#include <utility>

namespace BGUI {

// Both are defined here because unique_ptr's deleter needs the complete HttpExchange, which the
// header only declares.
HttpRequest::HttpRequest() = default;
HttpRequest::~HttpRequest() = default;

void HttpRequest::submitGet(const std::string& url, Mode replyMode)
{
    submit(url, nullptr, replyMode);
}

void HttpRequest::submitPost(const std::string& url, const std::string& body, Mode replyMode)
{
    if (Options::isHighScoreAvailable())
        submit(url, &body, replyMode);
}

// A null body makes a GET, while an empty one is still posted.
void HttpRequest::submit(const std::string& url, const std::string* body, Mode replyMode)
{
    host::Engine* engine = host::Engine::current();
    if (!engine) {
        status = failed;
        return;
    }

    // The callback keeps this object's address, so the request has to stay in place while the
    // exchange runs.
    const auto completed = [this](const host::HttpResponse& response) {
        onHttpRequestCompleted(response);
    };
    mode = replyMode;
    status = busy;
    exchange =
        body ? engine->http().post(url, *body, completed) : engine->http().get(url, completed);
}

void HttpRequest::onHttpRequestCompleted(const host::HttpResponse& response)
{
    host::log(host::LogPriority::debug, "http",
              "response code: " + std::to_string(response.status));
    if (!response.succeeded) {
        host::log(host::LogPriority::warning, "http", "response failed: " + response.error);
        status = failed;
        return;
    }

    if (mode == binary)
        data.assign(response.body.begin(), response.body.end());
    else
        contents = response.body;
    status = done;
}

std::vector<std::uint8_t> HttpRequest::getContentsDataAndOwnership()
{
    return std::exchange(data, {});
}

std::string serverAddress(const std::string& settingName)
{
    const std::string& address = host::device::setting(settingName);
    // "a/b" becomes "a/b/", but an empty setting stays empty instead of turning into a lone slash.
    return address.empty() || address.ends_with('/') ? address : address + '/';
}

}
