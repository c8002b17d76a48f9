#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Ref.h"
#include "game/foundation/data/JsonValue.h"
#include "game/online/transport/GameServerClient.h"

// A server somewhere on the network, for all players. docs/deployed-server.md says how one is set up.
//
// What a call does there may not happen twice, so it is repeated only when it surely never arrived. Logins that run out
// are renewed by themselves.
class DeployedServerClient final : public GameServerClient, public Referable {
public:
    static constexpr std::string_view _scheme = "https";  // http for a server on this machine

    struct Settings {
        std::string _host;  // a name or an IPv4 address
        int _port = 443;
        std::string _serverKey = "Qm7sLw2Xk9TbHn4Z";
    };
    static Settings ReadLocalSettings();  // without a host there is no such server

    explicit DeployedServerClient(const Settings& settings);

    void AuthenticateDevice(std::string_view deviceID, Handler<GameServerSession>) override;
    void AuthenticateEmail(std::string_view email, std::string_view password, std::string_view userName,
                           Handler<GameServerSession>) override;
    void AuthenticateGoogle(std::string_view token, Handler<GameServerSession>) override;
    void AuthenticateFacebook(std::string_view token, Handler<GameServerSession>) override;
    void UpdateAccount(const GameServerSession&, std::string_view userName, std::string_view displayName,
                       Handler<Done>) override;
    void GetAccount(const GameServerSession&, Handler<GameServerAccount>) override;
    void Rpc(const GameServerSession&, std::string_view id, std::string payload, Handler<std::string>) override;

private:
    struct Reply {
        bool Succeeded() const { return error.empty(); }
        template <class T>
        GameServerAnswer<T> Failure() const {
            return {.error = error, .sessionEnded = loginEnded};
        }

        int status = 0;  // 0 when no answer came
        JsonValue body;
        std::string error;
        bool loginEnded = false;
    };
    struct Call {
        std::string method, path, body;
        std::function<void(const Reply&)> onReply;
        bool wasRepeated = false;  // with a login that has been renewed
    };
    struct Login {
        std::string token, refreshToken;
        bool isRenewing = false;
        std::vector<Call> waiting;  // for that
    };

    static constexpr float kPatience = 30;  // seconds for an answer, with all repeats
    static constexpr int kMostRepeats = 5;

    void Authenticate(std::string_view pathAndQuery, const JsonValue& body, Handler<GameServerSession> handler);
    void Send(const Call& call, const std::string& authorisation, float patience = kPatience,
              int repeatsLeft = kMostRepeats);
    void SendAs(const GameServerSession& session, Call call);
    void SendWithLogin(const std::string& session, const Call& call);
    void Renew(const std::string& session);

    std::string m_address;
    std::string m_serverAuthorisation;
    std::map<std::string, Login> m_logins;  // by the first token, which is the one that the game keeps
};
