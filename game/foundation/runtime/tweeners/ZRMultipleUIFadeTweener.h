#pragma once

#include <vector>

#include "engine/scene/Component.h"

// Shows groups of UI elements in turn, for ever: each fades in, holds and fades out, in game time.
class ZRMultipleUIFadeTweener : public Component {
public:
    enum class FadeState { FadeIn, Wait, FadeOut };

    struct UIElementToFade {
        static void Describe(Fields<UIElementToFade>& f);
        std::vector<Ref<SceneObject>> m_transformList;
    };

    static void Describe(Fields<ZRMultipleUIFadeTweener>& f);

    void Reset();  // the first group, fully shown and about to fade out
    void TransitionToNextFadeStage();
    int GetNextUIGroupIndex() const;

    void OnEnabled() override { Reset(); }
    void OnFrame(float dt) override;

    float FadeSpeed = 1;   // alpha per second
    float m_WaitTime = 1;  // seconds
    std::vector<UIElementToFade> m_UIElementListToFade;
    bool m_bReset = false;  // asks the next frame for a Reset

private:
    void Fade(float change);

    float m_activeElementAlphaValue = 1;
    int m_indexUIGroupActive = 0;
    FadeState m_currentFadingState = FadeState::FadeOut;
    float m_currentWaitTime = 0;
};
