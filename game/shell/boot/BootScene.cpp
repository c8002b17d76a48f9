#include "game/shell/boot/BootScene.h"

#include <limits>

#include "engine/app/Engine.h"
#include "engine/assets/ReadAhead.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/core/Log.h"
#include "engine/data/Fields.h"
#include "engine/platform/Preferences.h"
#include "engine/scene/SceneFile.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/data/ZRSettings.h"
#include "game/foundation/diagnostics/ZRCrashLogger.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/save/ZRCloudFile.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/items/look/WargearManager.h"
#include "game/online/facade/AtBootServerUpdateChecker.h"
#include "game/online/facade/BackEnd.h"
#include "game/online/facade/NakamaSettings.h"
#include "game/online/facade/ServerFileLocalCacheManager.h"
#include "game/online/facade/ServerSettingsInterface.h"
#include "game/online/transport/GameServerClient.h"
#include "game/presentation/rendering/PerformanceManager.h"
#include "game/presentation/rendering/WarmUps.h"
#include "game/screens/knight/photo/PhotoModeAR.h"
#include "game/services/adverts/ZRAdvertising.h"
#include "game/services/analytics/Analytics.h"
#include "game/services/purchases/ZRStoreManager.h"
#include "game/services/simulated/SimulatedServices.h"
#include "game/shell/Global.h"
#include "game/shell/frontend/UIHubScreens.h"
#include "game/shell/widgets/UICharacterPortraits.h"
#include "game/ui/input/ZRVirtualCursor.h"
#include "game/ui/screens/ZRUIScreenGroup.h"
#include "game/ui/screens/ZRUIScreenManager.h"

namespace boot_scene {

constexpr int kFrameOfQualityChoice = 2;
constexpr int kFramesBeforeSplash = 5;
constexpr float kSplashFadeRate = 2;  // alpha per second

}  // namespace boot_scene

void BootScene::Describe(Fields<BootScene>& f) {
    f.Base<Component>();
    FIELD(SplashScreenGroup1);
    FIELD(Splash1Duration);
    FIELD(BuildInfo);
    FIELD(LoadingSpinnerPosition);
    FIELD(LoadingSpinnerTemplate);
    FIELD(m_gdprContent);
    FIELD(m_KnightRoot);
    FIELD(m_embededWebPage);
    OPERATION(OnGDPRAcceptButtonClicked);
    OPERATION(OnTosOrPrivacyClicked);
    OPERATION(OnClickEmbededWebPageBack);
}

void BootScene::OnCreated() {
    s_Instance = this;
    if (SplashScreenGroup1) SplashScreenGroup1->SetAlpha(0);
    GameText::Initialise();
    if (LoadingSpinnerTemplate && LoadingSpinnerPosition)
        LoadingSpinnerTemplate->Copy({.parent = LoadingSpinnerPosition});
    SimulatedServices::Make();
    ServerSettingsInterface::Init(NakamaSettings::PreviewBuild());
    GameServerClient::Start();
    GameData::GetInstance().GetPlayerData().RefreshVIPLevel();  // an update may have moved the thresholds
    Analytics::CreateInstance();
    Analytics::GetCastedInstance().Init();
    BackEnd::Create();  // it processes the settings once more, and analytics starts with that
    if (Time::Scale() == 0) Time::SetScale(1);
    SceneUtil::SetActive(m_gdprContent, false);
    ZRVirtualCursor::SetAvailable(false);
}

void BootScene::OnFrame(float dt) { m_eState = Advance(dt); }

