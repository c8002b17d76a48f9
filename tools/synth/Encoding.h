#pragma once

#include <string>

#include "tools/synth/Wave.h"

namespace synth {

// The bytes of a file. With one channel, the left side is taken.
std::string EncodeWav(const Wave& wave, int channels);
std::string EncodeOgg(const Wave& wave, int channels);

}  // namespace synth
