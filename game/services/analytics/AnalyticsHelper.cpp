/*
 * Turns rewards, inventory items, currencies, consumables and store packs into the product lists
 * and transactions that analytics events carry. Builders for single things give one line, or an
 * empty optional when the thing has no analytics name, and the list builders gather such lines
 * into a ZRDeltaDNAProducts. The transaction builders then pair what was spent with what was
 * received. Most of them end in analytics_helper::Create, which asks for a new ID, while store
 * packs keep the ID and receipt of their last transaction. Nothing is remembered between calls.
 */
#include "game/services/analytics/AnalyticsHelper.h"

#include <fmt/format.h>
#include <algorithm>
#include <cmath>

#include "game/gamedata/records/UnlockDefs.h"
#include "game/gamedata/rewards/RewardDefCustomisation.h"
#include "game/gamedata/rewards/RewardDefItem.h"
#include "game/gamedata/rewards/RewardKinds.h"
#include "game/items/InventoryItem.h"
#include "game/services/analytics/Analytics.h"
#include "game/services/purchases/AS_IAPItem.h"

namespace analytics_helper {

using Products = ZRDeltaDNAProducts;
using Transaction = ZRDeltaDNATransaction;
using ETransactionType = Transaction::ETransactionType;

Products Currency(ECurrencyType type, int amount) {
    Products products;
    // A type without a currency line, such as Count, passes an empty optional on to
    // AddVirtualCurrency, which therefore has to accept one.
    products.AddVirtualCurrency(AnalyticsHelper::CreateVirtualCurrency(type, amount));
    return products;
}

// A line of zero soft currency stands for the side of a transaction on which nothing changes
// hands, so that side still has a line and is not an empty list.
Products NoOre() { return Currency(ECurrencyType::Soft, 0); }

// Asks for a new ID on each call, so build a transaction once per real event: building it twice
// makes two. The texts are copied into strings because the transaction may outlive the caller's
// views. The receipt fields are not set here.
Transaction Create(ETransactionType type, std::string_view name, std::string_view productID,
                   std::string_view transactorID, Products spent, Products received) {
    return Transaction({.name = std::string(name),
                        .id = Analytics::GenerateID(),
                        .productID = std::string(productID),
                        .transactorID = std::string(transactorID),
                        .type = type,
                        .spent = std::move(spent),
                        .received = std::move(received)});
}

}  // namespace analytics_helper

// Single things

std::optional<ZRDeltaDNAVirtualCurrency> AnalyticsHelper::CreateVirtualCurrency(ECurrencyType type, int amount) {
    using EType = ZRDeltaDNAVirtualCurrency::EType;
    // There is no default case, so a compiler can warn when a new currency is not handled. Count,
    // and any value outside the enum, falls through to the empty result.
    switch (type) {
    case ECurrencyType::Soft: return {{"Soft Currency", EType::GRIND, amount}};
    case ECurrencyType::Hard: return {{"Hard Currency", EType::PREMIUM_GRIND, amount}};
    case ECurrencyType::ValourMedal: return {{"Valour Medal Currency", EType::VALOUR, amount}};
    case ECurrencyType::Count: break;
    }
    return std::nullopt;
}

AnalyticsHelper::Item AnalyticsHelper::CreateConsumableItem(EConsumable consumable, int amount) {
    // All consumables share the item type "Consumable" and differ only in name and amount: BoostXP
    // with amount 3 becomes "Boost XP", "Consumable", 3. The names are stored data, so renaming
    // one starts a new series.
    const auto item = [&](const char* name) { return ZRDeltaDNAItem{name, "Consumable", amount}; };
    switch (consumable) {
    case EConsumable::Revive: return item("Revives");
    case EConsumable::BoostXP: return item("Boost XP");
    case EConsumable::BoostLoot: return item("Boost Loot");
    case EConsumable::BoostCurrency: return item("Boost Currency");
    case EConsumable::BoostKnight: return item("Boost Knight");
    // These three values name no particular consumable, so no line is made for them.
    case EConsumable::Count:
    case EConsumable::Random:
    case EConsumable::Invalid: break;
    }
    return std::nullopt;
}

