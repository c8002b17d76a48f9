#include "game/ui/actions/UIActions.h"

#include <algorithm>
#include <optional>

#include "engine/core/PerRun.h"
#include "engine/data/Fields.h"
#include "engine/scene/Routine.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/GameDataSettings.h"
#include "game/presentation/audio/ExternalAudioHandler.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/audio/ZRMusic.h"
#include "game/ui/screens/ZRUIScreenManager.h"

namespace {

struct Navigation {
    std::optional<std::string> s_screenPriorToShop;
    std::string m_delayedGoToScreenUntilReachingFrontEnd;
};

void StoreBackScreenUnless(std::initializer_list<std::string_view> shopScreens) {
    const ZRUIScreenManager& screens = ZRUIScreenManager::GetInstance();
    const std::string back = screens.GetBackScreen(screens.GetCurrentScreenName());
    if (!back.empty() && !std::ranges::count(shopScreens, back)) PerRun<Navigation>().s_screenPriorToShop = back;
}

Routine RequestValourCratesAfter(float delay, BackEnd::ValourCrateCallback callback) {
    co_await Wait::Seconds(delay);
    if (BackEnd* backEnd = BackEnd::GetInstance()) backEnd->RequestValourCrateData(std::move(callback));
}

}  // namespace

void UIActions::Describe(Fields<UIActions>& f) {
    f.Base<Component>();
    OPERATION(GoToScreen);
    OPERATION(GoBackToScreen);
    OPERATION(GoToPreviousScreen);
    OPERATION(ReEnterScreen);
    OPERATION(ToggleMusic);
    OPERATION(ToggleSFX);
    OPERATION(ClearDelayedGoToScreenID);
    OPERATION(StoreScreenPriorToShop);
    OPERATION(StoreScreenPriorToVIP);
    OPERATION(ClearScreenPriorToShop);
    OPERATION(GoBackFromShop);
    OPERATION(GoToCraftingScreenFromWarningDialog);
    OPERATION(ForceLoadGame);
    OPERATION(PurchaseConfirmed);
    OPERATION(PurchaseCancelled);
    OPERATION(RestorePurchases);
}

void UIActions::OnCreated() {
    if (s_instance) return;
    s_instance = this;
    Object().KeepAcrossScenes();
}

void UIActions::GoToScreen(std::string_view screenName) {
    ZRUIScreenManager& screens = ZRUIScreenManager::GetInstance();
    if (!screens.GetCurrentScreen()) {
        PerRun<Navigation>().m_delayedGoToScreenUntilReachingFrontEnd = screenName;
        return;
    }

    const std::string current = screens.GetCurrentScreenName();
    const std::string previous = screens.GetPreviousScreenName();
    // On these round trips the target keeps its way back, or "back" would go in a circle.
    const bool roundTrip =
        (current == "SupplyRun" && screenName == "Shop" && previous == "ShopPackDetails") ||
        (current == "ShopPackDetails" && screenName == "SupplyRun" && screens.GetBackScreen("Shop") == "SupplyRun");
    ZRUIScreenManager::ActivateScreen(screenName, ZRUIScreenActivate::Normal, false, roundTrip);
    if (current == "Crafting" && screenName == "SupplyDrops" && previous == "Wargear")
        screens.SetBackScreen("SupplyDrops", "Wargear");
}

void UIActions::GoBackToScreen(std::string_view screenName) { ZRUIScreenManager::GoBackToScreen(screenName); }

void UIActions::GoToPreviousScreen() { ZRUIScreenManager::GoBackToPreviousScreen(); }

void UIActions::ReEnterScreen() {
    ZRUIScreenManager::ActivateScreen(ZRUIScreenManager::GetInstance().GetCurrentScreenName(),
                                      ZRUIScreenActivate::Normal, true);
}

const std::string& UIActions::GetDelayedGoToScreenID() const {
    return PerRun<Navigation>().m_delayedGoToScreenUntilReachingFrontEnd;
}

void UIActions::ClearDelayedGoToScreenID() { PerRun<Navigation>().m_delayedGoToScreenUntilReachingFrontEnd.clear(); }

void UIActions::StoreScreenPriorToShop() {
    StoreBackScreenUnless({"Shop", "ShopPackDetails", "SupplyDrops", "VIP", "Loyalty", "LoyaltyReward"});
}

void UIActions::StoreScreenPriorToVIP() { StoreBackScreenUnless({"Shop", "ShopPackDetails", "SupplyDrops", "VIP"}); }

void UIActions::ClearScreenPriorToShop() { PerRun<Navigation>().s_screenPriorToShop.reset(); }

void UIActions::GoBackFromShop() {
    const std::optional<std::string> prior = PerRun<Navigation>().s_screenPriorToShop;
    prior ? GoBackToScreen(*prior) : GoToPreviousScreen();
}

void UIActions::GoToCraftingScreenFromWarningDialog() {
    ZRUIScreenManager::GoBackToScreen(ZRUIScreenManager::CRAFTING_SCREEN_ID);
    ZRUIScreenManager::GetInstance().SetBackScreen(ZRUIScreenManager::CRAFTING_SCREEN_ID,
                                                   ZRUIScreenManager::HOME_SCREEN_ID);
}

void UIActions::ForceLoadGame(bool /*fromDialog*/) { GameData::GetInstance().LoadGame(); }

void UIActions::RefreshValourChestDataWithDelay(BackEnd::ValourCrateCallback callback, float delay) {
    StartRoutine(RequestValourCratesAfter(delay, std::move(callback)));
}

void UIActions::ToggleMusic() {
    if (ExternalAudioHandler::Active()) return ZRMusic::SetMasterVolume(0);
    float& volume = GameData::GetInstance().GetSettings().MusicVolume;
    volume = volume > 0 ? 0 : GameDataSettings::kDefaultMusicVolume;
    ZRMusic::SetMasterVolume(volume);
}

void UIActions::ToggleSFX() {
    float& volume = GameData::GetInstance().GetSettings().SfxVolume;
    volume = volume > 0 ? 0 : 1;
    ZRAudio::SetMasterVolume(volume);
    ZRAudio::MuteSoundEffects(volume == 0);
}
