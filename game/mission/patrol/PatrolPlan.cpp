/*
 * Draws a whole patrol from one random generator started with the seed. Draw takes the faction,
 * the few enemy kinds, the number of middle sections, the sections, their layouts and at last a
 * unit for each spawner slot. Each draw moves the shared generator on, so adding, skipping or
 * reordering one changes what follows for the same seed. The enemy kinds are narrowed once for the
 * patrol, and slots then pick among them by type.
 */
#include "game/mission/patrol/PatrolPlan.h"

#include <algorithm>

#include "game/combat/ArmorDef.h"
#include "game/foundation/runtime/ZRRandom.h"
#include "game/gamedata/hub/GameDataUnlocking.h"

namespace patrol_plan {

enum class Group { Human, Vehicle, Melee };

struct SpawnerGroupData {
    Group group;
    std::optional<PatrolSpawnerTypes> alwaysSelectType;
    int numToChoose;  // kinds of enemy
};

// With enough entries, a patrol has one assault and two other human kinds, three vehicles, and one
// melee kind with one more from the rest of its group.
constexpr SpawnerGroupData kGroups[] = {{Group::Human, PatrolSpawnerTypes::Human_Assault, 3},
                                        {Group::Vehicle, std::nullopt, 3},
                                        {Group::Melee, PatrolSpawnerTypes::Melee, 2}};
// An average of 0.5 for each weapon.
constexpr float kHopelessScore = 1.5f;  // for three weapons together

struct PatrolEnemyInfo {
    // Not owned: the entry must outlive the list.
    const PatrolEnemyDef::PatrolEnemyEntry* entry;
    PatrolSpawnerTypes type;
    float weaponScore = 0;  // how much of the knight's weapons gets through
};
using Enemies = std::vector<PatrolEnemyInfo>;

// Goes by the enumerator's name, so renaming one can move it to another group. Whatever has
// neither prefix counts as melee.
Group GroupOf(PatrolSpawnerTypes type) {
    const std::string_view name = EnumName(type);
    return name.starts_with("Human") ? Group::Human : name.starts_with("Vehicle") ? Group::Vehicle : Group::Melee;
}

// Keeps the rest in order, which later picks by index rely on.
template <class T>
T TakeOut(std::vector<T>& items, int index) {
    T taken = items[index];
    items.erase(items.begin() + index);
    return taken;
}

// The list must not be empty; callers check that first.
template <class T>
int DrawIndex(ZRRandom& random, const std::vector<T>& items) {
    return random.Range(0, static_cast<int>(items.size()));
}

// Puts the best resisting enemy first. The list holds a single type, so its first entry tells the
// group.
void SortEnemiesForLoadout(Enemies& enemies, const PatrolTerms::Weapons& weapons) {
    if (enemies.empty() || GroupOf(enemies.front().type) == Group::Melee) return;
    for (PatrolEnemyInfo& enemy : enemies) {
        const ArmorDef* armor = enemy.entry->GetArmorDef();
        // Without armour a weapon counts in full, so three weapons add up to 3.
        const auto takes = [&](AttackType type) { return armor ? armor->Resistances[static_cast<size_t>(type)] : 1; };
        enemy.weaponScore =
            takes(weapons.gun) + takes(weapons.cannon) + (weapons.carapace ? takes(*weapons.carapace) : 0);
    }
    // Stable, so that equal scores keep the order of the table.
    std::ranges::stable_sort(enemies, {}, &PatrolEnemyInfo::weaponScore);
    // Scores of 0.2, 0.5 and 0.6 add up to 1.3, and such an enemy at the front empties the whole
    // list of its type.
    if (weapons.carapace && enemies.front().weaponScore <= kHopelessScore) enemies.clear();
}

Enemies GetPotentialEnemies(const PatrolEnemyDef& table, PatrolSpawnerTypes type, const PatrolTerms& terms) {
    Enemies enemies;
    for (const PatrolEnemyDef::PatrolEnemyEntry& entry : table.GetEnemies(type)) {
        // An empty name stands for an idle spawner in the plan.
        if (entry.m_name.empty()) continue;
        if (terms.event ||
            GameDataUnlocking::CheckWhichLevelIsFirst(terms.referenceLevel, entry.m_missionAvailable) >= 0)
            enemies.push_back({&entry, type});
    }
    if (terms.event) SortEnemiesForLoadout(enemies, *terms.event);
    return enemies;
}

// The few kinds that this patrol meets.
Enemies DrawEnemies(ZRRandom& random, const PatrolEnemyDef& table, const PatrolTerms& terms) {
    Enemies chosen;
    for (const SpawnerGroupData& data : kGroups) {
        Enemies priority, pool;
        for (PatrolSpawnerTypes type : EnumValues<PatrolSpawnerTypes>())
            if (GroupOf(type) == data.group)
                std::ranges::copy(GetPotentialEnemies(table, type, terms),
                                  std::back_inserter(type == data.alwaysSelectType ? priority : pool));
        // The fixed type uses up one of the picks; if it has no entry, the pool may fill them all.
        if (!priority.empty()) chosen.push_back(priority[DrawIndex(random, priority)]);
        for (int picks = data.numToChoose - (priority.empty() ? 0 : 1); picks > 0 && !pool.empty(); --picks)
            chosen.push_back(TakeOut(pool, terms.event ? 0 : DrawIndex(random, pool)));
    }
    return chosen;
}

int DrawMidSectionCount(ZRRandom& random, const PatrolTerms& terms) {
    if (terms.event) return 2;
    // A chance of 0 takes no draw, and a draw of exactly 0 cannot pass for a hit. With 0.3, a draw
    // of 0.25 gives two sections and 0.8 gives one.
    return terms.twoMidSectionChance != 0 && terms.twoMidSectionChance >= random.Range(0.f, 1.f) ? 2 : 1;
}

// Gives indices into the full pool, since that is what the plan stores.
std::vector<int> Eligible(const std::vector<PatrolPools::Section>& pool, bool needsGroundMelee) {
    std::vector<int> indices;
    for (int i = 0; i < std::ssize(pool); ++i)
        if (!pool[i].layouts.empty() && (pool[i].containsGroundMelee || !needsGroundMelee)) indices.push_back(i);
    return indices;
}

std::string DrawUnit(ZRRandom& random, PatrolPools::SpawnerSlot slot, Enemies enemies,
                     EPatrolSpecialKnightType special) {
    // A special knight is settled without a draw.
    if (slot.type == PatrolSpawnerTypes::Melee && slot.isEndMelee) {
        switch (special) {
        case EPatrolSpecialKnightType::None: break;
        case EPatrolSpecialKnightType::RenegadeKnight: return "Hymn_Of_Ruin";
        case EPatrolSpecialKnightType::Demon: return "Ragewraith_Patrol_Demon";
        case EPatrolSpecialKnightType::CustomPlayer: return {};  // the mission's opponent is no template
        }
    }
    std::erase_if(enemies, [&](const PatrolEnemyInfo& enemy) { return enemy.type != slot.type; });
    return enemies.empty() ? "" : enemies[DrawIndex(random, enemies)].entry->m_name;
}

}  // namespace patrol_plan

