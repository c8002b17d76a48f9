#pragma once

#include "engine/math/Math.h"
#include "game/services/shop/UIShopPanel.h"

class GridLayout;

// Offers a bundle, and lists what is in it.
class UIShopPackPanel final : public UIShopPanel {
public:
    static void Describe(Fields<UIShopPackPanel>& f);

    void SetUp(AS_IAPItem& item) override;
    void SetUpPackContent() {}
    void ViewDetails();
    static std::string GetItemsCountString(const AS_IAPItem& item);  // "3 Masterwork items"
    static bool IsLiveryOwned(const AS_IAPItem& item);               // one of those that are in it

private:
    void ShowCurrencies();
    void ShowCurrency(SceneObject* icon, std::string_view colorTag, std::string_view textID, int amount);
    void ShowItems();
    void FitGridToScreen();

    Ref<TextLabel> m_currency;
    Ref<SceneObject> m_softCurrencyIcon, m_hardCurrencyIcon, m_currencyPanel;
    Ref<TextLabel> m_revives;
    Ref<SceneObject> m_revivesPanel;
    Ref<SceneObject> m_liveryIcon, m_liveryOwned;
    Ref<TextLabel> m_itemsCount;
    Ref<GridLayout> m_itemsGrid;
    Ref<TextLabel> m_descriptionText;

    Ref<SceneObject> m_duplicatedCurrencyPanel_Soft;  // for a pack with both currencies
    Vec2 m_originalGridCellSize;
};
