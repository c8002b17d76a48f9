#include "game/shell/boot/LoadingScreen.h"

#include <fmt/format.h>

#include "engine/app/Engine.h"
#include "engine/assets/ReadAhead.h"
#include "engine/audio/SoundListener.h"
#include "engine/canvas/Canvas.h"
#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "engine/render/Camera.h"
#include "engine/scene/Routine.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"
#include "game/foundation/runtime/SceneUtil.h"
#include "game/foundation/text/GameText.h"
#include "game/gamedata/hub/GameData.h"
#include "game/gamedata/hub/GameDataPlayer.h"
#include "game/gamedata/hub/GameDataUnlocking.h"
#include "game/items/look/WargearManager.h"
#include "game/mission/host/Game.h"
#include "game/online/facade/NakamaSalesManager.h"
#include "game/presentation/rendering/PerformanceManager.h"
#include "game/presentation/rendering/WarmUps.h"
#include "game/services/adverts/ZRAdvertising.h"
#include "game/services/adverts/ZRAdvertisingRewardedVideo.h"
#include "game/services/analytics/Analytics.h"
#include "game/services/analytics/AnalyticsStatsTracker.h"
#include "game/services/platform/AchievementManager.h"
#include "game/shell/Global.h"
#include "game/shell/boot/LoadingScreenContent.h"
#include "game/shell/widgets/UIButtonBars.h"
#include "game/ui/actions/UIActions.h"
#include "game/ui/dialogs/ZRUIDefaultDialog.h"
#include "game/ui/dialogs/ZRUIDialogDefinition.h"
#include "game/ui/dialogs/ZRUIDialogManager.h"
#include "game/ui/input/ZRVirtualCursor.h"
#include "game/ui/screens/ZRUIScreenGroup.h"
#include "game/ui/screens/ZRUIScreenManager.h"

void LoadingScreen::Describe(Fields<LoadingScreen>& f) {
    f.Base<Component>();
    FIELD(m_loadingCamera);
    FIELD(m_loadingScreenContent);
    FIELD(m_audioListener);
    FIELD(m_canvas);
    FIELD(m_skipToFEButton);
    FIELD(m_lowPerformanceWarningDialogDef);
    OPERATION(SkipToFE);
}

std::string LoadingScreen::GetPlatformName() { return GameText::Get("STR_IFUTURE"); }

void LoadingScreen::OnCreated() {
    if (s_instance) s_instance->Object().Destroy();  // one that was still sliding out, or waited for "continue"
    s_instance = this;
    Global::Init();
    if (m_loadingCamera) m_loadingCamera->Object().SetActive(false);
    if (m_audioListener) m_audioListener->SetEnabled(true);
    if (m_canvas) m_canvas->SetCamera(ZRUIScreenManager::GetDialogCamera());
    Object().KeepAcrossScenes();
    SceneUtil::SetActive(m_skipToFEButton, false);
    ZRVirtualCursor::SetAvailable(false);
}

void LoadingScreen::OnFirstFrame() {
    Time::SetScale(1);
    m_bLoadingGameLevel = Global::GetNextScene() != Global::SCENE_FRONT_END;
    if (const GameData& data = GameData::GetInstance();
        !m_bLoadingGameLevel && !data.HaveBeenInFrontEnd() && !data.GetPlayerData().GetDoneNameEntry())
        m_holdUntil = Time::UnscaledNow() + kTimeToReadOfArrival;
    if (UISharedButtonBar* bar = UISharedButtonBar::GetInstance()) bar->Hide(true);
    if (m_loadingScreenContent && m_bLoadingGameLevel) m_loadingScreenContent->SetUpForLevel();
    if (m_loadingScreenContent && !m_bLoadingGameLevel) m_loadingScreenContent->SetUpForFrontEnd();
    if (!ZRAdvertisingRewardedVideo::IsRewardedVideoInitialised()) ZRAdvertising::Init("");
    NakamaSalesManager::RefreshSalesData();
}

void LoadingScreen::OnFrame(float) {
    if (m_iScreenFadeDelay > 0) {
        if (m_loadingScreenContent && m_loadingScreenContent->IsImageAwaited()) return;
        if (--m_iScreenFadeDelay == 0) Global::StartScreenFade(ScreenFades::Direction::In);
    } else if (!Global::IsScreenFadeActive()) {
        if (m_AsyncOp)
            FinishLoading();
        else if (!m_bRoutineStarted)
            WaitToLoad();
    }

    if (!m_loadingScreenContent || !m_loadingScreenContent->IsFinished()) return;
    m_loadingScreenContent->UnloadImage();
    Remove();
}

void LoadingScreen::Remove() {
    if (s_instance == this) s_instance = nullptr;
    Object().Destroy();
}

void LoadingScreen::Dismiss(bool toContinueState) {
    if (m_loadingScreenContent) m_loadingScreenContent->Dismiss(toContinueState);
}

void LoadingScreen::DisableAudioListener() {
    if (m_audioListener) m_audioListener->SetEnabled(false);
}

