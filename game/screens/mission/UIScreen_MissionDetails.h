#pragma once

#include <string_view>

#include "engine/math/Math.h"
#include "game/screens/mission/map/UIScreenBase_Map.h"

class UIMissionDetails;

// What the mission that was picked on the campaign map asks, and what it gives. Its model stays up beside the page.
class UIScreen_MissionDetails final : public UIScreenBase_Map {
public:
    static constexpr std::string_view MissionDetailsCameraName = "FEScreen_MissionDetails";
    static constexpr std::string_view CampaignMapScreenName = "CampaignMap";

    static void Describe(Fields<UIScreen_MissionDetails>& f);

    void BeginEnter() override;
    void Process(float fTimeStep) override;

private:
    Ref<UIMissionDetails> m_missionDetailsPanel;
    Ref<SceneObject> m_missionDetailsButtonBar;
    Vec3 m_missionDetailsCameraOffset;  // the map points the camera; these two are for a view without it
    Ref<SceneObject> m_missionDetailsCameraPosition;
};
