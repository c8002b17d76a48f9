#pragma once

#include <string>
#include <string_view>
#include <vector>

// What goes wrong between the game and its server. Tests and play sessions arrange it; each fault meets one call.
struct ServerFault {
    enum class Kind {
        None,
        Slow,       // answered that many seconds late
        Lost,       // done, but the answer never arrives
        Garbled,    // done, but answered with `text`
        Refused,    // not done; `text` is the code that the answer gives
        NotReached  // never arrived
    };

    std::string call;  // "GetFriends", or "AuthenticateDevice"
    Kind kind = Kind::None;
    std::string text;
    float seconds = 0;
};

class ServerFaults {
public:
    void Arrange(ServerFault fault) { m_arranged.push_back(std::move(fault)); }
    void SetOffline(bool offline) { m_offline = offline; }  // no call arrives
    ServerFault Take(std::string_view call);                // what meets this one

private:
    std::vector<ServerFault> m_arranged;
    bool m_offline = false;
};
