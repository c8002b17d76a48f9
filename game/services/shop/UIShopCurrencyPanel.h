#pragma once

#include <array>
#include <memory>

#include "game/services/shop/UIShopPanel.h"

class Image;
class Sprite;

// Offers gold or ore.
class UIShopCurrencyPanel final : public UIShopPanel {
public:
    using Sparkles = std::array<Ref<SceneObject>, 6>;  // by the size of the pack

    static void Describe(Fields<UIShopCurrencyPanel>& f);
    // Those that suit the picture of a pack, if any do.
    static SceneObject* FindSparkles(const Sparkles& ore, const Sparkles& gold, std::string_view picture);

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
