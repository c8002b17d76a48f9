#pragma once

#include "engine/scene/Component.h"

class ZRTutorial;

// One step of a tutorial. A subclass sets itself up in OnEnter, after calling this one's; finishes with OnSucceeded or
// OnFailed, from Process or from any event; cleans up in OnExit; and takes what it shows away in Hide.
class ZRTutorialStage : public Component {
public:
    static void Describe(Fields<ZRTutorialStage>& f);

    virtual void OnEnter() { m_stageCompleted = m_stageSuccessful = false; }
    virtual bool Process(float /*fTimeStep*/) { return m_stageCompleted; }  // true when it has finished
    virtual void OnExit() {}
    virtual void OnSucceeded() { m_stageCompleted = m_stageSuccessful = true; }
    virtual void OnFailed() { m_stageCompleted = true, m_stageSuccessful = false; }
    virtual bool GetResult() const { return m_stageSuccessful; }
    virtual void Hide() {}

    bool GetStageIsCompleted() const { return m_stageCompleted; }
    void SetTutorial(ZRTutorial* tutorial);
    ZRTutorialStage* GetOnSuccessTutorialStage() const { return StageOnSuccess; }
    ZRTutorialStage* GetOnFailureTutorialStage() const { return StageOnFailure; }

    Ref<ZRTutorialStage> StageOnSuccess;  // none ends the tutorial
    Ref<ZRTutorialStage> StageOnFailure;

protected:
    Ref<ZRTutorial> m_parentTutorial;
    bool m_stageCompleted = false;
    bool m_stageSuccessful = false;
};
