#pragma once

#include "tools/synth/Description.h"
#include "tools/synth/Wave.h"

namespace synth {

// How a sound or an instrument is played, this once.
struct Strike {
    float pitch = 1;  // multiplies every layer's
    float held = 0;   // seconds for which layers without a length of their own sound
    uint32_t seed = 0;
};

bool IsLayer(const Line& line);

// A layer without a decay or a length fills the loop that it is in: it comes back as a loop itself.
Wave RenderLayer(const Line& line, const Strike& strike, size_t loopFrames);

}  // namespace synth
