#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "game/gamedata/hub/GameDataEnums.h"
#include "game/gamedata/rewards/RewardInstance.h"
#include "game/items/Forward.h"
#include "game/services/analytics/ZRDeltaDNATransaction.h"

class AS_IAPItem;
class RewardInstanceDataCollectableToken;
class RewardInstanceDataCustomisation;
class RewardInstanceDataItem;
class UnlockDef;

// Puts the game's things into the form in which Analytics records them. What has no such form is none.
class AnalyticsHelper {
public:
    using Item = std::optional<ZRDeltaDNAItem>;
    using Products = ZRDeltaDNAProducts;
    using Transaction = ZRDeltaDNATransaction;

    static std::optional<ZRDeltaDNAVirtualCurrency> CreateVirtualCurrency(ECurrencyType type, int amount);
    static Item CreateConsumableItem(EConsumable consumable, int amount);
    static std::string CreateInventoryItemName(ItemSubType subType, ItemQuality quality);
    static Item CreateInventoryItem(const ItemPtr& item);
    static Item CreateInventoryItem(const RewardInstanceDataItem& reward);
    static std::string_view CreateCustomisationItemType(std::string_view unlockID);
    static Item CreateCustomisationItem(std::string_view unlockID);  // as a purchase pack holds it
    static Item CreateCustomisationItem(const RewardInstanceDataCustomisation& reward);
    static Item CreateCustomisationItem(const UnlockDef& unlock);
    static Item CreateTokenItem(const RewardInstanceDataCollectableToken& reward);

    static Products CreateProducts(const RewardList& rewards, const RewardPtr& awardedToken = {});
    static Products CreateIndexedProducts(const RewardList& rewards);  // each item's type is its place in its set
    static Products CreateProducts(const ItemList& items);
    static ZRDeltaDNAReward CreateReward(std::string_view name, ECurrencyType type, int amount);

    // A side that is left out is no ore at all.
    static Transaction CreatePurchaseTransaction(std::string_view name, std::string_view productID, ECurrencyType type,
                                                 int amount, std::optional<Products> received = {});
    static Transaction CreatePurchaseTransaction(std::string_view name, std::string_view productID,
                                                 std::string_view transactorID, ECurrencyType type, int amount,
                                                 std::optional<Products> received = {});
    static Transaction CreatePurchaseTransaction(std::string_view name, std::string_view productID,
                                                 std::string_view transactorID, Products spent, Products received);
    static Transaction CreateSaleTransaction(std::string_view name, std::string_view productID, Products spent,
                                             ECurrencyType type, int amount);
    static Transaction CreateReceiveTransaction(std::string_view name, std::string_view productID,
                                                std::optional<Products> received = {});
    static Transaction CreateRewardTransaction(std::string_view name, std::string_view productID,
                                               std::string_view transactorID, ECurrencyType type, int amount);
    static Transaction CreateIAPTransaction(const AS_IAPItem& pack, const ItemList& received, bool isRestore);
};
