#pragma once

#include <string>
#include "game/hud/TutorialBackgroundWithHole.h"
#include "game/hud/tutorials/TutorialStep.h"
#include "game/items/ItemEnums.h"

// The steps that any tutorial may use. Those without a comment do what their name says, and succeed or fail at once.

// Succeeds while the player has seen that tutorial less often than this.
class BaseTutorial_CheckIfNeedToStartTutorial final : public TutorialStep {
public:
    static void Describe(Fields<BaseTutorial_CheckIfNeedToStartTutorial>& f);
    bool GetShowTutorial(std::string_view tutorialName) const;

private:
    void Begin() override;

    std::string m_tutorialName;
    int m_amountOfTimesShowTutorial = 1;
};

class BaseTutorial_IncrementTutorialShowCount final : public TutorialStep {
public:
    static void Describe(Fields<BaseTutorial_IncrementTutorialShowCount>& f);

private:
    void Begin() override;

    bool MeleeTutorial_RS01A = false;
    bool MeleeTutorial_Enemy_Initiated = false;
    bool MultiplayerTutorial_FirstBattle = false;
    bool ShellTutorial = false;
};

class BaseTutorial_IsPlayerEquipedWithItem final : public TutorialStep {
public:
    static void Describe(Fields<BaseTutorial_IsPlayerEquipedWithItem>& f);
    bool IsPlayerWieldingRequiredItem() const;

private:
    void Begin() override;

    ItemSlot m_RequiredItemSlot = ItemSlot::None;
    ItemSubType m_RequiredItemSubtype = ItemSubType::Rendblade;
};

// Makes a unit the one that the tutorial is about. Fails at once when there is none, unless the tutorial has one
// already.
class BaseTutorial_FindAttackableObject final : public TutorialStep {
public:
    static void Describe(Fields<BaseTutorial_FindAttackableObject>& f);
    void SetAttackableObjectID(std::string id) { UnitID = std::move(id); }
    void SetAttackableObject(AttackableObject* unit);  // holds over the ID

private:
    void Begin() override;
    void Update(float dt) override;

    std::string UnitID;
    float fTimeOut = 10;  // seconds

    float m_fTimoutTimer = 0;
    Ref<AttackableObject> m_atkObj;
};

class BaseTutorial_CheckAttackableObjectIsAlive final : public TutorialStep {
public:
    static void Describe(Fields<BaseTutorial_CheckAttackableObjectIsAlive>& f);

private:
    void Begin() override;
};

class BaseTutorial_DisableWeaponAndShieldInput final : public TutorialStep {
public:
    static void Describe(Fields<BaseTutorial_DisableWeaponAndShieldInput>& f);

private:
    void Begin() override;
};

// Gives back the shield, and the weapons that its tutorial says the player had.
class BaseTutorial_RestoreWeaponAndShieldInput final : public TutorialStep {
public:
    static void Describe(Fields<BaseTutorial_RestoreWeaponAndShieldInput>& f);

private:
    void Begin() override;
};

class BaseTutorial_ToggleWeaponAndShielAvailability final : public TutorialStep {
public:
    static void Describe(Fields<BaseTutorial_ToggleWeaponAndShielAvailability>& f);

private:
    void Begin() override;

    bool m_available = true;
};

// Whether taps reach threats, offers of a duel, and the duel itself.
class BaseTutorial_ToggleThreatIndicatorInteraction final : public TutorialStep {
public:
    static void Describe(Fields<BaseTutorial_ToggleThreatIndicatorInteraction>& f);

private:
    void Begin() override;

    bool m_enabled = true;
};

class BaseTutorial_TogglePauseBtn final : public TutorialStep {
public:
    static void Describe(Fields<BaseTutorial_TogglePauseBtn>& f);

private:
    void Begin() override;

    bool toggle = true;
};

class BaseTutorial_SetTimeScale final : public TutorialStep {
public:
    static void Describe(Fields<BaseTutorial_SetTimeScale>& f);

private:
    void Begin() override;
    void Hide() override;

    float m_timeScale = 1;
};

class BaseTutorial_ToggleLargeCentralInfoBox final : public TutorialStep {
public:
    static void Describe(Fields<BaseTutorial_ToggleLargeCentralInfoBox>& f);

private:
    void Begin() override;
    void Hide() override;

    bool visible = true;
    std::string StringID;
};

class BaseTutorial_Wait final : public TutorialStep {
public:
    static void Describe(Fields<BaseTutorial_Wait>& f);

private:
    void Begin() override;
    void Update(float dt) override;

    float fTimeToWait = 2;  // seconds
    bool ignoreTimeScale = false;
    bool failsWhenShootingIsOver = false;

    float fTimer = 0;
};

class BaseTutorial_WaitForTap : public TutorialStep {
public:
    static void Describe(Fields<BaseTutorial_WaitForTap>& f);

protected:
    void Update(float dt) override;

    float m_minimumDisplayTime = 1.2f;  // real seconds, before which a tap does not count
};

// A text, and a hole in the dimmed picture, until a tap or the time-out.
class BaseTutorial_HighlightWithInfo final : public BaseTutorial_WaitForTap {
public:
    enum class UIType { Central, MultilineBelowCentre };
    friend ENUM_NAMES(UIType, Central, MultilineBelowCentre);
    static void Describe(Fields<BaseTutorial_HighlightWithInfo>& f);

private:
    void Begin() override;
    void Update(float dt) override;
    void End() override;
    void ToggleText(bool shown) const;

    bool m_showCircleMask = true;
    bool m_useEnemyToPosition = true;
    std::string m_enemyObjectName;
    Vec2 m_screenPosHighlight{0.5f};  // shares of the screen, for when it points at no enemy
    ETutorialBackgroundHoleScale m_highlightSize = ETutorialBackgroundHoleScale::Big;
    UIType m_uiType = UIType::Central;
    std::string m_displayString = "# NO STRING #";
    float m_timeout = 3;  // real seconds
};

// The choice of controls, which this game never offers: it breaks its tutorial off.
class ControlOptionsPopup final : public BaseTutorial_WaitForTap {
public:
    static void Describe(Fields<ControlOptionsPopup>& f);
    ControlOptionsPopup() { m_minimumDisplayTime = 0.75f; }

private:
    void Begin() override;
    void Update(float dt) override;
    void Hide() override;
};
