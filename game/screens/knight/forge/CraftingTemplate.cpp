/*
 * Draws one kind of wargear as a button in the forge, and makes that kind the target of the
 * selected pipeline when it is pressed. SetSubType has to come before Refresh, which looks the
 * kind up and works out m_locked and m_available; OnPressed and IsAvailable then go by those flags
 * until the next Refresh. The worn item is also read during Refresh, so a change of equipment
 * shows only after another one.
 */
#include "game/screens/knight/forge/CraftingTemplate.h"

#include "engine/canvas/Image.h"
#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/items/Inventory.h"
#include "game/items/InventoryItem.h"
#include "game/items/crafting/GameDataCrafting.h"
#include "game/items/knight/WargearDatabase.h"
#include "game/liveops/guidance/ZRInterventionSystem.h"
#include "game/screens/knight/forge/ForgeAccess.h"
#include "game/screens/knight/forge/ItemIcons.h"
#include "game/screens/knight/forge/UIScreen_Crafting.h"
#include "game/ui/screens/ZRUIScreenButton.h"

void CraftingTemplate::Describe(Fields<CraftingTemplate>& f) {
    f.Base<Component>();
    FIELD(m_wargearDefIndex);
    FIELD(m_iconImageBG).Required();
    FIELD(m_iconImage).Required();
    FIELD(m_lockedImage).Required();
    FIELD(m_button).Required();
    FIELD(m_typeText).Required();
    FIELD(m_equippedItemIconBG).Required();
    FIELD(m_equippedItemIcon).Required();
    FIELD(m_gearScoreText).Required();
    OPERATION(OnPressed);
}

void CraftingTemplate::Refresh(ItemSlot filter) {
    const WargearItemDef* def = WargearDatabase::GetItemDef(m_wargearDefIndex);
    m_available = def && def->availableForCrafting;
    // A kind that is unlocked but cannot be crafted stays visible with its button off, while one
    // without a definition counts as locked.
    m_locked = !m_available && !(def && def->unlocked);
    Object().SetActive(!m_locked);
    m_lockedImage->SetActive(m_locked);
    m_iconImageBG->Object().SetActive(!m_locked);
    m_typeText->Object().SetActive(!m_locked);
    // Past this point def cannot be null, since a missing one sets m_locked.
    if (m_locked) return;

    m_typeText->SetText(GameText::Get(def->GetStringID()));
    ItemIcons::Show(*m_iconImageBG, *m_iconImage, m_wargearDefIndex);
    m_button->SetInteractable(m_available && (filter == ItemSlot::None || filter == def->slot));
    ShowEquippedItem();
}

void CraftingTemplate::ShowEquippedItem() {
    // The definition needs no null test here, because Refresh returns before this call when there
    // is none.
    const ItemSlot slot = WargearDatabase::GetItemDef(m_wargearDefIndex)->slot;
    const ItemPtr worn = GameData::GetInstance().GetInventory().GetEquippedItem(slot);
    // Several kinds can share a slot, so the worn item must also be of this very kind.
    const bool shown = worn && worn->GetSubType() == m_wargearDefIndex;
    m_gearScoreText->SetText(shown ? GameText::GetGearScoreString(worn->CalcGearScore()) : "");
    if (shown)
        ItemIcons::Show(*m_equippedItemIconBG, *m_equippedItemIcon, *worn);
    else
        ItemIcons::Hide(*m_equippedItemIconBG, *m_equippedItemIcon);
}

bool CraftingTemplate::IsAvailable() const { return !m_locked && m_button->IsInteractable(); }

float CraftingTemplate::GetCentreIfUnlocked() const { return IsAvailable() ? Object().LocalPosition().x : 0; }

void CraftingTemplate::OnPressed() {
    GameDataCraftingPipeline* pipeline = forge::Pipelines().GetCurrentlySelectedPipeline();
    if (m_locked || !m_available || !pipeline) return;
    // The target has to be set before the screen is redrawn, or the redraw would still show the
    // old one.
    pipeline->SetTargetSubType(m_wargearDefIndex);
    if (UIScreen_Crafting* screen = UIScreen_Crafting::GetInstance()) screen->RefreshAll();
    ZRInterventionSystem::Refresh();
}
