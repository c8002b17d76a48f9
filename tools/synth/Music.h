#pragma once

#include "tools/synth/Description.h"
#include "tools/synth/Wave.h"

namespace synth {

struct FinishedMusic {
    Wave wave;
    std::vector<std::pair<std::string, float>> trackLoudness;  // within the finished piece
};

// The description's "music" with all its tracks.
FinishedMusic RenderMusic(const Description& description);

}  // namespace synth
