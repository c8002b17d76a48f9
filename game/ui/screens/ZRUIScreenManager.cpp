#include "game/ui/screens/ZRUIScreenManager.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/assets/Assets.h"
#include "engine/canvas/Canvas.h"
#include "engine/data/Fields.h"
#include "engine/render/Camera.h"
#include "engine/scene/Routine.h"
#include "engine/scene/Scenes.h"
#include "engine/widgets/KeyNavigation.h"
#include "game/foundation/diagnostics/ZRModuleLog.h"
#include "game/foundation/runtime/RealTime.h"
#include "game/liveops/guidance/ZRInterventionSystem.h"
#include "game/shell/Global.h"
#include "game/ui/screens/ScreenGroups.h"
#include "game/ui/screens/ZRUICommon.h"
#include "game/ui/screens/ZRUIScreen.h"
#include "game/ui/screens/ZRUIScreenGroup.h"

namespace {

constexpr float kMissingScreenPatience = 1;  // seconds
constexpr int kLongestWayBack = 50;          // screens

// From a mission no way leads back into the hangar, nor the other way round.
bool IsOfAnotherHost(std::string_view screen) {
    return std::ranges::any_of(ZRUIScreenManager::GetScreenGroups(), [screen](const ZRUIScreenGroupEntry& group) {
        return group.iUsageFlags != 0 && !group.groupRoot && std::ranges::count(group.astrScreens, screen) > 0;
    });
}

// Whether "Back" alone leads from there to the page, before it is home.
bool LiesOnTheWayBack(const ZRUIScreenManager& manager, std::string_view page, std::string from) {
    for (int i = 0; i < kLongestWayBack && !from.empty() && from != ZRUIScreenManager::HOME_SCREEN_ID; ++i) {
        if (from == page) return true;
        from = manager.GetBackScreen(from);
    }
    return false;
}

bool WantsLoading(const ZRUIScreenGroupEntry& entry, int usageFlags) {
    return !entry.groupRoot && (entry.iUsageFlags & usageFlags) && !entry.withinAnotherScene;
}

}  // namespace

const ZRModuleLog ZRUIScreenManager::s_Log{"UIScreenManager"};

void ZRUIScreenManager::Describe(Fields<ZRUIScreenManager>& f) { f.Base<Component>(); }

ZRUIScreenManager& ZRUIScreenManager::GetInstance() {
    if (!s_Instance) {
        SceneObject& object = SceneObject::Create("[UIScreenManager]");
        object.KeepAcrossScenes();
        s_Instance = &object.Add<ZRUIScreenManager>();
        ScreenGroups::Register();
    }
    return *s_Instance;
}

// Requests

void ZRUIScreenManager::ActivateScreen(std::string_view strScreen, ZRUIScreenActivate eActivateType, bool allowReEntry,
                                       bool goingBack) {
    ZRUIScreenManager& manager = GetInstance();
    const std::string previous = manager.GetCurrentScreenName();
    bool interrupt = false;
    ZRInterventionSystem::CheckTriggers(strScreen, ZRUIInterventionTriggerPoint::ScreenActivation, interrupt);
    if (!interrupt) manager.InternalActivateScreen(strScreen, {eActivateType, allowReEntry, goingBack});
    ZRInterventionSystem::CheckCompletion(strScreen, ZRUIInterventionTriggerPoint::ScreenActivation, previous);
}

void ZRUIScreenManager::GoBackToScreen(std::string_view strScreen, ZRUIScreenActivate eActivateType,
                                       bool allowReEntry) {
    ActivateScreen(strScreen, eActivateType, allowReEntry, true);
}

void ZRUIScreenManager::GoBackToPreviousScreen(ZRUIScreenActivate eActivateType, bool allowReEntry) {
    const ZRUIScreenManager& manager = GetInstance();
    if (!manager.m_CurrentScreen) return;
    GoBackToScreen(manager.GetBackScreen(*manager.m_CurrentScreen), eActivateType, allowReEntry);
}

