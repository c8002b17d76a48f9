#pragma once

#include <limits>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/PerRun.h"
#include "engine/core/Time.h"
#include "game/foundation/diagnostics/ZRModuleLog.h"
#include "game/presentation/rendering/ScreenBlur2.h"
#include "game/shell/ScreenFades.h"

class SceneLoad;
class ZRRenderTextureEffect_Blur;

// The root of the scene "Global", which lasts the whole run. It leads from scene to scene, fades the screen, and does
// the work of every frame that belongs to no one scene.
class Global final : public Component {
public:
    static constexpr int kStepOrder = -100;
    static constexpr const char* SCENE_GLOBAL = "Global";
    static constexpr const char* SCENE_LOADING_SCREEN = "LoadingScreen";
    static constexpr const char* SCENE_FRONT_END = "FrontEnd";

    static void Describe(Fields<Global>& f);
    static void Init();  // loads the scene, the first time; it is there in the next frame
    static Global* GetInstance() { return s_Instance; }
    static bool IsGlobalSceneReady() { return s_Instance != nullptr; }

    // Whether a mission is running, rather than the front end.
    static bool IsInGame() { return PerRun<Flow>().s_bInGame; }
    static void SetInGame(bool inGame) { PerRun<Flow>().s_bInGame = inGame; }
    static Camera* GetMainCamera();  // the mission's, the front end's, or the scene's own; none between two scenes

    static const std::string& GetCurrentScene();
    static void SetCurrentScene(std::string name) { PerRun<Flow>().s_strCurrentScene = std::move(name); }
    static const std::string& GetNextScene() { return PerRun<Flow>().s_strNextScene; }  // after the loading screen
    static void SetNextScene(std::string name) { PerRun<Flow>().s_strNextScene = std::move(name); }

    static bool IsEnginePro() { return true; }  // scenes can be loaded in the background
    static void LoadScene(std::string name);
    static std::shared_ptr<SceneLoad> LoadSceneAsync(std::string name);
    // Both go through the loading screen.
    static void LoadSelectedLevel();  // without one, back to the front end
    static void ReturnToFrontEnd();

    // Without the scene these do nothing and answer no. Buttons refuse while a fade is active.
    static void StartScreenFade(ScreenFades::Direction direction,
                                ScreenFades::Style style = ScreenFades::Style::Default,
                                float rate = ScreenFades::kUsualRate, bool showLoadingIndicator = false);
    static void ForceToFadedOut(ScreenFades::Style style = ScreenFades::Style::Default);
    static void FinishScreenFade();  // at once
    static bool IsScreenFadeActive();
    static bool IsScreenFadedOut();
    static void SetFE3DFadeQuadState(float alpha);

    static ZRRenderTextureEffect_Blur& GetBlurEffect(ScreenBlur2::EBlurLayer layer);

    // Whether the back key or a pad's B went down in this frame. A dialog that it closes uses it up, so that one press
    // does one thing.
    static bool BackButtonPressed();
    static void UseUpBackButton() { PerRun<Flow>().backKeyUsedIn = Time::Frame(); }

    static void CrashReportGameStateHeader(std::vector<std::string>& lines);  // adds to them

    void OnCreated() override;
    void OnFrame(float dt) override;
    void OnApplicationPaused() override;
    void OnApplicationResumed() override;
    void OnApplicationQuitting() override;

private:
    struct Flow {
        bool s_bInGame = false;
        std::string s_strCurrentScene;
        std::string s_strNextScene = SCENE_FRONT_END;
        bool sceneAskedFor = false;
        Ref<ZRRenderTextureEffect_Blur> spareBlurs[2];  // by layer, for a scene that is opened without this one
        int64_t backKeyUsedIn = -1;                     // frame
    };

    static ScreenFades* Fades() { return s_Instance ? s_Instance->m_ScreenFades.Get() : nullptr; }
    static void SaveBeforeLeaving();
    void ScrollShaders(float seconds);
    void UploadAnalyticsIfDue();

    static inline Ref<Global> s_Instance;
    static inline const ZRModuleLog s_Log{"Global"};

    Ref<ScreenFades> m_ScreenFades;
    Ref<ZRRenderTextureEffect_Blur> m_uiScreenBlur;
    Ref<ZRRenderTextureEffect_Blur> m_gameScreenBlur;

    float m_flameShaderScrollXUnscaledTime = 0;
    float m_flameShaderScrollYUnscaledTime = 0;
    float m_zovovMagmaShaderScrollXUnscaledTime = 0;
    float m_zovovMagmaShaderScrollYUnscaledTime = 0;
    double m_lastTimeAnalyticsWereUploaded = std::numeric_limits<float>::lowest();  // real seconds since the start
};
