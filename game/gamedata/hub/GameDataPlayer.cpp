/*
 * Keeps the player's progress in one saved struct and applies the rules by which it changes. Load
 * and Save run the same key list over that struct, while the valour chests, whose number varies,
 * go through a pair of methods of their own. Experience is turned into a running total and back
 * into a level, tokens into a rank, and elapsed time into repair. UpdateStructuralIntegrity is
 * where wear becomes the cached multiplier and the notifications, so code that changes the
 * integrity must reach it, directly or through RecalcStats, before the multiplier is read.
 */
#include "game/gamedata/hub/GameDataPlayer.h"

#include <fmt/format.h>
#include <algorithm>
#include "engine/math/Math.h"
#include "game/foundation/data/SaturatingAdd.h"
#include "game/foundation/runtime/ZRMath.h"
#include "game/foundation/save/SavedKeys.h"
#include "game/foundation/save/ZRKeyValueStore.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataConsumables.h"
#include "game/gamedata/records/GameDataNotifications.h"
#include "game/gamedata/records/UnlockDefs.h"
#include "game/items/ItemEffects.h"
#include "game/items/PlayerStats.h"
#include "game/items/knight/KnightState.h"
#include "game/liveops/dailyrewards/DailyRewards.h"
#include "game/online/facade/BackEnd.h"
#include "game/online/facade/BackEndTime.h"
#include "game/services/analytics/Analytics.h"
#include "game/services/platform/ZRNotifications.h"
#include "game/services/purchases/ZRStoreManager.h"
#include "game/shell/Global.h"
#include "game/shell/dialogs/UINotification.h"
#include "game/ui/actions/UIActions_Missions.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"

namespace {

// Bounds both the loop over the slots and the saved count, so a damaged count cannot make the
// lists grow without limit.
constexpr int kMostValourChests = 100;
constexpr std::string_view kValourChestSlotCountKey = "Player.ValourChestSlotCount";
std::string ValourChestCountKey(int slot) { return fmt::format("Player.ValourChestsCollected{}", slot); }
std::string ValourChestClaimedKey(int slot) { return fmt::format("Player.ValourChestsFullyClaimed{}", slot); }

// The index of the last row is the top rank; an empty table gives -1.
int TopVIPLevel() { return static_cast<int>(CoreValues::Get().VIPBens.size()) - 1; }

// Cancelling and creating share this key, so a new repair notification can replace the one before.
constexpr const char* kRepairNotificationKey = "KnightRepair_Notification";
constexpr std::string_view kRepairAnalyticsName = "Knight Repair";

const CoreValues::SI& IntegrityRules() { return CoreValues::Get().StrInt; }
// While a periodic challenge is active, the multiplier reads as 1 and the threshold checks report
// no trouble, whatever the wear.
bool IntegrityCounts() { return !GameData::GetInstance().IsPeriodicChallengeActive(); }

void CancelDeviceRepairNotification() { ZRNotifications::GetInstance().CancelNotification(kRepairNotificationKey, {}); }

}  // namespace

