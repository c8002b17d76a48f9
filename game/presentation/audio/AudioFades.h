#pragma once

#include "engine/core/Ref.h"
#include "engine/scene/Routine.h"

class LowPassFilter;

// How effects and music alike are faded and muffled.
namespace AudioFades {

inline constexpr float k_fLowPassCutOffEnabledFrequency = 6000;  // hertz
inline constexpr float k_fLowPassCutOffDisabledFrequency = 22000;

// Takes a second of scaled time from the one frequency to the other.
Routine GlideCutoff(Ref<LowPassFilter> filter, float cutoff);

// When the player has fallen or won, and leaves the mission.
void DisableLowPassFilters();

// The seconds that a frame counts for a fade which must go on while the game is paused.
inline float StepEvenIfPaused(float dt) { return dt == 0 ? 0.03f : dt; }

}  // namespace AudioFades
