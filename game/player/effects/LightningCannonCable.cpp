/*
 * Places six links each late frame on a sine-shaped sag between two offset end points, and turns
 * each along the line between its neighbours.
 */
#include "game/player/effects/LightningCannonCable.h"

#include "engine/data/Fields.h"

void LightningCannonCable::Describe(Fields<LightningCannonCable>& f) {
    f.Base<Component>();
    FIELD(m_firstPoint);
    FIELD(m_targetPoint);
    FIELD(m_firstPointOffset);
    FIELD(m_finalPointOffset);
    FIELD(m_controlPointsOnCurve);
}

void LightningCannonCable::OnLateFrame(float) {
    constexpr std::array<float, k_numPoints> kShares = {0, 0.15f, 0.35f, 0.65f, 0.85f, 1};  // of the way
    constexpr float kSag = 1;                                                               // metres
    if (!m_firstPoint || !m_targetPoint) return;

    const Vec3 start = m_firstPoint->Position() + m_firstPoint->DirectionToWorld(m_firstPointOffset);
    const Vec3 end = m_targetPoint->Position() - m_targetPoint->DirectionToWorld(m_finalPointOffset);
    const auto point = [&](int index) {
        // The end links ask for indices -1 and 6. The clamp gives them their own point, so their
        // direction comes from one neighbour.
        const float share = kShares[Math::Clamp(index, 0, k_numPoints - 1)];
        return Math::Lerp(start, end, share) - Math::kUp * (kSag * std::sin(share * Math::kPi));
    };
    for (int i = 0; i < k_numPoints; ++i) {
        SceneObject* link = m_controlPointsOnCurve[i];
        if (!link) continue;
        // LookRotation points z along the cable, and the quarter turn brings the link's x there
        // instead.
        link->SetPlace(point(i), Math::LookRotation(point(i + 1) - point(i - 1)) * Math::AngleAxis(-90, Math::kUp));
    }
}
