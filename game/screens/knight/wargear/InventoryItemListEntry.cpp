/*
 * Fills one pooled row with an item's looks and reports what the player does with it. ShowItem
 * sets the colours, then the badge, arrows, dots and scrap button, each according to the mode
 * flags. Presses, scrapping and dragging go to m_itemList, if it is set, which passes them on to
 * its receiver. Touching an item in any of these ways first takes away its new flag, while items
 * that were merely seen wait for the list's ClearNewFlags, which reads the m_wasSeen kept here.
 */
#include "game/screens/knight/wargear/InventoryItemListEntry.h"

#include <cstdlib>

#include "engine/canvas/Image.h"
#include "engine/data/Fields.h"
#include "engine/render/Material.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/CoreValues.h"
#include "game/gamedata/hub/GameData.h"
#include "game/hud/tutorials/TutorialCallOut.h"
#include "game/items/InventoryItem.h"
#include "game/liveops/guidance/ZRInterventionSystem.h"
#include "game/screens/knight/wargear/InventoryItemList.h"
#include "game/screens/knight/wargear/ItemUpgradeDots.h"
#include "game/screens/knight/wargear/WargearSlotNotification.h"
#include "game/shell/widgets/UIIcons.h"
#include "game/ui/widgets/ZRUIHoldableScreenButton.h"

void InventoryItemListEntry::Describe(Fields<InventoryItemListEntry>& f) {
    f.Base<ZRPoolable>();
    FIELD(m_nameLabel);
    FIELD(m_gearScoreLabel);
    FIELD(m_selectedFrame);
    FIELD(m_iconBG);
    FIELD(m_icon);
    FIELD(m_pvpFlames);
    FIELD(m_mainButton);
    FIELD(m_scrapButton);
    FIELD(m_itemList);
    FIELD(m_comparisonArrows);
    FIELD(m_upgradeDots);
    FIELD(m_equippedMarker);
    FIELD(m_newItemBadge);
    OPERATION(OnPressed);
    OPERATION(OnCancel);
    OPERATION(OnScrapStarted);
    OPERATION(OnScrap);
    OPERATION(EndScrap);
    OPERATION(OnDragStart);
    OPERATION(OnDragEquip);
    OPERATION(OnDragEnd);
}

void WargearItemListEntry::Describe(Fields<WargearItemListEntry>& f) { f.Base<InventoryItemListEntry>(); }

void CraftingItemListEntry::Describe(Fields<CraftingItemListEntry>& f) { f.Base<InventoryItemListEntry>(); }

// Sets each part that the row has, shown or hidden, because a reused row still carries the look of
// its last item. A null item is stored and nothing else changes.
void InventoryItemListEntry::ShowItem(ItemPtr item, const ItemPtr& equippedItem, InventoryItemListMode mode,
                                      bool selected) {
    m_item = std::move(item);
    if (!m_item) return;

    const bool warns = CheckModeFlag(mode, InventoryItemListMode::RequirementsWarning) &&
                       !m_item->GetSatisfiesMissionEntryConditions();
    // The name and icon normally have the quality colour and the other parts white. A failed
    // requirement turns both sets to the warning colour, except the icon's background, which stays
    // white.
    const Color nameColor = warns ? InventoryItem::GetWarningColor() : m_item->GetQualityColor();
    const Color neutralColor = warns ? InventoryItem::GetWarningColor() : Color::White();

    const UIIcons& icons = UIIcons::GetInstance();
    if (m_nameLabel) {
        m_nameLabel->SetText(m_item->GetNameText_NoColour());
        m_nameLabel->SetColor(nameColor);
    }
    if (m_gearScoreLabel) {
        m_gearScoreLabel->SetText(GameText::GetGearScoreString(m_item->CalcGearScore()));
        m_gearScoreLabel->SetColor(neutralColor);
    }
    if (m_iconBG) {
        m_iconBG->SetSprite(icons.GetWargearIconSmall(m_item->GetSubType(), true));
        m_iconBG->SetColor(Color::White());
    }
    if (m_icon) {
        m_icon->SetSprite(icons.GetWargearIconSmall(m_item->GetSubType(), false));
        m_icon->SetColor(nameColor);
    }
    if (m_pvpFlames) {
        m_pvpFlames->Object().SetActive(m_item->HasPVPStats());
        if (m_item->HasPVPStats()) m_pvpFlames->SetMaterial(icons.GetItemQualityPVPFlameMaterial(m_item->GetQuality()));
    }
    if (Image* image = m_mainButton ? m_mainButton->Object().Get<Image>() : nullptr) image->SetColor(neutralColor);

    SetSelected(false, false);
    // The list sets this again once the row is fully in view; without the reset, the next item
    // would count as seen because of the last one.
    m_wasSeen = false;
    ShowNewBadge(mode);
    // Passing no item makes the comparison 0, which hides the arrows in modes without them.
    ShowComparison(CheckModeFlag(mode, InventoryItemListMode::ShowComparisonArrows) ? equippedItem : nullptr,
                   neutralColor);
    const bool showsDots = CheckModeFlag(mode, InventoryItemListMode::ShowUpgradeDots);
    if (m_upgradeDots) m_upgradeDots->SetUp(showsDots ? m_item->GetMaxNumUpgrades() : 0, m_item->GetNumUpgrades(), 0);
    ShowScrapButton(mode);
    if (m_selectedFrame) m_selectedFrame->SetActive(selected);
    if (m_equippedMarker) m_equippedMarker->SetActive(m_item->IsEquipped());
}

