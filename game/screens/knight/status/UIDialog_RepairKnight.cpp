/*
 * Runs the repair dialog: it shows the knight's integrity, repair time and price, and offers an
 * instant repair for hard currency or a partial one for watching a video. The display is rebuilt
 * from the player record when the dialog opens and on each late frame, so the repair paths change
 * only the record and leave the labels alone. A purchase ends in PurchaseSuccessful. The video
 * path closes the dialog first, and its callbacks bring it back through Request.
 */
#include "game/screens/knight/status/UIDialog_RepairKnight.h"

#include <fmt/format.h>

#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/GameDataAdvertising.h"
#include "game/screens/knight/status/UIKnightIntegrityMeter.h"
#include "game/services/adverts/AdvertPoint.h"
#include "game/services/adverts/AdvertisingData.h"
#include "game/services/adverts/UIDialog_AdReward.h"
#include "game/services/adverts/ZRAdvertisingRewardedVideo.h"
#include "game/services/analytics/Analytics.h"
#include "game/services/analytics/AnalyticsHelper.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"

namespace repair_dialog {

// Shared by the call that shows the video and those that record how it ended, so that they concern
// the same advert point.
constexpr AdvertPoint kAdvert{.name = "StructuralIntegrity_FreeRepair", .inMission = true};
constexpr float kIntegrityAfterNonsense = 0.1f;

GameDataPlayer& Player() { return GameData::GetInstance().GetPlayerData(); }
// Cuts off rather than rounds, so 0.999 reads 99 and a knight that still needs repair isn't shown
// as whole.
int PercentOf(float integrity) { return static_cast<int>(integrity * 100); }

}  // namespace repair_dialog

void UIDialog_RepairKnight::Describe(Fields<UIDialog_RepairKnight>& f) {
    f.Base<ZRUIDialogBase>();
    FIELD(m_repairEnabled).Required();
    FIELD(m_repairDisabled).Required();
    FIELD(m_videoAdButton).Required();
    FIELD(m_title).Required();
    FIELD(m_integrityPercentage).Required();
    FIELD(m_combatEffectiveness).Required();
    FIELD(m_repairTime).Required();
    FIELD(m_repairTimeCaption).Required();
    FIELD(m_repairCost).Required();
    FIELD(m_videoAdRepair).Required();
    FIELD(m_integrity);
    FIELD(m_integrityFull);
    FIELD(m_optimalColor);
    FIELD(m_reducedColor);
    FIELD(m_nearCriticalColor);
    FIELD(m_criticalColor);
    OPERATION(RepairNow);
    OPERATION(DisplayAdvertDialog);
    OPERATION(CanceledWatchindAd);
}

void UIDialog_RepairKnight::Request() {
    ZRUIDialogBase* dialog = ZRUIDialogManager::GetListedDialog("UIDialog_RepairKnight");
    // Does nothing if the dialog isn't listed, or is already open or waiting. Several callers can
    // therefore ask without stacking copies.
    if (dialog && !ZRUIDialogManager::IsOpenOrQueued(*dialog)) UIActions::RequestDialog(dialog);
}

void UIDialog_RepairKnight::Open() {
    ZRUIDialogBase::Open();
    // Fills the labels at once, so that the dialog doesn't first appear with the texts of its
    // layout or of its last use.
    ShowState();
}

void UIDialog_RepairKnight::OnLateFrame(float) { ShowState(); }

void UIDialog_RepairKnight::ShowState() {
    using repair_dialog::Player;
    GameDataPlayer& player = Player();
    // A plain `integrity < 0` would let NaN through, since comparisons with NaN are false. The
    // replacement is written to the player record, so the second read below and the other users of
    // the record get a usable number too.
    if (const float integrity = player.GetStructuralIntegrity(); !(integrity >= 0))  // also when it is no number
        player.SetStructuralIntegrity(repair_dialog::kIntegrityAfterNonsense);
    const float integrity = player.GetStructuralIntegrity();
    player.UpdateStructuralIntegrity(true);

    // While an event is played the player record calls every knight fit, and its results page offers repairs too.
    using Meter = UIKnightIntegrityMeter;
    const Meter::State state = Meter::StateOf(integrity);
    const bool critical = state == Meter::Critical;
    m_combatEffectiveness->SetText(GameText::Get(critical                       ? "STR_REPAIR_KNIGHT_HARD_THRESHOLD"
                                                 : state == Meter::FullStrength ? "STR_REPAIR_KNIGHT_GOOD"
                                                                                : "STR_REPAIR_KNIGHT_SOFT_THRESHOLD"));
    m_title->SetText(GameText::Get(critical ? "STR_REPAIR_KNIGHT_CRITICAL_TITLE" : "STR_REPAIR_KNIGHT"));
    m_integrityPercentage->SetColor([&] {
        switch (state) {
        case Meter::FullStrength: return m_optimalColor;
        case Meter::Reduced: return m_reducedColor;
        case Meter::NearCritical: return m_nearCriticalColor;
        case Meter::Critical: break;
        }
        // The critical colour is returned outside the switch, so that the lambda has a value for
        // each path through it.
        return m_criticalColor;
    }());
    m_integrityPercentage->SetText(GameText::Format("STR_KNIGHT_INTEGRITY_X", repair_dialog::PercentOf(integrity)));
    m_repairTimeCaption->SetText(GameText::Get(critical ? "STR_REPAIR_TIME_TO_WALK" : "STR_REPAIR_TIME"));
    // A critical knight is shown the time until it is playable again, not the longer wait for full
    // repair, and the caption above changes with it.
    m_repairTime->SetText(GameText::GetHoursMinsSecs(critical
                                                         ? player.GetStructuralIntegrityRepairTimeToMinimumPlayable()
                                                         : player.GetStructuralIntegrityRepairTime()));
    m_repairCost->SetText(
        fmt::format("{} {}", GameText::Get("STR_REPAIR"),
                    GameText::GetCurrencyString(ECurrencyType::Hard, player.GetStructuralIntegrityRepairCost())));
    // The two tests are exact opposites for any real number, so one object is shown and the other
    // hidden. NaN would fail both, which is one more reason for the correction at the top.
    m_repairDisabled->SetActive(integrity >= 1);
    m_repairEnabled->SetActive(integrity < 1);
    ShowVideoButton();
}

