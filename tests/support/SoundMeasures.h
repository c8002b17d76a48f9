#pragma once

#include <memory>
#include <span>

class SoundClip;

// What a test has in place of ears. Samples are at the mixer's rate, with their channels side by side.
namespace SoundMeasures {

inline constexpr float kToneLevel = 0.5f;
std::shared_ptr<SoundClip> Tone(int hertz, int rate = 48000);  // one second of it

float LevelOf(std::span<const float> samples, double hertz, int channel = 0, int channels = 2);  // 1: that of a Tone
float PeakOf(std::span<const float> samples);
float LargestJump(std::span<const float> samples, int channels = 2);  // from one frame to the next

}  // namespace SoundMeasures
