/*
 * Rewrites the coefficients of the scene's baked probes as tint and intensity times a kept
 * snapshot, plus a sky and a ground colour. The baked values are read from the snapshot and not
 * from the live probes, so applying twice gives the same result as applying once.
 */
#include "game/presentation/rendering/ProbeTweaker.h"

#include "engine/data/Fields.h"
#include "engine/render/BakedLight.h"

void ProbeTweaker::Describe(Fields<ProbeTweaker>& f) {
    f.Base<Component>();
    FIELD(m_sourceProbeSnapshot);
    FIELD(m_intensity);
    FIELD(m_tint);
    FIELD(m_sky);
    FIELD(m_ground);
}

void ProbeTweaker::ApplyTweaks() {
    std::vector<LightProbe>& probes = BakedLight::Current().probes;
    if (probes.empty()) return;
    // The loop below reads 27 floats per probe without a bounds check, so the snapshot must match
    // the probe count exactly.
    if (!HasSourceProbes()) SnapshotSourceProbes();

    const auto rgb = [](Color color) { return Vec3(color.r, color.g, color.b); };
    const Vec3 tint = rgb(m_tint), sky = rgb(m_sky), ground = rgb(m_ground);
    const float* source = m_sourceProbeSnapshot.data();
    for (LightProbe& probe : probes) {
        for (int channel = 0; channel < 3; ++channel) {
            float* weights = &probe.coefficients[channel * k_coeffsPerComponent];
            for (int k = 0; k < k_coeffsPerComponent; ++k) weights[k] = tint[channel] * *source++ * m_intensity;
            // Sky 0.4 and ground 0 add 0.1 to both weights; when the two colours are equal, the
            // second weight gets nothing.
            weights[0] += (ground[channel] + sky[channel]) * 0.25f;
            weights[1] += (sky[channel] - ground[channel]) * 0.25f;
        }
    }
}

void ProbeTweaker::SnapshotSourceProbes() {
    m_sourceProbeSnapshot.clear();
    for (const LightProbe& probe : BakedLight::Current().probes)
        m_sourceProbeSnapshot.insert(m_sourceProbeSnapshot.end(), probe.coefficients.begin(), probe.coefficients.end());
}

bool ProbeTweaker::HasSourceProbes() const {
    const size_t count = BakedLight::Current().probes.size();
    return count > 0 && m_sourceProbeSnapshot.size() == count * k_coeffsPerProbe;
}