// Load and Save both walk this list, so a field has the same key in both directions, and one
// without a line here is not saved, the valour chest lists aside. The key strings are the save
// format: after a rename, the value in an existing save would no longer be found, so they stay
// even where their words differ from the field's. The visitor must accept a key and a field, with
// or without a range.
template <class Visitor>
void GameDataPlayer::Saved::VisitKeys(const Visitor& visit) {
    // The range keeps a loaded level between 1 and the cap, the span in which the level search
    // below works.
    visit("Player.Level", playerLevel, {.least = 1, .most = GameDataLevelling::k_iPlayerLevelCap});
    visit("Player.XP", levelXP, kSavedCount);
    visit("Player.VIPLevel", vipLevel);
    visit("Player.VIPTokens", vipTokens);
    visit("Player.PatrolMedals", numPatrolMedals, kSavedCount);
    visit("Player.NewVIP", newVIP);
    visit("Player.DoneCrafting", doneCrafting);
    visit("Player.DoneNameEntry", doneNameEntry);
    // The enum value is the index into the array, here as in GetCurrency and ChangeCurrency.
    visit("Player.m_SoftCurrency", currency[static_cast<size_t>(ECurrencyType::Soft)], kSavedCount);
    visit("Player.m_HardCurrency", currency[static_cast<size_t>(ECurrencyType::Hard)], kSavedCount);
    visit("Player.m_ValourMedalCurrency", currency[static_cast<size_t>(ECurrencyType::ValourMedal)], kSavedCount);
    visit("Player.m_LootDropPityTimer", lootDropPityTimer);
    visit("Player.m_structuralIntegrity", structuralIntegrity, {.least = 0, .most = 1});
    visit("Player.m_lastStructuralIntegrityRepairTimeStamp", lastRepairTimeStamp);
    visit("Player.KnightName", knightName);
    // One key for each reward, numbered 0 to 5, so raising the constant adds keys without moving
    // the old ones.
    for (int i = 0; i < k_NumberOfSupplyRunRewards; ++i)
        visit(fmt::format("Player.SupplyRunCollectedReward{}", i), supplyRunCollectedReward[i]);
    visit("Player.LastValourCratesSeed", lastValourCratesSeed);
    visit("Player.supplyRunTimer", supplyRunTimer);
    visit("Player.LastTimeFreeSalvageCollected", lastTimeSupplyRunReseted);
    visit("Player.SupplyRunUsedCount", supplyRunUsedCount, kSavedCount);
    visit("Player.RevivesUsedCount", revivesUsedCount, kSavedCount);
    visit("Player.SalvageSpinCostIndex", salvageSpinCostIndex, kSavedCount);
    visit("Player.SupplyRunSeed", supplyRunSeed);
    visit("Player.PurchasedFirstPremiumCrate", purchasedFirstPremiumCrate);
    visit("Player.SupplyDropCratesToCollect", supplyDropCratesToCollect);
    visit("Player.SupplyDropCrateID", supplyDropCrateID);
    visit("Player.LastSocialLoginType", lastSocialLoginType);
    visit("Player.HasRecievedFacebookIncentive", hasRecievedFacebookIncentive);
    visit("Player.HasSyncedLeaderboards", hasSyncedLeaderboards);
    visit("Player.HasOwnedAFist", hasEverOwnedAPowerFist);
    visit("Player.HasOwnedALightningCannon", hasEverOwnedALightningCannon);
    visit("Player.HasOwnedAGraviton", hasEverOwnedAGraviton);
    visit("Player.DailyR_LastRewardDate", dr_dateLastStarterReward);
    visit("Player.DailyR_ServerRewards", dr_serverRewardsActive);
    visit("Player.DailyR_LastRewardID", dr_indexOfLastReward);
    visit("Player.DailyR_LastRewardIDVIP", dr_indexOfLastReward_VIP);
    visit("Player.DailyR_NextQueryTime", dr_nextQueryTimeInSeconds);
    visit("Player.DailyR_NextConnectReminder", dr_nextConnectReminderTime);
    visit("Player.DailyR_DevTimeshift", dr_dev_timeshiftHours);
    visit("Player.FirstTimeCarapaceWeaponUseTutorialShown", carapaceWeaponTutorialShown);
    visit("Player.SeenMultipAdviceS", seenMultiplayerAdviceShort);
    visit("Player.SeenMultipAdviceL", seenMultiplayerAdviceLong);
    visit("Player.GiveFreeValor", receivedFreeValorMedals);
    visit("Player.ClaimedValChest", claimedAValorChestEver);
    visit("Player.LastTimeStartedMPMatch", lastStartedMultiplayerMatch);
    visit("Player.LastTimeSawMPRecAct", lastSawMultiplayerRecActivity);
    visit("Player.OfferwallPendingGold", offerwallPendingGold, kSavedCount);
    visit("Android.HasEverCancelledGPGSLogin", hasEverCancelledGPGSLogin);
}

// PlayerStats is only declared in the header, so the constructor and the destructor, which need
// the whole type for the unique_ptr, are defined here.
GameDataPlayer::GameDataPlayer() : m_Stats(std::make_unique<PlayerStats>()) {
    GameData::GetInstance().RegisterSaveGameHandlers(*this);
}

GameDataPlayer::~GameDataPlayer() = default;

// Starts from a new player's values, so that no saved value of a game loaded before survives where
// this store has no key. The passing state of the integrity is reset by hand, as it lies outside
// m_saved.
void GameDataPlayer::Load(const ZRKeyValueStore& store) {
    m_saved = {};
    m_saved.VisitKeys(SavedKeyReader{.store = store, .keepsMissing = true});
    m_structuralIntegrityPreviewedReduction = 0;
    m_integrityDroppedBelowNotificationLevel = false;  // another game's sound knight is no repair to announce
    LoadValourChests(store);
    // Comes last, when the saved values are in place for the daily rewards to read; there may be
    // no instance of them.
    if (DailyRewards* dailyRewards = DailyRewards::GetInstance()) dailyRewards->OnLoadNewSaveGame();
}

