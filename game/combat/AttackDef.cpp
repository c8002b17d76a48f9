#include "game/combat/AttackDef.h"

#include "engine/core/SharedRandom.h"
#include "engine/data/Fields.h"
#include "game/combat/AttackInfo.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/items/ItemEffects.h"
#include "game/items/PlayerStats.h"

namespace attack_def {
namespace {

constexpr float kDamageSpread = 0.05f;  // the share by which the player's hits differ

float ItemDamage(const PlayerStats& stats, const AttackInfo& info) {
    if (info.Slot == ItemSlot::Weapon_Gun) return stats.m_fGunDamage;
    if (info.Slot == ItemSlot::Weapon_Cannon) return stats.m_fCannonDamage;
    if (info.Slot == ItemSlot::Weapon_Carapace) return stats.m_fCarapaceDamage;
    if (info.Slot == ItemSlot::Weapon_Melee) return stats.m_fMeleeDamage;
    return info.Damage;
}

}  // namespace
}  // namespace attack_def

void AttackDef::Describe(Fields<AttackDef>& f) {
    f.Base<DataAsset>();
    FIELD(Source);
    FIELD(Type);
    FIELD(DamageType);
    FIELD(PlayerSlot);
    FIELD(Blockable);
    FIELD(HitFlash);
    FIELD(MultiLockOn);
    FIELD(Damage);
    FIELD(NPCDamageModifier);
    FIELD(AoEPercentage);
    FIELD(BlastRadius);
    FIELD(FalloffPercentage);
    FIELD(PlayerDamageScale);
}

// The stomp is no weapon: it grows with the level, as an enemy's attack does.
bool AttackDef::IsWalkersWeapon() const { return Source == AttackSource::Player && Type != AttackType::Stomp; }

void AttackDef::GetAttackInfo(AttackInfo& info, int level) const {
    info.Source = Source;
    info.Type = Type;
    info.Slot = PlayerSlot;
    info.Blockable = Blockable;
    info.HitFlash = HitFlash;
    info.Damage = Damage;
    info.AoEPercentage = AoEPercentage;
    info.BlastRadius = BlastRadius;
    info.FalloffPercentage = FalloffPercentage;
    info.DamageType = DamageType;
    info.Blocked = info.Crit = false;
    info.Level = level;

    if (IsWalkersWeapon()) return CalcRealPlayerDamage(info);
    info.Damage *= GameDataLevelling::GetEnemyScalingData(level).fDamageScale;
}

void AttackDef::CalcRealPlayerDamage(AttackInfo& info) const {
    using namespace attack_def;
    const PlayerStats& stats = GameData::GetInstance().GetPlayerData().GetStats();
    // The lightning cannon's radius is the reach of its arcs.
    if (info.Slot == ItemSlot::Weapon_Cannon && stats.m_cannonSubtype != ItemSubType::LightningCannon &&
        stats.m_fCannonBlastRadius > 0)
        info.BlastRadius = stats.m_fCannonBlastRadius;

    info.Damage =
        ItemDamage(stats, info) * SharedRandom::Range(1 - kDamageSpread, 1 + kDamageSpread) * stats.m_fBaseDamageScale;
    if (info.Slot != ItemSlot::Weapon_Melee && SharedRandom::Value() <= stats.m_fCritChance) {
        info.Crit = true;
        info.Damage *= 1 + stats.m_fCritDamage;
    }

    const ItemEffects& effects = ItemEffects::GetInstance();
    const float increase = effects.GetItemEffectPercentage(EItemEffectType::DamageIncrease) +
                           effects.GetItemEffectPercentage(EItemEffectType::OstrevanDamageIncrease);
    if (increase > 0) info.Damage += increase * info.Damage;
    info.Damage *= PlayerDamageScale;
}

void AttackDef::ApplyNPCDamageModifier(AttackInfo& info) const {
    const GameDataLevel* level = GameData::GetInstance().GetSelectedLevel();
    const float own = IsWalkersWeapon() ? 1 : NPCDamageModifier;
    info.Damage = (level ? level->GetNPCDamage() : 1) * (info.Damage * own);
}