void ZRUIScreenManager::InternalActivateScreen(std::string_view strScreen, Request request) {
    using enum ZRUIScreenActivate;
    if (m_pendingLoad) return;

    if (request.kind == ExitUI || request.kind == ExitUIWithoutFadeOut) {
        m_UpcomingScreen = nullptr;
        m_ActivateType = request.kind == ExitUI ? Normal : SkipFadeOut;
        m_bReEntry = false;  // there is nothing to enter again
    } else if (ZRUIScreen* screen = FindScreenByName(strScreen)) {
        InternalActivateScreen(*screen, request);
    } else {
        LoadScreenGroupByScreenNameAsync(strScreen, request);
    }
}

void ZRUIScreenManager::InternalActivateScreen(ZRUIScreen& screen, Request request) {
    if (&screen == m_CurrentScreen && !request.reEntry) return;
    const bool isNew = m_UpcomingScreen != &screen;
    if (m_UpcomingScreen && m_UpcomingScreen != m_CurrentScreen)  // overtaken, perhaps with its group just loaded
        m_screensToUnload.push_back(m_UpcomingScreen->GetName());
    m_UpcomingScreen = &screen;
    m_ActivateType = request.kind;
    m_bReEntry = request.reEntry;

    if (!m_CurrentScreen) return;
    if (!request.goingBack && !request.reEntry) SetBackScreen(screen, m_CurrentScreen->GetName());
    if (m_CurrentScreen->GetState() == ZRUIScreenState::Active) m_CurrentScreen->SetState(ZRUIScreenState::ExitPending);
    // Usually the next screen is told as the current one begins to leave, which has happened here already.
    if (isNew && m_CurrentScreen->GetState() == ZRUIScreenState::FadingOut) screen.BeginEnter();
}

void ZRUIScreenManager::FreezeExitingScreen(bool bFreeze) {
    const bool released = m_bFreezeExitingScreen && !bFreeze;
    if (released && m_CurrentScreen && IsSwitchPending())
        m_CurrentScreen->InternalBeginExit(m_ActivateType, m_UpcomingScreen);
    m_bFreezeExitingScreen = bFreeze;
}

void ZRUIScreenManager::SetBackScreen(std::string_view thisScreen, std::string_view backScreen) {
    if (!GetBackScreen(thisScreen).empty() && LiesOnTheWayBack(*this, thisScreen, std::string(backScreen))) return;
    m_backScreenNames.insert_or_assign(std::string(thisScreen), std::string(backScreen));
}

void ZRUIScreenManager::SetBackScreen(const ZRUIScreen& thisScreen, std::string_view backScreen) {
    SetBackScreen(thisScreen.GetName(), backScreen);
}

std::string ZRUIScreenManager::GetBackScreen(std::string_view thisScreen) const {
    const auto link = m_backScreenNames.find(thisScreen);
    return link == m_backScreenNames.end() || IsOfAnotherHost(link->second) ? "" : link->second;
}

std::string ZRUIScreenManager::GetBackScreen(const ZRUIScreen& thisScreen) const {
    return GetBackScreen(thisScreen.GetName());
}

ZRUIScreen* ZRUIScreenManager::FindScreenByName(std::string_view strName) const {
    for (ZRUIScreen* screen : m_screens)
        if (screen && screen->GetName() == strName) return screen;
    return nullptr;
}

std::string ZRUIScreenManager::GetCurrentScreenName() const {
    return m_CurrentScreen ? m_CurrentScreen->GetName() : "";
}

// The frame

void ZRUIScreenManager::OnFrame(float) {
    if (m_pendingLoad) {
        ProcessPendingLoad(RealTime::deltaTime());
    } else {
        ProcessScreens(RealTime::deltaTime());
    }
    KeyNavigation::AwaitPage(m_CurrentScreen && m_CurrentScreen->GetState() != ZRUIScreenState::Active);
}

