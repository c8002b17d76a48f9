#include "game/presentation/cameras/CameraManager.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "game/foundation/runtime/LayerHelper.h"
#include "game/foundation/runtime/RealTime.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataChallenge.h"
#include "game/mission/host/Game.h"
#include "game/player/Player.h"
#include "game/presentation/cameras/CameraBase.h"
#include "game/presentation/cameras/OffCenterProjection.h"
#include "game/presentation/rendering/PostEffectEnabler.h"
#include "game/presentation/rendering/ScreenBlur2.h"
#include "game/presentation/rendering/ZRMultiPostFX.h"

namespace {

constexpr float kAimRange = 500;    // metres
constexpr float kUnzoomed = 1.01f;  // up to this zoom its centre can jump unseen

// Shares of the way per second.
constexpr float kZoomPanRate = 2;
constexpr float kZoomInRate = 1.25f;
constexpr float kZoomOutRate = 2.5f;

std::shared_ptr<ZRMultiPostFXConfig> PostFXOfMission() {
    const GameDataChallenge* challenge = GameData::GetInstance().GetSelectedChallenge();
    return challenge ? challenge->GetPostFXConfig() : nullptr;
}

}  // namespace

void CameraManager::Describe(Fields<CameraManager>& f) {
    f.Base<Component>();
    FIELD(m_MainCamera);
    FIELD(m_Cameras);
    FIELD(m_PostFXOverride);
    OPERATION(TriggerSmallShake);
    OPERATION(TriggerBigShake);
    OPERATION(TriggerWobble);
}

void CameraManager::OnCreated() {
    s_Instance = this;
    for (CameraBase* camera : m_Cameras)
        if (camera) camera->m_Mgr = this;
    m_GunCamera = FindCamera("GunCamera");
    SwitchGameCamera("DefaultCamera", 0);
    if (!m_MainCamera || !m_GameCamera)
        return Log::Slip(Object().AuthoredAt(), "a CameraManager needs m_MainCamera and a \"DefaultCamera\"");

    m_MainCamera->Object().SetParent(nullptr);
    m_MainCamera->layers = LayerHelper::MainCameraRenderMask();  // the crates' stage has its own sun and sky
    m_OffCenterProjection = m_MainCamera->Object().Get<OffCenterProjection>();
    AddSensor();
}

// By this, trigger zones such as those of ambient sound notice the camera.
void CameraManager::AddSensor() {
    LayerHelper::InitIfNeeded();
    SceneObject& sensor = SceneObject::Create("CameraSensor");
    sensor.SetTag("MainCamera");
    sensor.SetLayer(LayerHelper::GetWeaponSelectLayer());
    sensor.SetParent(&m_MainCamera->Object(), Keep::LocalPlace);
    sensor.Add<RigidBody>([](RigidBody& body) {
        body.SetKinematic(true);
        body.SetGravity(false);
    });
    sensor.Add<SphereCollider>();
}

void CameraManager::InitPostFX() {
    if (!m_MainCamera) return;
    SceneObject& camera = m_MainCamera->Object();
    ZRMultiPostFX& effects = camera.GetOrAdd<ZRMultiPostFX>();
    camera.GetOrAdd<PostEffectEnabler>();
    effects.ApplyConfig(m_PostFXOverride ? m_PostFXOverride : PostFXOfMission());
    camera.GetOrAdd<ScreenBlur2>().m_layer = ScreenBlur2::EBlurLayer::Game;
}

CameraBase* CameraManager::FindCamera(std::string_view strCam) const {
    for (CameraBase* camera : m_Cameras)
        if (camera && camera->m_CameraName == strCam) return camera;
    return nullptr;
}

void CameraManager::SwitchGameCamera(std::string_view strCam, float fBlendTime) {
    CameraBase* camera = FindCamera(strCam);
    if (!camera) return;
    if (camera != m_ActiveCamera && m_bGameCameraActive) ActivateCamera(*camera, fBlendTime);
    m_GameCamera = camera;
    if (camera->CanBeReturnedTo()) m_GameCameraBeforeShots = camera;
}

void CameraManager::ActivateGunCamera(bool bEnable, float fBlendTime) {
    CameraBase* camera = bEnable ? m_GunCamera : m_GameCamera;
    if (!camera) return;
    ActivateCamera(*camera, fBlendTime);
    m_bGameCameraActive = !bEnable;
}

void CameraManager::ActivateCamera(CameraBase& cam, float fBlendTime) {
    for (CameraBase* camera : m_Cameras)
        if (camera) camera->SetActive(camera == &cam, fBlendTime);
    m_ActiveCamera = &cam;
}

void CameraManager::SkipCameraBlend() {
    for (CameraBase* camera : m_Cameras)
        if (camera && !camera->IsActive()) camera->SetBlendWeight(0);
}

