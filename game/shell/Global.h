#pragma once

#include <string>
#include <vector>

#include "engine/core/PerRun.h"
#include "engine/core/Time.h"
#include "game/presentation/rendering/ScreenBlur2.h"
#include "game/shell/ScreenFades.h"

class ZRRenderTextureEffect_Blur;

// What the whole game shares across its scenes.
class Global {
public:
    // Whether a mission is running, rather than the front end.
    static bool IsInGame() { return PerRun<Flow>().s_bInGame; }
    static void SetInGame(bool inGame) { PerRun<Flow>().s_bInGame = inGame; }

    static const std::string& GetCurrentScene() { return PerRun<Flow>().s_strCurrentScene; }
    static void SetCurrentScene(std::string name) { PerRun<Flow>().s_strCurrentScene = std::move(name); }
    static const std::string& GetNextScene() { return PerRun<Flow>().s_strNextScene; }
    static void SetNextScene(std::string name) { PerRun<Flow>().s_strNextScene = std::move(name); }

    // Whether the whole screen is fading out or in; buttons refuse meanwhile.
    static bool IsScreenFadeActive() { return PerRun<Flow>().screenFadeActive; }
    static void SetScreenFadeActive(bool active) { PerRun<Flow>().screenFadeActive = active; }
    static void StartScreenFade(ScreenFades::Direction direction, ScreenFades::Style, float /*rate*/,
                                bool /*showLoadingIndicator*/) {
        PerRun<Flow>().fadedOut = direction == ScreenFades::Direction::Out;
    }
    static void ForceToFadedOut(ScreenFades::Style) { PerRun<Flow>().fadedOut = true; }
    static bool IsFadedOut() { return PerRun<Flow>().fadedOut; }

    static ZRRenderTextureEffect_Blur& GetBlurEffect(ScreenBlur2::EBlurLayer layer);

    // Whether the back key or a pad's B went down in this frame. A dialog that it closes uses it up, so that one press
    // does one thing.
    static bool BackButtonPressed();
    static void UseUpBackButton() { PerRun<Flow>().backKeyUsedIn = Time::Frame(); }

    // Adds lines on the game's state to a crash report. The front end has none to add.
    static void CrashReportGameStateHeader(std::vector<std::string>& /*lines*/) {}

private:
    struct Flow {
        bool s_bInGame = false;
        std::string s_strCurrentScene;
        std::string s_strNextScene = "FrontEnd";
        bool screenFadeActive = false;
        bool fadedOut = false;
        Ref<ZRRenderTextureEffect_Blur> m_uiScreenBlur, m_gameScreenBlur;
        int64_t backKeyUsedIn = -1;  // frame
    };
};
