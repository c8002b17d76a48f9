/*
 * Holds logins and calls with their replies until a test answers them by kind or function id, the
 * oldest match first. Account updates are answered at once while answersAccountUpdates is set, and
 * a request for an account fails at once.
 */
#pragma once

#include <algorithm>
#include <stdexcept>
#include <vector>

#include "game/online/transport/GameServerClient.h"

// A server that notes what it is asked, and answers when the test does.
struct FakeGameServer : GameServerClient {
    struct Login {
        std::string kind, credentials;
        Handler<GameServerSession> reply;
    };
    struct Call {
        std::string id, payload, userID;
        Handler<std::string> reply;
    };

    void AuthenticateDevice(std::string_view id, Handler<GameServerSession> reply) override {
        logins.push_back({"device", std::string(id), std::move(reply)});
    }
    void AuthenticateEmail(std::string_view email, std::string_view password, std::string_view,
                           Handler<GameServerSession> reply) override {
        // The two parts are joined by a space into one string to compare, as in "name secret". The
        // third argument is not kept.
        logins.push_back({"email", std::string(email) + " " + std::string(password), std::move(reply)});
    }
    void AuthenticateGoogle(std::string_view token, Handler<GameServerSession> reply) override {
        logins.push_back({"google", std::string(token), std::move(reply)});
    }
    void AuthenticateFacebook(std::string_view token, Handler<GameServerSession> reply) override {
        logins.push_back({"facebook", std::string(token), std::move(reply)});
    }
    void UpdateAccount(const GameServerSession&, std::string_view userName, std::string_view displayName,
                       Handler<Done> reply) override {
        accountUpdates.push_back(std::string(userName) + " " + std::string(displayName));
        // Both lists gain one entry for each update, so the same index names an update and its
        // reply. The reply stays in the list after it has been answered.
        openAccountUpdates.push_back(std::move(reply));
        if (answersAccountUpdates) openAccountUpdates.back()({.value = Done()});
    }
    void GetAccount(const GameServerSession&, Handler<GameServerAccount> reply) override { reply({.error = "none"}); }
    void Rpc(const GameServerSession& session, std::string_view id, std::string payload,
             Handler<std::string> reply) override {
        // The user id is copied out of the session, so a test can see for whom the call was made.
        calls.push_back({std::string(id), std::move(payload), session.userID, std::move(reply)});
    }

    // Answers the oldest login of that kind. Without a user id it is refused.
    void AnswerLogin(std::string_view kind, const std::string& userID) {
        // The login leaves the list before its reply runs, so a reply that logs in again adds a
        // new entry and does not disturb this one.
        const auto login = Take(logins, [&](const Login& login) { return login.kind == kind; });
        if (userID.empty()) return login.reply({.error = "refused"});
        // The whole session follows from the id: "ash" gets the user name "ash-name" and the token
        // "ash-token".
        login.reply(
            {.value = GameServerSession{.userID = userID, .userName = userID + "-name", .token = userID + "-token"}});
    }
    // Answers the oldest call of that function; without a text it is lost.
    void Answer(std::string_view id, std::optional<std::string> text) {
        const auto call = Take(calls, [&](const Call& call) { return call.id == id; });
        // An empty text still counts as an answer. Only nullopt makes the call fail.
        call.reply(text ? GameServerAnswer<std::string>{.value = text}
                        : GameServerAnswer<std::string>{.error = "lost"});
    }

    std::vector<Login> logins;
    std::vector<Call> calls;
    std::vector<std::string> accountUpdates;
    std::vector<Handler<Done>> openAccountUpdates;
    bool answersAccountUpdates = true;

private:
    template <class T>
    static T Take(std::vector<T>& asked, const auto& isMeant) {
        const auto found = std::ranges::find_if(asked, isMeant);
        // Answering something that was never asked is an error in the test, and the throw also
        // keeps the end iterator from being dereferenced below.
        if (found == asked.end()) throw std::logic_error("the server was not asked for this");
        // Moved out first, because erase destroys the entry and shifts the later ones into its
        // place.
        T taken = std::move(*found);
        asked.erase(found);
        return taken;
    }
};
