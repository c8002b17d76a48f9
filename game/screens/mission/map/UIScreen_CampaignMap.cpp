#include "game/screens/mission/map/UIScreen_CampaignMap.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/assets/ReadAhead.h"
#include "engine/canvas/Sprite.h"
#include "engine/canvas/UIRect.h"
#include "engine/core/PerRun.h"
#include "engine/data/Fields.h"
#include "engine/input/PointerEvents.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/RealTime.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/runtime/animation/SmallMotions.h"
#include "game/foundation/save/ZRCloudSaveManager.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataChapter.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/gamedata/records/GameDataPatrol.h"
#include "game/liveops/guidance/InterventionData.h"
#include "game/liveops/guidance/ZRInterventionSystem.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/rendering/PerformanceManager.h"
#include "game/screens/mission/map/MapElements.h"
#include "game/screens/mission/map/MissionModel.h"
#include "game/screens/mission/map/UICampaignChapterPanel.h"
#include "game/screens/mission/map/UICampaignMissionButton.h"
#include "game/shell/FrontEnd.h"
#include "game/shell/widgets/UIChapterArt.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/actions/UIActions_Missions.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/input/ZRMouse.h"
#include "game/ui/screens/UINavButtonBadges.h"
#include "game/ui/screens/ZRUIScreenButton.h"
#include "game/ui/screens/ZRUIScreenManager.h"
#include "game/ui/widgets/IndexBasedWidgets.h"

namespace campaign_map {

constexpr float kTimeBeforeTriggeringLevelUnlockAnim = 1;  // seconds
constexpr float kPageOverlap = 70;                         // canvas units
constexpr float kPageTurnRate = 2.5f;                      // share per second
constexpr float kTapReach = 0.075f;                        // screen heights
constexpr float kTapRayLength = 500;                       // metres
constexpr float kVelocitySmoothing = 8;                    // share per second
constexpr float kFriction = 6;                             // share per second
constexpr float kSnapVelocity = 0.15f;                     // pages per second
constexpr float kSnapDistance = 0.01f;                     // pages

void SetInteractable(ZRUIScreenButton* button, bool interactable) {
    if (button && button->InteractableFlag() != interactable) button->SetInteractable(interactable);
}

float PixelsToHeights(float pixels) { return pixels / static_cast<float>(Screen::Size().y); }

}  // namespace campaign_map

void UIScreen_CampaignMap::Describe(Fields<UIScreen_CampaignMap>& f) {
    f.Base<UIScreenBase_Map>();
    FIELD(m_campaignPanel);
    FIELD(m_campaignButtonBar);
    FIELD(m_prevChapterButton);
    FIELD(m_nextChapterButton);
    FIELD(m_togglePatrolsButton);
    FIELD(m_missionButtonTemplate).Required();
    FIELD(m_chapterPanelTemplate).Required();
    FIELD(m_navigationDotTemplate).Required();
    FIELD(m_patrolSpriteOn);
    FIELD(m_patrolSpriteOff);
    FIELD(m_chapterSpriteTogglers);
    FIELD(m_togglePatrolsText);
    FIELD(m_togglePatrolsSign);
    FIELD(m_patrolsNotifier);
    FIELD(m_patrolsTimer);
    FIELD(m_pinnedDragLimit);
    OPERATION(GoToPrevChapter);
    OPERATION(GoToNextChapter);
    OPERATION(TogglePatrols);
    f.Operation<>("GoToMissionDetails",
                  static_cast<void (UIScreen_CampaignMap::*)()>(&UIScreen_CampaignMap::GoToMissionDetails));
    OPERATION(UnlockAll);
}

// How it opens

UIScreen_CampaignMap::Opening& UIScreen_CampaignMap::NextOpening() { return PerRun<Opening>(); }

void UIScreen_CampaignMap::SelectMissionBeforeEnter(std::string_view missionID, bool pinMap,
                                                    bool disableOtherMissions) {
    const GameData& data = GameData::GetInstance();
    const int levelIndex = data.GetLevelIndexByID(missionID);
    UIActions_Missions::SetCurrentMission(levelIndex);
    SelectChapterBeforeEnter(data.GetChapterFromLevel(levelIndex), pinMap);
    if (disableOtherMissions) NextOpening().s_restrictToMission = levelIndex;
}

