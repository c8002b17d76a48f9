/*
 * Aims and animates the guidance arrow. The public methods place the object and turn the mask,
 * while OnFrame moves just the spikes and the pointer, so aiming and animation do not disturb each
 * other. OnCreated has to note the pointer's rest height before the first frame, which nods from
 * it.
 */
#include "game/liveops/guidance/InterventionArrow.h"

#include <cmath>

#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/runtime/RealTime.h"

namespace intervention_arrow {

constexpr float kNod = 30;  // canvas units

}  // namespace intervention_arrow

void InterventionArrow::Describe(Fields<InterventionArrow>& f) {
    f.Base<Component>();
    FIELD(m_spikes).Required();
    FIELD(m_mask).Required();
    FIELD(m_pointer).Required();
    FIELD(m_pointerSpeed);
    FIELD(m_spikeSpeed);
}

void InterventionArrow::OnCreated() {
    m_tweener = {m_pointerSpeed, /*loop*/ true, /*bounce*/ true};
    m_tweener.Start();
    m_start = m_pointer->LocalPosition().y;
}

void InterventionArrow::OnFrame(float) {
    m_spikes->SetLocalRotation(m_spikes->LocalRotation() *
                               Math::FromEuler({0, 0, m_spikeSpeed * RealTime::deltaTime()}));
    m_tweener.Update(false);
    Vec3 place = m_pointer->LocalPosition();
    place.y = m_start + intervention_arrow::kNod * m_tweener.GetValue();
    m_pointer->SetLocalPosition(place);
}

void InterventionArrow::Turn(float angle) const { m_mask->SetLocalEuler({0, 0, angle}); }

void InterventionArrow::PointAt(float x, float y) {
    const Vec3 way = Vec3(x, y, 0) - Object().LocalPosition();
    // A target straight below gives 0, as the arrow points down unturned; one straight to the
    // right gives 90.
    Turn(std::atan2(way.x, -way.y) * Math::kDegreesPerRadian);
}

void InterventionArrow::SetPositionAndPointAt(float px, float py, float x, float y) {
    Object().SetLocalPosition({px, py, 0});
    PointAt(x, y);
}

void InterventionArrow::SetRotationAndOffset(float x, float y, float angle, float offset) {
    // Turned first, because the offset follows the mask's up direction. At angle 0 and offset 50
    // the arrow stands at y + 50, above its target.
    Turn(angle);
    Object().SetLocalPosition(Vec3(x, y, 0) + m_mask->LocalRotation() * Math::kUp * offset);
}
