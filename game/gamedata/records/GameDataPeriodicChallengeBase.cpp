#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"

#include <fmt/format.h>
#include <algorithm>

#include "engine/core/SharedRandom.h"
#include "game/foundation/data/SaturatingAdd.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/GameDataMultiplayer.h"
#include "game/gamedata/records/GameDataStatTracker.h"
#include "game/items/Inventory.h"
#include "game/items/knight/KnightState.h"
#include "game/liveops/quests/QuestSystem.h"
#include "game/mission/score/ScoreData.h"
#include "game/online/facade/BackEnd.h"
#include "game/online/facade/BackEndTime.h"
#include "game/online/facade/ServerSettingsInterface.h"
#include "game/services/analytics/Analytics.h"
#include "game/services/analytics/AnalyticsHelper.h"
#include "game/services/purchases/ZRStoreManager.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"

namespace {

constexpr int kDefaultCostResetHours = 2400;
constexpr int kNoScoreToPost = -1;
constexpr TimeSpan kLongestCountdownInHours = TimeSpan::FromHours(36);

DateTime EventClock() { return BackEndTime::GetCurrentSyncedUTCTime(); }

bool IsListed(const std::vector<std::string>& ids, std::string_view id) {
    return std::ranges::find(ids, id) != ids.end();
}

}  // namespace

GameDataPeriodicChallengeBase::GameDataPeriodicChallengeBase() : m_knightState(std::make_shared<KnightState>()) {}

std::shared_ptr<GameDataPeriodicChallengeBase> GameDataPeriodicChallengeBase::GetActive() {
    GameDataPeriodicChallengeBase* active = GameData::GetInstance().GetActivePeriodicChallenge();
    return active ? active->shared_from_this() : nullptr;
}

const PeriodicChallengeData& GameDataPeriodicChallengeBase::Data() const {
    static const PeriodicChallengeData kNoEvent;
    return m_challengeData ? *m_challengeData : kNoEvent;
}

void GameDataPeriodicChallengeBase::Init(std::shared_ptr<const PeriodicChallengeData> data) {
    m_challengeData = std::move(data);
    ResetProgress();
}

void GameDataPeriodicChallengeBase::RefreshPeriodicChallengeData(std::shared_ptr<const PeriodicChallengeData> data) {
    const bool wasMultiplayer = IsMultiplayer();
    m_challengeData = std::move(data);
    if (ChallengeIndex() != LastChallengeIndexAvailable) {
        ResetProgress();
        SetNextCostReset();
        if (wasMultiplayer) GameData::GetInstance().GetMultiplayerData().OnStartNewMultiplayerEvent();
    } else if (NextTimeResetCosts < EventClock()) {
        ResetCosts();
        SetNextCostReset();
    }
    LastChallengeIndexAvailable = ChallengeIndex();
    PopulateKnightState();
}

void GameDataPeriodicChallengeBase::SetNextCostReset() {
    const int hours = ServerSettingsInterface::GetInt("PeriodicChallenge.CostResetEveryXHours", kDefaultCostResetHours);
    NextTimeResetCosts = GetEndOfCurrentPeriod(TimeSpan::FromHours(hours > 0 ? hours : kDefaultCostResetHours));
}

// The first moment, not before now, that lies a whole number of periods after the start.
DateTime GameDataPeriodicChallengeBase::GetEndOfCurrentPeriod(TimeSpan period) const {
    const int64_t elapsed = (EventClock() - State().StartDate).Ticks();
    const int64_t periods = elapsed > 0 ? (elapsed - 1) / period.Ticks() + 1 : 0;
    return State().StartDate + TimeSpan::FromTicks(periods * period.Ticks());
}

void GameDataPeriodicChallengeBase::RemoveOldEntriesFromRecentlyEnteredEvents() {
    std::erase_if(RecentlyEnteredEvents, [this](const std::string& id) { return !IsListed(State().History, id); });
}

void GameDataPeriodicChallengeBase::ResetRanksOnAccountChange() { m_rank = {}; }

