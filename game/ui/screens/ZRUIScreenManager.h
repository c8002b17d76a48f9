#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Component.h"
#include "game/ui/screens/ZRUIScreenActivate.h"

class SceneLoad;
class ZRModuleLog;
class ZRUICommon;
class ZRUIScreen;
class ZRUIScreenGroup;

// What the screen manager knows of one screen group, loaded or not.
struct ZRUIScreenGroupEntry {
    std::string strSceneName;
    std::vector<std::string> astrScreens;  // a request for one of these loads the group
    Ref<ZRUIScreenGroup> groupRoot;
    std::vector<Ref<ZRUIScreen>> loadedScreens;
    int iUsageFlags = 0;              // of ZRUIScreenGroup; 0 loads on demand
    bool isForgotten = false;         // its host was left while it was on its way
    bool withinAnotherScene = false;  // it has no scene of its own
};

// Moves between the screens by name, remembers the way back, and loads and unloads the scenes that hold them.
// It comes into being when it is first used and outlives every scene.
class ZRUIScreenManager final : public Component {
public:
    static constexpr std::string_view CRAFTING_SCREEN_ID = "Crafting";
    static constexpr std::string_view SUPPLY_DROPS_SCREEN_ID = "SupplyDrops";
    static constexpr std::string_view WARGEAR_SCREEN_ID = "Wargear";
    static constexpr std::string_view HOME_SCREEN_ID = "Home";
    static constexpr std::string_view OPEN_SALVAGE_SCREEN_ID = "OpenSalvage";
    static constexpr std::string_view SOCIAL_LOGIN_SCREEN_ID = "SocialLogin";
    static constexpr std::string_view VIP_SCREEN_ID = "VIP";
    static constexpr std::string_view SALVAGE_RUN_SCREEN_ID = "SupplyRun";
    static constexpr std::string_view SHOP_SCREEN_ID = "Shop";
    static constexpr std::string_view SHOP_DETAILS_SCREEN_ID = "ShopPackDetails";

    static void Describe(Fields<ZRUIScreenManager>& f);
    static ZRUIScreenManager& GetInstance();
    static void CreateInstanceIfRequired() { GetInstance(); }

    // Ignored while a group is loading, for an unknown name, and for the current screen without `allowReEntry`.
    // The way back is recorded unless `allowReEntry` or `goingBack`.
    static void ActivateScreen(std::string_view strScreen,
                               ZRUIScreenActivate eActivateType = ZRUIScreenActivate::Normal, bool allowReEntry = false,
                               bool goingBack = false);
    static void GoBackToScreen(std::string_view strScreen,
                               ZRUIScreenActivate eActivateType = ZRUIScreenActivate::Normal,
                               bool allowReEntry = false);
    static void GoBackToPreviousScreen(ZRUIScreenActivate eActivateType = ZRUIScreenActivate::Normal,
                                       bool allowReEntry = false);
    void FreezeExitingScreen(bool bFreeze);  // keeps the current screen in place, as under a full-screen fade

    // A screen on the way back from `backScreen` keeps its own, or they would lead in a circle that never reaches home.
    void SetBackScreen(std::string_view thisScreen, std::string_view backScreen);
    void SetBackScreen(const ZRUIScreen& thisScreen, std::string_view backScreen);
    std::string GetBackScreen(std::string_view thisScreen) const;  // empty for none
    std::string GetBackScreen(const ZRUIScreen& thisScreen) const;

    ZRUIScreen* FindScreenByName(std::string_view strName) const;  // among the loaded ones
    bool HasScreen(std::string_view strName) { return FindScreenByName(strName) || EntryOfScreen(strName); }
    ZRUIScreen* GetCurrentScreen() const { return m_CurrentScreen; }
    ZRUIScreen* GetNextScreen() const { return m_UpcomingScreen; }  // the current one while no switch is pending
    ZRUIScreen* GetOutgoingScreen() const { return m_OutgoingScreen; }
    std::string GetCurrentScreenName() const;  // empty for none
    const std::string& GetPreviousScreenName() const { return m_prevScreenName; }
    bool IsActive() const { return m_CurrentScreen || m_UpcomingScreen; }
    bool IsLoadingNextScreen() const { return m_pendingLoad.has_value(); }