void ZRUIScreenManager::ProcessPendingLoad(float dt) {
    if (!m_pendingLoad->operation->IsDone()) return;
    if (m_pendingLoad->settlingFrames > 0) {
        if (m_pendingLoad->settlingFrames-- == k_iFramesToStabiliseTimestep) Assets::ReleaseUnused();
        return;
    }

    ZRUIScreen* screen = FindScreenByName(m_pendingLoad->screenName);
    if (!screen && (m_pendingLoad->missingFor += dt) < kMissingScreenPatience) return;

    const PendingLoad load = *std::exchange(m_pendingLoad, std::nullopt);
    Scenes::Unload(load.sceneName);  // an empty shell: the group has moved under this object
    if (screen) return InternalActivateScreen(*screen, load.request);

    s_Log.WriteError(fmt::format("the scene {} did not bring the screen {}", load.sceneName, load.screenName));
    if (ZRUIScreenGroupEntry& entry = EntryOfScene(load.sceneName); !IsInUse(entry)) UnloadScreenGroup(entry);
}

void ZRUIScreenManager::ProcessScreens(float dt) {
    const auto isCurrentActive = [this] {
        return m_CurrentScreen && m_CurrentScreen->GetState() == ZRUIScreenState::Active;
    };

    if (!m_screensToUnload.empty() && (!m_CurrentScreen || isCurrentActive())) {
        for (const std::string& name : std::exchange(m_screensToUnload, {})) UnloadScreenOnExitIfRequired(name);
        Assets::ReleaseUnused();
    }

    if (m_CurrentScreen) m_CurrentScreen->InternalProcess(dt);
    if (isCurrentActive()) m_OutgoingScreen = nullptr;
    if (!IsSwitchPending()) return;

    m_prevScreenName = GetCurrentScreenName();
    m_OutgoingScreen = m_CurrentScreen;
    if (m_CurrentScreen) AdvanceExit();
    if (!m_CurrentScreen && m_UpcomingScreen) EnterUpcomingScreen();
}

void ZRUIScreenManager::AdvanceExit() {
    ZRUIScreen& leaving = *m_CurrentScreen;
    const ZRUIScreenState state = leaving.GetState();
    if (m_bFreezeExitingScreen) {  // it stays as it is, but takes no more taps
        if (state == ZRUIScreenState::Active) leaving.SetState(ZRUIScreenState::ExitPending);
        return;
    }
    if (state == ZRUIScreenState::Active || state == ZRUIScreenState::ExitPending) {
        if (m_UpcomingScreen) m_UpcomingScreen->BeginEnter();
        leaving.InternalBeginExit(m_ActivateType, m_UpcomingScreen);
    } else if (!leaving.IsFading()) {
        m_screensToUnload.push_back(leaving.GetName());
        leaving.InternalExit(m_ActivateType);
        m_CurrentScreen = nullptr;
    }
}

void ZRUIScreenManager::EnterUpcomingScreen() {
    m_bReEntry = false;
    m_CurrentScreen = m_UpcomingScreen;
    ZRInterventionSystem::EndIntervention();  // not what begins as the screen is set up
    m_CurrentScreen->InternalEnter(m_ActivateType);

    const std::string name = GetCurrentScreenName();
    ZRInterventionSystem::CheckTriggers(name, ZRUIInterventionTriggerPoint::ScreenEntry);
    ZRInterventionSystem::CheckCompletion(name, ZRUIInterventionTriggerPoint::ScreenEntry, "");
}

// Groups

void ZRUIScreenManager::RegisterScreenGroup(std::string_view strScene, int iUsageFlags,
                                            std::vector<std::string> astrScreenNames, bool withinAnotherScene) {
    ZRUIScreenGroupEntry& entry = GetInstance().EntryOfScene(strScene);
    entry.astrScreens = std::move(astrScreenNames);
    entry.iUsageFlags = iUsageFlags;
    entry.withinAnotherScene = withinAnotherScene;
}

ZRUIScreenGroupEntry& ZRUIScreenManager::EntryOfScene(std::string_view strScene) {
    const auto known = std::ranges::find(m_screenGroups, strScene, &ZRUIScreenGroupEntry::strSceneName);
    if (known != m_screenGroups.end()) return *known;
    m_screenGroups.emplace_back().strSceneName = strScene;
    return m_screenGroups.back();
}

ZRUIScreenGroupEntry* ZRUIScreenManager::EntryOfScreen(std::string_view strScreen) {
    for (ZRUIScreenGroupEntry& entry : m_screenGroups)
        if (std::ranges::count(entry.astrScreens, strScreen)) return &entry;
    return nullptr;
}

