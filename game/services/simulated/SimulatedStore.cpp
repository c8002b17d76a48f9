#include "game/services/simulated/SimulatedStore.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <utility>

#include "engine/core/Files.h"
#include "engine/core/Strings.h"
#include "game/foundation/runtime/ZRInternet.h"
#include "game/foundation/save/ZRFile.h"
#include "game/foundation/text/GameText.h"
#include "game/services/purchases/AS_IAPItem.h"
#include "game/services/purchases/ZRIAPs.h"
#include "game/services/simulated/SimulatedPage.h"
#include "game/services/simulated/SimulatedStorePrices.h"

namespace simulated_store {

constexpr std::string_view kFileName = "simulated-store.txt";
constexpr std::string_view kAsk = "ask", kSucceed = "succeed", kCancel = "cancel", kPayLater = "pay-later",
                           kPay = "pay", kFailThenSucceed = "fail-then-succeed", kUnreachable = "unreachable",
                           kEndPass = "end-pass";
constexpr float kSecondThoughts = 0.2f;  // seconds from a failure to the success after all
constexpr float kRetry = 1;              // seconds
constexpr TimeSpan kSubscription = TimeSpan::FromDays(30);

// After the ways in which the player or the store may decide come the reasons to fail, by their names.
std::vector<std::string> Outcomes() {
    std::vector<std::string> outcomes{std::string(kAsk),      std::string(kSucceed),    std::string(kCancel),
                                      std::string(kPayLater), std::string(kPay),        std::string(kFailThenSucceed),
                                      std::string(kEndPass),  std::string(kUnreachable)};
    for (StoreService::PurchaseFailure reason : EnumValues<StoreService::PurchaseFailure>())
        outcomes.emplace_back(EnumName(reason));
    return outcomes;
}

// What the store says of a receipt's age and of the product it is for.
std::string Receipt(std::string_view productID, DateTime bought) {
    return fmt::format("{} {}", productID, bought.ToString());
}

std::string TitleOf(const AS_IAPItem& pack, const SimulatedStorePrices::Price& listed) {
    if (!listed.Title.empty()) return GameText::Get(listed.Title);
    if (pack.HardCurrency > 0) return GameText::Format("STR_STORE_GOLD", pack.HardCurrency);
    if (pack.SoftCurrency > 0) return GameText::Format("STR_STORE_ORE", pack.SoftCurrency);
    return GameText::Format("STR_STORE_MEDALS", pack.ValorCurrency);
}

double PriceAt(const AS_IAPItem& pack, const SimulatedStorePrices::Price& listed, std::string_view productID) {
    constexpr double kShares[] = {1, 0.75, 0.5, 0.25};  // by sale level
    for (ZRIAPItem::SaleLevels level : pack.GetAllSaleVariants()) {
        if (level == ZRIAPItem::SaleLevels::None || pack.ProductIDForSaleLevel(level) != productID) continue;
        const double tenCents = std::round(listed.Cents * kShares[static_cast<size_t>(level)] / 10);
        return (tenCents * 10 - 1) / 100;  // prices end in a nine
    }
    return listed.Cents / 100.0;
}

}  // namespace simulated_store

SimulatedStore::SimulatedStore() : SimulatedService("store", simulated_store::Outcomes()) { Read(); }

// Reaching it

void SimulatedStore::Initialise(std::vector<ProductDefinition> products, Listener& listener) {
    m_definitions = std::move(products);
    m_listener = &listener;
    AnswerLater([this] { Reach(); });
}

void SimulatedStore::Reach() {
    if (!m_listener) return;
    if (!IsReachable()) {
        if (!std::exchange(m_hasReportedFailure, true))
            m_listener->OnInitialiseFailed(InitialiseFailure::PurchasingUnavailable, "");
        return AnswerAfter(simulated_store::kRetry, [this] { Reach(); });
    }
    ListProducts();
    m_listener->OnInitialised();
    HandOverPaid();
}

bool SimulatedStore::IsReachable() const {
    return ZRInternet::IsConnected() && !ShallBe(simulated_store::kUnreachable);
}

void SimulatedStore::FetchProducts(std::function<void()> done) {
    AnswerLater([this, done = std::move(done)] {
        m_products.clear();
        m_language.clear();
        if (IsReachable()) ListProducts();
        done();
    });
}

void SimulatedStore::ListProducts() const {
    m_language = ZRLanguages::GetCurrentLanguageID();
    m_products.clear();
    for (const ProductDefinition& definition : m_definitions) m_products.push_back(Describe(definition));
    std::ranges::sort(m_products, {}, &StoreProduct::id);
}

