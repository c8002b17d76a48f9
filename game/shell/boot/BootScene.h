#pragma once

#include <memory>
#include <string_view>

#include "engine/scene/Component.h"

class CanvasGroup;
class ReadAhead;
class SceneLoad;
class TextLabel;
class UIScreen_WebPage;

// Brings the game up behind the splash, asks once for consent to the terms, and hands over to the front end, or to the
// prologue while that has not been played.
class BootScene final : public Component {
public:
    static constexpr std::string_view GDPRAcceptedPlayerPrefsKey = "GRDP_Accepted";

    static void Describe(Fields<BootScene>& f);
    static BootScene* GetInstance() { return s_Instance; }
    static bool HasAcceptedGDPR();

    void OnGDPRAcceptButtonClicked();
    void OnTosOrPrivacyClicked(std::string_view website);  // the pages are our own: their address is their text's id
    void OnClickEmbededWebPageBack();

    void OnCreated() override;
    void OnFrame(float dt) override;

private:
    enum class EState {
        PreSplash,
        ShowSplash,
        StartUp,
        LoadGlobalScene,
        InitCustomization,
        LoadUIScenes,
        WaitSplash,
        FadeOut,
        LoadFE,
        FinishedLoadingFE,
        ShowingGDPR,
        ShowingWebPage,
        GotoPrePrologue,
    };

    // Each does a frame of its state, and gives the next.
    EState Advance(float dt);
    EState PreSplash();
    EState ShowSplash(float dt);
    EState StartUp();
    EState LoadGlobalScene();
    EState InitCustomization();
    EState LoadUIScenes();
    EState FadeOut();
    EState LoadFE();
    EState FadeToConsentOrOn();
    void ReadNextStepsAhead();
    void ShowConsent();
    void BeginPrologue();
    EState StateAfterConsent() const;

    static inline Ref<BootScene> s_Instance;

    Ref<CanvasGroup> SplashScreenGroup1;
    float Splash1Duration = 1.5f;  // seconds, after its fade in
    Ref<TextLabel> BuildInfo;
    Ref<SceneObject> LoadingSpinnerPosition;
    Ref<SceneObject> LoadingSpinnerTemplate;
    Ref<SceneObject> m_gdprContent;
    Ref<SceneObject> m_KnightRoot;  // dressed here unseen, so that its paint is baked before it is needed
    Ref<UIScreen_WebPage> m_embededWebPage;

    EState m_eState = EState::PreSplash;
    float m_fSplashFade = 0;
    float m_fSplash1Time = 0;  // seconds since the scene loaded
    int m_iPreSplashFrames = 0;
    bool m_goingToPrePrologue = false;
    std::shared_ptr<ReadAhead> m_nextSteps;
    std::shared_ptr<SceneLoad> m_AsyncOp;  // of the front end
};
