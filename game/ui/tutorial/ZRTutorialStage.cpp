#include "game/ui/tutorial/ZRTutorialStage.h"

#include "engine/data/Fields.h"
#include "game/ui/tutorial/ZRTutorial.h"

void ZRTutorialStage::Describe(Fields<ZRTutorialStage>& f) {
    f.Base<Component>();
    FIELD(StageOnSuccess);
    FIELD(StageOnFailure);
    OPERATION(OnSucceeded);
    OPERATION(OnFailed);
}

void ZRTutorialStage::SetTutorial(ZRTutorial* tutorial) { m_parentTutorial = tutorial; }