StoreProduct SimulatedStore::Describe(const ProductDefinition& definition) const {
    StoreProduct product{.id = definition.id, .type = definition.type, .currencyCode = "EUR"};
    const auto* pack = dynamic_cast<const AS_IAPItem*>(ZRIAPs::GetInstance().GetItem(definition.id));
    const auto* listed = pack ? SimulatedStorePrices::Find(pack->GetUnSuffixedStoreID()) : nullptr;
    if (listed) {
        product.title = simulated_store::TitleOf(*pack, *listed);
        product.description = pack->Description.empty() ? product.title : GameText::Get(pack->Description);
        product.price = simulated_store::PriceAt(*pack, *listed, definition.id);
        product.priceText = Culture::ToString(product.price, "c" + product.currencyCode);
    }
    product.canBeBought = listed != nullptr;
    for (const Record& record : m_records) {
        if (record.productID != product.id || record.stage == Stage::Unpaid) continue;
        product.transactionID = record.transaction;
        product.receipt = simulated_store::Receipt(record.productID, record.bought);
    }
    return product;
}

std::span<const StoreProduct> SimulatedStore::GetProducts() const {
    if (!m_language.empty() && m_language != ZRLanguages::GetCurrentLanguageID()) ListProducts();
    return m_products;
}

const StoreProduct* SimulatedStore::FindProduct(std::string_view id) const {
    const std::span<const StoreProduct> products = GetProducts();
    const auto found = std::ranges::lower_bound(products, id, {}, &StoreProduct::id);
    return found != products.end() && found->id == id ? &*found : nullptr;
}

// Buying

bool SimulatedStore::IsOwned(const Record& record) const {
    const StoreProduct* product = FindProduct(record.productID);
    if (!product || record.stage == Stage::Unpaid) return false;
    switch (product->type) {
    case StoreProductType::Consumable: return false;
    case StoreProductType::NonConsumable: return true;
    case StoreProductType::Subscription: break;
    }
    return DateTime::UtcNow() < record.bought + simulated_store::kSubscription;
}

void SimulatedStore::Purchase(std::string_view productID) {
    using namespace simulated_store;
    AnswerLater([this, id = std::string(productID)] {
        const StoreProduct* product = FindProduct(id);
        if (!product || !product->canBeBought) return Fail(id, PurchaseFailure::ProductUnavailable);
        const auto same = [&](const Record& record) { return record.productID == id; };
        const auto earlier = std::ranges::find_if(m_records.rbegin(), m_records.rend(), same);
        if (earlier != m_records.rend() && IsOwned(*earlier)) return Fail(id, PurchaseFailure::DuplicateTransaction);
        if (m_isAsking || (earlier != m_records.rend() && earlier->stage == Stage::Unpaid))
            return Fail(id, PurchaseFailure::ExistingPurchasePending);
        for (PurchaseFailure reason : EnumValues<PurchaseFailure>())
            if (ShallBe(EnumName(reason))) return Fail(id, reason);
        if (ShallBe(kCancel)) return Fail(id, PurchaseFailure::UserCancelled);
        if (ShallBe(kUnreachable)) return Fail(id, PurchaseFailure::PurchasingUnavailable);
        if (ShallBe(kFailThenSucceed)) {
            Fail(id, PurchaseFailure::PaymentDeclined);
            return AnswerAfter(kSecondThoughts, [this, id] { Buy(id, Stage::Paid); });
        }
        if (ShallBe(kPayLater)) {
            Buy(id, Stage::Unpaid);
            return Fail(id, PurchaseFailure::ExistingPurchasePending);
        }
        if (ShallBe(kAsk)) return Ask(id);
        Buy(id, Stage::Paid);
    });
}

void SimulatedStore::Ask(const std::string& productID) {
    const StoreProduct& product = *FindProduct(productID);
    const auto answer = [this](auto act) {
        return [this, act] {
            AnswerLater([this, act] {
                m_isAsking = false;
                act();
            });
        };
    };
    m_isAsking = true;
    SimulatedPage::Open({.title = GameText::Get("STR_SCREEN_SHOP"),
                         .message = fmt::format("{}\n{}", product.title, product.priceText),
                         .notice = GameText::Get("STR_SIMULATED_STORE"),
                         .main = {GameText::Get("STR_BUY"), answer([=, this] { Buy(productID, Stage::Paid); })},
                         .back = {GameText::Get("STR_CANCEL"),
                                  answer([=, this] { Fail(productID, PurchaseFailure::UserCancelled); })}});
}