void GameDataPeriodicChallengeBase::OnPeriodicChallengeLevelLoaded() {
    if (std::exchange(m_watchedAdvertForAttempt, false)) {
        AdvertAttemptCount = SaturatingAdd(AdvertAttemptCount, 1);
    } else {
        ChargeAttempt();
    }
    m_scorePosted = false;
    AttemptCount = SaturatingAdd(AttemptCount, 1);
    GameData::GetInstance().RequestSaveGame();
}

void GameDataPeriodicChallengeBase::ChargeAttempt() {
    const int cost = GetReplayCost();
    GameData::GetInstance().GetPlayerData().SubtractCurrency(cost, ECurrencyType::Hard);
    const std::string product = fmt::format("Purchased Reattempt - Attempt {}", HardCurrencyAttemptCount);
    Analytics::GetCastedInstance().RecordEvent_Transaction(
        AnalyticsHelper::CreatePurchaseTransaction(Analytics::GetCurrentMissionName(), product, ECurrencyType::Hard,
                                                   cost),
        false);
    HardCurrencyAttemptCount = SaturatingAdd(HardCurrencyAttemptCount, 1);
}

void GameDataPeriodicChallengeBase::OnChallengeEnded(bool bSuccess) {
    const GameData& data = GameData::GetInstance();
    if (IsMultiplayer()) {
        if (bSuccess) {
            data.GetMultiplayerData().ReportMatchWin();
        } else {
            data.GetMultiplayerData().ReportMatchLoss();
        }
        data.GetStatTracker().Increment(bSuccess ? "MultiplayerBattlesWon" : "MultiplayerBattlesLost", 1);
    } else if (bSuccess) {
        m_scorePosted = false;  // whatever was answered during the mission was about the attempt before
        AskForRank(ScoreData::GetResults().m_totalScore);
        if (!IsListed(RecentlyEnteredEvents, LeaderboardID())) RecentlyEnteredEvents.push_back(LeaderboardID());
        RemoveOldEntriesFromRecentlyEnteredEvents();
        data.GetQuestSystem().HandleQuestEvent(EQuestEvent::PeriodicChallenge);
    }
    ForceRankRefresh();
}

GameDataChallenge* GameDataPeriodicChallengeBase::GetRandomPeriodicChallenge_Challenge(
    const GameDataLevel& level) const {
    std::vector<GameDataChallenge*> allowed;
    for (const auto& challenge : level.GetChallenges())
        if (IsListed(Def().AllowedGameplayIDs, challenge->GetID())) allowed.push_back(challenge.get());
    return allowed.empty() ? level.GetChallenge(0) : allowed[SharedRandom::Range(0, static_cast<int>(allowed.size()))];
}

std::string GameDataPeriodicChallengeBase::GetRandomEnvironment() const {
    const std::vector<std::string>& others = Def().AllowedAltEnvironmentIDs;
    const int pick = SharedRandom::Range(0, static_cast<int>(others.size()) + 1);
    return pick == 0 ? GetEnvironment() : others[pick - 1];
}

bool GameDataPeriodicChallengeBase::IsChallengeEnterable() const {
    const BackEnd* backEnd = BackEnd::GetInstance();
    if (!backEnd || !backEnd->IsNakamaLoggedIn() || !backEnd->IsSyncedTimeValid()) return false;
    const FeatureAccess feature = IsMultiplayer() ? FeatureAccess::Multiplayer : FeatureAccess::DailyChallenge;
    return GameData::GetInstance().IsFeatureUnlocked(feature) && State().Active && !isProcessingRewards() &&
           TimeRemaining() > TimeSpan::Zero();
}

bool GameDataPeriodicChallengeBase::DoesPlayerMeetRequirements() const {
    const KnightState& knight = *GameData::GetInstance().GetMainKnightState();
    const int gearScore = knight.CalcTotalGearScore();
    return knight.m_level >= Def().MinLevel && knight.m_level <= Def().MaxLevel && gearScore >= Def().MinGearRating &&
           gearScore <= Def().MaxGearRating;
}

