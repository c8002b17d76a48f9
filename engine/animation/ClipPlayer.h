#pragma once

#include <deque>
#include <string>
#include <string_view>

#include "engine/animation/AnimationPlayer.h"

// Where one clip of a ClipPlayer stands. Code may write all of it; a written time is a jump, which sends no events.
struct ClipState {
    std::string name;
    std::shared_ptr<const AnimationClip> clip;
    bool enabled = false;
    float time = 0;   // seconds; a loop's runs on beyond the length
    float speed = 1;  // below 0 it runs backwards
    float weight = 1;
    WrapMode wrap = WrapMode::Once;

    float Length() const { return clip->length; }
    float NormalizedTime() const { return Length() > 0 ? time / Length() : 1; }
    void SetNormalizedTime(float fraction) { time = fraction * Length(); }

private:
    friend class ClipPlayer;
    bool m_moved = false;  // since it was started
};

// Plays clips by name: panels, doors, camera moves, and duels that are sampled by hand. Only what the enabled clips
// name is written. A clip that it lacks counts as finished at once.
class ClipPlayer final : public AnimationPlayer {
public:
    static void Describe(Fields<ClipPlayer>& f);

    // Stops the other clips. One that is playing goes on, one that had finished starts again, and one with a speed
    // below 0 starts from its end. False when there is no such clip. An empty name means the default clip, here and
    // below.
    bool Play(std::string_view name = {});
    bool Restart(std::string_view name = {});  // from its start in any case
    void Stop();                               // rewinds, and leaves the pose as it is
    void Stop(std::string_view name);
    bool IsPlaying() const;
    bool IsPlaying(std::string_view name) const;

    // Under the clip's own name unless another is given; it replaces a clip of that name. States keep their address.
    ClipState& AddClip(std::shared_ptr<const AnimationClip> added, std::string_view name = {});
    ClipState* State(std::string_view name = {});
    std::deque<ClipState>& States();

    void Sample();  // writes the pose of the enabled states now; works while hidden or switched off, too
    // As a frame of that length would: times, pose, events, and the end of clips that play once.
    void Advance(float seconds);

    void OnEnabled() override;
    void OnDisabled() override;

    std::shared_ptr<AnimationClip> clip;                // the default one
    std::vector<std::shared_ptr<AnimationClip>> clips;  // further ones
    bool playAutomatically = true;                      // the default clip, whenever this is shown

private:
    void Animate(float dt) override { Advance(dt); }
    void Start(ClipState& state);
    void Move(ClipState& state, float seconds);

    std::deque<ClipState> m_states;
    bool m_hasAuthoredStates = false;
};
