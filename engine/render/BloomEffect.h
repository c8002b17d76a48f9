#pragma once

#include <memory>

#include "engine/math/Color.h"
#include "engine/scene/Component.h"

class Material;

// On a camera: lets what is brightest spill over its edges and burn to white, and darkens the corners a little.
class BloomEffect final : public Component {
public:
    static void Describe(Fields<BloomEffect>& f);

    void OnRenderImage(RenderTexture& source, RenderTexture& destination) override;

    float threshold = 1;  // with a camera that is not `hdr`, nothing is brighter than 1
    float intensity = 1;
    Color tint = Color::White();
    float vignette = 0.25f;  // how much of their light the corners lose

private:
    std::shared_ptr<Material> m_bright, m_blur, m_combine;
};
