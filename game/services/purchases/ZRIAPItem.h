#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/EnumNames.h"
#include "game/foundation/data/DateTime.h"

class ZRKeyValueStore;
template <class T>
class Fields;

// A product of the shop: under which ids the store sells it, and whether it is locked, on offer, on sale or bought.
// It lives for the whole run.
class ZRIAPItem {
public:
    enum class SaleLevels { None, Sale, BigSale, MegaSale };
    friend ENUM_NAMES(SaleLevels, None, Sale, BigSale, MegaSale);

    static constexpr std::string_view c_noSaleSuffix = "_base";

    static void Describe(Fields<ZRIAPItem>& f);
    virtual ~ZRIAPItem() = default;

    void Init();  // once the catalogue is in, and again for each new game

    // A product on sale is sold under another id. The raw id names it whatever its price.
    const std::string& StoreConnectID() const { return m_storeConnectID; }
    const std::string& GetCurrentStoreID() const { return m_storeConnectID; }
    const std::string& GetUnSuffixedStoreID() const { return m_rawStoreConnectID; }
    std::string ProductIDForSaleLevel(SaleLevels level) const;
    std::vector<SaleLevels> GetAllSaleVariants() const;
    std::vector<std::string> GetAllStoreIDVariants() const;
    bool CheckSaleLevel(SaleLevels level) const;
    bool HasSaleVariants() const { return m_salesAvailable; }

    bool HasBeenPurchased() const;  // or the product that this one replaces
    bool CouldBePurchased() const { return Consumable || !HasBeenPurchased(); }
    bool IsLocked() const { return UnlockedByGame && LockedByGame; }
    void Unlock();
    bool HasExpired() const { return Expires && Expired; }
    bool HasJustExpired();  // true once
    DateTime GetExpiryTime() const { return ExpiryTime; }
    void CheckAndExpireIfNecessary();
    virtual bool IsAvailable() const;
    bool IsOnTheStore() const { return HasTitle(); }
    void AwardIAPContent(bool isRestore);

    // What the store says of it, at its present sale level or another. Empty, and 99.99, when the store does not list
    // it.
    virtual void Dump() const {}
    virtual std::string GetProductTitle() const;
    virtual std::string GetProductTitle(SaleLevels level) const;
    virtual std::string GetProductDescription() const;
    virtual std::string GetProductDescription(SaleLevels level) const;
    virtual std::string GetProductPriceStr() const;
    virtual std::string GetProductPriceStr(SaleLevels level) const;
    virtual std::string GetProductFormattedPrice() const;
    virtual std::string GetProductFormattedPrice_NoSale() const;
    virtual std::string GetProductFormattedPrice(SaleLevels level) const;
    virtual float GetProductPrice() const;
    virtual float GetProductPrice(SaleLevels level) const;
    virtual std::string GetCurrencyCode() const;
    virtual std::string GetCurrencySymbol() const;

    // To the level itself, or else the highest below it that the product is sold at.
    void SetSaleTypeOrClosest(SaleLevels desired, DateTime saleEndTime);
    void ClearSale();
    bool IsCurrentlyOnSale() const { return m_currentSaleLevel != SaleLevels::None; }
    bool IsCurrentlyOnSale(std::string& priceWithoutSale, std::string& price, std::string& saving) const;
    bool IsCurrentlyOnSale(std::string& priceWithoutSale, std::string& price, std::string& saving,
                           DateTime& saleEndTime) const;
    int GetSalePercentOff() const;
    DateTime GetSaleEndTime() const { return m_saleEndTime; }

    void LoadIAPData(const ZRKeyValueStore& store);
    void SaveIAPData(ZRKeyValueStore& store) const;
    virtual void UnlockExpiredEquivalentItem() {}

    std::string StoreID;       // as the catalogue has it
    std::string Supersedes;    // the store id of a product that this one replaces
    std::string SaleVariants;  // "Sale,BigSale": the levels at which the store sells it as well
    bool Consumable = false;   // can be bought again and again
    bool Subscription = false;
    bool UnlockedAtFirstPlay = false;  // a timed offer that begins with the game
    bool UnlockedByGame = false;       // locked until then
    bool Expires = false;              // a timed offer
    bool InGamePurchase = false;       // for the game's own currency; the store never hears of it
    int ExpiryDuration = 0;            // hours
    int InGameCurrencyCost = 0;

    bool PreviouslyPurchased = false;
    bool LockedByGame = true;
    bool Expired = false;
    DateTime ExpiryTime;  // UTC
    bool JustExpired = false;
    std::string LastTransactionReceipt, LastTransactionId, LastTransactionReceiptSignature;

protected:
    virtual bool HasTitle() const;
    virtual void PurchasedOrRestored(bool isRestore) = 0;
    virtual void Load(const ZRKeyValueStore& store) = 0;
    virtual void Save(ZRKeyValueStore& store) const = 0;
    std::string SaveKey(std::string_view name) const;

private:
    void SetUpSaleVariants();
    void SetSaleLevel(SaleLevels level, DateTime saleEndTime);
    void StartExpiryClock();

    std::string m_rawStoreConnectID;
    std::string m_storeConnectID;  // at the present sale level
    std::vector<SaleLevels> m_saleVariants;
    bool m_salesAvailable = false;
    SaleLevels m_currentSaleLevel = SaleLevels::None;
    DateTime m_saleEndTime;  // UTC
};
