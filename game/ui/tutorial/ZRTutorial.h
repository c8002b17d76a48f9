#pragma once

#include "engine/scene/Component.h"

class ZRTutorialStage;

// The base of every tutorial. It follows its stages' links of success and failure until one leads nowhere. While it
// runs the mission knows it, so that a restart or a retreat can abort it.
class ZRTutorial : public Component {
public:
    static void Describe(Fields<ZRTutorial>& f);

    virtual void Show();         // from the first stage
    virtual void OnCompleted();  // ends it, or shows it again when a restart was asked for
    virtual void OnRestart();
    virtual void OnAbort();  // by way of the abort stage, if it has one; that is entered once for each Show
    virtual void Process(float fTimestep);
    virtual void HideCurrentStage();

    void AbortAndRestart();
    void EnterStage(ZRTutorialStage& stageToEnter);
    void AssignTutorialToTutorialStage(ZRTutorialStage& tutorialStage);
    bool IsActive() const { return m_tutorialActive; }

    void OnFrame(float dt) override;

protected:
    ZRTutorial() = default;

    Ref<ZRTutorialStage> m_firstTutorialStage;
    Ref<ZRTutorialStage> m_abortTutorialStage;

    bool m_tutorialActive = false;
    bool m_abortFlowActive = false;
    bool m_restartAfterFinish = false;
    Ref<ZRTutorialStage> m_currentTutorialStage;
};
