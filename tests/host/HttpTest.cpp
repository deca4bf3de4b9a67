/*
 * Runs HTTP exchanges against small servers on this machine and checks what their completions
 * receive, which addresses are refused and what happens when exchanges are dropped early. Nothing
 * completes by itself: the fixture calls update again and again, as a game does once a frame,
 * until a condition holds or time runs out. An exchange lives as long as the object that get or
 * post returns, so the tests hold on to it or reset it to cancel. A replaced getaddrinfo makes one
 * host name hang, and openssl supplies a server with an untrusted certificate.
 */
#include "host/Http.h"

#include "support/LogCapture.h"
#include "support/LoopbackServer.h"
#include "support/TemporaryFolder.h"

#include <dlfcn.h>
#include <gtest/gtest.h>
#include <netdb.h>

#include <chrono>
#include <cstdio>
#include <cstring>
#include <future>
#include <optional>

using host::Http;
using host::HttpExchange;
using host::HttpResponse;
using support::LoopbackServer;

namespace {

// Lets the look-up of "silent.test" wait as if no name server answered. It ends with this object.
class SilentNameServer {
public:
    // Must happen before the request starts, since the look-up finds its object through this
    // pointer. Only one such object can be in use at a time.
    SilentNameServer() { current = this; }
    ~SilentNameServer()
    {
        // Releases the look-up and then waits for its end, because it still uses the members from
        // its own thread. This needs a look-up that has begun, or the wait has no end.
        answer.set_value();
        ended.wait();
    }

    bool isAsked() const { return isSet(asked); }
    bool hasLookUpEnded() const { return isSet(ended); }

    // Stands in for getaddrinfo. The promises can be set only once, so an object serves a single
    // look-up.
    static int lookUp()
    {
        current->asking.set_value();
        // The limit lets the look-up end even if the code under test waits for it and the
        // destructor is never reached.
        current->answer.get_future().wait_for(std::chrono::seconds(60));
        current->ending.set_value();
        // The code for a temporary failure, as when no name server replies.
        return EAI_AGAIN;
    }

private:
    static bool isSet(const std::future<void>& event)
    {
        // A wait of zero seconds only asks for the state and doesn't block.
        return event.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
    }

    static inline SilentNameServer* current = nullptr;
    std::promise<void> asking, answer, ending;
    // Declared after the promises, because members are initialized in this order and the futures
    // come from them.
    const std::future<void> asked = asking.get_future(), ended = ending.get_future();
};

}

// Takes the place of the C library's function in the whole program.
extern "C" int getaddrinfo(const char* name, const char* service, const addrinfo* hints,
                           addrinfo** result)
{
    // The name may be null when only a service is looked up, and a string_view must not be made
    // from null.
    if (name && std::string_view(name) == "silent.test")
        return SilentNameServer::lookUp();
    // RTLD_NEXT finds the next definition after this one, which is the C library's. A plain call
    // by name would end up here again.
    static const auto original =
        reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
    return original(name, service, hints, result);
}

namespace {

// Answers one request, with a certificate that it has signed itself.
class SelfSignedServer {
public:
    SelfSignedServer()
    {
        // The server starts only once key and certificate exist. Port 0 lets the system pick a
        // free one, and the time limit ends a server that nobody connects to. Error output joins
        // the pipe, so it doesn't clutter that of the tests.
        const std::string command =
            "cd " + folder.path() +
            " && openssl req -x509 -newkey rsa:2048 -nodes -keyout key -out certificate"
            " -subj /CN=test -addext subjectAltName=IP:127.0.0.1 2>&1"
            " && timeout 60 openssl s_server -accept 127.0.0.1:0 -naccept 1 -www"
            " -key key -cert certificate 2>&1";
        output = popen(command.c_str(), "r");

        constexpr std::string_view announcement = "ACCEPT ";
        // Reads on until the server tells where it listens, which also means that it is ready.
        // From "ACCEPT host:port" and a line end, the place becomes "host:port". If the output
        // ends first, the place stays empty.
        for (char line[200]; place.empty() && std::fgets(line, sizeof line, output);) {
            if (std::string_view(line).starts_with(announcement))
                place.assign(line + announcement.size(), std::strchr(line, '\n'));
        }
    }
    // Waits until the command has ended, after its one connection or its time limit. The folder
    // with the key is deleted only after that.
    ~SelfSignedServer() { pclose(output); }

