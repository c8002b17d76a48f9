#include "game/ui/widgets/ZRUIDistanceBasedFlash.h"

#include <algorithm>
#include "engine/canvas/Image.h"
#include "engine/data/Fields.h"

void ZRUIDistanceBasedFlash::Describe(Fields<ZRUIDistanceBasedFlash>& f) {
    f.Base<Component>();
    FIELD(m_FlashingRate);
    FIELD(m_FlashingImg);
    OPERATION(StopFlashing);
}

void ZRUIDistanceBasedFlash::StartFlashing(SceneObject& movingTransform, Vec3 endPos) {
    m_movingTransform = &movingTransform;
    m_endPosition = endPos;
    m_InitialMagnitudeFromPoint = glm::distance(movingTransform.Position(), endPos);
    m_isFlashing = true;
}

void ZRUIDistanceBasedFlash::StopFlashing() {
    m_isFlashing = false;
    if (m_FlashingImg) m_FlashingImg->SetRendererAlpha(1);
}

void ZRUIDistanceBasedFlash::OnFrame(float dt) {
    if (!m_movingTransform) StopFlashing();
    if (!m_isFlashing) return;
    const float distance = glm::distance(m_movingTransform->Position(), m_endPosition);
    const float nearness = m_InitialMagnitudeFromPoint > 0 ? 1 - distance / m_InitialMagnitudeFromPoint : 1;
    m_flashTimer += nearness * dt * (m_flashDir == FlashFadeDir::Increase ? 1 : -1) * m_FlashingRate;
    if (m_flashTimer < 0) m_flashDir = FlashFadeDir::Increase;
    if (m_flashTimer > 1) m_flashDir = FlashFadeDir::Decrease;
    m_flashTimer = std::clamp(m_flashTimer, 0.f, 1.f);
    if (m_FlashingImg) m_FlashingImg->SetRendererAlpha(m_flashTimer);
}