void CameraManager::Process(float fTimeStep) {
    if (!m_MainCamera || !m_ActiveCamera) return;
    UpdateLookTowardsPos();
    const bool hasCut = m_ActiveCamera->IsJustActivated() && m_ActiveCamera->GetBlendWeight() == 1;
    ProcessCameras(fTimeStep);
    const CameraState view = MixCameras();

    m_MainCamera->ResetProjection();
    m_FrustumPlanes = m_MainCamera->GetFrustum();
    const bool zoomsOut = m_vOCPTarget.z == 1;
    ProcessZooming(RealTime::deltaTime(), hasCut && zoomsOut);  // the next shot has nothing to do with the old aim
    m_CameraShake.Process(Time::UnscaledDelta());

    m_MainCamera->Object().SetPlace(view.vPos + m_CameraShake.GetPositionOffset(), view.qOrient);
    m_MainCamera->fieldOfView = CorrectFoV(view.fFoV, k_fBaseAspect, k_fFoVHVBlend);
    if (m_OffCenterProjection) m_OffCenterProjection->Apply();  // weapons aim by the picture that will be seen
}

void CameraManager::UpdateLookTowardsPos() {
    const Player* walker = Game::GetWalker();
    if (!walker) return;
    const AttackableObject* opponent = walker->IsInMeleeMode() ? walker->GetMeleeOpponent() : nullptr;
    m_vLookTowardsPos = opponent ? opponent->Object().Position() : walker->m_vLookAtPos;
}

void CameraManager::ProcessCameras(float fTimeStep) {
    const auto step = [](CameraBase& camera, float seconds) {
        camera.Process(seconds);
        camera.UpdateBlendWeight(seconds);
    };
    for (CameraBase* camera : m_Cameras)
        if (camera) step(*camera, fTimeStep);
    // A shot that has just ended may have cut back to a camera whose turn was over, and whose view is still an old one.
    if (m_ActiveCamera->IsJustActivated()) step(*m_ActiveCamera, 0);
}

CameraState CameraManager::MixCameras() const {
    float total = 0;
    for (const CameraBase* camera : m_Cameras)
        if (camera) total += camera->GetBlendWeight();

    CameraState view = m_ActiveCamera->GetState();
    for (const CameraBase* camera : m_Cameras) {
        if (!camera || camera == m_ActiveCamera || camera->GetBlendWeight() <= 0) continue;
        view.MixIn(camera->GetState(), camera->GetBlendWeight() / total);
    }
    return view;
}

void CameraManager::ZoomInOn(Vec2 vScreenPos, float fZoom, bool bInstant) {
    m_vOCPTarget = fZoom >= 1 ? Vec3(vScreenPos / Screen::Size(), fZoom) : Vec3(m_vOCPTarget.x, 0, 1);
    if (bInstant) ProcessZooming(0, true);
}

void CameraManager::ProcessZooming(float fTimeStep, bool bInstant) {
    Vec2 center(m_vOCP);
    float zoom = m_vOCP.z;
    const float targetZoom = m_vOCPTarget.z;
    if (zoom <= kUnzoomed) {
        center = Vec2(m_vOCPTarget);
    } else if (zoom <= targetZoom) {
        center = Math::Lerp(center, Vec2(m_vOCPTarget), bInstant ? 1 : kZoomPanRate * fTimeStep);
    }
    const float rate = zoom < targetZoom ? kZoomInRate : kZoomOutRate;
    zoom = bInstant ? targetZoom : Math::Lerp(zoom, targetZoom, rate * fTimeStep);
    m_vOCP = Vec3(center, zoom);

    if (!m_OffCenterProjection) return;
    const float reach = (zoom - 1) / 2;  // any further, and the window would leave the unzoomed view
    m_OffCenterProjection->XOfs = Math::Lerp(-reach, reach, center.x);
    m_OffCenterProjection->YOfs = Math::Lerp(-reach, reach, center.y);
    m_OffCenterProjection->Zoom = zoom;
}

bool CameraManager::RaycastAimPos(Vec2 vTouch, Vec3& vWorld) const {
    if (!m_MainCamera) return false;
    const Ray ray = m_MainCamera->ScreenToRay(vTouch);
    const std::optional<RayHit> hit = Physics::Raycast(ray, kAimRange, LayerHelper::AimingLayerMask());
    vWorld = hit ? hit->point : ray.At(kAimRange);
    return true;
}

bool CameraManager::FrustumCheck(Vec3 vPos, float fRadius) const {
    const auto shutsOut = [&](const Plane& plane) { return plane.SignedDistance(vPos) < -fRadius; };
    return !m_FrustumPlanes || std::ranges::none_of(m_FrustumPlanes->planes, shutsOut);
}

bool CameraManager::IsInPicture(const Bounds& bounds) {
    if (s_Instance && s_Instance->m_FrustumPlanes) return s_Instance->m_FrustumPlanes->Intersects(bounds);
    const Camera* camera = Camera::Main();
    return !camera || camera->GetFrustum().Intersects(bounds);
}

float CameraManager::CorrectFoV(float fVFoV, float fBaseAspect, float fBlend) {
    const float width = FoV_V2H(fVFoV * Math::kRadiansPerDegree, fBaseAspect);
    return Math::Lerp(fVFoV, FoV_H2V(width, Screen::Aspect()) * Math::kDegreesPerRadian, fBlend);
}

float CameraManager::FoV_V2H(float fVFoV_Radians, float fAspect) {
    return 2 * std::atan(std::tan(fVFoV_Radians / 2) * fAspect);
}

float CameraManager::FoV_H2V(float fHFoV_Radians, float fAspect) {
    return 2 * std::atan(std::tan(fHFoV_Radians / 2) / fAspect);
}