PatrolPlan PatrolPlan::Draw(int seed, const PatrolPools& pools, const PatrolTerms& terms) {
    using namespace patrol_plan;
    ZRRandom random(seed, false);
    PatrolPlan plan;
    if (terms.drawsFaction) plan.faction = random.Range(0, 2) == 0 ? FactionType::Zovov : FactionType::Ulvek;
    const PatrolEnemyDef* table = plan.faction == FactionType::Ulvek ? pools.ulveks : pools.zovov;
    const Enemies enemies = table ? DrawEnemies(random, *table, terms) : Enemies();
    const int middles = DrawMidSectionCount(random, terms);

    // Runs parallel to plan.sections: entry i of both is the same section.
    std::vector<const PatrolPools::Section*> drawn;
    const auto drawSections = [&](Pool pool, const std::vector<PatrolPools::Section>& sections, int count) {
        std::vector<int> left =
            Eligible(sections, pool == Pool::End && terms.specialKnight != EPatrolSpecialKnightType::None);
        // A section is taken out once drawn, so none comes twice; a pool with one eligible section
        // gives one even if two are asked for.
        for (; count > 0 && !left.empty(); --count) {
            plan.sections.push_back({pool, TakeOut(left, DrawIndex(random, left))});
            drawn.push_back(&sections[plan.sections.back().index]);
        }
    };
    drawSections(Pool::Start, pools.starts, 1);
    drawSections(Pool::Middle, pools.middles, middles);
    drawSections(Pool::End, pools.ends, 1);

    // All layouts are drawn before the first unit. Joining the two loops would change the order of
    // the draws, and with it the plan.
    for (size_t i = 0; i < drawn.size(); ++i) plan.sections[i].layout = DrawIndex(random, drawn[i]->layouts);
    for (size_t i = 0; i < drawn.size(); ++i)
        for (PatrolPools::SpawnerSlot slot : drawn[i]->layouts[plan.sections[i].layout])
            plan.sections[i].units.push_back(DrawUnit(random, slot, enemies, terms.specialKnight));
    return plan;
}
