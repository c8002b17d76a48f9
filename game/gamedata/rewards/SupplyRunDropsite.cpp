#include "game/gamedata/rewards/SupplyRunDropsite.h"

#include <cmath>

#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"

void SupplyRunDropsite::Describe(Fields<SupplyRunDropsite>& f) {
    f.Base<Component>();
    FIELD(m_ID);
    FIELD(m_locaterInner);
    FIELD(m_locaterOutter);
    FIELD(m_locationPivot);
    FIELD(m_launchPod);
    FIELD(m_launchPodEndDegree);
    FIELD(m_launchPodTime);
    FIELD(m_rotSpeed);
}

void SupplyRunDropsite::OnEnabled() {
    if (!m_launchPod) return;
    m_launchPodOriginalRot = m_launchPod->LocalRotation();
    if (m_launchPodTime > 0)
        m_launchPodSpeed = std::abs(m_launchPodEndDegree - m_launchPod->LocalEuler().z) / m_launchPodTime;
}

void SupplyRunDropsite::OnDisabled() {
    if (m_launchPod) m_launchPod->SetLocalRotation(m_launchPodOriginalRot);
}

void SupplyRunDropsite::OnFrame(float dt) {
    if (m_locaterInner) m_locaterInner->Turn(Math::AngleAxis(m_rotSpeed * dt, Math::kUp));
    if (m_locaterOutter) m_locaterOutter->Turn(Math::AngleAxis(-m_rotSpeed * dt, Math::kUp));
    if (m_launchPod) m_launchPod->Turn(Math::AngleAxis(-m_launchPodSpeed * dt, Math::kForward));
}
