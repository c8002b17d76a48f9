/*
 * Fills two displays for the daily rewards from what the caller hands over: one day, drawn as a
 * dot or a large tile, and a banner for the VIP's extra reward. Both modes of the tile share one
 * choice between a reward and a mystery, and the banner's three ways in differ just in the
 * arguments they pass to one common method. Nothing is remembered between calls except what the
 * labels, images and objects show, so each call has to bring reward and state again.
 */
#include "game/liveops/dailyrewards/DailyRewardTile.h"

#include <algorithm>

#include "engine/canvas/Image.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/runtime/tweeners/ZRTweenerExtended.h"
#include "game/foundation/text/GameText.h"
#include "game/screens/mission/rewards/UIRewardView.h"
#include "game/shell/widgets/UIIcons.h"

void DailyRewardTile::Describe(Fields<DailyRewardTile>& f) {
    f.Base<Component>();
    FIELD(SpecialBacking);
    FIELD(TodayBacking);
    FIELD(ClaimedOverlay);
    FIELD(DayTextParent);
    FIELD(NewRewardAnims);
    FIELD(DayText);
    FIELD(HeaderText);
    FIELD(DayTextColor_Today);
    FIELD(DayTextColor_Other);
    FIELD(RewardView).Required();
}

// Today lights the backing and Past lays on the overlay, while TodayClaimed does both and its day
// text falls back to the colour of the other days.
void DailyRewardTile::Display_DotMode(const RewardInstance* reward, TimeStates state, int day, bool special) {
    using enum TimeStates;
    Object().SetActive(true);
    SceneUtil::SetActive(DayTextParent, true);
    SceneUtil::SetActive(TodayBacking, state == Today || state == TodayClaimed);
    SceneUtil::SetActive(ClaimedOverlay, state == Past || state == TodayClaimed);
    if (DayText) {
        DayText->SetText(GameText::Format(STR_DAY_X_MIXED_CASE, day));
        DayText->SetColor(state == Today ? DayTextColor_Today : DayTextColor_Other);
    }
    ShowReward(reward);
    if (!SpecialBacking) return;
    SpecialBacking->Object().SetActive(special);
    // Tinted after ShowReward, as the colour is read from the view that has just been given the
    // reward. The image keeps its own alpha.
    SpecialBacking->SetColor(RewardView->GetRewardColour().WithAlpha(SpecialBacking->GetColor().a));
}

// Unlike a dot, a large tile loses its backing once it is claimed, and a past day gets neither
// backing nor overlay.
void DailyRewardTile::Display_TileMode(const RewardInstance* reward, TimeStates state, int day, bool skipAnimations) {
    using enum TimeStates;
    Object().SetActive(true);
    SceneUtil::SetActive(TodayBacking, state == Today);
    SceneUtil::SetActive(ClaimedOverlay, state == TodayClaimed);
    ShowDay(state, day);
    for (ZRTweenerExtended* anim : NewRewardAnims) {
        if (!anim) continue;
        // Only an unclaimed today plays these. Any other state skips them, so a tile reused for
        // another day does not go on with the last animation.
        if (state == Today && !skipAnimations)
            anim->RestartWithDelay(true);
        else
            anim->Skip();
    }
    if (HeaderText) {
        HeaderText->Object().SetActive(state == Today || state == TodayClaimed);
        HeaderText->SetText(GameText::Get("STR_DAILYREWARD_TODAYSREWARD"));
    }
    ShowReward(reward);
}

void DailyRewardTile::Hide() { Object().SetActive(false); }

// Past and Unset leave the label untouched, and today's tile hides it because HeaderText speaks
// for that day. Only NextMilestone uses the number; Future reads as tomorrow whatever the day.
void DailyRewardTile::ShowDay(TimeStates state, int day) {
    if (!DayText || !DayTextParent) return;
    switch (state) {
    case TimeStates::Unset:
    case TimeStates::Past: break;
    case TimeStates::Today:
    case TimeStates::TodayClaimed: DayTextParent->SetActive(false); break;
    case TimeStates::Future:
        DayTextParent->SetActive(true);
        DayText->SetText(GameText::Get("STR_DAILYREWARD_TOMORROW"));
        break;
    case TimeStates::NextMilestone:
        DayTextParent->SetActive(true);
        DayText->SetText(GameText::Format(STR_DAY_X_MIXED_CASE, day));
        break;
    }
}

void DailyRewardTile::ShowReward(const RewardInstance* reward) {
    if (reward)
        RewardView->ShowReward(reward);
    else
        RewardView->ShowMystery(GameText::Get(STR_CONNECT_REMINDER));
}

void DailyRewardVIPBanner::Describe(Fields<DailyRewardVIPBanner>& f) {
    f.Base<Component>();
    FIELD(m_text_1).Required();
    FIELD(m_text_2).Required();
    FIELD(m_rewardViewer).Required();
    FIELD(m_rewardParticles);
    FIELD(m_vipTooltip);
    FIELD(m_sheener);
    FIELD(m_normalSheenDelay);
    FIELD(m_loyaltyIcon).Required();
    FIELD(m_padlock).Required();
    FIELD(m_blackBar).Required();
}

void DailyRewardVIPBanner::ShowAsNotVIP(const RewardInstance* reward) { Show(reward, false, 1, STR_NOT_VIP_PART_2); }

void DailyRewardVIPBanner::ShowAsVIP(const RewardInstance* reward, int loyaltyLevel) {
    Show(reward, true, loyaltyLevel, STR_VIP_BONUS);
}

void DailyRewardVIPBanner::ShowTomorrowsVIPReward(const RewardInstance* reward, int loyaltyLevel) {
    Show(reward, true, loyaltyLevel, STR_TOMORROW_VIP_BONUS);
}

void DailyRewardVIPBanner::Show(const RewardInstance* reward, bool isVIP, int loyaltyLevel, std::string_view textID) {
    constexpr float kBarAlpha = 0.42f;
    constexpr float kBarAlphaLocked = 0.7f;
    constexpr float kNoSheen = 999999;  // seconds
    constexpr int kTopLevel = static_cast<int>(ELoyaltyLevels::Loyalty_4);
    // Without a reward the banner is switched off, though its parts are still set below.
    Object().SetActive(reward != nullptr);
    m_rewardViewer->ShowReward(reward);
    m_padlock->SetActive(!isVIP);
    SceneUtil::SetActive(m_rewardParticles, isVIP);
    if (m_vipTooltip) m_vipTooltip->SetEnabled(!isVIP);
    if (m_sheener) {
        // For a player who is no VIP the light is not stopped but put off by 999999 seconds, about
        // eleven and a half days. The restart lets the new delay count.
        m_sheener->delay = isVIP ? m_normalSheenDelay : kNoSheen;
        m_sheener->RestartWithDelay(true);
    }
    m_text_1->Object().SetActive(!isVIP);
    m_text_1->SetText(GameText::Get(STR_NOT_VIP_PART_1));
    m_text_2->SetText(GameText::Get(textID));
    // The level is held within the enum: -1 gives the icon of value 0, and 9 that of Loyalty_4.
    m_loyaltyIcon->SetSprite(
        UIIcons::GetInstance().GetLoyaltyIcon(static_cast<ELoyaltyLevels>(std::clamp(loyaltyLevel, 0, kTopLevel))));
    m_blackBar->SetColor(Color::Black().WithAlpha(isVIP ? kBarAlpha : kBarAlphaLocked));
}
