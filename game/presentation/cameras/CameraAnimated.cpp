/*
 * SetData takes a shot and poses its clip at the start. Process then copies the pose of the
 * animated object into the camera's state until the duration is over or the camera is no longer
 * active, stops the clip and calls ReturnFromShot. m_Data is what marks a shot as running.
 */
#include "game/presentation/cameras/CameraAnimated.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/data/Fields.h"
#include "engine/render/Camera.h"

namespace {

ClipState* ClipOfShot(const AnimatedCameraData& data) {
    ClipPlayer* player = data.CameraAnim;
    if (!player || player->States().empty()) return nullptr;
    ClipState* named = player->State(data.AnimName);
    // Only an empty name falls back to the first clip; a name that is not found gives null.
    return named || !data.AnimName.empty() ? named : &player->States().front();
}

}  // namespace

void AnimatedCameraData::Describe(Fields<AnimatedCameraData>& f) {
    f.Base<Component>();
    FIELD(CameraAnim);
    FIELD(AnimName);
    FIELD(Duration);
    FIELD(ReturnToPreviousCam);
}

void AnimatedCameraData::OnCreated() {
    if (!CameraAnim) CameraAnim = Object().Get<ClipPlayer>();
    if (const ClipState* clip = ClipOfShot(*this); clip && !AnimName.empty()) Duration = clip->Length();
    CamComponent = Object().Get<Camera>();
    if (CamComponent) CamComponent->SetEnabled(false);
}

void CameraAnimated::Describe(Fields<CameraAnimated>& f) { f.Base<ShotCamera>(); }

void CameraAnimated::SetData(AnimatedCameraData& data, const std::string& prevCam) {
    // A new shot may replace one that is still running, whose clip has to be stopped while m_Data
    // still points to it.
    if (m_Data) StopClip();
    m_Data = &data;
    BeginShot(data.ReturnToPreviousCam ? prevCam : "");

    ClipState* clip = ClipOfShot(data);
    if (!clip) return;
    clip->weight = 1;
    clip->enabled = true;
    clip->SetNormalizedTime(0);
    // Puts the object into the clip's first pose at once, before Process reads it.
    data.CameraAnim->Sample();
}

void CameraAnimated::Process(float fTimeStep) {
    if (!m_Data) return ReturnFromShot();

    // Timer and clip both start again on activation, so time between SetData and that moment does
    // not count.
    m_fTimer = IsJustActivated() ? 0 : m_fTimer + fTimeStep;
    if (const ClipState* clip = ClipOfShot(*m_Data); clip && IsJustActivated()) m_Data->CameraAnim->Restart(clip->name);

    m_CurrentState.vPos = m_Data->Object().Position();
    m_CurrentState.qOrient = m_Data->Object().Rotation();
    if (m_Data->CamComponent) m_CurrentState.fFoV = m_Data->CamComponent->fieldOfView;
    if (IsActive() && m_fTimer < m_Data->Duration) return;

    // StopClip reads m_Data, so it has to come before the clearing.
    StopClip();
    m_Data = nullptr;
    ReturnFromShot();
}

void CameraAnimated::StopClip() {
    if (const ClipState* clip = ClipOfShot(*m_Data)) m_Data->CameraAnim->Stop(clip->name);
}
