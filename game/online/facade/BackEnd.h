#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/EnumNames.h"
#include "engine/scene/Component.h"
#include "game/liveops/multiplayer/ValourCrateData.h"
#include "game/online/calls/MultiplayerReplies.h"
#include "game/online/calls/NakamaActivationStatus.h"
#include "game/online/facade/BackEndFriends.h"
#include "game/online/facade/BackEndTime.h"

class KnightProfile;
class NAuthenticationResponse;
class NData;
class NManager;
enum class LeaderboardView;
struct LeaderboardUser;
struct NRewardsData;
struct PeriodicChallengeData;
struct ScorePostData;

enum class NakamaLoginType { None, SavedAuthToken, GameCenter, Facebook, Device, Google, UsernamePassword };
ENUM_NAMES(NakamaLoginType, None, SavedAuthToken, GameCenter, Facebook, Device, Google, UsernamePassword);

// How often the game's server is asked for something again, or told.
enum class RefreshInterval {
    RetryLogin,
    FriendsList,
    AvatarRequest,
    DailyChallengeState,
    KnightProfile,
    BannedLockedOut,
    Count
};

// Whoever knows the server's time.
class ZRIBackEnd {
public:
    virtual ~ZRIBackEnd() = default;
    virtual bool IsSyncedTimeValid() const = 0;
    virtual DateTime GetCurrentSyncedUTCTime() const = 0;
};

// The game's way to its server. It decides whether the game may use one, logs in by itself with what the player is
// signed in to, and then keeps the account, the knight that others see, the friends and the clock up to date.
//
// Without a login a request does nothing and its callback is never called, unless it says otherwise.
class BackEnd : public Component, public ZRIBackEnd {
public:
    using OpponentListCallback = std::function<void(std::optional<MultiplayerOpponentList>)>;
    using MatchEndCallback =
        std::function<void(std::optional<MultiplayerRankPointsChangeData>, std::string customError)>;
    using MatchHistoryCallback = std::function<void(std::vector<MultiplayerMatchLog>)>;
    using ValourCrateCallback = std::function<void(std::optional<ValourCrateData>)>;
    using EventCallback = std::function<void(std::shared_ptr<const PeriodicChallengeData>)>;
    using RankCallback = std::function<void(int score, int rank, int tier, int participantCount)>;
    using LeaderboardCallback = std::function<void(const std::vector<LeaderboardUser>&)>;
    using RecordsCallback = std::function<void(const std::vector<NData>&)>;  // an empty list when there are none
    using RewardsCallback = std::function<void(const std::vector<NRewardsData>&)>;
    using TextCallback = std::function<void(const std::string&)>;
    using LoginCallback = std::function<void(const NAuthenticationResponse*)>;
    enum class KnightProfileState { Idle, Waiting, Success, Failure };

    static constexpr float c_maxTimeLoginAttempt = 10;                   // seconds, as are the next two
    static constexpr float USER_NAME_UPGRADE_CHECK_TIME = 30;            // between two looks at the account's name
    static constexpr float c_timeBeforeRetryingScorePostPerAttempt = 5;  // longer by this each time

    static void Describe(Fields<BackEnd>& f);
    BackEnd();
    ~BackEnd() override;

    // None before the boot has made it, or a mission that is started alone.
    static BackEnd* GetInstance() { return s_standIn ? s_standIn.Get() : s_instance.Get(); }
    static BackEnd* IfLoggedIn();
    // After a login, and after each look at another window, the server is asked for the time anew. Until it answers, no
    // event can be entered, though none has ended.
    static bool IsTimeOnItsWay();
    static bool IsInitialised() { return GetInstance() != nullptr; }
    static void Create();
    static void Init_NoFE() { Create(); }
    static void UseInstead(BackEnd& standIn) { s_standIn = &standIn; }  // while it lives; for tests

    void Init();
    void OnCreated() override;
    void OnFrame(float dt) override;
    void OnApplicationPaused() override;
    void OnApplicationResumed() override;
    void OnApplicationQuitting() override;

    // Whether the server may be used.
    virtual void UpdateBackEndSupported(bool isFirstDownload, bool usedCachedSettings);
    virtual bool IsNakamaLockedOut() const;
    void FlagAsBanned();

    // The login.
    virtual bool IsNakamaLoggedIn() const;
    virtual std::string NakamaDisplayName() const;
    virtual std::string NakamaUserID() const;
    NakamaLoginType GetCurrentLoginType() const { return m_currentLoginType; }

    // The clock.
    BackEndTime& GetTime() { return m_backEndTime; }
    const BackEndTime& GetTime() const { return m_backEndTime; }
    void CheckTime() { m_backEndTime.CheckTime(); }
    bool IsSyncedTimeValid() const override { return m_backEndTime.IsSyncedTimeValid(); }
    DateTime GetCurrentSyncedUTCTime() const override { return BackEndTime::GetCurrentSyncedUTCTime(); }
    TimeSpan GetRefreshInterval(RefreshInterval interval);

