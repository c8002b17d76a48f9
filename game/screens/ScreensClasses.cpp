#include "engine/data/ClassRegistry.h"
#include "game/screens/knight/KnightName.h"
#include "game/screens/knight/wargear/UIScrapCompleteNotification.h"
#include "game/screens/mission/UIQuestPanel.h"

void RegisterForgeClasses();
void RegisterMissionScreenClasses();

void RegisterScreensClasses() {
    ClassRegistry::Add<UIQuestPanel>();
    RegisterMissionScreenClasses();
    RegisterForgeClasses();
    ClassRegistry::Add<KnightName>();
    ClassRegistry::Add<UIScrapCompleteNotification>();
}
