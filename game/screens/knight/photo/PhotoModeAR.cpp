/*
 * Switches between the hangar's view of the knight and one in the player's room, and lends the
 * knight other weapons for a show there. ActivateArMode saves the scale, shadow settings and
 * reflection that it changes, and DeactivateArMode puts them back. The weapon swap is also written
 * to the Preferences, from which RemoveItemIfRequired can undo it in a later run. The static
 * methods share a RunState, while the sensor events and OnLateFrame share a flag that hides the
 * knight when the camera is inside it.
 */
#include "game/screens/knight/photo/PhotoModeAR.h"

#include <algorithm>

#include "engine/core/PerRun.h"
#include "engine/data/Fields.h"
#include "engine/effects/ParticleEmitter.h"
#include "engine/physics/Collider.h"
#include "engine/platform/Preferences.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Quality.h"
#include "engine/render/Renderer.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/gamedata/hub/GameData.h"
#include "game/items/Inventory.h"
#include "game/items/InventoryItem.h"
#include "game/presentation/audio/AudioListenerAssistant.h"
#include "game/presentation/rendering/EnvironmentModifier.h"
#include "game/screens/knight/photo/PhotoModeAR_Placement.h"
#include "game/shell/FrontEnd.h"
#include "game/shell/Global.h"

namespace photo_mode_ar {

constexpr std::string_view kRoomLayer = "ARItem";
constexpr int kFineShadowMap = 4096;  // pixels
constexpr float kCameraStart = 0.2f;  // seconds until its picture has settled

struct RunState {
    bool m_photoSceneLoaded = false;
    bool m_arUsedThisSession = false;
    float m_modelScaleMagnitude = 1;
    Ref<Camera> m_arCameraStatic;
};

struct SwapRecord {
    std::string restoreCannon = Preferences::GetString(PhotoModeAR::saveKey_restoreCannon);
    std::string restoreGun = Preferences::GetString(PhotoModeAR::saveKey_restoreGun);
    std::string removeCannon = Preferences::GetString(PhotoModeAR::saveKey_removeCannon);
    std::string removeGun = Preferences::GetString(PhotoModeAR::saveKey_removeGun);
};

Inventory& PlayersItems() { return GameData::GetInstance().GetInventory(); }

// An item that had no name of its own before the swap loses the one that it was lent.
void WearAgain(const ItemPtr& item, std::string_view lentId) {
    PlayersItems().EquipItemAndRefreshKnight(item);
    if (item && item->GetItemId() == lentId) item->SetItemId("");
}

// Gives the name under which a later run can find the item again. An item with an empty id is lent
// one, such as restore_cannon, which WearAgain takes back; an item with an id keeps it. No item
// gives an empty name, which IsNamed never matches.
std::string NameForTheSwap(const ItemPtr& item, std::string_view lentId) {
    if (!item) return {};
    if (item->GetItemId().empty()) item->SetItemId(std::string(lentId));
    return item->GetItemId();
}

bool IsNamed(const ItemPtr& item, std::string_view id) { return !id.empty() && item->GetItemId() == id; }

}  // namespace photo_mode_ar

void PhotoModeAR::Describe(Fields<PhotoModeAR>& f) {
    f.Base<Component>();
    FIELD(m_knightModel);
    FIELD(m_interactionPosition);
    FIELD(m_modelScale_min);
    FIELD(m_modelScale_med);
    FIELD(m_modelScale_max);
    FIELD(m_arCamera);
    FIELD(m_normalCamera);
    FIELD(m_planeDetector);
    FIELD(m_planeDetectorReticle);
    FIELD(m_shadowDistance_min);
    FIELD(m_shadowDistance_max);
    FIELD(m_originalShadowDistance);
    FIELD(m_environmentModifier);
    FIELD(m_clearMaterial);
    FIELD(m_clearMaterialWideAspectRatio);
    FIELD(m_enableRendererTimeDelay);
    FIELD(m_objectsToActivate);
    FIELD(m_objectsToDeactivate);
}

