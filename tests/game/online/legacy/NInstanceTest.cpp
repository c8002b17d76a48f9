#include "game/online/legacy/NInstance.h"

#include <gtest/gtest.h>

#include "engine/core/Files.h"
#include "game/online/legacy/GSRequestTracker.h"
#include "game/online/legacy/NMessage.h"
#include "game/online/legacy/NTypedRequest.h"
#include "tests/support/TestGame.h"

namespace n_instance_test {

struct FakeSocket final : INakamaWebSocket {
    NakamaWebSocketState State() const override { return state; }
    void Initialize(bool) override {}
    void Open() override { state = NakamaWebSocketState::Open; }
    void Close() override { state = NakamaWebSocketState::Closed; }
    void Terminate() override { Close(); }
    void Send(std::string_view) override {}
    void SendBinary(std::string_view) override {}

    NakamaWebSocketState state = NakamaWebSocketState::None;
};

struct FakeTimer final : INakamaTimer {
    explicit FakeTimer(std::vector<FakeTimer*>& timers) { timers.push_back(this); }
    void Initialize(int, std::function<void()> tick) override { callback = std::move(tick); }
    void Trigger() override {}
    void Stop() override { callback = {}; }

    std::function<void()> callback;
};

struct FakePlatform final : INPlatform {
    void DebugMsg(std::string_view text) override { log.emplace_back(text); }
    void ExecuteOnMainThread(std::function<void()> action) override { action(); }
    std::unique_ptr<INakamaTimer> GetTimer() override { return std::make_unique<FakeTimer>(timers); }
    std::string MakeHmac(std::string_view, std::string_view) override { return "hmac"; }
    std::unique_ptr<INakamaWebSocket> GetSocket(std::string_view url, NSocketCallbacks callbacks) override {
        urls.emplace_back(url);
        socket = std::move(callbacks);
        return std::make_unique<FakeSocket>();
    }
    std::unique_ptr<INakamaWebSocket> GetBinarySocket(std::string_view url, NSocketCallbacks callbacks) override {
        return GetSocket(url, std::move(callbacks));
    }
    void Tick() {
        for (size_t i = 0; i < timers.size(); ++i)
            if (timers[i]->callback) std::function(timers[i]->callback)();
    }

    std::vector<FakeTimer*> timers;
    std::vector<std::string> log, urls;
    NSocketCallbacks socket;
};

struct OldServer : TestGame {
    OldServer() {
        platform->ApiStage = "live";
        platform->ApiKey = "key";
        platform->ApiDomain = "example.org";
        platform->PersistentDataPath = folder.Path();
        platform->UserId = "odo";
        N::Initialise(platform);
    }

    TemporaryFolder folder;
    std::shared_ptr<FakePlatform> platform = std::make_shared<FakePlatform>();
};

TEST_F(OldServer, NoAnswerIsEverReadSoARequestEndsWithATimeOut) {
    EXPECT_EQ(platform->urls.at(0), "wss://live-key.example.org/ws/device/key?deviceOS=&deviceID=&SDK=");
    std::vector<std::string> heard;
    const auto hear = [&](const char* what) {
        return [&heard, what](const NAuthenticationResponse& response) {
            heard.push_back(what + response.Errors()->GetString("error").value_or(""));
        };
    };
    FacebookConnectRequest request;
    request.SetAccessToken("token").SetErrorOnSwitch(true);
    EXPECT_EQ(request.JSONString(),
              R"({ "@class": .FacebookConnectRequest, "accessToken": token, "errorOnSwitch": True})");
    request.Send(hear("good "), hear("bad "));
    GSRequestTracker::Send(request, hear("tracked "));
    EXPECT_EQ(GSRequestTracker::m_trackedRequests().size(), 1u);
    platform->Tick();
    platform->socket.onMessage(R"({"@class":".AuthenticatedConnectResponse","sessionId":"s"})");
    platform->Tick();
    EXPECT_FALSE(N::Available());
    EXPECT_TRUE(heard.empty());
    Pass(TimeSpan::FromSeconds(16));
    platform->Tick();
    EXPECT_EQ(heard, (std::vector<std::string>{"bad timeout", "tracked timeout"}));
    EXPECT_TRUE(GSRequestTracker::m_trackedRequests().empty());
}

TEST_F(OldServer, ADurableRequestStaysQueuedAndItsFileHoldsNothing) {
    N::SendDurable(NRequest("Gift"));
    platform->Tick();
    Pass(TimeSpan::FromHours(1));
    platform->Tick();
    EXPECT_EQ(N::DurableQueueCount(), 1);
    EXPECT_EQ(Files::Read(folder.Path() + "/n_default_odo.dat"), "\n");
    N::Instance().RemoveDurableQueueEntry(*N::Instance().DurableQueueEntries().front().GetString("requestId"));
    EXPECT_EQ(N::DurableQueueCount(), 0);
}

TEST_F(OldServer, ARequestIsCompletedForWhoeverWaits) {
    const NObject failure = [] {
        NObject response(".X");
        response.AddString("error", "no");
        return response;
    }();
    std::string heard;
    NRequest request("Foo");
    request.AddNumber("five", 5).AddBoolean("yes", true);
    request.SetCallback([&](const NObject&) { heard += "success "; });
    request.Complete(N::Instance(), failure);
    request.SetCallbacks({}, [&](const NObject&) { heard += "error "; });
    request.Complete(N::Instance(), failure);
    EXPECT_EQ(heard, "success error ");
    EXPECT_EQ(request.DeepCopy().ToJson(), R"({"@class":".Foo","five":"5","yes":"True"})");
    EXPECT_EQ(request.GetResponseTimeout(), N::RequestTimeout);
}

TEST_F(OldServer, TuningThatMakesNoSenseIsReplaced) {
    NInstance& instance = NInstance::GetInstance("other");
    instance.SetRetryBase(-1);
    instance.SetRetryMax(2000);
    instance.SetDurableConcurrentRequests(0);
    EXPECT_EQ(instance.RetryBase(), 2000);
    EXPECT_EQ(instance.RetryMax(), 60000);
    EXPECT_EQ(instance.DurableConcurrentRequests(), 1);
    EXPECT_EQ(NInstance::AllInstances().size(), 2u);
    EXPECT_EQ(NInstance::Unscramble(NInstance::Scramble("a text")), "a text");
    NObject message(".ScriptMessage");
    EXPECT_THROW(NMessageHandler::HandleMessage(instance, message), std::invalid_argument);
}

}  // namespace n_instance_test
