/*
 * Moves one shared texture offset by speed times frame time and writes it to each listed renderer,
 * so that they all slide in step.
 */
#include "game/presentation/rendering/UVScroll.h"

#include "engine/data/Fields.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"

void UVScroll::Describe(Fields<UVScroll>& f) {
    f.Base<Component>();
    FIELD(m_Renderers);
    FIELD(m_USpeed);
    FIELD(m_VSpeed);
}

void UVScroll::OnFrame(float dt) {
    // An offset of 1.015 becomes 0.015, which looks the same on a repeating texture and keeps the
    // number small.
    const auto wrapped = [](float offset) { return offset > 1 ? offset - 1 : offset < -1 ? offset + 1 : offset; };
    m_scroll = {wrapped(m_scroll.x + dt * m_USpeed), wrapped(m_scroll.y + dt * m_VSpeed)};
    for (Renderer* renderer : m_Renderers)
        if (renderer) renderer->OwnMaterial().SetMainTextureOffset(m_scroll);
}
