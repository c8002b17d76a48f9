#pragma once

#include <string_view>

#include "engine/animation/AnimationPlayer.h"
#include "engine/animation/StateGraph.h"

// Moves a figure by a StateGraph: code sets parameters, the graph picks and blends the clips, and the clips carry the
// object along. Every joint that any of its clips names is written in every frame, so a late step may add to the pose.
// When its object is hidden it forgets states and parameters; when it is only switched off it keeps them.
class Animator final : public AnimationPlayer {
public:
    static void Describe(Fields<Animator>& f);

    // A parameter that the graph lacks is passed over, and reads as 0. A trigger stays set until a transition uses it.
    void SetFloat(std::string_view name, float value);
    void SetBool(std::string_view name, bool value) { SetFloat(name, value ? 1 : 0); }
    void SetTrigger(std::string_view name) { SetBool(name, true); }
    void ResetTrigger(std::string_view name) { SetBool(name, false); }
    float GetFloat(std::string_view name) const;  // also one that the clips drive
    bool GetBool(std::string_view name) const { return GetFloat(name) != 0; }

    // To a state of whichever layer has it. False when none has.
    bool Play(std::string_view state) { return CrossFade(state, 0); }
    bool CrossFade(std::string_view state, float seconds, float normalizedTime = 0);

    // During a transition these speak of the state that it leads to.
    std::string_view StateName(size_t layer = 0) const;
    // 1 when the state has run once, and counting on. A state without a clip, or a missing graph, is at 1 at once.
    float NormalizedTime(size_t layer = 0) const;
    bool IsInTransition(size_t layer = 0) const;

    void Advance(float seconds);  // as a frame of that length would

    void OnDisabled() override;

    std::shared_ptr<StateGraph> graph;
    float speed = 1;
    bool applyRootMotion = true;

private:
    struct Playing {
        size_t state = 0;
        float time = 0;  // normalised
        float weight = 1;
        bool moved = false;
    };
    struct LayerRun {
        std::vector<Playing> playing;  // the last is the present state, the others fade out
        float fadeLeft = 0;            // seconds
    };
    struct Run {
        std::shared_ptr<const StateGraph> graph;
        std::vector<float> values;
        std::vector<LayerRun> layers;
    };

    void Animate(float dt) override { Advance(dt); }
    void Begin();
    bool HasBegun() const { return graph && m_run.graph == graph; }
    void Enter(LayerRun& run, size_t state, float fade, float normalizedTime);
    void TakeTransition(const StateGraph::Layer& layer, LayerRun& run);
    bool IsOpen(const StateGraph::Transition& transition, const Playing& from) const;
    void Fade(LayerRun& run, float seconds);
    void PlayState(const StateGraph::State& state, Playing& playing, bool present, float seconds, RootMotion& motion);
    void Carry(const RootMotion& motion);

    Run m_run;
};
