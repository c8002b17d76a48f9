#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "engine/core/Service.h"

// A login at the game's server. The tokens are opaque, and never logged.
struct GameServerSession {
    std::string userID;
    std::string userName;
    std::string token;
    std::string refreshToken;
};

struct GameServerAccount {
    std::string userID;
    std::string userName;
    std::string displayName;  // as its owner typed it
};

// What came of a request: the value, or else why there is none.
template <class T>
struct GameServerAnswer {
    explicit operator bool() const { return value.has_value(); }

    std::optional<T> value;
    std::string error;          // the server's own words, or what went wrong on the way
    bool sessionEnded = false;  // the login that was used has run out for good
};

// What the game asks of its server, whether that stands on the network or runs inside the game. Every request is
// answered once, on the main thread in a later frame, never inside the call.
class GameServerClient : public Service<GameServerClient> {
public:
    struct Done {};
    template <class T>
    using Handler = std::function<void(GameServerAnswer<T>)>;

    virtual ~GameServerClient() = default;

    // Makes the one that the local settings name, or else the game's own. One that is already alive, such as a port's,
    // stays.
    static void Start();

    // Each makes the account when there is none yet.
    virtual void AuthenticateDevice(std::string_view deviceID, Handler<GameServerSession>) = 0;
    virtual void AuthenticateEmail(std::string_view email, std::string_view password, std::string_view userName,
                                   Handler<GameServerSession>) = 0;
    virtual void AuthenticateGoogle(std::string_view token, Handler<GameServerSession>) = 0;
    virtual void AuthenticateFacebook(std::string_view token, Handler<GameServerSession>) = 0;  // friends come along

    virtual void UpdateAccount(const GameServerSession&, std::string_view userName, std::string_view displayName,
                               Handler<Done>) = 0;
    virtual void GetAccount(const GameServerSession&, Handler<GameServerAccount>) = 0;

    // Runs the function `id` of the server. Payload and answer are the JSON text of one object.
    virtual void Rpc(const GameServerSession&, std::string_view id, std::string payload, Handler<std::string>) = 0;
};
