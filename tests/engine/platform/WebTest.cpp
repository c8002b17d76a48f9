#include "engine/platform/Web.h"

#include <gmock/gmock.h>
#include <httplib.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <future>
#include <thread>

#include "engine/core/Time.h"
#include "tests/support/TestWorld.h"

namespace {

class WebServerTest : public testing::Test {
protected:
    WebServerTest() {
        const auto echo = [](const httplib::Request& request, httplib::Response& response) {
            response.set_header("X-Seen", request.get_header_value("X-Token"));
            response.set_content(request.method + " " + request.body, "text/plain");
        };
        m_server.Get("/echo", echo).Post("/echo", echo).Put("/echo", echo).Delete("/echo", echo);
        m_server.Get("/moved", [](const auto&, auto& response) { response.set_redirect("/echo"); });
        m_server.Get("/to-file", [](const auto&, auto& response) { response.set_redirect("file:///etc/passwd"); });
        m_server.Get("/stalls", [over = m_over.get_future().share()](const auto&, auto&) { over.wait(); });
        m_server.set_tcp_nodelay(true);
        m_server.set_keep_alive_max_count(1);
        m_address = "http://127.0.0.1:" + std::to_string(m_server.bind_to_any_port("127.0.0.1"));
        m_thread = std::thread([this] { m_server.listen_after_bind(); });
        while (!m_server.is_running()) std::this_thread::yield();
        Web::UseNetwork();
    }
    ~WebServerTest() override {
        m_over.set_value();
        m_server.stop();
        m_thread.join();
    }

    WebResponse Fetch(WebRequest request) {
        if (request.url.starts_with('/')) request.url = m_address + request.url;
        const auto call = Web::Send(std::move(request));
        while (!call->IsDone()) {
            m_world.Step();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return call->Response();
    }

    TestWorld m_world;
    std::promise<void> m_over;
    httplib::Server m_server;
    std::string m_address;
    std::thread m_thread;
};

TEST_F(WebServerTest, MethodHeadersAndBodyArrive) {
    const std::string binary("a\0b", 3);
    for (const auto& [method, body] :
         WebHeaders{{"GET", ""}, {"POST", binary}, {"POST", ""}, {"PUT", "x"}, {"DELETE", ""}}) {
        const WebResponse response = Fetch({method, "/echo", {{"X-Token", "42"}}, body});
        EXPECT_TRUE(response.Succeeded()) << method << ": " << response.error;
        EXPECT_EQ(response.body, method + " " + body);
        EXPECT_THAT(response.headers, testing::Contains(testing::Pair("X-Seen", "42")));
    }
    EXPECT_EQ(Fetch({.url = "/moved"}).body, "GET ");
}

TEST_F(WebServerTest, ARefusalHasAStatusAndAFailureHasAReason) {
    const WebResponse missing = Fetch({.url = "/nothing"});
    EXPECT_EQ(missing.status, 404);
    EXPECT_EQ(missing.error, "");
    EXPECT_FALSE(missing.Succeeded());

    const WebRequest failing[] = {
        {.url = "/stalls", .timeoutSeconds = 0.05f},
        {.url = "http://127.0.0.1:1/"},
        {.url = "file:///etc/passwd"},
        {.url = "/to-file"},
        {.url = "/echo", .headers = {{"X-Token", "1\r\nX-Admin: 1"}}},
        {.url = ""},
    };
    for (const WebRequest& request : failing) {
        const WebResponse response = Fetch(request);
        EXPECT_NE(response.error, "") << request.url;
        EXPECT_EQ(response.status, 0) << request.url;
    }
}

TEST_F(WebServerTest, ARequestMayForbidRedirectsAndLongAnswers) {
    EXPECT_EQ(Fetch({.url = "/moved", .followsRedirects = false}).status, 302);
    const std::string answer = "POST 12345";
    EXPECT_EQ(Fetch({"POST", "/echo", {}, "12345", 30, true, answer.size()}).body, answer);
    const WebResponse tooLong = Fetch({"POST", "/echo", {}, "12345", 30, true, answer.size() - 1});
    EXPECT_EQ(tooLong.error, "The answer is too long");
    EXPECT_EQ(tooLong.body, "");
}

TEST_F(WebServerTest, AFailureTellsWhetherTheRequestMayHaveArrived) {
    EXPECT_TRUE(Fetch({.url = "http://127.0.0.1:1/"}).neverLeft);
    EXPECT_TRUE(Fetch({.url = "http://nowhere.invalid/"}).neverLeft);
    EXPECT_FALSE(Fetch({.url = "/stalls", .timeoutSeconds = 0.05f}).neverLeft);
    EXPECT_FALSE(Fetch({.url = "/echo", .largestBody = 1}).neverLeft);
    EXPECT_FALSE(Fetch({.url = "/echo"}).neverLeft);
}

// Answers the first request, and breaks the connection at each later one as soon as it has been read.
class BreakingServer {
public:
    BreakingServer() {
        sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof address;
        bind(m_listener, reinterpret_cast<sockaddr*>(&address), size);
        listen(m_listener, 5);
        getsockname(m_listener, reinterpret_cast<sockaddr*>(&address), &size);
        url = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port));
        m_thread = std::thread([this] {
            while (Accept()) Serve();
        });
    }
    ~BreakingServer() {
        for (const int open : {m_listener, m_client.load()}) shutdown(open, SHUT_RDWR);
        m_thread.join();
        close(m_listener);
    }

