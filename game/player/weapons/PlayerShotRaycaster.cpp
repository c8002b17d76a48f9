#include "game/player/weapons/PlayerShotRaycaster.h"

#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/scene/SceneObject.h"
#include "game/combat/AttackDef.h"
#include "game/combat/AttackableObject.h"
#include "game/foundation/runtime/LayerHelper.h"

PlayerShotRaycaster::Shot PlayerShotRaycaster::FireShot(const AttackDef& definition, const Ray& ray, int level) {
    definition.GetAttackInfo(m_AttackInfo, level);
    const std::optional<RayHit> hit = Physics::Raycast(ray, kRange, LayerHelper::PlayerShotLayerMask());
    if (!hit) return {.end = ray.At(kRange)};

    m_AttackInfo.SetHit(*hit, ray.origin);
    return {hit->point, hit, AttackableObject::FindParentAttackable(&hit->collider->Object())};
}

void PlayerShotRaycaster::Damage(AttackableObject& target, float factor) {
    m_AttackInfo.SourceFaction = FactionType::Duskwarden;
    m_AttackInfo.Damage *= factor;
    target.OnAttacked(m_AttackInfo);
}
