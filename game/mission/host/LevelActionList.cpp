#include "game/mission/host/LevelActionList.h"

#include "game/mission/MixedListForms.h"

void LevelActionList::Describe(Fields<LevelActionList>& f) {
    f.Field("m_LevelActions", &LevelActionList::m_items).Unwrapped();
}

LevelActionList::Items& LevelActionList::GetLevelActions() { return m_items; }
void LevelActionList::OnBeforeSerialize() {}
