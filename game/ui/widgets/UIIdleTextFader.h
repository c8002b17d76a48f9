#pragma once

#include <limits>
#include <string>

#include "engine/math/Curve.h"
#include "engine/scene/Component.h"

class TextLabel;

// Fades a hint in once the player has been idle, and out at a touch or when something else asks for attention.
// It runs in game time.
class UIIdleTextFader final : public Component {
public:
    struct UserInteractionFlags {
        static void Describe(Fields<UserInteractionFlags>& f);

        bool ScreenIsTouched = true;
    };
    struct UIContextFlags {
        static void Describe(Fields<UIContextFlags>& f);

        bool ADialogIsVisible = true;
        std::string ThisCalloutIsVisible = "UJ00_FutureMultiplayerCalloutName";
    };

    static void Describe(Fields<UIIdleTextFader>& f);

    void FadeIn() { BeginFade(true); }
    void FadeOut() { BeginFade(false); }
    void EnterIdle();
    void BreakIdle();
    void SetToBeginning() { JumpTo(false); }
    void SetToEnd() { JumpTo(true); }
    void StopFading() { m_fading = false; }
    bool CheckContextIsClear() const;

    bool Fading() const { return m_fading; }
    bool FadingIn() const { return m_fading && m_fadeDir > 0; }
    bool FadingOut() const { return m_fading && m_fadeDir < 0; }

    void OnEnabled() override;
    void OnFrame(float dt) override;

private:
    static constexpr float kNever = std::numeric_limits<float>::lowest();

    void BeginFade(bool in);
    void AdvanceFade();
    void JumpTo(bool shown);
    void ShowLevel(float level);

    Ref<TextLabel> m_textMesh;
    float m_waitTime = 1;  // seconds, as are the fades' times
    float m_fadedAlpha = 0;
    float m_fullAlpha = 1;
    float m_fadeInTime = 1.5f;
    float m_fadeOutTime = 0.35f;
    Curve m_fadeCurve;
    UserInteractionFlags m_hidesWhen;
    UIContextFlags m_blockedWhen;

    bool m_targetVisibleOrFadingIn = false;
    double m_idleSinceTime = kNever;
    bool m_fading = false;
    float m_fadeDir = 1;
    float m_currentCurveFraction = 0;  // 0 hidden, 1 shown
    double m_fadeStartTime = kNever;
    float m_currentFadeDuration = 0;
};
