/*
 * Works out a view from the walker in each Process and stores its orientation, position and field
 * of view in m_CurrentState. The default and gun cameras close a share of the gap to their target
 * each step, and jump straight to it when just activated. The other three take their view
 * directly, with no lag. Each returns before the write when there is no walker.
 */
#include "game/presentation/cameras/WalkerCameras.h"

#include <cmath>

#include "engine/data/Fields.h"
#include "engine/render/Camera.h"
#include "game/mission/host/Game.h"
#include "game/player/Player.h"
#include "game/player/PlayerCameraAnimator.h"
#include "game/presentation/cameras/CameraManager.h"

namespace {

constexpr float kDeathTargetBack = 2;   // metres from the walker
constexpr float kDeathCameraBack = 15;  // metres from that target
constexpr float kDeathCameraUp = 25;
constexpr float kDeathFoV = 45;

}  // namespace

void CameraDefault::Describe(Fields<CameraDefault>& f) {
    f.Base<CameraBase>();
    FIELD(DefaultConfig);
}

void CameraDefault::Process(float fTimeStep) {
    const Config& config = BlendConfig(fTimeStep);
    const Player* walker = Game::GetWalker();
    if (!walker) return;

    const Vec3 position = walker->GetPosition();
    const Vec3 towards = m_Mgr->GetLookTowardsPos();
    const Quat facing = Math::LookRotation(HorizontalDirection(position, towards));
    // LookAheadAsOrigin slides the origin from the walker at 0 to the look-towards point at 1.
    const Vec3 origin = Math::Lerp(position, towards, config.LookAheadAsOrigin) + facing * config.Pivot;
    const Vec3 rise = Math::kUp * std::tan(config.CamPitch * Math::kRadiansPerDegree);
    // Normalising after the rise is added keeps the camera CamDist away at any pitch. With a
    // horizontal direction of length 1, a pitch of 45 degrees gives a rise of 1 as well.
    const Vec3 offset = Math::Normalized(rise - HorizontalDirection(origin, towards)) * config.CamDist;

    // At a rate of 5 and a step of 0.02 s, a tenth of the gap closes. The factor 1 on activation
    // discards the offset left from the last use.
    m_vCamOfs = Math::Lerp(m_vCamOfs, offset, IsJustActivated() ? 1 : config.DirBlendRate * fTimeStep);
    m_vCamPos = Math::Lerp(m_vCamPos, origin + offset, IsJustActivated() ? 1 : config.PosBlendRate * fTimeStep);
    // The view runs against the smoothed offset rather than at the origin, so heading and position
    // lag at their own rates.
    m_CurrentState = {Math::LookRotation(-m_vCamOfs), m_vCamPos, config.FOV};
}

void CameraOffsetFromPlayer::Describe(Fields<CameraOffsetFromPlayer>& f) {
    f.Base<CameraBase>();
    FIELD(DefaultConfig);
}

void CameraOffsetFromPlayer::Process(float fTimeStep) {
    const Player* walker = Game::GetWalker();
    if (!IsActive() || !walker) return;

    const Config& config = BlendConfig(fTimeStep);
    const auto toWorld = [&](Vec3 offset) { return walker->GetPosition() + walker->m_qFacingDir * offset; };
    m_CurrentState = CameraState::LookingAt(toWorld(config.CamOffset), toWorld(config.LookAtOffset), config.FOV);
    // Multiplied on the right, the roll turns about the camera's own forward axis and leaves the
    // aim where it was.
    m_CurrentState.qOrient *= Math::AngleAxis(config.RollAmount, Math::kForward);
    m_CurrentState.fRoll = config.RollAmount;
}

void CameraAnimDriven::Describe(Fields<CameraAnimDriven>& f) { f.Base<CameraBase>(); }

void CameraAnimDriven::Process(float) {
    const Player* walker = Game::GetWalker();
    const PlayerCameraAnimator* rig = walker ? walker->m_CameraAnimator.Get() : nullptr;
    if (!rig || !rig->m_CameraPosObj) return;

    const SceneObject& eye = *rig->m_CameraPosObj;
    // The half turn makes the view look along the eye object's backward axis.
    m_CurrentState = {eye.Rotation() * Math::AngleAxis(180, Math::kUp), eye.Position(), rig->m_FoV};
}

void CameraDeath::Describe(Fields<CameraDeath>& f) { f.Base<CameraBase>(); }

void CameraDeath::Process(float) {
    // Sampled once, and before the walker check, so that a walker missing on this step does not
    // lose the heading.
    if (IsJustActivated()) m_vFwd = HorizontalDirection({}, m_Mgr->GetMainCamera()->Object().Forward());
    const Player* walker = Game::GetWalker();
    if (!walker) return;

    const Vec3 target = walker->GetPosition() - m_vFwd * kDeathTargetBack;
    // With a heading of length 1, the camera is 17 metres behind the walker and 25 above it,
    // looking down at about 59 degrees.
    const Vec3 position = target + Math::kUp * kDeathCameraUp - m_vFwd * kDeathCameraBack;
    m_CurrentState = CameraState::LookingAt(position, target, kDeathFoV);
}

void CameraGun::Describe(Fields<CameraGun>& f) {
    f.Base<CameraBase>();
    FIELD(m_FieldOfView);
    FIELD(m_BlendRate);
}

void CameraGun::Process(float fTimeStep) {
    const Player* walker = Game::GetWalker();
    if (!walker) return;

    // One share serves both points, so aim and position catch up together: 8 * 0.02 s is 0.16 of
    // the gap.
    const float catchUp = IsJustActivated() ? 1 : m_BlendRate * fTimeStep;
    m_vLookAt = Math::Lerp(m_vLookAt, m_Mgr->GetLookTowardsPos(), catchUp);
    m_vCamPos = Math::Lerp(m_vCamPos, walker->GetGunCameraPosition(), catchUp);
    m_CurrentState = CameraState::LookingAt(m_vCamPos, m_vLookAt, m_FieldOfView);
}
