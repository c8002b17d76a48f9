/*
 * Keeps the name of the camera to go back to when a shot begins, and cuts to it at most once per
 * shot.
 */
#include "game/presentation/cameras/ShotCamera.h"

#include <utility>

#include "engine/data/Fields.h"
#include "game/presentation/cameras/CameraManager.h"

void ShotCamera::Describe(Fields<ShotCamera>& f) { f.Base<CameraBase>(); }

void ShotCamera::BeginShot(const std::string& returnTo) {
    const CameraBase* previous = m_Mgr ? m_Mgr->FindCamera(returnTo) : nullptr;
    if (previous && !previous->CanBeReturnedTo()) previous = m_Mgr->GetGameCameraBeforeShots();
    m_strPrevCamera = previous ? previous->m_CameraName : "";
    m_fTimer = 0;
    m_bWasActive = false;
}

void ShotCamera::ReturnFromShot() {
    if (m_strPrevCamera.empty() || m_Mgr->GetCurrentGameCamera() != this) return;
    // The name is emptied before the switch is made, so a second call returns early.
    m_Mgr->SwitchGameCamera(std::exchange(m_strPrevCamera, {}), 0);
}
