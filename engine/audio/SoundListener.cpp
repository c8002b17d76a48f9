#include "engine/audio/SoundListener.h"

#include "engine/audio/Audio.h"
#include "engine/data/Fields.h"

void SoundListener::Describe(Fields<SoundListener>& f) { f.Base<Component>(); }

float SoundListener::Volume() { return Audio::Instance().m_listenerVolume; }
void SoundListener::SetVolume(float volume) { Audio::Instance().m_listenerVolume = Math::Clamp01(volume); }

void SoundListener::OnEnabled() { Audio::Instance().m_listeners.emplace_back(this); }
void SoundListener::OnDisabled() { std::erase(Audio::Instance().m_listeners, this); }
