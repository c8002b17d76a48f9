#include "game/services/shop/UIShopPanel.h"

#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/ui/actions/UIActions.h"

void UIShopPanel::Describe(Fields<UIShopPanel>& f) {
    f.Base<Component>();
    FIELD(m_nameText);
    FIELD(m_priceText);
    OPERATION(Purchase);
}

void UIShopPanel::SetUp(AS_IAPItem& item) {
    m_IAPItem = &item;
    if (m_nameText) m_nameText->SetText(item.GetProductTitle());
    if (m_priceText) m_priceText->SetText(item.GetProductFormattedPrice());
}

void UIShopPanel::Purchase() {
    if (!m_IAPItem) return;
    if (m_purchaseFunction) return m_purchaseFunction(*m_IAPItem);
    UIActions::ShopPurchase(*m_IAPItem);
}
