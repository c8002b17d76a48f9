/*
 * Writes products as one line of text, leaving out the kinds that are absent. A lone item named
 * Sword of type Weapon, amount 1, gives "{ Items:{Sword, Weapon, 1},  } ", with the comma and
 * spaces left at its end.
 */
#include "game/services/analytics/ZRDeltaDNATransaction.h"

#include <fmt/format.h>

std::string ZRDeltaDNAProducts::ToString() const {
    std::string text = "{ ";
    if (!m_virtualCurrencies.empty()) text += "VC:";
    for (const Currency& currency : m_virtualCurrencies)
        text += fmt::format("{{{}, {}, {}}}, ", currency.CurrencyName, EnumName(currency.CurrencyType),
                            currency.CurrencyAmount);
    if (m_realCurrency)
        text += fmt::format("RC:{{{}, {}}}, ", m_realCurrency->CurrencyType, m_realCurrency->CurrencyAmount);
    if (!m_items.empty()) text += "Items:";
    for (const ZRDeltaDNAItem& item : m_items)
        text += fmt::format("{{{}, {}, {}}}, ", item.ItemName, item.ItemType, item.ItemAmount);
    return text + " } ";
}
