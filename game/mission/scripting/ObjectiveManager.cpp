/*
 * Keeps a list of the mission's objectives, passes combat, death and level-end events on to them,
 * and stores a saved record for each under the name of its object. A checkpoint rewrites the
 * records and a restart hands each objective its own one back. A death in a challenge first
 * updates the records from the live objectives.
 */
#include "game/mission/scripting/ObjectiveManager.h"

#include "engine/scene/SceneObject.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataChallenge.h"
#include "game/mission/scripting/Objective.h"

void ObjectiveManager::RegisterObjective(Objective& objective) { m_AllObjectives.push_back(&objective); }

void ObjectiveManager::Reset(bool keepCheckpointData) {
    // Records are keyed by name and not by pointer, so those kept here can be found again by
    // objectives registered afterwards.
    if (!keepCheckpointData) m_CheckpointData.clear();
    m_AllObjectives.clear();
}

std::vector<Objective*> ObjectiveManager::GetAllObjectives() const {
    std::vector<Objective*> objectives;
    for (Objective* objective : m_AllObjectives)
        if (objective) objectives.push_back(objective);
    return objectives;
}

void ObjectiveManager::OnAttackableObjectEvent(EObjectiveAttackableEvent event, AttackableObject& unit, float damage) {
    for (Objective* objective : m_AllObjectives)
        if (objective && objective->IsActive()) objective->OnAttackableObjectEvent(event, unit, damage);
}

void ObjectiveManager::OnPlayerDead() {
    // The records must be adjusted before the objectives are failed, since a met objective is
    // recognised by its state, which the next line overwrites.
    ApplyReviveBodgeToAll();
    for (Objective* objective : GetAllObjectives()) objective->ObjectiveEnded(EObjectiveState::Failure);
}

// One that fails here ends the level, which adjusts the records for a revive.
void ObjectiveManager::OnLevelFinished() {
    for (Objective* objective : GetAllObjectives())
        if (objective->IsActive()) objective->EndObjective();
}

void ObjectiveManager::OnCheckpointReached() {
    m_CheckpointData.clear();
    for (const Objective* objective : GetAllObjectives())
        m_CheckpointData[objective->Object().Name()] = objective->CheckpointSave();
}

// The pointer leads into the map and is good only until the records are cleared. Null means that
// nothing was saved under that name.
std::any* ObjectiveManager::RecordOf(const Objective& objective) {
    const auto found = m_CheckpointData.find(objective.Object().Name());
    return found == m_CheckpointData.end() ? nullptr : &found->second;
}

void ObjectiveManager::OnRestartFromCheckpoint() {
    for (Objective* objective : GetAllObjectives())
        if (const std::any* record = RecordOf(*objective)) objective->CheckpointLoad(*record);
}

bool ObjectiveManager::IsReviveBodgeEnabled() {
    const GameDataChallenge* challenge = GameData::GetInstance().GetSelectedChallenge();
    return challenge && challenge->GetChallengeType() == EChallengeType::Challenge;
}

void ObjectiveManager::ApplyReviveBodgeToAll() {
    if (!IsReviveBodgeEnabled()) return;
    for (const Objective* objective : GetAllObjectives())
        if (std::any* record = RecordOf(*objective)) objective->ApplyReviveBodge(*record);
}
