/*
 * Checks DeployedServerClient against an HTTP server on the loopback address, and, where a cut
 * connection or a fixed address is needed, against answers given through Web::AnswerWith.
 * WireServer answers on its own threads and logs requests, while the tests step the world until
 * the client's handlers have run and then compare answers and log. The set of valid tokens links
 * the two sides: logins and refreshes add to it, and a test empties it to force a renewal.
 */
#include "game/online/transport/DeployedServerClient.h"

#include <gmock/gmock.h>
#include <httplib.h>

#include <atomic>
#include <mutex>
#include <set>
#include <thread>

#include "engine/platform/Web.h"
#include "game/foundation/data/JsonValue.h"
#include "game/foundation/data/ZRData.h"
#include "tests/support/TestWorld.h"

namespace deployed_server_test {

using httplib::Request;
using httplib::Response;

// A small server of the real kind. Its tokens are valid as long as they are in a set, and a refresh token opens one
// more of them.
class WireServer {
public:
    WireServer() {
        m_server.Post("/v2/account/authenticate/(.*)", [this](const Request& request, Response& response) {
            // Refused before it is logged, so a login line also shows that the header was right.
            if (request.get_header_value("Authorization") != "Basic a2V5Og==") return Refuse(response, 401);
            Log("login " + request.matches[1].str() + Query(request) + " " + request.body);
            Grant(response);
        });
        m_server.Post("/v2/account/session/refresh", [this](const Request& request, Response& response) {
            // Logged before the check, so a refused renewal counts too.
            Log("refresh");
            if (refusesRefresh || request.body != R"({"token":"refresh"})") return Refuse(response, 401);
            Grant(response);
        });
        // Leaves no line in the log, so the expected lists do not show this request, although the
        // user's ID and name come from here and not from the token reply.
        m_server.Get("/v2/account", Checked([](const Request&, Response& response) {
                         response.set_content(R"({"user":{"id":"u1","username":"odo"}})", "application/json");
                     }));
        m_server.Put("/v2/account", Checked([this](const Request& request, Response& response) {
                         Log("rename " + request.body);
                         response.set_content("{}", "application/json");
                     }));
        m_server.Post("/v2/rpc/(.*)", Checked([this](const Request& request, Response& response) {
                          const std::string id = request.matches[1];
                          Log("call " + id + " " + request.body);
                          if (id == "Missing") return Refuse(response, 404);
                          if (id == "Moved") return response.set_redirect("/v2/account");
                          if (id == "Broken") return response.set_content("<html>", "text/html");
                          // The payload is a JSON text held as a string, so ToJson escapes its
                          // quotes and backslash once more. The client has to undo that one layer
                          // and no other.
                          response.set_content(
                              JsonValue{JsonValue::Object{{"payload", {std::string(R"({"a":"ü\n"})")}}}}.ToJson(),
                              "application/json");
                      }));
        m_server.set_tcp_nodelay(true);
        m_server.set_keep_alive_max_count(1);
        // Binding comes first because Wire builds its client from this port. The wait after the
        // thread's start lets the destructor's stop find a running server.
        port = m_server.bind_to_any_port("127.0.0.1");
        m_thread = std::thread([this] { m_server.listen_after_bind(); });
        while (!m_server.is_running()) std::this_thread::yield();
    }
    ~WireServer() {
        m_server.stop();
        m_thread.join();
    }

    void LetTokensRunOut() {
        const std::scoped_lock lock(m_mutex);
        m_valid.clear();
    }
    std::vector<std::string> TakeLog() {
        const std::scoped_lock lock(m_mutex);
        return std::exchange(m_log, {});
    }

