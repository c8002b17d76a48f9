#pragma once

#include "engine/scene/Component.h"
#include "game/items/ItemEnums.h"

// A panel of links to the knight's slots, which follows the slot that the wargear screen has selected.
class WargearHotlinksBase : public Component {
public:
    static void Describe(Fields<WargearHotlinksBase>& f);

    virtual void Refresh(ItemSlot /*selectedSlot*/) {}
};
