#pragma once

#include <functional>
#include <optional>
#include <string_view>

#include "engine/core/PerRun.h"
#include "engine/core/Service.h"
#include "game/online/BackEndFriend.h"
#include "game/online/calls/MultiplayerReplies.h"

struct PeriodicChallengeData;

// The game's way to its server, while a subclass is kept alive. Replies come on the main thread.
class BackEnd : public Service<BackEnd> {
public:
    using OpponentListCallback = std::function<void(std::optional<MultiplayerOpponentList>)>;
    using MatchEndCallback =
        std::function<void(std::optional<MultiplayerRankPointsChangeData>, std::string customError)>;
    using MatchHistoryCallback = std::function<void(std::vector<MultiplayerMatchLog>)>;
    using ValourCrateCallback = std::function<void(std::optional<ValourCrateData>)>;
    using EventCallback = std::function<void(std::shared_ptr<const PeriodicChallengeData>)>;
    using RankCallback = std::function<void(int score, int rank, int tier, int participantCount)>;

    static BackEnd* GetInstance() { return Exists() ? &Instance() : nullptr; }
    static BackEnd* IfLoggedIn() { return Exists() && Instance().IsNakamaLoggedIn() ? &Instance() : nullptr; }
    virtual ~BackEnd() = default;

    bool IsInitialised() const { return false; }
    void Init() {}
    void UpdateVIPLevel() {}
    static void Init_NoFE() {}
    void PostScore(int /*score*/) {}  // the best of the selected challenge
    void UpdateBackEndSupported(bool /*isFirstDownload*/, bool /*usedCachedSettings*/) {}
    virtual bool IsNakamaLoggedIn() const { return false; }
    virtual std::string NakamaUserID() const { return {}; }
    virtual void SendPushRegistrationRequest() {}
    virtual bool IsSyncedTimeValid() const { return false; }

    virtual void RequestMultiplayerOpponentList(OpponentListCallback, const MultiplayerOpponentQuery&) {}
    virtual void ReportInvalidOpponents(const std::vector<std::string>& /*ids*/) {}
    virtual void StartMultiplayerMatch(const MultiplayerMatchStart&) {}
    virtual void StopMultiplayerMatch(std::string_view /*opponentID*/, bool /*playerWon*/, MatchEndCallback) {}
    virtual void RequestMultiplayerMatchHistory(MatchHistoryCallback) {}
    virtual void RequestValourCrateData(ValourCrateCallback) {}
    // A score of -1 is not posted.
    virtual void RequestPeriodicChallengeRankAndTierAndParticipantCountAndOptionallyPostScore(
        std::string_view /*challengeID*/, int /*challengeIndex*/, RankCallback, int /*score*/) {}

    // The player's knight, as others see it.
    virtual void TriggerKnightProfileSend() {}                       // uploads it soon
    virtual void CheckForUserNameUpdate(bool /*isInitialLogin*/) {}  // the account is called after the knight
    virtual std::string GetPlayerSocialName(bool includeAccountName) const;
    virtual std::optional<BackEndFriend> GetPlayerFriendsEntry() const { return {}; }
    virtual std::optional<BackEndFriend> GetFriendByUserID(std::string_view /*userID*/) const { return {}; }

    virtual void RefreshFriendsListFromServer() {}
    virtual void RequestPendingRewards() {}

    // For developers. A request that fails is answered with none.
    virtual void SendTestEvent() {}
    virtual std::vector<BackEndFriend> GetTestFriendsList() const { return {}; }
    virtual void GetPCStateForSpecificDate(std::string_view /*challengeID*/, int /*seed*/, EventCallback) {}
    static bool& ShowDebug() { return PerRun<DebugDisplay>().shown; }
    virtual bool IsNakamaLockedOut() const { return false; }
    virtual std::string GetLoginTypeName() const { return "None"; }

private:
    struct DebugDisplay {
        bool shown = false;
    };
};
