/*
 * Lays out an event's tiers as rows, highlights the player's tier and points an arrow at the
 * player's standing. It has two layouts, plain signs or grid rows that also hold rewards, and
 * RowAt and SignAt hide the difference from the rest of the bar. Init has to come first: it stores
 * the event, measures the first row, and fills or copies rows. OnFrame then keeps comparing the
 * event's rank data with the last tier and arrow position, and a change updates the highlight, the
 * arrow and the scroll position.
 */
#include "game/liveops/events/PeriodicChallengeRewardTierBar.h"

#include <algorithm>

#include "engine/canvas/Image.h"
#include "engine/canvas/UIRect.h"
#include "engine/data/Fields.h"
#include "engine/math/Math.h"
#include "engine/text/TextLabel.h"
#include "engine/widgets/ScrollArea.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/online/facade/ServerRewardManager.h"
#include "game/screens/mission/rewards/UIRewardView.h"
#include "game/shell/widgets/UIIcons.h"

namespace reward_tiers {

using Event = GameDataPeriodicChallengeBase;

// Indexes here start at 0, but the rank string is requested by tier number, so index 0 asks for
// tier 1.
std::string ShortRankName(const PeriodicChallengeRewards& rewards, int tierIdx) {
    return Event::GetRankString(Event::RankStringType::Short, rewards.Context, tierIdx + 1);
}

UIIcons::Icon RankIcon(PeriodicChallengeContext context, int tierIdx) {
    const UIIcons& icons = UIIcons::GetInstance();
    if (context == PeriodicChallengeContext::Multiplayer) return icons.GetMultiplayerRankIcon(tierIdx);
    // Tiers beyond the available icons share the last one: with 5 icons, index 7 uses icon 4.
    return icons.GetChallengeRankIcon(std::min(tierIdx, icons.GetNumChallengeRanks() - 1));
}

const RewardInstance* At(const RewardList& rewards, size_t index) {
    return index < rewards.size() ? rewards[index].get() : nullptr;
}

}  // namespace reward_tiers

// A tier

void PeriodicChallengeRewardTierBarTier::Describe(Fields<PeriodicChallengeRewardTierBarTier>& f) {
    f.Base<Component>();
    FIELD(m_highlightRoot);
    FIELD(m_rankIcon).Required();
    FIELD(m_rankName).Required();
    FIELD(m_rankInfo).Required();
    FIELD(m_sheen);
}

void PeriodicChallengeRewardTierBarTier::Init(int tierIdx, const PeriodicChallengeRewards& rewards, bool highlighted) {
    m_rankIcon->SetSprite(reward_tiers::RankIcon(rewards.Context, tierIdx));
    m_rankInfo->SetText(rewards.GetTopPlayersString(PeriodicChallengeRewards::StringType::TopX, tierIdx));
    m_rankName->SetText(reward_tiers::ShortRankName(rewards, tierIdx));
    SetHighlighted(highlighted);
}

void PeriodicChallengeRewardTierBarTier::SetHighlighted(bool highlighted) {
    SceneUtil::SetActive(m_highlightRoot, highlighted);
    SceneUtil::SetActive(m_sheen, highlighted);
}

// A tier with its rewards

void PeriodicChallengeRewardGridRow::Describe(Fields<PeriodicChallengeRewardGridRow>& f) {
    f.Base<Component>();
    FIELD(m_TierElement).Required();
    FIELD(m_Rewards);
    FIELD(m_rankName);
    FIELD(m_rankInfo);
    FIELD(m_highlightRoot);
}

