#pragma once

#include <functional>
#include <ostream>
#include <string>
#include <vector>

#include "tests/support/MissionWorld.h"

// A mission that is reached as a player reaches it, through the start of the game and the loading screen, and then
// played by the automatic player at 30 frames per second.
class Journey : public MissionWorld {
public:
    struct Goal {
        std::string level;  // "FD01" is played by a new player, "MP01" is a match
        std::string mood;   // of a patrol
        int seed = 2;

        friend std::ostream& operator<<(std::ostream& out, const Goal& goal) { return out << goal.level; }
    };

    explicit Journey(const Goal& goal, EngineOptions options = {});  // returns in the first frame of the fight

    // What the fight had to fetch or make on the spot.
    struct Surprises {
        std::vector<std::string> firstMet;  // files read, sprites painted, ground baked, pools that nobody had made
        std::vector<std::string> grown;     // a template's name for each copy beyond those made ahead
    };
    // `frame` is to call Step once.
    Surprises PlayToTheEnd(const std::function<void()>& frame);
};
