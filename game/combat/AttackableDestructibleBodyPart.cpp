#include "game/combat/AttackableDestructibleBodyPart.h"

#include "engine/data/Fields.h"
#include "game/combat/AttackableObjectManager.h"
#include "game/combat/effects/Effects.h"
#include "game/enemies/BehaviourHandlerTurretAttack.h"
#include "game/enemies/large/SpecialAttackHandlers.h"

void AttackableDestructibleBodyPart::Describe(Fields<AttackableDestructibleBodyPart>& f) {
    f.Base<AttackableObject>();
    FIELD(m_destructibleSubTurret);
    FIELD(m_destructibleGenericWeapon);
    FIELD(m_explosion);
    FIELD(m_scaleToZeroWhenDestroyed);
    FIELD(m_initialTakeDammageValue);
    FIELD(m_destroyOnSpawn);
}

void AttackableDestructibleBodyPart::Initialize() {
    if (isInitialized) return;
    Init(false);
    isInitialized = true;
}

void AttackableDestructibleBodyPart::Renew() {
    EndLife();
    isInitialized = false;
    Initialize();
}

void AttackableDestructibleBodyPart::Init(bool /*forceReinitMaterials*/) {
    AttackableObject::Init(false);
    SetDestroyed(m_destroyOnSpawn);
    EnableDamage(m_initialTakeDammageValue);
}

void AttackableDestructibleBodyPart::SetDestroyed(bool destroyed) {
    m_isDestroyed = destroyed;
    if (m_scaleToZeroWhenDestroyed) {
        Object().SetLocalScale(Vec3(destroyed ? 0 : 1));
    } else {
        Object().SetActive(!destroyed);
    }
    if (destroyed) AttackableObjectManager::RemoveObject(*this);
    if (IsRunning()) OnEnabled();
}

void AttackableDestructibleBodyPart::OnEnabled() {
    if (!m_isDestroyed) AttackableObject::OnEnabled();
}

void AttackableDestructibleBodyPart::OnKilled(const AttackInfo* attack) {
    if (m_isDestroyed) return;
    AttackableObject::OnKilled(attack);
    if (m_destructibleSubTurret) {
        m_destructibleSubTurret->SetDestroyed(true);
    } else if (m_destructibleGenericWeapon) {
        m_destructibleGenericWeapon->FlagAsDestroyed();
    }
    SetDestroyed(true);
    Effects::Spawn(m_explosion, GetPosition());
    isInitialized = false;
}

void AttackableDestructibleBodyPart::OnLateFrame(float dt) {
    AttackableObject::OnLateFrame(dt);
    if (m_isDestroyed && m_scaleToZeroWhenDestroyed) Object().SetLocalScale({});  // or a clip would bring it back
}
