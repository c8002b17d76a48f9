#pragma once

#include "engine/scene/Component.h"

class RewardInstance;
class TextLabel;

// Puts a reward into words, beside the UIRewardView of a list's row.
class RewardItemListEntry final : public Component {
public:
    static void Describe(Fields<RewardItemListEntry>& f);

    void ShowReward(const RewardInstance& reward);

private:
    Ref<TextLabel> m_descriptionLabel;
};
