#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/math/Curve.h"
#include "engine/math/Math.h"
#include "engine/render/ShaderValues.h"
#include "engine/scene/Component.h"
#include "game/gamedata/hub/GameDataEnums.h"

class GameDataLevel;
class Material;
class MeshRenderer;

// What a patrol's model looks like in one environment, or while it is "Locked" or "Scanning".
struct MissionModelSwap {
    static void Describe(Fields<MissionModelSwap>& f);

    Ref<SceneObject> m_model;
    Ref<SceneObject> m_uiConnector;
    std::string m_envID;
};

// A mission on the 3D campaign map. Two of its materials say whether it is open, and flicker now and then. It fades by
// its height and the shader's "_MapAlpha", so its object must not be scaled in y.
class MissionModel final : public Component {
public:
    enum class EGlitchMode { None, Normal, Exagerated };
    static constexpr int kStepOrder = 1;  // after the screen that turns the map's pages

    static void Describe(Fields<MissionModel>& f);

    void Reset();
    void Show();
    void Hide() { m_visible = false; }
    void ResetRotation();  // eases it back

    void InitialiseMaterials();
    void SetUnlockedMaterials();
    void TriggerUnlockingAnim();
    void CancelWaitingForUnlock();  // its mission was opened without the animation
    void RefreshPatrolModel();
    static void SetPropertyBlockRecursive(SceneObject& object, const ShaderValues& block);

    const std::string& GetMissionID() const { return m_missionID; }
    int GetMissionIndex() const { return m_missionIndex; }
    Vec2 GetLabelOffset() const { return m_2DpanelOffset; }
    SceneObject& GetUIConnector() const;
    SceneObject& GetMissionDetailsUIConnector() const;
    EGlitchMode GetGlitchMode() const { return m_glitchEffectStyle; }

    void OnCreated() override;
    void OnFrame(float dt) override;

private:
    GameDataLevel* Level() const;
    MeshRenderer* OwnRenderer() const;
    bool IsAllowed() const;  // on this device
    void SetAccents(MeshRenderer& renderer, const std::shared_ptr<Material>& orange,
                    const std::shared_ptr<Material>& red) const;
    void TakeLook(std::string_view envID, int seed);
    void Ease(float dt);
    void Fade(float dt);
    void AdvanceUnlocking(float dt);
    void Flicker(float dt);

    std::string m_missionID;
    Ref<SceneObject> m_uiConnector;
    Vec2 m_2DpanelOffset{1};  // from there to the button, in units of 64 canvas units
    std::vector<MissionModelSwap> m_MissionModelSwaps;
    SpecialMissionType m_specialMissionType = SpecialMissionType::None;
    float m_unlockingAnimTime = 2;  // seconds
    std::shared_ptr<Material> m_lockedOrangeMat, m_unlockedOrangeMat, m_unlockingOrangeMat;
    std::shared_ptr<Material> m_lockedRedMat, m_unlockedRedMat, m_unlockingRedMat;
    ColorGradient m_orangeGradient, m_redGradient;  // over the unlock animation
    // By how much each colour is out of place, over one flicker.
    Curve m_redGlitchHorizontalCurve, m_redGlitchVerticalCurve;
    Curve m_greenGlitchHorizontalCurve, m_greenGlitchVerticalCurve;
    Curve m_blueGlitchHorizontalCurve, m_blueGlitchVerticalCurve;

    int m_missionIndex = -1;
    bool m_isPatrol = false;
    bool m_unlocked = false;  // of a patrol
    bool m_initialised = false;
    Quat m_initialRotation;
    Quat m_rotationLerpFrom;
    float m_rotationLerpTimer = 0;  // 1 to 0
    float m_fadeIn = 1;
    bool m_visible = true;
    Ref<SceneObject> m_activeMeshObject;
    Ref<SceneObject> m_activeUIConnector;
    Ref<SceneObject> m_missionDetailsUIConnector;
    ShaderValues m_propBlock;

    std::string m_currentEnvID;  // of the look that it has taken, as is the seed
    int m_currentSeed = 0;

    bool m_waitingForUnlock = false;
    bool m_unlockingInProgress = false;
    float m_unlockingAnimTimer = 0;  // seconds
    int m_orangeMaterialIndex = -1;
    int m_redMaterialIndex = -1;
    bool m_bHasMeshRenderer = false;
    EGlitchMode m_glitchEffectStyle = EGlitchMode::None;
    float m_glitchEffectTimer = 0;  // seconds
};