void PeriodicChallengeRewardGridRow::Init(int tierIdx, const PeriodicChallengeRewards& rewards,
                                          const RewardList& tierRewards, const RewardList& participation,
                                          bool highlighted, int seed) {
    using reward_tiers::At;
    if (m_rankInfo)
        m_rankInfo->SetText(rewards.GetTopPlayersString(PeriodicChallengeRewards::StringType::TopXPlayers, tierIdx));
    if (m_rankName) m_rankName->SetText(reward_tiers::ShortRankName(rewards, tierIdx));
    SetHighlighted(highlighted);

    const bool dailyFirst = !participation.empty();
    // A participation reward takes the first column and pushes the tier's own rewards along. With
    // participation {P} and tier rewards {A, B} the row shows P and A; without participation it
    // shows A and B. Further rewards are not shown, and a null entry hides its view.
    const std::array<const RewardInstance*, c_amountOfRewardsColumns> shown = {
        dailyFirst ? participation.front().get() : At(tierRewards, 0), At(tierRewards, dailyFirst ? 0 : 1)};
    for (size_t i = 0; i < m_Rewards.size() && i < shown.size(); ++i) {
        m_Rewards[i]->Object().SetActive(shown[i] != nullptr);
        if (shown[i]) m_Rewards[i]->ShowReward(shown[i], seed);
    }
}

void PeriodicChallengeRewardGridRow::SetHighlighted(bool highlighted) {
    SceneUtil::SetActive(m_highlightRoot, highlighted);
}

// All of them

void PeriodicChallengeRewardTierBar::Describe(Fields<PeriodicChallengeRewardTierBar>& f) {
    f.Base<Component>();
    FIELD(m_tiers);
    FIELD(m_rewardRows);
    FIELD(m_hasRewardGrid);
    FIELD(m_rankArrowSprite);
    FIELD(m_arrowAvoidEdge);
    FIELD(DEV_fakeArrowPos);
    FIELD(m_SpecialRewardsHeader);
    FIELD(m_SpecialTierHeader);
}

// Flattens all instances of a tier's IDs into one list, in ID order. A tier without rewards still
// gets an empty list, so that positions in the result remain tier indexes.
std::vector<RewardList> PeriodicChallengeRewardTierBar::GetListOfListOfRewardInstances(
    const std::vector<RewardIDs>& rewardIDs, int seed) {
    std::vector<RewardList> perTier;
    for (const RewardIDs& ids : rewardIDs) {
        RewardList& tier = perTier.emplace_back();
        for (const std::string& id : ids)
            for (RewardPtr& reward : ServerRewardManager::GetRewardInstanceForRewardID(id, seed))
                tier.push_back(std::move(reward));
    }
    return perTier;
}

void PeriodicChallengeRewardTierBar::Init(GameDataPeriodicChallengeBase& event, bool highlightAtOnce) {
    static const RewardList kNone;
    m_periodicChallenge = &event;
    m_scrollRect = Object().GetAbove<ScrollArea>();
    // With both values at -1, the first refresh sees a valid standing as a change, and so places
    // the arrow and scrolls even if the tier was already highlighted here.
    m_rankArrowPos = -1;
    m_highlightedTier = -1;
    // The grid needs a first row to measure and to copy. Without one the bar falls back to the
    // plain signs.
    if (m_hasRewardGrid && (m_rewardRows.empty() || !m_rewardRows.front())) m_hasRewardGrid = false;
    const PeriodicChallengeData* data = event.GetChallengeData();
    SceneObject* first = RowAt(0);
    if (!data || !first) return;
    MeasureFirstRow(*first);

    const PeriodicChallengeRewards& rewards = data->m_ChallengeRewards;
    std::vector<RewardList> tierRewards, participation;
    // Rewards are resolved for the grid only, so the plain layout also hides both special headers
    // just below.
    if (m_hasRewardGrid) {
        tierRewards = GetListOfListOfRewardInstances(rewards.Rewards, event.Seed());
        participation = GetListOfListOfRewardInstances(rewards.DailyParticipationRewards, event.Seed());
    }
    SceneUtil::SetActive(m_SpecialRewardsHeader, !participation.empty());
    SceneUtil::SetActive(m_SpecialTierHeader, !participation.empty());

    m_numTiers = static_cast<int>(rewards.Tiers.size());
    for (int i = 0; i < m_numTiers; ++i) {
        // Tiers are visited in order, so one appended copy is enough to supply row i.
        if (!RowAt(i)) AddRow();
        const bool highlighted = highlightAtOnce && event.GetLBRankTier() == i + 1;
        if (highlighted) m_highlightedTier = i + 1;
        const size_t tier = i;
        if (m_hasRewardGrid)
            m_rewardRows[i]->Init(i, rewards, tier < tierRewards.size() ? tierRewards[tier] : kNone,
                                  tier < participation.size() ? participation[tier] : kNone, highlighted, event.Seed());
        SignAt(i).Init(i, rewards, highlighted);
        RowAt(i)->SetActive(true);
    }
    for (size_t i = m_numTiers; RowAt(i); ++i) RowAt(i)->SetActive(false);  // of an event with more tiers
    // With a count of 1, the first OnFrame only counts down and the second does the first refresh.
    m_framesBeforeRefreshHighlights = c_framesToWaitBeforeUpdatingHighlights;
    m_arrowRect = m_rankArrowSprite ? &UIRect::Of(m_rankArrowSprite->Object()) : nullptr;
    ShowArrow();
}

