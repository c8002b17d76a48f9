#include "game/online/calls/MultiplayerReplies.h"

#include "game/items/knight/KnightState.h"

void MultiplayerOpponentData::UpdateKnightState(std::shared_ptr<KnightState> state) {
    knightState = std::move(state);
    if (!knightState) return;
    KnightName = knightState->m_knightName;
    KnightLevel = knightState->m_level;
    WargearRating = knightState->CalcTotalGearScore();
}
