#include "game/screens/mission/map/MissionModel.h"

#include <algorithm>

#include "engine/core/SharedRandom.h"
#include "engine/data/Fields.h"
#include "engine/render/Material.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/runtime/ZRMath.h"
#include "game/foundation/runtime/ZRRandom.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/records/GameDataPatrol.h"
#include "game/presentation/rendering/PerformanceManager.h"

namespace mission_model {

constexpr float m_glitchEffectTime = 5;  // seconds of its clock for which a flicker lasts, and then for which it rests
constexpr float m_exageratedGlitchEffectRateMultiplier = 12;
constexpr float kExageratedAmplitude = 3;
constexpr float kRestAfterGlitch = m_glitchEffectTime;
constexpr float kFadeRate = 1.5f;   // share per second
constexpr float kRotationRate = 2;  // share per second
constexpr std::string_view kLocked = "Locked", kScanning = "Scanning";
constexpr std::string_view kDetailsConnector = "Mission_Details_Connector";

const ShaderName kMapAlpha = "_MapAlpha";
const ShaderName kRedDisplacement = "_RedDisplacement";
const ShaderName kGreenDisplacement = "_GreenDisplacement";
const ShaderName kBlueDisplacement = "_BlueDisplacement";

int FindAccent(const MeshRenderer& renderer, std::string_view name) {
    const Renderer::Materials& materials = renderer.SharedMaterials();
    const auto found = std::ranges::find_if(materials, [name](const auto& material) {
        return material && material->AssetName().find(name) != std::string::npos;
    });
    return found == materials.end() ? -1 : static_cast<int>(found - materials.begin());
}

}  // namespace mission_model

void MissionModelSwap::Describe(Fields<MissionModelSwap>& f) {
    FIELD(m_model);
    FIELD(m_uiConnector);
    FIELD(m_envID);
}

void MissionModel::Describe(Fields<MissionModel>& f) {
    f.Base<Component>();
    FIELD(m_missionID);
    FIELD(m_uiConnector);
    FIELD(m_2DpanelOffset);
    FIELD(m_MissionModelSwaps);
    FIELD(m_specialMissionType);
    FIELD(m_unlockingAnimTime);
    FIELD(m_lockedOrangeMat);
    FIELD(m_unlockedOrangeMat);
    FIELD(m_unlockingOrangeMat);
    FIELD(m_lockedRedMat);
    FIELD(m_unlockedRedMat);
    FIELD(m_unlockingRedMat);
    FIELD(m_orangeGradient);
    FIELD(m_redGradient);
    FIELD(m_redGlitchHorizontalCurve);
    FIELD(m_redGlitchVerticalCurve);
    FIELD(m_greenGlitchHorizontalCurve);
    FIELD(m_greenGlitchVerticalCurve);
    FIELD(m_blueGlitchHorizontalCurve);
    FIELD(m_blueGlitchVerticalCurve);
}

GameDataLevel* MissionModel::Level() const { return GameData::GetInstance().GetLevel(m_missionIndex); }
MeshRenderer* MissionModel::OwnRenderer() const { return Object().Get<MeshRenderer>(); }

SceneObject& MissionModel::GetUIConnector() const { return m_activeUIConnector ? *m_activeUIConnector : Object(); }

SceneObject& MissionModel::GetMissionDetailsUIConnector() const {
    return m_missionDetailsUIConnector ? *m_missionDetailsUIConnector : GetUIConnector();
}

void MissionModel::OnCreated() { Reset(); }

void MissionModel::Reset() {
    m_missionIndex = GameData::GetInstance().GetLevelIndexByID(m_missionID);
    m_isPatrol = Level() && Level()->GetPatrol();
    if (!m_activeMeshObject) m_activeMeshObject = &Object();
    if (!m_activeUIConnector) m_activeUIConnector = m_uiConnector;
    if (!m_missionDetailsUIConnector)
        m_missionDetailsUIConnector = Object().FindDescendant(mission_model::kDetailsConnector);
    if (m_isPatrol) RefreshPatrolModel();
    // Another saved game may have come since, with other missions open.
    m_waitingForUnlock = Level() && Level()->GetNeedToPlayUnlockAnimOnMap();
    m_unlockingInProgress = false;
    InitialiseMaterials();

    if (!std::exchange(m_initialised, true)) m_initialRotation = Object().LocalRotation();
    m_rotationLerpTimer = 0;
    Object().SetLocalRotation(m_initialRotation);
    m_fadeIn = 1;
    m_visible = true;
    Object().SetActive(IsAllowed());
    m_glitchEffectTimer = SharedRandom::Range(0.f, 2 * mission_model::m_glitchEffectTime);
}