void UIScreen_CampaignMap::SelectChapterBeforeEnter(int page, bool pinMap) {
    Opening& opening = NextOpening();
    if (page >= 0 && page < GameData::GetInstance().GetNumAvailableCampaignMapChapters()) {
        opening.s_goToFurthestChapter = false;
        opening.s_chapterToSelectOnEntry = page;
    }
    opening.s_pinMapOnSelectedScreen = pinMap;
}

void UIScreen_CampaignMap::SelectPatrolsChapterBeforeEnter() {
    NextOpening().s_goToFurthestChapter = false;
    NextOpening().s_goToPatrolsChapter = true;
}

void UIScreen_CampaignMap::GoToFurthestChapter(bool scrollFromPreviousChapter) {
    NextOpening().s_goToFurthestChapter = scrollFromPreviousChapter;
    NextOpening().s_scrollFromPrevChapter = scrollFromPreviousChapter;
}

void UIScreen_CampaignMap::GoToMissionDetails(int levelIndex, int challengeIndex) {
    GameDataLevel* level = GameData::GetInstance().GetLevel(levelIndex);
    if (level) level->ClearNeedToPlayUnlockAnim(0);
    Opening& opening = NextOpening();
    opening.s_missionIndex = levelIndex;
    opening.s_challengeIsChosen = level && challengeIndex >= 0;
    if (opening.s_challengeIsChosen) level->SetSelectedChallenge(challengeIndex);
    const ZRUIScreenState state = s_instance ? s_instance->GetState() : ZRUIScreenState::Inactive;
    if (state == ZRUIScreenState::Active || state == ZRUIScreenState::FadingIn) return s_instance->GoToMissionDetails();
    opening.s_pendingJumpToMissionDetails = true;
    ZRUIScreenManager::ActivateScreen("CampaignMap");
}

void UIScreen_CampaignMap::ForceUpdateDisplay() {
    if (s_instance) s_instance->UpdateDisplay();
}

void UIScreen_CampaignMap::UnlockAll() {
    GameDataUnlocking::UnlockAllMissions();
    UIActions::ReEnterScreen();
}

// Creation

void UIScreen_CampaignMap::OnLoaded() {
    if (!s_instance) s_instance = this;
}

void UIScreen_CampaignMap::OnCreated() {
    m_numChapters = GameData::GetInstance().GetNumAvailableCampaignMapChapters();
    m_patrolChapterIdx = m_numChapters - 1;
    MakeMissionButtons();
    MakeChapterPanels();
    MakeNavigationDots();
}

void UIScreen_CampaignMap::MakeMissionButtons() {
    SceneObject& first = m_missionButtonTemplate->Object();
    m_missionButtonsParent = &UIRect::Of(*first.Parent());
    m_missionButtons = {m_missionButtonTemplate};
    for (int i = 1; i < MaxRequiredMissionButtons; ++i) {
        UICampaignMissionButton& button = CopyOf(*m_missionButtonTemplate, {.parent = first.Parent()});
        button.Object().SetName(fmt::format("Mission-Locator-{}", i));
        button.Object().SetSiblingIndex(first.SiblingIndex() + 1);
        m_missionButtons.emplace_back(&button);
    }
}

void UIScreen_CampaignMap::MakeChapterPanels() {
    SceneObject& original = m_chapterPanelTemplate->Object();
    original.SetActive(false);
    for (int page = 0; page < m_numChapters; ++page)
        m_chapterPanels.emplace_back(&CopyOf(*m_chapterPanelTemplate, {.parent = original.Parent()}));
    SetUpChapterPanels();
}

void UIScreen_CampaignMap::SetUpChapterPanels() {
    for (int page = 0; page < m_numChapters; ++page) {
        const bool isPatrols = page == m_patrolChapterIdx;
        m_chapterPanels[page]->SetUp(isPatrols ? 0 : page + 1, isPatrols);
    }
}

void UIScreen_CampaignMap::MakeNavigationDots() {
    std::vector<SceneObject*> dots{m_navigationDotTemplate};
    for (int page = 1; page < m_numChapters; ++page) {
        dots.push_back(&m_navigationDotTemplate->Copy({.parent = m_navigationDotTemplate->Parent()}));
        dots.back()->SetName(fmt::format("Nav-Dot-{}", page));
    }
    m_navigationDots.assign(dots.begin(), dots.end());
    if (ZRSpriteToggle* patrols = dots.back()->Get<ZRSpriteToggle>())
        patrols->SetSprites(m_patrolSpriteOn, m_patrolSpriteOff);
    if (auto* toggler = Object().Get<ZRUIIndexBasedSpriteToggler>()) toggler->SetTogglesManually(dots);
}

