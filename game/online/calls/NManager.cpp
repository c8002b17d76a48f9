#include "game/online/calls/NManager.h"

#include <fmt/ranges.h>
#include <openssl/sha.h>

#include <algorithm>

#include "engine/core/PerRun.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "game/foundation/data/Guid.h"
#include "game/foundation/data/ZRVersionNumber.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataChapter.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/gamedata/records/GameDataSettings.h"
#include "game/items/knight/KnightState.h"
#include "game/liveops/dailyrewards/ZRDailyRewardsList.h"
#include "game/online/calls/NLogEventRequest.h"
#include "game/online/facade/BackEnd.h"
#include "game/online/legacy/NMessage.h"
#include "game/online/transport/NakamaConnector.h"
#include "game/screens/knight/customisation/KnightProfile.h"
#include "game/services/platform/GamesService.h"
#include "game/services/platform/ZRGPGServicesManager.h"
#include "game/services/platform/ZRNotifications.h"
#include "game/services/purchases/ZRStoreManager.h"

namespace n_manager {

constexpr int kMostWaits = 10;  // for a login, one second each
constexpr std::string_view kTimeOut = "timeout";
constexpr std::string_view kUnknownDeletionError = "STR_SERVER_NOT_AVAILABLE_UNKN";

struct Activation {
    NakamaActivationStatus status = NakamaActivationStatus::Unset;
    NakamaActivationStatus last = NakamaActivationStatus::Unset;
};

// A callback may replace or clear the one that is being called.
template <class... Params>
void Notify(std::function<void(Params...)> callback, auto&&... args) {
    if (callback) callback(std::forward<decltype(args)>(args)...);
}

const GameDataPlayer& Player() { return GameData::GetInstance().GetPlayerData(); }
int CurrentProfileVersion() { return ZRVersionNumber::GetCurrentVersionNumber().ToInt(); }

bool Succeeded(const NTypedResponse* reply) { return reply && !reply->HasErrors(); }

// What the server says went wrong. It has no members when that is no object.
NData ErrorIn(const NTypedResponse& reply) {
    return NData::Parse(reply.BaseData().GetString("error").value_or("")).value_or(NData());
}

std::string PasswordFor(std::string_view userName) {
    uint8_t digest[SHA256_DIGEST_LENGTH];
    SHA256(reinterpret_cast<const uint8_t*>(userName.data()), userName.size(), digest);
    return fmt::format("{:02X}", fmt::join(digest, ""));
}

// The friends, and at the same places the names by which they know the player.
void AddFriends(NLogEventRequest& request, const std::vector<BackEndFriend>& friends) {
    std::vector<std::string> ids, names;
    for (const BackEndFriend& entry : friends) {
        ids.push_back(entry.strUID);
        names.push_back(entry.GetOurNameDisplayedToThisFriend());
    }
    request.SetEventAttribute("friends", ids).SetEventAttribute("nameToFriends", names);
}

std::vector<std::string> FriendsOvertaken(const NData& reply) {
    std::vector<std::string> ids = reply.GetStringList("friendsOvertaken").value_or(std::vector<std::string>());
    std::erase(ids, "");
    return ids;
}

std::optional<MultiplayerOpponentData> ReadOpponent(const NData& entry) {
    for (const char* needed : {"playerID", "rankPoints", "rank", "rankpointWin", "rankpointLoss", "knightState"})
        if (!entry.ContainsKey(needed)) return {};
    MultiplayerOpponentData opponent;
    opponent.GSPlayerID = entry.GetString("playerID").value_or("");
    opponent.RankPoints = entry.GetInt("rankPoints").value_or(0);
    opponent.Rank = entry.GetInt("rank").value_or(1);
    opponent.RankpointWin = entry.GetInt("rankpointWin").value_or(1);
    opponent.RankpointLoss = entry.GetInt("rankpointLoss").value_or(-1);
    const std::string difficulty = entry.GetString("difficulty").value_or("");
    if (difficulty == "easy") opponent.Difficulty = EDifficulty::Easy;
    if (difficulty == "medium") opponent.Difficulty = EDifficulty::Medium;
    if (difficulty == "hard") opponent.Difficulty = EDifficulty::Hard;

    const std::string knight = entry.GetString("knightState").value_or("");
    const auto state = std::make_shared<KnightState>();
    if (knight == "invalid" || !state->DeserialiseFromBase64EncodedXML(knight)) return opponent;
    opponent.UpdateKnightState(state);
    opponent.LevelMatchedWithMatchmaking = entry.GetInt("KnightLevel").value_or(-1) == state->m_level;
    return opponent;
}

std::optional<MultiplayerMatchLog> ReadMatch(const NData& entry) {
    const auto victory = entry.GetBoolean("MatchVictory");
    const auto change = entry.GetInt("RankPointsChange");
    const auto id = entry.GetString("OpponentID");
    const auto name = entry.GetString("OpponentName");
    const auto level = entry.GetInt("OpponentLevel");
    const auto points = entry.GetInt("OpponentMPRankPoints");
    const auto gearScore = entry.GetInt("OpponentGearscore");
    if (!victory || !change || !id || !name || !level || !points || !gearScore) return {};
    return MultiplayerMatchLog{*victory, *change, *id, *name, *level, *points, *gearScore};
}

// The text that tells the player why a reward could not be taken off the server's list.
std::string WhyNotDeleted(std::string_view code) {
    if (code == "PendingReward_UID_Not_Found") return GameText::Get("STR_SERVER_NOT_AVAILABLE_2");
    if (code == "Incorrect_UserID") return GameText::Get("STR_SERVER_NOT_AVAILABLE_3");
    if (code == "Unexpected_Not_Able_To_Delete_Record") return GameText::Get("STR_SERVER_NOT_AVAILABLE_4");
    return std::string(kUnknownDeletionError);
}

}  // namespace n_manager