bool MissionModel::IsAllowed() const {
    return m_specialMissionType != SpecialMissionType::Overkill || PerformanceManager::AllowHighSpecSpecialMissions();
}

void MissionModel::Show() {
    m_visible = true;
    if (!Object().IsActive() && IsAllowed()) Object().SetActive(true);
}

void MissionModel::ResetRotation() {
    m_rotationLerpFrom = Object().LocalRotation();
    m_rotationLerpTimer = 1;
}

// The two accents

void MissionModel::InitialiseMaterials() {
    using namespace mission_model;
    m_orangeMaterialIndex = m_redMaterialIndex = -1;
    if (!Level()) return;
    if (m_isPatrol && (m_currentEnvID == kLocked || m_currentEnvID == kScanning)) return;
    MeshRenderer* renderer = m_isPatrol && m_activeMeshObject ? m_activeMeshObject->Get<MeshRenderer>() : OwnRenderer();
    m_bHasMeshRenderer = renderer != nullptr;
    if (!renderer) return;

    m_orangeMaterialIndex = FindAccent(*renderer, "map_orange");
    m_redMaterialIndex = FindAccent(*renderer, "map_red");
    const bool locked = !Level()->GetUnlocked() || m_waitingForUnlock;
    m_glitchEffectStyle = locked ? EGlitchMode::None : EGlitchMode::Normal;
    if (!locked) m_glitchEffectTimer = 0;
    SetAccents(*renderer, locked ? m_lockedOrangeMat : m_unlockedOrangeMat, locked ? m_lockedRedMat : m_unlockedRedMat);
}

void MissionModel::SetAccents(MeshRenderer& renderer, const std::shared_ptr<Material>& orange,
                              const std::shared_ptr<Material>& red) const {
    if (m_orangeMaterialIndex < 0 || m_redMaterialIndex < 0) return;
    renderer.SetMaterial(orange, m_orangeMaterialIndex);
    renderer.SetMaterial(red, m_redMaterialIndex);
}

void MissionModel::SetUnlockedMaterials() {
    if (MeshRenderer* renderer = OwnRenderer()) SetAccents(*renderer, m_unlockedOrangeMat, m_unlockedRedMat);
}

void MissionModel::CancelWaitingForUnlock() {
    m_waitingForUnlock = false;
    if (m_glitchEffectStyle == EGlitchMode::None) InitialiseMaterials();  // it looks closed
}

void MissionModel::TriggerUnlockingAnim() {
    MeshRenderer* renderer = OwnRenderer();
    if (!m_bHasMeshRenderer || !renderer) return;
    if (m_orangeMaterialIndex < 0 || m_redMaterialIndex < 0) InitialiseMaterials();
    m_waitingForUnlock = false;
    SetAccents(*renderer, m_unlockingOrangeMat, m_unlockingRedMat);
    m_unlockingAnimTimer = 0;
    m_unlockingInProgress = true;
    m_glitchEffectStyle = EGlitchMode::Exagerated;
}

// A patrol's look

void MissionModel::RefreshPatrolModel() {
    const GameDataPatrol* patrol = Level() ? Level()->GetPatrol() : nullptr;
    if (!patrol) return;
    m_unlocked = patrol->GetUnlocked();
    const GameDataPatrolEnvironment* environment = patrol->GetPatrolEnvironment();
    const std::string_view look = !m_unlocked                             ? mission_model::kLocked
                                  : environment && patrol->HasRecharged() ? std::string_view(environment->GetEnvID())
                                                                          : mission_model::kScanning;
    if (patrol->GetSeed() != m_currentSeed || look != m_currentEnvID) TakeLook(look, patrol->GetSeed());
}

void MissionModel::TakeLook(std::string_view envID, int seed) {
    m_currentEnvID = envID;
    m_currentSeed = seed;
    ZRRandom random(static_cast<uint32_t>(seed));
    const Quat turn = m_unlocked ? Math::AngleAxis(random.Range(0.f, 360.f), Math::kUp) : Quat();
    m_activeMeshObject = nullptr;
    for (const MissionModelSwap& swap : m_MissionModelSwaps) {
        if (!swap.m_model) continue;
        const bool chosen = swap.m_envID == envID;
        if (swap.m_model->IsActive() != chosen) swap.m_model->SetActive(chosen);
        if (!chosen) continue;
        m_activeMeshObject = swap.m_model;
        m_activeUIConnector = swap.m_uiConnector;
        m_missionDetailsUIConnector = swap.m_model->FindDescendant(mission_model::kDetailsConnector);
    }
    if (!m_activeMeshObject) return;

    m_activeMeshObject->SetLocalRotation(turn);
    const bool mirrored = m_unlocked && random.Range(0.f, 1.f) > 0.5f;
    Vec3 scale = m_activeMeshObject->LocalScale();
    scale.x = mirrored ? -std::abs(scale.x) : std::abs(scale.x);
    m_activeMeshObject->SetLocalScale(scale);
    m_propBlock.Clear();  // the new look has yet to get it
}

