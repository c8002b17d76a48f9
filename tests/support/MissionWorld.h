#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Math.h"
#include "tests/support/TestWorld.h"

class AttackableObject;
class Game;
class LevelManager;
class Player;

// The campaign, as a session's line names it: "mission RS01 Kill".
inline constexpr std::array kMissions = {"FD01 Story",   "RS01 Story", "RS01 Kill",  "RS01 Time",   "RS02 Story",
                                         "RS02 Protect", "RS02 Kill",  "RS03 Story", "RS03 Time",   "RS03 Protect",
                                         "RS04 Story",   "RS04 Kill",  "RS04 Time",  "HB01 Story",  "HB01 Protect",
                                         "HB01 Kill",    "HB02 Story", "HB02 Time",  "HB02 Protect"};

// A real mission on an empty field, with knight, cameras and HUD, from a few lines of scene text (docs/missions.md):
//
//     MissionWorld mission;
//     mission.Start({.objects = R"(<object name="Squad" position="0 0 40">
//                                    <Spawner units="3 UlvekGrunt" m_sUnitID="Squad"/></object>)"});
//     mission.Spawn("Squad");
//     mission.HoldFire(*mission.Units("Squad")[0], 1);
class MissionWorld : public TestWorld {
public:
    struct Setup {
        std::string points;   // of the path "Main". None: the knight stands at the origin, and faces +z
        std::string objects;  // beside the path, so that its actions reach them as "^Name"
        std::string level = "RS01";
        std::string challenge = "Story";
    };

    using TestWorld::TestWorld;

    // Returns in the first frame of the fight, after the pre-mission screen. Point 0 has run by then.
    void Start(const Setup& setup);
    void Deploy();                    // the same wait, after a restart or a revive
    void Do(std::string_view lines);  // of a session; one that does not hold fails the test

    Game& Host() const;
    LevelManager& Level() const;
    Player& Knight() const;
    std::vector<AttackableObject*> Units(std::string_view unitID) const;  // those alive

    void Spawn(std::string_view spawner);                               // plays until its last unit has come
    AttackableObject& Spawn(std::string_view unitName, Vec3 position);  // one that faces the knight; the name is its ID
    void Kill(std::string_view unitID);                                 // all of them, as the player would
    void MoveKnight(Vec3 position);                                     // and plays a frame

    static Vec2 OnScreen(const AttackableObject& unit);            // its middle, in the pixels of InputFeed
    void HoldFire(const AttackableObject& target, float seconds);  // with the mouse, which follows it

private:
    int m_missionsStarted = 0;
};