// Writes the subtype followed by the quality in brackets. Both CreateInventoryItem overloads use
// it, so an item offered as a reward and the same item once owned get the same name.
std::string AnalyticsHelper::CreateInventoryItemName(ItemSubType subType, ItemQuality quality) {
    return fmt::format("{} ({})", EnumName(subType), EnumName(quality));
}

AnalyticsHelper::Item AnalyticsHelper::CreateInventoryItem(const ItemPtr& item) {
    // A null item gives no line, and this test must stay ahead of the calls through the pointer.
    if (!item) return std::nullopt;
    return ZRDeltaDNAItem{CreateInventoryItemName(item->GetSubType(), item->GetQuality()),
                          std::string(EnumName(item->GetSubType())), 1};
}

AnalyticsHelper::Item AnalyticsHelper::CreateInventoryItem(const RewardInstanceDataItem& reward) {
    return ZRDeltaDNAItem{CreateInventoryItemName(reward.m_subType, reward.m_quality),
                          std::string(EnumName(reward.m_subType)), 1};
}

std::string_view AnalyticsHelper::CreateCustomisationItemType(std::string_view unlockID) {
    constexpr std::string_view kCosmetics[] = {"color", "emblem", "livery", "pattern"};
    // A plain, case-sensitive search anywhere in the ID: "red_color_2" contains "color" and is
    // "Cosmetics", while "Color_2" matches nothing and is "unlock". The result views a literal, so
    // it does not depend on the ID staying alive.
    const auto isNamed = [&](std::string_view word) { return unlockID.find(word) != unlockID.npos; };
    return std::ranges::any_of(kCosmetics, isNamed) ? "Cosmetics" : "unlock";
}

AnalyticsHelper::Item AnalyticsHelper::CreateCustomisationItem(std::string_view unlockID) {
    return ZRDeltaDNAItem{std::string(unlockID), std::string(CreateCustomisationItemType(unlockID)), 1};
}

AnalyticsHelper::Item AnalyticsHelper::CreateCustomisationItem(const RewardInstanceDataCustomisation& reward) {
    return CreateCustomisationItem(reward.m_unlockID);
}

AnalyticsHelper::Item AnalyticsHelper::CreateCustomisationItem(const UnlockDef& unlock) {
    return CreateCustomisationItem(unlock.m_unlockId);
}

AnalyticsHelper::Item AnalyticsHelper::CreateTokenItem(const RewardInstanceDataCollectableToken& reward) {
    // The name is the same for all tokens; the token's kind goes into the item type, and the
    // amount is the reward's own count.
    return ZRDeltaDNAItem{"CollectableToken", std::string(EnumName(reward.m_tokenType)), reward.m_count};
}

// Lists of them

ZRDeltaDNAProducts AnalyticsHelper::CreateProducts(const RewardList& rewards, const RewardPtr& awardedToken) {
    Products products;
    for (const RewardPtr& reward : rewards) {
        // A null reward leaves data null, and since dynamic_cast of a null pointer gives null,
        // every branch below fails and the reward is skipped without a special case.
        const RewardInstanceData* data = reward ? reward->GetInstanceData() : nullptr;
        // The first kind that matches decides the line. A kind with no branch is left out
        // silently, so a new reward kind needs a branch here to appear in analytics.
        if (auto* item = dynamic_cast<const RewardInstanceDataItem*>(data))
            products.AddItem(CreateInventoryItem(*item));
        else if (auto* unlock = dynamic_cast<const RewardInstanceDataCustomisation*>(data))
            products.AddItem(CreateCustomisationItem(*unlock));
        else if (auto* currency = dynamic_cast<const RewardInstanceDataCurrency*>(data))
            products.AddVirtualCurrency(CreateVirtualCurrency(currency->m_curType, currency->m_count));
        else if (auto* consumable = dynamic_cast<const RewardInstanceDataConsumable*>(data))
            products.AddItem(CreateConsumableItem(consumable->m_consumable, consumable->m_count));
        else if (auto* token = dynamic_cast<const RewardInstanceDataCollectableToken*>(data))
            products.AddItem(CreateTokenItem(*token));
    }
    // The extra token comes on top of the list and may be null; a reward of another kind is
    // ignored. A token that is also in rewards would be listed twice.
    if (awardedToken)
        if (auto* token = awardedToken->GetInstanceData<RewardInstanceDataCollectableToken>())
            products.AddItem(CreateTokenItem(*token));
    return products;
}