std::vector<std::string> ZRUIScreenManager::ScenesToLoad(int iUsageFlags) {
    std::vector<std::string> scenes;
    for (const ZRUIScreenGroupEntry& entry : GetInstance().m_screenGroups)
        if (WantsLoading(entry, iUsageFlags)) scenes.push_back(entry.strSceneName);
    return scenes;
}

bool ZRUIScreenManager::LoadScreenGroups(int iUsageFlags, bool oneAtATime) {
    ZRUIScreenManager& manager = GetInstance();
    UnloadScreenGroups(iUsageFlags);
    for (const ZRUIScreenGroupEntry& entry : manager.m_screenGroups) {
        if (!WantsLoading(entry, iUsageFlags)) continue;
        Assets::ReleaseUnused();
        Scenes::Load(entry.strSceneName, LoadMode::Additive);
        manager.m_bDontLoadParentScene = true;
        if (oneAtATime) return false;
    }
    return true;
}

Routine ZRUIScreenManager::LoadScreenGroupsAsync(int iUsageFlags) {
    UnloadScreenGroups(iUsageFlags);
    const size_t count = GetScreenGroups().size();
    for (size_t i = 0; i < count; ++i) {
        if (!WantsLoading(GetScreenGroups()[i], iUsageFlags)) continue;
        // Before the wait: the first group arrives during it, and would bring its parent scene.
        GetInstance().m_bDontLoadParentScene = true;
        const std::shared_ptr<SceneLoad> load =
            Scenes::LoadAsync(GetScreenGroups()[i].strSceneName, LoadMode::Additive);
        co_await load;
    }
}

void ZRUIScreenManager::LoadScreenGroupByScreenNameAsync(std::string_view strScreen, Request request) {
    ZRUIScreenGroupEntry* entry = EntryOfScreen(strScreen);
    if (!entry) return;
    entry->isForgotten = false;
    m_pendingLoad = PendingLoad{std::string(strScreen), entry->strSceneName, request,
                                Scenes::LoadAsync(entry->strSceneName, LoadMode::Additive)};
}

void ZRUIScreenManager::OnScreenGroupLoaded(ZRUIScreenGroup& group) {
    ZRUIScreenManager& manager = GetInstance();
    ZRUIScreenGroupEntry& entry = manager.EntryOfScene(group.ThisScene);
    // Nobody waits for it any longer, or a loader brought it while it was asked for by name: the first stays.
    if (std::exchange(entry.isForgotten, false) || entry.groupRoot) {
        if (group.UICommon && group.UICommon.Get() != s_UICommon.Get()) group.UICommon->Object().Destroy();
        group.Object().SetActive(false);
        group.Object().Destroy();
        return;
    }
    entry.groupRoot = &group;
    manager.AddAndInitChildScreens(group.Object(), group.ThisScene);

    const bool isFirst = !s_UICommon && group.UICommon;
    if (isFirst) {
        s_UICommon = group.UICommon;
        s_UICommon->Object().SetParent(&manager.Object(), Keep::LocalPlace);
        if (s_UICommon->m_EventSystem) s_UICommon->m_EventSystem->SetActive(true);
    } else if (group.UICommon && group.UICommon.Get() != s_UICommon.Get()) {
        manager.FixCanvasCameras(group);
        std::exchange(group.UICommon, s_UICommon)->Object().DestroyNow();
    }
    group.Object().SetParent(&manager.Object(), Keep::WorldPlace);
    if (isFirst) manager.LoadParentScene(group);
}

void ZRUIScreenManager::AddAndInitChildScreens(SceneObject& object, std::string_view strScene) {
    if (ZRUIScreen* screen = object.Get<ZRUIScreen>()) {
        m_screens.push_back(screen);
        EntryOfScene(strScene).loadedScreens.push_back(screen);
        return screen->InternalInit();
    }
    for (SceneObject* child : std::vector(object.Children())) AddAndInitChildScreens(*child, strScene);
}

