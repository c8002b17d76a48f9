#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"
#include "engine/scene/Routine.h"
#include "game/liveops/multiplayer/ValourCrateData.h"
#include "game/online/calls/LeaderboardReplies.h"
#include "game/online/calls/MultiplayerReplies.h"
#include "game/online/calls/NRewardsData.h"
#include "game/online/calls/NakamaActivationStatus.h"

class GameDataChallenge;
class KnightProfile;
class NAuthenticationResponse;
class NLogEventRequest;
class NLogEventResponse;
struct BackEndFriend;
struct DailyRewardResponse;

// The game's client of its server: who is logged in, and an operation for each call, which turns the answer into
// records. Nobody waits for ever where it says that a failure is reported; other failures call no callback.
//
// For each kind of call one callback is kept, that of the newest request. Where the server is asked how things are, an
// answer to an earlier one is dropped; what it has done is always told. Callbacks run on the main thread.
class NManager final : public Component {
public:
    using OnNPostTimedOut = std::function<void(std::string_view scoreType)>;  // "Campaign" or "PeriodicChallenge"
    using OnNPostSuccess = std::function<void(int scorePosted)>;
    using OnNPostPrevented = std::function<void(int scorePosted)>;
    using LoginCallback = std::function<void(const NAuthenticationResponse* response)>;  // none after a failure
    using KnightProfileCallback = std::function<void(std::shared_ptr<KnightProfile> profile)>;
    using OnScorePosted = std::function<void(const std::string& friendUserID, const std::string& challengeID)>;
    using RankCallback = std::function<void(int score, int rank, int tier, int participantCount)>;
    using RecordsCallback = std::function<void(const std::vector<NData>& records)>;  // empty for none
    using LeaderboardCallback = std::function<void(const LeaderboardUsers& rows)>;
    using OpponentListCallback = std::function<void(std::optional<MultiplayerOpponentList> opponents)>;
    using MatchEndCallback =
        std::function<void(std::optional<MultiplayerRankPointsChangeData> change, std::string error)>;
    using MatchHistoryCallback = std::function<void(std::vector<MultiplayerMatchLog> history)>;
    using ValourCrateCallback = std::function<void(std::optional<ValourCrateData> crates)>;
    using RewardsCallback = std::function<void(const std::vector<NRewardsData>& rewards)>;
    using TextCallback = std::function<void(const std::string& text)>;
    using DailyRewardCallback = std::function<void(std::optional<DailyRewardResponse> response)>;
    using DecisionPoint = std::vector<std::pair<std::string, std::optional<std::string>>>;  // the reply's members
    using DecisionPointCallback = std::function<void(const DecisionPoint& decision)>;

    static void Describe(Fields<NManager>& f);

    // Makes the one instance when there is none yet.
    static void Init(std::function<void(const NData& message)> nakamaMessageCallback,
                     std::function<void(bool active)> onActiveCallback, OnNPostTimedOut onPostScoredTimedOut,
                     OnNPostSuccess onPostScoreSuccess, OnNPostPrevented onRemovePostScoreAttempt,
                     std::function<void(bool success)> authenticationUsingSavedNTokenResult);
    static NManager* GetInstance() { return s_instance.Get(); }
    static bool IsInstantiated() { return GetInstance() != nullptr; }

    static NakamaActivationStatus GetActivationStatus();
    static void SetActivationStatus(NakamaActivationStatus status);
    static bool ActivationStatusHasJustChangedTo(NakamaActivationStatus status);  // by the newest setting

    // The login.
    const std::string& UserID() const { return m_userID; }
    const std::string& UserDisplayName() const { return m_userDisplayName; }  // as it was typed
    bool IsSupported() const { return m_isSupported; }
    void SetIsSupported(bool supported) { m_isSupported = supported; }
    bool IsAvailable() const;
    bool IsLoggedIn() const { return m_isLoggedIn && IsAvailable(); }
    bool IsAuthenticated() const;
    void Reconnect();
    void Disconnect();
    void LogOut() { m_isLoggedIn = false; }
    // Waits for a login, some ten seconds at most. `done` hears what went wrong; nothing when all is well.
    static Routine CheckForValidSessionAsync(std::function<void(std::string error)> done);

