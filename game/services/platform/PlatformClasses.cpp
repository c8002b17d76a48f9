#include "engine/data/ClassRegistry.h"
#include "game/services/platform/AchievementManager.h"
#include "game/services/platform/LeaderboardManager.h"
#include "game/services/platform/TVOSFacebook.h"
#include "game/services/platform/UIActions_GameServices.h"
#include "game/services/platform/ZRFacebook.h"

void RegisterPlatformClasses() {
    ClassRegistry::Add<AchievementManager>();
    ClassRegistry::Add<LeaderboardManager>();
    ClassRegistry::Add<TVOSFacebook>();
    ClassRegistry::Add<UIActions_GameServices>();
    ClassRegistry::Add<ZRFacebook>();
}