void GameDataPlayer::Save(ZRKeyValueStore& store) {
    m_saved.VisitKeys(SavedKeyWriter{store});
    SaveValourChests(store);
}

// A slot needs both its keys and is appended to lists that Load has just emptied; a negative count
// is read as 0. The slot count then has the last word: with three slots found, a count of 5 adds
// two slots of 0 and false, and a count of 2 drops the third. Without the count key GetInt gives
// -1, and the slots found are kept as they are.
void GameDataPlayer::LoadValourChests(const ZRKeyValueStore& store) {
    for (int slot = 0; slot < kMostValourChests; ++slot) {
        if (!store.ContainsKey(ValourChestCountKey(slot)) || !store.ContainsKey(ValourChestClaimedKey(slot))) continue;
        m_saved.valourChestCollectedCount.push_back(std::max(0, store.GetInt(ValourChestCountKey(slot))));
        m_saved.valourChestFullyClaimed.push_back(store.GetBool(ValourChestClaimedKey(slot)));
    }
    const int slotCount = std::min(store.GetInt(kValourChestSlotCountKey, -1), kMostValourChests);
    if (slotCount < 0) return;
    m_saved.valourChestCollectedCount.resize(slotCount);
    m_saved.valourChestFullyClaimed.resize(slotCount);
}

// Needs both lists to be equally long, though callers can change them in place: the loop follows
// the counts, and at() throws if the claimed list is shorter. The saved slot count lets a later
// load cut off keys of slots beyond it.
void GameDataPlayer::SaveValourChests(ZRKeyValueStore& store) const {
    const int slotCount = static_cast<int>(m_saved.valourChestCollectedCount.size());
    store.SetInt(kValourChestSlotCountKey, slotCount);
    for (int slot = 0; slot < slotCount; ++slot) {
        store.SetInt(ValourChestCountKey(slot), m_saved.valourChestCollectedCount[slot]);
        store.SetBool(ValourChestClaimedKey(slot), m_saved.valourChestFullyClaimed.at(slot));
    }
}

// Starts the slots afresh, unclaimed and at 0. The number is held between 0 and 100, so a negative
// one empties both lists.
void GameDataPlayer::ResetValorChestCounts(int newCount) {
    const int slotCount = std::clamp(newCount, 0, kMostValourChests);
    m_saved.valourChestCollectedCount.assign(slotCount, 0);
    m_saved.valourChestFullyClaimed.assign(slotCount, false);
}

void GameDataPlayer::Process(float timeStep) {
    // A running timer stops at exactly 0, while the -1 of one that is not running is left alone,
    // so the two stay distinct.
    if (m_saved.lootDropPityTimer > 0) m_saved.lootDropPityTimer = std::max(0.f, m_saved.lootDropPityTimer - timeStep);
    ItemEffects::GetInstance().Process(timeStep);
}

void GameDataPlayer::SetCurrentLevel(int level) { SetLevelAndXP(level, 0); }

// The knight's hit points and damage go by its own level.
void GameDataPlayer::SetLevelAndXP(int level, int xp) {
    m_saved.playerLevel = level;
    m_saved.levelXP = xp;
    GameData::GetInstance().GetMainKnightState()->m_level = level;
}

// Other players read the name that the knight itself bears.
void GameDataPlayer::SetKnightName(std::string name) {
    // The copy has to come before the move below, after which name can no longer be relied on.
    GameData::GetInstance().GetMainKnightState()->m_knightName = name;
    m_saved.knightName = std::move(name);
}

// Experience counted from the start: what it takes to reach the level, plus the part earned within
// it. The sum saturates instead of wrapping round.
int GameDataPlayer::CalcCumulativeXP(int level, int xp) {
    return SaturatingAdd(GameDataLevelling::GetPlayerScalingData(level).iCumulativeXPToThisLevel, xp);
}

// Climbs while the next level's starting total has been reached, so a total exactly on a threshold
// counts as the new level. A total below the start of level 2 gives 1, and the cap is tested
// first, so no level beyond it is looked up.
int GameDataPlayer::CalcLevelFromCumulativeXP(int cumulativeXP) {
    int level = 1;
    while (level < GameDataLevelling::k_iPlayerLevelCap && cumulativeXP >= CalcCumulativeXP(level + 1, 0)) ++level;
    return level;
}

