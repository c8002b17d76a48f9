#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

class KnightState;

// One of the simulated players. Who they are follows from the seed in "GameServerData", the same on every device.
struct ServerRival {
    std::shared_ptr<KnightState> MakeKnight() const;

    int index = 0;
    std::string userID;
    std::string name;     // of the knight
    std::string ownName;  // of a friend only
    int level = 1;
    int gearScore = 0;
    float talent = 0;  // -1 to 1
    float zeal = 0;    // the chance to take part, 0 to 1
};

class ServerRivals {
public:
    static const std::vector<ServerRival>& All();  // the friends first
    static std::vector<const ServerRival*> Friends();
    static const ServerRival* Find(std::string_view userID);
};
