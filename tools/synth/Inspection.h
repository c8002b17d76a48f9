#pragma once

#include <string>

#include "tools/synth/Wave.h"

namespace synth {

// One line: length, peak, loudness, the shares of the bass, middle and treble, and for a loop how its seam compares.
std::string Levels(const Wave& wave);

// The wave above its spectrum, which runs from 30 Hz to 16 kHz with a mark at 100 Hz, 1 kHz and 10 kHz.
void WritePicture(const Wave& wave, const std::string& path);

}  // namespace synth
