#include "engine/data/ClassRegistry.h"
#include "game/screens/mission/map/MapElements.h"
#include "game/screens/mission/map/MissionIcons.h"
#include "game/screens/mission/map/MissionModel.h"
#include "game/screens/mission/map/UICampaignChapterPanel.h"
#include "game/screens/mission/map/UICampaignMissionButton.h"
#include "game/screens/mission/map/UIMapLineRenderer.h"
#include "game/screens/mission/map/UIPeriodicChallengeButtonToolTip.h"
#include "game/screens/mission/map/UIScreen_CampaignMap.h"

void RegisterMapClasses() {
    ClassRegistry::Add<MapElements>();
    ClassRegistry::Add<MissionIcons>();
    ClassRegistry::Add<MissionModel>();
    ClassRegistry::Add<UICampaignChapterPanel>();
    ClassRegistry::Add<UICampaignMissionButton>();
    ClassRegistry::Add<UIMapLineRenderer>();
    ClassRegistry::Add<UIPeriodicChallengeButtonToolTip>();
    ClassRegistry::Add<UIScreen_CampaignMap>();
}
