// The events of purchases, adverts, other players, photos, and the game as a program. Names and values are as the
// analytics service stores them.

#include "engine/scene/SceneObject.h"
#include "game/foundation/data/ZRVersionNumber.h"
#include "game/online/facade/NakamaSalesManager.h"
#include "game/screens/knight/photo/PhotoModeAR.h"
#include "game/services/adverts/ZRAdvertising.h"
#include "game/services/analytics/Analytics.h"
#include "game/services/analytics/ZRDeltaDNATransaction.h"
#include "game/ui/dialogs/ZRUIDialogBase.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/screens/ZRUIScreen.h"
#include "game/ui/screens/ZRUIScreenManager.h"

namespace economy_events {

using Values = std::initializer_list<std::pair<std::string_view, std::string_view>>;

// For those that tell nothing about the player.
void RecordPlain(std::string_view name, Values values) {
    AnalyticsParameters event;
    // Only the pairs the caller lists go into the event, in that order, and it goes straight to
    // the engine without passing through RecordWithDefaults. The pairs are views, so the text
    // behind them must live until this call returns.
    for (const auto& [key, value] : values) event.Add(key, value);
    ZRServicesEngine::RecordEvent(name, event);
}

// Shared by the started and ended events so that both describe a purchase with the same two
// fields. An empty product ID is sent as the text "null", which keeps purchaseItem filled in; the
// restore state is passed on as given, even when empty.
AnalyticsParameters PurchaseParameters(std::string_view storeProductID, std::string_view restoringState) {
    AnalyticsParameters event;
    event.Add("purchaseItem", storeProductID.empty() ? "null" : storeProductID);
    event.Add("restoreState", restoringState);
    return event;
}

// Returns a view of the caller's own text or of a literal, with no copy made, so the result is
// valid only as long as the argument's text is.
std::string_view OrUnknown(std::string_view text) { return text.empty() ? "?" : text; }

// Every photo event below carries these two flags. They are asked for when the event is built, so
// a competition that starts or ends while the player is in photo mode shows up as different values
// between the entry event and later ones.
void AddCompetitions(AnalyticsParameters& event) {
    event.Add("isPhotoCompetitionLive",
              NakamaSalesManager::IsServerTimedEventActive(NakamaSalesManager::TimedEventTypes::XJPhotoComp));
    event.Add("isARPhotoCompetitionLive",
              NakamaSalesManager::IsServerTimedEventActive(NakamaSalesManager::TimedEventTypes::XJPhotoCompAR));
}

// Tells where in the interface the player was. An active dialog wins over the screen, since it is
// tested first; with no dialog the current screen's object name is used, and with no screen either
// the result is an empty string.
std::string SocialPosition() {
    if (const ZRUIDialogBase* dialog = ZRUIDialogManager::GetActiveDialog()) return dialog->Object().Name();
    const ZRUIScreen* screen = ZRUIScreenManager::GetInstance().GetCurrentScreen();
    return screen ? screen->Object().Name() : "";
}

}  // namespace economy_events

// Purchases

void Analytics::RecordEvent_Transaction(const ZRDeltaDNATransaction& transaction, bool isStorePurchase) {
    // The default parameters are put in before the engine gets the event, because this path calls
    // the engine's own transaction method and not RecordWithDefaults. The products and IDs travel
    // in the transaction, which the AnalyticsHelper builders can make.
    AnalyticsParameters event;
    AddDefaultParameters(event);
    ZRServicesEngine::RecordEvent_Transaction(event, transaction, isStorePurchase);
}

// Built like the transaction event: defaults are added here by hand, and the reward type is handed
// to the engine beside the parameters, not added as one of them.
void Analytics::RecordEvent_ServerRewardAccepted(std::string_view rewardType) {
    AnalyticsParameters event;
    AddDefaultParameters(event);
    ZRServicesEngine::RecordEvent_ServerRewardAccepted(rewardType, event);
}

// Pairs with RecordEvent_PurchaseEnded. Both use PurchaseParameters, so a field added there
// appears in both events and the two stay comparable.
void Analytics::RecordEvent_PurchaseStarted(std::string_view storeProductID, std::string_view restoringState) {
    RecordWithDefaults("purchaseStarted", economy_events::PurchaseParameters(storeProductID, restoringState));
}

void Analytics::RecordEvent_PurchaseEnded(std::string_view storeProductID, std::string_view restoringState) {
    RecordWithDefaults("purchaseEnded", economy_events::PurchaseParameters(storeProductID, restoringState));
}

