// The hub between the screens and a mission: what is played next, and with which knight.

#include <fmt/format.h>

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/math/Math.h"
#include "game/foundation/data/SaturatingAdd.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/GameDataNotifications.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/gamedata/records/GameDataStatTracker.h"
#include "game/gamedata/records/GameDataWargear.h"
#include "game/items/Inventory.h"
#include "game/items/InventoryItem.h"
#include "game/items/generation/ItemGenerator.h"
#include "game/items/knight/KnightState.h"
#include "game/items/look/WargearManager.h"
#include "game/liveops/quests/QuestSystem.h"
#include "game/mission/score/ScoreData.h"
#include "game/online/facade/BackEndTime.h"
#include "game/shell/Global.h"

namespace {

constexpr int kPrologueKnightLevel = 40;

WargearManager& PlayerDresser() { return WargearManagers::Get(KnightInstance::Player); }

// The weapon type handed to the entry conditions as the default for a slot. Slots not named here
// get a Rendblade.
ItemSubType UsualWeaponIn(ItemSlot slot) {
    if (slot == ItemSlot::Weapon_Gun) return ItemSubType::Brennet;
    if (slot == ItemSlot::Weapon_Cannon) return ItemSubType::BattleCannon;
    return slot == ItemSlot::Weapon_Carapace ? ItemSubType::MissileLauncher : ItemSubType::Rendblade;
}

}  // namespace

// An unknown id returns false and keeps the level selected before.
bool GameData::SetSelectedLevelByID(std::string_view id) {
    GameDataLevel* level = GetLevelByID(id);
    if (level) m_selectedLevel = level;
    return level != nullptr;
}

// A null state means the main knight, which is how a swap is undone. Without the refresh the
// dresser is left as it is, and the caller must deal with it.
void GameData::SetActiveKnightState(std::shared_ptr<KnightState> state, bool refreshFrontEndKnight) {
    m_activeKnightState = state ? std::move(state) : m_mainKnightState;
    if (!refreshFrontEndKnight) return;
    PlayerDresser().SetKnightState(m_activeKnightState);
    PlayerDresser().RefreshKnight();
}

void GameData::BeginLoadoutSwap(LoadoutSwap swap, std::shared_ptr<KnightState> knight) {
    // A swap still running is undone first. Its cleanup resets m_swap and the active knight, so
    // doing it any later would wipe out the new swap.
    EndLoadoutSwapState();
    m_swap = swap;
    if (swap == LoadoutSwap::Prologue) m_questSystem->SetActive(false);
    SetActiveKnightState(std::move(knight), true);
}

// Does nothing without a swap, so it can be called freely. The knight is handed to the dresser
// without a visual refresh, unlike at the start of a swap.
void GameData::EndLoadoutSwapState() {
    if (!IsLoadoutSwapActive()) return;
    m_questSystem->SetActive(true);
    SetActiveKnightState(nullptr, false);
    PlayerDresser().SetKnightState(m_activeKnightState);
    if (IsPeriodicChallengeActive()) m_periodicChallengeTestSeed = NO_PC_TEST_SEED;
    // Taking the pointer out while reading it makes sure the enemy level is restored only once.
    if (GameDataChallenge* challenge = std::exchange(m_challengeAtEventLevel, nullptr)) challenge->RestoreEnemyLevel();
    // Cleared last, after the steps above that ask which kind of swap is running.
    m_swap = LoadoutSwap::None;
}

void GameData::BeginPrologue() {
    if (IsPrologueActive()) return;
    // The level is checked before anything else changes, so a failure leaves knight and selection
    // as they were.
    if (!SetSelectedLevelByID("FD01")) return Log::Error("GameData: the prologue's level FD01 does not exist");
    m_selectedChallenge = m_selectedLevel->GetChallenge("Story");

    // The prologue is played with a knight built here, not the main one. It is given its level,
    // items and livery before the swap, because the swap shows it at once.
    const auto knight = std::make_shared<KnightState>();
    knight->m_level = kPrologueKnightLevel;
    m_inventory->LoadDefaultInventory("prologue", knight.get());
    knight->ApplySpecialLivery("LP7");
    BeginLoadoutSwap(LoadoutSwap::Prologue, knight);
}

