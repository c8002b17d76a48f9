#pragma once

#include <string_view>
#include <vector>

#include "engine/math/Math.h"
#include "game/screens/mission/map/UIScreenBase_Map.h"

class MapElements;
class MissionModel;
class ReadAhead;
class TextLabel;
class UICampaignChapterPanel;
class UICampaignMissionButton;
class UINavButtonNotifier;
class UINavButtonTimer;
class UIRect;
class Sprite;
class ZRSpriteToggle;
class ZRUIIndexBasedSpriteToggler;
class ZRUIScreenButton;

// The campaign map, on which the player picks a mission: a page for each available chapter and a last one for the
// patrols, over the 3D map. A drag or a fling turns them. Page 0 is chapter 1.
class UIScreen_CampaignMap final : public UIScreenBase_Map {
public:
    static constexpr int kStepOrder = 200;  // late: its labels stand where the camera sees the models
    static constexpr int MaxRequiredMissionButtons = 11;

    // How it opens the next time, and what may be picked there. Others set it before the screen is entered.
    struct Opening {
        bool s_goToFurthestChapter = true;
        bool s_goToPatrolsChapter = false;
        bool s_scrollFromPrevChapter = false;  // opens a page before the furthest, and turns
        int s_chapterToSelectOnEntry = -1;     // a page, as is kept on leaving
        bool s_pinMapOnSelectedScreen = false;
        bool s_pendingJumpToMissionDetails = false;
        int s_missionIndex = 0;            // of the level for that jump
        bool s_challengeIsChosen = false;  // by whoever leads there: the details open on it
        int s_restrictToMission = -1;      // the only level that can be picked; -1: any
        int s_unlockedChapters = 0;
    };

    static void Describe(Fields<UIScreen_CampaignMap>& f);
    static UIScreen_CampaignMap* GetInstance() { return s_instance; }
    static Opening& NextOpening();

    static void SelectMissionBeforeEnter(std::string_view missionID, bool pinMap, bool disableOtherMissions);
    static void SelectChapterBeforeEnter(int page, bool pinMap);
    static void SelectPatrolsChapterBeforeEnter();
    static void GoToFurthestChapter(bool scrollFromPreviousChapter);
    // At once, or by way of the map. Without a challenge the details choose one.
    static void GoToMissionDetails(int levelIndex, int challengeIndex = -1);
    static void ForceUpdateDisplay();
    static int NumberOfUnlockedChapters() { return NextOpening().s_unlockedChapters; }
    static bool JustPassingThrough() { return NextOpening().s_pendingJumpToMissionDetails; }

    int DisplayedChapter() const;  // the page
    bool DisplayedChapterIsPatrols() const { return DisplayedChapter() == m_patrolChapterIdx; }
    bool ScreenIsSettled() const { return m_screenIsSettled; }
    bool IsBeingDragged() const;  // too far for a tap

    void GoToPrevChapter();
    void GoToNextChapter();
    void TogglePatrols();
    void GoToMissionDetails();  // of the level for the jump
    void ForceScrollPosition(int page, bool instantly);
    void PinMap() { m_inputState.isPinned = true; }
    void UnPinMap() { m_inputState.isPinned = false; }
    void OnChapterChanged() { m_needToRefreshInterventions = true; }
    static void UnlockAll();  // for developers

    void Enter() override;
    void Process(float fTimeStep) override;
    void Exit() override;
    void UpdateDisplay() override;

    void OnLoaded() override;
    void OnCreated() override;
    void OnLateFrame(float) override { UpdateDisplay(); }

private:
    struct MapInputState {
        void Reset();
        void CheckForTapOnMapCollider(Vec2 pointer);

        bool isDragging = false;
        bool isPinned = false;   // a drag only stretches the page a little
        Vec2 startPos, prevPos;  // pixels
        Vec2 scrollVel;          // screen heights per second
        float startChapterScroll = 0;
        Ref<MissionModel> missionModelTapped;
    };

    void MakeMissionButtons();
    void MakeChapterPanels();
    void SetUpChapterPanels();
    void MakeNavigationDots();
    void ReadArtAhead();
    int ChoosePage(bool fromHome);
    int FindFurthestPage() const;

    void UpdateInput(float dt);
    void BeginDrag(Vec2 pointer);
    void Drag(Vec2 pointer, float dt);
    void EndDrag(Vec2 pointer);
    void TurnPage(float dt);
    void ScrollTo(float page);
    int PageInReach() const;
    void TurnMap() const;
    void MapSettled();
    static void CheckPatrolsIntervention();

    void UpdateButtonStates();
    void UpdatePatrolsTimer();
    void ShowPage(int page, int& usedButtons);
    void ShowMission(const MapElements& map, int page, int mission, UICampaignMissionButton& button);
    void PaceUnlockAnims();

    static inline Ref<UIScreen_CampaignMap> s_instance;

    Ref<SceneObject> m_campaignPanel, m_campaignButtonBar;
    Ref<ZRUIScreenButton> m_prevChapterButton, m_nextChapterButton, m_togglePatrolsButton;
    Ref<UICampaignMissionButton> m_missionButtonTemplate;
    Ref<UICampaignChapterPanel> m_chapterPanelTemplate;
    Ref<SceneObject> m_navigationDotTemplate;
    std::shared_ptr<Sprite> m_patrolSpriteOn, m_patrolSpriteOff;
    std::vector<Ref<ZRUIIndexBasedSpriteToggler>> m_chapterSpriteTogglers;
    Ref<TextLabel> m_togglePatrolsText;
    Ref<ZRSpriteToggle> m_togglePatrolsSign;
    Ref<UINavButtonNotifier> m_patrolsNotifier;
    Ref<UINavButtonTimer> m_patrolsTimer;
    float m_pinnedDragLimit = 0.03f;  // screen heights

    std::vector<Ref<UICampaignChapterPanel>> m_chapterPanels;
    std::vector<Ref<UICampaignMissionButton>> m_missionButtons;
    std::vector<Ref<SceneObject>> m_navigationDots;
    Ref<UIRect> m_missionButtonsParent;
    int m_numChapters = 0;
    int m_patrolChapterIdx = 0;

    float m_chapterScrollPos = 0;
    float m_chapterScrollLerpSrc = 0, m_chapterScrollLerpDst = 0;
    float m_chapterScrollLerpTimer = 0;  // 1 to 0
    int m_chapterPreviouslySettledOn = -1;
    int m_lastNonPatrolChapterLookedAt = -1;  // a page; -1: none yet
    bool m_viewingPatrols = false;
    bool m_screenIsSettled = false;
    MapInputState m_inputState;
    bool m_allowedToPlayUnlockingAnimations = false;  // one
    float m_triggerUnlockAnimTimer = 0;               // seconds without a dialog
    bool m_needToRefreshInterventions = false;
    std::shared_ptr<ReadAhead> m_artAhead;  // the chapters' pictures, while the map is shown
};
