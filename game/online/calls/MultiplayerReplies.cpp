#include "game/online/calls/MultiplayerReplies.h"

#include "game/items/knight/KnightState.h"

void MultiplayerOpponentData::UpdateKnightState(std::shared_ptr<KnightState> state) {
    m_knightState = std::move(state);
    if (!m_knightState) return;
    KnightName = m_knightState->m_knightName;
    KnightLevel = m_knightState->m_level;
    WargearRating = m_knightState->CalcTotalGearScore();
}
