#include "game/shell/Global.h"

#include <fmt/format.h>

#include "engine/assets/Assets.h"
#include "engine/data/Fields.h"
#include "engine/input/Input.h"
#include "engine/render/Camera.h"
#include "engine/render/Graphics.h"
#include "engine/render/ShaderValues.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"
#include "engine/widgets/KeyNavigation.h"
#include "game/foundation/runtime/LayerHelper.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataChallenge.h"
#include "game/gamedata/hub/GameDataLevel.h"
#include "game/gamedata/records/GameDataSettings.h"
#include "game/items/crafting/GameDataCrafting.h"
#include "game/items/look/WargearManager.h"
#include "game/mission/host/Game.h"
#include "game/mission/host/GameFeatures.h"
#include "game/online/calls/NManager.h"
#include "game/online/facade/BackEnd.h"
#include "game/online/facade/NakamaSalesManager.h"
#include "game/presentation/audio/ExternalAudioHandler.h"
#include "game/presentation/audio/ZRMusic.h"
#include "game/presentation/cameras/CameraManager.h"
#include "game/presentation/rendering/ZRRenderTextureEffect.h"
#include "game/services/analytics/Analytics.h"
#include "game/services/analytics/ZRServicesEngine.h"
#include "game/services/purchases/IAPSaleManager.h"
#include "game/services/purchases/ZRIAPs.h"
#include "game/shell/FrontEnd.h"
#include "game/ui/dialogs/ZRUIDialogBase.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/screens/ZRUIScreen.h"
#include "game/ui/screens/ZRUIScreenGroup.h"
#include "game/ui/screens/ZRUIScreenManager.h"

namespace global_flow {

constexpr float kFlameWrapX = 5;  // seconds
constexpr float kFlameWrapY = 2.5f;
constexpr float kMagmaWrap = 1;
constexpr float kMagmaPace = 0.1f;  // of real time

void Scroll(float& time, float step, float wrap, ShaderName name) {
    time += step;
    if (time > wrap) time -= wrap;
    Graphics::Globals().SetFloat(name, time);
}

bool BothShiftKeysWentDown() {
    return Input::IsHeld(Key::LeftShift) && Input::IsHeld(Key::RightShift) &&
           (Input::WentDown(Key::LeftShift) || Input::WentDown(Key::RightShift));
}

std::string DescribePlace() {
    if (!Global::IsInGame()) return "FE";
    std::string place = "Game";
    if (const Game* game = Game::GetInstance()) place += fmt::format(", ST={}", EnumName(game->GetState()));
    if (!GameData::IsInitialised()) return place;
    const GameData& data = GameData::GetInstance();
    if (data.GetSelectedLevel()) place += ", LVL=" + data.GetSelectedLevel()->GetID();
    if (data.GetSelectedChallenge()) place += ", CHAL=" + data.GetSelectedChallenge()->GetID();
    return place;
}

std::string DescribeUI(const ZRUIScreenManager& screens) {
    if (!screens.IsActive()) return "Inactive";
    std::string state = "Active";
    if (const ZRUIScreen* screen = screens.GetCurrentScreen())
        state += fmt::format(", CS={} ({})", screen->GetName(), EnumName(screen->GetState()));
    if (const ZRUIDialogBase* dialog = ZRUIDialogManager::GetActiveDialog())
        state += ", DLG=" + dialog->Object().Name();
    return state;
}

std::string DescribeServer(const BackEnd& backEnd) {
    if (backEnd.IsNakamaLoggedIn()) return fmt::format("Online ({})", EnumName(backEnd.GetCurrentLoginType()));
    const NakamaActivationStatus status = NManager::GetActivationStatus();
    return std::string(status == NakamaActivationStatus::Blocked_FromBeingBanned ? "NFCA-5" : EnumName(status));
}

}  // namespace global_flow

void Global::Describe(Fields<Global>& f) {
    f.Base<Component>();
    FIELD(m_ScreenFades);
    FIELD(m_uiScreenBlur);
    FIELD(m_gameScreenBlur);
}

void Global::Init() {
    if (s_Instance || std::exchange(PerRun<Flow>().sceneAskedFor, true)) return;
    Scenes::Load(SCENE_GLOBAL, LoadMode::Additive);
    GameFeatures::Init();
    GameFeatures::GetInstance().SetCombatDamageText(GameData::GetInstance().GetSettings().CombatDamageTextEnabled);
}

