#pragma once

#include <algorithm>

#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/items/Forward.h"

// The forge. Its level rises with the chapters.
class GameDataCrafting {
public:
    void SetUpCraftingLevel() { m_craftingLevel = std::max(0, GameDataUnlocking::GetNumChaptersUnlocked() - 2); }
    int GetCraftingLevel() const { return m_craftingLevel; }
    void UnlockCurrentlySelectedPipeline() {}
    ItemList GetAllSlotItems() const { return {}; }

private:
    int m_craftingLevel = 0;
};
