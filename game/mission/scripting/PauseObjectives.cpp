/*
 * Fills the pause menu's labels from the selected challenge and the registered objectives. Refresh
 * builds two texts that are read side by side, the goals and their standing, adding a line to both
 * for each objective shown. GetProgressText turns a state into coloured icons or passes a progress
 * text through.
 */
#include "game/mission/scripting/PauseObjectives.h"

#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/mission/host/Game.h"
#include "game/mission/host/LevelManager.h"
#include "game/mission/scripting/Objective.h"
#include "game/mission/scripting/ObjectiveManager.h"

namespace pause_objectives {

EObjectiveState StateOfMission() {
    switch (Game::GetLevelOutcome()) {
    case LevelOutcome::None: break;
    case LevelOutcome::Success: return EObjectiveState::Success;
    case LevelOutcome::Failure: return EObjectiveState::Failure;
    }
    // None ends up here, and so would an outcome for which no case has been added.
    return EObjectiveState::Active;
}

}  // namespace pause_objectives

void PauseObjectives::Describe(Fields<PauseObjectives>& f) {
    f.Base<Component>();
    FIELD(m_missionTitle);
    FIELD(m_mainObjective);
    FIELD(m_mainObjectiveProgress);
    FIELD(m_objectivesList);
    FIELD(m_objectivesProgress);
    OPERATION(Refresh);
}

// Success and failure override the progress text, which is used only while the state is neither;
// if it is empty, grey icons stand in.
std::string PauseObjectives::GetProgressText(EObjectiveState state, const std::string& progress) {
    if (state == EObjectiveState::Success) return " <#00ff00><sprite=3></color><sprite=2>";
    if (state == EObjectiveState::Failure) return " <#ff0000><sprite=7></color><sprite=6>";
    return progress.empty() ? " <#777777><sprite=5></color><sprite=4>" : progress;
}

void PauseObjectives::Refresh() {
    const GameDataChallenge* challenge = GameData::GetInstance().GetSelectedChallenge();
    // Without a challenge the labels keep whatever text they had.
    if (!challenge) return;
    std::string goals, progress;
    for (const Objective* objective : ObjectiveManager::GetInstance().GetAllObjectives()) {
        // An objective left out must be missing from both texts, or the rows below it would no
        // longer line up: with three objectives and the second idle, each text gets two lines.
        if (objective->IsIdle() || objective->GetGoalString().empty()) continue;
        goals += objective->GetGoalString() + "\n";
        progress += GetProgressText(objective->GetState(), objective->GetProgressString()) + "\n";
    }
    if (m_missionTitle) m_missionTitle->SetText(challenge->GetLevel().GetMissionTitle());
    if (m_mainObjective) m_mainObjective->SetText(GameText::Get(challenge->GetShortDesc()));
    if (m_mainObjectiveProgress)
        m_mainObjectiveProgress->SetText(GetProgressText(pause_objectives::StateOfMission(), {}));
    if (m_objectivesList) m_objectivesList->SetText(goals);
    if (m_objectivesProgress) m_objectivesProgress->SetText(progress);
}
