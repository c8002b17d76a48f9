/*
 * Cards that suggest what to play next: a mission with one of its challenges, or a patrol. Refresh
 * takes the suggestion from GameData and stores it in the card; the priority, the analytics name
 * and the tap then work from that stored state, so Refresh has to come first. For missions the
 * base class fills the display, while its subclasses choose the mission through GetMission and the
 * destination of a tap through GoToCorrectMapScreen. A pending chapter unlock or map intervention
 * sends the tap to the campaign map instead of the mission's details.
 */
#include "game/liveops/guidance/activities/RecommendedMissions.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/core/EnumNames.h"
#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataChallenge.h"
#include "game/gamedata/hub/GameDataChapter.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/hub/GameDataLevelEntryConditions.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/items/Inventory.h"
#include "game/liveops/guidance/HackyInterventionHelper.h"
#include "game/screens/mission/map/UIScreen_CampaignMap.h"
#include "game/shell/widgets/UIChapterArt.h"
#include "game/ui/screens/ZRUIScreenManager.h"

namespace recommended_missions {
namespace {

void GoToMap() { ZRUIScreenManager::ActivateScreen("CampaignMap"); }

}  // namespace
}  // namespace recommended_missions

// ---- Cards without fields of their own

void RecommendedMissionObjective::Describe(Fields<RecommendedMissionObjective>& f) { f.Base<RecommendedMissionBase>(); }

// ---- Missions

void RecommendedMissionBase::Describe(Fields<RecommendedMissionBase>& f) {
    f.Base<ZRRecommendedActivityBase>();
    FIELD(m_titleText);
    FIELD(m_typeText);
    FIELD(m_stars);
    FIELD(m_wargearWarning);
    FIELD(m_environmentImage);
    FIELD(m_warnAboutWargear);
}

// Clears the last suggestion, asks the subclass for a new one and fills the card from it.
// CheckWantsToBeShown and ActivitySelected test m_selectedMission, so it must be null whenever
// GetMission returns false.
void RecommendedMissionBase::Refresh() {
    m_selectedMission = nullptr;
    m_selectedMissionID = -1;
    m_selectedChallenge = nullptr;
    if (!GetMission(m_selectedMission, m_selectedMissionID, m_selectedChallenge)) {
        // GetMission may have written a mission and still fail for want of a challenge.
        m_selectedMission = nullptr;
        if (m_environmentImage) m_environmentImage->RemoveTexture(/*unloadResource*/ true);
        return;
    }
    SceneUtil::SetText(m_titleText, m_selectedMission->GetMissionTitle());
    SceneUtil::SetText(m_typeText,
                       fmt::format("  ({})", GameText::Get(m_selectedChallenge->GetChallengeIdStringLocalisationId())));
    // With 2 stars won, the objects at indexes 0 and 1 are on and the one at 2 is off.
    for (int i = 0; i < std::ssize(m_stars); ++i)
        SceneUtil::SetActive(m_stars[i], m_selectedChallenge->GetBestStars() > i);
    SceneUtil::SetActive(m_wargearWarning, m_warnAboutWargear && !CanMeetEntryConditions());
    const ChapterArtResource* art = UIChapterArt::GetInstance().GetChapterArtResource_ForMission(*m_selectedMission);
    if (m_environmentImage && art)
        m_environmentImage->LoadAndAssignResource(art->ResourceName, art->AtlasMode, art->ImageAlignV_CampaignMapFull);
}

// Needs m_selectedChallenge, so Refresh calls it only after GetMission has succeeded. All slots
// must pass, but within a slot one met condition is enough: if a slot accepts one subtype at score
// 50 or another at 60, a fitting item of either will do. A slot without conditions passes.
bool RecommendedMissionBase::CanMeetEntryConditions() const {
    const Inventory& inventory = GameData::GetInstance().GetInventory();
    return std::ranges::all_of(EnumValues<ItemSlot>(), [&](ItemSlot slot) {
        const std::vector<ItemSlotCondition> conditions =
            slot == ItemSlot::None ? std::vector<ItemSlotCondition>()
                                   : m_selectedChallenge->GetEntryConditions().GetSlotConditions(slot);
        return conditions.empty() || std::ranges::any_of(conditions, [&](const ItemSlotCondition& condition) {
                   return inventory.FindCurrentBestItem(slot, condition.m_subType,
                                                        static_cast<float>(condition.m_gearScore)) != nullptr;
               });
    });
}