bool GameDataPeriodicChallengeBase::ShouldWarnPlayerAboutLevel() const {
    const int playerLevel = GameData::GetInstance().GetPlayerData().GetCurrentLevel();
    return Knight().UsePlayerKnight && Def().MaxLevel >= playerLevel + PLAYER_LEVEL_WARN_THRESHOLD;
}

int GameDataPeriodicChallengeBase::GetReplayCost() const {
    const std::vector<int>& costs = Def().RetryCosts;
    if (costs.empty()) return 0;
    if (IsMultiplayer()) return costs.front();
    if (ZRStoreManager::IsSubscriptionValid() && AttemptCount < kFreeAttemptsWithPass) return 0;
    return costs[std::clamp(HardCurrencyAttemptCount, 0, static_cast<int>(costs.size()) - 1)];
}

bool GameDataPeriodicChallengeBase::HasEnoughToPayToReplay() const {
    return GameData::GetInstance().GetPlayerData().GetCurrency(ECurrencyType::Hard) >= GetReplayCost();
}

void GameDataPeriodicChallengeBase::ResetProgress() {
    AttemptCount = 0;
    m_rank = {};  // yesterday's rank is none of today's
    ResetCosts();
}

void GameDataPeriodicChallengeBase::ResetCosts() { AdvertAttemptCount = HardCurrencyAttemptCount = 0; }

void GameDataPeriodicChallengeBase::RequestRankRefresh() {
    const BackEnd* backEnd = BackEnd::GetInstance();
    if (backEnd && backEnd->IsNakamaLoggedIn() && EventClock() > m_rank.nextRefreshTime) AskForRank(kNoScoreToPost);
}

void GameDataPeriodicChallengeBase::ForceRankRefresh() {
    m_rank.nextRefreshTime = s_defaultDate;
    RequestRankRefresh();
}

void GameDataPeriodicChallengeBase::AskForRank(int scoreToPost) {
    m_rank.nextRefreshTime = EventClock() + s_minTimeBetweenRankRefreshes;
    BackEnd* backEnd = BackEnd::IfLoggedIn();
    if (!backEnd) return;  // a score is lost then, and no answer must wait for it
    if (scoreToPost != kNoScoreToPost) m_rank.scoreOnItsWay = scoreToPost;
    const auto onRank = [self = Ref(this)](int score, int rank, int tier, int numEntries) {
        if (self) self->OnScorePostSuccess(score, rank, tier, numEntries);
    };
    backEnd->RequestPeriodicChallengeRankAndTierAndParticipantCountAndOptionallyPostScore(
        GetChallengeID(), ChallengeIndex(), onRank, scoreToPost);
}

void GameDataPeriodicChallengeBase::OnScorePostSuccess(int score, int rank, int tier, int numEntries) {
    // At the end of a run the score and a question about the rank are sent together. The server may see the question
    // first, and its answer then knows nothing of the score.
    if (score < m_rank.scoreOnItsWay) return;
    m_rank.playerScore = score;
    m_rank.playerRank = rank;
    m_rank.rankTier = tier;
    m_rank.totalRanked = numEntries;
    m_scorePosted = true;
}

void GameDataPeriodicChallengeBase::OnScorePostFail(std::string_view failReason) {
    if (failReason != "PostingPastAllowedTime") return;
    ZRUIDialogManager::QueueDialog(ZRUIDialogManager::GetListedDialogDef("DialogDef_PeriodicChallengePostedTooLate"),
                                   ZRUIDialogManager::BackgroundMode::Blur, 0);
}

float GameDataPeriodicChallengeBase::GetRankPercentage(int index) const {
    const std::vector<float>& tiers = GetAllRankPercentages();
    return index >= 0 && index < std::ssize(tiers) ? tiers[index] : 0;
}

std::string GameDataPeriodicChallengeBase::GetRankString(RankStringType type, PeriodicChallengeContext context,
                                                         int indexBase1) {
    const char* stem = context == PeriodicChallengeContext::Multiplayer ? "STR_MULTIPLAYER_RANK_" : "STR_DAILY_RANK_";
    return GameText::Get(fmt::format("{}{}{}", stem, indexBase1, type == RankStringType::Short ? "_SHORT" : ""));
}

