#pragma once

#include "engine/scene/Component.h"

class CanvasGroup;

// Eases a canvas group between shown and hidden. It begins hidden.
class CanvasGroupAlphaController final : public Component {
public:
    static void Describe(Fields<CanvasGroupAlphaController>& f);

    void Show(bool force) { SetTarget(1, force); }  // forced: at once
    void Hide(bool force) { SetTarget(0, force); }

    void OnCreated() override;
    void OnFrame(float dt) override;

private:
    void SetTarget(float alpha, bool force);

    float m_animationBlendSpeed = 2.5f;  // alpha per second
    Ref<CanvasGroup> m_canvasGroup;      // none: the one on its object
    float m_targetAlpha = 0;
};