    int port = 0;
    std::atomic<bool> refusesRefresh = false;

private:
    static std::string Query(const Request& request) {
        std::string text;
        // The parameters come sorted by name and already decoded. A username o&o that was sent
        // escaped is logged as &username=o&o; unescaped, it would fall apart into username=o and a
        // second parameter named o.
        for (const auto& [name, value] : request.params) text += "&" + name + "=" + value;
        return text;
    }
    static void Refuse(Response& response, int status) {
        response.status = status;
        response.set_content(R"({"code":5,"message":"no way","error":["of","any","type"]})", "application/json");
    }
    void Grant(Response& response) {
        const std::scoped_lock lock(m_mutex);
        // Tokens are t1, t2 and so on. A new one leaves the earlier ones valid, so an older
        // session keeps working.
        const std::string token = "t" + std::to_string(++m_tokens);
        m_valid.insert("Bearer " + token);
        response.set_content(R"({"token":")" + token + R"(","refresh_token":"refresh"})", "application/json");
    }
    httplib::Server::Handler Checked(httplib::Server::Handler handler) {
        return [this, handler](const Request& request, Response& response) {
            {
                // The lock must end before the handler runs: handlers call Log, which takes the
                // same mutex, and it is not recursive. A refused request returns here and so
                // leaves no line in the log.
                const std::scoped_lock lock(m_mutex);
                if (!m_valid.contains(request.get_header_value("Authorization"))) return Refuse(response, 401);
            }
            handler(request, response);
        };
    }
    void Log(std::string line) {
        const std::scoped_lock lock(m_mutex);
        m_log.push_back(std::move(line));
    }

    httplib::Server m_server;
    std::thread m_thread;
    std::mutex m_mutex;
    std::vector<std::string> m_log;
    std::set<std::string> m_valid;
    int m_tokens = 0;
};

struct Wire : testing::Test {
    Wire() { Web::UseNetwork(); }

