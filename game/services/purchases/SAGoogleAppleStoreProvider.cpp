/*
 * Connects the game's purchases to the platform's store. Connect hands the catalogue's products to
 * StoreService; OnInitialised then sets m_controller, and before that nothing can be looked up or
 * bought. purchaseProduct starts a purchase, and the store answers later through ProcessPurchase
 * or OnPurchaseFailed, which pass the result on to the base class. ProcessPurchase also decides
 * whether the store may forget a payment or must hand it over again. The product getters go
 * through FindProduct, so a missing product and one that cannot be bought look the same to them.
 */
#include "game/services/purchases/SAGoogleAppleStoreProvider.h"

#include <fmt/format.h>

#include "engine/core/LetterCase.h"
#include "engine/text/Utf8.h"
#include "game/foundation/save/ZRCloudSaveManager.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/services/analytics/Analytics.h"
#include "game/services/purchases/ZRIAPs.h"

// The store holds a reference to this listener and must drop it before the object goes. The
// service may have gone first, hence the test.
SAGoogleAppleStoreProvider::~SAGoogleAppleStoreProvider() {
    if (StoreService::Exists()) StoreService::Instance().ForgetListener();
}

void SAGoogleAppleStoreProvider::Initialise(PurchaseEndedDelegate purchaseEnded,
                                            SimplePurchaseDelegate purchaseInProgress) {
    // Both delegates are kept before Connect, so that they are in place when the store first
    // answers.
    m_PurchaseResult = std::move(purchaseEnded);
    m_PurchaseAwaitingConfirmation = std::move(purchaseInProgress);
    Connect();
}

// A filled m_configuration means that the store has been asked already, since StoreService takes
// Initialise once in a run. Without a service the list stays empty, so a later call can try again.
void SAGoogleAppleStoreProvider::Connect() {
    if (!m_configuration.empty() || !StoreService::Exists()) return;
    const ZRIAPs& products = ZRIAPs::GetInstance();
    for (std::string& id : products.GetAllStoreConnectIDs(false)) {
        // The order matters: a product that counts as a subscription is declared as one, whatever
        // IsProductConsumable says of it. What is neither becomes NonConsumable.
        const StoreProductType type = products.IsProductSubscription(id) ? StoreProductType::Subscription
                                      : products.IsProductConsumable(id) ? StoreProductType::Consumable
                                                                         : StoreProductType::NonConsumable;
        m_configuration.push_back({std::move(id), type});
    }
    StoreService::Instance().Initialise(m_configuration, *this);
}

// Sets m_controller, which the other methods test before they reach the store. An empty product
// list leaves the data state as it was, and CanPurchase stays false until a fetch brings products.
void SAGoogleAppleStoreProvider::OnInitialised() {
    m_controller = &StoreService::Instance();
    if (!m_controller->GetProducts().empty()) m_ProductDataState = EProductDataState::Available;
    InitialiseMonthlyPass();
    m_Initialised = true;
}

void SAGoogleAppleStoreProvider::OnInitialiseFailed(StoreService::InitialiseFailure reason, std::string_view message) {
    if (!message.empty()) return;
    m_ProductDataState = EProductDataState::Unavailable;
    switch (reason) {
    case StoreService::InitialiseFailure::PurchasingUnavailable: return s_log.Write("Billing disabled!");
    case StoreService::InitialiseFailure::NoProductsAvailable:
        return s_log.Write("No products available for purchase!");
    case StoreService::InitialiseFailure::AppNotKnown:
        return s_log.Write("Is your App correctly uploaded on the relevant publisher console?");
    }
    s_log.Write("Unknown reason");
}

// The IDs are ignored: a fetch brings the whole list up to date. Before the store is ready this
// only tries to connect, which does nothing if the store has been asked already.
void SAGoogleAppleStoreProvider::RequestStoreProductData(const std::vector<std::string>&) {
    if (!m_Initialised || !m_controller) return Connect();
    s_log.Write(fmt::format("ZRStoreKitManager.RequestStoreProductData() - request product data {}",
                            DateTime::Now().ToString()));
    if (m_configuration.empty()) return;
    // Updating tells that older products can still be shown, Requested that there are none yet.
    // From Available the state goes to Updating, and when the fetch is done back to Available, or
    // to Unavailable if the list is empty.
    m_ProductDataState =
        m_ProductDataState == EProductDataState::Available ? EProductDataState::Updating : EProductDataState::Requested;
    m_controller->FetchProducts([this] {
        m_ProductDataState =
            m_controller->GetProducts().empty() ? EProductDataState::Unavailable : EProductDataState::Available;
    });
}

// Buying

bool SAGoogleAppleStoreProvider::CanPurchase() const {
    return m_Initialised && m_controller && !m_controller->GetProducts().empty();
}

// The quantity is ignored. The product is noted before the store is asked, because ProcessPurchase
// compares against it to tell a purchase that the player waits for from a late one.
void SAGoogleAppleStoreProvider::purchaseProduct(std::string_view productID, int) {
    if (!m_controller) return;
    m_awaitedProduct = productID;
    m_controller->Purchase(productID);
}

