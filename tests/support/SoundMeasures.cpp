#include "tests/support/SoundMeasures.h"

#include <complex>
#include <numbers>
#include <vector>

#include "engine/audio/SoundClip.h"
#include "engine/audio/Voice.h"

namespace SoundMeasures {

constexpr double kTurn = 2 * std::numbers::pi;

std::shared_ptr<SoundClip> Tone(int hertz, int rate) {
    std::vector<float> samples(rate);
    for (int i = 0; i < rate; ++i) samples[i] = kToneLevel * static_cast<float>(std::sin(kTurn * hertz * i / rate));
    return SoundClip::FromSamples(samples, 1, rate);
}

float LevelOf(std::span<const float> samples, double hertz, int channel, int channels) {
    const size_t frames = samples.size() / channels;
    std::complex<double> sum;
    for (size_t i = 0; i < frames; ++i)
        sum += std::polar(1.0, kTurn * hertz * i / kMixRate) * double{samples[i * channels + channel]};
    return static_cast<float>(std::abs(sum) * 2 / frames / kToneLevel);
}

float PeakOf(std::span<const float> samples) {
    float peak = 0;
    for (float sample : samples) peak = std::max(peak, std::abs(sample));
    return peak;
}

float LargestJump(std::span<const float> samples, int channels) {
    float jump = 0;
    for (size_t i = channels; i < samples.size(); ++i)
        jump = std::max(jump, std::abs(samples[i] - samples[i - channels]));
    return jump;
}

}  // namespace SoundMeasures