// Coming and going

void UIScreen_CampaignMap::Enter() {
    GameData::GetInstance().GetPlayerData().RecalcStats();
    GameDataUnlocking::UpdatePatrolUnlocking();
    UIScreenBase_Map::Enter();
    SceneUtil::SetActive(m_campaignPanel, true);
    SceneUtil::SetActive(m_campaignButtonBar, true);
    MapElements* map = MapElements::GetInstance();
    if (map) map->DeselectFocusMission();
    UIActions_Missions::SelectNoChallenge();
    ZRAudio::Play("FrontEnd_Campaign", {});
    // All of them, hidden or not: the language may have changed.
    for (UICampaignMapComponent* component : Object().GetAllBelow<UICampaignMapComponent>(Hidden::Include))
        component->SetUp(true);
    SetUpChapterPanels();
    ReadArtAhead();

    const std::string& from = ZRUIScreenManager::GetInstance().GetPreviousScreenName();
    Opening& opening = NextOpening();
    const int page = ChoosePage(from == "Home");
    if (std::exchange(opening.s_pinMapOnSelectedScreen, false)) PinMap();
    if (map && from != "MissionDetails") map->SetUpAvailableChapters();
    m_chapterScrollLerpTimer = 0;
    m_chapterScrollPos = static_cast<float>(page);
    MapSettled();
    UpdateButtonStates();
    m_inputState.Reset();
    if (opening.s_pendingJumpToMissionDetails) {
        GoToMissionDetails();
        opening.s_pendingJumpToMissionDetails = false;
        opening.s_scrollFromPrevChapter = false;  // it would turn away from the mission's page, to which "back" leads
        opening.s_missionIndex = -1;
    }
    TurnMap();  // at once, so that the first picture shows the page and its labels in their places
    UpdateDisplay();
    m_triggerUnlockAnimTimer = 0;
    m_allowedToPlayUnlockingAnimations = false;
    m_needToRefreshInterventions = true;
}

void UIScreen_CampaignMap::ReadArtAhead() {
    std::vector<std::string> pictures;
    for (int chapter = 0; chapter < m_numChapters; ++chapter)
        if (const ChapterArtResource* art = UIChapterArt::GetInstance().GetChapterArtResource_ForCampaign(chapter))
            pictures.push_back(art->ResourceName);
    m_artAhead = std::make_shared<ReadAhead>(std::move(pictures));
}

int UIScreen_CampaignMap::ChoosePage(bool fromHome) {
    Opening& opening = NextOpening();
    if (std::exchange(opening.s_goToPatrolsChapter, false)) return m_patrolChapterIdx;
    const int remembered = opening.s_chapterToSelectOnEntry;
    if (fromHome && remembered >= 0 &&
        (remembered == m_patrolChapterIdx || !GameDataUnlocking::GetChapterUnlocked(remembered + 1)))
        opening.s_goToFurthestChapter = true;

    if (remembered >= 0 && !opening.s_goToFurthestChapter) {
        opening.s_scrollFromPrevChapter = false;
        return remembered;
    }
    opening.s_goToFurthestChapter = false;
    const int furthest = FindFurthestPage();
    if (furthest == 0) opening.s_scrollFromPrevChapter = false;
    return opening.s_scrollFromPrevChapter ? furthest - 1 : furthest;
}

// A chapter's gate counts as soon as the chapter before it is cleared.
int UIScreen_CampaignMap::FindFurthestPage() const {
    int furthest = 0;
    for (int page = 0; page < m_patrolChapterIdx; ++page) {
        const int chapter = page + 1;
        const bool counts = GameDataUnlocking::GetChapterUnlocked(chapter) ||
                            (page > 0 && GameDataUnlocking::AreAllStoryMissionsCleared(chapter - 1));
        if (counts) furthest = page;
    }
    return furthest;
}

