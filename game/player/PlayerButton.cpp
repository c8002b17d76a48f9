#include "game/player/PlayerButton.h"

#include "engine/canvas/UIRect.h"
#include "engine/data/Fields.h"
#include "game/screens/knight/customisation/KnightName.h"

void PlayerButton::Describe(Fields<PlayerButton>& f) {
    f.Base<Component>();
    FIELD(m_knightName);
    FIELD(m_playerLevelDisplay);
    OPERATION(Refresh);
}

void PlayerButton::Refresh() {
    constexpr float kMargins = 56;  // canvas units
    if (!m_knightName || !m_playerLevelDisplay) return;
    m_knightName->Refresh();
    UIRect::Of(Object()).SetSize(Axis::Horizontal,
                                 m_playerLevelDisplay->Width() + m_knightName->GetTextWidth() + kMargins);
}
