/*
 * Carries out what buttons and dialogs ask for: moves between screens, requests for dialogs and
 * changes of screen mode. Describe makes the functions callable by name. What they must remember
 * between calls, such as the way out of the shop or the last inventory warning, lies in one
 * NavigationState for the run. The moves build on each other: GoToSingleCrateRewardScreen sets a
 * mode and goes on to GoToScreenWithInventoryLimitCheck, which either turns the player away or
 * ends in GoToScreen. Modes and back screens have to be set in the right order around a move.
 */
#include "game/ui/actions/UIActions.h"

#include <fmt/format.h>

#include <algorithm>
#include <utility>

#include "engine/core/PerRun.h"
#include "engine/data/Fields.h"
#include "engine/scene/Routine.h"
#include "game/foundation/runtime/ZRInternet.h"
#include "game/foundation/save/ZRCloudSaveManager.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/gamedata/records/GameDataMultiplayer.h"
#include "game/gamedata/records/GameDataPatrol.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/liveops/events/PeriodicChallengeCollection.h"
#include "game/liveops/events/UIScreen_EventDetails.h"
#include "game/liveops/guidance/ZRCollectablesManager.h"
#include "game/liveops/guidance/ZRInterventionSystem.h"
#include "game/liveops/multiplayer/UIScreen_SocialLogin.h"
#include "game/mission/host/Game.h"
#include "game/online/facade/BackEnd.h"
#include "game/screens/knight/forge/UIScreen_Crafting.h"
#include "game/screens/knight/loot/UIScreen_OpenSalvage.h"
#include "game/screens/knight/loot/UIScreen_SupplyRun.h"
#include "game/services/platform/ZRNotifications.h"
#include "game/services/purchases/ZRIAPs.h"
#include "game/services/shop/UIScreen_ShopPackDetails.h"
#include "game/shell/FrontEnd.h"
#include "game/ui/actions/UIActions_Missions.h"
#include "game/ui/dialogs/ZRUIDialogBase.h"
#include "game/ui/dialogs/ZRUIDialogDefinition.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/screens/ZRUIScreen.h"
#include "game/ui/screens/ZRUIScreenManager.h"

