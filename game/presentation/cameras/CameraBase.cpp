/*
 * SetActive sets the goal and speed of a camera's weight, and UpdateBlendWeight moves it there
 * step by step.
 */
#include "game/presentation/cameras/CameraBase.h"

#include "engine/data/Fields.h"

void CameraState::MixIn(const CameraState& other, float share) {
    const float t = Math::SmoothStep(0, 1, share);
    vPos = Math::Lerp(vPos, other.vPos, t);
    qOrient = Math::Slerp(qOrient, other.qOrient, t);
    fFoV = Math::Lerp(fFoV, other.fFoV, t);
}

void CameraBase::Describe(Fields<CameraBase>& f) {
    f.Base<Component>();
    FIELD(m_CameraName);
}

void CameraBase::SetActive(bool bActive, float fBlendTime) {
    m_bActive = bActive;
    // A blend of 0.5 seconds moves the weight by 2 per second.
    m_fBlendSpeed = fBlendTime > 0 ? 1 / fBlendTime : 1;
    if (fBlendTime <= 0) m_fBlendWeight = bActive ? 1 : 0;
}

void CameraBase::UpdateBlendWeight(float fTimeStep) {
    m_fBlendWeight = Math::MoveTowards(m_fBlendWeight, m_bActive ? 1 : 0, m_fBlendSpeed * fTimeStep);
    // This ends IsJustActivated, so it has to come after the Process that relies on it.
    m_bWasActive = m_bActive;
}
