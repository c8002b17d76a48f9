#include "engine/data/ClassRegistry.h"
#include "game/shell/frontend/FrontEndPopupManager.h"
#include "game/shell/frontend/UICodexEntry.h"
#include "game/shell/frontend/UIHubScreens.h"
#include "game/shell/frontend/UIScreen_GameServices.h"
#include "game/shell/frontend/UIScreen_Home.h"
#include "game/shell/frontend/UIScreen_Settings.h"

void RegisterFrontEndClasses() {
    ClassRegistry::Add<FrontEndPopupManager>();
    ClassRegistry::Add<SettingsScreenOrganiser>();
    ClassRegistry::Add<UICodexEntry>();
    ClassRegistry::Add<UIConditionalAction>();
    ClassRegistry::Add<UIFrontEndScreen>();
    ClassRegistry::Add<UIScreen_Credits>();
    ClassRegistry::Add<UIScreen_GameServices>();
    ClassRegistry::Add<UIScreen_Home>();
    ClassRegistry::Add<UIScreen_News>();
    ClassRegistry::Add<UIScreen_Profile>();
    ClassRegistry::Add<UIScreen_Quests>();
    ClassRegistry::Add<UIScreen_Settings>();
    ClassRegistry::Add<UIScreen_UpdateInfo>();
    ClassRegistry::Add<UIScreen_WebPage>();
}
