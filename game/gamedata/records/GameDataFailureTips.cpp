/*
 * Picks the advice shown after a failed mission and keeps the failure counts that feed it.
 * OnMissionEnded updates the counts, and GetTip then tries its specific causes in a fixed order,
 * falling back to a rotating list of generic tips when none applies. The counts, the last failed
 * mission and the place in the rotation are saved, while the other causes are read from the live
 * game and the player's data at the moment of asking.
 */
#include "game/gamedata/records/GameDataFailureTips.h"

#include <array>

#include "engine/core/SharedRandom.h"
#include "game/combat/AttackableObjectManager.h"
#include "game/foundation/data/SaturatingAdd.h"
#include "game/foundation/save/SavedKeys.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/gamedata/records/GameDataConsumables.h"
#include "game/items/Inventory.h"
#include "game/items/InventoryItem.h"
#include "game/mission/host/Game.h"
#include "game/player/Player.h"

namespace {

// These have names because the code below also refers to them outside the rotation.
constexpr std::string_view kReloadTip = "STR_FAILURETIP_RELOAD_01";
constexpr std::string_view kTargetsTip = "STR_FAILURETIP_TARGETS_01";
constexpr std::string_view kReviveTip = "STR_FAILURETIP_REVIVE_01";
constexpr std::array<std::string_view, 5> kGenericTips = {"STR_FAILURETIP_WEAPONS_01", kReloadTip, kTargetsTip,
                                                          kReviveTip, "STR_FAILURETIP_ARMOUR_01"};
// Also bounds the saved rotation index, so a save made with a longer list cannot point past the
// end.
constexpr int kNumGenericTips = kGenericTips.size();

constexpr std::string_view kTipSpeaker = "corwen";
constexpr std::string_view kFirstLevelWithShieldAdvice = "RS03";
constexpr int kShieldLevelsTooLow = 6;
constexpr int kFailuresBeforeGearAdvice = 3;

// False when there is no game or player to ask, so GetTip goes on to the next cause.
bool HadPassedLastCheckpoint() {
    const Game* game = Game::GetInstance();
    return game && game->m_Player && game->m_Player->HasPassedLastCheckpoint();
}

// The level's id is part of the key, so equal challenge ids in two levels count as different
// missions.
std::string SelectedMissionKey() {
    const GameDataChallenge* challenge = GameData::GetInstance().GetSelectedChallenge();
    return challenge ? challenge->GetLevel().GetID() + "-" + challenge->GetID() : "";
}

}  // namespace

GameDataFailureTips::GameDataFailureTips() { GameData::GetInstance().RegisterSaveGameHandlers(*this); }

void GameDataFailureTips::VisitKeys(const auto& visit) {
    visit("FailureTips.LastMissionFailed", m_lastMissionFailed);
    visit("FailureTips.SameMissionFailed", m_sameMissionFailedCount, kSavedCount);
    visit("FailureTips.AnyMissionFailed", m_anyMissionFailedCount, kSavedCount);
    visit("FailureTips.GenericTipCycle", m_genericTipCycleIdx, {.least = 0, .most = kNumGenericTips - 1});
}

void GameDataFailureTips::Load(const ZRKeyValueStore& store) { VisitKeys(SavedKeyReader{store}); }

void GameDataFailureTips::Save(ZRKeyValueStore& store) { VisitKeys(SavedKeyWriter{store}); }

// Failing mission A twice and then B gives 1, 2, 1 for the same mission and 1, 2, 3 for any
// mission. A success sets both back to 0.
void GameDataFailureTips::OnMissionEnded(bool completed) {
    if (completed) {
        m_lastMissionFailed.clear();
        m_sameMissionFailedCount = m_anyMissionFailedCount = 0;
        return;
    }
    const std::string mission = SelectedMissionKey();
    m_anyMissionFailedCount = SaturatingAdd(m_anyMissionFailedCount, 1);
    // Compares with the previous failure, so the new key may be stored only after this.
    m_sameMissionFailedCount = mission == m_lastMissionFailed ? SaturatingAdd(m_sameMissionFailedCount, 1) : 1;
    m_lastMissionFailed = mission;
}

