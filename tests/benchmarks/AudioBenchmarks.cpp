/*
 * Times one second of sound, cut into 60 updates, for 64 looping sources whose low-pass cutoff
 * changes before every update. The sources are built once, before the timed loop, so their loading
 * and start are not measured. The two registrations differ in whether a recording was started
 * beforehand.
 */
#include <benchmark/benchmark.h>

#include "engine/assets/Assets.h"
#include "engine/audio/Audio.h"
#include "engine/audio/SoundClip.h"
#include "engine/audio/SoundSource.h"
#include "engine/scene/SceneObject.h"
#include "tests/support/TestWorld.h"

namespace {

// One second of 64 placed sounds, one of them streamed, each with a filter that never rests. 50 ms are 5 % of a core.
void OneSecondOf64FilteredSounds(benchmark::State& state, bool mixed) {
    TestWorld world;
    std::vector<LowPassFilter*> filters;
    for (float i = 0; i < 64; ++i) {
        SceneObject& object = SceneObject::Create("Sound");
        object.SetPosition({i - 32, 0, 20});
        SoundSource& source = object.Add<SoundSource>();
        source.SetClip(Assets::Load<SoundClip>(i == 0 ? "music/March" : "sample/EngineLoop"));
        source.loop = true;
        source.spatialBlend = 1;
        // Pitches run from 0.8 to 0.8 + 63 / 160, about 1.19, so no two sources step through their
        // clip at the same rate.
        source.pitch = 0.8f + i / 160;
        source.Play();
        filters.push_back(&object.Add<LowPassFilter>());
    }
    if (mixed) Audio::Instance().StartRecording();

    for (auto _ : state) {
        for (float frame = 0; frame < 60; ++frame) {
            // Climbs from 1100 in frame 0 to 1100 + 300 * 59 = 18800 in the last one, then drops
            // back when the next round starts.
            for (LowPassFilter* filter : filters) filter->cutoff = 1100 + 300 * frame;
            Audio::Instance().Update(Engine::kFrameSeconds);
        }
        benchmark::DoNotOptimize(Audio::Instance().TakeRecording());
    }
}
BENCHMARK_CAPTURE(OneSecondOf64FilteredSounds, Mixed, true)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(OneSecondOf64FilteredSounds, WithoutADevice, false)->Unit(benchmark::kMillisecond);

}  // namespace