std::string GameDataPeriodicChallengeBase::GetFormattedEventName() const {
    return m_challengeData ? Culture::ToUpper(GameText::Get(Def().ChallengeName)) : "";
}

std::string GameDataPeriodicChallengeBase::GetFormattedEventInfo() const {
    return m_challengeData ? GameText::Get(Def().ChallengeInfo) : "";
}

std::string GameDataPeriodicChallengeBase::GetFormattedEventDescription() const {
    if (!m_challengeData) return "";
    return Knight().UsePlayerKnight ? GameText::Get(Def().ChallengeDesc)
                                    : GameText::Format(Def().ChallengeDesc, Level());
}

std::string GameDataPeriodicChallengeBase::GetFormattedTimeRemaining() const {
    const TimeSpan left = std::max(TimeRemaining(), TimeSpan::Zero());
    return left > kLongestCountdownInHours ? GameText::GetDays(left.Days()) : GameText::GetHoursMinsSecs(left);
}

std::string GameDataPeriodicChallengeBase::GetFormattedChallengeNumberOrDateString(std::string_view leaderboardId,
                                                                                   bool shortVersion) const {
    const LeaderboardAddress address(leaderboardId);
    if (address.partitionName != "date")
        return GameText::Format(IsMultiplayer() ? "STR_SEASON_NUMBEREDSEASON" : "STR_EVENT_NUMBEREDEVENT",
                                address.OccurrenceNumber());

    const std::optional<DateTime> date = DateTime::ParseExact(address.partitionKey, "ddMMyyyy");
    if (!date) return "[Error parsing date!]";
    const std::string shown = Culture::ToString(*date, "d");
    return shortVersion ? shown : GameText::Format("STR_EVENT_DATEEVENT", shown);
}

TimeSpan GameDataPeriodicChallengeBase::TimeRemaining() const { return State().EndDate - EventClock(); }

DateTime GameDataPeriodicChallengeBase::GetNextEndOfDayOfChallenge() const {
    return GetEndOfCurrentPeriod(TimeSpan::FromDays(1));
}

std::string GameDataPeriodicChallengeBase::GetLeaderboardPartitionValue() const {
    return LeaderboardAddress(LeaderboardID()).partitionKey;
}

bool GameDataPeriodicChallengeBase::isProcessingRewards() const {
    const DateTime now = EventClock();
    const bool justRestarted = State().WasAutoRestarted && now < State().StartDate + s_processingResultsTime;
    const bool justEnded = now > State().EndDate && now <= State().EndDate + s_processingResultsTime;
    return justRestarted || justEnded;
}

bool GameDataPeriodicChallengeBase::WasRecentlyEntered(int maxEventsAgo) const {
    const std::vector<std::string>& history = State().History;
    for (int eventsAgo = 0; eventsAgo <= maxEventsAgo && eventsAgo < std::ssize(history); ++eventsAgo)
        if (IsListed(RecentlyEnteredEvents, history.rbegin()[eventsAgo])) return true;
    return false;
}

void GameDataPeriodicChallengeBase::PopulateKnightState() {
    if (!m_challengeData) return;
    const std::shared_ptr<KnightState>& playersKnight = GameData::GetInstance().GetMainKnightState();
    if (Knight().UsePlayerKnight) {
        m_knightState = playersKnight;
        return;
    }
    if (m_knightState == playersKnight) m_knightState = std::make_shared<KnightState>();
    m_knightState->m_level = Level();
    Inventory::GeneratePeriodicChallengeSpecialKnightInventory(Knight(), Seed(), GetWeaponLoadout(), *m_knightState);
    m_knightState->ApplySpecialLivery(Livery());
}

std::array<ItemSubType, 4> GameDataPeriodicChallengeBase::GetWeaponLoadout() const {
    return {Knight().GunSlot, Knight().CannonSlot, Knight().CarapaceSlot, Knight().MeleeSlot};
}
