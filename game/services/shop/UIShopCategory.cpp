/*
 * Keeps one shop tile in step with what can be had: it opens or locks the tile, shows the overlay
 * and sale sticker, and leads on when pressed. Refresh must run first, since it connects the
 * button and then takes one of two paths, for supply drops or for packs. The pack path also builds
 * the filter that a press passes on.
 */
#include "game/services/shop/UIShopCategory.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/rewards/SupplyDrop.h"
#include "game/items/Inventory.h"
#include "game/shell/FrontEnd.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/screens/UINavButton.h"

namespace shop_category {

constexpr std::string_view kNoRoom = "STR_SHOP_SUPPLY_DROPS_NOT_AVAILABLE_FULLINV";

// The id of a text; none when there are some to be had.
std::string_view WhyNoSupplyDrops() {
    // The first reason that applies wins: no crates at all, then being in a mission, then a full
    // inventory. So the inventory is checked only when the other two do not apply.
    if (!SupplyDrop::IsAnyCrateAvailable()) return "STR_SHOP_SUPPLY_DROPS_NOT_AVAILABLE";
    if (!FrontEnd::GetInstance()) return "STR_SHOP_SUPPLY_DROPS_NOT_AVAILABLE_INGAME";
    const bool hasRoom =
        GameData::GetInstance().GetInventory().UpdateAndCheckLimitStatus(Inventory::LimitStatus::SuperHard);
    return hasRoom ? "" : kNoRoom;
}

}  // namespace shop_category

void UIShopCategory::Describe(Fields<UIShopCategory>& f) {
    f.Base<Component>();
    FIELD(m_isSupplyDrops);
    FIELD(m_includesItemTypes);
    FIELD(m_emptyOrUnavailableOverlay);
    FIELD(m_noneAvailableText);
    FIELD(m_navButtonObj);
    FIELD(m_saleSticker);
    FIELD(m_saleStickerMaxSalePercentageLabel);
}

void UIShopCategory::LazyInit() {
    // True from the second call on. The click handler must be added only once, or one press would
    // lead on several times.
    if (std::exchange(m_initialised, true)) return;
    m_mainPanelButton = Object().Get<ZRUIScreenButton>();
    // Hidden objects are searched too, because the navigation button may be switched off at this
    // point.
    if (m_navButtonObj) m_navButton = m_navButtonObj->GetBelow<UINavButton>(Hidden::Include);
    if (m_mainPanelButton) m_mainPanelButton->onClick.Listen(*this, [this] { OnPressCallback(); });
}

void UIShopCategory::OnPressCallback() const {
    if (m_isSupplyDrops)
        UIActions::GoToScreenWithInventoryLimitCheck("SupplyDrops");
    else
        UIActions::TryGoToShopPackDetails(m_compound_OR_filter);
}

void UIShopCategory::Refresh(bool forceHideNavButton) {
    LazyInit();
    if (!m_isSupplyDrops) return RefreshPacks(forceHideNavButton);
    RefreshSupplyDrops();
    SceneUtil::SetActive(m_navButtonObj, !forceHideNavButton);
    // Scrapping makes room, and may open this tile again.
    UIActions::SetScrapWorstItemsCallback([tile = Ref(this)](bool success) {
        if (tile) tile->Refresh(success);
    });
}

void UIShopCategory::RefreshSupplyDrops() {
    const std::string_view reason = shop_category::WhyNoSupplyDrops();
    const bool isFull = reason == shop_category::kNoRoom;  // the way to the supply drops then leads past the scrapyard
    m_categoryIsActive = reason.empty();
    // With a full inventory the tile itself is locked, but the navigation button can still be
    // pressed and is marked as semi-interactable. For the other two reasons both are locked.
    if (m_navButton) {
        m_navButton->SetInteractable(m_categoryIsActive || isFull);
        m_navButton->SetSemiInteractible(isFull);
    }
    if (m_mainPanelButton) m_mainPanelButton->SetInteractable(m_categoryIsActive);
    SceneUtil::SetActive(m_emptyOrUnavailableOverlay, !m_categoryIsActive);
    // The reason cannot be empty here, because an empty one makes the category active.
    if (m_noneAvailableText && !m_categoryIsActive) m_noneAvailableText->SetText(GameText::Get(reason));
}

void UIShopCategory::RefreshPacks(bool forceHideNavButton) {
    // Built afresh at each refresh, so no type is left over. A supply drop tile does not come
    // here, and its filter stays empty.
    m_compound_OR_filter = {};
    for (AS_IAPItem::IAPType type : m_includesItemTypes) m_compound_OR_filter.Set(type);
    const AshreaverIAPs::Packs packs =
        GameData::GetInstance().IAPCollection()->GetCurrentAvailableIAPList(m_compound_OR_filter);
    const bool onSale = std::ranges::any_of(packs, [](const AS_IAPItem* pack) { return pack->IsCurrentlyOnSale(); });

    m_categoryIsActive = !packs.empty();
    SceneUtil::SetActive(m_emptyOrUnavailableOverlay, packs.empty());
    // The overlay is what tells the player that nothing is on offer. A tile without one can be
    // pressed even when it has no packs.
    if (m_mainPanelButton) m_mainPanelButton->SetInteractable(!packs.empty() || !m_emptyOrUnavailableOverlay);
    SceneUtil::SetActive(m_saleSticker, onSale);
    if (onSale && m_saleStickerMaxSalePercentageLabel)
        m_saleStickerMaxSalePercentageLabel->SetText(
            GameText::Format("STRI_SALES_BANNER_UPTO", GetHighestSalePercentageOnItems(packs)));
    SceneUtil::SetActive(m_navButtonObj, !forceHideNavButton && !packs.empty());
}

// Packs not on sale are passed over: 20 and 35 percent on sale beside a 50 that is not gives "35".
// The result is "0" if none is on sale, but the caller asks only when one is.
std::string UIShopCategory::GetHighestSalePercentageOnItems(const AshreaverIAPs::Packs& packs) {
    int highest = 0;
    for (const AS_IAPItem* pack : packs)
        if (pack->IsCurrentlyOnSale()) highest = std::max(highest, pack->GetSalePercentOff());
    return fmt::to_string(highest);
}