// Like CreateProducts, but the item type holds the reward's index instead of a category. A reward
// at index 4 that gives two XP boosts becomes "Boost XP", "4", 2. Tokens have no branch here and
// are left out.
ZRDeltaDNAProducts AnalyticsHelper::CreateIndexedProducts(const RewardList& rewards) {
    Products products;
    for (const RewardPtr& reward : rewards) {
        const RewardInstanceData* data = reward ? reward->GetInstanceData() : nullptr;
        Item line;
        // The cast only tests the kind, since the name comes from the reward definition's ID. Data
        // that is not null also means reward is not null, so using it here is sound.
        if (dynamic_cast<const RewardInstanceDataItem*>(data))
            line = ZRDeltaDNAItem{std::string(reward->GetRewardDef()->GetID()), "", 1};
        else if (auto* unlock = dynamic_cast<const RewardInstanceDataCustomisation*>(data))
            line = CreateCustomisationItem(*unlock);
        else if (auto* currency = dynamic_cast<const RewardInstanceDataCurrency*>(data))
            products.AddVirtualCurrency(CreateVirtualCurrency(currency->m_curType, currency->m_count));
        else if (auto* consumable = dynamic_cast<const RewardInstanceDataConsumable*>(data))
            line = CreateConsumableItem(consumable->m_consumable, consumable->m_count);
        // Currency was already added above and has no index, so its line is still empty here. Null
        // rewards also stop at this point, before the pointer is used for the index.
        if (!line) continue;
        line->ItemType = fmt::to_string(reward->GetRewardIndex());
        products.AddItem(std::move(line));
    }
    return products;
}

ZRDeltaDNAProducts AnalyticsHelper::CreateProducts(const ItemList& items) {
    Products products;
    // Items are not merged: two equal swords give two lines of amount 1. A null entry passes an
    // empty optional to AddItem.
    for (const ItemPtr& item : items) products.AddItem(CreateInventoryItem(item));
    return products;
}

ZRDeltaDNAReward AnalyticsHelper::CreateReward(std::string_view name, ECurrencyType type, int amount) {
    return {std::string(name), analytics_helper::Currency(type, amount)};
}

// Transactions

ZRDeltaDNATransaction AnalyticsHelper::CreatePurchaseTransaction(std::string_view name, std::string_view productID,
                                                                 ECurrencyType type, int amount,
                                                                 std::optional<Products> received) {
    return CreatePurchaseTransaction(name, productID, "", type, amount, std::move(received));
}

ZRDeltaDNATransaction AnalyticsHelper::CreatePurchaseTransaction(std::string_view name, std::string_view productID,
                                                                 std::string_view transactorID, ECurrencyType type,
                                                                 int amount, std::optional<Products> received) {
    using namespace analytics_helper;
    // Only an absent list is replaced by the zero line; a list that is present but empty is kept
    // as it is. The list is moved from, which is fine because the optional is this method's own
    // copy.
    return CreatePurchaseTransaction(name, productID, transactorID, Currency(type, amount),
                                     received ? std::move(*received) : NoOre());
}

ZRDeltaDNATransaction AnalyticsHelper::CreatePurchaseTransaction(std::string_view name, std::string_view productID,
                                                                 std::string_view transactorID, Products spent,
                                                                 Products received) {
    using namespace analytics_helper;
    return Create(ETransactionType::PURCHASE, name, productID, transactorID, std::move(spent), std::move(received));
}