// Pending makes the store hand the purchase over again, so each early return only puts it off.
// Complete is final and is given only when the game cannot be replaced and no save is outstanding.
StoreService::Processing SAGoogleAppleStoreProvider::ProcessPurchase(const StoreProduct& product) {
    using enum StoreService::Processing;
    if (!CanPurchase()) return Pending;
    // A payment that comes late can wait for the saved game that goes on. A player at a dialog cannot, since the choice
    // of the game waits for that dialog: it is given at once, and comes again in case the cloud's game does not have
    // it.
    const ZRIAPs& purchases = ZRIAPs::GetInstance();
    // A transaction that was granted before is not the awaited one, even if the product is the
    // same. So an old purchase that comes again does not use up the wait for a new one.
    const bool isAwaited = product.id == m_awaitedProduct && !purchases.WasGranted(product.transactionID);
    const bool mayBeReplaced = ZRCloudSaveManager::MayReplaceGame();
    // While the game may be replaced, an awaited purchase is granted but still answered with
    // Pending. When the same transaction comes again it counts as granted, so it stops here until
    // the choice of the game is made. A restore passes, since the player has asked for it.
    if (mayBeReplaced && !isAwaited && !purchases.IsRestoring()) return Pending;
    if (isAwaited) m_awaitedProduct.clear();
    purchaseSuccessful({.Result = EPurchaseResult::Succeeded,
                        .Message = fmt::format("{} ({})", product.id, product.title),
                        .TransactionId = product.transactionID,
                        .Receipt = product.receipt,
                        .ProductID = product.id});
    // What could not be saved must come again, or it would be lost with the next start.
    return mayBeReplaced || GameData::GetInstance().IsSaveRequested() ? Pending : Complete;
}

// The wait ends whichever product failed, so a payment that still arrives later is treated as a
// late one. A cancelled purchase is reported apart from an error, both to the game and to
// analytics.
void SAGoogleAppleStoreProvider::OnPurchaseFailed(const StoreProduct& product, StoreService::PurchaseFailure reason) {
    m_awaitedProduct.clear();
    Analytics& analytics = Analytics::GetCastedInstance();
    if (reason == StoreService::PurchaseFailure::UserCancelled) {
        purchaseCancelled(GetLocalizedErrorMessage(reason));
        analytics.RecordEvent_PurchaseCancelled("Cancelled purchase: " + product.id);
    } else {
        purchaseFailed(GetLocalizedErrorMessage(reason));
        analytics.RecordEvent_PurchaseError("Could not purchase: " + product.id, EnumName(reason));
    }
}

// The text's key is built from the enum's name: UserCancelled looks up STRIAP_ERROR_USERCANCELLED
// and adds "(UserCancelled)". A new or renamed reason therefore needs a text of its own.
std::string SAGoogleAppleStoreProvider::GetLocalizedErrorMessage(StoreService::PurchaseFailure reason) {
    const std::string_view name = EnumName(reason);
    return fmt::format("{} ({})", GameText::Get("STRIAP_ERROR_" + UpperCase(name)), name);
}

void SAGoogleAppleStoreProvider::RestoreCompletedTransactions(SimplePurchaseDelegate success,
                                                              SimplePurchaseDelegate failure) {
    // Kept before the test below, so that a restore without a store can already report its
    // failure. The owned purchases arrive through ProcessPurchase before the store gives its final
    // answer.
    m_onRestoreSuccess = std::move(success);
    m_onRestoreFailure = std::move(failure);
    if (!m_controller) return restoreTransactionsFailed("Restore transactions failed");
    m_controller->RestoreTransactions([this](bool succeeded) {
        if (succeeded)
            restoreTransactionsFinished();
        else
            restoreTransactionsFailed("Restore transactions failed");
    });
}

// Products

const StoreProduct* SAGoogleAppleStoreProvider::FindProduct(std::string_view productID) const {
    // Null stands for three cases: the store is not ready, it does not know the product, or the
    // product cannot be bought. The pointer belongs to the store, so use it at once and do not
    // keep it.
    const StoreProduct* product = CanPurchase() ? m_controller->FindProduct(productID) : nullptr;
    return product && product->canBeBought ? product : nullptr;
}

std::string SAGoogleAppleStoreProvider::GetProductTitle(std::string_view productID) const {
    const StoreProduct* product = FindProduct(productID);
    return product ? product->title : "";
}

std::string SAGoogleAppleStoreProvider::GetProductDescription(std::string_view productID) const {
    const StoreProduct* product = FindProduct(productID);
    return product ? product->description : "";
}

std::string SAGoogleAppleStoreProvider::GetProductPrice(std::string_view productID) const {
    const StoreProduct* product = FindProduct(productID);
    return product ? fmt::to_string(product->price) : "";
}

float SAGoogleAppleStoreProvider::GetProductPriceNum(std::string_view productID) const {
    const StoreProduct* product = FindProduct(productID);
    // kUnknownPrice keeps a missing product apart from a price of 0.
    return product ? static_cast<float>(product->price) : kUnknownPrice;
}

std::string SAGoogleAppleStoreProvider::GetProductFormattedPrice(std::string_view productID) const {
    const StoreProduct* product = FindProduct(productID);
    return product ? product->priceText : "";
}

std::string SAGoogleAppleStoreProvider::GetProductCurrencyCode(std::string_view productID) const {
    const StoreProduct* product = FindProduct(productID);
    return product ? product->currencyCode : "";
}

std::string SAGoogleAppleStoreProvider::GetProductCurrencySymbol(std::string_view productID) const {
    // A missing product gives an empty text, a product without a price text gives "?". Otherwise
    // the first character is taken: "$4.99" gives "$". Utf8 does the cutting, since a sign such as
    // the euro's has several bytes.
    const StoreProduct* product = FindProduct(productID);
    if (!product) return "";
    return product->priceText.empty() ? "?" : std::string(Utf8::Prefix(product->priceText, 1));
}
