#pragma once

#include "game/presentation/cameras/CameraActionFrustum.h"
#include "game/presentation/cameras/CameraBase.h"

// A viewpoint in a level: its object gives the position and the base direction.
class FixedPointCameraData final : public Component {
public:
    static void Describe(Fields<FixedPointCameraData>& f);

    float FOV = 60;                       // degrees
    float ActionTrackingWeight = 0.5f;    // how far the view turns from the base direction to the fight, 0 to 1
    float ActionTrackingRate = 1;         // how briskly
    float ActionTrackingDelay = 3;        // seconds before it first looks for hostiles
    bool ActionTrackingHorizOnly = true;  // keeps the pitch of the base direction
};

// Stands still at a viewpoint, and now and then turns towards the fight.
class CameraFixedPoint final : public CameraBase {
public:
    static void Describe(Fields<CameraFixedPoint>& f);

    // While this camera is shown it travels from the old viewpoint to the new one in that many seconds.
    void SetData(FixedPointCameraData& data, float fBlendtime);
    void Process(float fTimeStep) override;

private:
    void Turn(float fTimeStep);
    void WatchForAction(float fTimeStep);
    Vec3 ViewDirection() const;

    Ref<FixedPointCameraData> m_Data;
    CameraActionFrustum m_ActionFrustum;
    Vec3 m_vActionDir;

    CameraState m_PrevState;
    float m_fBlendFromPrevTimer = 0;  // falls from 1 to 0
    float m_fBlendFromPrevRate = 1;   // share of the blend, per second

    Vec3 m_vLerpToActionSource;
    Vec3 m_vLerpToActionTarget;
    float m_fLerpToAction = 0;       // what is left of a turn, from 1 to 0
    float m_fLerpToActionRate = 1;   // share of the turn, per second
    float m_fLerpToActionDelay = 0;  // seconds until it looks again
};
