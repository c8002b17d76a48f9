#include "game/services/purchases/ZRIAPItem.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "engine/core/LetterCase.h"
#include "engine/core/Strings.h"
#include "engine/data/Fields.h"
#include "game/foundation/data/Invariant.h"
#include "game/foundation/save/ZRKeyValueStore.h"
#include "game/foundation/text/GameText.h"
#include "game/online/facade/BackEndTime.h"
#include "game/services/purchases/ZRIAPs.h"
#include "game/services/purchases/ZRStoreManager.h"

namespace iap_item {

constexpr int kOddlyPrecise = 5;         // a saving of 41 % is shown as 40 %
constexpr double kRoundingSlack = 1e-4;  // per cent: 4.00 for 5.00 is 20 % off, not 19

void RemoveAll(std::string& text, std::string_view part) {
    for (size_t at = text.find(part); at != std::string::npos; at = text.find(part, at)) text.erase(at, part.size());
}

const ZRStoreManager& Store() { return ZRStoreManager::GetInstance(); }

}  // namespace iap_item

void ZRIAPItem::Describe(Fields<ZRIAPItem>& f) {
    FIELD(StoreID).AsElement();
    FIELD(Supersedes).AsElement();
    FIELD(SaleVariants).AsElement();
    FIELD(Consumable).AsElement();
    FIELD(Subscription).AsElement();
    FIELD(UnlockedAtFirstPlay).AsElement();
    FIELD(UnlockedByGame).AsElement();
    FIELD(Expires).AsElement();
    FIELD(InGamePurchase).AsElement();
    FIELD(ExpiryDuration).AsElement();
    f.Field("InGameCurCost", &ZRIAPItem::InGameCurrencyCost).AsElement();
}

void ZRIAPItem::Init() {
    if (Expires && UnlockedAtFirstPlay) StartExpiryClock();
    SetUpSaleVariants();
    ClearSale();
    Supersedes = ZRIAPs::GetInstance().ConvertStoreIDToRawID(Supersedes);
}

void ZRIAPItem::StartExpiryClock() { ExpiryTime = BackEndTime::GetCurrentSyncedUTCTime().AddHours(ExpiryDuration); }

void ZRIAPItem::SetUpSaleVariants() {
    m_rawStoreConnectID = StoreID;
    m_saleVariants.clear();
    m_salesAvailable = false;
    if (Expires && !SaleVariants.empty()) return;  // the offer itself is the sale
    for (std::string_view name : Strings::Split(SaleVariants, ','))
        if (const auto level = EnumFromName<SaleLevels>(name)) m_saleVariants.push_back(*level);
    m_salesAvailable = !m_saleVariants.empty() || m_rawStoreConnectID.ends_with(c_noSaleSuffix);
    if (m_salesAvailable) iap_item::RemoveAll(m_rawStoreConnectID, c_noSaleSuffix);
}

// Ids

std::string ZRIAPItem::ProductIDForSaleLevel(SaleLevels level) const {
    if (!m_salesAvailable) return m_rawStoreConnectID;
    if (level == SaleLevels::None) return m_rawStoreConnectID + std::string(c_noSaleSuffix);
    return fmt::format("{}_{}", m_rawStoreConnectID, LowerCase(EnumName(level)));
}

std::vector<ZRIAPItem::SaleLevels> ZRIAPItem::GetAllSaleVariants() const {
    std::vector<SaleLevels> levels{SaleLevels::None};
    levels.insert(levels.end(), m_saleVariants.begin(), m_saleVariants.end());
    return levels;
}

std::vector<std::string> ZRIAPItem::GetAllStoreIDVariants() const {
    if (!m_salesAvailable) return {m_rawStoreConnectID};
    std::vector<std::string> ids;
    for (SaleLevels level : GetAllSaleVariants()) ids.push_back(ProductIDForSaleLevel(level));
    return ids;
}

bool ZRIAPItem::CheckSaleLevel(SaleLevels level) const { return std::ranges::count(m_saleVariants, level) > 0; }

// Offered, bought, over

bool ZRIAPItem::HasBeenPurchased() const {
    if (PreviouslyPurchased) return true;
    const ZRIAPItem* earlier = Supersedes.empty() ? nullptr : ZRIAPs::GetInstance().GetItem(Supersedes, true);
    return earlier && earlier != this && earlier->PreviouslyPurchased;
}

void ZRIAPItem::Unlock() {
    if (!IsLocked() || !CouldBePurchased()) return;
    LockedByGame = false;
    if (Expires) StartExpiryClock();
}

bool ZRIAPItem::HasJustExpired() { return std::exchange(JustExpired, false); }

void ZRIAPItem::CheckAndExpireIfNecessary() {
    if (Expired || ExpiryTime > BackEndTime::GetCurrentSyncedUTCTime()) return;
    Expired = JustExpired = true;
    UnlockExpiredEquivalentItem();
}

bool ZRIAPItem::HasTitle() const {
    const StoreProduct* product = iap_item::Store().FindProduct(m_storeConnectID);
    return product && !product->title.empty();
}

bool ZRIAPItem::IsAvailable() const { return !IsLocked() && !HasExpired() && CouldBePurchased() && HasTitle(); }

void ZRIAPItem::AwardIAPContent(bool isRestore) {
    // A payment can come late, when the product that this one replaces has been bought as well. It counts all the same.
    if (PreviouslyPurchased && !Consumable) return;
    PreviouslyPurchased = true;
    PurchasedOrRestored(isRestore);
}

// What the store says

std::string ZRIAPItem::GetProductTitle() const { return iap_item::Store().GetProductTitle(m_storeConnectID); }
std::string ZRIAPItem::GetProductTitle(SaleLevels) const { return iap_item::Store().GetProductTitle(m_storeConnectID); }

