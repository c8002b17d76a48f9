#include "engine/data/ClassRegistry.h"
#include "game/screens/knight/KnightName.h"
#include "game/screens/knight/wargear/UIScrapCompleteNotification.h"
#include "game/screens/mission/UIQuestPanel.h"

void RegisterScreensClasses() {
    ClassRegistry::Add<UIQuestPanel>();
    ClassRegistry::Add<KnightName>();
    ClassRegistry::Add<UIScrapCompleteNotification>();
}
