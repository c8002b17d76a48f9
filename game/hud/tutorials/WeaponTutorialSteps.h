#pragma once

#include <optional>
#include <string>
#include "game/hud/tutorials/TutorialStep.h"
#include "game/hud/tutorials/TutorialWeaponType.h"

// The steps that introduce a weapon, or the zoom.

// A bubble and the weapon's gesture over the tutorial's unit. Both stay until a later step hides them.
class WeaponTutorial_ShowWeaponInfoOverEnemy final : public TutorialStep {
public:
    static void Describe(Fields<WeaponTutorial_ShowWeaponInfoOverEnemy>& f);

private:
    void Begin() override;
    void Hide() override;

    TutorialWeaponType m_tutorialWeapon = TutorialWeaponType::ScorvaGun;
    std::string m_InfoStringID;
    std::string m_InfoStringID_3DTouch;  // for a screen that feels pressure
    bool m_useBackgroundWithHole = false;
};

// The same in the middle of the screen.
class WeaponTutorial_ToggleWeaponInteraction final : public TutorialStep {
public:
    static void Describe(Fields<WeaponTutorial_ToggleWeaponInteraction>& f);

private:
    void Begin() override;
    void Hide() override;

    TutorialWeaponType m_tutorialWeapon = TutorialWeaponType::ScorvaGun;
    std::string m_InfoStringID;
    std::string m_InfoStringID_3DTouch;
    bool m_toggle = true;
};

// Takes hole, bubble and gesture away, and counts the weapon's hint as seen.
class WeaponTutorial_HideWeaponInfoOverEnemy final : public TutorialStep {
public:
    static void Describe(Fields<WeaponTutorial_HideWeaponInfoOverEnemy>& f);

private:
    void Begin() override;
    void End() override;

    TutorialWeaponType m_tutorialWeapon = TutorialWeaponType::ScorvaGun;
};

// Fails when the player has not begun to use the weapon in time.
class WeaponTutorial_WaitForWeaponInput final : public TutorialStep {
public:
    static void Describe(Fields<WeaponTutorial_WaitForWeaponInput>& f);

private:
    void Begin() override;
    void Update(float dt) override;
    void Hide() override;

    TutorialWeaponType m_tutorialWeapon = TutorialWeaponType::ScorvaGun;
    float m_timeOut = 0;  // scaled seconds

    float m_timeOutTimer = 0;
};

// Plays the shoulder weapon's gesture until the player uses it, or for so long.
class WeaponTutorial_UpdateCarapaceWeaponAnim final : public TutorialStep {
public:
    static void Describe(Fields<WeaponTutorial_UpdateCarapaceWeaponAnim>& f);

private:
    void Begin() override;
    void Update(float dt) override;

    float m_TimeBeforeFinish = 2;  // real seconds

    float m_timer = 0;
};

class WeaponTutorial_ToggleBasicAvailability final : public TutorialStep {
public:
    static void Describe(Fields<WeaponTutorial_ToggleBasicAvailability>& f);

private:
    void Begin() override;

    bool m_available = true;
};

class WeaponTutorial_ToggleCarapaceAvailability final : public TutorialStep {
public:
    static void Describe(Fields<WeaponTutorial_ToggleCarapaceAvailability>& f);

private:
    void Begin() override;

    bool m_available = true;
};

class WeaponTutorial_ToggleForceTouchZoomingAbility final : public TutorialStep {
public:
    static void Describe(Fields<WeaponTutorial_ToggleForceTouchZoomingAbility>& f);

private:
    void Begin() override;

    bool m_forceTouchZoomingAllowed = true;
};

class ZoomTutorial_TogglePlayerZoomAbility final : public TutorialStep {
public:
    static void Describe(Fields<ZoomTutorial_TogglePlayerZoomAbility>& f);

private:
    void Begin() override;

    bool toggle = true;
};

class ZoomTutorial_ToggleZoomTutorialUI final : public TutorialStep {
public:
    enum class ZoomTutMode { PressureZoom, KeyboardZoom };
    friend ENUM_NAMES(ZoomTutMode, PressureZoom, KeyboardZoom);
    static void Describe(Fields<ZoomTutorial_ToggleZoomTutorialUI>& f);

private:
    void Begin() override;
    void Hide() override;

    bool ToggleOnOrOff = true;
    ZoomTutMode InputMode = ZoomTutMode::PressureZoom;
};

// Waits for a deep press, or a lighter one that is held.
class ZoomTutorial_WaitForZoom final : public TutorialStep {
public:
    static void Describe(Fields<ZoomTutorial_WaitForZoom>& f);

private:
    void Begin() override;
    bool ProcessLowZoomTimer();
    void Update(float dt) override;
    void OnSucceeded() override;

    float m_highZoomFraction = 0.7f;  // of the full pressure
    float m_lowZoomFraction = 0.3f;
    float m_lowZoomHoldDuration = 1;  // real seconds
    bool m_useTimeOut = false;
    float m_timeOut = 5;  // scaled seconds

    std::optional<double> m_lowZoomStartTime;
    float m_timeVisible = 0;
};
