#include "game/shell/FrontEnd.h"

#include <fmt/format.h>
#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataChallenge.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/gamedata/records/GameDataSettings.h"
#include "game/gamedata/rewards/SupplyDrop.h"
#include "game/gamedata/rewards/SupplyRun.h"
#include "game/items/crafting/GameDataCrafting.h"
#include "game/items/knight/KnightState.h"
#include "game/items/look/WargearManager.h"
#include "game/liveops/events/PeriodicChallengeCollection.h"
#include "game/liveops/quests/QuestSystem.h"
#include "game/liveops/quests/QuestsNPC.h"
#include "game/online/facade/BackEnd.h"
#include "game/online/facade/NakamaSettings.h"
#include "game/online/facade/ServerSettingsInterface.h"
#include "game/presentation/audio/AudioBankSetup.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/audio/ZRMusic.h"
#include "game/presentation/rendering/LightmapTransferApply.h"
#include "game/presentation/rendering/PerformanceManager.h"
#include "game/presentation/rendering/ZRPhotoCapture.h"
#include "game/screens/mission/UIScreen_LevelUp.h"
#include "game/screens/mission/map/MapElements.h"
#include "game/screens/mission/map/UIScreenBase_Map.h"
#include "game/services/analytics/Analytics.h"
#include "game/services/purchases/AshreaverIAPs.h"
#include "game/services/purchases/IAPPackManager.h"
#include "game/services/purchases/IAPSaleManager.h"
#include "game/shell/Global.h"
#include "game/shell/boot/LoadingScreen.h"
#include "game/shell/frontend/UIFrontEndScreen.h"
#include "game/shell/widgets/UICurrencyBar.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/input/ZRVirtualCursor.h"
#include "game/ui/screens/ZRUIScreenGroup.h"
#include "game/ui/screens/ZRUIScreenManager.h"

namespace front_end {

using enum KnightModel::MeshType;

constexpr KnightModel::MeshType kFamilies[] = {ZerazoduRadove, VezidIverod, OstrevanKnight, VardrethKnight};
constexpr ReflectionState kBothSides[] = {ReflectionState::Unreflected, ReflectionState::Reflected};
constexpr int kFramesBeforeReveal = 2;  // so that the first that is seen shows the finished knight
constexpr float kMusicVolume = 0.5f;
constexpr float kMusicFade = 1;      // seconds
constexpr float kKnightYaw = 47.3f;  // degrees
constexpr float kMultiplayerYaw = 10;
constexpr float kKnightTurnRate = 90;  // degrees per second
constexpr float kKnightPace = 2.5f;    // metres per second
constexpr float kLongestMove = 10;     // seconds

struct NextOpening {
    std::string s_returnToFEScreen;
};

WargearManager& Dresser() { return WargearManagers::Get(KnightInstance::Player); }

const GameDataPeriodicChallengeBase* EventToReturnTo(const GameData& data) {
    const GameDataChallenge* challenge = data.GetSelectedChallenge();
    const GameDataPeriodicChallengeBase* event = data.GetActivePeriodicChallenge();
    if (!challenge || !challenge->IsPeriodicChallenge() || !event) return nullptr;
    return event->IsChallengeEnterable() || BackEnd::IsTimeOnItsWay() ? event : nullptr;
}

}  // namespace front_end

void FrontEnd::Describe(Fields<FrontEnd>& f) {
    f.Base<Component>();
    FIELD(m_StartScreen);
    FIELD(m_FE3DCamera);
    FIELD(m_FE3DCameraPositions);
    FIELD(m_photoCapture);
    FIELD(m_KnightGroup);
    FIELD(m_KnightRoot);
    FIELD(m_KnightReflectionRoot);
    FIELD(m_NPCKnightRoot);
    FIELD(m_NPCKnightReflectionRoot);
    FIELD(m_VezidIverodRoot);
    FIELD(m_VezidIverodReflectionRoot);
    FIELD(m_ZovovNPCKnightRoot);
    FIELD(m_ZovovNPCKnightReflectionRoot);
    FIELD(m_OstrevanKnightRoot);
    FIELD(m_OstrevanKnightReflectionRoot);
    FIELD(m_OstrevanNPCKnightRoot);
    FIELD(m_OstrevanNPCKnightReflectionRoot);
    FIELD(m_VardrethKnightRoot);
    FIELD(m_VardrethKnightReflectionRoot);
    FIELD(m_VardrethNPCKnightRoot);
    FIELD(m_VardrethNPCKnightReflectionRoot);
    FIELD(m_NPCKnightLiftAnimator);
    FIELD(m_KnightLocator_Main);
    FIELD(m_KnightLocator_OtherKnightProfile);
    FIELD(m_KnightLocator_EventKnight);
    FIELD(m_Environment);
    FIELD(m_Map);
    FIELD(m_supplyRun);
    FIELD(m_supplyDrop);
    FIELD(m_questsNPC);
    FIELD(m_ValourChestRoot);
    FIELD(m_valourCrateBringingAnim);
}