void PhotoModeAR::OnCreated() { PerRun<photo_mode_ar::RunState>().m_arCameraStatic = m_arCamera; }

bool PhotoModeAR::GetPhotoSceneLoaded() { return PerRun<photo_mode_ar::RunState>().m_photoSceneLoaded; }
void PhotoModeAR::SetPhotoSceneLoaded(bool loaded) { PerRun<photo_mode_ar::RunState>().m_photoSceneLoaded = loaded; }
bool PhotoModeAR::WasUsedThisSession() { return PerRun<photo_mode_ar::RunState>().m_arUsedThisSession; }
float PhotoModeAR::GetModelScaleMagnitude() { return PerRun<photo_mode_ar::RunState>().m_modelScaleMagnitude; }

// The weapon swap

void PhotoModeAR::RemoveItemIfRequired() {
    using namespace photo_mode_ar;
    // The mark is 1 from SetActionSequenceWeapons until the swap is undone, so finding it here
    // means that an earlier run ended in between.
    if (Preferences::GetInt(saveKey_itemSwitchNeeded) != 1) return;
    const SwapRecord record;
    const ItemList items = PlayersItems().GetAllItems();
    for (const ItemPtr& item : items) {
        if (IsNamed(item, record.restoreCannon)) WearAgain(item, restoreCannonId);
        if (IsNamed(item, record.restoreGun)) WearAgain(item, restoreGunId);
    }
    // A second pass, so that the player's own weapons are worn before the borrowed ones go,
    // whatever their order in the list.
    for (const ItemPtr& item : items)
        if (IsNamed(item, record.removeCannon) || IsNamed(item, record.removeGun)) PlayersItems().RemoveItem(item);
    ClearSwapRecord();
}

void PhotoModeAR::ClearSwapRecord() {
    Preferences::SetInt(saveKey_itemSwitchNeeded, 0);
    for (const std::string_view key :
         {saveKey_restoreCannon, saveKey_restoreGun, saveKey_removeCannon, saveKey_removeGun})
        Preferences::SetString(key, "");
    Preferences::Save();
}

void PhotoModeAR::SetActionSequenceWeapons() {
    using namespace photo_mode_ar;
    Inventory& items = PlayersItems();
    // These must be read before LoadDefaultInventory, after which the same slots are read for the
    // weapons of the show.
    m_currentCannonItem = items.GetEquippedItem(ItemSlot::Weapon_Cannon);
    m_currentGunItem = items.GetEquippedItem(ItemSlot::Weapon_Gun);
    items.LoadDefaultInventory("arMode");
    // The swap can change what hangs below the knight, so its renderers are collected again, and
    // the layer and particles are set for the new parts too.
    GetKnightReferences();
    DressKnightForRoom();
    m_photoCannonItem = items.GetEquippedItem(ItemSlot::Weapon_Cannon);
    m_photoGunItem = items.GetEquippedItem(ItemSlot::Weapon_Gun);

    Preferences::SetInt(saveKey_itemSwitchNeeded, 1);
    Preferences::SetString(saveKey_restoreCannon, NameForTheSwap(m_currentCannonItem, restoreCannonId));
    Preferences::SetString(saveKey_restoreGun, NameForTheSwap(m_currentGunItem, restoreGunId));
    Preferences::SetString(saveKey_removeCannon, NameForTheSwap(m_photoCannonItem, removeCannonId));
    Preferences::SetString(saveKey_removeGun, NameForTheSwap(m_photoGunItem, removeGunId));
    Preferences::Save();
}