void Global::OnCreated() {
    s_Instance = this;
    Object().KeepAcrossScenes();
    LayerHelper::InitIfNeeded();
    GameText::Initialise();
    if (Scenes::ActiveName() == SCENE_GLOBAL) {  // opened by itself
        Scenes::Load(SCENE_FRONT_END, LoadMode::Additive);
        SetCurrentScene(SCENE_FRONT_END);
    }
    if (Time::Scale() == 0) Time::SetScale(1);
}

void Global::OnFrame(float) {
    ZRIAPs::GetInstance().Update();
    ScrollShaders(Time::UnscaledDelta());
    UploadAnalyticsIfDue();
    if (!global_flow::BothShiftKeysWentDown()) return;
    ZRServicesEngine::UploadNow();
    s_Log.Write("AnalyticsService.Instance.Flush()");
}

void Global::ScrollShaders(float seconds) {
    using namespace global_flow;
    Scroll(m_flameShaderScrollYUnscaledTime, seconds, kFlameWrapY, "_PVPFlameScrollYUnscaledTime");
    Scroll(m_flameShaderScrollXUnscaledTime, seconds, kFlameWrapX, "_PVPFlameScrollXUnscaledTime");
    const float magma = seconds * kMagmaPace;
    Scroll(m_zovovMagmaShaderScrollYUnscaledTime, magma, kMagmaWrap, "_VezidIverodMagmaScrollYUnscaledTime");
    Scroll(m_zovovMagmaShaderScrollXUnscaledTime, magma, kMagmaWrap, "_VezidIverodMagmaScrollXUnscaledTime");
}

void Global::UploadAnalyticsIfDue() {
    const Game* game = Game::GetInstance();
    if (game && game->IsInActiveState()) return;
    if (Time::RealSinceStart() < m_lastTimeAnalyticsWereUploaded + ZRServicesEngine::UPLOAD_PERIOD_SECONDS) return;
    if (Analytics::GetCastedInstance().GetAnalyticsServiceState(Analytics::AnalyticsSystems::ugs) !=
        Analytics::BlockedState::Available)
        return;
    m_lastTimeAnalyticsWereUploaded = Time::RealSinceStart();
    ZRServicesEngine::UploadNow();
}

void Global::OnApplicationPaused() {
    SaveBeforeLeaving();  // in the background it may be ended without a word
    Analytics::GetCastedInstance().OnApplicationPaused();
    Analytics::GetCastedInstance().RecordEvent_ApplicationPaused(true);
}

void Global::OnApplicationResumed() {
    Analytics::GetCastedInstance().OnApplicationResume();
    NakamaSalesManager::RefreshSalesData();
    IAPSaleManager::GetInstance().RefreshLoadedSales();
    if (ExternalAudioHandler::Active()) ZRMusic::SetMasterVolume(0);
    Analytics::GetCastedInstance().RecordEvent_ApplicationPaused(false);
}

void Global::OnApplicationQuitting() {
    // Crucibles are not saved: what the knight wore and is not melted is worn again, as on the way out of the forge.
    if (GameData::IsInitialised()) GameData::GetInstance().GetCraftingData().ClearInactivePipelines();
    SaveBeforeLeaving();
    Analytics::GetStatsTracker().OnApplicationQuit();
    Analytics::GetCastedInstance().RecordEvent_ApplicationQuit();
    Analytics::GetCastedInstance().OnApplicationQuit();
}

// Not SaveGameIfRequired, which would wait after a write that failed: there may be no later chance.
void Global::SaveBeforeLeaving() {
    if (GameData::IsInitialised() && GameData::GetInstance().IsSaveRequested()) GameData::GetInstance().SaveGameNow();
}

// Scenes

const std::string& Global::GetCurrentScene() {
    const std::string& recorded = PerRun<Flow>().s_strCurrentScene;
    return recorded.empty() ? Scenes::ActiveName() : recorded;
}

void Global::LoadScene(std::string name) {
    Scenes::Load(name);
    SetCurrentScene(std::move(name));
    Time::SetScale(1);
}

std::shared_ptr<SceneLoad> Global::LoadSceneAsync(std::string name) {
    Assets::ReleaseUnused();
    SetCurrentScene(name);
    Time::SetScale(1);
    return Scenes::LoadAsync(std::move(name));
}