void NManager::Describe(Fields<NManager>& f) { f.Base<Component>(); }

void NManager::Init(std::function<void(const NData& message)> nakamaMessageCallback,
                    std::function<void(bool active)> /*onActiveCallback*/, OnNPostTimedOut onPostScoredTimedOut,
                    OnNPostSuccess onPostScoreSuccess, OnNPostPrevented onRemovePostScoreAttempt,
                    std::function<void(bool success)> authenticationUsingSavedNTokenResult) {
    if (!s_instance) {
        SceneObject& object = SceneObject::Create("[Nakama]");
        s_instance = &object.Add<NManager>();
        object.KeepAcrossScenes();
        s_instance->m_authenticationUsingSavedNTokenResult = std::move(authenticationUsingSavedNTokenResult);
    }
    s_instance->m_onPostTimedOut = std::move(onPostScoredTimedOut);
    s_instance->m_onPostSuccess = std::move(onPostScoreSuccess);
    s_instance->m_onPostPrevented = std::move(onRemovePostScoreAttempt);
    NMessageHandler::_AllMessages() = [callback = std::move(nakamaMessageCallback)](const NTypedResponse& message) {
        n_manager::Notify(callback, message.BaseData());
    };
}

NakamaActivationStatus NManager::GetActivationStatus() { return PerRun<n_manager::Activation>().status; }

void NManager::SetActivationStatus(NakamaActivationStatus status) {
    n_manager::Activation& activation = PerRun<n_manager::Activation>();
    activation = {.status = status, .last = activation.status};
}

bool NManager::ActivationStatusHasJustChangedTo(NakamaActivationStatus status) {
    const n_manager::Activation& activation = PerRun<n_manager::Activation>();
    return activation.status == status && activation.last != status;
}

// An answer that a newer request has overtaken tells of something else, or of how things were.
template <class Reply>
std::function<void(const Reply* reply)> NManager::UnlessAskedAgain(const std::string& subject,
                                                                   ReplyHandler<Reply> handler) {
    return [self = Ref(this), subject, handler, request = ++m_newestRequests[subject]](const Reply* reply) {
        if (self && request == self->m_newestRequests[subject]) (self.Get()->*handler)(reply);
    };
}

template <class Reply>
void NManager::Ask(const NLogEventRequest& request, ReplyHandler<Reply> handler) {
    request.Send<Reply>(UnlessAskedAgain(request.RpcId, handler));
}

template <class Reply>
void NManager::Call(const NLogEventRequest& request, ReplyHandler<Reply> handler) {
    request.Send<Reply>([self = Ref(this), handler](const Reply* reply) {
        if (self) (self.Get()->*handler)(reply);
    });
}

void NManager::Tell(const NLogEventRequest& request) {
    request.Send<NLogEventResponse>([](const NLogEventResponse*) {});
}

// The login.

bool NManager::IsAvailable() const { return m_isSupported && NakamaConnector::Available(); }
bool NManager::IsAuthenticated() const { return NakamaConnector::Authenticated(); }
void NManager::Reconnect() { NakamaConnector::Reconnect(/*useGuest=*/false); }

void NManager::Disconnect() {
    m_isLoggedIn = false;
    NakamaConnector::Disconnect();
}

Routine NManager::CheckForValidSessionAsync(std::function<void(std::string error)> done) {
    const auto isLoggedIn = [] { return IsInstantiated() && GetInstance()->IsLoggedIn(); };
    for (const std::function<bool()>& condition : {std::function<bool()>(&IsInstantiated), {isLoggedIn}}) {
        for (int waits = 0; !condition(); ++waits) {
            if (waits == n_manager::kMostWaits) {
                done("Timeout has been reached!");
                co_return;
            }
            co_await Wait::UnscaledSeconds(1);
        }
    }
    done("");
}

void NManager::OnLoggedIn(const LoginCallback& onSuccess) {
    m_userDisplayName = n_manager::Player().GetKnightName();
    RequestChangeDisplayName(m_userDisplayName);
    m_userID = NakamaConnector::Session().userID;
    const NAuthenticationResponse response;
    n_manager::Notify(onSuccess, &response);
}

void NManager::FacebookConnectionRequest(std::string_view accessToken, LoginCallback onSuccess, LoginCallback onFail) {
    m_isLoggedIn = false;
    m_onFacebookSuccess = std::move(onSuccess);
    m_onFacebookFail = std::move(onFail);
    NakamaConnector::AuthenticateFacebook(accessToken, [self = Ref(this)](bool success) {
        if (!self || !success) return;
        self->m_isLoggedIn = true;
        self->OnLoggedIn(self->m_onFacebookSuccess);
    });
}

void NManager::UsernamePasswordAuthenticationRequest(LoginCallback onSuccess, LoginCallback onFail,
                                                     std::string userName, std::optional<std::string> password,
                                                     std::string displayName, bool /*registerIfNotFound*/) {
    m_onGoogleSuccess = onSuccess;
    m_onGoogleFail = onFail;
    m_upAuthLoggedIn = false;
    if (GameData::GetInstance().GetSettings().BlockUsernamePasswordAuth) return GooglePlayConnectionRequest({}, {});

    m_isLoggedIn = false;
    m_onUsernameSuccess = std::move(onSuccess);
    m_onUsernameFail = std::move(onFail);
    m_upAuthUsername = std::move(userName);
    m_upAuthPassword = password ? std::move(*password) : n_manager::PasswordFor(m_upAuthUsername);
    m_upAuthDisplayName = std::move(displayName);
    const auto onAnswered = [self = Ref(this)](bool success) {
        if (!self) return;
        self->m_isLoggedIn = self->m_upAuthLoggedIn = success;
        if (success) self->OnLoggedIn(self->m_onUsernameSuccess);
        self->GooglePlayConnectionRequest({}, {});
    };
    NakamaConnector::AuthenticateUserNamePassword(m_upAuthUsername, m_upAuthPassword, {}, onAnswered);
}

