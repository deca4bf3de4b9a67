/*
 * Answers HTTP requests on a loopback port, one connection at a time, from a thread of its own.
 * The constructor binds and listens before it starts that thread, so a client can connect as soon
 * as the server exists. For each client, the thread reads until the request is whole, hands the
 * text to the callback, sends the result and closes the connection. The callback runs on that
 * thread, so whatever it shares with the test needs synchronisation.
 */
#pragma once

#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <functional>
#include <string>
#include <string_view>
#include <thread>
#include <utility>

namespace support {

// A small web server on this machine. The answer to a request (its whole text) is sent as it is:
//
//     support::LoopbackServer server([](std::string_view request) {
//         return support::LoopbackServer::answer("200 OK", "hello");
//     });
//     http.get(server.address() + "/greeting", ...);
class LoopbackServer {
public:
    using Answer = std::function<std::string(std::string_view request)>;

    explicit LoopbackServer(Answer answer) : answerTo(std::move(answer))
    {
        sockaddr_in address = {};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof address;
        auto* const generic = reinterpret_cast<sockaddr*>(&address);
        bind(listener, generic, size);
        listen(listener, 16);
        // The port was left at 0, which lets the system pick a free one. This reads back which one
        // it was.
        getsockname(listener, generic, &size);
        port = ntohs(address.sin_port);
        worker = std::thread([this] { serve(); });
    }

    ~LoopbackServer()
    {
        // Makes the waiting accept fail, which ends the thread's loop. The socket is closed only
        // after the join, so its number can't go to another file while the thread still uses it.
        shutdown(listener, SHUT_RDWR);
        worker.join();
        close(listener);
    }

    LoopbackServer(const LoopbackServer&) = delete;
    LoopbackServer& operator=(const LoopbackServer&) = delete;

    std::string address() const { return "http://127.0.0.1:" + std::to_string(port); }

    static std::string answer(const std::string& status, const std::string& body,
                              const std::string& headers = "")
    {
        return "HTTP/1.1 " + status + "\r\nConnection: close\r\n" + headers +
               "Content-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
    }

private:
    void serve()
    {
        for (int client = 0; (client = accept(listener, nullptr, nullptr)) >= 0; close(client)) {
            const std::string text = answerTo(readRequest(client));
            std::string_view rest = text;
            for (ssize_t sent = 0; !rest.empty(); rest.remove_prefix(std::size_t(sent))) {
                // One call may take only part of the text, so the loop drops what was sent and
                // goes on. The flag turns a client that hung up into an error here instead of a
                // SIGPIPE that would end the test.
                sent = send(client, rest.data(), rest.size(), MSG_NOSIGNAL);
                if (sent <= 0)
                    break;
            }
        }
    }

    static std::string readRequest(int client)
    {
        std::string request;
        char part[4096];
        for (ssize_t count = 0; !isWhole(request); request.append(part, std::size_t(count))) {
            count = recv(client, part, sizeof part, 0);
            if (count <= 0)
                break;
        }
        return request;
    }

    static bool isWhole(const std::string& request)
    {
        constexpr char tlsGreeting = 0x16; // there is no more to come until it is answered
        if (request.starts_with(tlsGreeting))
            return true;
        const std::size_t end = request.find("\r\n\r\n");
        const std::size_t length = request.find("Content-Length: ");
        // The number is parsed only once the blank line is there, so it can't be cut short. With
        // the blank line at 60 and a length of 5, the request is whole from 60 + 4 + 5 = 69 bytes.
        // Without a length, it ends at the blank line.
        return end != std::string::npos &&
               (length == std::string::npos ||
                request.size() >= end + 4 + std::stoul(request.substr(length + 16)));
    }

    const Answer answerTo;
    const int listener = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    int port = 0;
    std::thread worker;
};

}