void UIScreen_CampaignMap::GoToMissionDetails() {
    const int levelIndex = NextOpening().s_missionIndex;
    GameDataLevel* level = GameData::GetInstance().GetLevel(levelIndex);
    if (GameDataPatrol* patrol = level ? level->GetPatrol() : nullptr; patrol && patrol->HasRecharged()) {
        if (patrol->NeedsRefresh()) patrol->Refresh();
        patrol->SetAppropriateEnemyLevel();
    }
    UIActions_Missions::SetCurrentMission(levelIndex);
    if (MapElements* map = MapElements::GetInstance()) {
        map->AssignFocusMission(levelIndex);
        map->ModifyNextCameraPositionToPointAtMissionModel("FEScreen_MissionDetails");
    }
    m_chapterScrollPos = static_cast<float>(GameData::GetInstance().GetChapterFromLevel(levelIndex));
    MapSettled();
    UIActions::GoToScreen("MissionDetails");
}

void UIScreen_CampaignMap::Exit() {
    NextOpening().s_chapterToSelectOnEntry = DisplayedChapter();
    UnPinMap();
    NextOpening().s_restrictToMission = -1;
    for (UICampaignChapterPanel* panel : m_chapterPanels) panel->UnloadImagery();
    m_artAhead.reset();
    UIScreenBase_Map::Exit();
}

// The frame

void UIScreen_CampaignMap::Process(float fTimeStep) {
    UIScreenBase_Map::Process(fTimeStep);
    if (m_artAhead) m_artAhead->Advance();
    Opening& opening = NextOpening();
    opening.s_unlockedChapters = GameDataUnlocking::GetNumChaptersUnlocked();
    if (opening.s_scrollFromPrevChapter && GetState() == ZRUIScreenState::Active) {
        opening.s_scrollFromPrevChapter = false;
        GoToNextChapter();
    }
    UpdateInput(fTimeStep);
    if (ZRCloudSaveManager::NeedsResolve()) ZRCloudSaveManager::CheckConflicts();
    TurnPage(fTimeStep);
    m_chapterScrollPos = Math::Clamp(m_chapterScrollPos, 0.f, static_cast<float>(m_patrolChapterIdx));
    UpdateState();
    UpdateButtonStates();
    TurnMap();
    for (ZRUIIndexBasedSpriteToggler* toggler : m_chapterSpriteTogglers)
        if (toggler) toggler->TriggerRefresh(DisplayedChapter());
    UpdatePatrolsTimer();
    const auto isOpening = [](const UICampaignMissionButton* button) {
        return button->Object().IsActive() && (button->IsWaitingToPlayUnlockAnim() || button->IsPlayingUnlockAnim());
    };
    const bool isLeaving = ZRUIScreenManager::GetInstance().GetNextScreen() != this;  // a talk would come too late
    if (!m_needToRefreshInterventions || isLeaving || std::ranges::any_of(m_missionButtons, isOpening)) return;
    m_needToRefreshInterventions = false;
    ZRInterventionSystem::Refresh();
}

void UIScreen_CampaignMap::TurnMap() const {
    MapElements* map = MapElements::GetInstance();
    if (!map) return;
    map->SetChapterPosition(m_chapterScrollPos);
    map->UpdateMapDisplay();
}

int UIScreen_CampaignMap::DisplayedChapter() const { return Math::RoundToInt(m_chapterScrollPos); }

// Turning pages

void UIScreen_CampaignMap::MapInputState::Reset() { *this = {.isPinned = isPinned, .prevPos = prevPos}; }

bool UIScreen_CampaignMap::IsBeingDragged() const {
    const float moved = glm::distance(Vec2(ZRMouse::Position()), m_inputState.startPos);
    return m_inputState.isDragging && campaign_map::PixelsToHeights(moved) >= campaign_map::kTapReach;
}

void UIScreen_CampaignMap::UpdateInput(float dt) {
    using namespace campaign_map;
    const Vec2 pointer(ZRMouse::Position());
    if (ZRMouse::GetButtonDown(0)) BeginDrag(pointer);
    if (m_inputState.isDragging) {
        m_screenIsSettled = false;
        if (ZRMouse::GetButton(0))
            Drag(pointer, dt);
        else
            EndDrag(pointer);
    }
    if (m_inputState.isDragging || m_chapterScrollLerpTimer > 0) return;

    float& velocity = m_inputState.scrollVel.x;
    m_chapterScrollPos += velocity * dt;
    velocity *= 1 - kFriction * dt;
    if (std::abs(velocity) >= kSnapVelocity) return;
    const auto page = static_cast<float>(DisplayedChapter());
    if (std::abs(m_chapterScrollPos - page) <= kSnapDistance) {
        m_chapterScrollPos = page;
        return;
    }
    ScrollTo(page);
    MapSettled();
}

