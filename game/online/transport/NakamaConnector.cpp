/*
 * Keeps the sessions of the game in one State and fills them from the answers to login requests.
 * InitSession empties both sessions, logs in with the stored device id and fills the device's
 * session; the logins through services go through Take, which fills the other. Session() chooses
 * between the two whenever it is asked. Results come through callbacks, so the state may have
 * changed between a request and its answer.
 */
#include "game/online/transport/NakamaConnector.h"

#include <fmt/format.h>

#include "engine/core/Log.h"
#include "engine/core/PerRun.h"
#include "engine/platform/Preferences.h"
#include "game/foundation/data/Guid.h"
#include "game/foundation/data/ZRData.h"

// What all the static methods share. Handlers reach it through Now() when they run and hold no
// reference to it.
struct NakamaConnector::State {
    using Handler = GameServerClient::Handler<GameServerSession>;
    enum class Service { None, Facebook, Google };

    // Drops what comes of a login through the service once another one has been begun.
    static auto WhileNewest(Service service, auto handler) {
        return [service, handler](const auto& result) {
            // Compared when the answer comes, not when the request is made. A dropped answer
            // reaches neither the session nor the caller.
            if (Now().newestLogin == service) handler(result);
        };
    }
    // Begins a login through the service, and takes the session that it brings.
    Handler Take(Service service, Handler done) {
        // Marked while the arguments of the request are still being built, so answers of another
        // service are already dropped when it goes out.
        newestLogin = service;
        return WhileNewest(service, [done](const GameServerAnswer<GameServerSession>& answer) {
            // Stored before done runs, so that Session() already gives the new one there. A
            // failure leaves the earlier session in place.
            if (answer) Now()._session = *answer.value;
            done(answer);
        });
    }

    GameServerSession _session;  // of a service
    GameServerSession deviceSession;
    Service newestLogin = Service::None;
    std::string _authToken;
    bool _socket = false;
    // From the start of InitSession until its answer; Reconnect and Disconnect look at it.
    bool busy = false;
};

namespace nakama_connector {

constexpr std::string_view kMailDomainSetting = "maildomain";
constexpr std::string_view kNoMailDomain = "players.invalid";  // enough for the game's own server

// The end of a login: the account takes the names that are given, and a failure is put into the log.
GameServerClient::Handler<GameServerSession> ThenName(std::string_view userName, std::optional<std::string> displayName,
                                                      std::string_view service, NakamaConnector::Outcome done) {
    // Generic, because it ends both the login and the account update, whose answers may differ in
    // type.
    const auto end = [service, done](const auto& answer) {
        if (!answer) Log::Info(fmt::format("Authenticate {} error: {}", service, answer.error));
        done(static_cast<bool>(answer));
    };
    // The name is copied, since the caller's text may be gone when the answer comes. The service
    // stays a view and so must be a literal.
    return [=, userName = std::string(userName)](const GameServerAnswer<GameServerSession>& answer) {
        // Without a display name the account is left as it is, and the login's own answer is the
        // outcome.
        if (!answer || !displayName) return end(answer);
        const GameServerSession& session = *answer.value;
        // An empty user name, as the Google login passes, keeps the one that the session brought.
        NakamaConnector::Client().UpdateAccount(session, userName.empty() ? session.userName : userName, *displayName,
                                                end);
    };
}

}  // namespace nakama_connector

NakamaConnector::State& NakamaConnector::Now() { return PerRun<State>(); }

const GameServerSession& NakamaConnector::Session() {
    // The user id decides, not the token. The result refers into the state, so copy it if it must
    // survive a later login or reset.
    return Now()._session.userID.empty() ? Now().deviceSession : Now()._session;
}

void NakamaConnector::SetSession(GameServerSession session) { Now()._session = std::move(session); }

bool NakamaConnector::EndSession(const GameServerSession& session) {
    // Asked before the loop, since clearing a session changes what Session() returns.
    const bool inUse = session.token == Session().token;
    // Both are compared, so a session that is not in use is dropped too. When the service's
    // session goes, the device's one takes over again.
    for (GameServerSession* known : {&Now()._session, &Now().deviceSession})
        if (known->token == session.token) *known = {};
    return inUse;
}

