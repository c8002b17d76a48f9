#pragma once

#include <array>
#include <memory>
#include <vector>

#include "engine/math/Math.h"
#include "engine/scene/Component.h"

class Texture;

// The light that reaches one place from all round, as nine weights for red, then for green, then for blue. For a
// normal (x, y, z) they weigh 1, y, z, x, xy, yz, 3zz - 1, xz and xx - yy.
struct LightProbe {
    static constexpr int kPerChannel = 9;
    static void Describe(Fields<LightProbe>& f);

    Vec3 position;
    std::array<float, 3 * kPerChannel> coefficients{};
};

// Light that was worked out beforehand. For the renderers that ask for it, it takes the place of the ambient light.
struct BakedLight {
    static BakedLight& Current();

    LightProbe ProbeAt(Vec3 position) const;  // a blend of the nearest

    std::vector<std::shared_ptr<Texture>> lightmaps;  // some may be none
    std::vector<LightProbe> probes;
    Ref<Component> probesFrom;
};

// Makes its probes the current ones when its scene is loaded, and takes them away when it goes.
class LightProbeGroup final : public Component {
public:
    static void Describe(Fields<LightProbeGroup>& f);

    void OnLoaded() override;
    void OnDestroyed() override;

    std::vector<LightProbe> probes;  // against its object
};
