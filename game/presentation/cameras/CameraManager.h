#pragma once

#include <memory>
#include <optional>
#include <string_view>
#include <vector>

#include "engine/math/Geometry.h"
#include "engine/scene/Component.h"
#include "game/presentation/cameras/CameraShake.h"

class CameraBase;
class OffCenterProjection;
class ZRMultiPostFXConfig;
struct CameraState;

// Films a mission: mixes the views of its virtual cameras, adds zoom and shake, and puts the main camera there.
// The "game camera" is the one that the level has chosen; the gun camera can be shown in its place.
class CameraManager final : public Component {
public:
    static constexpr float k_fBaseAspect = 16 / 9.f;  // the screen that fields of view are authored for
    static constexpr float k_fFoVHVBlend = 0.8f;      // how much of its width other screens keep

    static void Describe(Fields<CameraManager>& f);
    static CameraManager* GetInstance() { return s_Instance; }

    void InitPostFX();
    void Process(float fTimeStep);  // by the mission's host, once the walker has moved

    CameraBase* FindCamera(std::string_view strCam) const;
    CameraBase* GetCurrentGameCamera() const { return m_GameCamera; }
    CameraBase* GetGameCameraBeforeShots() const { return m_GameCameraBeforeShots; }  // the last one to return to
    Camera* GetMainCamera() const { return m_MainCamera; }

    // Blend times are seconds; 0 is a cut. An unknown name changes nothing.
    void SwitchGameCamera(std::string_view strCam, float fBlendTime);
    void ActivateGunCamera(bool bEnable, float fBlendTime);
    void ActivateCamera(CameraBase& cam, float fBlendTime);
    void SkipCameraBlend();

    void ZoomInOn(Vec2 vScreenPos, float fZoom, bool bInstant);  // pixels; a zoom below 1 goes back out
    float GetCurrentZoom() const { return m_vOCP.z; }
    Vec2 GetCurrentZoomPosition() const { return Vec2(m_vOCP); }  // 0 to 1 across the screen

    void TriggerSmallShake() { m_CameraShake.TriggerSmallShake(); }
    void TriggerBigShake() { m_CameraShake.TriggerBigShake(); }
    void TriggerCustomShake(float force, float duration) { m_CameraShake.TriggerCustomShake(force, duration); }
    void TriggerWobble() { m_CameraShake.TriggerWobble(); }
    void TriggerJolt(Vec3 push) { m_CameraShake.TriggerJolt(push); }

    Vec3 GetLookTowardsPos() const { return m_vLookTowardsPos; }
    bool RaycastAimPos(Vec2 vTouch, Vec3& vWorld) const;  // always true: a miss gives a far point
    bool FrustumCheck(Vec3 vPos, float fRadius) const;    // against the last frame's view, unzoomed
    // The same for shots and rubble, which the zoom must not end. Without a mission's cameras, against the main one.
    static bool IsInPicture(const Bounds& bounds);

    static float CorrectFoV(float fVFoV, float fBaseAspect, float fBlend);  // degrees
    static float FoV_V2H(float fVFoV_Radians, float fAspect);
    static float FoV_H2V(float fHFoV_Radians, float fAspect);

    void OnCreated() override;

    Ref<Camera> m_MainCamera;

private:
    void AddSensor();
    void UpdateLookTowardsPos();
    void ProcessCameras(float fTimeStep);
    CameraState MixCameras() const;
    void ProcessZooming(float fTimeStep, bool bInstant);

    static inline Ref<CameraManager> s_Instance;

    std::vector<Ref<CameraBase>> m_Cameras;                 // in the order of processing and mixing
    std::shared_ptr<ZRMultiPostFXConfig> m_PostFXOverride;  // holds over the mission's

    Ref<CameraBase> m_ActiveCamera;  // the one blended towards
    Ref<CameraBase> m_GameCamera;
    Ref<CameraBase> m_GameCameraBeforeShots;
    Ref<CameraBase> m_GunCamera;
    bool m_bGameCameraActive = true;
    Ref<OffCenterProjection> m_OffCenterProjection;
    Vec3 m_vOCP{0, 0, 1};  // the zoom's centre, and its factor
    Vec3 m_vOCPTarget{0, 0, 1};
    CameraShake m_CameraShake;
    Vec3 m_vLookTowardsPos;
    std::optional<Frustum> m_FrustumPlanes;
};
