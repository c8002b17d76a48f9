/*
 * Declares the store manager that works through StoreService and is its listener at the same time.
 * The listener's side is inherited privately, so the store can call back while the game sees only
 * the ZRStoreManager interface. Initialise comes first, and answers to later requests arrive
 * through the private overrides or through callbacks.
 */
#pragma once

#include "game/services/purchases/ZRStoreManager.h"

// Reaches the platform's store through a StoreService. Without one there is nothing to buy.
class SAGoogleAppleStoreProvider final : public ZRStoreManager, private StoreService::Listener {
public:
    ~SAGoogleAppleStoreProvider() override;

    void Initialise(PurchaseEndedDelegate purchaseEnded, SimplePurchaseDelegate purchaseInProgress) override;
    void RequestStoreProductData(const std::vector<std::string>& productIDs) override;
    // Nothing to do here, since products are read from the service whenever they are asked for.
    void productListReceivedEvent(const std::vector<StoreProduct>&) override {}
    bool CanPurchase() const override;
    void purchaseProduct(std::string_view productID, int quantity) override;
    void RestoreCompletedTransactions(SimplePurchaseDelegate success, SimplePurchaseDelegate failure) override;
    // No transactions are saved here: an unfinished one stays with the store, which hands it over
    // again.
    int GetSavedTransactionsCount() const override { return 0; }
    void RefreshStoreReceipt() override {}

    std::string GetProductTitle(std::string_view productID) const override;
    std::string GetProductDescription(std::string_view productID) const override;
    std::string GetProductPrice(std::string_view productID) const override;
    float GetProductPriceNum(std::string_view productID) const override;
    std::string GetProductFormattedPrice(std::string_view productID) const override;
    std::string GetProductCurrencyCode(std::string_view productID) const override;
    std::string GetProductCurrencySymbol(std::string_view productID) const override;
    // May return null; the getters above turn that into an empty text or kUnknownPrice.
    const StoreProduct* FindProduct(std::string_view productID) const override;

private:
    void Connect();
    void OnInitialised() override;
    void OnInitialiseFailed(StoreService::InitialiseFailure reason, std::string_view message) override;
    StoreService::Processing ProcessPurchase(const StoreProduct& product) override;
    void OnPurchaseFailed(const StoreProduct& product, StoreService::PurchaseFailure reason) override;
    static std::string GetLocalizedErrorMessage(StoreService::PurchaseFailure reason);

    // Filled once by Connect, and also the sign that the store has been asked.
    std::vector<StoreService::ProductDefinition> m_configuration;
    std::string m_awaitedProduct;  // that the player has asked for, and waits for at a dialog
};
