#pragma once

#include <string>

#include "game/foundation/data/TimeSpan.h"

template <class T>
class Fields;

// All that the game's own server keeps. It is saved whole, as described.
struct ServerAccount {
    static void Describe(Fields<ServerAccount>& f);

    std::string UserID;  // empty: nobody has logged in to it yet
    std::string UserName;
    std::string DisplayName;
};

struct ServerState {
    static void Describe(Fields<ServerState>& f);

    ServerAccount Device;  // used while the player is signed in to nothing
    ServerAccount Player;
    int64_t ClockMovedBy = 0;  // seconds ahead of the device's
};