// Returns true if the event is running, including when a periodic challenge was already active,
// and false if its level cannot be used.
bool GameData::BeginPeriodicChallenge(std::shared_ptr<GameDataPeriodicChallengeBase> event,
                                      std::string_view forcedChallengeName, int devChallengeIndex) {
    using enum PeriodicChallengeSpecialType;
    // Set first, since SelectPeriodicChallenge and IsMultiplayerActive read the event from this
    // member.
    m_activePeriodicChallenge = event;
    if (event->GetReplayCost() == 0 && event->GetChallengeID() == "DailyChallenge")
        m_statTracker->Increment("DailyChallengesEntered", 1);
    if (event->GetSpecialType() == Multiplayer) {
        m_statTracker->Increment("MultiplayerBattlesEntered", 1);
        m_playerData->SetLastTimeStartedMultiplayerMatch(BackEndTime::GetCurrentSyncedUTCTime());
    }
    if (IsPeriodicChallengeActive()) return true;

    // The id is asked for once and kept, as a multiplayer event picks its environment at random
    // and a second call could differ.
    const std::string levelID = GetSceneIDForPeriodicChallengeType(*event);
    GameDataLevel* level = GetLevelByID(levelID);
    // Checked before the swap begins, so that a bad level leaves the player's own loadout in
    // place.
    if (!level || level->GetNumChallenges() == 0) {
        Log::Warning(
            fmt::format("GameData: the event {} is set in '{}', which is no level", event->GetChallengeID(), levelID));
        return false;
    }
    BeginLoadoutSwap(LoadoutSwap::PeriodicChallenge, event->GetKnightState());
    // Multiplayer and Demon events keep the level's environment; the others put the event's own
    // scene, loading image and effects over it.
    if (event->GetSpecialType() != Multiplayer && event->GetSpecialType() != Demon) {
        const std::string& scene = event->GetEnvironment();
        level->OverrideEnvironment(scene, GetLoadingImgNameForPatrolEnv(scene), event->GetFormattedEventDescription(),
                                   GetPostFXIDForPatrolEnv(scene));
        Global::SetNextScene(scene);
    }
    // Must follow BeginLoadoutSwap: ending a previous swap there restores and forgets
    // m_challengeAtEventLevel, which is set in this call.
    SelectPeriodicChallenge(*level, forcedChallengeName, devChallengeIndex);
    return true;
}

void GameData::SelectPeriodicChallenge(GameDataLevel& level, std::string_view forcedName, int devIndex) {
    const GameDataPeriodicChallengeBase& event = *m_activePeriodicChallenge;
    // The developer's index wins, then the forced name, then a random choice by the event. An
    // index or name that finds nothing falls through to the next.
    GameDataChallenge* challenge = level.GetChallenge(devIndex);
    if (!challenge && !forcedName.empty()) challenge = level.GetChallenge(forcedName);
    if (!challenge) challenge = event.GetRandomPeriodicChallenge_Challenge(level);

    const CoreValues& values = CoreValues::Get();
    // An event without challenge data is played with the player's own knight.
    const bool ownKnight = !event.GetChallengeData() || event.GetChallengeData()->m_ChallengeKnight.UsePlayerKnight;
    // Multiplayer enemies follow the player's level; others follow the event's, shifted only when
    // the knight is not the player's own. With event level 30 and an offset of -5 that is 30 for
    // the own knight and 25 otherwise.
    const int enemyLevel =
        IsMultiplayerActive()
            ? SaturatingAdd(m_playerData->GetCurrentLevel(), values.MultiplayerValues.MultiplayerValuesEnemyLevelOffset)
            : SaturatingAdd(event.Level(), ownKnight ? 0 : values.EnemyLevelOffset);
    // Offsets may push the sum below 1: level 3 with an offset of -5 would give -2, which becomes
    // 1.
    challenge->SetTemporaryEnemyLevel(std::max(1, enemyLevel));
    challenge->ClearNewlyUnlocked();
    m_selectedLevel = &level;
    // Remembered separately from the selection, so EndLoadoutSwapState restores the right
    // challenge even if another has been selected since.
    m_selectedChallenge = m_challengeAtEventLevel = challenge;
}

