#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "engine/core/EnumNames.h"
#include "engine/scene/Component.h"
#include "game/gamedata/hub/GameDataEnums.h"
#include "game/items/Inventory.h"
#include "game/services/purchases/AS_IAPItem.h"
#include "game/services/purchases/UIPurchaseHelper.h"

class ValourCrateData;
class ZRUIDialogBase;
class ZRUIDialogDefinition;

enum class WargearScreenMode { Normal, Deploy, Multiplayer };
ENUM_NAMES(WargearScreenMode, Normal, Deploy, Multiplayer);

enum class CustomiseScreenMode { Normal, NoExit };
ENUM_NAMES(CustomiseScreenMode, Normal, NoExit);

// What the buttons of all screens and dialogs are bound to. Its state is the run's, so any instance serves, and code
// needs none.
class UIActions final : public Component {
public:
    static void Describe(Fields<UIActions>& f);
    static UIActions* GetInstance() { return s_instance; }

    void OnCreated() override;

    // ---- Navigation: UIActions.cpp

    // While no screen is current the name is kept for the front end to go to.
    static void GoToScreen(std::string_view screenName);
    // Reward screens are refused while the inventory overflows, and event screens may ask for a sign-in first. It knows
    // both by name.
    static void GoToScreenWithInventoryLimitCheck(std::string_view screenName);
    static void GoToSingleCrateRewardScreen(std::string_view modeName);  // of a SingleCrateScreen
    static void GoBackToScreen(std::string_view screenName);
    static void GoToPreviousScreen();
    static void ReEnterScreen();
    static const std::string& GetDelayedGoToScreenID();
    static void ClearDelayedGoToScreenID();
    static void GoToCraftingScreen();  // to forge, whatever the last visit was for
    static void GoToCraftingScreenFromWarningDialog();
    static void ReturnToHomeScreenFromInGame();
    static void ReScanSelectedPatrol();

    // The shop's pages lead to each other, and all of them back to where the player came in.
    static void StoreScreenPriorToShop();
    static void StoreScreenPriorToVIP();
    static void ClearScreenPriorToShop();
    static void GoBackFromShop();
    static bool TryGoToShopPackDetails(AS_IAPItem::IAPTypes filter);  // false, with a dialog, without store data
    static void GoToShopSoftCurrency() { TryGoToShopPackDetails(AS_IAPItem::IAPType::SoftCurrency); }
    static void GoToShopHardCurrency() { TryGoToShopPackDetails(AS_IAPItem::IAPType::HardCurrency); }
    static void GoToShopAllBundles() { TryGoToShopPackDetails(AS_IAPItem::IAPType::AllBundles); }
    static void GoToShopCosmeticBundles() { TryGoToShopPackDetails(AS_IAPItem::IAPType::CosmeticBundle); }
    static void GoToShopWargearBundles() { TryGoToShopPackDetails(AS_IAPItem::IAPType::WargearBundle); }
    static void GoToShopWargearAndBoostBundles();
    static void GoToShopMultiplayer() { TryGoToShopPackDetails(AS_IAPItem::IAPType::ValorBundle); }
    static void ShopToLiveryHyperlink() { GoToScreen("Customise"); }
    static void ShopToValorHyperlink_Zovov();

    // How those screens open next.
    static void SetWargearScreenMode(WargearScreenMode mode);
    static void SetWargearScreenMode(std::string_view modeName);
    static WargearScreenMode GetWargearScreenMode();
    static void SetCustomiseScreenMode(CustomiseScreenMode mode);
    static void SetCustomiseScreenMode(std::string_view modeName);
    static CustomiseScreenMode GetCustomiseScreenMode();
    static bool IsExitingCustomisationTemporarily();

    // Dialogs, all over the blurred backdrop.
    static void RequestDialog(ZRUIDialogDefinition* definition);
    static void RequestDialog(ZRUIDialogBase* dialog);
    static void ThrowInventoryCapDialog(Inventory::LimitStatus status);
    static void ThrowInventoryCapDialogIfStatusWorsened();  // each grade at most once a run
    static void PutOffInventoryCapDialog();                 // until the next crates, unless it is open already
    static void ShowScoringAdviceDialog();
    static void SyncCloudSave();
    static void IDriveHelperDialogTrigger();
    static void EndIntervention();
    static void ClearCurrentIntervention();

    // ---- Links, support and settings: UIActionsCommon.cpp

    static constexpr std::string_view ASAppURL = "market://details?id=example.corvanite.ironknight";
    static constexpr std::string_view XJMoreGamesURL = "market://search?q=pub:Corvanite%20Games";
    static constexpr std::string_view SoundtrackURL = "http://store.example/music/iron-knight";
    static constexpr std::string_view BuyTheBookURL = "https://books.example/iron-knight";
    static constexpr std::string_view FaqPageBaseURL = "https://support.corvanite.example";

