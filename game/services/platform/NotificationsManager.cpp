/*
 * Keeps two reminders counting from the last time the game was paused or resumed. Both events run
 * Refresh, which cancels the 48-hour and one-week notifications, creates them again from the
 * current time if the device is registered for them, and then clears those already received. A
 * reminder thus falls due only when no pause or resume came in between. The two Reminder constants
 * hold the text ids, delays and keys, and one Create serves both.
 */
#include "game/services/platform/NotificationsManager.h"

#include <fmt/format.h>

#include "engine/core/SharedRandom.h"
#include "engine/data/Fields.h"
#include "game/foundation/text/GameText.h"
#include "game/online/facade/BackEndTime.h"
#include "game/services/analytics/Analytics.h"
#include "game/services/platform/PlatformServices.h"
#include "game/services/platform/ZRNotifications.h"

namespace notifications_manager {

struct Reminder {
    // Passed when the notification is created and again to cancel it, so both places have to read
    // it from here.
    const char* key;
    const char* analyticsID;
    const char* analyticsName;
    const char* profile;
    const char* titleID;
    const char* bodyIDs;  // one of these, followed by a number from 1
    int bodies;
    TimeSpan after;
};

const Reminder kAfter48Hours{.key = "48HR_Callback",
                             .analyticsID = "GameOpenedWith_48HRNotif",
                             .analyticsName = "48H Callback",
                             .profile = "hour48",
                             .titleID = "STR_NOTIF_TITLE_48HRS",
                             .bodyIDs = "STR_NOTIFICATION_48HRS_",
                             .bodies = 3,
                             .after = TimeSpan::FromDays(2)};
const Reminder kAfterAWeek{.key = "1Week_Callback",
                           .analyticsID = "GameOpenedWith_1WeekNotif",
                           .analyticsName = "1 Week Callback",
                           .profile = "oneweek",
                           .titleID = "STR_NOTIF_TITLE_ONEWEEK",
                           .bodyIDs = "STR_NOTIFICATION_1WEEK_",
                           .bodies = 2,
                           .after = TimeSpan::FromDays(7)};

void Create(const Reminder& reminder) {
    // Counted from the synced clock in UTC: with a delay of two days, a pause on Monday at 10:00
    // gives Wednesday at 10:00.
    const DateTime fireTime = BackEndTime::GetCurrentSyncedUTCTime() + reminder.after;
    Analytics& analytics = Analytics::GetCastedInstance();
    const std::string id = Analytics::GenerateID();
    ZRNotifications::Info info{{reminder.key, fireTime.ToString()}, {"AnalyticsID", reminder.analyticsID}};
    analytics.AddAnalyticsToInfoDict(info, reminder.analyticsName);
    // The upper bound is one past the count: three bodies give Range(1, 4), for
    // STR_NOTIFICATION_48HRS_1 to STR_NOTIFICATION_48HRS_3.
    const std::string body = fmt::format("{}{}", reminder.bodyIDs, SharedRandom::Range(1, reminder.bodies + 1));
    ZRNotifications::GetInstance().CreateNotification(reminder.profile, GameText::Get(reminder.titleID),
                                                      GameText::Get(body), GameText::Get("STR_NOTIFICATION_SLIDETO"),
                                                      fireTime, info, reminder.key);
    analytics.RecordEvent_NotificationSentLocal(reminder.analyticsName, id);
}

}  // namespace notifications_manager

void NotificationsManager::Describe(Fields<NotificationsManager>& f) { f.Base<Component>(); }

void NotificationsManager::Refresh() {
    UpdateTimedNotifications();
    ZRNotifications::GetInstance().ClearReceivedLocalNotifications();
}

void NotificationsManager::UpdateTimedNotifications() {
    // Cancelling comes before the registration check, so a player who is no longer registered
    // loses the reminders set earlier, and a registered one doesn't pile up another pair at every
    // pause.
    ZRNotifications::GetInstance().CancelNotification(notifications_manager::kAfter48Hours.key, {});
    ZRNotifications::GetInstance().CancelNotification(notifications_manager::kAfterAWeek.key, {});
    if (!OpenAppStoreLinkBindings::IsRegisteredForLocalNotifications()) return;
    Create48hNotification();
    Create1WeekNotification();
}

// Neither cancels an earlier reminder nor checks the registration; both are left to the caller, as
// UpdateTimedNotifications does.
void NotificationsManager::Create48hNotification() {
    notifications_manager::Create(notifications_manager::kAfter48Hours);
}

void NotificationsManager::Create1WeekNotification() {
    notifications_manager::Create(notifications_manager::kAfterAWeek);
}
