#pragma once

#include <limits>

#include "engine/core/Signal.h"
#include "game/mission/host/GameFeatures.h"
#include "game/player/PlayerInputControl.h"

class Player;

enum class WeaponControlState { Idle, BasicShooting, CannonShooting, TargetLocking };
ENUM_NAMES(WeaponControlState, Idle, BasicShooting, CannonShooting, TargetLocking);

// Turns touch states into weapon modes and runs the one that is on: aim point, weapon, crosshair and zoom. The gun
// fires while its mode lasts; the cannon and the carapace weapon fire when theirs ends. It outlasts the mission.
class PlayerWeaponControl {
public:
    static PlayerWeaponControl& GetInstance();

    void Init(Player& player);  // forgets all of the last mission
    void Process(float timeStep, bool isShootingAllowed);
    void OnPress(const Touch& touch, bool isLate) { InputController().OnPress(touch, isLate); }
    void OnInputStateChanged(TouchState fromState, TouchState toState);
    void OnGameFeaturesStateChange();

    WeaponControlState State() const { return m_mission.inputState; }
    static PlayerInputControl& InputController() { return PlayerInputControl::GetInstance(); }
    void ForceStopShooting();
    void CancelShooting();  // fires nothing, and the crosshair is gone at once
    void DropLiftedAim();   // in every frame of a pause, and in the one that ends it
    static void ForceHideCrosshairs();

    // The selection changes only while no mode is on.
    SelectedWeaponType SelectedWeapon() const { return m_mission.selectedWeapon; }
    bool TrySelectWeapon(SelectedWeaponType weapon);
    void WeaponButtonPressed() { ToggleSelection(SelectedWeaponType::PrimaryCannon); }
    void SpecialWeaponButtonPressed() { ToggleSelection(SelectedWeaponType::CarapaceWeapon); }

    // In pixels. A finger hides its target, so the aim slides up from it as `zoomTimer` goes from 0 to 1.
    Vec2 GetAimPosition(Vec2 touchPos, float zoomTimer) const;
    bool AimingHasTarget() const { return m_mission.aimingHasTarget; }
    Vec3 AimingTarget() const { return m_mission.aimingTarget; }

    // The aim is not assisted.
    static Vec2 AimAssist(Vec2 /*pos*/) { return {}; }
    static Vec2 AddAimAssist(Vec2 pos) { return pos; }
    static void ResetAimAssist() {}

    // For the tutorials.
    void OnTutorialScreenEnabled();
    bool AimsInsideFocusCircle(Vec2 touchPos) const;  // the large one
    bool IsOnLessonsTarget() const;                   // the weapon in use
    bool IsAimedIntoFocusCircle() const;              // the small one, by whichever weapon is in use
    bool HasPlayerShotLongEnoughDefaultTutorial() const { return m_mission.hasShotLongEnough; }
    bool m_playerZoomingAllowed = true;
    bool m_defaultWeaponInputOnlyAllowedInsideLargeFocusCircle = false;

    Signal<> OnDefaultWeaponBegin;
    Signal<> OnCannonWeaponBegin;
    Signal<> OnCarapaceWeaponBegin;

private:
    static constexpr float AIMED_SHOT_Y_OFFSET = 0.16f;  // share of the screen's height
    static constexpr float kNeverShot = std::numeric_limits<float>::max();

    // What the next mission starts without.
    struct Mission {
        WeaponControlState inputState = WeaponControlState::Idle;
        SelectedWeaponType selectedWeapon = SelectedWeaponType::Default;
        float aimedShotYOffset = AIMED_SHOT_Y_OFFSET;
        float aimingZoomTimer = 1;  // 0 at the start of a mode
        bool aimingHasTarget = false;
        Vec3 aimingTarget;
        Vec2 aimingTouchPos;     // pixels
        Vec2 aimingTouchOffset;  // pixels; keeps the cannon's aim still when one of two fingers is lifted
        Vec2 zoomPosition;       // pixels
        float gunDelay = 0;      // unscaled seconds until the gun may fire
        bool zoomedOut = true;
        bool tutorialScreenActive = false;
        float timeSinceTutorialScreenActive = 0;  // unscaled seconds
        float timeSinceTutorialWeaponBegan = 0;   // unscaled seconds; the cannon's, since its button went down
        int tutorialTaps = 0;                     // in one place, however slow
        float idleTimer = kNeverShot;             // unscaled seconds
        bool hasShotLongEnough = false;
        bool firstTimeOverHeating = true;
        bool waitingForReleaseFinger = false;  // a weapon was taken away in mid-use
    };

    void ToggleSelection(SelectedWeaponType weapon);
    void OnFirstPress();
    void OnSecondFinger();
    void OnDoubleTap();
    void BeginHeldWeapon();
    void EndSelectedWeapon();

    void BeginBasicShooting(float delay = 0);  // unscaled seconds before the gun fires
    void UpdateBasicShooting();
    void EndBasicShooting();
    void BeginCannonShooting();
    void UpdateCannonShooting(float timeStep);
    void EndCannonShooting();
    void BeginTargetLocking();
    void UpdateTargetLocking(float timeStep);
    void EndTargetLocking();

    void EnterAimedMode(WeaponControlState mode, SelectedWeaponType weapon, Vec2 touchPos);
    bool LeaveMode(WeaponControlState mode);
    Vec2 AimAt(Vec2 touchPos);
    void FollowCannonFingers();
    bool PassesCannonTutorial();
    void PutCannonAway(float colorLerp);
    bool TutorialHasSettled() const;
    float RequestedZoom() const;
    void UpdateZoom(bool isShootingAllowed);
    void UpdateIdleTimer();

    Ref<Player> m_player;
    Subscription m_featuresChanged;
    Mission m_mission;
};
