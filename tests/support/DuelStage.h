#pragma once

#include "game/enemies/large/AttackableLargeEnemy.h"
#include "game/player/melee/MeleePlayer.h"
#include "tests/support/WalkerStage.h"

// A WalkerStage with large enemies, and a thumb for the duel.
class DuelStage : public WalkerStage {
public:
    static constexpr const char* kKinds[] = {"UlvekWalker",
                                             "UlvekGunwalker",
                                             "UlvekSkyhook",
                                             "UlvekStronghold",
                                             "ZovovKnight",
                                             "ZovovColossus",
                                             "ZovovHerald",
                                             "ZovovSeraph",
                                             "ZovovReliquary",
                                             "Hymn_Of_Ruin",
                                             "Ragewraith_Patrol_Demon"};
    static constexpr const char* kStandStill = R"(<point at="0 0 0" do="Pause 0"/><point at="0 0 20"/>)";

    using WalkerStage::WalkerStage;

    // From its pool, facing the walker. `kind` is in Templates/Spawnables/ unless it names a folder.
    AttackableLargeEnemy& Spawn(std::string_view kind, Vec3 position = {0, 0, 50},
                                std::string_view points = kStandStill);
    static void Shoot(AttackableObject& unit, float damage);  // with the walker's cannon
    static void SetHitPoints(AttackableObject& unit, float hitPoints);

    MeleePlayer& Duel() const { return *Walker().GetMeleePlayer(); }
    bool Begin(AttackableLargeEnemy& opponent, bool forced = false, bool joust = false);
    void TapAt(float secondsEarly);  // in the first frame of an open window that is at most so early
    void FinishExchange();           // plays into the next one, or out of the duel
};
