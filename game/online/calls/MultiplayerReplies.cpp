#include "game/online/calls/MultiplayerReplies.h"

#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/GameDataMultiplayer.h"
#include "game/items/knight/KnightState.h"

void MultiplayerOpponentData::UpdateKnightState(std::shared_ptr<KnightState> state) {
    knightState = std::move(state);
    if (!knightState) return;
    KnightName = knightState->m_knightName;
    KnightLevel = knightState->m_level;
    WargearRating = knightState->CalcTotalGearScore();
}

void ValourCrateData::SetSeed(int seed) {
    const GameData& data = GameData::GetInstance();
    if (seed != data.GetPlayerData().GetLastValourCrateSeed())
        data.GetMultiplayerData().SetFlagNeedToResetValourCrate(true);
    rewardSeed = seed;
    data.GetPlayerData().SetLastValourCrateSeed(seed);
}
