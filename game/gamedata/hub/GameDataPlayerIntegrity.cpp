// The wear on the player's knight, and its repair.

#include <algorithm>

#include "engine/math/Math.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/GameDataConsumables.h"
#include "game/gamedata/records/GameDataNotifications.h"
#include "game/online/BackEndTime.h"
#include "game/services/Analytics.h"
#include "game/services/ZRNotifications.h"
#include "game/shell/dialogs/UINotification.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/dialogs/ZRUINotificationManager.h"

namespace {

constexpr const char* kRepairNotificationKey = "KnightRepair_Notification";
constexpr std::string_view kRepairAnalyticsName = "Knight Repair";

const CoreValues::SI& IntegrityRules() { return CoreValues::Get().StrInt; }
// Wear is ignored for as long as a periodic challenge is active. The multiplier and the threshold
// checks below all go through this test.
bool IntegrityCounts() { return !GameData::GetInstance().IsPeriodicChallengeActive(); }

void CancelDeviceRepairNotification() {
    if (ZRNotifications* device = ZRNotifications::GetInstance())
        device->CancelNotification(kRepairNotificationKey, {});
}

}  // namespace

// A previewed loss is subtracted only on reading, so the saved value stays untouched. Clamping
// covers a preview larger than what is left: 0.1 saved with 0.3 previewed reads as 0.
float GameDataPlayer::GetStructuralIntegrity() const {
    return Math::Clamp01(m_saved.structuralIntegrity - m_structuralIntegrityPreviewedReduction);
}

// Brings repair, multiplier and notifications up to date, in that order, because the last two are
// worked out from the saved integrity that the repair has just changed.
void GameDataPlayer::UpdateStructuralIntegrity(bool autoRepair) {
    const DateTime now = BackEndTime::GetCurrentSyncedUTCTime();
    const TimeSpan elapsed = now - m_saved.lastRepairTimeStamp;  // negative until a clock that went back has caught up
    // The time stamp moves only when repair is credited, so shorter intervals add up until a later
    // call instead of being lost.
    if (autoRepair && elapsed > TimeSpan::FromSeconds(1)) {
        RepairStructuralIntegrity(static_cast<float>(elapsed.TotalSeconds()));
        m_saved.lastRepairTimeStamp = now;
    }

    const CoreValues::SI& rules = IntegrityRules();
    const float integrity = m_saved.structuralIntegrity;
    const bool weakened = integrity < rules.TFP;
    // The multiplier falls in a straight line from 1 at TFP to LM at zero integrity. With LM 0.5,
    // TFP 0.4 and integrity 0.2 it is 0.5 + 0.5 * 0.2 / 0.4 = 0.75.
    m_structuralIntegrityMultiplier = weakened ? rules.LM + (1 - rules.LM) * integrity / rules.TFP : 1;
    // The flag is set only if the knight is weakened, and its old value decides, so one fall below
    // TFP schedules one notification however often this runs.
    if (weakened && !std::exchange(m_integrityDroppedBelowNotificationLevel, true)) CreateDeviceRepairNotification();
    // Comparing with exactly 1 works because repair is clamped to 1. The flag is cleared only
    // here, so climbing back over TFP and dropping again before full repair does not notify anew.
    if (integrity == 1 && std::exchange(m_integrityDroppedBelowNotificationLevel, false))
        CreateInGameRepairNotification();
}

void GameDataPlayer::ReduceStructuralIntegrity(float healthAtEndOfMission, bool onlyPreviewReduction) {
    // Clearing the old preview comes before the early returns, so no stale reduction survives when
    // wear does not apply.
    ResetPreviewedStructuralIntegrity();
    const GameData& game = GameData::GetInstance();
    if (!game.IsFeatureUnlocked(FeatureAccess::IntegrityDegradation)) return;
    if (game.GetConsumables().IsCurrentlyActive(EConsumable::BoostKnight)) return;

    const CoreValues::SI& rules = IntegrityRules();
    // The loss runs in a straight line from RAMINH at health MH to RAMAXH at full health. With MH
    // 0.2, RAMINH 0.3 and RAMAXH 0.1, ending at health 0.6 costs 0.3 - 0.4 * 0.2 / 0.8 = 0.2.
    const float loss =
        rules.RAMINH - (healthAtEndOfMission - rules.MH) * (rules.RAMINH - rules.RAMAXH) / (1 - rules.MH);
    if (onlyPreviewReduction) {
        m_structuralIntegrityPreviewedReduction = loss;
        return;
    }
    m_saved.structuralIntegrity = std::max(0.f, m_saved.structuralIntegrity - loss);
    // Passing false credits no repair here and leaves the time stamp alone; only the multiplier
    // and the notifications follow the new value.
    UpdateStructuralIntegrity(false);
}

void GameDataPlayer::RepairStructuralIntegrity(float timeInSeconds) {
    InstantFixStructuralIntegrity(GetStructuralIntegrityRepairPerSecond() * timeInSeconds);
}

// Changes the saved value only. The multiplier and the notification flag follow at the next
// UpdateStructuralIntegrity.
void GameDataPlayer::InstantFixStructuralIntegrity(float integrityAmount) {
    m_saved.structuralIntegrity = Math::Clamp01(m_saved.structuralIntegrity + integrityAmount);
}

