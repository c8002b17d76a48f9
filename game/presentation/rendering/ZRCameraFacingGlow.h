#pragma once

#include "engine/math/Math.h"
#include "engine/scene/Component.h"

class Camera;

// Turns a glow to the camera, and draws it forward so that it does not cut into what it sits on.
class ZRCameraFacingGlow final : public Component {
public:
    static void Describe(Fields<ZRCameraFacingGlow>& f);

    // Takes it out of a tree while that is batched, and puts it back.
    void StoreParentBeforeBatching(SceneObject* temporaryParent);
    void RestoreParentAfterBatching();

    void OnCreated() override;
    void OnFrame(float dt) override;

    float DistanceForward = 1;  // metres, but never more than half the way
    bool Rotate = false;
    float RotationSpeed = 0;  // degrees per second

private:
    float m_fAngle = 0;
    Vec3 m_pos;
    Ref<Camera> m_Cam;
    Ref<SceneObject> m_realParent;
};