void NManager::GooglePlayConnectionRequest(LoginCallback onSuccess, LoginCallback onFail) {
    if (onSuccess) m_onGoogleSuccess = std::move(onSuccess);
    if (onFail) m_onGoogleFail = std::move(onFail);
    bool isKnown = false;
    ZRGPGServicesManager& service = ZRGPGServicesManager::GetInstance();
    service.RequestServerAuthCode([&](bool success, const std::string&) { isKnown = success; });
    if (!isKnown) return n_manager::Notify(m_onGoogleFail, nullptr);

    m_isLoggedIn = false;
    const auto onAnswered = [self = Ref(this)](bool success) {
        if (!self) return;
        if (!success) {
            // What the account's own name has opened stays open.
            self->m_isLoggedIn = self->m_upAuthLoggedIn && self->m_userID == NakamaConnector::Session().userID;
            return n_manager::Notify(self->m_onGoogleFail, nullptr);
        }
        self->m_isLoggedIn = true;
        if (self->m_onGoogleSuccess) self->OnLoggedIn(self->m_onGoogleSuccess);
        self->UpgradeAccount();
    };
    const std::string name = service.GetLocalPlayerName();
    NakamaConnector::AuthenticateGoogleAsync(GamesService::Instance().IDToken(),
                                             name.empty() ? std::nullopt : std::optional(name), onAnswered);
}

// The account gets a password that nobody knows: from now on only the games service opens it.
void NManager::UpgradeAccount() {
    if (!m_upAuthLoggedIn) return;
    const auto onChanged = [](const NTypedResponse* reply) {
        if (reply->HasErrors()) return;
        GameDataSettings& settings = GameData::GetInstance().GetSettings();
        settings.BlockUsernamePasswordAuth = true;
        settings.GPIDOnAccountUpgrade = ZRGPGServicesManager::GetInstance().GetLocalPlayerID();
        GameData::GetInstance().RequestSaveGame();
    };
    NChangeUserDetailsRequest("ChangeUserDetailsRequest").SetNewPassword(NewGuid()).Send(onChanged, {});
}

void NManager::RequestChangeDisplayName(std::string strNewName) {
    m_tmpDisplayName = std::move(strNewName);
    m_isNewDisplayNameWaiting = true;
    if (!m_isChangingDisplayName) SendNewDisplayName();
}

// One at a time: of two on their way, the older one could arrive last.
void NManager::SendNewDisplayName() {
    m_isNewDisplayNameWaiting = false;
    m_isChangingDisplayName = true;
    const auto onAnswered = [self = Ref(this)](const NTypedResponse*) {
        if (!self) return;
        self->m_userDisplayName = self->m_tmpDisplayName;
        self->m_isChangingDisplayName = false;
        if (self->m_isNewDisplayNameWaiting) self->SendNewDisplayName();
    };
    NChangeUserDetailsRequest("ChangeUserDetailsRequest").SetDisplayName(m_tmpDisplayName).Send(onAnswered, onAnswered);
}

// Knights.

void NManager::SendKnightProfile(std::string base64EncodedKnightStateXML, int knightLevel, int wargearScore) {
    KnightProfileStats stats;
    stats.PopulateForLocalPlayer();
    NRequestData knightStats;
    stats.Serialise(knightStats);
    Tell(NLogEventRequest("SendKnightProfile")
             .SetEventAttribute("knightState", std::move(base64EncodedKnightStateXML))
             .SetEventAttribute("knightStats", knightStats)
             .SetEventAttribute("knightProfileVersion", n_manager::CurrentProfileVersion())
             .SetEventAttribute("knightLevel", knightLevel)
             .SetEventAttribute("wargearScore", wargearScore));
}

void NManager::RequestKnightProfile(std::string_view playerId, KnightProfileCallback onProfileRecievedCallback) {
    m_onProfileRecievedCallback = std::move(onProfileRecievedCallback);
    Ask(NLogEventRequest("RequestKnightProfile")
            .SetEventAttribute("player", playerId)
            .SetEventAttribute("compatibleProfileVersion", n_manager::CurrentProfileVersion()),
        &NManager::OnKnightProfile);
}

void NManager::OnKnightProfile(const NLogEventResponse* reply) {
    std::shared_ptr<KnightProfile> profile;
    if (n_manager::Succeeded(reply)) {
        const NData& data = reply->BaseData();
        const auto state = std::make_shared<KnightState>();
        const std::optional<NData> sentStats = data.GetNData("knightStats");
        if (sentStats && state->DeserialiseFromBase64EncodedXML(data.GetString("knightState").value_or(""))) {
            KnightProfileStats stats;
            stats.Deserialise(*sentStats);
            profile = std::make_shared<KnightProfile>(state, stats, data);
        }
    }
    n_manager::Notify(m_onProfileRecievedCallback, std::move(profile));
}

// Scores.

void NManager::PostScore(int iScore, std::string_view strChallengeID, int level,
                         const std::vector<BackEndFriend>& friends, OnScorePosted onScorePostedCallback) {
    if (!m_isLoggedIn) return;
    m_onScorePostedCallback = std::move(onScorePostedCallback);
    NLogEventRequest request("PostScoreWithFriendPush");
    request.SetEventAttribute("score", iScore)
        .SetEventAttribute("challengeID", strChallengeID)
        .SetEventAttribute("level", level)
        .SetEventAttribute("avatar", 0)
        .SetEventAttribute("gearRating", n_manager::Player().GetPlayerKnightGearScore());
    n_manager::AddFriends(request, friends);
    Call(request, &NManager::OnScorePostedReply);
}

