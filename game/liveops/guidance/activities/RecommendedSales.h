#pragma once

#include <array>
#include <vector>

#include "game/services/purchases/AS_IAPItem.h"
#include "game/ui/widgets/ZRRecommendedActivityBase.h"

class IAPSale;
class UIShopPanel;
class UIThemedSalePanel;

// The cards of Home's carousel that lead to something in the shop. A sale or a product is looked up at each refresh,
// since both may end.

// One pack, which a tap shows with all that is in it.
class RecommendedPackBase : public ZRRecommendedActivityBase {
public:
    static void Describe(Fields<RecommendedPackBase>& f);

    void OnAboutToShow() override;
    void ActivitySelected() override;

protected:
    AS_IAPItem* m_displayedDealPack = nullptr;  // may be none

private:
    Ref<UIShopPanel> m_packPanel;
};

class RecommendedSaleDealExpiry final : public RecommendedPackBase {
public:
    static void Describe(Fields<RecommendedSaleDealExpiry>& f);

    void Refresh() override;
    bool CheckWantsToBeShown() override;
    std::string GetAnalyticsName() const override;
};

// Something out of the running sale, drawn anew each time.
class RecommendedSaleItems final : public ZRRecommendedActivityBase {
public:
    static void Describe(Fields<RecommendedSaleItems>& f);

    void Refresh() override;
    bool CheckWantsToBeShown() override;
    void OnAboutToShow() override;
    void ActivitySelected() override;
    std::string GetAnalyticsName() const override;

private:
    void ShowItem(AS_IAPItem& item);

    Ref<UIShopPanel> m_packPanel, m_currencyPanel;
    std::array<Ref<SceneObject>, 6> m_softCurrencySparkles, m_hardCurrencySparkles;  // by the size of the pack

    std::vector<AS_IAPItem*> m_allValidSaleItems;
    AS_IAPItem* m_displayedSaleItem = nullptr;
};

class RecommendedSaleThemed final : public ZRRecommendedActivityBase {
public:
    static void Describe(Fields<RecommendedSaleThemed>& f);

    bool CheckWantsToBeShown() override;
    void OnAboutToShow() override;
    void ActivitySelected() override;
    std::string GetAnalyticsName() const override;

private:
    static const IAPSale* m_saleToDisplay();

    Ref<UIThemedSalePanel> m_themedSalePanel;
};

class RecommendedShopVezidIverod final : public ZRRecommendedActivityBase {
public:
    static void Describe(Fields<RecommendedShopVezidIverod>& f);
    bool CheckWantsToBeShown() override;
    void ActivitySelected() override;
    std::string GetAnalyticsName() const override { return "ShopVezidIverod"; }
};

class RecommendedShopGraviton final : public RecommendedPackBase {
public:
    static void Describe(Fields<RecommendedShopGraviton>& f);
    bool CheckWantsToBeShown() override;
    std::string GetAnalyticsName() const override { return "ShopGraviton"; }
};

class RecommendedShopOstrevanSelvane final : public ZRRecommendedActivityBase {
public:
    static void Describe(Fields<RecommendedShopOstrevanSelvane>& f);
    bool CheckWantsToBeShown() override;
    void ActivitySelected() override;
    std::string GetAnalyticsName() const override { return "ShopOstrevanKnightSelvane"; }
};
