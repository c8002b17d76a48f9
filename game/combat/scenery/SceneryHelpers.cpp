#include "game/combat/scenery/SceneryHelpers.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/core/Time.h"
#include "engine/data/Fields.h"
#include "game/presentation/audio/ZRAudio.h"

void ForceAnimationUpdate::Describe(Fields<ForceAnimationUpdate>& f) {
    f.Base<Component>();
    FIELD(m_Anim);
    FIELD(m_AnimName);
}

void ForceAnimationUpdate::OnFrame(float /*dt*/) {
    ClipState* state = m_Anim ? m_Anim->State(m_AnimName) : nullptr;
    if (!state) return;
    state->time += Time::UnscaledDelta();
    state->enabled = true;
    m_Anim->Sample();
    state->enabled = false;
}

void AnimAudio::Describe(Fields<AnimAudio>& f) {
    f.Base<Component>();
    OPERATION(PlayAnimAudio);
}

void AnimAudio::PlayAnimAudio(const std::string& soundID) const { ZRAudio::Play(soundID, Object().Position()); }
