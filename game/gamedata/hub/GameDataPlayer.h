/*
 * Declares the player's profile as a thin layer over one nested struct of saved values: the short
 * accessors mostly read or write a field of it directly, and the methods with rules of their own
 * are defined in the .cpp. Members outside that struct are derived, cached or kept for the
 * session, and Save does not write them. Some getters return references into the saved state, so a
 * change made through them is saved next time, and a Load changes what they refer to.
 */
#pragma once

#include <array>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "game/foundation/data/SaturatingAdd.h"
#include "game/gamedata/hub/GameDataEnums.h"
#include "game/gamedata/hub/GameDataTimer.h"
#include "game/gamedata/hub/ISaveGameHandler.h"

// Declared only, so code that looks inside GetStats has to include the full definition itself.
struct PlayerStats;

// Which limit UpdateFailureChecker last found reached. If one failure reaches both, TimeWindow is
// set second and stands.
enum class ERepeatFailureCheck { SameMission, TimeWindow };

// The player's profile: level, purse, rank, the wear on the knight, and what has been seen and done once.
// Nothing here asks for a save or checks a price; the callers do. Moments are UTC.
class GameDataPlayer final : public ISaveGameHandler {
public:
    using OnIntegrityCheckOKDelegate = std::function<void()>;

    // The starting balances fill the currency array of a new player's Saved.
    static constexpr int k_iStartingSoftCurrency = 0;
    static constexpr int k_iStartingHardCurrency = 5;
    static constexpr int k_iStartingValourMedalCurrency = 0;
    static constexpr int k_NumberOfSupplyRunRewards = 6;
    // How far a shield must trail the attack to block nothing; the next constant is the lead that
    // doubles its block. Halfway there, at 5 levels, the block value counts by half or one and a
    // half times.
    static constexpr float k_fLevelsUntilShieldIneffective = 10;
    static constexpr float k_fLevelsUntilShieldTwiceAsEffective = 10;

    GameDataPlayer();
    ~GameDataPlayer() override;
    // Replaces the saved values as a whole and does not merge them with those of the game before.
    void Load(const ZRKeyValueStore& store) override;
    void Save(ZRKeyValueStore& store) override;
    void Process(float timeStep);  // every frame of a mission

    // Level and experience.
    int GetCurrentLevel() const { return m_saved.playerLevel; }
    int GetCurrentXP() const { return m_saved.levelXP; }  // within the level
    // Also puts the experience within the level back to 0.
    void SetCurrentLevel(int level);
    // A negative value becomes 0. An excess is not carried into the next level, as it is by
    // AddXPAndCheckForLevelUp.
    void SetCurrentXP(int xp) { m_saved.levelXP = SaturatingAdd(0, xp); }
    // True if the level changed, whether by one or by several.
    bool AddXPAndCheckForLevelUp(int xp);
    int GetTotalCumulativeXP() const { return CalcCumulativeXP(GetCurrentLevel(), GetCurrentXP()); }
    static int CalcCumulativeXP(int level, int xp);
    // Gives back the level that went into CalcCumulativeXP, as long as the xp added there was less
    // than that level needs.
    static int CalcLevelFromCumulativeXP(int cumulativeXP);
    static int GetXPInLevel(int level);

    // Balances stop at 0 and at the largest int.
    int GetCurrency(ECurrencyType type) const;
    // A negative quantity takes away, within the same limits.
    void AddCurrency(int quantity, ECurrencyType type) { ChangeCurrency(quantity, type); }
    // Widened before the negation, as the smallest int has no positive counterpart. Taking 30 from
    // a balance of 20 leaves 0, and the caller is not told.
    void SubtractCurrency(int quantity, ECurrencyType type) { ChangeCurrency(-int64_t{quantity}, type); }

    int GetVIPTokens() const { return m_saved.vipTokens; }
    // Works out the rank again as well, with the unlocks that go with it.
    void AddVIPTokens(int count);
    void RefreshVIPLevel();
    int GetVIPLevel() const;               // the top one under the monthly pass; index with CoreValues::GetVIPBenefits
    bool IsMaxVIPLevel() const;            // by tokens alone
    int WithVIPBonus(int currency) const;  // what a reward of so much pays this player
    bool GetNewVIP() const { return m_saved.newVIP; }
    void ClearNewVIP() { m_saved.newVIP = false; }

