#include "game/combat/shots/ProjectileBeam.h"

#include "engine/data/Fields.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/presentation/audio/ZRAudio.h"

void ProjectileBeam::Describe(Fields<ProjectileBeam>& f) {
    f.Base<Projectile>();
    FIELD(MainObject);
    FIELD(Renderers);
    FIELD(Speed);
    FIELD(MaxRange);
    FIELD(FadeSpeed);
    FIELD(ZRAudioID);
}

// One copy serves all its lives, since every launch writes what the last one left.
void ProjectileBeam::OnCreated() {
    if (Renderers.empty() || !Renderers.front() || !Renderers.front()->SharedMaterial()) return;
    m_MtlInst = Renderers.front()->SharedMaterial()->Copy();
    for (Renderer* renderer : Renderers)
        if (renderer) renderer->SetMaterial(m_MtlInst);
}

void ProjectileBeam::Launch(AttackableObject& parent, const Shot& shot) {
    Projectile::Launch(parent, shot);
    Begin(shot.vFrom, Math::Normalized(shot.vAt - shot.vFrom));
    UpdateBeam(shot.vFrom, shot.vFrom);
    m_bolt = {.head = shot.vFrom};
    SetVisible(true);
    Paint();
    ZRAudio::Play(ZRAudioID, shot.vFrom);
}

void ProjectileBeam::OnFrame(float dt) {
    if (m_flight.state == EState::Active) {
        Grow(dt);
    } else if (!Fade(m_bolt.intensity, FadeSpeed, dt)) {
        SetVisible(false);
        ZRPoolManager::ReturnToPool(Object());
    }
    Paint();
}

void ProjectileBeam::Grow(float dt) {
    const Vec3 next = m_bolt.head + m_flight.direction * (Speed * dt);
    const Vec3 from = std::exchange(m_flight.lastStepFrom, std::exchange(m_bolt.head, next));
    if (CheckForHit(from, next)) return;
    UpdateBeam(m_flight.from, next);
    if (glm::distance(m_flight.from, next) > MaxRange || m_flight.direction == Vec3()) Die();
}

void ProjectileBeam::UpdateBeam(Vec3 vFrom, Vec3 vTo) {
    const float length = glm::distance(vFrom, vTo);
    m_bolt.shaderControl.x = length;
    m_bolt.shaderControl.z = 2 * length;
    if (MainObject) MainObject->SetLocalScale({length, MainObject->LocalScale().y, MainObject->LocalScale().z});
}

void ProjectileBeam::SetVisible(bool enable) {
    if (MainObject) MainObject->SetActive(enable);
}

void ProjectileBeam::Paint() const {
    if (!m_MtlInst) return;
    m_MtlInst->SetMainColor(m_MtlInst->MainColor().WithAlpha(m_bolt.intensity));
    m_MtlInst->SetVector("_Control", m_bolt.shaderControl);
}