// Coming

void FrontEnd::SetReturnToFEScreen(std::string name) {
    PerRun<front_end::NextOpening>().s_returnToFEScreen = std::move(name);
}

void FrontEnd::OnCreated() {
    Global::SetInGame(false);
    Global::SetCurrentScene(Object().GetScene().Name());  // it may have been opened by itself
    s_Instance = this;
    PerformanceManager::Init();
    Global::Init();
    ZRPoolManager::Init();
    LightmapTransferApply::AssignLightmaps();
    if (LoadingScreen* loading = LoadingScreen::GetInstance()) loading->DisableAudioListener();
    m_view.Bind(m_FE3DCamera, m_FE3DCameraPositions, m_KnightRoot);
    ChooseStartScreen();
    ZRUIScreenManager::LoadScreenGroups(ZRUIScreenGroup::Usage_FrontEnd, false);
    if (m_Map) m_Map->Object().SetActive(true);
    UIScreenBase_Map::ClearMapShowing();
    GameData::GetInstance().IAPCollection()->RefreshCurrentIAPList(false);
}

void FrontEnd::ChooseStartScreen() {
    GameData& data = GameData::GetInstance();
    ZRUIScreenManager& screens = ZRUIScreenManager::GetInstance();
    if (!data.GetPlayerData().GetDoneNameEntry()) {
        m_StartScreen = "EnterName";
        ChangeCamera("FEScreen_NameKnight", true);
        screens.SetBackScreen(m_StartScreen, "Home");
        UIActions::SetCustomiseScreenMode(CustomiseScreenMode::NoExit);
    } else if (data.GetDisplayNewFeatures()) {
        data.ClearDisplayNewFeatures();
        m_StartScreen = "UpdateInfo";
        ChangeCamera("FEScreen_EventsOverview", false);
        screens.SetBackScreen(m_StartScreen, "Home");
    } else if (const GameDataPeriodicChallengeBase* event = front_end::EventToReturnTo(data)) {
        const bool multiplayer = event->GetSpecialType() == PeriodicChallengeSpecialType::Multiplayer;
        m_StartScreen = "EventDetails";
        screens.SetBackScreen("EventsOverview", "Home");
        screens.SetBackScreen(m_StartScreen, multiplayer ? "Home" : "EventsOverview");
        ChangeCamera("FEScreen_EventDetails", true);
    } else {
        std::string& wanted = PerRun<front_end::NextOpening>().s_returnToFEScreen;
        if (!wanted.empty()) m_StartScreen = std::exchange(wanted, {});
        ChangeCamera("FEScreen_Home", false);
    }
}

void FrontEnd::OnFrame(float dt) {
    MoveKnight(dt);
    m_view.MeasureAspect();
    switch (m_eState) {
    case EState::Init:  // only a front end that was opened by itself has anything to wait for
        if (Global::IsGlobalSceneReady() && !Scenes::IsLoading()) Open();
        break;
    case EState::Active:
        if (m_iScreenFadeDelay == 0)
            KeepTimersGoing();
        else if (--m_iScreenFadeDelay == 0)
            Reveal();
        break;
    case EState::Exiting:
        if (!Global::IsScreenFadeActive()) LeaveOnceFaded();
        break;
    }
}

void FrontEnd::Open() {
    AudioBankSetup::InitializeOn(Object());  // one that was opened by itself had nothing to play them before
    GameData& data = GameData::GetInstance();
    // What ended during a mission, or Home's cards would be chosen without it.
    data.GetCraftingData().UpdatePipelines();
    IAPPackManager::CheckForExpiredDeals();
    IAPSaleManager::GetInstance().RemoveExpiredSales();
    OpenStartScreen();
    data.SetBeenInFrontEnd();
    UIScreen_LevelUp::PayOwedGold();
    data.RequestSaveGame();
    if (!ServerSettingsInterface::IsInitialised()) ServerSettingsInterface::Init(NakamaSettings::PreviewBuild());
    Analytics::GetStatsTracker().OnFrontEndEntered();
    Analytics::GetCastedInstance().RecordEvent_FrontEnd();
    if (ZRAudio* audio = ZRAudio::GetInstance())
        audio->ToggleMuteTaggedAudioSources("VO", data.GetSettings().VOVolume == 0);
    ZRVirtualCursor::SetAvailable(true);
    if (UICurrencyBar* bar = UICurrencyBar::GetInstance()) bar->LockDisplay(false, false, false);  // a mission's pay

    m_view.EndDrag();
    m_eState = EState::Active;
    m_iScreenFadeDelay = front_end::kFramesBeforeReveal;
    SetupKnight(FEKnightLocation::Default, nullptr, false);
    MoveKnight(front_end::kLongestMove);  // nobody sees it yet
    data.GetPlayerData().RecalcStats();
    ZRUIScreenManager::EnableCameras(false, true, true, true);
}