BootScene::EState BootScene::Advance(float dt) {
    switch (m_eState) {
    case EState::PreSplash: return PreSplash();
    case EState::ShowSplash: return ShowSplash(dt);
    case EState::StartUp: return StartUp();
    case EState::LoadGlobalScene: return LoadGlobalScene();
    case EState::InitCustomization: return InitCustomization();
    case EState::LoadUIScenes: return LoadUIScenes();
    case EState::WaitSplash:
        if (m_nextSteps && !m_nextSteps->Advance()) break;
        return Time::SinceSceneLoaded() - m_fSplash1Time > Splash1Duration ? EState::FadeOut : m_eState;
    case EState::FadeOut: return FadeOut();
    case EState::LoadFE: return LoadFE();
    case EState::FinishedLoadingFE:
        if (!Global::IsScreenFadeActive()) m_AsyncOp->HoldActivation(false);
        break;
    case EState::ShowingGDPR:
        if (!Global::IsScreenFadeActive()) ShowConsent();
        break;
    case EState::ShowingWebPage: break;
    case EState::GotoPrePrologue:
        if (!Global::IsScreenFadeActive()) BeginPrologue();
        break;
    }
    return m_eState;
}

BootScene::EState BootScene::PreSplash() {
    if (++m_iPreSplashFrames == boot_scene::kFrameOfQualityChoice) PerformanceManager::Init();
    WarmUps::ForScreens();
    if (m_iPreSplashFrames < boot_scene::kFramesBeforeSplash) return m_eState;
    if (BuildInfo) {
        const ZRSettings& settings = ZRSettings::GetInstance();
        BuildInfo->SetText(settings.WatermarkText + "\nBuilt: " + settings.BuildDate);
        BuildInfo->Object().SetActive(!settings.WatermarkText.empty());
    }
    ReadNextStepsAhead();
    return EState::ShowSplash;
}

// Each of them takes one frame, which then has little left to read.
void BootScene::ReadNextStepsAhead() {
    const GameData& data = GameData::GetInstance();
    std::vector<std::string> paths = WargearManager::FilesToDress(*data.GetMainKnightState());
    paths.emplace_back(UICharacterPortraits::kAssetPath);
    std::vector<std::string> scenes = ZRUIScreenManager::ScenesToLoad(
        data.IsPrologueDone() ? ZRUIScreenGroup::Usage_FrontEnd : ZRUIScreenGroup::Usage_Game);
    scenes.insert(scenes.end(), {Global::SCENE_GLOBAL, Global::SCENE_LOADING_SCREEN});
    for (const std::string& scene : scenes)
        if (const std::optional<AssetFile> file = FindSceneFile(scene)) paths.push_back(file->path);
    m_nextSteps = std::make_shared<ReadAhead>(std::move(paths));
}

BootScene::EState BootScene::ShowSplash(float dt) {
    const bool warm = WarmUps::ForScreens();
    if (m_fSplashFade < 1 || !warm) {
        m_fSplashFade = Math::MoveTowards(m_fSplashFade, 1.f, boot_scene::kSplashFadeRate * dt);
        if (SplashScreenGroup1) SplashScreenGroup1->SetAlpha(m_fSplashFade);
        return m_eState;
    }
    m_fSplash1Time = Time::SinceSceneLoaded();
    return EState::StartUp;
}

BootScene::EState BootScene::StartUp() {
    if (!m_nextSteps->Advance()) return m_eState;
    ZRCrashLogger::Init();
    ZRAdvertising::Init("");
    PhotoModeAR::RemoveItemIfRequired();
    ServerFileLocalCacheManager::Create();
    AtBootServerUpdateChecker::Create(Object()).AsyncFetchServerSettings();  // there is never anything to wait for
    return EState::LoadGlobalScene;
}

BootScene::EState BootScene::LoadGlobalScene() {
    ZRStoreManager::GetInstance().RefreshStoreReceipt();
    Global::Init();
    return EState::InitCustomization;
}

BootScene::EState BootScene::InitCustomization() {
    if (!ZRCloudFile::IsSignedIn()) return m_eState;
    WargearManagers::Get(KnightInstance::Player)
        .Init(GameData::GetInstance().GetMainKnightState(), m_KnightRoot, nullptr, true);
    return EState::LoadUIScenes;
}

