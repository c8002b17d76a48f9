#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/combat/CombatEnums.h"
#include "game/mission/patrol/PatrolEnemyDef.h"

enum class EPatrolSpecialKnightType { None, RenegadeKnight, CustomPlayer, Demon };

// What there is to draw a patrol from.
struct PatrolPools {
    struct SpawnerSlot {
        PatrolSpawnerTypes type;
        bool isEndMelee;
    };
    struct Section {
        std::vector<std::vector<SpawnerSlot>> layouts;
        bool containsGroundMelee = false;
    };

    const PatrolEnemyDef* ulveks = nullptr;
    const PatrolEnemyDef* zovov = nullptr;
    std::vector<Section> starts, middles, ends;
};

// What a patrol depends on besides its seed: how far the player has come, or for an event the knight's weapons.
struct PatrolTerms {
    struct Weapons {
        AttackType gun = AttackType::Brennet;
        AttackType cannon = AttackType::BattleCannon;
        std::optional<AttackType> carapace;
    };

    std::optional<Weapons> event;  // an event takes the enemies that resist these best
    EPatrolSpecialKnightType specialKnight = EPatrolSpecialKnightType::None;
    bool drawsFaction = false;   // otherwise Ulveks
    std::string referenceLevel;  // later levels' enemies stay away, except from events
    float twoMidSectionChance = 0;
};

// All that a seed decides. The order of the draws is part of what saved and server-given seeds mean.
struct PatrolPlan {
    enum class Pool { Start, Middle, End };
    struct Section {
        Pool pool;
        int index;  // in that pool
        int layout = 0;
        std::vector<std::string> units;  // for each spawner of the layout; empty for one that stays idle
        bool operator==(const Section&) const = default;
    };

    // A pool without a section that will do gives none.
    static PatrolPlan Draw(int seed, const PatrolPools& pools, const PatrolTerms& terms);
    bool operator==(const PatrolPlan&) const = default;

    FactionType faction = FactionType::Ulvek;
    std::vector<Section> sections;  // in the order of the path
};