void FrontEnd::OpenStartScreen() {
    const ZRUIScreenManager& screens = ZRUIScreenManager::GetInstance();
    const auto holdsIt = [this](const ZRUIScreenGroupEntry& group) {
        return std::ranges::count(group.astrScreens, m_StartScreen) > 0;
    };
    if (!screens.FindScreenByName(m_StartScreen) && std::ranges::none_of(screens.GetScreenGroups(), holdsIt)) {
        Log::Warning(fmt::format("FrontEnd: there is no screen {} to open on", m_StartScreen));
        m_StartScreen = ZRUIScreenManager::HOME_SCREEN_ID;
    }
    ZRUIScreenManager::ActivateScreen(m_StartScreen, ZRUIScreenActivate::SkipFadeOut);
    const ZRUIScreen* screen = screens.FindScreenByName(m_StartScreen);
    if (const auto* own = screen ? screen->As<UIFrontEndScreen>() : nullptr) ChangeCamera(own->GetSceneCamera(), true);
}

void FrontEnd::Reveal() {
    if (LoadingScreen* loading = LoadingScreen::GetInstance())
        loading->Dismiss(false);
    else
        Global::StartScreenFade(ScreenFades::Direction::In);
    if (ZRMusic* music = ZRMusic::GetInstance())
        music->PlayMusic("FE_Main", true, front_end::kMusicVolume, front_end::kMusicFade);
}

void FrontEnd::KeepTimersGoing() {
    const GameData& data = GameData::GetInstance();
    data.GetCraftingData().UpdatePipelines();
    data.GetQuestSystem().Process();
    SupplyRun::CheckSalvageTeamAvailable();
    IAPPackManager::CheckForExpiredDeals();
    IAPSaleManager::GetInstance().RemoveExpiredSales();
    data.GetPlayerData().UpdateStructuralIntegrity(true);
    data.GetPeriodicChallengeCollection().RefreshPeriodicChallengesIfNeeded();
}

// Going

void FrontEnd::ExitFE() {
    if (std::exchange(m_eState, EState::Exiting) == EState::Exiting) return;  // or the fade would begin anew
    UIActions::PutOffInventoryCapDialog();  // the loading screen would wait for the answer
    Global::StartScreenFade(ScreenFades::Direction::Out);
    ZRUIScreenManager::GetInstance().FreezeExitingScreen(true);
    ZRUIScreenManager::ActivateScreen("", ZRUIScreenActivate::ExitUIWithoutFadeOut);
    if (ZRMusic* music = ZRMusic::GetInstance()) music->StopCurrentMusic(front_end::kMusicFade);
}

void FrontEnd::LeaveOnceFaded() {
    ZRUIScreenManager& screens = ZRUIScreenManager::GetInstance();
    if (screens.IsLoadingNextScreen()) return;
    // While a screen's group was loading, the manager did not listen.
    if (screens.GetNextScreen()) ZRUIScreenManager::ActivateScreen("", ZRUIScreenActivate::ExitUIWithoutFadeOut);
    screens.FreezeExitingScreen(false);
    if (!screens.IsActive()) Global::LoadSelectedLevel();
}

void FrontEnd::OnDestroyed() {
    ZRPoolManager::Flush();
    Global::SetFE3DFadeQuadState(0);
    if (s_Instance == this) s_Instance = nullptr;
}

// The knights

