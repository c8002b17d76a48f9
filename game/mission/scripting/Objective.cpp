#include "game/mission/scripting/Objective.h"

#include "engine/canvas/Sprite.h"
#include "engine/data/Fields.h"
#include "game/mission/host/Game.h"
#include "game/mission/host/LevelManager.h"
#include "game/mission/scripting/ObjectiveManager.h"

void Objective::Describe(Fields<Objective>& f) {
    f.Base<Component>();
    FIELD(m_Icon);
    FIELD(m_FailureTextID);
}

void Objective::OnCreated() {
    ObjectiveManager::GetInstance().RegisterObjective(*this);
    SetEnabled(false);
}

void Objective::BeginObjective() {
    m_eState = EObjectiveState::Active;
    SetEnabled(true);
}

void Objective::RestoreState(EObjectiveState state) {
    m_eState = state;
    if (IsActive()) BeginObjective();
}

void Objective::ObjectiveEnded(EObjectiveState state) {
    m_eState = state;
    SetEnabled(false);
    // WIDGET
    const Game* game = Game::GetInstance();
    if (IsFailed() && game && game->GetLevelManager()) game->GetLevelManager()->ObjectiveFailed(m_FailureTextID);
}
