/*
 * Registers the display's label, icon and canvas references for the scene; none is required, and
 * there are no operations.
 */
#include "game/screens/mission/rewards/UIItemRewardDisplay.h"

#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"

void UIItemRewardDisplay::Describe(Fields<UIItemRewardDisplay>& f) {
    f.Base<Component>();
    FIELD(m_canvasGroup);
    FIELD(m_nameLabel);
    FIELD(m_infoLabel);
    FIELD(m_icon);
    FIELD(m_iconFrame);
}
