#include "game/shell/frontend/FrontEndCamera.h"

#include <algorithm>

#include "engine/input/Input.h"
#include "engine/input/PointerEvents.h"
#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "engine/scene/SceneObject.h"
#include "game/presentation/cameras/CameraManager.h"
#include "game/presentation/cameras/FECameraRotationLimits.h"
#include "game/presentation/cameras/OffCenterProjection.h"
#include "game/shell/Global.h"
#include "game/ui/input/ZRMouse.h"
#include "game/ui/screens/UIScreen.h"
#include "game/ui/screens/ZRUIScreenManager.h"

namespace front_end_camera {

constexpr float k_fWideScreenFoV = 45;           // degrees
constexpr float k_fNarrowScreenFoV = 52;         // degrees
constexpr float k_fMaxPhotoModeCameraRoll = 20;  // degrees
constexpr float kLowestPitch = -45;              // degrees
constexpr float kHighestPitch = 20;              // degrees
constexpr float kSoftEdge = 7.5f;                // degrees from a limit at which the orbit slows down
constexpr float kNarrowestWideScreen = 1.5f;
constexpr float kNarrowestViewed = 4 / 3.f;  // narrower screens see no less from left to right
constexpr float k_fPhotoModeOffCenterProjectionY = -0.04f;
constexpr int k_isDraggingCameraFrames = 2;
constexpr float k_isDraggingCameraDistThreshold = 0.025f;  // of the screen's width
constexpr float kAnchorPace = 2;                           // share of its distance from the pointer, per second
constexpr float kDragGain = 400;                           // degrees per second, at a screen's height from the anchor
constexpr float kDamping = 2;                              // share of the speed, per second
constexpr float kPivotHeight = 5;                          // metres

struct Aspect {
    float s_aspectModifier = 1;
};

float MoveWithin(float angle, float step, float low, float high) {
    const float room = step > 0 ? high - angle : angle - low;
    return Math::Clamp(angle + step * Math::Clamp01(room / kSoftEdge), low, high);
}

Vec2 ClipPlanesOf(const Camera& camera) { return {camera.nearClip, camera.farClip}; }

void SetClipPlanes(Camera& camera, Vec2 planes) {
    camera.nearClip = planes.x;
    camera.farClip = planes.y;
}

// The view's degrees from bottom to top.
float FieldOfView(bool wide) {
    const float degrees = wide ? k_fWideScreenFoV : k_fNarrowScreenFoV;
    return Screen::Aspect() < kNarrowestViewed ? CameraManager::CorrectFoV(degrees, kNarrowestViewed, 1) : degrees;
}

bool LetsDragsThrough(const SceneObject* hit) { return hit->Tag() == "CanDragCameraThrough"; }

}  // namespace front_end_camera

float FrontEndCamera::AspectModifier() { return PerRun<front_end_camera::Aspect>().s_aspectModifier; }

void FrontEndCamera::MeasureAspect() const {
    constexpr float kWide = 16 / 9.f, kNarrow = 4 / 3.f;
    const float aspect = m_camera ? m_camera->Aspect() : Screen::Aspect();
    PerRun<front_end_camera::Aspect>().s_aspectModifier = (kWide - aspect) / (kWide - kNarrow);
}

void FrontEndCamera::Bind(Camera* camera, SceneObject* positions, SceneObject* knight) {
    m_camera = camera;
    m_positions = positions;
    m_knight = knight;
    MeasureAspect();
}

SceneObject* FrontEndCamera::FindPosition(std::string_view name) const {
    if (!m_positions) return nullptr;
    const auto found = std::ranges::find(m_positions->Children(), name, &SceneObject::Name);
    return found == m_positions->Children().end() ? nullptr : *found;
}

// A narrow screen has some views of its own.
SceneObject* FrontEndCamera::PositionFor(std::string_view name) const {
    SceneObject* narrow = AspectModifier() > 0.5f ? FindPosition(std::string(name) + "_43") : nullptr;
    return narrow ? narrow : FindPosition(name);
}

bool FrontEndCamera::CanBlend(std::string_view source, std::string_view target) const {
    const SceneObject* from = FindPosition(source);
    const SceneObject* to = FindPosition(target);
    return !from || !to || from->Tag() == to->Tag();
}

