/*
 * Places and turns a glow anew in each frame from its parent, its stored local position and the
 * main camera. It does nothing while it has no parent or there is no camera.
 */
#include "game/presentation/rendering/ZRCameraFacingGlow.h"

#include <algorithm>
#include "engine/data/Fields.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"

void ZRCameraFacingGlow::Describe(Fields<ZRCameraFacingGlow>& f) {
    f.Base<Component>();
    FIELD(DistanceForward);
    FIELD(Rotate);
    FIELD(RotationSpeed);
}

void ZRCameraFacingGlow::StoreParentBeforeBatching(SceneObject* temporaryParent) {
    m_realParent = Object().Parent();
    Object().SetParent(temporaryParent, Keep::LocalPlace);
}

void ZRCameraFacingGlow::RestoreParentAfterBatching() {
    Object().SetParent(m_realParent, Keep::LocalPlace);
    m_realParent = nullptr;
}

void ZRCameraFacingGlow::OnCreated() { m_pos = Object().LocalPosition(); }

void ZRCameraFacingGlow::OnFrame(float dt) {
    if (!m_Cam) m_Cam = Camera::Main();
    SceneObject& glow = Object();
    if (!m_Cam || !glow.Parent()) return;

    const Vec3 anchor = glow.Parent()->PointToWorld(m_pos);
    const Vec3 toCamera = m_Cam->Object().Position() - anchor;
    glow.SetRotation(Math::LookRotation(toCamera));
    // With a distance of 1, a camera 10 metres away draws it 1 metre forward, but one at 1 metre
    // only half a metre, so the glow never reaches the camera.
    if (DistanceForward != 0)
        glow.SetPosition(anchor + glow.Forward() * std::min(glm::length(toCamera) / 2, DistanceForward));
    if (!Rotate) return;
    // Accumulated because SetRotation above discards the spin of the frame before.
    m_fAngle = Math::Repeat(m_fAngle + RotationSpeed * dt, 360);
    glow.Turn(Math::AngleAxis(m_fAngle, Math::kForward));
}
