#pragma once

#include "game/mission/MixedList.h"
#include "game/mission/host/LevelAction.h"

// The actions of a control point or a sequencer, in the order in which they run.
class LevelActionList final
    : public MixedList<LevelAction, class LevelAction_Camera, class LevelAction_Spawn, class LevelAction_Wait,
                       class LevelAction_SendMsg, class LevelAction_PlayerSpeed, class LevelAction_Trigger,
                       class LevelAction_PlayMusic, class LevelAction_Checkpoint, class LevelAction_MissionDialog,
                       class LevelAction_Cutscene, class LevelAction_Objective, class LevelAction_SetFacing,
                       class LevelAction_EndLevel, class LevelAction_UI, class LevelAction_ShakeCamera,
                       class LevelAction_SFX, class LevelAction_PlayerToggle, class LevelAction_TriggerTutorial,
                       class LevelAction_PlayerStopTimer, class LevelAction_MuteSFX> {
public:
    static void Describe(Fields<LevelActionList>& f);

    Items& GetLevelActions();
    void OnBeforeSerialize();  // puts it in the stored form, until it is next asked
};
