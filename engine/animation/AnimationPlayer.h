#pragma once

#include <memory>
#include <vector>

#include "engine/animation/AnimationClip.h"
#include "engine/scene/Component.h"

class PoseMixer;

// What ClipPlayer and Animator share: their turn in the frame, after routines and before the late steps, and the joints
// that they move. A clip finds its objects at or below the player's own.
class AnimationPlayer : public Component {
public:
    static void Describe(Fields<AnimationPlayer>& f);
    ~AnimationPlayer() override;

    static void StepAll();

    // Looks for the clips' objects anew, after parts of the figure were swapped.
    void Rebind();

    void OnEnabled() override;

    bool unscaledTime = false;  // goes on while the game stands still

protected:
    AnimationPlayer();

    virtual void Animate(float dt) = 0;
    PoseMixer& Mixer();

    // A loop's time counts on beyond its length. Whole rounds are taken off before a float counts them unevenly, and
    // after days not at all.
    static float WithoutOldRounds(float time, float length) {
        return time > 1024 * length ? time - 512 * length : time;
    }

    // Events wait until the pose is whole, since their receivers may do anything to this player.
    void QueueEvents(const std::shared_ptr<const AnimationClip>& clip, float from, float to, WrapMode wrap,
                     bool starting);
    void SendEvents();

private:
    std::unique_ptr<PoseMixer> m_mixer;
    std::vector<std::shared_ptr<const ClipEvent>> m_dueEvents;
    bool m_inStepList = false;
};
