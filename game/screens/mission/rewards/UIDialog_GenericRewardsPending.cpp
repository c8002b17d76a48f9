#include "game/screens/mission/rewards/UIDialog_GenericRewardsPending.h"

#include <utility>

#include "engine/canvas/Sprite.h"
#include "engine/data/Fields.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/liveops/events/ServerRewardSubDialogPanel.h"
#include "game/screens/knight/loot/UIScreen_OpenSalvage.h"
#include "game/services/purchases/ZRStoreManager.h"
#include "game/ui/screens/ZRUIScreenManager.h"

void UIDialog_GenericRewardsPending::Describe(Fields<UIDialog_GenericRewardsPending>& f) {
    f.Base<ZRUIDialogBase>();
    FIELD(m_serverRewardSubDialogPanel).Required();
    OPERATION(OnPressedAcceptReward);
}

void UIDialog_GenericRewardsPending::SetUp(RewardList rewards, std::string_view messageID,
                                           std::shared_ptr<Sprite> image) {
    m_rewardInstanceList = std::move(rewards);
    const std::string message = GameText::Format(messageID, m_rewardInstanceList.size());
    m_serverRewardSubDialogPanel->Setup({.rewards = m_rewardInstanceList,
                                         .reason = GameText::Get("STR_GENERIC_REWARD_HEADER"),
                                         .extraLines = {GameText::ReplaceTokens(message)},
                                         .image = std::move(image)});
}

void UIDialog_GenericRewardsPending::OnPressedAcceptReward() {
    const RewardList accepted = std::exchange(m_rewardInstanceList, {});
    for (const RewardPtr& reward : accepted) reward->Award(ItemCrateType::Bonus);
    GameData& data = GameData::GetInstance();
    data.SaveGameNow();
    // Only what is in the saved game is struck off for good: if the game ends before that, the set is offered again.
    const bool struck = !accepted.empty() && std::erase(ZRStoreManager::GetInstance().PendingLocalRewards(),
                                                        accepted.front()->GetRewardSetID()) > 0;
    if (struck && !data.IsSaveRequested()) ZRStoreManager::GetInstance().SaveRewardsData();
    Close();
    UIScreen_OpenSalvage::EnterSalvageScreen(ZRUIScreenManager::HOME_SCREEN_ID);
}
