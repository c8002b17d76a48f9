#pragma once

#include <optional>
#include <span>
#include <vector>

#include "engine/scene/Component.h"

class CanvasGroup;
class GameDataPeriodicChallengeBase;
class RewardInstance;
class UIRewardView;

// What a tier of an event wins, side by side.
class PeriodicChallengeRewardTier : public Component {
public:
    static void Describe(Fields<PeriodicChallengeRewardTier>& f);

    // Tiers count from 0.
    virtual void SetupRewardsFromChallenge(const GameDataPeriodicChallengeBase& event, int tier);
    virtual void SetupRewardsFromChallenge(const GameDataPeriodicChallengeBase& event, std::span<const int> tiers);
    virtual void SetupRewardView(int index, const RewardInstance* reward,
                                 std::optional<int> itemSeed);  // none hides it

protected:
    std::vector<Ref<UIRewardView>> m_rewardViews;
};

// The same one after the other, for where there is room for one.
class PeriodicChallengeRewardTierCycle final : public PeriodicChallengeRewardTier {
public:
    static void Describe(Fields<PeriodicChallengeRewardTierCycle>& f);

    void SetupRewardView(int index, const RewardInstance* reward, std::optional<int> itemSeed) override;
    void OnCreated() override;
    void OnFrame(float dt) override;

private:
    void ShowOnly(size_t index);

    float m_fTimeBeforeSwitchToNextElement = 2.5f;  // seconds
    float m_fadeTime = 0.25f;                       // seconds

    std::vector<size_t> m_filledViews;  // those with a reward
    float m_fTimerSwitchElement = 0;
    size_t m_indexSwitchElement = 0;  // among the filled ones
    Ref<CanvasGroup> m_canvasGroup;
    bool m_doFading = false;
};
