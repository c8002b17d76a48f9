#pragma once

#include "game/services/shop/UIShopPanel.h"
#include "game/ui/dialogs/ZRUIDialogBase.h"

class UIShopPackPanel;

// Shows one pack with all that is in it.
class UIDialog_ShopPackDetails final : public ZRUIDialogBase {
public:
    static void Describe(Fields<UIDialog_ShopPackDetails>& f);
    // Queues the listed dialog. Without a function the pack is bought as any other.
    static void Show(AS_IAPItem& item, const UIShopPanel::PurchaseFunction& function = {});

    void SetUp(AS_IAPItem& item);
    void SetPurchaseFunction(const UIShopPanel::PurchaseFunction& function);
    void PurchasePack();

private:
    Ref<UIShopPackPanel> m_packPanel, m_limitedPackPanel;  // the second for a price that will not last
    Ref<TextLabel> m_descriptionText;

    AS_IAPItem* m_item = nullptr;
    Ref<UIShopPackPanel> m_panelInUse;  // a sale may end while it is shown
};
