#include "engine/data/ClassRegistry.h"
#include "game/screens/mission/map/MapElements.h"
#include "game/screens/mission/map/MissionIcons.h"
#include "game/screens/mission/map/MissionModel.h"
#include "game/screens/mission/map/UICampaignChapterPanel.h"
#include "game/screens/mission/map/UICampaignMissionButton.h"
#include "game/screens/mission/map/UIDialog_ChapterUnlockOptions.h"
#include "game/screens/mission/map/UIDialog_PatrolRescan.h"
#include "game/screens/mission/map/UIDialog_SpecialMission.h"
#include "game/screens/mission/map/UIMapLineRenderer.h"
#include "game/screens/mission/map/UIPeriodicChallengeButtonToolTip.h"
#include "game/screens/mission/map/UIScreen_CampaignMap.h"

void RegisterMapClasses() {
    ClassRegistry::Add<MapElements>();
    ClassRegistry::Add<MissionIcons>();
    ClassRegistry::Add<MissionModel>();
    ClassRegistry::Add<UICampaignChapterPanel>();
    ClassRegistry::Add<UICampaignMissionButton>();
    ClassRegistry::Add<UIDialog_ChapterUnlockOptions>();
    ClassRegistry::Add<UIDialog_PatrolRescan>();
    ClassRegistry::Add<UIDialog_SpecialMission>();
    ClassRegistry::Add<UIMapLineRenderer>();
    ClassRegistry::Add<UIPeriodicChallengeButtonToolTip>();
    ClassRegistry::Add<UIScreen_CampaignMap>();
}
