#pragma once

#include <string_view>
#include <vector>

#include "engine/math/Color.h"
#include "engine/scene/Component.h"

class Image;
class RewardInstance;
class TextLabel;
class UIRewardView;
class ZRTweenerExtended;

// One day of the calendar of daily rewards: a dot in its row, or a large tile. Its parts may be missing.
class DailyRewardTile final : public Component {
public:
    static constexpr std::string_view STR_DAY_X_MIXED_CASE = "STR_DAY_X_MCASE";
    static constexpr std::string_view STR_CONNECT_REMINDER = "STR_DAILYREWARD_CONNECT_2";

    enum class TimeStates { Unset, Past, Today, TodayClaimed, Future, NextMilestone };

    static void Describe(Fields<DailyRewardTile>& f);

    // Without a reward it shows a mystery.
    void Display_DotMode(const RewardInstance* reward, TimeStates state, int day, bool special);
    void Display_TileMode(const RewardInstance* reward, TimeStates state, int day, bool skipAnimations);
    void Hide();

private:
    void ShowReward(const RewardInstance* reward);
    void ShowDay(TimeStates state, int day);

    Ref<Image> SpecialBacking;
    Ref<SceneObject> TodayBacking, ClaimedOverlay, DayTextParent;
    std::vector<Ref<ZRTweenerExtended>> NewRewardAnims;
    Ref<TextLabel> DayText, HeaderText;
    Color DayTextColor_Today = Color::White();
    Color DayTextColor_Other = Color::White();
    Ref<UIRewardView> RewardView;
};

// What a VIP receives on top, or what a player who is none would.
class DailyRewardVIPBanner final : public Component {
public:
    static constexpr std::string_view STR_NOT_VIP_PART_1 = "STR_DAILYREWARD_VIP_NONSPENDER_PT_1";
    static constexpr std::string_view STR_NOT_VIP_PART_2 = "STR_DAILYREWARD_VIP_NONSPENDER_PT_2";
    static constexpr std::string_view STR_VIP_BONUS = "STR_DAILYREWARD_VIP_SPENDER";
    static constexpr std::string_view STR_TOMORROW_VIP_BONUS = "STR_DAILYREWARD_VIP_SPENDER2";

    static void Describe(Fields<DailyRewardVIPBanner>& f);

    // Without a reward it is hidden.
    void ShowAsNotVIP(const RewardInstance* reward);
    void ShowAsVIP(const RewardInstance* reward, int loyaltyLevel);
    void ShowTomorrowsVIPReward(const RewardInstance* reward, int loyaltyLevel);

private:
    void Show(const RewardInstance* reward, bool isVIP, int loyaltyLevel, std::string_view textID);

    Ref<TextLabel> m_text_1, m_text_2;
    Ref<UIRewardView> m_rewardViewer;
    Ref<SceneObject> m_rewardParticles;  // may be none
    Ref<Component> m_vipTooltip;         // may be none
    Ref<ZRTweenerExtended> m_sheener;    // a light that runs over it; may be none
    Ref<Image> m_loyaltyIcon;
    Ref<SceneObject> m_padlock;
    Ref<Image> m_blackBar;
    float m_normalSheenDelay = 3;  // seconds between two lights
};
