/*
 * Turns the game's requests into HTTP calls with JSON bodies, and the replies into typed answers.
 * Logging in goes out with the server's key and then fetches the account to complete the session.
 * Calls of a session pass through SendAs and SendWithLogin, which add the present token, renew it
 * after a 401 and repeat the call once. They all end in Send, which shares one span of patience
 * among its repeats.
 */
#include "game/online/transport/DeployedServerClient.h"

#include <fmt/format.h>

#include "engine/core/Time.h"
#include "engine/platform/Opener.h"
#include "engine/platform/Web.h"
#include "game/foundation/data/Base64.h"
#include "game/foundation/data/Invariant.h"
#include "game/foundation/data/ZRData.h"
#include "game/foundation/data/ZRJSONUtil.h"

namespace deployed_server {

// Compared as text, so another name for this machine gets https.
constexpr std::string_view kThisMachine = "127.0.0.1";
constexpr size_t kLargestAnswer = 4 << 20;  // bytes
constexpr int kUnauthorised = 401;

// An object of those texts that are not empty.
JsonValue Texts(std::initializer_list<std::pair<const char*, std::string_view>> texts) {
    // An empty text leaves its member out, so the server is not sent an empty name when
    // UpdateAccount is given just one of the two.
    JsonValue::Object members;
    for (const auto& [name, text] : texts)
        if (!text.empty()) members.emplace_back(name, JsonValue{std::string(text)});
    return {std::move(members)};
}

}  // namespace deployed_server

DeployedServerClient::Settings DeployedServerClient::ReadLocalSettings() {
    const ZRData& data = ZRData::GetInstance();
    Settings settings{._host = data.GetValue("host").value_or("")};
    // A port that is missing or no number leaves the default in place.
    settings._port = Invariant::ParseInt(data.GetValue("port").value_or("")).value_or(settings._port);
    settings._serverKey = data.GetValue("data01").value_or(settings._serverKey);
    return settings;
}

// Basic authorisation encodes a name and a password with a colon between them. The key is the name
// and the password is empty, hence the colon at the end.
DeployedServerClient::DeployedServerClient(const Settings& settings)
    : m_address(fmt::format("{}://{}:{}", settings._host == deployed_server::kThisMachine ? "http" : _scheme,
                            settings._host, settings._port)),
      m_serverAuthorisation("Basic " + Base64::Encode(settings._serverKey + ":")) {}

void DeployedServerClient::Send(const Call& call, const std::string& authorisation, float patience, int repeatsLeft) {
    const WebRequest request{
        .method = call.method,
        .url = m_address + call.path,
        .headers = {{"Authorization", authorisation}, {"Content-Type", "application/json"}},
        .body = call.body,
        .timeoutSeconds = patience,
        .followsRedirects = false,
        .largestBody = deployed_server::kLargestAnswer,
        .mayShareConnection = false,
    };
    Web::Send(request, [=, this, self = Ref(this), sentAt = Time::UnscaledNow()](const WebResponse& response) {
        // Must come before any use of "this". When the client is gone, the call gets no reply.
        if (!self) return;
        // A request that fails after 4 of 30 seconds leaves 26 for the next one, so repeats never
        // lengthen the wait.
        const float patienceLeft = patience - (Time::UnscaledNow() - sentAt);
        if (response.neverLeft && repeatsLeft > 0 && patienceLeft > 0)
            return Send(call, authorisation, patienceLeft, repeatsLeft - 1);

        // A body that is no JSON becomes a null value, and the status and error decide alone.
        Reply reply{.status = response.status,
                    .body = JsonValue::Parse(response.body).value_or(JsonValue()),
                    .error = response.error};
        // Reply::Succeeded looks at the error text alone, so a failing status must always get one:
        // the server's message, or else such as "status 503". With status 0 the error from the way
        // there stays.
        if (response.status != 0 && !response.Succeeded()) {
            reply.error = ZRJSONUtil::GetString(reply.body, "message");
            if (reply.error.empty()) reply.error = fmt::format("status {}", response.status);
        }
        call.onReply(reply);
    });
}

