/*
 * Describes one sale: which shop items it covers, how far it lowers them and when it ends. The
 * item lists are found from the filter on construction and again by RefreshSaleItems, while
 * applying and clearing act on the catalogue's own items. The listed pointers are not owned, and
 * the catalogue must outlive the sale.
 */
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/EnumNames.h"
#include "game/services/purchases/ZRIAPItem.h"

// Some of the shop's products at a lower price, until a given time.
class IAPSale {
public:
    // Names are in lower case because the constructor lowers the reference before it compares.
    enum class ThemedSaleTypes { _unset, xj_customisation };
    friend ENUM_NAMES(ThemedSaleTypes, _unset, xj_customisation);

    IAPSale(std::string_view saveID, std::string_view itemFilter, ZRIAPItem::SaleLevels level,
            std::string_view themeRef, DateTime utcEndTime);

    static std::optional<IAPSale> TryLoad(ZRKeyValueStore& store,
                                          std::string_view saveID);  // strikes out one that is over
    void Save(ZRKeyValueStore& store) const;
    void RemoveFromSave(ZRKeyValueStore& store) const;

    // Availability is noted only when this runs, so SaleItems_Available grows stale until the next
    // call.
    void RefreshSaleItems();
    void ApplySaleToShopItems() const;
    void ClearSaleFromShopItems() const;

    bool IsThemed() const { return !m_themeRef.empty(); }
    const std::string& ThemeRef() const { return m_themeRef; }
    ThemedSaleTypes Theme() const { return m_theme; }
    DateTime UTCEndTime() const { return m_utcEndTime; }
    TimeSpan TimeRemaining() const;  // never below zero
    const std::vector<ZRIAPItem*>& SaleItems_All() const { return m_saleItems; }
    const std::vector<ZRIAPItem*>& SaleItems_Available() const { return m_saleItems_Available; }
    int SaleItemCount_All() const { return static_cast<int>(m_saleItems.size()); }
    int SaleItemCount_Available() const { return static_cast<int>(m_saleItems_Available.size()); }
    int GetHighestSalePercentage() const;
    const std::string& DEV_GetItemCode() const { return m_itemCode; }
    const std::string& DEV_GetSaveID() const { return m_uniqueSaveID; }
    std::string DEBUG_LogString() const;
    bool Equals(const IAPSale& other) const;  // wherever they are kept

private:
    // Starts each of the sale's keys in the store; two sales with the same id would overwrite each
    // other.
    std::string m_uniqueSaveID;
    std::string m_itemCode;  // parts of store ids, with '/' between them
    ZRIAPItem::SaleLevels m_saleLevel;
    std::string m_themeRef;
    ThemedSaleTypes m_theme = ThemedSaleTypes::_unset;
    DateTime m_utcEndTime;
    // The second list is a part of the first, in the same order.
    std::vector<ZRIAPItem*> m_saleItems, m_saleItems_Available;
};
