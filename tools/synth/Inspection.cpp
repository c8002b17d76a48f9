/*
 * Measures a wave for a person to judge, as a line of text or a PNG picture, and leaves the wave
 * itself unchanged. Levels filters copies of it to compare three bands; WritePicture goes through
 * columns of time and asks LevelAround for the strength of one frequency per row. The seam and the
 * picture use the left side only.
 */
#include "tools/synth/Inspection.h"

#include <fmt/format.h>
#include <stb_image_write.h>

#include <complex>

#include "tools/synth/Effects.h"

namespace synth {
namespace {

constexpr int kPictureWidth = 1000, kWaveRows = 80, kSpectrumRows = 220;
constexpr float kLowestShown = 30, kHighestShown = 16000;  // hertz

float LoudnessThrough(Wave wave, Filter::Kind kind, float hertz, float resonance = Filter::kFlat) {
    const size_t frames = wave.Frames();
    ApplyFilter(wave, kind, hertz, resonance);
    // A one-shot has grown by the filter's ringing and is cut back, so that each band is measured
    // over the same length.
    wave.Resize(frames);
    return ToDecibels(wave.Loudness());
}

// The kink where the end meets the start, against the sharpest one elsewhere: above 1 it may be heard as a click.
float Seam(const Samples& samples) {
    const size_t count = samples.size();
    const auto kink = [&](size_t i) {
        // Twice the distance of a sample from the middle of its neighbours: 0.1, 0.2, 0.4 gives
        // 0.1. Adding count first keeps the index from going below 0.
        return std::abs(samples[(i + count - 1) % count] - 2 * samples[i] + samples[(i + 1) % count]);
    };
    float sharpest = 1e-9f;
    for (size_t i = 1; i + 1 < count; ++i) sharpest = std::max(sharpest, kink(i));
    return std::max(kink(0), kink(count - 1)) / sharpest;
}

// Correlates the samples with a turning phase under a window that fades to 0 at both ends. Twelve
// cycles are taken on each side, within 128 to 2048 frames. A steady sine gives about 1.07 times
// its amplitude.
float LevelAround(const Samples& samples, size_t centre, float hertz) {
    const auto reach = static_cast<ptrdiff_t>(std::clamp(12 * kRate / hertz, 128.f, 2048.f));
    const std::complex<float> turn = std::polar(1.f, kTurn * hertz / kRate);
    std::complex<float> sum, phase = 1;
    for (ptrdiff_t offset = -reach; offset < reach; ++offset, phase *= turn) {
        // Before the start the index wraps to a huge number, so one comparison leaves out both
        // ends.
        const size_t i = centre + offset;
        const float edge = static_cast<float>(offset) / static_cast<float>(reach);
        if (i < samples.size()) sum += phase * (samples[i] * (1 - edge * edge) * (1 - edge * edge));
    }
    return 2 * std::abs(sum) / static_cast<float>(reach);
}

uint32_t Glow(float heat) {
    const auto channel = [&](float from) {
        return static_cast<uint32_t>(255 * std::clamp((heat - from) * 2.2f, 0.f, 1.f));
    };
    // Rising heat goes from black through red and yellow to white. Red is the lowest byte, which
    // comes first in memory on a little-endian machine, as the PNG writer expects.
    return 0xff000000 | channel(0.6f) << 16 | channel(0.35f) << 8 | channel(0);
}

}  // namespace

std::string Levels(const Wave& wave) {
    using enum Filter::Kind;
    return fmt::format("{:6.2f} s  peak {:5.1f}  loudness {:5.1f}  bass {:5.1f}  middle {:5.1f}  treble {:5.1f} dB{}",
                       SecondsIn(wave.Frames()), ToDecibels(wave.Peak()), ToDecibels(wave.Loudness()),
                       LoudnessThrough(wave, LowPass, 200), LoudnessThrough(wave, BandPass, 900, 0.4f),
                       LoudnessThrough(wave, HighPass, 4000),
                       wave.loops ? fmt::format("  seam {:.2f}", Seam(wave.sides[0])) : "");
}

void WritePicture(const Wave& wave, const std::string& path) {
    const Samples& samples = wave.sides[0];
    std::vector<uint32_t> pixels(kPictureWidth * (kWaveRows + kSpectrumRows), Glow(0));
    const auto hertzAt = [](int row) {
        return kHighestShown * std::pow(kLowestShown / kHighestShown, static_cast<float>(row) / kSpectrumRows);
    };
    for (int x = 0; x < kPictureWidth; ++x) {
        const size_t from = samples.size() * x / kPictureWidth, to = samples.size() * (x + 1) / kPictureWidth;
        for (size_t i = from; i < to; ++i) {
            const int row = std::clamp(static_cast<int>((1 - samples[i]) * kWaveRows / 2), 0, kWaveRows - 1);
            pixels[row * kPictureWidth + x] = Glow(0.9f);
        }
        for (int row = 0; row < kSpectrumRows; ++row) {
            const bool mark = x < 8 && std::floor(std::log10(hertzAt(row))) != std::floor(std::log10(hertzAt(row + 1)));
            // A level of -10 dB gives a heat of 1, and -80 dB gives 0.
            const float heat = mark ? 2 : 1 + (ToDecibels(LevelAround(samples, from, hertzAt(row))) + 10) / 70;
            pixels[(kWaveRows + row) * kPictureWidth + x] = Glow(heat);
        }
    }
    if (!stbi_write_png(path.c_str(), kPictureWidth, kWaveRows + kSpectrumRows, 4, pixels.data(), 0))
        throw std::runtime_error(path + ": cannot be written");
}

}  // namespace synth
