/*
 * Adds twelve classes to ClassRegistry in a single call, one Add for each type, with no object
 * made here. The list has no platform check, so TVOSFacebook and ZRFacebook are both added
 * whatever the game runs on. A class that joins the group needs its include as well as its line in
 * RegisterPlatformClasses.
 */
#include "engine/data/ClassRegistry.h"
#include "game/services/platform/AchievementManager.h"
#include "game/services/platform/LeaderboardManager.h"
#include "game/services/platform/NotificationsManager.h"
#include "game/services/platform/OBBManager.h"
#include "game/services/platform/TVOSFacebook.h"
#include "game/services/platform/UIActions_GameServices.h"
#include "game/services/platform/ZRFacebook.h"
#include "game/services/platform/ZRNotificationResponder.h"
#include "game/services/platform/ZRNotificationVariants.h"
#include "game/services/platform/ZRSocialBinding.h"

void RegisterPlatformClasses() {
    ClassRegistry::Add<AchievementManager>();
    ClassRegistry::Add<LeaderboardManager>();
    ClassRegistry::Add<NotificationsManager>();
    ClassRegistry::Add<OBBManager>();
    ClassRegistry::Add<TVOSFacebook>();
    ClassRegistry::Add<UIActions_GameServices>();
    ClassRegistry::Add<ZRFacebook>();
    ClassRegistry::Add<ZRNotificationResponder>();
    ClassRegistry::Add<ZRNotifications>();
    ClassRegistry::Add<ZRNotificationsAndroid>();
    ClassRegistry::Add<ZRPluginNotifications>();
    ClassRegistry::Add<ZRSocialBinding>();
}
