/*
 * Times the placing of the knight on the floor, turns and scales it under the player's fingers,
 * shows the progress and reports when a proximity sensor meets its body. The plane controller
 * leads: each late frame it either rests, clearing its two timers and reading touches once the
 * knight is placed, or advances the timers until PlaceKnight runs. The reticle reads the
 * controller's two progress values and blends its scales and fill towards them. The mesh collision
 * finds PhotoModeAR by itself and works apart from the other two.
 */
#include "game/screens/knight/photo/PhotoModeAR_Placement.h"

#include "engine/canvas/Image.h"
#include "engine/data/Fields.h"
#include "engine/input/Input.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Contact.h"
#include "engine/physics/Physics.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/SceneObject.h"
#include "game/presentation/rendering/ZRPhotoCapture.h"
#include "game/screens/knight/photo/DetectTouchMovement.h"
#include "game/screens/knight/photo/PhotoModeAR.h"
#include "game/screens/knight/photo/PhotoModeAR_DemoSequence.h"
#include "game/screens/knight/photo/PhotoModeAR_Interface.h"
#include "game/screens/knight/photo/UIScreen_KnightPhoto.h"
#include "game/services/analytics/Analytics.h"
#include "game/shell/FrontEnd.h"
#include "game/ui/widgets/CanvasGroupAlphaController.h"

namespace photo_mode_ar_placement {

constexpr float kLongestRay = 10000;      // metres
constexpr float kTurnPerRotation = -300;  // of the fingers' turn
constexpr float kPinchPerRange = 3500;    // pixels for the whole range of sizes
// Must equal the tag on the object that carries the sensor's collider, or NoticeSensor lets its
// contacts pass unreported.
constexpr std::string_view kSensorTag = "ARCameraProximitySensor";

}  // namespace photo_mode_ar_placement

// The floor

void PhotoModeAR_PlaneHitController::Describe(Fields<PhotoModeAR_PlaneHitController>& f) {
    f.Base<Component>();
    FIELD(m_xLimit);
    FIELD(m_yLimit);
    FIELD(m_modelProxyTransform);
    FIELD(m_currentGazedAtTransform);
    FIELD(m_timeToActivatePlane);
    FIELD(m_timeToPlaceItem);
    FIELD(m_placementStabilityDelta);
    FIELD(m_placementCoolDownTime);
    FIELD(m_layerMask);
    FIELD(m_debugTest);
    FIELD(m_touchCooldownLimit);
    FIELD(m_photoModeAr);
}

// Runs from 0 to 1: a counter of 0.5 against a limit of 2 gives 0.25, and anything beyond the
// limit stays 1. The limit has to be above zero, as a cleared counter would otherwise mean 0 / 0.
float PhotoModeAR_PlaneHitController::GetNormalisedPlaneDetectionProgress() const {
    return Math::Clamp01(m_timeToActivatePlaneCounter / m_timeToActivatePlane);
}

float PhotoModeAR_PlaneHitController::GetNormalisedItemPlacementProgress() const {
    return Math::Clamp01(m_timeToPlaceItemCounter / m_timeToPlaceItem);
}

SceneObject* PhotoModeAR_PlaneHitController::GetPlaneGazeIntersectionTransform() const {
    return m_planeFoundThisFrame ? m_currentGazedAtTransform.Get() : nullptr;
}

bool PhotoModeAR_PlaneHitController::IsCameraStable(Vec3 previous, Vec3 current) const {
    return glm::distance(previous, current) < m_placementStabilityDelta;
}

bool PhotoModeAR_PlaneHitController::IsValidViewportPosition(Vec2 point) const {
    // In each limit x is the lower and y the upper bound, both excluded: with 0.2 and 0.8, a point
    // at 0.2 fails and one at 0.5 passes.
    return point.x > m_xLimit.x && point.x < m_xLimit.y && point.y > m_yLimit.x && point.y < m_yLimit.y;
}

bool PhotoModeAR_PlaneHitController::RaycastTest(const Ray& ray) const {
    return Physics::Raycast(ray, photo_mode_ar_placement::kLongestRay, m_layerMask).has_value();
}

void PhotoModeAR_PlaneHitController::FindPhotoMode() {
    const FrontEnd* frontEnd = m_photoModeAr ? nullptr : FrontEnd::GetInstance();
    if (frontEnd && frontEnd->GetPhotoCapture()) m_photoModeAr = frontEnd->GetPhotoCapture()->GetPhotoModeAR();
}

