#include "game/gamedata/rewards/SupplyDrop.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/audio/SoundSource.h"
#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/render/Light.h"
#include "engine/scene/SceneObject.h"
#include "game/gamedata/records/GameDataSimpleCollectionsManager.h"
#include "game/gamedata/rewards/SupplyDropLight.h"
#include "game/screens/knight/loot/UIScreen_OpenSalvage.h"

namespace {

constexpr float kLitIntensity = 20;
constexpr float kUpgradeBeginDelay = 1.2f;  // seconds after the orange crate's doors begin to close
constexpr float kUpgradeTime = 1;           // seconds
constexpr float kDowngradeTime = 2;

constexpr std::string_view kCameraSelectClip = "Camera_Select";

bool IsInLastBay(SupplyDrop::ECrate crate) { return crate >= SupplyDrop::ECrate::VIP; }

}  // namespace

void SupplyDrop::Describe(Fields<SupplyDrop>& f) {
    f.Base<Component>();
    FIELD(m_cameraGreenCrate);
    FIELD(m_cameraBlueCrate);
    FIELD(m_cameraPurpleCrate);
    FIELD(m_cameraVIPCrate);
    FIELD(m_orangeLight);
    FIELD(m_redLight);
    FIELD(m_lightFadeSpeed);
    FIELD(m_light);
    FIELD(m_upgradeBeginSound);
    FIELD(m_upgradeCompleteSound);
    FIELD(m_crates);
    FIELD(m_cameraAnimObj);
    FIELD(m_cameraFollow);
    FIELD(m_lightRotate);
    OPERATION(OnEnter);
    OPERATION(OnExit);
    OPERATION(SelectCrate);
    OPERATION(CollectCrate);
}

void SupplyDrop::OnEnter() {
    Show(ECrate::Red, false);
    if (m_lightRotate && !m_lightRotate->IsRotated()) m_lightRotate->RotateLight();
    CloseAndForgetFocus();
    if (!IsCollectingCrates()) GameDataSimpleCollectionsManager::AwardItemsForCompleteCollections();
}

void SupplyDrop::OnExit() {
    Show(ECrate::VIP, true);
    m_lightFade.Stop();
    if (m_redLight) m_redLight->intensity = 0;
    if (m_orangeLight) m_orangeLight->intensity = kLitIntensity;
    if (m_lightRotate && m_lightRotate->IsRotated()) m_lightRotate->RotateLight();
    CloseAndForgetFocus();
}

void SupplyDrop::CloseAndForgetFocus() {
    if (SupplyDropCrate* focused = CrateOf(m_currentCrate)) focused->CloseCrate();
    Reset();
}

void SupplyDrop::Reset() {
    m_swap.Stop();
    m_currentCrate = ECrate::None;
    m_currentCamera = nullptr;
    m_selectingCrate = false;
    m_collectingCrate = false;
}

void SupplyDrop::SelectCrate(ECrate crate) {
    m_collectingCrate = false;
    if (!CrateOf(crate)) return;
    const bool doorsAreShut = m_currentCrate == ECrate::None || m_swap.IsRunning();
    m_swap.Stop();
    m_currentCamera = CameraPointOf(crate);
    if (doorsAreShut) return OpenWithoutMove(crate);

    m_selectingCrate = true;
    if (crate == m_currentCrate) return;
    if (IsInLastBay(crate) && IsInLastBay(m_currentCrate))
        StartSwap(crate);
    else
        MoveToBay(crate);
}

void SupplyDrop::OpenWithoutMove(ECrate crate) {
    PutInLastBay(crate);
    CrateOf(crate)->OpenDoorLeft();
    SetUpCamera();
    m_currentCrate = crate;
}

void SupplyDrop::MoveToBay(ECrate crate) {
    SupplyDropCrate& from = *CrateOf(m_currentCrate);
    SupplyDropCrate& to = *CrateOf(crate);
    const bool toTheRight = crate > m_currentCrate;
    PutInLastBay(crate);
    if (toTheRight)
        to.OpenDoorRight();
    else
        to.OpenDoorLeft();
    if (from.GetState() != SupplyDropCrate::EState::Closed) {
        if (toTheRight)
            from.CloseDoorLeft();
        else
            from.CloseDoorRight();
    }
    if (m_cameraAnimObj) m_cameraAnimObj->Play(toTheRight ? "Camera_Move_Right" : "Camera_Move_Left");
    m_currentCrate = crate;
}

