#pragma once

#include <vector>
#include "engine/math/Math.h"
#include "engine/scene/Component.h"

class Renderer;

// Slides the main texture of some renderers.
class UVScroll final : public Component {
public:
    static void Describe(Fields<UVScroll>& f);

    void OnFrame(float dt) override;

    std::vector<Ref<Renderer>> m_Renderers;
    float m_USpeed = 0.25f;  // textures per second
    float m_VSpeed = 0;

private:
    Vec2 m_scroll;
};
