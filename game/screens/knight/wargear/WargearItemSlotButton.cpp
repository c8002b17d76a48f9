#include "game/screens/knight/wargear/WargearItemSlotButton.h"

#include "engine/canvas/Image.h"
#include "engine/data/Fields.h"
#include "engine/render/Material.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/items/Inventory.h"
#include "game/items/InventoryItem.h"
#include "game/items/crafting/WargearAdvisor.h"
#include "game/screens/knight/wargear/UIScreen_Wargear.h"
#include "game/screens/knight/wargear/WargearSlotNotification.h"
#include "game/shell/widgets/UIIcons.h"
#include "game/ui/screens/UINavButton.h"

namespace {
constexpr Color kEmptySlotColor{0.5f, 0.5f, 0.5f, 1};
}

void WargearItemSlotButton::Describe(Fields<WargearItemSlotButton>& f) {
    f.Base<Component>();
    FIELD(m_slot);
    FIELD(m_icon).Required();
    FIELD(m_frame).Required();
    FIELD(m_gearScoreText).Required();
    FIELD(m_button).Required();
    FIELD(m_lockedImage);
    FIELD(m_pvpFlames);
    FIELD(m_badge).Required();
    FIELD(m_strongerInStore);
    OPERATION(OnPressed);
}

void WargearItemSlotButton::Refresh(ItemSlot selectedSlot, bool suppressWarnings, bool autoEquipHighlighted) {
    m_equippedItem = GameData::GetInstance().GetInventory().GetEquippedItem(m_slot);
    const bool warns = m_equippedItem && !suppressWarnings && !m_equippedItem->GetSatisfiesMissionEntryConditions();
    if (m_equippedItem)
        ShowItem(warns);
    else
        ShowEmptySlot();
    if (m_lockedImage) m_lockedImage->SetActive(!m_equippedItem);
    SceneUtil::SetActive(m_strongerInStore, WargearAdvisor::IsStrongerInStore(m_slot));

    m_button->SetSelected(selectedSlot == m_slot);
    m_button->SetHighlighted(warns && !autoEquipHighlighted && selectedSlot == ItemSlot::None);
    ShowBadge(warns, selectedSlot);
}

void WargearItemSlotButton::ShowItem(bool warns) {
    const UIIcons& icons = UIIcons::GetInstance();
    const Color warning = InventoryItem::GetWarningColor();
    m_frame->SetColor(warns ? warning : Color::White());
    m_frame->SetSprite(icons.GetWargearIcon(m_equippedItem->GetSubType(), true));
    m_icon->SetColor(warns ? warning : m_equippedItem->GetQualityColor());
    m_icon->SetSprite(icons.GetWargearIcon(m_equippedItem->GetSubType(), false));
    m_gearScoreText->Object().SetActive(true);
    m_gearScoreText->SetText(GameText::GetGearScoreString(m_equippedItem->CalcGearScore()));
    m_gearScoreText->SetColor(Color::White());
    if (!m_pvpFlames) return;
    m_pvpFlames->Object().SetActive(m_equippedItem->HasPVPStats());
    if (m_equippedItem->HasPVPStats())
        m_pvpFlames->SetMaterial(icons.GetItemQualityPVPFlameMaterial(m_equippedItem->GetQuality()));
}

void WargearItemSlotButton::ShowEmptySlot() {
    const UIIcons& icons = UIIcons::GetInstance();
    m_frame->SetColor(Color::White());
    m_frame->SetSprite(icons.GetItemSlotLockedIcon(EWargearLocked::Cutout));
    m_icon->SetColor(kEmptySlotColor);
    m_icon->SetSprite(icons.GetItemSlotLockedIcon(EWargearLocked::Normal));
    m_gearScoreText->Object().SetActive(false);
    if (m_pvpFlames) m_pvpFlames->Object().SetActive(false);
}

void WargearItemSlotButton::ShowBadge(bool warns, ItemSlot selectedSlot) {
    constexpr float kCountScale = 0.75f;
    if (warns) {
        m_badge->SetState(true, 1, false);
        m_badge->OverrideGlowColor(InventoryItem::GetWarningColor());
        m_badge->SetScale(1);
        m_badge->SetText(GameText::Get("STR_EXCLAMATION_MARK"));
        return;
    }
    ItemQuality bestQuality = ItemQuality::Common;
    const bool counts = selectedSlot != m_slot;
    const ItemList newItems =
        counts ? GameData::GetInstance().GetInventory().GetNewItemListForSlot(m_slot, bestQuality) : ItemList();
    if (newItems.empty()) return m_badge->SetState(false, 1, false);
    const int count = static_cast<int>(newItems.size());
    m_badge->OverrideGlowColor(InventoryItem::GetQualityColor(bestQuality));
    m_badge->SetScale(kCountScale);
    m_badge->SetState(true, count, false);
    m_badge->SetText(std::to_string(count));  // a warning may have left its mark
}

void WargearItemSlotButton::OnPressed() {
    if (UIScreen_Wargear* screen = UIScreen_Wargear::GetInstance()) screen->OnSlotButtonPressed(m_slot);
}

void WargearOverallSlot::Describe(Fields<WargearOverallSlot>& f) {
    f.Base<Component>();
    FIELD(m_gearRatingText);
    FIELD(m_selectedImage);
    OPERATION(OnPressed);
}

void WargearOverallSlot::Refresh(bool selected) {
    if (m_selectedImage) m_selectedImage->SetActive(selected);
    if (m_gearRatingText)
        m_gearRatingText->SetText(
            GameText::Format("STR_GEAR_RATING_X", GameData::GetInstance().GetPlayerData().GetGearScore()));
}

void WargearOverallSlot::OnPressed() {
    if (UIScreen_Wargear* screen = UIScreen_Wargear::GetInstance()) screen->OnSlotButtonPressed(ItemSlot::None);
}