    // Names and friends. Names are as they were typed.
    BackEndFriends& GetFriends() { return m_backEndFriends; }
    const BackEndFriends& GetFriends() const { return m_backEndFriends; }
    const BackEndFriend* GetPlayerFriendsEntry() const;
    virtual std::string GetPlayerSocialName(bool includeNakamaAccountName) const;
    std::string GetFacebookName() const;  // empty when there is none, as are the next three
    std::string GetSocialNetworkName() const { return GetFacebookName(); }
    std::string GetGameCenterName() const { return {}; }
    std::string GameCenterPlayerID() const { return {}; }
    virtual void CheckForUserNameUpdate(bool isInitialLogin);  // the account is called after the knight
    std::string GetInitialUserDisplayName() const;
    static bool ValidateUserName(std::string_view name);
    virtual void RequestCombinedFriends(RecordsCallback callback);
    void OnFriendsInvited(int count, const std::vector<int64_t>& friendIds);

    // The knight, as others see it.
    void SendKnightProfileNow();
    virtual void TriggerKnightProfileSend();  // soon
    virtual bool RequestKnightProfile(std::string_view playerId, std::function<void(bool received)> callback);
    void OnRecieveKnightProfile(std::shared_ptr<KnightProfile> profile);
    const std::shared_ptr<KnightProfile>& GetDownloadedKnightProfile() const { return m_downloadedProfile; }
    KnightProfileState GetDownloadedKnightProfileState() const { return m_downloadedProfileState; }
    void ClearDownloadedKnightProfile();

    // Scores and events. A score of -1 is not posted.
    virtual void PostScore(int score);  // the best of the selected challenge
    static std::string MakeLeaderboardStringID();
    virtual void RequestPeriodicChallengeRankAndTierAndParticipantCountAndOptionallyPostScore(
        std::string_view periodicChallengeID, int periodicChallengeIndex, RankCallback callback, int optionalScore);
    virtual void GetAllAvailablePeriodicChallenges(RecordsCallback callback);
    virtual void GetPCStateForSpecificDate(std::string_view periodicChallengeID, int seed, EventCallback callback);
    virtual void RequestLeaderboardData(std::string_view lbID, std::string_view partitionName,
                                        std::string_view partitionKey, int maxEntries, LeaderboardView lbView,
                                        LeaderboardCallback callback);
    void SyncLeaderboards();

    // Rewards.
    virtual void RequestPendingRewards(RewardsCallback callback);
    // Without a server it fails at once.
    virtual void TryRemovingPendingRewards(const NRewardsData& reward, TextCallback onSuccess, TextCallback onFail);
    void AddSupportRewards(std::string_view playerId, const std::vector<std::string>& rewardIds,
                           std::string_view reason);

    // Duels.
    virtual void RequestMultiplayerOpponentList(OpponentListCallback callback, const MultiplayerOpponentQuery& query);
    virtual void StartMultiplayerMatch(const MultiplayerMatchStart& start);
    // "no_connection" at once without a login.
    virtual void StopMultiplayerMatch(std::string_view opponentPlayerID, bool playerWonMatch,
                                      MatchEndCallback callback);
    virtual void RequestValourCrateData(ValourCrateCallback callback);
    virtual void RequestMultiplayerMatchHistory(MatchHistoryCallback callback);
    virtual void ReportInvalidOpponents(const std::vector<std::string>& invalidOpponents);

    // The device and the player.
    virtual void SendPushRegistrationRequest();
    virtual void UpdateVIPLevel();

    // For developers.
    struct Details {
        std::string userId, isLoggedIn, isAvailable, displayName, loginInfo;
    };
    Details TestGetGSDetails() const;
    void TestLogin();
    void TestLogout();
    void TestGetFriends();
    const std::vector<BackEndFriend>& TestGetBackEndFriends() const { return m_backEndFriends.GetFriends(); }
    void MarkTestEventCompleted();
    void StartFacebookPaymentsRoutine(Routine routine);

private:
    // The handler as a callback, which does nothing once this is gone.
    template <class Handler>
    auto IfAlive(Handler handler) {
        return [self = Ref(this), handler](auto&&... values) {
            if (self) std::invoke(handler, *self, std::forward<decltype(values)>(values)...);
        };
    }

    enum class NetworkAvailableFlag {
        Nakama = 1,  // the server may be used
        GameCenter = 2,
        Facebook = 4,
        Google = 8,
        SavedAuthToken = 16,
        UsernamePassword = 32
    };

