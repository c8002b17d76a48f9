#pragma once

#include <string>
#include "engine/math/Curve.h"
#include "game/hud/tutorials/TutorialStep.h"

// The steps that teach the duel. They run in a MeleeTutorial.

// Takes the ring with which the tutorial's unit offers a duel.
class MeleeTutorial_FindMeleeIndicator final : public TutorialStep {
public:
    static void Describe(Fields<MeleeTutorial_FindMeleeIndicator>& f);

private:
    void Begin() override;
};

// Points at that ring.
class MeleeTutorial_ToggleMeleeThreatIndicatorTapInfo final : public TutorialStep {
public:
    static void Describe(Fields<MeleeTutorial_ToggleMeleeThreatIndicatorTapInfo>& f);
    static void PlaceInfo(const HUDThreatIndicator& offer);

private:
    void Begin() override;
    void Hide() override;
    void Point(HUDThreatIndicator& offer, bool on) const;

    bool ShowInfoEnabled = true;
};

class MeleeTutorial_ToggleMeleeIndicatorTap final : public TutorialStep {
public:
    static void Describe(Fields<MeleeTutorial_ToggleMeleeIndicatorTap>& f);

private:
    void Begin() override;

    bool meleeIndicatorTapEnabled = true;
};

// Stops time, for the steps after it.
class MeleeTutorial_FailedToTapOnMeleeIndicator final : public TutorialStep {
public:
    static void Describe(Fields<MeleeTutorial_FailedToTapOnMeleeIndicator>& f);

private:
    void Begin() override;
};

// Waits for a duel to begin, by a tap or otherwise.
class MeleeTutorial_TapOnMeleeIndicator final : public TutorialStep {
public:
    static void Describe(Fields<MeleeTutorial_TapOnMeleeIndicator>& f);

private:
    void Begin() override;
    void PointOut() override;
    void Update(float dt) override;
    void Hide() override;
};

// Fails when the tutorial's unit dies first.
class MeleeTutorial_WaitForMeleeInitiatedByEnemy final : public TutorialStep {
public:
    static void Describe(Fields<MeleeTutorial_WaitForMeleeInitiatedByEnemy>& f);

private:
    void Begin() override;
    void Update(float dt) override;
};

// Holds the duel until a tap.
class MeleeTutorial_WarningAboutMeleeInitiatedByEnemy final : public TutorialStep {
public:
    static void Describe(Fields<MeleeTutorial_WarningAboutMeleeInitiatedByEnemy>& f);

private:
    void Begin() override;
    void End() override;

    std::string m_WarningStringID;
};

// Holds the duel and demonstrates the timing bar, until a tap.
class MeleeTutorial_ShowMeleeBarInteraction final : public TutorialStep {
public:
    static void Describe(Fields<MeleeTutorial_ShowMeleeBarInteraction>& f);

private:
    void Begin() override;
    void Update(float dt) override;
    void End() override;
    void Demonstrate(bool on) const;

    float m_minTimeBeforeSkip = 2;  // real seconds

    float skipTimer = 0;
};

// Takes no tap until the marker has stood in the hit window for a moment, and then asks for one.
class MeleeTutorial_WaitForMeleeBarToProgressBeforeAllowingTap final : public TutorialStep {
public:
    static void Describe(Fields<MeleeTutorial_WaitForMeleeBarToProgressBeforeAllowingTap>& f);

private:
    void Begin() override;
    void Update(float dt) override;
    void End() override;

    float m_timeBeforeAllowingInputAfterMarkerReachedHitZone = 0.5f;  // real seconds
    std::string m_localisationTextId_HitZoneTapInfo;

    float m_fMarkerInHitZoneTimer = 0;
};

// Lets the timing bar's two chevrons pulse until the player strikes.
class MeleeTutorial_MeleeTap final : public TutorialStep {
public:
    static void Describe(Fields<MeleeTutorial_MeleeTap>& f);

private:
    void Begin() override;
    void Update(float dt) override;
    void End() override;
    void ScaleChevrons(float scale) const;

    Curve m_chevronScaleAnimCurve = Curve::Constant(1);  // over one second

    float m_chevronScaleTimer = 0;
};

// Succeeds with the killing blow. Fails when an exchange begins after that many misses in a row.
class MeleeTutorial_CheckIfUnitKilled final : public TutorialStep {
public:
    static void Describe(Fields<MeleeTutorial_CheckIfUnitKilled>& f);

private:
    void Begin() override;
    void NoteBlow(int missesInARow);
    void Update(float dt) override;
    void OnSucceeded() override;

    float m_timesToMissHitBeforeRestart = 2;

    int m_amountMissedMeleeHits = 0;
    bool m_meleeUnitKilled = false;
    bool m_startedNewMeleeBar = false;
};
