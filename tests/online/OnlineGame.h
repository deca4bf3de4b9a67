/*
 * Lets tests run the whole game against a web server in the same process. A test sets the server's
 * answers, starts the game with settings that hold the server's address, and calls `exchange` or
 * `exchangeUntil`, which move transfers and frames forward together. Requests are recorded as they
 * arrive, and the test reads them afterwards. One mutex guards the answers, the requests and the
 * stalled path, which the server's handler and the test share.
 */
#pragma once

#include "host/Device.h"
#include "screens/Player.h"
#include "support/LoopbackServer.h"

#include <chrono>
#include <condition_variable>
#include <map>
#include <mutex>
#include <string>
#include <vector>

// A web server on this machine that answers each path as it is told, and remembers what it was asked.
class FakeServer {
public:
    struct Request {
        std::string path; // without the leading slash
        std::string body;
    };

    // A handler may still be waiting in `serve`. It has to wake before the members it uses are
    // destroyed.
    ~FakeServer() { release(); }

    std::string address() const { return server.address(); }

    void answer(const std::string& path, const std::string& body, const char* status = "200 OK")
    {
        answerRaw(path, support::LoopbackServer::answer(status, body));
    }
    void answerRaw(const std::string& path, const std::string& bytes)
    {
        const std::lock_guard lock(mutex);
        answers[path] = bytes;
    }

    // Requests for the path get no answer until `release`.
    void stall(const std::string& path)
    {
        // There is one stalled path at a time. A new one replaces the old, so handlers that wait
        // for the old one are woken to look again.
        const std::lock_guard lock(mutex);
        stalledPath = path;
        released.notify_all();
    }
    void release() { stall({}); }

    std::vector<std::string> paths() const { return collect(&Request::path); }
    std::vector<std::string> bodies() const { return collect(&Request::body); }
    void forget()
    {
        const std::lock_guard lock(mutex);
        requests.clear();
    }

private:
    std::string serve(std::string_view text)
    {
        const std::size_t headEnd = text.find("\r\n\r\n");
        // Without the blank line that ends the head, the request is neither recorded nor looked
        // up.
        if (headEnd == text.npos)
            return {};
        // In "POST /any HTTP/1.1" the slash is at 5, so the path starts at 6, ends before the
        // space at 9 and is "any".
        const std::size_t start = text.find('/') + 1;
        const std::string path(text.substr(start, text.find(' ', start) - start));

        std::unique_lock lock(mutex);
        // Recorded before the wait, so a test can see that a stalled request has arrived.
        requests.push_back({path, std::string(text.substr(headEnd + 4))});
        // Waiting gives up the mutex, so the test can go on using the server. The answer is looked
        // up afterwards, so one that was set during the stall counts.
        released.wait(lock, [&] { return stalledPath.empty() || stalledPath != path; });
        return answers.contains(path) ? answers[path]
                                      : support::LoopbackServer::answer("404 Not Found", "");
    }

    std::vector<std::string> collect(std::string Request::* part) const
    {
        const std::lock_guard lock(mutex);
        std::vector<std::string> parts;
        for (const Request& request : requests)
            parts.push_back(request.*part);
        return parts;
    }

    mutable std::mutex mutex;
    std::condition_variable released;
    std::map<std::string, std::string> answers;
    std::vector<Request> requests;
    std::string stalledPath;
    // Declared last: the handler uses all members above, so they must exist before the server
    // starts and outlive it.
    support::LoopbackServer server{[this](std::string_view text) { return serve(text); }};
};

// The whole game, started with `--service` settings.
class OnlineGame : public Player {
public:
    explicit OnlineGame(const std::map<std::string, std::string>& settings,
                        const support::Device& device = support::tablet)
        : Player(device, [&] { host::device::setSettings(settings); })
    {
        host::setLogVerbose(true); // addresses that are opened show in the log
    }

    ~OnlineGame()
    {
        // Both settings belong to the process and not to this object, so the next test would
        // inherit them.
        host::setLogVerbose(false);
        host::device::setSettings({});
    }

    // Runs the game and its transfers until the condition holds. Returns false if it never does.
    [[nodiscard]] bool exchangeUntil(const std::function<bool()>& condition)
    {
        using namespace std::chrono;
        // The limit is in real time because the replies come over a real connection. The last
        // check below also counts a condition that came true in the final frame.
        const auto end = steady_clock::now() + 40s;
        while (!condition() && steady_clock::now() < end)
            exchange(1);
        return condition();
    }

    void exchange(int frames)
    {
        for (int i = 0; i < frames; ++i) {
            // The pause gives the server time to answer between two frames.
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            headless.engine.http().update();
            step();
        }
    }
};