void NManager::OnScorePostedReply(const NLogEventResponse* reply) {
    if (!reply) return n_manager::Notify(m_onPostTimedOut, "Campaign");
    const NData& data = reply->BaseData();
    if (reply->HasErrors()) {
        if (n_manager::ErrorIn(*reply).GetString("error") == n_manager::kTimeOut)
            n_manager::Notify(m_onPostTimedOut, "Campaign");
        return;
    }
    const int score = data.GetInt("score").value_or(0);
    if (data.ContainsKey("userIsManuallyBanned") && data.GetBoolean("userIsManuallyBanned").value_or(true))
        return n_manager::Notify(m_onPostPrevented, score);

    const std::vector<std::string> overtaken = n_manager::FriendsOvertaken(data);
    const std::string challengeID = data.GetString("challengeID").value_or("");
    for (const std::string& id : overtaken)
        if (!challengeID.empty()) n_manager::Notify(m_onScorePostedCallback, id, challengeID);
    if (data.ContainsKey("score")) n_manager::Notify(m_onPostSuccess, score);
}

void NManager::RequestPeriodicChallengeRankAndTierAndParticipantCountAndOptionallyPostScore(
    std::string_view periodicChallengeID, int periodicChallengeIndex, RankCallback onDataRecievedCallback,
    int optionalScore, const std::vector<BackEndFriend>& friends, OnScorePosted onFriendsBeatenCallBack) {
    if (!m_isLoggedIn) return;
    m_onPeriodicChallengeRankReceivedCallbackDict[std::string(periodicChallengeID)] = std::move(onDataRecievedCallback);
    NLogEventRequest request("GetPCRankAndTierAndParticipantCountAndOptionallyPostScore");
    request.SetEventAttribute("PeriodicChallengeID", periodicChallengeID)
        .SetEventAttribute("PeriodicChallengeIndex", periodicChallengeIndex)
        .SetEventAttribute("Score", optionalScore);
    if (optionalScore != -1) {
        n_manager::AddFriends(request, friends);
        request.SetEventAttribute("level", n_manager::Player().GetCurrentLevel())
            .SetEventAttribute("gearRating", n_manager::Player().GetPlayerKnightGearScore());
        m_onScorePostedCallback = std::move(onFriendsBeatenCallBack);
    }
    request.Send<NLogEventResponse>([self = Ref(this), optionalScore](const NLogEventResponse* reply) {
        if (self) self->OnPeriodicChallengeReply(reply, optionalScore);
    });
}

void NManager::OnPeriodicChallengeReply(const NLogEventResponse* reply, int scoreSent) {
    if (!reply) return n_manager::Notify(m_onPostTimedOut, "PeriodicChallenge");
    const NData& data = reply->BaseData();
    if (reply->HasErrors()) {
        const NData error = n_manager::ErrorIn(*reply);
        const bool timedOut = error.GetString("error") == n_manager::kTimeOut;
        if (timedOut) n_manager::Notify(m_onPostTimedOut, "PeriodicChallenge");
        const bool refused = error.ContainsKey("PCActionFailed");
        const int score = data.GetInt("score").value_or(-1);
        if (refused) n_manager::Notify(m_onPostPrevented, score);
        // An answered request is not to be repeated, whatever score the refusal names.
        if (!timedOut && !(refused && score == scoreSent)) n_manager::Notify(m_onPostSuccess, scoreSent);
        const std::string code = error.GetString("PCActionFailed").value_or("");
        if (code == "User_Banned")
            if (BackEnd* backEnd = BackEnd::GetInstance()) backEnd->FlagAsBanned();
        if (code == "Wrong_Challenge_Index" && scoreSent != -1)  // it ended during the mission
            if (const auto event = GameDataPeriodicChallengeBase::GetActive())
                event->OnScorePostFail("PostingPastAllowedTime");
        return;
    }
    const std::vector<std::string> overtaken = n_manager::FriendsOvertaken(data);
    n_manager::Notify(m_onPostSuccess, scoreSent);

    const auto asked =
        m_onPeriodicChallengeRankReceivedCallbackDict.find(data.GetString("PeriodicChallengeID").value_or(""));
    if (asked != m_onPeriodicChallengeRankReceivedCallbackDict.end())
        n_manager::Notify(asked->second, data.GetInt("score").value_or(0), data.GetInt("Rank").value_or(-1),
                          data.GetInt("Tier").value_or(0), data.GetInt("ParticipantCount").value_or(0));
    for (const std::string& id : overtaken)
        n_manager::Notify(m_onScorePostedCallback, id, data.GetString("notificationPCID").value_or(""));
}

void NManager::RequestAllAvailablePeriodicChallenges(RecordsCallback onDataRecievedCallback) {
    m_onAllAvailablePeriodicChallengesReceived = std::move(onDataRecievedCallback);
    Ask(NLogEventRequest("GetAllPeriodicChallenges"), &NManager::OnAllPeriodicChallenges);
}

void NManager::OnAllPeriodicChallenges(const NTypedResponse* reply) {
    if (!n_manager::Succeeded(reply) || !reply->BaseData().ContainsKey("AvailableChallenges")) return;
    n_manager::Notify(m_onAllAvailablePeriodicChallengesReceived,
                      reply->BaseData().GetNDataList("AvailableChallenges").value_or(std::vector<NData>()));
}

void NManager::GetPCStateForSpecificDate(std::string_view periodicChallengeID, int date,
                                         std::function<void(const NData& state)> callback) {
    NLogEventRequest request("GetPCStateSpecificDate");
    request.SetEventAttribute("PeriodicChallengeType", periodicChallengeID).SetEventAttribute("date", date);
    m_onSpecificPCRefreshStateReceived = std::move(callback);
    Ask(request, &NManager::OnPCState);
}

