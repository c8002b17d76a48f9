#include "engine/animation/AnimationPlayer.h"

#include <utility>

#include "engine/animation/PoseMixer.h"
#include "engine/core/PerRun.h"
#include "engine/core/Recycled.h"
#include "engine/core/Time.h"
#include "engine/data/Fields.h"

namespace {

struct RunningPlayers {
    std::vector<Ref<AnimationPlayer>> list;
};

}  // namespace

void AnimationPlayer::Describe(Fields<AnimationPlayer>& f) {
    f.Base<Component>();
    FIELD(unscaledTime);
}

AnimationPlayer::AnimationPlayer() = default;
AnimationPlayer::~AnimationPlayer() = default;

void AnimationPlayer::StepAll() {
    auto& players = PerRun<RunningPlayers>().list;
    // By index: an event may show further players, which then get their first pose in this same frame.
    for (size_t i = 0; i < players.size(); ++i) {
        AnimationPlayer* player = players[i];
        if (player && player->IsRunning())
            player->Animate(player->unscaledTime ? Time::UnscaledDelta() : Time::Delta());
    }
    std::erase_if(players, [](AnimationPlayer* player) {
        if (player) player->m_inStepList = player->IsRunning();
        return !player || !player->m_inStepList;
    });
}

void AnimationPlayer::Rebind() { Mixer().Rebind(); }

void AnimationPlayer::OnEnabled() {
    if (!std::exchange(m_inStepList, true)) PerRun<RunningPlayers>().list.emplace_back(this);
}

PoseMixer& AnimationPlayer::Mixer() {
    if (!m_mixer) m_mixer = std::make_unique<PoseMixer>(Object());
    return *m_mixer;
}

void AnimationPlayer::QueueEvents(const std::shared_ptr<const AnimationClip>& clip, float from, float to, WrapMode wrap,
                                  bool starting) {
    for (const ClipEvent* event : clip->EventsBetween(from, to, wrap, starting)) m_dueEvents.emplace_back(clip, event);
}

void AnimationPlayer::SendEvents() {
    // A copy, since a receiver may queue more.
    const RecycledVector<std::shared_ptr<const ClipEvent>> due(m_dueEvents.begin(), m_dueEvents.end());
    m_dueEvents.clear();
    for (const auto& event : due) {
        if (!IsAlive()) return;
        if (SceneObject* receiver = FindAnimated(Object(), event->path))
            receiver->Send(event->operation, event->arguments);
    }
}
