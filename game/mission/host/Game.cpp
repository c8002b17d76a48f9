#include "game/mission/host/Game.h"

#include <fmt/format.h>

#include <algorithm>
#include <map>

#include "engine/app/Engine.h"
#include "engine/assets/Assets.h"
#include "engine/assets/ReadAhead.h"
#include "engine/core/PerRun.h"
#include "engine/data/Fields.h"
#include "engine/navigation/Navigation.h"
#include "engine/render/Camera.h"
#include "engine/render/DebugDraw.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scenes.h"
#include "engine/scene/Template.h"
#include "engine/widgets/KeyNavigation.h"
#include "game/combat/AttackableObjectManager.h"
#include "game/combat/FightSupplies.h"
#include "game/enemies/infantry/SmallHumanoidManager.h"
#include "game/enemies/large/NPCKnight.h"
#include "game/foundation/runtime/ZRPoolManager.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/records/GameDataConsumables.h"
#include "game/gamedata/records/GameDataMultiplayer.h"
#include "game/gamedata/records/GameDataPatrol.h"
#include "game/gamedata/records/GameDataPeriodicChallengeBase.h"
#include "game/gamedata/records/GameDataSettings.h"
#include "game/gamedata/records/GameDataTutorials.h"
#include "game/gamedata/rewards/LootCrateManager.h"
#include "game/gamedata/rewards/LootDrops.h"
#include "game/hud/HUD.h"
#include "game/hud/HUDPause.h"
#include "game/hud/InGameUIBackground.h"
#include "game/hud/InGameUIBanners.h"
#include "game/hud/TutorialHUD.h"
#include "game/hud/tutorials/TutorialScreenManager.h"
#include "game/items/knight/KnightState.h"
#include "game/items/look/WargearManager.h"
#include "game/liveops/quests/QuestSystem.h"
#include "game/mission/dev/PathDrawing.h"
#include "game/mission/host/GameSpline.h"
#include "game/mission/host/GameplayRoot.h"
#include "game/mission/host/LevelManager.h"
#include "game/mission/patrol/PatrolManager.h"
#include "game/mission/score/ScoreData.h"
#include "game/mission/scripting/ObjectiveManager.h"
#include "game/mission/scripting/Spawner.h"
#include "game/online/facade/BackEnd.h"
#include "game/player/Player.h"
#include "game/player/weapons/PlayerCannon.h"
#include "game/player/weapons/PlayerGun.h"
#include "game/presentation/audio/AudioBankSetup.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/audio/ZRMusic.h"
#include "game/presentation/cameras/CameraManager.h"
#include "game/presentation/input/GestureKit.h"
#include "game/presentation/rendering/LightmapTransferApply.h"
#include "game/presentation/rendering/PerformanceManager.h"
#include "game/presentation/rendering/WarmUps.h"
#include "game/screens/knight/loot/UIScreen_OpenSalvage.h"
#include "game/screens/mission/UIScreen_LevelUp.h"
#include "game/services/analytics/Analytics.h"
#include "game/services/platform/ZRRating.h"
#include "game/shell/Global.h"
#include "game/shell/GlobalTemplates.h"
#include "game/shell/boot/LoadingScreen.h"
#include "game/shell/widgets/UICurrencyBar.h"
#include "game/shell/widgets/UICurrencySpew.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/input/ControlsManager.h"
#include "game/ui/input/ZRVirtualCursor.h"
#include "game/ui/screens/ZRUIScreenGroup.h"
#include "game/ui/screens/ZRUIScreenManager.h"
#include "game/ui/tutorial/ZRTutorial.h"