void FrontEndCamera::Change(std::string_view name, bool instant, Vec3 offset, float speed) {
    using namespace front_end_camera;
    SceneObject* target = PositionFor(name);
    if (!target || !m_camera) return;

    instant |= !m_3DCamTarget;  // the first view has none to glide from
    GlideFromHere();
    m_photoMode.enabled = false;  // a page that overtakes its own leaves it no time to end it
    if (instant) m_f3DCamLerp = 0;
    m_cameraTransitionSpeed = speed;
    m_cameraChangeWithFade = !instant && !CanBlend(m_cameraName, name);
    m_screenAtStartOfCamChange = ZRUIScreenManager::GetInstance().GetCurrentScreen();
    m_cameraName = name;
    m_3DCamTarget = target;
    m_3DCamTargetOffset = Math::TransformVector(target->LocalToWorld(), offset);
    m_camRotLimits = target->Get<FECameraRotationLimits>();
    m_cameraRot = m_cameraRotVel = {};
    EndDrag();

    m_clipPlanes.reset();
    const Camera* lens = target->Get<Camera>();
    if (lens && !instant) m_clipPlanes = ClipPlanes{ClipPlanesOf(*m_camera), ClipPlanesOf(*lens)};
    if (lens && instant) SetClipPlanes(*m_camera, ClipPlanesOf(*lens));
    if (instant) m_camera->Object().SetPlace(target->Position() + m_3DCamTargetOffset, target->Rotation());
}

void FrontEndCamera::GlideFromHere() {
    const auto* projection = m_camera->Object().Get<OffCenterProjection>();
    m_source = {m_camera->Object().Position(), m_camera->Object().Rotation()};
    m_sourceYOfs = projection ? projection->YOfs : 0;
    m_sourceFieldOfView = m_camera->fieldOfView;
    m_f3DCamLerp = 1;
}

void FrontEndCamera::EnablePhotoMode(bool enable, std::string_view zoomedName, std::string_view pivotName) {
    // Half-way through a glide its end moves, and the view would jump.
    if (m_camera && m_f3DCamLerp > 0 && m_photoMode.enabled != enable) GlideFromHere();
    m_photoMode.enabled = enable;
    m_photoMode.zoomed = FindPosition(zoomedName);
    m_photoMode.pivot = FindPosition(pivotName);
    m_photoMode.zoomedLimits = m_photoMode.zoomed ? m_photoMode.zoomed->Get<FECameraRotationLimits>() : nullptr;
}

void FrontEndCamera::SetPhotoModeParams(float zoom, float roll, Vec2 pan) {
    m_photoMode.zoom = zoom;
    m_photoMode.roll = roll;
    m_photoMode.pan = pan;
}

void FrontEndCamera::Step(float dt) {
    using namespace front_end_camera;
    if (!m_camera || !m_3DCamTarget) return;
    if (m_isDraggingCamera > 0) --m_isDraggingCamera;
    FollowWindow();

    const ZRUIScreen* current = ZRUIScreenManager::GetInstance().GetCurrentScreen();
    const UIScreen* screen = current ? current->As<UIScreen>() : nullptr;
    if (screen && screen->IsCameraRotationAllowed()) {
        FollowPointer(dt);
        Turn(dt);
    } else {
        m_cameraRot = m_cameraRotVel = {};
        EndDrag();
    }

    const View view = OrbitView();
    const float old = AdvanceChange(dt);
    const bool wide = m_photoMode.enabled || Screen::Aspect() >= kNarrowestWideScreen;
    m_camera->fieldOfView = Math::Lerp(FieldOfView(wide), m_sourceFieldOfView, old);
    m_camera->Object().SetPlace(Math::Lerp(view.position, m_source.position, old),
                                Math::Slerp(view.rotation, m_source.rotation, old));
    if (auto* projection = m_camera->Object().Get<OffCenterProjection>()) {
        const float own = m_photoMode.enabled ? k_fPhotoModeOffCenterProjectionY : 0;
        projection->YOfs = Math::Lerp(own, m_sourceYOfs, old);
    }
    if (m_clipPlanes) SetClipPlanes(*m_camera, Math::Lerp(m_clipPlanes->target, m_clipPlanes->source, old));
}

// It may have become narrow, or wide again.
void FrontEndCamera::FollowWindow() {
    SceneObject* target = PositionFor(m_cameraName);
    if (!target || target == m_3DCamTarget) return;
    m_3DCamTarget = target;
    m_camRotLimits = target->Get<FECameraRotationLimits>();
}