    template <class T>
    GameServerAnswer<T> Await(const std::function<void(GameServerClient::Handler<T>)>& ask) {
        std::optional<GameServerAnswer<T>> answer;
        ask([&](GameServerAnswer<T> given) { answer = std::move(given); });
        EXPECT_FALSE(answer) << "inside the call";
        StepUntil([&] { return answer.has_value(); });
        return *answer;
    }
    void StepUntil(const std::function<bool()>& condition) {
        while (!condition()) {
            world.Step();
            // The server works in real time on other threads, so the loop gives it some between
            // two steps.
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }
    GameServerSession LogIn() {
        return Await<GameServerSession>([&](auto done) { client.AuthenticateDevice("device-id-1", done); })
            .value.value();
    }
    GameServerAnswer<std::string> Rpc(const GameServerSession& session, std::string_view id) {
        return Await<std::string>([&](auto done) { client.Rpc(session, id, R"({"v":"5"})", done); });
    }

    TestWorld world;
    WireServer server;
    // Must stay below server, as members are built in this order and the port is read here. At the
    // end the client goes first, while the server still runs.
    DeployedServerClient client{{._host = "127.0.0.1", ._port = server.port, ._serverKey = "key"}};
};

TEST_F(Wire, EachLoginHasItsOwnWayAndEndsWithTheAccount) {
    const GameServerSession session = LogIn();
    EXPECT_EQ(session.userID, "u1");
    EXPECT_EQ(session.userName, "odo");
    Await<GameServerSession>([&](auto done) { client.AuthenticateEmail("o@x.invalid", "pass", "o&o", done); });
    Await<GameServerSession>([&](auto done) { client.AuthenticateGoogle("g", done); });
    Await<GameServerSession>([&](auto done) { client.AuthenticateFacebook("f", done); });
    Await<GameServerClient::Done>([&](auto done) { client.UpdateAccount(session, "odo", "Odo \"<b>\"", done); });
    EXPECT_THAT(
        server.TakeLog(),
        testing::ElementsAre(R"(login device&create=true {"id":"device-id-1"})",
                             R"(login email&create=true&username=o&o {"email":"o@x.invalid","password":"pass"})",
                             R"(login google&create=true {"token":"g"})",
                             R"(login facebook&create=true&sync=true {"token":"f"})",
                             R"(rename {"username":"odo","display_name":"Odo \"<b>\""})"));
}

TEST_F(Wire, ACallSendsAndBringsOneText) {
    const GameServerSession session = LogIn();
    server.TakeLog();
    EXPECT_EQ(Rpc(session, "GetTime").value, "{\"a\":\"ü\\n\"}");
    EXPECT_THAT(server.TakeLog(), testing::ElementsAre(R"(call GetTime "{\"v\":\"5\"}")"));
    EXPECT_EQ(Rpc(session, "Missing").error, "no way");
    EXPECT_EQ(Rpc(session, "Moved").error, "status 302");
    EXPECT_EQ(Rpc(session, "Broken").value, "");
}

TEST_F(Wire, ATokenThatHasRunOutIsRenewedOnceForAllWhoWait) {
    const GameServerSession session = LogIn();
    // The session stays as the login made it, with t1, while the renewals hand out t2, t3 and t4.
    // The client itself has to carry the new token to the waiting calls.
    for (int round = 0; round < 3; ++round) {
        server.LetTokensRunOut();
        server.TakeLog();
        int answered = 0;
        // A good answer adds 1 and a failed one 100, so only five good answers make 5; four good
        // and one failed would make 104.
        for (int i = 0; i < 5; ++i)
            client.Rpc(session, "GetTime", "{}", [&](const auto& answer) { answered += answer ? 1 : 100; });
        StepUntil([&] { return answered >= 5; });
        EXPECT_EQ(answered, 5);
        const std::vector<std::string> log = server.TakeLog();
        EXPECT_EQ(std::ranges::count(log, "refresh"), 1);
        // Five calls and one refresh. The first tries with the old token are stopped in Checked
        // before they reach the log.
        EXPECT_EQ(log.size(), 6u);
    }
}

TEST_F(Wire, ARefusedRenewalEndsTheLoginForEveryCall) {
    const GameServerSession session = LogIn();
    server.LetTokensRunOut();
    server.refusesRefresh = true;
    int ended = 0;
    for (int i = 0; i < 3; ++i)
        client.Rpc(session, "GetTime", "{}", [&](const auto& answer) { ended += answer.sessionEnded ? 1 : 100; });
    StepUntil([&] { return ended >= 3; });
    EXPECT_EQ(ended, 3);
    EXPECT_TRUE(Rpc(session, "GetTime").sessionEnded);
    server.refusesRefresh = false;
    // The refusal ended one login, not the client: a new login gets a fresh token and its call
    // succeeds.
    EXPECT_TRUE(Rpc(LogIn(), "GetTime"));
}

// Whatever a call does at the server, it does once.
TEST_F(Wire, OnlyACallThatNeverArrivedIsRepeated) {
    const GameServerSession session{.userID = "u1", .token = "t", .refreshToken = "r"};
    // A request that never left is sent 6 times, the first try and five repeats, before its error
    // is handed on. One that may have arrived is sent once.
    for (const auto& [neverLeft, sent] : {std::pair{true, 6}, {false, 1}}) {
        int requests = 0;
        Web::AnswerWith([&, neverLeft = neverLeft](const WebRequest& request) {
            EXPECT_FALSE(request.followsRedirects || request.mayShareConnection);
            ++requests;
            return WebResponse{.error = "cut", .neverLeft = neverLeft};
        });
        const auto answer = Rpc(session, "ClaimDailyReturnReward");
        EXPECT_EQ(answer.error, "cut");
        EXPECT_FALSE(answer.sessionEnded);
        EXPECT_EQ(requests, sent);
    }
}

TEST(DeployedServer, TheLocalSettingsNameIt) {
    TestWorld world;
    EXPECT_EQ(DeployedServerClient::ReadLocalSettings()._host, "");
    ZRData::GetInstance().SetValue("host", "play.example.org");
    ZRData::GetInstance().SetValue("data01", "key");
    Web::AnswerWith([](const WebRequest& request) {
        // Only the host and data01 were set, so https and port 443 are what the client uses
        // without further settings.
        EXPECT_EQ(request.url, "https://play.example.org:443/v2/account/authenticate/device?create=true");
        return WebResponse{.error = "seen"};
    });
    GameServerClient::Start();
    std::string error;
    GameServerClient::Instance().AuthenticateDevice("device-id-1", [&](const auto& answer) { error = answer.error; });
    // One step is enough to bring the answer, as no socket is involved.
    world.Step();
    EXPECT_EQ(error, "seen");
}

}  // namespace deployed_server_test
