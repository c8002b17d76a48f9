/*
 * Takes reports of what happens in the game, with one method for each sort of event. The recording
 * methods here have empty bodies, so a call costs nothing and leaves no trace unless a subclass
 * overrides it. Only the virtual ones can be overridden to any effect through the pointer from
 * GetCastedInstance, which is null while no instance exists. The static methods need no instance.
 */
#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "engine/core/EnumNames.h"
#include "engine/core/Service.h"

// Declarations are enough here, as these types are only taken by reference.
class InventoryItem;
class KnightState;
struct AnalyticsTransaction;

// Where the game's events are recorded. Without an analytics service there is no instance.
class Analytics : public Service<Analytics> {
public:
    enum class AnalyticsSystems { ugs, appsflyer };  // the analytics service, and the attribution service
    // Must list the same enumerators as the enum above.
    friend ENUM_NAMES(AnalyticsSystems, ugs, appsflyer);

    // Existence is tested before the instance is touched, so callers get null and have to check
    // for it.
    static Analytics* GetCastedInstance() { return Exists() ? &Instance() : nullptr; }
    // Virtual, so that a subclass can be destroyed through a pointer to this class.
    virtual ~Analytics() = default;

    static void SendAttributionEvent(std::string_view /*name*/, const std::map<std::string, std::string>&) {}
    // Gives an empty string each time, so its results cannot tell two things apart.
    static std::string GenerateID() { return {}; }
    // The map is open to change by the callee, but is left as it came.
    void AddAnalyticsToInfoDict(std::map<std::string, std::string>& /*info*/, std::string_view /*name*/) {}

    void RecordEvent_NotificationSentLocal(std::string_view /*name*/, std::string_view /*id*/) {}
    void RecordEvent_Transaction(const AnalyticsTransaction&, bool /*isStorePurchase*/) {}
    void RecordEvent_Options(std::string_view /*option*/, std::string_view /*action*/) {}
    void RecordEvent_ButtonPress(std::string_view /*buttonId*/) {}
    void RecordEvent_PhotoModePhotoTaken() {}
    void RecordEvent_FreeSupplyDropAwarded(std::string_view /*type*/) {}
    void RecordEvent_NameUpdated(std::string_view /*knightName*/) {}
    void RecordEvent_Customisation(const KnightState&) {}
    // An override has to copy any string_view that it keeps, here and in the events below, since
    // the view does not own its text.
    virtual void RecordEvent_PhotoModeARKnightPlaced(float /*secondsSincePlaneFound*/) {}
    void RecordEvent_PhotoModePlayCinematic() {}
    virtual void RecordEvent_PhotoModePhotoShareInit(std::string_view /*destination*/) {}
    virtual void RecordEvent_PhotoModePhotoShareSuccess(std::string_view /*destination*/) {}
    virtual void RecordEvent_PhotoModePhotoShareFailure(std::string_view /*destination*/, std::string_view /*error*/) {}
    void RecordEvent_Overheat() {}
    virtual void RecordEvent_Tutorial(std::string_view /*tutorialName*/) {}
    virtual void RecordEvent_TutorialAborted(std::string_view /*tutorialName*/, std::string_view /*reason*/) {}
    virtual void RecordEvent_TutorialStarted(std::string_view /*tutorialName*/) {}
    void RecordEvent_CloudConflictDialogShown(std::string_view /*activity*/) {}
    // The reason is optional, so that none at all differs from an empty one.
    void RecordEvent_CloudSaveDataLoad(std::string_view /*phase*/, std::string_view /*saveType*/, bool /*isSame*/,
                                       std::optional<std::string_view> /*reason*/, int /*documentCount*/) {}
    void RecordEvent_RecommendedActivity(std::string_view /*activityName*/) {}
    // Gives an empty name, whether or not a mission is running.
    std::string GetCurrentMissionName() const { return {}; }
    void RecordEvent_CrashLastSession(std::string_view /*crashType*/, std::string_view /*bootTimeStamp*/) {}
    // Does nothing, so GetCastedInstance may still give null afterwards.
    static void CreateInstance() {}
    static void Init() {}
    void OnApplicationPaused() {}
    void OnApplicationResumed() {}
    void OnApplicationQuit() {}
    void RecordEvent_ApplicationPaused(bool /*paused*/) {}
    void RecordEvent_ApplicationQuit() {}
    void RecordEvent_PrePrologue(int /*slide*/) {}
    void RecordEvent_FrontEnd() {}
    void RecordEvent_MissionStarted() {}
    void RecordEvent_MissionCheckpoint() {}
    void RecordEvent_MissionCompleted() {}
    void RecordEvent_MissionBenchmark() {}
    void RecordEvent_MissionFailed() {}
    void RecordEvent_MissionAbandoned() {}
    void RecordEvent_LevelUp(int /*level*/) {}
    void RecordEvent_BlessingUsed() {}
    virtual void RecordEvent_AdVideoStarted(std::string_view /*placement*/, std::string_view /*missionName*/) {}
    // The flag lets one event cover adverts that ended with a reward and those that did not.
    virtual void RecordEvent_AdVideoFinished(std::string_view /*placement*/, bool /*rewarded*/,
                                             std::string_view /*missionName*/) {}
    void RecordEvent_ServerRewardAccepted(std::string_view /*source*/) {}
    void RecordEvent_PhotoModeEntered(std::string_view /*accessor*/) {}
    void RecordEvent_WargearUpdated(const InventoryItem&) {}
    void RecordEvent_Support(std::string_view /*kind*/, std::string_view /*answer*/) {}
};