void UIDialog_RepairKnight::ShowVideoButton() {
    // All three must hold: the knight is worn enough, the advertising data allows a repair by
    // advert, and a video is ready. The video service is asked last, and only if the first two
    // agree. As this runs each frame, the button comes and goes as they change.
    const bool offered =
        repair_dialog::Player().GetStructuralIntegrity() <= CoreValues::Get().StrInt.MaxIntegrityToUseAdvertRepair &&
        GameData::GetInstance().GetAdvertisingData().IsAdBasedIntegrityRepairAvailable() &&
        ZRAdvertisingRewardedVideo::IsVideoAdvertAvailable();
    m_videoAdButton->SetActive(offered);
    if (offered)
        m_videoAdRepair->SetText(
            GameText::Format("STR_WATCH_VIDEO_TO_REPAIR_SHORT", AdvertisingData::Get().RestoreIntegrityPercentage));
}

void UIDialog_RepairKnight::RepairNow() {
    // Read once and captured by value, so that the analytics event names the price that was
    // charged even if the cost in the record changes while the payment is under way.
    const int price = repair_dialog::Player().GetStructuralIntegrityRepairCost();
    // The callbacks capture no dialog and reach the player through the game data, so they don't
    // depend on this dialog still being open. `isStillNeeded` turns false once the integrity has
    // reached 1, when there is nothing left to buy.
    UIActions::SpendCurrency(GameText::Get("STR_REPAIR_KNIGHT"), false, price, 0, 0,
                             [price] { PurchaseSuccessful(price); },
                             {.calledFromDialog = true,
                              .isStillNeeded = [] { return repair_dialog::Player().GetStructuralIntegrity() < 1; }});
}

void UIDialog_RepairKnight::PurchaseSuccessful(int price) {
    GameDataPlayer& player = repair_dialog::Player();
    // Recorded before the repair, because the event carries the integrity at which the player
    // paid; afterwards the old value would be gone.
    Analytics::GetCastedInstance().RecordEvent_Transaction(
        AnalyticsHelper::CreatePurchaseTransaction(
            "Structural Integrity", fmt::format("{}%", repair_dialog::PercentOf(player.GetStructuralIntegrity())),
            ECurrencyType::Hard, price, {}),
        false);
    player.InstantFixStructuralIntegrity(1);
    // Requested after the repair, so that the save has the new integrity to store.
    GameData::GetInstance().RequestSaveGame();
}

void UIDialog_RepairKnight::DisplayAdvertDialog() {
    // Must come before the video: Request ignores a dialog that is still open, so the callbacks
    // could not bring it back otherwise.
    Close();
    repair_dialog::kAdvert.ShowVideo(FinishedWatchingAd, ClosedVideoAd);
}

void UIDialog_RepairKnight::FinishedWatchingAd(bool rewardGranted) {
    if (rewardGranted) {
        // Held as a float, so that the division below keeps its fraction: 25 becomes 0.25, where
        // whole numbers would give 0.
        const float percentage = AdvertisingData::Get().RestoreIntegrityPercentage;
        repair_dialog::Player().InstantFixStructuralIntegrity(percentage / 100);
        // The advert's use is noted before the save is requested, so that it and the repair are
        // both in place by then.
        GameData::GetInstance().GetAdvertisingData().FinishedWatchingIntegrityRepairAdvert();
        GameData::GetInstance().RequestSaveGame();
        UIDialog_AdReward::Announce(GameText::Format("STR_WATCH_VIDEO_COMPLETION_REPAIR", percentage));
    }
    // Reached with or without a reward, so the player returns to the repair dialog either way.
    // When the reward was granted, its announcement has been made first.
    Request();
    repair_dialog::kAdvert.RecordFinished(rewardGranted);
}

// Also for one that is left early, which has no result.
void UIDialog_RepairKnight::ClosedVideoAd() {
    // Repairs nothing and only leads back to the dialog, before the closing is recorded.
    Request();
    repair_dialog::kAdvert.RecordClosed();
}
