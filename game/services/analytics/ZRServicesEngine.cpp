/*
 * Passes the game's events to AnalyticsService and turns transactions and rewards into the nested
 * records that go with them. InitAndStartSDK comes first, and its callback starts the collection.
 * Until the service says that it is initialised, recording, flushing and stopping return without
 * effect. CreateProductBuilder makes the record for one set of products, and both sides of a
 * transaction and a reward use it. The class keeps no state of its own: readiness is asked of the
 * service at the time of the call.
 */
#include "game/services/analytics/ZRServicesEngine.h"

#include "engine/platform/Preferences.h"
#include "game/foundation/diagnostics/ZRLog.h"
#include "game/services/analytics/AnalyticsParameters.h"
#include "game/services/analytics/AnalyticsService.h"
#include "game/services/analytics/ZRDeltaDNATransaction.h"

namespace services_engine {

constexpr std::string_view kEnvironment = "production";
constexpr const char* kEarlierUserIDKey = "DDSDK_USER_ID";  // left on the device by an earlier analytics client

// The service knows no valour medals.
std::string_view CurrencyTypeOf(const ZRDeltaDNAVirtualCurrency& currency) {
    using EType = ZRDeltaDNAVirtualCurrency::EType;
    // Just the type is replaced. The currency's own name still goes out beside it, so a valour
    // amount can be told from other GRIND ones.
    return EnumName(currency.CurrencyType == EType::VALOUR ? EType::GRIND : currency.CurrencyType);
}

}  // namespace services_engine

void ZRServicesEngine::InitAndStartSDK() {
    if (!AnalyticsService::Exists()) return;
    if (IsInitialised()) return ZRLog::Write("Analytics initialised twice. Ignored second request.", ZRLogLevel::Error);
    ZRLog::Write("Initialising Main Services!");
    AnalyticsService::Instance().Initialise(services_engine::kEnvironment, [] {
        // Completion alone is not taken for success: collection starts only if the service now
        // says that it is initialised.
        if (!IsInitialised()) return;
        ZRLog::Write("Initialising Analytics and IAPs Services!");
        AnalyticsService::Instance().StartDataCollection();
    });
}

bool ZRServicesEngine::IsInitialised() {
    return AnalyticsService::Exists() && AnalyticsService::Instance().IsInitialised();
}

std::optional<std::string> ZRServicesEngine::GetUserID() {
    if (!IsInitialised()) return std::nullopt;
    // An ID found on the device wins over the service's own, so that a player already known by it
    // keeps the same identity.
    const std::string earlier = Preferences::GetString(services_engine::kEarlierUserIDKey);
    return earlier.empty() ? AnalyticsService::Instance().GetUserID() : earlier;
}

void ZRServicesEngine::UploadNow() {
    if (IsInitialised()) AnalyticsService::Instance().Flush();
}

void ZRServicesEngine::StopWithoutUploading() {
    if (IsInitialised()) AnalyticsService::Instance().StopDataCollection();
}

void ZRServicesEngine::RecordEvent(std::string_view name, const AnalyticsParameters& parameters) {
    if (IsInitialised()) AnalyticsService::Instance().Record(name, parameters);
}

void ZRServicesEngine::RecordEvent_ServerRewardAccepted(std::string_view rewardType, AnalyticsParameters& parameters) {
    // Checked here as well as in RecordEvent, so that the caller's parameters stay as they were
    // when the event is dropped.
    if (!IsInitialised()) return;
    parameters.Add("rewardType", rewardType);
    RecordEvent("serverRewardAccepted", parameters);
}

void ZRServicesEngine::RecordEvent_Transaction(AnalyticsParameters& parameters,
                                               const ZRDeltaDNATransaction& transaction, bool isStorePurchase) {
    if (!IsInitialised()) return;
    // The name and ID are added even when empty, while the transactor and product leave no key
    // behind if they have no text.
    parameters.Add("transactionName", transaction.GetTransactionName());
    parameters.Add("transactionID", transaction.GetTransactionID());
    parameters.AddUnlessEmpty("transactorID", transaction.GetTransactorID());
    parameters.AddUnlessEmpty("productID", transaction.GetProductID());
    // Receipts belong to store purchases alone. In other transactions a receipt held by the record
    // is not passed on.
    if (isStorePurchase) {
        parameters.Add("transactionServer", "GOOGLE");
        parameters.AddUnlessEmpty("transactionReceipt", transaction.GetTransactionReceipt());
        parameters.AddUnlessEmpty("transactionReceiptSignature", transaction.GetTransactionReceiptSignature());
    }
    parameters.Add("transactionType", transaction.GetTransactionType());
    AddTransactionProducts(parameters, transaction);
    RecordEvent("transaction", parameters);
}

void ZRServicesEngine::AddTransactionProducts(AnalyticsParameters& parameters,
                                              const ZRDeltaDNATransaction& transaction) {
    // A side without a value adds no key. One that is present but holds no products still adds its
    // key, with an empty record.
    if (const auto& received = transaction.GetProductsReceived())
        parameters.Add("productsReceived", CreateProductBuilder(*received));
    if (const auto& spent = transaction.GetProductsSpent())
        parameters.Add("productsSpent", CreateProductBuilder(*spent));
}

void ZRServicesEngine::AddReward(AnalyticsParameters& parameters, const ZRDeltaDNAReward& reward) {
    // The reward becomes a record of its own under one key, so its name and products do not mix
    // with the event's other parameters.
    AnalyticsParameters nested;
    nested.Add("rewardProducts", CreateProductBuilder(reward.GetRewardProducts()));
    nested.Add("rewardName", reward.GetRewardName());
    parameters.Add("reward", std::move(nested));
}

AnalyticsParameters ZRServicesEngine::CreateProductBuilder(const ZRDeltaDNAProducts& products) {
    JsonValue::List items, currencies;
    for (const ZRDeltaDNAItem& item : products.GetItems()) {
        AnalyticsParameters line;
        line.Add("itemName", item.ItemName);
        line.Add("itemType", item.ItemType);
        line.Add("itemAmount", item.ItemAmount);
        // ToValue is called on a moved-from line, which is why the loop makes a new one for the
        // next item.
        items.push_back(std::move(line).ToValue());
    }
    for (const ZRDeltaDNAVirtualCurrency& currency : products.GetVirtualCurrencies()) {
        AnalyticsParameters line;
        line.Add("virtualCurrencyName", currency.CurrencyName);
        line.Add("virtualCurrencyType", services_engine::CurrencyTypeOf(currency));
        line.Add("virtualCurrencyAmount", currency.CurrencyAmount);
        currencies.push_back(std::move(line).ToValue());
    }
    AnalyticsParameters record;
    // Empty lists are left out altogether, so products without items have no "items" key instead
    // of an empty list.
    if (!items.empty()) record.Add("items", std::move(items));
    if (!currencies.empty()) record.Add("virtualCurrencies", std::move(currencies));
    if (const auto& money = products.GetRealCurrency()) {
        AnalyticsParameters line;
        line.Add("realCurrencyType", money->CurrencyType);
        line.Add("realCurrencyAmount", money->CurrencyAmount);
        record.Add("realCurrency", std::move(line));
    }
    return record;
}