namespace mission_host {

constexpr int kSettlingFrames = 6;
constexpr float kPatience = 10;  // real seconds, after which a start-up says what it waits for
constexpr float kFadeRate = 2;   // share of the fade, per second
constexpr float kPrologueFadeRate = 0.2f;
constexpr float kMusicFadeTime = 1;         // seconds
constexpr float kEasyModeLowHealth = 0.4f;  // below this share of its health, the knight takes only
constexpr float kEasyModeLowScale = 0.25f;  // this share of the damage
constexpr int k_averageFPSNumFramesToTime = 100;
constexpr int kMostUnitsMadeAhead = 32;  // of one kind

// What one load of a mission's scene hands to the next.
struct Flow {
    bool s_isLevelLoading = false;
    bool s_bRestartedMission = false;
    bool s_bRestartingFromCheckpoint = false;
    bool awaitsReturn = false;  // of the player from another window, without a pause menu
};

Flow& Carried() { return PerRun<Flow>(); }
GameData& Data() { return GameData::GetInstance(); }
GameDataChallenge& Challenge() { return *Data().GetSelectedChallenge(); }
bool IsPrologue() { return Challenge().GetSpecialMissionType() == SpecialMissionType::Prologue; }
ZRUIScreenManager& Screens() { return ZRUIScreenManager::GetInstance(); }
bool NeedsMouse(Game::EState state) {
    return state == Game::EState::PreMission || state == Game::EState::Paused || state == Game::EState::Results;
}

template <class Screen>
Screen* FindScreen(std::string_view name) {
    const ZRUIScreen* screen = Screens().FindScreenByName(name);
    return screen ? screen->As<Screen>() : nullptr;
}

void ShowBackdrop(bool atOnce) {
    InGameUIBackground* backdrop = InGameUIBackground::GetInstance();
    if (backdrop && atOnce) backdrop->ShowImmediately();
    if (backdrop && !atOnce) backdrop->FadeIn();
}

void SetBanners(InGameUIBanners::BannerMode mode, bool flipToRight = false) {
    if (InGameUIBanners* banners = InGameUIBanners::GetInstance()) banners->SetBannerMode(mode, flipToRight);
}

void PauseSounds(const Player& knight) {
    if (ZRAudio* audio = ZRAudio::GetInstance()) audio->OnEnterPause();
    if (PlayerCannon* cannon = knight.GetCannon()) cannon->OnEnterPause();
    if (PlayerGun* gun = knight.GetGun()) gun->OnEnterPause();
}

// The system's small arrow gets lost in a fight.
void ShowSightAsPointer(bool shown) {
    if (ZR::ControlsManager* controls = ZR::ControlsManager::Instance()) controls->ToggleCursor(shown);
}

void UnmuteSounds() {
    if (Data().GetSettings().SfxVolume != 0) ZRAudio::MuteSoundEffects(false);
}

void RecordEnd(bool success) {
    Analytics& analytics = Analytics::GetCastedInstance();
    if (!success) return analytics.RecordEvent_MissionFailed();
    analytics.RecordEvent_MissionCompleted();
    analytics.RecordEvent_MissionBenchmark();
}

// Nothing that moves in a cutscene or a wave pays for shadows that fall on it.
void SpareShadows() {
    for (const char* name : {"[Cutscenes]", "[Waves]"})
        if (const SceneObject* group = Scenes::FindByName(name))
            for (Renderer* renderer : group->GetAllBelow<Renderer>(Hidden::Include)) renderer->receiveShadows = false;
}

// Puts the spawners' paths on the ground, and makes their units now, so that no fight has to wait for one.
void PrepareSpawners() {
    std::map<const SceneObject*, int> counts;
    std::vector<const SceneObject*> kinds;  // in the scene's order
    for (Spawner* spawner : Scenes::FindAll<Spawner>()) {
        spawner->SnapToGround();
        if (!spawner->GetSelectedTemplate()) spawner->SelectTemplate();
        const SceneObject* kind = spawner->GetSelectedTemplate();
        if (!kind || !kind->IsTemplate()) continue;
        if (!counts.contains(kind)) kinds.push_back(kind);
        counts[kind] += spawner->GetNumberToSpawn();
    }
    for (const SceneObject* kind : kinds) ZRPoolManager::InitPool(*kind, std::min(counts[kind], kMostUnitsMadeAhead));
}

void SetPatrolInThisScene(GameDataPatrol& patrol) {
    if (patrol.GetSeed() == 0) patrol.Refresh();
    const GameDataPatrolEnvironment* mood = Data().GetPatrolEnvironment(0);
    for (int i = 1; mood && mood->GetIndex() == i - 1; mood = Data().GetPatrolEnvironment(i++))
        if (mood->GetEnvScene() == Scenes::ActiveName())
            patrol.SetDebugPatrolValues(patrol.GetSeed(), mood->GetEnvID(), "");
    patrol.SetAppropriateEnemyLevel();
}

std::string_view ResultsScreenName(bool success) {
    if (!Challenge().IsPeriodicChallenge()) return success ? "ResultsScreen" : "FailureScreen";
    if (Game::IsInMultiplayer()) return "MultiplayerResultsScreen";
    return success ? "PeriodicChallengeResultsScreen" : "PeriodicChallengeFailureScreen";
}

}  // namespace mission_host

