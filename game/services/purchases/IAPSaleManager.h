#pragma once

#include <array>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/foundation/diagnostics/ZRModuleLog.h"
#include "game/gamedata/hub/ISaveGameHandler.h"
#include "game/services/purchases/IAPSale.h"

// The sales that the server has called. Each slot holds one at most, until its time is up.
class IAPSaleManager final : public ISaveGameHandler {
public:
    enum class SaleSlot { Unset, Broad, Targeted, Multiplayer };
    using SaleParams = std::map<std::string, std::string>;  // in lower case

    static constexpr std::string_view c_param_itemCode = "itemfilter";
    static constexpr std::string_view c_param_saleType = "saletype";
    static constexpr std::string_view c_param_themeRef = "themeref";
    static constexpr std::string_view c_param_endDate = "enddate";  // UTC
    static constexpr std::string_view c_param_duration = "durationmins";
    static constexpr std::string_view c_param_slot = "slot";
    static constexpr std::string_view c_slot_broadSale = "broad";
    static constexpr std::string_view c_slot_targetedSale = "targeted";
    static constexpr std::string_view c_slot_multiplayerIAP = "multiplayer";
    static constexpr std::string_view c_saveID_Broad = "SaleB";
    static constexpr std::string_view c_saveID_Targeted = "SaleT";
    static constexpr std::string_view c_saveID_Multiplayer = "SaleMP";
    static constexpr std::string_view c_themedSaleInterstitialSceneName = "ThemedSale";

    static IAPSaleManager& GetInstance();
    void Init();  // joins the saved game

    void ProcessSaleParams(const SaleParams& params);  // drops what makes no sense
    void GenerateMultiplayerIAPSale();
    void RefreshLoadedSales();
    void RemoveExpiredSales();
    void KillAllSales();  // before the server is asked anew; it knows nothing of the multiplayer sale

    // None while the slot is empty. A sale may end whenever sales are refreshed, so keep no pointer.
    const IAPSale* GetCurrentBroadSale() const { return Get(SaleSlot::Broad); }
    const IAPSale* GetCurrentTargetedSale() const { return Get(SaleSlot::Targeted); }
    const IAPSale* GetCurrentMultiplayerSale() const { return Get(SaleSlot::Multiplayer); }
    size_t CountSales() const { return m_activeSales.size(); }
    const IAPSale* GetNextEndingSale(bool themedOnly, bool unthemedOnly) const;
    bool ShowInterstitialForThemedSale(const IAPSale& sale) const;  // false when something else is on the screen

    std::optional<std::string> TryGetSaleParam(const SaleParams& params, std::string_view key,
                                               bool errorIfMissing) const;
    std::string DEBUG_GetStateString() const;
    void DEBUG_GenerateFakeSales();

    void Load(const ZRKeyValueStore& store) override;
    void Save(ZRKeyValueStore& store) override;

private:
    static inline const ZRModuleLog s_Log{"IAPSaleManager"};

    const IAPSale* Get(SaleSlot slot) const;
    std::optional<IAPSale>& In(SaleSlot slot) { return m_sales[static_cast<size_t>(slot)]; }
    void Install(SaleSlot slot, IAPSale sale);
    void KillSale(SaleSlot slot);

    std::array<std::optional<IAPSale>, 4> m_sales;  // by slot
    std::vector<SaleSlot> m_activeSales;            // in the order in which they came
};