    // Only secure web addresses, the store's, and the soundtrack's are opened.
    static void OpenStoreURL(std::string_view address);
    static void OpenASAppOnAppStore() { OpenStoreURL(ASAppURL); }
    static void OpenXJMoreGamesAppStore() { OpenStoreURL(XJMoreGamesURL); }
    static void OpenSoundtrackAppStore() { OpenStoreURL(SoundtrackURL); }
    static void OpeniBookAppStore() { OpenStoreURL(BuyTheBookURL); }
    static void LinkOutToWebpage(std::string_view address, bool preventCaching = false);
    static void LinkOutToLocalisedWebpage(std::string_view address);
    static void LinkOutToFAQ() { LinkOutToWebpage(FaqPageBaseURL, true); }
    static void ReviewGame();

    static void ContactCorvanite(std::string_view supportAddress);
    static std::string GetVersionID();
    static std::string GetPlayerID();
    static std::string CreateEmailInfoString();  // HTML
    // A format that support reads back, and no protection. The key and the result are pairs of hexadecimal digits.
    static std::string Obfuscate(std::string_view source, std::string_view key);

    // They also ask for a save.
    static void ToggleMusic();
    static void ToggleSFX();
    static void ToggleVO();
    static void ToggleCombatDamageText();
    static void ToggleReceiveUpdates();
    static void CycleLanguage();

    // Buttons that mean nothing on this platform.
    static void CyclePerformance();
    static void RedeemCode();
    static void TakePhoto();
    static void RequestPermissionsToPublishAchievement() {}

    static void ClearDisplayNewFeatures();
    static void ResetGameData();
    static void ForceLoadGame(bool fromDialog);
    static void Debug_ForceClearProloguePlayedFlagTvos();

    using ScrapWorstItemsCallback = std::function<void(bool success)>;
    static void ScrapItem(ItemPtr item);  // a worn one only when another can take its place
    static void ScrapWorstItemsFromInventory(int count);
    static void ScrapXWorstItems();
    static void SetScrapWorstItemsCallback(ScrapWorstItemsCallback callback);  // hears of each ScrapXWorstItems

    static void AcceptNotifications();
    static void OnRegisterForNotificationsSuccess();
    static void OnRegisterForNotificationsFailure();
    static void OnReRegisterOnLoadForNotificationsFailure() {}
    static void JumpToiOSSettings();

    // Asks the server for the valour crates again after `delay` seconds of game time.
    void RefreshValourChestDataWithDelay(std::function<void(std::optional<ValourCrateData>)> callback, float delay);

    // ---- Spending and purchases: UIActionsSpending.cpp

    using CompletedFunc = UIPurchaseHelper::PurchaseFlowCompletedFunc;
    using AcknowledgedFunc = UIPurchaseHelper::PurchaseFlowAcknowledgedFunc;
    struct SpendCurrencyOptions {
        AcknowledgedFunc purchaseAcknowledgedFunc = {};
        bool calledFromDialog = false;    // cancelling brings that dialog back
        bool forceConfirmation = false;   // also for a price without gold
        bool dontAppendCost = false;      // to a message that is no format
        bool dontDeductCurrency = false;  // the caller does
        // Asked before anything is paid: the thing may have come about by itself while the player was.
        std::function<bool()> isStillNeeded = {};
    };

    // Every price is paid through here: confirmation, balance, top-up, payment, and then the callbacks. Only a price in
    // gold with a message is confirmed. A message that is a format is a text id, unless it is already localised, and
    // gets the price as {0}. One spend waits at a time: a new one replaces it.
    static void SpendCurrency(std::optional<std::string_view> confirmationMessage, bool confirmationMessageIsAFormat,
                              int hardValue, int softValue, int valourMedalValue, CompletedFunc purchaseCompletedFunc,
                              SpendCurrencyOptions data, bool isAlreadyLocalised = false);
    // For a price in one currency and nothing more. Whoever needs an option calls the form above, which names them,
    // unless the currency is known only at run time.
    static void SpendCurrency(std::optional<std::string_view> confirmationMessage, bool confirmationMessageIsAFormat,
                              ECurrencyType type, int value, CompletedFunc purchaseCompletedFunc,
                              AcknowledgedFunc purchaseAcknowledgedFunc = {}, bool calledFromDialog = false,
                              bool forceConfirmation = false, bool dontAppendCost = false,
                              bool callerDeductsCurrency = false, bool isAlreadyLocalised = false);
    static void PurchaseConfirmed();
    static bool PurchaseCancelled();  // true when that brings back the dialog in which the spend began
    static void ForgetSpend();        // cancelled too, but that dialog stays away
    static void SpendCurrencyAfterConfirmation();
    static void PurchaseCompleted();     // the top-up dialog has added to the balance
    static void PurchaseAcknowledged();  // and the player has seen that; nothing while the price is still unpaid

    // With real money.
    static void ShopPurchase(std::string_view productID);
    static void ShopPurchase(AS_IAPItem& product);
    static void RestorePurchases();
    static bool IsRestorePurchasesInProgress();

private:
    static void DescribeCommonActions(Fields<UIActions>& f);
    static void DescribeSpending(Fields<UIActions>& f);
    static Routine RegisterForNotificationsAgain();

    static inline Ref<UIActions> s_instance;
};

// The way from the daily reward into the shop, which then returns to where the reward was opened.
class UIActions_Loyalty final : public Component {
public:
    static void Describe(Fields<UIActions_Loyalty>& f);

    static void GoToShop();
};
