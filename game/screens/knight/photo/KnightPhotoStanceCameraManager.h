#pragma once

#include <vector>

#include "engine/math/Math.h"
#include "engine/scene/Component.h"

// Frames each of the knight's photo stances in its own way. It moves the three points between which the photo camera
// stands to the markers of the stance, which may move with the knight.
class KnightPhotoStanceCameraManager final : public Component {
public:
    static constexpr float k_fBlendSpeed = 0.5f;  // share of the way, per second

    static void Describe(Fields<KnightPhotoStanceCameraManager>& f);
    static KnightPhotoStanceCameraManager* GetInstance() { return s_instance; }

    void SetStance(int stanceIdx, bool instant);  // 0 for one that there is not

    void OnCreated() override;
    void OnFrame(float dt) override;

private:
    // One of the points, and where it comes from and goes to.
    struct RigPoint {
        Ref<SceneObject> marker;
        Vec3 source, destination;
    };
    static void Place(SceneObject* point, const RigPoint& rig, float shareOfSource);
    void PlaceAll(float shareOfSource);

    static inline Ref<KnightPhotoStanceCameraManager> s_instance;

    Ref<SceneObject> m_nearPosObj, m_farPosObj, m_pivotPosObj;
    std::vector<Ref<SceneObject>> m_stances;  // each has "NearPos", "FarPos" and "Pivot" somewhere below it

    RigPoint m_near, m_far, m_pivot;
    float m_blendTimer = 0;  // 1 at the start of a change, 0 at its end
};
