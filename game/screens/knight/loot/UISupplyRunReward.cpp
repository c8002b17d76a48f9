/*
 * Fills one reward row: Setup stores the reward and lays out the row, then the setters supply the
 * number to print. Setup leaves the text alone, so the setter that matches the mode has to follow
 * it.
 */
#include "game/screens/knight/loot/UISupplyRunReward.h"

#include <fmt/format.h>

#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/screens/mission/rewards/UIRewardView.h"

void UISupplyRunReward::Describe(Fields<UISupplyRunReward>& f) {
    f.Base<Component>();
    FIELD(m_text).Required();
    FIELD(m_rewardView).Required();
}

void UISupplyRunReward::Setup(Mode displayMode, RewardPtr reward) {
    m_displayMode = displayMode;
    m_rewardInstance = std::move(reward);

    std::optional<uint32_t> itemSeed;
    // A negative seed means none, so the view gets an empty optional; 0 still counts as a seed.
    if (m_rewardInstance && m_rewardInstance->RandomSeed() >= 0) itemSeed = m_rewardInstance->RandomSeed();
    m_rewardView->ShowReward(m_rewardInstance.get(), itemSeed);

    const bool countFollows = displayMode == Mode::ShowCount;
    // The first sibling puts the reward ahead of its count; the last puts it after the rarity
    // text.
    m_rewardView->Object().SetSiblingIndex(countFollows ? 0 : Object().ChildCount() - 1);
    m_text->SetAlign(countFollows ? TextAlign::Center : TextAlign::Left);
}

void UISupplyRunReward::SetRewardChance(float chance) {
    m_chanceNumber = chance;
    UpdateText();
}

void UISupplyRunReward::SetRewardCount(int count) {
    m_count = count;
    UpdateText();
}

void UISupplyRunReward::UpdateText() {
    switch (m_displayMode) {
    case Mode::ShowRarity: m_text->SetText(GameText::GetRarityString(m_chanceNumber)); break;
    case Mode::ShowCount: m_text->SetText(fmt::format("x{}", m_count)); break;
    }
}