void Game::Describe(Fields<Game>& f) {
    f.Base<Component>();
    FIELD(m_LevelIdForTesting);
    FIELD(m_ChallengeIdForTesting);
    FIELD(m_CamMgr);
    FIELD(m_iInitDelay);
}

Game::Game() = default;
Game::~Game() = default;

bool Game::IsLevelLoading() { return mission_host::Carried().s_isLevelLoading; }
void Game::SetLevelLoading(bool loading) { mission_host::Carried().s_isLevelLoading = loading; }
bool Game::IsInMultiplayer() { return mission_host::Data().IsMultiplayerActive(); }
bool Game::IsInMeleeMode() const { return m_Player && m_Player->IsInMeleeMode(); }

LevelOutcome Game::GetLevelOutcome() {
    return s_Instance && s_Instance->m_LevelMgr ? s_Instance->m_LevelMgr->GetLevelOutcome() : LevelOutcome::None;
}

float Game::GetMultiplayerEasyModeDamageScale() const {
    using namespace mission_host;
    const bool low = m_Player && m_Player->GetHealthBarFillValue() < kEasyModeLowHealth;
    return low ? kEasyModeLowScale : c_mpTutorialEasyModeDmgScale;
}

void Game::OnWeaponOutOfAmmo(SelectedWeaponType weapon) {
    ++m_globalOutOfAmmoCounter;
    TutorialScreenManager::GetInstance().OnWeaponOutOfAmmo(weapon);
}

void Game::OnFrame(float dt) {
    using namespace mission_host;
    ZRVirtualCursor::SetAvailable(NeedsMouse(m_eState));
    switch (m_eState) {
    case EState::Init: UpdateInit(); break;
    case EState::PreMission: UpdatePreMission(); break;
    case EState::PreMissionTutorial: UpdatePreMissionTutorial(); break;
    case EState::Active: UpdateActive(dt); break;
    case EState::Paused: UpdatePaused(); break;
    case EState::Results: UpdateResults(); break;
    case EState::Exiting: break;
    }
    KeyNavigation::SetEnabled(!IsInActiveState() || ZRUIDialogManager::IsDialogActiveOrQueued());
    ShowSightAsPointer(IsInActiveState());
    Data().GetQuestSystem().Process();
    Data().GetPlayerData().UpdateStructuralIntegrity(true);
    SampleFrameRate();
    if (DebugDraw::IsShown("paths")) DrawMissionPaths();
}

void Game::SampleFrameRate() {
    const double now = Time::RealSinceStart();
    if (IsInActiveState() && Time::Scale() >= 1) {
        if (++m_averageFPSFrames < mission_host::k_averageFPSNumFramesToTime) return;
        Analytics::GetStatsTracker().AddFramerateSample(m_averageFPSFrames / (now - m_averageFPSStartTime));
    }
    m_averageFPSFrames = 0;
    m_averageFPSStartTime = now;
}

// Starting up

void Game::OnCreated() {
    using namespace mission_host;
    Global::SetInGame(true);
    ZRAudio::MuteSoundEffects(true);
    PerformanceManager::Init();
    if (LoadingScreen* loading = LoadingScreen::GetInstance()) loading->DisableAudioListener();

    const bool knowsLevel =
        Data().GetSelectedLevel() ? Data().GetSelectedChallenge() != nullptr : SelectLevelForTesting();
    m_bRestartedFromCheckpoint = std::exchange(Carried().s_bRestartingFromCheckpoint, false);
    if (!m_bRestartedFromCheckpoint) Data().GetConsumables().DisableAllConsumables();
    Global::Init();
    if (!knowsLevel) return GiveUp("was started without a known level and challenge");
    ZRUIScreenManager::LoadScreenGroups(ZRUIScreenGroup::Usage_Game, false);

    s_Instance = this;
    if (IsInMultiplayer()) SpawnOpponent();
    m_isInMultiplayerEasyMode = IsInMultiplayer() && !Data().GetTutorials().PlayerHasCompletedMultiplayerTutorial();
    m_PatrolManager = Scenes::Find<PatrolManager>();
    if (m_PatrolManager) m_PatrolManager->Init();
    LoadGameplay();
    ReadKnightAhead();
    ZRPoolManager::Init();
    ScoreData::GetInstance().OnLevelStarted(m_bRestartedFromCheckpoint);
    Analytics::GetStatsTracker().OnLevelStarted();
    Analytics::GetCastedInstance().RecordEvent_MissionStarted();
}

