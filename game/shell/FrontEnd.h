#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/scene/Component.h"
#include "game/items/Forward.h"
#include "game/items/crafting/WargearAdvisor.h"
#include "game/items/knight/KnightModel.h"
#include "game/shell/frontend/FrontEndCamera.h"

class Animator;
class MapElements;
class QuestsNPC;
class SupplyDrop;
class SupplyRun;
class ZRPhotoCapture;

enum class FEKnightLocation { Default, OtherKnightProfile, EventKnight, Multiplayer };
enum class ReflectionState { Unreflected, Reflected };
enum class NPCType { PlayerKnight, NPCKnight };

// The host of the game between missions: the hangar, the knight in it and its camera. It chooses the screen to open on,
// keeps the timers of the saved game going, and leaves for the selected mission.
class FrontEnd final : public Component {
public:
    using MeshType = KnightModel::MeshType;

    static void Describe(Fields<FrontEnd>& f);
    static FrontEnd* GetInstance() { return s_Instance; }  // none in a mission
    static void SetReturnToFEScreen(std::string name);     // the next front end opens on it
    static float GetAspectModifier() { return FrontEndCamera::AspectModifier(); }

    void ExitFE();
    bool IsExitRequested() const { return m_eState == EState::Exiting; }

    // The camera. See FrontEndCamera.
    void ChangeCamera(std::string_view name, bool instant) { m_view.Change(name, instant); }
    void ChangeCamera(std::string_view name, float transitionSpeed) { m_view.Change(name, false, {}, transitionSpeed); }
    void ChangeCameraWithOffset(std::string_view name, Vec3 offset, bool instant) {
        m_view.Change(name, instant, offset);
    }
    SceneObject* GetCameraPositionObject(std::string_view name) const { return m_view.FindPosition(name); }
    bool CanCamerasBlend(std::string_view from, std::string_view to) const { return m_view.CanBlend(from, to); }
    bool IsDraggingCamera() const { return m_view.IsDragging(); }
    void EnablePhotoModeCamera(bool enable, std::string_view zoomedName, std::string_view pivotName) {
        m_view.EnablePhotoMode(enable, zoomedName, pivotName);
    }
    void SetPhotoModeCameraParams(float zoom, float roll, Vec2 pan) { m_view.SetPhotoModeParams(zoom, roll, pan); }

    // The knights. Each family has a model for the player and one for a guest, and a mirrored twin of each.
    std::shared_ptr<KnightState> SetupKnight(FEKnightLocation location, std::shared_ptr<KnightState> knightState,
                                             bool updateWargear);   // without a state, the active one
    void ActivateKnight(std::shared_ptr<KnightState> knightState);  // shows its family's model, and has it dressed
    void EnableCorrectPlayerKnightObjects(MeshType meshType) { ShowOnly(meshType, NPCType::PlayerKnight); }
    void EnableCorrectNPCKnightObjects(MeshType meshType) { ShowOnly(meshType, NPCType::NPCKnight); }
    void DisableAllKnights(bool isNPC) { ShowOnly(MeshType::None, isNPC ? NPCType::NPCKnight : NPCType::PlayerKnight); }
    void DisableAllPlayerKnightObjects() { DisableAllKnights(false); }
    void DisableAllNPCKnightObjects() { DisableAllKnights(true); }
    SceneObject* GetKnightObject(MeshType meshType, ReflectionState reflectionState, NPCType npcType) const;
    SceneObject* GetActivePlayerKnight() const { return FirstShown(ReflectionState::Unreflected); }
    SceneObject* GetActiveReflectedPlayerKnight() const { return FirstShown(ReflectionState::Reflected); }

    // The rest of the scene. Any of it may be missing.
    void EnableMap(bool enable);
    void EnableEnvironment(bool enable);
    void ToggleValourChestRoot(bool enabled);
    Camera* Get3DCamera() const { return m_FE3DCamera; }
    ZRPhotoCapture* GetPhotoCapture() const { return m_photoCapture; }
    MapElements* GetMapElements() const { return m_Map; }
    SupplyRun* GetSupplyRun() const { return m_supplyRun; }
    SupplyDrop* GetSupplyDrops() const { return m_supplyDrop; }
    QuestsNPC* GetQuestsNPC() const { return m_questsNPC; }
    Animator* GetNPCKnightLiftAnimator() const { return m_NPCKnightLiftAnimator; }
    Animator* GetValourCrateBringingAnim() const { return m_valourCrateBringingAnim; }
    WargearAdvisor& GetWargearAdvisor() { return m_wargearAdvisor; }

    void OnCreated() override;
    void OnFrame(float dt) override;
    void OnLateFrame(float dt) override { m_view.Step(dt); }
    void OnDestroyed() override;

    // What the photo and livery screens tell each other.
    bool IsInPhotoCompetitionFlow = false;
    bool LiveryUnlockedFlow = false;
    std::string LiveryUnlockedName;

    Ref<Camera> m_FE3DCamera;

private:
    enum class EState { Init, Active, Exiting };

    void ChooseStartScreen();
    void Open();
    void OpenStartScreen();
    void Reveal();
    void KeepTimersGoing();
    void LeaveOnceFaded();
    void MoveKnight(float dt);
    void ShowOnly(MeshType meshType, NPCType npcType);
    SceneObject* FirstShown(ReflectionState reflectionState) const;

    static inline Ref<FrontEnd> s_Instance;

    std::string m_StartScreen = "Home";
    Ref<SceneObject> m_FE3DCameraPositions;
    Ref<ZRPhotoCapture> m_photoCapture;
    Ref<SceneObject> m_KnightGroup;  // of all sixteen
    Ref<SceneObject> m_KnightRoot, m_KnightReflectionRoot, m_NPCKnightRoot, m_NPCKnightReflectionRoot;
    Ref<SceneObject> m_VezidIverodRoot, m_VezidIverodReflectionRoot, m_ZovovNPCKnightRoot,
        m_ZovovNPCKnightReflectionRoot;
    Ref<SceneObject> m_OstrevanKnightRoot, m_OstrevanKnightReflectionRoot;
    Ref<SceneObject> m_OstrevanNPCKnightRoot, m_OstrevanNPCKnightReflectionRoot;
    Ref<SceneObject> m_VardrethKnightRoot, m_VardrethKnightReflectionRoot;
    Ref<SceneObject> m_VardrethNPCKnightRoot, m_VardrethNPCKnightReflectionRoot;
    Ref<Animator> m_NPCKnightLiftAnimator;
    Ref<SceneObject> m_KnightLocator_Main, m_KnightLocator_OtherKnightProfile, m_KnightLocator_EventKnight;
    Ref<SceneObject> m_Environment;
    Ref<MapElements> m_Map;
    Ref<SupplyRun> m_supplyRun;
    Ref<SupplyDrop> m_supplyDrop;
    Ref<QuestsNPC> m_questsNPC;
    Ref<SceneObject> m_ValourChestRoot;
    Ref<Animator> m_valourCrateBringingAnim;

    EState m_eState = EState::Init;
    int m_iScreenFadeDelay = 0;  // frames until it is revealed
    Vec3 m_knightPlace;          // to which the knights' group moves
    float m_knightYaw = 0;       // degrees, to which the player's knight turns
    float m_knightShownYaw = 0;
    FrontEndCamera m_view;
    WargearAdvisor m_wargearAdvisor;
};
