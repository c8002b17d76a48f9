#include "game/gamedata/rewards/SupplyNotice.h"

#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataNotifications.h"
#include "game/services/analytics/Analytics.h"
#include "game/services/platform/ZRNotifications.h"

void SupplyNotice::ScheduleFor(DateTime fireTime) const {
    ZRNotifications::Info info{{std::string(key), fireTime.ToString()}};
    Analytics::GetCastedInstance().AddAnalyticsToInfoDict(info, analyticsName);
    // By the key alone: the pending one holds another time.
    ZRNotifications::GetInstance().CancelNotification(key, {});
    GameData::GetInstance().GetNotifications().CreateNotification(
        profile, GameText::Get("STR_NOTIF_TITLE_SUPPLYRUN"), GameText::Get(bodyID), GameText::Get(actionID), fireTime,
        info, key, GameDataNotifications::SoftNotificationMessage::None);
}
