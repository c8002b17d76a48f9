#pragma once

#include "game/mission/host/GameFeatures.h"
#include "game/ui/tutorial/ZRTutorial.h"

class AttackableObject;
class HUDThreatIndicator;
class Projectile;

// A tutorial that runs inside a mission. Its steps (TutorialStep) pass on through it what they have found. It rests
// while a menu is up. See docs/tutorials.md.
class AS_BaseTutorial : public ZRTutorial {
public:
    static void Describe(Fields<AS_BaseTutorial>& f);

    void Show() override;
    void OnCompleted() override;
    void OnAbort() override;
    void Process(float fTimestep) override;

    const ZRTutorialStage* GetCurrentStep() const { return IsActive() ? m_currentTutorialStage.Get() : nullptr; }

    Ref<::AttackableObject> AttackableObject;  // the unit that it is about
    Ref<HUDThreatIndicator> ThreatIndicator;
    GameFeaturesData GameFeaturesAvailableBeforeTutorial;  // authored: the weapons that the restoring step gives back

protected:
    static bool HasStage();  // a mission with its walker, HUD and overlay, which all steps count on
};

class Shield_Tutorial final : public AS_BaseTutorial {
public:
    static void Describe(Fields<Shield_Tutorial>& f);
};

class WeaponTutorial final : public AS_BaseTutorial {
public:
    static void Describe(Fields<WeaponTutorial>& f);
};

class ArtilleryShellTutorial final : public AS_BaseTutorial {
public:
    static void Describe(Fields<ArtilleryShellTutorial>& f);

    Ref<::Projectile> Projectile;  // the shell that is to be shot down
};

class MeleeTutorial final : public AS_BaseTutorial {
public:
    static void Describe(Fields<MeleeTutorial>& f);
    void OnAbort() override;

    bool didShowMeleeBarInteractionHint = false;
};

// The choice between pencil, mouse and finger. This game never asks: showing it completes it.
class ControlsTutorial final : public AS_BaseTutorial {
public:
    static void Describe(Fields<ControlsTutorial>& f);
    void Show() override { OnCompleted(); }

private:
    bool m_showIfBothApplePencilAndTouchAvailable = false;
    bool m_showIfPressureDetectionActive = false;
    bool m_abortIfPressureControlsUnavailable = false;
    bool m_abortIfPlayerIsNotUsingApplePencil = false;
    bool m_showIfBothMouseAndTouchAreAvailable = false;
    bool m_showIfPlayerIsUsingTheMouse = false;
};
