/*
 * Blends three rig points from where they stand to the markers of a chosen stance. SetStance
 * records a start and a marker for each point and sets m_blendTimer; OnFrame counts the timer down
 * and places the points accordingly. The markers are read anew each frame, so the points keep
 * following them after the blend has ended.
 */
#include "game/screens/knight/photo/KnightPhotoStanceCameraManager.h"

#include <algorithm>

#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"
#include "game/foundation/runtime/SceneUtil.h"

void KnightPhotoStanceCameraManager::Describe(Fields<KnightPhotoStanceCameraManager>& f) {
    f.Base<Component>();
    FIELD(m_nearPosObj);
    FIELD(m_farPosObj);
    FIELD(m_pivotPosObj);
    FIELD(m_stances);
}

void KnightPhotoStanceCameraManager::OnCreated() {
    SetStance(0, true);
    s_instance = this;
}

void KnightPhotoStanceCameraManager::SetStance(int stanceIdx, bool instant) {
    if (m_stances.empty()) return;
    const bool known = stanceIdx >= 0 && stanceIdx < static_cast<int>(m_stances.size());
    const SceneObject* stance = m_stances[known ? static_cast<size_t>(stanceIdx) : 0];
    const auto leave = [stance](RigPoint& rig, const SceneObject* point, std::string_view markerName) {
        rig.marker = stance ? SceneUtil::FindChildObjectRecursive(*stance, markerName) : nullptr;
        // The start is the point's present place, so a stance chosen in mid-blend goes on from
        // there without a jump.
        rig.source = point ? point->Position() : Vec3();
        if (rig.marker) rig.destination = rig.marker->Position();
    };
    leave(m_near, m_nearPosObj, "NearPos");
    leave(m_far, m_farPosObj, "FarPos");
    leave(m_pivot, m_pivotPosObj, "Pivot");
    m_blendTimer = instant ? 0 : 1;
    if (instant) PlaceAll(0);
}

void KnightPhotoStanceCameraManager::OnFrame(float dt) {
    for (RigPoint* rig : {&m_near, &m_far, &m_pivot})
        if (rig->marker) rig->destination = rig->marker->Position();
    // At 0.5 per second a change takes two seconds. After half a second the timer is 0.75, which
    // SmoothStep turns into about 0.84 of the source and 0.16 of the destination.
    m_blendTimer = std::max(0.f, m_blendTimer - k_fBlendSpeed * dt);
    PlaceAll(Math::SmoothStep(0, 1, m_blendTimer));
}

void KnightPhotoStanceCameraManager::PlaceAll(float shareOfSource) {
    Place(m_nearPosObj, m_near, shareOfSource);
    Place(m_farPosObj, m_far, shareOfSource);
    Place(m_pivotPosObj, m_pivot, shareOfSource);
}

void KnightPhotoStanceCameraManager::Place(SceneObject* point, const RigPoint& rig, float shareOfSource) {
    if (point) point->SetPosition(Math::Lerp(rig.destination, rig.source, shareOfSource));
}
