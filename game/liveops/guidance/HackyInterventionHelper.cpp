/*
 * Answers whether an introductory step is still to come, by joining the step's own state with what
 * the player has reached. The pending tests ask IsStepPending about a fixed save ID, then add
 * their own condition: an unlocked feature or a blocked gate. Nothing is stored here, so each call
 * looks afresh.
 */
#include "game/liveops/guidance/HackyInterventionHelper.h"

#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/liveops/guidance/ZRInterventionSystem.h"

namespace intervention_helper {
namespace {

bool IsStepPending(int saveID) {
    ZRUIIInterventionData* data = ZRInterventionSystem::GetInterventionData();
    const ZRUIIIntervention* step = data ? data->GetInterventionBySaveID(saveID) : nullptr;
    // Without data, or with an ID that no step has, the answer is false, so nothing waits for a
    // step that cannot come.
    return step && !step->IsCompleted() && !GameData::GetInstance().InterventionsDisabled;
}

}  // namespace
}  // namespace intervention_helper

bool HackyInterventionHelper::IsObjectivesMapInterventionPending() {
    return intervention_helper::IsStepPending(c_firstObjectivesIntroInterventionID) &&
           GameData::GetInstance().IsFeatureUnlocked(FeatureAccess::SubMissionsSlot1);
}

bool HackyInterventionHelper::IsPatrolsMapInterventionPending() {
    return intervention_helper::IsStepPending(c_firstPatrolsIntroInterventionID) &&
           GameData::GetInstance().IsFeatureUnlocked(FeatureAccess::Patrols);
}

bool HackyInterventionHelper::IsChapterGateInterventionPending() {
    return intervention_helper::IsStepPending(c_chapterLockedIntroInterventionID) && PlayerIsBlockedAtChapterGate();
}

bool HackyInterventionHelper::PlayerIsBlockedAtChapterGate() {
    const int gate = GameDataUnlocking::GetNextLockedChapter();
    // With the gate at 3, chapter 2 must be complete and there must be more than 3 chapters. The
    // first test also keeps gate - 1 from going negative.
    return gate > 0 && gate < GameData::GetInstance().GetNumChapters() &&
           GameDataUnlocking::GetAllChapterLevelsCompleted(gate - 1, 0);
}
