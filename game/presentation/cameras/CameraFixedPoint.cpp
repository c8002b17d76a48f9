#include "game/presentation/cameras/CameraFixedPoint.h"

#include <algorithm>

#include "engine/data/Fields.h"

namespace {

constexpr float kSmallestTurn = 8;        // degrees; less would look restless
constexpr float kTurnsPerSecond = 0.35f;  // at a tracking rate of 1

}  // namespace

void FixedPointCameraData::Describe(Fields<FixedPointCameraData>& f) {
    f.Base<Component>();
    FIELD(FOV);
    FIELD(ActionTrackingWeight);
    FIELD(ActionTrackingRate);
    FIELD(ActionTrackingDelay);
    FIELD(ActionTrackingHorizOnly);
}

void CameraFixedPoint::Describe(Fields<CameraFixedPoint>& f) { f.Base<CameraBase>(); }

void CameraFixedPoint::SetData(FixedPointCameraData& data, float fBlendtime) {
    if (!IsActive() || fBlendtime <= 0) {
        m_fBlendFromPrevTimer = 0;  // of a journey that another camera cut short
    } else if (&data != m_Data) {
        m_PrevState = m_CurrentState;
        m_fBlendFromPrevTimer = 1;
        m_fBlendFromPrevRate = 1 / fBlendtime;
    }
    m_Data = &data;
    m_vActionDir = data.Object().Forward();
    m_fLerpToAction = 0;
    m_fLerpToActionDelay = data.ActionTrackingDelay;
}

void CameraFixedPoint::Process(float fTimeStep) {
    if (!IsActive() || !m_Data) return;

    if (m_fLerpToAction > 0) {
        Turn(fTimeStep);
    } else {
        WatchForAction(fTimeStep);
    }
    m_CurrentState = {Math::LookRotation(ViewDirection()), m_Data->Object().Position(), m_Data->FOV};

    m_fBlendFromPrevTimer = std::max(0.f, m_fBlendFromPrevTimer - m_fBlendFromPrevRate * fTimeStep);
    if (m_fBlendFromPrevTimer > 0) m_CurrentState.MixIn(m_PrevState, m_fBlendFromPrevTimer);
}

void CameraFixedPoint::Turn(float fTimeStep) {
    const float left = Math::SmoothStep(0, 1, m_fLerpToAction);
    m_vActionDir = Math::Normalized(Math::Lerp(m_vLerpToActionTarget, m_vLerpToActionSource, left));
    m_fLerpToAction = std::max(0.f, m_fLerpToAction - m_fLerpToActionRate * fTimeStep);
}

void CameraFixedPoint::WatchForAction(float fTimeStep) {
    m_fLerpToActionDelay = std::max(0.f, m_fLerpToActionDelay - fTimeStep);
    if (m_fLerpToActionDelay > 0 || m_Data->ActionTrackingRate <= 0) return;

    const SceneObject& viewpoint = m_Data->Object();
    m_ActionFrustum.Process(viewpoint.Position());
    Vec3 wanted = m_ActionFrustum.GetNumActiveHostiles() > 0 ? m_ActionFrustum.GetTargetDir() : viewpoint.Forward();
    if (m_Data->ActionTrackingHorizOnly) wanted = HorizontalDirection({}, wanted);
    if (Math::Angle(wanted, m_vActionDir) <= kSmallestTurn) return;

    m_fLerpToAction = 1;
    m_fLerpToActionRate = m_Data->ActionTrackingRate * kTurnsPerSecond;
    m_fLerpToActionDelay = 1 / m_Data->ActionTrackingRate;
    m_vLerpToActionSource = m_vActionDir;
    m_vLerpToActionTarget = wanted;
}

Vec3 CameraFixedPoint::ViewDirection() const {
    const Vec3 base = m_Data->Object().Forward();
    const Vec3 view = Math::Lerp(base, m_vActionDir, m_Data->ActionTrackingWeight);
    if (!m_Data->ActionTrackingHorizOnly) return view;
    return HorizontalDirection({}, view) * glm::length(Vec2(base.x, base.z)) + Math::kUp * base.y;
}