void PhotoModeAR_PlaneHitController::OnLateFrame(float dt) {
    // Cleared before any touch is read, since the touch cooldown at the end of this method must
    // see this frame's touches alone.
    m_touchManipulatedThisFrame = false;
    FindPhotoMode();
    if (m_placementCoolDown) {
        m_placementCoolDownTimeCounter += dt;
        m_placementCoolDown = m_placementCoolDownTimeCounter <= m_placementCoolDownTime;
    }

    const bool panelOpen =
        UIScreen_KnightPhoto::IsSharingPanelActive() || UIScreen_KnightPhoto::IsInteractionHelpPanelActive();
    // True only with m_photoModeAr set, which lets the visibility test below and TurnAndScale use
    // it unchecked.
    const bool placed = m_photoModeAr && m_photoModeAr->GetProxyTransformPlaced();
    const bool resting = m_placementCoolDown || panelOpen || PhotoModeAR_DemoSequence::IsPlaying() ||
                         (placed && m_photoModeAr->IsKnightVisible());
    if (resting || !m_debugTest) {
        // A rest throws away the progress made so far. With m_debugTest off this branch is always
        // taken, so the timers stay at zero, but touches are still read only in a real rest.
        m_timeToActivatePlaneCounter = m_timeToPlaceItemCounter = 0;
        const bool free = placed && !panelOpen && !PhotoModeAR_ButtonInteractionMonitor::IsArKitButtonPressed();
        if (resting && free) ProcessTouches();
    } else {
        AdvancePlacement(dt);
    }

    // A touched frame sets the counter back to 0, and m_touchManipulationActive drops only when
    // the untouched time exceeds the limit. With a limit of 0.5 and frames of 0.2 s that is the
    // third untouched frame, at 0.6.
    m_touchCooldownCounter = m_touchManipulatedThisFrame ? 0 : m_touchCooldownCounter + dt;
    if (m_touchManipulatedThisFrame) m_touchManipulationActive = true;
    if (m_touchCooldownCounter > m_touchCooldownLimit) m_touchManipulationActive = false;
}

void PhotoModeAR_PlaneHitController::AdvancePlacement(float dt) {
    const Vec3 gaze = m_currentGazedAtTransform ? m_currentGazedAtTransform->Position() : Vec3();
    m_previousGazePosition = gaze;
    // Two stages in turn: with both limits at 1 and frames of 0.5 s this counter reads 0.5, 1.0
    // and 1.5, and only 1.5 passes. The second counter starts in that same call and, if not set
    // back, reaches 1.5 two calls later, so PlaceKnight runs in the fifth.
    m_timeToActivatePlaneCounter += dt;
    if (m_timeToActivatePlaneCounter <= m_timeToActivatePlane) return;
    m_timeToPlaceItemCounter = IsCameraStable(m_previousGazePosition, gaze) ? m_timeToPlaceItemCounter + dt : 0;
    if (m_timeToPlaceItemCounter > m_timeToPlaceItem) PlaceKnight();
}

void PhotoModeAR_PlaneHitController::PlaceKnight() {
    m_timeToPlaceItemCounter = 0;
    if (m_photoModeAr) {
        m_photoModeAr->SetProxyTransformPlaced(true);
        m_photoModeAr->SetModelScale_Custom(Vec3(1));
    }
    // The detection timer went on counting through the second stage, so the value sent covers both
    // stages. It must not be cleared before this call.
    Analytics::GetCastedInstance().RecordEvent_PhotoModeARKnightPlaced(m_timeToActivatePlaneCounter);
    m_placementCoolDown = true;
    m_placementCoolDownTimeCounter = 0;
}

void PhotoModeAR_PlaneHitController::ProcessTouches() {
    const std::span<const Touch> touches = Input::Touches();
    if (!m_modelProxyTransform || touches.empty()) return;
    // One finger drags, and so do three or more, of which just the first is followed.
    if (touches.size() == 2)
        TurnAndScale();
    else
        Drag(touches.front());
}

void PhotoModeAR_PlaneHitController::TurnAndScale() {
    using namespace photo_mode_ar_placement;
    DetectTouchMovement::Calculate();
    // Two fingers held still do not count as handling, so the touch cooldown can run out under
    // them.
    if (DetectTouchMovement::pinchDistanceDelta != 0 || DetectTouchMovement::turnAngleDelta != 0)
        m_touchManipulatedThisFrame = true;
    // A turn delta of 10 becomes 10 / -300 * 360 = -12, added to the proxy's y angle; the negative
    // constant reverses the direction.
    const float turn = DetectTouchMovement::turnAngleDelta / kTurnPerRotation * 360;
    m_modelProxyTransform->SetEuler(m_modelProxyTransform->Euler() + Vec3(0, turn, 0));
    m_photoModeAr->AdjustScaleNormalised(DetectTouchMovement::pinchDistanceDelta / kPinchPerRange);
}

