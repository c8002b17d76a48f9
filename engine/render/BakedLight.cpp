#include "engine/render/BakedLight.h"

#include <algorithm>

#include "engine/core/PerRun.h"
#include "engine/data/Fields.h"

void LightProbe::Describe(Fields<LightProbe>& f) {
    FIELD(position);
    FIELD(coefficients);
}

BakedLight& BakedLight::Current() { return PerRun<BakedLight>(); }

LightProbe BakedLight::ProbeAt(Vec3 position) const {
    constexpr size_t kBlended = 4;
    constexpr float kOnTheSpot = 1e-3f;  // metres

    std::vector<std::pair<float, const LightProbe*>> nearest;
    for (const LightProbe& probe : probes)
        nearest.emplace_back(std::max(kOnTheSpot, glm::distance(probe.position, position)), &probe);
    std::partial_sort(nearest.begin(), nearest.begin() + std::min(kBlended + 1, nearest.size()), nearest.end());

    // A probe's weight has fallen to nothing by the time that the next one takes its place, so the light never jumps.
    const float cutOff = nearest.size() > kBlended ? 1 / (nearest[kBlended].first + kOnTheSpot) : 0;
    nearest.resize(std::min(kBlended, nearest.size()));
    LightProbe blend{position};
    float total = 0;
    for (const auto& [distance, probe] : nearest) {
        const float weight = (1 / distance - cutOff) / distance;
        for (size_t i = 0; i < blend.coefficients.size(); ++i) blend.coefficients[i] += probe->coefficients[i] * weight;
        total += weight;
    }
    if (total > 0)
        for (float& coefficient : blend.coefficients) coefficient /= total;
    return blend;
}

void LightProbeGroup::Describe(Fields<LightProbeGroup>& f) {
    f.Base<Component>();
    FIELD(probes);
}

void LightProbeGroup::OnLoaded() {
    BakedLight& baked = BakedLight::Current();
    baked.probes = probes;
    baked.probesFrom = this;
    for (LightProbe& probe : baked.probes) probe.position = Object().PointToWorld(probe.position);
}

void LightProbeGroup::OnDestroyed() {
    if (BakedLight::Current().probesFrom == this) BakedLight::Current().probes.clear();
}