void InventoryItemListEntry::ShowNewBadge(InventoryItemListMode mode) {
    if (!m_newItemBadge) return;
    const bool isNew = CheckModeFlag(mode, InventoryItemListMode::DisplayNew) && m_item->IsNew();
    m_newItemBadge->Object().SetActive(isNew);
    if (!isNew) return;
    m_newItemBadge->OverrideGlowColor(m_item->GetQualityColor());
    m_newItemBadge->SetState(true, -1, false);  // its text stays as it is laid out
}

void InventoryItemListEntry::ShowComparison(const ItemPtr& equippedItem, Color neutralColor) {
    const ItemStats* stats = m_item->GetStats();
    const ItemStats* wornStats = equippedItem ? equippedItem->GetStats() : nullptr;
    // The size says how many arrows show and the sign which way they point: -2 shows the first two
    // turned upside down and hides the third. Anything from 3 up shows all three. Without stats on
    // both sides it is 0 and none show.
    const int comparison = stats && wornStats ? stats->Compare(*wornStats) : 0;
    for (int i = 0; i < static_cast<int>(m_comparisonArrows.size()); ++i) {
        Image* arrow = m_comparisonArrows[i];
        if (!arrow) continue;
        const bool shown = i < std::abs(comparison);
        arrow->Object().SetActive(shown);
        if (!shown) continue;
        arrow->SetColor(neutralColor);
        arrow->Object().SetLocalScale({1, comparison > 0 ? 1 : -1, 1});
    }
}

void InventoryItemListEntry::ShowScrapButton(InventoryItemListMode mode) {
    if (!m_scrapButton) return;
    // A worn item never offers scrapping, whatever the mode.
    const bool shown = CheckModeFlag(mode, InventoryItemListMode::ScrappingAllowed) && !m_item->IsEquipped() &&
                       GameData::GetInstance().IsFeatureUnlocked(FeatureAccess::Scrapping);
    m_scrapButton->Object().SetActive(shown);
    // The rates are looked up by quality, so there must be one for each quality an item can have.
    if (shown) m_scrapButton->Reset(CoreValues::Get().ScrappingRates.at(static_cast<size_t>(m_item->GetQuality())));
}

void InventoryItemListEntry::SetSelected(bool selected, bool highlight) {
    // In a mode without HighlightSelected the list still tracks its selection, but no frame
    // appears.
    if (m_selectedFrame) m_selectedFrame->SetActive(selected && highlight);
}

void InventoryItemListEntry::ForgetNew() {
    if (m_newItemBadge) m_newItemBadge->Object().SetActive(false);
    // A save is requested only when the flag really changes, so repeated presses on a known item
    // cost none.
    if (!m_item || !m_item->IsNew()) return;
    m_item->SetNew(false);
    GameData::GetInstance().RequestSaveGame();
}

void InventoryItemListEntry::OnPressed() {
    // Comes before the list is told, because the row may be refilled during that call and the flag
    // of another item would then be cleared.
    ForgetNew();
    if (m_itemList) m_itemList->OnItemSelected(*this);
}

void InventoryItemListEntry::OnCancel() {
    if (m_itemList) m_itemList->OnItemDeselected(*this);
}

void InventoryItemListEntry::OnScrapStarted() {
    ForgetNew();
    if (m_itemList) m_itemList->OnItemScrapStart(*this);
}

void InventoryItemListEntry::OnScrap() {
    if (m_itemList) m_itemList->OnItemScrapped(*this);
}

// Only resets the button; the list ends its own hold in EndScrapItem before calling this.
void InventoryItemListEntry::EndScrap() {
    if (m_scrapButton) m_scrapButton->Reset(0);
}

void InventoryItemListEntry::OnDragStart() {
    // Locked while the proxy is dragged in its place. OnDragEnd unlocks it, and SetUpRow does so
    // earlier if the list is refilled in between.
    if (m_mainButton) m_mainButton->SetInteractable(false);
    ForgetNew();
    if (m_itemList) m_itemList->OnItemDragStart(*this);
}

void InventoryItemListEntry::OnDragEquip() {
    // The list hears of it first, so the call-out and the guidance are updated after the receiver
    // has dealt with the equipping.
    if (m_itemList) m_itemList->OnItemEquipped(*this);
    TutorialCallOut::CloseCurrent();
    ZRInterventionSystem::Refresh();
}

void InventoryItemListEntry::OnDragEnd() {
    if (m_itemList) m_itemList->OnItemDragEnd(*this);
    if (m_mainButton) m_mainButton->SetInteractable(true);
}

// Lets go of the item only; labels and images keep their old look until the next ShowItem.
void InventoryItemListEntry::OnReturnToPool() { m_item = nullptr; }
