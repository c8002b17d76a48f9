/*
 * Turns a filter, a level and an end time into a list of shop items, and sets or clears the sale
 * on them. The constructor finds the items at once, so the catalogue should be loaded by then;
 * applying is a separate call. Save writes four values under keys that start with the save id, and
 * TryLoad builds the sale from them again, finding its items afresh.
 */
#include "game/services/purchases/IAPSale.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/core/LetterCase.h"
#include "engine/core/Strings.h"
#include "game/foundation/save/ZRKeyValueStore.h"
#include "game/gamedata/hub/GameData.h"
#include "game/online/facade/BackEndTime.h"
#include "game/services/purchases/AshreaverIAPs.h"

namespace iap_sale {

constexpr std::string_view kItemFilter = "_itemfilter", kSaleType = "_saletype", kThemeRef = "_themeref",
                           kEndDate = "_enddate";
// TryLoad demands all of these and RemoveFromSave strikes them out, so a new key that Save writes
// belongs here too.
constexpr std::string_view kKeys[] = {kItemFilter, kSaleType, kThemeRef, kEndDate};

std::string Key(std::string_view saveID, std::string_view name) { return fmt::format("{}{}", saveID, name); }

}  // namespace iap_sale

// The reference is kept as given, while the theme is found without regard to case. An unknown
// reference gives _unset, yet the sale still counts as themed, since IsThemed looks at the
// reference.
IAPSale::IAPSale(std::string_view saveID, std::string_view itemFilter, ZRIAPItem::SaleLevels level,
                 std::string_view themeRef, DateTime utcEndTime)
    : m_uniqueSaveID(saveID),
      m_itemCode(itemFilter),
      m_saleLevel(level),
      m_themeRef(themeRef),
      m_theme(EnumFromName<ThemedSaleTypes>(LowerCase(themeRef)).value_or(ThemedSaleTypes::_unset)),
      m_utcEndTime(utcEndTime) {
    RefreshSaleItems();
}

void IAPSale::RefreshSaleItems() {
    // Both lists are emptied before the catalogue is looked for, so without one the sale has no
    // items rather than old ones.
    m_saleItems.clear();
    m_saleItems_Available.clear();
    AshreaverIAPs* catalogue = GameData::GetInstance().IAPCollection();
    if (!catalogue) return;
    // Each part is searched for anywhere in the store id, in any case: "ore_large" also finds
    // "pack_ore_large". An item that fits two parts is listed twice.
    for (std::string_view part : Strings::Split(m_itemCode, '/')) {
        const std::string wanted = LowerCase(part);
        for (AS_IAPItem& item : catalogue->IAPList) {
            // Packs paid for with the game's own currency are left out, and so are items that do
            // not pass for this level.
            if (item.InGamePurchase || !item.CheckSaleLevel(m_saleLevel) ||
                LowerCase(item.GetUnSuffixedStoreID()).find(wanted) == std::string::npos)
                continue;
            m_saleItems.push_back(&item);
            if (item.IsAvailable()) m_saleItems_Available.push_back(&item);
        }
    }
}

// Changes the items in the catalogue, not the sale itself, hence const. Items that are not
// available at the moment are included.
void IAPSale::ApplySaleToShopItems() const {
    for (ZRIAPItem* item : m_saleItems) item->SetSaleTypeOrClosest(m_saleLevel, m_utcEndTime);
}

void IAPSale::ClearSaleFromShopItems() const {
    for (ZRIAPItem* item : m_saleItems) item->ClearSale();
}

TimeSpan IAPSale::TimeRemaining() const { return BackEndTime::TimeUntil(m_utcEndTime); }

// Asks the items for what is set on them now, so it tells the sale's cut only after
// ApplySaleToShopItems. Without items it is 0.
int IAPSale::GetHighestSalePercentage() const {
    int highest = 0;
    for (const ZRIAPItem* item : m_saleItems) highest = std::max(highest, item->GetSalePercentOff());
    return highest;
}

// The theme and the items follow from what is compared here. The filter is compared as text, so
// "a/b" and "b/a" count as different.
bool IAPSale::Equals(const IAPSale& other) const {
    return m_itemCode == other.m_itemCode && m_saleLevel == other.m_saleLevel && m_themeRef == other.m_themeRef &&
           m_utcEndTime == other.m_utcEndTime;
}

std::string IAPSale::DEBUG_LogString() const {
    return fmt::format(
        " > Item Code = {}\n > Sale Level = {}\n > UI Ref = {}\n > End Date = {}\n > Time Remaining = {}", m_itemCode,
        EnumName(m_saleLevel), m_themeRef, m_utcEndTime.ToString(), FormatValue(TimeRemaining()));
}

// The saved game

std::optional<IAPSale> IAPSale::TryLoad(ZRKeyValueStore& store, std::string_view saveID) {
    using namespace iap_sale;
    if (saveID.empty()) return {};
    // Checked before the sale is read, because reading a missing key gives a default that could
    // pass for a real value.
    const bool complete =
        std::ranges::all_of(kKeys, [&](std::string_view name) { return store.ContainsKey(Key(saveID, name)); });
    IAPSale sale(saveID, store.GetString(Key(saveID, kItemFilter)),
                 store.GetEnum(Key(saveID, kSaleType), ZRIAPItem::SaleLevels::None),
                 store.GetString(Key(saveID, kThemeRef)), store.GetDateTime(Key(saveID, kEndDate)));
    // A sale still running but with a key missing is refused and its keys are left alone; one that
    // is over is struck out, complete or not.
    if (sale.TimeRemaining() > TimeSpan::Zero()) return complete ? std::optional(std::move(sale)) : std::nullopt;
    sale.RemoveFromSave(store);
    return {};
}

void IAPSale::Save(ZRKeyValueStore& store) const {
    using namespace iap_sale;
    // A sale without a save id is never written, and TryLoad refuses an empty id in the same way.
    if (m_uniqueSaveID.empty()) return;
    store.SetString(Key(m_uniqueSaveID, kItemFilter), m_itemCode);
    store.SetEnum(Key(m_uniqueSaveID, kSaleType), m_saleLevel);
    store.SetString(Key(m_uniqueSaveID, kThemeRef), m_themeRef);
    store.SetDateTime(Key(m_uniqueSaveID, kEndDate), m_utcEndTime);
}

void IAPSale::RemoveFromSave(ZRKeyValueStore& store) const {
    for (std::string_view name : iap_sale::kKeys) store.Remove(iap_sale::Key(m_uniqueSaveID, name));
}
