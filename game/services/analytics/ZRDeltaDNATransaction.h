#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/core/EnumNames.h"

// How the analytics service is told what changed hands: the player spends something and receives something.

struct ZRDeltaDNAItem {
    std::string ItemName;
    std::string ItemType;
    int ItemAmount = 0;
};

struct ZRDeltaDNAVirtualCurrency {
    enum class EType { GRIND, PREMIUM, PREMIUM_GRIND, VALOUR };
    friend ENUM_NAMES(EType, GRIND, PREMIUM, PREMIUM_GRIND, VALOUR);

    std::string CurrencyName;
    EType CurrencyType = EType::GRIND;
    int CurrencyAmount = 0;
};

struct ZRDeltaDNARealCurrency {
    std::string CurrencyType;  // the store's code: "EUR"
    int CurrencyAmount = 0;    // hundredths
};

// One side of a transaction, or what a reward holds.
class ZRDeltaDNAProducts {
public:
    using Currency = ZRDeltaDNAVirtualCurrency;

    void AddVirtualCurrency(std::optional<Currency> currency) {  // none adds nothing, as with items
        if (currency) m_virtualCurrencies.push_back(std::move(*currency));
    }
    void AddVirtualCurrency(std::string name, Currency::EType type, int amount) {
        m_virtualCurrencies.push_back({std::move(name), type, amount});
    }
    void AddItem(std::optional<ZRDeltaDNAItem> item) {
        if (item) m_items.push_back(std::move(*item));
    }
    void AddItem(std::string name, std::string type, int amount) {
        m_items.push_back({std::move(name), std::move(type), amount});
    }
    void SetRealCurrency(ZRDeltaDNARealCurrency currency) { m_realCurrency = std::move(currency); }

    const std::vector<Currency>& GetVirtualCurrencies() const { return m_virtualCurrencies; }
    const std::vector<ZRDeltaDNAItem>& GetItems() const { return m_items; }
    const std::optional<ZRDeltaDNARealCurrency>& GetRealCurrency() const { return m_realCurrency; }
    std::string ToString() const;  // for logs

private:
    std::vector<Currency> m_virtualCurrencies;
    std::vector<ZRDeltaDNAItem> m_items;
    std::optional<ZRDeltaDNARealCurrency> m_realCurrency;
};

class ZRDeltaDNAReward {
public:
    ZRDeltaDNAReward(std::string name, ZRDeltaDNAProducts products)
        : m_rewardName(std::move(name)), m_rewardProducts(std::move(products)) {}

    const std::string& GetRewardName() const { return m_rewardName; }
    const ZRDeltaDNAProducts& GetRewardProducts() const { return m_rewardProducts; }

private:
    std::string m_rewardName;
    ZRDeltaDNAProducts m_rewardProducts;
};

class ZRDeltaDNATransaction {
public:
    enum class ETransactionType { PURCHASE, SALE, TRADE, REWARD, RESTORE };
    friend ENUM_NAMES(ETransactionType, PURCHASE, SALE, TRADE, REWARD, RESTORE);
    using Side = std::optional<ZRDeltaDNAProducts>;

    // An empty text is none, and so is a side without products; one that holds none is told as such.
    struct Record {
        std::string name;          // "Scrapping", or a store product's title
        std::string id;            // the store's, or one that Analytics has made
        std::string productID;     // what was bought or affected
        std::string transactorID;  // with whom: a crafting pipeline, a quest
        ETransactionType type = ETransactionType::PURCHASE;
        Side spent;
        Side received;
        std::string receipt;  // the store's
        std::string receiptSignature;
    };

    explicit ZRDeltaDNATransaction(Record record) : m_record(std::move(record)) {}

    const std::string& GetTransactionName() const { return m_record.name; }
    const std::string& GetTransactionID() const { return m_record.id; }
    const std::string& GetProductID() const { return m_record.productID; }
    const std::string& GetTransactorID() const { return m_record.transactorID; }
    ETransactionType GetTransactionType() const { return m_record.type; }
    const Side& GetProductsSpent() const { return m_record.spent; }
    const Side& GetProductsReceived() const { return m_record.received; }
    const std::string& GetTransactionReceipt() const { return m_record.receipt; }
    const std::string& GetTransactionReceiptSignature() const { return m_record.receiptSignature; }

private:
    Record m_record;
};
