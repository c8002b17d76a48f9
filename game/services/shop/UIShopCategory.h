#pragma once

#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "game/services/purchases/AS_IAPItem.h"
#include "game/services/purchases/AshreaverIAPs.h"

class TextLabel;
class UINavButton;
class ZRUIScreenButton;

// A tile of the shop's first page. It leads to the packs of some types, or to the supply drops.
class UIShopCategory final : public Component {
public:
    static void Describe(Fields<UIShopCategory>& f);

    void Refresh(bool forceHideNavButton);
    bool CategoryIsActive() const { return m_categoryIsActive; }  // it has something to offer; as last refreshed
    bool IsSupplyDrops() const { return m_isSupplyDrops; }
    AS_IAPItem::IAPTypes CompoundItemFilter() const { return m_compound_OR_filter; }

private:
    void LazyInit();
    void OnPressCallback() const;
    void RefreshSupplyDrops();
    void RefreshPacks(bool forceHideNavButton);
    static std::string GetHighestSalePercentageOnItems(const AshreaverIAPs::Packs& packs);

    bool m_isSupplyDrops = false;
    std::vector<AS_IAPItem::IAPType> m_includesItemTypes;
    Ref<SceneObject> m_emptyOrUnavailableOverlay;
    Ref<TextLabel> m_noneAvailableText;  // on the overlay
    Ref<SceneObject> m_navButtonObj;     // a second way in, for other pages; hidden on the shop's own
    Ref<SceneObject> m_saleSticker;
    Ref<TextLabel> m_saleStickerMaxSalePercentageLabel;

    Ref<ZRUIScreenButton> m_mainPanelButton;
    Ref<UINavButton> m_navButton;
    bool m_initialised = false;
    bool m_categoryIsActive = false;
    AS_IAPItem::IAPTypes m_compound_OR_filter;
};
