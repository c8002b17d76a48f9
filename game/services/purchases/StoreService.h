#pragma once

#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/EnumNames.h"
#include "engine/core/Service.h"
#include "game/foundation/data/DateTime.h"

enum class StoreProductType { Consumable, NonConsumable, Subscription };

// Something that the store sells, in the player's language and currency.
struct StoreProduct {
    std::string id;
    StoreProductType type = StoreProductType::Consumable;
    bool canBeBought = true;
    std::string title;
    std::string description;
    double price = 0;
    std::string priceText;               // with its currency
    std::string currencyCode;            // of three letters
    std::string transactionID, receipt;  // of the last purchase that the store handed over; empty before it
};

// What a receipt says of a subscription.
struct StoreSubscription {
    enum class Answer { Unsupported, False, True };

    Answer isSubscribed = Answer::Unsupported;
    Answer isExpired = Answer::Unsupported;
    Answer isCancelled = Answer::Unsupported;  // it runs on until it expires
    DateTime expires;                          // UTC; the default when the store does not say
};

// The platform's store. Every answer comes on the main thread in a later frame, and no request stays without one.
class StoreService : public Service<StoreService> {
public:
    enum class InitialiseFailure { PurchasingUnavailable, NoProductsAvailable, AppNotKnown };
    friend ENUM_NAMES(InitialiseFailure, PurchasingUnavailable, NoProductsAvailable, AppNotKnown);
    enum class PurchaseFailure {
        PurchasingUnavailable,
        ExistingPurchasePending,
        ProductUnavailable,
        SignatureInvalid,
        UserCancelled,
        PaymentDeclined,
        DuplicateTransaction,
        Unknown,
    };
    friend ENUM_NAMES(PurchaseFailure, PurchasingUnavailable, ExistingPurchasePending, ProductUnavailable,
                      SignatureInvalid, UserCancelled, PaymentDeclined, DuplicateTransaction, Unknown);
    enum class Processing { Complete, Pending };

    struct ProductDefinition {
        std::string id;
        StoreProductType type = StoreProductType::Consumable;
    };

    // Whoever hands the store's answers on to the game.
    class Listener {
    public:
        virtual void OnInitialised() = 0;
        virtual void OnInitialiseFailed(InitialiseFailure reason, std::string_view message) = 0;
        // A purchase is handed over again, in this run or the next, until this answers Complete.
        virtual Processing ProcessPurchase(const StoreProduct& product) = 0;
        virtual void OnPurchaseFailed(const StoreProduct& product, PurchaseFailure reason) = 0;

    protected:
        ~Listener() = default;
    };

    virtual ~StoreService() = default;

    // Once in a run. A store that is out of reach reports itself as soon as it can be reached.
    virtual void Initialise(std::vector<ProductDefinition> products, Listener& listener) = 0;
    virtual void ForgetListener() = 0;
    virtual std::span<const StoreProduct> GetProducts() const = 0;  // none until it is initialised
    virtual const StoreProduct* FindProduct(std::string_view id) const = 0;
    virtual void FetchProducts(std::function<void()> done) = 0;  // brings the list up to date
    virtual void Purchase(std::string_view productID) = 0;
    // Hands over everything that is owned, then answers.
    virtual void RestoreTransactions(std::function<void(bool succeeded)> done) = 0;
    virtual StoreSubscription ReadSubscription(const StoreProduct& product) const = 0;
};