    std::string url;
    std::atomic<int> requests = 0;

private:
    bool Accept() {
        m_client = accept(m_listener, nullptr, nullptr);
        return m_client >= 0;
    }

    void Serve() {
        constexpr std::string_view kAnswer = "HTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\nok";
        char bytes[4096];
        while (recv(m_client, bytes, sizeof bytes, 0) > 0 && ++requests == 1)
            send(m_client, kAnswer.data(), kAnswer.size(), 0);
        close(m_client);
    }

    const int m_listener = socket(AF_INET, SOCK_STREAM, 0);
    std::atomic<int> m_client = -1;
    std::thread m_thread;
};

TEST(Web, ARequestOnAConnectionOfItsOwnArrivesOnce) {
    TestWorld world;
    Web::UseNetwork();
    BreakingServer server;
    for (const bool succeeds : {true, false}) {
        const auto call = Web::Send({.method = "POST", .url = server.url, .body = "{}", .mayShareConnection = false});
        while (!call->IsDone()) world.Step();
        EXPECT_EQ(call->Response().Succeeded(), succeeds);
        EXPECT_FALSE(call->Response().neverLeft);
    }
    EXPECT_EQ(server.requests, 2);
}

TEST(Web, AnswersInALaterFrameEvenWhileTheGameIsPaused) {
    TestWorld world;
    Time::SetScale(0);
    Web::AnswerWith([](const WebRequest& request) { return WebResponse{.status = 200, .body = request.url}; });
    std::string heard;
    const auto note = [&](const WebResponse& response) { heard += response.body; };
    Web::Send({.url = "a"}, [&](const WebResponse& response) {
        note(response);
        Web::Send({.url = "b"}, note);
    });

    EXPECT_EQ(heard, "");
    world.Step();
    EXPECT_EQ(heard, "a");
    world.Step();
    EXPECT_EQ(heard, "ab");
}

TEST(Web, AStandInThatKeepsSilentRunsIntoTheTimeOut) {
    TestWorld world;
    Web::AnswerWith([](const WebRequest&) { return std::nullopt; });
    const auto call = Web::Send({.url = "a", .timeoutSeconds = 2});
    world.Play(1.9f);
    EXPECT_FALSE(call->IsDone());
    world.Play(0.2f);
    EXPECT_EQ(call->Response().error, "Request timeout");
}

TEST(Web, ARunSteppedByHandStaysOffTheNetwork) {
    TestWorld world;
    const auto call = Web::Send({.url = "http://127.0.0.1:1/"});
    world.Step();
    EXPECT_EQ(call->Response().error, "No network");
}

}  // namespace
