#pragma once

#include "tools/synth/Layer.h"

namespace synth {

struct FinishedSound {
    std::string name;
    Wave wave;
    bool stereo = false;
    bool streamed = false;
};

// Every "sound" of the description in each of its variants, at its level and without the silence at its end.
std::vector<FinishedSound> RenderSounds(const Description& description);

// The layers and effects of a "sound" or an "instrument", as they add up.
Wave RenderBlock(const Description& description, const Block& block, const Strike& strike, int depth = 0);

// What all finished waves get: no rumble below the hearing range, and an end where they can no longer be heard.
void Tidy(Wave& wave);

}  // namespace synth
