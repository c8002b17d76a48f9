#pragma once

#include <optional>
#include "game/hud/HUDFuryMeter.h"
#include "game/hud/tutorials/BaseTutorialSteps.h"

// The steps that explain the fury meters in a player's first match.

// Ties the opponent's fury to the player's. Fails for a player who has fought his first match.
class MultiplayerTutorial_SetEnemyFuryConstraint final : public TutorialStep {
public:
    static void Describe(Fields<MultiplayerTutorial_SetEnemyFuryConstraint>& f);

private:
    void Begin() override;

    HUDFuryMeter::ConstraintMode m_constraint = HUDFuryMeter::ConstraintMode::KeepLessThan;
    float m_fraction = 1;
    float m_deltaPercent = 10;
};

// A text under the fury meters, over the dimmed picture, until a tap or the time-out.
class MultiplayerTutorial_PresentFuryBarHint final : public BaseTutorial_WaitForTap {
public:
    static void Describe(Fields<MultiplayerTutorial_PresentFuryBarHint>& f);

private:
    void Begin() override;
    void Update(float dt) override;
    void End() override;
    void Present(bool shown) const;

    std::string stringID;
    float m_timeout = 3;  // real seconds
};

class MultiplayerTutorial_WaitForMeleeWarning final : public TutorialStep {
public:
    static void Describe(Fields<MultiplayerTutorial_WaitForMeleeWarning>& f);

private:
    void Begin() override;
    void Update(float dt) override;

    float m_delayAfterMeleeWarning = 0.3f;  // real seconds

    std::optional<double> m_meleeWarningStartTime;
};