int GameDataPlayer::GetXPInLevel(int level) { return GameDataLevelling::GetPlayerScalingData(level).iXPToLevel; }

// Works on the running total, so one award can cross several levels. If levels 2 and 3 start at
// totals of 100 and 250, a player with a total of 80 who gets 200 has 280, which is level 3 with
// 30 left over. The total stops where the cap level starts, so at the cap the experience within
// the level is 0.
bool GameDataPlayer::AddXPAndCheckForLevelUp(int xp) {
    const int total =
        std::min(SaturatingAdd(GetTotalCumulativeXP(), xp), CalcCumulativeXP(GameDataLevelling::k_iPlayerLevelCap, 0));
    // Read now, because SetLevelAndXP overwrites it before the comparison.
    const int levelBefore = GetCurrentLevel();
    const int level = CalcLevelFromCumulativeXP(total);
    SetLevelAndXP(level, total - CalcCumulativeXP(level, 0));
    return level != levelBefore;
}

// A type without a slot in the array reads as 0 here and is ignored by ChangeCurrency.
int GameDataPlayer::GetCurrency(ECurrencyType type) const {
    const auto index = static_cast<size_t>(type);
    return index < m_saved.currency.size() ? m_saved.currency[index] : 0;
}

// The change has 64 bits because SubtractCurrency negates an int, and the smallest int negated
// does not fit in 32.
void GameDataPlayer::ChangeCurrency(int64_t change, ECurrencyType type) {
    const auto index = static_cast<size_t>(type);
    if (index < m_saved.currency.size()) m_saved.currency[index] = SaturatingAdd(m_saved.currency[index], change);
}

// If the sum overflows, the tokens stay as they were; they are not held at the limit as the
// balances are. The rank is worked out again either way.
void GameDataPlayer::AddVIPTokens(int count) {
    if (int sum = 0; !__builtin_add_overflow(m_saved.vipTokens, count, &sum)) m_saved.vipTokens = sum;
    RefreshVIPLevel();
}

// The rank is the number of table rows whose UnlockAt has been reached, less one, which needs the
// rows in rising order. With rows at 0, 100 and 500, 120 tokens reach two rows and give rank 1. If
// no row is reached, the rank is -1.
void GameDataPlayer::RefreshVIPLevel() {
    const auto reached = std::ranges::count_if(CoreValues::Get().VIPBens,
                                               [&](const auto& row) { return m_saved.vipTokens >= row.UnlockAt; });
    const int level = static_cast<int>(reached) - 1;
    // Has to compare with the old rank before the next line replaces it. Once set, the flag lasts
    // until ClearNewVIP or until the rank is no longer above 0.
    m_saved.newVIP = level > 0 && (m_saved.newVIP || level > m_saved.vipLevel);
    m_saved.vipLevel = level;
    // Goes by the rank from tokens, so a subscription alone unlocks nothing here, and a fall in
    // rank locks nothing again. An m_vip below 1 is passed over.
    for (UnlockDef& def : GameData::GetInstance().GetUnlockDefs().UnlockDefList())
        if (def.m_vip >= 1 && def.m_vip <= m_saved.vipLevel) def.MarkAsUnlocked();
    if (BackEnd* backEnd = BackEnd::GetInstance()) backEnd->UpdateVIPLevel();
}

// A subscription lifts the rank only in what this returns. The saved rank remains that of the
// tokens, and IsMaxVIPLevel, the unlocks and the repair rate go by that one.
int GameDataPlayer::GetVIPLevel() const {
    return ZRStoreManager::IsSubscriptionValid() ? TopVIPLevel() : m_saved.vipLevel;
}

int GameDataPlayer::WithVIPBonus(int currency) const {
    return ZRMath::ScaleCount(currency, CoreValues::Get().GetVIPBenefits(GetVIPLevel()).CuRe);
}

bool GameDataPlayer::IsMaxVIPLevel() const { return m_saved.vipLevel == TopVIPLevel(); }

void GameDataPlayer::SetUseFakeMedalCounts(bool use, int campaignMedals, int patrolMedals) {
    m_useFakeMedalCounts = use;
    m_fakeCampaignMedalCount = campaignMedals;
    m_fakePatrolMedalCount = patrolMedals;
}