void Analytics::RecordEvent_PurchaseError(std::string_view error, std::string_view code) {
    AnalyticsParameters event;
    event.Add("errorMessage", error);
    // A missing code leaves errorCode out altogether, while errorMessage is added even when it is
    // empty.
    event.AddUnlessEmpty("errorCode", code);
    ZRServicesEngine::RecordEvent("purchaseError", event);
}

void Analytics::RecordEvent_PurchaseCancelled(std::string_view error) {
    economy_events::RecordPlain("purchaseCancelled", {{"errorMessage", error}});
}

void Analytics::RecordEvent_PurchaseFailed(std::string_view error) {
    economy_events::RecordPlain("purchaseFailed", {{"errorMessage", error}});
}

void Analytics::RecordEvent_Windows10Purchase(std::string_view productID, std::string_view transactionID,
                                              std::string_view result) {
    using namespace economy_events;
    // Each of the three values falls back to "?" when empty, so the event has the same set of
    // fields however little the store returned. For instance, an empty transaction ID with result
    // "ok" is sent as transactionID "?" and result "ok".
    RecordPlain("win10Purchase", {{"purchaseItem", OrUnknown(productID)},
                                  {"transactionID", OrUnknown(transactionID)},
                                  {"result", OrUnknown(result)}});
}

void Analytics::RecordEvent_Windows10Fulfillment(std::string_view productID, std::string_view transactionID,
                                                 std::string_view result) {
    using namespace economy_events;
    // The stored event name is spelled "win10Fulfilment", with one l fewer than the method name.
    // Keep the string as it is, or new events will be counted apart from those already stored.
    RecordPlain("win10Fulfilment", {{"purchaseItem", OrUnknown(productID)},
                                    {"transactionID", OrUnknown(transactionID)},
                                    {"result", OrUnknown(result)}});
}

void Analytics::RecordEvent_FreeSupplyDropAwarded(std::string_view type) {
    economy_events::RecordPlain("freeSupplyDropAwarded", {{"freeSupplyDropType", type}});
}

// Adverts

void Analytics::RecordEvent_AdStarted(std::string_view adType, std::string_view adPoint, std::string_view missionName) {
    // The video and interstitial starters both end up here and differ only in the type they pass.
    // Mission and screen are left out when their names are empty, so an advert outside a mission
    // has no missionName field at all.
    AnalyticsParameters event;
    event.Add("supersonicAdType", adType);
    event.Add("supersonicAdPoint", adPoint);
    event.Add("supersonicSdkVersion", ZRAdvertising::PluginVersion());
    event.AddUnlessEmpty("missionName", missionName);
    event.AddUnlessEmpty("activeUIScreen", ZRUIScreenManager::GetInstance().GetCurrentScreenName());
    RecordWithDefaults("supersonicAdShow", std::move(event));
}

void Analytics::RecordEvent_AdFinished(std::string_view adType, std::string_view adPoint, bool rewarded,
                                       std::string_view missionName) {
    // Repeats the fields of the started event and adds the outcome, so that a show and its close
    // can be compared by type, point and mission. Keep the keys the two share in step.
    AnalyticsParameters event;
    event.Add("supersonicAdType", adType);
    event.Add("supersonicAdPoint", adPoint);
    event.Add("supersonicSdkVersion", ZRAdvertising::PluginVersion());
    event.Add("supersonicAdRewarded", rewarded);
    // The watched time comes from the stats tracker and not from the caller, so the tracker must
    // still hold this advert's time when the event is recorded.
    event.Add("supersonicAdActiveTime", m_statsTracker.GetVideoAdvertWatchedTimeInSeconds());
    event.AddUnlessEmpty("missionName", missionName);
    event.AddUnlessEmpty("activeUIScreen", ZRUIScreenManager::GetInstance().GetCurrentScreenName());
    RecordWithDefaults("supersonicAdClosed", std::move(event));
}

void Analytics::RecordEvent_AdVideoStarted(std::string_view adPoint, std::string_view missionName) {
    RecordEvent_AdStarted("Video", adPoint, missionName);
}

// Fixes the type as "Video", the same text RecordEvent_AdVideoStarted passes. If the two differed,
// starts and finishes could no longer be matched by type.
void Analytics::RecordEvent_AdVideoFinished(std::string_view adPoint, bool rewarded, std::string_view missionName) {
    RecordEvent_AdFinished("Video", adPoint, rewarded, missionName);
}

void Analytics::RecordEvent_AdInterstitialStarted(std::string_view adPoint, std::string_view missionName) {
    RecordEvent_AdStarted("Interstitial", adPoint, missionName);
}

