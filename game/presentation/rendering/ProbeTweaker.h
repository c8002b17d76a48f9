#pragma once

#include <vector>

#include "engine/math/Color.h"
#include "engine/scene/Component.h"

// Recolours the scene's baked light probes when it is created, starting from a snapshot of them.
class ProbeTweaker final : public Component {
public:
    static constexpr int k_coeffsPerComponent = 9;
    static constexpr int k_coeffsPerProbe = 27;

    static void Describe(Fields<ProbeTweaker>& f);

    void ApplyTweaks();  // takes a new snapshot first, when the one it has does not fit the probes
    void SnapshotSourceProbes();
    bool HasSourceProbes() const;

    void OnCreated() override { ApplyTweaks(); }

    std::vector<float> m_sourceProbeSnapshot;
    float m_intensity = 1;
    Color m_tint = Color::White();
    Color m_sky = Color::Black();  // added from above
    Color m_ground = Color::Black();
};