// With what the front end would have prepared: the prologue's knight, a patrol's seed.
bool Game::SelectLevelForTesting() {
    using namespace mission_host;
    m_bRunningWithoutFE = true;
    BackEnd::Init_NoFE();
    GameDataLevel* level = Data().GetLevelByID(m_LevelIdForTesting);
    GameDataChallenge* challenge = level ? level->GetChallenge(m_ChallengeIdForTesting) : nullptr;
    if (!challenge) return false;
    Data().SetSelectedLevel(level);
    Data().SetSelectedChallenge(challenge);
    if (IsPrologue()) Data().BeginPrologue();
    if (GameDataPatrol* patrol = challenge->AsPatrol()) SetPatrolInThisScene(*patrol);
    return true;
}

void Game::SpawnOpponent() {
    WargearManager& dresser = WargearManagers::Get(KnightInstance::Opponent);
    const std::shared_ptr<KnightState>& state = dresser.GetKnightState();
    const SceneObject* source = state ? Template::Find(KnightModel::GetNPCTemplatePath(state->m_knightMesh)) : nullptr;
    if (!source) return s_Log.WriteError("the match has no opponent's knight");
    SceneObject& knight = source->Copy();
    knight.SetName("[NPCKnight]");
    m_NPCKnight = knight.Get<NPCKnight>();
    knight.SetActive(false);
    dresser.RefreshKnight();
    m_NPCKnight->Dress();  // or its wargear would be read in the middle of the fight
}

void Game::LoadGameplay() {
    const GameDataChallenge& challenge = mission_host::Challenge();
    if (Scenes::Find<GameplayRoot>() || challenge.GetGameplayScene().empty()) return;
    m_asyncGameplayLoad = Scenes::LoadAsync(challenge.GetFullGameplaySceneName(), LoadMode::Additive);
}

// The front end has dressed the player's own knight already; the prologue's is another.
void Game::ReadKnightAhead() {
    const std::shared_ptr<KnightState>& state = WargearManagers::Get(KnightInstance::Player).GetKnightState();
    std::vector<std::string> paths;
    if (mission_host::IsPrologue() || !state)
        paths = WargearManager::FilesToDress(*mission_host::Data().GetActiveKnightState());
    paths.emplace_back(state ? KnightModel::GetPlayerTemplatePath(state->m_knightMesh) : "Player/Player");
    m_knightFiles = std::make_unique<ReadAhead>(std::move(paths));
}

std::string_view Game::WhatInitWaitsFor() {
    if (!m_knightFiles->Advance()) return "the knight";
    if (m_asyncGameplayLoad && !m_asyncGameplayLoad->IsDone()) return "its gameplay scene";
    if (!Global::IsGlobalSceneReady()) return "the global scene";
    if (!mission_host::Screens().FindScreenByName("HUD")) return "the screen \"HUD\"";
    if (!PatrolManager::HasFinishedLoading()) return "the patrol's sections";
    if (Navigation::IsBaking()) return "the ground on which soldiers find their way";
    return {};
}

void Game::UpdateInit() {
    using namespace mission_host;
    const bool warm = WarmUps::ForMission();  // the loading screen has seen to it, if there was one
    const std::string_view awaited = WhatInitWaitsFor();
    // Nobody sees the world yet. Its first picture, for which the driver takes in all meshes, gets a frame of its own.
    if (Camera* camera = m_CamMgr ? m_CamMgr->GetMainCamera() : nullptr) camera->SetEnabled(warm && awaited.empty());
    if (!warm) return;
    if (!awaited.empty()) {
        const float before = std::exchange(m_timeInInit, m_timeInInit + Time::UnscaledDelta());
        if (before < kPatience && m_timeInInit >= kPatience)
            s_Log.WriteWarning(fmt::format("the mission still waits for {}", awaited));
        return;
    }
    m_asyncGameplayLoad = nullptr;
    if (m_iInitDelay-- > 0) return;

    GameplayRoot* root = Scenes::Find<GameplayRoot>();
    if (!root || !root->StartGameSpline || !m_CamMgr) return GiveUp("has no path to start on, or no cameras");
    LateInit(*root);
    m_knightFiles = nullptr;
    m_eState = EState::Active;
    m_iScreenFadeDelay = kSettlingFrames;
}

