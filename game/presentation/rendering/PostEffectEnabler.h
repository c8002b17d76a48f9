#pragma once

#include "engine/scene/Component.h"

class ColorGrading;
class ZRMultiPostFX;

// A mark on a camera that is switched on while missions have bloom.
class Bloom final : public Component {
public:
    static void Describe(Fields<Bloom>& f);
};

// On a camera: permits its effects as the quality tier and the situation allow.
class PostEffectEnabler final : public Component {
public:
    static void Describe(Fields<PostEffectEnabler>& f);

    void OnCreated() override;
    void OnFrame(float dt) override;

private:
    void PermitForTier();

    Ref<ColorGrading> m_colorGrading;
    Ref<Bloom> m_bloom;
    Ref<ZRMultiPostFX> m_postFX;
};
