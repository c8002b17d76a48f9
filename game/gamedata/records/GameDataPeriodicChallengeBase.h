#pragma once

#include <array>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Ref.h"
#include "game/liveops/events/PeriodicChallengeData.h"

class GameDataChallenge;
class GameDataLevel;
class KnightState;

// The player's side of an event that the server runs again and again, such as the daily challenge or the multiplayer
// season: attempts and their price, rank, and the knight that it lends. Moments are UTC by the server's clock.
class GameDataPeriodicChallengeBase : public Referable,
                                      public std::enable_shared_from_this<GameDataPeriodicChallengeBase> {
public:
    enum class RankStringType { Short, Long };

    static constexpr int PLAYER_LEVEL_WARN_THRESHOLD = 15;
    static constexpr int kFreeAttemptsWithPass = 3;
    static constexpr DateTime s_defaultDate = DateTime::UnixEpoch();
    static constexpr TimeSpan s_processingResultsTime = TimeSpan::FromMinutes(10);
    static constexpr TimeSpan s_minTimeBetweenRankRefreshes = TimeSpan::FromMinutes(2);

    GameDataPeriodicChallengeBase();
    static std::shared_ptr<GameDataPeriodicChallengeBase> GetActive();  // that of the hub; may be none
    ~GameDataPeriodicChallengeBase() override = default;

    // The collection calls Init, loads the counters, and then refreshes with the same data.
    void Init(std::shared_ptr<const PeriodicChallengeData> data);
    void RefreshPeriodicChallengeData(std::shared_ptr<const PeriodicChallengeData> data);
    void RemoveOldEntriesFromRecentlyEnteredEvents();
    void ResetRanksOnAccountChange();

    // The mission.
    virtual void OnPeriodicChallengeLevelLoaded();  // charges the attempt
    void OnChallengeEnded(bool bSuccess);
    GameDataChallenge* GetRandomPeriodicChallenge_Challenge(const GameDataLevel& level) const;
    std::string GetRandomEnvironment() const;

    // Entry, and its price in gold.
    bool IsChallengeEnterable() const;
    bool DoesPlayerMeetRequirements() const;
    bool ShouldWarnPlayerAboutLevel() const;
    int GetReplayCost() const;
    bool HasEnoughToPayToReplay() const;
    bool IsAdvertAttemptAvailable() const { return AdvertAttemptCount < Def().RetryAttemptsWithAdvert; }
    void SetWatchedAdvertForAttempt(bool watched = true) { m_watchedAdvertForAttempt = watched; }
    void ResetProgress();
    void ResetCosts();
    void PurchaseSuccessful() {}

    // The rank. A rank or tier of -1 is none.
    void RequestRankRefresh();
    void ForceRankRefresh();
    void OnScorePostSuccess(int score, int rank, int tier, int numEntries);
    void OnScorePostFail(std::string_view failReason);
    bool ScorePosted() const { return m_scorePosted; }  // of this attempt
    int GetPlayerScore() const { return m_rank.playerScore; }
    int GetPlayerRank() const { return m_rank.playerRank; }
    int GetTotalRanked() const { return m_rank.totalRanked; }
    int GetLBRankTier() const { return m_rank.rankTier; }
    float GetRankPercentage(int index) const;  // 0 for a tier that does not exist
    const std::vector<float>& GetAllRankPercentages() const { return Data().m_ChallengeRewards.Tiers; }
    static std::string GetRankString(RankStringType type, PeriodicChallengeContext context, int indexBase1);

    // Texts and time.
    std::string GetFormattedEventName() const;
    std::string GetFormattedEventInfo() const;
    std::string GetFormattedEventDescription() const;
    std::string GetFormattedTimeRemaining() const;
    std::string GetFormattedChallengeNumberOrDateString(std::string_view leaderboardId, bool shortVersion) const;
    TimeSpan TimeRemaining() const;  // negative after the end
    TimeSpan GetDateTimeLeft() const { return TimeRemaining(); }
    DateTime GetNextEndOfDayOfChallenge() const;
    const std::string& GetCurrentDateInLBFormat() const { return State().StartDay; }
    std::string GetLeaderboardPartitionValue() const;
    bool isProcessingRewards() const;
    bool WasRecentlyEntered(int maxEventsAgo) const;

    // The knight.
    void PopulateKnightState();
    const std::shared_ptr<KnightState>& GetKnightState() const { return m_knightState; }
    std::array<ItemSubType, 4> GetWeaponLoadout() const;  // gun, cannon, carapace weapon, melee
    const std::string& GetLiveryID() const { return Livery(); }

    // The server's data. Before any has come these read as those of an empty event.
    const PeriodicChallengeData* GetChallengeData() const { return m_challengeData.get(); }
    const std::string& GetChallengeID() const { return Data().m_challengeID; }
    PeriodicChallengeSpecialType GetSpecialType() const { return Def().GetSpecialType(); }
    int ChallengeIndex() const { return State().ChallengeIndex; }
    int Seed() const { return State().Seed; }
    const std::string& GetEnvironment() const { return State().Environment; }
    const std::string& LeaderboardID() const { return State().LeaderboardID; }
    int MaxVideoAdsRescansPerDay() const { return State().MaxVideoAdsRescansPerDay; }
    int RescanOpponentCost() const { return State().RescanOpponentCost; }
    int Level() const { return Knight().Level; }
    ::ItemQuality ItemQuality() const { return Knight().Quality; }
    const std::string& Livery() const { return Knight().Livery; }

    // The counters, which the collection saves and loads.
    int LastChallengeIndexAvailable = 0;
    DateTime NextTimeResetCosts;
    int AttemptCount = 0;
    int HardCurrencyAttemptCount = 0;
    int AdvertAttemptCount = 0;
    std::vector<std::string> RecentlyEnteredEvents;  // leaderboard ids

private:
    struct Rank {
        int playerScore = 0;
        int playerRank = -1;
        int totalRanked = 0;
        int rankTier = -1;
        int scoreOnItsWay = 0;  // or arrived
        DateTime nextRefreshTime = s_defaultDate;
    };

    const PeriodicChallengeData& Data() const;
    const PeriodicChallengeDef& Def() const { return Data().m_ChallengeDef; }
    const PeriodicChallengeState& State() const { return Data().m_ChallengeState; }
    const PeriodicChallengeKnight& Knight() const { return Data().m_ChallengeKnight; }
    bool IsMultiplayer() const { return GetSpecialType() == PeriodicChallengeSpecialType::Multiplayer; }
    DateTime GetEndOfCurrentPeriod(TimeSpan period) const;
    void SetNextCostReset();
    void ChargeAttempt();
    void AskForRank(int scoreToPost);

    std::shared_ptr<const PeriodicChallengeData> m_challengeData;
    std::shared_ptr<KnightState> m_knightState;
    bool m_watchedAdvertForAttempt = false;
    bool m_scorePosted = false;
    Rank m_rank;
};
