// What screens and game data ask of the server. Nearly all goes on to NManager as it is.

#include <fmt/format.h>

#include <algorithm>

#include "engine/scene/Routine.h"
#include "game/foundation/data/Invariant.h"
#include "game/foundation/text/Culture.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/liveops/events/PeriodicChallengeData.h"
#include "game/online/calls/NManager.h"
#include "game/online/calls/ScorePostData.h"
#include "game/online/facade/BackEnd.h"
#include "game/online/facade/ServerSettingsInterface.h"
#include "game/screens/knight/customisation/KnightProfile.h"
#include "game/services/analytics/Analytics.h"
#include "game/services/platform/ZRFacebook.h"

// Knights of others

bool BackEnd::RequestKnightProfile(std::string_view playerId, std::function<void(bool received)> callback) {
    NManager* client = LoggedInClient();
    if (!client) return false;
    m_downloadedProfileState = KnightProfileState::Waiting;
    m_onKnightProfileReceivedCallb = std::move(callback);
    client->RequestKnightProfile(playerId, IfAlive(&BackEnd::OnRecieveKnightProfile));
    return false;
}

void BackEnd::OnRecieveKnightProfile(std::shared_ptr<KnightProfile> profile) {
    if (m_downloadedProfileState != KnightProfileState::Waiting) return;
    const bool received = profile != nullptr;
    if (received) m_downloadedProfile = std::move(profile);
    m_downloadedProfileState = received ? KnightProfileState::Success : KnightProfileState::Failure;
    if (const auto callback = m_onKnightProfileReceivedCallb) callback(received);
}

void BackEnd::ClearDownloadedKnightProfile() {
    m_downloadedProfile = nullptr;
    m_downloadedProfileState = KnightProfileState::Idle;
}

// Names and friends

std::string BackEnd::GetPlayerSocialName(bool includeNakamaAccountName) const {
    if (std::string name = GetFacebookName(); !name.empty()) return name;
    if (!m_playerSocialName.empty()) return m_playerSocialName;
    if (std::string name = NakamaDisplayName(); includeNakamaAccountName && !name.empty()) return name;
    return GameData::GetInstance().GetPlayerData().GetKnightName();
}

std::string BackEnd::GetFacebookName() const { return ZRFacebook::IsLoggedIn() ? ZRFacebook::UserName() : ""; }

const BackEndFriend* BackEnd::GetPlayerFriendsEntry() const {
    const std::vector<BackEndFriend>& friends = m_backEndFriends.GetFriends();
    const auto player = std::ranges::find(friends, true, &BackEndFriend::bIsLocalPlayer);
    return player == friends.end() ? nullptr : &*player;
}

void BackEnd::RequestCombinedFriends(RecordsCallback callback) {
    if (!m_nakama) return;
    m_nakama->RequestFriends(ZRFacebook::IsLoggedIn() ? ZRFacebook::UserID() : "", ZRFacebook::UserName(), "", "", {},
                             std::move(callback));
}

// Events and boards

void BackEnd::GetAllAvailablePeriodicChallenges(RecordsCallback callback) {
    if (NManager* client = LoggedInClient()) client->RequestAllAvailablePeriodicChallenges(std::move(callback));
}

void BackEnd::GetPCStateForSpecificDate(std::string_view periodicChallengeID, int seed, EventCallback callback) {
    if (!m_nakama) return;
    m_nakama->GetPCStateForSpecificDate(periodicChallengeID, seed,
                                        [callback = std::move(callback)](const NData& state) {
                                            const auto event = std::make_shared<PeriodicChallengeData>();
                                            event->Init(state);
                                            callback(event);
                                        });
}

void BackEnd::RequestLeaderboardData(std::string_view lbID, std::string_view partitionName,
                                     std::string_view partitionKey, int maxEntries, LeaderboardView lbView,
                                     LeaderboardCallback callback) {
    if (NManager* client = LoggedInClient())
        client->RequestLeaderboardData(lbID, partitionName, partitionKey, maxEntries, lbView, std::move(callback));
}

void BackEnd::SyncLeaderboards() {
    if (m_nakama) m_nakama->SyncLeaderboards();
}

// Rewards

void BackEnd::RequestPendingRewards(RewardsCallback callback) {
    if (m_nakama) m_nakama->RequestPendingRewards(std::move(callback));
}