void NManager::OnPCState(const NTypedResponse* reply) {
    if (!n_manager::Succeeded(reply)) return;
    const std::optional<std::vector<NData>> states = reply->BaseData().GetNDataList("RequestedPeriodicChallenge");
    if (states) n_manager::Notify(m_onSpecificPCRefreshStateReceived, states->front());
}

NManager::ChallengeIDs NManager::ParseLevelAndChallengeStringIDFromFriendBeaten(std::string_view onlineChallengeID) {
    const size_t mark = onlineChallengeID.find('_');
    if (mark == 0 || mark == std::string_view::npos) return {.level = "", .challenge = ""};
    const std::string_view level = onlineChallengeID.substr(0, mark);
    return {.level = level == "PC" ? std::nullopt : std::optional<std::string>(level),
            .challenge = std::string(onlineChallengeID.substr(mark + 1))};
}

// Leaderboards.

void NManager::RequestLeaderboardData(std::string_view lbID, std::string_view partitionName,
                                      std::string_view partitionKey, int maxEntries, LeaderboardView lbView,
                                      LeaderboardCallback onLeaderboardDataRecieved) {
    if (!m_isLoggedIn) return;
    m_onLeaderboardDataCallback = std::move(onLeaderboardDataRecieved);
    const std::string shortCode =
        partitionKey.empty() ? std::string(lbID) : fmt::format("{}.{}.{}", lbID, partitionName, partitionKey);
    const auto onReply = UnlessAskedAgain("a leaderboard", &NManager::OnLeaderboard);
    switch (lbView) {
    case LeaderboardView::Friends: {
        std::vector<std::string> ids;
        if (const BackEnd* backEnd = BackEnd::GetInstance())
            for (const BackEndFriend& entry : backEnd->GetFriends().GetFriends()) ids.push_back(entry.strUID);
        std::erase(ids, "[UNINITIALISED]");
        return NLeaderboardDataRequest("LeaderboardDataRequest")
            .SetEventAttribute("leaderboardShortCode", shortCode)
            .SetEventAttribute("entryCount", maxEntries)
            .SetEventAttribute("friendIds", ids)
            .SetEventAttribute("social", true)
            .SetEventAttribute("dontErrorOnNotSocial", true)
            .Send<NLeaderboardDataResponse>(onReply);
    }
    case LeaderboardView::MyScore:
        return NAroundMeLeaderboardRequest("AroundMeLeaderboardRequest")
            .SetEventAttribute("leaderboardShortCode", shortCode)
            .SetEventAttribute("includeLast", 1)
            .SetEventAttribute("entryCount", maxEntries / 2)
            .Send<NAroundMeLeaderboardResponse>(onReply);
    case LeaderboardView::Global:
    case LeaderboardView::Default:
        return NLeaderboardDataRequest("LeaderboardDataRequest")
            .SetEventAttribute("leaderboardShortCode", shortCode)
            .SetEventAttribute("includeLast", 1)
            .SetEventAttribute("entryCount", maxEntries)
            .Send<NLeaderboardDataResponse>(onReply);
    }
}

void NManager::OnLeaderboard(const NLeaderboardDataResponse* reply) {
    const BackEnd* backEnd = BackEnd::GetInstance();
    LeaderboardUsers rows;
    const auto addRow = [&](const NLeaderboardDataResponse::Entry& entry) {
        LeaderboardUser& row = rows.emplace_back();
        row.strUID = entry.UserId().value_or("");
        row.strDisplayName = entry.UserName().value_or("");
        row.iRank = static_cast<int>(entry.Rank().value_or(row.iRank));
        row.iScore = static_cast<int>(entry.GetNumberValue("score").value_or(row.iScore));
        row.iLevel = entry.BaseData().GetInt("level").value_or(row.iLevel);
        row.iGearRating = entry.BaseData().GetInt("gearRating").value_or(row.iGearRating);
        row.iDefaultAvatar = entry.BaseData().GetInt("avatar").value_or(row.iDefaultAvatar);
        row.bIsLocalPlayer = row.strUID == m_userID;

        if (const BackEndFriend* known = backEnd ? backEnd->GetFriends().GetFriendByUserID(row.strUID) : nullptr) {
            row.strDisplayName = known->GetSocialName();
            row.strFacebookID = known->strFacebookID;
            row.strGameCenterID = known->strGameCenterID;
            row.texAvatar = known->GetAvatar();
            row.iDefaultAvatar = known->iDefaultAvatar;
            row.iLevel = std::max(row.iLevel, known->iLevel);
            row.iGearRating = std::max(row.iGearRating, known->iGearRating);
            row.bIsFriend = true;
        }
        if (row.bIsLocalPlayer) {
            row.iLevel = n_manager::Player().GetCurrentLevel();
            row.iGearRating = n_manager::Player().GetPlayerKnightGearScore();
            if (backEnd) row.strDisplayName = backEnd->GetPlayerSocialName(/*includeNakamaAccountName=*/false);
        }
    };
    if (n_manager::Succeeded(reply))
        for (const auto& entry : reply->Data()) addRow(entry);
    n_manager::Notify(m_onLeaderboardDataCallback, rows);
}

std::string NManager::MakeLeaderboardStringID(const GameDataChallenge& challenge) {
    return challenge.GetLevel().GetID() + "_" + challenge.GetID();
}

