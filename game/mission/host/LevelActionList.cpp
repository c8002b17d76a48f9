#include "game/mission/host/LevelActionList.h"

#include "game/mission/MixedListForms.h"
#include "game/mission/host/LevelActions.h"

void LevelActionList::Describe(Fields<LevelActionList>& f) {
    f.Field("m_LevelActions", &LevelActionList::m_items).Unwrapped();
    f.Field("m_LevelActions_Camera", &TypedList<LevelAction_Camera>::items);
    f.Field("m_LevelActions_Spawner", &TypedList<LevelAction_Spawn>::items);
    f.Field("m_LevelActions_Wait", &TypedList<LevelAction_Wait>::items);
    f.Field("m_LevelActions_SendMsg", &TypedList<LevelAction_SendMsg>::items);
    f.Field("m_LevelActions_PlayerSpeed", &TypedList<LevelAction_PlayerSpeed>::items);
    f.Field("m_LevelAction_Trigger", &TypedList<LevelAction_Trigger>::items);
    f.Field("m_LevelActions_PlayMusic", &TypedList<LevelAction_PlayMusic>::items);
    f.Field("m_LevelActions_Checkpoint", &TypedList<LevelAction_Checkpoint>::items);
    f.Field("m_LevelActions_MissionDialog", &TypedList<LevelAction_MissionDialog>::items);
    f.Field("m_LevelActions_Cutscene", &TypedList<LevelAction_Cutscene>::items);
    f.Field("m_LevelActions_Objective", &TypedList<LevelAction_Objective>::items);
    f.Field("m_LevelActions_SetFacing", &TypedList<LevelAction_SetFacing>::items);
    f.Field("m_LevelActions_EndLevel", &TypedList<LevelAction_EndLevel>::items);
    f.Field("m_LevelActions_UI", &TypedList<LevelAction_UI>::items);
    f.Field("m_LevelActions_ShakeCamera", &TypedList<LevelAction_ShakeCamera>::items);
    f.Field("m_LevelActions_SFX", &TypedList<LevelAction_SFX>::items);
    f.Field("m_LevelActions_PlayerToggle", &TypedList<LevelAction_PlayerToggle>::items);
    f.Field("m_LevelActions_TriggerTutorial", &TypedList<LevelAction_TriggerTutorial>::items);
    f.Field("m_LevelActions_PlayerStopTimer", &TypedList<LevelAction_PlayerStopTimer>::items);
    f.Field("m_LevelActions_MuteSFX", &TypedList<LevelAction_MuteSFX>::items);
    FIELD(m_Types);
}

LevelActionList::Items& LevelActionList::GetLevelActions() {
    TakeFromStoredForm();
    return m_items;
}

void LevelActionList::OnBeforeSerialize() { MoveToStoredForm(); }
