#include "game/presentation/audio/AudioFades.h"

#include "engine/audio/SoundSource.h"
#include "engine/core/Time.h"
#include "engine/math/Math.h"
#include "game/presentation/audio/ZRAudio.h"
#include "game/presentation/audio/ZRMusic.h"

Routine AudioFades::GlideCutoff(Ref<LowPassFilter> filter, float cutoff) {
    constexpr float kRate = 16000;  // hertz per second
    const bool down = cutoff < k_fLowPassCutOffDisabledFrequency;
    while (filter && (down ? filter->cutoff > cutoff : filter->cutoff < cutoff)) {
        filter->cutoff = Math::MoveTowards(filter->cutoff, cutoff, kRate * Time::Delta());
        co_await Wait::NextFrame();
    }
    if (filter) filter->cutoff = cutoff;
}

void AudioFades::DisableLowPassFilters() {
    if (ZRMusic* music = ZRMusic::GetInstance()) music->DisableLowPassFilter();
    if (ZRAudio* audio = ZRAudio::GetInstance()) audio->DisableLowPassFilter();
}