void PhotoModeAR::RestoreNormalWeapons() {
    using namespace photo_mode_ar;
    // std::exchange empties the members, so this object holds on to no weapon after the show. The
    // player's own go on before the borrowed ones are removed.
    WearAgain(std::exchange(m_currentCannonItem, nullptr), restoreCannonId);
    WearAgain(std::exchange(m_currentGunItem, nullptr), restoreGunId);
    PlayersItems().RemoveItem(std::exchange(m_photoCannonItem, nullptr));
    PlayersItems().RemoveItem(std::exchange(m_photoGunItem, nullptr));
    GetKnightReferences();
    DressKnightForRoom();
    // Last, so that the record stays until the whole swap has been undone.
    ClearSwapRecord();
}

void PhotoModeAR::DressKnightForRoom() {
    EnableParticleSystemsRecursively(m_knightModel, false);
    SetLayerRecursively(m_knightModel, photo_mode_ar::kRoomLayer);
}

// Between the hangar and the room

void PhotoModeAR::ActivateArMode() {
    using namespace photo_mode_ar;
    PerRun<RunState>().m_arUsedThisSession = true;
    if (m_planeDetectorReticle) m_planeDetectorReticle->Reset();
    StartCameraRoutine(ShowRoomCamera());
    SceneUtil::SetActive(m_objectsToActivate, true);
    SceneUtil::SetActive(m_objectsToDeactivate, false);
    DressKnightForRoom();
    // Until this first runs the optional is empty, and DeactivateArMode then leaves the model's
    // scale alone.
    if (m_knightModel) m_originalModelScale = m_knightModel->LocalScale();
    // This sets m_modelScale, not the model itself. It comes before the shadows because
    // GetScaleNormalised reads it: the smallest scale gives 0.
    SetModelScale_Small();

    const FrontEnd* frontEnd = FrontEnd::GetInstance();
    m_reflectionRoot = frontEnd ? frontEnd->GetActiveReflectedPlayerKnight() : nullptr;
    SceneUtil::SetActive(m_reflectionRoot, false);

    Quality& quality = Quality::Current();
    // The values saved here are the originals only if DeactivateArMode has run since the last
    // activation.
    m_lightOriginalShadowResolution = std::exchange(quality.shadowMapSize, kFineShadowMap);
    m_originalShadowDistance = quality.shadowDistance;
    SetShadowDistanceForScale(GetScaleNormalised());

    if (m_environmentModifier) m_environmentModifier->ToggleARKitAmbientLightOn();
    if (AudioListenerAssistant* ears = AudioListenerAssistant::Instance(); ears && m_arCamera)
        ears->Attach(&m_arCamera->Object());
}

void PhotoModeAR::DeactivateArMode() {
    StartCameraRoutine(ShowHangarCamera());
    SceneUtil::SetActive(m_objectsToActivate, false);
    SceneUtil::SetActive(m_objectsToDeactivate, true);
    if (m_originalModelScale && m_knightModel) m_knightModel->SetLocalScale(*m_originalModelScale);
    SceneUtil::SetActive(m_knightModel, true);
    SceneUtil::SetActive(m_reflectionRoot, true);
    SetLayerRecursively(m_knightModel, "Default");
    // The camera may have been inside the knight when the mode ended, which leaves the renderers
    // off.
    EnableRenderers(true);
    EnableParticleSystemsRecursively(m_knightModel, true);
    if (m_environmentModifier) m_environmentModifier->ToggleARKitAmbientLightOff();
    m_proxyTransformPlaced = false;
    if (FrontEnd* frontEnd = FrontEnd::GetInstance(); frontEnd && GetPhotoSceneLoaded())
        frontEnd->SetupKnight(FEKnightLocation::OtherKnightProfile, nullptr, false);

    Quality& quality = Quality::Current();
    // Without an activation before it, this writes the field's own value, 40 metres unless the
    // data says otherwise.
    quality.shadowDistance = m_originalShadowDistance;
    // -1 means that no activation has saved a size, so the present one stays.
    if (m_lightOriginalShadowResolution > 0) quality.shadowMapSize = m_lightOriginalShadowResolution;
    if (AudioListenerAssistant* ears = AudioListenerAssistant::Instance(); ears && m_normalCamera)
        ears->Attach(&m_normalCamera->Object());
}

