#include "game/online/facade/BackEnd.h"

#include <algorithm>

#include "engine/data/Fields.h"
#include "engine/scene/Routine.h"
#include "engine/scene/SceneObject.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/online/calls/NManager.h"

BackEnd::BackEnd() = default;
BackEnd::~BackEnd() = default;
void BackEnd::Describe(Fields<BackEnd>& f) { f.Base<Component>(); }

BackEnd* BackEnd::IfLoggedIn() {
    BackEnd* backEnd = GetInstance();
    return backEnd && backEnd->IsNakamaLoggedIn() ? backEnd : nullptr;
}

void BackEnd::Create() {}
void BackEnd::Init() {}
void BackEnd::OnCreated() {}
void BackEnd::OnFrame(float) {}
void BackEnd::OnApplicationPaused() {}
void BackEnd::OnApplicationResumed() {}
void BackEnd::OnApplicationQuitting() {}

void BackEnd::UpdateBackEndSupported(bool, bool) {}
bool BackEnd::IsNakamaLockedOut() const { return NManager::GetActivationStatus() != NakamaActivationStatus::Active; }
void BackEnd::FlagAsBanned() {}
bool BackEnd::IsNakamaLoggedIn() const { return false; }
std::string BackEnd::NakamaDisplayName() const { return {}; }
std::string BackEnd::NakamaUserID() const { return {}; }
TimeSpan BackEnd::GetRefreshInterval(RefreshInterval) { return {}; }

const BackEndFriend* BackEnd::GetPlayerFriendsEntry() const {
    const auto& friends = m_backEndFriends.GetFriends();
    const auto player = std::ranges::find(friends, true, &BackEndFriend::bIsLocalPlayer);
    return player == friends.end() ? nullptr : &*player;
}

std::string BackEnd::GetPlayerSocialName(bool) const { return GameData::GetInstance().GetPlayerData().GetKnightName(); }
std::string BackEnd::GetFacebookName() const { return {}; }
void BackEnd::CheckForUserNameUpdate(bool) {}
std::string BackEnd::GetInitialUserDisplayName() const { return {}; }
bool BackEnd::ValidateUserName(std::string_view) { return false; }
void BackEnd::RequestCombinedFriends(RecordsCallback) {}
void BackEnd::OnFriendsInvited(int, const std::vector<int64_t>&) {}

void BackEnd::SendKnightProfileNow() {}
void BackEnd::TriggerKnightProfileSend() {}
bool BackEnd::RequestKnightProfile(std::string_view, std::function<void(bool)>) { return false; }
void BackEnd::OnRecieveKnightProfile(std::shared_ptr<KnightProfile>) {}

void BackEnd::ClearDownloadedKnightProfile() {
    m_downloadedProfile = nullptr;
    m_downloadedProfileState = KnightProfileState::Idle;
}

void BackEnd::PostScore(int) {}
std::string BackEnd::MakeLeaderboardStringID() { return {}; }
void BackEnd::RequestPeriodicChallengeRankAndTierAndParticipantCountAndOptionallyPostScore(std::string_view, int,
                                                                                           RankCallback, int) {}
void BackEnd::GetAllAvailablePeriodicChallenges(RecordsCallback) {}
void BackEnd::GetPCStateForSpecificDate(std::string_view, int, EventCallback) {}
void BackEnd::RequestLeaderboardData(std::string_view, std::string_view, std::string_view, int, LeaderboardView,
                                     LeaderboardCallback) {}
void BackEnd::SyncLeaderboards() {}

void BackEnd::RequestPendingRewards(RewardsCallback) {}
void BackEnd::TryRemovingPendingRewards(const NRewardsData&, TextCallback, TextCallback onFail) {
    if (onFail) onFail("STR_SERVER_NOT_AVAILABLE_1");
}
void BackEnd::AddSupportRewards(std::string_view, const std::vector<std::string>&, std::string_view) {}

void BackEnd::RequestMultiplayerOpponentList(OpponentListCallback, const MultiplayerOpponentQuery&) {}
void BackEnd::StartMultiplayerMatch(const MultiplayerMatchStart&) {}
void BackEnd::StopMultiplayerMatch(std::string_view, bool, MatchEndCallback callback) {
    if (callback) callback({}, "no_connection");
}
void BackEnd::RequestValourCrateData(ValourCrateCallback) {}
void BackEnd::RequestMultiplayerMatchHistory(MatchHistoryCallback) {}
void BackEnd::ReportInvalidOpponents(const std::vector<std::string>&) {}

void BackEnd::SendPushRegistrationRequest() {}
void BackEnd::UpdateVIPLevel() {}

BackEnd::Details BackEnd::TestGetGSDetails() const { return {}; }
void BackEnd::TestLogin() {}
void BackEnd::TestLogout() {}
void BackEnd::TestGetFriends() {}
void BackEnd::MarkTestEventCompleted() {}
void BackEnd::StartFacebookPaymentsRoutine(Routine routine) { StartRoutine(std::move(routine)); }