    // The fake count replaces the real one only for readers; IncPatrolMedals goes on raising the
    // saved number.
    int GetNumPatrolMedals() const { return m_useFakeMedalCounts ? m_fakePatrolMedalCount : m_saved.numPatrolMedals; }
    void IncPatrolMedals() { m_saved.numPatrolMedals = SaturatingAdd(m_saved.numPatrolMedals, 1); }
    void SetUseFakeMedalCounts(bool use, int campaignMedals, int patrolMedals);  // for developers
    bool GetUseFakeMedalCount() const { return m_useFakeMedalCounts; }
    // Returned whether or not the fakes are in use, so ask GetUseFakeMedalCount first.
    int GetFakeCampaignMedalCount() const { return m_fakeCampaignMedalCount; }

    // The knight.
    PlayerStats& GetStats() const { return *m_Stats; }
    // Fills what GetStats and GetGearScore return; the gear score keeps its old value until this
    // is called.
    void RecalcStats();
    int GetGearScore() const { return m_iGearScore; }  // of the active knight, at the last RecalcStats
    int GetPlayerKnightGearScore() const;              // of the player's own, now
    // A multiplier for the damage of an attack: 0 is a full block and 1 is none.
    float GetShieldBlockDamageScale(int attackLevel) const;
    const std::string& GetKnightName() const { return m_saved.knightName; }  // as typed: it may look like mark-up
    void SetKnightName(std::string name);
    static std::string GetDefaultKnightName() { return "Aldreth"; }
    float GetLootDropPityTimer() const { return m_saved.lootDropPityTimer; }  // seconds; -1: not running
    // A value above 0 starts the countdown in Process, and 0 is where it ends.
    void SetLootDropPityTimer(float seconds) { m_saved.lootDropPityTimer = seconds; }

    // Structural integrity, 0 to 1: missions wear it down and time repairs it. Events do not mind it.
    float GetStructuralIntegrity() const;
    // Stored as given, so the caller must keep it within 0 to 1. The multiplier and the
    // notifications follow at the next UpdateStructuralIntegrity.
    void SetStructuralIntegrity(float value) { m_saved.structuralIntegrity = value; }
    // With autoRepair, the time since the last repair stamp is first turned into integrity;
    // without it, the saved value is taken as it stands.
    void UpdateStructuralIntegrity(bool autoRepair);
    // The health is a share, with 1 for full. A preview shows in GetStructuralIntegrity until it
    // is reset or this is called again.
    void ReduceStructuralIntegrity(float healthAtEndOfMission, bool onlyPreviewReduction);
    void ResetPreviewedStructuralIntegrity() { m_structuralIntegrityPreviewedReduction = 0; }
    // Gives as much as that many seconds of repair would, without moving the repair stamp, so
    // elapsed time is still credited later.
    void RepairStructuralIntegrity(float timeInSeconds);
    void InstantFixStructuralIntegrity(float integrityAmount);
    float GetStructuralIntegrityRepairPerSecond() const;
    // As worked out by the last UpdateStructuralIntegrity, or 1 while a periodic challenge is
    // active.
    float GetStructuralIntegrityMultiplier() const;
    // Goes by the saved integrity, so a previewed loss does not raise it.
    int GetStructuralIntegrityRepairCost() const;  // gold
    TimeSpan GetStructuralIntegrityRepairTime() const;
    // Counts a previewed loss, unlike the full repair time above, and is not positive once the
    // minimum is met.
    TimeSpan GetStructuralIntegrityRepairTimeToMinimumPlayable() const;
    DateTime GetStructuralIntegrityRepairCompletion() const;
    bool IsStructuralIntegrityAboveMinimumAllowed() const;
    bool IsStructuralIntegrityBelowPenaltyThreshold() const;
    bool IsStructuralIntegrityNearMinimumAllowed() const;
    void DoIntegrityCheckForMissionStart(const OnIntegrityCheckOKDelegate& onOK) const;  // or else offers a repair
    void CreateDeviceRepairNotification() const;
    void CreateInGameRepairNotification() const;

    void UpdateFailureChecker(bool success);
    ERepeatFailureCheck GetRepeatedFailureResult() const { return m_failureResult; }
    int GetNumConsecutiveFailuresOnSameMission() const { return m_numConsecutiveFailuresOnSameMission; }

