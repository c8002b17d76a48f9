#include "engine/animation/ClipPlayer.h"

#include <algorithm>
#include <utility>

#include "engine/animation/PoseMixer.h"
#include "engine/data/Fields.h"

namespace {

bool IsAtItsEnd(const ClipState& state) {
    if (state.wrap == WrapMode::Loop || state.wrap == WrapMode::PingPong) return false;
    return state.speed < 0 ? state.time <= 0 : state.speed > 0 && state.time >= state.Length();
}

float StartTime(const ClipState& state) { return state.speed < 0 ? state.Length() : 0; }

}  // namespace

void ClipPlayer::Describe(Fields<ClipPlayer>& f) {
    f.Base<AnimationPlayer>();
    FIELD(clip);
    FIELD(clips);
    FIELD(playAutomatically);
    OPERATION(Play);
    OPERATION(Restart);
    f.Operation("Stop", static_cast<void (ClipPlayer::*)()>(&ClipPlayer::Stop));
}

bool ClipPlayer::Play(std::string_view name) {
    ClipState* played = State(name);
    if (!played) return false;
    for (ClipState& state : m_states)
        if (&state != played) Stop(state.name);
    Start(*played);
    played->weight = 1;
    return true;
}

bool ClipPlayer::Restart(std::string_view name) {
    Stop(name);
    ClipState* state = State(name);
    if (state) state->time = StartTime(*state);
    return Play(name);
}

void ClipPlayer::Start(ClipState& state) {
    if (IsAtItsEnd(state) && (!state.enabled || state.wrap == WrapMode::Once)) {
        state.time = StartTime(state);
        state.m_moved = false;
    }
    state.enabled = true;
}

void ClipPlayer::Stop() {
    for (const ClipState& state : m_states) Stop(state.name);
}

void ClipPlayer::Stop(std::string_view name) {
    ClipState* state = State(name);
    if (!state) return;
    state->enabled = state->m_moved = false;
    state->time = 0;
}

bool ClipPlayer::IsPlaying() const { return std::ranges::any_of(m_states, &ClipState::enabled); }

bool ClipPlayer::IsPlaying(std::string_view name) const {
    if (name.empty() && clip) name = clip->AssetName();
    return std::ranges::any_of(m_states, [&](const ClipState& state) { return state.enabled && state.name == name; });
}

ClipState& ClipPlayer::AddClip(std::shared_ptr<const AnimationClip> added, std::string_view name) {
    assert(added);
    ClipState fresh;
    fresh.name = name.empty() ? added->AssetName() : name;
    fresh.wrap = added->wrap;
    fresh.clip = std::move(added);
    const auto known = std::ranges::find(States(), fresh.name, &ClipState::name);
    return (known != m_states.end() ? *known : m_states.emplace_back()) = std::move(fresh);
}

ClipState* ClipPlayer::State(std::string_view name) {
    if (name.empty() && clip) name = clip->AssetName();
    const auto state = std::ranges::find(States(), name, &ClipState::name);
    if (state != m_states.end()) return &*state;
    return clip && name == clip->AssetName() ? &AddClip(clip) : nullptr;  // code has set another default clip
}

std::deque<ClipState>& ClipPlayer::States() {
    // Not in a step of ours: others ask in their own created step, and ask hidden players and templates.
    if (!std::exchange(m_hasAuthoredStates, true)) {
        if (clip) AddClip(clip);
        for (const auto& further : clips)
            if (further) AddClip(further);
    }
    return m_states;
}

void ClipPlayer::Sample() {
    PoseMixer& mixer = Mixer();
    for (const ClipState& state : m_states)
        if (state.enabled) mixer.Mix(state.clip, state.clip->TimeInClip(state.time, state.wrap), state.weight);
    mixer.EndLayer();
    mixer.Write(PoseMixer::Unnamed::Leave);
}

void ClipPlayer::Advance(float seconds) {
    if (!IsPlaying()) return;
    for (ClipState& state : m_states)
        if (state.enabled) Move(state, seconds);
    Sample();
    for (ClipState& state : m_states)
        if (state.enabled && state.wrap == WrapMode::Once && IsAtItsEnd(state)) state.enabled = state.m_moved = false;
    SendEvents();
}

void ClipPlayer::Move(ClipState& state, float seconds) {
    const float from = WithoutOldRounds(state.time, state.Length());
    state.time = from + seconds * state.speed;
    if (state.time == from) return;
    QueueEvents(state.clip, from, state.time, state.wrap, !std::exchange(state.m_moved, true));
    if (state.wrap == WrapMode::Once) state.time = Math::Clamp(state.time, 0.f, state.Length());
}

void ClipPlayer::OnEnabled() {
    AnimationPlayer::OnEnabled();
    if (playAutomatically && !IsPlaying()) Play();
}

void ClipPlayer::OnDisabled() {
    if (!Object().IsActiveInHierarchy()) Stop();
}
