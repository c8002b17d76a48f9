#include "game/shell/dev/UIScreen_DevLoot.h"

#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/items/Inventory.h"
#include "game/items/InventoryItem.h"
#include "game/items/generation/ItemGenerator.h"
#include "game/screens/knight/loot/UIScreen_OpenSalvage.h"
#include "game/shell/FrontEnd.h"
#include "game/shell/dev/DevLabel.h"
#include "game/ui/screens/ZRUIScreenManager.h"

void DevLootItemListEntry::Describe(Fields<DevLootItemListEntry>& f) {
    f.Base<Component>();
    FIELD(m_NameLabel);
    FIELD(m_SlotLabel);
    FIELD(m_TemplateLabel);
    OPERATION(Pressed);
}

const ItemDatabaseItem* DevLootItemListEntry::Entry() const {
    return GameData::GetInstance().GetItemGenerator().GetItemDatabase().FindItem(m_id);
}

void DevLootItemListEntry::Init(std::string id) {
    m_id = std::move(id);
    Refresh();
}

void DevLootItemListEntry::Refresh() {
    const ItemDatabaseItem* entry = Entry();
    if (!entry) return;
    WriteLabel(m_NameLabel, GameText::Get(entry->m_name));
    if (m_NameLabel) m_NameLabel->SetColor(InventoryItem::GetQualityColor(entry->GetDefaultQuality()));
    WriteLabel(m_SlotLabel, std::string(EnumName(entry->m_slot)));
    WriteLabel(m_TemplateLabel, entry->m_template);
}

void DevLootItemListEntry::Pressed() {
    const ItemDatabaseItem* entry = Entry();
    if (!entry) return;
    GameData& data = GameData::GetInstance();
    const auto crate = std::make_shared<InventoryItem>(ItemSlot::None, entry->GetDefaultQuality(),
                                                       data.GetPlayerData().GetCurrentLevel());
    crate->SetAsCrate(ItemCrateType::Supply);
    crate->SetItemId(m_id);
    data.GetInventory().AddItem(crate);
    UIScreen_OpenSalvage::EnterSalvageScreen();
}

void UIScreen_DevLoot::Describe(Fields<UIScreen_DevLoot>& f) {
    f.Base<UIScreen>();
    FIELD(m_ListEntryTemplate);
    OPERATION(BackButtonPressed);
}

void UIScreen_DevLoot::BeginEnter() {
    if (FrontEnd* frontEnd = FrontEnd::GetInstance()) frontEnd->ChangeCamera("Default", false);
}

void UIScreen_DevLoot::Enter() {
    if (!m_ListEntries.empty() || !m_ListEntryTemplate) return;
    for (const ItemDatabaseItem& item : GameData::GetInstance().GetItemGenerator().GetItemDatabase().GetItems()) {
        DevLootItemListEntry& entry = CopyOf(*m_ListEntryTemplate, {.parent = m_ListEntryTemplate->Object().Parent()});
        entry.Init(item.m_id);
        entry.Object().SetName(item.m_id);
        entry.Object().SetActive(true);
        m_ListEntries.emplace_back(&entry);
    }
}

void UIScreen_DevLoot::BackButtonPressed() { ZRUIScreenManager::GoBackToScreen("DevMenu"); }
