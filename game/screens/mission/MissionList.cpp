/*
 * Builds the list of missions on offer and starts the one that is chosen. Whenever the list is
 * enabled it drops its old rows, brings the patrols' unlocking up to date and copies the template
 * row for each challenge that passes IsOffered. A row stores just the indices of its level and
 * challenge and looks both up again when it needs them. While its patrol recharges, a row cannot
 * be pressed and counts down frame by frame.
 */
#include "game/screens/mission/MissionList.h"

#include <fmt/core.h>

#include "engine/canvas/CanvasGroup.h"
#include "engine/data/Fields.h"
#include "engine/scene/Scenes.h"
#include "engine/text/TextLabel.h"
#include "engine/widgets/ScrollArea.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/gamedata/records/GameDataPatrol.h"
#include "game/ui/actions/UIActions_Missions.h"
#include "game/ui/screens/UINavButton.h"

namespace mission_list {

constexpr float kUnlit = 0.15f;  // alpha of a star that is still to be won

bool IsOffered(const GameDataLevel& level, const GameDataChallenge& challenge) {
    if (!level.GetEnabled() || !Scenes::CanLoad(level.GetEnvScene())) return false;
    // A patrol needs only to be unlocked. The other challenges must also be neither periodic nor
    // the prologue, and a gameplay scene that they name must be loadable; an empty name asks for
    // none.
    if (challenge.IsPatrol()) return challenge.GetUnlocked();
    return challenge.GetUnlocked() && !challenge.IsPeriodicChallenge() &&
           challenge.GetSpecialMissionType() != SpecialMissionType::Prologue &&
           (challenge.GetGameplayScene().empty() || Scenes::CanLoad(challenge.GetFullGameplaySceneName()));
}

}  // namespace mission_list

void MissionListRow::Describe(Fields<MissionListRow>& f) {
    f.Base<Component>();
    FIELD(m_button).Required();
    FIELD(m_title).Required();
    FIELD(m_goal).Required();
    FIELD(m_stars).Required();
    OPERATION(Start);
}

void MissionListRow::Show(int levelIndex, int challengeIndex) {
    m_levelIndex = levelIndex;
    m_challengeIndex = challengeIndex;
    const GameDataLevel& level = *GameData::GetInstance().GetLevel(levelIndex);
    const GameDataChallenge& challenge = *level.GetChallenge(challengeIndex);
    // The patrol is refreshed before its recharge is read, so the row shows the state after the
    // refresh.
    if (GameDataPatrol* patrol = level.GetPatrol()) {
        if (patrol->NeedsRefresh()) patrol->Refresh();
        m_isRecharging = !patrol->HasRecharged();
    }
    const std::string name = level.GetMissionTitle();
    // The first challenge goes by the level's title alone; later ones add their own name after a
    // colon.
    m_title->SetText(challengeIndex == 0 ? name : fmt::format("{}: {}", name, GameText::Get(challenge.GetName())));
    m_goal->SetText(GameText::Get(challenge.GetShortDesc()));
    m_button->SetInteractable(!m_isRecharging);
    m_button->SetHighlighted(challengeIndex == 0 && !challenge.IsPatrol() && challenge.GetBestStars() == 0);
    m_stars->SetActive(!challenge.IsPatrol());
    // With 2 best stars and 3 children, the first two get alpha 1 and the last gets 0.15.
    for (int i = 0; i < m_stars->ChildCount(); ++i)
        m_stars->Child(i).Get<CanvasGroup>()->SetAlpha(i < challenge.GetBestStars() ? 1 : mission_list::kUnlit);
    // The two IDs give each copy a name of its own in place of the template's.
    Object().SetName(fmt::format("{} {}", level.GetID(), challenge.GetID()));
    Object().SetActive(true);
}

void MissionListRow::OnFrame(float /*dt*/) {
    // Show sets this flag only where it found a patrol, which is why the next line uses the patrol
    // without a test.
    if (!m_isRecharging) return;
    const GameDataPatrol& patrol = *GameData::GetInstance().GetLevel(m_levelIndex)->GetPatrol();
    // Show reads the patrol afresh and puts back the title and goal that the countdown had
    // overwritten.
    if (patrol.HasRecharged()) return Show(m_levelIndex, m_challengeIndex);
    m_title->SetText(GameText::Get("STR_FINDING_NEW_SECTOR"));
    m_goal->SetText(GameText::GetHoursMinsSecs(patrol.GetRechargeTimeRemaining()));
}

void MissionListRow::Start() const {
    // The indices are copied into the callback, so it does not need this row to exist any more
    // when it runs.
    GameData::GetInstance().GetPlayerData().DoIntegrityCheckForMissionStart(
        [level = m_levelIndex, challenge = m_challengeIndex] {
            if (GameDataPatrol* patrol = GameData::GetInstance().GetLevel(level)->GetPatrol())
                patrol->SetAppropriateEnemyLevel();
            // Both choices must be made before EnterMission, which is handed neither of them.
            UIActions_Missions::SetCurrentMission(level);
            UIActions_Missions::SetSelectedChallengeIndex(challenge);
            UIActions_Missions::EnterMission();
        });
}

void MissionList::Describe(Fields<MissionList>& f) {
    f.Base<Component>();
    FIELD(m_row).Required();
}

void MissionList::OnEnabled() {
    // The exchange empties m_rows before anything is destroyed, and the test skips rows that are
    // already gone.
    for (SceneObject* row : std::exchange(m_rows, {}))
        if (row) row->DestroyNow();
    // Has to come before the rows are made, because IsOffered reads what is unlocked.
    GameDataUnlocking::UpdatePatrolUnlocking();
    const GameData& data = GameData::GetInstance();
    // Two passes put the patrols last: of levels 0 to 3 with a patrol at 2, the order is 3, 1, 0,
    // 2.
    for (int index = data.GetNumLevels() - 1; index >= 0; --index)
        if (!data.GetLevel(index)->GetPatrol()) AddRowsOf(index);
    for (int index = 0; index < data.GetNumLevels(); ++index)
        if (data.GetLevel(index)->GetPatrol()) AddRowsOf(index);
    if (ScrollArea* area = Object().Get<ScrollArea>()) area->SetVerticalPosition(1);  // the newest mission
}

void MissionList::AddRowsOf(int levelIndex) {
    const GameDataLevel& level = *GameData::GetInstance().GetLevel(levelIndex);
    for (int challenge = 0; challenge < level.GetNumChallenges(); ++challenge) {
        if (!mission_list::IsOffered(level, *level.GetChallenge(challenge))) continue;
        MissionListRow& row = CopyOf(*m_row, {.parent = m_row->Object().Parent()});
        row.Show(levelIndex, challenge);
        m_rows.push_back(&row.Object());
    }
}