void LoadingScreen::SwitchToMainUILayer() {
    Camera* camera = ZRUIScreenManager::GetMainCamera();
    if (!camera || !m_canvas) return;
    m_canvas->SetCamera(camera);
    m_canvas->Object().SetLayer(camera->Object().Layer());
    if (m_loadingCamera) m_loadingCamera->Object().SetLayer(camera->Object().Layer());
    if (m_loadingScreenContent) m_loadingScreenContent->SwitchToMainUILayer();
}

// Before the load

void LoadingScreen::WaitToLoad() {
    if (m_skipToFENow) return SkipToFE_PostFade();

    const bool dialogWaits = ZRUIDialogManager::IsDialogActiveOrQueued();
    const bool slidesRun = m_loadingScreenContent && m_loadingScreenContent->IsInPrePrologueSequence();
    if (dialogWaits) SwitchToMainUILayer();

    if (!slidesRun && !dialogWaits)
        BeginLoading();
    else if (!m_prePrologueActive)
        BeginWaiting();
    else if (!dialogWaits && GameData::GetInstance().IsPrologueDone())
        SkipToFE_PreFade();
}

void LoadingScreen::BeginWaiting() {
    m_prePrologueActive = true;
    SwitchToMainUILayer();
    SceneUtil::SetActive(m_skipToFEButton, true);
    if (!m_lowPerformanceWarningDialogDef || !PerformanceManager::NeedToShowPerfWarning()) return;
    m_lowPerformanceWarningDialogDef->SetDialog(ZRUIDialogManager::GetDefaultDialog());
    m_lowPerformanceWarningDialogDef->SetExtendedMessage(
        GameText::Format("STR_BAD_PERFORMANCE_DEVICE", GetPlatformName()));
    UIActions::RequestDialog(m_lowPerformanceWarningDialogDef.Get());
}

// The load

void LoadingScreen::BeginLoading() {
    if (std::exchange(m_prePrologueActive, false) && m_bLoadingGameLevel) {  // its load begins only now
        Analytics::GetStatsTracker().OnMissionLoadingStart();
        Game::SetLevelLoading(true);
    }
    SceneUtil::SetActive(m_skipToFEButton, false);
    m_bRoutineStarted = true;
    StartRoutine(Load());
}

Routine LoadingScreen::Load() {
    // The hangar paints the player's knight anew if the mission has lent him another.
    if (!m_bLoadingGameLevel)
        m_knightFiles =
            std::make_shared<ReadAhead>(WargearManager::FilesToDress(*GameData::GetInstance().GetMainKnightState()));
    co_await ZRUIScreenManager::LoadScreenGroupsAsync(m_bLoadingGameLevel ? ZRUIScreenGroup::Usage_Game
                                                                          : ZRUIScreenGroup::Usage_FrontEnd);
    while (m_knightFiles && !m_knightFiles->Advance()) co_await Wait::NextFrame();
    m_AsyncOp = Global::LoadSceneAsync(Global::GetNextScene());
    m_AsyncOp->HoldActivation(true);
}

void LoadingScreen::FinishLoading() {
    if (m_AsyncOp->HasFailed()) return GiveUpLoading();
    if (!GameData::GetInstance().SaveGameIfRequired()) AchievementManager::GetInstance().SynchroniseOnlineIfRequired();
    if (m_AsyncOp->Progress() < SceneLoad::kBuiltProgress) return;
    const bool warm = m_bLoadingGameLevel ? WarmUps::ForMission() : WarmUps::ForFrontEnd();
    if (warm && Time::UnscaledNow() >= m_holdUntil) m_AsyncOp->HoldActivation(false);
}

void LoadingScreen::GiveUpLoading() {
    m_AsyncOp.reset();
    if (!m_bLoadingGameLevel) {
        s_Log.WriteError("the front end cannot be loaded, so the game ends");
        return Engine::Instance().Quit();
    }
    s_Log.WriteWarning(fmt::format("{} cannot be loaded, so the front end follows", Global::GetNextScene()));
    m_bRoutineStarted = false;
    SkipToFE_PreFade();
}

// The way out to the front end

void LoadingScreen::SkipToFE() {
    if (!m_skipToFENow && !m_bRoutineStarted) SkipToFE_PreFade();
}

void LoadingScreen::AbandonMission() {
    GameData& data = GameData::GetInstance();
    if (data.IsPrologueActive() && !data.IsPrologueDone()) {
        GameDataUnlocking::ApplyFakeMissionResults(0, 0);
        GameDataUnlocking::UnlockChapter(1);
        data.RequestSaveGame();
    }
    data.EndLoadoutSwapState();
}

void LoadingScreen::SkipToFE_PreFade() {
    AbandonMission();
    Global::StartScreenFade(ScreenFades::Direction::Out);
    m_skipToFENow = true;
}

void LoadingScreen::SkipToFE_PostFade() {
    Remove();
    Global::ReturnToFrontEnd();
}