std::string ZRIAPItem::GetProductDescription() const { return GetProductDescription(m_currentSaleLevel); }
std::string ZRIAPItem::GetProductDescription(SaleLevels level) const {
    return iap_item::Store().GetProductDescription(ProductIDForSaleLevel(level));
}

std::string ZRIAPItem::GetProductPriceStr() const { return GetProductPriceStr(m_currentSaleLevel); }
std::string ZRIAPItem::GetProductPriceStr(SaleLevels level) const {
    return iap_item::Store().GetProductPrice(ProductIDForSaleLevel(level));
}

std::string ZRIAPItem::GetProductFormattedPrice() const { return GetProductFormattedPrice(m_currentSaleLevel); }
std::string ZRIAPItem::GetProductFormattedPrice_NoSale() const { return GetProductFormattedPrice(SaleLevels::None); }
std::string ZRIAPItem::GetProductFormattedPrice(SaleLevels level) const {
    return iap_item::Store().GetProductFormattedPrice(ProductIDForSaleLevel(level));
}

float ZRIAPItem::GetProductPrice() const { return GetProductPrice(m_currentSaleLevel); }
float ZRIAPItem::GetProductPrice(SaleLevels level) const {
    if (InGamePurchase) return static_cast<float>(InGameCurrencyCost);
    const float price = iap_item::Store().GetProductPriceNum(ProductIDForSaleLevel(level));
    return price < 0 ? ZRStoreManager::kUnknownPrice : price;
}

std::string ZRIAPItem::GetCurrencyCode() const { return iap_item::Store().GetProductCurrencyCode(m_storeConnectID); }
std::string ZRIAPItem::GetCurrencySymbol() const {
    return iap_item::Store().GetProductCurrencySymbol(m_storeConnectID);
}

// Sales

void ZRIAPItem::SetSaleLevel(SaleLevels level, DateTime saleEndTime) {
    m_currentSaleLevel = level;
    m_saleEndTime = saleEndTime;
    m_storeConnectID = ProductIDForSaleLevel(level);
}

void ZRIAPItem::ClearSale() { SetSaleLevel(SaleLevels::None, DateTime::MinValue()); }

void ZRIAPItem::SetSaleTypeOrClosest(SaleLevels desired, DateTime saleEndTime) {
    if (InGamePurchase) return;
    if (BackEndTime::GetCurrentSyncedUTCTime() >= saleEndTime) return ClearSale();
    SaleLevels closest = SaleLevels::None;
    for (SaleLevels level : m_saleVariants)
        if (level <= desired) closest = std::max(closest, level);
    SetSaleLevel(closest, saleEndTime);
}

bool ZRIAPItem::IsCurrentlyOnSale(std::string& priceWithoutSale, std::string& price, std::string& saving) const {
    priceWithoutSale = GetProductFormattedPrice_NoSale();
    price = GetProductFormattedPrice(m_currentSaleLevel);
    saving = GameText::Format("STR_SHOP_PERCENTAGE_OFFSAVE", GetSalePercentOff());
    return IsCurrentlyOnSale();
}

bool ZRIAPItem::IsCurrentlyOnSale(std::string& priceWithoutSale, std::string& price, std::string& saving,
                                  DateTime& saleEndTime) const {
    saleEndTime = m_saleEndTime;
    return IsCurrentlyOnSale(priceWithoutSale, price, saving);
}

int ZRIAPItem::GetSalePercentOff() const {
    const StoreProduct* atFullPrice = iap_item::Store().FindProduct(ProductIDForSaleLevel(SaleLevels::None));
    const StoreProduct* now = iap_item::Store().FindProduct(m_storeConnectID);
    if (!atFullPrice || !now || atFullPrice->price <= 0) return 0;
    const double saving = (1 - now->price / atFullPrice->price) * 100;
    const int percent = static_cast<int>(std::floor(saving + iap_item::kRoundingSlack));
    return percent % iap_item::kOddlyPrecise == 1 ? percent - 1 : percent;
}

// The saved game

std::string ZRIAPItem::SaveKey(std::string_view name) const {
    return fmt::format("IAP.{}{}", m_rawStoreConnectID, name);
}

void ZRIAPItem::LoadIAPData(const ZRKeyValueStore& store) {
    ClearSale();  // whatever the game before this one had
    PreviouslyPurchased = store.GetBool(SaveKey(".PreviouslyPurchased"));
    LockedByGame = store.GetBool(SaveKey("LockedByGame"), true);  // saved games know this key without a dot
    JustExpired = false;
    Expired = Expires && store.GetBool(SaveKey(".Expired"));
    if (Expires && !Expired && !IsLocked() && CouldBePurchased()) {
        const std::string ticks = store.GetString(SaveKey(".ExpiryTime"));
        ExpiryTime = DateTime::FromTicks(Invariant::ParseLong(ticks).value_or(0));
        if (ticks.empty() && UnlockedAtFirstPlay) StartExpiryClock();  // a new player's
        if (IsAvailable()) CheckAndExpireIfNecessary();
        ExpiryTime = std::min(ExpiryTime, BackEndTime::GetCurrentSyncedUTCTime().AddHours(ExpiryDuration));
    }
    Load(store);
}

void ZRIAPItem::SaveIAPData(ZRKeyValueStore& store) const {
    store.SetBool(SaveKey(".PreviouslyPurchased"), PreviouslyPurchased);
    store.SetBool(SaveKey("LockedByGame"), LockedByGame);
    store.SetBool(SaveKey(".Expired"), Expired);
    store.SetString(SaveKey(".ExpiryTime"), fmt::to_string(ExpiryTime.Ticks()));
    Save(store);
}
