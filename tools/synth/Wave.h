#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdint>
#include <numbers>
#include <vector>

namespace synth {

inline constexpr int kRate = 48000;  // frames a second
inline constexpr float kTurn = 2 * std::numbers::pi_v<float>;

using Samples = std::vector<float>;

inline size_t FramesIn(double seconds) { return static_cast<size_t>(std::lround(std::max(seconds, 0.0) * kRate)); }
inline float SecondsIn(size_t frames) { return static_cast<float>(frames) / kRate; }
inline float FromDecibels(float decibels) { return std::pow(10.f, decibels / 20); }
inline float ToDecibels(float level) { return 20 * std::log10(std::max(level, 1e-6f)); }

// Sound on two sides. A loop has a fixed length, and what runs over its end is added to its start.
struct Wave {
    static Wave Loop(size_t frames) { return {{Samples(frames), Samples(frames)}, true}; }

    size_t Frames() const { return sides[0].size(); }
    void Resize(size_t frames);
    void Add(const Wave& other, size_t at, float gain, float pan = 0);
    void Scale(float gain);
    float Peak() const;
    float Loudness() const;  // the root of the mean square

    std::array<Samples, 2> sides;
    bool loops = false;
};

// The same numbers on every machine, so that a description always makes the same file.
class Chance {
public:
    explicit Chance(uint32_t seed) : m_state(seed * 0x9E3779B97F4A7C15ull) {}

    uint32_t Bits() {
        m_state = m_state * 6364136223846793005ull + 1442695040888963407ull;
        return static_cast<uint32_t>(m_state >> 32);
    }
    float Signed() { return static_cast<float>(static_cast<int32_t>(Bits())) / 2147483648.f; }  // -1 to 1

private:
    uint64_t m_state;
};

// A state-variable filter, 12 dB an octave.
class Filter {
public:
    enum class Kind { LowPass, HighPass, BandPass };
    static constexpr float kFlat = 0.707f;  // the resonance without a hump

    explicit Filter(Kind kind) : m_kind(kind) {}

    void Tune(float hertz, float resonance = kFlat) {
        m_g = std::tan(kTurn / 2 * std::clamp(hertz, 5.f, 22000.f) / kRate);
        m_damping = 1 / resonance;
        m_scale = 1 / (1 + m_g * (m_g + m_damping));
    }
    float operator()(float input) {
        const float band = m_scale * (m_band + m_g * (input - m_low));
        const float low = m_low + m_g * band;
        m_band = 2 * band - m_band;
        m_low = 2 * low - m_low;
        return m_kind == Kind::LowPass    ? low
               : m_kind == Kind::BandPass ? m_damping * band
                                          : input - m_damping * band - low;
    }

private:
    Kind m_kind;
    float m_g = 0, m_damping = 0, m_scale = 0;
    float m_band = 0, m_low = 0;
};

}  // namespace synth