void UIScreen_CampaignMap::BeginDrag(Vec2 pointer) {
    bool isOverMapButton = false;
    for (const SceneObject* hit : PointerEvents::HitsAt(pointer)) {
        if (hit->Tag() == "CanDragCameraThrough") continue;
        if (hit->Tag() != "MapButton") return;
        isOverMapButton = true;
    }
    m_inputState.isDragging = true;
    m_inputState.startPos = m_inputState.prevPos = pointer;
    m_inputState.startChapterScroll = m_chapterScrollPos;
    m_inputState.scrollVel = {};
    m_chapterScrollLerpTimer = 0;
    m_inputState.missionModelTapped = nullptr;
    if (!isOverMapButton) m_inputState.CheckForTapOnMapCollider(pointer);
}

void UIScreen_CampaignMap::MapInputState::CheckForTapOnMapCollider(Vec2 pointer) {
    missionModelTapped = nullptr;
    const Camera* camera = FrontEnd::GetInstance() ? FrontEnd::GetInstance()->Get3DCamera() : nullptr;
    if (!camera) return;
    for (const RayHit& hit :
         Physics::RaycastAll(camera->ScreenToRay(pointer), campaign_map::kTapRayLength, LayerMask::Of(0))) {
        missionModelTapped = hit.collider->Object().Get<MissionModel>();
        if (missionModelTapped) return;  // the nearest
    }
}

void UIScreen_CampaignMap::Drag(Vec2 pointer, float dt) {
    using namespace campaign_map;
    float moved = PixelsToHeights(pointer.x - m_inputState.startPos.x);
    if (m_inputState.isPinned && moved != 0) {
        const float limit = std::copysign(m_pinnedDragLimit, moved);
        moved = Math::Lerp(limit, moved, limit / moved);  // beyond the limit it follows less and less
    }
    m_chapterScrollPos = m_inputState.startChapterScroll - moved;
    if (!m_inputState.isPinned && dt > 0) {
        const Vec2 velocity = (m_inputState.prevPos - pointer) / static_cast<float>(Screen::Size().y) / dt;
        m_inputState.scrollVel = Math::Lerp(m_inputState.scrollVel, velocity, kVelocitySmoothing * dt);
    }
    m_inputState.prevPos = pointer;
}

void UIScreen_CampaignMap::EndDrag(Vec2 pointer) {
    using namespace campaign_map;
    m_inputState.isDragging = false;
    if (!m_inputState.missionModelTapped || PixelsToHeights(glm::distance(pointer, m_inputState.startPos)) >= kTapReach)
        return;
    const MissionModel& model = *std::exchange(m_inputState.missionModelTapped, nullptr);
    const int allowed = NextOpening().s_restrictToMission;
    if (GetState() != ZRUIScreenState::Active || ZRUIDialogManager::IsDialogActiveOrQueued()) return;
    if (allowed != -1 && allowed != model.GetMissionIndex()) return;
    const auto button = std::ranges::find(m_missionButtons, model.GetMissionID(),
                                          [](const UICampaignMissionButton* b) { return b->GetID(); });
    if (button != m_missionButtons.end()) (*button)->SelectThisMission();
}

void UIScreen_CampaignMap::TurnPage(float dt) {
    if (m_chapterScrollLerpTimer > 0) {
        m_chapterScrollLerpTimer = std::max(m_chapterScrollLerpTimer - campaign_map::kPageTurnRate * dt, 0.f);
        m_chapterScrollPos = Math::Lerp(m_chapterScrollLerpDst, m_chapterScrollLerpSrc,
                                        Math::SmoothStep(0, 1, m_chapterScrollLerpTimer));
    } else if (!m_screenIsSettled && !m_inputState.isDragging) {
        MapSettled();
    }
}

void UIScreen_CampaignMap::ScrollTo(float page) {
    m_chapterScrollLerpSrc = m_chapterScrollPos;
    m_chapterScrollLerpDst = page;
    m_chapterScrollLerpTimer = 1;
    m_inputState.scrollVel = {};
}

int UIScreen_CampaignMap::PageInReach() const {
    return m_chapterScrollLerpTimer > 0 ? Math::RoundToInt(m_chapterScrollLerpDst) : DisplayedChapter();
}

void UIScreen_CampaignMap::GoToPrevChapter() {
    const int page = PageInReach();
    if (page <= 0) return;
    ScrollTo(static_cast<float>(page - 1));
    m_screenIsSettled = false;
}