void PhotoModeAR::StartCameraRoutine(Routine routine) {
    Component& runner = m_environmentModifier ? static_cast<Component&>(*m_environmentModifier) : *this;
    runner.StartRoutine(std::move(routine));
}

Routine PhotoModeAR::ShowRoomCamera() {
    // This leaves before the forced fade-out, since the fade-in further down would not be reached.
    if (!m_arCamera) co_return;
    Global::ForceToFadedOut(ScreenFades::Style::FadeToBlack);
    // For the first 0.2 seconds the camera clears to a colour behind the black screen. After that
    // it clears depth alone, which keeps the colours already drawn beneath it.
    m_arCamera->clear = Camera::Clear::Color;
    m_arCamera->SetEnabled(true);
    if (m_normalCamera) m_normalCamera->SetEnabled(false);
    co_await Wait::Seconds(photo_mode_ar::kCameraStart);
    Global::StartScreenFade(ScreenFades::Direction::In, ScreenFades::Style::FadeToBlack);
    if (m_arCamera) m_arCamera->clear = Camera::Clear::Depth;
}

Routine PhotoModeAR::ShowHangarCamera() {
    if (m_arCamera) m_arCamera->clear = Camera::Clear::Color;
    co_await Wait::NextFrame();
    if (m_arCamera) m_arCamera->SetEnabled(false);
    if (m_normalCamera) m_normalCamera->SetEnabled(true);
    if (m_planeDetectorReticle) m_planeDetectorReticle->Reset();
}

// The knight's size

float PhotoModeAR::GetScaleNormalised() const {
    // Reads y alone, so the scale is taken to be uniform. With the default range of 1 to 10, 5.5
    // gives 0.5 and the medium 2 gives about 0.11. The two ends must differ, as their difference
    // is the divisor.
    return (m_modelScale.y - m_modelScale_min) / (m_modelScale_max - m_modelScale_min);
}

// Works on the share of the range and stops at its ends. With the default range, 0.25 on top of
// the smallest size gives 3.25. The magnitude is the length of the whole vector, about 5.63 in
// that case, and the other setters leave it as it was.
void PhotoModeAR::AdjustScaleNormalised(float adjustment) {
    const float normalised = Math::Clamp01(GetScaleNormalised() + adjustment);
    SetModelScale_Custom(Vec3(Math::Lerp(m_modelScale_min, m_modelScale_max, normalised)));
    PerRun<photo_mode_ar::RunState>().m_modelScaleMagnitude = glm::length(m_modelScale);
}

void PhotoModeAR::SetShadowDistanceForScale(float normalisedScale) const {
    const float wanted = m_shadowDistance_min + (m_shadowDistance_max - m_shadowDistance_min) * normalisedScale;
    // The shadows have to reach at least as far as the knight. At scale 0.5 the default distances
    // give 2 + 38 * 0.5 = 21 metres, but a knight 25 metres away raises that to 25. Without a
    // camera or a model the scale alone decides.
    const float toKnight =
        m_arCamera && m_knightModel ? glm::distance(m_arCamera->Object().Position(), m_knightModel->Position()) : 0;
    Quality::Current().shadowDistance = std::max(wanted, toKnight);
}

// Whether it can be seen

bool PhotoModeAR::IsKnightVisible() const {
    // With the camera inside the knight its points may lie outside the view, yet it counts as
    // visible.
    if (m_arCameraProximityClipThisFrame) return true;
    return m_proxyTransformPlaced && m_knightVisibilityReference &&
           VisibleFromViewPort(m_knightVisibilityReference->GetPoints());
}

bool PhotoModeAR::VisibleFromViewPort(std::span<const Ref<SceneObject>> points) const {
    // One point in view is enough. Empty entries are passed over, and an empty list gives false.
    return std::ranges::any_of(
        points, [this](const Ref<SceneObject>& point) { return point && VisibleFromViewPort(point->Position()); });
}