void Analytics::RecordEvent_AdInterstitialFinished(std::string_view adPoint, bool rewarded,
                                                   std::string_view missionName) {
    RecordEvent_AdFinished("Interstitial", adPoint, rewarded, missionName);
}

void Analytics::RecordEvent_OfferwallState(EOfferwallType type, std::string_view location, int gold, int visits,
                                           int successes) {
    AnalyticsParameters event;
    // Defaults are added directly because the event then goes straight to the engine.
    AddDefaultParameters(event);
    event.Add("offerwallType", type);
    event.AddUnlessEmpty("offerwallLocation", location);
    // Zero gold means there is no value to report and the field is dropped, while the visit and
    // success counts are sent even at zero. With gold 0, visits 3 and successes 0, the event has
    // the two counts, 3 and 0, and no offerGoldValue.
    if (gold != 0) event.Add("offerGoldValue", gold);
    event.Add("offerwallVisitsCount", visits);
    event.Add("offerwallSuccessCount", successes);
    ZRServicesEngine::RecordEvent("offerwallState", event);
}

void Analytics::RecordEvent_IronSourceError(std::string_view error) {
    economy_events::RecordPlain("ironSourceError", {{"errorMessage", error}});
}

void Analytics::RecordEvent_IronSourcePlacement(std::string_view placement, std::string_view reward, int amount) {
    AnalyticsParameters event;
    event.Add("ironSourcePlacementName", placement);
    event.Add("ironSourceRewardName", reward);
    // The amount is added whatever its value, so a reward of zero stays visible in the event.
    event.Add("ironSourceRewardAmount", amount);
    ZRServicesEngine::RecordEvent("ironSourcePlacement", event);
}

// Other players, and the game's server

void Analytics::RecordEvent_SocialConnect(ESocialPlatform platform, std::string_view alias, std::string_view userID) {
    AnalyticsParameters event;
    event.Add("socialEventID", GenerateID());
    event.Add("socialPlatform", platform);
    // An empty alias is sent as "missing", whereas the user ID goes out just as it was given. Each
    // call asks for a new socialEventID, so connecting twice gives two separate events.
    event.Add("socialAlias", alias.empty() ? "missing" : alias);
    event.Add("connectedUserID", userID);
    RecordWithDefaults("socialConnect", std::move(event));
}

// The common path for social actions; the Facebook methods below only fill in platform, type and
// number. The position is worked out here, so call this while the dialog or screen the player used
// is still up.
void Analytics::RecordEvent_Social(ESocialPlatform platform, std::string_view type, std::string_view result,
                                   int number) {
    AnalyticsParameters event;
    event.Add("socialEventID", GenerateID());
    event.Add("socialPlatform", platform);
    event.Add("socialType", type);
    event.Add("socialResult", result);
    event.Add("socialPosition", economy_events::SocialPosition());
    // Zero stands for "no number". An invite with count 5 sends socialNumber 5, but an invite with
    // count 0 has no such field, just like a screenshot share, which passes 0.
    if (number != 0) event.Add("socialNumber", number);
    RecordWithDefaults("social", std::move(event));
}

void Analytics::RecordEvent_FacebookInviteFriends(std::string_view result, int count) {
    RecordEvent_Social(ESocialPlatform::FACEBOOK, "Invite", result, count);
}

void Analytics::RecordEvent_FacebookShareKnightScreenshot(std::string_view result) {
    RecordEvent_Social(ESocialPlatform::FACEBOOK, "Share", result, 0);
}

void Analytics::RecordEvent_SocialReward(ESocialPlatform platform, const ZRDeltaDNAReward& reward) {
    AnalyticsParameters event;
    event.Add("socialEventID", GenerateID());
    event.Add("socialPlatform", platform);
    // The reward's contents are written into the same event by the engine, beside the platform and
    // ID, and a reward made by AnalyticsHelper::CreateReward fits here.
    ZRServicesEngine::AddReward(event, reward);
    RecordWithDefaults("socialReward", std::move(event));
}

void Analytics::RecordEvent_NakamaConnect(std::string_view loginType, std::string_view userID) {
    AnalyticsParameters event;
    event.Add("nakamaLoginType", loginType);
    event.Add("nakamaID", userID);
    RecordWithDefaults("nakama", std::move(event));
}

// The activated and expired methods below call this with fixed state texts, which are stored
// values: changing one splits the deal's history in two.
void Analytics::RecordEvent_InterventionDeal(std::string_view dealName, std::string_view state) {
    AnalyticsParameters event;
    event.Add("dealName", dealName);
    event.Add("dealState", state);
    RecordWithDefaults("interventionDeal", std::move(event));
}

