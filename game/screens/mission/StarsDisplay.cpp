/*
 * Writes the player's current star total into a label. Nothing here watches the total, so Refresh
 * must be called after it changes.
 */
#include "game/screens/mission/StarsDisplay.h"

#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameDataUnlocking.h"

void StarsDisplay::Describe(Fields<StarsDisplay>& f) {
    f.Base<Component>();
    FIELD(m_numberText).Required();
}

void StarsDisplay::Refresh() {
    m_numberText->SetText(GameText::Format("STR_FORMAT_INT", GameDataUnlocking::GetCurrentTotalStars()));
}
