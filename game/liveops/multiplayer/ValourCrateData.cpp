/*
 * Stores the chests' reward seed here and with the player, first flagging a reset if it differs
 * from the player's last one.
 */
#include "game/liveops/multiplayer/ValourCrateData.h"

#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/GameDataMultiplayer.h"

void ValourCrateData::SetSeed(int seed) {
    const GameData& data = GameData::GetInstance();
    if (seed != data.GetPlayerData().GetLastValourCrateSeed())
        data.GetMultiplayerData().SetFlagNeedToResetValourCrate(true);
    rewardSeed = seed;
    data.GetPlayerData().SetLastValourCrateSeed(seed);
}