    // Supply runs, valour chests and supply drops. Callers change the lists in place.
    bool HasUsedSupplyRunBefore() const { return m_saved.supplyRunUsedCount > 0; }
    // Counts as a use too, so HasUsedSupplyRunBefore is true from then on.
    void RestartSupplyRunTimer(TimeSpan duration);
    GameDataTimer& GetSupplyRunTimer() { return m_saved.supplyRunTimer; }
    DateTime GetLastTimeSupplyRunReseted() const { return m_saved.lastTimeSupplyRunReseted; }
    void SetLastTimeSupplyRunReseted(DateTime moment) { m_saved.lastTimeSupplyRunReseted = moment; }
    int GetSalvageSpinCostIndex() const { return m_saved.salvageSpinCostIndex; }
    void SetSalvageSpinCostIndex(int index) { m_saved.salvageSpinCostIndex = index; }
    int GetSupplyRunSeed() const { return m_saved.supplyRunSeed; }
    void SetSupplyRunSeed(int seed) { m_saved.supplyRunSeed = seed; }
    std::array<bool, k_NumberOfSupplyRunRewards>& GetSupplyRunRewardCollected() {
        return m_saved.supplyRunCollectedReward;
    }
    // This list and the counts below share their slot numbers and must stay equally long, because
    // Save reads both for each slot. ResetValorChestCounts sizes them together.
    std::vector<bool>& GetValourChestsFullyCollected() { return m_saved.valourChestFullyClaimed; }
    std::vector<int>& GetValourChestsCollectCounts() { return m_saved.valourChestCollectedCount; }
    void ResetValorChestCounts(int newCount);
    int GetLastValourCrateSeed() const { return m_saved.lastValourCratesSeed; }
    void SetLastValourCrateSeed(int seed) { m_saved.lastValourCratesSeed = seed; }
    bool IsPurchasedFirstPremiumCrate() const { return m_saved.purchasedFirstPremiumCrate; }
    void SetPurchasedFirstPremiumCrate() { m_saved.purchasedFirstPremiumCrate = true; }
    const std::string& GetSupplyDropCratesToCollect() const { return m_saved.supplyDropCratesToCollect; }
    void SetSupplyDropCratesToCollect(std::string text) { m_saved.supplyDropCratesToCollect = std::move(text); }
    const std::string& GetSupplyDropCrateID() const { return m_saved.supplyDropCrateID; }  // of those; may be empty
    void SetSupplyDropCrateID(std::string id) { m_saved.supplyDropCrateID = std::move(id); }

    // What has happened once.
    void UseARevive() { m_saved.revivesUsedCount = SaturatingAdd(m_saved.revivesUsedCount, 1); }
    bool HasUsedReviveBefore() const { return m_saved.revivesUsedCount > 0; }
    bool GetDoneCrafting() const { return m_saved.doneCrafting; }
    void SetDoneCrafting() { m_saved.doneCrafting = true; }
    bool GetDoneNameEntry() const { return m_saved.doneNameEntry; }
    void SetDoneNameEntry() { m_saved.doneNameEntry = true; }
    bool GetHasRecievedFacebookIncentive() const { return m_saved.hasRecievedFacebookIncentive; }
    void SetHasRecievedFacebookIncentive() { m_saved.hasRecievedFacebookIncentive = true; }
    bool HasSyncedLeaderboards() const { return m_saved.hasSyncedLeaderboards; }
    void SetHasSyncedLeaderboards(bool synced = true) { m_saved.hasSyncedLeaderboards = synced; }
    bool HasEverOwnedAPowerFist() const { return m_saved.hasEverOwnedAPowerFist; }
    void SetHasEverOwnedAPowerFist() { m_saved.hasEverOwnedAPowerFist = true; }
    bool HasEverOwnedALightningCannon() const { return m_saved.hasEverOwnedALightningCannon; }
    void SetHasEverOwnedALightningCannon() { m_saved.hasEverOwnedALightningCannon = true; }
    bool HasEverOwnedAGraviton() const { return m_saved.hasEverOwnedAGraviton; }
    void SetHasEverOwnedAGraviton() { m_saved.hasEverOwnedAGraviton = true; }
    bool GetHasEverCancelledGPGSLogin() const { return m_saved.hasEverCancelledGPGSLogin; }
    void SetHasEverCancelledGPGSLogin(bool has) { m_saved.hasEverCancelledGPGSLogin = has; }
    bool GetHasFirstTimeUseCarapaceDynamicTutBeenShown() const { return m_saved.carapaceWeaponTutorialShown; }
    void SetFirsttimeUseCarapaceDynamicTutShown(bool shown) { m_saved.carapaceWeaponTutorialShown = shown; }
    bool HasSeenMultiplayerAdviceShort() const { return m_saved.seenMultiplayerAdviceShort; }
    void SetHasSeenMultiplayerAdviceShort(bool has) { m_saved.seenMultiplayerAdviceShort = has; }
    bool HasSeenMultiplayerAdviceLong() const { return m_saved.seenMultiplayerAdviceLong; }
    void SetHasSeenMultiplayerAdviceLong(bool has) { m_saved.seenMultiplayerAdviceLong = has; }
    bool HasReceivedFreeValorMedals() const { return m_saved.receivedFreeValorMedals; }
    void SetHasReceivedFreeValorMedals(bool has) { m_saved.receivedFreeValorMedals = has; }
    bool HasClaimedAValorChest() const { return m_saved.claimedAValorChestEver; }
    void SetHasClaimedAValorChest(bool has) { m_saved.claimedAValorChestEver = has; }
    DateTime LastTimeStartedMultiplayerMatch() const { return m_saved.lastStartedMultiplayerMatch; }
    void SetLastTimeStartedMultiplayerMatch(DateTime moment) { m_saved.lastStartedMultiplayerMatch = moment; }
    DateTime LastTimeSawMultiplayerRecActivity() const { return m_saved.lastSawMultiplayerRecActivity; }
    void SetLastTimeSawMultiplayerRecActivity(DateTime moment) { m_saved.lastSawMultiplayerRecActivity = moment; }
    const std::string& GetLastSocialLoginType() const { return m_saved.lastSocialLoginType; }
    void SetLastSocialLoginType(std::string type) { m_saved.lastSocialLoginType = std::move(type); }
    int GetOfferwallPendingGold() const { return m_saved.offerwallPendingGold; }
    // Amounts add up until ResetOfferwallPendingGold, and the sum saturates instead of wrapping
    // round.
    void IncrementOfferwallPendingGold(int gold) {
        m_saved.offerwallPendingGold = SaturatingAdd(m_saved.offerwallPendingGold, gold);
    }
    void ResetOfferwallPendingGold() { m_saved.offerwallPendingGold = 0; }

