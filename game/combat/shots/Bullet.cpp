#include "game/combat/shots/Bullet.h"

#include <algorithm>

#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/scene/SceneObject.h"
#include "game/combat/AttackDef.h"
#include "game/combat/effects/Effects.h"
#include "game/combat/shots/BulletDef.h"
#include "game/combat/shots/Projectile.h"
#include "game/foundation/runtime/LayerHelper.h"
#include "game/player/Player.h"
#include "game/player/PlayerShield.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/cameras/CameraManager.h"
#include "game/shell/Global.h"

void Bullet::Launch(std::shared_ptr<BulletDef> def, Vec3 vFrom, Vec3 vAt, const AttackableObject& parent,
                    FactionType sourceFaction, int iNPCAttackID, bool bApplyDamageModifier) {
    *this = {};
    m_Def = std::move(def);
    m_vPos = m_vLastStepFrom = m_vFrom = vFrom;
    m_vDir = Math::Normalized(vAt - vFrom);
    m_range = m_Def->AttackDefiniton ? 0 : glm::distance(vFrom, vAt);
    m_iCollisionLayers = parent.Friendly ? LayerHelper::EnemyShotLayerMask() : LayerHelper::FriendlyAndEnemyShotMask();
    m_NPCAttackID = iNPCAttackID;
    m_iLevel = parent.GetLevel();
    m_sSourceUnitID = parent.UnitID;
    m_bApplyDamageModifier = bApplyDamageModifier;
    m_SourceFaction = sourceFaction;
}

bool Bullet::Update(float dt) {
    if (m_eState == EState::Dead) return true;
    // The last step once more, to catch what has come to meet it since.
    const Vec3 from = std::exchange(m_vLastStepFrom, m_vPos);
    m_vPos += m_vDir * (m_Def->Speed * dt);
    m_fDistTravelled += m_Def->Speed * dt;
    if (CheckForHit(from, m_vPos)) {
        m_eState = EState::Dead;
        return false;
    }

    m_fDespawnTimer += dt;
    m_fTimeOffScreen = CameraManager::IsInPicture({m_vPos}) ? 0 : m_fTimeOffScreen + dt;
    if (m_fTimeOffScreen > k_fTimeOffScreenThreshold || m_fDespawnTimer > k_fFlightTimeBeforeDespawn)
        m_eState = EState::Dead;
    if (const Camera* camera = Global::GetMainCamera()) Draw(camera->Object().Position());
    return false;
}

bool Bullet::CheckForHit(Vec3 vFrom, Vec3 vTo) {
    const AttackDef* attackDef = m_Def->AttackDefiniton.get();
    if (!attackDef) return glm::distance(m_vFrom, m_vPos) > m_range;
    const std::optional<RayHit> hit = Physics::RaycastBetween(vFrom, vTo, m_iCollisionLayers);
    if (!hit) return false;

    AttackableObject* unit = Projectile::GetAttackable(hit->collider->Object());
    EShieldHitResult answer = EShieldHitResult::Impacted;
    if (unit) {
        AttackInfo attack;
        attackDef->GetAttackInfo(attack, m_iLevel);
        attack.SetHit(*hit, m_vFrom);
        attack.NPCAttackID = m_NPCAttackID;
        attack.SourceUnitID = m_sSourceUnitID;
        attack.SourceFaction = m_SourceFaction;
        if (m_bApplyDamageModifier) attackDef->ApplyNPCDamageModifier(attack);

        if (PlayerShield* shield = Projectile::GetShield(unit)) answer = shield->TestForBlock(attack);
        if (answer == EShieldHitResult::PassedThrough) {
            m_iCollisionLayers = m_iCollisionLayers & ~LayerMask::Of(hit->collider->Object().Layer());
            return CheckForHit(vFrom, vTo);  // the walker may stand within the same step
        }
        if (answer != EShieldHitResult::Blocked) unit->OnAttacked(attack);
    }
    m_vPos = hit->point;
    if (answer == EShieldHitResult::Impacted) Effects::Spawn(m_Def->ImpactTemplate, vTo);
    if (unit && unit->As<Player>()) ZRAudio::Play("Player_Ricochet", m_vPos);
    return true;
}

void Bullet::Draw(Vec3 cameraPosition) const {
    const float length = std::min(m_Def->Length, m_fDistTravelled / 2);  // it grows out of the muzzle
    const float width = m_Def->Width;
    Mat4 matrix;
    if (m_Def->RenderType == BulletDefRenderType::Mesh) {
        matrix = Math::Compose(m_vPos, Math::LookRotation(m_vDir), {width, width, -length});
    } else {
        const Vec3 side = Math::Normalized(glm::cross(m_vDir, Math::Normalized(cameraPosition - m_vPos)));
        matrix = {Vec4(m_vDir * length, 0), Vec4(side * width, 0), Vec4(glm::cross(m_vDir, side), 0),
                  Vec4(m_vPos - m_vDir * (length / 2), 1)};
    }
    Graphics::Draw({.mesh = m_Def->RenderMesh.get(), .material = m_Def->RenderMtl.get(), .matrix = matrix});
}
