/*
 * Fills the tooltip with the text for the reward it was given through SetRewardInstance.
 */
#include "game/screens/mission/rewards/UIRewardToolTip.h"

#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"

void UIRewardToolTip::Describe(Fields<UIRewardToolTip>& f) { f.Base<ZRUIToolTip>(); }

bool UIRewardToolTip::SetUpPositionAndText() {
    // Without a reward or a label the text stays unchanged, yet the result is still true.
    if (m_rewardInstance && m_text) m_text->SetText(GameText::GetTooltipRewardString(*m_rewardInstance));
    return true;
}
