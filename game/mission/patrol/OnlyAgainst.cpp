/*
 * Compares the plan's faction with m_faction once, on loading, so the plan must be drawn by then;
 * without a PatrolManager the object stays as it is.
 */
#include "game/mission/patrol/OnlyAgainst.h"

#include "engine/data/Fields.h"
#include "game/mission/patrol/PatrolManager.h"

void OnlyAgainst::Describe(Fields<OnlyAgainst>& f) {
    f.Base<Component>();
    FIELD(m_faction);
}

void OnlyAgainst::OnLoaded() {
    const PatrolManager* patrol = PatrolManager::GetInstance();
    if (patrol && patrol->GetPlan().faction != m_faction) Object().SetActive(false);
}
