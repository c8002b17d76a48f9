#pragma once

#include <memory>

#include "engine/scene/Component.h"

class AnimationClip;
class ClipPlayer;

// The animated camera rig on the walker, through which duels and cut-scenes are seen.
class PlayerCameraAnimator final : public Component {
public:
    static void Describe(Fields<PlayerCameraAnimator>& f);

    void ResetAnimations();  // puts a player without clips in m_Animation's place
    void SetFoV(float degrees) { m_FoV = degrees; }
    void ResetNodeThatShouldntReallyHaveBeenAnimated();  // the parent of m_CameraPosObj, which some clips move

    // Runs the eye along the clip, and counts the lines of sight to the fighters that scenery blocks on the way. It
    // leaves the rig out of place, and its player stopped.
    int CountBlockedLooks(const std::shared_ptr<AnimationClip>& clip, float fromTime) const;

    Ref<SceneObject> m_CameraPosObj;  // the view is along its -z
    Ref<ClipPlayer> m_Animation;
    float m_FoV = 45;  // degrees
};
