#pragma once

#include "engine/core/EnumNames.h"
#include "engine/scene/Component.h"
#include "game/gamedata/rewards/RewardInstance.h"

class TextLabel;
class UIRewardView;

// A row of the supply-run screen: a reward, and how rare it is or how many of it are left.
class UISupplyRunReward final : public Component {
public:
    enum class Mode { ShowRarity, ShowCount };
    friend ENUM_NAMES(Mode, ShowRarity, ShowCount);

    static void Describe(Fields<UISupplyRunReward>& f);

    void Setup(Mode displayMode, RewardPtr reward);
    void SetRewardChance(float chance);  // per cent
    void SetRewardCount(int count);
    void UpdateText();

    int GetID() const { return m_rewardID; }
    void SetID(int id) { m_rewardID = id; }
    UIRewardView* GetRewardView() const { return m_rewardView; }
    const RewardPtr& RewardInstance() const { return m_rewardInstance; }

private:
    Ref<TextLabel> m_text;
    Ref<UIRewardView> m_rewardView;

    int m_rewardID = 0;
    RewardPtr m_rewardInstance;
    Mode m_displayMode = Mode::ShowRarity;
    float m_chanceNumber = -1;  // per cent
    int m_count = 0;
};
