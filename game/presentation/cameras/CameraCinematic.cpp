#include "game/presentation/cameras/CameraCinematic.h"

#include <cmath>

#include "engine/data/Fields.h"
#include "game/mission/host/Game.h"
#include "game/player/Player.h"

namespace {

constexpr Vec3 kWalkerChest{0, 5, 0};

}  // namespace

void CinematicCameraData::Describe(Fields<CinematicCameraData>& f) {
    f.Base<Component>();
    FIELD(FOV);
    FIELD(Duration);
    FIELD(PathRadius);
    FIELD(PathLength);
    FIELD(TargetPos);
    FIELD(TargetType);
}

Vec3 CinematicCameraData::SampleAtPoint(float fT) const {
    if (PathRadius == 0) return Object().Position();
    const float angle = PathLength / PathRadius * (fT - 0.5f);
    return Object().PointToWorld(Vec3(-std::sin(angle), 0, 1 - std::cos(angle)) * PathRadius);
}

void CameraCinematic::Describe(Fields<CameraCinematic>& f) { f.Base<ShotCamera>(); }

void CameraCinematic::SetData(const std::string& strPrevCamera, CinematicCameraData& data) {
    m_Data = &data;
    m_ActionTracker.SetIncludePlayer(true);
    BeginShot(strPrevCamera);
}

void CameraCinematic::Process(float fTimeStep) {
    if (!m_Data) return ReturnFromShot();

    m_fTimer = IsJustActivated() ? 0 : m_fTimer + fTimeStep;
    if (IsJustActivated()) m_ActionTracker.Reset();
    // In the first frame too, which would otherwise look at where the last shot's fight was.
    m_ActionTracker.Process(IsJustActivated() ? 0 : fTimeStep);

    const float along = Math::SmoothStep(0, 1, Math::InverseLerp(0, m_Data->Duration, m_fTimer));
    m_CurrentState = CameraState::LookingAt(m_Data->SampleAtPoint(along), Target(), m_Data->FOV);
    if (m_fTimer < m_Data->Duration) return;

    m_Data = nullptr;
    ReturnFromShot();
}

Vec3 CameraCinematic::Target() const {
    switch (m_Data->TargetType) {
    case CinematicCameraData::ETarget::Player:
        if (const Player* walker = Game::GetWalker()) return walker->GetPosition() + kWalkerChest;
        break;
    case CinematicCameraData::ETarget::Action: return m_ActionTracker.GetTarget();
    case CinematicCameraData::ETarget::Fixed: break;
    }
    return m_Data->TargetPos;
}