    void FacebookConnectionRequest(std::string_view accessToken, LoginCallback onSuccess, LoginCallback onFail);
    // Without a password one that follows from the name is used: older accounts have no other. The success is reported
    // once more when the games service has confirmed the account.
    void UsernamePasswordAuthenticationRequest(LoginCallback onSuccess, LoginCallback onFail, std::string userName,
                                               std::optional<std::string> password, std::string displayName,
                                               bool registerIfNotFound);
    void GooglePlayConnectionRequest(LoginCallback onSuccess, LoginCallback onFail);
    void RequestChangeDisplayName(std::string strNewName);

    // Knights, as others see them. A failure gives none.
    void SendKnightProfile(std::string base64EncodedKnightStateXML, int knightLevel, int wargearScore);
    void RequestKnightProfile(std::string_view playerId, KnightProfileCallback onProfileRecievedCallback);

    // Scores. What came of a post goes to the callbacks of Init; an event's score of -1 is not posted.
    void PostScore(int iScore, std::string_view strChallengeID, int level, const std::vector<BackEndFriend>& friends,
                   OnScorePosted onScorePostedCallback);
    void RequestPeriodicChallengeRankAndTierAndParticipantCountAndOptionallyPostScore(
        std::string_view periodicChallengeID, int periodicChallengeIndex, RankCallback onDataRecievedCallback,
        int optionalScore, const std::vector<BackEndFriend>& friends, OnScorePosted onFriendsBeatenCallBack);
    void RequestAllAvailablePeriodicChallenges(RecordsCallback onDataRecievedCallback);
    void GetPCStateForSpecificDate(std::string_view periodicChallengeID, int date,
                                   std::function<void(const NData& state)> callback);
    struct ChallengeIDs {
        std::optional<std::string> level;  // none for an event
        std::string challenge;
    };
    static ChallengeIDs ParseLevelAndChallengeStringIDFromFriendBeaten(std::string_view onlineChallengeID);

    // Leaderboards. A failure gives no rows.
    void RequestLeaderboardData(std::string_view lbID, std::string_view partitionName, std::string_view partitionKey,
                                int maxEntries, LeaderboardView lbView, LeaderboardCallback onLeaderboardDataRecieved);
    // Puts the best results of the campaign on their boards.
    void SyncLeaderboards(std::function<void()> onSynchronised = {});
    static std::string MakeLeaderboardStringID(const GameDataChallenge& challenge);

    // Duels. A failure gives none.
    void RequestMultiplayerOpponentList(OpponentListCallback onOpponentListReceived,
                                        const MultiplayerOpponentQuery& query);
    void StartMultiplayerMatch(const MultiplayerMatchStart& start);
    void StopMultiplayerMatch(std::string_view opponentPlayerID, bool playerWonMatch,
                              MatchEndCallback onReceivedRankPointsChanges);
    void RequestMultiplayerMatchHistory(MatchHistoryCallback onMatchHistoryReceived);
    void ReportInvalidOpponents(const std::vector<std::string>& invalidOpponents);
    void RequestValourCrateData(ValourCrateCallback onReceivedValourCrateData);

    // Rewards that the server keeps for the player. A deletion that fails is reported.
    void RequestPendingRewards(RewardsCallback onNRewardsPendingAvailable);
    void TryRemovingPendingRewards(const NRewardsData& reward, TextCallback onRemovePendingRewardsSuccess,
                                   TextCallback onRemovePendingRewardsFail);
    void AddSupportRewards(std::string_view playerId, const std::vector<std::string>& rewardIds,
                           std::string_view reason);

    // Daily rewards. A claim that fails is reported.
    void CheckDailyRewards(DailyRewardCallback responseHandler, int rewardIndexRequested, int hoursToAddOntoServerTime);
    void ClaimDailyRewardFromServer(std::function<void(bool claimed)> responseHandler, bool claimingRegular,
                                    bool claimingVIP);
    void CheckMonthlyPassRewards();
    void ResetDailyRewardValuesOnServer();  // for developers

