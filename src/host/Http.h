#pragma once

#include <functional>
#include <memory>
#include <string>

namespace host {

bool hasScheme(const std::string& address,
               const std::string& scheme); // such as "https", in any case

// What a log may show of an address: no user, password or query, since a query may hold a token.
std::string withoutSecrets(const std::string& address);

struct HttpResponse {
    bool succeeded = false; // complete and status 2xx
    long status = 0;        // 0 when none arrived
    std::string body;
    std::string error;
};

// One request to a server. Destroying it cancels the request, and its completion is never called.
class HttpExchange {
public:
    ~HttpExchange();

    HttpExchange(const HttpExchange&) = delete;
    HttpExchange& operator=(const HttpExchange&) = delete;

private:
    friend class Http;
    struct Transfer;
    explicit HttpExchange(std::unique_ptr<Transfer> transfer);
    std::unique_ptr<Transfer> transfer;
};

// GET and POST that return at once. The completion runs exactly once, on the game's thread, between
// frames; it may destroy any exchange, its own included. Certificates are verified; plain http goes
// to this machine only.
class Http {
public:
    using Completion = std::function<void(const HttpResponse&)>;

    Http();
    ~Http();

    [[nodiscard]] std::unique_ptr<HttpExchange> get(const std::string& url, Completion completion);
    [[nodiscard]] std::unique_ptr<HttpExchange>
    post(const std::string& url, const std::string& body, Completion completion);
    void update(); // moves the transfers on and runs completions

private:
    friend class HttpExchange;
    struct Client;
    std::unique_ptr<HttpExchange> start(const std::string& url, const std::string* body,
                                        Completion completion);
    std::shared_ptr<Client> client; // shared with the exchanges, which may outlive the engine
};

}