void ZRUIScreenManager::FixCanvasCameras(ZRUIScreenGroup& group) const {
    if (!group.UICanvas) return;
    Camera* shared = nullptr;
    for (auto role : {&ZRUICommon::m_UIBackgroundCamera, &ZRUICommon::m_UIMainCamera, &ZRUICommon::m_UIDialogCamera}) {
        const Camera* own = (*group.UICommon).*role;
        if (own && own == group.UICanvas->AssignedCamera()) shared = (*s_UICommon).*role;
    }
    group.UICanvas->SetCamera(shared);
}

void ZRUIScreenManager::LoadParentScene(const ZRUIScreenGroup& group) const {
    if (m_bDontLoadParentScene || group.ParentScene.empty() || group.ParentScene == Global::GetCurrentScene()) return;
    Global::SetCurrentScene(group.ParentScene);
    Scenes::Load(group.ParentScene, LoadMode::Additive);
}

void ZRUIScreenManager::UnloadScreenGroups(int iUsageFlagsToKeep) {
    ZRUIScreenManager& manager = GetInstance();
    manager.ForgetScreenOnItsWay(iUsageFlagsToKeep);
    for (size_t i = 0; i < manager.m_screenGroups.size(); ++i) {
        ZRUIScreenGroupEntry& entry = manager.m_screenGroups[i];
        if (!entry.groupRoot || (entry.iUsageFlags & iUsageFlagsToKeep)) continue;
        manager.UnloadScreenGroup(entry);
        Assets::ReleaseUnused();
    }
}

// It would come up in the next host, and until then keep that one's own screens from opening.
void ZRUIScreenManager::ForgetScreenOnItsWay(int iUsageFlagsToKeep) {
    if (!m_pendingLoad) return;
    ZRUIScreenGroupEntry& entry = EntryOfScene(m_pendingLoad->sceneName);
    if (entry.iUsageFlags & iUsageFlagsToKeep) return;
    entry.isForgotten = !entry.groupRoot;
    Scenes::Unload(m_pendingLoad->sceneName);
    m_pendingLoad.reset();
}

bool ZRUIScreenManager::IsInUse(const ZRUIScreenGroupEntry& entry) const {
    return std::ranges::any_of(entry.loadedScreens, [this](const ZRUIScreen* screen) {
        return screen && (screen == m_CurrentScreen || screen == m_UpcomingScreen);
    });
}

void ZRUIScreenManager::UnloadScreenOnExitIfRequired(std::string_view strScreen) {
    ZRUIScreenGroupEntry* entry = EntryOfScreen(strScreen);
    if (entry && entry->iUsageFlags == 0 && entry->loadedScreens.size() == 1 && !IsInUse(*entry))
        UnloadScreenGroup(*entry);
}

void ZRUIScreenManager::UnloadScreenGroup(ZRUIScreenGroupEntry& entry) {
    const Ref<ZRUIScreenGroup> root = std::exchange(entry.groupRoot, nullptr);
    for (ZRUIScreen* screen : std::exchange(entry.loadedScreens, {})) {
        if (!screen) continue;
        screen->Deinit();
        std::erase_if(m_screens, [&](const ZRUIScreen* listed) { return !listed || listed == screen; });

        // A host that changes the whole set of groups takes the shown screen away with them.
        if (screen == m_UpcomingScreen) m_UpcomingScreen = nullptr, m_bReEntry = false;
        if (screen == m_CurrentScreen) m_CurrentScreen = nullptr;
    }
    if (root) root->Object().Destroy();
}

// Cameras

Camera* ZRUIScreenManager::GetBackgroundCamera() {
    return s_UICommon ? s_UICommon->m_UIBackgroundCamera.Get() : nullptr;
}
Camera* ZRUIScreenManager::GetMainCamera() { return s_UICommon ? s_UICommon->m_UIMainCamera.Get() : nullptr; }
Camera* ZRUIScreenManager::GetDialogCamera() { return s_UICommon ? s_UICommon->m_UIDialogCamera.Get() : nullptr; }

void ZRUIScreenManager::EnableCameras(bool /*bInGame*/, bool bBack, bool bMain, bool bDialog) {
    if (Camera* camera = GetBackgroundCamera()) camera->SetEnabled(bBack);
    if (Camera* camera = GetMainCamera()) camera->SetEnabled(bMain);
    if (Camera* camera = GetDialogCamera()) camera->SetEnabled(bDialog);
}
