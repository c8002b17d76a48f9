#include "game/screens/mission/map/UIDialog_SpecialMission.h"

#include "engine/assets/Assets.h"
#include "engine/canvas/RawImage.h"
#include "engine/data/Fields.h"
#include "engine/render/Texture.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/rewards/RewardInstance.h"
#include "game/screens/mission/rewards/UIRewardView.h"
#include "game/ui/dialogs/ZRUIDialogDefinition.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/screens/UINavButton.h"

void UIDialog_SpecialMission::Describe(Fields<UIDialog_SpecialMission>& f) {
    f.Base<ZRUIDefaultDialog>();
    FIELD(m_missionTitle).Required();
    FIELD(m_missionDescription).Required();
    FIELD(m_missionPic).Required();
    FIELD(m_rewardView).Required();
    FIELD(m_rewardAvailableGroup).Required();
    FIELD(m_rewardUnavailableGroup).Required();
}

void UIDialog_SpecialMission::SetUp(const GameDataChallenge& challenge) {
    constexpr std::string_view kPicture = "SpecialMission_Overkill";
    m_message = nullptr;
    m_missionPic->SetTexture(Assets::Load<Texture>(kPicture));
    m_missionTitle->SetText(GameText::Get(challenge.GetLevel().GetName()));
    m_missionDescription->SetText(GameText::ReplaceTokens(GameText::Get(challenge.GetLevel().GetDescription())));

    const bool isPrizeLeft = challenge.GetBonusItemLootedCount() == 0;
    m_rewardView->Object().SetActive(isPrizeLeft);
    if (isPrizeLeft) m_rewardView->ShowReward(challenge.GetBonusItem().get());
    m_rewardAvailableGroup->SetActive(isPrizeLeft);
    m_rewardUnavailableGroup->SetActive(!isPrizeLeft);
    if (UINavButton* enter = m_buttonB ? m_buttonB->Get<UINavButton>() : nullptr) enter->SetHighlighted(isPrizeLeft);
}

void UIDialog_SpecialMission::Offer(const GameDataChallenge& challenge, ZRUIDialogDefinition& definition) {
    definition.SetDialog(this);
    SetUp(challenge);
    ZRUIDialogManager::QueueDialog(&definition, ZRUIDialogManager::BackgroundMode::Blur, 0);
}