// Logins.

void DeployedServerClient::SendAs(const GameServerSession& session, Call call) {
    // Does nothing when the login is known. The game keeps sending its first tokens, which must
    // not replace renewed ones.
    m_logins.try_emplace(session.token, Login{.token = session.token, .refreshToken = session.refreshToken});
    SendWithLogin(session.token, call);
}

// The login must be in m_logins, or "at" throws. SendAs puts it there, and a repeat looks for it
// first.
void DeployedServerClient::SendWithLogin(const std::string& session, const Call& call) {
    Login& login = m_logins.at(session);
    // The old token would be turned down, so the call waits until Renew sends it or fails it.
    if (login.isRenewing) return login.waiting.push_back(call);

    Call attempt = call;
    // Keeps the token this attempt went out with, to tell later whether another call has had it
    // renewed meanwhile.
    attempt.onReply = [=, this, token = login.token](const Reply& reply) {
        // A second 401, after a renewal, goes to the caller; otherwise the two could go round
        // without end.
        if (reply.status != deployed_server::kUnauthorised || call.wasRepeated) return call.onReply(reply);
        const auto now = m_logins.find(session);
        // A renewal was refused while this call was under way, and the login is gone.
        if (now == m_logins.end())
            return call.onReply({.status = reply.status, .error = reply.error, .loginEnded = true});
        // Say two calls get a 401 for the same token. The first starts the renewal and the second
        // joins it; if the second's 401 comes after the renewal, the tokens differ and it is sent
        // again at once. Renew must come before SendWithLogin, so that the repeat waits for the
        // new token.
        if (now->second.token == token && !now->second.isRenewing) Renew(session);
        Call again = call;
        again.wasRepeated = true;
        SendWithLogin(session, again);
    };
    Send(attempt, "Bearer " + login.token);
}

void DeployedServerClient::Renew(const std::string& session) {
    Login& login = m_logins.at(session);
    login.isRenewing = true;
    const auto onReply = [=, this](const Reply& reply) {
        Login& login = m_logins.at(session);
        // Cleared before the waiting calls are sent, or SendWithLogin would put them back in the
        // queue.
        login.isRenewing = false;
        // Taken out first, because the login may be erased below, and handlers may start new
        // calls.
        const std::vector<Call> waiting = std::exchange(login.waiting, {});
        const std::string token = reply.Succeeded() ? ZRJSONUtil::GetString(reply.body, "token") : "";
        if (!token.empty()) {
            login.token = token;
            // The next renewal needs this one, not the one the game holds.
            login.refreshToken = ZRJSONUtil::GetString(reply.body, "refresh_token");
            for (const Call& call : waiting) SendWithLogin(session, call);
            return;
        }
        // Without an answer, or with the server in trouble, the next call tries again.
        const bool refused = reply.status >= 400 && reply.status < 500;
        // A 4xx is final. Status 0 or 503 keeps the login and its refresh token.
        if (refused) m_logins.erase(session);
        for (const Call& call : waiting)
            call.onReply({.status = reply.status, .error = reply.error, .loginEnded = refused});
    };
    // Goes straight to Send with the server's key, so a 401 here does not start another renewal.
    Send({.method = "POST",
          .path = "/v2/account/session/refresh",
          .body = deployed_server::Texts({{"token", login.refreshToken}}).ToJson(),
          .onReply = onReply},
         m_serverAuthorisation);
}

