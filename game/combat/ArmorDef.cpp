#include "game/combat/ArmorDef.h"

#include <algorithm>

#include "engine/core/Strings.h"
#include "engine/data/Fields.h"
#include "game/combat/AttackInfo.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/items/PlayerStats.h"
#include "game/player/Player.h"

void ArmorDef::Describe(Fields<ArmorDef>& f) {
    f.Base<DataAsset>();
    FIELD(BaseHP);
    FIELD(Resistances);
    FIELD(UnitTypeUID);
    f.Shorthand("Takes", &ArmorDef::ReadNamedResistances);
}

bool ArmorDef::ReadNamedResistances(std::string_view text) {
    ValidateResistances();
    for (const std::string_view entry : Strings::Split(text, ',')) {
        std::vector<std::string_view> words = Strings::Words(entry);
        float share = 0;
        if (words.empty() || !ParseValue(words.back(), share)) return false;
        words.pop_back();
        if (words.empty()) std::ranges::fill(Resistances, share);
        for (const std::string_view name : words) {
            const std::optional<AttackType> type = EnumFromName<AttackType>(name);
            if (!type) return false;
            Resistances[static_cast<size_t>(*type)] = share;
        }
    }
    return true;
}

void ArmorDef::ApplyResistances(AttackInfo& attack, const AttackableObject& unit) {
    attack.Damage *= ReturnResistance(attack, unit);
}

float ArmorDef::ReturnResistance(const AttackInfo& attack, const AttackableObject& unit) {
    const auto type = static_cast<size_t>(attack.Type);
    return unit.Armor && type < unit.Armor->Resistances.size() ? unit.Armor->Resistances[type] : 1;
}

float ArmorDef::CalcInitialHP(const AttackableObject& unit) {
    if (!unit.Armor) return 1;
    if (unit.As<Player>())
        return Math::Round(GameDataLevelling::GetPlayerBaseHP() *
                           GameData::GetInstance().GetPlayerData().GetStats().m_fHPScale);
    return Math::Round(unit.Armor->BaseHP * GameDataLevelling::GetEnemyScalingData(unit.GetLevel()).fHPScale);
}

int ArmorDef::GetMaxLockOns(const AttackableObject& unit, AttackInfo& attack) {
    ApplyResistances(attack, unit);
    return attack.Damage > 0 ? Math::CeilToInt(unit.GetHP() / attack.Damage) : 1;
}

bool ArmorDef::ValidateResistances() {
    if (Resistances.size() == kTypeCount) return false;
    Resistances.resize(kTypeCount);
    return true;
}
