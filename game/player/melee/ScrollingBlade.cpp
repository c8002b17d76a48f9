#include "game/player/melee/ScrollingBlade.h"

#include "engine/render/Material.h"
#include "engine/render/Renderer.h"

void ScrollingBlade::Advance(Renderer& blade, float textureLengths) {
    m_offset += textureLengths;
    if (m_offset > 1) m_offset -= 1;
    blade.OwnMaterial().SetVector("_MainTex_ST", {1, 1, 0, m_offset});
}
