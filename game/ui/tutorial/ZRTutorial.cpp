#include "game/ui/tutorial/ZRTutorial.h"

#include "engine/data/Fields.h"
#include "game/mission/host/Game.h"
#include "game/ui/tutorial/ZRTutorialStage.h"

void ZRTutorial::Describe(Fields<ZRTutorial>& f) {
    f.Base<Component>();
    FIELD(m_firstTutorialStage);
    FIELD(m_abortTutorialStage);
    OPERATION(Show);
    OPERATION(OnAbort);
    OPERATION(OnRestart);
    OPERATION(AbortAndRestart);
}

void ZRTutorial::Show() {
    if (!m_firstTutorialStage) return Log::Slip(Object().AuthoredAt(), "the tutorial has no first stage");
    if (Game* game = Game::GetInstance()) game->SetActiveTutorial(this);
    m_tutorialActive = true;
    m_abortFlowActive = false;
    EnterStage(*m_firstTutorialStage);
}

void ZRTutorial::EnterStage(ZRTutorialStage& stageToEnter) {
    m_currentTutorialStage = &stageToEnter;
    AssignTutorialToTutorialStage(stageToEnter);
    stageToEnter.OnEnter();
}

void ZRTutorial::AssignTutorialToTutorialStage(ZRTutorialStage& tutorialStage) { tutorialStage.SetTutorial(this); }

void ZRTutorial::OnFrame(float dt) {
    if (m_tutorialActive) Process(dt);
}

void ZRTutorial::Process(float fTimestep) {
    ZRTutorialStage* stage = m_currentTutorialStage;
    if (!stage) return OnCompleted();
    if (!stage->Process(fTimestep)) return;
    if (!m_tutorialActive || m_currentTutorialStage != stage) return;  // the stage has aborted its own tutorial
    const bool succeeded = stage->GetResult();
    stage->OnExit();
    ZRTutorialStage* next = succeeded ? stage->GetOnSuccessTutorialStage() : stage->GetOnFailureTutorialStage();
    if (next)
        EnterStage(*next);
    else
        OnCompleted();
}

void ZRTutorial::HideCurrentStage() {
    ZRTutorialStage* stage = m_currentTutorialStage;
    if (!stage) return;
    stage->OnExit();
    stage->Hide();
}

void ZRTutorial::OnAbort() {
    HideCurrentStage();
    if (!m_abortTutorialStage) return OnCompleted();
    if (m_abortFlowActive) return;
    m_abortFlowActive = true;
    EnterStage(*m_abortTutorialStage);
}

void ZRTutorial::AbortAndRestart() {
    m_restartAfterFinish = true;
    OnAbort();
}

void ZRTutorial::OnRestart() {
    HideCurrentStage();
    AbortAndRestart();
}

void ZRTutorial::OnCompleted() {
    if (m_restartAfterFinish) {
        m_restartAfterFinish = false;
        return Show();
    }
    if (Game* game = Game::GetInstance()) game->SetActiveTutorial(nullptr);
    m_tutorialActive = false;
}