void NManager::SyncLeaderboards(std::function<void()> onSynchronised) {
    const GameData& data = GameData::GetInstance();
    std::vector<int> scores;
    std::vector<std::string> boards;
    for (int chapter = 0; chapter < data.GetNumChapters(); ++chapter)
        for (const GameDataLevel* level : data.GetLevelsOf(data.GetChapter(chapter)))
            for (const auto& challenge : level->GetChallenges()) {
                const EChallengeType type = challenge->GetChallengeType();
                if (type != EChallengeType::Story && type != EChallengeType::Challenge) continue;
                if (challenge->GetSpecialMissionType() != SpecialMissionType::None || challenge->GetBestStars() < 1)
                    continue;
                boards.push_back(MakeLeaderboardStringID(*challenge));
                scores.push_back(challenge->GetBestScore());
            }
    if (boards.empty()) return;
    NLogEventRequest("SyncLeaderboards")
        .SetEventAttribute("scores", scores)
        .SetEventAttribute("leaderboards", boards)
        .SetEventAttribute("level", n_manager::Player().GetCurrentLevel())
        .SetEventAttribute("avatar", 0)
        .Send<NLogEventResponse>([onSynchronised](const NLogEventResponse* reply) {
            if (n_manager::Succeeded(reply)) n_manager::Notify(onSynchronised);
        });
}

// Duels.

void NManager::RequestMultiplayerOpponentList(OpponentListCallback onOpponentListReceived,
                                              const MultiplayerOpponentQuery& query) {
    m_onMultiplayerOpponentListReceived = std::move(onOpponentListReceived);
    Ask(NLogEventRequest("GetMultiplayerOpponentList")
            .SetEventAttribute("SpecificOpponentIDs", query.specificIDs)
            .SetEventAttribute("DifficultyList", query.difficulties)
            .SetEventAttribute("Level", query.playerLevel)
            .SetEventAttribute("WargearScore", query.playerWargearScore)
            .SetEventAttribute("CompatibleProfileVersion", query.compatibleProfileVersion)
            .SetEventAttribute("PlayerIDNotInList", query.idsNotInList),
        &NManager::OnOpponentList);
}

void NManager::OnOpponentList(const NTypedResponse* reply) {
    const auto& callback = m_onMultiplayerOpponentListReceived;
    if (!n_manager::Succeeded(reply) || !reply->BaseData().ContainsKey("OpponentList"))
        return n_manager::Notify(callback, std::nullopt);
    MultiplayerOpponentList opponents;
    for (const NData& entry : reply->BaseData().GetNDataList("OpponentList").value_or(std::vector<NData>())) {
        std::optional<MultiplayerOpponentData> opponent = n_manager::ReadOpponent(entry);
        if (!opponent) return n_manager::Notify(callback, std::nullopt);
        opponents.push_back(std::make_shared<MultiplayerOpponentData>(std::move(*opponent)));
    }
    n_manager::Notify(callback, std::move(opponents));
}

void NManager::StartMultiplayerMatch(const MultiplayerMatchStart& start) {
    Tell(NLogEventRequest("StartMultiplayerMatch")
             .SetEventAttribute("OpponentID", start.opponent.GSPlayerID)
             .SetEventAttribute("OpponentKnightLevel", start.opponent.KnightLevel)
             .SetEventAttribute("OpponentWargearScore", start.opponent.WargearRating)
             .SetEventAttribute("OpponentRankpoints", start.opponent.RankPoints)
             .SetEventAttribute("PlayerKnightLevel", start.playerKnightLevel)
             .SetEventAttribute("PlayerWargearScore", start.playerWargearScore)
             .SetEventAttribute("PlayerProfileVersion", start.playerProfileVersion)
             .SetEventAttribute("PlayerKnightName", start.playerKnightName)
             .SetEventAttribute("OpponentKnightName", start.opponent.KnightName)
             .SetEventAttribute("SeasonIndex", start.seasonIndex)
             .SetEventAttribute("LeaderboardPartitionID", start.leaderboardPartitionID));
}

void NManager::StopMultiplayerMatch(std::string_view opponentPlayerID, bool playerWonMatch,
                                    MatchEndCallback onReceivedRankPointsChanges) {
    m_onMultiplayerRankPointsChangesReceived = std::move(onReceivedRankPointsChanges);
    Call(NLogEventRequest("StopMultiplayerMatch")
             .SetEventAttribute("OpponentID", opponentPlayerID)
             .SetEventAttribute("PlayerWonMatch", playerWonMatch ? 1 : 0),
         &NManager::OnMatchResult);
}

void NManager::OnMatchResult(const NLogEventResponse* reply) {
    const auto& callback = m_onMultiplayerRankPointsChangesReceived;
    if (!reply) return n_manager::Notify(callback, std::nullopt, std::string(n_manager::kTimeOut));
    if (reply->HasErrors()) {
        const NData error = n_manager::ErrorIn(*reply);
        const std::string text = error.GetString("error").value_or("");
        return n_manager::Notify(callback, std::nullopt, error.GetString("custom_error").value_or(text));
    }
    const NData& data = reply->BaseData();
    MultiplayerRankPointsChangeData change{
        .Rank = data.GetInt("rank").value_or(5),
        .NewRankPoints = data.GetInt("newRankPointTotal").value_or(0),
        .RankPointDifferenceFromOld = data.GetInt("differenceFromOldRankPoints").value_or(0),
        .ValourMedalsEarnedForMatch = data.GetInt("valourMedalsEarned").value_or(0),
    };
    if (ZRStoreManager::IsSubscriptionValid()) {
        const float medals = static_cast<float>(change.ValourMedalsEarnedForMatch);
        change.ValourMedalsEarnedForMatch =
            Math::TruncateToInt(medals * CoreValues::Get().MonthlyPassBonuses.VALMEDALMUL);
    }
    n_manager::Notify(callback, change, "");
}

void NManager::RequestMultiplayerMatchHistory(MatchHistoryCallback onMatchHistoryReceived) {
    m_onMatchHistoryReceived = std::move(onMatchHistoryReceived);
    Ask(NLogEventRequest("GetMultiplayerMatchHistory"), &NManager::OnMatchHistory);
}