float GameDataPlayer::GetStructuralIntegrityRepairPerSecond() const {
    const auto& benefits = CoreValues::Get().VIPBens;
    const bool hasBenefits = m_saved.vipLevel >= 0 && m_saved.vipLevel < std::ssize(benefits);
    // RTPPP is the number of seconds per percentage point: 36 gives 1 / 3600 per second, a full
    // repair in an hour. An RR of 2 halves that, and a VIP level outside the table repairs at the
    // plain rate.
    return 1 / (IntegrityRules().RTPPP * 100) * (hasBenefits ? benefits[m_saved.vipLevel].RR : 1);
}

float GameDataPlayer::GetStructuralIntegrityMultiplier() const {
    return IntegrityCounts() ? m_structuralIntegrityMultiplier : 1;
}

int GameDataPlayer::GetStructuralIntegrityRepairCost() const {
    const CoreValues::SI& rules = IntegrityRules();
    // RCPPP is charged per missing percentage point: at 2 and integrity 0.75 the cost is 50. RCMin
    // is the lowest cost, even for an undamaged knight.
    return std::max(Math::TruncateToInt(rules.RCPPP * (1 - m_saved.structuralIntegrity) * 100), rules.RCMin);
}

TimeSpan GameDataPlayer::TimeToRepair(float integrityAmount) const {
    // Adding a half before truncating rounds a positive time to the nearest second.
    return TimeSpan::FromSeconds(Math::TruncateToInt(integrityAmount / GetStructuralIntegrityRepairPerSecond() + 0.5f));
}

TimeSpan GameDataPlayer::GetStructuralIntegrityRepairTime() const {
    return TimeToRepair(1 - m_saved.structuralIntegrity);
}

TimeSpan GameDataPlayer::GetStructuralIntegrityRepairTimeToMinimumPlayable() const {
    // Unlike the full repair time, this counts a previewed loss. It is not positive once integrity
    // has reached MH.
    return TimeToRepair(IntegrityRules().MH - GetStructuralIntegrity());
}

DateTime GameDataPlayer::GetStructuralIntegrityRepairCompletion() const {
    return BackEndTime::GetCurrentSyncedUTCTime() + GetStructuralIntegrityRepairTime();
}

bool GameDataPlayer::IsStructuralIntegrityAboveMinimumAllowed() const {
    return !IntegrityCounts() || GetStructuralIntegrity() >= IntegrityRules().MH;
}

bool GameDataPlayer::IsStructuralIntegrityBelowPenaltyThreshold() const {
    return IntegrityCounts() && GetStructuralIntegrity() < IntegrityRules().TFP;
}

bool GameDataPlayer::IsStructuralIntegrityNearMinimumAllowed() const {
    // The warning begins halfway between the two limits: with MH 0.2 and TFP 0.4, below 0.3.
    return IntegrityCounts() && GetStructuralIntegrity() < (IntegrityRules().MH + IntegrityRules().TFP) / 2;
}

// Exactly one path is taken: a knight too worn to play gets the repair dialog and onOK is not
// called. An empty delegate is allowed.
void GameDataPlayer::DoIntegrityCheckForMissionStart(const OnIntegrityCheckOKDelegate& onOK) const {
    if (!IsStructuralIntegrityAboveMinimumAllowed())
        ZRUIDialogManager::QueueDialog(ZRUIDialogManager::GetListedDialog("UIDialog_RepairKnight"),
                                       ZRUIDialogManager::BackgroundMode::Blur, 0);
    else if (onOK)
        onOK();
}

void GameDataPlayer::CreateDeviceRepairNotification() const {
    const DateTime completion = GetStructuralIntegrityRepairCompletion();
    ZRNotifications::Info info{{kRepairNotificationKey, completion.ToString()}};
    Analytics* analytics = Analytics::GetCastedInstance();
    if (analytics) analytics->AddAnalyticsToInfoDict(info, kRepairAnalyticsName);
    // The earlier notification under the same key is cancelled first, so that the new completion
    // time replaces it.
    CancelDeviceRepairNotification();
    GameData::GetInstance().GetNotifications().CreateNotification(
        "repair", GameText::Get("STR_NOTIF_TITLE_REPAIRS"), GameText::Get("STR_REPAIR_NOTIFICATION_OS_TITLE"),
        GameText::Get("STR_NOTIFICATION_SLIDETO_REPAIR"), completion, info, kRepairNotificationKey,
        GameDataNotifications::SoftNotificationMessage::None);
    if (analytics) analytics->RecordEvent_NotificationSentLocal(kRepairAnalyticsName, Analytics::GenerateID());
}

void GameDataPlayer::CreateInGameRepairNotification() const {
    // The repair is done, so the device notification is withdrawn even if there is no toast to
    // show.
    CancelDeviceRepairNotification();
    ZRUINotification* toast = ZRUINotificationManager::GetListedNotification("UISimpleNotification");
    if (!toast) return;
    // The entry carries the words, since the toast may be showing other news now.
    ZRUINotificationManager::QueueEntry(std::make_unique<UISimpleNotificationData>(
        toast, GameText::Get("STR_REPAIR_NOTIFICATION_TITLE"), GameText::Get("STR_REPAIR_NOTIFICATION_SUBTEXT")));
}