    // Kept for the daily rewards.
    int DR_GetLastRewardDate_Starter() const { return m_saved.dr_dateLastStarterReward; }
    // A day number and not a DateTime; it is -1 until one has been set.
    void DR_SetLastRewardDate_Starter(int dayIndex) { m_saved.dr_dateLastStarterReward = dayIndex; }
    bool DR_GetServerRewardsActive() const { return m_saved.dr_serverRewardsActive; }
    void DR_SetServerRewardsActive(bool active) { m_saved.dr_serverRewardsActive = active; }
    int DR_GetLastRewardIndex_Reg() const { return m_saved.dr_indexOfLastReward; }
    void DR_SetLastRewardIndex_Reg(int index) { m_saved.dr_indexOfLastReward = index; }
    int DR_GetLastRewardIndex_VIP() const { return m_saved.dr_indexOfLastReward_VIP; }
    void DR_SetLastRewardIndex_VIP(int index) { m_saved.dr_indexOfLastReward_VIP = index; }
    int DR_GetNextQueryTimeInSeconds() const { return m_saved.dr_nextQueryTimeInSeconds; }  // since 2000
    // Sets the moment that DR_GetNextQueryDateTime returns as well, so the two agree.
    void DR_SetNextQueryTimeInSeconds(int seconds);
    DateTime DR_GetNextQueryDateTime() const { return m_dr_dateNextReward; }
    int DR_GetNextConnectReminderTime() const { return m_saved.dr_nextConnectReminderTime; }
    void DR_SetNextConnectReminderTime(int time) { m_saved.dr_nextConnectReminderTime = time; }
    int DR_DEV_GetTimeshift() const { return m_saved.dr_dev_timeshiftHours; }
    void DR_DEV_SetTimeshift(int hours) { m_saved.dr_dev_timeshiftHours = hours; }

private:
    // All that is saved, at a new player's values.
    struct Saved {
        // Serves reading and writing alike. It is not const, because the reader assigns to the
        // fields.
        template <class Visitor>
        void VisitKeys(const Visitor& visit);

