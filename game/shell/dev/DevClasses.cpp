#include "engine/data/ClassRegistry.h"
#include "game/shell/dev/FeatureTests.h"
#include "game/shell/dev/FrameRateDisplay.h"
#include "game/shell/dev/ServiceTests.h"
#include "game/shell/dev/UIDebugEventFlash.h"
#include "game/shell/dev/UIDialog_DEVSeededPatrolTest.h"
#include "game/shell/dev/UIScreen_DevLoot.h"
#include "game/shell/dev/UIScreen_DevMenu.h"
#include "game/shell/dev/UIScreen_DevMissions.h"
#include "game/shell/dev/UIScreen_Excursion.h"
#include "game/shell/dev/WargearCheatPanel.h"

void RegisterDevClasses() {
    ClassRegistry::Add<AchievementsTest>();
    ClassRegistry::Add<AttachmentTest>();
    ClassRegistry::Add<AWSTest>();
    ClassRegistry::Add<Demo_AimingBlur>();
    ClassRegistry::Add<DevLootItemListEntry>();
    ClassRegistry::Add<EffectTestWorld>();
    ClassRegistry::Add<FacebookTest>();
    ClassRegistry::Add<FrameRateDisplay>();
    ClassRegistry::Add<GameCenterTest>();
    ClassRegistry::Add<GameSparksFriendsTest>();
    ClassRegistry::Add<GameSparksTest>();
    ClassRegistry::Add<LeaderboardsTest>();
    ClassRegistry::Add<LevelListEntry>();
    ClassRegistry::Add<NakamaTest>();
    ClassRegistry::Add<QXTest>();
    ClassRegistry::Add<UIDebugEventFlash>();
    ClassRegistry::Add<UIDialog_DEVSeededPatrolTest>();
    ClassRegistry::Add<UIScreen_DevLoot>();
    ClassRegistry::Add<UIScreen_DevMenu>();
    ClassRegistry::Add<UIScreen_DevMissions>();
    ClassRegistry::Add<UIScreen_Excursion>();
    ClassRegistry::Add<WargearCheatPanel>();
}
