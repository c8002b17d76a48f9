#pragma once

#include "engine/core/PerRun.h"
#include "game/services/purchases/AS_IAPItem.h"

// The shop's page of packs. It shows those that are of any type in the filter.
class UIScreen_ShopPackDetails {
public:
    static void SetFilter(AS_IAPItem::IAPTypes filter) { PerRun<UIScreen_ShopPackDetails>().m_filter = filter; }
    static AS_IAPItem::IAPTypes GetFilter() { return PerRun<UIScreen_ShopPackDetails>().m_filter; }

private:
    AS_IAPItem::IAPTypes m_filter;
};
