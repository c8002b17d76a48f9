#include "game/gamedata/rewards/FreeSupplyDropTimer.h"

#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/rewards/GameDataFreeSupplyDrops.h"
#include "game/gamedata/rewards/SupplyNotice.h"

namespace {

constexpr TimeSpan kNoticeMargin = TimeSpan::FromSeconds(10);  // so that the crate is there when the player looks

}  // namespace

void FreeSupplyDropTimer::Start() {
    SavedTimer().Begin(TimeSpan::FromSeconds(m_supplyDropInterval));
    ScheduleLocalNotification();
}

void FreeSupplyDropTimer::CompletelyReset() { SavedTimer().CompletelyReset(); }
bool FreeSupplyDropTimer::IsActive() const { return SavedTimer().IsActive(); }
TimeSpan FreeSupplyDropTimer::GetTimeRemaining() const { return SavedTimer().GetTimeRemaining(); }
int FreeSupplyDropTimer::GetNumTimesStarted() const { return SavedTimer().GetNumTimesStarted(); }

void FreeSupplyDropTimer::ScheduleLocalNotification() const {
    SupplyNotice notice{.profile = "freesupplydrop",
                        .analyticsName = "FSDNotification",
                        .bodyID = "STR_FREESUPPLY_UNCOMMON_PUSHNOTIF",
                        .actionID = "STR_LOOT_SCREEN_SUPPLY_INFO_1"};
    switch (m_supplyDropType) {
    case ::SupplyDropType::Uncommon: notice.key = "FSD_Notification_1"; break;
    case ::SupplyDropType::Rare:
        notice.key = "FSD_Notification_2";
        notice.bodyID = "STR_FREESUPPLY_RARE_PUSHNOTIF";
        break;
    case ::SupplyDropType::Epic:
        notice.key = "FSD_Notification_3";
        notice.bodyID = "STR_FREESUPPLY_EPIC_PUSHNOTIF";
        break;
    case ::SupplyDropType::Undefined: break;
    }
    notice.ScheduleFor(SavedTimer().GetCompletionTime() + kNoticeMargin);
}

GameDataTimer& FreeSupplyDropTimer::SavedTimer() const {
    GameDataFreeSupplyDrops& saved = GameData::GetInstance().GetFreeSupplyDropsData();
    if (m_supplyDropType == ::SupplyDropType::Epic) return saved.EpicSupplyDropTimer();
    return m_supplyDropType == ::SupplyDropType::Rare ? saved.RareSupplyDropTimer() : saved.UncommonSupplyDropTimer();
}
