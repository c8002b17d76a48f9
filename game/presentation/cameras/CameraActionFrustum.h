#pragma once

#include <vector>

#include "engine/math/Math.h"

class AttackableObject;

// Finds the direction in which a camera has the hostiles and the walker in the middle of its view.
class CameraActionFrustum {
public:
    void Process(Vec3 vCamPos);

    Vec3 GetTargetDir() const { return m_vTargetDir; }
    int GetNumActiveHostiles() const { return m_iNumActiveHostiles; }

private:
    std::vector<AttackableObject*> m_Objs;  // kept for its memory; empty between steps
    Vec3 m_vTargetDir = Math::kForward;
    int m_iNumActiveHostiles = 0;
};
