/*
 * Offers a patrol rescan for currency or for watching a video, and reports the choice through two
 * callbacks, m_onPurchasePressed and m_onVideoAdWatched. The free rescans are limited by an
 * allowance in the advertising data, which is read again in each frame while the dialog is open
 * and counted up once a video has earned its reward.
 */
#include "game/screens/mission/map/UIDialog_PatrolRescan.h"

#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataAdvertising.h"
#include "game/services/adverts/AdvertPoint.h"
#include "game/services/adverts/AdvertisingData.h"
#include "game/services/adverts/UIAdButton.h"
#include "game/services/adverts/UIDialog_AdReward.h"
#include "game/services/adverts/ZRAdvertisingRewardedVideo.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"

namespace patrol_rescan {

constexpr AdvertPoint kAdvert{.name = "CampaignMap_FreePatrolRescan"};

GameDataAdvertising& Allowances() { return GameData::GetInstance().GetAdvertisingData(); }

}  // namespace patrol_rescan

void UIDialog_PatrolRescan::Describe(Fields<UIDialog_PatrolRescan>& f) {
    f.Base<ZRUIDialogBase>();
    FIELD(m_currencyLabel).Required();
    FIELD(m_videoAdButton).Required();
    OPERATION(OnPurchasePressed);
    OPERATION(DisplayAdvertDialog);
}

void UIDialog_PatrolRescan::SetCurrency(ECurrencyType type, int amount) {
    m_currencyLabel->SetText(GameText::Format("STR_RESCAN_NOW_BTN", GameText::GetCurrencyString(type, amount)));
}

void UIDialog_PatrolRescan::Open() {
    ZRUIDialogBase::Open();
    m_videoAdButton->SetText(GameText::Format("STR_RESCAN_NOW_BTN", ""));
    RefreshAdButton();
    // Whether a video is available is looked up only here, on opening; the per-frame refresh
    // covers just the allowance and its timer.
    m_videoAdButton->Object().SetActive(ZRAdvertisingRewardedVideo::IsVideoAdvertAvailable());
}

void UIDialog_PatrolRescan::OnFrame(float) {
    if (m_open) RefreshAdButton();
}

void UIDialog_PatrolRescan::RefreshAdButton() {
    const bool isFree = patrol_rescan::Allowances().IsFreePatrolAvailable();
    m_videoAdButton->SetAdActive(isFree);
    if (!isFree) m_videoAdButton->UpdateTimer(patrol_rescan::Allowances().GetFreePatrolsLeftTime());
}

void UIDialog_PatrolRescan::OnPurchasePressed() {
    // Closes first, so that the handler runs after this dialog has been told to close.
    Close();
    if (m_onPurchasePressed) m_onPurchasePressed();
}

void UIDialog_PatrolRescan::DisplayAdvertDialog() {
    WatchAdForFreePatrol();
    Close();
}

// DisplayAdvertDialog closes the dialog right after this call, so the result may arrive when it is
// no longer open. The callback therefore holds a Ref and tests it before use.
void UIDialog_PatrolRescan::WatchAdForFreePatrol() {
    patrol_rescan::kAdvert.ShowVideo(
        [dialog = Ref(this)](bool isAllowReward) {
            if (dialog) dialog->FinishedWatchingAd(isAllowReward);
        },
        ClosedVideoAd);
}

void UIDialog_PatrolRescan::FinishedWatchingAd(bool isAllowReward) {
    if (isAllowReward) {
        if (m_onVideoAdWatched) m_onVideoAdWatched();
        // Counted only for a rewarded video, and before the save is requested, so that the used
        // allowance is part of what gets saved.
        patrol_rescan::Allowances().IncrementUsedFreePatrolsCounter();
        GameData::GetInstance().RequestSaveGame();
        UIDialog_AdReward::Announce(
            GameText::Format("STR_WATCH_VIDEO_COMPLETION_PATROL", AdvertisingData::Get().RestoreIntegrityPercentage));
    }
    // Reached with or without a reward, so that a video without one is recorded too.
    patrol_rescan::kAdvert.RecordFinished(isAllowReward);
}

void UIDialog_PatrolRescan::ClosedVideoAd() { patrol_rescan::kAdvert.RecordClosed(); }

void UIDialog_PatrolRescan::CanceledWatchindAd() {
    ZRUIDialogManager::QueueDialog(this, ZRUIDialogManager::BackgroundMode::Blur, 0);
}