// Null marks the end of the rows; the loops over rows and the copying in Init depend on it.
SceneObject* PeriodicChallengeRewardTierBar::RowAt(size_t index) const {
    if (m_hasRewardGrid) return index < m_rewardRows.size() ? &m_rewardRows[index]->Object() : nullptr;
    return index < m_tiers.size() && m_tiers[index] ? &m_tiers[index]->Object() : nullptr;
}

PeriodicChallengeRewardTierBarTier& PeriodicChallengeRewardTierBar::SignAt(size_t index) const {
    return m_hasRewardGrid ? *m_rewardRows[index]->GetTierElement() : *m_tiers[index];
}

// The copy goes directly after the last row under the same parent, which keeps sibling order equal
// to tier order. It starts with the first row's content, so Init must fill it afterwards. The list
// must not be empty.
void PeriodicChallengeRewardTierBar::AddRow() {
    const auto copyOfFirst = [](auto& rows) {
        const SceneObject& last = rows.back()->Object();
        auto& row = CopyOf(*rows.front(), {.parent = last.Parent()});
        row.Object().SetSiblingIndex(last.SiblingIndex() + 1);
        rows.push_back(&row);
    };
    m_hasRewardGrid ? copyOfFirst(m_rewardRows) : copyOfFirst(m_tiers);
}

void PeriodicChallengeRewardTierBar::MeasureFirstRow(SceneObject& row) {
    const UIRect& rect = UIRect::Of(row);
    m_uiRowHeight = rect.Height();
    // Distance from the row's anchor line down to its upper edge, positive downwards. An anchored
    // y of -30 with a local top of 10 gives 20.
    m_arrowInsetFromTop = -(rect.AnchoredPosition().y + rect.LocalRect().Max().y);
}

void PeriodicChallengeRewardTierBar::OnFrame(float) {
    if (m_framesBeforeRefreshHighlights > 0)
        --m_framesBeforeRefreshHighlights;
    else
        RefreshRankHighlights();
}

