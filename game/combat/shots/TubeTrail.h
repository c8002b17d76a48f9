#pragma once

#include <vector>

#include "engine/math/Color.h"
#include "engine/render/Mesh.h"
#include "engine/scene/Component.h"

class MeshRenderer;

// A solid tube of smoke behind a missile, built ring by ring as the front flies on. Its own object stays still.
// A vertex's u says how much of it is to be seen: 1 near the front, 0 far behind.
class TubeTrail final : public Component {
public:
    struct TubeIntersectionData {  // one ring, in the world
        Vec3 position;
        Vec3 up;
        Vec3 right;
    };

    static void Describe(Fields<TubeTrail>& f);
    static constexpr int kStepOrder = 100;  // after the missile
    static Color GetColorIndex(int i);      // for telling rings apart while debugging

    void ClearMesh();  // and puts the front back at its start
    void RegenMeshData();
    void PushNewIntersectionToMesh(const TubeIntersectionData& ring);
    void RebuildMesh();
    void UpdateUVs();

    void OnFrame(float dt) override;

    Ref<SceneObject> m_frontOfTrailTransform;
    Vec3 m_initialLocalPos;  // of the front
    Ref<MeshRenderer> m_meshRenderer;
    int m_sideCount = 6;
    float m_radius = 1;                   // metres
    float m_intersectionSqrDistance = 4;  // the square of the metres between two rings
    int m_tubeFullVisibleSegments = 5;
    int m_tubeFadingOutSegments = 1;

    // Requests for the next frame.
    bool AddIntersection = false;
    bool ClearIntersections = false;

private:
    int m_sideCountInternal = 0;
    std::vector<TubeIntersectionData> m_intersectionWorldSpace;  // the oldest first
    MeshData m_data;
};