ZRDeltaDNATransaction AnalyticsHelper::CreateSaleTransaction(std::string_view name, std::string_view productID,
                                                             Products spent, ECurrencyType type, int amount) {
    using namespace analytics_helper;
    // A sale is the mirror of a purchase: the goods are on the spent side and the currency is what
    // the player receives.
    return Create(ETransactionType::SALE, name, productID, "", std::move(spent), Currency(type, amount));
}

ZRDeltaDNATransaction AnalyticsHelper::CreateReceiveTransaction(std::string_view name, std::string_view productID,
                                                                std::optional<Products> received) {
    using namespace analytics_helper;
    // Something received for nothing is recorded as a PURCHASE with zero soft currency spent, not
    // as a REWARD. With no list given, both sides are the zero line.
    return CreatePurchaseTransaction(name, productID, "", NoOre(), received ? std::move(*received) : NoOre());
}

ZRDeltaDNATransaction AnalyticsHelper::CreateRewardTransaction(std::string_view name, std::string_view productID,
                                                               std::string_view transactorID, ECurrencyType type,
                                                               int amount) {
    using namespace analytics_helper;
    // The currency is what the player gets, so it goes on the received side, with the zero line as
    // the cost.
    return Create(ETransactionType::REWARD, name, productID, transactorID, NoOre(), Currency(type, amount));
}

ZRDeltaDNATransaction AnalyticsHelper::CreateIAPTransaction(const AS_IAPItem& pack, const ItemList& received,
                                                            bool isRestore) {
    Products contents = CreateProducts(received);
    for (const AS_IAPItem::IAPUnlock& unlock : pack.Unlocks) contents.AddItem(CreateCustomisationItem(unlock.ID));
    const auto addCurrency = [&](ECurrencyType type, int amount) {
        // A pack states an amount for each currency, and those that are zero or less are not part
        // of its contents. A pack with 500 soft and 0 hard gets one currency line, not two.
        if (amount > 0) contents.AddVirtualCurrency(CreateVirtualCurrency(type, amount));
    };
    addCurrency(ECurrencyType::Soft, pack.SoftCurrency);
    addCurrency(ECurrencyType::Hard, pack.HardCurrency);
    addCurrency(ECurrencyType::ValourMedal, pack.ValorCurrency);
    using enum EConsumable;
    // Only these five kinds are looked up, the same ones CreateConsumableItem has names for, so a
    // new consumable must be added in both places.
    for (EConsumable kind : {BoostCurrency, BoostKnight, BoostLoot, BoostXP, Revive})
        if (const int count = pack.GetConsumableCount(kind); count > 0)
            contents.AddItem(CreateConsumableItem(kind, count));

    Products price;
    // The price is either game currency or real money, never both. Game currency is a whole
    // number, so any fraction of the product price is dropped by the cast.
    if (pack.InGamePurchase) {
        price.AddVirtualCurrency(
            CreateVirtualCurrency(pack.InGameCurrencyCostType, static_cast<int>(pack.GetProductPrice())));
    } else {
        const std::string code = pack.GetCurrencyCode();
        // Real prices are sent in hundredths as whole numbers, and the code "CC" is sent as "USD".
        // Rounding matters because 19.99 * 100 can come out just below 1999 in floating point:
        // lround gives 1999, where a plain cast would give 1998.
        price.SetRealCurrency(
            {code == "CC" ? "USD" : code, static_cast<int>(std::lround(pack.GetProductPrice() * 100))});
    }
    using enum ZRDeltaDNATransaction::ETransactionType;
    // Does not go through Create, because the ID and receipt must be those of the pack's last
    // transaction, so these fields have to be filled in before the call. A restore changes only
    // the type; the price and contents are listed as for a purchase.
    return ZRDeltaDNATransaction({.name = pack.GetProductTitle(),
                                  .id = pack.LastTransactionId,
                                  .productID = pack.StoreConnectID(),
                                  .type = isRestore ? RESTORE : PURCHASE,
                                  .spent = std::move(price),
                                  .received = std::move(contents),
                                  .receipt = pack.LastTransactionReceipt,
                                  .receiptSignature = pack.LastTransactionReceiptSignature});
}
