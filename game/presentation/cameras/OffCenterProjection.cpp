/*
 * Recomputes the camera's projection each late frame from its present field of view and clip
 * planes and this component's offset and zoom.
 */
#include "game/presentation/cameras/OffCenterProjection.h"

#include <cmath>

#include "engine/data/Fields.h"
#include "engine/render/Camera.h"
#include "engine/render/Screen.h"

void OffCenterProjection::Describe(Fields<OffCenterProjection>& f) {
    f.Base<Component>();
    FIELD(XOfs);
    FIELD(YOfs);
    FIELD(Zoom);
}

Mat4 OffCenterProjection::PerspectiveOffCenter(const Camera& cam, Vec2 vOfs, float fZoom) {
    const float halfHeight = cam.nearClip * std::tan(cam.fieldOfView * Math::kRadiansPerDegree / 2) / fZoom;
    const Vec2 half(halfHeight * Screen::Aspect(), halfHeight);
    // On x, an offset of 0.5 with a half width of 0.2 moves the edges from -0.2 and 0.2 to 0 and
    // 0.4.
    const Vec2 min = vOfs * half * 2.f - half;
    const Vec2 max = vOfs * half * 2.f + half;
    return Camera::OffCenterPerspective(min.x, max.x, min.y, max.y, cam.nearClip, cam.farClip);
}

void OffCenterProjection::Apply() {
    Camera* camera = Object().Get<Camera>();
    // A zoom of 0 would divide by zero in PerspectiveOffCenter.
    if (camera && Zoom > 0) camera->SetProjection(PerspectiveOffCenter(*camera, {XOfs, YOfs}, Zoom));
}
