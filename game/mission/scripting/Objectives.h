#pragma once

#include <string>
#include <vector>

#include "game/combat/CombatEnums.h"
#include "game/mission/scripting/Objective.h"

// The kinds of objective. They hear only of what happens while they are active.

// What the kinds that count marked units share.
class ObjectiveOfUnits : public Objective {
public:
    static void Describe(Fields<ObjectiveOfUnits>& f);

    void BeginObjective() override;
    void EndObjective() override;
    std::any CheckpointSave() const override { return CheckpointData{GetState(), m_iKillCount, m_iMissCount}; }
    void CheckpointLoad(const std::any& record) override;
    void ApplyReviveBodge(std::any& record) const override;
    std::string GetGoalString() const override;
    void OnFrame(float dt) override;

    std::string m_MessageTextID;
    std::vector<std::string> m_UnitIDs;  // empty: any unit
    bool m_PartialStringMatch = true;
    EUnitHighlightType m_Highlight = EUnitHighlightType::None;

protected:
    bool Matches(const AttackableObject& unit) const;
    void Highlight(const AttackableObject& unit) const;
    virtual void TakeWidget() = 0;
    virtual void RefreshHUD() const = 0;
    virtual EObjectiveState Verdict() const = 0;  // Active while it is open

    int m_iKillCount = 0;
    int m_iMissCount = 0;

private:
    struct CheckpointData {
        EObjectiveState eState;
        int iKillCount, iMissCount;
    };

    int m_iPrevKills = -1;  // as last shown
};

class ObjectiveKillUnits final : public ObjectiveOfUnits {
public:
    static void Describe(Fields<ObjectiveKillUnits>& f);

    void OnAttackableObjectEvent(EObjectiveAttackableEvent event, AttackableObject& unit, float damage) override;
    int GetProgressPercentage() const override;

    float m_KillsRequired = 1;

private:
    void TakeWidget() override;
    void RefreshHUD() const override;
    EObjectiveState Verdict() const override;
};

// Destroy so many units, and let no more than a few get away.
class ObjectiveStopUnits final : public ObjectiveOfUnits {
public:
    static void Describe(Fields<ObjectiveStopUnits>& f);

    void OnAttackableObjectEvent(EObjectiveAttackableEvent event, AttackableObject& unit, float damage) override;

    int m_MissesAllowed = 0;
    int m_NumUnitsToStop = 0;

private:
    void TakeWidget() override;
    void RefreshHUD() const override;
    EObjectiveState Verdict() const override;
};

// Bring the joint health of some units down to a share, or keep it above.
class ObjectiveHealthBar final : public Objective {
public:
    // An instant check decides as soon as the share is reached, the others when the objective is ended.
    enum class HealthBarType { DamageEndCheck, DamageInstantCheck, ProtectEndCheck, ProtectInstantCheck };
    friend ENUM_NAMES(HealthBarType, DamageEndCheck, DamageInstantCheck, ProtectEndCheck, ProtectInstantCheck);

    static void Describe(Fields<ObjectiveHealthBar>& f);

    void BeginObjective() override;
    void EndObjective() override;
    void OnAttackableObjectEvent(EObjectiveAttackableEvent event, AttackableObject& unit, float damage) override;
    std::any CheckpointSave() const override { return CheckpointData{GetState(), m_health}; }
    void CheckpointLoad(const std::any& record) override;
    std::string GetGoalString() const override;
    int GetProgressPercentage() const override;
    void OnFrame(float dt) override;

    std::string m_messageTextID;
    int m_passHPPercentage = 2;
    HealthBarType m_passCondition = HealthBarType::DamageInstantCheck;
    std::vector<std::string> m_unitIDs;  // empty: any unit
    bool m_partialStringMatch = true;

private:
    struct Health {
        float total = 1000;
        float current = 1000;
        bool defaultSetting = true;  // no unit has come yet
    };
    struct CheckpointData {
        EObjectiveState state;
        Health health;
    };

    float PassHP() const { return m_health.total / 100 * m_passHPPercentage; }
    bool Protects() const;
    void RefreshHUD() const;

    Health m_health;
};

enum class ETimeLimitType { TimedObjective, SurviveTheTimer };
ENUM_NAMES(ETimeLimitType, TimedObjective, SurviveTheTimer);

// Meet another objective before the time is up, or hold out until it is.
class ObjectiveTimeLimit final : public Objective {
public:
    static constexpr float k_fBonusTimePercentageForRevive = 0.3f;  // share of the whole time

    static void Describe(Fields<ObjectiveTimeLimit>& f);

    void BeginObjective() override;
    void EndObjective() override;
    std::any CheckpointSave() const override { return CheckpointData{GetState(), m_fTimer}; }
    void CheckpointLoad(const std::any& record) override;
    void ApplyReviveBodge(std::any& record) const override;
    std::string GetGoalString() const override;
    int GetProgressPercentage() const override;  // of the time that is left
    void OnCreated() override;
    void OnFrame(float dt) override;

    std::string m_MessageTextID;
    float m_TimeInSeconds = 30;
    ETimeLimitType m_TimerType = ETimeLimitType::TimedObjective;
    Ref<Objective> m_TimedObjective;  // begun with this one
    bool m_EndMission = false;        // holding out wins the mission

private:
    struct CheckpointData {
        EObjectiveState eState;
        float fTimer;
    };

    void OnTimeUp();
    void RefreshHUD() const;

    float m_fTimer = 0;  // seconds left
};