void Game::GiveUp(std::string_view reason) {
    s_Log.WriteError(fmt::format("the scene '{}' {}", Scenes::ActiveName(), reason));
    m_eState = EState::Exiting;
    SetLevelLoading(false);
    mission_host::UnmuteSounds();
    LoadingScreen::AbandonMission();
    if (const LoadingScreen* loading = LoadingScreen::GetInstance()) loading->Object().Destroy();
    Global::ReturnToFrontEnd();
}

void Game::LateInit(GameplayRoot& root) {
    using namespace mission_host;
    PrepareScene();
    if (m_bRunningWithoutFE && Data().AutoLoadoutEnabled) Data().ForceEquipRecommendedItemsForCurrentChallenge();
    SpawnPlayer();
    LoadVoices();
    PrepareHUD();

    PlaceOnPath(root);
    m_LevelMgr = std::make_unique<LevelManager>(*m_Player);
    if (m_PatrolManager) m_PatrolManager->OnRestartedFromCheckpoint(*m_Player->GetSpline());
    if (m_bRestartedFromCheckpoint) ObjectiveManager::GetInstance().OnRestartFromCheckpoint();

    AttackableObjectManager::Init();
    ZRUIScreenManager::EnableCameras(true, true, true, true);
    DecidePreMissionScreen();
    if (!m_triggerPreMissionScreen) {
        LootDrops::GetInstance().OnLevelStart(Challenge());
        Data().RequestSaveGame();
        Data().SaveGameNow();
    }
    if (Data().IsPeriodicChallengeActive()) Data().GetActivePeriodicChallenge()->OnPeriodicChallengeLevelLoaded();
}

void Game::PrepareScene() {
    using namespace mission_host;
    m_CamMgr->InitPostFX();
    AudioBankSetup::InitializeOn(Object());  // first: a vehicle that is made ahead starts its engine at once
    GlobalTemplates::InitPools();
    const GameDataPeriodicChallengeBase* event = Data().GetActivePeriodicChallenge();
    const bool generated = Data().GetSelectedLevel()->GetPatrol() || (event && event->IsChallengeEnterable());
    if (!m_PatrolManager || !generated) LightmapTransferApply::AssignLightmaps();
    SpareShadows();
    PrepareSpawners();
}

void Game::PrepareHUD() {
    using mission_host::FindScreen;
    if ((m_HUD = FindScreen<HUD>("HUD"))) {
        m_HUD->LateInit();
        m_HUD->GetPauseButton()->ToggleButton(!IsInMultiplayer());
    }
    // It is heard over the loading screen, while all else is still muted.
    if (ZRAudio* audio = ZRAudio::GetInstance())
        audio->ToggleIgnoreListenerTaggedAudioSources("HUD", mission_host::Data().GetSettings().SfxVolume != 0);
    ZRAudio::Play2D("HUD_Game_Begin");
    if ((m_TutorialHUD = FindScreen<TutorialHUD>("TutorialHUD"))) m_TutorialHUD->LateInit();
    if (m_activeTutorial) m_activeTutorial->OnAbort();
}

void Game::SpawnPlayer() {
    WargearManager& dresser = WargearManagers::Get(KnightInstance::Player);
    const std::shared_ptr<KnightState>& state = dresser.GetKnightState();
    const SceneObject* source =
        state ? Template::Find(KnightModel::GetPlayerTemplatePath(state->m_knightMesh)) : nullptr;
    SceneObject& knight = (source ? source : Template::Find("Player/Player"))->Copy();
    m_Player = knight.Get<Player>();
    knight.SetName("[Player]");
    knight.SetActive(true);
    dresser.RefreshKnight();
}

void Game::LoadVoices() {
    using namespace mission_host;
    const std::string level = IsPrologue() ? "FD01" : Data().GetSelectedLevel()->GetID();
    if (IsPrologue() || level == "RS03" || level == "FD04") {
        const auto bank = Assets::Load<ZRAudioBank>(fmt::format("Audio/AudioBanks/VO/VO_{}_en_GB", level));
        if (bank) ZRAudio::LoadAudioBank(bank);
        if (level != "FD04") m_audioBankVO = bank;
    }
    ZRAudio* audio = ZRAudio::GetInstance();
    if (!audio) return;
    audio->ToggleMuteTaggedAudioSources("VO", Data().GetSettings().VOVolume == 0);
    audio->ToggleIgnoreListenerTaggedAudioSources("VO", true);
}

