#pragma once

#include <any>
#include <memory>
#include <string>

#include "engine/scene/Component.h"
#include "game/mission/scripting/ObjectiveEnums.h"

class AttackableObject;
class HUDObjective;
class Sprite;

// A goal of a mission besides reaching the end of its path. A level action begins it; if it fails, so does the
// mission. Its object's name must be the only such in the mission. The kinds are in Objectives.h.
class Objective : public Component {
public:
    static void Describe(Fields<Objective>& f);

    virtual void BeginObjective();
    virtual void EndObjective() {}  // decides it as it stands
    void ObjectiveEnded(EObjectiveState state);
    virtual void OnAttackableObjectEvent(EObjectiveAttackableEvent, AttackableObject&, float /*damage*/) {}

    // A record outlives the scene, and is of the kind's own CheckpointData.
    virtual std::any CheckpointSave() const { return {}; }
    virtual void CheckpointLoad(const std::any& /*record*/) {}
    virtual void ApplyReviveBodge(std::any& /*record*/) const {}  // adds what was done since

    virtual std::string GetGoalString() const { return {}; }
    virtual std::string GetProgressString() const { return {}; }
    virtual int GetProgressPercentage() const { return 0; }

    EObjectiveState GetState() const { return m_eState; }
    bool IsIdle() const { return m_eState == EObjectiveState::Idle; }
    bool IsActive() const { return m_eState == EObjectiveState::Active; }
    bool IsSucceeded() const { return m_eState == EObjectiveState::Success; }
    bool IsFailed() const { return m_eState == EObjectiveState::Failure; }

    void OnCreated() override;

protected:
    void RestoreState(EObjectiveState state);  // an active one begins again
    void GetHUDObjective(EHUDObjectiveLayout layout, const std::string& captionID);

    Ref<HUDObjective> m_HUDObjective;  // while it is active

private:
    std::shared_ptr<Sprite> m_Icon;  // none: the widget's own
    std::string m_FailureTextID;
    EObjectiveState m_eState = EObjectiveState::Idle;
};
