/*
 * Implements small patrol components: one writes the player's medal count into a label when
 * Refresh is called, one switches its object off on the first frame, and one only holds authored
 * test values.
 */
#include "game/mission/patrol/PatrolWidgets.h"

#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameDataUnlocking.h"

void PatrolsDisplay::Describe(Fields<PatrolsDisplay>& f) {
    f.Base<Component>();
    FIELD(m_countText);
    OPERATION(Refresh);
}

void PatrolsDisplay::Refresh() {
    // Without a label, Refresh does nothing.
    if (m_countText) m_countText->SetText(GameText::Format("STR_FORMAT_INT", GameDataUnlocking::GetPatrolMedalCount()));
}

void PatrolDebugInfo::Describe(Fields<PatrolDebugInfo>& f) { f.Base<Component>(); }
void PatrolDebugInfo::OnFirstFrame() { Object().SetActive(false); }

void PatrolTester::Describe(Fields<PatrolTester>& f) {
    f.Base<Component>();
    FIELD(m_patrolGameTemplate);
    FIELD(m_testSection);
    FIELD(m_testFactionType);
    FIELD(m_testSeed);
}