void PhotoModeAR_PlaneHitController::Drag(const Touch& touch) {
    const Camera* camera = Camera::Main();
    if (touch.phase == TouchPhase::Began && camera) {
        // The new finger is adopted even when its ray misses; the type None then makes its later
        // moves count for nothing.
        m_touchID = touch.fingerId;
        const bool hit = RaycastTest(camera->ScreenToRay(touch.position));
        const Vec2 knight = camera->WorldToViewport(m_modelProxyTransform->Position());
        m_interactionType = hit ? InteractionType::UpdateConstant : InteractionType::None;
        m_touchOffset = hit ? knight - camera->ScreenToViewport(touch.position) : Vec2();
        m_touchManipulatedThisFrame = hit;
    }
    // Drops a finger whose start did not come through here, for example one that first touched
    // while another was down.
    if (touch.fingerId != m_touchID) return;
    if (touch.phase == TouchPhase::Moved && m_interactionType == InteractionType::UpdateConstant)
        m_touchManipulatedThisFrame = true;
    if (touch.phase == TouchPhase::Ended && m_interactionType == InteractionType::UpdateOnEnd) m_touchID = -1;
}

// The reticle

void PhotoModeAR_PlacementReticleAnimationMarkup::Describe(Fields<PhotoModeAR_PlacementReticleAnimationMarkup>& f) {
    f.Base<Component>();
    FIELD(m_animationTransform);
    FIELD(m_componentToAnimate);
    FIELD(m_minScale);
    FIELD(m_maxScale);
    FIELD(m_animationBlendSpeed);
}

void PhotoModeAR_PlacementReticleAnimationMarkup::OnFrame(float dt) {
    m_currentAnimationTime = Math::MoveTowards(m_currentAnimationTime, m_animationTarget, m_animationBlendSpeed * dt);
    if (!m_animationTransform || m_componentToAnimate == Axis::none) return;
    Vec3 scale = m_animationTransform->LocalScale();
    // The cast minus one turns the axis into a component index, which is why none has to be turned
    // away first. With a range of 0.5 to 1.5, a blend of 0.25 gives 0.75; the other two components
    // keep their values.
    scale[static_cast<int>(m_componentToAnimate) - 1] = Math::Lerp(m_minScale, m_maxScale, m_currentAnimationTime);
    m_animationTransform->SetLocalScale(scale);
}

void PhotoModeAR_PlacementReticle::Describe(Fields<PhotoModeAR_PlacementReticle>& f) {
    f.Base<Component>();
    FIELD(m_placementNodes);
    FIELD(m_reticleContainer);
    FIELD(m_searchingContainer);
    FIELD(m_placingContainer);
    FIELD(m_placementFill);
    FIELD(m_animationFillBlendSpeed);
    FIELD(m_animationCurveFill);
    FIELD(m_reticleRotationBlendSpeed);
    FIELD(m_defaultReticleRotationMarker);
}

void PhotoModeAR_PlacementReticle::Reset() {
    if (m_searchingContainer && m_placingContainer) {
        m_searchingContainer->Hide(true);
        m_placingContainer->Hide(true);
    }
    if (!m_defaultReticleRotationMarker) return;
    m_targetRotation = m_defaultReticleRotationMarker->Rotation();
    // Set at once, while OnFrame would turn it there step by step.
    if (m_reticleContainer) m_reticleContainer->SetRotation(m_targetRotation);
}

void PhotoModeAR_PlacementReticle::OnFirstFrame() {
    if (m_defaultReticleRotationMarker) m_targetRotation = m_defaultReticleRotationMarker->Rotation();
    const FrontEnd* frontEnd = FrontEnd::GetInstance();
    const ZRPhotoCapture* capture = frontEnd ? frontEnd->GetPhotoCapture() : nullptr;
    m_photoMode = capture ? capture->GetPhotoModeAR() : nullptr;
    // Without a photo mode there is no detector, so testing the detector in OnFrame covers both.
    // The lookup is made once; if it fails the reticle stays idle.
    m_planeDetector = m_photoMode ? m_photoMode->GetPlaneDetector() : nullptr;
}

