#include <fmt/format.h>

#include "engine/core/Time.h"
#include "engine/session/Session.h"
#include "engine/session/SessionTable.h"
#include "game/combat/AttackableObjectManager.h"
#include "game/enemies/large/AttackableLargeEnemy.h"
#include "game/mission/host/Game.h"
#include "game/player/Player.h"
#include "game/player/melee/MeleePlayer.h"

namespace melee_session_lines {

const MeleePlayer* RunningDuel() {
    const Player* walker = Game::GetWalker();
    return walker && walker->GetMeleeOpponent() ? walker->GetMeleePlayer() : nullptr;
}

Finding IsOffered() {
    for (const AttackableObject* unit : AttackableObjectManager::GetAllObjects())
        if (const auto* large = unit->As<AttackableLargeEnemy>(); large && large->GetMeleeIndicator())
            return {true, unit->Object().Name() + " offers a duel"};
    return {false, "nobody offers a duel"};
}

// A tap that is made now arrives in the next frame.
Finding IsMomentNear(float seconds) {
    const MeleePlayer* duel = RunningDuel();
    if (!duel || duel->GetActionState() != MeleePlayer::EMeleeActionState::Active) return {false, "no timing bar runs"};
    const float left = duel->GetActionTimeOffset();
    return {left <= seconds + Time::UnscaledDelta(), fmt::format("the moment is {:.2f} s away", left)};
}

}  // namespace melee_session_lines

void RegisterMeleeSessionLines() {
    using namespace melee_session_lines;
    SessionTable::AddCheck("duel", [](Session&, const SessionArguments&) {
        return Finding{RunningDuel() != nullptr, RunningDuel() ? "a duel is running" : "no duel is running"};
    });
    SessionTable::AddCheck("duel offered", [](Session&, const SessionArguments&) { return IsOffered(); });
    SessionTable::AddCheck("duel moment #SECONDS",
                           [](Session&, const SessionArguments& a) { return IsMomentNear(a.Number(0)); });
}
