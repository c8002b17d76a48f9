#include "engine/animation/Animator.h"

#include <cmath>
#include <utility>

#include "engine/animation/PoseMixer.h"
#include "engine/data/Fields.h"

namespace {

constexpr size_t kMostFadingStates = 8;

struct MotionShare {
    const StateGraph::Motion* motion;
    float share;
};

// The two motions between which the blend value lies; the first has the greater share.
std::array<MotionShare, 2> SharesAt(const std::vector<StateGraph::Motion>& motions, float value) {
    size_t low = 0;
    while (low + 1 < motions.size() && motions[low + 1].at <= value) ++low;
    const size_t high = std::min(low + 1, motions.size() - 1);
    const float share = Math::InverseLerp(motions[low].at, motions[high].at, value);
    std::array<MotionShare, 2> shares{{{&motions[low], 1 - share}, {&motions[high], share}}};
    if (share > 0.5f) std::swap(shares[0], shares[1]);
    return shares;
}

}  // namespace

void Animator::Describe(Fields<Animator>& f) {
    f.Base<AnimationPlayer>();
    FIELD(graph);
    FIELD(speed);
    FIELD(applyRootMotion);
    OPERATION(SetTrigger);
    OPERATION(ResetTrigger);
}

void Animator::Begin() {
    if (!graph || HasBegun()) return;
    m_run = {.graph = graph};
    for (const auto& parameter : graph->parameters) m_run.values.push_back(parameter.initial);
    m_run.layers.assign(graph->layers.size(), {.playing = {Playing()}});
}

void Animator::SetFloat(std::string_view name, float value) {
    Begin();
    if (const auto index = graph ? graph->FindParameter(name) : std::nullopt) m_run.values[*index] = value;
}

float Animator::GetFloat(std::string_view name) const {
    const auto index = graph ? graph->FindParameter(name) : std::nullopt;
    if (!index) return 0;
    return HasBegun() ? m_run.values[*index] : graph->parameters[*index].initial;
}

bool Animator::CrossFade(std::string_view state, float seconds, float normalizedTime) {
    Begin();
    for (size_t layer = 0; graph && layer < graph->layers.size(); ++layer) {
        const auto index = graph->layers[layer].FindState(state);
        if (!index) continue;
        Enter(m_run.layers[layer], *index, seconds, normalizedTime);
        return true;
    }
    return false;
}

std::string_view Animator::StateName(size_t layer) const {
    if (!graph || layer >= graph->layers.size()) return {};
    return graph->layers[layer].states[HasBegun() ? m_run.layers[layer].playing.back().state : 0].name;
}

float Animator::NormalizedTime(size_t layer) const {
    if (!graph || layer >= graph->layers.size()) return 1;
    const Playing present = HasBegun() ? m_run.layers[layer].playing.back() : Playing();
    const auto& motions = graph->layers[layer].states[present.state].motions;
    return motions.size() == 1 && !motions[0].clip ? 1 : present.time;
}

bool Animator::IsInTransition(size_t layer) const {
    return HasBegun() && layer < m_run.layers.size() && m_run.layers[layer].playing.size() > 1;
}

void Animator::Advance(float seconds) {
    if (!graph) return;
    Begin();
    PoseMixer& mixer = Mixer();
    mixer.Include(m_run.graph);

    RootMotion motion;
    for (size_t index = 0; index < m_run.layers.size(); ++index) {
        const StateGraph::Layer& layer = graph->layers[index];
        LayerRun& run = m_run.layers[index];
        TakeTransition(layer, run);
        Fade(run, std::abs(seconds * speed));
        for (Playing& playing : run.playing)
            PlayState(layer.states[playing.state], playing, &playing == &run.playing.back(), seconds * speed, motion);
        mixer.EndLayer(layer.additive ? PoseMixer::Blend::Add : PoseMixer::Blend::Replace);
    }
    mixer.ReadParameters([&](std::string_view name, float value) { SetFloat(name, value); });
    Carry(motion);
    mixer.Write(PoseMixer::Unnamed::Rest);
    SendEvents();
}