// Repair for the time gone by comes first, so that stats which depend on the integrity multiplier
// are worked out from its present value.
void GameDataPlayer::RecalcStats() {
    UpdateStructuralIntegrity(true);
    const KnightState& knight = *GameData::GetInstance().GetActiveKnightState();
    knight.RecalcStats(*m_Stats);
    m_iGearScore = knight.CalcTotalGearScore();
}

int GameDataPlayer::GetPlayerKnightGearScore() const {
    return GameData::GetInstance().GetMainKnightState()->CalcTotalGearScore();
}

// Returns the share of the damage that gets through. With a block value of 0.5, equal levels let
// 0.5 through; a shield 5 levels ahead has a factor of 1.5 and lets 0.25 through; one 10 levels
// behind has a factor of 0 and blocks nothing. The clamp keeps the factor of a shield still
// further behind from adding damage.
float GameDataPlayer::GetShieldBlockDamageScale(int attackLevel) const {
    const float lead = static_cast<float>(m_Stats->m_iShieldBlockLevel) - static_cast<float>(attackLevel);
    const float factor = 1 + lead / (lead > 0 ? k_fLevelsUntilShieldTwiceAsEffective : k_fLevelsUntilShieldIneffective);
    return 1 - Math::Clamp01(m_Stats->m_fShieldBlockValue * factor);
}

// Follows two runs of failures side by side, one on the same mission and one inside a time window.
// A success ends both.
void GameDataPlayer::UpdateFailureChecker(bool success) {
    if (success) {
        m_numConsecutiveFailuresOnSameMission = m_numConsecutiveFailuresSinceTimeStamp = 0;
        m_lastFailedMissionIndex = -1;
        return;
    }
    const CoreValues& limits = CoreValues::Get();
    const int mission = UIActions_Missions::GetSelectedMissionIndex();
    // The exchange stores the mission while comparing it with the last one, so a change of mission
    // restarts the run and the increment below makes it 1.
    if (std::exchange(m_lastFailedMissionIndex, mission) != mission) m_numConsecutiveFailuresOnSameMission = 0;
    if (++m_numConsecutiveFailuresOnSameMission >= limits.ConsecutiveMissionFails_Limit)
        m_failureResult = ERepeatFailureCheck::SameMission;

    const DateTime now = BackEndTime::GetCurrentSyncedUTCTime();
    // The first failure opens the window, and later ones are measured from its time. With a limit
    // of 3, the fourth failure inside the window sets TimeWindow. A failure after the window has
    // closed puts the count back to 0, and the next one opens a new window.
    if (m_numConsecutiveFailuresSinceTimeStamp == 0) {
        m_numConsecutiveFailuresSinceTimeStamp = 1;
        m_failureTimeStamp = now;
    } else if (now - m_failureTimeStamp >= TimeSpan::FromMinutes(limits.TimeWindowMissionFails_TimeInMinutes)) {
        m_numConsecutiveFailuresSinceTimeStamp = 0;
    } else if (++m_numConsecutiveFailuresSinceTimeStamp > limits.TimeWindowMissionFails_Limit) {
        m_failureResult = ERepeatFailureCheck::TimeWindow;
    }
}

void GameDataPlayer::RestartSupplyRunTimer(TimeSpan duration) {
    m_saved.supplyRunUsedCount = SaturatingAdd(m_saved.supplyRunUsedCount, 1);
    m_saved.supplyRunTimer.Begin(duration);
}

// Keeps the saved seconds and the moment derived from them in step: 86400 gives 2 January 2000.
void GameDataPlayer::DR_SetNextQueryTimeInSeconds(int seconds) {
    m_saved.dr_nextQueryTimeInSeconds = seconds;
    m_dr_dateNextReward = DateTime(2000, 1, 1).AddSeconds(seconds);
}

// A previewed loss shows here without touching the saved value, and so also in the threshold
// checks, which call this.
float GameDataPlayer::GetStructuralIntegrity() const {
    return Math::Clamp01(m_saved.structuralIntegrity - m_structuralIntegrityPreviewedReduction);
}

