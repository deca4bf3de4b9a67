#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace host {
class HttpExchange;
struct HttpResponse;
}

namespace BGUI {

// One exchange with a web server. The owner submits it once and then asks for the status in later
// updates; the status only changes between frames. Destroying the request cancels the exchange.
class HttpRequest {
public:
    enum Status : int { none = 0, busy = 1, done = 2, failed = 3 }; // done: complete, with a 2xx
    enum Mode : int { text = 0, binary = 1 };                       // how the reply is kept

    HttpRequest();
    ~HttpRequest();
    HttpRequest(const HttpRequest&) = delete;
    HttpRequest& operator=(const HttpRequest&) = delete;

    void submitGet(const std::string& url, Mode replyMode);

    // Sends nothing, and leaves the status as it is, unless the game was given a score server.
    void submitPost(const std::string& url, const std::string& body, Mode replyMode);

    void update() {} // the host moves the transfers on
    Status getStatus() const { return status; }

    // The reply of a request that is done, in the mode it was submitted with; otherwise empty.
    const std::string& getContentsString() const { return contents; }
    std::vector<std::uint8_t> getContentsDataAndOwnership(); // a second call gets nothing

private:
    void submit(const std::string& url, const std::string* body, Mode replyMode);
    void onHttpRequestCompleted(const host::HttpResponse& response);

    Status status = none;
    Mode mode = text;
    std::string contents;
    std::vector<std::uint8_t> data;
    std::unique_ptr<host::HttpExchange> exchange;
};

// Returns the server address of that `--service` setting, ending in a slash; empty if it isn't set.
std::string serverAddress(const std::string& settingName);

}
