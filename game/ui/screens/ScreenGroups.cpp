#include "game/ui/screens/ScreenGroups.h"

#include "game/shell/dev/DeveloperMode.h"
#include "game/ui/screens/ZRUIScreenGroup.h"
#include "game/ui/screens/ZRUIScreenManager.h"

void ScreenGroups::Register() {
    constexpr int kOnDemand = 0;
    constexpr int kFrontEnd = ZRUIScreenGroup::Usage_FrontEnd;
    constexpr int kGame = ZRUIScreenGroup::Usage_Game;
    constexpr bool kWithinAnotherScene = true;
    const auto add = [](std::string_view scene, int usage, std::vector<std::string> screens, bool within = false) {
        ZRUIScreenManager::RegisterScreenGroup(scene, usage, std::move(screens), within);
    };

    add("UIScreenGroup_ViewKnight", kOnDemand, {"ViewKnight"});
    add("UIScreenGroup_KnightPhoto", kOnDemand, {"KnightPhoto"});
    add("UIScreenGroup_Profile", kOnDemand, {"Profile"});
    add("UIScreenGroup_Settings", kOnDemand, {"Settings"});
    add("UIScreenGroup_Quests", kOnDemand, {"Quests"});
    add("UIScreenGroup_Customise", kOnDemand, {"Customise"});
    add("UIScreenGroup_EventDetails", kOnDemand, {"EventDetails"});
    add("UIScreenGroup_EnterName", kOnDemand, {"EnterName"});
    add("UIScreenGroup_VIP", kOnDemand, {"VIP"});
    add("UIScreenGroup_SupplyRun", kOnDemand, {"SupplyRun"});
    add("UIScreenGroup_Wargear", kOnDemand, {"Wargear"});
    add("UIScreenGroup_Crafting", kOnDemand, {"Crafting"});
    add("UIScreenGroup_SocialLogin", kOnDemand, {"SocialLogin"});
    add("UIScreenGroup_KnightProfile", kOnDemand, {"KnightProfile"});
    add("UIScreenGroup_Credits", kOnDemand, {"Credits"});
    add("UIScreenGroup_WebPage", kOnDemand, {"WebPage"});
    add("UIScreenGroup_Loyalty", kOnDemand, {"LoyaltyReward"});
    add("UIScreenGroup_Advert", kOnDemand, {"XJAdvert"});
    add("UIScreenGroup_EventsOverview", kOnDemand, {"EventsOverview"});
    add("UIScreenGroup_EventRewards", kOnDemand, {"EventRewards"});
    add("UIScreenGroup_UpdateInfo", kOnDemand, {"UpdateInfo"});
    add("UIScreenGroup_ThemedSale", kOnDemand, {"ThemedSale"});
    add("UIScreenGroup_XJPhotoComp", kOnDemand, {"XJPhotoComp"});
    add("UIScreenGroup_XJPhotoCompAR", kOnDemand, {"XJPhotoCompAR"});
    add("UIScreenGroup_MultiplayerIAPs", kOnDemand, {"MultiplayerIAPs"});
    add("UIScreenGroup_FE_Multiplayer", kOnDemand, {"Multiplayer_SelectOpponent"});
    add("UIScreenGroup_LootScreen", kOnDemand, {"LootScreen"});
    add("UIScreenGroup_MonthlyPass", kOnDemand, {"MonthlyPass"});

    add("UIScreenGroup_SharedElements", kFrontEnd | kGame, {"OpenSalvage"});
    add("UIScreenGroup_SharedElements_BackLayer", kFrontEnd | kGame, {}, kWithinAnotherScene);
    add("UIScreenGroup_Shop", kFrontEnd | kGame, {"Shop", "ShopPackDetails"});
    add("UIScreenGroup_FE_Core", kFrontEnd, {"Home", "CampaignMap", "MissionDetails", "Story"});
    add("UIScreenGroup_InGameUI_PeriodicChallenge", kGame,
        {"PeriodicChallengePauseMenu", "PeriodicChallengeResultsScreen", "PeriodicChallengeFailureScreen"});
    add("UIScreenGroup_FE_SectionC", kFrontEnd, {"Deal", "SupplyDrops"});
    add("UIScreenGroup_InGameUI", kGame, {"PauseMenu", "ResultsScreen", "PatrolResultsScreen", "FailureScreen"});
    add("UIScreenGroup_Dialogs", kFrontEnd | kGame, {});
    add("UIScreenGroup_DialogsFrontEnd", kFrontEnd, {});
    add("UIScreenGroup_Notifications", kFrontEnd | kGame, {});
    add("UIScreenGroup_HUD", kGame, {"HUD"});
    add("UIScreenGroup_TutorialHUD", kGame, {"TutorialHUD"});
    add("UIScreenGroup_Tutorial", kGame,
        {"Tutorial_WeaponDefault", "Tutorial_WeaponCannon", "Tutorial_WeaponCarapace", "Tutorial_Shield"});

    if (!DeveloperMode::IsOn()) return;  // names of screens also come from data
    add("UIScreenGroup_DevMenu", kOnDemand, {"DevMenu"});
    add("UIScreenGroup_DevMissions", kOnDemand, {"DevMissions"});
    add("UIScreenGroup_DevLoot", kOnDemand, {"DevLoot"});
    add("UIScreenGroup_ScreenIndex", kOnDemand, {"ScreenIndex"});
}
