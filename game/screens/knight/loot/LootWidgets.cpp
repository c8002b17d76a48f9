#include "game/screens/knight/loot/LootWidgets.h"

#include <fmt/format.h>

#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/RealTime.h"
#include "game/gamedata/hub/GameData.h"
#include "game/items/Inventory.h"
#include "game/items/InventoryItem.h"
#include "game/screens/knight/wargear/WargearItemInfoPanel.h"
#include "game/ui/actions/UIActions.h"

void UILootCrate::Describe(Fields<UILootCrate>& f) {
    f.Base<Component>();
    FIELD(Description).Required();
    FIELD(Quantity).Required();
    FIELD(Level).Required();
}

void UILootCrate::Init(const InventoryItem& crate, int count) {
    Quantity->Object().SetActive(count > 1);
    Quantity->SetText(fmt::format("{}", count));
    Level->Object().SetActive(crate.GetLevel() > 0 && count < 2);
    Level->SetText(fmt::format("{}", crate.GetLevel()));
    Description->SetText(crate.GetNameText());
}

void UISpinCrate::Describe(Fields<UISpinCrate>& f) { f.Base<Component>(); }

void UISpinCrate::OnFrame(float) {
    constexpr float kTurn = 45;  // degrees per second
    const Quat turn = Math::AngleAxis(kTurn * RealTime::deltaTime(), Math::kUp);
    Object().SetLocalRotation(Object().LocalRotation() * turn);
}

void UIDialog_SalvageItemReceived::Describe(Fields<UIDialog_SalvageItemReceived>& f) {
    f.Base<ZRUIDialogBase>();
    FIELD(ItemViewRoot).Required();
    FIELD(ItemDetails).Required();
    OPERATION(KeepItemButton);
    OPERATION(EquipItemButton);
    OPERATION(ScrapItemButton);
}

void UIDialog_SalvageItemReceived::Open() {
    ZRUIDialogBase::Open();
    ItemViewRoot->SetActive(true);
    if (m_displayedItem) ItemDetails->ShowItem(m_displayedItem, WargearItemInfoPanel::TitleModes::SlotName);
}

void UIDialog_SalvageItemReceived::Close() { ZRUIDialogBase::Close(); }

void UIDialog_SalvageItemReceived::KeepItemButton() {
    m_displayedItem = nullptr;
    Close();
}

void UIDialog_SalvageItemReceived::EquipItemButton() {
    if (const ItemPtr item = std::exchange(m_displayedItem, nullptr))
        GameData::GetInstance().GetInventory().EquipByChoice(item);
    Close();
}

void UIDialog_SalvageItemReceived::ScrapItemButton() {
    if (const ItemPtr item = std::exchange(m_displayedItem, nullptr)) {
        UIActions::ScrapItem(item);
        GameData::GetInstance().RequestSaveGame();
    }
    Close();
}