namespace {

// What the static functions of UIActions remember between calls, reached through Navigating.
struct NavigationState {
    WargearScreenMode m_wargearScreenMode = WargearScreenMode::Normal;
    CustomiseScreenMode m_customiseScreenMode = CustomiseScreenMode::Normal;
    // Unset until a way out has been stored; GoBackFromShop then falls back on the previous
    // screen.
    std::optional<std::string> s_screenPriorToShop;
    Inventory::LimitStatus s_lastCapDialogLimitStatus = Inventory::LimitStatus::Below;
    // The remembered status as it was before the last warning, so that PutOffInventoryCapDialog
    // can put it back.
    Inventory::LimitStatus capDialogLimitStatusBefore = Inventory::LimitStatus::Below;
    // Empty when no move is waiting. GoToScreen fills it while there is no current screen.
    std::string m_delayedGoToScreenUntilReachingFrontEnd;
};

NavigationState& Navigating() { return PerRun<NavigationState>(); }

bool IsAmong(std::string_view screen, std::initializer_list<std::string_view> screens) {
    return std::ranges::count(screens, screen) > 0;
}

// Stores the screen behind the current one, not the current one itself. When that screen is
// refused, the one stored earlier stands: on Shop with Wargear behind it, Wargear is stored, and a
// later call on ShopPackDetails with Shop behind it changes nothing.
void StoreBackScreenUnless(std::initializer_list<std::string_view> shopScreens) {
    const ZRUIScreenManager& screens = ZRUIScreenManager::GetInstance();
    const std::string back = screens.GetBackScreen(screens.GetCurrentScreenName());
    if (back.empty() || IsAmong(back, shopScreens)) return;
    // A page that the shop itself led to is no way out of it either. Home always is: a refused purchase leads there.
    if (back != ZRUIScreenManager::HOME_SCREEN_ID && IsAmong(screens.GetBackScreen(back), shopScreens)) return;
    Navigating().s_screenPriorToShop = back;
}

// Turns the name that a button passes into an enumerator. An unknown name is logged together with
// the action and gives an empty optional, on which the callers leave everything as it was.
template <class Mode>
std::optional<Mode> ModeNamed(std::string_view name, std::string_view action) {
    const std::optional<Mode> mode = EnumFromName<Mode>(name);
    if (!mode) Log::Error(fmt::format("a button calls {} with '{}', which is no mode of that screen", action, name));
    return mode;
}

// Reports only; the caller still goes on with the name.
void ReportIfUnknown(std::string_view screen, std::string_view action) {
    if (!ZRUIScreenManager::GetInstance().HasScreen(screen))
        Log::Error(fmt::format("{} is asked for '{}', which is no screen", action, screen));
}

void RequestDefinition(std::string_view name) { UIActions::RequestDialog(ZRUIDialogManager::GetListedDialogDef(name)); }

// Makes the multiplayer event the active challenge. Callers do this before they open a screen for
// it.
void ActivateMultiplayerEvent() {
    GameData& data = GameData::GetInstance();
    data.SetActivePeriodicChallenge(data.GetMultiplayerData().GetMultiplayerPeriodicChallenge());
}

// An empty text means that there is nothing to warn of, as with Below. The switch has no default,
// so that a compiler can point out a status that is added later.
std::string_view InventoryCapMessage(Inventory::LimitStatus status) {
    using enum Inventory::LimitStatus;
    switch (status) {
    case Below: break;
    case Soft: return "STRDLG_INVENTORY_FULL_SOFT_WARN";
    case Severe: return "STRDLG_INVENTORY_FULL_WARN";
    case Hard: return "STRDLG_INVENTORY_FULL_HARD";
    case SuperHard: return "STRDLG_INVENTORY_FULL_SUPERHARD";
    case UltraHard: return "STRDLG_INVENTORY_FULL_ULTRAHARD";
    }
    return {};
}

void QueueInventoryCapDialog(Inventory::LimitStatus status, float delay) {
    const std::string_view message = InventoryCapMessage(status);
    ZRUIDialogDefinition* definition = ZRUIDialogManager::GetListedDialogDef("DialogDef_InventoryLimits");
    // Below ends here, as does a definition that is not listed.
    if (message.empty() || !definition) return;
    // One definition serves every status, so its message and button are set afresh each time.
    definition->SetMessageStringID(message);
    definition->DisableButtonA(!FrontEnd::GetInstance());  // no way leads from a mission to the forge
    ZRUIDialogManager::QueueDialog(definition, ZRUIDialogManager::BackgroundMode::Blur, delay);
}

// Whatever the last visit was for.
void PrepareToForge() {
    // During a mission there is no front end, and so no advisor to reset.
    if (FrontEnd* frontEnd = FrontEnd::GetInstance())
        frontEnd->GetWargearAdvisor().ChangeCurrentRequirement(ItemSlot::None, /*evaluateActions*/ false);
    UIScreen_Crafting::SetEntryMode(CraftingScreenMode::Normal, ItemSlot::None);
    // With full crafting open, the forge is entered without a challenge. Before that, the level at
    // which crafting unlocks becomes the current mission, with its challenge 0.
    if (GameDataUnlocking::IsFullCraftingAvailable()) {
        UIActions::SetWargearScreenMode(WargearScreenMode::Normal);
        UIActions_Missions::SelectNoChallenge();
    } else {
        // Whoever comes here by himself before the first lesson is given it, or else there would be nothing to forge.
        UIActions_Missions::SetCurrentMission(GameData::GetInstance().GetFeatureUnlockAt(FeatureAccess::Crafting));
        UIActions_Missions::SetSelectedChallengeIndex(0);
    }
}

}  // namespace