void Game::PlaceOnPath(GameplayRoot& root) {
    const ScoreData& score = ScoreData::GetInstance();
    GameSpline* start = root.StartGameSpline;
    int point = 0;
    for (GameSpline* spline :
         m_PatrolManager ? m_PatrolManager->GetGameSplines() : root.Object().GetAllBelow<GameSpline>()) {
        spline->SnapToGround();
        if (!score.HasValidCheckpoint() || spline->Object().Name() != score.GetCheckpointSplineName()) continue;
        start = spline;
        point = score.GetCheckpointSplinePoint();
    }
    m_Player->SetGameSpline(start, true, point);
}

void Game::DecidePreMissionScreen() {
    using namespace mission_host;
    const bool restarted = std::exchange(Carried().s_bRestartedMission, false);
    const bool nothingToChoose = restarted && !Data().IsFeatureUnlocked(FeatureAccess::Consumables);
    m_triggerPreMissionScreen = !IsInMultiplayer() && !IsPrologue() && !m_bRestartedFromCheckpoint && !nothingToChoose;
    m_bSkipPreMissionFadeIn = restarted && m_triggerPreMissionScreen;
}

// The knight has its weapons by now, so all that will be fired is known.
void Game::Settle() {
    if (!m_supplies) m_supplies = std::make_unique<FightSupplies>();
    m_supplies->MakeShare(m_iScreenFadeDelay);
    if (--m_iScreenFadeDelay > 0) return;
    m_supplies = nullptr;
    BeginFadeIn();
}

void Game::BeginFadeIn() {
    using namespace mission_host;
    Analytics::GetStatsTracker().OnMissionLoadingComplete();
    SetLevelLoading(false);
    if (LoadingScreen* loading = LoadingScreen::GetInstance()) {
        loading->Dismiss(m_triggerPreMissionScreen);
    } else {
        Global::StartScreenFade(ScreenFades::Direction::In, ScreenFades::Style::Default,
                                Data().IsPrologueActive() ? kPrologueFadeRate : kFadeRate, false);
    }
    if (std::exchange(m_triggerPreMissionScreen, false)) return EnterPreMission();
    UnmuteSounds();
}

// Before the fight

void Game::EnterPreMission() {
    using namespace mission_host;
    Time::SetScale(0);
    ShowBackdrop(true);
    SetBanners(InGameUIBanners::BannerMode::Off);
    // Without a way back: that would be a page which a restart has overtaken, such as the pause menu's shop.
    ZRUIScreenManager::GoBackToScreen(
        "PreMission", m_bSkipPreMissionFadeIn ? ZRUIScreenActivate::SkipFadeIn : ZRUIScreenActivate::Normal);
    m_eState = EState::PreMission;
    m_eExitUIType = EExitUIType::None;
    if (GameDataPatrol* patrol = Challenge().AsPatrol()) patrol->IncreaseAttemptCount();
}

void Game::UpdatePreMission() {
    if (m_eExitUIType == EExitUIType::None || mission_host::Screens().IsActive()) return;
    m_eState = EState::PreMissionTutorial;
    m_eExitUIType = EExitUIType::None;
    UpdatePreMissionTutorial();
}

void Game::UpdatePreMissionTutorial() {
    if (m_reminder.Process(m_TutorialHUD)) KickOffGameplay();
}

void Game::KickOffGameplay() {
    using namespace mission_host;
    m_eState = EState::Active;
    Time::SetScale(1);
    LootDrops::GetInstance().OnLevelStart(Challenge());
    Data().GetPlayerData().RecalcStats();
    m_Player->SetLevel(Data().GetPlayerData().GetCurrentLevel());
    Data().RequestSaveGame();
}

// The fight

void Game::UpdateActive(float dt) {
    if (m_iScreenFadeDelay > 0) Settle();
    if (m_PatrolManager) m_PatrolManager->Process();
    m_LevelMgr->Process(dt);
    m_CamMgr->Process(dt);
    AttackableObjectManager::Process(dt);
    ScoreData::GetInstance().Process(dt);
    mission_host::Data().GetPlayerData().Process(dt);
    if (m_LevelMgr->HasLevelEnded()) EnterResults();
    if (Global::BackButtonPressed() && m_HUD && m_HUD->PauseButtonEnabled()) PauseButtonPressed();
    // A lesson that came back in the frame of a pause would take its menu's place, and no press would lead on.
    if (IsInActiveState()) TutorialScreenManager::GetInstance().Update();
    // It may have gone to the background while the mission was loading.
    if (Engine::Instance().IsPaused()) OnApplicationPaused();
}

