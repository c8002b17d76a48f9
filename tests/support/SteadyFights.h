#pragma once

#include <memory>
#include <vector>

#include "game/combat/AttackableObjectReference.h"
#include "tests/support/MissionWorld.h"
#include "tests/support/UnitField.h"

class BulletDef;
class HUDThreatIndicator;
class Projectile;

// Fights that go on alike for as long as they are stepped, for the benchmarks and for the tests that count allocations.
// Each has its pools filled as a mission's are.

// Game time after which a fight is in full swing: the first shots have struck and their effects have burnt out.
inline constexpr int kSecondsToFullSwing = 5;

// Units that do not die, in rows on open ground, and one that shoots at them. 60 frames per second.
struct Battlefield {
    explicit Battlefield(int unitCount);

    static Vec3 Somewhere();
    void Supply(int bullets, int projectiles);  // makes good what has hit or burnt out
    void Step() { Supply(500, 50), world.Step(); }

    TestWorld world;
    AttackableObject& shooter;
    std::shared_ptr<BulletDef> bullet;
    SceneObject* rocket;
    SceneObject* sparks;
    std::vector<Projectile*> flying;
};

// 200 soldiers on their paths. 30 frames per second.
struct MarchingHost {
    MarchingHost();
    void Step() { field.Step(); }

    UnitField field{30};
};

// 60 soldiers and ten vehicles fire at the walker, the vehicles driving round it, with 500 bullets in the air. 30
// frames per second.
struct WholeFight {
    WholeFight();
    void Step();

    UnitField field{30};
    std::shared_ptr<BulletDef> bullet;
};

// A mission with ten tanks. When busy, its HUD shows 12 rings, 40 numbers, 10 bars and the radio. 60 frames per second.
struct HUDInAFight {
    static constexpr int kFramesOfANumber = 50;

    explicit HUDInAFight(bool busy);
    void Refill();  // starts rings and numbers anew, for that many frames

    MissionWorld mission;
    bool busy;
    std::vector<AttackableRef> tanks;
    std::vector<HUDThreatIndicator*> rings;
};
