/*
 * Fills the shop panel of a bundle with currencies, revives, livery, items and a description, on
 * top of the name, price and sale that UIShopPanel::SetUp writes. The base step has to run first,
 * because it stores m_IAPItem, which ShowCurrencies and ShowItems read instead of taking the item
 * as a parameter. SetUp can run again on the same panel, since the base calls it when the store ID
 * changes, so a currency panel copied earlier is destroyed and the grid is always sized from its
 * first remembered cell size.
 */
#include "game/services/shop/UIShopPackPanel.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/canvas/LayoutGroups.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/text/Culture.h"
#include "game/foundation/text/GameText.h"
#include "game/foundation/text/GrammarHelper.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/records/UnlockDefs.h"
#include "game/items/InventoryItem.h"
#include "game/items/generation/ItemGenerator.h"
#include "game/services/shop/UIDialog_ShopPackDetails.h"
#include "game/shell/FrontEnd.h"

namespace shop_pack_panel {

// Its revives are among the blessings that its description names.
constexpr std::string_view kBlessingsPack = "Vx9qAshreaver_Blessings_Pack";

}  // namespace shop_pack_panel

void UIShopPackPanel::Describe(Fields<UIShopPackPanel>& f) {
    f.Base<UIShopPanel>();
    FIELD(m_currency);
    FIELD(m_softCurrencyIcon);
    FIELD(m_hardCurrencyIcon);
    FIELD(m_currencyPanel);
    FIELD(m_revives);
    FIELD(m_revivesPanel);
    FIELD(m_liveryIcon);
    FIELD(m_liveryOwned);
    FIELD(m_itemsCount);
    FIELD(m_itemsGrid);
    FIELD(m_descriptionText);
    OPERATION(ViewDetails);
}

void UIShopPackPanel::SetUp(AS_IAPItem& item) {
    UIShopPanel::SetUp(item);
    const std::string& description = GameText::Get(item.Description);
    // Only the first line goes on the panel. The search is for a backslash followed by the letter
    // n, two characters and not a line break; without one, find gives npos and substr keeps the
    // whole text.
    SetPanelText(m_descriptionText, std::string_view(description).substr(0, description.find("\\n")));
    SetPanelText(m_vipTokens, GameText::Format("STR_SHOP_PACK_VIP_TOKENS", item.VIPTokens));
    ShowCurrencies();
    SceneUtil::SetActive(m_liveryIcon, std::ranges::any_of(item.Unlocks, &AS_IAPItem::IAPUnlock::IsLivery));
    SceneUtil::SetActive(m_liveryOwned, IsLiveryOwned(item));

    const bool showsRevives = item.Revives > 0 && item.StoreConnectID() != shop_pack_panel::kBlessingsPack;
    SceneUtil::SetActive(m_revivesPanel, showsRevives);
    if (showsRevives) SetPanelText(m_revives, GameText::Format("STR_SHOP_PACK_REVIVES", item.Revives));
    ShowItems();
    FitGridToScreen();
    SetUpPackContent();
}

// Gold stands in the panel itself; ore in a copy of it, when there is gold as well.
void UIShopPackPanel::ShowCurrencies() {
    // Without this, each further SetUp of a pack with both currencies would leave one more copy
    // beside the panel.
    if (m_duplicatedCurrencyPanel_Soft) m_duplicatedCurrencyPanel_Soft->DestroyNow();
    if (!m_currencyPanel) return;
    const AS_IAPItem& item = *m_IAPItem;
    m_currencyPanel->SetActive(item.SoftCurrency > 0 || item.HardCurrency > 0);
    if (item.SoftCurrency > 0) {
        ShowCurrency(m_softCurrencyIcon, GameText::GetSoftCurrencyColorString(), "STR_SHOP_PACK_SOFT_CURRENCY",
                     item.SoftCurrency);
        if (item.HardCurrency > 0) {
            // The copy is taken while the panel still shows the soft currency. The hard currency
            // is written into the original afterwards, so with both, the copy keeps the soft
            // amount and the original ends up with the hard one. Moving the copy below that step
            // would show the hard amount twice.
            m_duplicatedCurrencyPanel_Soft = &m_currencyPanel->Copy({.parent = m_currencyPanel->Parent()});
            m_duplicatedCurrencyPanel_Soft->SetSiblingIndex(m_currencyPanel->SiblingIndex());
        }
    }
    if (item.HardCurrency > 0)
        ShowCurrency(m_hardCurrencyIcon, GameText::GetHardCurrencyColorString(), "STR_SHOP_PACK_HARD_CURRENCY",
                     item.HardCurrency);
}

