#pragma once

#include "engine/scene/Component.h"
#include "game/items/Forward.h"

class ItemInfoPanel;
class TextLabel;

// Small panels around the forge.

// Tells all about the item that has just been forged.
class Crafting_CompletedItem final : public Component {
public:
    static void Describe(Fields<Crafting_CompletedItem>& f);

    void Refresh(const ItemPtr& item);
    ItemInfoPanel& GetItemInfo() const { return *m_itemInfo; }

private:
    Ref<ItemInfoPanel> m_itemInfo;
};

// Says how good an item the forge can make.
class Crafting_Facilities final : public Component {
public:
    static void Describe(Fields<Crafting_Facilities>& f);

    void Refresh();

private:
    Ref<TextLabel> m_facilitesInfoText;
};

// Marks the workbench in a layout.
class Crafting_Workbench final : public Component {
public:
    static void Describe(Fields<Crafting_Workbench>& f);
};
