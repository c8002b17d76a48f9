/*
 * Enters the component classes of the mission screens in the ClassRegistry.
 * RegisterMissionScreenClasses first calls the registration functions for the map, the session
 * lines and the reward screens, and then adds its own classes one by one. Add takes no arguments,
 * so what it learns of a class must come from the type itself, where classes such as LostLootItem
 * have their static Describe.
 */
#include "engine/data/ClassRegistry.h"
#include "game/screens/mission/LostLootDisplay.h"
#include "game/screens/mission/ResultsTweeners.h"
#include "game/screens/mission/StarsDisplay.h"
#include "game/screens/mission/UIConsumablePanel.h"
#include "game/screens/mission/UIDialog_InsufficientConsumables.h"
#include "game/screens/mission/UIDialog_LootReviveNag.h"
#include "game/screens/mission/UIMissionChallenge.h"
#include "game/screens/mission/UIMissionDetails.h"
#include "game/screens/mission/UIMissionFitness.h"
#include "game/screens/mission/UIObjective.h"
#include "game/screens/mission/UIQuestButtonCounter.h"
#include "game/screens/mission/UIQuestCompleteNotification.h"
#include "game/screens/mission/UIQuestPanel.h"
#include "game/screens/mission/UIScreen_Codex.h"
#include "game/screens/mission/UIScreen_FailureScreen.h"
#include "game/screens/mission/UIScreen_LevelUp.h"
#include "game/screens/mission/UIScreen_MissionDetails.h"
#include "game/screens/mission/UIScreen_PatrolResultsScreen.h"
#include "game/screens/mission/UIScreen_PauseMenu.h"
#include "game/screens/mission/UIScreen_PreMission.h"
#include "game/screens/mission/UIScreen_ResultsScreen.h"
#include "game/screens/mission/UIScreen_Story.h"

// Declared here and not through a header, so a change of name at the definition has to be repeated
// here or the program will not link.
void RegisterMapClasses();
void RegisterMissionScreenSessionLines();
void RegisterRewardScreenClasses();

// Nothing here registers itself: a class is entered only when this function runs, so it must run
// before anyone looks one of them up. A new component for these screens needs a line of its own
// below.
void RegisterMissionScreenClasses() {
    RegisterMapClasses();
    // These are phrases for scripted sessions and not classes.
    RegisterMissionScreenSessionLines();
    RegisterRewardScreenClasses();
    ClassRegistry::Add<LevelUpRewardItem>();
    ClassRegistry::Add<LevelUpRewardTweener>();
    // A LostLootDisplay refers to a LostLootItem as its template, so a scene with the one needs
    // the other registered too.
    ClassRegistry::Add<LostLootDisplay>();
    ClassRegistry::Add<LostLootItem>();
    ClassRegistry::Add<ResultsBoosterAttachToText>();
    ClassRegistry::Add<ResultsBoosterTweener>();
    ClassRegistry::Add<ResultsScreenMedal>();
    ClassRegistry::Add<ResultsScreenMedalTweener>();
    ClassRegistry::Add<ResultsScreenPatrolMedalTweener>();
    ClassRegistry::Add<ScoreLineTweener>();
    ClassRegistry::Add<ScoreTotalTweener>();
    ClassRegistry::Add<StarsDisplay>();
    ClassRegistry::Add<UIDialog_LootReviveNag>();
    ClassRegistry::Add<UIConsumablePanel>();
    ClassRegistry::Add<UIDialog_InsufficientConsumables>();
    ClassRegistry::Add<UIMissionChallenge>();
    ClassRegistry::Add<UIMissionChallengeHolder>();
    ClassRegistry::Add<UIMissionDetails>();
    ClassRegistry::Add<UIMissionFitness>();
    ClassRegistry::Add<UIObjective>();
    ClassRegistry::Add<UIQuestButtonCounter>();
    ClassRegistry::Add<UIQuestCompleteNotification>();
    ClassRegistry::Add<UIQuestPanel>();
    ClassRegistry::Add<UIScreen_Codex>();
    ClassRegistry::Add<UIScreen_FailureScreen>();
    ClassRegistry::Add<UIScreen_LevelUp>();
    ClassRegistry::Add<UIScreen_PatrolResultsScreen>();
    ClassRegistry::Add<UIScreen_MissionDetails>();
    ClassRegistry::Add<UIScreen_PauseMenu>();
    ClassRegistry::Add<UIScreen_PreMission>();
    ClassRegistry::Add<UIScreen_ResultsScreen>();
    ClassRegistry::Add<UIScreen_Story>();
}