    // Friends, sales and the account.
    void RequestFriends(std::string_view strFacebookID, std::string_view strFacebookName,
                        std::string_view strGameCenterID, std::string_view strGameCenterName,
                        const std::vector<std::string>& gcFriendIDs, RecordsCallback callback);
    void RequestDecisionPoint(DecisionPointCallback responseHandler, std::string_view key);
    void SendPushRegistrationRequest();
    void SetClientVersion(std::string_view clientVersion);
    void SetVIPLevel(int vipLevel);
    void SetPlayerLanguage(std::string_view strLanguage);
    void MarkTestEventCompleted();  // for developers
    void SendFBNotificationEvent(std::string_view message, std::string_view analytics, int delayInSeconds);

private:
    template <class Reply>
    using ReplyHandler = void (NManager::*)(const Reply* reply);
    template <class Reply>
    std::function<void(const Reply* reply)> UnlessAskedAgain(const std::string& subject, ReplyHandler<Reply> handler);
    template <class Reply>
    void Ask(const NLogEventRequest& request, ReplyHandler<Reply> handler);  // how things are
    template <class Reply>
    void Call(const NLogEventRequest& request, ReplyHandler<Reply> handler);  // to do something
    static void Tell(const NLogEventRequest& request);                        // a call that needs no answer
    void OnLoggedIn(const LoginCallback& onSuccess);
    void UpgradeAccount();
    void SendNewDisplayName();

    void OnKnightProfile(const NLogEventResponse* reply);
    void OnScorePostedReply(const NLogEventResponse* reply);
    void OnPeriodicChallengeReply(const NLogEventResponse* reply, int scoreSent);
    void OnAllPeriodicChallenges(const NTypedResponse* reply);
    void OnPCState(const NTypedResponse* reply);
    void OnLeaderboard(const NLeaderboardDataResponse* reply);
    void OnOpponentList(const NTypedResponse* reply);
    void OnMatchResult(const NLogEventResponse* reply);
    void OnMatchHistory(const NTypedResponse* reply);
    void OnValourCrates(const NTypedResponse* reply);
    void OnPendingRewards(const NLogEventResponse* reply);
    void OnRewardRemoved(const NLogEventResponse* reply);
    void OnDailyRewards(const NTypedResponse* reply);
    void OnDailyRewardClaimed(const NTypedResponse* reply);
    void OnFriends(const NTypedResponse* reply);
    void OnDecisionPoint(const NLogEventResponse* reply);

    static inline Ref<NManager> s_instance;

    bool m_isLoggedIn = false;
    bool m_isSupported = false;
    std::string m_userID = "[UNINITIALISED]";
    std::string m_userDisplayName = "[UNINITALISED]";
    std::string m_tmpDisplayName;  // the one asked for last
    bool m_isChangingDisplayName = false;
    bool m_isNewDisplayNameWaiting = false;  // for the change under way

    // The login under way.
    bool m_upAuthLoggedIn = false;
    std::string m_upAuthUsername, m_upAuthPassword, m_upAuthDisplayName;
    LoginCallback m_onFacebookSuccess, m_onFacebookFail;
    LoginCallback m_onGoogleSuccess, m_onGoogleFail;
    LoginCallback m_onUsernameSuccess, m_onUsernameFail;
    std::function<void(bool success)> m_authenticationUsingSavedNTokenResult;

    OnNPostTimedOut m_onPostTimedOut;
    OnNPostSuccess m_onPostSuccess;
    OnNPostPrevented m_onPostPrevented;

    std::map<std::string, int, std::less<>> m_newestRequests;  // by subject
    KnightProfileCallback m_onProfileRecievedCallback;
    std::map<std::string, RankCallback, std::less<>> m_onPeriodicChallengeRankReceivedCallbackDict;  // by event
    OnScorePosted m_onScorePostedCallback;
    RecordsCallback m_onAllAvailablePeriodicChallengesReceived;
    std::function<void(const NData& state)> m_onSpecificPCRefreshStateReceived;
    LeaderboardCallback m_onLeaderboardDataCallback;
    OpponentListCallback m_onMultiplayerOpponentListReceived;
    MatchEndCallback m_onMultiplayerRankPointsChangesReceived;
    MatchHistoryCallback m_onMatchHistoryReceived;
    ValourCrateCallback m_onReceivedValourCrateData;
    RewardsCallback m_onNRewardsPendingAvailable;
    TextCallback m_onRemovePendingRewardsSuccess, m_onRemovePendingRewardsFail;
    DailyRewardCallback m_dailyRewardsCheck_Handler;
    std::function<void(bool claimed)> m_dailyRewardsClaim_Handler;
    RecordsCallback m_onFriendsRecievedCallback;
    DecisionPointCallback m_DecisionPointResponseHandler;
};