void Analytics::RecordEvent_InterventionDealActivated(std::string_view dealName) {
    RecordEvent_InterventionDeal(dealName, "DealActivated");
}

void Analytics::RecordEvent_InterventionDealExpired(std::string_view dealName) {
    RecordEvent_InterventionDeal(dealName, "DealExpired");
}

// Photos

void Analytics::RecordEvent_PhotoModeEntered(std::string_view accessor) {
    // Remembers how the player got into photo mode. PhotoParameters reads this member for the
    // later events, so entry must be recorded first; otherwise they carry the accessor of an
    // earlier visit or the member's starting value.
    m_photoModeAccessor = accessor;
    AnalyticsParameters event;
    event.Add("photoModeAccessor", m_photoModeAccessor);
    event.Add("photoModeARAvailable", PhotoModeAR::GetArAvailable());
    economy_events::AddCompetitions(event);
    ZRServicesEngine::RecordEvent("photoModeEntered", event);
}

// The common base for taking a photo, the three share events and the cinematic. The accessor is
// the one stored on entry, while the AR state, the knight's scale and the competition flags are
// read afresh on each call. A field added here reaches all five events.
AnalyticsParameters Analytics::PhotoParameters() const {
    AnalyticsParameters event;
    event.Add("photoModeAccessor", m_photoModeAccessor);
    event.Add("photoModeARAvailable", PhotoModeAR::GetArAvailable());
    economy_events::AddCompetitions(event);
    event.Add("photoModeAROn", PhotoModeAR::GetArEnabled());
    event.Add("photoModeKnightScale", PhotoModeAR::GetModelScaleMagnitude());
    return event;
}

void Analytics::RecordEvent_PhotoModePhotoTaken() {
    ZRServicesEngine::RecordEvent("photoModePhotoTaken", PhotoParameters());
}

// Sent when a share begins; a success or failure event with the same destination field tells how
// it went. No shared ID links them, so they can be matched only by their fields.
void Analytics::RecordEvent_PhotoModePhotoShareInit(std::string_view destination) {
    AnalyticsParameters event = PhotoParameters();
    event.Add("photoModeShareDest", destination);
    ZRServicesEngine::RecordEvent("photoModePhotoShareInit", event);
}

void Analytics::RecordEvent_PhotoModePhotoShareSuccess(std::string_view destination) {
    AnalyticsParameters event = PhotoParameters();
    event.Add("photoModeShareDest", destination);
    ZRServicesEngine::RecordEvent("photoModePhotoShareSuccess", event);
}

void Analytics::RecordEvent_PhotoModePhotoShareFailure(std::string_view destination, std::string_view error) {
    AnalyticsParameters event = PhotoParameters();
    event.Add("photoModeShareDest", destination);
    // The error is the one field that the failure event has beyond those of the success event.
    event.Add("errorMessage", error);
    ZRServicesEngine::RecordEvent("photoModePhotoShareFailure", event);
}

// The two AR placement events take only the competition flags and leave out PhotoParameters, so
// neither carries the accessor, AR state or scale.
void Analytics::RecordEvent_PhotoModeARPlaneFound() {
    AnalyticsParameters event;
    economy_events::AddCompetitions(event);
    ZRServicesEngine::RecordEvent("photoModeARPlaneFound", event);
}

void Analytics::RecordEvent_PhotoModeARKnightPlaced(float secondsSincePlaneFound) {
    AnalyticsParameters event;
    economy_events::AddCompetitions(event);
    // The caller measures the time, in seconds, from the moment the plane was found; nothing here
    // remembers that moment.
    event.Add("timeSincePlaneFound", secondsSincePlaneFound);
    ZRServicesEngine::RecordEvent("photoModeARKnightPlaced", event);
}

void Analytics::RecordEvent_PhotoModePlayCinematic() {
    ZRServicesEngine::RecordEvent("photoModePlayCinematic", PhotoParameters());
}

// The game as a program

void Analytics::RecordEvent_CloudSaveDataLoad(std::string_view phase, std::string_view saveType, bool isSame,
                                              std::optional<std::string_view> reason, int documentCount) {
    AnalyticsParameters event;
    event.Add("cloudKitMigrationPhase", phase);
    event.Add("cloudSaveType", saveType);
    event.Add("cloudSaveIsSame", isSame);
    // A reason that is absent is left out, but one that is present and empty is still added. The
    // save event below differs: there an empty reason counts as no reason.
    if (reason) event.Add("cloudSaveDiffReason", *reason);
    event.Add("iNumiCloudDocuments", documentCount);
    ZRServicesEngine::RecordEvent("cloudSaveDataLoad", event);
}

