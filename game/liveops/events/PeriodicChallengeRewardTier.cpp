/*
 * Shows the rewards of one or more event tiers in a fixed set of reward views.
 * SetupRewardsFromChallenge clears the views, turns reward IDs into instances and places them
 * through the virtual SetupRewardView. The cycling variant overrides that one method to track
 * which views are filled, and OnFrame then shows them one at a time with an optional fade.
 */
#include "game/liveops/events/PeriodicChallengeRewardTier.h"

#include <algorithm>
#include <cmath>

#include "engine/canvas/CanvasGroup.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/online/facade/ServerRewardManager.h"
#include "game/screens/mission/rewards/UIRewardView.h"

void PeriodicChallengeRewardTier::Describe(Fields<PeriodicChallengeRewardTier>& f) {
    f.Base<Component>();
    FIELD(m_rewardViews);
}

void PeriodicChallengeRewardTier::SetupRewardsFromChallenge(const GameDataPeriodicChallengeBase& event, int tier) {
    SetupRewardsFromChallenge(event, std::span(&tier, 1));
}

void PeriodicChallengeRewardTier::SetupRewardsFromChallenge(const GameDataPeriodicChallengeBase& event,
                                                            std::span<const int> tiers) {
    // Clears before the data check, so an event without data shows no rewards. In the cycling
    // variant the virtual call also empties its list of filled views.
    for (int i = 0; i < std::ssize(m_rewardViews); ++i) SetupRewardView(i, nullptr, {});
    const PeriodicChallengeData* data = event.GetChallengeData();
    if (!data) return;
    const auto& rewards = data->m_ChallengeRewards.Rewards;
    for (const int tier : tiers) {
        if (tier < 0 || tier >= std::ssize(rewards)) {
            for (int i = 0; i < std::ssize(m_rewardViews); ++i) SetupRewardView(i, nullptr, {});
            continue;
        }
        for (int i = 0; i < std::ssize(rewards[tier]); ++i) {
            const RewardList won = ServerRewardManager::GetRewardInstanceForRewardID(rewards[tier][i], event.Seed());
            // Only the first instance of an ID is shown. View i belongs to reward i of each tier,
            // so with several tiers a later one replaces an earlier one in the same view.
            if (!won.empty()) SetupRewardView(i, won.front().get(), event.Seed());
        }
    }
}

void PeriodicChallengeRewardTier::SetupRewardView(int index, const RewardInstance* reward,
                                                  std::optional<int> itemSeed) {
    if (index < 0 || index >= std::ssize(m_rewardViews)) return;
    m_rewardViews[index]->Object().SetActive(reward != nullptr);
    if (reward) m_rewardViews[index]->ShowReward(reward, itemSeed);
}

// One after the other

void PeriodicChallengeRewardTierCycle::Describe(Fields<PeriodicChallengeRewardTierCycle>& f) {
    f.Base<PeriodicChallengeRewardTier>();
    FIELD(m_fTimeBeforeSwitchToNextElement);
    FIELD(m_fadeTime);
}

void PeriodicChallengeRewardTierCycle::OnCreated() {
    m_canvasGroup = Object().Get<CanvasGroup>();
    m_doFading = m_canvasGroup != nullptr;
}

void PeriodicChallengeRewardTierCycle::SetupRewardView(int index, const RewardInstance* reward,
                                                       std::optional<int> itemSeed) {
    if (index < 0 || index >= std::ssize(m_rewardViews)) return;
    PeriodicChallengeRewardTier::SetupRewardView(index, reward, itemSeed);
    // Removing the index first prevents duplicates when a view is set twice, and the sorted insert
    // keeps the cycle in layout order: adding 1 to {0, 2} gives {0, 1, 2}.
    std::erase(m_filledViews, static_cast<size_t>(index));
    if (reward) m_filledViews.insert(std::ranges::lower_bound(m_filledViews, static_cast<size_t>(index)), index);
    ShowOnly(0);
}

// Takes a position in the filled list, not a view index. With no filled views, position 0 is
// already past the end and every view is hidden.
void PeriodicChallengeRewardTierCycle::ShowOnly(size_t index) {
    m_indexSwitchElement = index;
    m_fTimerSwitchElement = 0;
    for (size_t i = 0; i < m_rewardViews.size(); ++i)
        m_rewardViews[i]->Object().SetActive(index < m_filledViews.size() && m_filledViews[index] == i);
}

void PeriodicChallengeRewardTierCycle::OnFrame(float dt) {
    if (m_filledViews.size() < 2) {  // a single one stays
        // The number of filled views may have dropped in the middle of a fade, so full opacity is
        // restored here.
        if (m_doFading) m_canvasGroup->SetAlpha(1);
        return;
    }
    m_fTimerSwitchElement += dt;
    const float half = m_fTimeBeforeSwitchToNextElement / 2;
    // Alpha rises and falls symmetrically around the middle of the interval. With 2.5 seconds and
    // a fade of 0.25, both 0.1 and 2.4 seconds give (1.25 - 1.15) / 0.25 = 0.4, and the middle is
    // clamped to 1.
    if (m_doFading && m_fadeTime > 0)
        m_canvasGroup->SetAlpha(Math::Clamp01((half - std::abs(m_fTimerSwitchElement - half)) / m_fadeTime));
    if (m_fTimerSwitchElement > m_fTimeBeforeSwitchToNextElement)
        ShowOnly((m_indexSwitchElement + 1) % m_filledViews.size());
}
