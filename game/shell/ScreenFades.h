#pragma once

#include "engine/scene/Component.h"

class CanvasGroup;

// The black veil over the whole screen, and a second one over the front end's 3D view alone. It runs in real time.
class ScreenFades final : public Component {
public:
    enum class Direction { In, Out };  // In goes from black to clear
    enum class Style { Default, FadeToBlack };
    static constexpr float kUsualRate = 2;  // share of the fade, per second

    static void Describe(Fields<ScreenFades>& f);

    // A fade in begins black and a fade out clear, whatever the screen showed before.
    void StartScreenFade(Direction direction, Style style, float rate, bool showLoadingIndicator);
    void ForceToFadedOut(Style style);
    void FinishScreenFade();  // at once
    bool IsScreenFadeActive() const { return m_fFadeRate != 0; }
    bool IsScreenFadedOut() const { return m_fFadeAmount > 0; }  // at all
    void SetFE3DFadeState(float alpha);

    void OnCreated() override;
    void OnFrame(float dt) override;

private:
    void Process(float seconds);

    Ref<SceneObject> m_StandardFadeQuad;  // each has an Image at or below it
    Ref<SceneObject> m_FE3DFadeQuad;
    Ref<SceneObject> m_LoadingIndicatorRoot;
    Ref<CanvasGroup> m_LoadingIndicatorCanvasGroup;

    float m_fFadeAmount = 0;  // 0 clear, 1 black
    float m_fFadeRate = 0;    // 0 while no fade runs
    Direction m_eFadeDir = Direction::Out;
};
