#pragma once

#include "engine/scene/Component.h"

// On a row of the crate-opening screen's list: tells the screen when the row is tapped.
class LootItemListEntry final : public Component {
public:
    static void Describe(Fields<LootItemListEntry>& f);

    void OnPressed();
};
