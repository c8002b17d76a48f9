#pragma once

#include <array>
#include <memory>
#include <string>

#include "engine/core/Signal.h"
#include "engine/math/Math.h"
#include "game/combat/AttackableObject.h"
#include "game/mission/host/GameSplineTracker.h"
#include "game/player/EPlayerMovementSpeed.h"

class AS_BaseTutorial;
class AnimationClip;
class Animator;
class FootstepAudio;
class GameSpline;
class GestureRecognizer;
class MeleeEnemy;
class MeleePlayer;
class PlayerCameraAnimator;
class PlayerCannon;
class PlayerCarapaceWeapon;
class PlayerCooldown;
class PlayerGun;
class PlayerInputControl;
class PlayerMeleeWeapon;
class PlayerMovement;
class PlayerShield;
class PlayerWeaponControl;
struct GameSplineControlPoint;
struct Touch;

// The walker that the player pilots. It runs its parts in order, turns its upper body to the aim, decides what a tap
// on the screen is for, and has damage rules of its own. One without an upper body is a stand-in, for scenes that only
// need something to film: it is not dressed, takes no taps and leaves its state to whoever writes it.
class Player : public AttackableObject {
public:
    enum class EPlayerState { Normal, Melee, Dead, MPCutscene_Intro, MPCutscene_Outro };

    static void Describe(Fields<Player>& f);
    Player();
    ~Player() override;

    // Its path.
    void SetGameSpline(GameSpline* gs, bool bPlaceOnSpline, int iStartPoint);
    GameSpline* GetSpline() const { return m_CurrentSpline; }
    int GetSplineStartPoint() const { return m_iSplineStartPoint; }
    GameSplineTracker& GetSplineTracker() { return m_SplineTracker; }
    Vec3 GetSplinePosition(float fDistanceAhead) const;
    int GetFurthestSplinePointPassed() const;
    bool HasPassedLastCheckpoint() const;
    bool IsMovingQuickly() const;
    void Toggle(bool active);

    // What key events call by name.
    void StartPlayerSprint(SceneObject* target, const std::string& data);
    void StartPlayerRun(SceneObject* target, const std::string& data);
    void StartPlayerWalk(SceneObject* target, const std::string& data);
    void StartPlayerSlowWalk(SceneObject* target, const std::string& data);
    void StartPlayerPause(SceneObject* target, const std::string& data);
    void SetGameFeaturesData(SceneObject* target,
                             const std::string& data);  // "true,false,…": gun, cannon, carapace, shield
    void SwitchSpline(SceneObject* target, const std::string& splineID);
    void PlaySoundEvent(SceneObject* /*target*/, const std::string& /*data*/) {}

    // Where it looks. Without a target: ahead along the path.
    void SetFacingTarget(SceneObject* t, float fBlendTime);
    Vec3 GetFacingTarget() const { return m_vLookAtPos; }
    Quat GetFacingDir() const { return m_qFacingDir; }
    Vec3 GetGunCameraPosition() const;

    // Its state.
    EPlayerState GetState() const { return m_eState; }
    bool IsInMeleeMode() const { return m_eState == EPlayerState::Melee; }
    bool IsDuelShown() const { return IsInMeleeMode() || m_fellInDuel; }  // its last picture stays as the duel was
    bool HasFallen() const { return IsDead() || GetHP() <= 0; }  // a hit of this frame makes it Dead only in the next
    bool IsShootingAllowed() const { return m_eState == EPlayerState::Normal && m_bEnableShooting; }
    void SetThreatIndicatorTapEnabled(bool enabled) { m_ThreatIndicatorTapAllowed = enabled; }
    bool IsThreatIndicatorTapEnabled() const { return m_ThreatIndicatorTapAllowed; }
    float GetHealthBarFillValue() const;

    // The duel. BeginMelee is refused when dead, in a duel, and by an opponent that has none of that kind to fight.
    bool BeginMelee(AttackableObject& meleeAttackable, MeleeEnemy& meleeEnemy, bool bEnemyForcesMelee,
                    bool isJoustingMelee);
    void EndMelee();
    AttackableObject* GetMeleeOpponent() const { return m_meleeOpponent; }
    float GetEnemyHealthBarFillValue() const;
    float InvMeleeTimeScale() const { return m_invMeleeTimeScale; }
    bool HasPowerFist() const;

    // Its parts. A cooldown is missing when its weapon is.
    MeleePlayer* GetMeleePlayer() const { return m_MeleePlayer; }
    PlayerShield* GetShield() const { return m_Shield; }
    PlayerGun* GetGun() const { return m_SmallGun; }
    PlayerCannon* GetCannon() const { return m_PrimaryCannon; }
    PlayerCameraAnimator* GetCameraAnimator() const { return m_CameraAnimator; }
    FootstepAudio* GetFootStepAudio() const { return m_FootstepAudio; }
    Animator* GetAnimator() const { return m_Animator; }
    PlayerMovement& GetMovement() const { return *m_Movement; }
    SceneObject& GetTransform() const { return Object(); }
    SceneObject* GetHipsTransform() const { return m_Hips; }
    static PlayerInputControl& InputController();
    static PlayerWeaponControl& WeaponController();
    PlayerCooldown* GetPrimaryWeaponCooldown() const;  // the cannon's
    PlayerCooldown* GetSpecialWeaponCooldown() const;  // the carapace weapon's
    PlayerCooldown* GetBrennetWeaponCooldown() const;  // the gun's
    static bool IsPrimaryWeaponActive();
    static bool IsSpecialWeaponActive();
    static bool IsBrennetWeaponActive();
    static void WeaponButtonPressed();
    static void SpecialWeaponButtonPressed();

