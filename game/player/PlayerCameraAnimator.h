#pragma once

#include "engine/scene/Component.h"

// The animated camera rig on the walker, through which duels and cut-scenes are seen.
class PlayerCameraAnimator final : public Component {
public:
    static void Describe(Fields<PlayerCameraAnimator>& f);

    Ref<SceneObject> m_CameraPosObj;  // the view is along its -z
    float m_FoV = 56;                 // degrees
};
