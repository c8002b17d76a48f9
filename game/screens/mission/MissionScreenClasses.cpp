#include "engine/data/ClassRegistry.h"
#include "game/screens/mission/MissionList.h"
#include "game/screens/mission/UIScreen_FailureScreen.h"
#include "game/screens/mission/UIScreen_LevelUp.h"
#include "game/screens/mission/UIScreen_PauseMenu.h"
#include "game/screens/mission/UIScreen_PreMission.h"
#include "game/screens/mission/UIScreen_ResultsScreen.h"

void RegisterMissionScreenClasses() {
    ClassRegistry::Add<MissionList>();
    ClassRegistry::Add<MissionListRow>();
    ClassRegistry::Add<MissionMenu>();
    ClassRegistry::Add<UIScreen_FailureScreen>();
    ClassRegistry::Add<UIScreen_LevelUp>();
    ClassRegistry::Add<UIScreen_PauseMenu>();
    ClassRegistry::Add<UIScreen_PreMission>();
    ClassRegistry::Add<UIScreen_ResultsScreen>();
}