void UIActions::Describe(Fields<UIActions>& f) {
    f.Base<Component>();
    OPERATION(GoToScreen);
    OPERATION(GoToScreenWithInventoryLimitCheck);
    OPERATION(GoToSingleCrateRewardScreen);
    OPERATION(GoBackToScreen);
    OPERATION(GoToPreviousScreen);
    OPERATION(ReEnterScreen);
    OPERATION(ClearDelayedGoToScreenID);
    OPERATION(GoToCraftingScreen);
    OPERATION(GoToCraftingScreenFromWarningDialog);
    OPERATION(ReturnToHomeScreenFromInGame);
    OPERATION(ReScanSelectedPatrol);
    OPERATION(StoreScreenPriorToShop);
    OPERATION(StoreScreenPriorToVIP);
    OPERATION(ClearScreenPriorToShop);
    OPERATION(GoBackFromShop);
    OPERATION(GoToShopSoftCurrency);
    OPERATION(GoToShopHardCurrency);
    OPERATION(GoToShopAllBundles);
    OPERATION(GoToShopCosmeticBundles);
    OPERATION(GoToShopWargearBundles);
    OPERATION(GoToShopWargearAndBoostBundles);
    OPERATION(GoToShopMultiplayer);
    OPERATION(ShopToLiveryHyperlink);
    OPERATION(ShopToValorHyperlink_Zovov);
    // The function is overloaded, so the argument type picks the one that is meant. Under the same
    // name a caller can pass the mode as text or as an enumerator.
    f.Operation<std::string_view>("SetWargearScreenMode", &UIActions::SetWargearScreenMode);
    f.Operation<WargearScreenMode>("SetWargearScreenMode", &UIActions::SetWargearScreenMode);
    f.Operation<std::string_view>("SetCustomiseScreenMode", &UIActions::SetCustomiseScreenMode);
    f.Operation<CustomiseScreenMode>("SetCustomiseScreenMode", &UIActions::SetCustomiseScreenMode);
    // An object fits either kind, so the one binding looks at what it holds.
    f.Operation(
        "RequestDialog", +[](SceneObject& object) {
            // An object that holds both kinds is treated as a definition.
            auto* definition = object.Get<ZRUIDialogDefinition>();
            if (definition)
                RequestDialog(definition);
            else
                RequestDialog(object.Get<ZRUIDialogBase>());
        });
    OPERATION(ThrowInventoryCapDialog);
    OPERATION(ThrowInventoryCapDialogIfStatusWorsened);
    OPERATION(ShowScoringAdviceDialog);
    OPERATION(SyncCloudSave);
    OPERATION(IDriveHelperDialogTrigger);
    OPERATION(EndIntervention);
    OPERATION(ClearCurrentIntervention);
    DescribeCommonActions(f);
    DescribeSpending(f);
}

void UIActions::OnCreated() {
    // The first instance stays across scenes. A later one leaves here, so the routine is not
    // started a second time.
    if (s_instance) return;
    s_instance = this;
    Object().KeepAcrossScenes();
    StartRoutine(RegisterForNotificationsAgain());
}

void UIActions::GoToScreen(std::string_view screenName) {
    ZRUIScreenManager& screens = ZRUIScreenManager::GetInstance();
    // With no screen up there is nothing to move from, so the name is kept for
    // GetDelayedGoToScreenID to hand out. A second request replaces the first.
    if (!screens.GetCurrentScreen()) {
        Navigating().m_delayedGoToScreenUntilReachingFrontEnd = screenName;
        return;
    }

    ReportIfUnknown(screenName, "GoToScreen");
    // Both names are copied before the move, because the test after ActivateScreen still asks
    // where the player came from.
    const std::string current = screens.GetCurrentScreenName();
    const std::string previous = screens.GetPreviousScreenName();
    // On these round trips the target keeps its way back, or "back" would go in a circle.
    const bool roundTrip =
        (current == "SupplyRun" && screenName == "Shop" && previous == "ShopPackDetails") ||
        (current == "ShopPackDetails" && screenName == "SupplyRun" && screens.GetBackScreen("Shop") == "SupplyRun");
    // For example, Shop opened from SupplyRun after ShopPackDetails keeps the back screen that it
    // had, and does not take SupplyRun.
    ZRUIScreenManager::ActivateScreen(screenName, ZRUIScreenActivate::Normal, false, roundTrip);
    // Leaves the forge out of the way back: after Wargear, Crafting and SupplyDrops, a step back
    // leads to Wargear. It has to follow ActivateScreen, which gives the target a back screen of
    // its own on a move that is no round trip.
    if (current == "Crafting" && screenName == "SupplyDrops" && previous == "Wargear")
        screens.SetBackScreen("SupplyDrops", "Wargear");
}

// The checks run in the order inventory, login, connection, and the first that fails replaces the
// move. EventDetails is in two of the lists and has to pass both.
void UIActions::GoToScreenWithInventoryLimitCheck(std::string_view screenName) {
    if (IsAmong(screenName, {"Quests", "SupplyRun", "EventDetails", "SupplyDrops"})) {
        Inventory& inventory = GameData::GetInstance().GetInventory();
        // The check also renews the status, so the dialog below speaks of the inventory as it is
        // now.
        if (!inventory.UpdateAndCheckLimitStatus(Inventory::LimitStatus::SuperHard))
            return ThrowInventoryCapDialog(inventory.GetLimitStatus());
    }
    if (IsAmong(screenName, {"EventsOverview", "EventDetails"}) && UIScreen_SocialLogin::RequiresLoginPopup()) {
        // Stored before the move, so that the login screen can find where to lead on to.
        UIScreen_SocialLogin::SetDestinationScreen(screenName);
        return GoToScreen("SocialLogin");
    }
    // It would open empty and close itself, or each of its events would lead home.
    if (screenName == "EventsOverview" &&
        (!BackEnd::IfLoggedIn() || GameData::GetInstance().GetPeriodicChallengeCollection().ChallengeCount() == 0))
        return RequestDefinition("DialogDef_NoConnectionGeneric");
    GoToScreen(screenName);
}

