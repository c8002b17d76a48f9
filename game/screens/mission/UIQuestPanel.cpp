#include "game/screens/mission/UIQuestPanel.h"

#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/runtime/SceneUtil.h"

void UIQuestPanel::Describe(Fields<UIQuestPanel>& f) {
    f.Base<Component>();
    FIELD(m_separator);
}

void UIQuestPanel::HideSeparator() { SceneUtil::SetActive(m_separator, false); }