    // Multiplayer. The statistics are the totals of the player's own knight.
    void StartCutsceneIntroOutro(int introOutroVal);  // 1 intro, 2 outro
    void OnEndCutsceneIntroOutro();
    void WinMatch() { m_hasWonMatch = true; }  // nothing fells it any more, though the match goes on for a moment
    bool HasWonMatch() const { return m_hasWonMatch; }
    float GetFuryPercentage() const;
    static float GetMultiplayerWargearStatOpponentDmgResistance();
    static float GetMultiplayerWargearStatOpponentDmgMultiplier();
    static float GetMultiplayerWargearStatFuryBuildupMultiplier();
    static float GetMultiplayerWargearStatFuryBuildupResistance();

    // Taps.
    void OnPress(const Touch& touch);
    void OnShortClick();  // a tap without a place
    static bool IsTouchOverPlayer(Vec2 screenPoint);

    float Demo_ScaleDamageToKeepMeAlive(float dmgIn) const;

    void OnAttacked(AttackInfo& atk) override;
    bool IsDead() const override { return m_eState == EPlayerState::Dead; }
    Vec3 GetPosition() const override;
    Vec3 GetLocalTargetPoint() const override;

    void OnCreated() override;
    void OnFrame(float dt) override;
    void OnLateFrame(float dt) override;

    Signal<bool> OnWeaponPress;  // whether it aims inside the tutorial's large focus circle
    Signal<> m_onTapDel;         // any tap that is not on a button of the HUD
    Signal<> OnTapMeleeThreatIndicator;
    Signal<> OnTapShieldThreatIndicator;

    Ref<SceneObject> m_GunCameraAttachPoint;
    Ref<SceneObject> m_UpperBody;
    Ref<PlayerShield> m_Shield;
    Ref<PlayerCameraAnimator> m_CameraAnimator;
    Ref<AS_BaseTutorial> m_dynamicCarapaceTutorialTemplate;
    std::shared_ptr<AnimationClip> m_multiplayerIntroCutsceneCamAnim;
    std::shared_ptr<AnimationClip> m_multiplayerOutroCutsceneCamAnim;
    float m_UnPauseDelay = 0.25f;               // seconds from the last finger's lifting until it walks on
    float m_FocusDistAlongSpline = 15;          // metres ahead at which it looks
    int c_iMaxTimesBlockableHitNotBlocked = 5;  // then the HUD hints at the shield

    // Each weapon enters itself here when the dresser attaches it.
    Ref<PlayerGun> m_SmallGun;
    Ref<PlayerCannon> m_PrimaryCannon;
    Ref<PlayerCarapaceWeapon> m_CarapaceWeapon;
    Ref<PlayerMeleeWeapon> m_MeleeWeapon;

    EPlayerState m_eState = EPlayerState::Normal;
    bool m_bEnableShooting = true;
    bool m_ThreatIndicatorTapAllowed = true;
    Ref<GameSpline> m_CurrentSpline;
    GameSplineTracker m_SplineTracker;
    Vec3 m_vLookAtPos;
    Quat m_qFacingDir;
    Ref<AttackableObject> m_meleeOpponent;
    float m_invMeleeTimeScale = 1;  // of the latest duel

private:
    bool IsStandIn() const { return !m_UpperBody; }
    void ListenForGestures();
    void SetUpMultiplayer();
    void Die();
    void EnterDead();
    void HealOnKill(float dt);
    void FollowPath();
    GameSplineControlPoint* LeaveControlPoint();
    void StartMotion(EPlayerMovementSpeed speed);
    void AimUpperBody(float dt);
    void UpdateFacing(float dt);
    void TapDuel();
    bool TapThreat(Vec2 screenPos);
    void CountMissedBlock();
    Routine DelayedDisableShieldAmmoHint();
    void OfferCarapaceTutorial(const std::string& attackerID);
    void CutToOwnCamera();
    void ReturnToPlay();
    void UpdateCutsceneCamera(float dt);

    Ref<Animator> m_Animator;
    std::unique_ptr<PlayerMovement> m_Movement;
    Ref<MeleePlayer> m_MeleePlayer;
    Ref<FootstepAudio> m_FootstepAudio;
    Ref<SceneObject> m_Hips;
    std::array<std::shared_ptr<GestureRecognizer>, 2> m_gestures;
    int m_iSplineStartPoint = 0;
    bool m_updatedThisFrame = false;

    float m_fUpperBodyLocalYRot = 0;  // degrees
    float m_fUpperBodyLocalXRot = 0;  // degrees
    float m_fAutoCenterBodyRate = 0;  // below 0 it still holds the last aim; at 1 it turns back fastest
    Quat m_CodeDrivenUpperBodyRotation;
    Quat m_prevUpperBodyRotation;

    Ref<SceneObject> m_FacingTarget;
    float m_fFacingTargetBlendDuration = 0;  // seconds
    float m_fFacingTargetBlendTimer = 0;     // seconds
    Vec3 m_vPrevLookAtPos;
    Quat m_qPrevFacingDir;

    std::string m_strCamBeforeMelee;
    float m_fMPIntroOutroCamAnimTimer = 0;  // seconds
    int m_iBlockableAttacksMissed = 0;
    bool m_inMultiplayer = false;
    bool m_hasWonMatch = false;
    bool m_fellInDuel = false;
    float m_playerWargearStatDmgResistance = 1;  // both are factors on the damage from the other knight
    float m_npcKnightWargearStatDmgMultiplier = 1;
};
