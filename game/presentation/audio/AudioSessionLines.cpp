#include <algorithm>
#include "engine/audio/Audio.h"
#include "engine/audio/SoundListener.h"
#include "engine/audio/SoundSource.h"
#include "engine/session/SessionTable.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/audio/ZRMusic.h"

namespace {

Finding IsMusicHeard(Session&, const SessionArguments& arguments) {
    const ZRMusic* music = ZRMusic::GetInstance();
    if (!music || !music->IsMusicPlaying()) return {false, "no music is playing"};
    if (music->GetCurrentVolume() <= 0) return {false, "the music is turned down"};
    return {music->GetCurrentClipMusicID() == arguments.Text(0), "the track is " + music->GetCurrentClipMusicID()};
}

Finding IsEffectHeard(Session&, const SessionArguments& arguments) {
    const ZRAudio* audio = ZRAudio::GetInstance();
    if (!audio) return {false, "there is no ZRAudio"};
    const auto effect = audio->GetLoadedSounds().find(arguments.Text(0));
    if (effect == audio->GetLoadedSounds().end()) return {false, "no loaded bank has that effect"};

    const auto playsIt = [&](const SoundSource* src) {
        const bool audible = !src->mute && (src->ignoreListenerVolume || SoundListener::Volume() > 0);
        return audible && std::ranges::count(effect->second->Sounds, src->Clip()) > 0;
    };
    const bool isHeard = std::ranges::any_of(Audio::Instance().PlayingSources(), playsIt);
    return {isHeard, isHeard ? "it is heard" : "it is silent"};
}

}  // namespace

void RegisterAudioSessionLines() {
    SessionTable::AddCheck("music TRACK", IsMusicHeard);
    SessionTable::AddCheck("sound EFFECT", IsEffectHeard);
}
