#pragma once

#include "engine/scene/Component.h"
#include "game/items/Forward.h"
#include "game/ui/dialogs/ZRUIDialogBase.h"

class TextLabel;
class WargearItemInfoPanel;

// Names some crates of a kind.
class UILootCrate final : public Component {
public:
    static void Describe(Fields<UILootCrate>& f);

    void Init(const InventoryItem& crate, int count);

private:
    Ref<TextLabel> Description;
    Ref<TextLabel> Quantity;  // of more than one
    Ref<TextLabel> Level;     // of a single one that has one
};

// Turns its object about its own upright axis, whether or not the game stands still.
class UISpinCrate final : public Component {
public:
    static void Describe(Fields<UISpinCrate>& f);

    void OnFrame(float dt) override;
};

// Shows an item that was found, and asks whether to keep, wear or scrap it.
class UIDialog_SalvageItemReceived final : public ZRUIDialogBase {
public:
    static void Describe(Fields<UIDialog_SalvageItemReceived>& f);

    void SetItem(ItemPtr item) { m_displayedItem = std::move(item); }  // before it opens
    void KeepItemButton();
    void EquipItemButton();
    void ScrapItemButton();

    using ZRUIDialogBase::Open;
    void Open() override;
    void Close() override;

private:
    Ref<SceneObject> ItemViewRoot;
    Ref<WargearItemInfoPanel> ItemDetails;

    ItemPtr m_displayedItem;
};
