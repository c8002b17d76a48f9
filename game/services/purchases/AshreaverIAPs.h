#pragma once

#include <vector>

#include "engine/core/EnumNames.h"
#include "game/foundation/data/ZRXmlResource.h"
#include "game/services/purchases/AS_IAPItem.h"
#include "game/services/purchases/IIAPCollection.h"

// The shop's catalogue. The full list knows everything that can be bought or restored; the current one is what this
// player is offered.
class AshreaverIAPs final : public ZRXmlResource, public IIAPCollection {
public:
    enum class CurrencyIAPSets { GroupA, GroupB, GroupC };
    friend ENUM_NAMES(CurrencyIAPSets, GroupA, GroupB, GroupC);
    enum class StarterPackPriceSets { GroupA, GroupB };
    friend ENUM_NAMES(StarterPackPriceSets, GroupA, GroupB);
    using Packs = std::vector<AS_IAPItem*>;

    static void Describe(Fields<AshreaverIAPs>& f);

    void Initialise();
    void RefreshCurrentIAPList(bool startUp);  // until the server has been asked, everyone is in group A

    int GetNumItems() const override { return static_cast<int>(IAPList.size()); }
    AS_IAPItem& GetZRIAPItem(int index) override { return IAPList.at(index); }

    const Packs& GetCurrentIAPList() const { return m_currentIAPlist; }
    Packs GetCurrentIAPList(AS_IAPItem::IAPTypes filter) const;  // those of any of the types
    Packs GetCurrentAvailableIAPList(AS_IAPItem::IAPTypes filter) const;
    Packs GetCurrentIAPDefaultDealList() const;

    std::vector<AS_IAPItem> IAPList;  // never changes once it is loaded

private:
    Packs m_currentIAPlist;
};