void PhotoModeAR_PlacementReticle::OnFrame(float dt) {
    if (!m_planeDetector || !m_searchingContainer || !m_placingContainer) return;
    if (m_photoMode->IsKnightVisible() || PhotoModeAR_DemoSequence::IsPlaying()) {
        // The blends further down go on while both are hidden, so nodes and fill run back as the
        // plane controller clears its timers.
        m_searchingContainer->Hide(false);
        m_placingContainer->Hide(false);
        m_searchModeInfo = ArSearchMode::KnightVisible;
    } else {
        Search();
    }

    for (const Ref<PhotoModeAR_PlacementReticleAnimationMarkup>& node : m_placementNodes)
        if (node) node->UpdateScaleAnimationTarget(m_planeDetector->GetNormalisedPlaneDetectionProgress());
    // Keeps the blend as it was before the curve; storing the curve's result instead would bend it
    // again every frame.
    m_animationPreviousBlendAmount =
        Math::MoveTowards(m_animationPreviousBlendAmount, m_planeDetector->GetNormalisedItemPlacementProgress(),
                          m_animationFillBlendSpeed * dt);
    if (m_placementFill) m_placementFill->SetFillAmount(m_animationCurveFill.Evaluate(m_animationPreviousBlendAmount));
    if (!m_reticleContainer) return;
    m_reticleContainer->SetRotation(
        Math::RotateTowards(m_reticleContainer->Rotation(), m_targetRotation, m_reticleRotationBlendSpeed * dt));
}

void PhotoModeAR_PlacementReticle::Search() {
    const bool found = m_planeDetector->GetPlaneFoundThisFrame();
    const bool placing = found && m_planeDetector->GetNormalisedPlaneDetectionProgress() >= 1;
    m_searchModeInfo = placing ? ArSearchMode::PlacingKnight : ArSearchMode::SearchingForPlane;
    // Shown in both modes: placing only adds its own container to it.
    m_searchingContainer->Show(false);
    if (placing)
        m_placingContainer->Show(false);
    else
        m_placingContainer->Hide(false);
    // If the chosen transform is missing, the last target rotation stays in force.
    const SceneObject* facing =
        found ? m_planeDetector->GetPlaneGazeIntersectionTransform() : m_defaultReticleRotationMarker.Get();
    if (facing) m_targetRotation = facing->Rotation();
}

// The knight's body

void PhotoModeAR_MeshCollision::Describe(Fields<PhotoModeAR_MeshCollision>& f) {
    f.Base<Component>();
    FIELD(m_rb);
    FIELD(m_collisionMode);
}

void PhotoModeAR_MeshCollision::OnCreated() {
    if (!m_rb) m_rb = Object().Get<RigidBody>();
    if (!m_rb) return;
    // Kinematic and without gravity, the body can take part in contacts while physics neither
    // drops nor pushes it.
    m_rb->SetGravity(false);
    m_rb->SetKinematic(true);
}

void PhotoModeAR_MeshCollision::OnFrame(float) {
    const FrontEnd* frontEnd = m_photoModeAr ? nullptr : FrontEnd::GetInstance();
    if (frontEnd && frontEnd->GetPhotoCapture()) m_photoModeAr = frontEnd->GetPhotoCapture()->GetPhotoModeAR();
    if (std::exchange(m_arPrevEnabled, PhotoModeAR::GetArEnabled())) DisableCollisionMesh();
}

void PhotoModeAR_MeshCollision::EnableCollisionMesh() {
    switch (m_collisionMode) {
    case CollisionMode::OnAttachedPerminent: return;
    case CollisionMode::OnAttachedAROnly:
        if (MeshCollider* own = Object().Get<MeshCollider>()) own->SetEnabled(true);
        return;
    case CollisionMode::SearchChildrenForRenders:
        m_renderers.clear();
        for (Renderer* renderer : Object().GetAllBelow<Renderer>()) m_renderers.emplace_back(renderer);
        // GetOrAdd keeps a second enabling from piling another collider onto the same renderer.
        // The list is rebuilt first because DisableCollisionMesh goes by it.
        for (const Ref<Renderer>& renderer : m_renderers) renderer->Object().GetOrAdd<MeshCollider>();
        return;
    }
}

void PhotoModeAR_MeshCollision::DisableCollisionMesh() {
    switch (m_collisionMode) {
    case CollisionMode::OnAttachedPerminent: return;
    case CollisionMode::OnAttachedAROnly:
        if (MeshCollider* own = Object().Get<MeshCollider>()) own->SetEnabled(false);
        return;
    case CollisionMode::SearchChildrenForRenders:
        for (const Ref<Renderer>& renderer : m_renderers)
            if (MeshCollider* body = renderer ? renderer->Object().Get<MeshCollider>() : nullptr) body->Destroy();
        return;
    }
}

void PhotoModeAR_MeshCollision::OnTriggerEntered(Collider& other) { NoticeSensor(other); }

void PhotoModeAR_MeshCollision::OnContact(const Contact& contact) { NoticeSensor(contact.other); }

// Triggers and contacts both end here. Until OnFrame has found the photo mode, a touch by the
// sensor is dropped rather than kept for later.
void PhotoModeAR_MeshCollision::NoticeSensor(const Collider& other) {
    if (m_photoModeAr && other.Object().Tag() == photo_mode_ar_placement::kSensorTag)
        m_photoModeAr->OnKnightProximitySensorTriggerEntered();
}
