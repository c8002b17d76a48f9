/*
 * Shows an event's tiers as a short list, with the share of players in each tier and up to three
 * rewards. RefreshRankTierData decides which rows are visible and passes the highlight to the
 * player's own item, which then pulses between two colours in OnFrame. RefreshRankTierRewards
 * fills the reward views on its own and changes no row's visibility.
 */
#include "game/liveops/events/PeriodicChallengeRankList.h"

#include <algorithm>
#include <cmath>

#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/liveops/events/PeriodicChallengeRewardTier.h"

void PeriodicChallengeRankListItem::Describe(Fields<PeriodicChallengeRankListItem>& f) {
    f.Base<Component>();
    FIELD(m_topXTitle);
    FIELD(m_topXPercentText).Required();
    FIELD(m_highlightinFadeCurve);
    FIELD(m_highlightingColors);
}

void PeriodicChallengeRankListItem::SetTopXPercentText(const PeriodicChallengeRewards& rewards, int tier) {
    m_topXPercentText->SetText(rewards.GetTopPlayersString(PeriodicChallengeRewards::StringType::TopXPlayers, tier));
}

// Restarts the pulse and returns to the first colour, so an item that loses its highlight does not
// stay stuck halfway between the two.
void PeriodicChallengeRankListItem::SetHighlighted(bool highlighted) {
    m_highlighted = highlighted;
    m_highlightTimer = 0;
    if (!m_highlightingColors.empty()) SetColour(m_highlightingColors.front());
}

void PeriodicChallengeRankListItem::OnFrame(float dt) {
    if (!m_highlighted || m_highlightingColors.size() < 2) return;
    // Wraps at one second to stay within the curve's span: 0.9 plus a frame of 0.2 gives 0.1.
    m_highlightTimer = std::fmod(m_highlightTimer + dt, 1.f);
    SetColour(Math::Lerp(m_highlightingColors[0], m_highlightingColors[1],
                         m_highlightinFadeCurve.Evaluate(m_highlightTimer)));
}

void PeriodicChallengeRankListItem::SetColour(Color colour) {
    if (m_topXTitle) m_topXTitle->SetColor(colour);
    m_topXPercentText->SetColor(colour);
}

void PeriodicChallengeRankList::Describe(Fields<PeriodicChallengeRankList>& f) {
    f.Base<Component>();
    FIELD(rowItems);
    FIELD(rankItems);
    FIELD(rankRewardItems);
}

void PeriodicChallengeRankList::RefreshRankTierData(int playersTier, const PeriodicChallengeRewards& rewards) {
    // Bounds the loop below for both lists. With 5 items and 3 tiers, rows 3 and 4 are hidden.
    const size_t shown = std::min(rankItems.size(), rewards.Tiers.size());
    for (size_t i = 0; i < rowItems.size(); ++i) SceneUtil::SetActive(rowItems[i], i < shown);
    for (int i = 0; i < static_cast<int>(shown); ++i) {
        // The player's tier counts from 1 and the items from 0, so tier 3 lights item 2. Tier 0
        // compares with -1 and lights none.
        rankItems[i]->SetHighlighted(i == playersTier - 1);
        rankItems[i]->SetTopXPercentText(rewards, i);
    }
}

void PeriodicChallengeRankList::RefreshRankTierRewards(const std::vector<RewardList>& rewardsPerTier, int seed) {
    constexpr size_t kViewsOfARow = 3;
    for (size_t tier = 0; tier < std::min(rankRewardItems.size(), rewardsPerTier.size()); ++tier)
        for (size_t i = 0; i < kViewsOfARow; ++i)
            rankRewardItems[tier]->SetupRewardView(
                static_cast<int>(i), i < rewardsPerTier[tier].size() ? rewardsPerTier[tier][i].get() : nullptr, seed);
}
