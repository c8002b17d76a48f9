#pragma once

#include <string>
#include <vector>

#include "game/services/purchases/StoreService.h"
#include "game/services/simulated/SimulatedService.h"

// A store that charges nothing, and says so. Who has bought what lies in a file of its own, as it would lie elsewhere
// with a real one: the game may end at any moment, and everything paid for still arrives.
class SimulatedStore final : public SimulatedService, public StoreService {
public:
    SimulatedStore();

    void Initialise(std::vector<ProductDefinition> products, Listener& listener) override;
    void ForgetListener() override { m_listener = nullptr; }
    std::span<const StoreProduct> GetProducts() const override;
    const StoreProduct* FindProduct(std::string_view id) const override;
    void FetchProducts(std::function<void()> done) override;
    void Purchase(std::string_view productID) override;
    void RestoreTransactions(std::function<void(bool succeeded)> done) override;
    StoreSubscription ReadSubscription(const StoreProduct& product) const override;

private:
    enum class Stage { Unpaid, Paid, HandedOver, Cancelled };  // the last: a subscription that will not go on
    friend ENUM_NAMES(Stage, Unpaid, Paid, HandedOver, Cancelled);
    struct Record {
        std::string transaction;
        std::string productID;
        DateTime bought;  // UTC
        Stage stage = Stage::Paid;
    };

    void Reach();
    bool IsReachable() const;
    void ListProducts() const;
    StoreProduct Describe(const ProductDefinition& definition) const;
    void Ask(const std::string& productID);
    void Buy(const std::string& productID, Stage stage);
    void Fail(const std::string& productID, PurchaseFailure reason);
    bool HandOver(const Record& record);
    void HandOverPaid();
    bool IsOwned(const Record& record) const;
    void OnOrdered() override;
    void Read();
    void Write() const;

    Listener* m_listener = nullptr;
    std::vector<ProductDefinition> m_definitions;
    mutable std::vector<StoreProduct> m_products;  // in the order of their ids
    mutable std::string m_language;                // that they are described in
    std::vector<Record> m_records;
    int m_purchaseCount = 0;
    bool m_hasReportedFailure = false;
    bool m_isAsking = false;
};
