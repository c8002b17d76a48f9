#include "game/mission/scripting/Objective.h"

#include "engine/canvas/Sprite.h"
#include "engine/data/Fields.h"
#include "game/hud/HUD.h"
#include "game/hud/HUDObjective.h"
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

void Objective::GetHUDObjective(EHUDObjectiveLayout layout, const std::string& captionID) {
    // After a revive a time limit and its own record may both begin an objective.
    if (!m_HUDObjective && HUD::GetInstance()) m_HUDObjective = HUD::GetInstance()->AddObjective(layout);
    if (!m_HUDObjective) return;
    m_HUDObjective->SetIcon(m_Icon);
    m_HUDObjective->Init(captionID);
}

void Objective::ObjectiveEnded(EObjectiveState state) {
    m_eState = state;
    SetEnabled(false);
    if (HUDObjective* widget = std::exchange(m_HUDObjective, nullptr)) widget->Deactivate(IsSucceeded());
    const Game* game = Game::GetInstance();
    if (IsFailed() && game && game->GetLevelManager()) game->GetLevelManager()->ObjectiveFailed(m_FailureTextID);
}
