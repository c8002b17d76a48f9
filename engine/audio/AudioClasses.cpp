#include "engine/assets/Assets.h"
#include "engine/assets/ReadAhead.h"
#include "engine/audio/SoundClip.h"
#include "engine/audio/SoundListener.h"
#include "engine/audio/SoundSource.h"
#include "engine/data/ClassRegistry.h"

void RegisterAudioClasses() {
    ClassRegistry::Add<SoundSource>();
    ClassRegistry::Add<SoundListener>();
    ClassRegistry::Add<LowPassFilter>();
    Assets::AddLoader<SoundClip>(".wav", &SoundClip::LoadWav);
    Assets::AddLoader<SoundClip>(".ogg", &SoundClip::LoadOgg);
    for (const char* extension : {".wav", ".ogg"}) ReadAhead::Allow<SoundClip>(extension);
}
