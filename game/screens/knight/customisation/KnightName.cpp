/*
 * Copies the knight's name from the player data into a label, on the first frame and at each later
 * Refresh. Without a label it does nothing and reports a width of 0.
 */
#include "game/screens/knight/customisation/KnightName.h"

#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"

void KnightName::Describe(Fields<KnightName>& f) {
    f.Base<Component>();
    FIELD(m_text);
}

void KnightName::Refresh() {
    if (m_text) m_text->SetPlainText(GameData::GetInstance().GetPlayerData().GetKnightName());
}

float KnightName::GetTextWidth() const { return m_text ? m_text->PreferredWidth() : 0; }
