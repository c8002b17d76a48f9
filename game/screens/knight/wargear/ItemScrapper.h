#pragma once

#include "engine/scene/Component.h"

class InventoryItemListEntry;
class UIRect;

// The piston that closes over a row while the player holds its scrap button.
class ItemScrapper final : public Component {
public:
    static void Describe(Fields<ItemScrapper>& f);

    void Begin(InventoryItemListEntry& row);
    void End();

    void OnCreated() override;
    void OnLateFrame(float dt) override;

private:
    Ref<UIRect> m_target;  // as large as a row
    Ref<UIRect> m_piston;

    Ref<InventoryItemListEntry> m_row;  // none while it rests
    float m_minWidth = 0;               // canvas units, of the open piston
};