        // Load begins with a fresh Saved, so these initial values also stand in for keys that a
        // save lacks.
        int playerLevel = 1;
        int levelXP = 0;
        // The rank by tokens, as RefreshVIPLevel last found it; a subscription is not recorded
        // here.
        int vipLevel = 0;
        int vipTokens = 0;
        int numPatrolMedals = 0;
        bool newVIP = false;
        bool doneCrafting = false;
        bool doneNameEntry = false;
        // Indexed by ECurrencyType, so the initial values must stand in the enum's order: soft,
        // hard, valour medals.
        std::array<int, 3> currency{k_iStartingSoftCurrency, k_iStartingHardCurrency, k_iStartingValourMedalCurrency};
        // Process counts down only what is above 0, so -1 stays as it is.
        float lootDropPityTimer = -1;
        float structuralIntegrity = 1;
        // Lies far back, so a new player's first automatic update finds years of repair due. That
        // changes nothing, as the integrity starts at 1 and is clamped there.
        DateTime lastRepairTimeStamp{2000, 1, 1};
        std::string knightName = GetDefaultKnightName();
        GameDataTimer supplyRunTimer;
        DateTime lastTimeSupplyRunReseted;
        int salvageSpinCostIndex = 0;
        std::array<bool, k_NumberOfSupplyRunRewards> supplyRunCollectedReward{};
        // This list and the next have no line in VisitKeys; as their length varies,
        // LoadValourChests and SaveValourChests handle them.
        std::vector<bool> valourChestFullyClaimed;
        std::vector<int> valourChestCollectedCount;
        int lastValourCratesSeed = 0;
        int supplyRunUsedCount = 0;
        int revivesUsedCount = 0;
        int supplyRunSeed = 1;
        bool purchasedFirstPremiumCrate = false;
        std::string supplyDropCratesToCollect = "-1,0";
        std::string supplyDropCrateID;
        bool carapaceWeaponTutorialShown = false;
        bool seenMultiplayerAdviceShort = false;
        bool seenMultiplayerAdviceLong = false;
        bool receivedFreeValorMedals = false;
        bool claimedAValorChestEver = false;
        std::string lastSocialLoginType = "None";
        bool hasRecievedFacebookIncentive = false;
        bool hasSyncedLeaderboards = false;
        bool hasEverOwnedAPowerFist = false;
        bool hasEverOwnedALightningCannon = false;
        bool hasEverOwnedAGraviton = false;
        int dr_dateLastStarterReward = -1;
        bool dr_serverRewardsActive = false;
        int dr_indexOfLastReward = -1;
        int dr_indexOfLastReward_VIP = -1;
        int dr_nextQueryTimeInSeconds = -1;
        int dr_nextConnectReminderTime = 0;
        int dr_dev_timeshiftHours = 0;
        DateTime lastStartedMultiplayerMatch;
        DateTime lastSawMultiplayerRecActivity;
        bool hasEverCancelledGPGSLogin = false;
        int offerwallPendingGold = 0;
    };

    // Adding and subtracting both end here, so the limits on a balance are kept in one place.
    void ChangeCurrency(int64_t change, ECurrencyType type);
    void LoadValourChests(const ZRKeyValueStore& store);
    void SaveValourChests(ZRKeyValueStore& store) const;
    TimeSpan TimeToRepair(float integrityAmount) const;
    // SetCurrentLevel and AddXPAndCheckForLevelUp both go through here, so that the main knight's
    // level follows the player's.
    void SetLevelAndXP(int level, int xp);

    // What must outlast the session belongs in here; the members below are not saved.
    Saved m_saved;
    // Held by pointer because the type is incomplete here. GetStats hands out a changeable
    // reference even from a const player.
    std::unique_ptr<PlayerStats> m_Stats;
    int m_iGearScore = 0;
    // The moment of construction until DR_SetNextQueryTimeInSeconds derives it from the saved
    // seconds.
    DateTime m_dr_dateNextReward = DateTime::Now();

    // Put back to -1 by a success, so that no mission is remembered as the last failed one.
    int m_lastFailedMissionIndex = -1;
    int m_numConsecutiveFailuresOnSameMission = 0;
    // At 0 no window is open and the time stamp below is not read; the next failure sets both.
    int m_numConsecutiveFailuresSinceTimeStamp = 0;
    DateTime m_failureTimeStamp;
    ERepeatFailureCheck m_failureResult = ERepeatFailureCheck::SameMission;

    // Cached between updates. Only UpdateStructuralIntegrity writes it, from the saved integrity.
    float m_structuralIntegrityMultiplier = 1;
    // Subtracted for readers and never from the saved value, so dropping a preview needs no
    // undoing.
    float m_structuralIntegrityPreviewedReduction = 0;
    // Set when the knight is found weakened and cleared at full integrity, so a partial repair in
    // between brings no second notification.
    bool m_integrityDroppedBelowNotificationLevel = false;

    // The fakes are not saved, so they have to be set again in each session.
    bool m_useFakeMedalCounts = false;
    int m_fakeCampaignMedalCount = 0;
    int m_fakePatrolMedalCount = 0;
};