void RecommendedMissionBase::ActivitySelected() {
    // The subclasses use the selected mission without a check of their own, so this test guards
    // them.
    if (m_selectedMission)
        GoToCorrectMapScreen();
    else
        recommended_missions::GoToMap();
}

// ---- The next mission

void RecommendedMissionNew::Describe(Fields<RecommendedMissionNew>& f) {
    f.Base<RecommendedMissionBase>();
    FIELD(m_chapterUnlockElements);
    FIELD(m_newMissionElements);
    FIELD(m_headingText);
    FIELD(m_chapterNameText);
    FIELD(m_newChapterPriority);
}

bool RecommendedMissionNew::GetMission(GameDataLevel*& mission, int& missionIndex, GameDataChallenge*& challenge) {
    GameData& data = GameData::GetInstance();
    // Suggests the mission's first challenge, index 0. Without a level the challenge stays null,
    // so a true result means that both pointers are set.
    missionIndex = data.SuggestUnplayedMissionIndex();
    mission = data.GetLevel(missionIndex);
    challenge = mission ? mission->GetChallenge(0) : nullptr;
    return challenge != nullptr;
}

void RecommendedMissionNew::Refresh() {
    // The base goes first because it picks the mission and writes the title, which the chapter
    // name may replace below.
    RecommendedMissionBase::Refresh();
    // Cleared before the early return, so that a card without a mission keeps no unlock from an
    // earlier refresh.
    m_chapterUnlockPending = false;
    m_ShowHighlight = false;
    if (!m_selectedMission) return;
    const GameData& data = GameData::GetInstance();
    // If GetChapterFromLevel gives 2, the number is 3; with 5 chapters that is in range, so
    // GetChapter(3) is asked and the title key ends in 3. A result of -1 would give 0, which the
    // range test rejects before GetChapter is reached.
    m_chapterUnlockNumber = data.GetChapterFromLevel(m_selectedMissionID) + 1;
    m_chapterUnlockPending = m_chapterUnlockNumber > 0 && m_chapterUnlockNumber < data.GetNumChapters() &&
                             data.GetChapter(m_chapterUnlockNumber).GetNeedToPlayUnlockAnim();
    m_ShowHighlight = m_chapterUnlockPending;
    SceneUtil::SetActive(m_chapterUnlockElements, m_chapterUnlockPending);
    SceneUtil::SetActive(m_newMissionElements, !m_chapterUnlockPending);
    SceneUtil::SetText(m_headingText, GameText::Get(m_chapterUnlockPending ? "STR_CAMPAIGNMAP_PIZZAZZ_CHAPTER_UNLOCKED"
                                                                           : "STR_RA_CAMPAIGN_TITLE"));
    // Without a label of its own, the chapter name takes the place of the mission title.
    if (m_chapterUnlockPending)
        SceneUtil::SetText(m_chapterNameText ? m_chapterNameText : m_titleText,
                           GameText::Get(fmt::format("STR_CHAPTER_TITLE_{}", m_chapterUnlockNumber)));
}

void RecommendedMissionNew::CalculatePriority() {
    m_CurrentPriority = m_chapterUnlockPending ? m_newChapterPriority : m_StandardPriority;
}

void RecommendedMissionNew::GoToCorrectMapScreen() {
    if (m_chapterUnlockPending)
        recommended_missions::GoToMap();
    else
        UIScreen_CampaignMap::GoToMissionDetails(m_selectedMissionID);
}

std::string RecommendedMissionNew::GetAnalyticsName() const {
    if (m_chapterUnlockPending) return fmt::format("Campaign(ChapterUnlocked:{})", m_chapterUnlockNumber);
    return fmt::format("Campaign(NewMission:{})", m_selectedMission ? m_selectedMission->GetID() : "");
}

// ---- Further tasks

