#pragma once

#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Curve.h"
#include "engine/scene/Component.h"
#include "game/gamedata/rewards/RewardInstance.h"
#include "game/liveops/events/PeriodicChallengeData.h"

class PeriodicChallengeRewardTier;
class TextLabel;

// Who is in one tier. The player's own pulses.
class PeriodicChallengeRankListItem final : public Component {
public:
    static void Describe(Fields<PeriodicChallengeRankListItem>& f);

    void SetTopXPercentText(const PeriodicChallengeRewards& rewards, int tier);
    void SetHighlighted(bool highlighted);

    void OnFrame(float dt) override;

private:
    void SetColour(Color colour);

    Ref<TextLabel> m_topXTitle;  // may be none
    Ref<TextLabel> m_topXPercentText;
    Curve m_highlightinFadeCurve;  // over one second: which of the two colours
    std::vector<Color> m_highlightingColors{Color::White(), Color::White()};

    bool m_highlighted = false;
    float m_highlightTimer = 0;
};

// An event's tiers and their rewards, in a few lines.
class PeriodicChallengeRankList final : public Component {
public:
    static void Describe(Fields<PeriodicChallengeRankList>& f);

    void RefreshRankTierData(int playersTier, const PeriodicChallengeRewards& rewards);  // from 1; less for none
    void RefreshRankTierRewards(const std::vector<RewardList>& rewardsPerTier, int seed);

private:
    std::vector<Ref<SceneObject>> rowItems;
    std::vector<Ref<PeriodicChallengeRankListItem>> rankItems;
    std::vector<Ref<PeriodicChallengeRewardTier>> rankRewardItems;
};
