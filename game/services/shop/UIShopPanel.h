#pragma once

#include <functional>

#include "engine/scene/Component.h"
#include "game/services/purchases/AS_IAPItem.h"

class TextLabel;

// Offers one pack of the shop.
class UIShopPanel : public Component {
public:
    using PurchaseFunction = std::function<void(AS_IAPItem&)>;

    static void Describe(Fields<UIShopPanel>& f);

    virtual void SetUp(AS_IAPItem& item);
    void Purchase();
    void SetPurchaseFunction(PurchaseFunction function) { m_purchaseFunction = std::move(function); }
    AS_IAPItem* GetIAPItem() const { return m_IAPItem; }

protected:
    Ref<TextLabel> m_nameText, m_priceText;  // either may be none

    AS_IAPItem* m_IAPItem = nullptr;
    PurchaseFunction m_purchaseFunction;  // none: the standard purchase
};