void SupplyDrop::PutInLastBay(ECrate crate) {
    if (!IsInLastBay(crate)) return;
    Show(ECrate::VIP, crate == ECrate::VIP);
    Show(ECrate::Red, crate == ECrate::Red);
    StartLightFade(crate);
}

void SupplyDrop::StartSwap(ECrate to) {
    CrateOf(m_currentCrate)->CloseDoorRight();
    StartLightFade(to);
    m_swap = StartRoutine(SwapLastBay(to));
    if (to == ECrate::VIP) m_currentCrate = to;
}

Routine SupplyDrop::SwapLastBay(ECrate to) {
    if (to == ECrate::Red) {
        co_await Wait::Seconds(kUpgradeBeginDelay);
        if (m_upgradeBeginSound) m_upgradeBeginSound->Play();
        co_await Wait::Seconds(kUpgradeTime);
        if (m_upgradeCompleteSound) m_upgradeCompleteSound->Play();
    } else {
        co_await Wait::Seconds(kDowngradeTime);
    }
    PutInLastBay(to);
    m_selectingCrate = true;
    if (SupplyDropCrate* crate = CrateOf(to)) crate->OpenDoorRight();
    m_currentCrate = to;
}

void SupplyDrop::StartLightFade(ECrate to) {
    m_lightFade.Stop();  // two fades would hold each other for ever
    m_lightFade = StartRoutine(to == ECrate::Red ? FadeLights(0, kLitIntensity) : FadeLights(kLitIntensity, 0));
}

Routine SupplyDrop::FadeLights(float orange, float red) {
    while (m_orangeLight && m_redLight && (m_orangeLight->intensity != orange || m_redLight->intensity != red)) {
        const float step = m_lightFadeSpeed * Time::Delta();
        m_orangeLight->intensity = Math::MoveTowards(m_orangeLight->intensity, orange, step);
        m_redLight->intensity = Math::MoveTowards(m_redLight->intensity, red, step);
        co_await Wait::NextFrame();
    }
}

void SupplyDrop::CollectCrate() {
    if (SupplyDropCrate* focused = CrateOf(m_currentCrate)) focused->OpenCrate();
    if (m_cameraAnimObj) m_cameraAnimObj->Play(kCameraSelectClip);
    m_selectingCrate = false;
    m_collectingCrate = true;
}

void SupplyDrop::SetUpCamera() {
    if (!m_cameraAnimObj) return;
    // Sampled at once, or the rig would stand a whole bay too far for one frame.
    m_cameraAnimObj->Play("Camera_Origin");
    m_cameraAnimObj->Sample();
    SceneObject& rig = m_cameraAnimObj->Object();
    if (SceneObject* stand = rig.Parent(); stand && m_currentCamera)
        stand->SetPosition({m_currentCamera->Position().x, stand->Position().y, m_currentCamera->Position().z});
    if (m_cameraFollow) m_cameraFollow->SetPosition(rig.Position());
}

SupplyDropCrate::EState SupplyDrop::GetCurrentCrateState() const {
    const SupplyDropCrate* focused = CrateOf(m_currentCrate);
    return focused ? focused->GetState() : SupplyDropCrate::EState::Closed;
}

void SupplyDrop::OnFrame(float) {
    if (!m_cameraAnimObj) return;
    if (m_cameraFollow) m_cameraFollow->SetPosition(m_cameraAnimObj->Object().Position());
    if (m_collectingCrate && !m_cameraAnimObj->IsPlaying(kCameraSelectClip)) {
        m_collectingCrate = false;
        UIScreen_OpenSalvage::EnterSalvageScreen();
    }
    if (m_selectingCrate && !m_cameraAnimObj->IsPlaying()) {
        SetUpCamera();
        m_currentCamera = nullptr;
        m_selectingCrate = false;
    }
}

SupplyDropCrate* SupplyDrop::CrateOf(ECrate crate) const {
    const auto index = static_cast<size_t>(crate) - static_cast<size_t>(ECrate::Green);
    return index < m_crates.size() ? m_crates[index].Get() : nullptr;
}

SceneObject* SupplyDrop::CameraPointOf(ECrate crate) const {
    switch (crate) {
    case ECrate::Green: return m_cameraGreenCrate;
    case ECrate::Blue: return m_cameraBlueCrate;
    case ECrate::Purple: return m_cameraPurpleCrate;
    case ECrate::VIP:
    case ECrate::Red: return m_cameraVIPCrate;
    case ECrate::None: break;
    }
    return nullptr;
}

void SupplyDrop::Show(ECrate crate, bool shown) const {
    if (const SupplyDropCrate* bay = CrateOf(crate)) bay->Object().SetActive(shown);
}
