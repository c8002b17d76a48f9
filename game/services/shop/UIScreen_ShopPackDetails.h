#pragma once

#include <array>
#include <string_view>
#include <vector>

#include "engine/core/EnumNames.h"
#include "game/services/purchases/AS_IAPItem.h"
#include "game/services/purchases/AshreaverIAPs.h"
#include "game/ui/screens/UIScreen.h"

class ScrollArea;
class UIShopCurrencyPanel;
class UIShopPackPanel;
class UIShopPanel;

// A row of all packs of the chosen types, which are bought right there.
class UIScreen_ShopPackDetails final : public UIScreen {
public:
    enum class ShopLayoutModes { StandardScroll, TilePage };  // the server may name one; the row is always the first
    friend ENUM_NAMES(ShopLayoutModes, StandardScroll, TilePage);

    static void Describe(Fields<UIScreen_ShopPackDetails>& f);

    // Which types the next entry shows.
    static void SetFilter(AS_IAPItem::IAPTypes types) { Choice().m_filter = types; }
    static AS_IAPItem::IAPTypes GetFilter() { return Choice().m_filter; }
    static void SetFilter_SoftCurrency() { SetFilter(AS_IAPItem::IAPType::SoftCurrency); }
    static void SetFilter_HardCurrency() { SetFilter(AS_IAPItem::IAPType::HardCurrency); }
    static void SetFilter_ValorCurrency() { SetFilter(AS_IAPItem::IAPType::ValorCurrency); }
    static void SetFilter_WargearAndBoostBundles();
    static void SetFilter_CosmeticBundles() { SetFilter(AS_IAPItem::IAPType::CosmeticBundle); }
    static void SetFilter_AllBundles() { SetFilter(kBundles); }
    static void ScrollToSelvaneIAPPanel() { Choice().scrollToSelvaneKnight = true; }  // at the next entry

    void PressPacksButton();
    void PressNextCategoryButton();

    void BeginEnter() override;
    void Enter() override;
    void Exit() override;
    void OnFrame(float dt) override;

private:
    // All but those of valour. The row holds them until something else has been chosen.
    static constexpr AS_IAPItem::IAPTypes kBundles{AS_IAPItem::IAPType::WargearBundle, AS_IAPItem::IAPType::BoostBundle,
                                                   AS_IAPItem::IAPType::CosmeticBundle};

    struct Chosen {
        AS_IAPItem::IAPTypes m_filter = kBundles;
        bool scrollToSelvaneKnight = false;
    };
    static Chosen& Choice();

    void PopulatePanels();
    void PopulatePackPanels();
    void PopulateCurrencyPanels();
    void GenerateTemplatePanel(SceneObject* original);
    SceneObject& AddPanel(const SceneObject& original);
    void Offer(UIShopPanel& panel, AS_IAPItem& pack);
    UIShopPackPanel* TemplateFor(const AS_IAPItem& pack) const;
    SceneObject* CreateSparkleObject(std::string_view imageReference) const;
    void PlaceRow();
    size_t PackToReveal();

    void PurchasePack(AS_IAPItem& pack);
    void PurchaseSuccessful();
    void CheckForNewVIPLevel();

    Ref<UIShopCurrencyPanel> m_currencyPanel;
    Ref<UIShopPackPanel> m_packPanel, m_valorPackPanel, m_limitedPackPanel;
    std::vector<Ref<SceneObject>> m_hyperlinkTemplates;  // lead elsewhere; they stand before the wargear
    Ref<SceneObject> m_dealHyperlinkTemplate, m_zovovCollectionHyperlinkTemplate, m_valorHyperlinkTemplate;
    Ref<ScrollArea> m_scrollView;
    Ref<SceneObject> m_scrollPanel;
    Ref<SceneObject> m_nextCategoryBtnRoot;
    std::array<Ref<SceneObject>, 6> m_softCurrencySparkles, m_hardCurrencySparkles;  // by the size of the pack

    std::vector<Ref<SceneObject>> m_createdInstances;
    AshreaverIAPs::Packs m_listOfValidItems;
};
