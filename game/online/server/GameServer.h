#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "game/foundation/data/DateTime.h"
#include "game/online/server/ServerFaults.h"
#include "game/online/server/ServerState.h"
#include "game/online/transport/GameServerClient.h"

// The game's own server. It runs inside the game, knows this device's player alone, and answers as a real one would.
// Here requests arrive, are answered in a later frame, and what they changed is kept. What they do is in the files
// beside this one.
class GameServer final : public Component, public GameServerClient {
public:
    static constexpr std::string_view kFileName = "server.dat";

    static void Describe(Fields<GameServer>& f);
    static GameServer& Create();
    static GameServer* GetInstance() { return s_instance.Get(); }  // none while the game uses another

    // Its clock is the device's, but for what it was moved by.
    DateTime Now() const;
    void MoveClock(TimeSpan by);
    ServerFaults& Faults() { return m_faults; }
    void SetWelcomed(bool welcomed);  // whether the welcome gift lies behind the player; for play sessions

    void AuthenticateDevice(std::string_view deviceID, Handler<GameServerSession>) override;
    void AuthenticateEmail(std::string_view email, std::string_view password, std::string_view userName,
                           Handler<GameServerSession>) override;
    void AuthenticateGoogle(std::string_view token, Handler<GameServerSession>) override;
    void AuthenticateFacebook(std::string_view token, Handler<GameServerSession>) override;
    void UpdateAccount(const GameServerSession&, std::string_view userName, std::string_view displayName,
                       Handler<Done>) override;
    void GetAccount(const GameServerSession&, Handler<GameServerAccount>) override;
    void Rpc(const GameServerSession&, std::string_view id, std::string payload, Handler<std::string>) override;

    void OnCreated() override;
    void OnFrame(float dt) override;

private:
    struct Answer {
        int64_t askedInFrame = 0;
        float secondsLeft = 0;
        std::function<void()> deliver;
    };

    template <class T>
    void Handle(std::string_view call, Handler<T> handler, const std::function<GameServerAnswer<T>()>& run,
                const std::function<GameServerAnswer<T>(const std::string& code)>& refuse = {});
    void LogIn(std::string_view call, ServerAccount& account, std::string_view userName, Handler<GameServerSession>);
    ServerAccount* AccountOf(const GameServerSession& session);
    void SaveChanges();

    static inline Ref<GameServer> s_instance;

    ServerState m_state;
    std::string m_saved;  // as the file has it
    bool m_mayHaveChanged = false;
    ServerFaults m_faults;
    std::vector<Answer> m_answers;
};
