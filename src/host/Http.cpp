/*
 * Runs HTTP requests through libcurl's multi interface, so that the game never waits for a server.
 * start() configures one easy handle per request and adds it to the shared multi handle. update()
 * has to be called again and again: it moves the transfers on, collects the finished ones and runs
 * their completions. A finished handle leads back to its transfer through the private pointer
 * stored in it. Transfers share ownership of the client, so the multi handle outlives them.
 */
#include "host/Http.h"

#include "host/Log.h"

#include <curl/curl.h>
#include <netinet/in.h>
#include <strings.h>
#include <sys/socket.h>

#include <utility>

namespace host {

namespace {

constexpr std::size_t largestBody = 16 * 1024 * 1024;
constexpr long connectSeconds = 10;
// Covers the whole exchange, connecting and redirects included: if connecting takes 8 seconds, 22
// are left for the rest.
constexpr long exchangeSeconds = 30;
constexpr long mostRedirects = 5;

bool isThisMachine(const sockaddr& address)
{
    // The address is in network order. After ntohl, 0x7F000001 shifted right by 24 bits leaves
    // 127, and the other addresses that begin with 127 are loopback too.
    if (address.sa_family == AF_INET)
        return ntohl(reinterpret_cast<const sockaddr_in&>(address).sin_addr.s_addr) >> 24 == 127;
    return address.sa_family == AF_INET6 &&
           IN6_IS_ADDR_LOOPBACK(&reinterpret_cast<const sockaddr_in6&>(address).sin6_addr);
}

// Checks the resolved address, so that no host name or redirect can take plain http off this
// machine.
curl_socket_t openLocalSocket(void*, curlsocktype, curl_sockaddr* address)
{
    if (!isThisMachine(address->addr)) {
        log(LogPriority::warning, "http", "refused: plain http leaves this machine");
        return CURL_SOCKET_BAD;
    }
    // This callback replaces curl's own call, so it must create the socket itself. SOCK_CLOEXEC
    // keeps it out of programs that the process may execute.
    return socket(address->family, address->socktype | SOCK_CLOEXEC, address->protocol);
}

// curl passes 1 as the unnamed size, so `count` is in bytes. Returning anything but `count` makes
// curl abort the transfer, so a body over the limit fails instead of being cut short.
std::size_t appendToBody(const char* bytes, std::size_t, std::size_t count, std::string* body)
{
    if (body->size() + count > largestBody)
        return 0;
    body->append(bytes, count);
    return count;
}

}

bool hasScheme(const std::string& address, const std::string& scheme)
{
    const std::string start = scheme + "://";
    return strncasecmp(address.c_str(), start.c_str(), start.size()) == 0;
}

std::string withoutSecrets(const std::string& address)
{
    const std::size_t scheme = address.find("://");
    const std::size_t begin = scheme == std::string::npos ? 0 : scheme + 3;
    const std::string rest = address.substr(begin);
    const std::string server = rest.substr(0, rest.find_first_of("/?#"));

    // A password in which a '/' isn't escaped seems to end there, and to be a port.
    const std::size_t colon = server.find(':');
    // In "u:p/q@host" the server part seems to be "u:p", whose port "p" isn't a number, so the '@'
    // is then sought in the whole rest. In "host:80/a@b" the port is a number, and the path keeps
    // its '@'.
    const bool hasOddPort = colon != std::string::npos &&
                            server.find_first_not_of("0123456789", colon + 1) != std::string::npos;
    // Searches from the end, since a password may itself contain an unescaped '@'.
    std::size_t at = server.rfind('@');
    if (at == std::string::npos && (begin == 0 || hasOddPort))
        at = rest.rfind('@');

    const std::string shown = at == std::string::npos ? rest : rest.substr(at + 1);
    return address.substr(0, begin) + shown.substr(0, shown.find_first_of("?#"));
}

struct Http::Client {
    CURLM* multi = curl_multi_init();
    int running = 0; // begun and not yet answered

    // curl wants the easy handles removed before this. That holds because a transfer leaves the
    // client in its destructor, before it lets go of its share.
    ~Client() { curl_multi_cleanup(multi); }
};

// curl keeps pointers to this object, its body and its error buffer, so it must not move in memory
// while the request runs.
struct HttpExchange::Transfer {
    std::shared_ptr<Http::Client> client;
    Http::Completion completion;
    std::string body;
    char error[CURL_ERROR_SIZE] = "";
    CURL* easy = curl_easy_init();
    bool isRunning = true;

    ~Transfer()
    {
        leaveClient();
        curl_easy_cleanup(easy);
    }

    // Both finish() and the destructor come here. The flag makes the second call do nothing, so
    // `running` goes down once per transfer.
    void leaveClient()
    {
        if (!std::exchange(isRunning, false))
            return;
        curl_multi_remove_handle(client->multi, easy);
        --client->running;
    }