    // Sign-ins, as their services report them.
    void OnGPGSAuthentication(bool success);
    void OnGameCenterAuthentication(bool success);
    void OnFBLogin(bool result, bool isFirstLogin);
    void OnFBLogout(bool result);
    void AwardFacebookIncentive();
    void OnSettingsDownloaded(bool isFirstDownload, bool usedCachedSettings);

    // The server's client.
    NakamaActivationStatus CheckServerFlags() const;
    void InitNakama();
    NManager* LoggedInClient() const;
    void OnNMessageRecieved(const NData&) {}  // nothing that the server says by itself is needed
    void OnNActive(bool) { m_numLoginRetryAttempts = 0; }
    void OnAuthenticationUsingSavedNTokenResult(bool success);

    // The login.
    void SetNetworkAvailableFlag(NetworkAvailableFlag flag, bool enabled) {
        m_networkAvailableFlags.Set(flag, enabled);
    }
    NakamaLoginType GetLoginType() const;
    void UpdateLogin(float seconds);
    bool IsLoginPermitted(float seconds);
    bool HasSignedOutOfLogin() const;
    void RunLoginRetryTimer();
    void ResetLoginRetries();
    Routine TryLoggingIntoNakama();
    void StartAttemptLoginState();
    void AttemptChangeLoginState();
    void NLogOut();
    // What is answered is not looked at.
    void OnNAuthenticatedSuccess(const NAuthenticationResponse* = nullptr);
    void OnNAuthenticatedFail(const NAuthenticationResponse* = nullptr);

    // What is done from time to time while logged in.
    void DoPeriodicWork(float seconds);
    void SetRefreshRates();
    void SanityCheckRefreshRate(RefreshInterval interval, TimeSpan minimum);
    void ReportConnection();
    void CheckWhetherBannedMayLogIn();

    // Scores on their way. What came of a post is told by its score alone.
    void SendScorePost(ScorePostData post);
    void RetryScorePosts(float seconds);
    void RetryPostScore(const ScorePostData& post);
    void OnPostScoreTimedOut(std::string_view postType);
    void OnPostScoreSuccess(int score);
    void OnRemovePostScoreAttempt(int score);
    void OnScorePostedFriendBeat(const std::string& friendId, const std::string& challengeId);
    void OnPeriodicChallengeScoreFriendBeat(const std::string& friendId, const std::string& challengeId);

    static inline Ref<BackEnd> s_instance;
    static inline Ref<BackEnd> s_standIn;

    DateTime m_nextLoginAttemptTime{2000, 1, 1};  // UTC, as are all below
    DateTime m_timeLastLoginAttempt{2000, 1, 1};
    int m_numLoginRetryAttempts = 0;  // since the last success
    bool m_loginRetryTimerActive = false;
    Flags<NetworkAvailableFlag> m_networkAvailableFlags;
    Flags<NetworkAvailableFlag> m_prevNetworkAvailableFlags;  // in the last frame
    NakamaLoginType m_requestedLoginType = NakamaLoginType::None;
    NakamaLoginType m_currentLoginType = NakamaLoginType::None;
    NakamaLoginType m_attemptedLoginType = NakamaLoginType::None;
    bool m_requestChangeLoginState = false;
    bool m_attemptingLogin = false;
    float m_attemptingLoginTimer = 0;  // seconds; of an attempt, or of the wait for the saved token
    bool m_gameCenterAuthDone = false;
    bool m_GPGSAuthDone = false;
    bool m_facebookAuthDone = false;
    bool m_NSupported = false;
    float m_userNameUpgradeCheckTimer = 0;  // seconds
    bool m_haveSetPlayerLanguageSegment = false;
    bool m_haveSetClientVersionSegment = false;
    bool m_haveSetVIPLevel = false;
    Ref<NManager> m_nakama;
    BackEndFriends m_backEndFriends;
    BackEndTime m_backEndTime;
    std::vector<TimeSpan> m_refreshIntervals;  // by RefreshInterval; empty until one is needed
    DateTime m_nextKnightProfileSend{2000, 1, 1};
    std::string m_playerSocialName;                                 // with the service of the last login attempt
    std::vector<ScorePostData> m_scorePostsWaitingForConfirmation;  // the newest last
    std::vector<ScorePostData> m_scorePostsToRetry;
    bool m_playerIsFlaggedAsBanned = false;
    bool m_preventBannedUsersLogin = false;
    DateTime m_nextPreventBannedUserLoginFlagCheck{2000, 1, 1};
    std::function<void(bool received)> m_onKnightProfileReceivedCallb;
    bool m_waitingForAutomaticAuthenticationUsingSavedToken = false;
    bool m_needToReportNakamaConnectedAnalytics = false;
    bool m_firstUpdateLoop = true;
    std::shared_ptr<KnightProfile> m_downloadedProfile;
    KnightProfileState m_downloadedProfileState = KnightProfileState::Idle;
};