// Brings the repair up to the present if asked, then derives the multiplier and the notifications
// from the saved integrity, leaving a previewed loss out of account.
void GameDataPlayer::UpdateStructuralIntegrity(bool autoRepair) {
    const DateTime now = BackEndTime::GetCurrentSyncedUTCTime();
    // A stamp that lies too far ahead would keep the elapsed time negative and hold up repair, so
    // it is pulled back to now.
    if (BackEndTime::IsImpossiblyLate(m_saved.lastRepairTimeStamp)) m_saved.lastRepairTimeStamp = now;
    const TimeSpan elapsed = now - m_saved.lastRepairTimeStamp;  // negative until a clock that went back has caught up
    // Calls that come too close together leave the stamp alone, so the time between them adds up
    // instead of being lost.
    if (autoRepair && elapsed > TimeSpan::FromSeconds(1)) {
        RepairStructuralIntegrity(static_cast<float>(elapsed.TotalSeconds()));
        m_saved.lastRepairTimeStamp = now;
    }

    const CoreValues::SI& rules = IntegrityRules();
    const float integrity = m_saved.structuralIntegrity;
    const bool weakened = integrity < rules.TFP;
    // A straight line from LM at an integrity of 0 up to 1 at the threshold. With LM 0.6 and TFP
    // 0.5, an integrity of 0.25 gives 0.6 + 0.4 * 0.5 = 0.8. The division happens only below the
    // threshold, so with an integrity of 0 or more TFP is not 0 there.
    m_structuralIntegrityMultiplier = weakened ? rules.LM + (1 - rules.LM) * integrity / rules.TFP : 1;
    // The flag turns a lasting state into single events: the device notification is made by the
    // first call that finds the knight weakened, the in-game one by the first call after that at
    // full integrity. The test for exactly 1 can succeed because repair is clamped at 1.
    if (weakened && !std::exchange(m_integrityDroppedBelowNotificationLevel, true)) CreateDeviceRepairNotification();
    if (integrity == 1 && std::exchange(m_integrityDroppedBelowNotificationLevel, false))
        CreateInGameRepairNotification();
}

// An earlier preview is dropped before the early returns, so it cannot linger when the knight
// takes no wear.
void GameDataPlayer::ReduceStructuralIntegrity(float healthAtEndOfMission, bool onlyPreviewReduction) {
    ResetPreviewedStructuralIntegrity();
    const GameData& game = GameData::GetInstance();
    if (!game.IsFeatureUnlocked(FeatureAccess::IntegrityDegradation)) return;
    if (game.GetConsumables().IsCurrentlyActive(EConsumable::BoostKnight)) return;

    const CoreValues::SI& rules = IntegrityRules();
    // Interpolates by the health left, from RAMINH at a health of MH to RAMAXH at full health.
    // With MH 0.2, RAMINH 0.1 and RAMAXH 0.02, a health of 0.6 is halfway and costs 0.06. MH must
    // not be 1, which would make the divisor 0.
    const float loss =
        rules.RAMINH - (healthAtEndOfMission - rules.MH) * (rules.RAMINH - rules.RAMAXH) / (1 - rules.MH);
    if (onlyPreviewReduction) {
        m_structuralIntegrityPreviewedReduction = loss;
        return;
    }
    m_saved.structuralIntegrity = std::max(0.f, m_saved.structuralIntegrity - loss);
    // Passes false, as the multiplier and notifications have to follow the loss, while repair for
    // time gone by is left to a later call.
    UpdateStructuralIntegrity(false);
}

void GameDataPlayer::RepairStructuralIntegrity(float timeInSeconds) {
    InstantFixStructuralIntegrity(GetStructuralIntegrityRepairPerSecond() * timeInSeconds);
}

// Changes the saved value alone; the multiplier and the notifications follow at the next
// UpdateStructuralIntegrity.
void GameDataPlayer::InstantFixStructuralIntegrity(float integrityAmount) {
    m_saved.structuralIntegrity = Math::Clamp01(m_saved.structuralIntegrity + integrityAmount);
}

// RTPPP is the number of seconds that a hundredth of the integrity takes without benefits. At 60 a
// full repair lasts 6000 seconds, and an RR of 2 halves that. The bounds check covers a rank of -1
// and a saved rank beyond the table.
float GameDataPlayer::GetStructuralIntegrityRepairPerSecond() const {
    const auto& benefits = CoreValues::Get().VIPBens;
    const bool hasBenefits = m_saved.vipLevel >= 0 && m_saved.vipLevel < std::ssize(benefits);
    return 1 / (IntegrityRules().RTPPP * 100) * (hasBenefits ? benefits[m_saved.vipLevel].RR : 1);
}