// The first cause that applies wins, so the order of the tests is their priority. Moving one
// changes which advice hides which.
std::string GameDataFailureTips::GetTip() {
    m_tipPortraitID = kTipSpeaker;
    const CoreValues::FailureTipsCV& tuning = CoreValues::Get().FailureTips;
    if (HadPassedLastCheckpoint()) return "STR_FAILURETIP_KNIGHTPOWER_01";
    if (IsStructuralIntegrityLow()) return "STR_FAILURETIP_INTEGRITY_01";
    if (CheckTriggeredManyOutOfAmmo(tuning.OutOfAmmoCount)) return std::string(kReloadTip);
    if (CheckForLowLevelShield(kShieldLevelsTooLow)) return "STR_FAILURETIP_BETTERSHIELD_01";
    if (CheckEnemyHealthPercentageUnder(tuning.EnemiesHealthPercentage, tuning.EnemiesHealthPercentageUnitCount))
        return std::string(SharedRandom::Range(0, 2) == 0 ? kTargetsTip : "STR_FAILURETIP_TARGETS_02");
    // Counts failures in a row over all missions, so three different missions failed once each are
    // enough. Before crafting is unlocked the generic tips carry on instead.
    if (m_anyMissionFailedCount >= kFailuresBeforeGearAdvice &&
        GameData::GetInstance().IsFeatureUnlocked(FeatureAccess::Crafting))
        return "STR_FAILURETIP_BETTERGEAR_01";
    return NextGenericTip();
}

std::string GameDataFailureTips::NextGenericTip() {
    // The record is used without a null test, which holds as long as Revive has its row in the
    // consumables table.
    const bool canRevive = GameData::GetInstance().GetConsumables().Get(EConsumable::Revive)->GetCount() > 0;
    do {
        // Steps before it reads, so a fresh record starts with the second tip. With no revives
        // left, index 2 is followed by 4, then by 0. The loop ends because the revive tip is the
        // one entry it skips.
        m_genericTipCycleIdx = (m_genericTipCycleIdx + 1) % kNumGenericTips;
    } while (kGenericTips[m_genericTipCycleIdx] == kReviveTip && !canRevive);
    return std::string(kGenericTips[m_genericTipCycleIdx]);
}

bool GameDataFailureTips::IsStructuralIntegrityLow() {
    return GameData::GetInstance().GetPlayerData().GetStructuralIntegrity() < CoreValues::Get().StrInt.TFP;
}

bool GameDataFailureTips::CheckTriggeredManyOutOfAmmo(int count) {
    const Game* game = Game::GetInstance();
    return game && game->m_globalOutOfAmmoCounter >= count;
}

// With a difference of 6, an enemy level of 20 calls for the advice at shield level 14 but not at
// 15. No shield, or no selected challenge, gives false.
bool GameDataFailureTips::CheckForLowLevelShield(int levelsBelow) {
    if (!IsLevelUnlocked(kFirstLevelWithShieldAdvice)) return false;
    const GameData& data = GameData::GetInstance();
    const ItemPtr shield = data.GetInventory().GetEquippedItem(ItemSlot::Shield);
    const GameDataChallenge* challenge = data.GetSelectedChallenge();
    return shield && challenge && challenge->GetEnemyLevel() - shield->GetLevel() >= levelsBelow;
}

// With a fraction of 0.5 and a count of 2, enemies at 40, 60 and 30 percent give true at the
// third. Even a count of 0 needs one wounded enemy, since the comparison is reached only after
// finding one.
bool GameDataFailureTips::CheckEnemyHealthPercentageUnder(float healthFraction, int unitCount) {
    std::vector<AttackableObject*> enemies;
    AttackableObjectManager::GetEnemyObjects(enemies);
    int wounded = 0;
    for (const AttackableObject* enemy : enemies) {
        // Small infantry, projectiles, body parts and scenery are left out, so their health cannot
        // bring up the targets advice.
        if (enemy->IsSmallInfantry() || enemy->IsProjectile() || enemy->IsDestructibleBodyPart()) continue;
        if (enemy->Faction == FactionType::DestructibleObject) continue;
        if (enemy->GetHP() / enemy->GetInitialHP() < healthFraction && ++wounded >= unitCount) return true;
    }
    return false;
}

bool GameDataFailureTips::IsLevelUnlocked(std::string_view levelID) {
    return GameDataUnlocking::GetLevelUnlocked(levelID);
}