void UIActions::GoToSingleCrateRewardScreen(std::string_view modeName) {
    const auto mode = ModeNamed<SingleCrateScreen>(modeName, "GoToSingleCrateRewardScreen");
    if (!mode) return;
    if (mode == SingleCrateScreen::ValourCrates) {
        // Without the crate data the call ends here, with no move and no dialog.
        if (!GameData::GetInstance().GetMultiplayerData().IsValourCrateDataAvailable()) return;
        ActivateMultiplayerEvent();
    }
    // Comes before the move, so that the screen opens in the right mode. The mode stays set even
    // if the inventory check then turns the player away.
    UIScreen_SupplyRun::SetMode(*mode);
    GoToScreenWithInventoryLimitCheck("SupplyRun");
}

void UIActions::GoBackToScreen(std::string_view screenName) {
    ReportIfUnknown(screenName, "GoBackToScreen");
    ZRUIScreenManager::GoBackToScreen(screenName);
}

void UIActions::GoToPreviousScreen() { ZRUIScreenManager::GoBackToPreviousScreen(); }

void UIActions::ReEnterScreen() {
    ZRUIScreenManager::ActivateScreen(ZRUIScreenManager::GetInstance().GetCurrentScreenName(),
                                      ZRUIScreenActivate::Normal, true);
}

// Gives a reference to the stored name itself, so a caller that needs it after
// ClearDelayedGoToScreenID has to copy it first.
const std::string& UIActions::GetDelayedGoToScreenID() { return Navigating().m_delayedGoToScreenUntilReachingFrontEnd; }

void UIActions::ClearDelayedGoToScreenID() { Navigating().m_delayedGoToScreenUntilReachingFrontEnd.clear(); }

void UIActions::GoToCraftingScreen() {
    // Advisor, entry mode and mission are settled before the screen opens.
    PrepareToForge();
    GoToScreen(ZRUIScreenManager::CRAFTING_SCREEN_ID);
}

void UIActions::GoToCraftingScreenFromWarningDialog() {
    const ZRUIScreenManager& screens = ZRUIScreenManager::GetInstance();
    // When the dialog stands over the forge itself, its modes and mission are left as they are.
    // From elsewhere they are prepared as in GoToCraftingScreen.
    if (screens.GetCurrentScreenName() != ZRUIScreenManager::CRAFTING_SCREEN_ID) PrepareToForge();
    UIScreen_OpenSalvage* crates = UIScreen_OpenSalvage::GetInstance();
    if (crates && screens.GetCurrentScreen() == crates)
        crates->ContinueTo("Crafting");  // or what waits for "Continue", such as further rewards, would wait on
    else
        GoBackToScreen("Crafting");
    // Applies to both branches: a step back from the forge leads Home, not to the screen where the
    // warning appeared.
    ZRUIScreenManager::GetInstance().SetBackScreen("Crafting", "Home");
}

void UIActions::ReturnToHomeScreenFromInGame() {
    // Does nothing outside a mission, where there is no game to leave.
    if (Game* game = Game::GetInstance()) game->ExitUI(EExitUIType::ExitToFE);
}

void UIActions::ReScanSelectedPatrol() {
    // Works on challenge 0 of the selected mission. If there is none, or it is no patrol, nothing
    // is rescanned and the screen stays.
    GameDataChallenge* challenge = GameDataUnlocking::GetChallenge(UIActions_Missions::GetSelectedMissionIndex(), 0);
    GameDataPatrol* patrol = challenge ? challenge->AsPatrol() : nullptr;
    if (!patrol || !patrol->IsPatrol()) return;
    patrol->ForceRescan();
    GoBackToScreen("CampaignMap");
}

