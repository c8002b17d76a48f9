#pragma once

#include <array>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Math.h"
#include "game/hud/HUDCombatText.h"
#include "game/ui/screens/ZRUIScreen.h"

class AttackableObject;
class BaseCrosshair;
class Camera;
class Canvas;
class HUDBuffBar;
class HUDCheckpointNotification;
class HUDCooldown;
class HUDCooldownSet;
class HUDEnemyHealthBar;
class HUDFloatingHealthBars;
class HUDFloatingText;
class HUDFuryMeter;
class HUDHealthBar;
class HUDLockedTarget;
class HUDMPMeleeWarning;
class HUDMeleeTimingIndicator;
class HUDMissionDialog;
class HUDObjective;
class HUDPause;
class HUDThreatIndicator;
class Player;
class TextLabel;
enum class EHUDObjectiveLayout;
enum class EMeleeOutcomeType;
enum class SelectedWeaponType;
struct AttackInfo;

// All that is shown over a mission, and the way in for whoever wants something shown. It stays loaded over a restart:
// the mission's host calls LateInit when a mission starts and Reset when it is left. See docs/hud.md.
//
// Screen positions are pixels and canvas positions are canvas units, both from the lower left.
class HUD final : public ZRUIScreen {
public:
    enum class ECrosshairType { MachineGun, BattleCannon, LockOn, GatlingCannon };

    struct CrosshairState {
        ECrosshairType type = ECrosshairType::MachineGun;  // one that is already up keeps its look
        bool active = false;
        Vec2 screenPos;
        float colorLerp = 0;  // these three as in BaseCrosshair::State
        float overheatFactor = 0;
        float zoomTimer = -1;
        bool deactivateImmediately = false;
    };

    static constexpr float kTapRadius = 100;       // canvas units round a threat's ring
    static constexpr float kBehindCameraY = 5000;  // canvas units; far off the screen

    static void Describe(Fields<HUD>& f);
    static HUD* GetInstance();  // the running mission's; none outside one, and before it has started up

    void LateInit();
    void Reset();

    // Places.
    Vec2 ScreenCoordsToCanvasCoords(Vec2 screenPos) const;
    static Vec3 WorldToScreen(Vec3 point);  // by the main camera; z is the depth
    static Vec2 WorldToCanvas(Vec3 point);
    bool IsTouchOverHUDButton(Vec2 screenPos) const;

    // Pooled widgets.
    HUDThreatIndicator* AllocThreatIndicator();
    HUDThreatIndicator* AllocMeleeIndicator();
    HUDLockedTarget* AllocLockedTargetIndicator();
    void SpawnFloatingText(std::string_view text, Color color, Vec2 canvasPos);
    void SpawnCombatText(Vec3 worldPos, int damage, HUDCombatText::Style style, bool crit, AttackableObject* target);
    HUDObjective* AddObjective(EHUDObjectiveLayout layout);
    static void DespawnPoolableChildren(const SceneObject& parent, bool onlyEnabled);  // destroys them

    // Threats.
    HUDThreatIndicator* CheckForShieldBlockTaps(Vec2 screenPos);  // the one that took the tap, if any
    bool HasRingJustEndedAt(Vec2 screenPos) const;
    void ToggleAbilityToBlockWithShield(bool allowed) { m_AllowedToBlockShield = allowed; }
    bool IsAllowedToBlockWithShield() const { return m_AllowedToBlockShield; }
    HUDThreatIndicator* GetFirstThreatIndicator() const;  // none also when a number or a marker comes first
    SceneObject& GetThreatIndicatorParent() const { return *m_ThreatIndicatorParent; }

    // Weapons.
    void SetCrosshairState(const CrosshairState& state);
    void DespawnAllCrosshairs();
    void SelectWeaponDisplays();  // for the weapons that are worn
    void ToggleCooldownSet(SelectedWeaponType weapon, bool shown);
    void ToggleCooldownSetOutOfAmmo(SelectedWeaponType weapon, bool enabled, bool highlight);
    void ToggleTryAlternativeWeapons(bool shown);
    void ToggleWeaponOverheating(bool shown);
    void ToggleShieldAmmoHint(bool shown);
    void TriggerMeleeWeaponsDisabledText() { ShowWeaponsDisabledNotice(*m_meleeWeaponsDisabled); }
    void TriggerCutsceneWeaponsDisabledText() { ShowWeaponsDisabledNotice(*m_cutsceneWeaponsDisabled); }
    void OnPressWithoutWeapon();  // says why: all are away, or the cannon is still to come or reloads

    // The duel. Windows and the offset are shares of the bar's half width.
    void SetMeleeMode(bool inMelee);
    void ToggleMeleeBar(bool shown);
    void InitMeleeTimingIndicator(bool enemyFirstStrike, float hitWindow, float critWindow);
    void UpdateMeleeTimingIndicator(float timeOffset);
    void SetMeleeTimingIndicatorResult(EMeleeOutcomeType outcome);
    void SetDetailedMeleeDescriptionActive(bool active);
    HUDMeleeTimingIndicator& GetMeleeTimingIndicator() const { return *m_MeleeTimingIndicator; }
    void SetMeleeDebugInfo(float playerDamage, float enemyDamage, float difficulty);
    void SetMeleeCameraDebugInfo(std::string_view text);

    // A match.
    HUDFuryMeter* GetPlayerFuryMeter() const { return m_playerFuryMeter; }
    HUDFuryMeter* GetOpponentFuryMeter() const { return m_opponentFuryMeter; }
    void StartMeleeWarningHUDAnim(SceneObject* highlight, SceneObject* opponentRoot, Vec3 endPosition);
    void StopMeleeWarningHUDAnim();
    bool IsMultiplayerMeleeWarningVisible() const;

