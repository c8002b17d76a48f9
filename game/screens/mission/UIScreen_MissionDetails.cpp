/*
 * Fills the details panel as the page begins to open, after the map has selected its focus
 * mission, and keeps panel and map up to date each frame. The panel's own upkeep runs only while
 * the screen is active; the map's display is updated in the other states too, if there is a map.
 */
#include "game/screens/mission/UIScreen_MissionDetails.h"

#include <utility>

#include "engine/data/Fields.h"
#include "game/liveops/multiplayer/LeaderboardPanel.h"
#include "game/screens/mission/UIMissionDetails.h"
#include "game/screens/mission/map/MapElements.h"
#include "game/screens/mission/map/UIScreen_CampaignMap.h"
#include "game/ui/screens/ZRUIScreenManager.h"

void UIScreen_MissionDetails::Describe(Fields<UIScreen_MissionDetails>& f) {
    f.Base<UIScreenBase_Map>();
    FIELD(m_missionDetailsPanel).Required();
    FIELD(m_missionDetailsButtonBar);
    FIELD(m_missionDetailsCameraOffset);
    FIELD(m_missionDetailsCameraPosition);
}

void UIScreen_MissionDetails::BeginEnter() {
    UIScreenBase_Map::BeginEnter();
    if (MapElements* map = MapElements::GetInstance()) map->SelectFocusMission();
    const ZRUIScreen* leaving = ZRUIScreenManager::GetInstance().GetCurrentScreen();
    // Read and cleared in one go, so the flag counts for this opening only. The panel's second
    // argument is true only when coming from the campaign map without a chosen challenge.
    const bool isChosen = std::exchange(UIScreen_CampaignMap::NextOpening().s_challengeIsChosen, false);
    m_missionDetailsPanel->Refresh(true, !isChosen && leaving && leaving->GetName() == CampaignMapScreenName);
}

void UIScreen_MissionDetails::Process(float fTimeStep) {
    UIScreenBase_Map::Process(fTimeStep);
    if (GetState() == ZRUIScreenState::Active) {
        if (LeaderboardPanel* panel = m_missionDetailsPanel->GetLeaderboardPanel())
            panel->ProcessKnightProfileRequests();
        m_missionDetailsPanel->UpdateLeaderboardButtonState();
        m_missionDetailsPanel->FollowRepairs();
        m_missionDetailsPanel->FitToScreen();
    }
    UpdateState();
    if (MapElements* map = MapElements::GetInstance()) map->UpdateMapDisplay();
}
