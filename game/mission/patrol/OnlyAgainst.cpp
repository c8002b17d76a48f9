#include "game/mission/patrol/OnlyAgainst.h"

#include "engine/data/Fields.h"
#include "game/mission/patrol/PatrolManager.h"

void OnlyAgainst::Describe(Fields<OnlyAgainst>& f) {
    f.Base<Component>();
    FIELD(m_faction);
}

void OnlyAgainst::OnLoaded() {
    if (PatrolManager::MissionFaction() != m_faction) Object().SetActive(false);
}