// Before the fade in, the menu would open behind a black picture or the loading screen.
bool Game::CanPause() const { return IsInActiveState() && m_iScreenFadeDelay == 0; }

void Game::PauseButtonPressed() {
    if (!CanPause()) return;
    EnterPaused(false);
    ZRAudio::PlayUIButtonSound(EUIButtonAudio::Nav);  // not before, or it would be held back until play goes on
}

void Game::OnApplicationPaused() {
    OnApplicationQuitting();  // in the background it may be ended without a word
    if (!CanPause() || IsLevelLoading()) return;
    if (m_HUD && m_HUD->PauseButtonEnabled() && Time::Scale() > 0) return EnterPaused(true);
    // A match and a lesson have no pause menu, but they too must not go on unseen.
    m_timeScaleBeforePause = Time::Scale();
    Time::SetScale(0);
    m_eState = EState::Paused;
    m_eExitUIType = EExitUIType::None;
    mission_host::Carried().awaitsReturn = true;
}

// Whoever closes the game between the victory and its report has won all the same. Only an event's score is lost: no
// frame is left in which it could be sent.
void Game::OnApplicationQuitting() {
    if (GetLevelOutcome() != LevelOutcome::Success || m_LevelMgr->HasLevelEnded()) return;
    m_LevelMgr->Settle();
    mission_host::Data().SaveGameNow();
}

void Game::EnterPaused(bool instant) {
    using namespace mission_host;
    Global::FinishScreenFade();  // the prologue fades in slowly, and until then the menu would take no tap
    m_timeScaleBeforePause = Time::Scale();
    Time::SetScale(0);
    ShowBackdrop(instant);
    SetBanners(InGameUIBanners::BannerMode::Off);
    ZRUIScreenManager::ActivateScreen(Data().IsPeriodicChallengeActive() ? "PeriodicChallengePauseMenu" : "PauseMenu",
                                      instant ? ZRUIScreenActivate::SkipFadeIn : ZRUIScreenActivate::Normal);
    PauseSounds(*m_Player);
    m_eState = EState::Paused;
    m_eExitUIType = EExitUIType::None;
}

void Game::UpdatePaused() {
    using namespace mission_host;
    const bool isBack = Carried().awaitsReturn && !Engine::Instance().IsPaused();
    if (isBack || (m_eExitUIType == EExitUIType::Resume && !Screens().IsActive())) {
        Carried().awaitsReturn = false;
        m_eState = EState::Active;
        Time::SetScale(m_timeScaleBeforePause);
    }
    if (Global::IsScreenFadeActive()) return;
    if (m_eExitUIType == EExitUIType::Restart) Reload(false);
    if (m_eExitUIType != EExitUIType::ExitToFE) return;
    LeaveForFrontEnd();
    if (ZRMusic* music = ZRMusic::GetInstance()) music->StopCurrentMusic(kMusicFadeTime);  // the menu called it back
}

void Game::ExitUI(EExitUIType type) {
    using namespace mission_host;
    m_eExitUIType = type;
    if (type == EExitUIType::None) return;
    if (type == EExitUIType::Resume) {
        if (InGameUIBackground* backdrop = InGameUIBackground::GetInstance()) backdrop->FadeOut();
        return ZRUIScreenManager::ActivateScreen("", ZRUIScreenActivate::ExitUI);
    }
    ZRRating::CancelRatingDialog();  // the loading screen would wait for the answer
    UIActions::PutOffInventoryCapDialog();
    const bool leaving = type == EExitUIType::ExitToFE;
    // After a failure the fight's track may still play. The pages of a victory go on with one of their own.
    if (ZRMusic* music = ZRMusic::GetInstance(); music && leaving) music->StopCurrentMusic(kMusicFadeTime);
    if (leaving && IsInMultiplayer()) Data().GetMultiplayerData().SetCurrentOpponent(nullptr);
    if (leaving && Data().IsPeriodicChallengeActive()) Data().EndLoadoutSwapState();
    if (m_activeTutorial) m_activeTutorial->OnAbort();
    Screens().FreezeExitingScreen(true);
    ZRUIScreenManager::ActivateScreen("", ZRUIScreenActivate::ExitUIWithoutFadeOut);
    Global::StartScreenFade(ScreenFades::Direction::Out, ScreenFades::Style::Default, kFadeRate, !leaving);
}

// After the fight

