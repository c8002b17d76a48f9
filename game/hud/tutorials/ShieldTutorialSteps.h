#pragma once

#include <string>
#include "game/hud/tutorials/TutorialStep.h"

// The steps that teach blocking.

// Takes the warning of the shot that the tutorial's soldier is about to fire.
class ShieldTutorial_FindShieldIndicator final : public TutorialStep {
public:
    static void Describe(Fields<ShieldTutorial_FindShieldIndicator>& f);

private:
    void Begin() override;
};

// Waits for any warning, and takes the last one that the HUD shows.
class ShieldTutorial_FindRandomAttackableEnemyWithShieldIndicator final : public TutorialStep {
public:
    static void Describe(Fields<ShieldTutorial_FindRandomAttackableEnemyWithShieldIndicator>& f);

private:
    void Update(float dt) override;
};

class ShieldTutorial_WaitForShieldToNearCompletion final : public TutorialStep {
public:
    static void Describe(Fields<ShieldTutorial_WaitForShieldToNearCompletion>& f);

private:
    void Update(float dt) override;

    float m_timeLeftInShieldIndicatorBeforeNearCompletion = 0.1f;  // share of the warning's time
};

// Stops time and points at the threat, until it has been blocked or turns out not to be blockable.
class ShieldTutorial_ShowBlockWithShieldInfo final : public TutorialStep {
public:
    static void Describe(Fields<ShieldTutorial_ShowBlockWithShieldInfo>& f);

private:
    void Begin() override;
    void PointOut() override;
    void Update(float dt) override;
    bool CouldATapBlock() const;
    void OnSucceeded() override;
    void End() override;

    bool m_useThreatIndicatorToLocateScreenPos = false;  // otherwise it points at the tutorial's unit
    float m_timeBeforeAllowingTap = 2;                   // real seconds

    float m_timerBeforeTapAllowed = 0;
};

// Counts down the blocks that are still asked for, as {0} of its texts.
class ShieldTutorial_BlockShieldXTimes final : public TutorialStep {
public:
    static void Describe(Fields<ShieldTutorial_BlockShieldXTimes>& f);

private:
    void Begin() override;
    void ShowBlocksLeft() const;
    void Update(float dt) override;
    void Hide() override;

    int m_shieldBlockTimes = 1;
    std::string StringIDMultiBlock;
    std::string StringIDSingleBlock;

    float m_giveUpAfter = 0;  // seconds without a warning until it fails; 0 for never
    int m_shieldBlockedCounter = 0;
    float m_quietFor = 0;
};

// Plays the gesture for a few seconds, while the fight goes on.
class ShieldTutorial_ToggleBlockWithShieldInfoWithoutTarget final : public TutorialStep {
public:
    static void Describe(Fields<ShieldTutorial_ToggleBlockWithShieldInfoWithoutTarget>& f);

private:
    void Begin() override;
    void Update(float dt) override;
    void End() override;

    bool m_enabled = true;

    float m_timer = 0;
};

class ShieldTutorial_ModifyShieldChargeReloadSpeed final : public TutorialStep {
public:
    static void Describe(Fields<ShieldTutorial_ModifyShieldChargeReloadSpeed>& f);

private:
    void Begin() override;
    void Hide() override;

    float m_shieldChargeReloadModFactor = 1;
};

class ShieldTutorial_ToggleShieldAmmoHint final : public TutorialStep {
public:
    static void Describe(Fields<ShieldTutorial_ToggleShieldAmmoHint>& f);

private:
    void Begin() override;

    bool visible = true;
};

class ShieldTutorial_ToggleShieldAvailability final : public TutorialStep {
public:
    static void Describe(Fields<ShieldTutorial_ToggleShieldAvailability>& f);

private:
    void Begin() override;

    bool m_available = true;
};

// Counts the shield's tutorial as seen.
class ShieldTutorial_End final : public TutorialStep {
public:
    static void Describe(Fields<ShieldTutorial_End>& f);

private:
    void Begin() override;
};
