#pragma once

#include <any>
#include <map>
#include <string>
#include <vector>

#include "engine/core/PerRun.h"
#include "engine/core/Ref.h"
#include "game/mission/scripting/ObjectiveEnums.h"

class AttackableObject;
class Objective;

// The mission's objectives, and how they stood at the last checkpoint.
class ObjectiveManager {
public:
    static ObjectiveManager& GetInstance() { return PerRun<ObjectiveManager>(); }

    void RegisterObjective(Objective& objective);
    void Reset(bool keepCheckpointData);

    void OnAttackableObjectEvent(EObjectiveAttackableEvent event, AttackableObject& unit, float damage = 0);
    void OnPlayerDead();  // fails them all, even those that were met
    void OnLevelFinished();
    void OnCheckpointReached();
    void OnRestartFromCheckpoint();

    // In a challenge a revive keeps the progress that was made since the checkpoint.
    static bool IsReviveBodgeEnabled();
    void ApplyReviveBodgeToAll();

    std::vector<Objective*> GetAllObjectives() const;  // in the order in which they were created
    int GetNumObjectives() const { return static_cast<int>(GetAllObjectives().size()); }
    Objective& GetObjective(int index) const { return *GetAllObjectives().at(index); }

private:
    std::any* RecordOf(const Objective& objective);

    std::vector<Ref<Objective>> m_AllObjectives;
    std::map<std::string, std::any> m_CheckpointData;  // by the name of the objective's object
};
