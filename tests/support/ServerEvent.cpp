#include "tests/support/ServerEvent.h"

#include <stdexcept>

#include "engine/session/Session.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/liveops/events/PeriodicChallengeData.h"
#include "game/online/server/GameServerData.h"
#include "game/online/server/ServerCall.h"
#include "game/online/server/ServerEvents.h"
#include "game/online/server/ServerState.h"
#include "game/online/transport/NData.h"
#include "game/shell/Global.h"
#include "tests/support/MissionWorld.h"

void BeginServerEvent(MissionWorld& mission, std::string_view id, int number) {
    const DateTime start = ServerOccurrence::Of(*GameServerData::GetInstance().FindEvent(id), number).start;
    ServerAccount account;
    const JsonValue reply = FindServerFunction("GetAllPeriodicChallenges")
                                ->run({.account = account, .now = start.AddHours(1), .attributes = JsonValue()});
    const auto event = std::make_shared<GameDataPeriodicChallengeBase>();
    const auto announcements = NData::Parse(reply.ToJson())->GetNDataList("AvailableChallenges");
    for (const NData& announced : announcements.value()) {
        const auto data = std::make_shared<PeriodicChallengeData>();
        data->Init(announced);
        if (data->m_challengeID != id) continue;
        event->Init(data);
        event->RefreshPeriodicChallengeData(data);
    }
    if (!GameData::GetInstance().BeginPeriodicChallenge(event)) throw std::runtime_error("the event does not begin");
    Session().LoadScene(Global::GetNextScene());
    mission.Deploy();
}