bool RecommendedMissionObjective::GetMission(GameDataLevel*& mission, int& missionIndex,
                                             GameDataChallenge*& challenge) {
    GameData& data = GameData::GetInstance();
    // Returns before touching the outputs, so the values that Refresh reset them to remain.
    if (!data.IsFeatureUnlocked(FeatureAccess::SubMissionsSlot1)) return false;
    int challengeIndex = -1;
    missionIndex = data.SuggestBestMissionAndChallenge(/*includeCampaignObjectives*/ true, challengeIndex);
    mission = data.GetLevel(missionIndex);
    challenge = mission ? mission->GetChallenge(challengeIndex) : nullptr;
    return challenge != nullptr;
}

void RecommendedMissionObjective::GoToCorrectMapScreen() {
    // The map first has something to say.
    if (HackyInterventionHelper::IsObjectivesMapInterventionPending() ||
        HackyInterventionHelper::IsChapterGateInterventionPending())
        return recommended_missions::GoToMap();
    // The details screen takes a challenge index while the card keeps a pointer, so the index is
    // found again from the ID.
    UIScreen_CampaignMap::GoToMissionDetails(m_selectedMissionID,
                                             m_selectedMission->GetChallengeIndex(m_selectedChallenge->GetID()));
}

std::string RecommendedMissionObjective::GetAnalyticsName() const {
    return fmt::format("Objective({},{})", m_selectedMission ? m_selectedMission->GetID() : "",
                       m_selectedChallenge ? m_selectedChallenge->GetID() : "");
}

// ---- Patrols

void RecommendedPatrol::Describe(Fields<RecommendedPatrol>& f) {
    f.Base<ZRRecommendedActivityBase>();
    FIELD(m_PriorityIfPatrolIsFree);
    FIELD(m_PriorityBoostOverCampaign);
}

void RecommendedPatrol::Refresh() {
    if (!GameData::GetInstance().IsFeatureUnlocked(FeatureAccess::Patrols)) return;
    // -1 stands for no suggestion, which counts as no free patrol.
    m_suggestedPatrolMission = GameData::GetInstance().SuggestPatrolMission();
    m_freePatrolsAvailable = m_suggestedPatrolMission != -1;
}

// Starts from a base value at each call, so the subtraction never accumulates. It applies when the
// next locked chapter lacks at least as many medals as stars: with a free patrol, 3 medals and 2
// stars missing, the default 20 becomes 10. A tie counts too.
void RecommendedPatrol::CalculatePriority() {
    using Unlocking = GameDataUnlocking;
    m_CurrentPriority = m_freePatrolsAvailable ? m_PriorityIfPatrolIsFree : m_StandardPriority;
    const int next = Unlocking::GetNextLockedChapter();
    if (next >= GameData::GetInstance().GetNumChapters()) return;
    const int medals = Unlocking::GetPatrolMedalsRequiredForChapter(next) -
                       GameData::GetInstance().GetPlayerData().GetNumPatrolMedals();
    const int stars = Unlocking::GetStarsRequiredForChapter(next) - Unlocking::GetCurrentTotalStars();
    if (medals >= stars) m_CurrentPriority -= m_PriorityBoostOverCampaign;
}

// Counts available patrols, not free ones, so the card can show while m_freePatrolsAvailable is
// false.
bool RecommendedPatrol::CheckWantsToBeShown() {
    return GameData::GetInstance().IsFeatureUnlocked(FeatureAccess::Patrols) &&
           GameData::GetInstance().GetNumAvailablePatrols() > 0;
}

void RecommendedPatrol::ActivitySelected() {
    // The chapter is selected before the screen is activated, and only when no intervention is
    // waiting on the map.
    if (!HackyInterventionHelper::IsPatrolsMapInterventionPending() &&
        !HackyInterventionHelper::IsChapterGateInterventionPending())
        UIScreen_CampaignMap::SelectPatrolsChapterBeforeEnter();
    recommended_missions::GoToMap();
}

std::string RecommendedPatrol::GetAnalyticsName() const {
    return m_freePatrolsAvailable ? "Patrol(Free)" : "Patrol(NotFree)";
}