void Game::EnterResults() {
    using namespace mission_host;
    const bool success = m_LevelMgr->GetLevelOutcome() == LevelOutcome::Success;
    Time::SetScale(0);
    ShowBackdrop(false);
    PauseSounds(*m_Player);

    if (Data().IsPrologueActive()) {
        LoadingScreen::AbandonMission();
        m_eExitUIType = EExitUIType::ExitToFE;
        Global::StartScreenFade(ScreenFades::Direction::Out, ScreenFades::Style::Default, kFadeRate, false);
        RecordEnd(true);  // however it ended, it is behind the player
    } else {
        ShowResults(success);
    }
    Data().GetPlayerData().UpdateFailureChecker(success);
    m_eState = EState::Results;
}

void Game::ShowResults(bool success) {
    using namespace mission_host;
    if (Data().IsPeriodicChallengeActive()) {
        Data().GetActivePeriodicChallenge()->OnChallengeEnded(success);
    } else {
        const float health = Math::Clamp01(m_Player->GetHP() / m_Player->GetInitialHP());
        Data().GetPlayerData().ReduceStructuralIntegrity(health, false);
    }

    if (UICurrencyBar* bar = UICurrencyBar::GetInstance(); bar && success) bar->LockDisplay(true, true, true);
    SetBanners(success ? InGameUIBanners::BannerMode::Success : InGameUIBanners::BannerMode::Failure,
               Challenge().IsPeriodicChallenge() && IsInMultiplayer());
    RecordEnd(success);

    std::string_view destination = ResultsScreenName(success);
    if (UIScreen_LevelUp* levelUp = UIScreen_LevelUp::GetInstance(); levelUp && ScoreData::GetResults().m_levelledUp)
        levelUp->m_nextScreenName = std::exchange(destination, "LevelUp");
    if (!UIScreen_OpenSalvage::EnterSalvageScreen(destination)) ZRUIScreenManager::ActivateScreen(destination);
    m_eExitUIType = EExitUIType::None;
}

void Game::UpdateResults() {
    if (Global::IsScreenFadeActive()) return;
    if (m_eExitUIType == EExitUIType::ExitToFE) LeaveForFrontEnd();
    if (m_eExitUIType == EExitUIType::Restart) Reload(false);
    if (m_eExitUIType == EExitUIType::Revive) Reload(ScoreData::GetInstance().HasValidCheckpoint());
}

void Game::Reload(bool fromCheckpoint) {
    BeforeExit();
    mission_host::Carried().s_bRestartedMission = true;
    mission_host::Carried().s_bRestartingFromCheckpoint = fromCheckpoint;
    Global::LoadScene(Global::GetCurrentScene());
}

void Game::LeaveForFrontEnd() {
    if (IsInMultiplayer()) mission_host::Data().GetMultiplayerData().SetCurrentOpponent(nullptr);
    LoadingScreen::AbandonMission();
    mission_host::Data().GetConsumables().DisableAllConsumables();  // or the hangar would show a stronger knight
    BeforeExit();
    mission_host::UnmuteSounds();  // a script may have muted them
    Global::ReturnToFrontEnd();
}

void Game::BeforeExit() {
    if (m_HUD) m_HUD->Reset();
    if (m_TutorialHUD) m_TutorialHUD->Reset();
    if (UICurrencySpew* spew = UICurrencySpew::GetInstance()) spew->Reset();
    GestureKit::Instance().RemoveAllGestureRecognizers();
    mission_host::Screens().FreezeExitingScreen(false);
    if (InGameUIBackground* backdrop = InGameUIBackground::GetInstance()) backdrop->Reset();
    if (ZRMusic* music = ZRMusic::GetInstance()) music->Reset();
    if (m_TutorialHUD) m_TutorialHUD->ToggleFullScreenVignette(false, {});
    if (ZRAudio* audio = ZRAudio::GetInstance()) {
        audio->DisableLowPassFilter();
        audio->StopPausedSounds();
    }
}

void Game::OnDestroyed() {
    AttackableObjectManager::Reset();
    SmallHumanoidManager::Reset();
    LootCrateManager::Reset();
    ZRPoolManager::Flush();
    GameSpline::ClearSplines();
    ObjectiveManager::GetInstance().Reset(mission_host::Carried().s_bRestartingFromCheckpoint);
    KeyNavigation::SetEnabled(true);
    mission_host::ShowSightAsPointer(false);
    if (s_Instance == this) s_Instance = nullptr;
}
