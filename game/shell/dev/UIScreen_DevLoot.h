#pragma once

#include <string>
#include <vector>

#include "game/ui/screens/UIScreen.h"

class TextLabel;
struct ItemDatabaseItem;

// One named item in the developers' list. Pressing it grants the item in a crate.
class DevLootItemListEntry final : public Component {
public:
    static void Describe(Fields<DevLootItemListEntry>& f);

    void Init(std::string id);
    void Refresh();
    void Pressed();

private:
    const ItemDatabaseItem* Entry() const;  // looked up each time: a reset of the game makes a new database

    Ref<TextLabel> m_NameLabel, m_SlotLabel, m_TemplateLabel;

    std::string m_id;
};

class UIScreen_DevLoot final : public UIScreen {
public:
    static void Describe(Fields<UIScreen_DevLoot>& f);

    void BeginEnter() override;
    void Enter() override;
    void BackButtonPressed();

private:
    Ref<DevLootItemListEntry> m_ListEntryTemplate;  // hidden

    std::vector<Ref<DevLootItemListEntry>> m_ListEntries;
};
