#pragma once

#include <string>

#include "engine/core/Signal.h"
#include "engine/scene/Component.h"

// Shows one reward.
class UIRewardView : public Component {
public:
    static void Describe(Fields<UIRewardView>& f);

    Signal<> RewardSetEvent;  // whenever it is given a reward to show
    std::string m_tooltipForLastDisplayedItem;
};
