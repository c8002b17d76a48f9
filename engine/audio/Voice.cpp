#include "engine/audio/Voice.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {

constexpr float kGainGlide = 0.25f;    // of the remaining way, each block: about 5 ms
constexpr float kCutoffGlide = 0.1f;   // the same, in octaves
constexpr float kInaudible = 1e-5f;    // gain
constexpr int kFastestSpeed = 8;       // frames of a clip for each of the mix
constexpr float kLowestPitch = 0.01f;  // below, a clip is no more than a pressure on the loudspeaker
constexpr float kLowestCutoff = 10;    // hertz
constexpr float kHighestCutoff = 22000;
constexpr float kAgainstDenormals = 1e-18f;

// Not-a-number gives `low`: one bad value must not poison the whole mix.
float Within(float value, float low, float high) { return value > low ? std::min(value, high) : low; }

bool IsSilent(const std::array<float, 2>& gains) { return gains[0] < kInaudible && gains[1] < kInaudible; }

// The Catmull-Rom curve between `b` and `c`.
float Interpolate(float a, float b, float c, float d, float t) {
    return b + 0.5f * t * (c - a + t * (2 * a - 5 * b + 4 * c - d + t * (3 * (b - c) + d - a)));
}

}  // namespace

Voice::Voice(std::shared_ptr<const SoundClip> clip, double clipTime, const Settings& settings)
    : m_clip(std::move(clip)), m_position(clipTime * m_clip->Rate()) {
    Set(settings);
    Advance(0);
    m_cutoff = m_target.cutoff;
    // From its start a clip keeps its own attack; anywhere else it has to be faded in.
    if (clipTime == 0 && !settings.loop) m_gains = m_target.gains;
}

void Voice::Set(const Settings& settings) {
    m_target = settings;
    m_target.pitch = Within(settings.pitch, 0, kFastestSpeed);
    m_target.cutoff = Within(settings.cutoff, kLowestCutoff, kHighestCutoff);
    for (float& gain : m_target.gains) gain = m_target.pitch < kLowestPitch ? 0 : Within(gain, 0, 2);
}

void Voice::Release() {
    m_released = true;
    m_target.gains = {};
}

bool Voice::HasEnded() const {
    return m_position >= static_cast<double>(m_clip->Frames()) || (m_released && IsSilent(m_gains));
}

double Voice::ClipTime() const { return m_position / m_clip->Rate(); }

double Voice::Speed() const {
    return std::min<double>(static_cast<double>(m_target.pitch) * m_clip->Rate() / kMixRate, kFastestSpeed);
}

void Voice::Advance(double clipFrames) {
    const auto length = static_cast<double>(m_clip->Frames());
    m_position += clipFrames;
    if (m_position >= length) m_position = m_target.loop ? std::fmod(m_position, length) : length;
}

void Voice::Skip(int frames) {
    Advance(Speed() * frames);
    m_gains = m_target.gains;
    m_cutoff = m_target.cutoff;
    m_primed = false;
}

void Voice::MixInto(MixBlock& mix) {
    if (IsSilent(m_gains) && IsSilent(m_target.gains)) return Skip(kMixBlock);
    if (!m_primed) Prime();

    MixBlock block;
    Resample(block);
    Muffle(block);
    for (int side = 0; side < 2; ++side) {
        const auto& samples = block[std::min(side, m_clip->Channels() - 1)];
        const float gain = m_gains[side];
        const float rise = (m_target.gains[side] - gain) * kGainGlide;
        for (int i = 0; i < kMixBlock; ++i)
            mix[side][i] += samples[i] * (gain + rise * (static_cast<float>(i) / kMixBlock));
        m_gains[side] = std::abs(rise) < kInaudible / 10 ? m_target.gains[side] : gain + rise;
    }
}

void Voice::Prime() {
    if (!m_reader) m_reader.emplace(*m_clip);
    m_reader->Seek(static_cast<int64_t>(m_position));
    m_taps = {};
    m_filters = {};
    Fetch(m_taps.data() + m_clip->Channels(), kTaps - 1);
    m_primed = true;
}

void Voice::Fetch(float* samples, int frames) {
    while (frames > 0) {
        int count = m_reader->Read(samples, frames);
        if (count == 0 && m_target.loop) {
            m_reader->Seek(0);
            count = m_reader->Read(samples, frames);
        }
        if (count == 0) break;
        samples += count * m_clip->Channels();
        frames -= count;
    }
    std::fill_n(samples, frames * m_clip->Channels(), 0.f);
}

void Voice::Resample(MixBlock& block) {
    const int channels = m_clip->Channels();
    const double speed = Speed();
    const double start = m_position - std::floor(m_position);
    const int fresh = static_cast<int>(std::floor(m_position + speed * kMixBlock) - std::floor(m_position));

    // One frame more than can be needed, for a place that rounds upwards.
    std::array<float, (kTaps + kFastestSpeed * kMixBlock + 1) * 2> window;
    std::copy_n(m_taps.begin(), kTaps * channels, window.begin());
    Fetch(window.data() + kTaps * channels, fresh);
    std::fill_n(window.begin() + (kTaps + fresh) * channels, channels, 0.f);
    std::copy_n(window.begin() + fresh * channels, kTaps * channels, m_taps.begin());

    const auto first = static_cast<float>(start), step = static_cast<float>(speed);
    for (int channel = 0; channel < channels; ++channel) {
        for (int i = 0; i < kMixBlock; ++i) {
            const float place = first + step * static_cast<float>(i);
            const int whole = static_cast<int>(place);
            const float* tap = window.data() + whole * channels + channel;
            block[channel][i] = Interpolate(tap[0], tap[channels], tap[2 * channels], tap[3 * channels],
                                            place - static_cast<float>(whole));
        }
    }
    Advance(speed * kMixBlock);
}

// A state-variable filter of 12 dB an octave, the form that stays calm while its cut-off moves.
void Voice::Muffle(MixBlock& block) {
    if (m_cutoff != m_target.cutoff) {
        const bool near = std::abs(m_cutoff - m_target.cutoff) < 1;
        m_cutoff = near ? m_target.cutoff : m_cutoff * std::pow(m_target.cutoff / m_cutoff, kCutoffGlide);
    }
    const float g = std::tan(std::numbers::pi_v<float> * m_cutoff / kMixRate);
    const float a1 = 1 / (1 + g * (g + std::numbers::sqrt2_v<float>)), a2 = g * a1, a3 = g * a2;

    for (int channel = 0; channel < m_clip->Channels(); ++channel) {
        Filter state = m_filters[channel];
        for (float& sample : block[channel]) {
            const float input = sample + kAgainstDenormals - state.low;
            const float band = a1 * state.band + a2 * input;
            sample = state.low + a2 * state.band + a3 * input;
            state = {2 * band - state.band, 2 * sample - state.low};
        }
        m_filters[channel] = state;
    }
}
