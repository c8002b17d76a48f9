#include "engine/audio/Audio.h"

#include <SDL.h>
#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <string_view>
#include <utility>

#include "engine/audio/SoundClip.h"
#include "engine/audio/SoundListener.h"
#include "engine/audio/SoundSource.h"
#include "engine/core/Log.h"
#include "engine/scene/SceneObject.h"

namespace {

constexpr int kDeviceBuffer = 512;           // frames: 11 ms
constexpr float kTryGap = 3;                 // seconds between two looks for a sound server
constexpr float kWidestPan = 0.85f;          // the far ear still hears a little
constexpr float kHeadRadius = 2;             // metres within which a sound moves to the middle
constexpr float kSpeedOfSound = 343;         // metres per second
constexpr float kFastestMover = 170;         // metres per second; anything faster was put there, or the camera has cut
constexpr float kApproachSmoothing = 0.08f;  // seconds

}  // namespace

Audio::Audio(EngineOptions::Sound sound) : m_wantsDevice(sound == EngineOptions::Sound::Device) {
    constexpr size_t kSoundsInAHardFight = 256;
    m_playing.reserve(kSoundsInAHardFight);
    if (!m_wantsDevice) return;
    OpenDevice(nullptr);
    if (!HasDevice()) Log::Warning(fmt::format("No sound device, so the game is silent: {}", SDL_GetError()));
}

Audio::~Audio() { CloseDevice(); }

// Where the processor draws the picture too, the next buffer may come late, and what lies ready has to last until then.
// PulseAudio, for which PipeWire answers too, is asked to keep four. The others keep two at most, so theirs are longer.
void Audio::OpenDevice(const char* driver) {
    constexpr const char* kFourBuffers = "43";  // milliseconds
    setenv("PULSE_LATENCY_MSEC", kFourBuffers, false);
    if (SDL_AudioInit(driver) != 0) return;
    const bool keepsFour = SDL_GetCurrentAudioDriver() == std::string_view("pulseaudio");
    SDL_AudioSpec wanted{.freq = kMixRate, .format = AUDIO_F32SYS, .channels = 2};
    wanted.samples = keepsFour ? kDeviceBuffer : 2 * kDeviceBuffer;
    wanted.userdata = this;
    wanted.callback = [](void* audio, Uint8* bytes, int count) {
        static_cast<Audio*>(audio)->FillBuffer({reinterpret_cast<float*>(bytes), count / sizeof(float)});
    };

    m_deviceGain = 0;
    m_device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    if (HasDevice()) return SDL_PauseAudioDevice(m_device, false);
    SDL_AudioQuit();
}

void Audio::CloseDevice() {
    if (!HasDevice()) return;
    SDL_CloseAudioDevice(std::exchange(m_device, 0));
    SDL_AudioQuit();
}

// The sound server may be restarted, or come up after the game. It is asked for by name: looking for whatever there is
// would fill the terminal with the complaints of the others.
void Audio::KeepDevice(float seconds) {
    if (HasDevice() && SDL_GetAudioDeviceStatus(m_device) == SDL_AUDIO_STOPPED) {
        Log::Warning("The sound device was lost");
        const char* driver = SDL_GetCurrentAudioDriver();
        CloseDevice();
        OpenDevice(driver);  // it may have another
    }
    if (HasDevice() || (m_untilNextTry -= seconds) > 0) return;
    m_untilNextTry = kTryGap;
    OpenDevice("pulseaudio");
}

// On the device's own thread. In the background the sounds stand still. The buffer before fades them out and the one
// after fades them in, since a wave that is cut in mid-swing clicks.
void Audio::FillBuffer(std::span<float> samples) {
    const std::lock_guard lock(m_mixerLock);
    const float from = std::exchange(m_deviceGain, m_suspended ? 0.f : 1.f);
    if (from == 0 && m_deviceGain == 0) {
        m_mixer.Skip(0);  // or those that have been stopped meanwhile would fade out on the way back
        std::ranges::fill(samples, 0.f);
        return;
    }
    m_mixer.Mix(samples);
    if (from == m_deviceGain) return;
    for (size_t i = 0; i < samples.size(); ++i) {
        const float gain = Math::Lerp(from, m_deviceGain, static_cast<float>(i) / static_cast<float>(samples.size()));
        samples[i] *= gain * gain;  // the mixer's first sounds come a little later, and must not find it half open
    }
}

