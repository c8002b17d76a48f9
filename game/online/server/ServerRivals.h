#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

class KnightState;

// One of the simulated players. Who they are follows from the seed in "GameServerData", the same on every device. Like
// the player they begin low and gain levels, the zealous ones more.
struct ServerRival {
    std::shared_ptr<KnightState> MakeKnight() const;

    int index = 0;
    std::string userID;
    std::string name;     // of the knight
    std::string ownName;  // of a friend only
    int firstLevel = 1;
    int level = 1;  // by now, as is the gear
    int gearScore = 0;
    float talent = 0;  // -1 to 1
    float zeal = 0;    // the chance to take part, 0 to 1
};

class ServerRivals {
public:
    static const std::vector<ServerRival>& All();  // the friends first
    static std::vector<const ServerRival*> Friends();
    static const ServerRival* Find(std::string_view userID);
    static void LetRise(int days);  // that have passed since the player came
};