void Animator::Enter(LayerRun& run, size_t state, float fade, float normalizedTime) {
    if (fade <= 0) run.playing.clear();
    if (run.playing.size() >= kMostFadingStates) {
        run.playing[1].weight += run.playing[0].weight;
        run.playing.erase(run.playing.begin());
    }
    run.playing.push_back({.state = state, .time = normalizedTime, .weight = run.playing.empty() ? 1.f : 0.f});
    run.fadeLeft = fade;
}

void Animator::TakeTransition(const StateGraph::Layer& layer, LayerRun& run) {
    const Playing present = run.playing.back();
    for (const auto* ways : {&layer.fromAnyState, &layer.states[present.state].transitions}) {
        for (const StateGraph::Transition& way : *ways) {
            if (ways == &layer.fromAnyState && way.to == present.state && !way.again) continue;
            if (!IsOpen(way, present)) continue;
            for (const auto& condition : way.conditions)
                if (graph->parameters[condition.parameter].isTrigger) m_run.values[condition.parameter] = 0;
            return Enter(run, way.to, way.fade, 0);
        }
    }
}

bool Animator::IsOpen(const StateGraph::Transition& transition, const Playing& from) const {
    for (const auto& condition : transition.conditions)
        if (!condition.HoldsFor(m_run.values[condition.parameter])) return false;
    return !transition.after || from.time >= *transition.after;
}

void Animator::Fade(LayerRun& run, float seconds) {
    if (run.playing.size() == 1) return;
    const float kept = seconds < run.fadeLeft ? 1 - seconds / run.fadeLeft : 0;
    run.fadeLeft -= seconds;
    for (Playing& playing : run.playing) playing.weight *= kept;
    run.playing.back().weight += 1 - kept;
    if (kept == 0) run.playing.erase(run.playing.begin(), run.playing.end() - 1);
}

void Animator::PlayState(const StateGraph::State& state, Playing& playing, bool present, float seconds,
                         RootMotion& motion) {
    const auto shares = SharesAt(state.motions, state.blendBy ? m_run.values[*state.blendBy] : 0);
    // Blended clips keep in step, so that both put the same foot down at the same moment.
    float length = 0;
    for (const auto& [blended, share] : shares) length += blended->clip ? blended->clip->length * share : 0;
    const float rate = std::abs(state.speed) * (state.speedBy ? m_run.values[*state.speedBy] : 1);
    const float from = WithoutOldRounds(playing.time, 1);
    playing.time = length > 0 ? from + seconds * rate / length : 1;

    for (const auto& [blended, share] : shares) {
        const auto& clip = blended->clip;
        if (!clip || share <= 0) continue;
        // A state of negative speed plays its clip from the end, while its normalised time still counts up.
        const auto clipTime = [&](float time) { return (state.speed < 0 ? 1 - time : time) * clip->length; };
        const float begin = clipTime(from), end = clipTime(playing.time), weight = playing.weight * share;

        Mixer().Mix(clip, clip->TimeInClip(end, clip->wrap), weight);
        const RootMotion carried = clip->MotionBetween(begin, end);
        motion.travel += carried.travel * weight;
        motion.yaw += carried.yaw * weight;
        if (present && blended == shares[0].motion && playing.time != from)
            QueueEvents(clip, begin, end, clip->wrap, !std::exchange(playing.moved, true));
    }
}

void Animator::Carry(const RootMotion& motion) {
    if (!applyRootMotion) return;
    SceneObject& object = Object();
    if (motion.travel != Vec3()) object.Move(Math::TransformVector(object.LocalToWorld(), motion.travel));
    if (motion.yaw != 0) object.Turn(Math::AngleAxis(motion.yaw, Math::kUp));
}

void Animator::OnDisabled() {
    if (!Object().IsActiveInHierarchy()) m_run = {};
}
