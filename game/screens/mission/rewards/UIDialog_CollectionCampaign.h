#pragma once

#include <string>
#include <string_view>

#include "game/ui/dialogs/ZRUIDialogBase.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"

class Slider;
class TextLabel;
class ZRCollectableCampaign;
class ZRCollectableCounter;

// Shows how far a collection of tokens has come. Once it is complete it grants the livery, and offers to put it on.
class UIDialog_CollectionCampaign : public ZRUIDialogBase {
public:
    enum class DisplayModes {
        Introduction,
        Ongoing,
        ReadyToClaim_AllowGotoCustomisationScreen,
        ReadyToClaim_BlockGotoCustomisationScreen,  // over the home screen, which leads there by itself
    };

    static void Describe(Fields<UIDialog_CollectionCampaign>& f);
    static UIDialog_CollectionCampaign* FindListed(std::string_view name) {
        return ZRUIDialogManager::GetListedDialog<UIDialog_CollectionCampaign>(name);
    }

    // Nothing for a campaign that does not exist, or that has been rewarded.
    virtual void SetupAndQueueDialog(std::string_view campaignReference, std::string_view rewardUnlockID);
    void RefreshUI();
    void CompleteCampaignAndAwardItems();  // again and again without harm
    void CollectReward(bool goToCustomisation);

    void UI_OKPressed() { Close(); }
    void UI_GoToScreen(std::string_view screenName);
    void UI_CollectRewardPressed();
    void UI_CollectRewardPressed_NoCustomiseScreen();

    using ZRUIDialogBase::Open;
    void Open() override;
    void Close() override;

private:
    ZRCollectableCampaign* Campaign() const;
    bool IsReadyToClaim() const {
        return m_currentDisplayMode >= DisplayModes::ReadyToClaim_AllowGotoCustomisationScreen;
    }

    Ref<SceneObject> m_backButtonInfoPanel;
    Ref<SceneObject> m_supplyDropButton;  // may be none, as may the next
    Ref<SceneObject> m_backButtonRewardPanel;
    Ref<SceneObject> m_equipNowButton;
    Ref<ZRCollectableCounter> m_counter;
    Ref<SceneObject> m_instructionsRoot, m_congratsRoot;
    std::string m_congratsSound;
    Ref<TextLabel> m_instructionsText;
    std::string m_instructionsStringID;  // {0}: the tokens needed
    Ref<Slider> m_progressBar;           // may be none

    DisplayModes m_currentDisplayMode = DisplayModes::Introduction;
    std::string m_campaignReference;
    std::string m_rewardItemName;  // what it unlocks
};
