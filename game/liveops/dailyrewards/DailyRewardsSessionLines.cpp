/*
 * Gives session scripts one line that moves the player to a day of the calendar and one that
 * checks which day was claimed last.
 */
#include <fmt/format.h>

#include "engine/session/Session.h"
#include "engine/session/SessionTable.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/liveops/dailyrewards/DailyRewards.h"

namespace daily_rewards_lines {

void SetDay(Session&, const SessionArguments& line) {
    GameDataPlayer& player = GameData::GetInstance().GetPlayerData();
    // To stand at day 5, day 4 must be the last one claimed. Day 1 or less gives -1, as if nothing
    // had been claimed.
    const int lastClaimed = line.Int(0) > 1 ? line.Int(0) - 1 : -1;
    player.DR_SetLastRewardIndex_Reg(lastClaimed);
    player.DR_SetLastRewardIndex_VIP(lastClaimed);
    player.DR_SetNextQueryTimeInSeconds(-1);
    // Told last, once all three values are written.
    if (DailyRewards* rewards = DailyRewards::GetInstance()) rewards->OnLoadNewSaveGame();
}

// Looks at the regular reward only.
Finding CheckClaimed(Session&, const SessionArguments& line) {
    const int day = GameData::GetInstance().GetPlayerData().DR_GetLastRewardIndex_Reg();
    return {day == line.Int(0), fmt::format("the last day claimed is {}", day)};
}

}  // namespace daily_rewards_lines

void RegisterDailyRewardsSessionLines() {
    SessionTable::AddAction("set daily rewards to day #DAY", daily_rewards_lines::SetDay);
    SessionTable::AddCheck("daily reward claimed #DAY", daily_rewards_lines::CheckClaimed);
}
