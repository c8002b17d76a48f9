#pragma once

#include <vector>

#include "engine/core/PerRun.h"
#include "game/services/purchases/AS_IAPItem.h"

// The shop's page of packs. It shows those that are of any type in the filter.
class UIScreen_ShopPackDetails {
public:
    using Filter = std::vector<AS_IAPItem::IAPType>;

    static void SetFilter(Filter filter) { PerRun<UIScreen_ShopPackDetails>().m_filter = std::move(filter); }
    static const Filter& GetFilter() { return PerRun<UIScreen_ShopPackDetails>().m_filter; }

private:
    Filter m_filter;
};
