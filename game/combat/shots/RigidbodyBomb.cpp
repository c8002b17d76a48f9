#include "game/combat/shots/RigidbodyBomb.h"

#include "engine/data/Fields.h"
#include "game/combat/effects/Effects.h"
#include "game/combat/effects/ExplosionPooled.h"

void RigidbodyBomb::Describe(Fields<RigidbodyBomb>& f) {
    f.Base<Component>();
    FIELD(m_ExplosionTemplate);
    FIELD(m_AOEExplosionOnKilled);
    FIELD(m_iLevel);
}

void RigidbodyBomb::OnContact(const Contact& /*contact*/) {
    if (!m_ExplosionTemplate) return;
    SetEnabled(false);  // it may touch more before the frame ends
    Object().Destroy();

    const Vec3 position = Object().Position();
    const Vec3 heading = Math::Normalized(Math::ProjectOnPlane(Object().Forward(), Math::kUp));
    auto* explosion =
        Effects::Spawn(m_ExplosionTemplate, position, Math::LookRotation(heading))->Get<ExplosionPooled>();
    if (explosion && m_AOEExplosionOnKilled) explosion->ApplyBlastAOE(position, position, m_iLevel);
    Effects::ShakeCamera();
}