BootScene::EState BootScene::LoadUIScenes() {
    m_goingToPrePrologue = !GameData::GetInstance().IsPrologueDone();
    const int usage = m_goingToPrePrologue ? ZRUIScreenGroup::Usage_Game : ZRUIScreenGroup::Usage_FrontEnd;
    if (!ZRUIScreenManager::LoadScreenGroups(usage, true)) return m_eState;
    if (!m_goingToPrePrologue && !WarmUps::ForFrontEnd()) return m_eState;
    UICharacterPortraits::GetInstance();  // kept from now on; every mission's script names them
    const std::optional<AssetFile> frontEnd = FindSceneFile(Global::SCENE_FRONT_END);
    m_nextSteps = nullptr;
    if (frontEnd && !m_goingToPrePrologue) m_nextSteps = std::make_shared<ReadAhead>(std::vector{frontEnd->path});
    return EState::WaitSplash;
}

BootScene::EState BootScene::FadeOut() {
    if (m_goingToPrePrologue) return FadeToConsentOrOn();
    m_AsyncOp = Global::LoadSceneAsync(Global::SCENE_FRONT_END);
    m_AsyncOp->HoldActivation(true);
    return EState::LoadFE;
}

BootScene::EState BootScene::LoadFE() {
    if (m_AsyncOp->HasFailed()) {
        Log::Error("the front end cannot be loaded, so the game ends");
        Engine::Instance().Quit();
        return m_eState;
    }
    return m_AsyncOp->Progress() < SceneLoad::kBuiltProgress ? m_eState : FadeToConsentOrOn();
}

BootScene::EState BootScene::FadeToConsentOrOn() {
    Global::StartScreenFade(ScreenFades::Direction::Out, ScreenFades::Style::FadeToBlack);
    const bool asked = !HasAcceptedGDPR() && ZRLanguages::GetCurrentLanguage() != ZRLanguage::ja_JP;
    return asked ? EState::ShowingGDPR : StateAfterConsent();
}

BootScene::EState BootScene::StateAfterConsent() const {
    return m_goingToPrePrologue ? EState::GotoPrePrologue : EState::FinishedLoadingFE;
}

void BootScene::BeginPrologue() {
    if (s_Instance == this) s_Instance = nullptr;
    GameData::GetInstance().BeginPrologue();
    Global::LoadSelectedLevel();
}

// The terms

bool BootScene::HasAcceptedGDPR() { return Preferences::Has(GDPRAcceptedPlayerPrefsKey); }

void BootScene::ShowConsent() {
    if (m_embededWebPage) m_embededWebPage->Object().SetActive(false);
    if (!m_gdprContent || m_gdprContent->IsActive()) return;
    if (SplashScreenGroup1) SplashScreenGroup1->Object().SetActive(false);
    Global::StartScreenFade(ScreenFades::Direction::In, ScreenFades::Style::Default, std::numeric_limits<float>::max());
    Time::SetScale(1);
    m_gdprContent->SetActive(true);
    ZRVirtualCursor::SetAvailable(true);
}

void BootScene::OnGDPRAcceptButtonClicked() {
    m_eState = StateAfterConsent();
    Preferences::SetInt(GDPRAcceptedPlayerPrefsKey, 1);
    Preferences::Save();
    SceneUtil::SetActive(m_gdprContent, false);
    ZRVirtualCursor::SetAvailable(false);
    Global::ForceToFadedOut();  // the next scene fades in, and must not be seen before
}

void BootScene::OnTosOrPrivacyClicked(std::string_view website) {
    if (!m_embededWebPage) return;
    m_eState = EState::ShowingWebPage;
    m_embededWebPage->Object().SetActive(true);
    m_embededWebPage->SetState(ZRUIScreenState::Active);
    m_embededWebPage->ShowPage(website);
}

void BootScene::OnClickEmbededWebPageBack() {
    m_eState = EState::ShowingGDPR;
    if (m_embededWebPage) m_embededWebPage->SetState(ZRUIScreenState::Inactive);
}
