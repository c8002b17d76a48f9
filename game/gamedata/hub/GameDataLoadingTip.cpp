/*
 * Unlocks a loading tip once its level opens and keeps its other wordings by kind, with an empty
 * optional standing for none.
 */
#include "game/gamedata/hub/GameDataLoadingTip.h"

#include "game/gamedata/hub/GameDataUnlocking.h"

// The flag is tested first, so an unlocked tip stays unlocked.
void GameDataLoadingTip::TryUnlock() { m_unlocked = m_unlocked || GameDataUnlocking::GetLevelUnlocked(m_levelIndex); }

void GameDataLoadingTip::SetSubTip(SubTipEnum kind, std::optional<std::string> stringID) {
    if (stringID)
        m_subTips[kind] = std::move(*stringID);
    else
        m_subTips.erase(kind);
}

std::optional<std::string> GameDataLoadingTip::GetSubTip(SubTipEnum kind) const {
    const auto found = m_subTips.find(kind);
    return found == m_subTips.end() ? std::nullopt : std::optional(found->second);
}