    static void RegisterScreenGroup(std::string_view strScene, int iUsageFlags,
                                    std::vector<std::string> astrScreenNames, bool withinAnotherScene = false);
    static const std::vector<ZRUIScreenGroupEntry>& GetScreenGroups() { return GetInstance().m_screenGroups; }
    // Loading first unloads what does not match. False when it stopped after one request: call again in a later frame.
    static std::vector<std::string> ScenesToLoad(int iUsageFlags);  // only names those that loading would bring
    static bool LoadScreenGroups(int iUsageFlags, bool oneAtATime);
    static Routine LoadScreenGroupsAsync(int iUsageFlags);
    static void UnloadScreenGroups(int iUsageFlagsToKeep);
    static void OnScreenGroupLoaded(ZRUIScreenGroup& group);

    // Those of the first group that arrived; none before.
    static Camera* GetBackgroundCamera();
    static Camera* GetMainCamera();
    static Camera* GetDialogCamera();
    static void EnableCameras(bool bInGame, bool bBack, bool bMain, bool bDialog);

    void OnFrame(float dt) override;

private:
    static constexpr int k_iFramesToStabiliseTimestep = 2;  // so that the long frame of a load does not eat the fade

    struct Request {
        ZRUIScreenActivate kind;
        bool reEntry;
        bool goingBack;
    };
    struct PendingLoad {
        std::string screenName;
        std::string sceneName;
        Request request;
        std::shared_ptr<SceneLoad> operation;
        int settlingFrames = k_iFramesToStabiliseTimestep;
        float missingFor = 0;  // seconds since the scene came without the screen
    };

    void InternalActivateScreen(std::string_view strScreen, Request request);
    void InternalActivateScreen(ZRUIScreen& screen, Request request);
    void LoadScreenGroupByScreenNameAsync(std::string_view strScreen, Request request);
    void ProcessPendingLoad(float dt);
    void ForgetScreenOnItsWay(int iUsageFlagsToKeep);
    void ProcessScreens(float dt);
    void AdvanceExit();
    void EnterUpcomingScreen();
    bool IsSwitchPending() const { return m_UpcomingScreen.Get() != m_CurrentScreen.Get() || m_bReEntry; }

    ZRUIScreenGroupEntry& EntryOfScene(std::string_view strScene);
    ZRUIScreenGroupEntry* EntryOfScreen(std::string_view strScreen);
    void AddAndInitChildScreens(SceneObject& object, std::string_view strScene);
    void FixCanvasCameras(ZRUIScreenGroup& group) const;
    void LoadParentScene(const ZRUIScreenGroup& group) const;
    bool IsInUse(const ZRUIScreenGroupEntry& entry) const;
    void UnloadScreenOnExitIfRequired(std::string_view strScreen);
    void UnloadScreenGroup(ZRUIScreenGroupEntry& entry);

    static const ZRModuleLog s_Log;
    static inline Ref<ZRUIScreenManager> s_Instance;
    static inline Ref<ZRUICommon> s_UICommon;

    std::vector<ZRUIScreenGroupEntry> m_screenGroups;
    std::vector<Ref<ZRUIScreen>> m_screens;
    bool m_bDontLoadParentScene = false;

    Ref<ZRUIScreen> m_CurrentScreen;
    Ref<ZRUIScreen> m_UpcomingScreen;
    Ref<ZRUIScreen> m_OutgoingScreen;
    ZRUIScreenActivate m_ActivateType = ZRUIScreenActivate::Normal;
    bool m_bReEntry = false;
    bool m_bFreezeExitingScreen = false;
    std::vector<std::string> m_screensToUnload;  // more than one when the player hurries on
    std::optional<PendingLoad> m_pendingLoad;
    std::string m_prevScreenName;
    std::map<std::string, std::string, std::less<>> m_backScreenNames;
};