void Analytics::RecordEvent_CloudSaveDataSave(std::string_view phase, std::string_view saveType,
                                              std::string_view result, std::string_view failReason) {
    AnalyticsParameters event;
    event.Add("cloudKitMigrationPhase", phase);
    event.Add("cloudSaveType", saveType);
    event.Add("cloudSaveResult", result);
    event.AddUnlessEmpty("cloudSaveFailReason", failReason);
    ZRServicesEngine::RecordEvent("cloudSaveDataSave", event);
}

void Analytics::RecordEvent_CloudConflictDialogShown(std::string_view activity) {
    economy_events::RecordPlain("cloudConflictDialogShown", {{"conflictDialogActivity", activity}});
}

// One event covers both directions, pausing and resuming, told apart by the paused flag. The times
// are read from the tracker during the call, so what timeSinceLastPause means depends on whether
// the tracker has already noted this change.
void Analytics::RecordEvent_ApplicationPaused(bool paused) {
    AnalyticsParameters event;
    event.Add("paused", paused);
    event.Add("timeSinceLastPause", m_statsTracker.GetTimeSinceLastPause());
    event.Add("timeSinceAppStart", m_statsTracker.GetTimeSinceAppStart());
    event.Add("activeUIScreen", ZRUIScreenManager::GetInstance().GetCurrentScreenName());
    RecordWithDefaults("gamePaused", std::move(event));
}

void Analytics::RecordEvent_ApplicationQuit() {
    AnalyticsParameters event;
    event.Add("timeSinceLastPause", m_statsTracker.GetTimeSinceLastPause());
    event.Add("timeSinceAppStart", m_statsTracker.GetTimeSinceAppStart());
    RecordWithDefaults("gameEnded", std::move(event));
}

void Analytics::RecordEvent_CrashLastSession(std::string_view crashType, std::string_view /*bootTimeStamp*/) {
    AnalyticsParameters event;
    event.Add("crashType", crashType);
    // The version and device details are gathered while this report is being built, in the session
    // after the crash, and the event is sent without the default parameters.
    event.Add("clientVersion", ZRVersionNumber::GetAppVersion());
    AddDevice(event);
    ZRServicesEngine::RecordEvent("crashLastSession", event);
}

void Analytics::RecordEvent_Support(ESupportType type, std::string_view result) {
    // A new ticket ID is made for each call. The temporaries in the braces live until the whole
    // statement ends, so the views in the list stay valid while RecordPlain uses them.
    economy_events::RecordPlain(
        "support", {{"supportType", EnumName(type)}, {"supportResult", result}, {"ticketID", GenerateID()}});
}

// Writes the two keys that RecordEvent_NotificationOpenedLocal looks up later, which lets an
// opened notification be traced to the one scheduled. Calling it again on the same dictionary
// replaces the ID.
void Analytics::AddAnalyticsToInfoDict(UserInfo& info, std::string_view notificationName) {
    info[NOTIFICATION_NAME_DICT_KEY] = notificationName;
    info[NOTIFICATION_ID_DICT_KEY] = GenerateID();
}

void Analytics::RecordEvent_NotificationOpenedLocal(const UserInfo& info) {
    const auto id = info.find(NOTIFICATION_ID_DICT_KEY);
    const auto name = info.find(NOTIFICATION_NAME_DICT_KEY);
    // A notification without both keys was not prepared by AddAnalyticsToInfoDict, so nothing is
    // recorded for it. The check must come before the iterators are read below.
    if (id == info.end() || name == info.end()) return;
    AnalyticsParameters event;
    event.Add("notificationLaunch", true);
    RecordEvent_Notification(std::move(event), "notificationOpened", id->second, name->second, "Local", false);
}

// Takes the event by value so that a caller can put in its own fields first, as the local case
// does with notificationLaunch, and have the common ones added after them.
void Analytics::RecordEvent_Notification(AnalyticsParameters event, std::string_view eventName, std::string_view id,
                                         std::string_view name, std::string_view type, bool includeDefaults) {
    // The numeric ID is fixed at 0; it is the GUID that tells one notification from another.
    event.Add("notificationId", 0);
    event.Add("notificationGUID", id);
    event.Add("notificationName", name);
    event.Add("notificationType", type);
    if (includeDefaults) AddDefaultParameters(event);
    ZRServicesEngine::RecordEvent(eventName, event);
}
