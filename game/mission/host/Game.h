#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/core/EnumNames.h"
#include "engine/scene/Component.h"
#include "game/foundation/diagnostics/ZRModuleLog.h"
#include "game/mission/host/ControlsReminder.h"

class CameraManager;
class FightSupplies;
class GameplayRoot;
class HUD;
class LevelManager;
class NPCKnight;
class PatrolManager;
class Player;
class ReadAhead;
class SceneLoad;
class TutorialHUD;
class ZRAudioBank;
class ZRTutorial;
enum class LevelOutcome;
enum class SelectedWeaponType;

enum class EExitUIType { None, Resume, Restart, Revive, ExitToFE };
ENUM_NAMES(EExitUIType, None, Resume, Restart, Revive, ExitToFE);

// The host of a mission: loads its gameplay, brings in the knight, runs the managers in their order, and leads through
// pause and results. A restart or a revive loads the whole scene again. See docs/tour.md.
//
// Weapons, cameras and the HUD look for the mission here. A scene or a test that tries one of them without a mission
// keeps a Game of its own that is on no object, and so never runs: it fills in the members that are asked for, and
// makes it s_Instance.
class Game final : public Component {
public:
    // From Init it goes straight to Active, in which some frames are played unseen, and only then to PreMission.
    enum class EState { Init, PreMission, PreMissionTutorial, Active, Paused, Results, Exiting };
    friend ENUM_NAMES(EState, Init, PreMission, PreMissionTutorial, Active, Paused, Results, Exiting);

    static constexpr float c_mpTutorialEasyModeDmgScale = 0.5f;

    static void Describe(Fields<Game>& f);
    Game();
    ~Game() override;

    static Game* GetInstance() { return s_Instance; }  // none outside a mission
    static Player* GetWalker() { return s_Instance ? s_Instance->m_Player.Get() : nullptr; }
    static bool IsLevelLoading();  // until the mission's first fade in
    static void SetLevelLoading(bool loading);
    static bool IsInMultiplayer();
    static LevelOutcome GetLevelOutcome();  // None until it is decided, and outside a mission

    // The knights, the path runner and the screens are missing until the mission has started up.
    Player* GetPlayer() const { return m_Player; }
    NPCKnight* GetNPCKnight() const { return m_NPCKnight; }  // the opponent of a multiplayer match
    LevelManager* GetLevelManager() const { return m_LevelMgr.get(); }
    CameraManager* GetCameraManager() const { return m_CamMgr; }
    HUD* GetHUD() const { return m_HUD; }
    TutorialHUD* GetTutorialHUD() const { return m_TutorialHUD; }
    ZRAudioBank* GetAudioBankVO() const { return m_audioBankVO.get(); }
    ZRTutorial* GetActivetutorial() const { return m_activeTutorial; }
    void SetActiveTutorial(Ref<ZRTutorial> tutorial) { m_activeTutorial = tutorial; }

    EState GetState() const { return m_eState; }
    bool IsInActiveState() const { return m_eState == EState::Active; }
    bool IsPaused() const { return m_eState == EState::Paused || m_eState == EState::Results; }
    bool HasFadedIn() const { return m_LevelMgr && m_iScreenFadeDelay == 0; }  // or has begun to
    bool IsInMeleeMode() const;
    bool IsInMultiplayerEasyMode() const { return m_isInMultiplayerEasyMode; }
    float GetMultiplayerEasyModeDamageScale() const;

    void OnWeaponOutOfAmmo(SelectedWeaponType weapon);
    int GetOutOfAmmoCount() const { return m_globalOutOfAmmoCounter; }

    void PauseButtonPressed();
    void ExitUI(EExitUIType type);  // how the player leaves the mission's screens
    void ExitGame() {}

    void OnCreated() override;
    void OnFrame(float dt) override;
    void OnApplicationPaused() override;
    void OnApplicationQuitting() override;
    void OnDestroyed() override;

    static inline Ref<Game> s_Instance;

    std::string m_LevelIdForTesting;  // these two are played when the scene is started by itself
    std::string m_ChallengeIdForTesting;
    Ref<CameraManager> m_CamMgr;
    int m_iInitDelay = 1;  // frames to wait once everything has loaded

    EState m_eState = EState::Init;
    EExitUIType m_eExitUIType = EExitUIType::None;
    Ref<Player> m_Player;
    Ref<NPCKnight> m_NPCKnight;
    std::unique_ptr<LevelManager> m_LevelMgr;
    Ref<HUD> m_HUD;
    Ref<TutorialHUD> m_TutorialHUD;
    Ref<ZRTutorial> m_activeTutorial;
    bool m_isInMultiplayerEasyMode = false;
    int m_globalOutOfAmmoCounter = 0;  // how often a weapon ran dry

private:
    bool SelectLevelForTesting();
    void SpawnOpponent();
    void LoadGameplay();
    void ReadKnightAhead();
    void UpdateInit();
    std::string_view WhatInitWaitsFor();
    void GiveUp(std::string_view reason);
    void LateInit(GameplayRoot& root);
    void PrepareScene();
    void PrepareHUD();
    void SpawnPlayer();
    void LoadVoices();
    void PlaceOnPath(GameplayRoot& root);
    void DecidePreMissionScreen();

    void EnterPreMission();
    void UpdatePreMission();
    void UpdatePreMissionTutorial();
    void KickOffGameplay();
    void UpdateActive(float dt);
    void Settle();
    void BeginFadeIn();
    bool CanPause() const;
    void EnterPaused(bool instant);
    void UpdatePaused();
    void EnterResults();
    void ShowResults(bool success);
    void UpdateResults();
    void Reload(bool fromCheckpoint);
    void LeaveForFrontEnd();
    void BeforeExit();
    void SampleFrameRate();

    static inline const ZRModuleLog s_Log{"Gameplay"};

    Ref<PatrolManager> m_PatrolManager;
    std::shared_ptr<SceneLoad> m_asyncGameplayLoad;
    std::unique_ptr<ReadAhead> m_knightFiles;
    std::unique_ptr<FightSupplies> m_supplies;  // until they are made
    std::shared_ptr<ZRAudioBank> m_audioBankVO;
    float m_timeInInit = 0;      // real seconds
    int m_iScreenFadeDelay = 0;  // frames that are played unseen, so that everything has settled
    bool m_bRestartedFromCheckpoint = false;
    bool m_bRunningWithoutFE = false;
    bool m_triggerPreMissionScreen = false;
    bool m_bSkipPreMissionFadeIn = false;
    ControlsReminder m_reminder;
    float m_timeScaleBeforePause = 1;
    double m_averageFPSStartTime = 0;
    int m_averageFPSFrames = 0;
};
