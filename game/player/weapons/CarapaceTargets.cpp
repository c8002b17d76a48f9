#include "game/player/weapons/CarapaceTargets.h"

#include "engine/scene/SceneObject.h"
#include "game/combat/AttackableObject.h"

namespace carapace_targets {

Vec3 PositionOf(const AttackableRef& target) {
    const AttackableObject* unit = UnitOf(target);
    return unit ? unit->GetPosition() : Vec3();
}

}  // namespace carapace_targets

Vec3 PlayerLockedTarget::GetPosition() const { return carapace_targets::PositionOf(m_AttackableRef); }

PlayerAttackBurstTarget::PlayerAttackBurstTarget(AttackableRef target, int numBursts)
    : AttackRef(std::move(target)), NumBursts(numBursts) {
    if (const AttackableObject* unit = UnitOf(AttackRef)) RefID = unit->Object().Name();
}

Vec3 PlayerAttackBurstTarget::GetPosition() const { return carapace_targets::PositionOf(AttackRef); }
