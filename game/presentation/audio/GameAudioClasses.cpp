#include "engine/data/ClassRegistry.h"
#include "game/presentation/audio/AudioBankSetup.h"
#include "game/presentation/audio/AudioListenerAssistant.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/audio/ZRAudioPlayOnEnable.h"
#include "game/presentation/audio/ZREnvAudio.h"
#include "game/presentation/audio/ZRMusic.h"

void RegisterAudioSessionLines();

void RegisterGameAudioClasses() {
    ClassRegistry::Add<AudioBankInit>();
    ClassRegistry::Add<AudioBankSetup>();
    ClassRegistry::Add<AudioListenerAssistant>();
    ClassRegistry::Add<ZRAudio>();
    ClassRegistry::Add<ZRAudioBank>();
    ClassRegistry::Add<ZRAudioPlayOnEnable>();
    ClassRegistry::Add<ZRAudioStopRoutineOnDestroy>();
    ClassRegistry::Add<ZREnvAudio>();
    ClassRegistry::Add<ZRMusic>();

    RegisterAudioSessionLines();
}
