/*
 * Presents one premium crate: its texts, the lowest gear score for the player's level, and a price
 * for each pack. SetUp keeps a pointer to the crate, which must outlive the panel's use of it. It
 * also turns the purchase buttons on, so SetPackFree(true) has to come after it to put the free
 * button in their place.
 */
#include "game/services/shop/UISupplyDropsPackPanel.h"

#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/UnlockDefs.h"
#include "game/gamedata/rewards/SupplyDrop.h"
#include "game/gamedata/rewards/SupplyDropsData.h"
#include "game/items/InventoryItem.h"
#include "game/ui/screens/ZRUIScreenButton.h"

void UISupplyDropsPackPanel::Describe(Fields<UISupplyDropsPackPanel>& f) {
    f.Base<Component>();
    FIELD(m_titleText).Required();
    FIELD(m_descriptionText).Required();
    FIELD(m_gearScoreText).Required();
    FIELD(m_priceText).Required();
    FIELD(m_buttons).Required();
    FIELD(m_freeText).Required();
    FIELD(m_freeButton).Required();
    FIELD(m_itemCosmetics);
}

void UISupplyDropsPackPanel::SetUp(const PremiumCrate& crate) {
    const GameData& data = GameData::GetInstance();
    m_premiumPack = &crate;
    m_titleText->SetText(SupplyDrop::GetCrateTitle(crate.ItemQuality));
    m_descriptionText->SetText(SupplyDrop::GetDescription(crate.ItemQuality));
    m_gearScoreText->SetText(
        GameText::Format("STR_SUPPLY_DROP_MIN_GEARSCORE",
                         GameText::GetRichTextColorTag(InventoryItem::GetQualityColor(crate.ItemQuality)),
                         InventoryItem::CalcGearScore(data.GetPlayerData().GetCurrentLevel(), crate.ItemQuality)));
    ShowPurchaseButtons(true);
    // Stops at the shorter list: three labels and two packs write two prices, and the third label
    // keeps its text.
    for (size_t i = 0; i < m_priceText.size() && i < crate.PremiumPacks.size(); ++i)
        m_priceText[i]->SetText(GameText::GetCurrencyString(crate.CurrencyType, crate.PremiumPacks[i].Cost));
    // This is the one field that is not required, so it goes through SceneUtil while the others
    // are used directly.
    SceneUtil::SetActive(m_itemCosmetics, !data.GetUnlockDefs().IsAllItemsUnlocked("STR_UNLOCK_PREMIUM_CRATE"));
}

void UISupplyDropsPackPanel::SetPackFree(bool isFree) {
    m_isFree = isFree;
    ShowPurchaseButtons(!isFree);
    if (isFree) m_freeText->SetText(GameText::Get("STR_SHOP_FREE"));
}

// The purchase buttons and the free button are switched together, so they are never left on at the
// same time here.
void UISupplyDropsPackPanel::ShowPurchaseButtons(bool shown) {
    for (const auto& button : m_buttons) button->Object().SetActive(shown);
    m_freeButton->Object().SetActive(!shown);
}
