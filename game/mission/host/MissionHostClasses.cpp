/*
 * Enters the mission host's classes and its level actions in ClassRegistry, with one Add call for
 * each type. Nothing is registered by static initialisers here, so the types are added only when
 * RegisterMissionHostClasses is called.
 */
#include "engine/data/ClassRegistry.h"
#include "game/mission/host/CutsceneSequencer.h"
#include "game/mission/host/Game.h"
#include "game/mission/host/GameFeatures.h"
#include "game/mission/host/GameSpline.h"
#include "game/mission/host/GameplayRoot.h"
#include "game/mission/host/LevelActions.h"

void RegisterMissionHostClasses() {
    ClassRegistry::Add<CutsceneSequencer>();
    ClassRegistry::Add<Game>();
    // No build switch surrounds the debug tool, so it is registered along with the rest.
    ClassRegistry::Add<GameFeaturesDebugTool>();
    ClassRegistry::Add<GameplayRoot>();
    ClassRegistry::Add<GameSpline>();
    ClassRegistry::Add<LevelActionSequencer>();

    // Add is given nothing but the type, so a new action class that belongs in the registry needs
    // a line of its own.
    ClassRegistry::Add<LevelAction_Camera>();
    ClassRegistry::Add<LevelAction_Checkpoint>();
    ClassRegistry::Add<LevelAction_Cutscene>();
    ClassRegistry::Add<LevelAction_EndLevel>();
    ClassRegistry::Add<LevelAction_MissionDialog>();
    ClassRegistry::Add<LevelAction_MuteSFX>();
    ClassRegistry::Add<LevelAction_Objective>();
    ClassRegistry::Add<LevelAction_PlayMusic>();
    ClassRegistry::Add<LevelAction_PlayerSpeed>();
    ClassRegistry::Add<LevelAction_PlayerStopTimer>();
    ClassRegistry::Add<LevelAction_PlayerToggle>();
    ClassRegistry::Add<LevelAction_SFX>();
    ClassRegistry::Add<LevelAction_SendMsg>();
    ClassRegistry::Add<LevelAction_SetFacing>();
    ClassRegistry::Add<LevelAction_ShakeCamera>();
    ClassRegistry::Add<LevelAction_Spawn>();
    ClassRegistry::Add<LevelAction_Trigger>();
    ClassRegistry::Add<LevelAction_TriggerTutorial>();
    ClassRegistry::Add<LevelAction_UI>();
    ClassRegistry::Add<LevelAction_Wait>();
}
