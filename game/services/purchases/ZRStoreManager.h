#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/EnumNames.h"
#include "engine/core/Signal.h"
#include "game/foundation/data/DateTime.h"
#include "game/foundation/diagnostics/ZRModuleLog.h"
#include "game/services/purchases/PurchaseResponse.h"
#include "game/services/purchases/StoreService.h"

// The game's side of the platform's store. Purchases go through ZRIAPs, but for the monthly pass, which is kept here.
class ZRStoreManager {
public:
    enum class EProductDataState { Null, Requested, Available, Updating, Unavailable };
    friend ENUM_NAMES(EProductDataState, Null, Requested, Available, Updating, Unavailable);
    using PurchaseEndedDelegate = std::function<void(const PurchaseResponse&)>;
    using SimplePurchaseDelegate = std::function<void()>;

    static constexpr std::string_view c_monthlyPassKey = "monthly_pass";
    static constexpr std::string_view c_ascendantPassTitleKey = "STRIAP_MONTHLYPASS_SCREEN_TITLE";
    static constexpr std::string_view c_purchaseFailedKey = "STRIAP_PURCHASE_FAILED";
    static constexpr std::string_view c_purchaseSuccessfulKey = "STRIAP_PURCHASE_SUCCEEDED";
    static constexpr std::string_view c_pendingLocalRewardsKey = "pending_local_rewards";
    static constexpr std::string_view c_supplyDropRewardKeyEpic = "PurpleCrateRandomItems";
    static constexpr std::string_view c_supplyDropRewardKeyLegendary = "VIPCrateRandomItems";
    static constexpr std::string_view c_monthlyPassBlessingsRewardKey = "Monthly_Pass_Blessings";

    static constexpr float kUnknownPrice = 99.99f;

    static ZRStoreManager& GetInstance();
    virtual ~ZRStoreManager() = default;

    virtual bool IsOwned(std::string_view /*productID*/) const { return false; }
    virtual void Initialise(PurchaseEndedDelegate purchaseEnded, SimplePurchaseDelegate purchaseInProgress) = 0;
    virtual void RequestStoreProductData(const std::vector<std::string>& productIDs) = 0;
    virtual void productListReceivedEvent(const std::vector<StoreProduct>& products) = 0;
    virtual bool CanPurchase() const = 0;
    virtual void purchaseProduct(std::string_view productID, int quantity) = 0;
    virtual void RestoreCompletedTransactions(SimplePurchaseDelegate success, SimplePurchaseDelegate failure) = 0;
    virtual int GetSavedTransactionsCount() const = 0;
    virtual void RefreshStoreReceipt() = 0;
    virtual void GrantUnfulfilledProducts() {}

    // Of a product that the store lists and sells; empty otherwise, and 99.99 as the number.
    virtual std::string GetProductTitle(std::string_view productID) const = 0;
    virtual std::string GetProductDescription(std::string_view productID) const = 0;
    virtual std::string GetProductPrice(std::string_view productID) const = 0;
    virtual float GetProductPriceNum(std::string_view productID) const = 0;
    virtual std::string GetProductFormattedPrice(std::string_view productID) const = 0;
    virtual std::string GetProductCurrencyCode(std::string_view productID) const = 0;
    virtual std::string GetProductCurrencySymbol(std::string_view productID) const = 0;
    virtual const StoreProduct* FindProduct(std::string_view productID) const = 0;  // none: not for sale

    // Says how the purchase ended, in its dialog, whose button then leads Home.
    void UIDialogPurchaseEnd(std::string_view textID, std::string_view message, bool playSound) const;

    StoreService* Controller() const { return m_controller; }  // none until the store has been reached
    EProductDataState GetProductDataState() const { return m_ProductDataState; }
    DateTime GetProductDataTime() const { return m_ProductDataTime; }  // local

    // The monthly pass.
    static bool IsSubscriptionValid() { return GetInstance().HoldsValidPass(); }
    void InitialiseMonthlyPass();
    void OnPurchaseMonthlyPass();
    void RefreshSubscriptionInfo();
    void AddMonthlyPassRewards();
    void SaveRewardsData() const;
    void LoadRewardsData();
    const std::optional<StoreSubscription>& MonthlyPassInfo() const { return m_subscriptionInfo; }
    void SetMonthlyPassInfo(std::optional<StoreSubscription> info) { m_subscriptionInfo = info; }
    std::vector<std::string>& PendingLocalRewards() { return m_pendingLocalRewards; }  // sets yet to be handed out
    bool StrikeOffLocalReward(const std::string& rewardSetID);                         // false if it is none of them
    Signal<> OnPassInitialised, OnPurchaseCompleted;
    // Saved with the game, so that the pass neither pays twice nor loses anything if the game is closed at any moment.
    std::string PaidPassTransaction;            // whose bonus has been given
    std::vector<std::string> GivenPassRewards;  // those of its sets that have been handed out

    // Of the purchase that is running.
    PurchaseEndedDelegate s_PurchaseEndedDelegate;
    SimplePurchaseDelegate s_PurchaseInProgDelegate;
    bool IsPendingRestorePrompt = false;  // the store asks that the player be offered a restore

protected:
    void purchaseSuccessful(const PurchaseResponse& response);
    void purchaseFailed(const std::string& error);
    void purchaseCancelled(const std::string& error);
    void restoreTransactionsFinished();
    void restoreTransactionsFailed(std::string_view error);

    static inline const ZRModuleLog s_log{"ZRStoreManager"};

    bool m_Initialised = false;
    StoreService* m_controller = nullptr;
    EProductDataState m_ProductDataState = EProductDataState::Null;
    DateTime m_ProductDataTime = DateTime::Now();
    PurchaseEndedDelegate m_PurchaseResult;
    SimplePurchaseDelegate m_PurchaseAwaitingConfirmation;
    SimplePurchaseDelegate m_onRestoreSuccess, m_onRestoreFailure;

private:
    static std::unique_ptr<ZRStoreManager> CreateInstance();
    bool HoldsValidPass() const;

    std::optional<StoreSubscription> m_subscriptionInfo;
    std::vector<std::string> m_pendingLocalRewards;
};
