// What the facade does by itself while the player is logged in: names, the knight's profile and scores on their way.

#include <fmt/format.h>

#include <algorithm>

#include "engine/core/SharedRandom.h"
#include "engine/core/Time.h"
#include "engine/text/Utf8.h"
#include "game/foundation/text/Culture.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataChallenge.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/items/knight/KnightState.h"
#include "game/online/calls/NManager.h"
#include "game/online/calls/ScorePostData.h"
#include "game/online/facade/BackEnd.h"
#include "game/online/facade/DeviceWait.h"
#include "game/online/facade/ServerSettingsInterface.h"
#include "game/services/analytics/Analytics.h"
#include "game/shell/Global.h"

namespace back_end_upkeep {

constexpr std::string_view kCampaign = "Campaign";
constexpr std::string_view kPeriodicChallenge = "PeriodicChallenge";
constexpr int kDefaultNames = 99'999;

struct Rate {
    std::string_view setting;
    TimeSpan usual, least;
};
constexpr Rate kRates[] = {
    {"RetryLogin.RefreshTimeSpan", {0, 0, 30}, {0, 0, 10}},
    {"FriendsList.RefreshTimeSpan", {0, 15, 0}, {0, 2, 0}},
    {"AvatarRequest.RefreshTimeSpan", {0, 2, 0}, {0, 0, 30}},
    {"DailyChallenge.RefreshTimeSpan", {0, 0, 30}, {0, 0, 30}},
    {"KnightProfile.RefreshTimeSpan", {0, 10, 0}, {0, 2, 0}},
    {"BannedUserLockout.RefreshTimeSpan", {0, 10, 0}, {0, 1, 0}},
};
static_assert(std::size(kRates) == static_cast<size_t>(RefreshInterval::Count));

GameDataPlayer& Player() { return GameData::GetInstance().GetPlayerData(); }

// For all who have not named their knight: "Aldreth #004711".
std::string AnyDefaultName() {
    return fmt::format("{} #{:06}", GameDataPlayer::GetDefaultKnightName(), SharedRandom::Range(0, kDefaultNames));
}

// A time-out takes the last one for its own. That must not be the question about the rank that follows an event's
// score, or the score would never be sent again.
void AwaitConfirmation(std::vector<ScorePostData>& posts, const ScorePostData& post) {
    const bool isQuestion = post.m_score == -1;
    posts.insert(isQuestion ? posts.begin() : posts.end(), post);
}

bool RemoveFirst(std::vector<ScorePostData>& posts, int score) {
    const auto found = std::ranges::find(posts, score, &ScorePostData::m_score);
    if (found == posts.end()) return false;
    posts.erase(found);
    return true;
}

}  // namespace back_end_upkeep

void BackEnd::DoPeriodicWork(float seconds) {
    m_backEndTime.Update();
    m_backEndFriends.Update();

    m_userNameUpgradeCheckTimer -= Time::Delta();
    if (m_userNameUpgradeCheckTimer < 0) {
        m_userNameUpgradeCheckTimer = USER_NAME_UPGRADE_CHECK_TIME;
        CheckForUserNameUpdate(false);
    }
    const TimeSpan profileInterval = GetRefreshInterval(RefreshInterval::KnightProfile);
    if (!Global::IsInGame() && IsDeviceWaitOver(m_nextKnightProfileSend, profileInterval)) {
        SendKnightProfileNow();
        m_nextKnightProfileSend = DateTime::UtcNow() + profileInterval;
    }
    RetryScorePosts(seconds);
}

void BackEnd::ReportConnection() {
    if (!m_needToReportNakamaConnectedAnalytics || !IsNakamaLoggedIn()) return;
    const std::string userID = NakamaUserID();
    if (userID.empty() || userID == "[UNINITIALISED]") return;
    Analytics::GetCastedInstance().RecordEvent_NakamaConnect(EnumName(m_currentLoginType), userID);
    m_needToReportNakamaConnectedAnalytics = false;
}

