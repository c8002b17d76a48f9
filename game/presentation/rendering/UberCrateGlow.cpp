/*
 * Sets the opacity of the listed glows from the progress of the clip on the same object, late in
 * each frame. Without a clip player the glows keep their colour.
 */
#include "game/presentation/rendering/UberCrateGlow.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/data/Fields.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"
#include "engine/scene/SceneObject.h"

void UberCrateGlow::Describe(Fields<UberCrateGlow>& f) {
    f.Base<Component>();
    FIELD(m_glowObjects);
    FIELD(m_alphaCurve);
}

void UberCrateGlow::OnCreated() { m_Animation = Object().Get<ClipPlayer>(); }

void UberCrateGlow::OnLateFrame(float) {
    if (!m_Animation) return;
    const Color color = Color::White().WithAlpha(Alpha());
    for (Renderer* glow : m_glowObjects)
        if (glow) glow->OwnMaterial().SetMainColor(color);
}

float UberCrateGlow::Alpha() const {
    float time = 0;
    for (const ClipState& state : m_Animation->States())
        if (state.enabled) time = state.NormalizedTime();
    // Only a clip that is strictly between its ends lights the glows, so with no enabled state the
    // time stays 0 and they are fully transparent.
    return time > 0 && time < 1 ? Math::Clamp01(m_alphaCurve.Evaluate(time)) : 0;
}
