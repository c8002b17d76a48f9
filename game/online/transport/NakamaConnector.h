#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "game/online/transport/GameServerClient.h"

// Where the game is logged in at its server. Two logins run side by side: the device's own, and one of a service that
// the player is signed in to, which comes first once it is there.
class NakamaConnector {
public:
    using Outcome = std::function<void(bool success)>;
    static constexpr std::string_view _sessionPreference = "nakama.session";
    static constexpr std::string_view _deviceIdPreference = "nakama.deviceId";

    static GameServerClient& Client() { return GameServerClient::Instance(); }
    static const GameServerSession& Session();  // without a user id while there is none
    static void SetSession(GameServerSession session);
    static bool EndSession(const GameServerSession& session);  // whether it was the one in use
    static const std::string& AuthToken();                     // of the last device login
    static bool Socket();                                      // others see the player as present

    static bool Available() { return Authenticated(); }
    static bool Authenticated() { return !Session().userID.empty(); }

    // Each logs the device in anew, after all sessions have been dropped. A login that fails is tried again by the next
    // Reconnect, which is also the only one that does nothing while another is under way.
    static void InitSession(std::function<void()> done = {});
    static void Connect(Outcome done);
    static void Reconnect(bool useGuest);
    static void Reset() { InitSession(); }
    static void Disconnect();  // the session stays, and a login through a service that is under way is dropped
    static void ShutDown();

    // A login through a service. When one through another service has been begun since, it ends without a word.
    static void AuthenticateFacebook(std::string_view accessToken, Outcome done);
    static void AuthenticateGoogleAsync(std::string_view token, std::optional<std::string> displayName, Outcome done);
    static void AuthenticateUserNamePassword(std::string_view username, std::string_view password,
                                             std::optional<std::string> displayName, Outcome done);

    static void GetDisplayName(std::function<void(std::string displayName)> done);  // of the account; "" without one
    static std::string GetDeviceId();
    static void SetDeviceId(std::string_view deviceId);
    static void RemoveDeviceId();

private:
    struct State;
    static State& Now();
};
