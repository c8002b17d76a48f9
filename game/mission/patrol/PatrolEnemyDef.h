#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "engine/assets/Asset.h"
#include "engine/core/EnumNames.h"

class ArmorDef;

// PatrolPlan groups them by how their names begin, and draws in their order: a change gives every seed another patrol.
enum class PatrolSpawnerTypes {
    Human_Assault,
    Human_Rockets,
    Human_Grenades,
    Human_Captain,
    Vehicle_APC,
    Vehicle_Tanks,
    Vehicle_Fast,
    Vehicle_Air,
    Vehicle_DropPod,
    Melee,
    Melee_APC,
    Melee_Air,
    Vehicle_Hover,
    Melee_LongRange,
    Count,
};
ENUM_NAMES(PatrolSpawnerTypes, Human_Assault, Human_Rockets, Human_Grenades, Human_Captain, Vehicle_APC, Vehicle_Tanks,
           Vehicle_Fast, Vehicle_Air, Vehicle_DropPod, Melee, Melee_APC, Melee_Air, Vehicle_Hover, Melee_LongRange);

// The units that one faction sends on patrols, for each type of spawner.
class PatrolEnemyDef final : public DataAsset {
public:
    struct PatrolEnemyEntry {
        static void Describe(Fields<PatrolEnemyEntry>& f);
        const ArmorDef* GetArmorDef() const;

        std::string m_name;                    // in Templates/Spawnables/; empty: a free place
        std::string m_missionAvailable;        // the level that must have been won
        std::shared_ptr<ArmorDef> m_armorDef;  // by which events choose; none: the template's own
    };
    struct PatrolEnemyList {
        static void Describe(Fields<PatrolEnemyList>& f);

        std::vector<PatrolEnemyEntry> m_enemies;
    };

    static void Describe(Fields<PatrolEnemyDef>& f);

    const std::vector<PatrolEnemyEntry>& GetEnemies(PatrolSpawnerTypes type) const {
        return m_enemyDefs[static_cast<size_t>(type)].m_enemies;
    }

    std::array<PatrolEnemyList, static_cast<size_t>(PatrolSpawnerTypes::Count)> m_enemyDefs;  // in the types' order
};
