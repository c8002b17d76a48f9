#include "game/screens/mission/rewards/UIDialog_CollectionCampaign.h"

#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "engine/widgets/Slider.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/UnlockDefs.h"
#include "game/liveops/guidance/ZRCollectableCounter.h"
#include "game/liveops/guidance/ZRCollectablesManager.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/shell/FrontEnd.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/screens/ZRUIScreenManager.h"

namespace collection_dialog {

bool IsLivery(std::string_view unlockID) { return unlockID.find("premiumlivery") != unlockID.npos; }

}  // namespace collection_dialog

void UIDialog_CollectionCampaign::Describe(Fields<UIDialog_CollectionCampaign>& f) {
    f.Base<ZRUIDialogBase>();
    FIELD(m_backButtonInfoPanel).Required();
    FIELD(m_supplyDropButton);
    FIELD(m_backButtonRewardPanel);
    FIELD(m_equipNowButton).Required();
    FIELD(m_counter).Required();
    FIELD(m_instructionsRoot).Required();
    FIELD(m_congratsRoot).Required();
    FIELD(m_congratsSound);
    FIELD(m_instructionsText).Required();
    FIELD(m_instructionsStringID).Required();
    FIELD(m_progressBar);
    OPERATION(UI_OKPressed);
    OPERATION(UI_GoToScreen);
    OPERATION(UI_CollectRewardPressed);
    OPERATION(UI_CollectRewardPressed_NoCustomiseScreen);
}

ZRCollectableCampaign* UIDialog_CollectionCampaign::Campaign() const {
    return ZRCollectablesManager::Instance().GetCollectionCampaign(m_campaignReference);
}

void UIDialog_CollectionCampaign::SetupAndQueueDialog(std::string_view campaignReference,
                                                      std::string_view rewardUnlockID) {
    using enum DisplayModes;
    const ZRCollectableCampaign* campaign = ZRCollectablesManager::Instance().GetCollectionCampaign(campaignReference);
    if (!campaign) return;
    m_campaignReference = campaignReference;
    m_rewardItemName = rewardUnlockID;
    if (campaign->Rewarded) {
        CompleteCampaignAndAwardItems();
        m_campaignReference.clear();
        m_rewardItemName.clear();
        return;
    }
    m_currentDisplayMode = Ongoing;
    if (campaign->IsComplete()) {
        CompleteCampaignAndAwardItems();
        const bool atHome =
            ZRUIScreenManager::GetInstance().GetCurrentScreenName() == ZRUIScreenManager::HOME_SCREEN_ID;
        m_currentDisplayMode =
            atHome ? ReadyToClaim_BlockGotoCustomisationScreen : ReadyToClaim_AllowGotoCustomisationScreen;
    }
    RefreshUI();
    ZRUIDialogManager::QueueDialog(this, ZRUIDialogManager::BackgroundMode::Blur, 0);
}

void UIDialog_CollectionCampaign::CompleteCampaignAndAwardItems() {
    GameData& data = GameData::GetInstance();
    if (ZRCollectableCampaign* campaign = Campaign()) campaign->Rewarded = true;
    data.GetUnlockDefs().GetUnlockDef(m_rewardItemName).MarkAsUnlocked();
    if (FrontEnd* frontEnd = FrontEnd::GetInstance(); frontEnd && collection_dialog::IsLivery(m_rewardItemName)) {
        frontEnd->LiveryUnlockedFlow = true;
        frontEnd->LiveryUnlockedName = m_rewardItemName;
    }
    data.RequestSaveGame();
}

void UIDialog_CollectionCampaign::RefreshUI() {
    const ZRCollectableCampaign* campaign = Campaign();
    if (!campaign) return;
    const bool claim = IsReadyToClaim();
    m_instructionsRoot->SetActive(!claim);
    m_congratsRoot->SetActive(claim);
    m_backButtonInfoPanel->SetActive(!claim);
    SceneUtil::SetActive(m_supplyDropButton, m_currentDisplayMode == DisplayModes::Ongoing);
    SceneUtil::SetActive(m_backButtonRewardPanel, claim);
    m_equipNowButton->SetActive(m_currentDisplayMode == DisplayModes::ReadyToClaim_AllowGotoCustomisationScreen);
    m_instructionsText->SetText(GameText::Format(m_instructionsStringID, campaign->TotalCollectables));
    m_counter->Setup(m_campaignReference, {}, false);
    if (m_progressBar) m_progressBar->SetValue(campaign->Progress());
}

void UIDialog_CollectionCampaign::Open() {
    if (IsReadyToClaim() && !m_congratsSound.empty()) ZRAudio::Play2D(m_congratsSound);
    ZRUIDialogBase::Open();
}

void UIDialog_CollectionCampaign::Close() {
    ZRUIDialogBase::Close();
    m_campaignReference.clear();
    m_rewardItemName.clear();
}

void UIDialog_CollectionCampaign::CollectReward(bool goToCustomisation) {
    CompleteCampaignAndAwardItems();
    if (goToCustomisation && collection_dialog::IsLivery(m_rewardItemName) &&
        m_currentDisplayMode == DisplayModes::ReadyToClaim_AllowGotoCustomisationScreen)
        UIActions::GoToScreen("Customise");
}

void UIDialog_CollectionCampaign::UI_GoToScreen(std::string_view screenName) {
    UIActions::GoToScreenWithInventoryLimitCheck(screenName);
    Close();
}

void UIDialog_CollectionCampaign::UI_CollectRewardPressed() {
    CollectReward(true);
    Close();
}

void UIDialog_CollectionCampaign::UI_CollectRewardPressed_NoCustomiseScreen() {
    CollectReward(false);
    Close();
}