    HttpResponse finish(CURLcode result)
    {
        leaveClient();
        HttpResponse response;
        curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &response.status);
        // A status such as 404 is no error to curl, so it is checked here: 204 / 100 is 2, 404 /
        // 100 is 4. The body is handed over in either case.
        response.succeeded = result == CURLE_OK && response.status / 100 == 2;
        response.body = std::move(body);
        // Other texts than those about certificates may quote an address with a password in it.
        if (result == CURLE_PEER_FAILED_VERIFICATION && *error)
            response.error = error;
        else if (result != CURLE_OK)
            response.error = curl_easy_strerror(result);
        else if (!response.succeeded)
            response.error = "status " + std::to_string(response.status);
        return response;
    }
};

HttpExchange::HttpExchange(std::unique_ptr<Transfer> transfer) : transfer(std::move(transfer)) {}
// Defined here because the unique_ptr needs the complete Transfer to delete it.
HttpExchange::~HttpExchange() = default;

Http::Http() : client(std::make_shared<Client>()) {}
Http::~Http() = default;

std::unique_ptr<HttpExchange> Http::get(const std::string& url, Completion completion)
{
    return start(url, nullptr, std::move(completion));
}

std::unique_ptr<HttpExchange> Http::post(const std::string& url, const std::string& body,
                                         Completion completion)
{
    return start(url, &body, std::move(completion));
}

// A request that cannot start (a bad address, another scheme) completes in the next update, like
// every other failure.
std::unique_ptr<HttpExchange> Http::start(const std::string& url, const std::string* body,
                                          Completion completion)
{
    auto transfer = std::make_unique<HttpExchange::Transfer>();
    transfer->client = client;
    transfer->completion = std::move(completion);

    CURL* const easy = transfer->easy;
    curl_easy_setopt(easy, CURLOPT_URL, url.c_str());
    curl_easy_setopt(easy, CURLOPT_PRIVATE, transfer.get());
    curl_easy_setopt(easy, CURLOPT_ERRORBUFFER, transfer->error);
    curl_easy_setopt(easy, CURLOPT_WRITEFUNCTION, appendToBody);
    curl_easy_setopt(easy, CURLOPT_WRITEDATA, &transfer->body);
    curl_easy_setopt(easy, CURLOPT_BUFFERSIZE, 512L * 1024);
    curl_easy_setopt(easy, CURLOPT_NOSIGNAL, 1L);
    curl_easy_setopt(easy, CURLOPT_QUICK_EXIT, 1L); // or the end would wait for the name server
    curl_easy_setopt(easy, CURLOPT_CONNECTTIMEOUT, connectSeconds);
    curl_easy_setopt(easy, CURLOPT_TIMEOUT, exchangeSeconds);
    curl_easy_setopt(easy, CURLOPT_FOLLOWLOCATION, 1L);
    curl_easy_setopt(easy, CURLOPT_MAXREDIRS, mostRedirects);
    // The first address decides for the redirects too: https can't fall back to http. Any other
    // scheme lands in the second branch, where curl refuses all but http.
    if (hasScheme(url, "https")) {
        curl_easy_setopt(easy, CURLOPT_PROTOCOLS_STR, "https");
        curl_easy_setopt(easy, CURLOPT_REDIR_PROTOCOLS_STR, "https");
    } else {
        curl_easy_setopt(easy, CURLOPT_PROTOCOLS_STR, "http");
        curl_easy_setopt(easy, CURLOPT_REDIR_PROTOCOLS_STR, "http");
        // Through a proxy, openLocalSocket would see the proxy's address instead of the server's.
        curl_easy_setopt(easy, CURLOPT_NOPROXY, "*");
        curl_easy_setopt(easy, CURLOPT_OPENSOCKETFUNCTION, openLocalSocket);
    }
    if (body) {
        // By default, a POST that is sent to another place would arrive there as a GET.
        curl_easy_setopt(easy, CURLOPT_POSTREDIR, CURL_REDIR_POST_301 | CURL_REDIR_POST_302);
        // The size must be set before the copy, which then takes exactly that many bytes, null
        // bytes included. The caller's string isn't needed afterwards.
        curl_easy_setopt(easy, CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(body->size()));
        curl_easy_setopt(easy, CURLOPT_COPYPOSTFIELDS, body->c_str());
    }

    curl_multi_add_handle(client->multi, easy);
    ++client->running;
    return std::unique_ptr<HttpExchange>(new HttpExchange(std::move(transfer)));
}

void Http::update()
{
    if (client->running == 0)
        return;

    int stillRunning = 0;
    curl_multi_perform(client->multi, &stillRunning);

    int waiting = 0;
    while (const CURLMsg* const message = curl_multi_info_read(client->multi, &waiting)) {
        // Read before finish(), because removing the handle from the multi handle invalidates the
        // message.
        const CURLcode result = message->data.result;
        HttpExchange::Transfer* transfer = nullptr;
        curl_easy_getinfo(message->easy_handle, CURLINFO_PRIVATE, &transfer);

        // Both are moved to locals first, because the completion may destroy the exchange.
        const HttpResponse response = transfer->finish(result);
        const Completion completion = std::move(transfer->completion);
        if (completion)
            completion(response);
    }
}

}
