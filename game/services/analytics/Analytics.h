/*
 * Declares the one object through which the game records events, which is also a save handler
 * because it keeps the user ID of the analytics service. Screens and missions call a method for
 * each event, and the shared values come from the static Add methods. What needs memory between
 * calls, such as the mission counts, the photo screen's accessor and an early notification, lives
 * in the members. Server settings decide whether the analytics service may run, and the
 * attribution service has reports of its own.
 */
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Signal.h"
#include "game/gamedata/hub/ISaveGameHandler.h"
#include "game/services/analytics/AnalyticsParameters.h"
#include "game/services/analytics/AnalyticsStatsTracker.h"
#include "game/services/analytics/ZRAnalytics.h"
#include "game/services/analytics/ZRAnalyticsAppsFlyer.h"
#include "game/services/analytics/ZRServicesEngine.h"

// Used here only by reference, so declarations are enough and this widely included header need not
// pull in their headers.
class InventoryItem;
class KnightState;
class QuestSlot;
class ZRDeltaDNAReward;
class ZRDeltaDNATransaction;

// Where every part of the game records what the player does. An event is a name with a set of values; most end with the
// same ones about the player. It is dropped while the analytics service has not started. The events and their values
// are in AnalyticsMissionEvents.cpp and AnalyticsEconomyEvents.cpp.
class Analytics final : public ZRAnalytics, public ISaveGameHandler {
public:
    enum class AnalyticsSystems { ugs, appsflyer };  // the analytics service, and the attribution service
    // The values are listed a second time for the macro, so a new one has to be added to both
    // lines.
    friend ENUM_NAMES(AnalyticsSystems, ugs, appsflyer);
    // Unknown holds from the start, and again after each resume, until settings come fresh from
    // the server. It counts neither as a permission nor as a refusal, so callers should compare
    // with the exact state they need.
    enum class BlockedState { Unknown, Blocked, Available };
    enum class ESupportType { FAQ, Email };
    friend ENUM_NAMES(ESupportType, FAQ, Email);
    enum class EOfferwallType { View, Reward };
    friend ENUM_NAMES(EOfferwallType, View, Reward);

    static constexpr const char* NOTIFICATION_NAME_DICT_KEY = "NotificationName";
    static constexpr const char* NOTIFICATION_ID_DICT_KEY = "NotificationID";

    // Calls the getter only for its effect of creating the object, and later calls change nothing.
    static void CreateInstance() { GetCastedInstance(); }
    static Analytics& GetCastedInstance();  // made at the first call
    // Gives out the tracker itself, not a copy, so what callers count there appears in the next
    // mission event. It creates the object if need be.
    static AnalyticsStatsTracker& GetStatsTracker() { return GetCastedInstance().m_statsTracker; }

    void RegisterSaveGameHandler();
    // Replaces the user ID with the stored one, or with none if the store has no such key.
    void Load(const ZRKeyValueStore& store) override;
    // Writes nothing while there is no user ID.
    void Save(ZRKeyValueStore& store) override;

    // Runs the base class's Init first. A notification opened earlier is recorded last, when the
    // analytics service has been started.
    void Init() override;
    // May be called again: a service that is already running is not started twice, but the user ID
    // is read anew and saved if it has changed.
    void StartAnalyticsSDK();
    // Acts only on settings that were downloaded, not on cached ones. It then starts the analytics
    // service or stops it without uploading, depending on the list of active systems.
    void OnServerSettingsChange(bool isFirstDownload, bool usedCachedSettings);
    BlockedState GetAnalyticsServiceState(AnalyticsSystems system) const;
    void OnApplicationPaused();
    // Besides telling the tracker, this makes the downloaded list of systems count as out of date.
    void OnApplicationResume();
    // Passes the exit on only if the analytics service is known to be allowed.
    void OnApplicationQuit();

    static std::string GetCurrentMissionName();  // empty in the front end
    static std::string GenerateID();

    // What the events have in common.
    static void AddDefaultParameters(AnalyticsParameters& event);
    // Adds one value for each worn slot, including the empty ones.
    static void AddPlayerEquippedWargear(AnalyticsParameters& event);
    // Adds nothing outside a patrol, so the event may lack this value.
    static void AddPatrolSeed(AnalyticsParameters& event);
    // Adds nothing unless multiplayer is active. The fractions are sent as whole percent, followed
    // by the player's rank tier.
    static void AddMultiplayerStats(AnalyticsParameters& event);
    // Adds the progress of the first failed objective, or nothing if none has failed.
    static void AddObjectiveProgress(AnalyticsParameters& event);
    // Not static like its neighbours, because it reads the counts of this object's tracker.
    void AddMissionStats(AnalyticsParameters& event) const;