void BackEnd::TryRemovingPendingRewards(const NRewardsData& reward, TextCallback onSuccess, TextCallback onFail) {
    if (m_nakama) return m_nakama->TryRemovingPendingRewards(reward, std::move(onSuccess), std::move(onFail));
    if (onFail) onFail(GameText::Get("STR_SERVER_NOT_AVAILABLE_1"));
}

void BackEnd::AddSupportRewards(std::string_view playerId, const std::vector<std::string>& rewardIds,
                                std::string_view reason) {
    if (NManager* client = LoggedInClient()) client->AddSupportRewards(playerId, rewardIds, reason);
}

// Duels

void BackEnd::RequestMultiplayerOpponentList(OpponentListCallback callback, const MultiplayerOpponentQuery& query) {
    if (NManager* client = LoggedInClient()) client->RequestMultiplayerOpponentList(std::move(callback), query);
}

void BackEnd::StartMultiplayerMatch(const MultiplayerMatchStart& start) {
    if (NManager* client = LoggedInClient()) client->StartMultiplayerMatch(start);
}

void BackEnd::StopMultiplayerMatch(std::string_view opponentPlayerID, bool playerWonMatch, MatchEndCallback callback) {
    NManager* client = LoggedInClient();
    if (!client) {
        if (callback) callback(std::nullopt, "no_connection");
        return;
    }
    Analytics::GetCastedInstance().ReportMultiplayerMatchResultToAppsFlyer(playerWonMatch);
    client->StopMultiplayerMatch(opponentPlayerID, playerWonMatch, std::move(callback));
}

void BackEnd::RequestValourCrateData(ValourCrateCallback callback) {
    if (NManager* client = LoggedInClient()) client->RequestValourCrateData(std::move(callback));
}

void BackEnd::RequestMultiplayerMatchHistory(MatchHistoryCallback callback) {
    if (NManager* client = LoggedInClient()) client->RequestMultiplayerMatchHistory(std::move(callback));
}

void BackEnd::ReportInvalidOpponents(const std::vector<std::string>& invalidOpponents) {
    if (NManager* client = LoggedInClient(); client && !invalidOpponents.empty())
        client->ReportInvalidOpponents(invalidOpponents);
}

// The device and the player

void BackEnd::SendPushRegistrationRequest() {
    if (NManager* client = LoggedInClient()) client->SendPushRegistrationRequest();
}

void BackEnd::UpdateVIPLevel() {
    NManager* client = LoggedInClient();
    if (!client) return;
    client->SetVIPLevel(GameData::GetInstance().GetPlayerData().GetVIPLevel());
    m_haveSetVIPLevel = true;
}

// For developers

BackEnd::Details BackEnd::TestGetGSDetails() const {
    Details details{.userId = NakamaUserID(),
                    .isLoggedIn = std::string(Invariant::FormatBool(IsNakamaLoggedIn())),
                    .isAvailable = std::string(Invariant::FormatBool(m_nakama && m_nakama->IsAvailable())),
                    .displayName = NakamaDisplayName()};
    const DateTime now = DateTime::UtcNow();
    if (m_attemptingLogin)
        details.isLoggedIn = fmt::format("Attempting login...{}(started {} seconds ago)",
                                         EnumName(m_requestedLoginType), (now - m_timeLastLoginAttempt).WholeSeconds());
    details.loginInfo = fmt::format("Succeeded: {}, Requested: {} (Flags= {})", EnumName(m_currentLoginType),
                                    EnumName(m_requestedLoginType), m_networkAvailableFlags.bits);
    if (m_loginRetryTimerActive) {
        const TimeSpan left = m_nextLoginAttemptTime - now;
        details.loginInfo += Culture::Format("\nLogin retry in :{0:D2}:{1:D2}", left.Minutes(), left.Seconds());
    }
    if (!m_gameCenterAuthDone) details.loginInfo += "\n - GameCenter auth not done!";
    if (!m_facebookAuthDone) details.loginInfo += "\n - FaceBook auth not done!";
    if (!m_GPGSAuthDone) details.loginInfo += "\n - GPSS auth not done!";
    return details;
}

void BackEnd::TestLogin() { ZRFacebook::Login(); }
void BackEnd::TestLogout() { ZRFacebook::Logout(); }
void BackEnd::TestGetFriends() { m_backEndFriends.GetFriendsList(); }

void BackEnd::MarkTestEventCompleted() {
    if (m_nakama) m_nakama->MarkTestEventCompleted();
}

void BackEnd::StartFacebookPaymentsRoutine(Routine routine) { StartRoutine(std::move(routine)); }
