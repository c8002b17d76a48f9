/*
 * Drives the login code against a fake server whose answers the tests release by hand, to fix what
 * a given order of answers leaves behind. A test starts one or more logins, answers them by
 * service, and reads the outcome from the session's user, the stored preferences and the string of
 * callbacks heard.
 */
#include "game/online/transport/NakamaConnector.h"

#include <gtest/gtest.h>

#include "engine/platform/Preferences.h"
#include "tests/support/FakeGameServer.h"
#include "tests/support/TestWorld.h"

namespace nakama_connector_test {

struct Connector : testing::Test {
    static std::string UserID() { return NakamaConnector::Session().userID; }
    // Appends the name with + or -, so heard shows the order and number of callbacks as well as
    // their results. The callback captures this and must not outlive the fixture.
    auto Note(std::string what) {
        return [this, what](bool success) { heard += what + (success ? "+" : "-"); };
    }

    TestWorld world;
    FakeGameServer server;
    std::string heard;
};

TEST_F(Connector, TheDeviceKeepsItsIdAndItsAccount) {
    Preferences::SetString("nakama.deviceId", "");
    NakamaConnector::Reconnect(false);
    NakamaConnector::Reconnect(false);  // one is under way
    ASSERT_EQ(server.logins.size(), 1u);
    const std::string id = server.logins[0].credentials;
    EXPECT_EQ(id.size(), 36u);
    server.AnswerLogin("device", "");
    EXPECT_FALSE(NakamaConnector::Authenticated());

    NakamaConnector::Connect(Note("connected"));
    // The id of the failed attempt is used again instead of a fresh one, which keeps the device
    // tied to one account.
    EXPECT_EQ(server.logins.at(0).credentials, id);
    server.AnswerLogin("device", "phone");
    EXPECT_EQ(heard, "connected+");
    EXPECT_EQ(Preferences::GetString("nakama.session"), "phone-token");
    NakamaConnector::Disconnect();
    EXPECT_TRUE(NakamaConnector::Authenticated());
    NakamaConnector::Reconnect(false);
    EXPECT_FALSE(NakamaConnector::Authenticated());
}

TEST_F(Connector, AServicesAccountCountsWhicheverLoginEndsLast) {
    // In the second round the service answers first. The device's later answer must not take the
    // session back, though its token is still the one stored.
    for (const bool deviceFirst : {true, false}) {
        NakamaConnector::Reconnect(false);
        NakamaConnector::AuthenticateGoogleAsync("token", {}, Note("google"));
        server.AnswerLogin(deviceFirst ? "device" : "google", deviceFirst ? "phone" : "odo");
        EXPECT_EQ(UserID(), deviceFirst ? "phone" : "odo");
        server.AnswerLogin(deviceFirst ? "google" : "device", deviceFirst ? "odo" : "phone");
        EXPECT_EQ(UserID(), "odo");
        EXPECT_EQ(Preferences::GetString("nakama.session"), "phone-token");
    }
    EXPECT_TRUE(server.accountUpdates.empty());
    // Ending the service's session falls back to the device's account.
    EXPECT_TRUE(NakamaConnector::EndSession(NakamaConnector::Session()));
    EXPECT_EQ(UserID(), "phone");
}

TEST_F(Connector, ALoginThatAnotherServiceHasReplacedChangesNothing) {
    NakamaConnector::AuthenticateFacebook("face", Note("facebook"));
    NakamaConnector::AuthenticateUserNamePassword("odo", "secret", "Odo", Note("name"));
    EXPECT_EQ(server.logins.at(1).credentials, "odo@players.invalid secret");
    // The name login was started last, so it counts; the Facebook answer after it calls nobody
    // back and leaves the user alone.
    server.AnswerLogin("email", "odo");
    server.AnswerLogin("facebook", "face");
    EXPECT_EQ(heard, "name+");
    EXPECT_EQ(UserID(), "odo");
    EXPECT_EQ(server.accountUpdates, std::vector<std::string>{"odo Odo"});

    NakamaConnector::AuthenticateGoogleAsync("token", "Odo", Note("google"));
    server.AnswerLogin("google", "");
    EXPECT_EQ(heard, "name+google-");
    EXPECT_EQ(UserID(), "odo");

    // With the account update held open, the next login succeeds but is not yet reported. Facebook
    // then replaces it and Disconnect drops Facebook, so neither late answer adds to heard.
    server.answersAccountUpdates = false;
    NakamaConnector::AuthenticateGoogleAsync("token", "Odo", Note("late"));
    server.AnswerLogin("google", "odo");
    NakamaConnector::AuthenticateFacebook("face", Note("facebook"));
    server.openAccountUpdates.at(0)({.value = {}});
    NakamaConnector::Disconnect();
    server.AnswerLogin("facebook", "face");
    EXPECT_EQ(heard, "name+google-");
    EXPECT_EQ(UserID(), "odo");
}

}  // namespace nakama_connector_test
