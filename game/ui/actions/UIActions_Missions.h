#pragma once

#include "engine/scene/Component.h"

// Which mission and which of its challenges the player has picked, and the way into it. The choice is the run's, so it
// is still there after the mission.
class UIActions_Missions final : public Component {
public:
    static void Describe(Fields<UIActions_Missions>& f);
    static UIActions_Missions* GetInstance() { return s_instance; }

    void OnCreated() override;

    // Indices into the campaign's levels and that level's challenges; -1 for none.
    static int GetSelectedMissionIndex();
    static void SetCurrentMission(int missionIndex);
    static int GetSelectedChallengeIndex();
    static void SetSelectedChallengeIndex(int challengeIndex);
    static void SelectNoChallenge();  // or the forge's prices would follow what the last one asked of the knight

    static void EnterMission();  // with the developers' fake missions it is won on the spot

private:
    static inline Ref<UIActions_Missions> s_instance;
};
