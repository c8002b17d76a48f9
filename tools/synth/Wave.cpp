/*
 * Mixes and measures waves, keeping both sides equally long, which Frames relies on as it looks at
 * the first alone.
 */
#include "tools/synth/Wave.h"

namespace synth {

void Wave::Resize(size_t frames) {
    for (Samples& side : sides) side.resize(frames);
}

void Wave::Add(const Wave& other, size_t at, float gain, float pan) {
    if (!loops) Resize(std::max(Frames(), at + other.Frames()));
    // An empty loop would make the modulo below divide by zero.
    if (Frames() == 0) return;
    pan = std::clamp(pan, -1.f, 1.f);
    for (size_t side = 0; side < 2; ++side) {
        // The squares of both gains add up to the same at every pan: 1 and 1 in the middle, 0 and
        // 1.41 at the right.
        const float sideGain = gain * std::sqrt(side == 0 ? 1 - pan : 1 + pan);
        size_t place = at % Frames();
        for (float sample : other.sides[side]) {
            sides[side][place] += sample * sideGain;
            if (++place == Frames()) place = 0;
        }
    }
}

void Wave::Scale(float gain) {
    for (Samples& side : sides)
        for (float& sample : side) sample *= gain;
}

float Wave::Peak() const {
    float peak = 0;
    for (const Samples& side : sides)
        for (float sample : side) peak = std::max(peak, std::abs(sample));
    return peak;
}

float Wave::Loudness() const {
    double sum = 0;
    for (const Samples& side : sides)
        for (float sample : side) sum += sample * sample;
    // The max makes an empty wave's loudness 0.
    return static_cast<float>(std::sqrt(sum / static_cast<double>(std::max<size_t>(2 * Frames(), 1))));
}

}  // namespace synth