    // Missions
    void RecordEvent_MissionStarted();
    // Records nothing: the empty body lets missions report a checkpoint without an event being
    // sent.
    void RecordEvent_MissionCheckpoint() {}
    void RecordEvent_MissionCompleted();
    void RecordEvent_MissionBenchmark();
    void RecordEvent_MissionFailed();
    void RecordEvent_MissionAbandoned();
    void RecordEvent_Overheat() {}
    void RecordEvent_BlessingUsed() {}
    void RecordEvent_TutorialStarted(std::string_view tutorialName);
    void RecordEvent_Tutorial(std::string_view tutorialName);
    void RecordEvent_TutorialAborted(std::string_view tutorialName, std::string_view reason);
    void ReportMultiplayerMatchStarted(std::string_view difficulty, int indexInOpponentList, int season);

    // Progress and screens
    void RecordEvent_PrePrologue(int /*image*/) {}
    void RecordEvent_LevelUp(int level);
    void RecordEvent_FrontEnd();
    void RecordEvent_Customisation(const KnightState& knight);
    void RecordEvent_NameUpdated(std::string_view knightName);
    void RecordEvent_WargearUpdated(const InventoryItem&) {}
    // Both quest events share one private method, and the two flags tell them apart: true and
    // false for activated, false and true for completed.
    void RecordEvent_QuestActivated(const QuestSlot& slot) { RecordEvent_Quest(slot, true, false); }
    void RecordEvent_QuestCompleted(const QuestSlot& slot) { RecordEvent_Quest(slot, false, true); }
    void RecordEvent_Achievement(std::string_view name, std::string_view id);
    void RecordEvent_RecommendedActivity(std::string_view activityName);
    void RecordEvent_UIInteraction(std::string_view buttonID, bool record);
    // A button press takes the same path as any other interaction, with record set to false.
    void RecordEvent_ButtonPress(std::string_view id) override { RecordEvent_UIInteraction(id, false); }
    void RecordEvent_Options(std::string_view /*option*/, std::string_view /*action*/) {}
    void RecordEvent_Intervention(std::string_view /*interventionID*/) override {}
    void RecordEvent_InterventionDealActivated(std::string_view dealName) override;
    void RecordEvent_InterventionDealExpired(std::string_view dealName) override;
    void RecordEvent_ChallengeEnded(std::string_view eventID, std::string_view challengeID, int rewardTier,
                                    std::string_view playerID, int position);

    // Economy
    void RecordEvent_Transaction(const ZRDeltaDNATransaction& transaction, bool isStorePurchase);
    void RecordEvent_ServerRewardAccepted(std::string_view rewardType);
    void RecordEvent_PurchaseStarted(std::string_view storeProductID, std::string_view restoringState);
    void RecordEvent_PurchaseEnded(std::string_view storeProductID, std::string_view restoringState);
    void RecordEvent_PurchaseError(std::string_view error, std::string_view code);
    void RecordEvent_PurchaseCancelled(std::string_view error);
    void RecordEvent_PurchaseFailed(std::string_view error);
    void RecordEvent_Windows10Purchase(std::string_view productID, std::string_view transactionID,
                                       std::string_view result);
    void RecordEvent_Windows10Fulfillment(std::string_view productID, std::string_view transactionID,
                                          std::string_view result);
    void RecordEvent_FreeSupplyDropAwarded(std::string_view type);

    // Adverts. The points at which play offers them are named by their screens.
    void OnVideoAdvertStarted() override { m_statsTracker.OnVideoAdvertStarted(); }
    void OnVideoAdvertFinished() override { m_statsTracker.OnVideoAdvertFinished(); }
    void OnVideoAdvertClosed() override { m_statsTracker.OnVideoAdvertClosed(); }
    void RecordEvent_AdVideoStarted(std::string_view adPoint, std::string_view missionName);
    void RecordEvent_AdVideoFinished(std::string_view adPoint, bool rewarded, std::string_view missionName);
    void RecordEvent_AdInterstitialStarted(std::string_view adPoint, std::string_view missionName);
    void RecordEvent_AdInterstitialFinished(std::string_view adPoint, bool rewarded, std::string_view missionName);
    void RecordEvent_OfferwallState(EOfferwallType type, std::string_view location, int gold, int visits,
                                    int successes);
    void RecordEvent_IronSourceError(std::string_view error);
    void RecordEvent_IronSourcePlacement(std::string_view placement, std::string_view reward, int amount);

    // Other players, and the game's server
    using ESocialPlatform = ZRServicesEngine::ESocialPlatform;
    void RecordEvent_SocialConnect(ESocialPlatform platform, std::string_view alias, std::string_view userID);
    void RecordEvent_Social(ESocialPlatform platform, std::string_view type, std::string_view result, int number);
    void RecordEvent_FacebookInviteFriends(std::string_view result, int count);
    void RecordEvent_FacebookShareKnightScreenshot(std::string_view result);
    void RecordEvent_SocialReward(ESocialPlatform platform, const ZRDeltaDNAReward& reward);
    void RecordEvent_InviteSent(std::string_view, EInviteType, std::span<const int64_t>) override {}
    void RecordEvent_InviteReceived() override {}
    void RecordEvent_NakamaConnect(std::string_view loginType, std::string_view userID);