const std::string& NakamaConnector::AuthToken() { return Now()._authToken; }
bool NakamaConnector::Socket() { return Now()._socket; }

void NakamaConnector::InitSession(std::function<void()> done) {
    Now().busy = true;
    // Emptied before the request, so Authenticated() is false until a login succeeds.
    Now()._session = Now().deviceSession = {};
    // The first run makes an id and saves it; later runs find it and log in to the same account.
    // It must be there before the request that sends it.
    if (GetDeviceId().empty()) SetDeviceId(NewGuid());
    Client().AuthenticateDevice(GetDeviceId(), [done](const GameServerAnswer<GameServerSession>& answer) {
        Now().busy = false;
        if (answer) {
            Now().deviceSession = *answer.value;
            Now()._authToken = answer.value->token;
            Now()._socket = true;
            Preferences::SetString(_sessionPreference, answer.value->token);
        }
        // Runs after a failure too, with the sessions still empty. The callback may be left out,
        // hence the test.
        if (done) done();
    });
}

void NakamaConnector::Connect(Outcome done) {
    InitSession([done] { done(true); });
}

void NakamaConnector::Reconnect(bool /*useGuest*/) {
    if (!Now().busy) InitSession();
}

void NakamaConnector::Disconnect() {
    // No login is begun under None, so WhileNewest drops the answer of whichever service is still
    // under way.
    Now().newestLogin = State::Service::None;
    if (!Now().busy) ShutDown();
}

void NakamaConnector::ShutDown() { Now()._socket = false; }

void NakamaConnector::AuthenticateFacebook(std::string_view accessToken, Outcome done) {
    // There is no account update here, so the check within Take is enough.
    Client().AuthenticateFacebook(accessToken, Now().Take(State::Service::Facebook, [done](const auto& answer) {
        done(static_cast<bool>(answer));
    }));
}

void NakamaConnector::AuthenticateGoogleAsync(std::string_view token, std::optional<std::string> displayName,
                                              Outcome done) {
    constexpr auto kService = State::Service::Google;
    // Take guards the login's answer, but the account update is a second request. If a Facebook
    // login begins while that one runs, this wrapper keeps the older outcome silent.
    const auto onNamed = State::WhileNewest(kService, std::move(done));
    Client().AuthenticateGoogle(
        token, Now().Take(kService, nakama_connector::ThenName("", std::move(displayName), "Google", onNamed)));
}

void NakamaConnector::AuthenticateUserNamePassword(std::string_view username, std::string_view password,
                                                   std::optional<std::string> displayName, Outcome done) {
    const std::string domain = ZRData::GetInstance()
                                   .GetValue(nakama_connector::kMailDomainSetting)
                                   .value_or(std::string(nakama_connector::kNoMailDomain));
    constexpr auto kService = State::Service::Google;
    const auto onNamed = State::WhileNewest(kService, std::move(done));
    Client().AuthenticateEmail(fmt::format("{}@{}", username, domain), password, username,
                               Now().Take(kService, nakama_connector::ThenName(username, std::move(displayName),
                                                                               "username/password", onNamed)));
}

void NakamaConnector::GetDisplayName(std::function<void(std::string displayName)> done) {
    Client().GetAccount(Session(), [done](const GameServerAnswer<GameServerAccount>& answer) {
        // A failed request and an account without a display name look the same to the caller.
        done(answer ? answer.value->displayName : "");
    });
}

std::string NakamaConnector::GetDeviceId() { return Preferences::GetString(_deviceIdPreference); }
void NakamaConnector::SetDeviceId(std::string_view deviceId) {
    Preferences::SetString(_deviceIdPreference, deviceId);
    Preferences::Save();  // the server knows the player by it from the first login on
}
void NakamaConnector::RemoveDeviceId() { Preferences::Delete(_deviceIdPreference); }
