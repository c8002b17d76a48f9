#include "game/online/server/ServerEvents.h"

#include <fmt/format.h>

#include <algorithm>

#include "game/foundation/data/Invariant.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/mission/patrol/PatrolPlan.h"
#include "game/online/server/GameServerData.h"

namespace server_events {

constexpr std::string_view kDateKey = "ddMMyyyy";

bool HasDates(const ServerEventDef& event) { return event.Partition == "date"; }

}  // namespace server_events

ServerOccurrence ServerOccurrence::Of(const ServerEventDef& event, int number) {
    const TimeSpan length = TimeSpan::FromDays(std::max(event.Days, 1));
    const DateTime start = GameServerData::GetInstance().FirstDay + TimeSpan::FromTicks(length.Ticks() * (number - 1));
    return {&event, number, start, start + length};
}

ServerOccurrence ServerOccurrence::At(const ServerEventDef& event, DateTime moment) {
    const int days = (moment - GameServerData::GetInstance().FirstDay).Days();
    return Of(event, std::max(days / std::max(event.Days, 1), 0) + 1);
}

std::optional<ServerOccurrence> ServerOccurrence::OfSeason(DateTime moment) {
    const ServerEventDef* event = GameServerData::GetInstance().FindEvent("Multiplayer");
    return event ? std::optional(At(*event, moment)) : std::nullopt;
}

std::optional<ServerOccurrence> ServerOccurrence::Find(std::string_view leaderboardID) {
    for (const ServerEventDef& event : GameServerData::GetInstance().Events) {
        const std::string stem = fmt::format("{}.{}.", event.Board, event.Partition);
        if (!leaderboardID.starts_with(stem)) continue;
        const std::string_view key = leaderboardID.substr(stem.size());
        if (server_events::HasDates(event)) {
            const auto day = DateTime::ParseExact(key, server_events::kDateKey);
            return day ? std::optional(At(event, *day)) : std::nullopt;
        }
        const std::optional<int> number = Invariant::ParseInt(key.substr(std::min(key.find('_') + 1, key.size())));
        return number && *number > 0 ? std::optional(Of(event, *number)) : std::nullopt;
    }
    return std::nullopt;
}

int ServerOccurrence::HighestLevel() {
    constexpr int kLevelsABracket = 5;
    return (GameData::GetInstance().GetPlayerData().GetCurrentLevel() / kLevelsABracket + 2) * kLevelsABracket;
}

std::string ServerOccurrence::Key() const {
    return server_events::HasDates(*event) ? start.ToString(server_events::kDateKey)
                                           : fmt::format("{}_{}", event->Letter, number);
}

std::string ServerOccurrence::LeaderboardID() const {
    return fmt::format("{}.{}.{}", event->Board, event->Partition, Key());
}

FactionType ServerOccurrence::EnemySide() const { return PatrolPlan::Draw(Seed(), {}, {.drawsFaction = true}).faction; }

const ServerEventSetup& ServerOccurrence::Setup() const {
    static const ServerEventSetup kNone;
    return event->Setups.empty() ? kNone : event->Setups[static_cast<size_t>(number - 1) % event->Setups.size()];
}
