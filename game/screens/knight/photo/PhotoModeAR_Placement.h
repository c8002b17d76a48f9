#pragma once

#include <vector>

#include "engine/core/EnumNames.h"
#include "engine/math/Curve.h"
#include "engine/math/Geometry.h"
#include "engine/scene/Component.h"
#include "engine/scene/Layers.h"

class CanvasGroupAlphaController;
class Image;
class PhotoModeAR;
class Renderer;
class RigidBody;
struct Touch;

// How the knight finds its place in the player's room. Nothing on this platform ever finds a floor, so the search goes
// on for ever, except in the test mode.

// Times how long a floor has been found and the view held steady, places the knight, and lets fingers turn and scale
// it.
class PhotoModeAR_PlaneHitController final : public Component {
public:
    enum class InteractionType { None, UpdateConstant, UpdateOnEnd };

    static void Describe(Fields<PhotoModeAR_PlaneHitController>& f);

    float GetNormalisedPlaneDetectionProgress() const;
    float GetNormalisedItemPlacementProgress() const;
    SceneObject* GetPlaneGazeIntersectionTransform() const;  // none while no floor is found
    bool GetPlaneFoundThisFrame() const { return m_planeFoundThisFrame; }
    bool GetTouchManipulationActive() const { return m_touchManipulationActive; }
    bool IsCameraStable(Vec3 previous, Vec3 current) const;
    bool IsValidViewportPosition(Vec2 point) const;
    bool RaycastTest(const Ray& ray) const;

    void OnLateFrame(float dt) override;

private:
    void FindPhotoMode();
    void AdvancePlacement(float dt);
    void PlaceKnight();
    void ProcessTouches();
    void TurnAndScale();
    void Drag(const Touch& touch);

    Vec2 m_xLimit{0, 1}, m_yLimit{0, 1};  // of the viewport
    Ref<SceneObject> m_modelProxyTransform, m_currentGazedAtTransform;
    float m_timeToActivatePlane = 0.5f;      // seconds
    float m_timeToPlaceItem = 3;             // seconds
    float m_placementStabilityDelta = 0.1f;  // metres
    float m_placementCoolDownTime = 2;       // seconds
    LayerMask m_layerMask = LayerMask::Everything();
    bool m_debugTest = false;           // placing goes on without a floor
    float m_touchCooldownLimit = 0.5f;  // seconds
    Ref<PhotoModeAR> m_photoModeAr;

    Vec3 m_previousGazePosition;
    bool m_planeFoundThisFrame = false;
    float m_timeToActivatePlaneCounter = 0;
    float m_timeToPlaceItemCounter = 0;
    bool m_placementCoolDown = false;
    float m_placementCoolDownTimeCounter = 0;
    InteractionType m_interactionType = InteractionType::None;
    int m_touchID = -1;
    Vec2 m_touchOffset;  // in the viewport
    bool m_touchManipulatedThisFrame = false;
    bool m_touchManipulationActive = false;
    float m_touchCooldownCounter = 0;
};

// One part of the reticle that grows with the search.
class PhotoModeAR_PlacementReticleAnimationMarkup final : public Component {
public:
    enum class Axis { none, x, y, z };
    friend ENUM_NAMES(Axis, none, x, y, z);

    static void Describe(Fields<PhotoModeAR_PlacementReticleAnimationMarkup>& f);

    void UpdateScaleAnimationTarget(float value) { m_animationTarget = value; }

    void OnEnabled() override { m_currentAnimationTime = 0; }
    void OnFrame(float dt) override;

private:
    Ref<SceneObject> m_animationTransform;
    Axis m_componentToAnimate = Axis::none;
    float m_minScale = 0.15f;
    float m_maxScale = 1;
    float m_animationBlendSpeed = 0.2f;  // per second

    float m_currentAnimationTime = 1;
    float m_animationTarget = 1;
};

// Shows how the search and the placing get on.
class PhotoModeAR_PlacementReticle final : public Component {
public:
    enum class ArSearchMode { None, SearchingForPlane, PlacingKnight, KnightVisible };
    friend ENUM_NAMES(ArSearchMode, None, SearchingForPlane, PlacingKnight, KnightVisible);

    static void Describe(Fields<PhotoModeAR_PlacementReticle>& f);

    void Reset();
    ArSearchMode GetSearchModeInfo() const { return m_searchModeInfo; }
    static bool InTestMode() { return false; }

    void OnFirstFrame() override;
    void OnFrame(float dt) override;

private:
    void Search();

    std::vector<Ref<PhotoModeAR_PlacementReticleAnimationMarkup>> m_placementNodes;
    Ref<SceneObject> m_reticleContainer;
    Ref<CanvasGroupAlphaController> m_searchingContainer, m_placingContainer;
    Ref<Image> m_placementFill;
    float m_animationFillBlendSpeed = 2.5f;           // per second
    Curve m_animationCurveFill;                       // from progress to fill
    float m_reticleRotationBlendSpeed = 200;          // degrees per second
    Ref<SceneObject> m_defaultReticleRotationMarker;  // while no floor is found

    float m_animationPreviousBlendAmount = 0;
    Ref<PhotoModeAR> m_photoMode;
    Ref<PhotoModeAR_PlaneHitController> m_planeDetector;
    Quat m_targetRotation{1, 0, 0, 0};
    ArSearchMode m_searchModeInfo = ArSearchMode::SearchingForPlane;
};

// Gives the knight a body, so that the photo mode notices when the camera is inside it.
class PhotoModeAR_MeshCollision final : public Component {
public:
    enum class CollisionMode { SearchChildrenForRenders, OnAttachedPerminent, OnAttachedAROnly };
    friend ENUM_NAMES(CollisionMode, SearchChildrenForRenders, OnAttachedPerminent, OnAttachedAROnly);

    static void Describe(Fields<PhotoModeAR_MeshCollision>& f);

    void EnableCollisionMesh();
    void DisableCollisionMesh();

    void OnCreated() override;
    void OnFrame(float dt) override;
    void OnTriggerEntered(Collider& other) override;
    void OnContact(const Contact& contact) override;

private:
    void NoticeSensor(const Collider& other);

    Ref<RigidBody> m_rb;
    CollisionMode m_collisionMode = CollisionMode::OnAttachedAROnly;

    std::vector<Ref<Renderer>> m_renderers;
    bool m_arPrevEnabled = false;
    Ref<PhotoModeAR> m_photoModeAr;
};
