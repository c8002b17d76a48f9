#include "game/combat/scenery/SimpleAttackables.h"

#include <algorithm>

#include "engine/data/Fields.h"
#include "engine/scene/Layers.h"
#include "game/combat/effects/Effects.h"
#include "game/combat/shots/Projectile.h"
#include "game/enemies/BehaviourHandlerTurretAttack.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/presentation/cameras/CameraManager.h"

void AttackableStaticObject::Describe(Fields<AttackableStaticObject>& f) {
    f.Base<AttackableObject>();
    FIELD(m_ExplosionTemplate);
    FIELD(m_explosionTemplates);
    FIELD(m_explosionLocations);
}

void AttackableStaticObject::Init(bool /*forceReinitMaterials*/) {
    AttackableObject::Init(false);
    if (Friendly) SetLayerRecursively(Object(), Layers::Find("Hitbox - FriendlyVehicle").value_or(0));
    if (auto* turret = Object().Get<BehaviourHandlerTurretAttack>()) turret->SetEnabled(true);
}

void AttackableStaticObject::OnFirstFrame() {
    AttackableObject::OnFirstFrame();
    SetLevel(0);  // it may have been created before the mission was chosen
}

void AttackableStaticObject::OnKilled(const AttackInfo* attack) {
    AttackableObject::OnKilled(attack);
    MarkForDespawn();
    Effects::Spawn(m_ExplosionTemplate, GetPosition() + Math::kUp);
    for (size_t i = 0; i < std::min(m_explosionTemplates.size(), m_explosionLocations.size()); ++i)
        if (const SceneObject* place = m_explosionLocations[i])
            Effects::Spawn(m_explosionTemplates[i], place->Position(), place->Rotation());
    if (CameraManager* cameras = CameraManager::GetInstance()) cameras->TriggerWobble();
    DespawnNow();
}

void AttackablePlaceholderBox::Describe(Fields<AttackablePlaceholderBox>& f) {
    f.Base<AttackableObject>();
    FIELD(m_ExplosionTemplate);
}

void AttackablePlaceholderBox::OnAttacked(AttackInfo& attack) {
    if (IsDead()) return;
    m_fCurrentHP = 0;
    OnKilled(&attack);
}

void AttackablePlaceholderBox::OnKilled(const AttackInfo* attack) {
    Effects::Spawn(m_ExplosionTemplate, GetPosition() + Math::kUp);
    Effects::ShakeCamera();
    AttackableObject::OnKilled(attack);
    ZRPoolManager::ReturnToPool(Object());
}

void AttackableProjectile::Describe(Fields<AttackableProjectile>& f) { f.Base<AttackableObject>(); }

void AttackableProjectile::OnKilled(const AttackInfo* attack) {
    if (auto* projectile = Object().Get<Projectile>()) projectile->OnKilled(attack);
    DespawnNow();
}
