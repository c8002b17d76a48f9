#include "game/presentation/audio/ZRAudioPlayOnEnable.h"

#include "engine/audio/SoundSource.h"
#include "engine/data/Fields.h"
#include "game/presentation/audio/AudioBankSetup.h"
#include "game/presentation/audio/ZRAudio.h"

void ZRAudioPlayOnEnable::Describe(Fields<ZRAudioPlayOnEnable>& f) {
    f.Base<Component>();
    FIELD(audioID);
    FIELD(looping);
    FIELD(volume);
    FIELD(delay);
    FIELD(playCount);
}

void ZRAudioPlayOnEnable::Reset() {
    timer = 0;
    audioPlayed = false;
}

void ZRAudioPlayOnEnable::OnEnabled() {
    if (playCount == 0 || counter < playCount) Reset();
}

void ZRAudioPlayOnEnable::OnFrame(float dt) {
    if (audioPlayed || !ZRAudio::GetInstance()) return;  // which a scene that is opened by itself gets later
    timer += dt;
    if (timer <= delay) return;

    AudioBankSetup::InitializeOn(Object());
    ZRAudio::StopLoopingSound(audioSrc);  // the last one came back with the object, and they would pile up
    SoundSource* src = ZRAudio::Play(audioID, Vec3(), volume, looping, &Object());
    audioSrc = looping ? src : nullptr;
    audioPlayed = true;
    ++counter;
}

void ZRAudioPlayOnEnable::OnDestroyed() { ZRAudio::StopLoopingSound(audioSrc); }
