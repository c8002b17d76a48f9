#include "game/ui/widgets/CanvasGroupAlphaController.h"

#include "engine/canvas/CanvasGroup.h"
#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"

void CanvasGroupAlphaController::Describe(Fields<CanvasGroupAlphaController>& f) {
    f.Base<Component>();
    FIELD(m_animationBlendSpeed);
    FIELD(m_canvasGroup);
    OPERATION(Show);
    OPERATION(Hide);
}

void CanvasGroupAlphaController::OnCreated() {
    if (!m_canvasGroup) m_canvasGroup = Object().Get<CanvasGroup>();
    Hide(true);
}

void CanvasGroupAlphaController::SetTarget(float alpha, bool force) {
    m_targetAlpha = alpha;
    if (force && m_canvasGroup) m_canvasGroup->SetAlpha(alpha);
}

void CanvasGroupAlphaController::OnFrame(float dt) {
    if (!m_canvasGroup) return;
    m_canvasGroup->SetAlpha(Math::MoveTowards(m_canvasGroup->Alpha(), m_targetAlpha, m_animationBlendSpeed * dt));
}
