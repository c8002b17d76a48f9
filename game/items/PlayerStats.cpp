/*
 * Formats the own player's loadout statistics as text for an info panel, one value per line.
 * OwnStats fetches them from GameData on each call, and the full text joins the three columns from
 * left to right.
 */
#include "game/items/PlayerStats.h"

#include "game/foundation/text/Culture.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevelling.h"
#include "game/gamedata/hub/GameDataPlayer.h"

namespace {

const PlayerStats& OwnStats() { return GameData::GetInstance().GetPlayerData().GetStats(); }

}  // namespace

std::string PlayerStats::GetInfoPanelText() {
    return GetInfoPanelText_SplitLeft() + "\n" + GetInfoPanelText_SplitCentre() + "\n" + GetInfoPanelText_SplitRight();
}

std::string PlayerStats::GetInfoPanelText_SplitLeft() {
    const PlayerStats& stats = OwnStats();
    const float hitPoints = GameDataLevelling::GetPlayerBaseHP() * stats.m_fHPScale;
    return Culture::Format("{0:n0}\n{1:n0}\n{2:p1}", hitPoints, stats.m_iItemToughness, stats.m_fToughnessAsPercentage);
}

std::string PlayerStats::GetInfoPanelText_SplitCentre() {
    // The scale is a factor, so 1 is taken off to show the bonus alone: 1.25 gives 25%.
    return Culture::Format("{0:n0}\n{1:p1}", OwnStats().m_iItemStrength, OwnStats().m_fBaseDamageScale - 1);
}

std::string PlayerStats::GetInfoPanelText_SplitRight() {
    return Culture::Format("{0:p1}\n{1:p1}", OwnStats().m_fCritChance, OwnStats().m_fCritDamage);
}
