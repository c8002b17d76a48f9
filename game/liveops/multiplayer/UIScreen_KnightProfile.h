#pragma once

#include "engine/core/Service.h"
#include "game/items/ItemEnums.h"

// The page on which another player's knight is looked at, for as long as it is loaded.
class UIScreen_KnightProfile : public Service<UIScreen_KnightProfile> {
public:
    virtual ~UIScreen_KnightProfile() = default;
    virtual void OnSlotTapped(ItemSlot slot) = 0;  // None for an empty one
};