// The icon passed in is compared with both fields, so choosing one currency also hides the icon of
// the other.
void UIShopPackPanel::ShowCurrency(SceneObject* icon, std::string_view colorTag, std::string_view textID, int amount) {
    if (!m_currency) return;
    SceneUtil::SetActive(m_softCurrencyIcon, icon == m_softCurrencyIcon.Get());
    SceneUtil::SetActive(m_hardCurrencyIcon, icon == m_hardCurrencyIcon.Get());
    m_currency->SetText(fmt::format("{}{}", colorTag, GameText::Format(textID, amount)));
}

void UIShopPackPanel::ShowItems() {
    if (!m_itemsCount) return;
    const AS_IAPItem& item = *m_IAPItem;
    const bool hasItems = !item.Items.empty() || !item.SpecialItemDesc.empty();
    m_itemsCount->Object().SetActive(hasItems);
    // A pack name takes the place of the counted text, but only for a pack that has items or a
    // special description; otherwise the label is hidden.
    if (hasItems)
        m_itemsCount->SetText(item.PackName.empty() ? GetItemsCountString(item) : GameText::Get(item.PackName));
}

void UIShopPackPanel::FitGridToScreen() {
    if (!m_itemsGrid) return;
    // The cell size is overwritten below, so the first one is kept; a default Vec2 means it has
    // not been read yet. Reading it anew each time would widen the cells with every SetUp.
    if (m_originalGridCellSize == Vec2()) m_originalGridCellSize = m_itemsGrid->CellSize();
    const auto [width, height] = std::pair(m_originalGridCellSize.x, m_originalGridCellSize.y);
    // With a cell of 200 by 100 and a spacing of 10, excess is 110. An aspect modifier of 1 keeps
    // the width at 200, and one of 0.8 gives 200 + 110 * 0.2 = 222. The height never changes.
    const float excess = width + m_itemsGrid->Spacing().x - height;
    m_itemsGrid->SetCellSize({width + excess * (1 - FrontEnd::GetAspectModifier()), height});
}

bool UIShopPackPanel::IsLiveryOwned(const AS_IAPItem& item) {
    // One unlocked livery is enough, even if the pack holds others that are still locked.
    return std::ranges::any_of(item.Unlocks, [](const AS_IAPItem::IAPUnlock& unlock) {
        return unlock.IsLivery && GameData::GetInstance().GetUnlockDefs().GetUnlockDef(unlock.ID).IsUnlocked();
    });
}

std::string UIShopPackPanel::GetItemsCountString(const AS_IAPItem& item) {
    if (!item.SpecialItemDesc.empty()) return GameText::Get(item.SpecialItemDesc);
    if (item.Items.empty()) return "";
    const int count = static_cast<int>(item.Items.size());
    // The quality of the first item speaks for the whole pack; if its template is not found,
    // Common is used.
    const ItemDatabaseItem* first =
        GameData::GetInstance().GetItemGenerator().GetNamedItemTemplate(item.Items.front().ID);
    const ItemQuality quality = first ? first->GetDefaultQuality() : ItemQuality::Common;
    const std::string word = GameText::Get(fmt::format("STRI_QUALITY_ADJECTIVE_Q{}", static_cast<int>(quality)));
    std::string tag;
    // StripGrammarTag fills tag as it returns the noun, so this has to come before the gender is
    // chosen. A noun without a tag counts as masculine.
    const std::string noun =
        GrammarHelper::StripGrammarTag(GrammarHelper::GetCountedNoun("STR_SHOP_PACK_ITEMS", count), tag);
    const EGrammaticalGender gender = tag.empty() ? EGrammaticalGender::Masculine : GrammarHelper::GetNounGender(tag);
    const std::string adjective = GameText::GetRichTextColorTag(InventoryItem::GetQualityColor(quality)) +
                                  Culture::ToUpper(GrammarHelper::GetAdjective(word, count > 1, gender, true));
    // The space after the adjective stands inside the colour tag, so the noun follows the closing
    // tag directly. Three items give "3 MASTERWORK items", or "3 items MASTERWORK" where the
    // adjective belongs after the noun.
    return GrammarHelper::IsAfterNounFromAdjectiveString(word)
               ? fmt::format("{} {} {} </color>", count, noun, adjective)
               : fmt::format("{} {} </color>{}", count, adjective, noun);
}

void UIShopPackPanel::ViewDetails() {
    if (m_IAPItem) UIDialog_ShopPackDetails::Show(*m_IAPItem, m_purchaseFunction);
}
