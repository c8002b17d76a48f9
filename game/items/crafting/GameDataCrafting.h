#pragma once

#include <algorithm>

#include "game/gamedata/hub/GameDataUnlocking.h"

// The forge. Its level rises with the chapters.
class GameDataCrafting {
public:
    void SetUpCraftingLevel() { m_craftingLevel = std::max(0, GameDataUnlocking::GetNumChaptersUnlocked() - 2); }
    int GetCraftingLevel() const { return m_craftingLevel; }
    void UnlockCurrentlySelectedPipeline() {}

private:
    int m_craftingLevel = 0;
};
