#include "engine/session/Session.h"
#include "engine/session/SessionTable.h"
#include "game/foundation/data/Invariant.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/online/server/GameServer.h"
#include "game/online/server/GameServerNotice.h"

namespace game_server_lines {

GameServer& Server(Session& session) {
    if (!GameServer::GetInstance()) session.Fail("the game's own server is not running");
    return *GameServer::GetInstance();
}

SessionTable::Action Arrange(ServerFault::Kind kind) {
    return [kind](Session& session, const SessionArguments& arguments) {
        ServerFault fault{.call = arguments.Text(0), .kind = kind};
        if (kind == ServerFault::Kind::Slow)
            fault.seconds = arguments.Number(1);
        else if (arguments.Has(1))
            fault.text = arguments.Text(1);
        Server(session).Faults().Arrange(std::move(fault));
    };
}

// "+1d", "-2h", "+30m"
void MoveClock(Session& session, const SessionArguments& arguments) {
    const std::string& text = arguments.Text(0);
    const double hours = text.ends_with('d') ? 24 : text.ends_with('h') ? 1 : text.ends_with('m') ? 1 / 60. : 0;
    const std::optional<double> amount = Invariant::ParseDouble(text.substr(0, text.size() - 1));
    if (hours == 0 || !amount) session.Fail("a span is written as +1d, -2h or +30m");
    Server(session).MoveClock(TimeSpan::FromHours(*amount * hours));
}

void MeetPlayerAnew(Session& session, const SessionArguments&) {
    Server(session).SetWelcomed(false);
    GameServerNotice::MarkAsShown(false);
    GameData::GetInstance().GetPlayerData().SetLastSocialLoginType("None");
}

}  // namespace game_server_lines

void RegisterGameServerSessionLines() {
    using namespace game_server_lines;
    using Kind = ServerFault::Kind;
    SessionTable::AddAction("server slow CALL #SECONDS", Arrange(Kind::Slow));
    SessionTable::AddAction("server lose CALL", Arrange(Kind::Lost));
    SessionTable::AddAction("server answer CALL TEXT", Arrange(Kind::Garbled));
    SessionTable::AddAction("server refuse CALL CODE", Arrange(Kind::Refused));
    SessionTable::AddAction("server offline",
                            [](Session& session, const auto&) { Server(session).Faults().SetOffline(true); });
    SessionTable::AddAction("server online",
                            [](Session& session, const auto&) { Server(session).Faults().SetOffline(false); });
    SessionTable::AddAction("server clock SPAN", MoveClock);
    SessionTable::AddAction("server meets player", MeetPlayerAnew);
}
