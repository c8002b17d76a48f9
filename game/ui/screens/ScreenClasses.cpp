#include "engine/data/ClassRegistry.h"
#include "engine/session/SessionTable.h"
#include "game/ui/screens/UINavButton.h"
#include "game/ui/screens/UINavButtonBadges.h"
#include "game/ui/screens/UISafeZones.h"
#include "game/ui/screens/UIScreen.h"
#include "game/ui/screens/ZRUICommon.h"
#include "game/ui/screens/ZRUIScreenGroup.h"
#include "game/ui/screens/ZRUIScreenManager.h"
#include "game/ui/screens/ZRUITweeners.h"

namespace {

// Holds once the screen takes taps, so that a session can go on right after waiting for it.
Finding CheckScreen(Session&, const SessionArguments& arguments) {
    const ZRUIScreenManager& manager = ZRUIScreenManager::GetInstance();
    const ZRUIScreen* screen = manager.GetCurrentScreen();
    if (!screen) return {false, "no screen is shown"};
    const bool settled = screen->CanProcessInput() && !manager.IsLoadingNextScreen();
    return {settled && screen->GetName() == arguments.Text(0),
            "the screen is " + screen->GetName() + (settled ? "" : ", in the middle of a switch")};
}

}  // namespace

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

    SessionTable::AddCheck("screen NAME", CheckScreen);
}