void UIScreen_CampaignMap::GoToNextChapter() {
    const int page = PageInReach();
    if (page >= m_patrolChapterIdx) return;
    ScrollTo(static_cast<float>(page + 1));
    m_screenIsSettled = false;
    if (page + 1 == m_patrolChapterIdx) CheckPatrolsIntervention();
}

void UIScreen_CampaignMap::ForceScrollPosition(int page, bool instantly) {
    if (!instantly) {
        ScrollTo(static_cast<float>(page));
        m_screenIsSettled = false;
        return;
    }
    m_chapterScrollLerpTimer = 0;
    m_chapterScrollPos = static_cast<float>(page);
    m_inputState.scrollVel = {};
    MapSettled();
}

void UIScreen_CampaignMap::TogglePatrols() {
    if (m_viewingPatrols) {
        const int lookedAt = m_lastNonPatrolChapterLookedAt;
        return ForceScrollPosition(lookedAt >= 0 ? lookedAt : FindFurthestPage(), true);
    }
    ForceScrollPosition(m_patrolChapterIdx, true);
    CheckPatrolsIntervention();
}

void UIScreen_CampaignMap::CheckPatrolsIntervention() {
    if (InterventionData::PreviouslyShownThisSession("UJ06Patrols_01") && !InterventionData::IsDone("UJ06Patrols_02"))
        ZRInterventionSystem::Refresh();
}

void UIScreen_CampaignMap::MapSettled() {
    m_screenIsSettled = true;
    const int page = DisplayedChapter();
    if (page != m_chapterPreviouslySettledOn) m_needToRefreshInterventions = true;
    if (!NextOpening().s_pendingJumpToMissionDetails) {
        const auto allow = [this](int settledOn, bool allowed) {
            if (settledOn >= 0 && settledOn < std::ssize(m_chapterPanels))
                m_chapterPanels[settledOn]->SetAllowChapterUnlockAnim(allowed);
        };
        allow(m_chapterPreviouslySettledOn, false);
        allow(page, true);
    }
    m_chapterPreviouslySettledOn = page;
}

// The bar

void UIScreen_CampaignMap::UpdateButtonStates() {
    using namespace campaign_map;
    const int page = Math::Clamp(DisplayedChapter(), 0, m_patrolChapterIdx);
    const bool isFree = !m_inputState.isPinned;
    m_viewingPatrols = page == m_patrolChapterIdx;
    if (!m_viewingPatrols && m_chapterPanels[page]->IsUnlocked()) m_lastNonPatrolChapterLookedAt = page;
    SetInteractable(m_togglePatrolsButton,
                    isFree && (m_viewingPatrols || GameData::GetInstance().IsFeatureUnlocked(FeatureAccess::Patrols)));
    if (m_togglePatrolsText)
        m_togglePatrolsText->SetText(GameText::Get(m_viewingPatrols ? "STR_CAMPAIGN" : "STR_PATROLS"));
    if (m_togglePatrolsSign) m_togglePatrolsSign->Toggle(m_viewingPatrols);
    SetInteractable(m_prevChapterButton, isFree && page >= 1);
    SetInteractable(m_nextChapterButton, isFree && page < m_patrolChapterIdx);
}

void UIScreen_CampaignMap::UpdatePatrolsTimer() {
    const GameData& data = GameData::GetInstance();
    int ready = 0;
    TimeSpan untilNext;
    for (const int levelIndex : data.GetPatrols().GetLevelIndices()) {
        const GameDataLevel* level = data.GetLevel(levelIndex);
        const GameDataPatrol* patrol = level ? level->GetPatrol() : nullptr;
        if (!patrol || !patrol->GetUnlocked()) continue;
        const TimeSpan left = patrol->GetRechargeTimeRemaining();
        if (left <= TimeSpan::Zero())
            ++ready;
        else if (untilNext == TimeSpan::Zero() || left < untilNext)
            untilNext = left;
    }
    const bool showsCount = !m_viewingPatrols && ready > 0;
    const bool showsTime = !m_viewingPatrols && ready == 0 && untilNext > TimeSpan::Zero();
    if (m_patrolsNotifier) m_patrolsNotifier->SetState(showsCount, ready, false);
    if (m_patrolsTimer) m_patrolsTimer->SetState(showsTime, untilNext, false, false);
}

// What stands over the map

