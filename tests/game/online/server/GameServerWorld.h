/*
 * Turns the callbacks of GameServerClient into return values, so that a test can send a call and
 * look into its reply in a few lines. Await plays the world until the handler has run, and logins
 * and calls alike go through it. Open keeps the login in session, which Call sends along; Ask
 * parses the reply, and the static helpers record a failure for a missing key and go on with a
 * default.
 */
#pragma once

#include <gtest/gtest.h>

#include <functional>
#include <optional>
#include <string>

#include "engine/core/WallClock.h"
#include "game/foundation/data/JsonValue.h"
#include "game/online/server/GameServer.h"
#include "tests/support/TestWorld.h"

// A player who is logged in at the game's own server, and calls it.
class GameServerWorld : public testing::Test {
protected:
    GameServerWorld() { Open(); }

    void Restart() {
        // The time is read before the restart and set again before Open, so the new login happens
        // at the moment where the game left off.
        const WallClock::Moment now = WallClock::UtcNow();
        world.Restart();
        WallClock::Set(now);
        Open();
    }

    template <class T>
    GameServerAnswer<T> Await(const std::function<void(GameServerClient::Handler<T>)>& ask) {
        std::optional<GameServerAnswer<T>> answer;
        ask([&](GameServerAnswer<T> given) { answer = std::move(given); });
        // The handler must not run before the call returns. Without an answer inside the limit of
        // 60, the caller gets one whose error says so.
        EXPECT_FALSE(answer) << "answered inside the call";
        world.PlayUntil([&] { return answer.has_value(); }, 60);
        return answer.value_or(GameServerAnswer<T>{.error = "never answered"});
    }

    GameServerAnswer<std::string> Call(std::string_view id, std::string payload = "{}") {
        return Await<std::string>(
            [&](auto handler) { GameServerClient::Instance().Rpc(session, id, payload, handler); });
    }
    // The reply, which must be an object.
    JsonValue Ask(std::string_view id, const std::string& payload = "{}") {
        const GameServerAnswer<std::string> answer = Call(id, payload);
        EXPECT_TRUE(answer) << id << ": " << answer.error;
        return JsonValue::Parse(answer.value.value_or("")).value_or(JsonValue());
    }

    // These look into an object that must outlast what they give.
    static const JsonValue& Member(const JsonValue& object, std::string_view key) {
        // Static, so that the reference returned for a missing key outlives this call.
        static const JsonValue kNone;
        const JsonValue* member = object.Find(key);
        EXPECT_TRUE(member) << key << " is missing in " << object.ToJson().substr(0, 300);
        return member ? *member : kNone;
    }
    static const JsonValue::List& List(const JsonValue& object, std::string_view key) {
        static const JsonValue::List kNone;
        const auto* list = Member(object, key).As<JsonValue::List>();
        return list ? *list : kNone;
    }
    static int Number(const JsonValue& object, std::string_view key) {
        // A value of another type gives 0 without a failure of its own.
        const auto* number = Member(object, key).As<int64_t>();
        return number ? static_cast<int>(*number) : 0;
    }
    static std::string Text(const JsonValue& object, std::string_view key) { return Member(object, key).ToText(); }

    TestWorld world;
    GameServerSession session;

private:
    void Open() {
        GameServerClient::Start();
        session = Await<GameServerSession>([](auto handler) {
                      GameServerClient::Instance().AuthenticateGoogle("token", handler);
                  }).value.value_or(GameServerSession());
    }
};