void BackEnd::CheckWhetherBannedMayLogIn() {
    const TimeSpan interval = GetRefreshInterval(RefreshInterval::BannedLockedOut);
    if (!IsDeviceWaitOver(m_nextPreventBannedUserLoginFlagCheck, interval)) return;
    m_nextPreventBannedUserLoginFlagCheck = DateTime::UtcNow() + interval;
    m_preventBannedUsersLogin = ServerSettingsInterface::GetBool("Nakama.BlockBannedUsers", true);
}

// How often

TimeSpan BackEnd::GetRefreshInterval(RefreshInterval interval) {
    if (m_refreshIntervals.empty()) SetRefreshRates();
    return m_refreshIntervals.at(static_cast<size_t>(interval));
}

void BackEnd::SetRefreshRates() {
    using back_end_upkeep::kRates;
    m_refreshIntervals.clear();
    for (const auto& [setting, usual, least] : kRates)
        m_refreshIntervals.push_back(ServerSettingsInterface::GetTimeSpan(setting, usual));
    for (size_t i = 0; i < std::size(kRates); ++i)
        SanityCheckRefreshRate(static_cast<RefreshInterval>(i), kRates[i].least);
}

void BackEnd::SanityCheckRefreshRate(RefreshInterval interval, TimeSpan minimum) {
    TimeSpan& entry = m_refreshIntervals.at(static_cast<size_t>(interval));
    entry = std::max(entry, minimum);
}

// Names

void BackEnd::CheckForUserNameUpdate(bool /*isInitialLogin*/) {
    if (!m_nakama || !m_nakama->IsAuthenticated()) return;
    const std::string& shown = m_nakama->UserDisplayName();
    std::string name = back_end_upkeep::Player().GetKnightName();
    bool changed = shown != name;
    if (name == GameDataPlayer::GetDefaultKnightName()) {
        name = back_end_upkeep::AnyDefaultName();
        changed = true;
    }
    const std::string anyDefault = GameDataPlayer::GetDefaultKnightName() + " ";
    if (changed && !(shown.starts_with(anyDefault) && name.starts_with(anyDefault)))
        m_nakama->RequestChangeDisplayName(name);
}

std::string BackEnd::GetInitialUserDisplayName() const {
    const std::string name = back_end_upkeep::Player().GetKnightName();
    return name == GameDataPlayer::GetDefaultKnightName() ? back_end_upkeep::AnyDefaultName() : name;
}

bool BackEnd::ValidateUserName(std::string_view name) {
    constexpr std::u32string_view kAllowed =
        U" 0123456789abcdefghijklmnopqrstuvwxyz-+=!()#*.,;:àèìòùáéíóúëïüâêîôûçßäöü¡¿ñ";
    const std::u32string letters = Utf8::Decode(Culture::ToLower(name));
    return std::ranges::all_of(letters, [&](char32_t letter) { return kAllowed.find(letter) != kAllowed.npos; });
}

// The knight

void BackEnd::SendKnightProfileNow() {
    if (!m_nakama) return;
    KnightState& knight = *GameData::GetInstance().GetMainKnightState();
    m_nakama->SendKnightProfile(knight.SerialiseAsBase64EncodedXML(), back_end_upkeep::Player().GetCurrentLevel(),
                                knight.CalcTotalGearScore());
}

void BackEnd::TriggerKnightProfileSend() { m_nextKnightProfileSend = DateTime::UtcNow(); }

// Scores

std::string BackEnd::MakeLeaderboardStringID() {
    const GameData& data = GameData::GetInstance();
    const GameDataLevel* level = data.GetSelectedLevel();
    const GameDataChallenge* challenge = data.GetSelectedChallenge();
    return fmt::format("{}_{}", level ? level->GetID() : "", challenge ? challenge->GetID() : "");
}

void BackEnd::PostScore(int score) {
    if (!LoggedInClient())
        return back_end_upkeep::Player().SetHasSyncedLeaderboards(false);  // the next login sends all
    std::string id = MakeLeaderboardStringID();
    if (id.find("_Story") != id.npos && id.find("challengeID") == id.npos) id = "LB_Missions.challengeID." + id;
    SendScorePost({.m_type = std::string(back_end_upkeep::kCampaign),
                   .m_score = score,
                   .m_strChallengeID = std::move(id),
                   .m_level = back_end_upkeep::Player().GetCurrentLevel()});
}

