#include "engine/render/Camera.h"

#include <algorithm>
#include <cmath>
#include <glm/ext/matrix_clip_space.hpp>

#include "engine/core/PerRun.h"
#include "engine/data/Fields.h"
#include "engine/render/Graphics.h"
#include "engine/render/RenderTexture.h"
#include "engine/render/Screen.h"

namespace {

// Whatever a file or a zoom sets, the projection stays one that can be inverted.
constexpr float kLeastExtent = 1e-4f;
constexpr float kNarrowestView = 0.01f;  // degrees
constexpr float kWidestView = 179;

struct RunningCameras {
    std::vector<Camera*> cameras;
};

// The point in view space at distance z that is shown at that point of the viewport.
Vec3 UnprojectAt(const Mat4& projection, Vec2 viewportPoint, float z) {
    const Vec4 ahead = projection * Vec4(0, 0, z, 1);
    const Vec2 clip = (viewportPoint * 2.f - 1.f) * ahead.w;
    return {glm::inverse(glm::mat2(projection)) * (clip - Vec2(ahead)), z};
}

}  // namespace

void Camera::Describe(Fields<Camera>& f) {
    f.Base<Component>();
    FIELD(depth);
    FIELD(clear);
    FIELD(background);
    FIELD(layers);
    FIELD(viewport);
    FIELD(fieldOfView);
    FIELD(orthographic);
    FIELD(orthographicSize);
    FIELD(nearClip);
    FIELD(farClip);
    FIELD(hdr);
}

Camera* Camera::Main() {
    for (Camera* camera : PerRun<RunningCameras>().cameras)
        if (camera->Object().Tag() == "MainCamera") return camera;
    return nullptr;
}

RecycledVector<Camera*> Camera::All() {
    RecycledVector<Camera*> cameras;
    for (Camera* camera : PerRun<RunningCameras>().cameras)
        cameras.insert(std::ranges::upper_bound(cameras, camera->depth, {}, &Camera::depth), camera);
    return cameras;
}

void Camera::OnEnabled() { PerRun<RunningCameras>().cameras.push_back(this); }

void Camera::OnDisabled() { std::erase(PerRun<RunningCameras>().cameras, this); }

void Camera::Render() { Graphics::Instance().Render(*this); }

void Camera::CopyFrom(const Camera& other) {
    for (const FieldInfo& field : Class().fields)
        if (!ClassOf<Component>().FindField(field.name)) field.type->assign(field.In(this), field.In(&other));
    target = other.target;
    m_aspect = other.m_aspect;
    m_projection = other.m_projection;
    Object().SetPlace(other.Object().Position(), other.Object().Rotation());
}

Rect Camera::PixelRect() const {
    const Vec2 size = target ? target->Size() : Screen::Size();
    return Rect::FromMinMax(viewport.Min() * size, viewport.Max() * size);
}

float Camera::Aspect() const {
    if (m_aspect) return std::max(*m_aspect, kLeastExtent);
    const Vec2 size = glm::max(PixelRect().Size(), 1.f);
    return size.x / size.y;
}

Mat4 Camera::WorldToView() const {
    const Quat back = glm::conjugate(Object().Rotation());
    return Math::Compose(back * -Object().Position(), back, Vec3(1));
}

Mat4 Camera::Projection() const {
    if (m_projection) return *m_projection;
    const float nearest = orthographic ? nearClip : std::max(nearClip, kLeastExtent);
    const float farthest = std::max(farClip, nearest + kLeastExtent * (1 + std::abs(nearest)));
    if (orthographic) {
        const Vec2 half = Vec2(Aspect(), 1) * std::max(orthographicSize, kLeastExtent);
        return glm::ortho(-half.x, half.x, -half.y, half.y, nearest, farthest);
    }
    const float angle = std::clamp(fieldOfView, kNarrowestView, kWidestView) * Math::kRadiansPerDegree;
    const Vec2 half = Vec2(Aspect(), 1) * std::tan(angle / 2) * nearest;
    return OffCenterPerspective(-half.x, half.x, -half.y, half.y, nearest, farthest);
}

// By hand, because GLM's left-handed frustum shifts the window to the wrong side.
Mat4 Camera::OffCenterPerspective(float left, float right, float bottom, float top, float nearClip, float farClip) {
    const Vec3 size(right - left, top - bottom, farClip - nearClip);
    return Mat4(Vec4(2 * nearClip / size.x, 0, 0, 0), Vec4(0, 2 * nearClip / size.y, 0, 0),
                Vec4(-(right + left) / size.x, -(top + bottom) / size.y, (farClip + nearClip) / size.z, 1),
                Vec4(0, 0, -2 * farClip * nearClip / size.z, 0));
}

Vec3 Camera::WorldToViewport(Vec3 point) const {
    const Vec3 seen = Object().DirectionToLocal(point - Object().Position());
    const Vec4 clip = Projection() * Vec4(seen, 1);
    if (clip.w == 0) return {0, 0, seen.z};
    return {Vec2(clip) / clip.w * 0.5f + 0.5f, seen.z};
}

Vec3 Camera::WorldToScreen(Vec3 point) const {
    const Vec3 seen = WorldToViewport(point);
    return {ViewportToScreen(Vec2(seen)), seen.z};
}

Vec3 Camera::ViewportToWorld(Vec3 point) const {
    return Object().Position() + Object().DirectionToWorld(UnprojectAt(Projection(), Vec2(point), point.z));
}

Vec3 Camera::ScreenToWorld(Vec3 point) const { return ViewportToWorld({ScreenToViewport(Vec2(point)), point.z}); }

Vec2 Camera::ViewportToScreen(Vec2 point) const {
    const Rect area = PixelRect();
    return area.Min() + point * area.Size();
}

Vec2 Camera::ScreenToViewport(Vec2 point) const {
    const Rect area = PixelRect();
    return (point - area.Min()) / glm::max(area.Size(), 1.f);
}

Ray Camera::ViewportToRay(Vec2 point) const {
    const Mat4 projection = Projection();
    const Vec3 along = UnprojectAt(projection, point, 2) - UnprojectAt(projection, point, 1);
    return {ViewportToWorld({point, nearClip}), Object().DirectionToWorld(Math::Normalized(along))};
}