void FrontEndCamera::FollowPointer(float dt) {
    using namespace front_end_camera;
    const bool touched = Input::HasTouchScreen() && !Input::Touches().empty();
    const Vec2 pointer = touched ? Input::Touches().front().position : Vec2(ZRMouse::Position());
    if (ZRMouse::GetButtonDown(0) && std::ranges::all_of(PointerEvents::HitsAt(pointer), LetsDragsThrough))
        m_cameraDragStart = pointer;
    if (!m_cameraDragStart) return;

    Vec2& anchor = *m_cameraDragStart;
    if (IsDragging() || glm::distance(pointer, anchor) > k_isDraggingCameraDistThreshold * Screen::Size().x)
        m_isDraggingCamera = k_isDraggingCameraFrames;
    anchor = Math::Lerp(anchor, pointer, kAnchorPace * dt);
    m_cameraRotVel = (pointer - anchor) / Screen::Size().y * kDragGain;
    if (!ZRMouse::GetButton(0) && !ZRMouse::GetButtonDown(0)) EndDrag();
}

void FrontEndCamera::Turn(float dt) {
    using namespace front_end_camera;
    m_cameraRotVel *= 1 - kDamping * dt;
    const Vec2 step = m_cameraRotVel * dt;
    if (!m_camRotLimits) {
        m_cameraRot = {m_cameraRot.x + step.x, Math::Clamp(m_cameraRot.y + step.y, kLowestPitch, kHighestPitch)};
        return;
    }

    const FECameraRotationLimits& own = *m_camRotLimits;
    const FECameraRotationLimits& zoomed =
        m_photoMode.enabled && m_photoMode.zoomedLimits ? *m_photoMode.zoomedLimits : own;
    const Vec2 low = Math::Lerp(Vec2(own.XMin, own.YMin), Vec2(zoomed.XMin, zoomed.YMin), m_photoMode.zoom);
    const Vec2 high = Math::Lerp(Vec2(own.XMax, own.YMax), Vec2(zoomed.XMax, zoomed.YMax), m_photoMode.zoom);
    m_cameraRot.x = own.XMin == own.XMax ? m_cameraRot.x + step.x : MoveWithin(m_cameraRot.x, step.x, low.x, high.x);
    m_cameraRot.y = MoveWithin(m_cameraRot.y, step.y, low.y, high.y);
}

FrontEndCamera::View FrontEndCamera::OrbitView() const {
    using namespace front_end_camera;
    View view{m_3DCamTarget->Position() + m_3DCamTargetOffset, m_3DCamTarget->Rotation()};
    Vec3 pivot = (m_knight ? m_knight->Position() : Vec3()) + Math::kUp * kPivotHeight;
    if (const PhotoMode& photo = m_photoMode; photo.enabled) {
        if (photo.zoomed)
            view = {Math::Lerp(view.position, photo.zoomed->Position(), photo.zoom),
                    Math::Slerp(view.rotation, photo.zoomed->Rotation(), photo.zoom)};
        if (photo.pivot) pivot = Math::Lerp(pivot, photo.pivot->Position(), photo.zoom);
        view.rotation *= Math::FromEuler({-photo.pan.y, photo.pan.x, photo.roll * k_fMaxPhotoModeCameraRoll});
    }

    // The pitch is about the right of the turned view. The camera's own lags a frame, and would tilt the horizon.
    const Quat yaw = Math::AngleAxis(m_cameraRot.x, Math::kUp);
    const Quat orbit = Math::AngleAxis(-m_cameraRot.y, yaw * view.rotation * Math::kRight) * yaw;
    return {pivot + orbit * (view.position - pivot), orbit * view.rotation};
}

float FrontEndCamera::AdvanceChange(float dt) {
    if (!m_cameraChangeWithFade) {
        m_f3DCamLerp = std::max(0.f, m_f3DCamLerp - dt * m_cameraTransitionSpeed);
        Global::SetFE3DFadeQuadState(0);
        return Math::SmoothStep(0, 1, m_f3DCamLerp);
    }

    ZRUIScreen* screen = ZRUIScreenManager::GetInstance().GetCurrentScreen();
    const bool changed = screen != m_screenAtStartOfCamChange;
    const float veil = screen ? 1 - screen->GetFadeValue() : 0;
    Global::SetFE3DFadeQuadState(veil);
    if (changed && veil <= 0) {
        m_f3DCamLerp = 0;
        m_cameraChangeWithFade = false;
    }
    return changed ? 0 : 1;
}