std::string GameData::GetSceneIDForPeriodicChallengeType(const GameDataPeriodicChallengeBase& event) {
    return event.GetSpecialType() == PeriodicChallengeSpecialType::Multiplayer ? event.GetRandomEnvironment() : "DC01";
}

bool GameData::IsMultiplayerActive() const {
    return IsPeriodicChallengeActive() && m_activePeriodicChallenge &&
           m_activePeriodicChallenge->GetSpecialType() == PeriodicChallengeSpecialType::Multiplayer;
}

bool GameData::IsReviveAllowed() const {
    return !IsPeriodicChallengeActive() && ScoreData::GetInstance().HasValidCheckpoint();
}

bool GameData::AreLootDropsAllowed() const {
    if (!IsFeatureUnlocked(FeatureAccess::LootDrops) || IsPeriodicChallengeActive()) return false;
    if (m_inventory->GetLimitStatus() >= Inventory::LimitStatus::Hard) return false;
    // Periodic challenges were ruled out above, so IsReviveAllowed comes down to having a valid
    // checkpoint. Before one is reached, the selected challenge must allow drops itself.
    return (m_selectedChallenge && m_selectedChallenge->CanDropLootBeforeFirstCheckpoint()) || IsReviveAllowed();
}

// Sets the player to the enemies' level and fills every worn slot with a Superior item of that
// level. Without a selected challenge nothing changes.
void GameData::ForceEquipRecommendedItemsForCurrentChallenge() {
    if (!m_selectedChallenge) return;
    const int level = m_selectedChallenge->GetEnemyLevel();
    const GameDataLevelEntryConditions& conditions = m_selectedChallenge->GetEntryConditions();
    m_playerData->SetCurrentLevel(level);

    const bool inFirstChapter =
        m_selectedLevel && GetChapterIndexFromLevel(GetLevelIndexByID(m_selectedLevel->GetID())) == 1;
    for (ItemSlot slot : kWornSlots) {
        const ItemSubType subType = InventoryItem::SlotIsWeapon(slot)
                                        ? conditions.GetSubTypeForAutoLoadout(slot, UsualWeaponIn(slot))
                                        : ItemSubType::None;
        const ItemPtr item =
            m_itemGenerator->GenerateItem(slot, ItemQuality::Superior, level, subType, nullptr, 0, true, 0);
        // If no item could be generated, the slot keeps what it holds.
        if (item) m_inventory->ReplaceItem(slot, item);
        // In chapter 1 the carapace slot is emptied again, whether or not a weapon was generated
        // for it.
        if (slot == ItemSlot::Weapon_Carapace && inFirstChapter) m_inventory->UnEquipItem(slot);
    }
    // Customisation and stats depend on what is worn, so they wait until all slots are done.
    m_wargearData->ReapplyCurrentCustomisation();
    m_playerData->RecalcStats();
}

int GameData::ScrapItemForCurrency(std::shared_ptr<InventoryItem> item, ECurrencyType& currency) {
    currency = item->GeneratedHardCurrency() ? ECurrencyType::Hard : ECurrencyType::Soft;
    const float rate = currency == ECurrencyType::Hard ? CoreValues::Get().ScrapH : CoreValues::Get().ScrapS;
    // The fraction is dropped, but scrapping pays at least 1: at a rate of 0.1, gear score 250
    // gives 25, and gear score 3 gives 1 instead of 0.
    const int amount = std::max(1, Math::TruncateToInt(static_cast<float>(item->CalcGearScore()) * rate));
    m_playerData->AddCurrency(amount, currency);
    // Comes last because the item is moved away here, after its currency and gear score have been
    // read.
    m_inventory->RemoveItem(std::move(item));
    return amount;
}

void GameData::DoPatrolSoftNotificationIfNeeded() {
    // Asks only after a patrol was just played and when it left none available.
    if (!TestJustPlayedPatrol() || GetNumAvailablePatrols() > 0) return;
    m_notifications->DoSoftNotificationRequest(GameDataNotifications::SoftNotificationMessage::Patrol,
                                               "PatrolMissionSlot");
}
