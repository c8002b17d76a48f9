#pragma once

#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "engine/math/Geometry.h"
#include "engine/scene/Component.h"
#include "engine/scene/Routine.h"
#include "game/items/Forward.h"

class Collider;
class EnvironmentModifier;
class Material;
class PhotoModeAR_PlacementReticle;
class PhotoModeAR_PlaneHitController;
class PhotoModeAR_VisibilityMarker;
class Renderer;

// The photo mode that stands the knight in the player's own room, beside the ZRPhotoCapture. This platform has no
// camera for it, so it is never available, and only three things ever happen: the photo screen has it put the hangar
// right when it leaves, the knight's renderers are kept switched on, and a weapon swap that an earlier run left behind
// is undone.
class PhotoModeAR final : public Component {
public:
    static constexpr std::string_view restoreCannonId = "restore_cannon", restoreGunId = "restore_gun";
    static constexpr std::string_view removeCannonId = "remove_cannon", removeGunId = "remove_gun";
    // In the Preferences, from the swap until it is undone.
    static constexpr std::string_view saveKey_itemSwitchNeeded = "ArMode_ItemSwitchNeeded";
    static constexpr std::string_view saveKey_restoreCannon = "ArMode_ItemToRestore_Cannon";
    static constexpr std::string_view saveKey_restoreGun = "ArMode_ItemToRestore_Gun";
    static constexpr std::string_view saveKey_removeCannon = "ArMode_ItemToRemove_Cannon";
    static constexpr std::string_view saveKey_removeGun = "ArMode_ItemToRemove_Gun";

    static void Describe(Fields<PhotoModeAR>& f);

    static bool GetArAvailable() { return false; }
    static bool GetArEnabled() { return false; }
    static void SetArEnabled(bool /*enabled*/) {}
    static bool GetPhotoSceneLoaded();  // whether the photo screen is entered
    static void SetPhotoSceneLoaded(bool loaded);
    static bool WasUsedThisSession();
    static float GetModelScaleMagnitude();  // after the last pinch
    static void RemoveItemIfRequired();     // at start-up

    void ActivateArMode();
    void DeactivateArMode();
    void StartSession() {}

    // The knight's weapons make way for those of the show, and come back.
    void SetActionSequenceWeapons();
    void RestoreNormalWeapons();

    void SetModelScale_Small() { SetModelScale_Custom(Vec3(m_modelScale_min)); }
    void SetModelScale_Medium() { SetModelScale_Custom(Vec3(m_modelScale_med)); }
    void SetModelScale_Large() { SetModelScale_Custom(Vec3(m_modelScale_max)); }
    void SetModelScale_Custom(Vec3 scale) { m_modelScale = scale; }
    Vec3 GetModelScale() const { return m_modelScale; }
    float GetScaleNormalised() const;  // 0 small to 1 large
    void AdjustScaleNormalised(float adjustment);
    void SetShadowDistanceForScale(float normalisedScale) const;

    bool IsKnightVisible() const;
    bool VisibleFromViewPort(std::span<const Ref<SceneObject>> points) const;  // any of them
    bool VisibleFromViewPort(Vec3 point) const;
    static bool VisibleByCamera(const Camera* camera, const Bounds& bounds);  // it always asks the AR camera

    // While the camera is inside the knight, the knight is hidden.
    bool IsKnightHiddenDueToClipping() const { return !m_renderersEnabled; }
    void OnKnightProximitySensorTriggerEntered() { m_arCameraProximityClipThisFrame = true; }
    void OnKnightProximitySensorTriggerStay() { m_arCameraProximityClipThisFrame = true; }
    void OnKnightProximitySensorTriggerExit() {}

    SceneObject* GetKnightTransform() const { return m_knightModel; }
    void SetProxyTransformPlaced(bool placed) { m_proxyTransformPlaced = placed; }
    bool GetProxyTransformPlaced() const { return m_proxyTransformPlaced; }
    bool GetTouchInteractionThisFrame() const;
    PhotoModeAR_PlaneHitController* GetPlaneDetector() const { return m_planeDetector; }
    PhotoModeAR_PlacementReticle* GetPlaneDetectorReticle() const { return m_planeDetectorReticle; }
    Camera* GetArCamera() const { return m_arCamera; }

    void EnableRenderers(bool enable);
    static void SetLayerRecursively(SceneObject* object, std::string_view layerName);
    static void EnableParticleSystemsRecursively(SceneObject* object, bool enable);
    void GetKnightReferences();

    void OnCreated() override;
    void OnEnabled() override { GetKnightReferences(); }
    void OnLateFrame(float dt) override;

    Ref<Camera> m_arCamera;

private:
    static void ClearSwapRecord();
    void DressKnightForRoom();
    Routine ShowRoomCamera();
    Routine ShowHangarCamera();
    void StartCameraRoutine(Routine routine);

    Ref<SceneObject> m_knightModel, m_interactionPosition;
    float m_modelScale_min = 1, m_modelScale_med = 2, m_modelScale_max = 10;
    Ref<Camera> m_normalCamera;
    Ref<PhotoModeAR_PlaneHitController> m_planeDetector;
    Ref<PhotoModeAR_PlacementReticle> m_planeDetectorReticle;
    float m_shadowDistance_min = 2, m_shadowDistance_max = 40;  // metres
    float m_originalShadowDistance = 40;                        // metres
    Ref<EnvironmentModifier> m_environmentModifier;             // also runs the changes between the cameras
    std::shared_ptr<Material> m_clearMaterial, m_clearMaterialWideAspectRatio;
    float m_enableRendererTimeDelay = 0.3f;  // seconds
    std::vector<Ref<SceneObject>> m_objectsToActivate, m_objectsToDeactivate;

    Vec3 m_modelScale{1};
    std::optional<Vec3> m_originalModelScale;  // since the first activation
    int m_lightOriginalShadowResolution = -1;  // pixels; -1: the quality's
    Ref<SceneObject> m_reflectionRoot;
    Ref<PhotoModeAR_VisibilityMarker> m_knightVisibilityReference;
    std::vector<Ref<Renderer>> m_knightRenderers;
    bool m_proxyTransformPlaced = false;
    bool m_arCameraProximityClipThisFrame = false;
    float m_enableRendererTimeCounter = 0;  // seconds
    bool m_renderersEnabled = true;
    ItemPtr m_currentCannonItem, m_currentGunItem;  // the player's own, during the show
    ItemPtr m_photoCannonItem, m_photoGunItem;
};

// On the knight's model: the points by which it counts as seen.
class PhotoModeAR_VisibilityMarker final : public Component {
public:
    static void Describe(Fields<PhotoModeAR_VisibilityMarker>& f);

    const std::vector<Ref<SceneObject>>& GetPoints() const { return m_transformsToMonitor; }

    void OnCreated() override;
    void OnDestroyed() override;

private:
    std::vector<Ref<SceneObject>> m_transformsToMonitor;
    Ref<Collider> m_collider;  // only for the front end
};
