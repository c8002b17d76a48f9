/*
 * Plays a list of camera stops round and round, acting as the game host that the cameras expect.
 * The first frame publishes the host with its walker and camera manager, which must be there
 * before any camera runs. After that each late frame feeds the walker's facing and look-at point,
 * moves on when a stop's time is up, and then runs the manager, so a switch is processed in the
 * same frame.
 */
#include "game/sample/CameraTour.h"

#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/player/Player.h"
#include "game/presentation/cameras/CameraAnimated.h"
#include "game/presentation/cameras/CameraCinematic.h"
#include "game/presentation/cameras/CameraFixedPoint.h"
#include "game/presentation/cameras/CameraManager.h"
#include "game/presentation/cameras/WalkerCameras.h"
#include "game/presentation/rendering/PerformanceManager.h"
#include "game/shell/Global.h"

void CameraTour::Stop::Describe(Fields<Stop>& f) {
    FIELD(camera);
    FIELD(caption);
    FIELD(blend);
    FIELD(seconds);
    FIELD(def);
    FIELD(data);
    FIELD(onArrive);
}

void CameraTour::Describe(Fields<CameraTour>& f) {
    f.Base<Component>();
    FIELD(m_walker);
    FIELD(m_lookAt);
    FIELD(m_name);
    FIELD(m_caption);
    FIELD(m_stops);
}

void CameraTour::OnFirstFrame() {
    Game::s_Instance = &m_host;
    m_host.m_Player = m_walker;
    m_host.m_CamMgr = CameraManager::GetInstance();
    Global::SetInGame(true);
    PerformanceManager::Init();
    if (m_host.m_CamMgr) m_host.m_CamMgr->InitPostFX();
}

void CameraTour::OnDestroyed() { Global::SetInGame(false); }

void CameraTour::OnLateFrame(float dt) {
    if (!m_host.m_CamMgr || !m_walker || !m_lookAt || m_stops.empty()) return;
    m_walker->m_qFacingDir = m_walker->Object().Rotation();
    m_walker->m_vLookAtPos = m_lookAt->Position();

    m_untilNextStop -= dt;
    if (m_untilNextStop <= 0) {
        // The timer starts at 0, so stop 0 comes on the first frame. The counter only grows and
        // the remainder wraps it: three stops give 0, 1, 2, 0.
        const Stop& stop = m_stops[m_nextStop++ % m_stops.size()];
        m_untilNextStop = stop.seconds;
        GoTo(stop, *m_host.m_CamMgr);
    }
    m_host.m_CamMgr->Process(dt);
}

void CameraTour::GoTo(const Stop& stop, CameraManager& cameras) {
    CameraBase* camera = cameras.FindCamera(stop.camera);
    // Taken before the switch below, since the cinematic and animated cameras are told the name of
    // the camera that was current until now.
    const CameraBase* previous = cameras.GetCurrentGameCamera();
    if (!camera || !previous) return Log::Slip(Object().AuthoredAt(), "no such camera: " + stop.camera);

    // Each cast gives null if the stop has no def or one of another kind.
    if (auto* trailing = camera->As<CameraDefault>())
        trailing->SwitchConfig(std::dynamic_pointer_cast<CameraDefDefault>(stop.def), stop.blend);
    if (auto* offset = camera->As<CameraOffsetFromPlayer>())
        offset->SwitchConfig(std::dynamic_pointer_cast<CameraDefOffsetFromPlayer>(stop.def), stop.blend);
    if (stop.data) {
        auto* fixed = camera->As<CameraFixedPoint>();
        auto* cinematic = camera->As<CameraCinematic>();
        auto* animated = camera->As<CameraAnimated>();
        // Data and camera must be of the same kind; a mismatched pair is passed over and the
        // camera keeps what it had.
        if (auto* data = stop.data->Get<FixedPointCameraData>(); data && fixed) fixed->SetData(*data, stop.blend);
        if (auto* data = stop.data->Get<CinematicCameraData>(); data && cinematic)
            cinematic->SetData(previous->m_CameraName, *data);
        if (auto* data = stop.data->Get<AnimatedCameraData>(); data && animated)
            animated->SetData(*data, previous->m_CameraName);
    }

    // The gun camera is turned on by its own call and not by the ordinary switch. That call is
    // made at every stop, so the next stop with another camera turns it off again.
    const bool onGun = camera->As<CameraGun>() != nullptr;
    if (!onGun) cameras.SwitchGameCamera(stop.camera, stop.blend);
    cameras.ActivateGunCamera(onGun, stop.blend);

    if (m_name) m_name->SetText(stop.camera);
    if (m_caption) m_caption->SetText(stop.caption);
    stop.onArrive.Emit();
}