// The frame

void MissionModel::OnFrame(float dt) {
    if (m_isPatrol) RefreshPatrolModel();
    Ease(dt);
    Fade(dt);
    if (m_unlockingInProgress) AdvanceUnlocking(dt);
    Flicker(dt);
}

void MissionModel::Ease(float dt) {
    if (m_rotationLerpTimer <= 0) return;
    m_rotationLerpTimer = std::max(m_rotationLerpTimer - mission_model::kRotationRate * dt, 0.f);
    Object().SetLocalRotation(
        Math::Slerp(m_initialRotation, m_rotationLerpFrom, 1 - ZRMath::EaseIn(1 - m_rotationLerpTimer)));
}

void MissionModel::Fade(float dt) {
    m_fadeIn = Math::Clamp01(m_fadeIn + (m_visible ? 1 : -1) * mission_model::kFadeRate * dt);
    if (m_fadeIn <= 0 && !m_visible) Object().SetActive(false);

    Vec3 scale = Object().LocalScale();
    if (const float height = ZRMath::EaseIn(m_fadeIn); scale.y != height) {
        scale.y = height;
        Object().SetLocalScale(scale);
    }
    const bool isWritten =
        m_propBlock.FindEntry(mission_model::kMapAlpha) && m_propBlock.GetFloat(mission_model::kMapAlpha) == m_fadeIn;
    if (isWritten || !m_activeMeshObject) return;
    m_propBlock.SetFloat(mission_model::kMapAlpha, m_fadeIn);
    SetPropertyBlockRecursive(*m_activeMeshObject, m_propBlock);
}

void MissionModel::SetPropertyBlockRecursive(SceneObject& object, const ShaderValues& block) {
    if (Renderer* renderer = object.Get<Renderer>()) renderer->values = block;
    for (SceneObject* child : object.Children()) SetPropertyBlockRecursive(*child, block);
}

void MissionModel::AdvanceUnlocking(float dt) {
    MeshRenderer* renderer = OwnRenderer();
    if (!renderer || m_orangeMaterialIndex < 0 || m_redMaterialIndex < 0) return;
    m_unlockingAnimTimer += dt;
    // Copies of its own, since another mission may open in the meantime.
    const float progress = m_unlockingAnimTimer / m_unlockingAnimTime;
    renderer->OwnMaterial(m_orangeMaterialIndex).SetMainColor(m_orangeGradient.Evaluate(progress));
    renderer->OwnMaterial(m_redMaterialIndex).SetMainColor(m_redGradient.Evaluate(progress));
    if (m_unlockingAnimTimer <= m_unlockingAnimTime) return;
    m_unlockingInProgress = false;
    m_glitchEffectStyle = EGlitchMode::Normal;
    SetUnlockedMaterials();
}

void MissionModel::Flicker(float dt) {
    using namespace mission_model;
    switch (m_glitchEffectStyle) {
    case EGlitchMode::None: return;
    case EGlitchMode::Normal:
        if (m_glitchEffectTimer >= m_glitchEffectTime + kRestAfterGlitch)
            m_glitchEffectTimer = SharedRandom::Range(-m_glitchEffectTime, 0.f);
        m_glitchEffectTimer += dt;
        break;
    case EGlitchMode::Exagerated:
        if (m_glitchEffectTimer >= m_glitchEffectTime) m_glitchEffectTimer = 0;
        m_glitchEffectTimer += m_exageratedGlitchEffectRateMultiplier * dt;
        break;
    }
    MeshRenderer* renderer = OwnRenderer();
    if (m_glitchEffectTimer > m_glitchEffectTime || !renderer) return;
    if (m_orangeMaterialIndex < 0 && m_redMaterialIndex < 0) return;

    const float t = m_glitchEffectTimer / m_glitchEffectTime;
    const float amplitude = m_glitchEffectStyle == EGlitchMode::Exagerated ? kExageratedAmplitude : 1;
    const auto displace = [&](ShaderName name, const Curve& horizontal, const Curve& vertical) {
        renderer->values.SetVector(name,
                                   Vec4(amplitude * horizontal.Evaluate(t), amplitude * vertical.Evaluate(t), 0, 0));
    };
    displace(kRedDisplacement, m_redGlitchHorizontalCurve, m_redGlitchVerticalCurve);
    displace(kGreenDisplacement, m_greenGlitchHorizontalCurve, m_greenGlitchVerticalCurve);
    displace(kBlueDisplacement, m_blueGlitchHorizontalCurve, m_blueGlitchVerticalCurve);
}
