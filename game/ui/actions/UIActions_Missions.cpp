#include "game/ui/actions/UIActions_Missions.h"

#include "engine/core/PerRun.h"
#include "engine/data/Fields.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/screens/knight/loot/UIScreen_OpenSalvage.h"
#include "game/shell/FrontEnd.h"
#include "game/ui/actions/UIActions.h"

namespace {

struct MissionSelection {
    int m_selectedMissionIndex = -1;
    int m_selectedChallengeIndex = -1;
};

void PrepareToPlay(GameData& data, GameDataChallenge& challenge) {
    if (challenge.IsPatrol()) {
        data.SetJustPlayedPatrol();
    } else if (challenge.IsStory()) {
        data.SetJustPlayedStory();
    }
    data.SetSelectedChallenge(&challenge);
    challenge.ClearNewlyUnlocked();
    if (!data.AutoLoadoutEnabled) return;
    data.ForceEquipRecommendedItemsForCurrentChallenge();
    data.GetInventory().EquipItem(nullptr);  // shows the new wargear on the knight
}

void FakeMission(int mission, int challenge) {
    GameDataUnlocking::ApplyFakeMissionResults(mission, challenge);
    GameData::GetInstance().GetInventory().GivePlayerRandomCrates();
    if (!UIScreen_OpenSalvage::EnterSalvageScreen({}, nullptr, {})) UIActions::GoToScreen("CampaignMap");
}

}  // namespace

void UIActions_Missions::Describe(Fields<UIActions_Missions>& f) {
    f.Base<Component>();
    OPERATION(SetCurrentMission);
    OPERATION(SetSelectedChallengeIndex);
    OPERATION(EnterMission);
}

void UIActions_Missions::OnCreated() {
    if (!s_instance) s_instance = this;
}

int UIActions_Missions::GetSelectedMissionIndex() { return PerRun<MissionSelection>().m_selectedMissionIndex; }

void UIActions_Missions::SetCurrentMission(int missionIndex) {
    PerRun<MissionSelection>().m_selectedMissionIndex = missionIndex;
}

int UIActions_Missions::GetSelectedChallengeIndex() { return PerRun<MissionSelection>().m_selectedChallengeIndex; }

void UIActions_Missions::SetSelectedChallengeIndex(int challengeIndex) {
    PerRun<MissionSelection>().m_selectedChallengeIndex = challengeIndex;
}

void UIActions_Missions::SelectNoChallenge() { SetSelectedChallengeIndex(-1); }

void UIActions_Missions::EnterMission() {
    GameData& data = GameData::GetInstance();
    const auto [missionIndex, challengeIndex] = PerRun<MissionSelection>();
    GameDataLevel* level = data.GetLevel(missionIndex);
    if (!level) return;

    const bool enabled = GameDataUnlocking::GetLevelEnabled(missionIndex);
    if (enabled) data.SetSelectedLevel(level);
    GameDataChallenge* challenge = level->GetChallenge(challengeIndex);
    if (!challenge) return;
    if (enabled) PrepareToPlay(data, *challenge);

    if (data.FakeMissionsEnabled) return FakeMission(missionIndex, challengeIndex);
    if (enabled && FrontEnd::GetInstance()) FrontEnd::GetInstance()->ExitFE();
}
