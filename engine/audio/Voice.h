#pragma once

#include <array>
#include <memory>
#include <optional>

#include "engine/audio/SoundClip.h"

inline constexpr int kMixRate = 48000;                         // frames per second
inline constexpr int kMixBlock = 64;                           // frames that are mixed with one step of every glide
using MixBlock = std::array<std::array<float, kMixBlock>, 2>;  // left, right

// One playing of a clip: resampled, filtered, and added to the mix. It glides to new settings, so they never click.
class Voice {
public:
    struct Settings {
        std::array<float, 2> gains{};  // left, right
        float pitch = 1;
        float cutoff = 22000;  // hertz
        bool loop = false;
    };

    Voice(std::shared_ptr<const SoundClip> clip, double clipTime, const Settings& settings);

    void Set(const Settings& settings);
    void Release();  // fades out within a few milliseconds, and ends

    bool HasEnded() const;
    bool IsReleased() const { return m_released; }
    double ClipTime() const;  // seconds

    void MixInto(MixBlock& mix);
    void Skip(int frames);  // as if they had been mixed, at no cost

private:
    static constexpr int kTaps = 4;  // of the interpolation; the second is the frame at the position

    struct Filter {
        float band = 0;
        float low = 0;
    };

    double Speed() const;  // frames of the clip for each of the mix
    void Advance(double clipFrames);
    void Prime();
    void Fetch(float* samples, int frames);
    void Resample(MixBlock& block);
    void Muffle(MixBlock& block);

    std::shared_ptr<const SoundClip> m_clip;
    std::optional<SoundReader> m_reader;  // made when it is first heard
    Settings m_target;
    std::array<float, 2> m_gains{};
    float m_cutoff;
    double m_position;  // in frames of the clip
    std::array<float, kTaps * 2> m_taps{};
    std::array<Filter, 2> m_filters;
    bool m_primed = false;  // the taps and the reader stand at the position
    bool m_released = false;
};
