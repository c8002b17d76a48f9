#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/Asset.h"
#include "game/combat/CombatEnums.h"

class AttackableObject;
struct AttackInfo;

// How much one kind of unit can take, and from what. See assets/data/armour/ and docs/combat.md.
// The operations go by the unit's own armour; a unit without any has one hit point and no resistance.
class ArmorDef final : public DataAsset {
public:
    static constexpr size_t kTypeCount = static_cast<size_t>(AttackType::Count);

    // Files may name the resistances: Takes="1, Brennet 0.2, Stomp 0" is 1 from everything but those two.
    static void Describe(Fields<ArmorDef>& f);

    static void ApplyResistances(AttackInfo& attack, const AttackableObject& unit);
    static float ReturnResistance(const AttackInfo& attack, const AttackableObject& unit);
    static float CalcInitialHP(const AttackableObject& unit);
    // How many such hits destroy it; 1 when they do nothing. Applies the resistance to `attack`.
    static int GetMaxLockOns(const AttackableObject& unit, AttackInfo& attack);

    bool ValidateResistances();  // whether the table had to be given its right length

    float BaseHP = 100;  // at level 1
    // By AttackType, the share of the damage that gets through: 0 is immune.
    std::vector<float> Resistances = std::vector<float>(kTypeCount);
    std::string UnitTypeUID = "Default";  // decides the fury that its death gives in a match

private:
    bool ReadNamedResistances(std::string_view text);
};