void DeployedServerClient::Authenticate(std::string_view pathAndQuery, const JsonValue& body,
                                        Handler<GameServerSession> handler) {
    const auto onReply = [=, this](const Reply& reply) {
        if (!reply.Succeeded()) return handler({.error = reply.error});
        const GameServerSession session{.token = ZRJSONUtil::GetString(reply.body, "token"),
                                        .refreshToken = ZRJSONUtil::GetString(reply.body, "refresh_token")};
        // The first reply is read for its tokens only; the ids come from the account. If that
        // fails, the whole login counts as failed. Should the token be renewed on the way, the
        // session still carries the first one, by which m_logins knows it.
        GetAccount(session, [=](const GameServerAnswer<GameServerAccount>& answer) {
            if (!answer) return handler({.error = answer.error});
            GameServerSession complete = session;
            complete.userID = answer.value->userID;
            complete.userName = answer.value->userName;
            handler({.value = complete});
        });
    };
    Send({.method = "POST",
          .path = fmt::format("/v2/account/authenticate/{}", pathAndQuery),
          .body = body.ToJson(),
          .onReply = onReply},
         m_serverAuthorisation);
}

void DeployedServerClient::AuthenticateDevice(std::string_view deviceID, Handler<GameServerSession> handler) {
    Authenticate("device?create=true", deployed_server::Texts({{"id", deviceID}}), std::move(handler));
}

void DeployedServerClient::AuthenticateEmail(std::string_view email, std::string_view password,
                                             std::string_view userName, Handler<GameServerSession> handler) {
    // The name stands in the query, where a bare "&" would end it and begin another parameter.
    // Email and password travel in the body.
    Authenticate("email?create=true&username=" + PercentEncoded(userName),
                 deployed_server::Texts({{"email", email}, {"password", password}}), std::move(handler));
}

void DeployedServerClient::AuthenticateGoogle(std::string_view token, Handler<GameServerSession> handler) {
    Authenticate("google?create=true", deployed_server::Texts({{"token", token}}), std::move(handler));
}

void DeployedServerClient::AuthenticateFacebook(std::string_view token, Handler<GameServerSession> handler) {
    Authenticate("facebook?create=true&sync=true", deployed_server::Texts({{"token", token}}), std::move(handler));
}

// Calls.

void DeployedServerClient::UpdateAccount(const GameServerSession& session, std::string_view userName,
                                         std::string_view displayName, Handler<Done> handler) {
    SendAs(session, {.method = "PUT",
                     .path = "/v2/account",
                     .body = deployed_server::Texts({{"username", userName}, {"display_name", displayName}}).ToJson(),
                     .onReply = [=](const Reply& reply) {
                         // An answer counts as good when it holds a value, so success needs the
                         // empty Done.
                         handler(reply.Succeeded() ? GameServerAnswer<Done>{.value = Done()} : reply.Failure<Done>());
                     }});
}

void DeployedServerClient::GetAccount(const GameServerSession& session, Handler<GameServerAccount> handler) {
    SendAs(session, {.method = "GET", .path = "/v2/account", .onReply = [=](const Reply& reply) {
                         if (!reply.Succeeded()) return handler(reply.Failure<GameServerAccount>());
                         const JsonValue* found = reply.body.Find("user");
                         const JsonValue user = found ? *found : JsonValue();
                         GameServerAccount account{.userID = ZRJSONUtil::GetString(user, "id"),
                                                   .userName = ZRJSONUtil::GetString(user, "username"),
                                                   .displayName = ZRJSONUtil::GetString(user, "display_name")};
                         // A reply without "user" leaves all three texts empty and ends here as
                         // well.
                         if (account.userID.empty()) return handler({.error = "the account has no id"});
                         handler({.value = std::move(account)});
                     }});
}

void DeployedServerClient::Rpc(const GameServerSession& session, std::string_view id, std::string payload,
                               Handler<std::string> handler) {
    // The payload is itself JSON text and is sent as one JSON string, so {"a":1} travels as
    // "{\"a\":1}". The answer's payload is text in the same way, and the caller parses it.
    SendAs(session, {.method = "POST",
                     .path = fmt::format("/v2/rpc/{}", id),
                     .body = JsonValue{std::move(payload)}.ToJson(),
                     .onReply = [=](const Reply& reply) {
                         handler(reply.Succeeded() ? GameServerAnswer<std::string>{.value = ZRJSONUtil::GetString(
                                                                                       reply.body, "payload")}
                                                   : reply.Failure<std::string>());
                     }});
}
