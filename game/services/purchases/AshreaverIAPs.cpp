/*
 * Narrows the loaded catalogue down to the packs this player is offered, and answers the shop's
 * queries from that list. Initialise hands the full list to ZRIAPs and builds a first selection;
 * RefreshCurrentIAPList builds it again once the price group can be asked for. The selections hold
 * pointers into IAPList, so that vector must not grow or move while they are in use.
 */
#include "game/services/purchases/AshreaverIAPs.h"

#include <algorithm>

#include "engine/data/Fields.h"
#include "game/online/facade/NakamaSalesManager.h"
#include "game/services/purchases/ZRIAPs.h"

namespace iap_catalogue {

constexpr std::string_view kStarterPack = "Vx9qAshreaver_Pack_Starter";
constexpr std::string_view kStarterPackOfGroupB = "Vx9qAshreaver_Pack_Starter_B";
constexpr char kCurrencySet = 'A';

// Keeps the order of the packs; the result is a new list of the same pointers.
AshreaverIAPs::Packs Select(const AshreaverIAPs::Packs& packs, const auto& fits) {
    AshreaverIAPs::Packs found;
    std::ranges::copy_if(packs, std::back_inserter(found), [&](const AS_IAPItem* pack) { return fits(*pack); });
    return found;
}

}  // namespace iap_catalogue

void AshreaverIAPs::Describe(Fields<AshreaverIAPs>& f) {
    f.Base<ZRXmlResource>();
    FIELD(IAPList).ItemsNamed("AS_IAPItem");
}

void AshreaverIAPs::Initialise() {
    ZRIAPs::GetInstance().InitialiseIAPs(*this);
    RefreshCurrentIAPList(true);
}

void AshreaverIAPs::RefreshCurrentIAPList(bool startUp) {
    using namespace iap_catalogue;
    using Sales = NakamaSalesManager;
    // At start-up the server variable is not read at all, and group A applies.
    const bool groupB = !startUp && Sales::GetServerVariableOrFallback<StarterPackPriceSets>(
                                        Sales::ServerVarTypes::starterPackPriceGroup) == StarterPackPriceSets::GroupB;
    m_currentIAPlist.clear();
    for (AS_IAPItem& item : IAPList) {
        const std::string& id = item.StoreConnectID();
        // The id of group B's pack also starts with kStarterPack, so the second test tells the two
        // apart. For a player in group A, "_Starter_B" gives true != false and is left out, while
        // "_Starter" gives false != false and stays.
        const bool otherPriceGroup = id.starts_with(kStarterPack) && id.starts_with(kStarterPackOfGroupB) != groupB;
        // A pack that names no set is in all of them.
        const bool inSet = item.Set.empty() || item.Set.find(kCurrencySet) != std::string::npos;
        if (inSet && !otherPriceGroup && !item.HideItem) m_currentIAPlist.push_back(&item);
    }
}

// One shared flag is enough: a filter of AllCurrencies finds soft, hard and valor packs alike.
AshreaverIAPs::Packs AshreaverIAPs::GetCurrentIAPList(AS_IAPItem::IAPTypes filter) const {
    return iap_catalogue::Select(m_currentIAPlist, [&](const AS_IAPItem& pack) { return pack.Type.HasAny(filter); });
}

AshreaverIAPs::Packs AshreaverIAPs::GetCurrentAvailableIAPList(AS_IAPItem::IAPTypes filter) const {
    return iap_catalogue::Select(
        m_currentIAPlist, [&](const AS_IAPItem& pack) { return pack.Type.HasAny(filter) && pack.IsAvailable(); });
}

AshreaverIAPs::Packs AshreaverIAPs::GetCurrentIAPDefaultDealList() const {
    return iap_catalogue::Select(m_currentIAPlist, [](const AS_IAPItem& pack) { return pack.CanBeDefaultDeal; });
}
