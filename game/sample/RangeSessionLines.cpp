/*
 * Gives session scripts their lines for the sample ranges: actions that point, set off effects and
 * show units, and checks on damage and decals. Registration ties each pattern to a function, which
 * reads its arguments by position and works on the range that is running. Actions report trouble
 * through Fail, while checks return a verdict with the value they found.
 */
#include <fmt/format.h>

#include "engine/render/Camera.h"
#include "engine/scene/Template.h"
#include "engine/session/MouseHand.h"
#include "engine/session/Session.h"
#include "engine/session/SessionTable.h"
#include "game/combat/AttackableObject.h"
#include "game/combat/effects/DecalManager.h"
#include "game/combat/effects/Effects.h"
#include "game/sample/CombatRange.h"
#include "game/sample/UnitRange.h"
#include "game/shell/Global.h"

namespace range_lines {
namespace {

// Null may mean that no range is running, that it has no target of this name, or that the target
// has no unit just now.
const AttackableObject* FindTarget(const std::string& name) {
    const CombatRange::Target* target =
        CombatRange::GetInstance() ? CombatRange::GetInstance()->FindTarget(name) : nullptr;
    return target ? target->unit.Get() : nullptr;
}

void AimAt(Session& session, const SessionArguments& arguments) {
    const AttackableObject* unit = FindTarget(arguments.Text(0));
    if (!unit) return session.Fail("the range has no such target");
    // The height defaults to 0.6 when the script leaves it out.
    const Vec3 point = unit->GetWorldTargetingCenterPos(arguments.Number(1, 0.6f));
    // Only the pointer moves. The range casts its own ray from there, so something standing in
    // front of the target is aimed at instead.
    MouseHand::Move(Vec2(Global::GetMainCamera()->WorldToScreen(point)));
}

void SetOff(Session& session, const SessionArguments& arguments) {
    const Vec3 place{arguments.Number(1), arguments.Number(2), arguments.Number(3)};
    if (!Effects::Spawn(Template::Find(arguments.Text(0)), place)) session.Fail("there is no such template");
}

void ShowUnit(Session& session, const SessionArguments& arguments) {
    UnitRange* range = UnitRange::GetInstance();
    if (!range || !range->Show(arguments.Text(0))) session.Fail("the range has no such lane");
}

Finding HasLost(Session&, const SessionArguments& arguments) {
    const AttackableObject* unit = FindTarget(arguments.Text(0));
    if (!unit) return {false, "the range has no such target"};
    const float lost = unit->GetInitialHP() - unit->GetHP();
    // Both bounds count: a unit down from 100 to 70 has lost 30 and passes for 20 to 30. The loss
    // is that of the present copy, so it starts from nothing once the target has come back.
    return {lost >= arguments.Number(1) && lost <= arguments.Number(2), fmt::format("it has lost {}", lost)};
}

Finding IsDestroyed(Session&, const SessionArguments& arguments) {
    const AttackableObject* unit = FindTarget(arguments.Text(0));
    if (!unit) return {false, "the range has no such target"};
    // Holds only between the unit's death and its return, as a new copy is alive again.
    return {unit->IsDead(), fmt::format("it has {} hit points", unit->GetHP())};
}

Finding HasMarks(Session&, const SessionArguments& arguments) {
    const int count = DecalManager::GetInstance() ? DecalManager::GetInstance()->CountDecals(arguments.Text(0)) : 0;
    // With no decal manager the count is 0, and without a number in the script one mark is enough.
    return {count >= arguments.Int(1, 1), fmt::format("there are {}", count)};
}

}  // namespace
}  // namespace range_lines

void RegisterRangeSessionLines() {
    using namespace range_lines;
    // The words in capitals are numbered from 0 in the order they stand, and the functions above
    // rely on it: NAME is 0 and HEIGHT is 1. Those in brackets may be left out and need a default
    // there.
    SessionTable::AddAction("point at target NAME [#HEIGHT]", AimAt);
    SessionTable::AddAction("set off EFFECT at #X #Y #Z", SetOff);
    SessionTable::AddAction("show unit NAME", ShowUnit);
    SessionTable::AddCheck("target NAME lost #LEAST to #MOST", HasLost);
    SessionTable::AddCheck("target NAME destroyed", IsDestroyed);
    SessionTable::AddCheck("decal TYPE [#AT_LEAST]", HasMarks);
}