void SimulatedStore::Fail(const std::string& productID, PurchaseFailure reason) {
    const StoreProduct* product = FindProduct(productID);
    if (m_listener) m_listener->OnPurchaseFailed(product ? *product : StoreProduct{.id = productID}, reason);
}

void SimulatedStore::Buy(const std::string& productID, Stage stage) {
    const DateTime now = DateTime::UtcNow();
    m_records.push_back({fmt::format("{}-{}", now.Ticks(), ++m_purchaseCount), productID, now, stage});
    Write();  // from here on it arrives, whatever happens to the game
    if (stage == Stage::Paid) HandOverPaid();
}

bool SimulatedStore::HandOver(const Record& record) {
    ListProducts();  // with the receipt
    const StoreProduct* listed = FindProduct(record.productID);
    if (!listed || !m_listener) return false;
    StoreProduct product = *listed;
    product.transactionID = record.transaction;
    product.receipt = simulated_store::Receipt(record.productID, record.bought);
    return m_listener->ProcessPurchase(product) == Processing::Complete;
}

void SimulatedStore::HandOverPaid() {
    bool isLeft = false, hasChanged = false;
    for (Record& record : m_records) {
        if (record.stage != Stage::Paid) continue;
        const bool arrived = HandOver(record);
        if (arrived) record.stage = Stage::HandedOver;
        hasChanged |= arrived;
        isLeft |= !arrived;
    }
    hasChanged |=
        0 < std::erase_if(m_records, [this](const Record& record) {
            const StoreProduct* product = FindProduct(record.productID);
            return record.stage == Stage::HandedOver && product && product->type == StoreProductType::Consumable;
        });
    if (hasChanged) Write();
    if (isLeft) AnswerAfter(simulated_store::kRetry, [this] { HandOverPaid(); });
}

void SimulatedStore::RestoreTransactions(std::function<void(bool succeeded)> done) {
    AnswerLater([this, done = std::move(done)] {
        if (!IsReachable()) return done(false);
        for (const Record& record : m_records)
            if (record.stage != Stage::Paid && IsOwned(record)) HandOver(record);
        done(true);
    });
}

// Subscriptions

StoreSubscription SimulatedStore::ReadSubscription(const StoreProduct& product) const {
    using enum StoreSubscription::Answer;
    const auto latest =
        std::ranges::find(m_records.rbegin(), m_records.rend(), product.transactionID, &Record::transaction);
    if (latest == m_records.rend()) return {.isSubscribed = False, .isExpired = True, .isCancelled = False};
    const DateTime expires = latest->bought + simulated_store::kSubscription;
    const bool isCancelled = latest->stage == Stage::Cancelled;
    return {.isSubscribed = isCancelled ? False : True,
            .isExpired = DateTime::UtcNow() >= expires ? True : False,
            .isCancelled = isCancelled ? True : False,
            .expires = expires};
}

void SimulatedStore::OnOrdered() {
    if (ShallBe(simulated_store::kPay)) {
        for (Record& record : m_records)
            if (record.stage == Stage::Unpaid) record.stage = Stage::Paid;
        Write();
        AnswerLater([this] { HandOverPaid(); });
    }
    if (ShallBe(simulated_store::kEndPass)) {
        for (Record& record : m_records) {
            const StoreProduct* product = FindProduct(record.productID);
            if (product && product->type == StoreProductType::Subscription) record.stage = Stage::Cancelled;
        }
        Write();
    }
}

// The file begins with the number of purchases so far, and has a line for each that is not used up.

void SimulatedStore::Read() {
    const std::string text = Files::Read(ZRFile::GetSavePath(simulated_store::kFileName)).value_or("");
    std::from_chars(text.data(), text.data() + text.size(), m_purchaseCount);
    for (std::string_view line : Strings::Words(text, "\n")) {
        const std::vector<std::string_view> words = Strings::Words(line);
        const auto stage = words.size() == 4 ? EnumFromName<Stage>(words[3]) : std::nullopt;
        int64_t ticks = 0;
        if (!stage || std::from_chars(words[2].data(), words[2].data() + words[2].size(), ticks).ec != std::errc())
            continue;
        m_records.push_back({std::string(words[0]), std::string(words[1]), DateTime::FromTicks(ticks), *stage});
    }
}

void SimulatedStore::Write() const {
    std::string text = fmt::format("{}\n", m_purchaseCount);
    for (const Record& record : m_records)
        text += fmt::format("{} {} {} {}\n", record.transaction, record.productID, record.bought.Ticks(),
                            EnumName(record.stage));
    Files::Replace(ZRFile::GetSavePath(simulated_store::kFileName), text);
}
