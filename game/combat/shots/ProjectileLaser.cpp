#include "game/combat/shots/ProjectileLaser.h"

#include "engine/data/Fields.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/presentation/audio/ZRAudio.h"

namespace {
constexpr float kLaserOvershoot = 0.1f;  // metres; its aim point lies on the very surface
}

void ProjectileLaser::Describe(Fields<ProjectileLaser>& f) {
    f.Base<Projectile>();
    FIELD(MainObject);
    FIELD(Renderers);
    FIELD(DefaultFloatValues);
    FIELD(ZRAudioID);
    FIELD(TunedFrameRate);
}

void ProjectileLaser::Launch(AttackableObject& parent, const Shot& shot) {
    const bool wasFiring = m_flight.state == EState::Active;
    Projectile::Launch(parent, shot);
    Begin(shot.vFrom, Math::Normalized(shot.vAt - shot.vFrom));
    m_vAt = shot.vAt;
    if (wasFiring) return;

    if (!m_defaultXScale) m_defaultXScale = MainObject ? MainObject->LocalScale().x : 0;
    SetVisible(true);
    UpdateBeam(shot.vFrom, shot.vAt);  // or it would begin at the length of its last life
    SetUpMaterials(glm::distance(shot.vFrom, shot.vAt));
    ZRAudio::Play(ZRAudioID, shot.vFrom);
}

void ProjectileLaser::SetUpMaterials(float length) const {
    const auto [speed1, speed2, metres1, metres2] = DefaultFloatValues;
    const auto repeats = [&](float metres) { return length > *m_defaultXScale && metres > 0 ? length / metres : 1; };
    for (Renderer* renderer : Renderers) {
        if (!renderer) continue;
        Material& material = renderer->OwnMaterial();
        material.SetFloat("_LayerSpeed1", length + speed1);
        material.SetFloat("_LayerSpeed2", speed2 - length);
        material.SetVector("_MainTex_ST", {repeats(metres1), 1, 0, 0});
        material.SetVector("_MainTex2_ST", {repeats(metres2), 1, 0, 0});
    }
}

void ProjectileLaser::OnFrame(float dt) {
    if (m_flight.state != EState::Active || dt == 0) return;  // no damage while the game stands still
    const float damage = m_flight.attack.Damage;
    if (TunedFrameRate > 0) m_flight.attack.Damage *= dt * TunedFrameRate;
    CheckForHit(m_flight.from, m_vAt + m_flight.direction * kLaserOvershoot);
    m_flight.attack.Damage = damage;
}

void ProjectileLaser::StopFiring() {
    Die();
    ZRPoolManager::ReturnToPool(Object());
}

void ProjectileLaser::SetVisible(bool enable) {
    if (MainObject) MainObject->SetActive(enable);
}

void ProjectileLaser::UpdateBeam(Vec3 vFrom, Vec3 vTo) {
    if (!MainObject) return;
    MainObject->SetLocalScale({glm::distance(vFrom, vTo), MainObject->LocalScale().y, MainObject->LocalScale().z});
}
