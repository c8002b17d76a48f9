#pragma once

#include "game/services/shop/UIShopPanel.h"

class Image;
class Sprite;

// Offers gold or ore.
class UIShopCurrencyPanel final : public UIShopPanel {
public:
    static void Describe(Fields<UIShopCurrencyPanel>& f);

    void SetUp(AS_IAPItem& item) override;
    SceneObject* GetSparklesPosition() const { return m_sparklesPosition; }

private:
    void ShowAmount(ECurrencyType type, std::string_view colorTag, int amount, const std::shared_ptr<Sprite>& title);

    Ref<SceneObject> m_contentPanel;
    Ref<TextLabel> m_contentText;
    Ref<SceneObject> m_sparklesPosition;
    Ref<TextLabel> m_currencyValueText;
    Ref<Image> m_titleBarImage;
    std::shared_ptr<Sprite> m_goldTitleSprite, m_oreTitleSprite;
};