void NManager::OnMatchHistory(const NTypedResponse* reply) {
    std::vector<MultiplayerMatchLog> history;
    if (n_manager::Succeeded(reply))
        for (const NData& entry :
             reply->BaseData().GetNDataList("multiplayerMatchHistory").value_or(std::vector<NData>()))
            if (std::optional<MultiplayerMatchLog> match = n_manager::ReadMatch(entry))
                history.push_back(std::move(*match));
    n_manager::Notify(m_onMatchHistoryReceived, std::move(history));
}

void NManager::ReportInvalidOpponents(const std::vector<std::string>& invalidOpponents) {
    Tell(NLogEventRequest("ReportInvalidOpponents").SetEventAttribute("InvalidOpponentIDList", invalidOpponents));
}

void NManager::RequestValourCrateData(ValourCrateCallback onReceivedValourCrateData) {
    m_onReceivedValourCrateData = std::move(onReceivedValourCrateData);
    Ask(NLogEventRequest("GetValourCrateData"), &NManager::OnValourCrates);
}

void NManager::OnValourCrates(const NTypedResponse* reply) {
    std::optional<ValourCrateData> crates;
    if (n_manager::Succeeded(reply)) {
        const std::optional<std::string> rewardSet = reply->BaseData().GetString("rewardSetID");
        const std::optional<std::vector<int>> costs = reply->BaseData().GetIntList("purchaseCosts");
        // A price of 0 can only be damage, and would give the chests away.
        if (rewardSet && costs && std::ranges::all_of(*costs, [](int cost) { return cost > 0; }))
            crates.emplace(*rewardSet, *costs);
    }
    n_manager::Notify(m_onReceivedValourCrateData, std::move(crates));
}

// Rewards.

void NManager::RequestPendingRewards(RewardsCallback onNRewardsPendingAvailable) {
    m_onNRewardsPendingAvailable = std::move(onNRewardsPendingAvailable);
    Ask(NLogEventRequest("RequestPendingRewards"), &NManager::OnPendingRewards);
}

void NManager::OnPendingRewards(const NLogEventResponse* reply) {
    if (!reply) return;
    std::vector<NRewardsData> rewards;
    if (!reply->HasErrors() && reply->BaseData().ContainsKey("RewardDataList")) {
        const std::optional<std::vector<NData>> entries = reply->BaseData().GetNDataList("RewardDataList");
        if (!entries) return m_onNRewardsPendingAvailable = {}, void();
        for (const NData& entry : *entries) {
            std::optional<NRewardsData> reward = NRewardsData::Read(entry);
            if (!reward) return;
            rewards.push_back(std::move(*reward));
        }
    }
    n_manager::Notify(m_onNRewardsPendingAvailable, rewards);
}

void NManager::TryRemovingPendingRewards(const NRewardsData& reward, TextCallback onRemovePendingRewardsSuccess,
                                         TextCallback onRemovePendingRewardsFail) {
    m_onRemovePendingRewardsSuccess = std::move(onRemovePendingRewardsSuccess);
    m_onRemovePendingRewardsFail = std::move(onRemovePendingRewardsFail);
    Call(NLogEventRequest("RequestRemovePendingRewards")
             .SetEventAttribute("PendingRewardToRemoveServerUID", reward.ServerRewardUID),
         &NManager::OnRewardRemoved);
}

void NManager::OnRewardRemoved(const NLogEventResponse* reply) {
    std::string why(n_manager::kUnknownDeletionError);
    if (n_manager::Succeeded(reply)) {
        const std::optional<std::vector<std::string>> codes = reply->BaseData().GetStringList("custom_errors");
        if (!codes && reply->BaseData().GetString("result") == "success")
            return n_manager::Notify(m_onRemovePendingRewardsSuccess, "success");
        if (codes && !codes->empty()) why = n_manager::WhyNotDeleted(codes->front());
    }
    n_manager::Notify(m_onRemovePendingRewardsFail, why);
}

void NManager::AddSupportRewards(std::string_view playerId, const std::vector<std::string>& rewardIds,
                                 std::string_view reason) {
    Tell(NLogEventRequest("AddSupportReward")
             .SetEventAttribute("PlayerIDList", std::vector{std::string(playerId)})
             .SetEventAttribute("RewardIDs", rewardIds)
             .SetEventAttribute("RewardReason", reason)
             .SetEventAttribute("MessageStringID", ""));
}

// Daily rewards.

void NManager::CheckDailyRewards(DailyRewardCallback responseHandler, int rewardIndexRequested,
                                 int /*hoursToAddOntoServerTime*/) {
    m_dailyRewardsCheck_Handler = std::move(responseHandler);
    Ask(NLogEventRequest("CheckDailyReward").SetEventAttribute("RequestDailyReturnIndex", rewardIndexRequested),
        &NManager::OnDailyRewards);
}

void NManager::OnDailyRewards(const NTypedResponse* reply) {
    if (!reply) return;
    std::optional<DailyRewardResponse> response;
    const NData& data = reply->BaseData();
    const auto days = reply->HasErrors() ? std::nullopt : data.GetNDataList("FullRewardsList");
    if (days) {
        response = DailyRewardResponse{
            .RegRewardIsAvailable = data.GetBoolean("RewardAvailable_reg").value_or(false),
            .VIPRewardIsAvailable = data.GetBoolean("RewardAvailable_vip").value_or(false),
            .IndexOfCurrentReward = data.GetInt("CurrentIndex").value_or(-1),
            .SecondsUntilNextDay = data.GetInt("SecondsUntilNextDay").value_or(-1),
        };
        for (const NData& day : *days)
            response->RewardsList.RewardsList.push_back({.RewardID = day.GetString("RewardID").value_or(""),
                                                         .VIPRewardID = day.GetString("VIPRewardID").value_or(""),
                                                         .IsSpecial = day.GetBoolean("Special").value_or(false)});
    }
    n_manager::Notify(std::exchange(m_dailyRewardsCheck_Handler, {}), std::move(response));
}

