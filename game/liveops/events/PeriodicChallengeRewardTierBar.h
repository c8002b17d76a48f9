#pragma once

#include <vector>

#include "engine/scene/Component.h"
#include "game/gamedata/rewards/RewardInstance.h"
#include "game/liveops/events/PeriodicChallengeData.h"

class GameDataPeriodicChallengeBase;
class Image;
class ScrollArea;
class TextLabel;
class UIRect;
class UIRewardView;

// One tier of an event's ranks: its sign, its name, and who is in it.
class PeriodicChallengeRewardTierBarTier final : public Component {
public:
    static void Describe(Fields<PeriodicChallengeRewardTierBarTier>& f);

    void Init(int tierIdx, const PeriodicChallengeRewards& rewards, bool highlighted);
    void SetHighlighted(bool highlighted);

private:
    Ref<SceneObject> m_highlightRoot;
    Ref<Image> m_rankIcon;
    Ref<TextLabel> m_rankName, m_rankInfo;
    Ref<SceneObject> m_sheen;  // runs while the tier is the player's; may be none
};

// The same with what the tier wins.
class PeriodicChallengeRewardGridRow final : public Component {
public:
    static constexpr int c_amountOfRewardsColumns = 2;

    static void Describe(Fields<PeriodicChallengeRewardGridRow>& f);

    // `participation` is what taking part on a day brings; it may be empty.
    void Init(int tierIdx, const PeriodicChallengeRewards& rewards, const RewardList& tierRewards,
              const RewardList& participation, bool highlighted, int seed);
    PeriodicChallengeRewardTierBarTier* GetTierElement() const { return m_TierElement; }
    void SetHighlighted(bool highlighted);

private:
    Ref<PeriodicChallengeRewardTierBarTier> m_TierElement;
    std::vector<Ref<UIRewardView>> m_Rewards;
    Ref<TextLabel> m_rankName, m_rankInfo;  // may be none
    Ref<SceneObject> m_highlightRoot;       // may be none
};

// All tiers of an event, the best on top, with an arrow where the player stands among them. The first row is copied for
// each tier that the layout has no row for.
class PeriodicChallengeRewardTierBar final : public Component {
public:
    using RewardIDs = PeriodicChallengeRewards::RewardIDs;

    struct Standing {
        int tier;  // from 1
        int rank;  // from 1
        int totalRanked;
    };

    static void Describe(Fields<PeriodicChallengeRewardTierBar>& f);
    // From 0, the top of the best tier, to the number of tiers. -1 for whoever is in none.
    static float CalcRankArrowPos(const std::vector<float>& tiers, Standing player);
    static std::vector<RewardList> GetListOfListOfRewardInstances(const std::vector<RewardIDs>& rewardIDs, int seed);

    void Init(GameDataPeriodicChallengeBase& event, bool highlightAtOnce);
    void RefreshRankHighlights();

    void OnFrame(float dt) override;

private:
    static constexpr int c_framesToWaitBeforeUpdatingHighlights = 1;

    SceneObject* RowAt(size_t index) const;
    PeriodicChallengeRewardTierBarTier& SignAt(size_t index) const;
    void AddRow();
    void MeasureFirstRow(SceneObject& row);
    void HighlightPlayersTier();
    void ShowArrow();
    void ScrollToPlayer();

    std::vector<Ref<PeriodicChallengeRewardTierBarTier>> m_tiers;
    std::vector<Ref<PeriodicChallengeRewardGridRow>> m_rewardRows;
    bool m_hasRewardGrid = false;
    Ref<Image> m_rankArrowSprite;  // a sibling of the rows, hung from their upper edge; may be none
    bool m_arrowAvoidEdge = false;
    float DEV_fakeArrowPos = -1;
    Ref<SceneObject> m_SpecialRewardsHeader, m_SpecialTierHeader;  // for the rewards of taking part; may be none

    Ref<GameDataPeriodicChallengeBase> m_periodicChallenge;
    float m_rankArrowPos = -1;
    int m_highlightedTier = -1;  // from 1
    int m_numTiers = 1;
    float m_uiRowHeight = 10;  // canvas units, as is the next
    float m_arrowInsetFromTop = 0;
    Ref<UIRect> m_arrowRect;
    Ref<ScrollArea> m_scrollRect;
    int m_framesBeforeRefreshHighlights = 0;
};
