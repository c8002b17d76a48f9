#include "engine/data/ClassRegistry.h"
#include "game/ui/screens/UINavButton.h"
#include "game/ui/screens/UINavButtonBadges.h"
#include "game/ui/screens/UISafeZones.h"
#include "game/ui/screens/UIScreen.h"
#include "game/ui/screens/ZRUICommon.h"
#include "game/ui/screens/ZRUIScreenGroup.h"
#include "game/ui/screens/ZRUIScreenManager.h"
#include "game/ui/screens/ZRUITweeners.h"

void RegisterScreenSessionLines();

void RegisterScreenClasses() {
    ClassRegistry::Add<UINavButton>();
    ClassRegistry::Add<UINavButtonNotifier>();
    ClassRegistry::Add<UINavButtonTimer>();
    ClassRegistry::Add<UISafeZonesManager>();
    ClassRegistry::Add<UIScreen>();
    ClassRegistry::Add<ZRUICommon>();
    ClassRegistry::Add<ZRUIFadeTweener>();
    ClassRegistry::Add<ZRUISafeZone>();
    ClassRegistry::Add<ZRUIScreen>();
    ClassRegistry::Add<ZRUIScreenButton>();
    ClassRegistry::Add<ZRUIScreenGroup>();
    ClassRegistry::Add<ZRUIScreenManager>();
    ClassRegistry::Add<ZRUITweener>();

    RegisterScreenSessionLines();
}