bool PhotoModeAR::VisibleFromViewPort(Vec3 point) const {
    if (!m_arCamera) return false;
    const Vec3 seen = m_arCamera->WorldToViewport(point);
    // A point behind the camera can also land between 0 and 1 on both axes, so its depth has to be
    // positive too.
    return seen.x >= 0 && seen.x <= 1 && seen.y >= 0 && seen.y <= 1 && seen.z > 0;
}

bool PhotoModeAR::VisibleByCamera(const Camera* /*camera*/, const Bounds& bounds) {
    const Ref<Camera>& camera = PerRun<photo_mode_ar::RunState>().m_arCameraStatic;
    return camera && camera->GetFrustum().Intersects(bounds);
}

bool PhotoModeAR::GetTouchInteractionThisFrame() const {
    return m_planeDetector && m_planeDetector->GetTouchManipulationActive();
}

void PhotoModeAR::OnLateFrame(float dt) {
    // The sensor raises the flag when it is entered and while that lasts, and it is cleared here,
    // so the exit event has nothing to do. The renderers return once the flag has stayed down
    // longer than the delay: at 0.125 seconds a frame and a delay of 0.3, in the third frame, at
    // 0.375.
    if (std::exchange(m_arCameraProximityClipThisFrame, false)) {
        m_enableRendererTimeCounter = 0;
        EnableRenderers(false);
        return;
    }
    m_enableRendererTimeCounter += dt;
    if (m_enableRendererTimeCounter > m_enableRendererTimeDelay) EnableRenderers(true);
}

void PhotoModeAR::EnableRenderers(bool enable) {
    // With no renderers collected, m_renderersEnabled stays as it was, and so does the answer of
    // IsKnightHiddenDueToClipping.
    if (m_knightRenderers.empty()) return;
    m_renderersEnabled = enable;
    for (const Ref<Renderer>& renderer : m_knightRenderers)
        if (renderer) renderer->SetEnabled(enable);
}

void PhotoModeAR::GetKnightReferences() {
    // Emptied first, so that nothing of an earlier knight is kept when there is none now.
    m_knightVisibilityReference = nullptr;
    m_knightRenderers.clear();
    const FrontEnd* frontEnd = FrontEnd::GetInstance();
    const SceneObject* knight = frontEnd ? frontEnd->GetActivePlayerKnight() : nullptr;
    if (!knight) return;
    m_knightVisibilityReference = knight->GetBelow<PhotoModeAR_VisibilityMarker>(Hidden::Include);
    for (Renderer* renderer : knight->GetAllBelow<Renderer>()) m_knightRenderers.emplace_back(renderer);
}

void PhotoModeAR::SetLayerRecursively(SceneObject* object, std::string_view layerName) {
    if (const std::optional<int> layer = Layers::Find(layerName); object && layer)
        SceneUtil::SetLayerRecursive(*object, *layer);
}

void PhotoModeAR::EnableParticleSystemsRecursively(SceneObject* object, bool enable) {
    if (!object) return;
    // The emitters' objects are switched, not the emitters, so a later call has to look among the
    // hidden ones to switch them on again.
    for (ParticleEmitter* emitter : object->GetAllBelow<ParticleEmitter>(Hidden::Include))
        emitter->Object().SetActive(enable);
}

void PhotoModeAR_VisibilityMarker::Describe(Fields<PhotoModeAR_VisibilityMarker>& f) {
    f.Base<Component>();
    FIELD(m_transformsToMonitor);
    FIELD(m_collider);
}

void PhotoModeAR_VisibilityMarker::OnCreated() {
    // Without a front end the collider goes off, even if the data has it on.
    if (m_collider) m_collider->SetEnabled(FrontEnd::GetInstance() != nullptr);
}

void PhotoModeAR_VisibilityMarker::OnDestroyed() {
    if (m_collider) m_collider->SetEnabled(false);
}