void Audio::SetSuspended(bool suspended) {
    const std::lock_guard lock(m_mixerLock);
    m_suspended = suspended;
}

std::vector<SoundSource*> Audio::PlayingSources() const {
    std::vector<SoundSource*> sources;
    for (const Playing& playing : m_playing)
        if (playing.source && playing.source->IsPlaying()) sources.push_back(playing.source);
    return sources;
}

std::vector<float> Audio::TakeRecording() {
    return m_recording ? std::exchange(*m_recording, {}) : std::vector<float>();
}

void Audio::Update(float unscaledSeconds) {
    if (m_wantsDevice) KeepDevice(unscaledSeconds);

    const std::lock_guard lock(m_mixerLock);
    for (Playing& playing : m_playing) Steer(playing, unscaledSeconds);
    if (!HasDevice() && !m_suspended) AdvanceWithoutDevice(unscaledSeconds);
    std::erase_if(m_playing, [](Playing& playing) { return !ReadBack(playing); });
    m_mixer.DropFinished();
}

// Stopping, pausing and jumping all let the old voice fade out by itself.
void Audio::Steer(Playing& playing, float seconds) {
    SoundSource* source = playing.source;
    const bool wanted = source && source->IsPlaying();
    if (playing.voice && (!wanted || source->m_needsNewVoice)) {
        playing.voice->Release();
        playing = {source};
    }
    if (!wanted) return;

    const Voice::Settings settings = SettingsOf(playing, seconds);
    if (playing.voice) return playing.voice->Set(settings);
    playing.voice = &m_mixer.Start(source->m_clip, source->m_clipTime, settings);
    source->m_needsNewVoice = false;
}

Vec3 Audio::HeardAt(const SoundSource& source) const {
    const Vec3 position = source.Object().Position();
    if (m_listeners.empty() || !m_listeners.back()) return position;
    const SceneObject& ears = m_listeners.back()->Object();
    return ears.DirectionToLocal(position - ears.Position());
}

Voice::Settings Audio::SettingsOf(Playing& playing, float seconds) const {
    const SoundSource& source = *playing.source;
    Voice::Settings settings{.pitch = source.pitch, .loop = source.loop};
    const LowPassFilter* filter = source.bypassEffects ? nullptr : source.Object().Get<LowPassFilter>();
    if (filter && filter->IsEnabled()) settings.cutoff = filter->cutoff;

    float gain = source.mute ? 0 : Math::Clamp01(source.volume) * (source.ignoreListenerVolume ? 1 : m_listenerVolume);
    float pan = 0;
    if (const float blend = Math::Clamp01(source.spatialBlend); blend > 0) {
        const Vec3 place = HeardAt(source);
        const float distance = glm::length(place);
        const float counted = std::min(distance, source.maxDistance);
        if (counted > source.minDistance) gain *= Math::Lerp(1.f, source.minDistance / counted, blend);
        pan = blend * kWidestPan * place.x / std::max(distance, kHeadRadius);

        if (playing.distance && seconds > 0) {
            const float approach = (*playing.distance - distance) / seconds;
            if (std::abs(approach) < kFastestMover)
                playing.approach = Math::Lerp(playing.approach, approach, seconds / kApproachSmoothing);
        }
        playing.distance = distance;
        const float heardApproach = std::min(playing.approach * source.dopplerLevel * blend, kFastestMover);
        settings.pitch *= kSpeedOfSound / (kSpeedOfSound - heardApproach);
    }
    settings.gains = {gain * std::sqrt(1 - pan), gain * std::sqrt(1 + pan)};
    return settings;
}

void Audio::AdvanceWithoutDevice(float seconds) {
    m_framesDue += static_cast<double>(seconds) * kMixRate;
    const int frames = Math::FloorToInt(static_cast<float>(m_framesDue));
    if (frames <= 0) return;
    m_framesDue -= frames;
    if (!m_recording) return m_mixer.Skip(frames);

    const size_t samples = 2 * static_cast<size_t>(frames);
    m_recording->resize(m_recording->size() + samples);
    m_mixer.Mix(std::span(*m_recording).last(samples));
}

// Says whether the source is still playing.
bool Audio::ReadBack(Playing& playing) {
    SoundSource* source = playing.source;
    if (playing.voice && !playing.voice->HasEnded()) {
        source->m_clipTime = playing.voice->ClipTime();
        return true;
    }
    if (playing.voice) {
        playing.voice->Release();
        source->Stop();
    }
    if (source) source->m_known = false;
    return false;
}
