/*
 * Fills the panel of a currency pack with its amount, title picture, VIP tokens and description,
 * on top of what the base panel shows. It also finds the sparkles that go with a pack's picture,
 * by the picture's place in two lists ordered by size.
 */
#include "game/services/shop/UIShopCurrencyPanel.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/canvas/Image.h"
#include "engine/canvas/Sprite.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/text/GameText.h"

namespace shop_currency_panel {

// From the smallest pack. The numbers of the ore are no amounts.
constexpr std::string_view kOrePictures[] = {"ore_40000",  "ore_96000",  "ore_168000",
                                             "ore_342000", "ore_860000", "ore_1970000"};
constexpr std::string_view kGoldPictures[] = {"gold_250",  "gold_600",  "gold_1050",
                                              "gold_2140", "gold_5360", "gold_12300"};

}  // namespace shop_currency_panel

void UIShopCurrencyPanel::Describe(Fields<UIShopCurrencyPanel>& f) {
    f.Base<UIShopPanel>();
    FIELD(m_contentPanel);
    FIELD(m_contentText);
    FIELD(m_sparklesPosition);
    FIELD(m_currencyValueText);
    FIELD(m_titleBarImage);
    FIELD(m_goldTitleSprite);
    FIELD(m_oreTitleSprite);
}

SceneObject* UIShopCurrencyPanel::FindSparkles(const Sparkles& ore, const Sparkles& gold, std::string_view picture) {
    const auto find = [picture](const auto& pictures, const Sparkles& sparkles) -> SceneObject* {
        // The place in the list is also the index of the sparkles. "gold_1050" is not among the
        // ore pictures, so that search gives 6, past the last of six sparkles, and the gold list
        // then gives 2.
        const size_t size = std::ranges::find(pictures, picture) - std::begin(pictures);
        return size < sparkles.size() ? sparkles[size].Get() : nullptr;
    };
    SceneObject* found = find(shop_currency_panel::kOrePictures, ore);
    return found ? found : find(shop_currency_panel::kGoldPictures, gold);
}

void UIShopCurrencyPanel::SetUp(AS_IAPItem& item) {
    // Must come before ShowAmount, which puts a colour tag in front of the text already in the
    // percentage label.
    UIShopPanel::SetUp(item);
    // Gold goes first, so a pack with both currencies shows only its gold. With neither, the
    // amount and title stay as they were.
    if (item.HardCurrency > 0)
        ShowAmount(ECurrencyType::Hard, GameText::GetHardCurrencyColorString(), item.HardCurrency, m_goldTitleSprite);
    else if (item.SoftCurrency > 0)
        ShowAmount(ECurrencyType::Soft, GameText::GetSoftCurrencyColorString(), item.SoftCurrency, m_oreTitleSprite);
    SetPanelText(m_vipTokens, GameText::Format("STR_SHOP_PLUS_X_VIP", item.VIPTokens));
    SceneUtil::SetActive(m_contentPanel, !item.Description.empty());
    if (!item.Description.empty()) SetPanelText(m_contentText, GameText::Get(item.Description));
}

void UIShopCurrencyPanel::ShowAmount(ECurrencyType type, std::string_view colorTag, int amount,
                                     const std::shared_ptr<Sprite>& title) {
    // The tag is added to the present text, so this relies on a fresh percentage for each call; a
    // second call on the same text would add a second tag.
    if (m_percentageText) m_percentageText->SetText(fmt::format("{}{}", colorTag, m_percentageText->Text()));
    SetPanelText(m_currencyValueText, GameText::GetCurrencyString(type, amount));
    if (m_titleBarImage) m_titleBarImage->SetSprite(title);
}
