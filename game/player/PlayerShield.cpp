#include "game/player/PlayerShield.h"

#include <algorithm>

#include "engine/data/Fields.h"
#include "game/combat/AttackInfo.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/gamedata/records/GameDataStatTracker.h"
#include "game/hud/HUDThreatIndicator.h"
#include "game/items/ItemEffects.h"
#include "game/player/Player.h"
#include "game/player/weapons/WeaponParts.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/services/analytics/Analytics.h"
#include "game/ui/tutorial/ZRTutorial.h"

namespace player_shield {
constexpr WeaponParts::Magazine kWithoutItem{.capacity = 3, .reloadTime = 9};
}

void PlayerShield::Describe(Fields<PlayerShield>& f) {
    f.Base<AttackableObject>();
    FIELD(m_ImpactEffect);
    FIELD(m_shieldMissTutorialTemplate);
}

void PlayerShield::OnCreated() {
    AttackableObject::OnCreated();
    const auto magazine = WeaponParts::EquippedMagazine(ItemSlot::Shield, player_shield::kWithoutItem);
    m_CoolDown.Init(magazine.capacity, magazine.reloadTime);
    m_CoolDown.SetRechargeAudio("Player_ShieldReady", Object());

    const auto& tuning = CoreValues::Get().Tutorials;
    m_showShieldTutorialWhenTooManyMisses =
        !GameDataUnlocking::GetLevelUnlocked(tuning.DynamicShieldSpawnLevelCap) &&
        GameData::GetInstance().GetPlayerData().GetCurrentLevel() <= tuning.DynamicShieldMaxPlayerLevel;
    Friendly = true;
}

void PlayerShield::OnFrame(float dt) {
    for (PlayerShieldBlock& block : m_BlockTaps) block.m_fAge += dt;
    std::erase_if(m_BlockTaps, [](const PlayerShieldBlock& block) { return block.m_fAge >= k_fBlockTapValidTime; });

    const float boost = ItemEffects::GetInstance().GetItemEffectPercentage(EItemEffectType::IncreaseShieldRechargeRate);
    m_CoolDown.Process(dt * (1 + boost) * m_tutorialShieldChargeReloadFactor, true, false);
}

void PlayerShield::OnAttacked(AttackInfo& atk) {
    if (Player* walker = Object().GetAbove<Player>()) walker->OnAttacked(atk);
}

void PlayerShield::BlockNPCAttackID(int iID) {
    if (IsOnCooldown()) return;
    m_BlockTaps.push_back({.m_iNPCAttackID = iID, .m_iChargesLeft = m_CoolDown.GetNumCharges()});
    ZRAudio::Play("Player_ShieldSuccess", Object().Position());
    m_CoolDown.ConsumeCharge();
    Analytics::GetStatsTracker().Count(AnalyticsStatsTracker::ECount::ShieldUses);
}

const PlayerShieldBlock* PlayerShield::FindBlock(int attackID) const {
    const auto found = std::ranges::find(m_BlockTaps, attackID, &PlayerShieldBlock::m_iNPCAttackID);
    return found == m_BlockTaps.end() ? nullptr : &*found;
}

bool PlayerShield::IsAttackBlocked(int NPCAttackID) const { return FindBlock(NPCAttackID) != nullptr; }

EShieldHitResult PlayerShield::TestForBlock(AttackInfo& atk) {
    if (!atk.Blockable) return EShieldHitResult::PassedThrough;
    HUDThreatIndicator::OnAttackReachedPlayerShield(atk.NPCAttackID);
    const PlayerShieldBlock* block = FindBlock(atk.NPCAttackID);
    if (!block) return EShieldHitResult::PassedThrough;

    m_iLastBlockedAttackID = block->m_iNPCAttackID;
    ShowImpact(atk);
    ZRAudio::Play(block->m_iChargesLeft == 1 ? "Player_ShieldBlockLast" : "Player_ShieldBlock", Object().Position());

    atk.Damage *= GameData::GetInstance().GetPlayerData().GetShieldBlockDamageScale(atk.Level);
    atk.Blockable = false;
    atk.Blocked = true;
    ItemEffects::GetInstance().OnTriggerEvent(EItemEffectTrigger::OnBlock);
    m_shieldBlocksMissed = 0;
    return EShieldHitResult::PartBlocked;
}

void PlayerShield::ShowImpact(const AttackInfo& atk) const {
    if (!m_ImpactEffect) return;
    SceneObject& flash = ZRPoolManager::AllocFromPool(*m_ImpactEffect, Object().Parent(), {}, {});
    flash.SetPlace(atk.HitPos, Math::LookRotation(atk.HitNormal) * Math::AngleAxis(90, Math::kRight));
}

void PlayerShield::OnFailedToBlockAttack() {
    GameData& data = GameData::GetInstance();
    if (!m_showShieldTutorialWhenTooManyMisses || data.IsMultiplayerActive()) return;
    const Player* walker = Object().GetAbove<Player>();
    // An empty shield, a duel or a cutscene shows no ring to tap.
    if (IsOnCooldown() || (walker && !walker->IsShootingAllowed())) return;
    const auto& tuning = CoreValues::Get().Tutorials;
    data.GetStatTracker().Increment(kBlocksStat, 0);  // so that it is there
    if (data.GetStatTracker().GetValue(kBlocksStat) > tuning.DynamicShieldMaxShieldBlocks) return;
    if (++m_shieldBlocksMissed < tuning.DynamicShieldConcecutiveBlockFailCount) return;

    m_shieldBlocksMissed = 0;
    if (m_shieldMissTutorialInst) {
        m_shieldMissTutorialInst->OnAbort();
        if (m_shieldMissTutorialInst) m_shieldMissTutorialInst->Object().DestroyNow();
    }
    if (!m_shieldMissTutorialTemplate) return;
    m_shieldMissTutorialInst = &CopyOf(*m_shieldMissTutorialTemplate);
    m_shieldMissTutorialInst->Show();
}