void UIActions::StoreScreenPriorToShop() {
    StoreBackScreenUnless({"Shop", "ShopPackDetails", "SupplyDrops", "VIP", "Loyalty", "LoyaltyReward"});
}

// Unlike the list for the shop, this one lacks Loyalty and LoyaltyReward, so those can be stored
// as the way out.
void UIActions::StoreScreenPriorToVIP() { StoreBackScreenUnless({"Shop", "ShopPackDetails", "SupplyDrops", "VIP"}); }

void UIActions::ClearScreenPriorToShop() { Navigating().s_screenPriorToShop.reset(); }

void UIActions::GoBackFromShop() {
    // A copy, so that the name holds during the move even if the stored one changes. The stored
    // one is not cleared here; ClearScreenPriorToShop does that.
    const std::optional<std::string> prior = Navigating().s_screenPriorToShop;
    if (prior)
        GoBackToScreen(*prior);
    else
        GoToPreviousScreen();
}

// Answers false when a dialog was requested in place of the move. The filter is set first and
// stays set in that case too.
bool UIActions::TryGoToShopPackDetails(AS_IAPItem::IAPTypes filter) {
    UIScreen_ShopPackDetails::SetFilter(filter);
    if (!ZRIAPs::GetInstance().IsStoreDataAvailable()) {
        RequestDefinition(ZRInternet::IsConnected() ? "DialogDef_UnexpectedStoreError"
                                                    : "DialogDef_NoConnection_Store");
        return false;
    }

    ZRUIScreenManager& screens = ZRUIScreenManager::GetInstance();
    const std::string current = screens.GetCurrentScreenName();
    if (current == "ShopPackDetails") {
        ReEnterScreen();  // which reads the filter again
        return true;
    }
    // The pack page is entered past the shop, so the shop is told where the player came from.
    // Started from Wargear, the way back from Shop then leads to Wargear.
    if (current != "Shop") screens.SetBackScreen("Shop", current);
    GoToScreen("ShopPackDetails");
    return true;
}

void UIActions::GoToShopWargearAndBoostBundles() {
    TryGoToShopPackDetails({AS_IAPItem::IAPType::WargearBundle, AS_IAPItem::IAPType::BoostBundle});
}

// Goes through the reasons why the crates cannot be offered, and the first that applies requests
// its dialog and ends the call. If none does, the player goes to the crates, or first to the
// event's page when the campaign has not been introduced.
void UIActions::ShopToValorHyperlink_Zovov() {
    const GameData& data = GameData::GetInstance();
    if (!data.IsFeatureUnlocked(FeatureAccess::Multiplayer))
        return RequestDefinition("DialogDef_MPZovov_BlockedProgress");

    GameDataMultiplayer& multiplayer = data.GetMultiplayerData();
    if (!multiplayer.IsValourCrateDataAvailable() || !multiplayer.IsEventActive()) {
        // There may be no event at all, which is why the pointer is tested before the question
        // whether rewards are being processed.
        const auto& event = multiplayer.GetMultiplayerPeriodicChallenge();
        return RequestDefinition(event && event->isProcessingRewards() ? "DialogDef_MPZovov_BlockedProcessingRewards"
                                                                       : "DialogDef_MPZovov_BlockedUnavailable");
    }

    const ZRCollectableCampaign* campaign = multiplayer.CurrentCollectableCampaign();
    if (!campaign) return RequestDefinition("DialogDef_MPZovov_BlockedUnavailable");
    // The route to EventDetails needs this. GoToSingleCrateRewardScreen does it again for itself,
    // as it can also be called directly.
    ActivateMultiplayerEvent();
    if (campaign->Introduced) return GoToSingleCrateRewardScreen("ValourCrates");
    // Asked for before the move, so that the request stands when the page opens.
    UIScreen_EventDetails::ForceShowCollectionIntro();
    GoToScreenWithInventoryLimitCheck("EventDetails");
}

void UIActions::SetWargearScreenMode(WargearScreenMode mode) { Navigating().m_wargearScreenMode = mode; }

void UIActions::SetWargearScreenMode(std::string_view modeName) {
    // An unknown name is logged and leaves the mode unchanged.
    if (const auto mode = ModeNamed<WargearScreenMode>(modeName, "SetWargearScreenMode")) SetWargearScreenMode(*mode);
}

WargearScreenMode UIActions::GetWargearScreenMode() { return Navigating().m_wargearScreenMode; }

void UIActions::SetCustomiseScreenMode(CustomiseScreenMode mode) { Navigating().m_customiseScreenMode = mode; }

