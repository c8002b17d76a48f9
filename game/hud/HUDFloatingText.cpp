/*
 * Shows a message that swells briefly, fades and returns itself to the pool, where its timer is
 * refilled for the next use.
 */
#include "game/hud/HUDFloatingText.h"

#include "engine/data/Fields.h"
#include "engine/text/TextLabel.h"
#include "game/foundation/runtime/ZRPoolManager.h"

void HUDFloatingText::Describe(Fields<HUDFloatingText>& f) {
    f.Base<ZRPoolable>();
    FIELD(Label).Required();
}

void HUDFloatingText::Init(std::string_view text, Color color) {
    Label->SetColor(color);
    Label->SetText(text);
    Label->SetRendererAlpha(1);
}

void HUDFloatingText::OnFrame(float dt) {
    constexpr float kPopTime = 0.25f;  // seconds
    // Half a sine wave over the first quarter second: the scale is 1.5 after 0.125 seconds and 1
    // again from 0.25 on.
    const float scale = 1 + 0.5f * std::sin(Math::kPi * Math::Clamp01((c_fDuration - m_fTimer) / kPopTime));
    Object().SetLocalScale({scale, scale, 1});
    m_fTimer -= dt;
    // The seconds left serve as the alpha, so the text is opaque for the first of its two seconds
    // and fades during the last.
    Label->SetRendererAlpha(Math::Clamp01(m_fTimer));
    if (m_fTimer < 0) ZRPoolManager::ReturnToPool(Object());
}
