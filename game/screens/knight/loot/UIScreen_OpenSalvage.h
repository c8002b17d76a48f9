#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "game/gamedata/rewards/CrateToOpen.h"
#include "game/ui/screens/UIScreen.h"

class Camera;
class InventoryItemListEntry;
class OffCenterProjection;
class OpeningCratePanel;
class RawImage;
class RenderTexture;
class RewardItemListEntry;
class TextLabel;
class UINavButton;
class UIRewardView;
class UIScrollRectFocus;
class WargearItemInfoPanel;
class ZRTweener;

// The screen on which everything that the game gives is opened: the inventory's crates and the pending rewards. All of
// it is the player's, and saved, before the first crate falls. A crate for each then falls, lands and bursts open,
// while a list beside them grows.
class UIScreen_OpenSalvage final : public UIScreen {
public:
    static void Describe(Fields<UIScreen_OpenSalvage>& f);
    static UIScreen_OpenSalvage* GetInstance() { return s_instance; }

    // Whether it opens; if it doesn't, the caller goes on by itself. Afterwards it leads to `destination`, back to it
    // if there is a source, or without one to where the player came from. `itemToEquip` is worn once its crate is open.
    static bool EnterSalvageScreen(std::string_view destination = {}, const ItemPtr& itemToEquip = {},
                                   std::string_view source = {});

    // Asked by a page that is left: what it shows in the hangar stays behind the crates, for whoever comes back to it.
    static bool IsNext();

    bool HasOpenedAll() const { return m_state == EState::Done; }
    void ContinueButtonPressed();
    void ContinueTo(std::string_view screen);  // "back" to it, instead of where it would have led
    // Whichever of the two the row has.
    void OnListItemPressed(const InventoryItemListEntry* wargear, const RewardItemListEntry* reward);

    void OnLoaded() override { s_instance = this; }  // it is hidden until it is first entered
    void Enter() override;
    void BeginExit(ZRUIScreenActivate eScreenActivate) override;
    void Exit() override;
    void Process(float fTimeStep) override;

private:
    enum class EState { Init, SpawnCrate, BringOnCrate, OpenCrate, MoveToNextCrate, Done };

    struct CameraView {
        Vec3 position{0};  // in the space of the crates' parent, as is the other
        Vec3 lookAt{0};
    };

    void GrantRewards();
    void GrantItems();
    void PlaceCrates();
    void ClearList();
    void StopTheHangar();
    static void SendFiguresAway();
    static void CloseRooms();
    void FitToScreen();
    void ShowCrateView(bool shown);
    void UpdateCrateView();
    static void SpareWhatIsCovered(bool covered);
    void SetPicture(std::shared_ptr<RenderTexture> picture);

    void UpdateFadeOut(float dt);
    void UpdateFastForward(float dt);
    void Step(float dt);
    void StepInit();
    void SpawnNextCrate();
    void StepOpening();
    void OnCrateOpened(CrateToOpen& crate);
    void Finish();

    SceneObject* CreateListEntry(const CrateToOpen& crate);
    void SpawnCrate(CrateToOpen& crate);
    void TurnCrate();
    void ShowItemDetails(const CrateToOpen& crate);
    void SetCameraTarget(CrateToOpen& crate, bool firstTimeSet);
    CameraView GoalOf(const CrateToOpen& crate) const;
    void UpdateCamera(float dt);

    static inline Ref<UIScreen_OpenSalvage> s_instance;

    Ref<TextLabel> m_title;
    Ref<UINavButton> m_continueButton;
    Ref<InventoryItemListEntry> m_itemEntryTemplate;
    Ref<UIRewardView> m_rewardEntryTemplate;
    Ref<OpeningCratePanel> m_openingCratePanel;
    Ref<SceneObject> m_listParent;
    Ref<SceneObject> m_crateSceneRoot;
    Ref<SceneObject> m_crateSpawningParent;
    Ref<Camera> m_crateCamera;
    Ref<OffCenterProjection> m_crateProjection;
    Ref<RawImage> m_crateView;  // what that camera sees, while the page fades
    Ref<SceneObject> m_crateTemplate, m_valourChestTemplate;
    Ref<UIScrollRectFocus> m_scrollFocus;
    Ref<WargearItemInfoPanel> m_selectedItemInfo;
    Ref<SceneObject> m_lootBoosterPanel;
    Ref<ZRTweener> m_lootBoosterTweener;
    Ref<SceneObject> m_fastForwardIcon;

    std::string m_destinationScreen, m_sourceScreen;
    ItemPtr m_equipThisItem;

    std::vector<CrateToOpen> m_cratesToOpen;  // it keeps its size while it is shown
    int m_crateIdx = 0;                       // of the next one
    CrateToOpen* m_currentCrate = nullptr;
    CrateToOpen* m_cameraTargetCrate = nullptr;

    EState m_state = EState::Done;
    float m_stateTimer = 0;    // seconds left
    int m_initFrameCount = 0;  // while it is active
    bool m_equippedSomething = false;
    bool m_showLootBooster = false;

    CameraView m_srcCam, m_destCam, m_cam;
    float m_camLerpTimer = 0;  // 1 at the start of a move, 0 at its end
    float m_fCameraXOfs = 0;
    float m_fCameraZoom = 1;
    float m_fFade = 1;
    float m_fScanlineScroll = 0;

    bool m_stopFastForwardForEpicCrate = false;  // until the pointer is let go
    float m_speedScale = 1;
    float m_maxSpeed = 4;
};