void UIActions::SetCustomiseScreenMode(std::string_view modeName) {
    if (const auto mode = ModeNamed<CustomiseScreenMode>(modeName, "SetCustomiseScreenMode"))
        SetCustomiseScreenMode(*mode);
}

CustomiseScreenMode UIActions::GetCustomiseScreenMode() { return Navigating().m_customiseScreenMode; }

// Leaving counts as temporary when the next screen is none of the three named here: Shop gives
// true, Home gives false. With no next screen the answer is false.
bool UIActions::IsExitingCustomisationTemporarily() {
    const ZRUIScreen* next = ZRUIScreenManager::GetInstance().GetNextScreen();
    return next && !IsAmong(next->GetName(), {"Home", "Wargear", "ViewKnight"});
}

void UIActions::RequestDialog(ZRUIDialogDefinition* definition) {
    ZRUIDialogManager::QueueDialog(definition, ZRUIDialogManager::BackgroundMode::Blur, 0);
}

void UIActions::RequestDialog(ZRUIDialogBase* dialog) {
    ZRUIDialogManager::QueueDialog(dialog, ZRUIDialogManager::BackgroundMode::Blur, 0);
}

// Warns without delay, whatever was shown before, and leaves the remembered status alone.
void UIActions::ThrowInventoryCapDialog(Inventory::LimitStatus status) { QueueInventoryCapDialog(status, 0); }

// Warns once for each change for the worse. From Below to Soft a dialog is queued and Soft is
// remembered; a second call at Soft does nothing, and Severe warns again. A status that improves
// does not lower the remembered one here.
void UIActions::ThrowInventoryCapDialogIfStatusWorsened() {
    constexpr float kTimeToSeeWhatCame = 2;  // seconds
    Inventory& inventory = GameData::GetInstance().GetInventory();
    inventory.UpdateLimitStatus();
    // The comparison relies on the enumerators running from the mildest status to the worst.
    if (inventory.GetLimitStatus() <= Navigating().s_lastCapDialogLimitStatus) return;
    QueueInventoryCapDialog(inventory.GetLimitStatus(), kTimeToSeeWhatCame);
    // Keeps the old value while the new one is stored: with Soft remembered and Hard present, the
    // earlier status becomes Soft and the remembered one Hard.
    Navigating().capDialogLimitStatusBefore =
        std::exchange(Navigating().s_lastCapDialogLimitStatus, inventory.GetLimitStatus());
}

// Takes back a queued warning that has not opened and restores the earlier status. In the case of
// Soft and Hard, Soft is remembered again, so the next check finds Hard worse and warns anew. A
// dialog that is already open stays and counts as shown.
void UIActions::PutOffInventoryCapDialog() {
    const ZRUIDialogDefinition* definition = ZRUIDialogManager::GetListedDialogDef("DialogDef_InventoryLimits");
    if (definition && ZRUIDialogManager::WithdrawUnlessOpen(*definition))
        Navigating().s_lastCapDialogLimitStatus = Navigating().capDialogLimitStatusBefore;
}

void UIActions::ShowScoringAdviceDialog() {
    RequestDialog(ZRUIDialogManager::GetListedDialog("UIDialog_ScoringAdvice"));
}

void UIActions::SyncCloudSave() {
    // Only picks a dialog by the state of the connection; this function does no synchronising
    // itself.
    RequestDefinition(ZRInternet::IsConnected_() ? "DialogDef_CloudSaveSync" : "DialogDef_CloudSaveSyncFail");
}

void UIActions::IDriveHelperDialogTrigger() {
    if (ZRCloudSaveManager::TakeNeedToShowIDriveDialog())
        RequestDialog(ZRUIDialogManager::GetListedDialog("UIDialog_iCloudDriveHelper"));
}

void UIActions::EndIntervention() { ZRInterventionSystem::EndIntervention(); }

void UIActions::ClearCurrentIntervention() { ZRInterventionSystem::ClearIntervention(); }

void UIActions_Loyalty::Describe(Fields<UIActions_Loyalty>& f) {
    f.Base<Component>();
    OPERATION(GoToShop);
}

void UIActions_Loyalty::GoToShop() {
    // Has to come before the move, because it looks at what lies behind the current screen. On
    // Loyalty with Home behind it, the way out of the shop becomes Home.
    UIActions::StoreScreenPriorToShop();
    UIActions::GoToScreen("Shop");
}