    std::string address() const { return "https://" + place; }

private:
    const support::TemporaryFolder folder;
    FILE* output = nullptr;
    std::string place;
};

class Exchanges : public testing::Test {
protected:
    // Runs frames until the condition holds, or for this long. An exchange ends by itself after 30 seconds.
    template <class Condition>
    bool runUntil(Condition condition, std::chrono::milliseconds limit = std::chrono::seconds(60))
    {
        const auto end = std::chrono::steady_clock::now() + limit;
        while (!condition() && std::chrono::steady_clock::now() < end) {
            http.update();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        // Asked once more, since the last update may have fulfilled it just as the time ran out.
        return condition();
    }

    // Fetches an address and returns the answer, and checks on the way that the completion runs
    // exactly once and only from within update.
    HttpResponse get(const std::string& url)
    {
        int completions = 0;
        HttpResponse result;
        // Kept until the end of the method, because dropping it would cancel the exchange.
        const auto exchange = http.get(url, [&](const HttpResponse& response) {
            ++completions;
            result = response;
        });
        EXPECT_EQ(completions, 0) << "the answer came before the frame asked for it";
        EXPECT_TRUE(runUntil([&] { return completions > 0; })) << url;
        // One more frame, in which a second completion would show up.
        http.update();
        EXPECT_EQ(completions, 1) << url;
        return result;
    }

    // Declared before the Http object, so it is still there while that one is destroyed.
    support::LogCapture log;
    Http http;
};

std::string site(std::string_view request)
{
    // Takes what stands between the method and the next space: "GET /cut HTTP/1.1" has that space
    // at 8, so 4 characters from 4 on give "/cut". It fits only GET, whose name and space take up
    // 4 characters.
    const std::string path(request.substr(4, request.find(' ', 4) - 4));
    if (path == "/picture")
        return LoopbackServer::answer("200 OK", std::string("a\0b", 3));
    // Promises 100 bytes but has 5, like a connection that breaks off.
    if (path == "/cut")
        return "HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nshort";
    // One megabyte more than the 16 that a body may have.
    if (path == "/huge")
        return LoopbackServer::answer("200 OK", std::string(17 * 1024 * 1024, 'x'));
    if (path == "/away")
        return LoopbackServer::answer("302 Found", "", "Location: http://192.0.2.1/\r\n");
    // A chain of redirects that counts down: "/hop2" leads to "/hop1" and that to "/hop0", which
    // answers. The number is a single digit.
    if (path.starts_with("/hop")) {
        const int left = path[4] - '0';
        return left == 0
                   ? LoopbackServer::answer("200 OK", "arrived")
                   : LoopbackServer::answer("302 Found", "",
                                            "Location: /hop" + std::to_string(left - 1) + "\r\n");
    }
    return LoopbackServer::answer("404 Not Found", "no such page");
}

TEST_F(Exchanges, SucceedWithAWholeAnswerOnly)
{
    const LoopbackServer server(site);
    // A failed exchange still reports the status and body it got, so "/cut" has status 200 and yet
    // no success. Five redirects are followed: "/hop5" arrives, while "/hop6" ends at the redirect
    // of "/hop1" with its 302.
    struct {
        std::string path;
        bool succeeds;
        long status;
        std::string body;
    } const cases[] = {
        {"/picture", true, 200, std::string("a\0b", 3)},
        {"/missing", false, 404, "no such page"},
        {"/cut", false, 200, "short"},
        {"/hop5", true, 200, "arrived"},
        {"/hop6", false, 302, ""},
    };
    for (const auto& [path, succeeds, status, body] : cases) {
        const HttpResponse response = get(server.address() + path);
        EXPECT_EQ(response.succeeded, succeeds) << path;
        EXPECT_EQ(response.status, status) << path;
        EXPECT_EQ(response.body, body) << path;
        // An error text is there exactly when the exchange failed.
        EXPECT_EQ(response.error.empty(), succeeds) << path << ": " << response.error;
    }

    const HttpResponse huge = get(server.address() + "/huge");
    EXPECT_FALSE(huge.succeeded);
    // A part of the body may be kept, but not more than the limit.
    EXPECT_LE(huge.body.size(), 16u * 1024 * 1024);
}

TEST_F(Exchanges, PostSendsItsBodyToWhereItsServerHasMoved)
{
    std::promise<std::string> received;
    const LoopbackServer server([&](std::string_view request) {
        // Many clients turn a POST into a GET after a 301. Here the second request must still be a
        // POST with its body.
        if (request.find(" /old ") != std::string_view::npos)
            return LoopbackServer::answer("301 Moved Permanently", "", "Location: /scores\r\n");
        received.set_value(std::string(request));
        return LoopbackServer::answer("201 Created", "stored");
    });
    std::optional<HttpResponse> response;
    // The 16 characters include a null in the middle, so the body can't be passed on as a C
    // string.
    const std::string body("<score>\0</score>", 16);
    const auto exchange =
        http.post(server.address() + "/old", body, [&](const HttpResponse& r) { response = r; });
    ASSERT_TRUE(runUntil([&] { return response.has_value(); }));
    EXPECT_TRUE(response->succeeded);
    EXPECT_EQ(response->body, "stored");

    // Doesn't block, since the server sets this before it sends the answer that has already
    // arrived.
    const std::string request = received.get_future().get();
    EXPECT_TRUE(request.starts_with("POST /scores "));
    EXPECT_TRUE(request.ends_with("\r\n\r\n" + body));
}

TEST_F(Exchanges, FailWithoutAServerAndOutsideTheWeb)
{
    const LoopbackServer plain(site);
    const std::string addresses[] = {
        "http://127.0.0.1:1/",               // nobody listens there
        "https" + plain.address().substr(4), // speaks no TLS
        "http://192.0.2.1/",                 // plain http to another machine
        plain.address() + "/away",
        "file:///etc/passwd",
        "ftp://127.0.0.1/",
        "http://",
        "",
    };
    for (const std::string& address : addresses) {
        const HttpResponse response = get(address);
        EXPECT_FALSE(response.succeeded) << address;
        EXPECT_EQ(response.body, "") << address;
        EXPECT_NE(response.error, "") << address;
    }
    // Once for the address given directly and once for the redirect from "/away", so the rule
    // holds for redirects too.
    EXPECT_GE(log.count("plain http leaves this machine"), 2);
}

TEST_F(Exchanges, FailWithAServerThatNobodyVouchesFor)
{
    HttpResponse response;
    // Each try needs a new server, because one takes a single connection. Only a timeout is tried
    // again, as it says nothing about the certificate.
    for (int tries = 0; tries < 10; ++tries) {
        const SelfSignedServer server;
        // The scheme in capitals has to lead to the same check of the certificate.
        response = get("HTTPS" + server.address().substr(5));
        if (response.error.find("Timeout") == std::string::npos)
            break; // else the machine is too busy
    }
    EXPECT_FALSE(response.succeeded);
    EXPECT_NE(response.error.find("certificate"), std::string::npos) << response.error;
}

TEST_F(Exchanges, NoErrorTellsTheProxysPassword)
{
    // The password contains a slash, where a simple parser would take the host to end. So the
    // check below looks for the part after the slash.
    setenv("https_proxy", "http://user:s3/cret@127.0.0.1:1", 1);
    const HttpResponse response = get("https://192.0.2.1/");
    // Removed before the checks, as the environment belongs to the whole process and later tests
    // must not go through this proxy.
    unsetenv("https_proxy");
    EXPECT_FALSE(response.succeeded);
    EXPECT_EQ(response.error.find("cret"), std::string::npos) << response.error;
}

TEST(Http, LogsShowAddressesWithoutSecrets)
{
    // An @ in the path or query doesn't end a user name, so the host before it has to stay. A
    // password may itself contain "/" and "?", and even with a damaged scheme nothing before the
    // host may be shown.
    const std::pair<const char*, const char*> cases[] = {
        {"https://shop.example/a", "https://shop.example/a"},
        {"https://shop.example:8443/@shark", "https://shop.example:8443/@shark"},
        {"https://shop.example/a#token=1", "https://shop.example/a"},
        {"https://shop.example/a?mail=shark@sea.example", "https://shop.example/a"},
        {"https://secret@shop.example/@shark", "https://shop.example/@shark"},
        {"https://me:a/b?c@shop.example/a?token=1", "https://shop.example/a"},
        {"htps:/me:secret@shop.example", "shop.example"},
    };
    for (const auto& [address, shown] : cases)
        EXPECT_EQ(host::withoutSecrets(address), shown);
}

TEST_F(Exchanges, NobodyWaitsForANameServer)
{
    // Declared before the exchange, which is therefore gone before the look-up is released.
    const SilentNameServer names;
    auto exchange = http.get("https://silent.test/", [](const HttpResponse&) { FAIL(); });
    ASSERT_TRUE(runUntil([&] { return names.isAsked(); }));
    // Must return while the look-up still hangs. If it waited for the look-up, that would have
    // ended by the next line.
    exchange.reset();
    EXPECT_FALSE(names.hasLookUpEnded());
}

TEST_F(Exchanges, ACancelledOneStaysSilent)
{
    // Both promises are declared before the server, so they outlive the handler that uses them.
    std::promise<void> asked;
    std::promise<void> released;
    const LoopbackServer server([&](std::string_view) {
        asked.set_value();
        released.get_future().wait();
        return LoopbackServer::answer("200 OK", "late");
    });
    bool heard = false;
    auto exchange = http.get(server.address(), [&](const HttpResponse&) { heard = true; });
    // A future can be taken from a promise only once, so this stays outside the condition, which
    // runs many times.
    auto request = asked.get_future();
    EXPECT_TRUE(runUntil(
        [&] { return request.wait_for(std::chrono::seconds(0)) == std::future_status::ready; }));
    // Cancelled before the server may answer, so the answer is sure to be too late.
    exchange.reset();
    released.set_value();
    // Goes on with frames for a moment, to give a late answer the chance to be heard.
    EXPECT_FALSE(runUntil([&] { return heard; }, std::chrono::milliseconds(100)));
}

TEST_F(Exchanges, ACompletionMayDestroyThemAll)
{
    const LoopbackServer server(site);
    std::unique_ptr<HttpExchange> exchanges[3];
    int completions = 0;
    for (auto& exchange : exchanges)
        exchange = http.get(server.address() + "/picture", [&](const HttpResponse& response) {
            ++completions;
            // This includes the exchange whose completion is running right now. The response must
            // stay valid all the same, which the size check after the loop relies on.
            for (auto& each : exchanges)
                each.reset();
            EXPECT_EQ(response.body.size(), 3u);
        });
    EXPECT_TRUE(runUntil([&] { return completions > 0; }));
    // The other two may have finished in the same frame, but as they are destroyed, their
    // completions must not run any more.
    http.update();
    EXPECT_EQ(completions, 1);
}

TEST(Http, ItsExchangesMayOutliveIt)
{
    auto http = std::make_unique<Http>();
    const auto exchange = http->get("http://127.0.0.1:1/", [](const HttpResponse&) { FAIL(); });
    http->update();
    // The exchange is destroyed only at the end of the test, so its destructor has to manage
    // without the Http object. Its completion must not run either.
    http.reset();
}

}