SceneObject* FrontEnd::GetKnightObject(MeshType meshType, ReflectionState reflectionState, NPCType npcType) const {
    const auto pick = [&](SceneObject* own, SceneObject* ownTwin, SceneObject* guest, SceneObject* guestTwin) {
        const bool upright = reflectionState == ReflectionState::Unreflected;
        if (npcType == NPCType::PlayerKnight) return upright ? own : ownTwin;
        return upright ? guest : guestTwin;
    };
    switch (meshType) {
    case MeshType::None: break;
    case MeshType::ZerazoduRadove:
        return pick(m_KnightRoot, m_KnightReflectionRoot, m_NPCKnightRoot, m_NPCKnightReflectionRoot);
    case MeshType::VezidIverod:
        return pick(m_VezidIverodRoot, m_VezidIverodReflectionRoot, m_ZovovNPCKnightRoot,
                    m_ZovovNPCKnightReflectionRoot);
    case MeshType::OstrevanKnight:
        return pick(m_OstrevanKnightRoot, m_OstrevanKnightReflectionRoot, m_OstrevanNPCKnightRoot,
                    m_OstrevanNPCKnightReflectionRoot);
    case MeshType::VardrethKnight:
        return pick(m_VardrethKnightRoot, m_VardrethKnightReflectionRoot, m_VardrethNPCKnightRoot,
                    m_VardrethNPCKnightReflectionRoot);
    }
    return nullptr;
}

void FrontEnd::ShowOnly(MeshType meshType, NPCType npcType) {
    for (const MeshType family : front_end::kFamilies)
        for (const ReflectionState side : front_end::kBothSides)
            SceneUtil::SetActive(GetKnightObject(family, side, npcType), family == meshType);
}

SceneObject* FrontEnd::FirstShown(ReflectionState reflectionState) const {
    for (const MeshType family : front_end::kFamilies)
        if (SceneObject* root = GetKnightObject(family, reflectionState, NPCType::PlayerKnight);
            root && root->IsActive())
            return root;
    return nullptr;
}

void FrontEnd::ActivateKnight(std::shared_ptr<KnightState> knightState) {
    EnableCorrectPlayerKnightObjects(knightState->m_knightMesh);
    front_end::Dresser().Init(std::move(knightState), GetActivePlayerKnight(), GetActiveReflectedPlayerKnight(), true);
}

std::shared_ptr<KnightState> FrontEnd::SetupKnight(FEKnightLocation location, std::shared_ptr<KnightState> knightState,
                                                   bool updateWargear) {
    using namespace front_end;
    if (!knightState) knightState = GameData::GetInstance().GetActiveKnightState();
    const bool isAnother = knightState != Dresser().GetKnightState();
    ActivateKnight(knightState);
    if (updateWargear) Dresser().RefreshKnight();

    const SceneObject* locator = location == FEKnightLocation::Default              ? m_KnightLocator_Main
                                 : location == FEKnightLocation::OtherKnightProfile ? m_KnightLocator_OtherKnightProfile
                                                                                    : m_KnightLocator_EventKnight;
    if (locator && m_KnightGroup) m_KnightGroup->SetLocalRotation(locator->LocalRotation());
    if (locator) m_knightPlace = locator->LocalPosition();
    m_knightYaw = location == FEKnightLocation::Multiplayer ? kMultiplayerYaw : kKnightYaw;
    if (isAnother) MoveKnight(kLongestMove);  // it never stood where the last one did
    return knightState;
}

// The pages change its place while it is in view.
void FrontEnd::MoveKnight(float dt) {
    using namespace front_end;
    if (m_KnightGroup && m_KnightGroup->LocalPosition() != m_knightPlace)
        m_KnightGroup->SetLocalPosition(
            Math::MoveTowards(m_KnightGroup->LocalPosition(), m_knightPlace, kKnightPace * dt));
    if (m_knightShownYaw == m_knightYaw) return;
    m_knightShownYaw = Math::MoveTowards(m_knightShownYaw, m_knightYaw, kKnightTurnRate * dt);
    for (const MeshType family : kFamilies)
        for (const ReflectionState side : kBothSides)
            if (SceneObject* root = GetKnightObject(family, side, NPCType::PlayerKnight))
                root->SetEuler({0, m_knightShownYaw, 0});
}

// The rest of the scene

void FrontEnd::EnableMap(bool enable) {
    if (!m_Map) return;
    // Round the map it is dark, also while the hangar's sky is already there and the map's page still fades.
    if (m_FE3DCamera) m_FE3DCamera->clear = enable ? Camera::Clear::Color : Camera::Clear::Sky;
    if (enable)
        m_Map->Enter();
    else
        m_Map->Exit();
}

void FrontEnd::EnableEnvironment(bool enable) {
    SceneUtil::SetActive(m_Environment, enable);
    const std::shared_ptr<KnightState>& worn = front_end::Dresser().GetKnightState();
    EnableCorrectPlayerKnightObjects(enable && worn ? worn->m_knightMesh : MeshType::None);
}

void FrontEnd::ToggleValourChestRoot(bool enabled) { SceneUtil::SetActive(m_ValourChestRoot, enabled); }
