#pragma once

#include <functional>
#include <limits>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"
#include "game/services/purchases/AS_IAPItem.h"

class RawImage;
class TextLabel;

// Offers one pack: its picture, what it costs, and how long a lower price lasts. A layout may leave out any part.
class UIShopPanel : public Component {
public:
    using PurchaseFunction = std::function<void(AS_IAPItem&)>;
    enum class TimerTypes { None, DealExpiry, SaleEnd };

    static void Describe(Fields<UIShopPanel>& f);

    virtual void SetUp(AS_IAPItem& item);
    void Purchase();
    void SetPurchaseFunction(PurchaseFunction function) { m_purchaseFunction = std::move(function); }
    AS_IAPItem* GetIAPItem() const { return m_IAPItem; }
    void UpdateSaleTimerString();

    void OnFrame(float dt) override;

protected:
    static void SetPanelText(TextLabel* label, std::string_view text);  // and shows it; passes over either if missing

    Ref<TextLabel> m_nameText, m_priceText;
    Ref<RawImage> m_image;
    Ref<TextLabel> m_vipTokens;
    Ref<SceneObject> m_percentagePanel;
    Ref<TextLabel> m_percentageText;  // how much more the pack holds for its price than the smallest
    std::string m_percentageStringID = "STR_SHOP_PERCENTAGE_SAVE";
    std::vector<Ref<SceneObject>> m_saleObjects;  // shown while the price is lower than usual
    Ref<TextLabel> m_saleTitleText, m_saleSavingText, m_preSalePriceText, m_saleTimer;

    AS_IAPItem* m_IAPItem = nullptr;
    PurchaseFunction m_purchaseFunction;  // none: the standard purchase

private:
    static constexpr int kNeverWritten = std::numeric_limits<int>::min();

    bool ShowDeal();
    bool ShowSale();
    void ShowPercentage();
    void ShowPicture();
    void StartTimer(TimerTypes type);

    std::string m_shownStoreID;  // which names the price too
    DateTime m_saleEndTime;      // UTC
    TimerTypes m_timerType = TimerTypes::None;
    int m_lastTimerSeconds = kNeverWritten;
};