float GameDataPlayer::GetStructuralIntegrityMultiplier() const {
    return IntegrityCounts() ? m_structuralIntegrityMultiplier : 1;
}

// Priced by the hundredth missing: with an RCPPP of 2 and an integrity of 0.75, 25 hundredths cost
// 50. RCMin is the floor, even when nothing is missing.
int GameDataPlayer::GetStructuralIntegrityRepairCost() const {
    const CoreValues::SI& rules = IntegrityRules();
    return std::max(Math::TruncateToInt(rules.RCPPP * (1 - m_saved.structuralIntegrity) * 100), rules.RCMin);
}

// Adding 0.5 before truncating rounds a positive time to the nearest second.
TimeSpan GameDataPlayer::TimeToRepair(float integrityAmount) const {
    return TimeSpan::FromSeconds(Math::TruncateToInt(integrityAmount / GetStructuralIntegrityRepairPerSecond() + 0.5f));
}

TimeSpan GameDataPlayer::GetStructuralIntegrityRepairTime() const {
    return TimeToRepair(1 - m_saved.structuralIntegrity);
}

TimeSpan GameDataPlayer::GetStructuralIntegrityRepairTimeToMinimumPlayable() const {
    return TimeToRepair(IntegrityRules().MH - GetStructuralIntegrity());
}

DateTime GameDataPlayer::GetStructuralIntegrityRepairCompletion() const {
    return BackEndTime::GetCurrentSyncedUTCTime() + GetStructuralIntegrityRepairTime();
}

bool GameDataPlayer::IsStructuralIntegrityAboveMinimumAllowed() const {
    return !IntegrityCounts() || GetStructuralIntegrity() >= IntegrityRules().MH;
}

bool GameDataPlayer::IsStructuralIntegrityBelowPenaltyThreshold() const {
    return IntegrityCounts() && GetStructuralIntegrity() < IntegrityRules().TFP;
}

bool GameDataPlayer::IsStructuralIntegrityNearMinimumAllowed() const {
    return IntegrityCounts() && GetStructuralIntegrity() < (IntegrityRules().MH + IntegrityRules().TFP) / 2;
}

// Calls onOK before returning or queues the dialog instead. The delegate is not kept, so nothing
// here resumes the start after a repair, and an empty one is skipped.
void GameDataPlayer::DoIntegrityCheckForMissionStart(const OnIntegrityCheckOKDelegate& onOK) const {
    if (!IsStructuralIntegrityAboveMinimumAllowed())
        ZRUIDialogManager::QueueDialog(ZRUIDialogManager::GetListedDialog("UIDialog_RepairKnight"),
                                       ZRUIDialogManager::BackgroundMode::Blur, 0);
    else if (onOK)
        onOK();
}

// Aims at the moment when repair will be complete at the present rate. The analytics go into info
// before it is passed on, and the earlier notification is cancelled before the new one is made
// under the same key.
void GameDataPlayer::CreateDeviceRepairNotification() const {
    const DateTime completion = GetStructuralIntegrityRepairCompletion();
    ZRNotifications::Info info{{kRepairNotificationKey, completion.ToString()}};
    Analytics::GetCastedInstance().AddAnalyticsToInfoDict(info, kRepairAnalyticsName);
    CancelDeviceRepairNotification();
    GameData::GetInstance().GetNotifications().CreateNotification(
        "repair", GameText::Get("STR_NOTIF_TITLE_REPAIRS"), GameText::Get("STR_REPAIR_NOTIFICATION_OS_TITLE"),
        GameText::Get("STR_NOTIFICATION_SLIDETO_REPAIR"), completion, info, kRepairNotificationKey,
        GameDataNotifications::SoftNotificationMessage::None);
    Analytics::GetCastedInstance().RecordEvent_NotificationSentLocal(kRepairAnalyticsName, Analytics::GenerateID());
}

void GameDataPlayer::CreateInGameRepairNotification() const {
    // Stands before the test for a running game, so that the device notification is withdrawn in
    // either case.
    CancelDeviceRepairNotification();
    if (Global::IsInGame()) return;  // once it could be read, the fight may have worn the knight again
    UISimpleNotificationData::Queue(GameText::Get("STR_REPAIR_NOTIFICATION_TITLE"),
                                    GameText::Get("STR_REPAIR_NOTIFICATION_SUBTEXT"));
}
