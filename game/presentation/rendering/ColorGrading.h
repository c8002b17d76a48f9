#pragma once

#include <memory>

#include "engine/math/Color.h"
#include "engine/scene/Component.h"

class Material;

// On a camera: the harder, colder look of a duel. PostEffectEnabler switches it.
class ColorGrading final : public Component {
public:
    static void Describe(Fields<ColorGrading>& f);

    void OnRenderImage(RenderTexture& source, RenderTexture& destination) override;

    float saturation = 0.7f;  // 1 leaves either as it is
    float contrast = 1.2f;
    Color shadows{0.85f, 0.97f, 1.12f};  // multiplies what is dark
    Color highlights{1.1f, 1, 0.88f};

private:
    std::shared_ptr<Material> m_material;
};