void BackEnd::RequestPeriodicChallengeRankAndTierAndParticipantCountAndOptionallyPostScore(
    std::string_view periodicChallengeID, int periodicChallengeIndex, RankCallback callback, int optionalScore) {
    if (!LoggedInClient()) return;
    SendScorePost({.m_type = std::string(back_end_upkeep::kPeriodicChallenge),
                   .m_score = optionalScore,
                   .m_strChallengeID = std::string(periodicChallengeID),
                   .m_pcIndex = periodicChallengeIndex,
                   .m_onPCParticipationDataRequestAndScoreOptionallyPostedSuccess = std::move(callback)});
}

// It waits before it is sent, since a refusal may come within the call.
void BackEnd::SendScorePost(ScorePostData post) {
    post.m_backendFriends = &m_backEndFriends.GetFriends();
    back_end_upkeep::AwaitConfirmation(m_scorePostsWaitingForConfirmation, post);
    RetryPostScore(post);
}

void BackEnd::RetryPostScore(const ScorePostData& post) {
    if (!LoggedInClient()) return;
    if (post.m_type == back_end_upkeep::kCampaign)
        m_nakama->PostScore(post.m_score, post.m_strChallengeID, post.m_level, *post.m_backendFriends,
                            IfAlive(&BackEnd::OnScorePostedFriendBeat));
    if (post.m_type == back_end_upkeep::kPeriodicChallenge)
        m_nakama->RequestPeriodicChallengeRankAndTierAndParticipantCountAndOptionallyPostScore(
            post.m_strChallengeID, post.m_pcIndex, post.m_onPCParticipationDataRequestAndScoreOptionallyPostedSuccess,
            post.m_score, *post.m_backendFriends, IfAlive(&BackEnd::OnPeriodicChallengeScoreFriendBeat));
}

void BackEnd::RetryScorePosts(float seconds) {
    std::vector<ScorePostData> due;
    for (ScorePostData& post : m_scorePostsToRetry) post.m_timeBeforeRetrying -= seconds;
    std::erase_if(m_scorePostsToRetry, [&](const ScorePostData& post) {
        if (post.m_timeBeforeRetrying > 0) return false;
        due.push_back(post);
        return true;
    });
    for (const ScorePostData& post : due) {
        back_end_upkeep::AwaitConfirmation(m_scorePostsWaitingForConfirmation, post);
        RetryPostScore(post);
    }
}

void BackEnd::OnPostScoreTimedOut(std::string_view postType) {
    if (m_scorePostsWaitingForConfirmation.empty()) return;
    ScorePostData post = m_scorePostsWaitingForConfirmation.back();
    if (post.m_type != postType) return;
    m_scorePostsWaitingForConfirmation.pop_back();
    ++post.m_postAttemptCount;
    post.m_timeBeforeRetrying = static_cast<float>(post.m_postAttemptCount) * c_timeBeforeRetryingScorePostPerAttempt;
    m_scorePostsToRetry.push_back(std::move(post));
    if (postType != back_end_upkeep::kCampaign || !back_end_upkeep::Player().HasSyncedLeaderboards()) return;
    back_end_upkeep::Player().SetHasSyncedLeaderboards(false);  // the game may be closed before the retry
    GameData::GetInstance().RequestSaveGame();
}

void BackEnd::OnPostScoreSuccess(int score) {
    if (!back_end_upkeep::RemoveFirst(m_scorePostsWaitingForConfirmation, score))
        back_end_upkeep::RemoveFirst(m_scorePostsToRetry, score);
}

void BackEnd::OnRemovePostScoreAttempt(int score) { OnPostScoreSuccess(score); }

void BackEnd::OnScorePostedFriendBeat(const std::string& friendId, const std::string& challengeId) {
    m_backEndFriends.SetScoreBeat(friendId, challengeId);
}

void BackEnd::OnPeriodicChallengeScoreFriendBeat(const std::string& friendId, const std::string& challengeId) {
    m_backEndFriends.SetScoreBeat(friendId, challengeId);
}
