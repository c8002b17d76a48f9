#pragma once

#include <mutex>
#include <optional>
#include <span>
#include <vector>

#include "engine/app/EngineOptions.h"
#include "engine/audio/Mixer.h"
#include "engine/core/Ref.h"
#include "engine/core/Service.h"
#include "engine/math/Math.h"

class SoundListener;
class SoundSource;

// Tells the mixer, once a frame, what the scene's sources want. A sound card pulls the mix on a thread of its own;
// without one the frames move the sounds on, and nothing is mixed unless it is being recorded.
class Audio : public Service<Audio> {
public:
    explicit Audio(EngineOptions::Sound sound);
    ~Audio();

    void Update(float unscaledSeconds);
    void SetSuspended(bool suspended);  // while the application is in the background

    bool HasDevice() const { return m_device != 0; }
    std::vector<SoundSource*> PlayingSources() const;

    // Without a device: keeps what each frame would have sounded like, left and right by turns at kMixRate.
    void StartRecording() { m_recording.emplace(); }
    std::vector<float> TakeRecording();  // since the last call; it goes on recording

private:
    friend class SoundSource;
    friend class SoundListener;

    struct Playing {
        Ref<SoundSource> source;
        Voice* voice = nullptr;
        std::optional<float> distance;  // from the listener, in the last frame
        float approach = 0;             // metres per second, smoothed
    };

    void OpenDevice(const char* driver);  // null: the first that works
    void KeepDevice(float seconds);
    void CloseDevice();
    void FillBuffer(std::span<float> samples);
    void Steer(Playing& playing, float seconds);
    Voice::Settings SettingsOf(Playing& playing, float seconds) const;
    Vec3 HeardAt(const SoundSource& source) const;
    void AdvanceWithoutDevice(float seconds);
    static bool ReadBack(Playing& playing);

    std::mutex m_mixerLock;
    Mixer m_mixer;
    uint32_t m_device = 0;
    const bool m_wantsDevice;
    float m_untilNextTry = 0;  // seconds, while there is no device
    bool m_suspended = false;
    float m_deviceGain = 0;  // at the end of the device's last buffer
    double m_framesDue = 0;
    std::optional<std::vector<float>> m_recording;
    std::vector<Playing> m_playing;
    std::vector<Ref<SoundListener>> m_listeners;
    float m_listenerVolume = 1;
};