void UIScreen_CampaignMap::UpdateDisplay() {
    for (UICampaignChapterPanel* panel : m_chapterPanels) panel->Refresh();
    const int nearest = DisplayedChapter();
    const float beyond = m_chapterScrollPos - static_cast<float>(nearest);
    const int neighbour = beyond < 0 ? nearest - 1 : beyond > 0 ? nearest + 1 : nearest;
    int usedButtons = 0;
    bool isChapterOpening = false;
    for (int page = 0; page < m_numChapters; ++page) {
        UICampaignChapterPanel& panel = *m_chapterPanels[page];
        const bool shown = page == nearest || page == neighbour;
        if (panel.Object().IsActive() != shown) panel.Object().SetActive(shown);
        if (!shown) {
            if (std::abs(page - nearest) > 1) panel.UnloadImagery();  // a neighbour's is wanted again soon
            continue;
        }
        ShowPage(page, usedButtons);
        if (panel.IsUnlocked()) isChapterOpening = panel.IsWaitingToPlayOrPlayingChapterUnlockAnim();
    }
    for (int i = usedButtons; i < std::ssize(m_missionButtons); ++i) m_missionButtons[i]->Object().SetActive(false);
    if (!isChapterOpening) PaceUnlockAnims();
}

void UIScreen_CampaignMap::ShowPage(int page, int& usedButtons) {
    UICampaignChapterPanel& panel = *m_chapterPanels[page];
    const int chapter = page == m_patrolChapterIdx ? 0 : page + 1;
    panel.SetupImagery(UIChapterArt::GetInstance().GetChapterArtResource_ForCampaign(chapter));
    const Vec3 place = panel.Object().LocalPosition();
    const float width = m_missionButtonsParent->Width() - campaign_map::kPageOverlap;
    const float x = (m_chapterScrollPos - static_cast<float>(page)) * -width;
    if (place.x != x) panel.Object().SetLocalPosition({x, place.y, place.z});

    const MapElements* map = MapElements::GetInstance();
    if (!map || !panel.IsUnlocked()) return;
    for (int mission = 0; mission < map->GetNumMissions(page) && usedButtons < std::ssize(m_missionButtons); ++mission)
        ShowMission(*map, page, mission, *m_missionButtons[usedButtons++]);
}

void UIScreen_CampaignMap::ShowMission(const MapElements& map, int page, int mission, UICampaignMissionButton& button) {
    bool isActive = false;
    const std::string& missionID = map.GetMissionID(page, mission, isActive);
    button.SetLabelOffset(map.GetLabelOffset(page, mission));
    const int allowed = NextOpening().s_restrictToMission;
    campaign_map::SetInteractable(
        button.ZRUIButton(),
        !isActive || allowed == -1 || allowed == GameData::GetInstance().GetLevelIndexByID(missionID));

    if (const Camera* camera = FrontEnd::GetInstance()->Get3DCamera()) {
        const Vec3 onScreen = camera->WorldToScreen(map.GetMissionPosition(page, mission));
        const std::optional<Vec2> place = m_missionButtonsParent->ScreenToLocal(Vec2(onScreen));
        if (place && Vec2(button.Object().LocalPosition()) != *place) button.Object().SetLocalPosition(Vec3(*place, 0));
    }
    button.SetID(missionID);
    if (button.GetSpecialMissionType() == SpecialMissionType::Overkill)
        isActive = isActive && PerformanceManager::AllowHighSpecSpecialMissions();
    button.Object().SetActive(isActive);
    if (!button.IsWaitingToPlayUnlockAnim() || !std::exchange(m_allowedToPlayUnlockingAnimations, false)) return;
    button.AllowUnlockAnimToBePlayed();
    if (MissionModel* model = map.GetMissionModel(page, mission)) model->TriggerUnlockingAnim();
}

void UIScreen_CampaignMap::PaceUnlockAnims() {
    if (ZRUIDialogManager::IsDialogActiveOrQueued()) {
        m_triggerUnlockAnimTimer = 0;
        m_allowedToPlayUnlockingAnimations = false;
        return;
    }
    m_triggerUnlockAnimTimer += RealTime::deltaTime();
    if (m_triggerUnlockAnimTimer < campaign_map::kTimeBeforeTriggeringLevelUnlockAnim) return;
    m_triggerUnlockAnimTimer = 0;
    m_allowedToPlayUnlockingAnimations = true;
}
