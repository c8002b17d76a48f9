#pragma once

#include "tools/synth/Description.h"
#include "tools/synth/Wave.h"

namespace synth {

// Changes the wave as the line says; false when it names no effect. Echo times are counted in `beat` seconds.
bool ApplyEffect(const Line& line, Wave& wave, float beat = 1);

void ApplyFilter(Wave& wave, Filter::Kind kind, float hertz, float resonance = Filter::kFlat);

// Turns the wave down around each peak above `ceiling`, smoothly on both sides of it.
void Limit(Wave& wave, float ceiling);

}  // namespace synth