void Global::LoadSelectedLevel() {
    const GameDataLevel* level = GameData::GetInstance().GetSelectedLevel();
    if (!level) {
        s_Log.WriteWarning("no level is selected, so the front end follows");
        return ReturnToFrontEnd();
    }
    SetNextScene(level->GetEnvScene());
    WargearManagers::OnExitFE();
    Analytics::GetStatsTracker().OnMissionLoadingStart();
    Game::SetLevelLoading(true);
    ZRUIScreenManager::UnloadScreenGroups(ZRUIScreenGroup::Usage_Game);
    Scenes::Load(SCENE_LOADING_SCREEN);  // not recorded: the loading screen records the level's scene
    Time::SetScale(1);
}

void Global::ReturnToFrontEnd() {
    Game::SetLevelLoading(false);
    SetNextScene(SCENE_FRONT_END);
    ZRUIScreenManager::UnloadScreenGroups(ZRUIScreenGroup::Usage_FrontEnd);
    LoadScene(SCENE_LOADING_SCREEN);
    WargearManagers::OnExitGame();
    Analytics::GetStatsTracker().OnLevelEnded();
}

// The picture

void Global::StartScreenFade(ScreenFades::Direction direction, ScreenFades::Style style, float rate,
                             bool showLoadingIndicator) {
    if (Fades()) Fades()->StartScreenFade(direction, style, rate, showLoadingIndicator);
}

void Global::ForceToFadedOut(ScreenFades::Style style) {
    if (Fades()) Fades()->ForceToFadedOut(style);
}

void Global::FinishScreenFade() {
    if (Fades()) Fades()->FinishScreenFade();
}

bool Global::IsScreenFadeActive() { return Fades() && Fades()->IsScreenFadeActive(); }

bool Global::IsScreenFadedOut() { return Fades() && Fades()->IsScreenFadedOut(); }

void Global::SetFE3DFadeQuadState(float alpha) {
    if (Fades()) Fades()->SetFE3DFadeState(alpha);
}

Camera* Global::GetMainCamera() {
    if (const CameraManager* cameras = CameraManager::GetInstance()) return cameras->GetMainCamera();
    return FrontEnd::GetInstance() ? FrontEnd::GetInstance()->m_FE3DCamera.Get() : Camera::Main();
}

ZRRenderTextureEffect_Blur& Global::GetBlurEffect(ScreenBlur2::EBlurLayer layer) {
    const bool ofGame = layer == ScreenBlur2::EBlurLayer::Game;
    if (s_Instance)
        if (const auto& own = ofGame ? s_Instance->m_gameScreenBlur : s_Instance->m_uiScreenBlur) return *own;

    Ref<ZRRenderTextureEffect_Blur>& spare = PerRun<Flow>().spareBlurs[ofGame];
    if (!spare) {
        SceneObject& holder = SceneObject::Create(ofGame ? "[GameScreenBlur]" : "[UIScreenBlur]");
        holder.KeepAcrossScenes();
        spare = &holder.Add<ZRRenderTextureEffect_Blur>();
    }
    return *spare;
}

// A pad's Start pauses a mission and goes on with it. Elsewhere nobody expects it to lead back.
bool Global::BackButtonPressed() {
    const Game* game = Game::GetInstance();
    const bool isMissionOn = game && (game->IsInActiveState() || game->GetState() == Game::EState::Paused);
    const bool wentDown = KeyNavigation::BackWentDown() || (isMissionOn && Input::WentDown(PadButton::Start));
    return wentDown && PerRun<Flow>().backKeyUsedIn != Time::Frame();
}

void Global::CrashReportGameStateHeader(std::vector<std::string>& lines) {
    using namespace global_flow;
    lines.push_back(fmt::format("GameState: {}, TSS={}, LANG={}", DescribePlace(),
                                Math::RoundToInt(Time::RealSinceStart()), ZRLanguages::GetCurrentLanguageID()));
    if (const auto* screens = Scenes::Find<ZRUIScreenManager>()) lines.push_back("UIState: " + DescribeUI(*screens));
    if (const BackEnd* backEnd = BackEnd::GetInstance()) lines.push_back("Nakama: " + DescribeServer(*backEnd));
}
