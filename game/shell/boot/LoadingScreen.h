#pragma once

#include <memory>
#include <string>

#include "engine/scene/Component.h"
#include "game/foundation/diagnostics/ZRModuleLog.h"

class Canvas;
class LoadingScreenContent;
class ReadAhead;
class SceneLoad;
class SoundListener;
class ZRUIDialogDefinition;

// Stands between the front end and a mission: it loads Global's next scene behind its content, and stays over that
// scene until it is dismissed.
class LoadingScreen final : public Component {
public:
    static void Describe(Fields<LoadingScreen>& f);
    static LoadingScreen* GetInstance() { return s_instance; }
    static std::string GetPlatformName();

    // Gives a borrowed knight back. The prologue, if that is what is left, counts as played and opens the first
    // chapter.
    static void AbandonMission();

    LoadingScreenContent* GetContent() const { return m_loadingScreenContent; }
    void Dismiss(bool toContinueState);  // true leaves the title and the continue button up
    void DisableAudioListener();
    void SwitchToMainUILayer();  // so that dialogs are drawn over it
    void SkipToFE();

    void OnCreated() override;
    void OnFirstFrame() override;
    void OnFrame(float dt) override;

private:
    static constexpr int kFramesBeforeFadeIn = 2;
    static constexpr float kTimeToReadOfArrival = 3;  // seconds; a new player must learn how much time has passed

    void WaitToLoad();
    void BeginWaiting();
    void BeginLoading();
    Routine Load();
    void FinishLoading();
    void GiveUpLoading();
    void SkipToFE_PreFade();
    void SkipToFE_PostFade();
    void Remove();

    static inline Ref<LoadingScreen> s_instance;
    static inline const ZRModuleLog s_Log{"LoadingScreen"};

    Ref<Camera> m_loadingCamera;
    Ref<LoadingScreenContent> m_loadingScreenContent;
    Ref<SoundListener> m_audioListener;
    Ref<Canvas> m_canvas;
    Ref<SceneObject> m_skipToFEButton;
    Ref<ZRUIDialogDefinition> m_lowPerformanceWarningDialogDef;

    bool m_bRoutineStarted = false;
    std::shared_ptr<ReadAhead> m_knightFiles;
    std::shared_ptr<SceneLoad> m_AsyncOp;  // none until the screen groups are in
    bool m_bLoadingGameLevel = false;
    int m_iScreenFadeDelay = kFramesBeforeFadeIn;
    bool m_prePrologueActive = false;  // it waits for the slides or a dialog
    bool m_skipToFENow = false;
    double m_holdUntil = 0;  // unscaled seconds; the next scene waits for it
};