    // Photos
    void RecordEvent_PhotoModeEntered(std::string_view accessor);
    void RecordEvent_PhotoModePhotoTaken();
    void RecordEvent_PhotoModePhotoShareInit(std::string_view destination);
    void RecordEvent_PhotoModePhotoShareSuccess(std::string_view destination);
    void RecordEvent_PhotoModePhotoShareFailure(std::string_view destination, std::string_view error);
    void RecordEvent_PhotoModeARPlaneFound();
    void RecordEvent_PhotoModeARKnightPlaced(float secondsSincePlaneFound);
    void RecordEvent_PhotoModePlayCinematic();

    // The game as a program
    void RecordEvent_CloudSaveDataLoad(std::string_view phase, std::string_view saveType, bool isSame,
                                       std::optional<std::string_view> reason, int documentCount);
    void RecordEvent_CloudSaveDataSave(std::string_view phase, std::string_view saveType, std::string_view result,
                                       std::string_view failReason);
    void RecordEvent_CloudConflictDialogShown(std::string_view activity);
    void RecordEvent_ApplicationPaused(bool paused);
    void RecordEvent_ApplicationQuit();
    void RecordEvent_CrashLastSession(std::string_view crashType, std::string_view bootTimeStamp);
    void RecordEvent_Support(ESupportType type, std::string_view result);
    void RecordEvent_NotificationSentLocal(std::string_view /*name*/, std::string_view /*id*/) override {}
    void RecordEvent_NotificationOpenedLocal(const UserInfo& info) override;
    void RecordEvent_Notification(AnalyticsParameters event, std::string_view eventName, std::string_view id,
                                  std::string_view name, std::string_view type, bool includeDefaults);
    void AddAnalyticsToInfoDict(UserInfo& info, std::string_view notificationName) override;
    // Only keeps the information, because the service may not have started yet; Init records it
    // and empties the member. There is room for one, so a second notification opened before Init
    // replaces the first.
    void OnLocalNotificationOpened(const UserInfo& info) override { m_notificationOpenedDict = info; }

    // For the attribution service
    void ReportPrologueFinishedToAppsFlyer();
    void ReportMultiplayerMatchResultToAppsFlyer(bool playerWon);
    void ReportMultiplayerMatchStartedToAppsFlyer();
    // Of these values only the price and the currency reach the attribution service, with "?" in
    // place of an empty one.
    void ReportIAPPurchaseToAppsFlyer(std::string_view transactionID, std::string_view receipt,
                                      std::string_view receiptSignature, std::string_view productID,
                                      std::string_view price, std::string_view currency);

private:
    // Takes its own copy of the event, so a caller can go on using the one it passed.
    static void RecordWithDefaults(std::string_view name, AnalyticsParameters event);  // which then ends with them
    AnalyticsParameters MissionParameters(bool withTutorialFlag) const;
    void AddFurthestCompletedAndPatrol(AnalyticsParameters& event) const;
    void RecordEvent_TutorialBase(std::string_view event, AnalyticsParameters parameters,
                                  std::string_view tutorialName);
    void RecordEvent_Quest(const QuestSlot& slot, bool activated, bool completed);
    void RecordEvent_InterventionDeal(std::string_view dealName, std::string_view state);
    void RecordEvent_AdStarted(std::string_view adType, std::string_view adPoint, std::string_view missionName);
    void RecordEvent_AdFinished(std::string_view adType, std::string_view adPoint, bool rewarded,
                                std::string_view missionName);
    static void AddDevice(AnalyticsParameters& event);
    AnalyticsParameters PhotoParameters() const;

    // While this is false, GetAnalyticsServiceState answers Unknown without looking at the list
    // below.
    bool m_activeSystemsDownloaded = false;  // cleared whenever the game comes back from the background
    // Replaced as a whole by each fresh download. It survives a pause, but means nothing until the
    // flag above is set again.
    std::vector<AnalyticsSystems> m_activeSystems;
    // Initialised after the analytics service, since it is given that service's user ID.
    ZRAnalyticsAppsFlyer m_appsFlyer;
    AnalyticsStatsTracker m_statsTracker;
    std::optional<UserInfo> m_notificationOpenedDict;  // opened before the game had started
    // Kept in the save, and compared with the service's current ID to find out whether a new save
    // is needed.
    std::optional<std::string> m_ugsAnalyticsUserId;
    std::string m_photoModeAccessor;  // how the photo screen was last entered
    // Declared last and therefore destroyed first, while the members that its listener uses still
    // exist. A new member that the listener needs belongs above it.
    Subscription m_settingsDownloaded;
};
