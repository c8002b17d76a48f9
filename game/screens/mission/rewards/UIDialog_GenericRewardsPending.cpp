/*
 * Shows a list of rewards with a message and gives them out when the player accepts. SetUp has to
 * come first: it takes over the list and fills the panel. OnPressedAcceptReward empties the list,
 * awards what was in it, saves the game, closes the dialog and moves on to the salvage screen.
 */
#include "game/screens/mission/rewards/UIDialog_GenericRewardsPending.h"

#include <algorithm>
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
    // The count comes from the member, because the parameter has been moved from by now.
    const std::string message = GameText::Format(messageID, m_rewardInstanceList.size());
    m_serverRewardSubDialogPanel->Setup({.rewards = m_rewardInstanceList,
                                         .reason = GameText::Get("STR_GENERIC_REWARD_HEADER"),
                                         .extraLines = {GameText::ReplaceTokens(message)},
                                         .image = std::move(image)});
}

void UIDialog_GenericRewardsPending::OnPressedAcceptReward() {
    // Taking the list out first means that a second press finds nothing left to award.
    const RewardList accepted = std::exchange(m_rewardInstanceList, {});
    for (const RewardPtr& reward : accepted) reward->Award(ItemCrateType::Bonus);
    // The rewards and the note that they were given go into one save. Only then are they struck off the device's list.
    ZRStoreManager& store = ZRStoreManager::GetInstance();
    const bool struck = std::ranges::any_of(accepted, [&](const RewardPtr& reward) {
        return store.StrikeOffLocalReward(reward->GetRewardSetID());  // a cosmetic's set is another, to which it leads
    });
    GameData& data = GameData::GetInstance();
    data.SaveGameNow();
    // While a save is still requested the changed list is not written here, so the stored one
    // cannot run ahead of the saved game.
    if (struck && !data.IsSaveRequested()) store.SaveRewardsData();
    Close();
    UIScreen_OpenSalvage::EnterSalvageScreen(ZRUIScreenManager::HOME_SCREEN_ID);
}