void NManager::ClaimDailyRewardFromServer(std::function<void(bool claimed)> responseHandler, bool claimingRegular,
                                          bool claimingVIP) {
    m_dailyRewardsClaim_Handler = std::move(responseHandler);
    Call(NLogEventRequest("ClaimDailyReturnReward")
             .SetEventAttribute("RequestClaimRegular", claimingRegular ? 1 : 0)
             .SetEventAttribute("RequestClaimVIP", claimingVIP ? 1 : 0),
         &NManager::OnDailyRewardClaimed);
}

void NManager::OnDailyRewardClaimed(const NTypedResponse* reply) {
    const bool claimed =
        n_manager::Succeeded(reply) && reply->BaseData().GetBoolean("ClaimedSuccessfully").value_or(false);
    n_manager::Notify(std::exchange(m_dailyRewardsClaim_Handler, {}), claimed);
}

void NManager::CheckMonthlyPassRewards() { Tell(NLogEventRequest("CheckMonthlyPassReward")); }
void NManager::ResetDailyRewardValuesOnServer() { Tell(NLogEventRequest("z_DebugClearDailyRewards")); }

// Friends, sales and the account.

void NManager::RequestFriends(std::string_view strFacebookID, std::string_view strFacebookName,
                              std::string_view strGameCenterID, std::string_view strGameCenterName,
                              const std::vector<std::string>& gcFriendIDs, RecordsCallback callback) {
    if (!m_isLoggedIn) return;
    m_onFriendsRecievedCallback = std::move(callback);
    Ask(NLogEventRequest("GetFriends")
            .SetEventAttribute("facebookId", strFacebookID)
            .SetEventAttribute("facebookName", strFacebookName)
            .SetEventAttribute("gameCenterId", strGameCenterID)
            .SetEventAttribute("gameCenterName", strGameCenterName)
            .SetEventAttribute("gameCenterFriendIds", gcFriendIDs)
            .SetEventAttribute("displayName", n_manager::Player().GetKnightName())
            .SetEventAttribute("level", n_manager::Player().GetCurrentLevel())
            .SetEventAttribute("gearRating", n_manager::Player().GetPlayerKnightGearScore())
            .SetEventAttribute("avatar", 0),
        &NManager::OnFriends);
}

void NManager::OnFriends(const NTypedResponse* reply) {
    if (!reply) return;
    const auto friends = reply->HasErrors() ? std::nullopt : reply->BaseData().GetNDataList("friends");
    n_manager::Notify(m_onFriendsRecievedCallback, friends.value_or(std::vector<NData>()));
}

void NManager::RequestDecisionPoint(DecisionPointCallback responseHandler, std::string_view key) {
    m_DecisionPointResponseHandler = std::move(responseHandler);
    Call(NLogEventRequest("RequestDecisionPoint").SetEventAttribute("keyToQuery", key), &NManager::OnDecisionPoint);
}

void NManager::OnDecisionPoint(const NLogEventResponse* reply) {
    if (!n_manager::Succeeded(reply)) return;
    constexpr std::string_view kMembers[] = {"textHeader", "decisionPointKey", "saleType",
                                             "itemFilter", "endDate",          "themeRef"};
    DecisionPoint decision;
    for (const std::string_view key : kMembers) decision.emplace_back(key, reply->BaseData().GetString(key));
    for (const auto& [key, value] : reply->BaseData().BaseData()) {
        if (std::ranges::count(kMembers, key)) continue;
        const auto* text = std::get<JsonValue>(value.held).As<std::string>();  // an answer holds nothing else
        decision.emplace_back(key, text ? std::optional(*text) : std::nullopt);
    }
    n_manager::Notify(m_DecisionPointResponseHandler, decision);
}

void NManager::SendPushRegistrationRequest() {
    const std::string token = ZRNotifications::GetInstance().GetCachedDeviceToken();
    if (token.empty()) return;
    NPushRegistrationRequest("PushRegistrationRequest")
        .SetDeviceOS("FCM")
        .SetPushId(token)
        .Send<NPushRegistrationResponse>([](const NPushRegistrationResponse*) {});
}

void NManager::SetClientVersion(std::string_view clientVersion) {
    if (m_isLoggedIn) Tell(NLogEventRequest("SetLastClientVersion").SetEventAttribute("version", clientVersion));
}

void NManager::SetVIPLevel(int vipLevel) {
    Tell(NLogEventRequest("SetVIPLevel").SetEventAttribute("VIPLevel", vipLevel));
}

void NManager::SetPlayerLanguage(std::string_view strLanguage) {
    if (m_isLoggedIn) Tell(NLogEventRequest("SetPlayerLanguage").SetEventAttribute("playerLanguage", strLanguage));
}

void NManager::MarkTestEventCompleted() { Tell(NLogEventRequest("TestEventCompleted")); }

void NManager::SendFBNotificationEvent(std::string_view message, std::string_view analytics, int delayInSeconds) {
    NLogEventRequest("ScheduleFBNotif")
        .SetEventAttribute("message", message)
        .SetEventAttribute("analytics", analytics)
        .SetEventAttribute("time", delayInSeconds)
        .Send<NLogEventResponse>([](const NLogEventResponse* reply) {
            if (!reply) return;
            const auto level = reply->HasErrors() ? Log::Level::Error : Log::Level::Warning;
            Log::Write(level, "OnFBNotificationEvent: " + reply->JSONString());
        });
}
