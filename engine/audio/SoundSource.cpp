#include "engine/audio/SoundSource.h"

#include <utility>

#include "engine/audio/Audio.h"
#include "engine/audio/SoundClip.h"
#include "engine/data/Fields.h"
#include "engine/scene/SceneObject.h"

void SoundSource::Describe(Fields<SoundSource>& f) {
    f.Base<Component>();
    f.Field("clip", &SoundSource::m_clip);
    FIELD(volume);
    FIELD(pitch);
    FIELD(loop);
    FIELD(mute);
    FIELD(playOnEnable);
    FIELD(spatialBlend);
    FIELD(minDistance);
    FIELD(maxDistance);
    FIELD(dopplerLevel);
    FIELD(bypassEffects);
    FIELD(ignoreListenerVolume);
    OPERATION(Play);
    OPERATION(Stop);
    OPERATION(Pause);
    OPERATION(Resume);
}

void SoundSource::OnEnabled() {
    if (playOnEnable) Play();
}

void SoundSource::SetClip(std::shared_ptr<SoundClip> clip) {
    Stop();
    m_clip = std::move(clip);
}

void SoundSource::Play() {
    if (!m_clip || !IsEnabled() || !Object().IsActiveInHierarchy()) return;
    if (IsPlaying() && !m_needsNewVoice) m_clipTime = 0;
    m_needsNewVoice |= !IsPaused();
    m_state = State::Playing;
    if (!std::exchange(m_known, true)) Audio::Instance().m_playing.push_back({this});
}

void SoundSource::Stop() {
    m_state = State::Stopped;
    m_clipTime = 0;
}

void SoundSource::Pause() {
    if (IsPlaying()) m_state = State::Paused;
}

void SoundSource::Resume() {
    if (IsPaused()) Play();
}

void SoundSource::SetClipTime(float seconds) {
    m_clipTime = m_clip && seconds > 0 ? std::min(seconds, m_clip->Length()) : 0;
    m_needsNewVoice = true;
}

void LowPassFilter::Describe(Fields<LowPassFilter>& f) {
    f.Base<Component>();
    FIELD(cutoff);
}