    void TriggerHitFlash(const AttackInfo* attack);
    void ShowCheckpointReached();
    HUDMissionDialog* GetDialogPopups() const { return m_DialogPopups; }
    void ClearDialogPopups();
    void PauseButtonPressed();
    bool PauseButtonEnabled() const;
    HUDPause* GetPauseButton() const { return m_PauseBtn; }
    void SetDebugText(std::string_view text);
    static bool IsCinematicViewActive();
    static bool CheckIfNeedToFlashHealthBar();  // the knight came worn into the mission
    void OnGameOver() {}

    void OnLoaded() override;
    void OnFrame(float dt) override;

private:
    // What the next mission starts without.
    struct Mission {
        float weaponDisabledInfoTimer = 0;  // unscaled seconds
        bool needToFlashHealthbar = false;
        float minTimeBeforeHealthBarWarning = 2;  // seconds
        bool cinematic = false;
        bool multiplayerBannersShown = false;
    };

    // The number that sums up a beam's damage to one unit.
    struct Stream {
        Ref<AttackableObject> target;
        Ref<HUDCombatText> number;
        float timer = 0;  // seconds since its last hit
    };

    HUDCooldownSet* SetOf(SelectedWeaponType weapon) const;
    HUDCooldown* DisplayOf(SelectedWeaponType weapon) const;
    void ForgetBrokenOffTutorials();
    void HideHints();
    void SetUpMatch();
    void ShowMatchResult(bool won);
    void HideMultiplayerBanners();
    std::array<SceneObject*, 3> WeaponNotices() const;
    void ShowWeaponsDisabledNotice(SceneObject& notice);
    void ProcessCooldowns(Player& walker);
    void ProcessHealthBarWarning(float dt);
    void ProcessWeaponsDisabledNotices(const Player& walker);
    void RefreshMeleeWarningColor();

    // The layers, each with a CanvasGroup.
    Ref<SceneObject> m_HUDRoot_Gameplay, m_HUDRoot_Letterboxed, m_HUDRoot_Dialogue, m_MultiplayerElementsRoot;
    Ref<SceneObject> m_ScoreboxRoot, m_TimerRoot, m_ShieldChargesRoot, m_PlayerHealthRoot;  // not in the prologue

    // Templates, and the parents of their copies. A parent's origin is the canvas's lower left corner.
    std::vector<Ref<SceneObject>> m_CrosshairTemplates;  // by ECrosshairType
    Ref<HUDThreatIndicator> m_ThreatIndicatorTemplate, m_MeleeIndicatorTemplate;
    Ref<HUDFloatingText> m_FloatingTextTemplate;
    Ref<HUDLockedTarget> m_LockedTargetTemplate;
    Ref<HUDCombatText> m_CombatTextTemplate;
    std::vector<Ref<HUDObjective>> m_ObjectiveTemplates;  // one for each layout, standing in m_ObjectivesRoot
    Ref<SceneObject> m_CrosshairParent, m_ThreatIndicatorParent, m_ObjectivesRoot;

    Ref<SceneObject> m_WeaponButtonsRoot;
    Ref<HUDCooldownSet> m_CannonCooldowns, m_CarapaceCooldowns, m_BrennetCooldowns;
    Ref<HUDCooldown> m_ShieldCooldown;
    Ref<HUDHealthBar> m_HealthBar;
    Ref<HUDEnemyHealthBar> m_EnemyHealthBar;
    Ref<HUDFloatingHealthBars> m_FloatingHealthBars;
    Ref<SceneObject> m_MeleeIndicatorsRoot;
    Ref<HUDMeleeTimingIndicator> m_MeleeTimingIndicator;
    Ref<HUDCheckpointNotification> m_CheckpointNotification;
    Ref<HUDMissionDialog> m_DialogPopups;
    Ref<HUDBuffBar> m_BuffBar;
    Ref<HUDPause> m_PauseBtn;
    Ref<SceneObject> m_TryOtherWeaponsPanel, m_WeaponOverHeatingPanel, m_ShieldAmmoHint;
    // Each a graphic, and another as its first child.
    Ref<SceneObject> m_cutsceneWeaponsDisabled, m_meleeWeaponsDisabled, m_cannonDisabled;

    Ref<HUDFuryMeter> m_playerFuryMeter, m_opponentFuryMeter;
    Ref<TextLabel> m_playerLevelText, m_opponentLevelText;
    std::vector<Ref<SceneObject>> m_hiddenInMultiplayer;
    Ref<HUDMPMeleeWarning> m_multiplayerMeleeWarning;
    Ref<SceneObject> m_multiplayerWinBannersRoot, m_multiplayerLossBannersRoot;
    Ref<TextLabel> m_multiplayerWinSubText, m_multiplayerLossSubText;

    Ref<TextLabel> m_HUDDebugText;
    Ref<TextLabel> m_MeleeDebugPlayerDmg, m_MeleeDebugEnemyDmg, m_MeleeDebugDifficulty, m_MeleeDebugCam;

    Ref<Canvas> m_Canvas;
    Ref<Camera> m_HUDCamera;
    Ref<BaseCrosshair> m_CurrentCrosshair;
    Ref<HUDCooldown> m_CannonWeaponCooldown, m_CarapaceWeaponCooldown, m_BrennetWeaponCooldown;  // none: no weapon
    bool m_AllowedToBlockShield = true;
    Mission m_mission;
    Stream m_stream;
};
