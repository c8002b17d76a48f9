/*
 * Keeps a model moving by starting the next clip whenever the current one has ended, from idle to
 * look and from look or celebrate back to idle, while PlayAnimation can break in at any moment.
 */
#include "game/liveops/quests/QuestsNPC.h"

#include "engine/animation/ClipPlayer.h"
#include "engine/data/Fields.h"

void QuestsNPC::Describe(Fields<QuestsNPC>& f) {
    f.Base<Component>();
    FIELD(m_model).Required();
    FIELD(m_idleAnim);
    FIELD(m_lookAnim);
    FIELD(m_celebrateAnim);
}

const std::string& QuestsNPC::ClipOf(EAnimation animation) const {
    switch (animation) {
    case EAnimation::Idle: break;
    case EAnimation::Look: return m_lookAnim;
    case EAnimation::Celebrate: return m_celebrateAnim;
    }
    return m_idleAnim;
}

void QuestsNPC::PlayAnimation(EAnimation animation) {
    m_animation = animation;
    m_model->Stop();
    m_model->Play(ClipOf(animation));
}

void QuestsNPC::OnFrame(float) {
    // Relies on clips that end: an idle clip that loops would keep playing, and the look would
    // never come.
    if (m_model->IsPlaying(ClipOf(m_animation))) return;
    PlayAnimation(m_animation == EAnimation::Idle ? EAnimation::Look : EAnimation::Idle);
}