// The whole part of the result is the number of tiers above the player, and the fraction is how
// far down the own tier they stand. With 101 ranked and limits {-11, 50}, tier 1 ends at (11 - 1)
// / 100 = 10 per cent and tier 2 at 50. Rank 31 in tier 2 stands at 30 per cent, so it gives 1 +
// (30 - 10) / (50 - 10) = 1.5.
float PeriodicChallengeRewardTierBar::CalcRankArrowPos(const std::vector<float>& tiers, Standing player) {
    constexpr float kAll = 100;  // per cent
    const auto [tier, rank, totalRanked] = player;
    if (tier < 1 || tier > std::ssize(tiers)) return -1;
    // A lone player goes to the top; this also keeps the divisor below from being zero.
    if (totalRanked <= 1) return 0;

    const float others = static_cast<float>(totalRanked - 1);
    const auto bound = [&](int number) {
        if (number == 0) return 0.f;
        // A negative limit is a number of places and is converted to per cent; others are per cent
        // already.
        const float limit = tiers[number - 1];
        return limit < 0 ? (-limit - 1) / others * kAll : limit;
    };
    const float upper = bound(tier - 1), lower = bound(tier);
    const float standing = static_cast<float>(rank - 1) / others * kAll;
    // The clamp keeps the arrow inside the reported tier even when rank and limits disagree. A
    // tier with no width puts it at the tier's upper edge.
    const float within = lower > upper ? Math::Clamp01((standing - upper) / (lower - upper)) : 0;
    return within + static_cast<float>(tier - 1);
}

void PeriodicChallengeRewardTierBar::RefreshRankHighlights() {
    if (!m_periodicChallenge) return;
    const int tier = m_periodicChallenge->GetLBRankTier();
    // The new tier is stored before the calls below, since highlighting and scrolling read it from
    // the member.
    const bool tierChanged = std::exchange(m_highlightedTier, tier) != tier;
    const float position =
        CalcRankArrowPos(m_periodicChallenge->GetAllRankPercentages(),
                         {tier, m_periodicChallenge->GetPlayerRank(), m_periodicChallenge->GetTotalRanked()});
    const bool moved = std::exchange(m_rankArrowPos, position) != position;
    if (tierChanged) HighlightPlayersTier();
    // Leaving here while nothing changes avoids setting the scroll position again on every frame.
    if (!moved && !tierChanged) return;
    ShowArrow();
    ScrollToPlayer();
}

void PeriodicChallengeRewardTierBar::HighlightPlayersTier() {
    for (int i = 0; i < m_numTiers && RowAt(i); ++i) {
        const bool isPlayers = i + 1 == m_highlightedTier;
        if (m_hasRewardGrid) m_rewardRows[i]->SetHighlighted(isPlayers);
        SignAt(i).SetHighlighted(isPlayers);
    }
}

void PeriodicChallengeRewardTierBar::ShowArrow() {
    if (!m_arrowRect) return;
    m_arrowRect->Object().SetActive(m_rankArrowPos >= 0);
    if (m_rankArrowPos < 0) return;
    // The override applies only while the player has a valid standing, because a negative position
    // has already returned.
    const float position = DEV_fakeArrowPos != -1 ? DEV_fakeArrowPos : m_rankArrowPos;
    const float margin = m_arrowAvoidEdge ? m_arrowRect->Height() / 2 : 0;
    const float lowest = margin - m_uiRowHeight * static_cast<float>(m_numTiers);
    // Positions run downwards as negative y: with no inset and rows of 40, position 1.5 lands at
    // -60. Edge avoidance keeps half the arrow's height free at both ends. The inner min keeps the
    // lower bound from exceeding the upper one when the arrow is taller than the rows together, as
    // std::clamp requires.
    const float y = std::clamp(-m_arrowInsetFromTop - position * m_uiRowHeight, std::min(lowest, -margin), -margin);
    m_arrowRect->SetAnchoredPosition({m_arrowRect->AnchoredPosition().x, y});
}

// The best tier maps to 1 and the last to 0: tier 2 of 5 has a share of 0.25 and scrolls to 0.75.
// A tier below 1 would exceed 1 and is clamped to it.
void PeriodicChallengeRewardTierBar::ScrollToPlayer() {
    if (!m_scrollRect) return;
    const float share =
        m_numTiers > 1 ? static_cast<float>(m_highlightedTier - 1) / static_cast<float>(m_numTiers - 1) : 0.5f;
    m_scrollRect->SetVerticalPosition(Math::Clamp01(1 - share));
}
